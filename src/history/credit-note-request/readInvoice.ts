/** The customer's earlier invoices, and what is on one of them. The company is asked for what the device does not know. */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { exact } from '../../core/utils/numbers.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { tellWhy } from '../../data/outcomes.ts';
import { sql } from '../../data/sql.ts';
import { asRows } from '../../data/sync/asRows.ts';
import {
  bfrdInvoiceCreditNoteRequestHistory,
  type RequestedBefore,
} from '../../data/tables/creditNoteRequests.ts';
import {
  bfrdInvoiceDetailHistory,
  bfrdInvoiceHistory,
  type EarlierInvoice,
  type EarlierLine,
} from '../../data/tables/earlierInvoices.ts';
import type { Item } from '../../data/tables/items.ts';
import { type InvoicedItem, invoicedItems } from './CreditNote.ts';

/** An invoice as it is listed. */
export interface ListedInvoice
  extends Pick<
    EarlierInvoice,
    'InvoiceID' | 'InvoiceNumber' | 'InvoiceType' | 'InvoiceDate' | 'InvoiceTotalVal'
  > {
  /** What was asked back of it before. Only the device tells. */
  RequestedVal?: number | null;
}

const INVOICES = sql<ListedInvoice, [customerId: number]>`
  SELECT InvoiceID, InvoiceNumber, InvoiceType, InvoiceDate, InvoiceTotalVal, (SELECT TOTAL(ItemCreditNoteRequestVal)
    FROM bfrdInvoiceCreditNoteRequestHistory r WHERE r.InvoiceID = h.InvoiceID) AS RequestedVal
  FROM bfrdInvoiceHistory h WHERE CustomerID = ?`;

export const readInvoices = (tx: Transaction, customerId: number): Promise<ListedInvoice[]> =>
  tx.getData(INVOICES, customerId);

interface InvoiceSearch {
  filterText: string | null;
  /** The first and the last day, as 17 digits. */
  fromDate: string;
  toDate: string;
}

/** Nothing when the company did not answer, which the user knows. */
export async function searchInvoices(
  { core, sync }: App,
  customerId: number,
  search: InvoiceSearch,
): Promise<ListedInvoice[] | undefined> {
  const answer = await sync.request<{ data: unknown }>(
    'GetInvoiceForCreditNote',
    { customerId, ...search },
    { standard: ['hhVersion', 'dbVersion', 'companyId', 'ownerId'] },
  );
  if (!answer.ok) return tellWhy(core, answer);
  return asRows(bfrdInvoiceHistory, answer.reply.data, ['InvoiceID', 'InvoiceNumber']);
}

// One of them -----------------------------------------------------------------------------------------------------------

type OfInvoice = [invoiceId: number];
const LINES = sql<
  EarlierLine,
  OfInvoice
>`SELECT * FROM bfrdInvoiceDetailHistory WHERE InvoiceID = ? ORDER BY Id`;
const REQUESTED = sql<RequestedBefore, OfInvoice>`
  SELECT * FROM bfrdInvoiceCreditNoteRequestHistory WHERE InvoiceID = ? ORDER BY Id`;
const ITEMS = sql<
  Item,
  [ids: string]
>`SELECT * FROM bfrdItem WHERE ItemID IN (SELECT value FROM json_each(?))`;
const WAITING = sql<{ CreditNoteRequestNumber: string }, OfInvoice>`
  SELECT CreditNoteRequestNumber FROM bfruCreditNoteRequest WHERE InvoiceID = ? AND _IsUploaded IS NOT 1`;

export const readRequested = (tx: Transaction, invoiceId: number): Promise<RequestedBefore[]> =>
  tx.getData(REQUESTED, invoiceId);

/** What is on an invoice of a customer, with what is left of it. Nothing when nobody could tell, which the user knows. */
export async function readInvoicedItems(
  app: App,
  customerId: number,
  invoice: Pick<EarlierInvoice, 'InvoiceID' | 'InvoiceNumber' | 'InvoiceType'>,
): Promise<InvoicedItem[] | undefined> {
  const { InvoiceID } = invoice;
  const known = await app.data.transaction(async (tx) => ({
    lines: await tx.getData(LINES, InvoiceID),
    history: await readRequested(tx, InvoiceID),
  }));
  const isKnown = known.lines.length > 0 && known.history.length > 0;
  const found = isKnown ? known : await fetchInvoice(app, InvoiceID);
  if (!found) return undefined;
  const lines = await app.vouchers.stillSold(customerId, invoice, found.lines, isKnown ? 'data' : 'company');
  const ids = JSON.stringify(lines.map(({ ItemID }) => ItemID));
  const items = await app.data.transaction((tx) => tx.getData(ITEMS, ids));
  const worth = (some: readonly EarlierLine[], id: number) =>
    sumOf(some, ({ InvoiceItemTotalVal, ItemID }) => (ItemID === id ? InvoiceItemTotalVal : 0));
  // For goods that came back he has got his money.
  const history = found.history.map((row) => ({
    ...row,
    ItemCreditNoteRequestRemainVal: exact(
      row.ItemCreditNoteRequestRemainVal - worth(found.lines, row.ItemID) + worth(lines, row.ItemID),
    ),
  }));
  return invoicedItems(lines, history, new Map(items.map((item) => [item.ItemID, item])));
}

/** The company counts what it has: requests that wait here, or were cancelled here, go there first. */
async function fetchInvoice(app: App, invoiceId: number) {
  const { core, data, sync } = app;
  if (await data.transaction((tx) => tx.getRecord(WAITING, invoiceId))) {
    const sent = await sync.fullUpload();
    if (!sent.ok) return void (await sync.explain(sent));
  }
  const answer = await sync.request<{ data: unknown; data10: unknown }>(
    'GetInvoice',
    { invoiceId },
    { standard: ['hhVersion', 'dbVersion'] },
  );
  if (!answer.ok) return tellWhy(core, answer);
  const { data: sold, data10 } = answer.reply;
  const history = asRows(bfrdInvoiceCreditNoteRequestHistory, data10, ['ItemID']);
  const lines = asRows(bfrdInvoiceDetailHistory, sold, ['ItemID']);
  // Some companies tell all of a line with what is left of it.
  return { history, lines: lines.length > 0 ? lines : asRows(bfrdInvoiceDetailHistory, data10, ['ItemID']) };
}
