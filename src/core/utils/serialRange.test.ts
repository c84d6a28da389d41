/*
 * Checks how two serials expand into a list, the first alone, or undefined.
 */
import { expect, test } from 'vitest';
import { serialRange } from './serialRange.ts';

// Counting begins where the texts differ: SN10A and SN12A leave 0 and 2 with the same ending A.
// The rows of 19 digits exceed what a JavaScript number holds exactly.
test.each<[from: string, to: string, string[] | undefined]>([
  ['SN0009', 'SN0011', ['SN0009', 'SN0010', 'SN0011']],
  ['SN10A', 'SN12A', ['SN10A', 'SN11A', 'SN12A']],
  ['SN10A', 'SN12B', ['SN10A']],
  ['A1', 'A10', ['A1']],
  ['A1', '', ['A1']],
  ['X5', 'X5', ['X5']],
  ['AB', 'CD', ['AB']],
  ['', 'X5', []],
  ['B9', 'B2', undefined],
  ['00000', '10001', undefined],
  ['9999999999999999998', '9999999999999999999', ['9999999999999999998', '9999999999999999999']],
  ['0999999999999999999', '1000000000000000000', ['0999999999999999999', '1000000000000000000']],
  ['x'.repeat(31), '', []],
])('%s to %s', (from, to, serials) => {
  expect(serialRange(from, to)).toEqual(serials);
});

test('the longest range has ten thousand and one serials', () => {
  expect(serialRange('00000', '10000')).toHaveLength(10_001);
});
