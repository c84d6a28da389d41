/**
 * The rows that all priced documents are stored as: a header, and for each line a row for every state or serial that its goods come
 * from. The values of a line are shared out among its rows, so that together they are the line, to the cent. Goods in batches have
 * further rows, one for each batch.
 */
import { sumOf } from '../../../../base/arrays.ts';
import { spread } from '../../../../base/spread.ts';
import { exact } from '../../../../core/utils/numbers.ts';
import { SOUND } from '../../../../data/tables/stock.ts';
import { type Pieces, type PlacedQuantities, type Taken, USES } from '../../../../documents/places.ts';
import type { PartTotals } from '../../computeVoucher.ts';
import { voucherDiscount } from '../../entries/discountRules.ts';
import { partHeader } from '../../header.ts';
import type { Line, PartLine, ReturnedPart } from '../../lines.ts';
import { startPrices } from '../../unitPrices.ts';
import type { Voucher } from '../../Voucher.ts';
import type { PricedPart } from '../../voucherKinds.ts';
import type { Stamp } from '../stamp.ts';
import { documentOf } from '../voucherDocuments.ts';
import { type DocumentColumn, type DocumentName, renamedFor } from './documentColumns.ts';

/** Who made the document, when and under which number, and its totals. */
export function headerRow(
  voucher: Voucher,
  part: PricedPart,
  stamp: Stamp,
  document: DocumentName = part,
): object {
  const { header, kind } = voucher;
  const vou = stamp.numbers[documentOf[part]]!;
  const total = (name: keyof PartTotals): number => voucher.totals[`${part}${name}`];
  const goods = exact(total('ItemQtyPriceVal') + (kind.addsChargeToGoods ? total('ExtrachargeVal') : 0));
  const taxed = exact(goods - total('TotalDiscountVal'));
  const discount = partHeader(part, header);
  return {
    ...stamp.madeBy,
    CustomerID: voucher.terms.CustomerID,
    LineOfBusinessID: header.LOBID,
    ConfirmLogStr: header.ConfirmLogStr,
    ...renamedFor(document, {
      InvoiceType: vou.VouTypeID,
      InvoiceNumber: vou.VouNumber,
      InvoiceSerial: vou.CurrentSerial,
      InvoiceBarcode: vou.VouBarcode,
      InvoiceStatusID: 'A',
      InvoiceDate: stamp.date,
      InvoiceFiscDate: stamp.fiscDate,
      InvoiceNote: header.Notes,
      InvoiceQtyPriceVal: goods,
      InvoiceItemDiscountVal: total('ItemDiscountVal'),
      InvoicePromotionDiscountVal: total('ProDiscount'),
      InvoiceCashDiscountVal: total('CashDiscountVal'),
      InvoiceDiscountPer: part === 'Order' ? voucherDiscount(voucher, part).rate : discount.DiscountPer,
      InvoiceDiscountVal: total('HeaderDiscountVal') || discount.DiscountVal,
      InvoiceTotalDiscountVal: total('TotalDiscountVal'),
      InvoiceExtraChargeVal: total('ExtrachargeVal'),
      InvoiceTaxExciseItemVal: total('TaxExciseItemVal'),
      InvoiceTaxExciseBonusVal: total('TaxExciseBonusVal'),
      InvoiceTaxExciseBonusActualVal: total('TaxExciseBonusActualVal'),
      InvoiceTaxExciseTotalVal: total('TaxExciseTotalVal'),
      InvoiceTaxPer: taxed ? exact(total('ItemTaxVal') / taxed) : 0,
      InvoiceTaxVal: total('ItemTaxVal'),
      InvoiceStampVal: total('ItemStampTaxVal'),
      InvoiceTotalVal: total('ItemTotalVal'),
    }),
  };
}

/** A place as far as rows know it. */
type StoredPlace = Pick<PlacedQuantities, 'ItemStatusID' | 'ItemBatch' | Counted> & {
  /** The invoice that the goods there were sold with, where they come back from several. */
  sale?: ReturnedPart;
};
type Counted = keyof (Taken & Pieces);
const COUNTED = [...USES, 'ItemCWQty', 'ItemBonusCWQty', 'ItemProCWQty'] as const satisfies Counted[];

interface LineOfDocument {
  voucher: Voucher;
  part: PricedPart;
  line: Line;
  stamp: Stamp;
  /** Where it is not that of the part. */
  document?: DocumentName;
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
  if (taken.length === 0) return [{ ...line[part], ItemStatusID: SOUND, ItemBatch: stamp.noBatch }];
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
  { voucher, part, line, stamp, document = part }: LineOfDocument,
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
  const amounts = amountsOf(values, places, voucher);
  return places.map((place, index) => {
    const { sale } = place;
    const rates = sale?.worth ?? values;
    return {
      ...item,
      ItemStatusID: place.ItemStatusID,
      ItemBatch: place.ItemBatch,
      ...(sale && invoiceOf(sale)),
      ...renamedFor(document, {
        // Free goods may have none.
        InvoiceItemPrice: Math.max(0, rates.ItemPriceUnit1),
        InvoiceItemBasePrice: Math.max(0, sale?.ItemPrice ?? start.ItemPriceUnit1 ?? rates.ItemPriceUnit1),
        InvoiceCashDiscountPer: rates.CashDiscountPer,
        InvoiceItemDiscountPer: rates.ItemDiscountPer,
        InvoiceItemBaseDiscountPer: sale?.ItemDiscountPer ?? start.ItemDiscountPer ?? 0,
        InvoiceItemExtraChargePer: rates.ExtrachargePer,
        InvoiceItemTaxPer: rates.ItemTaxPer,
        InvoiceDate: stamp.date,
        InvoiceFiscDate: stamp.fiscDate,
        InvoiceItemQty: place.ItemQty,
        InvoiceItemBonusCustomQty: place.BonusQty,
        InvoiceItemBonusProQty: place.ProQty,
        InvoiceItemBonusTotalQty: place.BonusQty + place.ProQty,
        InvoiceItemCWQty: place.ItemCWQty,
        InvoiceItemBonusTotalCWQty: place.ItemBonusCWQty + place.ItemProCWQty,
        ...Object.fromEntries([...amounts].map(([column, ofPlaces]) => [column, ofPlaces[index]!])),
      }),
    };
  });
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

type Amount = keyof ReturnedPart['worth'];

/** The columns of amounts, each with the value of the line that it has a share of: by what is paid for, … */
const PAID = {
  InvoiceItemQtyPriceVal: 'ItemQtyPriceVal',
  InvoiceCashDiscountVal: 'CashDiscountVal',
  InvoiceItemDiscountVal: 'ItemDiscountVal',
  InvoiceItemPromotionDiscountVal: 'ProDiscount',
  InvoiceDiscountVal: 'HeaderDiscountVal',
  InvoiceItemLoyaltyDiscountVal: 'ItemLoyaltyDiscountVal',
  InvoiceItemTotalDiscountVal: 'ItemTotalDiscountVal',
  InvoiceItemExtraChargeVal: 'ExtrachargeVal',
  InvoiceItemTaxExciseItemVal: 'ItemTaxExciseItemVal',
  InvoiceItemTaxExciseTotalVal: 'ItemTaxExciseTotalVal',
  InvoiceItemTaxVal: 'ItemTaxVal',
  InvoiceItemStampVal: 'ItemStampVal',
  InvoiceItemTotalVal: 'ItemTotalVal',
} as const satisfies Partial<Record<DocumentColumn, Amount>>;

/** … and by what is given free. */
const FREE = {
  InvoiceItemTaxExciseBonusVal: 'ItemTaxExciseBonusVal',
  InvoiceItemTaxExciseBonusActualVal: 'ItemTaxExciseBonusActualVal',
  InvoiceItemTaxBonusVal: 'ItemTaxBonusVal',
} as const satisfies Partial<Record<DocumentColumn, Amount>>;

type AmountColumn = keyof typeof PAID | keyof typeof FREE;

/** Columns that others add up to, less some. */
const SUMS: readonly { sum: AmountColumn; of: readonly AmountColumn[]; less?: AmountColumn }[] = [
  {
    sum: 'InvoiceItemTotalDiscountVal',
    of: [
      'InvoiceCashDiscountVal',
      'InvoiceItemDiscountVal',
      'InvoiceItemPromotionDiscountVal',
      'InvoiceDiscountVal',
      'InvoiceItemLoyaltyDiscountVal',
    ],
  },
  {
    sum: 'InvoiceItemTaxExciseTotalVal',
    of: ['InvoiceItemTaxExciseItemVal', 'InvoiceItemTaxExciseBonusVal'],
  },
  {
    sum: 'InvoiceItemTotalVal',
    of: [
      'InvoiceItemQtyPriceVal',
      'InvoiceItemExtraChargeVal',
      'InvoiceItemTaxExciseTotalVal',
      'InvoiceItemTaxVal',
      'InvoiceItemStampVal',
    ],
    less: 'InvoiceItemTotalDiscountVal',
  },
];

/** Each column with its amounts in the places. */
type Amounts = Map<AmountColumn, readonly number[]>;

function amountsOf(line: PartLine, places: readonly StoredPlace[], { rfi, terms }: Voucher): Amounts {
  const { toMoney } = terms;
  const given = places.map(({ BonusQty, ProQty }) => BonusQty + ProQty);
  // What comes back from several invoices is worth in the rows of each what it was there.
  const sales = [...new Set(places.map(({ sale }) => sale))].map((sale) => {
    const sold = places.map((place) => (place.sale === sale ? place.ItemQty : 0));
    // A line of which nothing is sold may still be taxed.
    return { worth: sale?.worth ?? line, weights: sold.some(Boolean) ? sold : given };
  });
  const amounts: Amounts = new Map();
  const share = (column: AmountColumn, value: Amount) => {
    const ofSales = sales.map(({ weights, worth }) => spread(worth[value], weights, toMoney));
    amounts.set(
      column,
      places.map((_, row) => toMoney(sumOf(ofSales, (shares) => shares[row]!))),
    );
  };
  for (const [column, value] of Object.entries(PAID) as [AmountColumn, Amount][]) share(column, value);
  // Where a price was spread over free goods, these come back as paid ones, and their taxes with them.
  const isSpread =
    !given.some(Boolean) &&
    (rfi?.InvoiceHeader.IsNetPrice === 0 || places.some(({ sale }) => sale?.ofPiece?.spreadTax));
  for (const [column, value] of Object.entries(FREE) as [AmountColumn, Amount][]) {
    if (isSpread) share(column, value);
    else amounts.set(column, spread(line[value], given, toMoney));
  }
  return addedUp(amounts, toMoney);
}

/** Not only the columns come to what the line does: each row adds up as well, where that leaves none below nothing. */
function addedUp(amounts: Amounts, toMoney: (value: number) => number): Amounts {
  const total = (values: readonly number[]): number => toMoney(sumOf(values, (value) => value));
  for (const { sum, of, less } of SUMS) {
    const shared = amounts.get(sum)!;
    const made = shared.map((_, row) =>
      toMoney(total(of.map((one) => amounts.get(one)![row]!)) - (less ? amounts.get(less)![row]! : 0)),
    );
    // Of what is given away the company may pay the taxes.
    if (total(made) === total(shared) && made.every((value) => value >= 0)) amounts.set(sum, made);
  }
  return amounts;
}
