/*
 * Builds limits from made-up parameters and runs values through `allow`, which hands back an
 * accepted value and gives undefined for a refused one.
 */
import { expect, test } from 'vitest';
import type { ACParameter } from '../../data/tables/accessCards.ts';
import { allow, fixedLimits, onlineLimits } from './approvalLimits.ts';

const parameter = (ACParameterMinVal: number | null, ACParameterMaxVal: number | null, ACTransID = 1) =>
  ({ ACParameterMinVal, ACParameterMaxVal, ACTransID, ACParameterType: 'int' }) as ACParameter;

// Operation 11 takes 149.5 although its type is int; 1e9 fails without a maximum, as ten digits do
// not fit into a code. 20.6 is cut to 20, so 21 is refused.
test.each([
  ['fixed', fixedLimits(parameter(1, 500)), [1, 150, 500], [0, 501, 12.5, Number.NaN, undefined]],
  ['online, up to 500', onlineLimits(parameter(0, 500), 2), [0, 500], [-1, 501, 12.5]],
  ['a credit, from 100', onlineLimits(parameter(100, null, 11), 2), [100, 1e6, 149.5], [99, 1e9]],
  [
    'a discount of the item at hand',
    onlineLimits(parameter(1, 500), 2, { MinValue: 0, MaxValue: 20.6 }),
    [20],
    [21],
  ],
])('%s', (_name, limits, allowed, refused) => {
  for (const value of allowed) expect(allow(value, limits), `${value}`).toMatchObject({ value });
  for (const value of refused) expect(allow(value, limits), `${value}`).toBeUndefined();
});
