/** What the salesmen should sell in each month, and had sold before this day. */
import { getDaysInMonth } from '../../src/core/product/daysOff.ts';
import { bfrdSmartKpi, SmartKpiNumber } from '../../src/data/tables/dashboard.ts';
import { rows } from '../data.ts';
import { demo } from './demo.ts';
import { owners } from './owners.ts';

/** In thousands without tax, from January to December: people drink more in summer, and buy more before the holidays. */
const TARGETS = [104, 100, 126, 112, 116, 124, 130, 134, 120, 116, 122, 136];

/** The share that each salesman reaches, month by month. */
const REACHED: Record<number, readonly number[]> = {
  [owners.salesman.OwnerID]: [0.98, 0.91, 1.07, 1.03, 0.94, 0.88, 0.99, 1.02, 0.95, 1.04, 0.97, 1.06],
  [owners.colleague.OwnerID]: [0.86, 1.01, 0.93, 1.11, 1.05, 0.97, 0.9, 1.08, 1.02, 0.92, 1.12, 0.99],
};
/** Who sells less has a smaller target. */
const SHARE: Record<number, number> = { [owners.salesman.OwnerID]: 1, [owners.colleague.OwnerID]: 0.85 };

export const TAX = 0.15;
/** So much of what was sold comes back. */
export const RETURNED = 0.03;

export interface MonthOfYear {
  MonthID: number;
  target: number;
  sold: number;
}

/** Nobody else has a target. Months to come have no sales. */
export const yearOf = (ownerId: number, now: Date): MonthOfYear[] =>
  (REACHED[ownerId] ?? []).map((reached, month) => {
    const target = 1_000 * TARGETS[month]! * SHARE[ownerId]!;
    const days = getDaysInMonth(month + 1, now.getFullYear());
    const gone = month < now.getMonth() ? 1 : month > now.getMonth() ? 0 : (now.getDate() - 1) / days;
    return { MonthID: month + 1, target, sold: Math.round(target * reached * gone) };
  });

export default demo(() => [
  rows(bfrdSmartKpi, [
    {
      SmartKpiID: SmartKpiNumber.YearlyTarget,
      // Whoever sells more than his target sees it. What came back does not count, nor does tax.
      ParamJson: JSON.stringify({
        AchievementCalculationMode: 1,
        TargetCalculationMode: 1,
        IncludeTax: 0,
        ShowNumbersInKMB: 0,
        NumberOfFractionDigits: '0',
      }),
      IsHidden: 0,
      IsCompanyLevel: 1,
      IsTravelingLevel: 1,
      IsCustomerLevel: 0,
    },
  ]),
]);
