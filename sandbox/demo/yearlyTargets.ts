/** What the salesmen should sell in each month, and had sold before this day. */
import { getDaysInMonth } from '../../src/core/product/daysOff.ts';
import { bfrdSmartKpi, SmartKpiNumber } from '../../src/data/tables/dashboard.ts';
import { rows } from '../data.ts';
import { demo } from './demo.ts';
import { staff } from './owners.ts';

/** In thousands without tax, from January to December: people drink more in summer, and buy more before the holidays. */
const TARGETS = [104, 100, 126, 112, 116, 124, 130, 134, 120, 116, 122, 136];

interface Seller {
  /** Who sells less has a smaller target. */
  share: number;
  /** How much of it he reaches, month by month. */
  reached: readonly number[];
}
const sellers: Readonly<Record<number, Seller>> = {
  [staff.sami.OwnerID]: {
    share: 1,
    reached: [0.98, 0.91, 1.07, 1.03, 0.94, 0.88, 0.99, 1.02, 0.95, 1.04, 0.97, 1.06],
  },
  [staff.omar.OwnerID]: {
    share: 0.85,
    reached: [0.86, 1.01, 0.93, 1.11, 1.05, 0.97, 0.9, 1.08, 1.02, 0.92, 1.12, 0.99],
  },
  [staff.youssef.OwnerID]: {
    share: 0.6,
    reached: [0.82, 0.79, 0.91, 0.88, 0.84, 0.95, 0.87, 0.9, 0.81, 0.86, 0.92, 0.89],
  },
  [staff.tariq.OwnerID]: {
    share: 0.75,
    reached: [1.04, 0.96, 1.01, 0.98, 1.07, 1.02, 0.93, 0.99, 1.05, 1, 0.97, 1.03],
  },
};

const targetOf = ({ share }: Seller, month: number): number => 1_000 * TARGETS[month]! * share;

/** Without tax. Every day of a month is as good as the next. */
export function soldOn(ownerId: number, day: Date): number {
  const seller = sellers[ownerId];
  const [month, year] = [day.getMonth(), day.getFullYear()];
  return seller ? (targetOf(seller, month) * seller.reached[month]!) / getDaysInMonth(month + 1, year) : 0;
}

export interface MonthOfYear {
  MonthID: number;
  target: number;
  sold: number;
}

/** Nobody else has a target. Months to come have no sales. */
export function yearOf(ownerId: number, now: Date): MonthOfYear[] {
  const seller = sellers[ownerId];
  if (!seller) return [];
  return TARGETS.map((_, month) => {
    const days = getDaysInMonth(month + 1, now.getFullYear());
    const gone = month < now.getMonth() ? days : month > now.getMonth() ? 0 : now.getDate() - 1;
    const sold = Math.round(gone * soldOn(ownerId, new Date(now.getFullYear(), month, 1)));
    return { MonthID: month + 1, target: targetOf(seller, month), sold };
  });
}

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
