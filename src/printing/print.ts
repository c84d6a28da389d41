/**
 * Prints documents as `documents/` describes them: reads what the paper says, opens the print screen with it, and logs every attempt. A
 * paper of which anything is missing is not printed at all.
 */
import type { App } from '../app.ts';
import type { Moment } from '../base/dates.ts';
import { messages } from '../base/translations.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { tellWhy } from '../data/outcomes.ts';
import { sql } from '../data/sql.ts';
import type { EndCustomer } from '../sales/model/header.ts';
import type { HeldDocument } from './heldDocuments.ts';
import type { PrintData, PrintRequest, PrintRow } from './printData.ts';
import type { PrintedDocument, PrintRecord } from './printedDocument.ts';

const found = import.meta.glob<{ default: PrintedDocument | PrintedDocument[] }>('./documents/*.ts', {
  eager: true,
});
const documents = Object.values(found).flatMap((module) => module.default);

type Paper = Omit<PrintedDocument, 'codes' | 'isFor'>;

const documentOf = (record: PrintRecord): PrintedDocument | undefined =>
  documents.find(({ codes, isFor }) => codes.includes(record.VoucherCode) && (isFor?.(record) ?? true));

export async function printSaved(
  app: App,
  record: PrintRecord | undefined,
  isDirect: boolean,
): Promise<boolean> {
  if (!record) {
    await app.core.showMessage('SelectVoucher');
    return false;
  }
  const document = documentOf(record);
  if (!document) throw new Error(`No file in printing/documents/ has the code ${record.VoucherCode}`);
  return open(app, document, { data: await readSaved(app, record), isDirect, record });
}

/** Nothing where it fails, or where such documents have no paper. */
export async function readSaved(app: App, record: PrintRecord): Promise<PrintData | undefined> {
  const document = documentOf(record);
  if (!document) return undefined;
  const endCustomers = await readEndCustomers(app);
  return attempt(app, () =>
    app.data.transaction((tx) => {
      const reader = { ...record, app, tx, isDraft: false, endCustomers };
      const { held, read } = document;
      return record.held && held?.read ? held.read(reader, record.held) : read(reader);
    }),
  );
}

const OWN = sql<{ VoucherNumber: string }, [type: number, number: string]>`
  SELECT InvoiceNumber AS VoucherNumber FROM bfruInvoiceHeader WHERE InvoiceType = ?1 AND InvoiceNumber = ?2
  UNION ALL SELECT ReturnNumber FROM bfruReturnHeader WHERE ReturnType = ?1 AND ReturnNumber = ?2
  UNION ALL SELECT ReturnRequestNumber FROM bfruReturnRequestHeaderV2
    WHERE ReturnRequestType = ?1 AND ReturnRequestNumber = ?2
  UNION ALL SELECT OrderNumber FROM bfruOrderHeader WHERE OrderType = ?1 AND OrderNumber = ?2
  UNION ALL SELECT ItemExchangeNumber FROM bfruItemExchangeHeader WHERE ItemExchangeType = ?1 AND ItemExchangeNumber = ?2
  UNION ALL SELECT CashTransferNumber FROM bfruCashTransferHeader WHERE CashTransferType = ?1 AND CashTransferNumber = ?2`;

/** With what the company says of it, where the device does not have it. Nothing where nobody tells, as the user learns. */
export async function findListed(app: App, record: PrintRecord): Promise<PrintRecord | undefined> {
  const { core, data, sync } = app;
  const { VoucherNumber, VoucherType } = record;
  const isOwn = (await data.transaction((tx) => tx.getRecord(OWN, VoucherType, VoucherNumber))) !== undefined;
  if (isOwn) return record;
  const held = documentOf(record)?.held;
  if (!held) return void (await core.showMessage('PaperNotHere'));
  const { operation, standard } = held;
  const told = await sync.request<HeldDocument>(operation, { VoucherNumber, VoucherType }, { standard });
  return told.ok ? { ...record, held: told.reply } : void (await tellWhy(core, told));
}

export async function printListed(app: App, record: PrintRecord): Promise<void> {
  const found = await findListed(app, record);
  if (found?.held) await printSaved(app, found, false);
  else if (found) await app.printing.printAgain(found);
}

export async function printDraft(
  app: App,
  record: PrintRecord,
  write: (tx: Transaction) => Promise<unknown>,
): Promise<void> {
  const document = documentOf(record);
  if (!document) return;
  const endCustomers = record.endCustomer ? [record.endCustomer] : [];
  let data: PrintData | undefined;
  const rehearse = (tx: Transaction) =>
    write(tx)
      .then(() => document.read({ ...record, app, tx, isDraft: true, endCustomers }))
      .then((read) => {
        data = read;
        throw new GivenUp();
      });
  await attempt(app, () =>
    app.data.transaction(rehearse).catch((error) => {
      if (!(error instanceof GivenUp)) throw error;
    }),
  );
  await open(app, document, { data, isDraft: true });
}

export async function printPaper(app: App, paper: Paper): Promise<void> {
  const record = { VoucherCode: '', VoucherType: 0, VoucherNumber: '' };
  const endCustomers = await readEndCustomers(app);
  const read = (tx: Transaction) => paper.read({ ...record, app, tx, isDraft: false, endCustomers });
  await open(app, paper, { data: await attempt(app, () => app.data.transaction(read)) });
}

/** Nobody may wait for them in a transaction. Without them a paper names the account of the counter. */
async function readEndCustomers({ core, data: { objects } }: App): Promise<readonly EndCustomer[]> {
  try {
    return (await objects.get<{ data: EndCustomer[] }>('POSCustomers', 'POSCUS'))?.data ?? [];
  } catch (error) {
    core.messages.logDefect(error);
    return [];
  }
}

/** Nothing of a draft stays. */
class GivenUp extends Error {}

/** Answers nothing where it fails: engineers read why, and the user that there is no paper. */
async function attempt<Result>({ core }: App, work: () => Promise<Result>): Promise<Result | undefined> {
  try {
    return await core.busy('Loading', work);
  } catch (error) {
    core.messages.logDefect(error);
    return undefined;
  }
}

interface Read {
  data: PrintData | undefined;
  isDirect?: boolean;
  isDraft?: boolean;
  /** The saved document that was asked for. */
  record?: PrintRecord;
}

/** False where there is nothing to print. */
async function open(
  app: App,
  paper: Paper,
  { data, isDirect, isDraft = false, record }: Read,
): Promise<boolean> {
  const { core } = app;
  if (!data || paper.needs.some((name) => !data[name]?.length)) {
    await core.showMessage(data ? 'InvalidPrintData' : 'InvalidPrint');
    return false;
  }
  const header = data[paper.needs[0]]![0]!;
  const { follow, isCounted, layout, lineOfBusiness, log } = paper;
  const numbered = typeof isCounted === 'string' ? isCounted : log?.number;
  const VouNumber = record?.countedAs ?? (numbered && !isDraft ? String(header[numbered]) : undefined);
  const isLimited = VouNumber !== undefined && Boolean(isCounted || record?.countedAs);
  const request: PrintRequest = {
    LayoutDocID: typeof layout === 'number' ? layout : layout(header, app),
    // What it needs stands first: so its header is found where nobody has designed it.
    printData: { ...Object.fromEntries(paper.needs.map((list) => [list, data[list]!])), ...data },
    LOBID: lineOfBusiness ? tradesAs(app, data[lineOfBusiness]?.[0]) : undefined,
    isDirectPrint: isDirect && paper.isDirect,
    isFromPOSinvoice: isDirect && Boolean(record?.isFromPOSinvoice),
    ...(VouNumber !== undefined && { VouNumber }),
    ...(isLimited && { isOriginal: 1, VouType: Number(log?.type && header[log.type]) || undefined }),
    callback: (tx, isPrinted) => logPrint(app, tx, paper, header, { isPrinted, isDraft }),
    ...(isDirect && record && (follow || record.next) && { follow: () => goOn(app, record, follow) }),
  };
  await core.addPanel('core-print', request);
  return true;
}

async function goOn(app: App, record: PrintRecord, follow: Paper['follow']): Promise<void> {
  await follow?.(app, record);
  await record.next?.();
}

/** The line of business of a document; nothing where the company has none, or the document belongs to all of them. */
function tradesAs({ tolka }: App, row: PrintRow | undefined): number | undefined {
  const LOBID = Number(row?.LOBID ?? -1);
  return tolka.getSetting('ItemLineOfBusinessMode', 0) !== 0 && LOBID > 0 ? LOBID : undefined;
}

/** Every attempt is logged, also one in which nothing came out. */
async function logPrint(
  { action, core }: App,
  tx: Transaction,
  { log }: Paper,
  header: PrintRow,
  { isPrinted, isDraft }: { isPrinted: boolean; isDraft: boolean },
): Promise<void> {
  const name = isDraft ? log?.draft : log?.saved;
  if (!log || !name) return;
  const of = (field: string | undefined) => (field === undefined ? undefined : header[field]);
  await action.PrintAction(
    tx,
    action.prints[name],
    1,
    isPrinted,
    Number(of(log.value) ?? 0),
    Number(of(log.type) ?? 0),
    String(of(log.number) ?? ''),
    (isDraft ? undefined : (of(log.date) as Moment)) || core.getDate(),
  );
}

messages({
  SelectVoucher: ['Choose a document first', 'اختر مستندًا أولًا', "Choisissez d'abord un document"],
});
