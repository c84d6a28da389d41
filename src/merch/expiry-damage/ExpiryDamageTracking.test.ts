/*
 * Plays two whole checks through the running app, by key names and shown text, down to the
 * database rows and what the company receives. The steps of a test build on each other: each tap
 * needs the page or keypad that the one before has left open.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';

const WATER = 'Still water 600 ml';
const MILK = 'Fresh milk 1 L';

/**
 * The visit comes first, as the saved rows carry the customer being visited.
 */
async function inShop(): Promise<TestApp> {
  const t = await startTestApp({ user: 'maya' });
  await t.visitCustomer();
  await t.open('merch-expirydamagetracking');
  return t;
}

/** Chooses a day of March 2026, and types what is good and what is damaged. */
async function enterDate(t: TestApp, day: number, good: string, damaged = ''): Promise<void> {
  // Expects the date picker to be open already, which is so for an item without dates or after
  // `addButton`. `field1` moves from the good to the damaged amount.
  await t.tap(`d_${day}`);
  await t.tap('Ok');
  for (const digit of good) await t.tap(digit);
  if (damaged) await t.tap('field1');
  for (const digit of damaged) await t.tap(digit);
  await t.tap('ok');
}

test('what a merchandiser finds offline reaches the company, with what she has packed anew', async () => {
  const t = await inShop();
  t.isOnline = false;
  await t.type('searchtext', WATER);
  await t.tap('item', WATER);
  await enterDate(t, 20, '24', '4');
  await t.tap('addButton');
  await enterDate(t, 9, '6', '3');
  await t.tap('addButton');
  // A date with nothing good or damaged. It stays with the item but is left out of `found`, so
  // only two detail rows are uploaded.
  await enterDate(t, 30, '0');
  await t.restart();
  await t.signIn('maya');

  await t.tap('Next');
  await t.tap('item', WATER);
  // 4 and 3 are damaged, 7 in all, so 8 is refused. The 5 typed after the message replaces it.
  await t.tap('8');
  await t.tap('ok');
  expect(t.message()).toBe('InvalidRepackQty');
  await t.tap('ok');
  await t.tap('5');
  await t.tap('ok');
  await t.tap('nextExpiryRepackButton');
  expect(t.shown()).toMatch(/Good 2 pk 6 pc Damaged 7 pc Packed anew 5 pc/);
  // A look at its dates leads back here.
  await t.tap('item', WATER);
  await t.tap('confirmExpiryItemButton');
  await t.tap('confirmExpiryButton');
  await t.tap('yes');
  // Still offline: the check is saved on the device, and the company has nothing yet.
  expect(await t.company.uploaded('bfruItemExpiryTrackHeader')).toEqual([]);
  await t.open('merch-viewmerch');
  expect(t.shown()).toContain('Dates and damage 1 item');
  await t.tap('View');
  expect(t.shown()).toMatch(/600 ml 09\/03\/2026 Good 6 pc Damaged 3 pc Packed anew 3 pc/);
  await t.tap('backButton');
  await t.tap('backButton');

  t.isOnline = true;
  await t.run(() => t.app.sync.fullSync());
  // One check has taken number 1, so the series stands at 2.
  const [series] = await t.rows("SELECT CurrentSerial FROM bfrdOwnerVou WHERE VouTypeCode = 'EXPIRYDAMAGE'");
  expect(series).toEqual({ CurrentSerial: 2 });
  const CustomerID = t.app.core.getIntSetting('VisitCustomerID', 0);
  const document = { ExpiryTrackTypeID: 43, ExpiryTrackNumber: 'EXP00001', CustomerID };
  expect(await t.company.uploaded('bfruItemExpiryTrackHeader')).toMatchObject([
    { ...document, HasPhotos: 0 },
  ]);
  // The 5 packed anew are shared out from the earliest date: 9 March takes 3, all its damage, and
  // 20 March the remaining 2 of its 4.
  expect(await t.company.uploaded('bfruItemExpiryTrackDetail')).toMatchObject([
    { ...document, ItemValidQty: 6, ItemDamagedQty: 3, ItemRepackedQty: 3 },
    { ...document, ItemValidQty: 24, ItemDamagedQty: 4, ItemRepackedQty: 2 },
  ]);
  expect(await t.rows('SELECT HHLogTransNumber FROM bfruHHUserLog WHERE HHActionID = 93')).toEqual([
    { HHLogTransNumber: 'EXP00001' },
  ]);
  expect(await t.rows('SELECT CustomerID FROM bfrdCustomer WHERE _LastExpiryDate IS NOT NULL')).toEqual([
    { CustomerID },
  ]);
});

test('an item has a day once, and nothing is packed anew that turns out to be sound', async () => {
  const t = await inShop();
  // Leaving asks first even though nothing is entered yet; `no` stays on the screen.
  await t.tap('backButton');
  expect(t.message()).toBe('CancelExpiryDamage');
  await t.tap('no');
  const [milk] = await t.rows('SELECT ItemUnitBarcode2 FROM bfrdItem WHERE ItemNameLan1 = ?', MILK);
  await t.scan(String(milk!.ItemUnitBarcode2));
  await t.tap('d_20');
  await t.tap('Ok');
  for (const key of ['5', 'field1', '2']) await t.tap(key);
  // The next scan takes what is typed, and leads on from here.
  const [water] = await t.rows('SELECT ItemUnitBarcode1 FROM bfrdItem WHERE ItemNameLan1 = ?', WATER);
  await t.scan(String(water!.ItemUnitBarcode1));
  expect(t.shown()).toMatch(/^Expires/);
  // Scanned while the picker still asks for a date of the water: the picker goes, and the milk
  // shows the amounts that were typed before the first scan.
  await t.scan(String(milk!.ItemUnitBarcode2));
  expect(t.shown()).toMatch(/20\/03\/2026 Good 5 pc Damaged 2 pc/);
  await t.tap('addButton');
  await t.tap('d_20');
  await t.tap('Ok');
  expect(t.message()).toBe('DuplicateExpiryDate');
  await t.tap('ok');
  await t.tap('confirmExpiryItemButton');
  await t.tap('Next');
  await t.tap('item', MILK);
  await t.tap('2');
  await t.tap('ok');
  await t.tap('backButton');

  await t.tap('item', MILK);
  // Corrects the damage from 2 to 1 after 2 were packed anew. The old amount is not lowered with
  // it, so going on from the repack page is refused until it is typed again.
  await t.tap('goods', '20/03/2026');
  await t.tap('field1');
  await t.tap('1');
  await t.tap('ok');
  await t.tap('confirmExpiryItemButton');
  await t.tap('Next');
  await t.tap('nextExpiryRepackButton');
  expect(t.message()).toBe('InvalidRepackQty');
  await t.tap('ok');
  await t.tap('item', MILK);
  await t.tap('1');
  await t.tap('ok');
  await t.tap('nextExpiryRepackButton');
  expect(t.shown()).toContain('Save');
});
