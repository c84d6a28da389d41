import { expect, test } from 'vitest';
import { startTestApp } from '../../tests/app.ts';

test('home names the next step of the level and what the company does not have yet', async () => {
  const t = await startTestApp({ user: 'sami' });
  const { data, menu } = t.app;
  expect(t.shown()).toContain('All documents are sent');
  expect(t.shown()).toMatch(/Start the journey$/);

  await data.transaction((tx) =>
    tx.executeSql("INSERT INTO bfruReceiptHeader (ReceiptType, ReceiptNumber) VALUES (1, 'R1')"),
  );
  await menu.setMenu(2);
  await t.wait(0);
  expect(t.shown()).toContain('Documents to send: 1');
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

test('whose menu has nothing for the open journey of a colleague is told so, and sees no steps of his own', async () => {
  const t = await startTestApp({ user: 'walid' });
  expect(t.shown()).not.toContain('On the road');
  await t.app.menu.setMenu(2);
  await t.wait(0);
  expect(t.shown()).toContain('Nothing to do for you here');
});
