/*
 * Pins down the date helpers: the 17-digit texts and their way back, daily time windows, calendar
 * arithmetic, and the patterns for print and e-invoices. Dates are built in local time, so the
 * expectations hold in whatever time zone the tests run.
 */
import { describe, expect, test } from 'vitest';
import * as dates from './dates.ts';

/**
 * Months count from 0, so this is 5 March. The one-digit parts show where zeros are padded.
 */
const morning = new Date(2025, 2, 5, 9, 7, 3, 7);

describe('17-digit texts', () => {
  test.each([
    [new Date(2025, 0, 1), '20250101000000000'],
    [new Date(2025, 11, 31, 23, 59, 59, 999), '20251231235959999'],
    [morning, '20250305090703007'],
  ])('%s is %s and back', (date, text) => {
    expect(dates.toTolkaString(date)).toBe(text);
    expect(dates.toTolkaDate(text)).toEqual(date);
  });

  // 30 February and month 13 have the right length, but a Date would silently roll them over, so
  // they must be refused.
  test.each([
    '',
    null,
    undefined,
    '20250305',
    '20250230120000000',
    '20251305120000000',
    '2025-03-05T09:07:03',
  ])('%j is no date', (text) => expect(dates.toTolkaDate(text)).toBeUndefined());
});

// Only the time of the limits counts, and both ends are inside. A start later than the end spans
// midnight: 22:00 to 06:00 holds 23:59:59 and 00:00:00.
test.each([
  ['19000101080000000', '19000101170000000', ['08:00:00', '12:30:00', '17:00:00'], ['07:59:59', '17:00:01']],
  [
    '19000101220000000',
    '19000101060000000',
    ['22:00:00', '23:59:59', '00:00:00', '06:00:00'],
    ['06:00:01', '21:00:00'],
  ],
  ['19000101000000000', '19000101235959000', ['00:00:00', '23:59:59.999'], []],
  [null, '19000101060000000', ['05:00:00'], ['07:00:00']],
])('the window from %s to %s', (start, end, inside, outside) => {
  const isInside = (time: string) => dates.TimeBetween(new Date(`2025-03-05T${time}`), start, end);
  expect([inside.map(isInside), outside.map(isInside)]).toEqual([
    inside.map(() => true),
    outside.map(() => false),
  ]);
});

test('days are counted on the calendar', () => {
  const late = new Date(2025, 2, 1, 23, 59);
  expect(dates.addDays(late, -1)).toEqual(new Date(2025, 1, 28, 23, 59));
  // Two minutes apart, yet one day, because midnight lies between them.
  expect(dates.diffDays(new Date(2025, 2, 2, 0, 1), late)).toBe(1);
  expect(dates.diffDays(new Date(2024, 11, 31), new Date(2025, 11, 31))).toBe(-365);
  expect(dates.toTolkaString(dates.getEndOfDayDate(late))).toBe('20250301235959999');
});

test.each([
  [0, new Date(2025, 2, 2)],
  [3, new Date(2025, 2, 5)],
  [6, new Date(2025, 2, 1)],
])('a week that begins on weekday %i', (startingDay, first) => {
  expect(dates.getDateWeek(morning, startingDay)).toEqual(first); // a Wednesday
});

// Here HH is not padded, and a repeated part is not filled in again as a whole: the second yyyy
// gives 25yy.
test.each([
  ['dd/MM/yyyy hh:mm tt', '05/03/2025 09:07 AM'],
  ['HH:mm', '9:07'],
  ['d/M/yy HH-HH', '5/3/25 9-9H'],
  ['yyyy yyyy', '2025 25yy'],
])('print pattern %s', (pattern, text) => {
  expect(dates.getDateFormat(morning, pattern)).toBe(text);
});

// Here HH is padded, while yy turns 2005 into a bare 5.
test.each([
  ['yyyy-MM-ddTHH:mm:ss', morning, '2025-03-05T09:07:03'],
  ['h:m t', new Date(2025, 2, 5, 0, 5), '12:5 A'],
  ['hh tt yy', new Date(2005, 2, 5, 13), '01 PM 5'],
])('e-invoice pattern %s', (pattern, date, text) => {
  expect(dates.toWinDateFormat(date, pattern)).toBe(text);
});

test('labels take dates, their texts, or nothing', () => {
  expect(dates.toDMYString('20250305090703007')).toBe('05/03/2025');
  expect(dates.toYMDHMSString(morning)).toBe('2025/03/05 09:07:03');
  expect(dates.toYMDString(null)).toBe('');
  expect(dates.toSqlDateFormat('20250305090703007')).toBe('2025-03-05T09:07:03.007');
  // Fractions of a second are dropped, and without minutes in the pattern the seconds run past 59.
  expect(dates.toTimeFormat(65.9, 'i:s')).toBe('01:05');
  expect(dates.toTimeFormat(65, 's')).toBe('65');
});
