import { expect, test } from 'vitest';
import { toTolkaString } from '../../base/dates.ts';
import type { Scope, SynchSchedule } from '../tables/sync.ts';
import { nextRun } from './schedule.ts';

const [SYNC, UPLOAD, WITH_MEDIA, WITH_PICTURES] = [1, 2, 3, 4] as const;

/** By its hour; Monday is 2 March 2026. */
const at = (hour: number, day = 2): Date => new Date(2026, 2, day, hour);
const entry = (hour: number, SynchScopeID: Scope = UPLOAD): SynchSchedule => ({
  ScheduleSynchID: hour,
  SynchScopeID,
  SynchTime: toTolkaString(new Date(2000, 0, 1, hour)),
  SynchScopeDescLan1: null,
  SyncViolationModeID: null,
});
const morningAndAfternoon = [entry(8), entry(14)];

test.each([
  ['the next one of today', morningAndAfternoon, at(8), at(10), 14, at(14)],
  ['the first one of tomorrow', morningAndAfternoon, at(14), at(15), 8, at(8, 3)],
  ['one that was missed is due since its time', morningAndAfternoon, at(8), at(15), 14, at(14)],
  ['one that was missed for days is due once', morningAndAfternoon, at(8, 1), at(10, 4), 14, at(14, 1)],
  [
    'of several that are due, the one that does most',
    [entry(8), entry(9, WITH_PICTURES), entry(10, WITH_MEDIA), entry(11, SYNC)],
    at(7),
    at(12),
    10,
    at(10),
  ],
  [
    'the earliest, not the one that does most, when none is due',
    [entry(14, SYNC), entry(9)],
    at(8),
    at(8),
    9,
    at(9),
  ],
] as const)('%s', (_, entries, last, now, hour, time) => {
  expect(nextRun(entries, last, now)).toEqual({
    entry: entries.find(({ ScheduleSynchID }) => ScheduleSynchID === hour),
    time,
  });
});

test('days off are left out, and a calendar of nothing but days off has no next one', () => {
  const isTuesday = (day: Date): boolean => day.getDay() === 2;
  expect(nextRun([entry(8)], at(8), at(9), isTuesday)?.time).toEqual(at(8, 4));
  expect(nextRun([entry(8)], at(8), at(9), () => true)).toBeUndefined();
  expect(nextRun([], at(8), at(9))).toBeUndefined();
});
