/**
 * Money that is given back beside an invoice, on a note of its own: the discount of a promotion, which the customer has besides
 * the whole invoice, or what gifts are worth, since the invoice that they were promised with has paid for them.
 */
import { exact } from '../../../core/utils/numbers.ts';
import { relatedInvoice } from '../delivery/giftInvoice.ts';
import type { Voucher } from '../Voucher.ts';
import type { Stamp } from './stamp.ts';

export interface CreditedLine {
  ItemID: number;
  ItemQty: number;
  ItemPrice: number;
  QtyPriceVal: number;
  DiscountVal: number;
  ItemTaxPer: number;
  TaxVal: number;
  TotalVal: number;
}

export interface CreditNote {
  lines: CreditedLine[];
  /** The invoice that it is about. */
  invoice: { type: number | null; number: string; date: string | null; total: number };
}

/** The tax authority wants one for gifts. Without it they just cost nothing. */
export const hasCreditNote = ({ kind, totals }: Voucher, isEInvoiced: boolean): boolean =>
  kind.isGiftDelivery ? isEInvoiced && totals.InvoiceItemTotalVal > 0 : totals.InvoiceCNDiscount > 0;

export function creditNoteOf(voucher: Voucher, { date, numbers }: Stamp): CreditNote | undefined {
  const { delivery, filled, terms, totals } = voucher;
  const { discountNote, invoice: own } = numbers;
  if (!discountNote || !own) return undefined;
  const total = totals.InvoiceItemTotalVal;
  if (!delivery?.invoice) {
    const invoice = { type: own.VouTypeID, number: own.VouNumber, date, total };
    return { invoice, lines: filled.filter(({ Invoice }) => Invoice.CNDiscount > 0).map(discountOf(terms)) };
  }
  const paid = relatedInvoice(delivery.invoice, total, terms.toMoney);
  return {
    invoice: { type: null, number: paid.InvoiceNumber, date: null, total: paid.TotalVoucherVal },
    lines: byItem(
      paid.InvoiceDetails.map((line) => ({
        ItemID: line.ItemID,
        ItemQty: line.InvoiceItemQty,
        ItemPrice: line.InvoiceItemPrice,
        QtyPriceVal: line.InvoiceItemQtyPriceVal,
        DiscountVal: line.InvoiceItemDiscountVal,
        ItemTaxPer: line.InvoiceItemTaxPer,
        TaxVal: line.InvoiceItemTaxVal,
        TotalVal: line.InvoiceItemTotalVal,
      })),
    ),
  };
}

const discountOf =
  ({ toMoney }: Voucher['terms']) =>
  ({
    ItemID,
    Invoice: { CNDiscount, CNDiscountTax, ItemTaxPer },
  }: Voucher['filled'][number]): CreditedLine => ({
    ...{ ItemID, ItemQty: 1, ItemPrice: CNDiscount, QtyPriceVal: CNDiscount, DiscountVal: 0 },
    ...{ ItemTaxPer, TaxVal: CNDiscountTax, TotalVal: toMoney(CNDiscount + CNDiscountTax) },
  });

/** An invoice may name an item twice, and a note names it once. */
function byItem(lines: readonly CreditedLine[]): CreditedLine[] {
  const known = new Map<number, CreditedLine>();
  for (const line of lines) {
    const before = known.get(line.ItemID);
    const sum = (field: keyof CreditedLine) => exact((before?.[field] ?? 0) + line[field]);
    const [ItemQty, QtyPriceVal] = [sum('ItemQty'), sum('QtyPriceVal')];
    const values = { DiscountVal: sum('DiscountVal'), TaxVal: sum('TaxVal'), TotalVal: sum('TotalVal') };
    const ItemPrice = before && ItemQty ? exact(QtyPriceVal / ItemQty) : line.ItemPrice;
    known.set(line.ItemID, { ...line, ...values, ItemQty, QtyPriceVal, ItemPrice });
  }
  return [...known.values()];
}
