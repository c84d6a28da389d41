/** What a salesman knows a refused document by: its kind and number, and for whom he made it. */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { RefusedDocument } from '../../data/sync/upload/refusedDocuments.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { tableByName } from '../../data/tables/index.ts';
import type { OwnerVou } from '../../data/tables/vouchers.ts';
import { customerOf, kindOf } from './queries.ts';

export interface ShownDocument {
  /** Nothing for work that is no document, such as a step of the log. */
  kind: OwnerVou | undefined;
  number: string;
  customer: Customer | undefined;
  /** As 17 digits. */
  date: string;
  total: number | undefined;
  reason: string;
}

export async function shownDocuments({ data, sync }: App): Promise<ShownDocument[]> {
  const refused = await sync.refusedDocuments();
  return data.transaction((tx) => Promise.all(refused.map((document) => describe(tx, document))));
}

async function describe(
  tx: Transaction,
  { table, row, date, reason }: RefusedDocument,
): Promise<ShownDocument> {
  const [type = '', number = ''] = tableByName(table)?.document ?? [];
  // The columns of a document begin alike: InvoiceNumber, InvoiceDate, InvoiceTotalVal.
  const subject = number.replace(/Number$/, '');
  const total = row[`${subject}TotalVal`];
  return {
    kind: await kindOf(tx, Number(row[type] ?? 0)),
    number: String(row[number] ?? ''),
    customer: await customerOf(tx, Number(row.CustomerID ?? 0)),
    date: String(row[`${subject}Date`] ?? date),
    total: typeof total === 'number' ? total : undefined,
    reason,
  };
}
