/*
 * Checks directions between two points, with the network and without it.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';

test('the way to a customer; without a network there is none', async () => {
  const t = await startTestApp();
  const [from, to] = [
    { latitude: 24.7, longitude: 46.69 },
    { latitude: 24.745, longitude: 46.64 },
  ];
  const found = await t.app.sync.getDirections(from, to);
  if (!found.ok) throw new Error(found.params[0]);
  expect([found.route[0], found.route.at(-1)]).toEqual([from, to]);
  // The points lie about 7 km apart in a straight line, so any road between them exceeds 5000
  // metres.
  expect(found.metres).toBeGreaterThan(5000);

  t.isOnline = false;
  expect(await t.app.sync.getDirections(from, to)).toEqual({
    ok: false,
    message: 'directionFailed',
    params: ['InvalidConnection'],
  });
});
