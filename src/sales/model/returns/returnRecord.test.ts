/*
 * Checks exceededLimit at one fixed moment with a single limit. Each row of the table overrides a
 * few fields of a limit that restricts nothing, or a few lists of a record that is otherwise
 * empty. It then gives the value that comes back, and the period and remainder to be reported, if
 * any.
 */
import { expect, test } from 'vitest';
import type { ItemGroupLimitation } from '../../../data/tables/customerItems.ts';
import { exceededLimit, type ReturnRecord } from './returnRecord.ts';

/** A Wednesday. The company counted this morning. */
const now = new Date(2026, 2, 11, 12);
const nothing = { ReturnDailyAmount: 0, ReturnWeeklyAmount: 0, ReturnMonthlyAmount: 0 };
/**
 * All six limits are null, so nothing is exceeded until a row sets one. The download at seven this
 * morning lies in the current day, so the counted amounts apply unless a row moves it back.
 */
const limit = {
  ItemGroupLimitationActiveFromDate: '20260101000000000',
  ItemGroupLimitationActiveToDate: '20261231000000000',
  ReturnLimitDailyAbsolute: null,
  ReturnLimitWeeklyAbsolute: null,
  ReturnLimitMonthlyAbsolute: null,
  ReturnLimitDailyPercent: null,
  ReturnLimitWeeklyPercent: null,
  ReturnLimitMonthlyPercent: null,
  ...nothing,
  ReturnRequestDailyAmount: 0,
  ReturnRequestWeeklyAmount: 0,
  ReturnRequestMonthlyAmount: 0,
  SalesDailyAmount: 0,
  SalesWeeklyAmount: 0,
  SalesMonthlyAmount: 0,
  LastDownloadDate: '20260311070000000',
} as ItemGroupLimitation;
const today = '20260311090000000';
const lastMonth = '20260227090000000';

// A value equal to what is left still passes. Weekly, 100 - 30 - 50 leaves 20, so 21 is too much.
// Monthly, the 9000 of February fall before the period: 5% of 1000 + 200 leaves 60.
test.each<[string, Partial<ItemGroupLimitation>, Partial<ReturnRecord>, number, unknown]>([
  ['there is none', {}, {}, 1e6, undefined],
  ['as much as is left', { ReturnLimitDailyAbsolute: 100, ReturnDailyAmount: 60 }, {}, 40, undefined],
  ['a cent more', { ReturnLimitDailyAbsolute: 100, ReturnDailyAmount: 60 }, {}, 40.01, ['Daily', 40]],
  [
    'yesterday’s count is not today’s',
    { ReturnLimitDailyAbsolute: 100, ReturnDailyAmount: 60, LastDownloadDate: '20260310070000000' },
    {},
    100,
    undefined,
  ],
  [
    'what this device has taken back and asked for since',
    { ReturnLimitWeeklyAbsolute: 100 },
    { returned: [{ date: today, value: 30 }], requested: [{ date: today, value: 50 }] },
    21,
    ['Weekly', 20],
  ],
  [
    'a share of what was sold',
    { ReturnLimitMonthlyPercent: 0.05, SalesMonthlyAmount: 1000 },
    {
      sold: [
        { date: today, value: 200 },
        { date: lastMonth, value: 9000 },
      ],
    },
    61,
    ['Monthly', 60],
  ],
  [
    'no longer in force',
    { ReturnLimitDailyAbsolute: 0, ItemGroupLimitationActiveToDate: lastMonth },
    {},
    5,
    undefined,
  ],
])('goods come back within the limits: %s', (_, rules, since, value, expected) => {
  const record = { limits: [{ ...limit, ...rules }], returned: [], requested: [], sold: [], ...since };
  const exceeded = exceededLimit(record, value, now);
  // Without an exceeded limit this stays undefined, as the rows expect.
  expect(exceeded && [exceeded.period, exceeded.left]).toEqual(expected);
});
