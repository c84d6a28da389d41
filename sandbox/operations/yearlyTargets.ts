/** How a salesman stands against his targets of the year, by the books of the company. */
import { sumOf } from '../../src/base/arrays.ts';
import { round } from '../../src/core/utils/numbers.ts';
import { VOUCHER } from '../demo/salesDays.ts';
import { yearOf } from '../demo/yearlyTargets.ts';
import { operations } from '../operation.ts';
import { salesOf } from '../salesBook.ts';

export default operations(({ now, records }) => ({
  GetYTDTargetPlan: async (_, { id }) => {
    // Awaited once, so that all months are worked out from the same books.
    const known = await records;
    const year = now().getFullYear();
    const data = yearOf(id, now()).map(({ MonthID, target }) => {
      // `MonthID` counts from 1 and `Date` counts months from 0, so day 0 of month `MonthID` is
      // the last day of the month itself: for 2 in 2026, 1 to 28 February.
      const period = { from: new Date(year, MonthID - 1, 1), to: new Date(year, MonthID, 0) };
      const { vouchers } = salesOf(known, id, period, now());
      // Adds up one amount of the vouchers of one type; the others count as 0.
      const sum = (type: number, of: 'total' | 'value') =>
        sumOf(vouchers, (one) => (one.type === type ? one[of] : 0));
      // Kept unrounded, so that returns are subtracted before rounding to 2 decimals.
      const [value, netValue] = [sum(VOUCHER.invoice, 'value'), sum(VOUCHER.invoice, 'total')];
      return {
        MonthID,
        MonthlyTargetVal: target,
        AchievementVal: round(value, 2),
        NetAchievementVal: round(netValue, 2),
        AchievementTotalVal: round(value - sum(VOUCHER.return, 'value'), 2),
        NetAchievementTotalVal: round(netValue - sum(VOUCHER.return, 'total'), 2),
      };
    });
    return { success: true, data };
  },
}));
