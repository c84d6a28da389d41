/** The invoices that a customer still has to get, as the company tells them, and how much of each line he has got. */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { Failure } from '../../data/outcomes.ts';
import { sql } from '../../data/sql.ts';
import { asRows } from '../../data/sync/asRows.ts';
import type { InvoiceDelivery } from '../../data/tables/invoiceDeliveries.ts';
import { bfrdItem, type Item } from '../../data/tables/items.ts';
import { type Columns, dateTime, decimal, int, text } from '../../data/tables/table.ts';

type AnsweredRow<Of extends Columns> = ReturnType<typeof asRows<Of>>[number];

const invoiceColumns = {
  InvoiceID: int,
  InvoiceType: int,
  InvoiceNumber: text,
  InvoiceDate: dateTime,
  InvoiceTotalVal: decimal,
};
export type InvoiceToDeliver = AnsweredRow<typeof invoiceColumns>;

/** A line of an invoice, with its item as the company knows it. Goods in batches have a line for each batch. */
const lineColumns = {
  ...bfrdItem.columns,
  CustomerItemNumber: text.null,
  ItemStatusID: int,
  /** What was invoiced, in the smallest unit. */
  OriginalQty: int,
  /** The unit that plus and minus count, and the one that the keypad begins with. */
  ItemDefaultSellUnitID: int.null,
  DefaultSellUnitID: int.null,
  /** Nothing for goods that are not in batches, and 0 where the company does not name the batch. */
  BatchID: int.null,
  ItemBatch: text.null,
  ExpiryDate: dateTime.null,
};
export type LineToDeliver = AnsweredRow<typeof lineColumns>;

type Fetched<Value> = { ok: true; value: Value } | Failure;

const standard = { standard: ['hhVersion', 'dbVersion', 'companyId', 'ownerId'] } as const;

type Proof = Pick<InvoiceDelivery, 'DocumentType' | 'DocumentNumber' | 'InvoiceDeliveryNumber'>;
type Named = Pick<InvoiceToDeliver, 'InvoiceNumber' | 'InvoiceType'>;

const WAITING = sql<Proof>`
  SELECT DocumentType, DocumentNumber, InvoiceDeliveryNumber FROM bfruInvoiceDeliveryHeader
  WHERE _IsUploaded IS NOT 1 AND InvoiceDeliveryStatusID = 'A'`;

/** The proofs of delivery that this device has and the company has not. */
export const readProofs = (tx: Transaction): Promise<Proof[]> => tx.getData(WAITING);

export const proofOf = (proofs: readonly Proof[], { InvoiceNumber, InvoiceType }: Named): Proof | undefined =>
  proofs.find(
    ({ DocumentNumber, DocumentType }) => DocumentNumber === InvoiceNumber && DocumentType === InvoiceType,
  );

export async function fetchInvoices(app: App, customerId: number): Promise<Fetched<InvoiceToDeliver[]>> {
  const invoiceListInProofOfDelivery = app.tolka.getCustomerSetting(
    'InvoiceListInProofOfDelivery',
    customerId,
    1,
  );
  // One may reach the company just after it has made its list.
  const before = await app.data.transaction(readProofs);
  const asked = await app.sync.request<{ data: unknown }>(
    'GetInvoiceForDelivery',
    { customerId, invoiceListInProofOfDelivery },
    { ...standard, silent: true },
  );
  if (!asked.ok) return asked;
  const proofs = [...before, ...(await app.data.transaction(readProofs))];
  const needed = ['InvoiceID', 'InvoiceType', 'InvoiceNumber'] as const;
  const invoices = asRows({ columns: invoiceColumns }, asked.reply.data, needed);
  return { ok: true, value: invoices.filter((invoice) => !proofOf(proofs, invoice)) };
}

type Told = Partial<Pick<LineToDeliver, 'BatchID' | 'ItemID' | 'ItemNumber'>> | null;

const isCount = (quantity: number): boolean => Number.isInteger(quantity) && quantity >= 0;

const ITEMS = sql<Item, [numbers: string]>`
  SELECT * FROM bfrdItem WHERE ItemNumber IN (SELECT value FROM json_each(?))`;

/**
 * What is counted in pieces, and after it what is in batches. A line need not tell more of its item than the number. Nothing where the company has
 * not told all of it: a proof without some of the lines would say that all was delivered.
 */
export async function fetchLines(
  { data: database, sync }: App,
  { InvoiceID }: InvoiceToDeliver,
): Promise<Fetched<LineToDeliver[]>> {
  const asked = await sync.request<{ data: unknown; data1: unknown }>(
    'GetInvoiceForDeliveryDetails',
    { invoiceId: InvoiceID },
    standard,
  );
  if (!asked.ok) return asked;
  const { data, data1 } = asked.reply;
  const [plain, inBatches] = [data, data1].map((rows) => (Array.isArray(rows) ? (rows as Told[]) : []));
  const told = [
    ...plain!.map((line) => ({ ...line, BatchID: line?.BatchID || null })),
    ...inBatches!.map((line) => ({ ...line, BatchID: Number(line?.BatchID) || 0 })),
  ];
  const numbers = JSON.stringify(told.map(({ ItemNumber }) => ItemNumber));
  const items = await database.transaction((tx) => tx.getHash('ItemNumber', ITEMS, numbers));
  const whole = told.map((line) => {
    const item = items.get(line.ItemNumber ?? '');
    return { ...item, ...line, ItemID: line.ItemID ?? item?.ItemID };
  });
  const lines = asRows({ columns: lineColumns }, whole, ['ItemID', 'OriginalQty']).filter(({ OriginalQty }) =>
    isCount(OriginalQty),
  );
  return { ok: true, value: lines.length === told.length ? lines : [] };
}

// What he has got -----------------------------------------------------------------------------------------------------

export interface DeliveredLine extends LineToDeliver {
  /** Its place on the invoice: an item may stand there several times. */
  LineNo: number;
  /** Nothing until somebody has said how much. */
  DeliveredQty: number | null;
  /** Why some of it is missing. */
  ItemStatusReasonID: number | null;
}

export const missingOf = ({ DeliveredQty, OriginalQty }: DeliveredLine): number =>
  DeliveredQty === null ? 0 : OriginalQty - DeliveredQty;

/** What was invoiced, delivered and is missing of all lines. */
export const totalsOf = ({ utils }: App, lines: readonly DeliveredLine[]) => ({
  original: utils.unitSumText(lines, ({ OriginalQty }) => OriginalQty),
  delivered: utils.unitSumText(lines, ({ DeliveredQty }) => DeliveredQty ?? 0) || '0',
  difference: utils.unitSumText(lines, missingOf) || '0',
});
