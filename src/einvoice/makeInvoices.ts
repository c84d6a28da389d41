/**
 * The e-invoices of a save are made one after the other, since each carries the hash of the one before it, and become the records that are
 * stored with what they are about.
 */
import type { App } from '../app.ts';
import { toTolkaString } from '../base/dates.ts';
import type { DocumentSave } from '../core/product/saveDocument.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import type { ZatcaVoucher } from '../data/tables/einvoice.ts';
import { type DocumentFacts, type EInvoiceSet, eInvoiceSet, type LineFacts } from './eInvoiceSet.ts';
import type { EInvoiced, EInvoiceStart, Place } from './eInvoiceStart.ts';
import { type ChainLink, isSignedHere } from './invoiceChain.ts';
import { pack } from './packed.ts';
import { isInvoiceable } from './requiredFields.ts';
import { type NotMade, seal, type TaxDocument } from './taxDocument.ts';

/** One of them: what it tells, or the whole data set, where the company has one. */
export type Wanted = ({ document: DocumentFacts; lines: readonly LineFacts[] } | EInvoiceSet) & {
  /** It is looked at whether it could be made, and nothing is kept of it. Nothing follows it. */
  isOnlyChecked?: true;
};

export interface MadeInvoices {
  ok: true;
  /** Where they begin. */
  place: Place;
  eInvoices: NewEInvoice[];
}

/** A record as it is stored first. */
export type NewEInvoice = Omit<
  ZatcaVoucher,
  'ZatcaErrorCode' | 'ZatcaErrorMessage' | 'LastUpdateDate' | '_IsUnheard' | '_Remarks'
>;

export async function makeInvoices(
  app: App,
  start: EInvoiceStart,
  documents: readonly Wanted[],
): Promise<MadeInvoices | NotMade> {
  const sets = documents.map((wanted) =>
    'document' in wanted
      ? { ...eInvoiceSet(app, wanted.document, wanted.lines, start), isOnlyChecked: wanted.isOnlyChecked }
      : wanted,
  );
  const totals = sets.flatMap(({ InvoiceHeader: [header], isOnlyChecked }) =>
    isOnlyChecked ? [] : header.InvoiceTotalAmount,
  );
  if (totals.length > 0 && !(await isInvoiceable(app, start, totals))) return { ok: false };
  return makeSets(app, start, sets);
}

/** The same of whole data sets, which need nothing that is known here but their place. */
export async function makeSets(
  app: App,
  place: Place,
  sets: readonly (EInvoiceSet & { isOnlyChecked?: true | undefined })[],
  make: typeof seal = seal,
): Promise<MadeInvoices | NotMade> {
  const eInvoices: NewEInvoice[] = [];
  let { link } = place;
  // Who takes orders alone has no certificate: then there is nothing to look at them with.
  const isPossible = place.CertificateID !== null || !isSignedHere(app);
  for (const { isOnlyChecked, ...one } of sets) {
    if (isOnlyChecked && !isPossible) break;
    const set = linked(one, link, place.LOBID);
    const made = await make(app, set, place);
    if (!made.ok) return made;
    if (isOnlyChecked) break;
    eInvoices.push(recordOf(app, place, set, made.sealed));
    link = { InvoiceCounter: link.InvoiceCounter + 1, InvoiceHash: made.sealed.invoiceHash };
  }
  return { ok: true, place, eInvoices };
}

/** The data set at its place in the chain. */
const linked = (
  { InvoiceHeader: [header], ...set }: EInvoiceSet,
  { InvoiceCounter, InvoiceHash: PreviousInvoiceHash }: ChainLink,
  LOBID: number | null,
): EInvoiceSet => ({ ...set, InvoiceHeader: [{ ...header, InvoiceCounter, PreviousInvoiceHash, LOBID }] });

/** The record of an e-invoice, which waits to be sent. */
function recordOf(app: App, place: Place, set: EInvoiceSet, made: TaxDocument): NewEInvoice {
  const [{ InvoiceCounter, InvoiceDate, InvoiceGuid, InvoiceNumber, InvoiceType }] = set.InvoiceHeader;
  const now = toTolkaString(app.core.getDate());
  return {
    VoucherGuid: InvoiceGuid,
    VoucherNumber: InvoiceNumber,
    VoucherType: InvoiceType,
    CustomerID: place.CustomerID,
    CertificateID: place.CertificateID,
    VoucherDate: InvoiceDate,
    VoucherCounter: InvoiceCounter,
    VoucherHash: made.invoiceHash,
    VoucherXml: made.invoiceXmlCompress,
    PreVoucherXml: made.invoiceXmlCompress,
    VoucherQrCode: made.invoiceQrCode,
    ZatcaStatusID: 1,
    ZatcaVoucherTypeID: made.ZatcaInvoiceTypeID,
    IsCompleted: 0,
    VoucherPrintData: pack(JSON.stringify(printedSet(set, made))),
    VoucherLineOfBusinessID: place.LOBID,
    CreationDate: now,
    ZatcaLastUpdateDate: now,
  };
}

/** What papers are printed from: the data set with the document, its hash and its QR code. */
const printedSet = (
  set: EInvoiceSet,
  { invoiceHash, invoiceQrCode, invoiceXml }: TaxDocument,
): EInvoiceSet => ({
  ...set,
  EInvoiceQRCode: [
    { ...set.EInvoiceQRCode[0], QRCodeData: invoiceQrCode, InvoiceHash: invoiceHash, InvoiceXml: invoiceXml },
  ],
});

// All at once ----------------------------------------------------------------------------------------------------------

export interface IssuePlan extends EInvoiced {
  /** Reads what they tell, with their numbers. */
  read: (tx: Transaction, start: EInvoiceStart) => Promise<readonly Wanted[]>;
  /** Writes what they are about, in the commit of their records. `again` ends it without a trace: what was read does not hold any more. */
  write: (tx: Transaction, save: DocumentSave, again: () => never) => Promise<unknown>;
}

/** What was read for them has changed. */
class Outdated extends Error {}
const again = (): never => {
  throw new Outdated();
};

/** Makes and stores e-invoices in one go; nothing when none was stored, which the user knows. */
export async function issueInvoices(
  app: App,
  { read, write, ...of }: IssuePlan,
): Promise<NewEInvoice[] | undefined> {
  const { core, data, einvoice, tolka } = app;
  for (;;) {
    const { documents, start } = await data.transaction(async (tx) => {
      const start = await einvoice.begin(tx, of);
      return { start, documents: await read(tx, start) };
    });
    const made = await makeInvoices(app, start, documents);
    if (!made.ok) return void (made.message && (await core.showMessage(made.message, made.params)));
    try {
      const saved = await tolka.saveDocument(async (tx, save) => {
        if (!(await einvoice.keep(tx, made))) again();
        await write(tx, save, again);
        return true;
      });
      return saved && made.eInvoices;
    } catch (error) {
      if (!(error instanceof Outdated)) throw error;
    }
  }
}
