/** The rewards of the technicians who work for the visited customer; without a visit, those that are still to be confirmed. */
import { loyaltyUser, notedPayouts } from '../../core/product/notedPayouts.ts';
import { screen } from '../../core/screens/screen.ts';
import { technicianIds } from './queries.ts';
import type { RewardsAsked } from './Rewards.ts';
import { RewardsController } from './RewardsController.ts';
import type { ToldRequest } from './readRequests.ts';
import { rewardsView } from './rewardsView.ts';
import texts from './texts.ts';

class RedemptionController extends RewardsController {
  get #customer(): number {
    return this.core.getIntSetting('VisitCustomerID', 0);
  }

  /** What he has taken back elsewhere he pays when he is there again. */
  override get mayPay(): boolean {
    return this.reward !== undefined && this.isHere(this.reward);
  }

  override isHere({ ReferenceCustomerID }: ToldRequest): boolean {
    return ReferenceCustomerID === this.#customer;
  }

  async initPanel(): Promise<unknown> {
    // Who has lost his part in the programme still sees what he has paid.
    const isKnown = notedPayouts(this.core).length > 0 || (await this.data.transaction(loyaltyUser));
    if (!isKnown) return this.refuse('unauthorizedToken');
    return this.core.busy('CheckRequests', () => this.readRewards());
  }

  refreshPanel(): Promise<void> {
    return this.readRewards();
  }

  protected async asked(): Promise<RewardsAsked> {
    const customer = this.#customer;
    if (!customer) return { customers: [] };
    const technicians = await this.data.transaction((tx) => technicianIds(tx, customer));
    return { customers: [customer], technicians };
  }
}

declare global {
  interface Screens {
    'foil-redemption': RedemptionController;
  }
}

export default screen({
  type: 'redemption',
  controller: RedemptionController,
  view: rewardsView,
  titlebar: { title: texts.title, isForVisit: true },
});
