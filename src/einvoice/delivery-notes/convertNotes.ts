/**
 * Delivery notes become tax invoices, one after the other. The company makes the invoice of each and says its number. In one commit the device
 * takes up that number, names the note by it, and notes that an e-invoice is due: from then on nothing can get lost. The e-invoice follows, and
 * goes to the tax authority before the next note has its turn.
 */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { tellWhy } from '../../data/outcomes.ts';
import { sql } from '../../data/sql.ts';
import type { ZatcaVoucher } from '../../data/tables/einvoice.ts';
import { type Answered, remarksIn, tellAnswers } from '../answers.ts';
import { completeInvoice, type ServerVoucher, setOf } from '../completeInvoice.ts';
import { readPlace, readSeller } from '../eInvoiceStart.ts';
import { lineOf } from '../invoiceChain.ts';
import { makeSets } from '../makeInvoices.ts';
import { missingOfCompany, tellMissing, validZatcaCustomerRequiredFields } from '../requiredFields.ts';
import { showZatcaValidationErrorMessage } from '../resultBox.ts';
import { isValidated, makeDocument, objectionTo } from '../taxDocument.ts';
import { ClearanceStatus } from '../taxGateways.ts';
import { SILENCE } from '../validation/validateInvoice.ts';
import {
  type AskedNote,
  askedNotes,
  becomeInvoice,
  endAnswered,
  endAsked,
  endRefused,
  isSameNote,
  type MadeInvoice,
  type NoteName,
  noteAsked,
} from './askedNotes.ts';
import type { DeliveryNote } from './companyNotes.ts';
import './texts.ts';

/** Answers how many have become invoices. The user knows of the others. */
export async function convertNotes(app: App, notes: readonly DeliveryNote[]): Promise<number> {
  const { core } = app;
  if (!(await isComplete(app, notes))) return 0;
  const looked = isValidated(app)
    ? await core.busy('validatingDNs', () => lookAt(app, notes))
    : { fit: notes, isGivenUp: false };
  if (!looked) return 0;
  const { fit, isGivenUp } = looked;
  const run = new Conversion(app, fit, !isGivenUp);
  await core.busy('ConvertingDNs', () => run.start(), {
    params: run.progress(0),
    abort: () => run.stop(),
  });
  await run.tell();
  return run.converted;
}

// Before anything is converted -----------------------------------------------------------------------------------------

/** What a customer lacks for a tax invoice, with his name. */
export const missingOf = (app: App, note: DeliveryNote): { message: string; name: string } | undefined => {
  const message = validZatcaCustomerRequiredFields(note);
  return message ? { message, name: app.core.lan(note, 'CustomerDesc') } : undefined;
};

/** Whether the customers and the company carry what a tax invoice tells of them. */
async function isComplete(app: App, notes: readonly DeliveryNote[]): Promise<boolean> {
  const { data } = app;
  for (const note of notes) {
    if (!(await tellMissing(app, validZatcaCustomerRequiredFields(note), { customer: note }))) return false;
  }
  const lines = new Set(notes.map(({ LineOfBusinessID }) => lineOf(LineOfBusinessID)));
  for (const LOBID of lines) {
    const missing = await data.transaction(async (tx) => {
      const seller = await readSeller(tx, LOBID);
      const { CertificateID } = await readPlace(app, tx, { CustomerID: 0, LOBID });
      return seller && missingOfCompany(app, seller, CertificateID);
    });
    if (!(await tellMissing(app, missing, { LOBID }))) return false;
  }
  return true;
}

const standard = ['dbVersion', 'CompanyID', 'OwnerID'] as const;

/** How the company knows a note. */
const fieldsOf = (note: NoteName) => {
  const { CustomerID, DeliveryNoteNumber, ItemLineOfBusinessMode, LineOfBusinessID } = note;
  return {
    CustomerID,
    DeliveryNoteNumber,
    LOBID: LineOfBusinessID ?? -1,
    UseLOB: (LineOfBusinessID && ItemLineOfBusinessMode) || 0,
  };
};

const detailsOf = ({ sync }: App, note: NoteName) =>
  sync.request<ServerVoucher>('GetDeliveryNoteDetails', fieldsOf(note), { silent: true, standard });

/**
 * Has the gateway look at the invoices that the notes would become. Those that the authority would reject are left out, which the user knows.
 * Nothing when nothing is to be converted now. Where the gateway does not answer, the user may do without: then it would not clear them either.
 */
async function lookAt(
  app: App,
  notes: readonly DeliveryNote[],
): Promise<{ fit: readonly DeliveryNote[]; isGivenUp: boolean } | undefined> {
  const { core, data, utils } = app;
  const unfit = new Map<DeliveryNote, string>();
  for (const note of notes) {
    const asked = await detailsOf(app, note);
    const set = asked.ok ? setOf(app, asked.reply) : undefined;
    if (!set) return void (await core.showMessage('ServerNotAvailable'));
    const { CustomerID, LineOfBusinessID: LOBID } = note;
    const place = await data.transaction((tx) => readPlace(app, tx, { CustomerID, LOBID }));
    const made = await makeSets(app, place, [set], async (...document) => {
      const made = await makeDocument(...document);
      const objection = made.ok ? await objectionTo(app, document[1], document[2], made.sealed) : undefined;
      return objection === SILENCE ? { ok: false, message: SILENCE } : (objection ?? made);
    });
    if (made.ok) continue;
    if (made.message === SILENCE) {
      const goesOn = await core.showConfirmMessage('unableToValidateInvoiceXmlMsg');
      return goesOn ? { fit: notes.filter((one) => !unfit.has(one)), isGivenUp: true } : undefined;
    }
    const { errors, message = 'invalidZatca', params = [] } = made;
    if (errors && notes.length === 1) return void (await showZatcaValidationErrorMessage(app, errors));
    // What no document can be made of is not the fault of a single one.
    if (!errors && (message === 'invalidZatca' || notes.length === 1))
      return void (await core.showMessage(message, params));
    const reasons = errors?.map((error) => error.message || error.code);
    unfit.set(note, reasons?.join(' · ') ?? core.getText(message));
  }
  if (unfit.size > 0) {
    const reasons = [...unfit].map(([note, reason]) => `${note.DeliveryNoteNumber}: ${reason}`);
    await core.showMessage('selectedVouchersHaveErrors', [utils.series(reasons)]);
  }
  return { fit: notes.filter((note) => !unfit.has(note)), isGivenUp: false };
}

// One after the other --------------------------------------------------------------------------------------------------

/** The invoice that the company tells of, with the guid of its e-invoice. */
type Made = MadeInvoice & { InvoiceGuid?: string | null };

const TAKEN = sql<{ number: string }, [type: number, number: string]>`
  SELECT InvoiceNumber AS number FROM bfruInvoiceHeader WHERE InvoiceType = ?1 AND InvoiceNumber = ?2
  UNION ALL SELECT ReturnNumber FROM bfruReturnHeader WHERE ReturnType = ?1 AND ReturnNumber = ?2`;

/** What the company has made of a note. An answer that names another document of this device is not about this one. */
async function madeOf(
  { data }: App,
  { DeliveryNoteNumber }: NoteName,
  answer: ServerVoucher,
): Promise<Made | undefined> {
  const made = answer.data?.[0] as Made | undefined;
  if (!made?.InvoiceNumber) return undefined;
  const { InvoiceNumber, InvoiceType } = made;
  const taken = await data.transaction((tx) => tx.getRecord(TAKEN, InvoiceType, InvoiceNumber));
  return taken && InvoiceNumber !== DeliveryNoteNumber ? undefined : made;
}

/** "left": it stays a note, and the user knows why. */
type Step = 'converted' | 'refused' | 'left' | 'stopped';

class Conversion {
  converted = 0;
  #answers: Answered[] = [];
  /** The company has made no invoice of them. */
  #refused: string[] = [];
  #isStopped = false;

  #app: App;
  #notes: readonly DeliveryNote[];
  #isSent: boolean;

  constructor(app: App, notes: readonly DeliveryNote[], isSent: boolean) {
    this.#app = app;
    this.#notes = notes;
    this.#isSent = isSent;
  }

  /** The present note is finished first. */
  stop(): void {
    this.#isStopped = true;
  }

  progress(index: number): unknown[] {
    const { length } = this.#notes;
    return [Math.round((100 * index) / length), this.#notes[index]?.DeliveryNoteNumber, index + 1, length];
  }

  async start(): Promise<void> {
    for (const [index, note] of this.#notes.entries()) {
      if (this.#isStopped) return;
      this.#app.core.setMask('ConvertingDNs', this.progress(index));
      const step = await this.#convert(note);
      if (step === 'refused') this.#refused.push(note.DeliveryNoteNumber);
      if (step === 'stopped') return;
    }
  }

  async #convert(note: DeliveryNote): Promise<Step> {
    const { core, data, sales, sync, tolka } = this.#app;
    const connected = await sync.connect({ silent: true });
    if (!connected.ok) {
      await tellWhy(core, connected);
      return 'stopped';
    }
    const { DeliveryNoteNumber: VouNumber, DeliveryNoteType, VoucherType: VoucherTypeID } = note;
    const asked = await tolka.saveDocument(async (tx, save) => {
      await sales.refuseCancelled(tx, save, [{ VouTypeID: VoucherTypeID, VouNumber }]);
      return noteAsked(this.#app, tx, note);
    });
    if (!asked) return 'left';
    const HHUserID = core.getIntSetting('HHUserID', 0);
    const answered = await sync.request<ServerVoucher>(
      'ConvertSelectedDeliveryNote',
      { ...fieldsOf(note), HHUserID, VoucherTypeID, DeliveryNoteType },
      { silent: true, followsUp: true, standard },
    );
    if (!answered.ok && answered.reason === 'refused') {
      await data.transaction((tx) => endRefused(this.#app, tx, asked));
      return 'refused';
    }
    const made = answered.ok ? await madeOf(this.#app, note, answered.reply) : undefined;
    if (!answered.ok || !made) {
      await core.showMessage('conversionUnanswered', [note.DeliveryNoteNumber]);
      return 'stopped';
    }
    return this.finish(asked, made, answered.reply);
  }

  /** The company has made the invoice of a note. */
  async finish(asked: AskedNote, made: Made, answer: ServerVoucher): Promise<Step> {
    const { core, einvoice } = this.#app;
    const waiting = await keepInvoice({ app: this.#app, asked, made });
    this.converted += 1;
    if (waiting.ZatcaStatusID !== ClearanceStatus.incomplete) return 'converted';
    const record = await completeInvoice(this.#app, waiting, answer);
    if (!record) {
      await core.showMessage('invalidZatca');
      return 'stopped';
    }
    if (!this.#isSent) return 'converted';
    const sent = await einvoice.send([record], { isAll: true, answers: this.#answers });
    return sent.ok ? 'converted' : 'stopped';
  }

  /** Of a single one he hears as of a sale, of several what needs a look: the others are in the list. */
  async tell(): Promise<void> {
    const { core, utils } = this.#app;
    const isSingle = this.converted === 1;
    const warned = this.#answers.filter(({ reply }) => remarksIn(reply).warnings.length > 0);
    const told = new Set((isSingle ? this.#answers : warned).map(({ record }) => record.VoucherGuid));
    const { isCleared } = await tellAnswers(this.#app, this.#answers, {
      allowAutoCancellation: true,
      isTold: ({ VoucherGuid }) => told.has(VoucherGuid),
    });
    if (this.#refused.length > 0) await core.showMessage('notesNotConverted', [utils.series(this.#refused)]);
    if (this.converted === 0) return;
    // Open vouchers may speak of the notes by their old names.
    core.onPanelChange('saved', {});
    if (!isCleared) core.tell('notesConverted', [this.converted]);
  }
}

const KNOWN = sql<ZatcaVoucher, [type: number, number: string]>`
  SELECT * FROM bfruZatcaVoucher WHERE VoucherType = ? AND VoucherNumber = ? ORDER BY Id DESC LIMIT 1`;

/** All that has to change together with the number. Answers the record of the e-invoice, which is still to be made. */
function keepInvoice({ app, asked, made }: { app: App; asked: AskedNote; made: Made }) {
  const { InvoiceDate: VoucherDate, InvoiceNumber: VoucherNumber, InvoiceType: VoucherType } = made;
  return app.data.transaction(async (tx) => {
    await endAnswered(app, tx, asked, made);
    const known = await tx.getRecord(KNOWN, VoucherType, VoucherNumber);
    // A download may have brought it.
    if (known) return known;
    const now = toTolkaString(app.core.getDate());
    const record = {
      VoucherGuid: made.InvoiceGuid || asked.VoucherGuid,
      VoucherNumber,
      VoucherType,
      VoucherDate,
      CustomerID: asked.CustomerID,
      VoucherLineOfBusinessID: lineOf(asked.LineOfBusinessID),
      ZatcaStatusID: ClearanceStatus.incomplete,
      IsCompleted: 0,
      CreationDate: now,
      ZatcaLastUpdateDate: now,
    };
    await tx.insertData({ bfruZatcaVoucher: [record] });
    return (await tx.getRecord(KNOWN, VoucherType, VoucherNumber))!;
  });
}

// What the device has not heard of -------------------------------------------------------------------------------------

const OWN_NOTES = sql<
  Pick<
    NoteName,
    'VoucherType' | 'DeliveryNoteNumber' | 'DeliveryNoteType' | 'CustomerID' | 'LineOfBusinessID'
  >,
  [customerId: number]
>`
  SELECT InvoiceType AS VoucherType, InvoiceNumber AS DeliveryNoteNumber, 119 AS DeliveryNoteType, CustomerID, LineOfBusinessID
  FROM bfruInvoiceHeader
  WHERE ?1 IN (0, CustomerID) AND IsDeliveryNote = 1 AND InvoiceStatusID = 'A' AND _IsUploaded = 1
  UNION ALL
  SELECT ReturnType, ReturnNumber, 125, CustomerID, LineOfBusinessID FROM bfruReturnHeader
  WHERE ?1 IN (0, CustomerID) AND IsDeliveryNote = 1 AND ReturnStatusID = 'A' AND _IsUploaded = 1`;

/**
 * Notes that the company has converted without this device having heard of it: its answer was lost, or a colleague has done it on another
 * phone. The e-invoices of the first are made here. `listed` are those that still are notes.
 */
export async function findConverted(
  app: App,
  CustomerID: number,
  listed: readonly DeliveryNote[],
): Promise<void> {
  const { core, data } = app;
  const asked = askedNotes(core);
  const own = (await data.transaction((tx) => tx.getData(OWN_NOTES, CustomerID)))
    .map((note) => ({ ...note, VoucherGuid: null, ItemLineOfBusinessMode: note.LineOfBusinessID ? 1 : 0 }))
    .filter((note) => ![...listed, ...asked].some((one) => isSameNote(one, note)));
  const run = new Conversion(app, [], true);
  for (const note of [...asked, ...own]) {
    const told = await detailsOf(app, note);
    if (!told.ok) continue;
    const made = await madeOf(app, note, told.reply);
    if (!made) continue;
    const isNote = made.InvoiceNumber === note.DeliveryNoteNumber;
    if (!('passed' in note)) {
      if (!isNote) await data.transaction((tx) => becomeInvoice(app, tx, note, made));
    } else if (!isNote) await run.finish(note, made, told.reply);
    // Since the last download no earlier request can be under way.
    else if (core.getIntSetting('OwnerMustSynch', 0) === 0)
      await data.transaction((tx) => endAsked(tx, note));
  }
  await run.tell();
}
