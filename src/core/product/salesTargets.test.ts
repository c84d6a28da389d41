/*
 * Checks how sales targets are worked out, from plain arithmetic to rows in the database. The
 * first tests give made-up figures and rules to the pure functions, so they need no app. The later
 * ones start a test app: one follows a single invoice through upload, sync and cancelling and
 * expects the month's sum to move just once each way, the other compares the pack sizes used in
 * SQL with the functions behind other totals.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { Item, ItemCategory } from '../../data/tables/items.ts';
import { totalLoadQtyCalculation, totalSellQtyCalculation } from '../utils/units.ts';
import {
  categoryTargets,
  type Measure,
  type ReachedTarget,
  reachedTarget,
  readItemTargets,
  readMonthTarget,
  type TargetFigures,
  type TargetRules,
  wholeTarget,
} from './salesTargets.ts';
import { keptTargetPlan, refreshYTDTargetPlan } from './targetPlan.ts';

const figures = (of: Partial<TargetFigures>): TargetFigures => ({
  TargetValue: null,
  TargetQty: null,
  SalesValue: 0,
  SalesQty: 0,
  ReturnValue: 0,
  ReturnQty: 0,
  ...of,
});
/**
 * Today counts both as begun and as left, hence 20 - 5 + 1 = 16 days left. With the month below,
 * 1000 * 5 / 20 = 250 is due by now, and (1000 - 250) / 16 = 46.875 remains for each day.
 */
const rules: TargetRules = {
  days: 20,
  daysGone: 5,
  daysLeft: 16,
  lessReturns: { Value: true, Qty: false },
  endsAtTarget: false,
  withTax: false,
  decimals: 0,
  isShort: false,
};
const month = { TargetValue: 1000, TargetQty: 40, SalesValue: 250, SalesQty: 10 };

// Each case names only what differs from the defaults, and only the results it is about. The last
// one guards the divisions: with 0 working days nothing is due, and 0 days left are taken as 1, so
// that the whole rest of 750 falls on one day.
test.each<
  [
    what: string,
    of: Partial<TargetFigures>,
    measure: Measure,
    rules: Partial<TargetRules>,
    Partial<ReachedTarget>,
  ]
>([
  ['half of it', month, 'Value', {}, { target: 1000, reached: 250, percent: 25, due: 250, daily: 46.875 }],
  ['less returns', { ...month, ReturnValue: 50 }, 'Value', {}, { reached: 200, percent: 20, returnRate: 20 }],
  [
    'returns aside',
    { ...month, ReturnQty: 5 },
    'Qty',
    {},
    { reached: 10, percent: 25, returns: 5, returnRate: 50 },
  ],
  ['nothing sold yet', { TargetValue: 1000 }, 'Value', {}, { reached: 0, percent: 0, returnRate: 0 }],
  ['more than all', { ...month, SalesValue: 1200 }, 'Value', {}, { percent: 120, daily: 0 }],
  ['at most all', { ...month, SalesValue: 1200 }, 'Value', { endsAtTarget: true }, { percent: 100 }],
  ['without a target', { SalesValue: 30 }, 'Value', {}, { target: 0, reached: 30, percent: 0, due: 0 }],
  ['on the last day', month, 'Value', { daysGone: 20, daysLeft: 1 }, { due: 1000, daily: 750 }],
  ['a month off', month, 'Value', { days: 0, daysGone: 0, daysLeft: 0 }, { due: 0, daily: 750 }],
])('%s', (_, of, measure, changed, reached) => {
  expect(reachedTarget([figures(of)], measure, { ...rules, ...changed })).toMatchObject(reached);
});

test('what has no target does not help to reach that of others', () => {
  // The second row has a target for quantity only. By value its 999 is left out, while by quantity
  // both rows count: 40 + 10 wanted and 10 + 1 reached.
  const rows = [figures(month), figures({ SalesValue: 999, TargetQty: 10, SalesQty: 1 })];
  expect(wholeTarget(rows, 'Value', rules)).toMatchObject({ target: 1000, reached: 250 });
  expect(wholeTarget(rows, 'Qty', rules)).toMatchObject({ target: 50, reached: 11 });
  // No row has a target by value here, so all rows are taken and the sales still show.
  expect(wholeTarget(rows.slice(1), 'Value', rules)).toMatchObject({ target: 0, sales: 999 });
});

test('categories have targets of their own or those of their items, under the level that the company wants', () => {
  const category = (CategoryID: number, CategoryParentID: number, CategoryLevelNo: number) =>
    ({ CategoryID, CategoryParentID, CategoryLevelNo, CategoryDescLan1: `C${CategoryID}` }) as ItemCategory;
  const tree = [category(1, 0, 1), category(11, 1, 2), category(12, 1, 2), category(2, 0, 1)];
  // Category 0 is not in the tree: it keeps its own id at every level and has no name.
  const of = [
    { CategoryID: 11, ...figures({ TargetValue: 100, SalesValue: 10 }) },
    { CategoryID: 12, ...figures({ TargetValue: 70, TargetQty: 7, SalesValue: 20 }) },
    { CategoryID: 0, ...figures({ SalesValue: 5 }) },
  ];
  // A target of its own replaces the sum of the items, 150 instead of 100, and a null leaves that
  // sum as it is. Category 2 has no figures, so its row starts from zero sales.
  const own = [
    { CategoryID: 11, TargetValue: 150, TargetQty: null },
    { CategoryID: 2, TargetValue: 30, TargetQty: null },
  ];
  const shown = (level: number) =>
    categoryTargets(of, own, tree, level).map((row) => [
      row.NameLan1,
      row.TargetValue,
      row.TargetQty,
      row.SalesValue,
    ]);
  expect(shown(0)).toEqual([
    ['C11', 150, null, 10],
    ['C12', 70, 7, 20],
    [null, null, null, 5],
    ['C2', 30, null, 0],
  ]);
  // C11 and C12 merge into C1: 150 + 70 = 220 by value, and 7 by quantity, as a null adds nothing
  // while another row has a target.
  expect(shown(1)).toEqual([
    ['C1', 220, 7, 30],
    [null, null, null, 5],
    ['C2', 30, null, 0],
  ]);
});

const targetOf = (t: TestApp, customerId?: number) =>
  t.app.data.transaction((tx) => readMonthTarget(t.app, tx, customerId));

test('the month has the target of the year, and each sale counts once, whatever the company has heard of it', async () => {
  const t = await startTestApp({ user: 'sami' });
  const before = (await targetOf(t))!.Value!;
  await t.run(() => refreshYTDTargetPlan(t.app));
  // Months count from 0, so this is March, the month of the test clock.
  const { MonthTarget, MonthTotalAchievement } = (await keptTargetPlan(t.app))!.months[2]!;
  expect(before.target).toBe(MonthTarget);
  expect(before.reached).toBeCloseTo(MonthTotalAchievement);
  expect(before.reached).toBeGreaterThan(0);

  await t.startJourney();
  await t.visitCustomer();
  const customerId = t.app.menu.CustomerRecord!.CustomerID;
  // The customer may have bought earlier in the month, so his sum needs a starting point of its
  // own.
  const bought = (await targetOf(t, customerId))!.Value!.reached;
  await t.open('sales-invoice');
  await t.enter('Still water 600 ml', 24);
  for (const key of ['Next', 'Next', 'yes']) await t.tap(key);
  const [invoice] = await t.rows<{ InvoiceType: number; InvoiceNumber: string; value: number }>(
    'SELECT *, InvoiceTotalVal - InvoiceTaxVal AS value FROM bfruInvoiceHeader',
  );
  // The salesman's sum and the customer's must both move by the same amount.
  const isCounted = async (value: number) => {
    expect((await targetOf(t))!.Value!.reached).toBeCloseTo(before.reached + value);
    expect((await targetOf(t, customerId))!.Value!.reached).toBeCloseTo(bought + value);
  };
  await isCounted(invoice!.value);
  await t.run(() => t.app.sync.fullUpload());
  await isCounted(invoice!.value);
  await t.run(() => t.app.sync.fullSync());
  await isCounted(invoice!.value);

  const { InvoiceNumber: VouNumber, InvoiceType: VouTypeID } = invoice!;
  // A document that is no longer approved but still listed in bfrdMonthVoucher gets the sign 0 - 1
  // = -1, which takes its lines off the company's sums.
  await t.run(() => t.app.sales.cancelVoucher({ VouTypeID, VouNumber }));
  await isCounted(0);
  await t.run(() => t.app.sync.fullSync());
  await isCounted(0);
});

test.each([
  [1, totalLoadQtyCalculation],
  [0, totalSellQtyCalculation],
])(
  'with ItemUnitUsedInTotalQTYCalculation %d quantities are counted as in other totals',
  async (unit, count) => {
    const t = await startTestApp({ user: 'sami', settings: { ItemUnitUsedInTotalQTYCalculation: unit } });
    const [CustomerID, TargetQty] = [9, 100_000];
    const items = await t.rows<Item>('SELECT * FROM bfrdItem');
    // Targets are read for the current month only, so TargetMonth must agree with the test clock.
    // Reading in the same transaction sees the rows just inserted.
    const rows = await t.app.data.transaction(async (tx) => {
      const bfrdItemTarget = items.map(({ ItemID }) => ({
        TargetMonth: 202603,
        CustomerID,
        ItemID,
        TargetQty,
      }));
      await tx.insertData({ bfrdItemTarget });
      return readItemTargets(t.app, tx, CustomerID);
    });
    // SQL divides by the pack size as a real number, so fractions are rounded before comparing.
    const shown = new Map(rows.map((row) => [row.ItemID, Math.round(row.TargetQty!)]));
    for (const item of items) expect(shown.get(item.ItemID), item.ItemNameLan1!).toBe(count(item, TargetQty));
  },
);
