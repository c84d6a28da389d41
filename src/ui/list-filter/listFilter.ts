/**
 * A field above a list that narrows it, hidden until the title bar's "filter" key shows it. The screen keeps the filter's
 * state and narrows its store:
 *
 *   filter: ListFilter = { isShown: false, filterText: '' };
 *   onTitlebarButtonTap(key: string) { if (key === 'filter') this.filter.isShown = !this.filter.isShown; }
 *   html`${listFilter(this, this.filter, { input: this.onItemListFilterInput, tap: this.onItemListFilterTap })}`
 */
import { html, nothing, type TemplateResult } from 'lit';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { icon } from '../../kit/icon.ts';
import { type LabelEvents, label } from '../../kit/label.ts';
import { searchEntry } from '../../kit/parts.ts';

export interface ListFilter {
  isShown: boolean;
  filterText: string;
  /** A second filter, which the key "Status" asks for: its name, and what is chosen. */
  status?: { label: string; value: string };
}

export function listFilter(
  screen: ScreenController,
  { isShown, filterText, status }: ListFilter,
  events: Pick<LabelEvents, 'input' | 'tap'>,
): TemplateResult | typeof nothing {
  if (!isShown) return nothing;
  const isEmpty = !filterText && !status?.value;
  return html`<search class="chips" ${label(events)}>
    ${searchEntry('filterText', screen.text('search'), filterText, true)}
    ${
      status
        ? html`<button class="chip" key="Status" aria-haspopup="listbox" aria-pressed=${status.value !== ''}>
            ${status.label}${status.value ? html`: ${status.value}` : nothing}
          </button>`
        : nothing
    }
    ${isEmpty ? nothing : html`<button class="chip" key="Clear" aria-label=${screen.text('clear')}>${icon('close')}</button>`}
  </search>`;
}
