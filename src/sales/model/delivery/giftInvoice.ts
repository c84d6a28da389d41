/**
 * Gifts are promised with an invoice, which has paid for them. What they are worth is taken from its lines in proportion: that is
 * what the tax authority is told.
 */
import { sumOf } from '../../../base/arrays.ts';
import { exact } from '../../../core/utils/numbers.ts';
import { asRows } from '../../../data/sync/asRows.ts';
import { decimal, int, type Row, type Table, text } from '../../../data/tables/table.ts';

/** As the company knows its lines. */
const paid = {
  columns: {
    ItemID: int,
    InvoiceNumber: text,
    /** 2 when the tax authority has cleared it; nothing when it need not. */
    ZatcaStatusID: int.null,
    ...{ InvoiceItemQty: decimal, InvoiceItemPrice: decimal, InvoiceItemTotalVal: decimal },
    /** Shares, such as 0.15. */
    ...{ InvoiceItemTaxPer: decimal, InvoiceItemDiscountPer: decimal },
  },
};
export type PaidLine = Row<Table<(typeof paid)['columns']>>;

/** Only lines that are still worth something: the others have come back. */
export type GiftInvoice = readonly PaidLine[];

/** As the company answers it. */
export const giftInvoiceOf = (rows: unknown): GiftInvoice =>
  asRows(paid, rows, ['ItemID', 'InvoiceNumber']).filter(
    ({ InvoiceItemTotalVal }) => InvoiceItemTotalVal !== 0,
  );

interface SharedLine extends PaidLine {
  InvoiceItemBeforeTaxVal: number;
  InvoiceItemQtyPriceVal: number;
  InvoiceItemTaxVal: number;
  InvoiceItemDiscountVal: number;
}

export interface RelatedInvoice {
  InvoiceDetails: readonly SharedLine[];
  InvoiceNumber: string;
  ZatcaStatusID: number | null;
  /** What the invoice is worth. */
  TotalVoucherVal: number;
  // What of it the gifts take.
  TotalVoucherValue: number;
  TotalVoucherDiscountVal: number;
  TotalVoucherTaxValue: number;
  TotalVoucherQty: number;
}

type ToMoney = (value: number) => number;

export const worthOf = (invoice: GiftInvoice, toMoney: ToMoney): number =>
  toMoney(sumOf(invoice, ({ InvoiceItemTotalVal }) => InvoiceItemTotalVal));

/** Its lines with what the gifts take of each: together what they are worth, to the cent. */
export function relatedInvoice(invoice: GiftInvoice, giftVal: number, toMoney: ToMoney): RelatedInvoice {
  const TotalVoucherVal = worthOf(invoice, toMoney);
  const shares = invoice
    .map((line) => ({
      ...line,
      InvoiceItemTotalVal: toMoney((line.InvoiceItemTotalVal * giftVal) / TotalVoucherVal),
    }))
    .sort((a, b) => b.InvoiceItemTotalVal - a.InvoiceItemTotalVal);
  const rest = toMoney(shares.reduce((left, line) => left - line.InvoiceItemTotalVal, giftVal));
  // What is too much the largest line can bear; what is missing goes to the smallest.
  const settled = shares.at(rest < 0 ? 0 : -1);
  if (settled) settled.InvoiceItemTotalVal = toMoney(settled.InvoiceItemTotalVal + rest);
  const InvoiceDetails = shares.map((line) => valuesOf(line, toMoney));
  const sum = (field: keyof SharedLine) => exact(sumOf(InvoiceDetails, (line) => Number(line[field])));
  const { InvoiceNumber, ZatcaStatusID } = invoice.at(-1)!;
  return {
    ...{ InvoiceDetails, InvoiceNumber, ZatcaStatusID, TotalVoucherVal },
    TotalVoucherValue: sum('InvoiceItemQtyPriceVal'),
    TotalVoucherDiscountVal: sum('InvoiceItemDiscountVal'),
    TotalVoucherTaxValue: sum('InvoiceItemTaxVal'),
    TotalVoucherQty: sum('InvoiceItemQty'),
  };
}

function valuesOf(line: PaidLine, toMoney: ToMoney): SharedLine {
  const { InvoiceItemDiscountPer, InvoiceItemPrice, InvoiceItemQty, InvoiceItemTaxPer } = line;
  const beforeTax = line.InvoiceItemTotalVal / (1 + InvoiceItemTaxPer);
  const gross = toMoney(InvoiceItemDiscountPer < 1 ? beforeTax / (1 - InvoiceItemDiscountPer) : 0);
  return {
    ...line,
    InvoiceItemBeforeTaxVal: toMoney(beforeTax),
    InvoiceItemQtyPriceVal: gross,
    InvoiceItemTaxVal: toMoney(beforeTax * InvoiceItemTaxPer),
    InvoiceItemPrice: InvoiceItemQty ? toMoney(gross / InvoiceItemQty) : InvoiceItemPrice,
    InvoiceItemDiscountVal: toMoney(gross * InvoiceItemDiscountPer),
  };
}
