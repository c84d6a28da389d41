/*
 * Checks the sums of workTimes and the clamping of minutesBetween. A day is written as short text,
 * which logOf turns into log steps with action numbers and date strings; a present moment is
 * passed only where a journey still runs.
 */
import { expect, test } from 'vitest';
import { toTolkaDate } from '../base/dates.ts';
import { minutesBetween, workTimes } from './workTimes.ts';

/**
 * "08:50" becomes 20270102085030000. All times end alike, so the ending cancels out in every
 * difference.
 */
const at = (time: string, day = '20270102') => `${day}${time.replace(':', '')}30000`;

const ACTIONS = { start: 11, visit: 13, exit: 28, end: 33 };
/** "start 08:50, end 17:10" */
const logOf = (day: string) =>
  day.split(', ').map((step) => {
    const [action, time] = step.split(' ') as [keyof typeof ACTIONS, string];
    return { HHActionID: ACTIONS[action], HHLogDate: at(time) };
  });

// In the fifth row 120 minutes have passed since 08:00, and the visits took 30 and 10, which
// leaves 80. In the last one the visit took 10 minutes and the work 5: the difference of -5 is
// raised to 0.
test.each<[log: string, now: string | undefined, working: number, travelling: number]>([
  ['start 08:50, end 17:10', undefined, 500, 500],
  ['start 08:50, end 09:10, start 10:55, end 11:05', undefined, 30, 30],
  ['start 08:00, visit 08:20, exit 08:50, end 09:00', undefined, 60, 30],
  ['start 08:00, end 09:00, start 10:00', '12:15', 195, 195],
  ['start 08:00, visit 08:30, exit 09:00, visit 09:10, exit 09:20', '10:00', 120, 80],
  ['start 08:00, visit 08:30', '09:00', 60, 30],
  // A journey and its visit that went on past midnight, and one whose end was lost.
  ['exit 00:10, end 00:30', undefined, 30, 20],
  ['start 08:00, start 10:00, end 11:00', undefined, 60, 60],
  // A visit that was open before the journey.
  ['visit 08:00, start 08:05, exit 08:10', '08:10', 5, 0],
])('a day of %s, until %s: %i minutes of work, %i of them on the road', (log, now, working, travelling) => {
  expect(workTimes(logOf(log), toTolkaDate(now && at(now)))).toEqual({ working, travelling });
});

// With a present moment, a log without a start gives nothing, even if a visit is open.
test('there are no times before the first journey of a day', () => {
  expect(workTimes([])).toBeUndefined();
  expect(workTimes(logOf('visit 08:00'), toTolkaDate(at('09:00')))).toBeUndefined();
});

// From 00:12 back to 00:10 would be -2 minutes, which counts as 0.
test.each([
  ['23:50', 20, '20270101'],
  ['00:10', 0, '20270102'],
  ['00:12', 0, '20270102'], // the clock was set back
])('at 00:10 a visit since %s has lasted %i minutes', (begin, minutes, day) => {
  expect(minutesBetween(at(begin, day), at('00:10'))).toBe(minutes);
});
