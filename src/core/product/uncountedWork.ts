/**
 * Some figures come with a download, and no document changes them here: quotas and warehouse stock, how much discount a customer may still
 * get, how much of an invoice may still come back. They count the documents that the company had received by then. What others have taken
 * of them, made since or not received in time, is subtracted where such a figure is read.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { bfrdOutstandingInvoiceDetail } from '../../data/tables/earlierInvoices.ts';
import type { DocumentName } from './posting.ts';

/** The tables with such figures, and the documents that they count. */
const COUNTED_IN = {
  bfrdItem: 'bfruOrderHeader',
  bfrdCustomerSetting: 'bfruCustomerDiscountTransaction',
  bfrdInvoiceDetailHistory: 'bfruReturnHeader',
  bfrdOutstandingInvoiceDetail: 'bfruReturnHeader',
};
export const COMES_COUNTED = Object.keys(COUNTED_IN) as (keyof typeof COUNTED_IN)[];

/** After a download. */
export async function noteCounted(_: App, tx: Transaction, tables: readonly string[]): Promise<void> {
  const counted = COMES_COUNTED.filter((table) => tables.includes(table)).map((table) => COUNTED_IN[table]);
  for (const table of new Set(counted))
    await tx.executeSql(`UPDATE ${table} SET _IsCounted = 1 WHERE _IsUploaded = 1`);
}

// Quotas and warehouse stock --------------------------------------------------------------------------------------------

/** Goods by weight are ordered in pieces. */
const ORDERED = sql<{ ItemID: number; Qty: number }, [edited: string | null]>`
  SELECT d.ItemID, SUM(CASE i.IsCWItem WHEN 1 THEN d.OrderItemCWQty + d.OrderItemBonusTotalCWQty
    ELSE d.OrderItemQty + d.OrderItemBonusTotalQty END) AS Qty
  FROM bfruOrderHeader h JOIN bfruOrderDetail d ON d.OrderType = h.OrderType AND d.OrderNumber = h.OrderNumber
  JOIN bfrdItem i ON i.ItemID = d.ItemID
  WHERE h.OrderStatusID = 'A' AND (h._IsUploaded IS NOT 1 OR h._IsCounted = 0) AND h.OrderNumber IS NOT ?1
    AND h.OrderType IN (SELECT VouTypeID FROM bfrdOwnerVou WHERE VouTypeCode IN ('ORDER', 'FREEORDER'))
  GROUP BY d.ItemID`;

/** What was ordered beyond what the data count, by the items' ids. An order that is being changed wants its goods only once. */
export const readOrderedGoods = async (
  tx: Transaction,
  edited: string | null,
): Promise<ReadonlyMap<number, number>> =>
  new Map((await tx.getData(ORDERED, edited)).map(({ ItemID, Qty }) => [ItemID, Qty]));

// Discount balance ------------------------------------------------------------------------------------------------------

/** The value of `InvoiceClassDiscountMode` with which a customer gets an amount of discount to use up. */
const FROM_BALANCE = 5;
/** Stands in the place of the amount of somebody who has none. */
const NO_LIMIT = -1;

const TAKEN = sql<{ DiscountVal: number }, [customerId: number]>`
  SELECT TOTAL(DiscountVal) AS DiscountVal FROM bfruCustomerDiscountTransaction
  WHERE CustomerID = ? AND _IsCounted = 0`;

/** The discount that a customer may still get; without an end where the company sets none. */
export async function discountBalance(
  { tolka, utils }: App,
  tx: Transaction,
  customerId: number,
): Promise<number> {
  const balance = tolka.getCustomerSetting('DiscountBalance', customerId, NO_LIMIT);
  const isLimited = tolka.getCustomerSetting('InvoiceClassDiscountMode', customerId, 1) === FROM_BALANCE;
  if (!isLimited || balance === NO_LIMIT) return Number.POSITIVE_INFINITY;
  return utils.toMoney(balance - (await tx.getRecord(TAKEN, customerId))!.DiscountVal);
}

// What may come back ----------------------------------------------------------------------------------------------------

/**
 * Who has taken returns off an invoice: the downloaded data; the company itself, all that it has received; or nobody, where the invoice is
 * read from the rows of this device.
 */
export type CountedBy = 'data' | 'company' | 'nobody';

/** For queries of `bfruReturnHeader` as `h`, with the name of the parameter that says `CountedBy`: nobody may return these goods again. */
export const isUncounted = (by: string): string => `h.ReturnStatusID = 'A'
  AND (h._IsUploaded IS NOT 1 OR ${by} = 'nobody' OR ${by} = 'data' AND h._IsCounted = 0)`;

const COLUMNS = Object.keys(bfrdOutstandingInvoiceDetail.columns);
/** What was returned of an invoice that the company does not know: it has taken these returns off nothing. */
const returned = (column: string): string => `(SELECT TOTAL(r.${column}) FROM bfruReturnDetail r
  JOIN bfruReturnHeader b ON b.ReturnType = r.ReturnType AND b.ReturnNumber = r.ReturnNumber
  WHERE b.ReturnStatusID = 'A' AND b._IsUploaded = 1 AND r.ItemID = d.ItemID
    AND COALESCE(NULLIF(r.InvoiceNumber, ''), b.ReturnInvoiceNumber) = d.InvoiceNumber)`;
const sourceOf = (column: string): string => {
  if (column === 'InvoicePriceDistributed') return 'NULL';
  if (column === 'CustomerID') return 'h.CustomerID';
  return column.startsWith('Return') ? returned(column) : `d.${column}`;
};

const addSold = (
  invoices: string,
): string => `INSERT INTO bfrdOutstandingInvoiceDetail (${COLUMNS.join(', ')})
  SELECT ${COLUMNS.map(sourceOf).join(', ')} FROM bfruInvoiceHeader h
  JOIN bfruInvoiceDetail d ON d.InvoiceType = h.InvoiceType AND d.InvoiceNumber = h.InvoiceNumber
  WHERE h.InvoiceStatusID = 'A' AND ${invoices} ORDER BY d.Id`;

/** What was sold may come back from now on. */
export const keepSoldLines = (tx: Transaction, { VouNumber, VouTypeID }: DocumentName): Promise<number> =>
  tx.executeSql(addSold('h.InvoiceType = ? AND h.InvoiceNumber = ?'), [VouTypeID, VouNumber]);

/** After a download: what was sold here, and the company has not heard of, may come back all the same. */
export const outstandingAfterSync = (_: App, tx: Transaction): Promise<number> =>
  tx.executeSql(addSold('h._IsUploaded IS NOT 1'));
