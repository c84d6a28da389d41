/**
 * What a customer has bought before, less what he has given back since. What was sold here since the last download is among it: he may
 * bring something back within the hour, and without a network.
 */
import type { App } from '../../../app.ts';
import { countedReturns, NONE_COUNTED } from '../../../core/product/countedReturns.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import type { EarlierInvoice, EarlierLine } from '../../../data/tables/earlierInvoices.ts';
import { returnableQty, soldLines, withTaxes } from './earlierInvoice.ts';
import { type EarlierSale, nameOf } from './earlierSales.ts';
import {
  byDocument,
  isFrom,
  type ReturnedGoods,
  readRequestedGoods,
  readReturnedGoods,
  takeBack,
} from './returnedBefore.ts';

/** A line of an invoice, with what names the invoice. */
export type SoldBefore = EarlierLine & Pick<EarlierInvoice, 'InvoiceType' | 'InvoiceNumber' | 'InvoiceDate'>;

const KNOWN = sql<SoldBefore, [customerId: number]>`
  SELECT d.*, h.InvoiceType, h.InvoiceNumber, h.InvoiceDate
  FROM bfrdInvoiceHistory h JOIN bfrdInvoiceDetailHistory d ON d.InvoiceID = h.InvoiceID
  WHERE h.CustomerID = ? ORDER BY h.InvoiceDate DESC, d.Id`;

/** What the company has not told of. */
const OWN = sql<SoldBefore, [customerId: number, withSent: 0 | 1]>`
  SELECT d.*, 0 AS InvoiceID, 1 AS IsNetPrice, h.InvoiceDate
  FROM bfruInvoiceHeader h JOIN bfruInvoiceDetail d ON d.InvoiceType = h.InvoiceType AND d.InvoiceNumber = h.InvoiceNumber
  WHERE h.CustomerID = ?1 AND h.InvoiceStatusID = 'A' AND (?2 OR h._IsUploaded IS NOT 1) AND NOT EXISTS (SELECT 1
    FROM bfrdInvoiceHistory k WHERE k.InvoiceType = h.InvoiceType AND k.InvoiceNumber = h.InvoiceNumber)
  ORDER BY h.InvoiceDate DESC, d.Id`;

/** The newest first. */
export async function readEarlierSales(
  app: App,
  tx: Transaction,
  customerId: number,
  isRequest: boolean,
): Promise<EarlierSale[]> {
  const known = await tx.getData(KNOWN, customerId);
  const back = await readReturnedGoods(tx, customerId, countedReturns(tx));
  const requested = await readRequestedGoods(tx, customerId, isRequest);
  const own = await readOwnSales(app, tx, customerId, 1, requested);
  return newestFirst([...salesLeft(app, known, [...back, ...requested]), ...own]);
}

/** Those that only this device knows: the downloaded data does not have them, or the company itself has not received them. */
export async function readOwnSales(
  app: App,
  tx: Transaction,
  customerId: number,
  withSent: 0 | 1 = 1,
  requested: readonly ReturnedGoods[] = [],
): Promise<EarlierSale[]> {
  const own = await tx.getData(OWN, customerId, withSent);
  // Nobody has lowered them by what came back.
  const back = await readReturnedGoods(tx, customerId, NONE_COUNTED);
  return salesLeft(app, own, [...back, ...requested]);
}

export const newestFirst = (sales: readonly EarlierSale[]): EarlierSale[] =>
  [...sales].sort((a, b) => b.InvoiceDate.localeCompare(a.InvoiceDate));

/** Without what has come back. Where a return names several invoices, the first of them that has any left has it. */
export function salesLeft(
  { utils }: Pick<App, 'utils'>,
  lines: readonly SoldBefore[],
  returned: readonly ReturnedGoods[],
): EarlierSale[] {
  const invoices = new Map<string, SoldBefore[]>();
  for (const line of lines) {
    const known = invoices.get(nameOf(line));
    const own = { ...withTaxes(line) };
    if (known) known.push(own);
    else invoices.set(nameOf(line), [own]);
  }
  for (const goods of byDocument(returned)) {
    const numbers = goods.InvoiceNumber.split(',').map((InvoiceNumber) => ({ ...goods, InvoiceNumber }));
    const named = [...invoices.values()].filter(([line]) => numbers.some(isFrom(line!)));
    let rest = goods;
    for (const invoice of named) rest = takeBack(invoice, rest, (value) => utils.toMoney(value));
  }
  return [...invoices.values()].flatMap(salesOf);
}

/** What is left of the items of one invoice. */
function salesOf(lines: readonly SoldBefore[]): EarlierSale[] {
  const { InvoiceDate, InvoiceID, InvoiceNumber, InvoiceType, IsNetPrice } = lines[0]!;
  const sold = soldLines({ InvoiceHeader: { InvoiceType, IsNetPrice }, InvoiceDetail: lines });
  return [...sold]
    .map(([ItemID, line]): EarlierSale => {
      const ItemQty = returnableQty(line);
      const { InvoiceItemPrice: ItemPrice, promotionVal = 0 } = line;
      return {
        ...{ ItemID, InvoiceID, InvoiceType, InvoiceNumber, InvoiceDate, ItemQty, ItemPrice, promotionVal },
        pointsVal: ItemQty > 0 ? (line.InvoiceItemLoyaltyDiscountVal ?? 0) / ItemQty : 0,
        ItemDiscountPer: line.ItemDiscountPer + (ItemPrice > 0 ? promotionVal / ItemPrice : 0),
        ofPiece: { ...line.ofPiece!, discounts: [...line.ofPiece!.discounts, promotionVal] },
        CashDiscountPer: line.CashDiscountPer,
        ItemTaxPer: line.ItemTaxPer,
        taxRounding: line.taxRounding,
        isGiven: line.isGiven,
      };
    })
    .filter(({ ItemQty }) => ItemQty > 0);
}
