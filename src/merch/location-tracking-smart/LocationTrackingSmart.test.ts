/*
 * Plays whole visits of a merchandiser through the running app, by taps and scans, and checks them
 * against the text on the screen and the rows in the database. The tests start from one helper
 * that opens the screen at a customer, and differ in the LocationTrackingScreenMode they set. The
 * quantities hang together: a pack of the water is 12 pieces, and 24 belong on the main shelf and
 * 12 on the stand.
 */
import { expect, test } from 'vitest';
import { dueWork } from '../../../sandbox/demo/visits.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';

const WATER = 'Still water 600 ml';

async function atTheShelves(settings: Record<string, string | number> = {}) {
  // Settings that are passed in come last, so they win over mode 4.
  const t = await startTestApp({ user: 'maya', settings: { LocationTrackingScreenMode: 4, ...settings } });
  await t.visitCustomer(dueWork.locations);
  await t.open('merch-locationtrackingsmart');
  return t;
}

const codeOf = async (t: TestApp, item: string) => {
  const [row] = await t.rows(`SELECT ItemUnitBarcode1 AS code FROM bfrdItem WHERE ItemNameLan1 = '${item}'`);
  return String(row!.code);
};

/** On the keypad of an item, all of it in pieces. */
async function enter(t: TestApp, key: string, item: string, quantity: string) {
  await t.tap(key, item);
  // Sets the second unit to 0 first, so that nothing already there adds to the pieces. The
  // quantity is tapped digit by digit: '12' becomes '1' and '2'.
  for (const pieces of ['unit2', '0', 'unit1', ...quantity]) await t.tap(pieces);
  await t.tap('ok');
}

test('counted, fetched, filled in part, and gone on with after the app was killed', async () => {
  const t = await atTheShelves();
  await t.tap('open', 'Main shelf');
  await enter(t, 'BeforeQty', WATER, '10');
  await t.tap('open', 'Main shelf');
  // The label of the stand opens it, and that of the goods the keypad.
  await t.scan('8800000000035');
  await t.scan(await codeOf(t, WATER));
  for (const key of ['7', 'ok']) await t.tap(key);

  await t.tap('Picking');
  await t.tap('PickedItem');
  // Entered for the item as a whole, the 12 are spread: 9 for the main shelf and 3 for the stand.
  await enter(t, 'GroupPickedQty', WATER, '12');
  await t.tap('pickedFill');
  await enter(t, 'PickedFilledQty', WATER, '6');
  await t.tap('LocationChecked', 'Stand at the till');
  await t.tap('ConfirmFilled');

  await t.restart();
  await t.signIn('maya');
  await t.tap('Picking');
  await t.tap('open', 'Main shelf');
  // Of the 9 fetched for the main shelf 6 were placed, which leaves 3.
  expect(t.shown()).toContain('To fetch 3 pc');
  await t.tap('backButton');
  await t.tap('Confirm');
  await t.tap('yes');
  await t.open('merch-outletquantity');
  // Before is 10 + 7 = 17. The 6 typed and the 3 ticked bring it to 26, and 36 − 17 = 19 were
  // missing.
  expect(t.shown()).toContain('Before 1 pk 5 pc After 2 pk 2 pc Missing 1 pk 7 pc');
});

test('counted by dates, each with its quantity', async () => {
  const t = await atTheShelves({ LocationTrackingScreenMode: 5 });
  await t.tap('open', 'Main shelf');
  await enter(t, 'BeforeQty', WATER, '9');
  await t.tap('NormalQty');
  await t.tap('yes');
  await t.tap('BeforeQty', WATER);
  for (const key of ['addFeature', 'ok', '5', 'ok', 'ok']) await t.tap(key);
  // The 5 entered with a date replace the 9 counted before, and 24 − 5 = 19 are missing.
  expect(t.shown()).toContain('Still water 600 ml Found 5 pc Missing 1 pk 7 pc');
  await t.tap('Confirm');
  await t.tap('yes');
  expect(await t.rows('SELECT ItemQty FROM bfruLocationTrackFillingDateDetail')).toEqual([{ ItemQty: 5 }]);
});

test('a state in place of a count, with the shelves that may be left out listed apart', async () => {
  const t = await atTheShelves({ LocationTrackingScreenMode: 6 });
  expect(t.shown()).not.toContain('Stand at the till');
  await t.tap('open', 'Main shelf');
  await t.tap('Statuses_3', WATER);
  expect(t.shown()).toContain('Still water 600 ml Found 0');
  await t.tap('Statuses_2', WATER);
  await t.tap('ok');
  await t.tap('open', 'Main shelf');
  await t.tap('OptionalTracking');
  await t.tap('open', 'Stand at the till');
  await t.tap('Skip');
  await t.tap('2');
  await t.tap('Confirm');
  await t.tap('yes');
  // One row only, as the stand that was skipped leaves none. The state brought its own 6 pieces,
  // without a digit tapped, and 24 − 6 = 18.
  expect(
    await t.rows(`SELECT LocationID, ItemQtyBeforeStatusID, ItemQtyBeforeFilling, ItemQtyShortage
      FROM bfruLocationTrackFillingDetail`),
  ).toEqual([{ LocationID: 1, ItemQtyBeforeStatusID: 2, ItemQtyBeforeFilling: 6, ItemQtyShortage: 18 }]);
  await t.open('merch-locationtrackingsmart');
  await t.tap('OptionalTracking');
  expect(t.shown()).not.toContain('Stand at the till');
});

test('who only leaves a shelf out makes no document, and the others are still to be looked at', async () => {
  const t = await atTheShelves({ LocationTrackingScreenMode: 2 });
  await t.tap('open', 'Stand at the till');
  for (const key of ['Skip', '1', 'Confirm']) await t.tap(key);
  await t.open('merch-locationtrackingsmart');
  expect(t.shown()).not.toContain('Stand at the till');
  // The main shelf has been neither counted nor skipped, so the visit cannot be left.
  await t.run(() => t.app.customer.exitCustomer());
  expect(t.message()).toBe('MustTrackLocations');
});
