/*
 * Feeds gaugesOf plain entries and counters, without an app, and compares the whole percentages
 * that come out.
 */
import { expect, test } from 'vitest';
import { gaugesOf } from './gauges.ts';

// 45.9 is cut to 45, 2 of 3 gives 66 and not 67, and a missing counter or whole gives 0.
test.each([
  { entry: { DashboardKey: 'Filled' }, counters: { Filled: 45.9 }, value: 45 },
  { entry: { DashboardKey: 'Filled' }, counters: { Filled: 130 }, value: 130 },
  { entry: { DashboardKey: 'Sold', OfDashboardKey: 'All' }, counters: { Sold: 2, All: 3 }, value: 66 },
  { entry: { DashboardKey: 'Sold', OfDashboardKey: 'All' }, counters: { Sold: 2 }, value: 0 },
  { entry: { DashboardKey: 'Sold' }, counters: {}, value: 0 },
])('$entry of $counters is $value %', ({ counters, entry, value }) => {
  expect(gaugesOf([{ ...entry, NameLan1: 'A' }], counters)).toEqual([{ NameLan1: 'A', value }]);
});
