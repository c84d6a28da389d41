/*
 * Checks the calendar rules in a November whose weekends are Friday and Saturday. Each case sets
 * the clock, starts the rules with its own settings and holidays, and then asks; the clock comes
 * first, since most answers count from today.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { toDateTolkaString } from '../../base/dates.ts';
import { settings, startRules } from './testRules.ts';

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

/** November 2026 has 30 days, four Fridays and four Saturdays. */
async function on(day: number, rules: Record<string, string | number>, ...holidays: number[]) {
  // Months count from 0, so 10 is November. The afternoon hour proves that a next business day
  // still comes back as midnight.
  vi.setSystemTime(new Date(2026, 10, day, 14, 30));
  const { tolka } = await startRules({
    bfrdSetting: settings({ WeekEnd1: 'Friday', WeekEnd2: 'Saturday', ...rules }),
    bfrdHoliday: holidays.map((holiday) => ({
      HolidayDate: `202611${String(holiday).padStart(2, '0')}000000000`,
    })),
  });
  return tolka;
}
const november = (day: number) => new Date(2026, 10, day);
const daysOf = (dates: Date[]) => dates.map((date) => Number(toDateTolkaString(date).slice(6)));

const OFF = { CanWorkInWeekEnds: 0, CanWorkInHolyDays: 0 };
const WORKED = { CanWorkInWeekEnds: 1, CanWorkInHolyDays: 1 };
const FRIDAY = 6;
const HOLIDAY = 11;

// With all days off, 30 - 8 weekend days - 1 holiday = 21, and up to the 12th 12 - 2 - 1 = 9.
// Missing settings count as worked. Skipping ignores them, so the second list never changes.
test.each([
  ['off', OFF, [true, true, false], [true, true, false], 21, 9],
  ['worked', WORKED, [false, false, false], [true, true, false], 30, 12],
  ['not decided', {}, [false, false, false], [true, true, false], 30, 12],
  ['in part', { ...OFF, CanWorkInHolyDays: 1 }, [true, false, false], [true, true, false], 22, 10],
])('days off that are %s', async (_, rules, isOff, isSkipped, inMonth, tillToday) => {
  const tolka = await on(12, rules, HOLIDAY);
  const days = [FRIDAY, HOLIDAY, 12].map(november);
  expect(days.map((day) => tolka.isHoliday(day))).toEqual(isOff);
  expect(days.map((day) => tolka.isHolidayForSkipDays(day))).toEqual(isSkipped);
  expect([tolka.GetWorkingDaysInMonth(), tolka.GetWorkingDaysTillToday()]).toEqual([inMonth, tillToday]);
});

// A weekend is passed over even when it is worked, but a worked holiday, here the 15th, is a
// business day.
test.each([
  ['before a holiday and a weekend', 11, OFF, [12], 15],
  ['before a weekend that is worked', 12, WORKED, [15], 15],
  ['in the week', 9, OFF, [], 10],
])('the next business day %s', async (_, today, rules, holidays, next) => {
  expect((await on(today, rules, ...holidays)).GetNextBusinessDay()).toEqual(november(next));
});

// When today is off, the list runs on to the eve of the next business day: from Friday the 13th to
// the 14th.
test.each([
  ['from last Thursday to Sunday', 15, 12, [13, 14]],
  ['from today, a Friday', 13, 13, [13, 14]],
  ['from a day that lies ahead', 15, 20, []],
])('days off %s', async (_, today, from, off) => {
  const tolka = await on(today, WORKED);
  expect(daysOf(tolka.GetNonWorkingDaysInPeriodData(november(from)))).toEqual(off);
});

test('days off are counted between two days, whatever their hours', async () => {
  const tolka = await on(1, OFF, 9);
  // The 6th, 7th, 9th and 13th: both ends count.
  expect(tolka.GetNonWorkingDaysInPeriod(new Date(2026, 10, 6, 18), new Date(2026, 10, 13, 8))).toBe(4);
  expect(tolka.GetNonWorkingDaysInPeriod(november(13), november(6))).toBe(0);
  expect([tolka.GetDaysInMonth(2, 2028), tolka.GetDaysInMonth(12, 2026)]).toEqual([29, 31]);
});
