/** Gifts that a customer was promised: goods that are given in their place, and the invoice that has paid for them. */
import { grouped, sumOf } from '../../../base/arrays.ts';
import { exact } from '../../../core/utils/numbers.ts';
import { asRows } from '../../../data/sync/asRows.ts';
import type { SellingMapping } from '../../../data/tables/deliveries.ts';
import { decimal, int, type Row, type Table, text } from '../../../data/tables/table.ts';
import { placeKey, type StockPlace } from '../../../documents/places.ts';
import type { PlacesOfItems } from '../../../documents/vanPlaces.ts';

/**
 * Where the van has too few gifts, goods for sale are given away in their place: so many packs of sugar make a mug. They leave the
 * stock as what they were, and come into it as gifts, state by state.
 */
export interface Conversion {
  mapping: SellingMapping;
  /** How many gifts the van had before. */
  giftStock: number;
  parts: readonly ConvertedPart[];
}

export interface ConvertedPart {
  /** Where the goods for sale lay, with what was there, and where the gifts are. */
  from: StockPlace;
  to: StockPlace;
  sellingQty: number;
  giftQty: number;
}

/** The van's stock, as a voucher sees it. */
interface VanStock {
  readonly places: { Invoice: PlacesOfItems };
  line(ItemID: number): { readonly VanQty: number } | undefined;
}

/** How many are taken for so many gifts: as few as make whole gifts. */
function neededFor({ SellingItemQty, GiftItemQty }: SellingMapping, gifts: number): number {
  const fewest = Math.ceil((SellingItemQty * gifts) / GiftItemQty);
  const isWhole = (fewest * GiftItemQty) % SellingItemQty === 0;
  return isWhole ? fewest : SellingItemQty * Math.ceil(gifts / GiftItemQty);
}

/** Finds goods for sale that make so many gifts. Nothing when they do not make whole ones, or are too few. */
export function goodsForGifts(
  van: VanStock,
  mapping: SellingMapping,
  gifts: number,
  /** Stands as the batch of goods that have none. */
  noBatch: string,
): Conversion | undefined {
  const { SellingItemID, SellingItemQty, GiftItemID, GiftItemQty } = mapping;
  const parts: ConvertedPart[] = [];
  let left = neededFor(mapping, gifts);
  for (const from of van.places.Invoice.get(SellingItemID) ?? []) {
    const sellingQty = Math.min(left, from.ExistQty);
    if (sellingQty <= 0) continue;
    const giftQty = (sellingQty * GiftItemQty) / SellingItemQty;
    if (!Number.isInteger(giftQty)) return undefined;
    const to = { ...from, BatchID: 0, ItemBatch: noBatch, ExistQty: 0, ExistCWQty: 0 };
    parts.push({ from, to, sellingQty, giftQty });
    left -= sellingQty;
  }
  return left > 0 ? undefined : { mapping, giftStock: van.line(GiftItemID)?.VanQty ?? 0, parts };
}

/** Changes the van's stock as the voucher sees it. It changes for good when the voucher is saved. */
export function takeConversion(
  van: VanStock,
  { mapping: { SellingItemID, GiftItemID }, parts }: Conversion,
): void {
  for (const { from, to, sellingQty, giftQty } of parts) {
    move(van, SellingItemID, from, -sellingQty);
    move(van, GiftItemID, to, giftQty);
  }
}

function move(van: VanStock, ItemID: number, place: StockPlace, quantity: number): void {
  const places = new Map(van.places.Invoice);
  const known = places.get(ItemID) ?? [];
  const isHere = (one: StockPlace) => placeKey(one) === placeKey(place);
  const before = known.find(isHere);
  const changed = { ...(before ?? place), ExistQty: (before ?? place).ExistQty + quantity };
  places.set(ItemID, before ? known.map((one) => (isHere(one) ? changed : one)) : [...known, changed]);
  van.places.Invoice = places;
  const line = van.line(ItemID);
  if (line) Object.assign(line, { VanQty: line.VanQty + quantity });
}

// The invoice that has paid for them ----------------------------------------------------------------------------------

/** A line of that invoice, as the company knows it. */
const paid = {
  columns: {
    ItemID: int,
    InvoiceNumber: text,
    /** 2 when the tax authority has cleared it; nothing when it need not. */
    ZatcaStatusID: int.null,
    InvoiceItemQty: decimal,
    InvoiceItemPrice: decimal,
    InvoiceItemTotalVal: decimal,
    /** Shares, such as 0.15. */
    InvoiceItemTaxPer: decimal,
    InvoiceItemDiscountPer: decimal,
  },
};
export type PaidLine = Row<Table<(typeof paid)['columns']>>;

/** Its lines that are still worth something: the others have come back. */
export type GiftInvoice = readonly PaidLine[];

/** The invoice, of what the company answers. */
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

/**
 * Gifts are promised with an invoice, which has paid for them. What they are worth is taken from its lines in proportion: that is
 * what the tax authority is told.
 */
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

/** An earlier invoice that a promotion takes money off, since its customer has paid it in time. */
export interface DiscountedInvoice {
  InvoiceType: number;
  InvoiceNumber: string;
  InvoiceDate: string;
  InvoiceTotalVal: number;
  /** With the tax. */
  discount: number;
  /** None where this device does not know what was sold. */
  lines: GiftInvoice;
}

type ToMoney = (value: number) => number;

export const giftInvoiceVal = (invoice: GiftInvoice, toMoney: ToMoney): number =>
  toMoney(sumOf(invoice, ({ InvoiceItemTotalVal }) => InvoiceItemTotalVal));

/** The lines of the invoice with what the gifts take of each: together what they are worth, to the cent. */
export function relatedInvoice(invoice: GiftInvoice, giftVal: number, toMoney: ToMoney): RelatedInvoice {
  const TotalVoucherVal = giftInvoiceVal(invoice, toMoney);
  const shares = invoice
    .map((line) => ({
      ...line,
      InvoiceItemTotalVal: toMoney((line.InvoiceItemTotalVal * giftVal) / TotalVoucherVal),
    }))
    .sort((a, b) => b.InvoiceItemTotalVal - a.InvoiceItemTotalVal);
  let rest = toMoney(shares.reduce((left, line) => left - line.InvoiceItemTotalVal, giftVal));
  // What is too much the largest line bears, as far as it can, and then the next; what is missing goes to the smallest.
  for (const line of rest < 0 ? shares : shares.toReversed()) {
    const settled = Math.max(rest, -line.InvoiceItemTotalVal);
    line.InvoiceItemTotalVal = toMoney(line.InvoiceItemTotalVal + settled);
    rest = toMoney(rest - settled);
  }
  settleRates(shares, toMoney);
  // Lines of a rate are taxed together: what they are worth before tax adds up to what their total is.
  const before = new Map<number, { total: number; net: number }>();
  const InvoiceDetails = shares.map((line) => {
    const { InvoiceItemTaxPer: rate, InvoiceItemTotalVal } = line;
    const known = before.get(rate) ?? { total: 0, net: 0 };
    const total = toMoney(known.total + InvoiceItemTotalVal);
    const net = toMoney(total / (1 + rate));
    before.set(rate, { total, net });
    return valuesOf(line, toMoney(net - known.net), toMoney);
  });
  const sum = (field: keyof SharedLine) => exact(sumOf(InvoiceDetails, (line) => Number(line[field])));
  const { InvoiceNumber, ZatcaStatusID } = invoice.at(-1)!;
  return {
    InvoiceDetails,
    InvoiceNumber,
    ZatcaStatusID,
    TotalVoucherVal,
    TotalVoucherValue: sum('InvoiceItemQtyPriceVal'),
    TotalVoucherDiscountVal: sum('InvoiceItemDiscountVal'),
    TotalVoucherTaxValue: sum('InvoiceItemTaxVal'),
    TotalVoucherQty: sum('InvoiceItemQty'),
  };
}

/**
 * With their tax, goods of a rate cannot come to every amount: at 15 % there is 0.03 and 0.05, and nothing between them. What is over is then
 * taken from goods of another rate.
 */
function settleRates(shares: readonly PaidLine[], toMoney: ToMoney): void {
  const totalOf = (lines: readonly PaidLine[]) => sumOf(lines, (line) => line.InvoiceItemTotalVal);
  const largestOf = (lines: readonly PaidLine[]) =>
    lines.reduce((most, line) => (line.InvoiceItemTotalVal > most.InvoiceItemTotalVal ? line : most));
  const overOf = (rate: number, total: number): number => {
    const net = toMoney(total / (1 + rate));
    return toMoney(toMoney(total) - net - toMoney(net * rate));
  };
  const rates = [...grouped(shares, ({ InvoiceItemTaxPer }) => InvoiceItemTaxPer)];
  for (const [rate, lines] of rates) {
    const over = overOf(rate, totalOf(lines));
    if (over === 0) continue;
    const from = largestOf(lines);
    // The next lower amount is there, and so is the next higher one.
    const ways = [over, -over].flatMap((value) =>
      rates.map(([another, own]) => ({ value, another, own, to: largestOf(own) })),
    );
    const way = ways.find(
      ({ another, own, to, value }) =>
        another !== rate &&
        Math.min(from.InvoiceItemTotalVal - value, to.InvoiceItemTotalVal + value) >= 0 &&
        overOf(rate, totalOf(lines) - value) === 0 &&
        overOf(another, totalOf(own) + value) === 0,
    );
    if (!way) continue;
    from.InvoiceItemTotalVal = toMoney(from.InvoiceItemTotalVal - way.value);
    way.to.InvoiceItemTotalVal = toMoney(way.to.InvoiceItemTotalVal + way.value);
  }
}

function valuesOf(line: PaidLine, beforeTax: number, toMoney: ToMoney): SharedLine {
  const { InvoiceItemDiscountPer, InvoiceItemPrice, InvoiceItemQty, InvoiceItemTotalVal } = line;
  const gross = toMoney(InvoiceItemDiscountPer < 1 ? beforeTax / (1 - InvoiceItemDiscountPer) : 0);
  return {
    ...line,
    InvoiceItemBeforeTaxVal: beforeTax,
    InvoiceItemQtyPriceVal: gross,
    InvoiceItemTaxVal: toMoney(InvoiceItemTotalVal - beforeTax),
    InvoiceItemPrice: InvoiceItemQty ? toMoney(gross / InvoiceItemQty) : InvoiceItemPrice,
    InvoiceItemDiscountVal: gross ? toMoney(gross - beforeTax) : 0,
  };
}
