/** With this company rule a salesman discounts as he likes, and a supervisor sees all of it at once before the invoice counts. */
import { sumOf } from '../../../../base/arrays.ts';
import { exact } from '../../../../core/utils/numbers.ts';
import type { Check } from '../../../../ui/asking/agree.ts';
import { isAskedAtSave } from '../../entries/discountRules.ts';
import '../../entries/priceMessages.ts';
import { startPrices } from '../../items/startPrices.ts';
import { unitTotalOf } from '../../items/unitTotals.ts';
import type { Line } from '../../lines.ts';
import type { Voucher } from '../../Voucher.ts';
import type { Draft } from '../saveVoucher.ts';

const areAllowed: Check<Draft> = ({ app, voucher }) => {
  if (!voucher.kind.isInvoice || !isAskedAtSave(app)) return undefined;
  // Every invoice line with a quantity goes into the details, changed or not, so that the
  // supervisor sees the whole invoice. Only the changed ones go into covers.
  const ItemInfo = voucher.filled
    .filter(({ Invoice }) => Invoice.TotalQty > 0)
    .map((line) => discountOf(voucher, line));
  const updated = ItemInfo.filter(({ IsUpdated }) => IsUpdated);
  // Discounts that equal those of the price list need nobody's approval.
  if (updated.length === 0) return undefined;
  return {
    message: 'CHNGITMDISCOUNT',
    approval: 'CHNGITMDISCOUNT',
    covers: Object.fromEntries(updated.map(changeOf)),
    document: 'invoice',
    details: {
      ACCustomField4: app.core.getIntSetting('HHUserID', 0),
      ACCustomField9: JSON.stringify({
        isConfirmInvoiceClassDisc: true,
        ItemInfo,
        HeaderInfo: {
          HeaderTotalQty: unitTotalOf(app, voucher, 'Invoice'),
          ...headerOf(voucher, ItemInfo),
        },
      }),
    },
  };
};
export default areAllowed;

type LineDiscount = ReturnType<typeof discountOf>;

/** So much more or less than the price list gives. */
function changeOf({ ItemNumber, OriginalDiscount, RequestedDiscount }: LineDiscount): [string, number] {
  // Subtracting decimals leaves traces, as 0.3 - 0.1 gives 0.19999999999999998, so the difference
  // goes through exact.
  const more = exact(RequestedDiscount - OriginalDiscount);
  // The direction is part of the key, and the amount has no sign. For item A1 with 10 listed, a
  // discount of 12.5 gives "A1 true" with 2.5, and one of 8 gives "A1 false" with 2.
  return [`${ItemNumber} ${more > 0}`, Math.abs(more)];
}

function discountOf({ terms }: Voucher, line: Line) {
  const { BonusQty, ItemBonusCWQty, ItemCWQty, ItemProCWQty, ProQty, ...values } = line.Invoice;
  // For a CW item the quantity and the bonus both come from the CW fields, so that their sum stays
  // in one measure.
  const ItemQty = line.IsCWItem ? ItemCWQty : values.ItemQty;
  const Bonus = line.IsCWItem ? ItemBonusCWQty + ItemProCWQty : BonusQty + ProQty;
  const listed = startPrices(line, 'Invoice', terms).ItemDiscountPer ?? 0;
  // The listed discount is a rate: 0.1 on a value of 200 gives 20. It is rounded as money before
  // it is compared with the line's discount, or fractions would count as changes.
  const OriginalDiscount = terms.toMoney(listed * values.ItemQtyPriceVal);
  const RequestedDiscount = values.ItemDiscountVal;
  // OriginalPrice is the value divided by the plain ItemQty, even for a CW item: 200 for 4 gives
  // 50. With an ItemQty of 0 the unit price stands in, which avoids a division by zero.
  return {
    ItemNameLan1: line.ItemNameLan1,
    ItemNumber: line.ItemNumber,
    ItemQty,
    Bonus,
    ItemAndBonusQty: ItemQty + Bonus,
    OriginalPrice: values.ItemQty ? exact(values.ItemQtyPriceVal / values.ItemQty) : values.ItemPriceUnit1,
    OriginalDiscount,
    RequestedDiscount,
    NewValue: values.ItemTotalVal,
    IsUpdated: OriginalDiscount !== RequestedDiscount,
  };
}

/**
 * The original discount exists only per line and is summed here, while the requested one and the
 * new value are the voucher's own totals.
 */
const headerOf = ({ terms, totals }: Voucher, lines: readonly LineDiscount[]) => ({
  HeaderOriginalDiscountValue: terms.toMoney(sumOf(lines, ({ OriginalDiscount }) => OriginalDiscount)),
  HeaderRequestedDiscountValue: totals.InvoiceItemDiscountVal,
  HeaderTotalNewVal: totals.InvoiceItemTotalVal,
});
