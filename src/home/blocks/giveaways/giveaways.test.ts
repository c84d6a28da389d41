/*
 * Reads the giveaways on a salesman's home, then empties the stock table and refreshes to see the
 * block disappear.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';

test('who carries giveaways for technicians sees how many are left', async () => {
  const t = await startTestApp({ user: 'omar' });
  expect(t.shown()).toContain('Giveaways 34');
  await t.app.data.transaction((tx) => tx.executeSql('DELETE FROM bfrdOwnerFoilItemStockQty'));
  await t.run(() => t.app.core.getViewController('tolka-home')!.refreshHome!());
  expect(t.shown()).not.toContain('Giveaways');
});
