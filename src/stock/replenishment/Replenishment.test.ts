/*
 * Runs the replenishment screen against a test database, from the proposed quantities through
 * changes by keys to a restart that must keep them.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';

test('what the van lacks is proposed item by item, and changed by keys', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.app.data.transaction(async (tx) => {
    await tx.executeSql('DELETE FROM bfrdOwnerItemQty WHERE ItemID NOT IN (1013, 1033, 4082)');
    await tx.executeSql(
      'UPDATE bfrdOwnerItemQty SET OwnerItemQty = 99 WHERE ItemID = 4082 AND ItemStatusID = 0',
    );
    // The query starts from stock rows, so a sold-out item needs a row with 0 to be proposed, here
    // with the full 100.
    const soldOut = { ItemID: 5071, ItemStatusID: 0, ItemBatch: '0', OwnerItemQty: 0, OwnerItemCWQty: 0 };
    await tx.insertData({ bfrdOwnerItemQty: [soldOut] });
  });
  await t.open('store-replenishment');
  const wanted = () =>
    (t.app.core.activePanel as unknown as { rows: { ItemID: number; ItemQty: number }[] }).rows.map(
      ({ ItemID, ItemQty }) => [ItemID, ItemQty],
    );
  // The van has enough of the juice. Nobody sells the peas that are damaged.
  expect(wanted()).toEqual([
    [1013, 62],
    [4082, 1],
    [5071, 100],
  ]);
  await t.tap('ItemQtyAdd', 'Still water 600 ml');
  await t.tap('ItemQtyMinus', 'Green peas 400 g');
  // The first tap brought 1 down to 0; this one would give -1, which is refused, so 0 stands until
  // 7 is typed.
  await t.tap('ItemQtyMinus', 'Green peas 400 g');
  await t.tap('item', 'Green peas 400 g');
  await t.tap('unit1');
  await t.tap('7');
  await t.tap('ok');
  // He thinks it through in the evening, and the app may be killed meanwhile.
  await t.restart();
  await t.signIn('sami');
  expect(wanted()).toEqual([
    [1013, 63],
    [4082, 7],
    [5071, 100],
  ]);
  await t.tap('Confirm');
  expect(t.shown()).not.toContain('For tomorrow');
});
