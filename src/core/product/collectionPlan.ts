/**
 * What the salesmen of a supervisor have to collect. The company tells it when she asks; until then the plan is as it was told last, also
 * without a network. Its customers and their invoices are kept apart, since home needs no invoices.
 */
import type { App } from '../../app.ts';
import type { Outcome } from '../../data/outcomes.ts';
import { asRows } from '../../data/sync/asRows.ts';
import type { RequestOptions } from '../../data/sync/companyService.ts';
import {
  bit,
  dateTime,
  decimal,
  inLanguages,
  int,
  type Row,
  type Table,
  text,
} from '../../data/tables/table.ts';
import { exact } from '../utils/numbers.ts';
import { keepTeam } from './askTeam.ts';
import { keepFigures, keptFigures } from './keptFigures.ts';

/** Each as often as salesmen look after him. */
const customer = {
  OwnerID: int,
  CustomerID: int,
  ...inLanguages('CustomerDesc'),
  InTodayRoute: bit,
  CustomerCreditLimit: decimal,
  CustomerOutstandingInvoice: decimal,
  CustomerOverdueInovice: decimal,
};
export type PlanCustomer = Row<Table<typeof customer>>;

/** Each as often as salesmen may collect it. */
const invoice = {
  OwnerID: int,
  CustomerID: int,
  CustomerNumber: text,
  ...inLanguages('CustomerDesc'),
  InTodayRoute: bit,
  InvoiceType: int,
  InvoiceNumber: text,
  InvoiceDate: dateTime,
  InvoiceDueDate: dateTime,
  InvoiceNearDueDate: dateTime.null,
  LineOfBusinessID: int.null,
  RemainingVal: decimal,
};
export type PlanInvoice = Row<Table<typeof invoice>>;

const CUSTOMERS = 'DCP';
const INVOICES = 'SupOSInv';

export async function askCollectionPlan(app: App, options?: RequestOptions): Promise<Outcome<object>> {
  const operation = 'GetSupervisorDashboardCustomerCredit';
  const asked = await app.sync.request<Record<'data' | 'data1' | 'data2', unknown>>(operation, {}, options);
  if (asked.ok) {
    await keepTeam(app, asked.reply.data);
    await keepFigures(app, INVOICES, { data: asked.reply.data2 });
    await keepFigures(app, CUSTOMERS, { data: asked.reply.data1 });
  }
  return asked;
}

/** Nothing before the company has ever told it. */
export async function planCustomers(
  app: App,
): Promise<{ customers: PlanCustomer[]; toldAt: string } | undefined> {
  const kept = await keptFigures<{ data: unknown }>(app, CUSTOMERS);
  return kept && { customers: asRows({ columns: customer }, kept.data, ['CustomerID']), toldAt: kept.toldAt };
}

export const planInvoices = async (app: App): Promise<PlanInvoice[]> =>
  asRows({ columns: invoice }, (await keptFigures<{ data: unknown }>(app, INVOICES))?.data, [
    'CustomerID',
    'InvoiceNumber',
  ]);

/** Whose figures she wants to see: those of all salesmen, or of all customers, where nobody is named. */
export interface Whose {
  owners?: readonly number[] | undefined;
  customers?: readonly number[] | undefined;
}

export const isOf =
  ({ customers, owners }: Whose) =>
  ({ CustomerID, OwnerID }: { CustomerID: number; OwnerID: number }): boolean =>
    owners?.includes(OwnerID) !== false && customers?.includes(CustomerID) !== false;

/** What customers owe against their limits. Whoever has several salesmen counts once, as he is told first. */
export function owedIn(customers: readonly PlanCustomer[], round: (value: number) => number) {
  const counted = new Set<number>();
  const owed = { limit: 0, owed: 0, overdue: 0 };
  for (const one of customers) {
    if (counted.has(one.CustomerID)) continue;
    counted.add(one.CustomerID);
    owed.limit = exact(owed.limit + one.CustomerCreditLimit);
    owed.owed = exact(owed.owed + round(one.CustomerOutstandingInvoice));
    owed.overdue = exact(owed.overdue + round(one.CustomerOverdueInovice));
  }
  return owed;
}
