/**
 * The ways to find one customer among thousands: filters that leave those whom a salesman has in mind, the orders in which
 * lists show them, what he types, and the barcode at the shop. All lists of customers share them.
 */
import type { App } from '../../app.ts';
import { dayNumber } from '../../base/dates.ts';
import { getDistance } from '../../base/geoPoint.ts';
import type { LangTag } from '../../core/locale/Locale.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { SearchHit } from '../../core/screens/TitlebarState.ts';
import { toInt } from '../../core/utils/numbers.ts';
import { customerCodeOf } from '../../core/utils/typedTexts.ts';
import { isKnown, type Position } from '../../data/device/findPosition.ts';
import type { Compare, RecordStore } from '../../data/RecordStore.ts';
import { searchBy } from '../../kit/search.ts';
import type { ListedCustomer } from './queries.ts';
import { listTexts, orderTexts } from './texts.ts';

// Filters -------------------------------------------------------------------------------------------------------------

/** The metres within which a customer is nearby: a walk. */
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

/** All filters, in the order in which a list offers them. */
export const customerFilters = Object.keys(tests) as CustomerFilter[];

export const isCustomerFilter = (key: string): key is CustomerFilter => key in tests;

export function customerFilter(key: CustomerFilter, now: Date): (customer: ListedCustomer) => boolean {
  const today = dayNumber(now);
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

/** Whether orders or gifts of a customer wait to be delivered. */
export const hasDelivery = ({ IsOrderDelivery, IsGiftOrderDelivery }: ListedCustomer): boolean =>
  IsOrderDelivery === 1 || !!IsGiftOrderDelivery;

/** A task is due on the day it is planned for; one that nobody has planned, on the day it was made. */
export const hasTask = ({ TaskCreationDate, TaskScheduleDate }: ListedCustomer, today: number): boolean =>
  // Customers that a picker was given from elsewhere may hold it as a number.
  toInt(String(TaskScheduleDate || TaskCreationDate).slice(0, 8)) === today;

/** Notes how far each customer is from the salesman, which filters and orders ask for. */
export function measureDistances(customers: readonly ListedCustomer[], from: Position | undefined): void {
  for (const customer of customers) {
    const { Latitude, Longitude } = customer;
    const isPlaced = Latitude !== null && Longitude !== null && isKnown({ latitude: Latitude });
    customer.Distance =
      from && isPlaced ? getDistance(from.latitude, from.longitude, Latitude, Longitude) : null;
  }
}

// Orders --------------------------------------------------------------------------------------------------------------

export type CustomerOrder = keyof typeof orderTexts;

/** An entry of the pick list of orders. Each list of customers offers some of them, under numbers of its own. */
export interface OrderOption {
  /** Its place in the pick list, from 0 on. */
  OrderID: number;
  order: CustomerOrder;
  OrderDescLan1: string;
  OrderDescLan2: string;
  OrderDescLan3: string;
  OrderDescLan4: string;
}

export const orderOptions = (...orders: CustomerOrder[]): OrderOption[] =>
  orders.map((order, OrderID) => {
    const [en, ar, fr] = orderTexts[order];
    return { OrderID, order, OrderDescLan1: en, OrderDescLan2: ar, OrderDescLan3: fr, OrderDescLan4: en };
  });

interface Orderable extends ScreenController {
  readonly orders: readonly OrderOption[];
  OrderID: number | undefined;
}

/** Lets the user choose an order, on a wide screen beside the element. Nothing when he keeps the one that there is. */
export const askOrder = (screen: Orderable, anchor: Element | undefined): Promise<OrderOption | undefined> =>
  screen.core.showMenuList({
    anchor,
    rows: screen.orders,
    value: screen.OrderID,
    valueField: 'OrderID',
    displayField: 'OrderDesc',
    title: screen.text(listTexts.sortBy),
  });

/** What customers are ordered by. A list without one of these columns does not offer its order. */
type Ordered = NamedCustomer &
  Pick<ListedCustomer, 'CustomerNumber'> &
  Partial<Pick<ListedCustomer, 'CustomerNumberInt' | 'Distance' | 'CustomerSequence'>> & {
    /** The day of the route on which he was not visited. */
    RouteDate?: number;
  };

export function sortCustomers<Customer extends Ordered>(
  store: RecordStore<Customer>,
  order: CustomerOrder,
  langTag: LangTag,
): void {
  const nameOf = inLanguage('CustomerDesc', langTag);
  store.sort(order === 'customerName' ? (a, b) => names.compare(nameOf(a), nameOf(b)) : comparisons[order]);
}

const names = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });
/** Who is on no route or has no position follows those who are wanted first. */
const LAST = Number.MAX_SAFE_INTEGER;

export const comparisons: Record<Exclude<CustomerOrder, 'customerName'>, Compare<Ordered>> = {
  distance: (a, b) => (a.Distance ?? LAST) - (b.Distance ?? LAST),
  visitSequence: (a, b) => (a.CustomerSequence || LAST) - (b.CustomerSequence || LAST),
  unvisitDate: (a, b) => (a.RouteDate ?? LAST) - (b.RouteDate ?? LAST),
  // As texts: "100" comes before "20".
  customerNumber: (a, b) =>
    a.CustomerNumber < b.CustomerNumber ? -1 : Number(a.CustomerNumber > b.CustomerNumber),
  customerNumber2: (a, b) => (a.CustomerNumberInt ?? 0) - (b.CustomerNumberInt ?? 0),
};

// What is typed -------------------------------------------------------------------------------------------------------

/** Any list of customers can be searched; what one lacks of the searched columns is not found there. */
type Searched = NamedCustomer &
  Pick<ListedCustomer, 'CustomerNumber'> &
  Partial<Pick<ListedCustomer, 'CustomerRefNo'>>;

/** Finds customers by name, number, area and the number that they have elsewhere. */
function searchIn(langTag: LangTag) {
  const name = inLanguage('CustomerDesc', langTag);
  const area = inLanguage('GeoDesc', langTag);
  const parentArea = inLanguage('ParentGeoDesc', langTag);
  return searchBy<Searched>((customer) => [
    name(customer),
    customer.CustomerNumber,
    area(customer),
    parentArea(customer),
    customer.CustomerRefNo,
  ]);
}

export const customerSearch: Record<LangTag, ReturnType<typeof searchIn>> = {
  Lan1: searchIn('Lan1'),
  Lan2: searchIn('Lan2'),
  Lan3: searchIn('Lan3'),
};

/** The customers found, as the search panel of the title bar shows them. Their keys are their ids. */
export function customerHits(
  customers: readonly (Searched & { CustomerID: number })[],
  text: string,
  langTag: LangTag,
): SearchHit[] {
  const nameOf = inLanguage('CustomerDesc', langTag);
  return customerSearch[langTag](text)(customers).map((customer) => ({
    key: String(customer.CustomerID),
    name: nameOf(customer),
    meta: customer.CustomerNumber,
  }));
}

/** A customer with his name; the areas that a list reads as well can be asked for too. */
type NamedCustomer = Pick<ListedCustomer, `CustomerDesc${LangTag}`> &
  Partial<Pick<ListedCustomer, `GeoDesc${LangTag}` | `ParentGeoDesc${LangTag}`>>;

/**
 * Reads a text in the user's language from thousands of customers: the same as `lan`, but the column is looked up once
 * and not for each of them.
 */
function inLanguage(
  field: 'CustomerDesc' | 'GeoDesc' | 'ParentGeoDesc',
  langTag: LangTag,
): (customer: NamedCustomer) => string {
  const own = `${field}${langTag}` as const;
  const first = `${field}Lan1` as const;
  return (customer) => customer[own] || customer[first] || '';
}

// The barcode ---------------------------------------------------------------------------------------------------------

export function findByBarcode<Row extends Pick<ListedCustomer, 'CustomerBarcode'>>(
  app: App,
  customers: readonly Row[],
  scan: string,
): Row | undefined {
  const code = customerCodeOf(app, scan);
  return code ? customers.find(({ CustomerBarcode }) => CustomerBarcode === code) : undefined;
}
