/*
 * Draws the dialog in which promotion output is shared out over items, the same for goods,
 * discounts and points. The dialog's `fieldName` says which field of an edited item is shown and
 * summed, and `amount` writes it as money or as a quantity for both the rows and the footer.
 * Nothing is changed here: taps go to the dialog's handlers, and buttons carry a `key` that names
 * what was pressed.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { sumOf } from '../../base/arrays.ts';
import { toDMYString } from '../../base/dates.ts';
import { exact } from '../../core/utils/numbers.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code, num } from '../../kit/number.ts';
import type { EditedItem } from './EditedItem.ts';
import { givenView, unitsOf } from './givenView.ts';
import type { OutputEditorController } from './OutputEditorController.ts';
import texts from './texts.ts';

type Dialog = OutputEditorController;

/**
 * Needs at least one item, since the footer takes its units from `items[0]`. Rows are keyed by
 * item, batch and programme together, because one item can stand in several batches.
 */
export function outputEditorView(dialog: Dialog): TemplateResult {
  const { items, left } = dialog;
  const given = exact(sumOf(items, (edited) => edited[dialog.fieldName]));
  // With 10 to give and 6 and 4 entered, `left` is 0 and the footer shows the total, 10. With 3
  // still open it shows 3 as left to choose; at -2 it shows 2 as too much, hence `Math.abs`.
  const name = left === 0 ? texts.allChosen : left > 0 ? texts.leftToChoose : texts.leftToTakeOff;
  return html`
    <div class="body">
      ${list({
        rows: items,
        row: (edited) => itemRow(dialog, edited),
        key: ({ item }) => `${item.ItemID}/${item.BatchID}/${item.LoyaltyProgramID}`,
        seek: dialog.keypad.seek,
        tap: dialog.onPromotionItemTap,
      })}
    </div>
    <footer class="foot" ${label({ tap: dialog.onPromotionLabelTap })}>
      <div class="acts">
        <div class="figure" role="status">
          <span>${dialog.text(name)}</span><b>${amount(dialog, items[0]!, left === 0 ? given : Math.abs(left))}</b>
        </div>
        <button class="btn main" key="confirm">${dialog.text(texts.done)}</button>
      </div>
    </footer>`;
}

/**
 * A zero quantity is written as a plain 0, because `givenView` returns nothing for it and the
 * button would be empty.
 */
function amount({ app, config, fieldName, utils }: Dialog, { item }: EditedItem, value: number) {
  if (fieldName === 'EditItemDiscount') return utils.money(value);
  return value === 0 ? num(0) : givenView(app, unitsOf(config.voucher, config.output, item), value);
}

function itemRow(dialog: Dialog, edited: EditedItem): TemplateResult {
  const { fieldName, isOpen, keypad } = dialog;
  const name = dialog.nameOf(edited);
  const value = edited[fieldName];
  // The row is marked by identity, so `items` must hold the very object that the keypad has as
  // `itemRecord`; a copy would not light up. Minus stops at 0 and plus once `roomOf` leaves
  // nothing.
  return html`<div class="row ${edited === keypad.itemRecord ? 'on' : ''}">
    <span class="name">${name}</span>
    <span class="end stepper" role="group" aria-label=${name}>
      <button class="tool" key="Minus" aria-label=${dialog.text(texts.less, name)}
        ?disabled=${!isOpen || value === 0}>${icon('minus')}</button>
      <button key="EditItemQty" ?disabled=${!isOpen}>${amount(dialog, edited, value)}</button>
      <button class="tool" key="Plus" aria-label=${dialog.text(texts.more, name)}
        ?disabled=${!isOpen || dialog.roomOf(edited) <= 0}>${icon('plus')}</button>
    </span>
    <span class="meta">${stock(dialog, edited)}${pieces(dialog, edited)}${batch(dialog, edited)}</span>
  </div>`;
}

function stock(dialog: Dialog, edited: EditedItem): TemplateResult | typeof nothing {
  const { config, fieldName, utils } = dialog;
  const { output, part, voucher } = config;
  const quantity = edited.stockFor(part);
  // Stock is a quantity, so it has no place beside a discount.
  if (quantity === undefined || fieldName === 'EditItemDiscount') return nothing;
  const units = unitsOf(voucher, output, edited.item);
  // Stock at or below zero is shown as 0, never as a negative count.
  return html`<span class="state">${icon(part === 'Order' ? 'warehouse' : 'truck')}<span class="spoken">${dialog.text(texts.inStock)}</span>${
    quantity > 0 ? utils.unitCounts(units, quantity) : num(0)
  }</span>`;
}

/** Who gives by weight says how many pieces that is. */
function pieces({ isOpen, utils }: Dialog, { EditItemQty, isByWeight, ItemCWProQty, line }: EditedItem) {
  // By weight, the pieces only appear once a quantity is entered; the units come from `line`,
  // which such an item must have.
  if (!isByWeight || EditItemQty === 0) return nothing;
  return html`<button class="chip" key="ProItemCWQty" ?disabled=${!isOpen}>${utils.unitCounts(line!, ItemCWProQty, true)}</button>`;
}

function batch(dialog: Dialog, { item: { batchData } }: EditedItem): TemplateResult | typeof nothing {
  if (!batchData) return nothing;
  const { BatchNumber, ExpiryDate } = batchData;
  return html`<button class="state" key="ItemBatchDetails" aria-label=${dialog.text(texts.details, BatchNumber)}>
    ${code(BatchNumber)} · ${toDMYString(ExpiryDate)}
  </button>`;
}
