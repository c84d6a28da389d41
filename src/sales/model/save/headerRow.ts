/** What the header of every document tells: who made it, when and under which number, and its totals. */
import { exact } from '../../../core/utils/numbers.ts';
import { voucherDiscount } from '../entries/voucherDiscount.ts';
import { partHeader } from '../header.ts';
import type { PricedPart } from '../kinds.ts';
import type { PartTotals } from '../totals.ts';
import type { Voucher } from '../Voucher.ts';
import { prefixed } from './lineRows.ts';
import type { Stamp } from './stamp.ts';
import type { DocumentRole } from './voucherDocuments.ts';

/**
 * Keys are columns without their prefix, values are totals without the name of the part: for an
 * order, PromotionDiscountVal is read from OrderProDiscount. What has to be worked out first, such
 * as QtyPriceVal and DiscountVal, is left to the function below.
 */
const totals = {
  ItemDiscountVal: 'ItemDiscountVal',
  PromotionDiscountVal: 'ProDiscount',
  CashDiscountVal: 'CashDiscountVal',
  TotalDiscountVal: 'TotalDiscountVal',
  ExtraChargeVal: 'ExtrachargeVal',
  TaxExciseItemVal: 'TaxExciseItemVal',
  TaxExciseBonusVal: 'TaxExciseBonusVal',
  TaxExciseBonusActualVal: 'TaxExciseBonusActualVal',
  TaxExciseTotalVal: 'TaxExciseTotalVal',
  TaxVal: 'ItemTaxVal',
  StampVal: 'ItemStampTaxVal',
  TotalVal: 'ItemTotalVal',
} as const satisfies Record<string, keyof PartTotals>;

/** `Invoice` names the columns of an invoice: `InvoiceNumber`, `InvoiceTotalVal`. */
export function headerRow(
  voucher: Voucher,
  part: PricedPart,
  role: DocumentRole,
  stamp: Stamp,
  name: string = part,
): object {
  // The role must have its number in the stamp by now, or reading VouTypeID below throws.
  const vou = stamp.numbers[role]!;
  // Totals go by part even where the columns go by name: an order written as `Invoice` reads
  // OrderItemTotalVal into InvoiceTotalVal.
  const total = (name: keyof PartTotals): number => voucher.totals[`${part}${name}`];
  const { header, kind } = voucher;
  // Goods of 100 with a charge of 5 count as 105 for such kinds, while ExtraChargeVal still tells
  // the 5.
  const QtyPriceVal = exact(
    total('ItemQtyPriceVal') + (kind.addsChargeToGoods ? total('ExtrachargeVal') : 0),
  );
  // What TaxPer is measured against: 105 less 5 of discounts leaves 100, so a tax of 15 gives the
  // fraction 0.15. A base of 0 gives 0 instead of a division by zero.
  const taxed = exact(QtyPriceVal - total('TotalDiscountVal'));
  // Its DiscountVal counts only where the total of header discounts is 0, its DiscountPer only
  // outside orders.
  const discount = partHeader(part, header);
  return {
    ...stamp.madeBy,
    CustomerID: voucher.terms.CustomerID,
    LineOfBusinessID: header.LOBID,
    ConfirmLogStr: header.ConfirmLogStr,
    ...prefixed(name, {
      Type: vou.VouTypeID,
      Number: vou.VouNumber,
      Serial: vou.CurrentSerial,
      Barcode: vou.VouBarcode,
      StatusID: 'A',
      Date: stamp.date,
      FiscDate: stamp.fiscDate,
      Note: header.Notes,
      ...Object.fromEntries(Object.entries(totals).map(([column, name]) => [column, total(name)])),
      QtyPriceVal,
      DiscountPer: part === 'Order' ? voucherDiscount(voucher, part).rate : discount.DiscountPer,
      DiscountVal: total('HeaderDiscountVal') || discount.DiscountVal,
      TaxPer: taxed ? exact(total('ItemTaxVal') / taxed) : 0,
    }),
  };
}
