/**
 * Promotions for the whole app (`app.promotion`): what customers can earn, and what they have been given. The engine and the
 * interpreter for the company's programs are loaded when the first voucher needs them.
 */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { post, remember, unpost } from '../../core/product/ledger.ts';
import type { DocumentName, Posting } from '../../core/product/posting.ts';
import type { SaveObject, Transaction } from '../../data/database/Transaction.ts';
import type { PromotionRow } from '../../data/tables/promotions.ts';
import type { CustomerPromotions } from './CustomerPromotions.ts';
import type { Programs } from './engine/Programs.ts';
import { GIVING_TABLES, givenByPromotions, readGiven } from './issuedBonus.ts';

/** A document that another one takes the place of. */
export interface Replaced {
  VouTypeID: number;
  VouNumber: string;
  /** What it has given, where the device has no rows of it. */
  given?: SaveObject;
}

export class PromotionController {
  #app: App;
  #programs: Promise<Programs> | undefined;

  constructor(app: App) {
    this.#app = app;
  }

  /**
   * What a customer can earn, to calculate with. It is read for each voucher, and anew after a save or a download. What he had
   * with the document that the voucher replaces does not count.
   */
  async initPromotion(customerId: number, replaced?: Replaced): Promise<CustomerPromotions> {
    const [programs, { CustomerPromotions }, { readPromotions }] = await Promise.all([
      this.#loadPrograms(),
      import('./CustomerPromotions.ts'),
      import('./readPromotions.ts'),
    ]);
    const known = await this.#without(replaced, (tx) => readPromotions(tx, customerId, this.#now));
    return new CustomerPromotions(this.#app, programs, customerId, known);
  }

  /** Reads as if the document had never been made: it is withdrawn, and that transaction is given up. */
  async #without<Read>(
    document: Replaced | undefined,
    read: (tx: Transaction) => Promise<Read>,
  ): Promise<Read> {
    const { data } = this.#app;
    if (!document) return data.transaction(read);
    let known: { of: Read } | undefined;
    const done = new Error('Given up on purpose');
    const reading = data.transaction(async (tx) => {
      await this.#postGiven(tx, document);
      await unpost(this.#app, tx, [document], { sources: GIVING_TABLES });
      known = { of: await read(tx) };
      throw done;
    });
    await reading.catch((error) => {
      if (error !== done) throw error;
    });
    return known!.of;
  }

  /** The company counts what the document has given, and the ledger of this device may know nothing of it. */
  async #postGiven(tx: Transaction, { given, VouNumber, VouTypeID }: Replaced): Promise<void> {
    const known = await readGiven(tx, VouTypeID, VouNumber);
    if (!given || known.outputs.length + known.points.length > 0) return;
    await tx.insertData(given);
    await remember(tx, await this.givenByPromotions(tx, { VouTypeID, VouNumber }));
  }

  /** The promotions that concern a customer, to be shown; without one, all that there are. */
  async getPromotion(customerId?: number): Promise<PromotionRow[]> {
    const read = await import('./readPromotions.ts');
    return this.#app.data.transaction((tx) =>
      customerId === undefined ? read.getPromotion(tx) : read.getCustomerPromotion(tx, customerId),
    );
  }

  /** Counts what a document has given towards the limits of its promotions, once its rows are there. A voucher does it itself. */
  async countPromotions(tx: Transaction, type: number, number: string): Promise<void> {
    await post(tx, await this.givenByPromotions(tx, { VouTypeID: type, VouNumber: number }));
  }
  /**
   * Takes back what a document has given by promotions, and tells the company that it gives nothing any more: when it is cancelled, or
   * rejected with "L".
   */
  async withdrawPromotions(
    tx: Transaction,
    type: number,
    number: string,
    DocumentStatusID: 'C' | 'L' = 'C',
  ): Promise<void> {
    await unpost(this.#app, tx, [{ VouTypeID: type, VouNumber: number }], { sources: GIVING_TABLES });
    const change = { pk: { DocumentTypeID: type, DocumentNumber: number }, dt: { DocumentStatusID } };
    await tx.updateData(Object.fromEntries(GIVING_TABLES.map((table) => [table, [change]])));
  }
  /** A quotation promises again what the order has taken over that came from it, when that is cancelled. */
  async promiseAgain(tx: Transaction, type: number, number: string): Promise<void> {
    const pk = { DocumentTypeID: type, DocumentNumber: number, DocumentStatusID: 'C' };
    const change = { pk, dt: { DocumentStatusID: 'A' } };
    await tx.updateData(Object.fromEntries(GIVING_TABLES.map((table) => [table, [change]])));
    await this.countPromotions(tx, type, number);
  }
  /** What a document posts of its promotions, by its saved rows. */
  givenByPromotions(tx: Transaction, document: DocumentName): Promise<Posting[]> {
    return givenByPromotions(tx, document, this.#now);
  }

  get #now(): string {
    return toTolkaString(this.#app.core.getDate());
  }

  async #loadPrograms(): Promise<Programs> {
    const load = async () => (await import('./engine/Programs.ts')).Programs.load();
    this.#programs ??= load().catch((error) => {
      this.#programs = undefined;
      throw error;
    });
    const programs = await this.#programs;
    await programs.renew();
    return programs;
  }
}
