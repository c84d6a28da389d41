/*
 * Runs isDue through the period tables with one fixed clock, so that no result depends on the day
 * the tests run. Each row names a table, a setting's value, the last time and the first day of the
 * week, and the single test body adds the shared now and visit start.
 */
import { expect, test } from 'vitest';
import { ACTIVITY, COMPREHENSIVE_SURVEY, FREQUENCY, isDue, SURVEY_GROUP } from './periods.ts';

/** A Monday, in the first quarter. */
const now = new Date(2026, 2, 2, 15);
const visitStart = '20260302093000000';
/**
 * Eight digits of day, two of hour and seven zeros make the 17 that visitStart has, so both
 * compare as text. The default hour, 10, lies after the visit's start at 09:30.
 */
const at = (day: string, hour = '10') => `${day}${hour}0000000`;

// The week rows turn on now being Monday 2 March: a week from Sunday began on the 1st, one from
// Saturday on 28 February, one from Monday only today. Fourteen days back is 16 February, which
// still counts as within.
test.each([
  ['never done', FREQUENCY, 2, null, 0, true],
  ['never done, never asked', FREQUENCY, 1, null, 0, false],
  ['done before this visit', FREQUENCY, 2, at('20260302', '09'), 0, true],
  ['done in this visit', FREQUENCY, 2, at('20260302'), 0, false],
  ['today, yesterday', FREQUENCY, 3, at('20260301'), 0, true],
  ['today, this morning', FREQUENCY, 3, at('20260302', '06'), 0, false],
  ['week from Sunday, on Sunday', FREQUENCY, 4, at('20260301'), 0, false],
  ['week from Sunday, on Saturday', FREQUENCY, 4, at('20260228'), 0, true],
  ['week from Saturday, on Saturday', FREQUENCY, 4, at('20260228'), 6, false],
  ['week from Monday, on Sunday', FREQUENCY, 4, at('20260301'), 1, true],
  ['month, its first day', FREQUENCY, 5, at('20260301'), 0, false],
  ['month, last year', FREQUENCY, 5, at('20250302'), 0, true],
  ['quarter, January', FREQUENCY, 6, at('20260105'), 0, false],
  ['quarter, last year', FREQUENCY, 6, at('20250302'), 0, true],
  ['year, January', FREQUENCY, 7, at('20260101'), 0, false],
  ['year, December', FREQUENCY, 7, at('20251231'), 0, true],
  ['two weeks, 14 days ago', COMPREHENSIVE_SURVEY, 8, at('20260216'), 0, false],
  ['two weeks, 15 days ago', COMPREHENSIVE_SURVEY, 8, at('20260215'), 0, true],
  ['each visit, earlier today', ACTIVITY, 3, at('20260302', '08'), 0, true],
  ['day of the visit, earlier today', ACTIVITY, 4, at('20260302', '08'), 0, false],
  ['survey, once', SURVEY_GROUP, 5, at('20200101'), 0, false],
  ['survey, daily', SURVEY_GROUP, 2, at('20260301'), 0, true],
])('%s', (_, periods, value, last, startingDay, expected) => {
  expect(isDue(periods, value, last, { now, visitStart, startingDay })).toBe(expected);
});
