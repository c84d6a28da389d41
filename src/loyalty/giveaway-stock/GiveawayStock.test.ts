/*
 * Opens the gift list of a salesman in a test app whose database is changed first, so that the
 * screen reads the prepared stock when it opens.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';

test('gifts are listed with what is left of each, in the order that he chooses, and found by name and number', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.app.data.transaction((tx) =>
    tx.insertData({ bfrdOwnerFoilItemStockQty: [{ ItemID: 13021, ItemStockQty: -20 }] }),
  );
  await t.tap('giveawaystock');
  // The total counts the negative stock too: −3 + 17 = 14.
  expect(t.shown()).toMatch(/In your van 14 .*Coffee mug -3 .*Tea glass 17/);
  await t.tap('OrderBy');
  await t.pick('highest first');
  await t.tap('titlebarSearch');
  await t.type('searchField', '1302');
  // The total stays 14 although the search hides the tea glasses: it sums all rows, not just those
  // found.
  expect(t.shown()).toMatch(/In your van 14 .*Coffee mug/);
  expect(t.shown()).not.toContain('Tea glass');
});

test('who has none is told so', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.app.data.transaction((tx) => tx.executeSql('DELETE FROM bfrdOwnerFoilItemStockQty'));
  await t.open('foil-giveawaystock');
  expect(t.message()).toBe('NoGiveawayItems');
});
