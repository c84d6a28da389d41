/**
 * Promotions for the whole app (`app.promotion`): what customers can earn, and what they have been given. The engine and the
 * interpreter for the company's programs are loaded when the first voucher needs them.
 */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { SaveObject, Transaction } from '../../data/database/Transaction.ts';
import type { PromotionRow } from '../../data/tables/promotions.ts';
import { updateBudgetsAfterSync } from './budgets.ts';
import type { CustomerPromotions } from './CustomerPromotions.ts';
import type { Programs } from './engine/Programs.ts';
import { countPromotions, updatePromotionsAfterSync, withdrawPromotions } from './issuedBonus.ts';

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
      if (document.given) await tx.insertData(document.given);
      await this.withdrawPromotions(tx, document.VouTypeID, document.VouNumber);
      known = { of: await read(tx) };
      throw done;
    });
    await reading.catch((error) => {
      if (error !== done) throw error;
    });
    return known!.of;
  }

  /** The promotions that concern a customer, to be shown; without one, all that there are. */
  async getPromotion(customerId?: number): Promise<PromotionRow[]> {
    const read = await import('./readPromotions.ts');
    return this.#app.data.transaction((tx) =>
      customerId === undefined ? read.getPromotion(tx) : read.getCustomerPromotion(tx, customerId),
    );
  }

  /** Counts what a document has given towards the limits of its promotions, once its rows are there. A voucher does it itself. */
  countPromotions(tx: Transaction, type: number, number: string): Promise<void> {
    return countPromotions(tx, type, number, this.#now);
  }
  /** Takes it back: when the document is cancelled, or rejected with "L", and before it is replaced by another state of it. */
  withdrawPromotions(tx: Transaction, type: number, number: string, status: 'C' | 'L' = 'C'): Promise<void> {
    return withdrawPromotions(tx, type, number, status, this.#now);
  }
  /** After a download: adds to these tables what the company has not heard of. */
  updatePromotionsAfterSync(tx: Transaction, tables: readonly string[]): Promise<void> {
    return updatePromotionsAfterSync(tx, this.#ownerId, this.#now, tables);
  }
  /** The same for the budgets of special discounts. */
  updateBudgetsAfterSync(tx: Transaction): Promise<void> {
    return updateBudgetsAfterSync(tx, this.#ownerId);
  }

  get #ownerId(): number {
    return this.#app.core.getIntSetting('ownerId', 0);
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
