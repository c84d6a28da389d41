/*
 * Checks how shares of 1 add up to a percentage, and which colour the total gets.
 */
import { expect, test } from 'vitest';
import { scoreColor } from '../../../ui/figures/scoreState.ts';
import { scoreOf } from './scoreSum.ts';

// The colour changes just above a limit: 50 is still red and 80 still orange. A share may also
// come as text, like '0.3'.
test.each([
  [[0.2, 0.3, 0.005], 50.5, 'orange'],
  [[0.2, '0.3'], 50, 'red'],
  [[0.1, 0.7], 80, 'orange'],
  [[0.801], 80.1, '#3cb878'],
  [[], 0, 'red'],
])('elements worth %j come to %d %%, %s', (values, total, color) => {
  const score = scoreOf(values.map((ScoreValue) => ({ ScoreValue })));
  expect([score.total, scoreColor(score.total)]).toEqual([total, color]);
});
