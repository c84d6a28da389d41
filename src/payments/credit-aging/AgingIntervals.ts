/** Open invoices by their age, or by the days until they are due: what a screen shows of one interval at a time. */
import type { AgingInterval } from '../../core/product/creditAging.ts';
import { RecordStore } from '../../data/RecordStore.ts';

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
