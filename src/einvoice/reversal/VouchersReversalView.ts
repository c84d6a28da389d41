/** Draws the vouchers of a customer, with the key that reverses a return. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import { type IconName, icon } from '../../kit/icon.ts';
import { list } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import type { ListedVoucher } from './customerVouchers.ts';
import texts from './texts.ts';
import type { VouchersReversalController as Screen } from './VouchersReversalController.ts';

/**
 * Rows are keyed by type and number together, the pair by which the tables name a voucher. Taps on
 * the chips of a row reach the controller with the record and the key of the chip.
 */
export const vouchersReversalView = (screen: Screen): TemplateResult =>
  html`<div class="body">
    ${list({
      rows: screen.VoucherStore,
      row: (voucher) => voucherRow(screen, voucher),
      key: ({ VoucherNumber, VoucherType }) => `${VoucherType} ${VoucherNumber}`,
      tap: screen.onVouchersListItemTap,
    })}
  </div>`;

function voucherRow(screen: Screen, voucher: ListedVoucher): TemplateResult {
  const { VoucherDate, VoucherNumber, VoucherTotalVal } = voucher;
  const isReversible = screen.isReversible(voucher);
  // `key` must be "View" or "Revers", the words that `onVouchersListItemTap` compares with;
  // another would do nothing. The label for screen readers adds the number, since the same chips
  // stand in each row.
  const chip = (key: string, text: Text) =>
    html`<button class="chip" key=${key} aria-label=${`${screen.text(text)}: ${VoucherNumber}`}>${screen.text(text)}</button>`;
  const remark = remarkOn(screen, voucher);
  return html`<div>
    <div class="row ${isReversible ? '' : 'past'}">
      <span class="name">${screen.lan(voucher, 'VouTypeName')} ${code(VoucherNumber)}</span>
      <span class="end">${screen.utils.money(VoucherTotalVal)}</span>
      <span class="meta"><span>${toDMYString(VoucherDate)}</span>${remark ?? nothing}</span>
    </div>
    <div class="chips">
      ${chip('View', texts.view)}${isReversible ? chip('Revers', texts.reverse) : nothing}
    </div>
  </div>`;
}

/**
 * The first remark that fits wins. The status goes first because a cancelled invoice keeps its
 * `otherNumber` and would otherwise still be shown as reversing a return.
 */
function remarkOn(screen: Screen, voucher: ListedVoucher): TemplateResult | undefined {
  const { InvNumber, IsDeliveryNote, IsReversed, otherNumber, VoucherStatusID } = voucher;
  const state = (sign: IconName, text: Text, number?: string) =>
    html`<span class="state">${icon(sign)}${screen.text(text, number)}</span>`;
  if (VoucherStatusID !== 'A') return state('ban', texts.cancelled);
  // `IsReversed` is 0 for invoices, so a number beside it means that this one reverses; beside 1
  // it names the invoice that reversed the return.
  if (otherNumber) return state('undo', IsReversed ? texts.reversedBy : texts.reverses, otherNumber);
  if (IsDeliveryNote) return state('clock', texts.deliveryNote);
  return InvNumber ? html`<span>${screen.text(texts.soldWith, InvNumber)}</span>` : undefined;
}
