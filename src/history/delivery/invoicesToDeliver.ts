/** The invoices that a customer still has to get, as the company tells them, and how much of each line he has got. */
import type { App } from '../../app.ts';
import type { UnitItem } from '../../core/utils/units.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { Failure } from '../../data/outcomes.ts';
import { sql } from '../../data/sql.ts';
import { asRows } from '../../data/sync/asRows.ts';
import type { InvoiceDelivery } from '../../data/tables/invoiceDeliveries.ts';
import { bfrdItem } from '../../data/tables/items.ts';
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
  BatchID: int.null,
  ItemBatch: text.null,
  ExpiryDate: dateTime.null,
};
export type LineToDeliver = AnsweredRow<typeof lineColumns>;

type Fetched<Value> = { ok: true; value: Value } | Failure;

const standard = { standard: ['hhVersion', 'dbVersion', 'companyId', 'ownerId'] } as const;

const WAITING = sql<Pick<InvoiceDelivery, 'DocumentType' | 'DocumentNumber' | 'InvoiceDeliveryNumber'>>`
  SELECT DocumentType, DocumentNumber, InvoiceDeliveryNumber FROM bfruInvoiceDeliveryHeader
  WHERE _IsUploaded IS NOT 1 AND InvoiceDeliveryStatusID = 'A'`;

/** The proof of delivery that this device has of an invoice and the company has not. */
export async function readProof(
  tx: Transaction,
  { InvoiceNumber, InvoiceType }: Pick<InvoiceToDeliver, 'InvoiceNumber' | 'InvoiceType'>,
): Promise<string | undefined> {
  const proofs = await tx.getData(WAITING);
  return proofs.find(
    ({ DocumentNumber, DocumentType }) => DocumentNumber === InvoiceNumber && DocumentType === InvoiceType,
  )?.InvoiceDeliveryNumber;
}

/** Without those that were delivered here, whatever the company has heard of by now. */
export const withoutDelivered = ({ data }: App, invoices: readonly InvoiceToDeliver[]) =>
  data.transaction(async (tx) => {
    const open: InvoiceToDeliver[] = [];
    for (const invoice of invoices) if (!(await readProof(tx, invoice))) open.push(invoice);
    return open;
  });

export async function fetchInvoices(app: App, customerId: number): Promise<Fetched<InvoiceToDeliver[]>> {
  const invoiceListInProofOfDelivery = app.tolka.getCustomerSetting(
    'InvoiceListInProofOfDelivery',
    customerId,
    1,
  );
  const asked = await app.sync.request<{ data: unknown }>(
    'GetInvoiceForDelivery',
    { customerId, invoiceListInProofOfDelivery },
    { ...standard, silent: true },
  );
  if (!asked.ok) return asked;
  const invoices = asRows({ columns: invoiceColumns }, asked.reply.data, ['InvoiceID', 'InvoiceNumber']);
  return { ok: true, value: await withoutDelivered(app, invoices) };
}

/** What is counted in pieces, and after it what is in batches. */
export async function fetchLines(
  { sync }: App,
  { InvoiceID }: InvoiceToDeliver,
): Promise<Fetched<LineToDeliver[]>> {
  const asked = await sync.request<{ data: unknown; data1: unknown }>(
    'GetInvoiceForDeliveryDetails',
    { invoiceId: InvoiceID },
    standard,
  );
  if (!asked.ok) return asked;
  const { data, data1 } = asked.reply;
  const lines = [data, data1].flatMap((rows) =>
    asRows({ columns: lineColumns }, rows, ['ItemID', 'OriginalQty']),
  );
  return { ok: true, value: lines };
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

/** Goods together, unit by unit: a single piece counts. */
export const unitSumText = <Line extends UnitItem>(
  { utils }: App,
  lines: readonly Line[],
  quantity: (line: Line) => number,
): string =>
  utils
    .unitSums(lines, quantity)
    .map(({ count, short }) => `${count} ${short}`)
    .join(' ') || '0';

/** What was invoiced, delivered and is missing of all lines. */
export const totalsOf = (app: App, lines: readonly DeliveredLine[]) => ({
  original: unitSumText(app, lines, ({ OriginalQty }) => OriginalQty),
  delivered: unitSumText(app, lines, ({ DeliveredQty }) => DeliveredQty ?? 0),
  difference: unitSumText(app, lines, missingOf),
});
