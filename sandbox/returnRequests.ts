/** Goods that customers want to give back, each request about one of their earlier invoices. */
import type { Customer } from '../src/data/tables/customers.ts';
import type { EarlierInvoice } from '../src/data/tables/earlierInvoices.ts';
import type { Uploaded } from './records.ts';

/** The company notes here what its salesmen have refused. */
export const REFUSED = 'ReturnRequestRefused';

export interface PendingRequest {
  ReturnRequestID: number;
  ReturnRequestNumber: string;
  invoice: EarlierInvoice;
}

type Rows = (table: string) => readonly Uploaded[];

/** What was fetched, or refused, by the numbers of the requests. */
export function closedRequests(rows: Rows): Set<string> {
  const fetched = rows('bfruReturnHeader').filter(({ ReturnStatusID }) => ReturnStatusID !== 'C');
  const numbers = [...fetched.map(({ DocumentNumber }) => DocumentNumber)];
  return new Set([...numbers, ...rows(REFUSED).map((row) => row.ReturnRequestNumber)].map(String));
}

const numberOf = (customerId: number, index: number): string => `RRQ0${customerId}${index + 1}`;

export const isOf = (number: string, { CustomerID }: Pick<Customer, 'CustomerID'>): boolean =>
  number.startsWith(`RRQ0${CustomerID}`) && number.length === numberOf(CustomerID, 0).length;

/** As many as the customer has waiting, about his earliest known invoices. */
export function pendingRequests(
  { CustomerID, PendingReturnRequestCount }: Pick<Customer, 'CustomerID' | 'PendingReturnRequestCount'>,
  invoices: readonly EarlierInvoice[],
  closed: ReadonlySet<string>,
): PendingRequest[] {
  return invoices
    .filter((invoice) => invoice.CustomerID === CustomerID)
    .map((invoice, index) => ({
      ReturnRequestID: CustomerID * 10 + index,
      ReturnRequestNumber: numberOf(CustomerID, index),
      invoice,
    }))
    .filter(({ ReturnRequestNumber }) => !closed.has(ReturnRequestNumber))
    .slice(0, PendingReturnRequestCount);
}
