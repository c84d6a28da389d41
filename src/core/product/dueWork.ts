/**
 * How often work is due at a customer, such as a survey each month: settings name the period, and stamps of the customer
 * tell when it was last done.
 */
import type { App } from '../../app.ts';
import { addDays, getDateWeek, toDateTolkaString, toTolkaString } from '../../base/dates.ts';
import type { Customer } from '../../data/tables/customers.ts';

/** What periods are measured by. */
export interface VisitTime {
  now: Date;
  /** When the open visit began, as 17 digits. */
  visitStart: string;
  /** The first day of the week: 0 Sunday to 6 Saturday. */
  startingDay: number;
}

export function visitTime(
  { core, tolka }: App,
  { _LastVisitDate }: Pick<Customer, '_LastVisitDate'>,
): VisitTime {
  const now = core.getDate();
  const visitStart = _LastVisitDate ?? toTolkaString(now);
  return {
    now,
    // The clock went back since he came: any work of the day counts then, rather than none of this visit.
    visitStart: visitStart > toTolkaString(now) ? toDateTolkaString(now) : visitStart,
    startingDay: tolka.getSetting('StartingDayOfWeek', 0),
  };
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

const frequency = { 2: thisVisit, 3: today, 4: thisWeek, 5: thisMonth, 6: thisQuarter, 7: thisYear };

/** Settings number the same few periods in ways of their own. A value without a period asks for nothing. */
const numberings = {
  /** Invoices, orders, receipts and the like. */
  activity: { 3: thisVisit, 4: dayOfVisit },
  returnFromInvoice: { 5: thisVisit, 6: dayOfVisit },
  /** Checks that have a frequency of their own. */
  frequency,
  comprehensiveSurvey: { ...frequency, 8: lastTwoWeeks },
  surveyGroup: { 2: today, 3: thisWeek, 4: thisMonth, 5: ever, 6: thisVisit },
} satisfies Record<string, Readonly<Record<number, Period>>>;
export type Numbering = keyof typeof numberings;

/** Work is due when it has never been done, or not within the period that the setting's value names. */
export function isDue(
  numbering: Numbering,
  value: number,
  last: string | null | undefined,
  time: VisitTime,
): boolean {
  const periods: Readonly<Record<number, Period>> = numberings[numbering];
  const isWithin = periods[value];
  return isWithin !== undefined && !(last && isWithin(last, time));
}
