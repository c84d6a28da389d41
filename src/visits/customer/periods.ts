/**
 * How often work at a customer is due. Each setting numbers the same few periods in its own way. Work is due when it
 * has never been done, or not within the period that the setting's value names; a value without a period asks for
 * nothing.
 */
import { addDays, getDateWeek, toDateTolkaString } from '../../base/dates.ts';

/** What periods are measured by. */
export interface VisitTime {
  now: Date;
  /** When the open visit began, as 17 digits. */
  visitStart: string;
  /** The first day of the week: 0 Sunday to 6 Saturday. */
  startingDay: number;
}

/** Whether the last time, as 17 digits, lies within the period. */
type Period = (last: string, time: VisitTime) => boolean;

const dayOf = (moment: string) => moment.slice(0, 8);
const quarterOf = (moment: string) => moment.slice(0, 4) + Math.ceil(Number(moment.slice(4, 6)) / 3);
const isBetween = (last: string, first: Date, now: Date) =>
  dayOf(last) >= toDateTolkaString(first) && dayOf(last) <= toDateTolkaString(now);

const thisVisit: Period = (last, { visitStart }) => last >= visitStart;
const dayOfVisit: Period = (last, { visitStart }) => dayOf(last) === dayOf(visitStart);
const today: Period = (last, { now }) => dayOf(last) === toDateTolkaString(now);
const thisWeek: Period = (last, { now, startingDay }) => isBetween(last, getDateWeek(now, startingDay), now);
const lastTwoWeeks: Period = (last, { now }) => isBetween(last, addDays(now, -14), now);
const thisMonth: Period = (last, { now }) => last.slice(0, 6) === toDateTolkaString(now).slice(0, 6);
const thisQuarter: Period = (last, { now }) => quarterOf(last) === quarterOf(toDateTolkaString(now));
const thisYear: Period = (last, { now }) => last.slice(0, 4) === toDateTolkaString(now).slice(0, 4);
const ever: Period = () => true;

export type Periods = Readonly<Record<number, Period>>;

/** Invoices, orders, receipts and the like. */
export const ACTIVITY: Periods = { 3: thisVisit, 4: dayOfVisit };
export const RETURN_FROM_INVOICE: Periods = { 5: thisVisit, 6: dayOfVisit };
/** Checks that have a frequency of their own. */
export const FREQUENCY: Periods = {
  2: thisVisit,
  3: today,
  4: thisWeek,
  5: thisMonth,
  6: thisQuarter,
  7: thisYear,
};
export const COMPREHENSIVE_SURVEY: Periods = { ...FREQUENCY, 8: lastTwoWeeks };
export const SURVEY_GROUP: Periods = { 2: today, 3: thisWeek, 4: thisMonth, 5: ever, 6: thisVisit };

export function isDue(
  periods: Periods,
  value: number,
  last: string | null | undefined,
  time: VisitTime,
): boolean {
  const isWithin = periods[value];
  return isWithin !== undefined && !(last && isWithin(last, time));
}
