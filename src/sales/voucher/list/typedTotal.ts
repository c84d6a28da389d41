/** The total as it will be with what is being typed: it follows each digit. */
import { padValue } from '../../../ui/pad/pad.ts';
import { HOME } from '../../../ui/unit-quantity/KeypadTarget.ts';
import { amountOf } from '../../model/computeVoucher.ts';
import { weightWith } from '../../model/entries/catchWeight.ts';
import { quantityForTotal, soldOf } from '../../model/entries/soldQuantity.ts';
import type { Line } from '../../model/lines.ts';
import { typedPrices } from '../../model/unitPrices.ts';
import type { PricedPart } from '../../model/voucherKinds.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

export function typedTotal(screen: VoucherScreen): number {
  const { keypad, voucher } = screen;
  const { typed } = screen.wholeDiscount;
  // A discount being typed on the whole voucher comes first: the keypad is then not looked at.
  if (typed) return amountOf(voucher.kind, voucher.totalsUnder(typed));
  const { target } = keypad;
  // An untouched pad, or a keypad showing something other than its home view, leaves the voucher's
  // own totals standing.
  const isTyped = target?.feature === HOME && keypad.pad.isTyped;
  const entered = isTyped && entriesOf(screen, target.itemRecord, target.fieldName, padValue(keypad.pad));
  const totals = entered
    ? voucher.totalsWith(target!.itemRecord, entered.part, entered.entries)
    : voucher.totals;
  return amountOf(voucher.kind, totals);
}

/** What a value would be entered as: of pieces their weight, of an amount its rate, and of a price those of all units. */
function entriesOf(screen: VoucherScreen, line: Line, fieldName: string, value: unknown) {
  // `InvoiceItemQty` gives part `Invoice` and field `ItemQty`. A name with another prefix leaves
  // the part undefined, so a number typed there changes nothing.
  const [, name, field = ''] = /^(Invoice|Return|Order)(\w+)$/.exec(fieldName) ?? [];
  const part = name as PricedPart;
  if (Array.isArray(value)) return { part, entries: typedPrices(line, part, value) };
  if (!part || typeof value !== 'number') return undefined;
  // These are entered under their own name, just as typed.
  if (/^(ItemQty|BonusQty|\w+Per)$/.test(field)) return { part, entries: { [field]: value } };
  if (field === 'ItemTotalVal') {
    // Where no quantity can be found for the amount, the line counts with 0.
    return { part, entries: { ItemQty: quantityForTotal(screen.voucher, line, value) ?? 0 } };
  }
  if (field === 'ItemOrderedQty') return { part, entries: { ItemQty: soldOf(line, value) } };
  if (field === 'ItemCWQty') {
    return { part, entries: { ItemQty: weightWith(screen.entry(line, value), line[part].ItemQty) } };
  }
  const [, discount] = /^(\w+Discount)Val$/.exec(field) ?? [];
  // The rate is a fraction of the line's price value: 5 off 50 is entered as 0.1, so
  // `ItemDiscountVal` becomes `ItemDiscountPer`. Fields that match nothing keep the stored totals.
  return discount ? { part, entries: { [`${discount}Per`]: value / line[part].ItemQtyPriceVal } } : undefined;
}
