/*
 * Checks how the company's answers become figures for a supervisor's screens, and how such answers
 * are kept. Most tests are pure: they hand made-up lists (`data`, `data2` and so on) to a
 * question's `read`, or days to `tilesOf` and `teamDay`, and compare the result. The last two
 * start a whole app for one user and go through `askTeam`, `keptTeam` and `readTeam`. There the
 * order of calls matters, since each step looks at what earlier ones stored.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { targetGauge } from '../../ui/figures/targetGauge.ts';
import { askTeam, keptTeam, readTeam, type Salesman } from './askTeam.ts';
import {
  promotionsActivity,
  returnRateColour,
  type SalesmanDay,
  type ShownFigures,
  salesByCategory,
  salesmenStatus,
  salesTarget,
  teamDay,
  tilesOf,
  workSummary,
  yearSales,
} from './teamFigures.ts';

/**
 * The amounts have more decimals than `NumberOfFractionDigits` allows, so that cutting shows.
 * Fields that no test here reads are left out, hence the cast.
 */
const day = {
  OwnerID: 106,
  OwnerDescLan1: 'Omar',
  NoOfAppearedSalesman: 2,
  NumberOfFractionDigits: 1,
  InvoiceTotalVal: 200.09,
  ReturnTotalVal: 25.04,
  ReturnPercent: 12.58,
  ReturnColore: '#d9480f',
  PlannedCustomerCount: 8,
  ActualPlannedCustomersCount: 3,
  CoveragePercent: 37.55,
  NumberOfProductiveCustomer: 2,
  Productivity: 25,
} as SalesmanDay;

/**
 * Must stay in the order of the list inside `tilesOf`, because a place here is compared with a
 * `fieldID` there.
 */
const FLAGS = [
  'ShowSales',
  'ShowReturn',
  'ShowReturnRate',
  'ShowPlanned',
  'ShowActualPlanned',
  'ShowProductiveCalls',
] as const;

test.each([
  ['', [[], []]],
  ['2', [[2], []]],
  ['013', [[0, 1, 3], []]],
  [
    '0245',
    [
      [0, 2],
      [4, 5],
    ],
  ],
  [
    '01234',
    [
      [0, 1, 2],
      [3, 4],
    ],
  ],
  [
    '012345',
    [
      [0, 1, 2],
      [3, 4, 5],
    ],
  ],
])('of the figures "%s" the rows are %j', (shown, rows) => {
  // Each digit in `shown` is the place of a flag: "013" turns on sales, returns and planned
  // customers. Up to three tiles stay in one row; five give ceil(5 / 2) = 3 and then 2.
  const shows = Object.fromEntries(FLAGS.map((flag, field) => [flag, shown.includes(String(field)) ? 1 : 0]));
  const tiles = tilesOf(day, shows as ShownFigures);
  expect(tiles.map((row) => row.map(({ fieldID }) => fieldID))).toEqual(rows);
});

test('figures of a salesman have as many decimals as the company wants', () => {
  const shows = Object.fromEntries(FLAGS.map((flag) => [flag, 1])) as ShownFigures;
  // Decimals are cut, not rounded: 12.58 becomes 12.5, where rounding would give 12.6.
  expect(tilesOf(day, shows).flat()).toEqual([
    { fieldID: 0, value: 200 },
    { fieldID: 1, value: 25 },
    { fieldID: 2, value: 12.5, percent: 12.5, colour: '#d9480f' },
    { fieldID: 3, value: 8 },
    { fieldID: 4, value: 3, percent: 37.5 },
    { fieldID: 5, value: 2, percent: 25 },
  ]);
  // Team sums keep their decimals, as only `tilesOf` cuts them. Coverage comes from the sums, 100
  // * 6 / 16 = 37.5, and is no average of the 37.55 told of each.
  expect(teamDay([day, { ...day, InvoiceTotalVal: 0, ReturnTotalVal: 0 }])).toMatchObject({
    InvoiceTotalVal: 200.09,
    ActualPlannedCustomersCount: 6,
    PlannedCustomerCount: 16,
    CoveragePercent: 37.5,
  });
  // With nothing sold or planned the rates are 0, since dividing by zero would give NaN.
  expect(teamDay([])).toMatchObject({ InvoiceTotalVal: 0, ReturnPercent: 0, CoveragePercent: 0 });
});

test.each([
  [3, 5, 3],
  [8, 5, 5],
  [0, 5, undefined],
  [1, 0, undefined],
])('with %i salesmen to be seen, of %i it shows %s', (NoOfAppearedSalesman, count, shown) => {
  // The first row decides how many are seen, and `slice` stops at the end of the list: 8 wanted of
  // 5 gives 5. None to be seen, or no rows, makes the whole answer undefined.
  const data = Array.from({ length: count }, (_, OwnerID) => ({ ...day, OwnerID, NoOfAppearedSalesman }));
  const status = salesmenStatus.read({ data, data2: [{ ShowSales: 1 }] });
  expect(status?.salesmen.length).toBe(shown);
  // The team counts those who are not seen too: 3 shown of 5 still plan 40 customers.
  if (status) expect(status.team.PlannedCustomerCount).toBe(8 * count);
});

test('who is named without his id is known by his name, or has a number of his own', () => {
  const team = [106, 107].map((OwnerID) => ({ OwnerID, OwnerDescLan1: 'Omar' })) as Salesman[];
  // Each match by name uses up one salesman, so the two Omars get 106 and 107 in turn. Sami
  // matches nobody and gets -1 minus his place, 0.
  const data = ['Sami', 'Omar', 'Omar'].map((OwnerDescLan1) => ({ OwnerDescLan1, NoOfAppearedSalesman: 3 }));
  const { salesmen } = salesmenStatus.read({ data, data2: [{ ShowSales: 1 }] }, team)!;
  expect(salesmen.map(({ OwnerID }) => OwnerID)).toEqual([-1, 106, 107]);
});

test.each([
  { sold: 250, of: 1_000, percent: 25 },
  { sold: 1, of: 3, percent: 33.3 },
  { sold: null, of: 0, percent: 0 },
])('$sold of $of sold in promotions are $percent %', ({ of, percent, sold }) => {
  const data2 = [{ TodayPromotionsTotalSales: sold, TodayTotalSales: of, NumberOfFractionDigits: 1 }];
  expect(promotionsActivity.read({ data2 })?.SoldPromotionsPercentage).toBe(percent);
});

test('rows of one category are one, and those without sales belong to the list', () => {
  const row = (ItemCategoryID: number, ValuePercentage: number) => ({
    ItemCategoryID,
    ValuePercentage,
    InvoiceValWithoutTax: ValuePercentage * 10,
    NumberOfFractionDigits: 1,
  });
  // Shares are added before they are cut: 10.06 + 5.06 = 15.12 gives 15.1, while cutting first
  // would give 15.
  const read = salesByCategory.read({ data: [row(7, 10.06), row(3, 0), row(7, 5.06)] });
  expect(read?.map((one) => [one.ItemCategoryID, one.ValuePercentage, one.InvoiceValWithoutTax])).toEqual([
    [7, 15.1, 151.2],
    [3, 0, 0],
  ]);
  expect(salesByCategory.read({ data: [] })).toBeUndefined();
});

test.each([
  { salesmen: 3, TimeGone: 0.5, days: 10, team: 100, category: 20, salesman: 60 },
  { salesmen: 0, TimeGone: 0.5, days: 10, team: 0, category: 0 },
  { salesmen: 3, TimeGone: 0, days: 10, team: 0, category: 0, salesman: 0 },
  { salesmen: 3, TimeGone: 0.5, days: 0, team: 0, category: 0, salesman: 0 },
])(
  'with $salesmen salesmen, each has sold $team a day after $days days',
  ({ category, days, salesman, salesmen, team, TimeGone }) => {
    const data3 = [{ MTDAch: 3_000, MonthCurrentlyWorkingDays: days, TimeGone }];
    // A category is divided among all salesmen, 600 / 3 / 10 = 20, but a salesman's own sales only
    // by days, 600 / 10 = 60. Without salesmen there is no row to read, so `salesman` is
    // undefined.
    const data4 = Array.from({ length: salesmen }, (_, OwnerID) => ({ OwnerID, MTDAch: 600 }));
    const target = salesTarget.read({ data2: [{ CategoryID: 1, MTDAch: 600 }], data3, data4 });
    const daily = [target?.daily, target?.categories[0]?.daily, target?.salesmen[0]?.daily];
    expect(daily).toEqual([team, category, salesman]);
  },
);

test.each([
  { sold: 1_500, target: 2_000, percent: 75 },
  { sold: 1_500, target: 0, percent: 0 },
  { sold: 9.99, target: 10.5, percent: 95.1, shown: [9, 10] },
])('$sold of a target of $target are $percent %', ({ percent, shown, sold, target }) => {
  const month = salesTarget.read({
    data2: [{ CategoryID: 1, MTDAch: sold, TargetValue: target }],
    data3: [{ MTDAch: sold, Target: target }],
  })!;
  for (const one of [month, month.categories[0]!]) {
    // The percentage comes from uncut amounts: 9.99 of 10.5 is about 95.14, whereas the shown 9 of
    // 10 would make it 90.
    expect(one.percent).toBeCloseTo(percent, 1);
    expect([one.reached, one.target]).toEqual(shown ?? [sold, target]);
  }
});

test.each([
  [
    { ShortfallValue: 70.5, ShortfallOrSurplus: 0 },
    { is: 'behind', by: 70.5 },
  ],
  [
    { ShortfallValue: 70.5, ShortfallOrSurplus: 1 },
    { is: 'ahead', by: 70.5 },
  ],
  [
    { ShortfallValue: 0, ShortfallOrSurplus: 0 },
    { is: 'onTime', by: 0 },
  ],
  [{}, { is: 'behind', by: 10 }],
])('how far the team is behind is what the company says, if it does: %j', (told, pace) => {
  // An amount of 0 is on time whatever the flag says. When nothing is told, the gauge goes by what
  // is due: 50 - 40 = 10 behind.
  const whole = { MTDAch: 40, MTDTarget: 50, Target: 100, NumberOfFractionDigits: 1, ...told };
  expect(targetGauge(salesTarget.read({ data3: [whole] })!)?.pace).toEqual(pace);
});

test.each([
  [0.4567, 46],
  [0.125, 13],
  [0.145, 15],
])('%d of a month are %i %', (TimeGone, percent) => {
  // 100 * 0.145 is 14.499999999999998 in floating point, so a plain `Math.round` would give 14
  // here.
  expect(salesTarget.read({ data3: [{ TimeGone }] })?.monthGone).toBe(percent);
});

test('the company says which rate of returns has which colour', () => {
  const ranges = [
    { FromRate: 0, ToRate: 5, Color: 'grey' },
    { FromRate: 5, ToRate: null, Color: 'red' },
  ];
  // A range includes its start but not its end, so 5 is already red; a null end leaves it open,
  // even for 300.
  expect([0, 4.99, 5, 300].map((rate) => returnRateColour(rate, ranges))).toEqual([
    'grey',
    'grey',
    'red',
    'red',
  ]);
  expect(returnRateColour(3, undefined)).toBeUndefined();
});

test('months are read from their dates, and losses stay losses', () => {
  const data = [
    { SalesDate: 202602, NetSalesVal: 10.5, NumberOfFractionDigits: 2 },
    { SalesDate: '20260301', NetSalesVal: -4 },
  ];
  // The first six digits are enough: "20260301" becomes 202603, hence year 2026 and month 3.
  expect(yearSales.read({ data })).toEqual({
    year: 2026,
    decimals: 2,
    months: [
      { month: 2, value: 10.5 },
      { month: 3, value: -4 },
    ],
  });
});

test('a screen with salesmen and days of its own leaves the day of the team as it was, and all know the same team', async () => {
  const t = await startTestApp({ user: 'huda' });
  const { app } = t;
  await askTeam(app, workSummary);
  const before = await keptTeam(app, workSummary);
  const place = { screen: 'supervisor-worksummarydetails' };
  // Months count from zero, so this is the first of February.
  const from = new Date(2026, 1, 1);
  await askTeam(app, workSummary, { ...place, owners: [106], from });
  expect(await keptTeam(app, workSummary)).toEqual(before);
  const own = await keptTeam(app, workSummary, place);
  expect(own?.owners).toEqual([106]);
  expect(own?.figures?.InvoiceCount).toBeGreaterThan(before!.figures!.InvoiceCount);
  expect((await readTeam(app)).map(({ OwnerID }) => OwnerID)).toEqual([101, 106, 107, 108]);

  // Who has left her team.
  await askTeam(app, workSummary, { ...place, owners: [106, 99] });
  expect((await keptTeam(app, workSummary, place))?.owners).toEqual([106]);
});

test('whoever gets the device while the company answers does not see what another was told', async () => {
  const t = await startTestApp({ user: 'huda' });
  const { app } = t;
  const before = await readTeam(app);
  t.company.fail(workSummary.operation, 'delay:5000');
  // Not awaited, so that the owner can change while the answer is under way.
  const asking = askTeam(app, workSummary, { screen: 'supervisor-worksummarydetails' });
  await t.wait(1_000);
  const owner = app.core.getIntSetting('ownerId', 0);
  app.core.setSetting('ownerId', 999);
  await t.wait(5_000);
  expect((await asking).ok).toBe(true);
  expect(await keptTeam(app, workSummary, { screen: 'supervisor-worksummarydetails' })).toBeUndefined();
  expect(await readTeam(app)).toEqual([]);
  // The first owner's team was kept apart and is there again.
  app.core.setSetting('ownerId', owner);
  expect(await readTeam(app)).toEqual(before);
});
