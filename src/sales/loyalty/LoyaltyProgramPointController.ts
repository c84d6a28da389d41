/** The points of the visited customer in one loyalty programme, and how far he is from its next tier. */
import { diffDays, toTolkaDate } from '../../base/dates.ts';
import { type CustomerProgramme, tierPeriodEnd } from '../../core/product/loyaltyPoints.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { sql } from '../../data/sql.ts';
import type { LoyaltyProgramTier } from '../../data/tables/loyaltyProgrammes.ts';

const TIERS = sql<LoyaltyProgramTier, [programme: number]>`
  SELECT * FROM bfrdLoyaltyProgramTier WHERE LoyaltyProgramID = ? AND LoyaltyProgramTierIsActive = 1
  ORDER BY LoyaltyProgramTierPointFrom`;

export interface LoyaltyProgramPointConfig {
  LoyaltyProgram: CustomerProgramme;
}

export class LoyaltyProgramPointController extends ScreenController<LoyaltyProgramPointConfig> {
  loyaltyProgramTiers: readonly LoyaltyProgramTier[] = [];

  async initPanel({ LoyaltyProgram }: LoyaltyProgramPointConfig): Promise<void> {
    const { LoyaltyProgramID } = LoyaltyProgram;
    this.loyaltyProgramTiers = await this.core.busy('LoadingItem', () =>
      this.data.transaction((tx) => tx.getData(TIERS, LoyaltyProgramID)),
    );
    this.changeLanguage();
  }

  changeLanguage(): void {
    const subtitle = this.lan(this.config.LoyaltyProgram, 'LoyaltyProgramDesc');
    this.titlebar = { ...this.definition.titlebar, subtitle };
  }

  get tier(): LoyaltyProgramTier | undefined {
    const { LoyaltyProgramTierID } = this.config.LoyaltyProgram;
    return this.loyaltyProgramTiers.find((one) => one.LoyaltyProgramTierID === LoyaltyProgramTierID);
  }

  /** None at the top, and none once the time to reach it is over. */
  get nextTier() {
    const { LoyaltyProgram } = this.config;
    const { LoyaltyProgramTierID, PointQty } = LoyaltyProgram;
    const tier = this.loyaltyProgramTiers.find(
      (one) =>
        one.LoyaltyProgramTierPointFrom > PointQty && one.LoyaltyProgramTierID !== LoyaltyProgramTierID,
    );
    const reachBy = tierPeriodEnd(LoyaltyProgram, this.now());
    if (!tier || !reachBy) return undefined;
    const { LoyaltyProgramTierPointFrom: from } = tier;
    return { tier, reachBy, remaining: from - PointQty, percent: (PointQty / from) * 100 };
  }

  /** Until points expire; below 0 once they have. */
  get PointExpiryDays(): number {
    const date = toTolkaDate(this.config.LoyaltyProgram.PointExpiryDate);
    return date ? diffDays(date, this.now()) : 0;
  }
}
