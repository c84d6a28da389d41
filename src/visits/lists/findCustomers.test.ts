/*
 * Checks the filters and the orders of customer lists on records made by hand, without a screen or
 * a database. One table pairs the changed fields of a customer with the filters that must keep
 * him; the other sorts the same three customers in a store and compares the names that result.
 */
import { expect, test } from 'vitest';
import { RecordStore } from '../../data/RecordStore.ts';
import {
  type CustomerFilter,
  type CustomerOrder,
  customerFilter,
  customerFilters,
  sortCustomers,
} from './findCustomers.ts';
import type { ListedCustomer } from './queries.ts';

/**
 * Months count from 0, so this is 2 March 2026, the day with which TODAY begins.
 */
const NOW = new Date(2026, 2, 2, 9);
const TODAY = '20260302110000000';
const YESTERDAY = '20260301110000000';

/**
 * Without changes, AllCustomers alone keeps him. The cast hides that fields not named here, such
 * as the names, are undefined.
 */
const customer = (changes: Partial<ListedCustomer>) =>
  ({
    InTodayRoute: 0,
    IsVisited: 0,
    TaskCreationDate: null,
    TaskScheduleDate: null,
    IsOrderDelivery: 0,
    IsGiftOrderDelivery: 0,
    PendingReturnRequestCount: 0,
    Distance: null,
    ...changes,
  }) as ListedCustomer;

// A planned day outweighs the day of making, so a task made today but planned for yesterday is not
// due. The limit itself is still nearby: 1000 passes, 1000.1 does not.
test.each<[string, Partial<ListedCustomer>, CustomerFilter[]]>([
  ['on the route', { InTodayRoute: 1 }, ['TodayWork', 'UnvisitedCustomers', 'InRouteCustomers']],
  [
    'visited on the route',
    { InTodayRoute: 1, IsVisited: 1 },
    ['TodayWork', 'VisitedCustomers', 'InRouteCustomers'],
  ],
  ['visited beside the route', { IsVisited: 1 }, ['TodayWork', 'VisitedCustomers']],
  ['task made today', { TaskCreationDate: TODAY }, ['TodayWork']],
  ['task planned for today', { TaskCreationDate: YESTERDAY, TaskScheduleDate: TODAY }, ['TodayWork']],
  ['task made today for another day', { TaskCreationDate: TODAY, TaskScheduleDate: YESTERDAY }, []],
  ['a walk away', { Distance: 1000 }, ['NearbyCustomers']],
  ['farther than a walk', { Distance: 1000.1 }, []],
  ['order to deliver', { IsOrderDelivery: 1 }, ['Delivery']],
  ['gift to deliver', { IsGiftOrderDelivery: 1 }, ['Delivery']],
  ['one return request', { PendingReturnRequestCount: 1 }, ['Delivery']],
  ['two return requests', { PendingReturnRequestCount: 2 }, []],
])('filters: %s', (_, changes, expected) => {
  // The result follows the order of customerFilters, so each expected array must keep that order
  // too.
  const found = customerFilters.filter((key) => customerFilter(key, NOW)(customer(changes)));
  expect(found).toEqual([...expected, 'AllCustomers']);
});

// By name, 2 comes before 10 and é counts as e. As texts, "100" comes before "20" and "30"; as
// numbers, 20, 30, 100.
test.each<[CustomerOrder, string]>([
  ['customerName', 'émile, Shop 2, Shop 10'],
  ['distance', 'Shop 10, émile, Shop 2'],
  ['visitSequence', 'Shop 2, émile, Shop 10'],
  ['customerNumber', 'Shop 2, émile, Shop 10'],
  ['customerNumber2', 'émile, Shop 10, Shop 2'],
])('orders by %s; who has none comes last', (order, expected) => {
  const store = new RecordStore([
    customer({
      CustomerDescLan1: 'Shop 10',
      Distance: 5,
      CustomerSequence: 0,
      CustomerNumber: '30',
      CustomerNumberInt: 30,
    }),
    customer({
      CustomerDescLan1: 'Shop 2',
      Distance: null,
      CustomerSequence: 1,
      CustomerNumber: '100',
      CustomerNumberInt: 100,
    }),
    customer({
      CustomerDescLan1: 'émile',
      Distance: 40,
      CustomerSequence: 12,
      CustomerNumber: '20',
      CustomerNumberInt: 20,
    }),
  ]);
  // No record has a name in Lan2, so sorting by name also covers the fallback to Lan1.
  sortCustomers(store, order, 'Lan2');
  expect(store.rows.map(({ CustomerDescLan1 }) => CustomerDescLan1).join(', ')).toBe(expected);
});
