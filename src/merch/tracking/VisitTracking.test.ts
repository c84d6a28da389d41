import { expect, test } from 'vitest';
import { dueWork } from '../../../sandbox/demo/visits.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';

const WATER = 'Still water 600 ml';

async function atTheShelves() {
  const t = await startTestApp({
    user: 'maya',
    settings: { LocationEntryMode: 1, QtyBeforeOrShortageQty: 1 },
  });
  await t.visitCustomer(dueWork.locations);
  return t;
}
async function tapAll(t: TestApp, ...keys: (string | [key: string, beside: string])[]): Promise<void> {
  for (const key of keys) await (typeof key === 'string' ? t.tap(key) : t.tap(...key));
}

test('a count keeps the dates that another screen has noted meanwhile, also after the app was killed', async () => {
  const t = await atTheShelves();
  await t.open('merch-locationtrackingsmart');
  await tapAll(t, ['open', 'Main shelf'], ['BeforeQty', WATER], '9', 'ok');
  await t.open('merch-locationtrackingexpiry');
  await tapAll(t, ['open', 'Main shelf'], ['item', WATER], '2', 'ok', 'Complete', 'yes');
  await t.restart();
  await t.signIn('maya');
  await tapAll(t, 'Confirm', 'yes');
  expect(
    await t.rows('SELECT ItemQtyBeforeFilling, ItemExpiredQty FROM bfruLocationTrackFillingDetail'),
  ).toEqual([{ ItemQtyBeforeFilling: 9, ItemExpiredQty: 2 }]);
});

test('a picture that was taken on another screen stays when the shelf below is confirmed', async () => {
  const t = await atTheShelves();
  await t.open('merch-locationtracking');
  await tapAll(t, ['trackBeforeButton', 'Main shelf'], ['item', WATER], '9', 'ok');
  await t.open('merch-locationtrackingrefill', { LocationID: 1 });
  await t.tap('capture');
  await t.takePicture();
  await tapAll(t, 'Complete', 'confirmButton', 'yes');
  expect(await t.rows('SELECT PictureActionID FROM bfruLocationTrackPictures')).toEqual([
    { PictureActionID: 1 },
  ]);
});

test('the next visit counts anew, and what was found is that of the last one', async () => {
  const t = await atTheShelves();
  const count = async (pieces: string) => {
    await t.open('merch-locationtrackingsmart');
    await tapAll(t, ['open', 'Main shelf'], ['BeforeQty', WATER], pieces, 'ok', 'Confirm', 'yes');
  };
  await count('9');
  await t.run(() => t.app.customer.exitCustomer());
  await t.visitCustomer(dueWork.locations);
  await count('4');
  await t.open('merch-outletquantity');
  expect(t.shown()).toContain('Before 4 pc');
});
