/*
 * Checks the yearly target plan in two ways. `monthRows` is called directly with made-up months to
 * test the counting; the screen runs in a test app to test what happens without a network, in a
 * new year, and with sales that are not uploaded yet.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { TargetMonth, TargetPlanParams } from '../../core/product/targetPlan.ts';
import { monthRows, type YearlyTargetPlanController } from './YearlyTargetPlanController.ts';

const CODE = 'sales-yearlytargetplan';

/**
 * The four achievements differ by one each, so the result shows which was counted: with 150 sold
 * they are 150, 151, 152 and 153.
 */
const month = (MonthID: number, MonthTarget = 100, sold = 150): TargetMonth => ({
  MonthID,
  MonthTarget,
  MonthAchievement: sold,
  MonthNetAchievement: sold + 1,
  MonthTotalAchievement: sold + 2,
  MonthTotalNetAchievement: sold + 3,
});

// Mode 2 stops at 100 %: 150 of 100 gives 100, but 150 of 200 gives 75. A target of 0 is reached
// with sales of 0 and missed with -5. The unknown mode 3 counts nothing.
test.each<
  [counting: Partial<TargetPlanParams>, target: number, sold: number, value: number, percent: number]
>([
  [{}, 100, 150, 150, 150],
  [{ AchievementCalculationMode: 2 }, 100, 150, 150, 100],
  [{ AchievementCalculationMode: 2 }, 200, 150, 150, 75],
  [{ IncludeTax: 1 }, 100, 150, 151, 151],
  [{ TargetCalculationMode: 1 }, 100, 150, 152, 152],
  [{ TargetCalculationMode: 1, IncludeTax: 1 }, 100, 150, 153, 153],
  [{}, 0, 0, 0, 100],
  [{}, 0, -5, -5, 0],
  [{ AchievementCalculationMode: 3 }, 100, 150, 0, 0],
])(
  'counted with %o, of a target of %d and sales of %d %d count, %d %%',
  (counting, target, sold, value, percent) => {
    // What holds unless a row says otherwise: its `counting` is spread last and so wins.
    const params = { AchievementCalculationMode: 1, TargetCalculationMode: 2, IncludeTax: 0 };
    const amounts = { ShowNumbersInKMB: 0, NumberOfFractionDigits: 0 };
    const [row] = monthRows([month(1, target, sold)], 1, { ...params, ...amounts, ...counting });
    expect(row).toMatchObject({ MonthAchievementValue: value, MonthAchievementPer: percent });
  },
);

const planOf = (t: TestApp) => t.app.core.activePanel as YearlyTargetPlanController;
/**
 * Later months are cut off, so the last row is the current month.
 */
const soldIn = (t: TestApp) => planOf(t).monthlyData.at(-1)!.MonthAchievementValue;

test('the months up to now are there without a network too, with their age, and no failure changes them', async () => {
  const t = await startTestApp({ user: 'sami' });
  // Nothing has been kept yet, so without a network the screen cannot open and he stays at home.
  t.isOnline = false;
  await t.open(CODE);
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  expect(t.app.core.activePanel!.type).toBe('home');

  t.isOnline = true;
  await t.open(CODE);
  // The test's clock stands in March, so three months are there and only the third is current.
  expect(planOf(t).monthlyData.map(({ IsCurrentMonth, MonthID }) => [MonthID, IsCurrentMonth])).toEqual([
    [1, false],
    [2, false],
    [3, true],
  ]);
  const shown = t.shown();
  expect(shown).toMatch(
    /March Just now .* Target 126,000 SAR .* Behind .* Earlier months February 88 % .* January 96 %/,
  );
  await t.tap('backButton');

  t.isOnline = false;
  // Three hours later the kept answer is shown again. Only its age may read differently.
  await t.wait(3 * 60 * 60_000);
  await t.open(CODE);
  const older = shown.replace('Just now', 'Today 8:00 AM');
  expect(t.shown()).toBe(older);
  await t.tap('RefreshTargetPlan');
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  // A failed refresh, even one he asked for, leaves figures and age alone.
  expect(t.shown()).toBe(older);

  // Last year's targets are none of this year's.
  await t.tap('backButton');
  // In January 2027 the plan kept from 2026 must not be shown, so it is as if there were none.
  vi.setSystemTime(new Date(2027, 0, 2, 9));
  await t.open(CODE);
  expect(t.message()).toBe('ServerNotAvailable');
});

test('what the company has not received counts as well, and once it has, no second time', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open(CODE);
  const before = soldIn(t);
  const day = { FiscDate: '20260302000000000', StatusID: 'A' };
  const rowsOf = (kind: 'Invoice' | 'Return', type: number, total: number, tax: number) => ({
    [`${kind}Type`]: type,
    [`${kind}Number`]: 'X1',
    [`${kind}FiscDate`]: day.FiscDate,
    [`${kind}Date`]: day.FiscDate,
    [`${kind}StatusID`]: day.StatusID,
    [`${kind}TotalVal`]: total,
    [`${kind}TaxVal`]: tax,
  });
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruInvoiceHeader: [rowsOf('Invoice', 5, 575, 75)],
      bfruReturnHeader: [rowsOf('Return', 10, 115, 15)],
    }),
  );
  await t.tap('RefreshTargetPlan');
  // Without tax the invoice is 575 - 75 = 500 and the return 115 - 15 = 100, which leaves 400
  // more.
  expect(soldIn(t)).toBeCloseTo(before + 400);
  await t.run(() => t.app.sync.fullUpload());
  await t.tap('RefreshTargetPlan');
  // After the upload the company's answer contains the 400. Adding the local rows again would give
  // 800.
  expect(soldIn(t)).toBeCloseTo(before + 400);
});
