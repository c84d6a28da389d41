/**
 * The company's calendar: two weekdays off and its holidays. Its settings may say that either are worked all the same;
 * what is counted in business days skips them even then.
 */
import type { App } from '../../app.ts';
import { addDays, dayNumber, diffDays, getDateMonth, toToday } from '../../base/dates.ts';

const WEEKDAYS = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];

export const isWeekEnd = ({ tolka }: App, date: Date): boolean =>
  ['WeekEnd1', 'WeekEnd2'].some((setting) => tolka.getSetting(setting, '') === WEEKDAYS[date.getDay()]);

const isListed = ({ tolka }: App, date: Date): boolean =>
  tolka.holidays.some(({ HolidayDate }) => HolidayDate === dayNumber(date));

/** Nobody works on that day. */
export const isHoliday = (app: App, date: Date): boolean =>
  (app.tolka.getSetting('CanWorkInWeekEnds', 1) === 0 && isWeekEnd(app, date)) ||
  (app.tolka.getSetting('CanWorkInHolyDays', 1) === 0 && isListed(app, date));

/** The calendar has the day off, whether it is worked or not. */
export const isHolidayForSkipDays = (app: App, date: Date): boolean =>
  isWeekEnd(app, date) || isListed(app, date);

const isNoBusinessDay = (app: App, date: Date): boolean => isHoliday(app, date) || isWeekEnd(app, date);

/** The days of a month from 1 to 12. */
export const getDaysInMonth = (month: number, year: number): number => new Date(year, month, 0).getDate();

const workingDaysUntil = (app: App, day: Date): number =>
  daysFrom(getDateMonth(day), day).filter((one) => !isHoliday(app, one)).length;

export const getWorkingDaysTillToday = (app: App): number => workingDaysUntil(app, app.core.getDate());

export function getWorkingDaysInMonth(app: App): number {
  const now = app.core.getDate();
  return workingDaysUntil(app, new Date(now.getFullYear(), now.getMonth() + 1, 0));
}

export function getNextBusinessDay(app: App): Date {
  const today = app.utils.getToday();
  let days = 1;
  while (isNoBusinessDay(app, addDays(today, days))) days++;
  return addDays(today, days);
}

export const getNonWorkingDays = (app: App, from: Date, to: Date): Date[] =>
  daysFrom(from, to).filter((day) => isNoBusinessDay(app, day));

/** So many days later, at the same time, where days off do not count. */
export function addWorkingDays(app: App, from: Date, days: number): Date {
  let until = addDays(from, days);
  for (;;) {
    const later = addDays(from, days + getNonWorkingDays(app, from, until).length);
    if (later.getTime() === until.getTime()) return until;
    until = later;
  }
}

/** The days off up to today; when today is off, also those that follow it without a business day in between. */
export function getNonWorkingDaysTillBusiness(app: App, from: Date): Date[] {
  const today = app.utils.getToday();
  const last = isNoBusinessDay(app, today) ? addDays(getNextBusinessDay(app), -1) : today;
  return getNonWorkingDays(app, from, last);
}

/** The days from one to another, both included; none when the first lies behind the last. */
const daysFrom = (first: Date, last: Date): Date[] =>
  Array.from({ length: Math.max(0, diffDays(last, first) + 1) }, (_, days) => addDays(toToday(first), days));
