/**
 * What customers owe by how old it is, or by how long they may still take: in intervals that the company has named with its indicator. Home and
 * the card of a customer show the sums, the screen behind them the invoices.
 */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { addDays, getDateHour, toTolkaString } from '../../base/dates.ts';
import { readObject } from '../../base/encodings.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { type InvoiceAging, LEFT_TO_PAY } from '../../data/tables/customers.ts';
import { SmartKpiNumber } from '../../data/tables/dashboard.ts';
import { exact, toInt } from '../utils/numbers.ts';

export interface AgingInterval {
  IntervalID: number;
  IntervalName?: string;
  FromDays?: number | null;
  /** -1: without end. */
  ToDays?: number | null;
}

/** The `IntervalID` of what should have been paid. */
export const OVERDUE = -1;

/** The values of `AgingCalculation`: the days since an invoice count, or those until it is due. */
export const BY_AGE = 1;
const BY_DUE_DATE = 2;

/** Which of its dates tells whether an invoice belongs to an interval, and the first and the last moment at which it does. */
interface Period {
  column: 'InvoiceDate' | 'InvoiceDueDate';
  first: string;
  last: string;
}

const [ALWAYS, NEVER] = ['', '9'];

/** Only whole days count: an invoice of 30 days and 5 hours is 30 days old. One that was due this morning is overdue, and in no day from now on. */
function periodOf({ FromDays, IntervalID, ToDays }: AgingInterval, calculation: number, now: Date): Period {
  const at = (days: number, milliseconds = 0): string =>
    toTolkaString(new Date(addDays(now, days).getTime() + milliseconds));
  if (IntervalID === OVERDUE) return { column: 'InvoiceDueDate', first: ALWAYS, last: at(0, -1) };
  const from = FromDays ?? 0;
  const end = ToDays === -1 || ToDays === null || ToDays === undefined ? undefined : ToDays + 1;
  return calculation === BY_AGE
    ? {
        column: 'InvoiceDate',
        first: end === undefined ? ALWAYS : at(-end, 1),
        // One that was made since `now`, which may be some minutes old, is new.
        last: from > 0 ? at(-from) : NEVER,
      }
    : { column: 'InvoiceDueDate', first: at(from), last: end === undefined ? NEVER : at(end, -1) };
}

/** Tells whether an invoice belongs to an interval. */
export function belongsTo(
  interval: AgingInterval,
  calculation: number,
  now: Date,
): (invoice: Pick<InvoiceAging, 'InvoiceDate' | 'InvoiceDueDate'>) => boolean {
  const { column, first, last } = periodOf(interval, calculation, now);
  return (invoice) => invoice[column] >= first && invoice[column] <= last;
}

// How the company wants it --------------------------------------------------------------------------------------------

export interface AgingRules {
  calculation: number;
  decimals: number;
  /** The longest days first, and what is overdue last. */
  intervals: AgingInterval[];
}

export function agingRules({ tolka, utils }: Pick<App, 'tolka' | 'utils'>): AgingRules {
  const params = readObject(tolka.getSmartKpiDetails(SmartKpiNumber.CreditAging)?.ParamJson);
  const calculation = Number(params.AgingCalculation);
  const named = Array.isArray(params.IntervalPeriod) ? (params.IntervalPeriod as AgingInterval[]) : [];
  const intervals = named
    .map(({ FromDays, ToDays, ...interval }) => ({
      ...interval,
      // Whoever has written them may have written texts.
      FromDays: toInt(FromDays),
      ToDays: ToDays === null || ToDays === undefined ? ToDays : toInt(ToDays),
    }))
    .sort((one, other) => other.FromDays - one.FromDays)
    .map((interval, IntervalID) => ({ ...interval, IntervalID }));
  const showsOverdue = calculation === BY_DUE_DATE && Number(params.OverdueHidden ?? 0) === 0;
  const overdue = { IntervalID: OVERDUE, IntervalName: 'Overdue', FromDays: -1, ToDays: null };
  return {
    calculation,
    decimals: Number(params.NumberOfFractionDigits ?? utils.moneyRound),
    intervals: showsOverdue ? [...intervals, overdue] : intervals,
  };
}

// The sums ------------------------------------------------------------------------------------------------------------

export interface AgedSum extends AgingInterval {
  IntervalValue: number;
  /** How many invoices. */
  count: number;
}

export interface CreditAging extends AgingRules {
  intervals: AgedSum[];
  totalCreditAging: number;
}

/** An invoice counts in each interval that it falls into. */
const SUMS = sql<{ IntervalID: number; Value: number; Count: number }, [periods: string, customerId: number]>`
  WITH Period AS MATERIALIZED (SELECT value ->> 'IntervalID' AS IntervalID, value ->> 'column' = 'InvoiceDate' AS IsByAge,
    value ->> 'first' AS First, value ->> 'last' AS Last FROM json_each(?1))
  SELECT IntervalID, SUM(${LEFT_TO_PAY}) AS Value, COUNT(*) AS Count
  FROM bfrdInvoiceAging i JOIN Period ON iif(IsByAge, InvoiceDate, InvoiceDueDate) BETWEEN First AND Last
  WHERE ${LEFT_TO_PAY} > 0 AND i.CustomerID IN (SELECT CustomerID FROM bfrdCustomer WHERE ?2 IN (0, CustomerID))
  GROUP BY IntervalID`;

/** Of one customer, or of all, by the hour: so the sums of thousands of invoices are read again only where one has changed. Nothing where the company has named no intervals. */
export async function readCreditAging(
  app: App,
  tx: Transaction,
  customerId = 0,
): Promise<CreditAging | undefined> {
  const rules = agingRules(app);
  if (rules.intervals.length === 0) return undefined;
  const now = getDateHour(app.core.getDate());
  const periods = rules.intervals.map((interval) => ({
    IntervalID: interval.IntervalID,
    ...periodOf(interval, rules.calculation, now),
  }));
  const sums = await tx.getKept(SUMS, JSON.stringify(periods), customerId);
  const intervals = rules.intervals.map((interval): AgedSum => {
    const sum = sums.find(({ IntervalID }) => IntervalID === interval.IntervalID);
    return { ...interval, IntervalValue: exact(sum?.Value ?? 0), count: sum?.Count ?? 0 };
  });
  return { ...rules, intervals, totalCreditAging: exact(sumOf(intervals, (one) => one.IntervalValue)) };
}

/** The screen with the invoices behind the sums. */
export const showCreditAging = ({ core, tolka }: App, { intervals }: CreditAging) =>
  core.addPanel('sales-creditagingdetails', {
    creditAgingKPIConfig: {
      creditAgingKPIDetails: {
        ParamJson: tolka.getSmartKpiDetails(SmartKpiNumber.CreditAging)?.ParamJson,
        IntervalPeriod: intervals,
      },
    },
  });
