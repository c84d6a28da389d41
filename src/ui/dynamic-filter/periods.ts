/** The days that a report is asked for, and those that are asked for most, each with one tap. */
import { addDays, diffDays, getDateMonth } from '../../base/dates.ts';

/** The first and the last day. */
export type Period = readonly [Date | undefined, Date | undefined];

export type QuickKey = 'GetMTDDate' | 'GetTodayDate' | 'GetYesterdayDate';

/** On the first day of a month, the month is meant. */
const PERIODS: Record<QuickKey, (today: Date) => readonly [Date, Date]> = {
  GetMTDDate: (today) => [getDateMonth(today), today],
  GetTodayDate: (today) => [today, today],
  GetYesterdayDate: (today) => [addDays(today, -1), addDays(today, -1)],
};

export const quickPeriod = (key: string, today: Date): readonly [Date, Date] | undefined =>
  PERIODS[key as QuickKey]?.(today);

const isSameDay = (one: Date | undefined, other: Date | undefined): boolean =>
  one && other ? diffDays(one, other) === 0 : one === other;

export const isSamePeriod = (one: Period, other: Period): boolean =>
  isSameDay(one[0], other[0]) && isSameDay(one[1], other[1]);

/** The key that stands for the period, of those that are offered. */
export const quickKeyOf = (period: Period, today: Date, offered: readonly QuickKey[]): QuickKey | undefined =>
  (Object.keys(PERIODS) as QuickKey[]).find(
    (key) => offered.includes(key) && isSamePeriod(period, PERIODS[key](today)),
  );
