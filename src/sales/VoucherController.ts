/** Sales for other features (`app.vouchers`): documents that they make along with their own. */
import type { App } from '../app.ts';
import type { MadeRewards, Rewarded } from './model/rewards.ts';
import type { MadeSettlement, Quote, Settled } from './model/settlement.ts';

export class VoucherController {
  #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  /** Makes what a customer gets for paying his invoices, to be saved with his receipt; or says what stands in the way. */
  async reward(rewarded: Rewarded): Promise<MadeRewards> {
    const { makeRewards } = await import('./model/rewards.ts');
    return makeRewards(this.#app, rewarded);
  }

  /** What a salesman will have to pay for goods that a count has missed, and the prices of these items. */
  async quoteSettlement(settled: Settled, itemIds: readonly number[]): Promise<Quote> {
    const { quoteSettlement } = await import('./model/settlement.ts');
    return quoteSettlement(this.#app, settled, itemIds);
  }

  /** Makes the invoice over them, to be saved with the count; or says what stands in the way, such as another total than was agreed to. */
  async settle(settled: Settled & { at: Date; total?: number }): Promise<MadeSettlement> {
    const { makeSettlement } = await import('./model/settlement.ts');
    return makeSettlement(this.#app, settled);
  }
}
