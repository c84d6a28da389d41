/** A serial or another entry of a list: ticked where it can be chosen, with its own keys beside it. */
import { html, nothing, type TemplateResult } from 'lit';
import { type IconName, icon } from '../../kit/icon.ts';
import { tick } from '../../kit/parts.ts';

export interface SerialRow {
  /** Of a tap on it. */
  key: string;
  name: unknown;
  end?: unknown;
  meta?: unknown;
  /** Whether it is ticked; absent where there is nothing to choose. */
  isChosen?: boolean;
  /** It is the one that is being worked on. */
  isCurrent?: boolean;
  /** It cannot be chosen now. */
  isLocked?: boolean;
  keys?: readonly RowKey[];
}

export interface RowKey {
  key: string;
  icon: IconName;
  text: string;
  isPressed?: boolean;
}

export function serialRow(row: SerialRow): TemplateResult {
  const { isChosen, isCurrent, isLocked, keys = [] } = row;
  const isTicked = isChosen !== undefined;
  return html`<div class="serial ${isCurrent || isChosen ? 'on' : ''}">
    <button type="button" class="row ${isLocked ? 'past' : ''}" key=${row.key} ?disabled=${isLocked}
      role=${isTicked ? 'checkbox' : nothing} aria-checked=${isChosen ?? nothing} aria-current=${isCurrent || nothing}>
      ${isTicked ? tick(isChosen) : nothing}
      <span class="name">${row.name}</span>
      ${row.end === undefined ? nothing : html`<span class="end">${row.end}</span>`}
      ${row.meta ? html`<span class="meta">${row.meta}</span>` : nothing}
    </button>
    ${keys.map(
      ({ key, icon: name, text, isPressed }) =>
        html`<button type="button" class="tool" key=${key} aria-label=${text} title=${text}
          aria-pressed=${isPressed ?? nothing}>${icon(name)}</button>`,
    )}
  </div>`;
}
