/*
 * Puts targets through `targetGauge` and compares the percent, limit, mark and pace that come
 * back, without drawing anything; a second test covers how `readAmount` makes numbers of written
 * amounts.
 */
import { expect, test } from 'vitest';
import { readAmount } from '../../core/utils/numbers.ts';
import { type Target, type TargetGauge, targetGauge } from './targetGauge.ts';

const behind = (by: number) => ({ is: 'behind', by }) as const;

// Rows name only the fields they are about, since `toMatchObject` ignores the others. "Hardly past
// it" comes to 100.5 %: its percent is cut to 100, but the uncut value decides that the target is
// passed. Where a percent of 100 is given, 130 of 100 is not passed, so the pace counts from the
// 68 that are due: ahead by 62.
test.each<[what: string, of: Target, gauge: Partial<TargetGauge> | undefined]>([
  [
    'behind',
    { target: 120_000, reached: 74_300, due: 81_600 },
    { percent: 61, limit: 100, mark: 68, pace: behind(7_300) },
  ],
  [
    'ahead',
    { target: 200, reached: 80, due: 60.5 },
    { percent: 40, limit: 100, mark: 30.25, pace: { is: 'ahead', by: 19.5 } },
  ],
  ['on time', { target: 100, reached: 0.3, due: 0.1 + 0.2 }, { percent: 0, pace: { is: 'onTime', by: 0 } }],
  [
    'behind by less than is shown',
    { target: 30, reached: 0, due: 0.4, decimals: 0 },
    { percent: 0, pace: { is: 'onTime', by: 0 } },
  ],
  ['nearly all', { target: 1_000, reached: 999.99, due: 1_000 }, { percent: 99, mark: 100 }],
  [
    'past the target',
    { target: 100, reached: 130, due: 68 },
    { percent: 130, limit: 130, mark: 68, pace: { is: 'passed', by: 30 } },
  ],
  [
    'hardly past it',
    { target: 200, reached: 201, due: 100 },
    { percent: 100, limit: 100, pace: { is: 'passed', by: 1 } },
  ],
  [
    'past it, where nobody has more than all',
    { target: 100, reached: 130, due: 68, percent: 100 },
    { percent: 100, limit: 100, mark: 68, pace: { is: 'ahead', by: 62 } },
  ],
  [
    'more came back than was sold',
    { target: 100, reached: -5, due: 10 },
    { percent: -5, limit: 100, pace: behind(15) },
  ],
  ['without a pace', { target: 100, reached: 45 }, { percent: 45, limit: 100, reached: 45 }],
  ['without a target', { target: 0, reached: 45, due: 0 }, undefined],
])('%s', (_, of, gauge) => {
  if (gauge) expect(targetGauge(of)).toMatchObject(gauge);
  else expect(targetGauge(of)).toBeUndefined();
});

test('amounts of the company are read with their thousands', () => {
  // Empty text and null both count as 0, and a number stays as it is.
  expect(['1,250.5', '1,234,567', '', null, 12.5].map(readAmount)).toEqual([1250.5, 1_234_567, 0, 0, 12.5]);
});
