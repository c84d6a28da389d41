import { expect, test } from 'vitest';
import { dueWork } from '../../../sandbox/demo/visits.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';

const WATER = 'Still water 600 ml';

async function atTheShelves(settings: Record<string, string | number> = {}) {
  const t = await startTestApp({ user: 'maya', settings: { LocationTrackingScreenMode: 4, ...settings } });
  await t.visitCustomer(dueWork.locations);
  await t.open('merch-locationtrackingsmart');
  return t;
}

/** On the keypad of an item, all of it in pieces. */
async function enter(t: TestApp, key: string, item: string, quantity: string) {
  await t.tap(key, item);
  for (const pieces of ['unit2', '0', 'unit1', ...quantity]) await t.tap(pieces);
  await t.tap('ok');
}

test('counted, fetched, filled in part, and gone on with after the app was killed', async () => {
  const t = await atTheShelves();
  await t.tap('open', 'Main shelf');
  await enter(t, 'BeforeQty', WATER, '10');
  await t.tap('open', 'Main shelf');
  await t.tap('open', 'Stand at the till');
  await enter(t, 'BeforeQty', WATER, '7');

  await t.tap('Picking');
  await t.tap('PickedItem');
  await enter(t, 'GroupPickedQty', WATER, '12');
  await t.tap('pickedFill');
  await enter(t, 'PickedFilledQty', WATER, '6');
  await t.tap('LocationChecked', 'Stand at the till');
  await t.tap('ConfirmFilled');

  await t.restart();
  await t.signIn('maya');
  await t.tap('Picking');
  await t.tap('open', 'Main shelf');
  expect(t.shown()).toContain('To fetch 3 pc');
  await t.tap('backButton');
  await t.tap('Confirm');
  await t.tap('yes');
  await t.open('merch-outletquantity');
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
  expect(t.shown()).toContain('Still water 600 ml Found 5 pc Missing 1 pk 7 pc');
  await t.tap('Confirm');
  await t.tap('yes');
  expect(await t.rows('SELECT ItemQty FROM bfruLocationTrackFillingDateDetail')).toEqual([{ ItemQty: 5 }]);
});
