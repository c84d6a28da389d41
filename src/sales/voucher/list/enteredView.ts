/** Beside the item list, on a desktop: what is on the voucher so far, the latest first. */
import { html, nothing, type TemplateResult } from 'lit';
import { list } from '../../../kit/list.ts';
import type { Line } from '../../model/lines.ts';
import { openLine } from '../distribution/distribution.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import texts from '../texts.ts';
import { quantityView } from './lineView.ts';

export function enteredView(screen: InvoiceController): TemplateResult | typeof nothing {
  const { core, keypad, voucher } = screen;
  // Returns `nothing` for an empty voucher too, so no heading stands over an empty list.
  if (core.deviceType !== 'Desktop' || voucher.filled.length === 0) return nothing;
  // Compared by identity: the row is marked if the keypad holds this very line object, so both
  // must take their lines from the same voucher.
  const row = (line: Line) => html`<button class="row ${line === keypad.itemRecord ? 'on' : ''}" key="line">
    <span class="name">${screen.lan(line, 'ItemName')}</span>
    <span class="end">${quantityView(screen, line)}</span>
  </button>`;
  // `toReversed` copies, so the voucher keeps its own order. `ItemID` as key keeps a row with its
  // item when a new line pushes it down.
  return html`<aside class="side" aria-label=${screen.text(texts.entered)}>
    <h2 class="head">${screen.text(texts.entered)}</h2>
    ${list({
      rows: voucher.filled.toReversed(),
      row,
      key: ({ ItemID }) => ItemID,
      tap: ({ record }) => openLine(screen, record),
    })}
  </aside>`;
}
