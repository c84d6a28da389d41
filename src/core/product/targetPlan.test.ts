/*
 * Covers both halves of the target plan. The first test feeds made-up months straight into the
 * yearly sum; the second sends a real invoice through upload, payment and cancelling, and reads
 * the kept plan after each step.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { SqlValue } from '../../data/sql.ts';
import {
  keptTargetPlan,
  refreshYTDTargetPlan,
  type TargetMonth,
  type TargetPlanParams,
  yearSoFar,
} from './targetPlan.ts';

/** Twelve months with the same target; only the first has sales. */
const year = (MonthTarget: number): TargetMonth[] =>
  Array.from({ length: 12 }, (_, index) => {
    // The four achievements come to 1000, 1150, 900 and 1000, so the plain value, the one with tax
    // and the one less returns can be told apart.
    const sold = index === 0 ? 1_000 : 0;
    return {
      MonthID: index + 1,
      MonthTarget,
      MonthAchievement: sold,
      MonthNetAchievement: sold * 1.15,
      MonthTotalAchievement: sold * 0.9,
      MonthTotalNetAchievement: sold,
    };
  });
const counting = { AchievementCalculationMode: 1, TargetCalculationMode: 0, IncludeTax: 0 };

// In the first case a month is worth 120000 / 12 = 10000, so 10000 * (2 + 0.5) = 25000 is due. A
// target of 50 makes 600 a year, of which 1000 is 166.7 percent, or 100 in mode 2. No target at
// all counts as reached.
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

test('a sale counts once in the plan: sent or not, and also when it was paid or cancelled after it was sent', async () => {
  const t = await startTestApp({ user: 'sami' });
  const reached = async () => {
    await t.run(() => refreshYTDTargetPlan(t.app));
    return (await keptTargetPlan(t.app))!.months[2]!.MonthNetAchievement;
  };
  const change = (dt: Record<string, SqlValue>) =>
    t.app.data.transaction((tx) =>
      tx.updateData({ bfruInvoiceHeader: [{ pk: { InvoiceType: 5, InvoiceNumber: 'A1' }, dt }] }),
    );
  // Whatever was waiting is sent first, so that the starting figure is not moved by the later
  // upload.
  await t.run(() => t.app.sync.fullUpload());
  const before = await reached();
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruInvoiceHeader: [
        {
          InvoiceType: 5,
          InvoiceNumber: 'A1',
          InvoiceStatusID: 'A',
          CustomerID: 101,
          InvoiceDate: '20260302080000000',
          InvoiceFiscDate: '20260302000000000',
          InvoiceTotalVal: 500,
          InvoiceTaxVal: 0,
        },
      ],
    }),
  );
  expect(await reached()).toBeCloseTo(before + 500);
  await t.run(() => t.app.sync.fullUpload());
  expect(await reached()).toBeCloseTo(before + 500);
  await change({ InvoiceIsUnpaid: 1 });
  expect(await reached()).toBeCloseTo(before + 500);
  // The company still counts the 500 it was sent. The cancelled invoice weighs 0 - 1 here, which
  // takes them off again; when it was only paid, 1 - 1 added nothing.
  await change({ InvoiceStatusID: 'C' });
  expect(await reached()).toBeCloseTo(before);
});
