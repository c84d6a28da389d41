/**
 * What has come back from a customer's invoices and the company does not count yet: returns made here since it last did, and those
 * that still wait on the device. Nobody may return the same goods again.
 */
import { ALL_COUNTED, countedReturns, isUncounted } from '../../../core/product/countedReturns.ts';
import { exact } from '../../../core/utils/numbers.ts';
import type { Transaction } from '../../../data/database/types.ts';
import { sql } from '../../../data/sql.ts';
import type { EarlierLine } from '../../../data/tables/earlierInvoices.ts';
import { byItem } from '../places.ts';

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
  ReturnItemTaxVal?: number;
  ReturnItemTotalVal?: number;
}

export interface ReturnedBatch extends ReturnedGoods {
  BatchID: number;
}

const UNCOUNTED = isUncounted('?2');
const QUANTITIES = `d.ItemID, d.ItemBatch, d.ReturnItemQty, d.ReturnItemBonusCustomQty, d.ReturnItemBonusProQty,
  d.ReturnItemCWQty`;
const OF_RETURN = 'd ON d.ReturnType = h.ReturnType AND d.ReturnNumber = h.ReturnNumber';

type Asked = [customerId: number, counted: string];

/** What a line does not tell the salesman may have typed for the whole return. */
const NUMBER = "COALESCE(NULLIF(d.InvoiceNumber, ''), h.ReturnInvoiceNumber)";

const RETURNED = sql<ReturnedGoods, Asked>`
  SELECT NULLIF(d.InvoiceType, 0) AS InvoiceType, ${NUMBER} AS InvoiceNumber, ${QUANTITIES},
    d.ReturnItemTaxVal, d.ReturnItemTotalVal
  FROM bfruReturnHeader h JOIN bfruReturnDetail ${OF_RETURN}
  WHERE h.CustomerID = ?1 AND ${UNCOUNTED} AND ${NUMBER} IS NOT NULL
  ORDER BY h.ReturnDate, d.Id`;

const BATCHES = sql<ReturnedBatch, Asked>`
  SELECT h.ReturnInvoiceType AS InvoiceType, h.ReturnInvoiceNumber AS InvoiceNumber, d.BatchID, ${QUANTITIES}
  FROM bfruReturnHeader h JOIN bfruReturnBatchDetail ${OF_RETURN}
  WHERE h.CustomerID = ?1 AND ${UNCOUNTED} AND h.ReturnInvoiceNumber IS NOT NULL`;

/** What the downloaded data does not count, unless it is said what is counted. */
export const readReturnedGoods = (
  tx: Transaction,
  customerId: number,
  counted = countedReturns(tx),
): Promise<ReturnedGoods[]> => tx.getData(RETURNED, customerId, counted);
export const readReturnedBatches = (
  tx: Transaction,
  customerId: number,
  counted = countedReturns(tx),
): Promise<ReturnedBatch[]> => tx.getData(BATCHES, customerId, counted);

/** What the company itself does not count, since it has not received it. */
export const readWaitingGoods = (tx: Transaction, customerId: number): Promise<ReturnedGoods[]> =>
  readReturnedGoods(tx, customerId, ALL_COUNTED);
export const readWaitingBatches = (tx: Transaction, customerId: number): Promise<ReturnedBatch[]> =>
  readReturnedBatches(tx, customerId, ALL_COUNTED);

export const isFrom =
  ({ InvoiceType, InvoiceNumber }: { InvoiceType: number; InvoiceNumber: string }) =>
  (goods: ReturnedGoods): boolean =>
    goods.InvoiceNumber === InvoiceNumber && (goods.InvoiceType ?? InvoiceType) === InvoiceType;

// What is left -------------------------------------------------------------------------------------------------------

/** The values of a line, which go with its goods. */
const VALUES = [
  'InvoiceItemQtyPriceVal',
  'InvoiceItemDiscountVal',
  'InvoiceItemLoyaltyDiscountVal',
  'InvoiceItemPromotionDiscountVal',
  'InvoiceDiscountVal',
  'InvoiceCashDiscountVal',
  'InvoiceItemTotalDiscountVal',
] as const satisfies (keyof EarlierLine)[];

/** The lines of one invoice without what has come back. An item may stand on several: they are emptied one after the other. */
export function withoutReturned(
  lines: readonly EarlierLine[],
  returned: readonly ReturnedGoods[],
  toMoney: (value: number) => number,
): EarlierLine[] {
  const left = lines.map((line) => ({ ...line }));
  const items = byItem(left);
  for (const goods of returned) {
    const rest = { ...goods };
    for (const line of items.get(goods.ItemID) ?? []) takeBack(line, goods, rest, toMoney);
  }
  return left;
}

/**
 * What went back is taken off both. Its value is its share of what the line had left, whatever the salesman has paid for it: so
 * what remains keeps its price, and together all returns come to what was paid, to the cent.
 */
function takeBack(
  line: EarlierLine,
  goods: ReturnedGoods,
  rest: ReturnedGoods,
  toMoney: (value: number) => number,
): void {
  const take = (of: 'ReturnItemQty' | 'ReturnItemBonusCustomQty' | 'ReturnItemBonusProQty', has: number) => {
    const quantity = Math.max(0, Math.min(rest[of], has));
    rest[of] -= quantity;
    return quantity;
  };
  const paidFor = line.IsNetPrice ? line.InvoiceItemQty : line.InvoiceItemQty + line.InvoiceItemBonusTotalQty;
  const paid = take('ReturnItemQty', line.InvoiceItemQty);
  const custom = take('ReturnItemBonusCustomQty', line.InvoiceItemBonusCustomQty);
  const promoted = take('ReturnItemBonusProQty', line.InvoiceItemBonusProQty);
  // Where the price is spread over free goods, these come back as paid ones.
  const spread = line.IsNetPrice
    ? 0
    : take('ReturnItemQty', line.InvoiceItemBonusTotalQty - custom - promoted);
  const spreadPromoted = Math.min(spread, line.InvoiceItemBonusProQty - promoted);

  const back = line.IsNetPrice ? paid : paid + custom + promoted + spread;
  // In the way in which the return was calculated: by the price of a piece.
  const worth = (value: number) => (paidFor > 0 ? toMoney(exact(value / paidFor) * back) : 0);
  for (const name of VALUES) line[name] = toMoney(line[name] - worth(line[name]));
  takeTaxBack(line, goods, (paid + custom + promoted + spread) / (quantityOf(goods) || 1), worth);
  line.InvoiceItemQty -= paid;
  line.InvoiceItemBonusCustomQty -= custom + spread - spreadPromoted;
  line.InvoiceItemBonusProQty -= promoted + spreadPromoted;
  line.InvoiceItemBonusTotalQty -= custom + promoted + spread;
  const pieces = Math.min(rest.ReturnItemCWQty, line.InvoiceItemCWQty);
  line.InvoiceItemCWQty -= pieces;
  rest.ReturnItemCWQty -= pieces;
}

const quantityOf = (goods: ReturnedGoods): number =>
  goods.ReturnItemQty + goods.ReturnItemBonusCustomQty + goods.ReturnItemBonusProQty;

/** What was really paid back of the tax, so that the last return brings what rounding has left of it. */
function takeTaxBack(
  line: EarlierLine,
  { ReturnItemTaxVal, ReturnItemTotalVal = 0 }: ReturnedGoods,
  share: number,
  worth: (value: number) => number,
): void {
  const net = line.InvoiceItemTotalVal - line.InvoiceItemTaxVal;
  const netBack = worth(net);
  // Where the salesman has paid less for the goods, their tax was less, too.
  const unpaid = netBack - (ReturnItemTotalVal - (ReturnItemTaxVal ?? 0)) * share;
  const taxBack =
    ReturnItemTaxVal === undefined
      ? worth(line.InvoiceItemTaxVal)
      : ReturnItemTaxVal * share + unpaid * line.InvoiceItemTaxPer;
  line.InvoiceItemTaxVal = exact(line.InvoiceItemTaxVal - taxBack);
  line.InvoiceItemTotalVal = exact(net - netBack + line.InvoiceItemTaxVal);
}
