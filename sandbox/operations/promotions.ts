/** What the company may still give by promotions that it has a limit for, whoever has given the rest. */
import type { bfrdProOwnerIssuedBonus, PromotionRow } from '../../src/data/tables/promotions.ts';
import type { Row } from '../../src/data/tables/table.ts';
import { tableOf } from '../data.ts';
import { operations } from '../operation.ts';

/**
 * Works out for each promotion asked for what is left of its limit, after the bonuses already
 * issued and the quantity wanted now. The master data is fetched for a fixed owner, so the answer
 * does not depend on who asks.
 */
export default operations(({ masterData }) => ({
  GetOrderPromotionsMaxQty: async ({ orderqtys = '[]' }) => {
    const data = await masterData({ id: 0, role: 'salesman' });
    const promotions = tableOf<PromotionRow>(data, 'bfrdPromotion');
    const issued = tableOf<Row<typeof bfrdProOwnerIssuedBonus>>(data, 'bfrdProOwnerIssuedBonus');
    const wanted = JSON.parse(orderqtys) as { ProID: number; ProQty: number }[];
    return {
      success: true,
      data: wanted.map(({ ProID, ProQty }) => {
        // A promotion that is not found or has no limit gets -1, which switches the validation off
        // below. A limit of 0 still applies.
        const most = promotions.find((promotion) => promotion.ProID === ProID)?.MaxBonusQty ?? -1;
        const given = issued
          .filter((row) => row.ProID === ProID)
          .reduce((sum, { TotalBonusQty }) => sum + TotalBonusQty, 0);
        // Below zero, too much is wanted: a limit of 100 with 70 given and 40 wanted leaves -10.
        return { ProID, IsValidationApplied: most < 0 ? 0 : 1, RemainingPromotionQty: most - given - ProQty };
      }),
    };
  },
}));
