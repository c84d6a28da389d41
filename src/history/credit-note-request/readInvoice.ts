/** The customer's earlier invoices, and what is on one of them. The company is asked for what the device does not know. */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { isFrom, readReturnedGoods, withoutReturned } from '../../core/product/returnedBefore.ts';
import { exact } from '../../core/utils/numbers.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { tellWhy } from '../../data/outcomes.ts';
import { sql } from '../../data/sql.ts';
import { asRows } from '../../data/sync/asRows.ts';
import {
  bfrdInvoiceCreditNoteRequestHistory,
  type CreditNoteRequestItem,
  type RequestedBefore,
} from '../../data/tables/creditNoteRequests.ts';
import {
  bfrdInvoiceDetailHistory,
  bfrdInvoiceHistory,
  type EarlierInvoice,
  type EarlierLine,
} from '../../data/tables/earlierInvoices.ts';
import type { Item } from '../../data/tables/items.ts';
import {
  type AnsweredInvoice,
  type InvoicedItem,
  type InvoiceLeft,
  invoicedItems,
  type ToldInvoice,
} from './CreditNote.ts';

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
const REQUESTED_HERE = sql<CreditNoteRequestItem, OfInvoice>`
  SELECT d.* FROM bfruCreditNoteRequestItems d JOIN bfruCreditNoteRequest h
    ON h.CreditNoteRequestTypeID = d.CreditNoteRequestTypeID AND h.CreditNoteRequestNumber = d.CreditNoteRequestNumber
  WHERE d.InvoiceID = ? AND h.CreditNoteRequestStatusID <> 'C'`;
const SENT = sql<{ VouNumber: string }, [customerId: number, invoiceId: number]>`
  SELECT ReturnNumber AS VouNumber FROM bfruReturnHeader WHERE CustomerID = ?1 AND _IsUploaded = 1
  UNION SELECT CreditNoteRequestNumber FROM bfruCreditNoteRequest WHERE InvoiceID = ?2 AND _IsUploaded = 1`;
const WAITING = sql<{ CreditNoteRequestNumber: string }, OfInvoice>`
  SELECT CreditNoteRequestNumber FROM bfruCreditNoteRequest WHERE InvoiceID = ? AND _IsUploaded IS NOT 1`;

type Invoice = Pick<EarlierInvoice, 'InvoiceID' | 'InvoiceNumber' | 'InvoiceType'>;

/** What is left of an invoice of a customer. Nothing when nobody could tell, which the user knows. */
export async function readInvoiceLeft(
  app: App,
  customerId: number,
  invoice: Invoice,
): Promise<InvoiceLeft | undefined> {
  const { data } = app;
  const known = await data.transaction((tx) => readItemsLeft(app, tx, customerId, invoice));
  if (known) return { items: known };
  const answer = await fetchInvoice(app, customerId, invoice.InvoiceID);
  const items =
    answer && (await data.transaction((tx) => readItemsLeft(app, tx, customerId, invoice, answer)));
  return items && { items, answer };
}

/** The same within a transaction. Nothing where the device does not know the invoice, and the company has not answered. */
export async function readItemsLeft(
  { utils }: App,
  tx: Transaction,
  customerId: number,
  invoice: Invoice,
  answer?: AnsweredInvoice,
): Promise<InvoicedItem[] | undefined> {
  const { InvoiceID } = invoice;
  const known = {
    lines: await tx.getData(LINES, InvoiceID),
    history: await tx.getData(REQUESTED, InvoiceID),
  };
  const isKnown = known.lines.length > 0 && known.history.length > 0;
  const told: ToldInvoice | undefined = isKnown ? known : answer;
  if (!told) return undefined;
  const isCounted = (number = '') => !isKnown && answer!.counted.has(number);
  const returned = (await readReturnedGoods(tx, customerId, isKnown ? 'data' : 'nobody'))
    .filter(isFrom(invoice))
    .filter(({ ReturnNumber }) => !isCounted(ReturnNumber));
  const lines = withoutReturned(told.lines, returned, (value) => utils.toMoney(value));
  // Requests change the history that the device has.
  const requested = isKnown ? [] : await tx.getData(REQUESTED_HERE, InvoiceID);
  const since = requested.filter(({ CreditNoteRequestNumber }) => !isCounted(CreditNoteRequestNumber));
  const worth = (some: readonly EarlierLine[], id: number) =>
    sumOf(some, ({ InvoiceItemTotalVal, ItemID }) => (ItemID === id ? InvoiceItemTotalVal : 0));
  const history = told.history.map((row) => {
    const asked = sumOf(since, (one) => (one.ItemID === row.ItemID ? one.ItemCreditNoteRequestVal : 0));
    // For goods that came back he has got his money.
    const back = worth(told.lines, row.ItemID) - worth(lines, row.ItemID);
    return {
      ...row,
      ItemCreditNoteRequestVal: exact(row.ItemCreditNoteRequestVal + asked),
      ItemCreditNoteRequestRemainVal: exact(row.ItemCreditNoteRequestRemainVal - asked - back),
    };
  });
  const ids = JSON.stringify(lines.map(({ ItemID }) => ItemID));
  const items = await tx.getData(ITEMS, ids);
  return invoicedItems(lines, history, new Map(items.map((item) => [item.ItemID, item])));
}

/** The company counts what it has: requests that wait here, or were cancelled here, go there first. */
async function fetchInvoice(
  app: App,
  customerId: number,
  invoiceId: number,
): Promise<AnsweredInvoice | undefined> {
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
  const counted = await data.transaction((tx) => tx.getData(SENT, customerId, invoiceId));
  return {
    history,
    // Some companies tell all of a line with what is left of it.
    lines: lines.length > 0 ? lines : asRows(bfrdInvoiceDetailHistory, data10, ['ItemID']),
    counted: new Set(counted.map(({ VouNumber }) => VouNumber)),
  };
}
