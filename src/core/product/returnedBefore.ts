/**
 * What has come back from a customer's invoices and the company does not count yet: returns made here since it last did, and those
 * that still wait on the device. Nobody may return the same goods again.
 */
import { sumOf } from '../../base/arrays.ts';
import { spread } from '../../base/spread.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { EarlierLine } from '../../data/tables/earlierInvoices.ts';
import { exact } from '../utils/numbers.ts';
import { type CountedBy, isUncounted } from './uncountedWork.ts';

/** A line of a return. Without a type the salesman has only named the number of its invoice. */
export interface ReturnedGoods {
  InvoiceType: number | null;
  InvoiceNumber: string;
  ItemID: number;
  /** The serial, where the goods have one. */
  ItemBatch: string;
  ReturnItemQty: number;
  ReturnItemBonusCustomQty: number;
  ReturnItemBonusProQty: number;
  ReturnItemCWQty: number;
  /** Not told where the company only counts the goods. */
  ReturnItemTaxBonusVal?: number;
  ReturnItemTaxVal?: number;
  ReturnItemTotalVal?: number;
  /** Of what comes from one invoice alone: what its promotions have lost by that, on whatever items they had given it. */
  ReturnItemPromotionDiscountVal?: number | null;
  /** The document that took them back. */
  ReturnType?: number;
  ReturnNumber?: string;
}

export interface ReturnedBatch extends ReturnedGoods {
  BatchID: number;
}

const UNCOUNTED = isUncounted('?2');
const QUANTITIES = `d.ItemID, d.ItemBatch, d.ReturnItemQty, d.ReturnItemBonusCustomQty, d.ReturnItemBonusProQty,
  d.ReturnItemCWQty`;
const OF_RETURN = 'd ON d.ReturnType = h.ReturnType AND d.ReturnNumber = h.ReturnNumber';

type Asked = [customerId: number, by: CountedBy];

/** What a line does not tell the salesman may have typed for the whole return. */
const NUMBER = "COALESCE(NULLIF(d.InvoiceNumber, ''), h.ReturnInvoiceNumber)";

const RETURNED = sql<ReturnedGoods, Asked>`
  SELECT NULLIF(d.InvoiceType, 0) AS InvoiceType, ${NUMBER} AS InvoiceNumber, ${QUANTITIES},
    d.ReturnItemTaxBonusVal, d.ReturnItemTaxVal, d.ReturnItemTotalVal, d.ReturnType, d.ReturnNumber,
    CASE WHEN h.ReturnInvoiceType IS NOT NULL THEN d.ReturnItemPromotionDiscountVal END AS ReturnItemPromotionDiscountVal
  FROM bfruReturnHeader h JOIN bfruReturnDetail ${OF_RETURN}
  WHERE h.CustomerID = ?1 AND ${UNCOUNTED} AND ${NUMBER} IS NOT NULL
  ORDER BY h.ReturnDate, d.Id`;

const BATCHES = sql<ReturnedBatch, Asked>`
  SELECT h.ReturnInvoiceType AS InvoiceType, h.ReturnInvoiceNumber AS InvoiceNumber, d.BatchID, ${QUANTITIES}
  FROM bfruReturnHeader h JOIN bfruReturnBatchDetail ${OF_RETURN}
  WHERE h.CustomerID = ?1 AND ${UNCOUNTED} AND h.ReturnInvoiceNumber IS NOT NULL`;

/** What the downloaded data do not count, unless somebody else is asked. */
export const readReturnedGoods = (
  tx: Transaction,
  customerId: number,
  by: CountedBy = 'data',
): Promise<ReturnedGoods[]> => tx.getData(RETURNED, customerId, by);

/** What he has asked to give back, and what nobody has fetched yet. */
const REQUESTED = sql<ReturnedGoods, [customerId: number, withSent: 0 | 1]>`
  SELECT NULLIF(d.InvoiceType, 0) AS InvoiceType,
    COALESCE(NULLIF(d.InvoiceNumber, ''), h.ReturnInvoiceNumber) AS InvoiceNumber, d.ItemID, d.ItemBatch,
    d.ReturnRequestItemQty AS ReturnItemQty, d.ReturnRequestItemBonusCustomQty AS ReturnItemBonusCustomQty,
    d.ReturnRequestItemBonusProQty AS ReturnItemBonusProQty, d.ReturnRequestItemCWQty AS ReturnItemCWQty,
    d.ReturnRequestItemTaxVal AS ReturnItemTaxVal, d.ReturnRequestItemTotalVal AS ReturnItemTotalVal,
    d.ReturnRequestType AS ReturnType, d.ReturnRequestNumber AS ReturnNumber
  FROM bfruReturnRequestHeaderV2 h JOIN bfruReturnRequestDetailV2 d
    ON d.ReturnRequestType = h.ReturnRequestType AND d.ReturnRequestNumber = h.ReturnRequestNumber
  WHERE h.CustomerID = ?1 AND h.ReturnRequestStatusID = 'A' AND (?2 OR h._IsUploaded IS NOT 1) AND NOT EXISTS (SELECT 1 FROM bfruReturnHeader r
    WHERE r.DocumentType = h.ReturnRequestType AND r.DocumentNumber = h.ReturnRequestNumber AND r.ReturnStatusID = 'A')
  ORDER BY h.ReturnRequestDate, d.Id`;

/** What customers have asked to give back: it cannot be asked for twice, but may come back all the same. */
export const readRequestedGoods = async (
  tx: Transaction,
  customerId: number,
  isRequest: boolean,
  withSent: 0 | 1 = 1,
): Promise<ReturnedGoods[]> =>
  isRequest
    ? (await tx.getData(REQUESTED, customerId, withSent)).filter(({ InvoiceNumber }) => InvoiceNumber)
    : [];

export const readReturnedBatches = (
  tx: Transaction,
  customerId: number,
  by: CountedBy = 'data',
): Promise<ReturnedBatch[]> => tx.getData(BATCHES, customerId, by);

/** What the company itself does not count, since it has not received it. */
export const readWaitingGoods = async (
  tx: Transaction,
  customerId: number,
  isRequest: boolean,
): Promise<ReturnedGoods[]> => [
  ...(await readReturnedGoods(tx, customerId, 'company')),
  ...(await readRequestedGoods(tx, customerId, isRequest, 0)),
];
export const readWaitingBatches = (tx: Transaction, customerId: number): Promise<ReturnedBatch[]> =>
  readReturnedBatches(tx, customerId, 'company');

export const isFrom =
  ({ InvoiceType, InvoiceNumber }: { InvoiceType: number; InvoiceNumber: string }) =>
  (goods: ReturnedGoods): boolean =>
    goods.InvoiceNumber === InvoiceNumber && (goods.InvoiceType ?? InvoiceType) === InvoiceType;

// What is left -------------------------------------------------------------------------------------------------------

/** The values of a line, which go with the goods that were paid for. */
const PAID = [
  'InvoiceItemQtyPriceVal',
  'InvoiceItemDiscountVal',
  'InvoiceItemLoyaltyDiscountVal',
  'InvoiceItemPromotionDiscountVal',
  'InvoiceDiscountVal',
  'InvoiceCashDiscountVal',
  'InvoiceItemTotalDiscountVal',
  'InvoiceItemTaxExciseItemVal',
] as const satisfies (keyof EarlierLine)[];
/** And those that go with free ones. */
const FREE = [
  'InvoiceItemTaxExciseBonusVal',
  'InvoiceItemTaxBonusVal',
] as const satisfies (keyof EarlierLine)[];
const VALUES = [...PAID, ...FREE, 'InvoiceItemStampVal', 'InvoiceItemTaxVal', 'InvoiceItemTotalVal'] as const;
type Column = (typeof VALUES)[number];
type Values = Record<Column, number>;

type ToMoney = (value: number) => number;

/** The lines of one invoice without what has come back. */
export function withoutReturned(
  lines: readonly EarlierLine[],
  returned: readonly ReturnedGoods[],
  toMoney: ToMoney,
): EarlierLine[] {
  const left = lines.map((line) => ({ ...withTaxes(line) }));
  for (const goods of byDocument(returned)) takeBack(left, goods, toMoney);
  return left;
}

/** A return may have put an item into several states. It was paid for as a whole. */
export function byDocument(returned: readonly ReturnedGoods[]): ReturnedGoods[] {
  const documents = new Map<string, ReturnedGoods>();
  for (const [index, goods] of returned.entries()) {
    const { InvoiceNumber, InvoiceType, ItemID, ReturnNumber = index, ReturnType } = goods;
    const key = [ReturnType, ReturnNumber, InvoiceType, InvoiceNumber, ItemID].join('/');
    documents.set(key, addedUp(documents.get(key), goods));
  }
  return [...documents.values()];
}

const SUMS = [
  'ReturnItemQty',
  'ReturnItemBonusCustomQty',
  'ReturnItemBonusProQty',
  'ReturnItemCWQty',
  'ReturnItemTaxBonusVal',
  'ReturnItemTaxVal',
  'ReturnItemTotalVal',
  'ReturnItemPromotionDiscountVal',
] as const;

function addedUp(known: ReturnedGoods | undefined, goods: ReturnedGoods): ReturnedGoods {
  const sums = SUMS.filter((name) => typeof goods[name] === 'number').map((name) => [
    name,
    exact((known?.[name] ?? 0) + goods[name]!),
  ]);
  return { ...goods, ...Object.fromEntries(sums) };
}

/**
 * Takes goods off their invoice, and answers what it had not. Their value is their share of what the item had left, whatever the
 * salesman has paid for them: so what remains keeps its price, and together all returns come to what was paid, to the cent. An item
 * may stand on several lines, one for each state that it was sold in.
 */
export function takeBack(invoice: EarlierLine[], goods: ReturnedGoods, toMoney: ToMoney): ReturnedGoods {
  const lines = invoice.filter(({ ItemID }) => ItemID === goods.ItemID);
  const had = valuesOf(lines);
  const hadPaid = sumOf(lines, paidQty);
  const hadFree = sumOf(lines, freeQty);
  const rest = { ...goods };
  for (const line of lines) takeQuantities(line, rest);
  const part = 1 - quantityOf(rest) / (quantityOf(goods) || 1);
  if (part === 0) return rest;

  const backOf = (before: number, after: number) => (value: number) =>
    before > 0 ? worthOf(value / before, before - after, toMoney) : 0;
  const withPaid = backOf(hadPaid, sumOf(lines, paidQty));
  // Where the price is spread over free goods, these come back like the others.
  const withFree = lines[0]!.IsNetPrice ? backOf(hadFree, sumOf(lines, freeQty)) : withPaid;
  const left = { ...had };
  for (const name of PAID) left[name] = toMoney(had[name] - withPaid(had[name]));
  const lost = goods.ReturnItemPromotionDiscountVal;
  // Two discounts that were rounded up came to no more than the goods.
  const off = ['InvoiceCashDiscountVal', 'InvoiceItemDiscountVal', 'InvoiceDiscountVal'] as const;
  const besides = typeof lost === 'number' ? [] : (['InvoiceItemPromotionDiscountVal'] as const);
  const back = (name: Column) => had[name] - left[name];
  left.InvoiceItemDiscountVal += Math.max(
    0,
    toMoney(sumOf([...off, ...besides], back) - back('InvoiceItemQtyPriceVal')),
  );
  for (const name of FREE) left[name] = toMoney(had[name] - withFree(had[name]));
  const rate = lines[0]!.InvoiceItemTaxPer;
  const net = netOf(had);
  const netLeft = net - withPaid(net);
  const rounding =
    had.InvoiceItemTaxVal - had.InvoiceItemTaxBonusVal - net * rate - roundingBack(goods, rate) * part;
  left.InvoiceItemTaxVal = exact(netLeft * rate + left.InvoiceItemTaxBonusVal + rounding);
  left.InvoiceItemTotalVal = exact(netLeft + left.InvoiceItemTaxVal + left.InvoiceItemStampVal);
  for (const name of VALUES) shareOut(lines, name, left[name]);
  if (typeof lost === 'number') {
    takeOff(invoice, lost * part - withPaid(had.InvoiceItemPromotionDiscountVal), rate, toMoney);
  }
  return rest;
}

/**
 * What promotions have lost is off the invoice no more, whatever share of it had been on the goods that came back. The rest is off
 * all goods that are left. With the tax on it, a discount is worth the same on all of them: `rate` is that of the goods that bore it.
 */
function takeOff(invoice: readonly EarlierLine[], lost: number, rate: number, toMoney: ToMoney): void {
  if (toMoney(lost) === 0) return;
  const taxed = invoice.map(({ InvoiceItemTaxPer }) => (1 + InvoiceItemTaxPer) / (1 + rate));
  const before = invoice.map((line) => line.InvoiceItemPromotionDiscountVal);
  const values = invoice.map(
    (line, index) =>
      taxed[index]! *
      (line.InvoiceItemQtyPriceVal - line.InvoiceItemTotalDiscountVal + line.InvoiceItemPromotionDiscountVal),
  );
  const most = sumOf(values, (value) => Math.max(0, value));
  const left = Math.max(0, before.reduce((sum, value, index) => sum + value * taxed[index]!, 0) - lost);
  const shares = spread(toMoney(Math.min(left, most)), values, toMoney);
  for (const [index, line] of invoice.entries()) {
    const discount = taxed[index] === 1 ? shares[index]! : toMoney(shares[index]! / taxed[index]!);
    const less = before[index]! - discount;
    line.InvoiceItemPromotionDiscountVal = discount;
    line.InvoiceItemTotalDiscountVal = exact(line.InvoiceItemTotalDiscountVal - less);
    line.InvoiceItemTaxVal = exact(line.InvoiceItemTaxVal + less * line.InvoiceItemTaxPer);
    line.InvoiceItemTotalVal = exact(line.InvoiceItemTotalVal + less * (1 + line.InvoiceItemTaxPer));
  }
}

const valuesOf = (lines: readonly EarlierLine[]): Values =>
  Object.fromEntries(
    VALUES.map((name) => [name, exact(sumOf(lines, (line) => Number(line[name])))]),
  ) as Values;

/** What its tax is taken of. */
const netOf = ({ InvoiceItemStampVal, InvoiceItemTaxVal, InvoiceItemTotalVal }: Values): number =>
  exact(InvoiceItemTotalVal - InvoiceItemTaxVal - InvoiceItemStampVal);

/** What was made up for of the tax, so that the last return brings what rounding has left of it. */
function roundingBack(
  { ReturnItemTaxBonusVal = 0, ReturnItemTaxVal = 0, ReturnItemTotalVal = 0 }: ReturnedGoods,
  rate: number,
): number {
  return ReturnItemTaxVal - ReturnItemTaxBonusVal - (ReturnItemTotalVal - ReturnItemTaxVal) * rate;
}

/** What goods take with them of a value that each piece has: returns are calculated in the same way. */
export const worthOf = (ofPiece: number, quantity: number, toMoney: ToMoney): number =>
  toMoney(exact(ofPiece) * quantity);

/** How many pieces the price was paid for: where it is spread over free goods, for them as well. */
const paidQty = ({ InvoiceItemBonusTotalQty, InvoiceItemQty, IsNetPrice }: EarlierLine): number =>
  IsNetPrice ? InvoiceItemQty : InvoiceItemQty + InvoiceItemBonusTotalQty;

const freeQty = ({ InvoiceItemBonusTotalQty, IsNetPrice }: EarlierLine): number =>
  IsNetPrice ? InvoiceItemBonusTotalQty : 0;

const quantityOf = (goods: ReturnedGoods): number =>
  goods.ReturnItemQty + goods.ReturnItemBonusCustomQty + goods.ReturnItemBonusProQty;

/** What went back is taken off both. */
function takeQuantities(line: EarlierLine, rest: ReturnedGoods): void {
  const take = (of: 'ReturnItemQty' | 'ReturnItemBonusCustomQty' | 'ReturnItemBonusProQty', has: number) => {
    const quantity = Math.max(0, Math.min(rest[of], has));
    rest[of] -= quantity;
    return quantity;
  };
  const paid = take('ReturnItemQty', line.InvoiceItemQty);
  const custom = take('ReturnItemBonusCustomQty', line.InvoiceItemBonusCustomQty);
  const promoted = take('ReturnItemBonusProQty', line.InvoiceItemBonusProQty);
  // Where the price is spread over free goods, these come back as paid ones.
  const spread = line.IsNetPrice
    ? 0
    : take('ReturnItemQty', line.InvoiceItemBonusTotalQty - custom - promoted);
  const spreadPromoted = Math.min(spread, line.InvoiceItemBonusProQty - promoted);
  line.InvoiceItemQty -= paid;
  line.InvoiceItemBonusCustomQty -= custom + spread - spreadPromoted;
  line.InvoiceItemBonusProQty -= promoted + spreadPromoted;
  line.InvoiceItemBonusTotalQty -= custom + promoted + spread;
  const pieces = Math.min(rest.ReturnItemCWQty, line.InvoiceItemCWQty);
  line.InvoiceItemCWQty -= pieces;
  rest.ReturnItemCWQty -= pieces;
}

/** What an item has left of a value, by what each of its lines has left of it. */
function shareOut(lines: readonly EarlierLine[], name: Column, value: number): void {
  const quantity = sumOf(lines, paidQty);
  const last = lines.findLast((line) => paidQty(line) > 0) ?? lines[0]!;
  let rest = value;
  for (const line of lines.filter((one) => one !== last)) {
    const share = quantity > 0 ? exact((value * paidQty(line)) / quantity) : 0;
    line[name] = share;
    rest -= share;
  }
  last[name] = exact(rest);
}

/** A line with what was charged besides the price. Where that is spread over free goods, it has its discounts in it. */
export function withTaxes<Line extends EarlierLine>(line: Line): Line {
  const told = withToldTaxes(line);
  if (line.IsNetPrice) return told;
  return {
    ...told,
    InvoiceItemQtyPriceVal: exact(line.InvoiceItemQtyPriceVal - line.InvoiceItemTotalDiscountVal),
    InvoiceItemDiscountVal: 0,
    InvoiceItemPromotionDiscountVal: 0,
    InvoiceItemLoyaltyDiscountVal: 0,
    InvoiceDiscountVal: 0,
    InvoiceCashDiscountVal: 0,
    InvoiceItemTotalDiscountVal: 0,
    InvoiceItemTaxExciseItemVal: exact(
      Number(told.InvoiceItemTaxExciseItemVal) + Number(told.InvoiceItemTaxExciseBonusVal),
    ),
    InvoiceItemTaxExciseBonusVal: 0,
  };
}

/** A line with its taxes: where the company does not tell them, they follow from the rest. */
function withToldTaxes<Line extends EarlierLine>(line: Line): Line {
  if (typeof line.InvoiceItemTaxBonusVal === 'number') return line;
  const { InvoiceItemTaxVal, InvoiceItemTotalVal } = line;
  const net = InvoiceItemTotalVal - InvoiceItemTaxVal;
  const besides = net - line.InvoiceItemQtyPriceVal + line.InvoiceItemTotalDiscountVal;
  const onFree = line.InvoiceItemBonusTotalQty > 0 ? InvoiceItemTaxVal - net * line.InvoiceItemTaxPer : 0;
  return {
    ...line,
    InvoiceItemTaxExciseItemVal: exact(Math.max(0, besides)),
    InvoiceItemTaxExciseBonusVal: 0,
    InvoiceItemTaxBonusVal: exact(Math.max(0, onFree)),
    InvoiceItemStampVal: 0,
  };
}
