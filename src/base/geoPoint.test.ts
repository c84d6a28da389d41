/*
 * Holds `getDistance` to no distance, a short one and the longest.
 */
import { expect, test } from 'vitest';
import { getDistance } from './geoPoint.ts';

test('distances', () => {
  expect(getDistance(31.9539, 35.9106, 31.9539, 35.9106)).toBe(0);
  expect(getDistance(31.9539, 35.9106, 31.9539, 35.9116)).toBeCloseTo(94.3, 0);
  // Opposite points: the cosine is -1, the arc 180 degrees.
  expect(getDistance(0, 0, 0, 180)).toBeCloseTo(180 * 60 * 1.1515 * 1609.344, 3);
});
