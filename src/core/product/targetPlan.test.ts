import { expect, test } from 'vitest';
import { type TargetMonth, type TargetPlanParams, yearSoFar } from './targetPlan.ts';

/** Twelve months with the same target; only the first has sales. */
const year = (MonthTarget: number): TargetMonth[] =>
  Array.from({ length: 12 }, (_, index) => {
    const sold = index === 0 ? 1_000 : 0;
    return {
      ...{ MonthID: index + 1, MonthTarget, MonthAchievement: sold, MonthNetAchievement: sold * 1.15 },
      ...{ MonthTotalAchievement: sold * 0.9, MonthTotalNetAchievement: sold },
    };
  });
const counting = { AchievementCalculationMode: 1, TargetCalculationMode: 0, IncludeTax: 0 };

test.each<{ target: number; params?: Partial<TargetPlanParams>; month: number; gone: number; shown: object }>(
  [
    // In March, with 10 of 20 working days gone.
    {
      target: 10_000,
      month: 3,
      gone: 0.5,
      shown: { target: 120_000, due: 25_000, dueThisMonth: 30_000, reached: 1_000 },
    },
    { target: 50, month: 1, gone: 1, shown: { percent: 1_000 / 6, due: 50 } },
    { target: 50, params: { AchievementCalculationMode: 2 }, month: 1, gone: 1, shown: { percent: 100 } },
    {
      target: 0,
      params: { TargetCalculationMode: 1 },
      month: 12,
      gone: 0,
      shown: { percent: 100, reached: 900, due: 0 },
    },
  ],
)(
  'a monthly target of $target with $params, in month $month: $shown',
  ({ gone, month, params, shown, target }) => {
    const rules = { ...counting, ShowNumbersInKMB: 0, NumberOfFractionDigits: 0, ...params };
    expect(yearSoFar(year(target), rules, month, gone)).toMatchObject(shown);
  },
);
