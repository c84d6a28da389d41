/**
 * The rows that a line is stored as: one for each state or serial that its goods come from. The values of the line are shared
 * out among them, so that together they are the line, to the cent. Goods in batches have further rows, one for each batch.
 */
import { sumOf } from '../../../base/arrays.ts';
import { spread } from '../../../base/spread.ts';
import { type Pieces, type PlacedQuantities, type Taken, USES } from '../../../documents/places.ts';
import { startPrices } from '../items/startPrices.ts';
import type { PricedPart } from '../kinds.ts';
import type { Line } from '../lines.ts';
import type { PartLine } from '../partFields.ts';
import type { ReturnedPart } from '../returns/earlierSales.ts';
import type { Voucher } from '../Voucher.ts';
import type { Stamp } from './stamp.ts';

/** The columns of values, with those of the line: what is paid for, and what is free. */
const paid = {
  ItemQtyPriceVal: 'ItemQtyPriceVal',
  CashDiscountVal: 'CashDiscountVal',
  ItemDiscountVal: 'ItemDiscountVal',
  ItemPromotionDiscountVal: 'ProDiscount',
  DiscountVal: 'HeaderDiscountVal',
  ItemLoyaltyDiscountVal: 'ItemLoyaltyDiscountVal',
  ItemTotalDiscountVal: 'ItemTotalDiscountVal',
  ItemExtraChargeVal: 'ExtrachargeVal',
  ItemTaxExciseItemVal: 'ItemTaxExciseItemVal',
  ItemTaxExciseTotalVal: 'ItemTaxExciseTotalVal',
  ItemTaxVal: 'ItemTaxVal',
  ItemStampVal: 'ItemStampVal',
  ItemTotalVal: 'ItemTotalVal',
} as const satisfies Record<string, keyof ReturnedPart['worth']>;

const free = {
  ItemTaxExciseBonusVal: 'ItemTaxExciseBonusVal',
  ItemTaxExciseBonusActualVal: 'ItemTaxExciseBonusActualVal',
  ItemTaxBonusVal: 'ItemTaxBonusVal',
} as const satisfies Record<string, keyof ReturnedPart['worth']>;

type Column = keyof typeof paid | keyof typeof free;

/** Columns that others add up to, less some. */
const sums: readonly [Column, plus: readonly Column[], minus?: Column][] = [
  [
    'ItemTotalDiscountVal',
    [
      'CashDiscountVal',
      'ItemDiscountVal',
      'ItemPromotionDiscountVal',
      'DiscountVal',
      'ItemLoyaltyDiscountVal',
    ],
  ],
  ['ItemTaxExciseTotalVal', ['ItemTaxExciseItemVal', 'ItemTaxExciseBonusVal']],
  [
    'ItemTotalVal',
    ['ItemQtyPriceVal', 'ItemExtraChargeVal', 'ItemTaxExciseTotalVal', 'ItemTaxVal', 'ItemStampVal'],
    'ItemTotalDiscountVal',
  ],
];

/** A place as far as rows know it. */
type StoredPlace = Pick<PlacedQuantities, 'ItemStatusID' | 'ItemBatch' | Counted> & {
  /** The invoice that the goods there were sold with, where they come back from several. */
  sale?: ReturnedPart;
};
type Counted = keyof (Taken & Pieces);
const COUNTED = [...USES, 'ItemCWQty', 'ItemBonusCWQty', 'ItemProCWQty'] as const satisfies Counted[];

export interface LineOfDocument {
  voucher: Voucher;
  part: PricedPart;
  line: Line;
  stamp: Stamp;
  /** What the columns begin with, where that is not the name of the part. */
  name?: string;
}

type StoredRow = Pick<StoredPlace, 'ItemStatusID'>;

export function lineRows(of: LineOfDocument): { rows: StoredRow[]; batches: StoredRow[] } {
  const taken = of.line[of.part].places.filter(({ TotalQty }) => TotalQty > 0);
  const batches = taken.filter(({ BatchID }) => BatchID !== 0);
  const batchRows = rowsOf(of, batches).map((row, index) => {
    const { BatchID, BatchNumber = null, ProductionDate = null, ExpiryDate = null } = batches[index]!;
    return { ...row, BatchID, BatchNumber, ProductionDate, ExpiryDate };
  });
  const places = bySale(wholePlaces(of, taken), of.line[of.part].sales);
  return { rows: rowsOf(of, places), batches: batchRows };
}

/** Batches of one state are one place here, and what has no stock comes from nowhere in particular. */
function wholePlaces(
  { line, part, stamp }: LineOfDocument,
  taken: readonly PlacedQuantities[],
): StoredPlace[] {
  if (taken.length === 0) return [{ ...line[part], ItemStatusID: 0, ItemBatch: stamp.noBatch }];
  const places = new Map<string, StoredPlace>();
  for (const place of taken) {
    const ItemBatch = place.BatchID === 0 ? place.ItemBatch : stamp.noBatch;
    const key = `${place.ItemStatusID}/${ItemBatch}`;
    const known = places.get(key);
    const sums = COUNTED.map((name) => [name, place[name] + (known?.[name] ?? 0)]);
    places.set(key, { ItemStatusID: place.ItemStatusID, ItemBatch, ...Object.fromEntries(sums) });
  }
  return [...places.values()];
}

type Left = { sale: ReturnedPart; quantity: number };

/** What comes back from several invoices has a row for each of them. */
function bySale(places: readonly StoredPlace[], sales: readonly ReturnedPart[]): readonly StoredPlace[] {
  if (sales.length === 0) return places;
  const left = sales.map((sale): Left => ({ sale, quantity: sale.ItemQty }));
  return places.flatMap((place) => {
    const taken = takeFrom(left, place.ItemQty);
    const parts = taken.length > 0 ? taken : [{ ItemQty: 0, sale: sales.at(-1)! }];
    const quantities = parts.map(({ ItemQty }) => ItemQty);
    const pieces = spread(place.ItemCWQty, quantities, Math.round);
    // Free goods stand in the first row of their place.
    return parts.map((part, index) => ({
      ...place,
      ...(index > 0 && { BonusQty: 0, ProQty: 0, ItemBonusCWQty: 0, ItemProCWQty: 0 }),
      ...part,
      ItemCWQty: pieces[index]!,
    }));
  });
}

function takeFrom(left: Left[], quantity: number): Pick<StoredPlace, 'ItemQty' | 'sale'>[] {
  const parts: Pick<StoredPlace, 'ItemQty' | 'sale'>[] = [];
  for (let rest = quantity; rest > 0; ) {
    const [next] = left;
    const ItemQty = next ? Math.min(rest, next.quantity) : rest;
    parts.push({ ItemQty, ...(next && { sale: next.sale }) });
    rest -= ItemQty;
    if (!next) continue;
    next.quantity -= ItemQty;
    if (next.quantity === 0) left.shift();
  }
  return parts;
}

function rowsOf(
  { voucher, part, line, stamp, name = part }: LineOfDocument,
  places: readonly StoredPlace[],
): StoredRow[] {
  const values = line[part];
  const start = startPrices(line, part, voucher.terms);
  const item = {
    YearID: stamp.madeBy.YearID,
    ItemID: line.ItemID,
    ItemUnitListID: line.ItemUnitListID,
    ItemNote: voucher.noteOf(line) ?? null,
    ClassID: (part === 'Return' ? line.returning : line.selling)?.ClassID ?? null,
    ItemTaxExciseUnitID: line.ItemTaxExciseUnitID,
    ItemTaxExciseVal: line.ItemTaxExciseVal,
    ItemTaxExcisePer: line.ItemTaxExcisePer,
  };
  const ratesOf = ({ sale }: StoredPlace) => {
    const { CashDiscountPer, ExtrachargePer, ItemDiscountPer, ItemPriceUnit1, ItemTaxPer } =
      sale?.worth ?? values;
    return {
      ItemPrice: ItemPriceUnit1,
      ItemBasePrice: sale?.ItemPrice ?? start.ItemPriceUnit1 ?? ItemPriceUnit1,
      CashDiscountPer,
      ItemDiscountPer,
      ItemBaseDiscountPer: sale?.ItemDiscountPer ?? start.ItemDiscountPer ?? 0,
      ItemExtraChargePer: ExtrachargePer,
      ItemTaxPer,
      Date: stamp.date,
      FiscDate: stamp.fiscDate,
    };
  };
  const given = places.map(({ BonusQty, ProQty }) => BonusQty + ProQty);
  const amounts = addedUp(
    new Map([...paidShares(values, places, given, voucher), ...shares(free, values, given, voucher)]),
    voucher,
  );
  return places.map((place, index) => ({
    ...item,
    ItemStatusID: place.ItemStatusID,
    ItemBatch: place.ItemBatch,
    ...(place.sale && invoiceOf(place.sale)),
    ...prefixed(name, {
      ...ratesOf(place),
      ItemQty: place.ItemQty,
      ItemBonusCustomQty: place.BonusQty,
      ItemBonusProQty: place.ProQty,
      ItemBonusTotalQty: place.BonusQty + place.ProQty,
      ItemCWQty: place.ItemCWQty,
      ItemBonusTotalCWQty: place.ItemBonusCWQty + place.ItemProCWQty,
      ...Object.fromEntries([...amounts].map(([column, ofPlaces]) => [column, ofPlaces[index]!])),
    }),
  }));
}

/** The columns that name the invoice of returned goods. */
export const invoiceOf = ({
  InvoiceID,
  InvoiceType,
  InvoiceNumber,
  InvoiceDate = null,
}: {
  InvoiceID: number;
  InvoiceType: number;
  InvoiceNumber: string;
  InvoiceDate?: string | null;
}) => ({ InvoiceID: InvoiceID || null, InvoiceType, InvoiceNumber, InvoiceDate });

/** Each column with its amounts in the places. */
type Amounts = Map<Column, readonly number[]>;

const shares = (
  columns: Readonly<Partial<Record<Column, keyof ReturnedPart['worth']>>>,
  values: ReturnedPart['worth'],
  weights: readonly number[],
  { terms }: Voucher,
): [Column, readonly number[]][] =>
  Object.entries(columns).map(([column, field]) => [
    column as Column,
    spread(values[field] as number, weights, terms.toMoney),
  ]);

/** What comes back from several invoices is worth in the rows of each what it was there. */
function paidShares(
  line: PartLine,
  places: readonly StoredPlace[],
  given: readonly number[],
  { terms: { toMoney } }: Voucher,
): [Column, readonly number[]][] {
  const sales = [...new Set(places.map(({ sale }) => sale))].map((sale) => {
    const sold = places.map((place) => (place.sale === sale ? place.ItemQty : 0));
    // A line of which nothing is sold may still be taxed.
    return { worth: sale?.worth ?? line, weights: sold.some(Boolean) ? sold : given };
  });
  return Object.entries(paid).map(([column, field]) => {
    const ofSales = sales.map(({ weights, worth }) => spread(worth[field], weights, toMoney));
    return [column as Column, places.map((_, row) => toMoney(sumOf(ofSales, (shares) => shares[row]!)))];
  });
}

/** Not only the columns come to what the line does: each row adds up as well, where that leaves none below nothing. */
function addedUp(amounts: Amounts, { terms: { toMoney } }: Voucher): Amounts {
  const total = (values: readonly number[]): number => toMoney(sumOf(values, (value) => value));
  for (const [column, plus, minus] of sums) {
    const shared = amounts.get(column)!;
    const made = shared.map((_, row) =>
      toMoney(total(plus.map((one) => amounts.get(one)![row]!)) - (minus ? amounts.get(minus)![row]! : 0)),
    );
    // Of what is given away the company may pay the taxes.
    if (total(made) === total(shared) && made.every((value) => value >= 0)) amounts.set(column, made);
  }
  return amounts;
}

export const prefixed = (part: string, columns: Readonly<Record<string, unknown>>): Record<string, unknown> =>
  Object.fromEntries(Object.entries(columns).map(([name, value]) => [`${part}${name}`, value]));
