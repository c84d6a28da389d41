/*
 * Checks when work at a customer is due again, for the different numberings of periods. Each case
 * gives a setting's value and the stamp of the last time, and `isDue` compares them with a fixed
 * clock and visit, so no rules or database are started.
 */
import { expect, test } from 'vitest';
import { isDue } from './dueWork.ts';

/** A Monday, in the first quarter. */
const now = new Date(2026, 2, 2, 15);
/**
 * Half past nine on the same day, so that stamps of 09 and 10 o'clock fall on either side of the
 * visit's start.
 */
const visitStart = '20260302093000000';
const at = (day: string, hour = '10') => `${day}${hour}0000000`;

// The same value can mean different periods: 3 is today under `frequency` but this visit under
// `activity`. Two weeks reach back to 2 March - 14 days = 16 February, which is still within,
// while the 15th makes the work due. A value without a period, like 1, is never due.
test.each<[string, Parameters<typeof isDue>[0], number, string | null, number, boolean]>([
  ['never done', 'frequency', 2, null, 0, true],
  ['never done, never asked', 'frequency', 1, null, 0, false],
  ['done before this visit', 'frequency', 2, at('20260302', '09'), 0, true],
  ['done in this visit', 'frequency', 2, at('20260302'), 0, false],
  ['today, yesterday', 'frequency', 3, at('20260301'), 0, true],
  ['today, this morning', 'frequency', 3, at('20260302', '06'), 0, false],
  ['week from Sunday, on Sunday', 'frequency', 4, at('20260301'), 0, false],
  ['week from Sunday, on Saturday', 'frequency', 4, at('20260228'), 0, true],
  ['week from Saturday, on Saturday', 'frequency', 4, at('20260228'), 6, false],
  ['week from Monday, on Sunday', 'frequency', 4, at('20260301'), 1, true],
  ['month, its first day', 'frequency', 5, at('20260301'), 0, false],
  ['month, last year', 'frequency', 5, at('20250302'), 0, true],
  ['quarter, January', 'frequency', 6, at('20260105'), 0, false],
  ['quarter, last year', 'frequency', 6, at('20250302'), 0, true],
  ['year, January', 'frequency', 7, at('20260101'), 0, false],
  ['year, December', 'frequency', 7, at('20251231'), 0, true],
  ['two weeks, 14 days ago', 'comprehensiveSurvey', 8, at('20260216'), 0, false],
  ['two weeks, 15 days ago', 'comprehensiveSurvey', 8, at('20260215'), 0, true],
  ['each visit, earlier today', 'activity', 3, at('20260302', '08'), 0, true],
  ['day of the visit, earlier today', 'activity', 4, at('20260302', '08'), 0, false],
  ['survey, once', 'surveyGroup', 5, at('20200101'), 0, false],
  ['survey, daily', 'surveyGroup', 2, at('20260301'), 0, true],
])('%s', (_, numbering, value, last, startingDay, expected) => {
  expect(isDue(numbering, value, last, { now, visitStart, startingDay })).toBe(expected);
});
