/** Open invoices by their age, or by the days until they are due: what a screen shows of one interval at a time. */
import { addDays, toTolkaString } from '../../base/dates.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import type { InvoiceAging } from '../../data/tables/customers.ts';

export interface AgingInterval {
  IntervalID: number;
  IntervalName?: string;
  FromDays?: number | null;
  /** -1: without end. */
  ToDays?: number | null;
}

/** The `IntervalID` of what should have been paid. */
export const OVERDUE = -1;

/** The value of `AgingCalculation` by which the days since an invoice count. With any other one they count until it is due. */
export const BY_AGE = 1;

type Dates = Pick<InvoiceAging, 'InvoiceDate' | 'InvoiceDueDate'>;

export const isOverdue = ({ InvoiceDueDate }: Dates, now: Date): boolean =>
  InvoiceDueDate < toTolkaString(now);

/** Tells whether an invoice belongs to an interval. Only whole days count: an invoice of 30 days and 5 hours is 30 days old. */
export function belongsTo(
  { FromDays, IntervalID, ToDays }: AgingInterval,
  calculation: number,
  now: Date,
): (invoice: Dates) => boolean {
  if (IntervalID === OVERDUE) return (invoice) => isOverdue(invoice, now);
  const from = FromDays ?? 0;
  const end = ToDays === -1 || ToDays === null || ToDays === undefined ? undefined : ToDays + 1;
  const at = (days: number) => toTolkaString(addDays(now, days));
  if (calculation === BY_AGE) {
    const [newest, tooOld] = [at(-from), end === undefined ? '' : at(-end)];
    return ({ InvoiceDate }) => InvoiceDate <= newest && InvoiceDate > tooOld;
  }
  const [first, tooLate] = [at(from), end === undefined ? undefined : at(end)];
  return ({ InvoiceDueDate }) =>
    InvoiceDueDate >= first && (tooLate === undefined || InvoiceDueDate < tooLate);
}

/** An interval with the records that belong to it, and what they come to. */
export interface FilledInterval<Row> extends AgingInterval {
  rows: readonly Row[];
  value: number;
}

/** The intervals of a page, of which one is shown and searched. */
export class AgingIntervals<Row extends object> {
  intervals: readonly FilledInterval<Row>[] = [];
  intervalFilterID = 0;
  readonly store = new RecordStore<Row>();

  /** Begins with the wanted interval, or where there is something to see. */
  fill(intervals: readonly FilledInterval<Row>[], wanted?: number): void {
    this.intervals = intervals;
    const first = intervals.find(({ IntervalID, rows }) => IntervalID === wanted && rows.length > 0);
    this.choose((first ?? intervals.find(({ rows }) => rows.length > 0))?.IntervalID ?? 0);
  }

  choose(intervalId: number): void {
    this.intervalFilterID = intervalId;
    this.store.clearFilter(true);
    this.store.load(this.intervals.find(({ IntervalID }) => IntervalID === intervalId)?.rows ?? []);
  }
}
