/** Dates of the demo data count from today, so that the practice company is never stale. */
import { dayNumber, toTolkaString } from '../../src/base/dates.ts';

export interface Days {
  /** A moment of the day that lies so many days ahead (or back), as 17 digits. */
  at(days: number, hour?: number): string;
  /** The day as the number yyyyMMdd. */
  number(days: number): number;
  /** Counts the days since 1970, for what repeats every few days. */
  count(days: number): number;
}

export function daysFrom(today: Date): Days {
  const day = (days: number, hour = 0) =>
    new Date(today.getFullYear(), today.getMonth(), today.getDate() + days, hour);
  return {
    at: (days, hour) => toTolkaString(day(days, hour)),
    number: (days) => dayNumber(day(days)),
    count: (days) =>
      Math.round(Date.UTC(today.getFullYear(), today.getMonth(), today.getDate() + days) / 86_400_000),
  };
}
