import { expect, test } from 'vitest';
import { startTestApp } from '../../tests/app.ts';

test('home names the next step of the level and what the company does not have yet', async () => {
  const t = await startTestApp({ user: 'sami' });
  const { data, menu } = t.app;
  expect(t.shown()).toContain('Everything is sent');
  expect(t.shown()).toMatch(/Start the journey$/);

  await data.transaction((tx) =>
    tx.executeSql("INSERT INTO bfruReceiptHeader (ReceiptType, ReceiptNumber) VALUES (1, 'R1')"),
  );
  await menu.setMenu(2);
  await t.wait(0);
  expect(t.shown()).toContain('Waiting to be sent: 1');
  expect(t.shown()).toMatch(/Customers$/);
});

test('more operations than two rows of tiles hold are in the menu', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.app.data.transaction(async (tx) => {
    await tx.executeSql('UPDATE bfrdHHUserMenu SET ParentMenuId = 0 WHERE MenuLevel = 1');
    await t.app.menu.refreshMenu(tx);
  });
  await t.tap('allEntries');
  expect(t.shown()).toContain('Close the day');
});

test('a folder among the tiles opens in the menu', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.tap('stock');
  expect(t.shown()).toContain('My stock');
});
