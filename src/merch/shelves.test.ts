/*
 * Runs the shelf screens through a test app: pictures, share of shelf, filling, rotation, expiry
 * dates, sketches and the upkeep of the locations themselves. Each test starts its own app during
 * a visit, with the settings whose rules it needs, then taps by key and compares the screen, the
 * message or the rows of the local database. The order of taps matters, because a key is looked
 * for on whatever is open at that moment. Syncs and restarts stand between steps to show what
 * outlasts them.
 */
import { expect, test } from 'vitest';
import { dueWork } from '../../sandbox/demo/visits.ts';
import { startTestApp, type TestApp } from '../../tests/app.ts';
import type { LocationController } from './locations/LocationController.ts';
import type { PlanogramBuilderController } from './planogram-builder/merch-planogrambuilder.ts';

const WATER = 'Still water 600 ml';

async function atTheShelves(settings: Record<string, string | number> = {}) {
  const t = await startTestApp({ user: 'maya', settings });
  await t.visitCustomer(dueWork.locations);
  return t;
}
/**
 * Waits for each tap before the next, since one tap may open the keypad or question that the next
 * key belongs to. A pair adds the text beside the key, which picks one row where several share
 * that key.
 */
async function tapAll(t: TestApp, ...keys: (string | [key: string, beside: string])[]): Promise<void> {
  for (const key of keys) await (typeof key === 'string' ? t.tap(key) : t.tap(...key));
}
/**
 * Counts track numbers and not rows, so 1 means that later work joined the tracking that was
 * there.
 */
const trackings = (t: TestApp) =>
  t.rows('SELECT DISTINCT LocationTrackNumber FROM bfruLocationTrackHeader').then(({ length }) => length);

test('pictures before and after filling are one group, whatever was sent in between', async () => {
  const t = await atTheShelves();
  const takeAt = async (side: number) => {
    await t.open('merch-locationtrackingrefill', { LocationID: 1 });
    const filling = t.app.core.activePanel as unknown as {
      gridOf(n: number, side: number): { take(): Promise<void> };
    };
    // Left without await, because the picture it asks for is only supplied by the next line.
    void t.run(() => filling.gridOf(1, side).take());
    await t.takePicture();
    await t.tap('Complete');
  };
  await takeAt(1);
  // The sync between the two pictures is the point: the second one must still find the group of
  // the first.
  await t.run(() => t.app.sync.fullSync());
  await takeAt(2);
  expect(
    await t.rows('SELECT PictureActionID, PictureGroupIndex FROM bfruLocationTrackPictures ORDER BY Id'),
  ).toEqual([
    { PictureActionID: 1, PictureGroupIndex: 1 },
    { PictureActionID: 2, PictureGroupIndex: 1 },
  ]);
  expect(await trackings(t)).toBe(1);
});

test('faces tell our share of each category and of the shelf', async () => {
  const t = await atTheShelves({ ShareOfShelfFrequencyRestriction: 9 });
  await t.open('merch-locationshelfsharing');
  await t.tap('location', 'Main shelf');
  for (const [brand, faces] of [
    ['Wadi Spring', '5'],
    ['Other waters and juices', '3'],
    ['Green Farm', '2'],
    ['Other dairy', '6'],
  ] as const)
    await tapAll(t, ['LocationSharingFaces', brand], faces, 'ok');
  // 5 of the 8 faces in this category are ours: 100 * 5 / 8 = 62.5.
  expect(t.shown()).toContain('Water and juices 62.5 %');
  // 2 of 8 faces: 100 * 2 / 8 = 25.
  expect(t.shown()).toContain('Dairy 25 %');
  await tapAll(t, 'confirm', 'yes');
  // Over the whole shelf 7 of 16 faces are ours, 100 * 7 / 16 = 43.75. The mean of both categories
  // is the same here, as each has 8 faces.
  expect(t.shown()).toContain('Main shelf 43.75 %');
  await t.run(() => t.app.sync.fullSync());
  // The share also stands on the location itself, and is still there after the sync.
  expect(await t.rows('SELECT LocationSharingPercent FROM bfrdLocation WHERE LocationID = 1')).toEqual([
    { LocationSharingPercent: 43.75 },
  ]);
});

test('each shelf is looked at before any is filled, and leaving early needs an approval', async () => {
  // What was not filled yet is no deviation.
  const t = await atTheShelves({
    LocationEntryMode: 1,
    QtyBeforeOrShortageQty: 1,
    LocationTrackingPercentage: 25,
  });
  await t.open('merch-locationtracking');
  await t.tap('trackBeforeButton', 'Main shelf');
  await tapAll(t, ['item', WATER], '9', 'ok');
  // A killed app goes on at the shelf.
  await t.restart();
  await t.signIn('maya');
  expect(t.shown()).toContain('Before 9 pc');
  await tapAll(t, 'confirmButton', 'yes');
  const full = `SELECT DashboardValue FROM bfrdDashboard WHERE DashboardKey = 'FilledQtyTodayCount'
    AND CustomerID = (SELECT CustomerID FROM bfrdLocation WHERE LocationID = 1)`;
  expect(await t.rows(full)).toEqual([{ DashboardValue: '1' }]);
  // Only the main shelf has been counted so far, so filling it is refused.
  await t.tap('trackAfterButton', 'Main shelf');
  expect(t.message()).toBe('CheckBeforeFirst');
  // Leaving takes two steps: his own yes, then the approval of a supervisor.
  await tapAll(t, 'ok', 'backButton', 'yes');
  await t.approve('BREAKTRKLOC');
  expect(t.shown()).toContain('Nothing in stock');
});

test('goods are turned round step by step, where a supervisor allows it', async () => {
  const t = await atTheShelves();
  const due = () => t.rows('SELECT LocationLastRotationDate FROM bfrdLocation WHERE LocationID = 2');
  // Kept as the whole row, so that the later checks can compare it without knowing any date.
  const [before] = await due();
  await t.open('merch-locationrotation');
  await t.tap('location', 'Fridge');
  await t.approve('BREAKROTATION');
  // Out of order on purpose: the picture from before has to come first.
  await t.tap('After');
  expect(t.message()).toBe('GetBeforeRotationPictureFirst');
  await tapAll(t, 'ok', 'capture');
  await t.takePicture();
  // What is given up is no picture of the company's.
  await tapAll(t, 'backButton', 'yes');
  expect(t.app.core.images.waiting).toEqual([]);
  await t.tap('location', 'Fridge');
  // Three pictures, each confirmed. The rotation date must stay as it was after the first two and
  // may move only with the third.
  for (let step = 0; step < 3; step++) {
    await t.tap('capture');
    await t.takePicture();
    await tapAll(t, 'Confirm', 'yes');
    // Goods that were taken out have not been turned round yet.
    if (step === 0) await t.run(() => t.app.sync.fullSync());
    if (step < 2) expect(await due()).toEqual([before]);
  }
  expect(t.shown()).toContain('Fridge at the entrance Closed');
  expect(await due()).not.toEqual([before]);
  // The new date must not be overwritten by what a full sync brings.
  const after = await due();
  await t.run(() => t.app.sync.fullSync());
  expect(await due()).toEqual(after);
});

test('an urgent picture is with the company at once, or waits', async () => {
  const t = await atTheShelves();
  await t.open('merch-emergencyimage');
  await t.tap('capture');
  await t.takePicture();
  // Without a connection the confirmed sending ends in a message, and the picture is kept. Back
  // online the same keys send it, without a new picture being taken.
  t.isOnline = false;
  await tapAll(t, 'DoSendImage', 'yes');
  expect(t.message()).toBe('InvalidConnection');
  await t.tap('ok');
  t.isOnline = true;
  await tapAll(t, 'DoSendImage', 'yes', 'SendImage');
  expect(t.shown()).toContain('Sent (1)');
});

test('a new shelf can be worked with at once, and outlasts a download', async () => {
  const t = await atTheShelves();
  await t.open('merch-location');
  await tapAll(t, 'templates', ['template', 'Shelf end']);
  await t.type('LocationDescLan1', 'Promotion corner');
  await t.tap('items');
  await t.type('itemSearch', WATER);
  await tapAll(t, 'Checked', 'backButton', 'save', 'yes');
  expect(t.shown()).toContain('Promotion corner');
  await t.run(() => t.app.sync.fullSync());
  // Another screen than the one that made the shelf has to know it, with its item, after the sync.
  await t.open('merch-locationtrackingsmart');
  await t.tap('open', 'Promotion corner');
  expect(t.shown()).toContain(WATER);
  // Looked up after the sync, so that a download which brought the id back would be noticed.
  expect(await t.rows('SELECT LocationID FROM bfrdAllocatedLocationID WHERE LocationID = 901')).toEqual([]);
});

test('a new shelf is there once, also when the app dies right after the save', async () => {
  const t = await atTheShelves({ AllowDisableLocations: 0 });
  await t.open('merch-location');
  await tapAll(t, 'templates', 'template');
  await t.type('LocationDescLan1', 'Promotion corner');
  await tapAll(t, 'LocationRecordStatusID', '2');
  await t.approve('ACTIVATELOCTN');
  await t.tap('save');
  // Imitates an app that dies right after the save: with keep and onChange emptied, neither can
  // note down that the draft and its approval are done with. They have to be replaced before the
  // last yes, which is what saves.
  const { asker, unsaved } = t.app.core.activePanel as LocationController;
  Object.assign(unsaved, { keep: () => {} });
  asker.approvals.onChange = () => {};
  await t.tap('yes');
  await t.restart();
  await t.signIn('maya');
  const { asker: anew, page } = t.app.core.activePanel as LocationController;
  // The list must open and not the form that was saved already, and no approval may be left over
  // for another shelf.
  expect([page!.name, anew.approvals.held]).toEqual(['locations', []]);
  expect(await t.rows('SELECT LocationID FROM bfruLocation')).toHaveLength(1);
});

test('dates on the shelves leave counts alone', async () => {
  const t = await atTheShelves();
  await t.open('merch-locationtrackingsmart');
  await tapAll(t, ['open', 'Main shelf'], ['BeforeQty', WATER], '9', 'ok', 'Confirm', 'yes');
  await t.open('merch-locationtrackingexpiry');
  await tapAll(t, ['open', 'Main shelf'], ['item', WATER], '2', 'ok', 'Complete', 'yes');
  // Both screens write to the same line of the item: the 9 that were counted and the 2 that have
  // expired.
  expect(
    await t.rows(
      'SELECT ItemQtyBeforeFilling, ItemExpiredQty FROM bfruLocationTrackFillingDetail WHERE ItemID = 1013',
    ),
  ).toEqual([{ ItemQtyBeforeFilling: 9, ItemExpiredQty: 2 }]);
  // Nobody has looked, after all: once all is fresh, a second tap takes it back.
  await t.open('merch-locationtrackingexpiry');
  await tapAll(t, ['open', 'Main shelf'], ['AllFresh', WATER], ['AllFresh', WATER], 'Complete', 'yes');
  // Null and not 0, because 0 would say that somebody had looked. The count of 9 stays untouched.
  expect(
    await t.rows(
      'SELECT ItemQtyBeforeFilling, ItemExpiredQty FROM bfruLocationTrackFillingDetail WHERE ItemID = 1013',
    ),
  ).toEqual([{ ItemQtyBeforeFilling: 9, ItemExpiredQty: null }]);
  // Three saves from two screens still share one tracking.
  expect(await trackings(t)).toBe(1);
});

test('what was allowed at a shelf stands in the document once', async () => {
  const t = await atTheShelves({ LocationEntryMode: 0 });
  await t.open('merch-locationtracking');
  for (const shelf of ['Main shelf', 'Fridge']) {
    await t.tap('trackBeforeButton', shelf);
    await t.approve('BREAKETRLOC');
    await tapAll(t, 'confirmButton', 'yes');
  }
  const approved = `SELECT a.Id FROM bfruACReason a JOIN bfrdACTransaction t ON t.ACTransID = a.ACTransID
    WHERE t.ACTransCode = 'BREAKETRLOC'`;
  // Two shelves with one approval each make 2. Were the first one written again with the second
  // save, there would be 3.
  expect(await t.rows(approved)).toHaveLength(2);
});

test('a shelf is taken out of use with an approval, demands nothing, and comes back', async () => {
  const t = await atTheShelves({ AllowDisableLocations: 0 });
  // Sets the status of the main shelf and saves it. Taking it out with '2' and bringing it back
  // with '1' both ask for the approval.
  const put = async (place: string) => {
    await t.tap('location', 'Main shelf');
    await tapAll(t, 'LocationRecordStatusID', place);
    await t.approve('ACTIVATELOCTN');
    await tapAll(t, 'save', 'yes');
  };
  await t.open('merch-location');
  await put('2');
  await t.run(() => t.app.sync.fullSync());
  await t.open('merch-locationshelfsharing');
  expect(t.shown()).not.toContain('Main shelf');
  await t.open('merch-location');
  await put('1');
  await t.open('merch-locationrotation');
  expect(t.shown()).toContain('Main shelf');
});

test('shelves that are measured whole are saved, whatever is still half measured', async () => {
  const t = await atTheShelves({ ShareOfShelfScreenMode: 2 });
  await t.open('merch-locationshelfsharing');
  await t.tap('location', 'Main shelf');
  // Each ok leads on to the next measure, in the order of DIMENSIONS: our width 3, our boards 2,
  // whole width 6, all boards 4. The share is 100 * (3 * 2) / (6 * 4) = 25.
  await tapAll(t, '3', 'ok', '2', 'ok', '6', 'ok', '4', 'ok');
  await t.tap('location', 'Fridge');
  // The fridge gets only the first of its measures, so confirm meets one whole shelf and one half
  // measured.
  await tapAll(t, '2', 'ok', 'cancel', 'confirm');
  expect(t.message()).toBe('SharingNotComplete');
  expect(t.shown()).toContain('Fridge');
  expect(await t.rows('SELECT LocationID, LocationSharingPercent FROM bfruLocationTrackHeader')).toEqual([
    { LocationID: 1, LocationSharingPercent: 25 },
  ]);
});

test('the sketch of a shelf is there again after the app was killed', async () => {
  const t = await atTheShelves();
  await t.open('merch-planogrambuilder');
  await tapAll(t, 'ShelfCount', '3', 'ok', 'nextButton', ['item', WATER]);
  await t.restart();
  await t.signIn('maya');
  // The panel is active again after signing in, without being opened by the test.
  const sketch = t.app.core.activePanel as unknown as PlanogramBuilderController;
  expect([sketch.shelfData.ShelfCount, sketch.selectedItem.length]).toEqual([3, 1]);
});
