/**
 * Promotions for the whole app (`app.promotion`): what customers can earn, and what they have been given. The engine and the
 * interpreter for the company's programs are loaded when the first voucher needs them.
 */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { PromotionRow } from '../../data/tables/promotions.ts';
import type { CustomerPromotions } from './CustomerPromotions.ts';
import type { Programs } from './engine/Programs.ts';

export class PromotionController {
  #app: App;
  #programs: Promise<Programs> | undefined;

  constructor(app: App) {
    this.#app = app;
  }

  /** What a customer can earn, to calculate with. It is read for each voucher, and anew after a save or a download. */
  async initPromotion(customerId: number): Promise<CustomerPromotions> {
    const { core, data } = this.#app;
    const [programs, { CustomerPromotions }, { readPromotions }] = await Promise.all([
      this.#loadPrograms(),
      import('./CustomerPromotions.ts'),
      import('./readPromotions.ts'),
    ]);
    const now = toTolkaString(core.getDate());
    const known = await data.transaction((tx) => readPromotions(tx, customerId, now));
    return new CustomerPromotions(this.#app, programs, customerId, known);
  }

  /** The promotions that concern a customer, to be shown; without one, all that there are. */
  async getPromotion(customerId?: number): Promise<PromotionRow[]> {
    const read = await import('./readPromotions.ts');
    return this.#app.data.transaction((tx) =>
      customerId === undefined ? read.getPromotion(tx) : read.getCustomerPromotion(tx, customerId),
    );
  }

  async #loadPrograms(): Promise<Programs> {
    const load = async () => (await import('./engine/Programs.ts')).Programs.load();
    this.#programs ??= load().catch((error) => {
      this.#programs = undefined;
      throw error;
    });
    return this.#programs;
  }
}
