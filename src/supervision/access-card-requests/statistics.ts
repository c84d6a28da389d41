/** How much was allowed today and this month: online or by a code, to whom, what, and at which hours. */
import { sumOf } from '../../base/arrays.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { inLanguages, int, type Row, type Table } from '../../data/tables/table.ts';

const counts = { DailyACCount: int, MonthlyACCount: int };
const byHour = { PeakHour: int, ACCount: int };
const byWay = { ...counts, IsOnline: int };
/**
 * Owners and operations carry their description in language columns, which `inLanguages` adds to
 * the two counts.
 */
const byOwner = { ...counts, ...inLanguages('OwnerDesc') };
const byOperation = { ...counts, ...inLanguages('ACTransDesc') };

type RowOf<Columns extends Table['columns']> = Row<Table<Columns>>;
type Counts = RowOf<typeof counts>;

/** As the company sends it: by hour, by way, by owner and by operation. */
export interface SentStatistics {
  data?: unknown;
  data1?: unknown;
  data2?: unknown;
  data3?: unknown;
}

export interface PeakHour {
  /** The count of the busiest hour. */
  Max: number;
  Hour: number;
  Account: number;
  color: string;
}

export interface Statistics {
  online: Counts;
  byCode: Counts;
  owners: (RowOf<typeof byOwner> & Share)[];
  operations: (RowOf<typeof byOperation> & Share)[];
  hours: PeakHour[];
}

interface Share {
  /** Today's part of this month. */
  DailyACPer: number;
}

/**
 * Cut-offs applied after ranking, so what falls away has the lowest counts of the month.
 */
const MOST_OWNERS = 5;
const MOST_OPERATIONS = 10;

/**
 * Turns the four tables into what is drawn. A way whose `IsOnline` is anything but 1 counts as by
 * code, so no row of `data1` read here is dropped from both sums.
 */
export function readStatistics({ data, data1, data2, data3 }: SentStatistics): Statistics {
  const ways = asRows({ columns: byWay }, data1, ['IsOnline']);
  const hours = asRows({ columns: byHour }, data, ['PeakHour']);
  return {
    online: together(ways.filter(({ IsOnline }) => IsOnline === 1)),
    byCode: together(ways.filter(({ IsOnline }) => IsOnline !== 1)),
    owners: ranked(asRows({ columns: byOwner }, data2, [])).slice(0, MOST_OWNERS),
    operations: ranked(asRows({ columns: byOperation }, data3, [])).slice(0, MOST_OPERATIONS),
    hours: peakHours(new Map(hours.map(({ ACCount, PeakHour }) => [PeakHour, ACCount]))),
  };
}

const together = (rows: readonly Counts[]): Counts => ({
  DailyACCount: sumOf(rows, ({ DailyACCount }) => DailyACCount),
  MonthlyACCount: sumOf(rows, ({ MonthlyACCount }) => MonthlyACCount),
});

/**
 * Sorts a copy by the month's count, highest first; equal counts keep the order in which they were
 * sent. The share is a fraction, not a percentage: 3 today of 12 this month gives 0.25. A month of
 * 0 gives 0, as dividing would give NaN.
 */
const ranked = <Row extends Counts>(rows: readonly Row[]): (Row & Share)[] =>
  rows
    .toSorted((a, b) => b.MonthlyACCount - a.MonthlyACCount)
    .map((row) => ({
      ...row,
      DailyACPer: row.MonthlyACCount === 0 ? 0 : row.DailyACCount / row.MonthlyACCount,
    }));

/**
 * Gives 24 entries, 0 to 23, with a count of 0 for hours that were not sent. The 0 in `Math.max`
 * keeps an empty map from yielding -Infinity.
 */
function peakHours(counts: ReadonlyMap<number, number>): PeakHour[] {
  const Max = Math.max(0, ...counts.values());
  return Array.from({ length: 24 }, (_, Hour) => {
    const Account = counts.get(Hour) ?? 0;
    return { Max, Hour, Account, color: colorOf(Account, Max) };
  });
}

/**
 * Zero has to be tested first: on a day without requests `most` is 0 too, and every hour would
 * pass for the busiest. With a `most` of 10, a count of 6 gets '#B92D00' and 5, being no more than
 * half, '#92CBC5'.
 */
function colorOf(count: number, most: number): string {
  if (count === 0) return '#ccc';
  if (count === most) return '#b92d0078';
  return count > most / 2 ? '#B92D00' : '#92CBC5';
}
