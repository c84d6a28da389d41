/*
 * Drives the app through its screens by tapping keys, then checks the rows in the database, the
 * message or the open panels. The tests start from atTheShelves, which gives them an app of their
 * own with an open visit. Several screens write into the one document of that visit, so many tests
 * enter something on one screen, confirm on another and expect both to be there. Others kill the
 * app in between, or take an entry back before it is saved. The order of taps matters, as a key is
 * looked for on what the taps before it have opened.
 */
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
/**
 * Waits for each tap before the next. A pair is a key with the text beside it, which tells apart
 * rows that have the same key.
 */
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
  // The 9 was typed but not confirmed before the restart, while the 2 was already saved. Nothing
  // is counted again here, so the 9 has to come from what was kept, and has to join the 2 in the
  // same row.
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
  // The shelf below was opened before the picture was taken. VisitTracking.replacePictures deletes
  // only pictures that the confirming screen has known or brings along, so this one stays.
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
  // The document is found by customer, journey and visit. Without leaving, the second count would
  // go into the line that holds the 9.
  await t.run(() => t.app.customer.exitCustomer());
  await t.visitCustomer(dueWork.locations);
  await count('4');
  await t.open('merch-outletquantity');
  expect(t.shown()).toContain('Before 4 pc');
});

test('what was counted after filling stays when the smart check finds another count before it', async () => {
  const t = await atTheShelves();
  await t.open('merch-locationtracking');
  for (const shelf of ['Main shelf', 'Fridge'])
    await tapAll(t, ['trackBeforeButton', shelf], 'confirmButton', 'yes');
  // Digits are tapped one by one: 2 and 0 make 20.
  await tapAll(
    t,
    ['trackAfterButton', 'Main shelf'],
    ['item', WATER],
    '2',
    '0',
    'ok',
    'confirmButton',
    'yes',
  );
  await t.open('merch-locationtrackingsmart');
  await tapAll(t, ['open', 'Main shelf'], ['BeforeQty', WATER], '8', 'ok', 'Confirm', 'yes');
  // The condition leaves out items that nobody has counted after filling.
  const counts = `SELECT ItemQtyBeforeFilling AS before, ItemQtyAfterFilling AS after
    FROM bfruLocationTrackFillingDetail WHERE ItemQtyAfterFilling IS NOT NULL`;
  expect(await t.rows(counts)).toEqual([{ before: 8, after: 20 }]);
});

test('what is taken back before it is saved uses no number, and the shop is still to be looked at', async () => {
  const t = await atTheShelves();
  await t.open('merch-locationtrackingsmart');
  await tapAll(t, ['open', 'Main shelf'], ['BeforeQty', WATER], '9', 'ok');
  // A document takes its number with the first save, so a count that was emptied again must not
  // reach one.
  await tapAll(t, ['BeforeQty', WATER], 'Empty', 'cancel', 'Confirm');
  expect(t.message()).toBe('NothingToConfirm');
  await t.tap('ok');
  await t.open('merch-locationtrackingexpiry');
  // The second tap takes back what the first has said, which leaves nothing to save.
  await tapAll(t, ['open', 'Main shelf'], ['AllFresh', WATER], ['AllFresh', WATER], 'Complete');
  expect(t.message()).toBe('NoChangesToSave');
});

test('who has taken pictures only can confirm them', async () => {
  const t = await atTheShelves();
  await t.open('merch-locationtrackingsmart');
  await tapAll(t, ['open', 'Main shelf'], ['Picture', 'Main shelf'], 'capture');
  await t.takePicture();
  await tapAll(t, 'Complete', 'Confirm', 'yes');
  // A refused confirmation would leave the panel open.
  expect(t.app.core.panels.map(({ definition }) => definition.type)).not.toContain('locationtrackingsmart');
});

test('a killed app does not let a wrong display pass without its reason', async () => {
  const t = await atTheShelves();
  await t.open('merch-locationtrackingsmart');
  await tapAll(t, ['open', 'Main shelf'], 'Rental', '10_wrong');
  await t.restart();
  await t.signIn('maya');
  // The display is not marked again after the restart: the refusal shows that the mark was kept.
  await t.tap('Confirm');
  expect(t.message()).toBe('MustReason');
  await tapAll(t, 'ok', '10_reason');
  await t.pick('Smaller than agreed');
  await tapAll(t, 'Confirm', 'Confirm', 'yes');
  expect(await t.rows('SELECT ReasonUseACID FROM bfruLocationTrackDisplayAreaReason')).toEqual([
    { ReasonUseACID: 2571 },
  ]);
});

test('only who was asked says that a shelf looks as planned', async () => {
  const t = await atTheShelves();
  const visible = () => t.rows('SELECT IsVisiblePlanogramBefore AS visible FROM bfruLocationTrackHeader');
  await t.app.data.transaction((tx) =>
    tx.updateData({ bfrdLocation: [{ pk: { LocationID: 1 }, dt: { LocationTypeID: 4 } }] }),
  );
  await t.open('merch-locationtracking');
  await tapAll(t, ['trackBeforeButton', 'Main shelf'], 'confirmButton', 'yes');
  // The header is there, but without an answer: null, not 0.
  expect(await visible()).toEqual([{ visible: null }]);
  await tapAll(
    t,
    ['trackBeforeButton', 'Main shelf'],
    'more',
    'extraDetailsButton',
    'ok',
    'confirmButton',
    'yes',
  );
  expect(await visible()).toEqual([{ visible: 1 }]);
});
