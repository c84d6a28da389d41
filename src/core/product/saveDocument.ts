/**
 * Saves a document that is made on this device, all or nothing: its number, its rows, its steps in the activity log and
 * whatever must change with them.
 *
 *   const saved = await this.tolka.saveDocument(async (tx, save) => {
 *     const vou = await save.takeNumber(this.invoiceVou); // refused where the user may not make such a document
 *     await save.insertData({ bfruInvoiceHeader: [{ InvoiceNumber: vou.VouNumber, ...save.madeBy, … }] });
 *     await this.approvals.save(tx, { type: vou.VouTypeID, number: vou.VouNumber, date: save.date });
 *     await save.demand(this.action.onConfirmInvoice(tx, total, vou.VouTypeID, vou.VouNumber, save.date, true));
 *     return vou;
 *   });
 *   if (!saved) return; // nothing was written, and the user knows why: the screen stays as it is
 *
 * What follows comes after it, when the rows are durable: the upload, the mark in the menu, the way out of the screen.
 */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { SaveObject, Transaction } from '../../data/database/Transaction.ts';
import type { customerStamps } from '../../data/tables/customerStamps.ts';
import type { NewRow, Table } from '../../data/tables/table.ts';
import type { VoucherCode } from '../../data/tables/vouchers.ts';
import type { NumberedVoucher } from '../numbering/numbering.ts';
import { post } from './ledger.ts';
import { putOwnRows } from './ownRows.ts';
import type { Posting } from './posting.ts';
import type { Right } from './privileges.ts';
import { refuseForgetful } from './waitingWork.ts';

type Outcome = { ok: true } | { ok: false; message: string; params?: readonly unknown[] };

type Notice = [message: string, params: readonly unknown[]];

class Refused extends Error {
  readonly params: readonly unknown[];

  constructor(message: string, params: readonly unknown[]) {
    super(message);
    this.params = params;
  }
}

/** The answer of `write`; nothing when it was refused. */
export async function saveDocument<Saved extends object | string | number | true>(
  app: App,
  write: (tx: Transaction, save: DocumentSave) => Promise<Saved>,
  at?: Date,
): Promise<Saved | undefined> {
  try {
    let told: readonly Notice[] = [];
    const saved = await app.data.transaction(async (tx) => {
      await app.tolka.countWaitingWork(tx);
      const save = new DocumentSave(app, tx, at);
      const saved = await write(tx, save);
      told = save.told;
      if (import.meta.env.MODE === 'test') refuseForgetful(tx);
      return saved;
    });
    app.core.onPanelChange('saved', {});
    for (const [message, params] of told) app.core.run(() => app.core.showMessage(message, params));
    app.core.run(() => app.sync.rescue.look());
    return saved;
  } catch (error) {
    if (!(error instanceof Refused)) throw error;
    await app.core.showMessage(error.message, error.params);
    return undefined;
  }
}

export class DocumentSave {
  /** When the document is made, the same moment in all its rows. */
  readonly date: string;
  /** The business date of that moment. */
  readonly fiscDate: string;
  /** What the user is told when it is saved. */
  readonly told: Notice[] = [];

  #app: App;
  #tx: Transaction;

  constructor(app: App, tx: Transaction, at: Date = app.core.getDate()) {
    this.date = toTolkaString(at);
    this.fiscDate = toTolkaString(app.utils.toFiscDate(at));
    this.#app = app;
    this.#tx = tx;
  }

  /** The columns in which every document says by whom and in which work it was made. */
  get madeBy() {
    const { action, core } = this.#app;
    const { LogJourneyID, LogVisitID } = action.getLogState(this.#tx);
    return {
      YearID: Number(this.date.slice(0, 4)),
      HHUserID: core.getIntSetting('HHUserID', 0),
      VanID: core.getIntSetting('VanID', 0),
      RouteID: core.getIntSetting('RouteID', 0),
      TodayRouteID: core.getIntSetting('TodayRouteID', 0),
      HHLogJourneyNo: LogJourneyID,
      HHLogVisitNo: LogVisitID,
    };
  }

  /** The company may have taken the right back since the document was begun, or another user has signed in. */
  async demandRight(right: Right): Promise<void> {
    if (!(await this.#app.tolka.hasRight(this.#tx, right, true))) this.refuse('NoPrivilegeToAccess');
  }

  /**
   * Gives the document its number: the one that the screen has shown since it was opened, or the next one when that has
   * been taken meanwhile. A kind of voucher without a shown number is named by its code.
   * A save that is refused afterwards leaves it free.
   */
  async takeNumber(
    shown: NumberedVoucher | VoucherCode,
    lineOfBusiness?: number | null,
  ): Promise<NumberedVoucher> {
    await this.demandRight({ makes: [typeof shown === 'string' ? shown : shown.VouTypeCode] });
    return this.takeNumberAlong(shown, lineOfBusiness);
  }

  /** Gives a number to a document that comes along with another one, or by itself: nobody needs a right to it. */
  async takeNumberAlong(
    shown: NumberedVoucher | VoucherCode,
    lineOfBusiness?: number | null,
  ): Promise<NumberedVoucher> {
    const { tolka } = this.#app;
    const [code, line] = typeof shown === 'string' ? [shown] : [shown.VouTypeCode, shown.LOBID];
    const { vou } = await this.demand(tolka.getOwnerVou(this.#tx, code, line ?? lineOfBusiness));
    await tolka.incOwnerVou(this.#tx, vou);
    return vou;
  }

  /** Adds rows to one table, typed by its definition: `save.insert(bfruSRHeader, [header])`. */
  insert<T extends Table>(table: T, rows: readonly NewRow<T>[]): Promise<void> {
    return this.insertData({ [table.name]: [...rows] });
  }

  /** Adds rows to several tables. Those are refused that lack a column, or of which a value does not fit. */
  async insertData(rows: SaveObject): Promise<void> {
    const wrong = this.#app.data.checkData(rows);
    if (wrong) this.refuse('CheckData', wrong.columnName);
    await this.#tx.insertData(rows);
    for (const table of Object.keys(rows)) await putOwnRows(this.#tx, table);
  }

  /**
   * Saves records as they are now, each in the place of what was saved here with its key. They may have been read from another table: columns
   * that this one does not have stay behind.
   */
  async replace<T extends Table>(table: T, records: readonly NewRow<T>[]): Promise<void> {
    const pick = (record: object, columns: readonly string[]) =>
      Object.fromEntries(Object.entries(record).filter(([name]) => columns.includes(name)));
    for (const record of records) await this.#tx.deleteData({ [table.name]: pick(record, table.key) });
    const columns = Object.keys(table.columns);
    await this.insertData({ [table.name]: records.map((record) => pick(record, columns)) });
  }

  /** The customer was served: leaving him does not ask for this kind of work any more. */
  stampCustomer(CustomerID: number, ...stamps: readonly (keyof typeof customerStamps)[]): Promise<void> {
    const dt = Object.fromEntries(stamps.map((stamp) => [stamp, this.date]));
    return this.#tx.updateData({ bfrdCustomer: [{ pk: { CustomerID }, dt }] });
  }

  /** What it changes in tables of the company: `ledger.ts` tells how. */
  post(postings: readonly Posting[]): Promise<void> {
    return post(this.#tx, postings);
  }

  /** What a step answers, when it has succeeded. Otherwise nothing is saved, and the user is told its message. */
  async demand<Answer extends Outcome>(
    step: Answer | Promise<Answer>,
  ): Promise<Extract<Answer, { ok: true }>> {
    const answer = await step;
    if (!answer.ok) this.refuse(answer.message, ...(answer.params ?? []));
    return answer as Extract<Answer, { ok: true }>;
  }

  /** A notice of something that the save has brought about. Nobody waits for it to be read. */
  tellWhenSaved(message: string, ...params: unknown[]): void {
    this.told.push([message, params]);
  }

  /** Ends the save without a trace. */
  refuse(message: string, ...params: unknown[]): never {
    throw new Refused(message, params);
  }
}

/** What `madeBy` says, as the headers of checks in shops name it. */
export function madeInVisit({ madeBy }: Pick<DocumentSave, 'madeBy'>) {
  const { HHLogJourneyNo: JourneyNo, HHLogVisitNo: VisitNo, ...made } = madeBy;
  return { ...made, JourneyNo, VisitNo };
}
