/**
 * What the order has earned. The company decides for all orders whether a promotion may be left out, and whether less may be given than it
 * promises; the promotion itself must allow it too.
 */
import type { Check } from '../../ui/asking/agree.ts';
import { outputsOf } from '../promotions/engine/EarnedPromotion.ts';
import type { Promotion } from '../promotions/engine/promotion.ts';
import { PromotionPage } from '../voucher/promotions/PromotionPage.ts';
import { isComplete, type Settling, type SettlingCheck } from '../voucher/promotions/settlingChecks.ts';

/** The values of `AllowNotApplayPromotion`. For all others a supervisor has to allow it, once for the order. */
const LeavingOut = { never: 0, always: 1 };

export class OrderPromotionPage extends PromotionPage {
  get #leavingOut(): number {
    return this.screen.tolka.getSetting('AllowNotApplayPromotion', LeavingOut.never);
  }

  override maySwitchOff(promotion: Promotion): boolean {
    return this.#leavingOut !== LeavingOut.never && super.maySwitchOff(promotion);
  }
  override mayGiveLess(promotion: Promotion): boolean {
    const isAllowed = this.screen.tolka.getSetting('AllowDecreaseProOutput', 0) !== 0;
    return isAllowed && super.mayGiveLess(promotion);
  }

  protected override async switch(row: Parameters<PromotionPage['switch']>[0]): Promise<void> {
    const { approvals } = this.screen.asker;
    const isFree = this.#leavingOut === LeavingOut.always;
    if (
      !isFree &&
      !(await approvals.ask('ALLOWDISABLEPRO', { covers: 'all', messageCode: 'DisablePromotion' }))
    )
      return;
    await super.switch(row);
  }

  protected override get checks(): readonly SettlingCheck[] {
    return [this.#isFilled, isComplete];
  }

  /** Refuses what is not given in full. Where less may be given, the salesman is only asked whether he means it. */
  #isFilled: Check<Settling> = ({ earned, screen }) => {
    const open = outputsOf(earned).findLast(
      (output) =>
        (output.EnteredProQty !== output.ProQty || output.EnteredProDiscount !== output.ProDiscount) &&
        !this.mayGiveLess(output.parentData.proData),
    );
    return (
      open && { message: 'PromotionMustFilled', params: [screen.lan(open.parentData.proData, 'ProDesc')] }
    );
  };
}
