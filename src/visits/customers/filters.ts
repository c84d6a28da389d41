/** The ways to narrow a list of customers to those whom a salesman has in mind. */
import { toInt } from '../../core/utils/numbers.ts';
import type { ListedCustomer } from './queries.ts';

/** In metres: a walk. */
const NEARBY = 1000;

type Test = (customer: ListedCustomer, today: number) => boolean;

const tests = {
  TodayWork: (customer, today) =>
    customer.InTodayRoute === 1 || customer.IsVisited === 1 || hasTask(customer, today),
  UnvisitedCustomers: ({ InTodayRoute, IsVisited }) => InTodayRoute === 1 && IsVisited === 0,
  VisitedCustomers: ({ IsVisited }) => IsVisited === 1,
  Delivery: (customer) => hasDelivery(customer) || customer.PendingReturnRequestCount === 1,
  NearbyCustomers: ({ Distance }) => Distance !== null && Distance <= NEARBY,
  InRouteCustomers: ({ InTodayRoute }) => InTodayRoute === 1,
  AllCustomers: () => true,
} satisfies Record<string, Test>;

export type CustomerFilter = keyof typeof tests;

/** In the order in which a list offers them. */
export const customerFilters = Object.keys(tests) as CustomerFilter[];

export const isCustomerFilter = (key: string): key is CustomerFilter => key in tests;

export function customerFilter(key: CustomerFilter, now: Date): (customer: ListedCustomer) => boolean {
  const today = toInt(now);
  const test: Test = tests[key];
  return (customer) => test(customer, today);
}

/** How many customers each filter leaves. */
export function countByFilter(
  customers: readonly ListedCustomer[],
  now: Date,
): Record<CustomerFilter, number> {
  const count = (key: CustomerFilter) => customers.filter(customerFilter(key, now)).length;
  return Object.fromEntries(customerFilters.map((key) => [key, count(key)])) as Record<
    CustomerFilter,
    number
  >;
}

/** Orders or gifts of his wait to be delivered. */
export const hasDelivery = ({ IsOrderDelivery, IsGiftOrderDelivery }: ListedCustomer): boolean =>
  IsOrderDelivery === 1 || !!IsGiftOrderDelivery;

/** A task is due on the day it is planned for; one that nobody has planned, on the day it was made. */
export const hasTask = ({ TaskCreationDate, TaskScheduleDate }: ListedCustomer, today: number): boolean =>
  // Customers that a picker was given from elsewhere may hold it as a number.
  toInt(String(TaskScheduleDate || TaskCreationDate).slice(0, 8)) === today;
