/*
 * Taps twice on a screen whose clock the test moves, and checks whether `acceptTap` counts the
 * second.
 */
import { expect, test } from 'vitest';
import { acceptTap } from './tapGuard.ts';

const FIRST = new Date(2026, 2, 2, 8, 0);

// 3999 ms are floored to 3 seconds and refused, 4000 make 4; a negative step is a clock set back.
test.each([
  [0, false],
  [3999, false],
  [4000, true],
  [-60_000, true],
])('a tap %i ms after the one before counts: %s', (passed, counts) => {
  let now = FIRST;
  const screen = { lastTapDate: undefined, now: () => now };
  expect(acceptTap(screen)).toBe(true);
  now = new Date(FIRST.getTime() + passed);
  expect(acceptTap(screen)).toBe(counts);
});
