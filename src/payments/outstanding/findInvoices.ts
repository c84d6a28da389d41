/** The ways to find an invoice among tens of thousands: filters with their totals, orders, and what is typed. */
import type { LangTag } from '../../core/locale/Locale.ts';
import { round } from '../../core/utils/numbers.ts';
import type { Compare } from '../../data/RecordStore.ts';
import { searchBy } from '../../kit/search.ts';
import type { ListedInvoice } from './queries.ts';

// Filters -------------------------------------------------------------------------------------------------------------

type Dates = Pick<ListedInvoice, 'InvoiceDueDate' | 'InvoiceNearDueDate'>;

export const isDue = ({ InvoiceDueDate }: Dates, now: string): boolean => InvoiceDueDate <= now;
export const isNearDue = (invoice: Dates, now: string): boolean =>
  !!invoice.InvoiceNearDueDate && invoice.InvoiceNearDueDate <= now && !isDue(invoice, now);

/** What of the open invoices each filter leaves. */
const tests = {
  TotalInvoices: () => true,
  DueInvoices: isDue,
  NearDueInvoices: isNearDue,
} satisfies Record<string, (invoice: Dates, now: string) => boolean>;

/** "InProcess" shows other invoices: those that are paid, while the company waits for the money. */
export type InvoiceFilter = keyof typeof tests | 'InProcess';
export const invoiceFilters: readonly InvoiceFilter[] = [
  'TotalInvoices',
  'DueInvoices',
  'NearDueInvoices',
  'InProcess',
];
export const isInvoiceFilter = (key: string): key is InvoiceFilter =>
  (invoiceFilters as readonly string[]).includes(key);

export const invoiceTest = (filter: InvoiceFilter): ((invoice: Dates, now: string) => boolean) =>
  filter === 'InProcess' ? () => true : tests[filter];

export interface Total {
  count: number;
  value: number;
}

/** Each amount is rounded before it is added: the total is that of the rows as they are read. */
export function totalOf(invoices: readonly ListedInvoice[], decimals: number): Total {
  const value = invoices.reduce((sum, { RemainingVal }) => sum + round(RemainingVal, decimals), 0);
  return { count: invoices.length, value: round(value, decimals) };
}

// Orders --------------------------------------------------------------------------------------------------------------

type Order = Compare<ListedInvoice>;

const byCustomer: Order = (a, b) => a.CustomerID - b.CustomerID;
/** Dates of this form are in order as texts. */
const by =
  (date: 'InvoiceDate' | 'InvoiceDueDate'): Order =>
  (a, b) =>
    a[date] < b[date] ? -1 : Number(a[date] > b[date]);
const first =
  (...orders: Order[]): Order =>
  (a, b) => {
    for (const order of orders) {
      const found = order(a, b);
      if (found !== 0) return found;
    }
    return 0;
  };
const reversed =
  (order: Order): Order =>
  (a, b) =>
    order(b, a);

const firstDue = first(by('InvoiceDueDate'), byCustomer);
const firstInvoice = first(by('InvoiceDate'), byCustomer);

/** By the numbers under which they are chosen. */
export const invoiceOrders = {
  1: first(byCustomer, by('InvoiceDueDate')),
  2: firstDue,
  3: reversed(firstDue),
  4: firstInvoice,
  5: reversed(firstInvoice),
} as const;
export type OrderNumber = keyof typeof invoiceOrders;

// What is typed -------------------------------------------------------------------------------------------------------

const searchIn = (langTag: LangTag) =>
  searchBy<ListedInvoice>(({ customer, InvoiceNumber }) => [
    customer[`CustomerDesc${langTag}`] || customer.CustomerDescLan1,
    InvoiceNumber,
    customer.CustomerNumber,
  ]);

export const invoiceSearch: Record<LangTag, ReturnType<typeof searchIn>> = {
  Lan1: searchIn('Lan1'),
  Lan2: searchIn('Lan2'),
  Lan3: searchIn('Lan3'),
};
