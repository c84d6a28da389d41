/** Documents of sales that other features make along with their own, for the whole app (`app.vouchers`). */
import type { App } from '../app.ts';
import type { MadeRewards, Rewarded } from './model/rewards.ts';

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
}
