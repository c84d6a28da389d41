/**
 * The company makes invoices of delivery notes, and gives them their numbers. Whoever asks it for one may never hear the answer. So before it is
 * asked, the device notes for which one it asks, and passes over the number that the company may give: no other document can take it. In the
 * commit of the answer the note gets the invoice's name in all that it is named in. An answer that was lost is found later: by the screen of the
 * delivery notes, or with the e-invoice that a download brings.
 */
import type { App } from '../../app.ts';
import { toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { ZatcaVoucher } from '../../data/tables/einvoice.ts';
import type { OwnerVou } from '../../data/tables/vouchers.ts';
import type { DeliveryNote } from './companyNotes.ts';
import { renameDocument } from './renameDocument.ts';

/** What names a note to the company and in the device's own rows. */
export type NoteName = Pick<
  DeliveryNote,
  | 'VoucherGuid'
  | 'VoucherType'
  | 'DeliveryNoteNumber'
  | 'DeliveryNoteType'
  | 'CustomerID'
  | 'LineOfBusinessID'
  | 'ItemLineOfBusinessMode'
>;

export interface AskedNote extends NoteName {
  /** Who has asked. The device may go to another salesman before he hears the answer, who has nothing to do with it. */
  OwnerID?: string | undefined;
  /** The number that was passed over for it, by its series. */
  passed: { VouTypeCode: OwnerVou['VouTypeCode']; LOBID?: number; CurrentSerial: number } | null;
}

/** The invoice that the company has made of it. */
export interface MadeInvoice {
  InvoiceNumber: string;
  InvoiceType: number;
  InvoiceDate: string | null;
  /** Where the company does not say them, the number tells. */
  VoucherSerial?: number | string | null;
}

export const isSameNote = (one: NoteName, other: NoteName): boolean =>
  one.DeliveryNoteNumber === other.DeliveryNoteNumber && one.VoucherType === other.VoucherType;

const ASKED = 'AskedDeliveryNotes';

type Settings = { getSetting(key: string): string | undefined };
const allAsked = (from: Settings): readonly AskedNote[] => JSON.parse(from.getSetting(ASKED) ?? '[]');
const isOwn =
  (from: Settings) =>
  ({ OwnerID = from.getSetting('ownerId') }: AskedNote): boolean =>
    OwnerID === from.getSetting('ownerId');

/** Those whose answer the device has not heard. */
export const askedNotes = (from: Settings): readonly AskedNote[] => allAsked(from).filter(isOwn(from));

const SERIES = sql<OwnerVou, [type: number]>`
  SELECT * FROM bfrdOwnerVou WHERE VouTypeID = ? ORDER BY Id LIMIT 1`;
/** How the salesman numbers documents of a type. */
export const seriesOf = (tx: Transaction, type: number) => tx.getRecord(SERIES, type);

const numberedAs = async ({ tolka }: App, tx: Transaction, type: number, line: number | null) => {
  const series = await seriesOf(tx, type);
  const numbered = series && (await tolka.getOwnerVou(tx, series.VouTypeCode, line));
  return numbered?.ok ? numbered.vou : undefined;
};

/** Called in a commit before the company is asked. */
export async function noteAsked(app: App, tx: Transaction, note: NoteName): Promise<AskedNote> {
  const { CustomerID, DeliveryNoteNumber, DeliveryNoteType, VoucherGuid, VoucherType } = note;
  const { ItemLineOfBusinessMode, LineOfBusinessID } = note;
  const vou = await numberedAs(app, tx, VoucherType, LineOfBusinessID);
  if (vou) await app.tolka.incOwnerVou(tx, vou);
  const asked: AskedNote = {
    VoucherGuid,
    VoucherType,
    DeliveryNoteNumber,
    DeliveryNoteType,
    CustomerID,
    LineOfBusinessID,
    ItemLineOfBusinessMode,
    OwnerID: tx.getSetting('ownerId'),
    passed: vou
      ? { VouTypeCode: vou.VouTypeCode, LOBID: vou.LOBID!, CurrentSerial: vou.CurrentSerial }
      : null,
  };
  endAsked(tx, asked);
  tx.setSetting(ASKED, JSON.stringify([...allAsked(tx), asked]));
  // Until it answers, or a download tells, e-invoices wait: others may come before them.
  tx.setSetting('OwnerMustSynch', 1);
  return asked;
}

/** Nobody waits for the answer any more. */
export function endAsked(tx: Transaction, note: AskedNote): void {
  const others = allAsked(tx).filter((asked) => !isSameNote(asked, note) || !isOwn(tx)(asked));
  tx.setSetting(ASKED, JSON.stringify(others));
  if (!others.some(isOwn(tx))) tx.setSetting('OwnerMustSynch', 0);
}

/** The company has made no invoice of it, and given no number. */
export async function endRefused({ tolka }: App, tx: Transaction, asked: AskedNote): Promise<void> {
  endAsked(tx, asked);
  if (asked.passed) await tolka.freeOwnerVou(tx, asked.passed);
}

/** The company has said what it has made of it. */
export async function endAnswered(
  app: App,
  tx: Transaction,
  asked: AskedNote,
  made: MadeInvoice,
): Promise<void> {
  // It gives its numbers by itself: which one was passed over does not matter any more.
  await endRefused(app, tx, asked);
  await becomeInvoice(app, tx, asked, made);
  const { CustomerID, DeliveryNoteNumber, DeliveryNoteType } = asked;
  const { InvoiceNumber, InvoiceType } = made;
  // biome-ignore format: what became of what
  await app.action.onConfirmConvertDN(
    tx, DeliveryNoteType, DeliveryNoteNumber, app.core.getDate(), InvoiceNumber, InvoiceType, CustomerID,
  );
}

/** The `DeliveryNoteType` of what came back. */
export const RETURNED = 125;

/** The note is an invoice from now on, whatever names it. */
export async function becomeInvoice(
  app: App,
  tx: Transaction,
  note: NoteName,
  { InvoiceDate, InvoiceNumber, InvoiceType, VoucherSerial }: MadeInvoice,
): Promise<void> {
  const { tolka, utils } = app;
  const from = { VouTypeID: note.VoucherType, VouNumber: note.DeliveryNoteNumber };
  const to = { VouTypeID: InvoiceType, VouNumber: InvoiceNumber };
  await renameDocument(tx, from, to);

  const series = await numberedAs(app, tx, InvoiceType, note.LineOfBusinessID);
  const serial = Number(VoucherSerial) || Number(InvoiceNumber.slice(series?.VouPrefix?.length ?? 0));
  // The company has given the number: the device goes on behind it.
  const vou =
    series && serial > 0 ? tolka.getNextOwnerVou({ ...series, CurrentSerial: serial - 1 }) : undefined;
  if (vou) await tolka.incOwnerVou(tx, vou);

  const kind = note.DeliveryNoteType === RETURNED ? 'Return' : 'Invoice';
  const date = toTolkaDate(InvoiceDate);
  const dated = [date ? toTolkaString(date) : null, date ? toTolkaString(utils.toFiscDate(date)) : null];
  const dates = `${kind}Date = coalesce(?3, ${kind}Date), ${kind}FiscDate = coalesce(?4, ${kind}FiscDate)`;
  const of = `WHERE ${kind}Type = ?1 AND ${kind}Number = ?2`;
  // The company has the same already.
  await tx.executeSql(
    `UPDATE bfru${kind}Header SET IsDeliveryNote = 0, ${kind}Serial = coalesce(?5, ${kind}Serial),
       ${kind}Barcode = coalesce(?6, ${kind}Barcode), ${dates} ${of}`,
    [InvoiceType, InvoiceNumber, ...dated, vou ? serial : null, vou?.VouBarcode ?? null],
  );
  for (const lines of ['Detail', 'BatchDetail'])
    await tx.executeSql(`UPDATE bfru${kind}${lines} SET ${dates} ${of}`, [
      InvoiceType,
      InvoiceNumber,
      ...dated,
    ]);
}

/** A download has brought the e-invoice of a note whose answer was lost. Called in the commit that completes it. */
export async function findAsked(app: App, tx: Transaction, record: ZatcaVoucher): Promise<void> {
  const asked = askedNotes(tx).find(({ VoucherGuid }) => VoucherGuid && VoucherGuid === record.VoucherGuid);
  if (!asked) return;
  await endAnswered(app, tx, asked, {
    InvoiceNumber: record.VoucherNumber,
    InvoiceType: record.VoucherType,
    InvoiceDate: record.VoucherDate,
  });
}
