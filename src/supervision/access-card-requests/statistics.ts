/** How much was allowed today and this month: online or by a code, to whom, what, and at which hours. */

interface Counts {
  DailyACCount: number;
  MonthlyACCount: number;
}

type Named<Prefix extends string> = Counts & { [Name in `${Prefix}Lan${1 | 2 | 3 | 4}`]?: string | null };

/** As the company sends it. */
export interface SentStatistics {
  data?: { PeakHour: number; ACCount: number }[];
  data1?: (Counts & { IsOnline: number })[];
  data2?: Named<'OwnerDesc'>[];
  data3?: Named<'ACTransDesc'>[];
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
  owners: (Named<'OwnerDesc'> & Share)[];
  operations: (Named<'ACTransDesc'> & Share)[];
  hours: PeakHour[];
}

interface Share {
  /** Today's part of this month. */
  DailyACPer: number;
}

const MOST_OWNERS = 5;
const MOST_OPERATIONS = 10;

export function readStatistics({
  data = [],
  data1 = [],
  data2 = [],
  data3 = [],
}: SentStatistics): Statistics {
  return {
    online: sumOf(data1.filter(({ IsOnline }) => IsOnline === 1)),
    byCode: sumOf(data1.filter(({ IsOnline }) => IsOnline !== 1)),
    owners: ranked(data2).slice(0, MOST_OWNERS),
    operations: ranked(data3).slice(0, MOST_OPERATIONS),
    hours: peakHours(new Map(data.map(({ ACCount, PeakHour }) => [PeakHour, ACCount]))),
  };
}

const sumOf = (rows: readonly Counts[]): Counts => ({
  DailyACCount: rows.reduce((sum, { DailyACCount }) => sum + DailyACCount, 0),
  MonthlyACCount: rows.reduce((sum, { MonthlyACCount }) => sum + MonthlyACCount, 0),
});

const ranked = <Row extends Counts>(rows: readonly Row[]): (Row & Share)[] =>
  rows
    .toSorted((a, b) => b.MonthlyACCount - a.MonthlyACCount)
    .map((row) => ({
      ...row,
      DailyACPer: row.MonthlyACCount === 0 ? 0 : row.DailyACCount / row.MonthlyACCount,
    }));

function peakHours(counts: ReadonlyMap<number, number>): PeakHour[] {
  const Max = Math.max(0, ...counts.values());
  return Array.from({ length: 24 }, (_, Hour) => {
    const Account = counts.get(Hour) ?? 0;
    return { Max, Hour, Account, color: colorOf(Account, Max) };
  });
}

function colorOf(count: number, most: number): string {
  if (count === 0) return '#ccc';
  if (count === most) return '#b92d0078';
  return count > most / 2 ? '#B92D00' : '#92CBC5';
}
