/** The first and the last day of a filter, each with a key that takes it away. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { icon } from '../../kit/icon.ts';
import type { InvoiceFilter } from './InvoiceFilter.ts';
import texts from './texts.ts';

/**
 * The order matters, because callers pick the chips by position: the first day comes first. The
 * first two entries of each row are the keys that InvoiceFilter.onTap answers to, so they have to
 * be changed there too.
 */
const days = [
  ['filterDate', 'clearFromDate', texts.from, texts.anyFrom],
  ['toFilterDate', 'clearToDate', texts.to, texts.anyTo],
] as const satisfies [keyof InvoiceFilter, string, Text, Text][];

export const dayChips = (screen: ScreenController, filter: InvoiceFilter): TemplateResult[] =>
  days.map(([key, clear, name, none]) => {
    // While no day is chosen the chip shows an ellipsis, is not pressed and has no second button
    // beside it.
    const day = filter[key];
    return html`<button class="chip" key=${key} aria-pressed=${day !== null}>
        ${screen.text(name)} ${day ? toDMYString(day) : '…'}
      </button>
      ${
        day
          ? html`<button class="chip" key=${clear} aria-label=${screen.text(none)}>${icon('close')}</button>`
          : nothing
      }`;
  });
