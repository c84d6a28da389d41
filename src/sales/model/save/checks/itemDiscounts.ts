/** With this company rule a salesman discounts as he likes, and a supervisor sees all of it at once before the invoice counts. */
import { sumOf } from '../../../../base/sumOf.ts';
import { exact } from '../../../../core/utils/numbers.ts';
import type { Check } from '../../asking.ts';
import { isAskedAtSave } from '../../entries/discountRules.ts';
import '../../entries/priceMessages.ts';
import { startPrices } from '../../items/startPrices.ts';
import { unitTotalOf } from '../../items/unitTotals.ts';
import type { Line } from '../../lines.ts';
import type { Voucher } from '../../Voucher.ts';
import type { Draft } from '../saveVoucher.ts';

const areAllowed: Check<Draft> = ({ app, approvals, stamp, voucher }) => {
  const { invoice } = stamp.numbers;
  if (!invoice || !voucher.kind.isInvoice || !isAskedAtSave(app)) return undefined;
  const ItemInfo = voucher.filled
    .filter(({ Invoice }) => Invoice.TotalQty > 0)
    .map((line) => discountOf(voucher, line));
  const asked = JSON.stringify(ItemInfo);
  if (!ItemInfo.some(({ IsUpdated }) => IsUpdated) || voucher.header.agreedDiscounts === asked)
    return undefined;
  return {
    message: 'CHNGITMDISCOUNT',
    fetch: async () => {
      const approval = await approvals.askAnew('CHNGITMDISCOUNT', {
        messageCode: 'CHNGITMDISCOUNT',
        ACCustomField3: voucher.terms.CustomerID,
        ACCustomField4: app.core.getIntSetting('HHUserID', 0),
        ACCustomField5: invoice.VouTypeID,
        ACCustomField6: invoice.VouNumber,
        ACCustomField9: JSON.stringify({
          isConfirmInvoiceClassDisc: true,
          ItemInfo,
          HeaderInfo: {
            HeaderTotalQty: unitTotalOf(app, voucher, 'Invoice'),
            ...headerOf(voucher, ItemInfo),
          },
        }),
      });
      if (approval) voucher.change({ agreedDiscounts: asked });
      return approval !== undefined;
    },
  };
};
export default areAllowed;

type LineDiscount = ReturnType<typeof discountOf>;

function discountOf({ terms }: Voucher, line: Line) {
  const { BonusQty, ItemBonusCWQty, ItemCWQty, ItemProCWQty, ProQty, ...values } = line.Invoice;
  const ItemQty = line.IsCWItem ? ItemCWQty : values.ItemQty;
  const Bonus = line.IsCWItem ? ItemBonusCWQty + ItemProCWQty : BonusQty + ProQty;
  const listed = startPrices(line, 'Invoice', terms).ItemDiscountPer ?? 0;
  const OriginalDiscount = terms.toMoney(listed * values.ItemQtyPriceVal);
  const RequestedDiscount = values.ItemDiscountVal;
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

const headerOf = ({ terms, totals }: Voucher, lines: readonly LineDiscount[]) => ({
  HeaderOriginalDiscountValue: terms.toMoney(sumOf(lines, ({ OriginalDiscount }) => OriginalDiscount)),
  HeaderRequestedDiscountValue: totals.InvoiceItemDiscountVal,
  HeaderTotalNewVal: totals.InvoiceItemTotalVal,
});
