/**
 * Which returns of this device the downloaded data counts: it tells how much of an invoice may still come back. Left out are those
 * made since, and those that the company had not received by then, even when it has them now. Nobody may return their goods again.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { bfrdOutstandingInvoiceDetail } from '../../data/tables/earlierInvoices.ts';

const SETTING = 'CountedReturns';

/** By its row, since a clock may be set back. */
const LAST = sql<{ Id: number }>`SELECT COALESCE(MAX(Id), 0) AS Id FROM bfruReturnHeader`;
const NOT_RECEIVED = sql<{ name: string }>`
  SELECT ReturnType || '/' || ReturnNumber AS name FROM bfruReturnHeader WHERE _IsUploaded IS NOT 1`;

/** After a download. */
export async function noteCountedReturns(_: App, tx: Transaction): Promise<void> {
  const since = (await tx.getRecord(LAST))!.Id;
  const left = (await tx.getData(NOT_RECEIVED)).map(({ name }) => name);
  tx.setSetting(SETTING, JSON.stringify({ since, left }));
}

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

/** After a download: what was sold here, and the company has not heard of, may come back all the same. */
export const outstandingAfterSync = (_: App, tx: Transaction): Promise<number> =>
  tx.executeSql(`INSERT INTO bfrdOutstandingInvoiceDetail (${COLUMNS.join(', ')})
    SELECT ${COLUMNS.map(sourceOf).join(', ')} FROM bfruInvoiceHeader h
    JOIN bfruInvoiceDetail d ON d.InvoiceType = h.InvoiceType AND d.InvoiceNumber = h.InvoiceNumber
    WHERE h.InvoiceStatusID = 'A' AND h._IsUploaded IS NOT 1 ORDER BY d.Id`);

/** What queries with `IS_UNCOUNTED` are asked with. */
export const countedReturns = (tx: Transaction): string => tx.getSetting(SETTING) ?? NONE_COUNTED;

/** As if the data counted all that the company has received, or nothing at all. */
export const ALL_COUNTED = JSON.stringify({ since: Number.MAX_SAFE_INTEGER, left: [] });
export const NONE_COUNTED = JSON.stringify({ since: 0, left: [] });

/** For queries of `bfruReturnHeader` as `h`, with the name of the parameter. */
export const isUncounted = (parameter: string): string => `h.ReturnStatusID = 'A' AND (h._IsUploaded IS NOT 1
  OR h.Id > json_extract(${parameter}, '$.since')
  OR h.ReturnType || '/' || h.ReturnNumber IN (SELECT value FROM json_each(${parameter}, '$.left')))`;
