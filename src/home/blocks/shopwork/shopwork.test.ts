/*
 * Checks that work missing from the menu is offered in the shop, and that the shelf share changes
 * from due to the day it was last measured.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';

test('what the menu lacks can be done from home, which tells until when the shares of the shelves are due', async () => {
  const t = await startTestApp({
    user: 'maya',
    settings: { ShareOfShelfFrequencyRestriction: 4 },
  });
  await t.visitCustomer();
  expect(t.shown()).toContain('Share of shelf due this week Rate my work');
  // A measurement from the day before satisfies the weekly rule set above, so the note gives way
  // to the day.
  await t.app.data.transaction((tx) =>
    tx.executeSql("UPDATE bfrdCustomer SET LastShareOfShelf = '20260301100000000'"),
  );
  await t.wait(60_000);
  expect(t.shown()).toContain('Share of shelf Yesterday');
  await t.tap('SOS');
  expect(t.message()).toBe('NoLocations');
});
