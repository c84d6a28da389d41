/**
 * The credit note beside an invoice: money that is given back on a note of its own. It is the discount of a promotion, which the customer
 * has besides the whole invoice, or has earned by paying an earlier one; or what gifts are worth, since the invoice that they were promised
 * with has paid for them.
 */
import { sumOf } from '../../../../base/arrays.ts';
import { taxGroupsOf } from '../../../../core/product/pricing.ts';
import { exact } from '../../../../core/utils/numbers.ts';
import { line as lineColumns, named, totals as totalColumns } from '../../../../data/tables/documents.ts';
import { SOUND } from '../../../../data/tables/stock.ts';
import type { Line } from '../../lines.ts';
import { type DiscountedInvoice, type RelatedInvoice, relatedInvoice } from '../../sources/giftDelivery.ts';
import type { Voucher } from '../../Voucher.ts';
import type { RowsOf } from '../draft.ts';
import type { Stamp } from '../stamp.ts';

/**
 * One item of the note. `QtyPriceVal` is the worth before discount and tax, so what gets taxed is
 * `QtyPriceVal` less `DiscountVal`. Every field is a number, and the `sum` helpers below rely on
 * that: they add up whatever field they are given by name.
 */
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

/**
 * The note before it becomes rows. The type and the date of the invoice may be null, since for
 * delivered gifts only its number and total are taken over.
 */
interface CreditNote {
  lines: CreditedLine[];
  /** What it comes to where nobody knows for which goods. */
  unnamed?: number;
  /** The invoice that it is about. */
  invoice: { type: number | null; number: string; date: string | null; total: number };
}

/**
 * Picks what the note is about, in a fixed order: an earlier invoice that earned a discount, then
 * the invoice saved along with it, then the one that gifts were promised with. Without a number
 * for the note there is none.
 */
export function creditNoteOf(voucher: Voucher, { date, numbers }: Stamp): CreditNote | undefined {
  const { delivery, discounted, filled, terms, totals } = voucher;
  const { discountNote, invoice: own } = numbers;
  // This comes before the check for an own invoice, because a discount on an earlier invoice is
  // credited even where the voucher makes no invoice now.
  if (discountNote && discounted) return noteAbout(discounted, terms);
  if (!discountNote || !own) return undefined;
  const total = totals.InvoiceItemTotalVal;
  if (!delivery?.invoice) {
    const invoice = { type: own.VouTypeID, number: own.VouNumber, date, total };
    // Lines without a credited discount stay out. If no line has one, the note still exists, with
    // an empty list of lines.
    return { invoice, lines: filled.filter(({ Invoice }) => Invoice.CNDiscount > 0).map(discountOf(terms)) };
  }
  // Here the total of the voucher's own invoice is the amount handed over to be credited, while
  // the number and the total that the note refers to come from the earlier invoice.
  const paid = relatedInvoice(delivery.invoice, total, terms.toMoney);
  return {
    invoice: { type: null, number: paid.InvoiceNumber, date: null, total: paid.TotalVoucherVal },
    lines: byItem(paid.InvoiceDetails.map(shareOf)),
  };
}

/** The money is taken off all goods of the invoice. */
function noteAbout(of: DiscountedInvoice, { toMoney }: Voucher['terms']): CreditNote {
  const { discount, InvoiceDate, InvoiceNumber, InvoiceTotalVal, InvoiceType } = of;
  const invoice = { type: InvoiceType, number: InvoiceNumber, date: InvoiceDate, total: InvoiceTotalVal };
  // With no goods to share the discount among, it is kept whole in `unnamed`; otherwise the money
  // would be in no line and so be lost to the header.
  if (of.lines.length === 0) return { invoice, lines: [], unnamed: discount };
  return { invoice, lines: relatedInvoice(of.lines, discount, toMoney).InvoiceDetails.map(shareOf) };
}

/**
 * Only the names change here; the amounts are taken as `relatedInvoice` has shared them out.
 */
const shareOf = (line: RelatedInvoice['InvoiceDetails'][number]): CreditedLine => ({
  ItemID: line.ItemID,
  ItemQty: line.InvoiceItemQty,
  ItemPrice: line.InvoiceItemPrice,
  QtyPriceVal: line.InvoiceItemQtyPriceVal,
  DiscountVal: line.InvoiceItemDiscountVal,
  ItemTaxPer: line.InvoiceItemTaxPer,
  TaxVal: line.InvoiceItemTaxVal,
  TotalVal: line.InvoiceItemTotalVal,
});

/**
 * The discount is written as one piece at the price of the discount. A discount of 10 with 1.5 of
 * tax gives a quantity of 1, a price and `QtyPriceVal` of 10, and a total of 11.5.
 */
const discountOf =
  ({ toMoney }: Voucher['terms']) =>
  ({ ItemID, Invoice: { CNDiscount, CNDiscountTax, ItemTaxPer } }: Line): CreditedLine => ({
    ItemID,
    ItemQty: 1,
    ItemPrice: CNDiscount,
    QtyPriceVal: CNDiscount,
    DiscountVal: 0,
    ItemTaxPer,
    TaxVal: CNDiscountTax,
    TotalVal: toMoney(CNDiscount + CNDiscountTax),
  });

/** An invoice may name an item twice, and a note names it once. */
function byItem(lines: readonly CreditedLine[]): CreditedLine[] {
  // A map keeps a key where it was first set, so the lines stay in the order in which their items
  // first appear.
  const known = new Map<number, CreditedLine>();
  for (const line of lines) {
    const before = known.get(line.ItemID);
    const sum = (field: keyof CreditedLine) => exact((before?.[field] ?? 0) + line[field]);
    const [ItemQty, QtyPriceVal] = [sum('ItemQty'), sum('QtyPriceVal')];
    const values = { DiscountVal: sum('DiscountVal'), TaxVal: sum('TaxVal'), TotalVal: sum('TotalVal') };
    // Two prices for one item become their average by quantity: 2 at 10 and 3 at 5 are worth 35,
    // so 5 at 7. A first line keeps its price, and a quantity of zero is never divided by.
    const ItemPrice = before && ItemQty ? exact(QtyPriceVal / ItemQty) : line.ItemPrice;
    known.set(line.ItemID, { ...line, ...values, ItemQty, QtyPriceVal, ItemPrice });
  }
  return [...known.values()];
}

/** What its lines come to. The tax authority adds up those of a rate before it taxes them, as on invoices. */
function taxed(
  lines: readonly CreditedLine[],
  { isEInvoicing, taxByRate, toMoney }: Voucher['terms'],
): { tax: number; total: number } {
  // Without e-invoicing the header is the plain sum of the rows' own taxes and totals.
  if (!isEInvoicing())
    return {
      tax: toMoney(sumOf(lines, ({ TaxVal }) => TaxVal)),
      total: toMoney(sumOf(lines, ({ TotalVal }) => TotalVal)),
    };
  // With e-invoicing the tax is worked out anew from the net of each rate, so it need not equal
  // the sum of the taxes that the rows carry.
  const net = lines.map((line) => [line.ItemTaxPer, line.QtyPriceVal - line.DiscountVal] as const);
  const { totalItemTaxVal: tax, totalItemTotalVal: total } = taxByRate(taxGroupsOf(net, toMoney));
  return { tax, total };
}

/**
 * Gives each column a zero. It has to be spread first in a row, so that the real values after it
 * win.
 */
const noneOf = (columns: object): Record<string, number> =>
  Object.fromEntries(Object.keys(columns).map((column) => [column, 0]));

/** It is stored as a return without goods. */
export const creditNoteRows: RowsOf = (voucher, stamp) => {
  const { discountNote: vou, invoice: own } = stamp.numbers;
  const note = creditNoteOf(voucher, stamp);
  // A voucher without such a note adds nothing, and `undefined` tells the caller so.
  if (!vou || !note) return undefined;
  const { discounted, header, terms } = voucher;
  // An unnamed amount goes into the header alone. A discount of 50 without goods gives
  // `ReturnQtyPriceVal` 0 + 50 and no detail rows.
  const { invoice, unnamed = 0 } = note;
  // A note about an earlier invoice is not tied to the one made now, so its `_InvoiceType` and
  // `_InvoiceNumber` stay null.
  const beside = discounted ? undefined : own;
  const key = { ReturnType: vou.VouTypeID, ReturnNumber: vou.VouNumber };
  const made = { ReturnDate: stamp.date, ReturnFiscDate: stamp.fiscDate };
  const sum = (field: keyof CreditedLine): number => terms.toMoney(sumOf(note.lines, (line) => line[field]));
  const { tax, total } = taxed(note.lines, terms);
  const rowOf = (line: CreditedLine) => {
    const item = voucher.line(line.ItemID);
    // The item may be from an earlier invoice and not be on this voucher. Its unit and excise then
    // come from the e-invoice data of the stamp, and failing that they are 0 or null.
    const known = item ?? stamp.eInvoice?.taxes.get(line.ItemID);
    return {
      ...noneOf(named('Return', lineColumns)),
      ...key,
      ...made,
      InvoiceID: null,
      InvoiceType: invoice.type ?? 0,
      InvoiceNumber: invoice.number,
      InvoiceDate: invoice.date,
      YearID: stamp.madeBy.YearID,
      ItemID: line.ItemID,
      ItemUnitListID: known?.ItemUnitListID ?? 0,
      ItemStatusID: SOUND,
      ItemBatch: stamp.noBatch,
      ItemNote: null,
      ClassID: item?.selling?.ClassID ?? null,
      ItemTaxExciseUnitID: known?.ItemTaxExciseUnitID ?? null,
      ItemTaxExciseVal: known?.ItemTaxExciseVal ?? 0,
      ItemTaxExcisePer: known?.ItemTaxExcisePer ?? 0,
      ReturnItemQtyPriceVal: line.QtyPriceVal,
      ReturnItemTotalDiscountVal: line.DiscountVal,
      ReturnItemTaxPer: line.ItemTaxPer,
      ReturnItemTaxVal: line.TaxVal,
      ReturnItemTotalVal: line.TotalVal,
      IncludedInReturnLimitValidation: 0,
      ReturnProductionDate: null,
    };
  };
  return {
    bfruReturnHeader: [
      {
        ...noneOf(named('Return', totalColumns)),
        ...stamp.madeBy,
        ...key,
        ...made,
        CustomerID: terms.CustomerID,
        LineOfBusinessID: header.LOBID,
        ReturnSerial: vou.CurrentSerial,
        ReturnBarcode: vou.VouBarcode,
        ReturnStatusID: 'A',
        ReturnNote: null,
        ReturnQtyPriceVal: sum('QtyPriceVal') + unnamed,
        ReturnTotalDiscountVal: sum('DiscountVal'),
        ReturnTaxVal: tax,
        ReturnTotalVal: total + unnamed,
        IsDeliveryNote: stamp.isDeliveryNote ? 1 : 0,
        ReturnInvoiceType: invoice.type,
        ReturnInvoiceNumber: invoice.number,
        ReturnInvoiceID: null,
        ReturnInvoiceGuid: null,
        ReturnInvoiceTotalVal: invoice.total,
        _InvoiceType: beside?.VouTypeID ?? null,
        _InvoiceNumber: beside?.VouNumber ?? null,
        DocumentType: null,
        DocumentNumber: null,
      },
    ],
    bfruReturnDetail: note.lines.map(rowOf),
  };
};
