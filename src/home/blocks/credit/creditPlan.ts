/** What the salesman's customers owe against their limits and his own: all of them, and those of today's route. */
import type { App } from '../../../app.ts';
import { getDateHour, toTolkaString } from '../../../base/dates.ts';
import { readObject } from '../../../base/encodings.ts';
import { toInt } from '../../../core/utils/numbers.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import { LEFT_TO_PAY } from '../../../data/tables/customers.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { type Credit, creditOf } from '../../../ui/figures/credit.ts';

/** What is owed, of how many invoices, and the limits. */
export interface OwedByCustomers {
  invoices: number;
  owed: number;
  overdue: number;
  owedToday: number;
  overdueToday: number;
  limit: number;
  limitToday: number;
  salesmanLimit: number;
}

export interface CreditPlan {
  all: Credit;
  /** Of the customers on today's route. */
  today: Credit;
  /** What all of them owe, against his own limit. */
  salesman: Credit;
}

/** The parameters of the indicator. */
interface PlanParams {
  ShowKPIIfNoPendingInvoices?: unknown;
  NumberOfFractionDigits?: unknown;
}

/** Where nobody owes anything there is no plan, unless the company wants to see that. */
export function creditPlan(of: OwedByCustomers, params: PlanParams): CreditPlan | undefined {
  if (of.invoices === 0 && !Number(params.ShowKPIIfNoPendingInvoices)) return undefined;
  const decimals =
    params.NumberOfFractionDigits === undefined ? undefined : toInt(String(params.NumberOfFractionDigits));
  const { limit, limitToday, overdue, overdueToday, owed, owedToday, salesmanLimit } = of;
  return {
    all: creditOf({ limit, owed, overdue }, decimals),
    today: creditOf({ limit: limitToday, owed: owedToday, overdue: overdueToday }, decimals),
    salesman: creditOf({ limit: salesmanLimit, owed, overdue }, decimals),
  };
}

const OWED = sql<Omit<OwedByCustomers, 'salesmanLimit'>, [now: string]>`
  SELECT COUNT(*) AS invoices, TOTAL(Rest) AS owed, TOTAL(Rest) FILTER (WHERE IsOverdue) AS overdue,
    TOTAL(Rest) FILTER (WHERE InTodayRoute) AS owedToday, TOTAL(Rest) FILTER (WHERE InTodayRoute AND IsOverdue) AS overdueToday,
    (SELECT TOTAL(CustomerCreditLimit) FROM bfrdCustomer) AS "limit",
    (SELECT TOTAL(CustomerCreditLimit) FROM bfrdCustomer WHERE InTodayRoute = 1) AS limitToday
  FROM (SELECT ${LEFT_TO_PAY} AS Rest, InvoiceDueDate < ? AS IsOverdue, InTodayRoute = 1 AS InTodayRoute
    FROM bfrdInvoiceAging JOIN bfrdCustomer USING (CustomerID) WHERE ${LEFT_TO_PAY} > 0)`;

/** By the hour, as `readCreditAging`. */
export async function readCreditPlan(app: App, tx: Transaction): Promise<CreditPlan | undefined> {
  const { core, tolka } = app;
  const [owed] = await tx.getKept(OWED, toTolkaString(getDateHour(core.getDate())));
  const owner = await tolka.getOwner(tx);
  const params = readObject(tolka.getSmartKpiDetails(SmartKpiNumber.CollectionPlan)?.ParamJson);
  return creditPlan({ ...owed!, salesmanLimit: owner?.OwnerCreditLimitValue ?? 0 }, params);
}
