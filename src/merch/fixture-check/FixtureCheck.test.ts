/*
 * Plays whole fixture checks through the screen of a test app and judges them by the messages
 * shown and the rows left in the tables. `checking` brings the app as far as the open screen,
 * `save` confirms the document and `lines` reads back what was written. Each test starts an app of
 * its own, but the steps within a test build on one another, so their order counts. Direct SQL
 * prepares data that the screen then meets.
 */
import { expect, test } from 'vitest';
import { dueWork } from '../../../sandbox/demo/visits.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';

const FRIDGE = 'Drinks fridge';
const FREEZER = 'Ice cream freezer';
const STAND = 'Display stand';

/** In the shop that has a fridge, a freezer and three stands, and is not left before they are checked. */
async function checking(settings: Record<string, number> = {}): Promise<TestApp> {
  const t = await startTestApp({ user: 'maya', settings });
  await t.visitCustomer(dueWork.fixtures);
  await t.open('merch-fixturecheck');
  return t;
}

/**
 * The second tap answers the question that follows Save. Tests that expect Save to be refused tap
 * it themselves.
 */
async function save(t: TestApp): Promise<void> {
  await t.tap('Save');
  await t.tap('yes');
}

/**
 * In `action`, 1 stands for a fixture added with this check, 2 for a known one that was found or
 * missed, and 3 for one taken back. Ordered by Id, so the expected rows depend on the order of
 * writing.
 */
const lines = (t: TestApp) =>
  t.rows(`SELECT ItemBatch, FixtureCheckActionID AS action, FixtureCheckActualQty AS found, ItemIsExist AS exist,
    FixtureUsageID AS usage, FixtureStatusID AS status FROM bfruFixtureCheckDetail ORDER BY Id`);

test('what is found, counted, missing and taken back reaches the company; then the shop may be left', async () => {
  const t = await checking();
  // Offline until the sync at the end, so that the picture is still waiting after the save and the
  // shop can be left without a connection.
  t.isOnline = false;
  await t.run(() => t.app.customer.exitCustomer());
  expect(t.message()).toBe('MustMakeFixtureCheck');
  await t.tap('ok');

  await t.tap('Checked', FRIDGE);
  await t.tap('Expand', FRIDGE);
  await t.tap('Status');
  await t.pick('Out of order');
  await t.tap('TakePicture');
  await t.takePicture();
  // The camera has taken so much memory that the app was killed.
  await t.restart();
  await t.signIn('maya');
  expect(t.shown()).toContain('FR-20417 · Only our goods · Out of order');

  // Nobody ticks the stands: changing their quantity goes through `tell`, which also marks them as
  // found. Three less one gives the 2 expected below.
  await t.tap('Expand', STAND);
  await t.tap('AvailableQtyMinus');
  await t.tap('Expand', FREEZER);
  await t.tap('ItemNotExist');
  await t.tap('yes');
  await save(t);
  expect(await lines(t)).toEqual([
    { ItemBatch: 'FR-20417', action: 2, found: 1, exist: 1, usage: 1, status: 3 },
    { ItemBatch: '', action: 2, found: 2, exist: 1, usage: 1, status: 1 },
    { ItemBatch: 'FZ-3308', action: 2, found: 0, exist: 0, usage: 1, status: 1 },
  ]);
  expect(
    await t.rows('SELECT ItemBatch FROM bfruMerchPictures JOIN bfruPicturesData ON PictureID = ImageGuid'),
  ).toEqual([{ ItemBatch: 'FR-20417' }]);
  expect(t.app.core.images.waiting).toHaveLength(1);
  await t.run(() => t.app.customer.exitCustomer());
  expect(t.app.core.getIntSetting('VisitCustomerID', 0)).toBe(0);

  // The upload also shows in the customer's list: the missing freezer keeps its quantity of 1
  // there and only `ItemIsExist` turns 0.
  t.isOnline = true;
  await t.run(() => t.app.sync.fullSync());
  expect(await t.company.uploaded('bfruFixtureCheckDetail')).toHaveLength(3);
  expect(
    await t.rows(
      "SELECT FixtureQty, FixtureStatusID, ItemIsExist FROM bfrdCustomerFixture WHERE ItemBatch IN ('FR-20417', 'FZ-3308')",
    ),
  ).toEqual([
    { FixtureQty: 1, FixtureStatusID: 3, ItemIsExist: 1 },
    { FixtureQty: 1, FixtureStatusID: 1, ItemIsExist: 0 },
  ]);
});

test('what a supervisor lets him take back is told once, and a check of the same day goes on', async () => {
  const t = await checking();
  await t.tap('Expand', FREEZER);
  await t.tap('RemoveFixture');
  expect(t.app.core.getActiveModal()!.config).toMatchObject({
    ACCustomField5: 'FZ-3308',
    ACCustomField9: '1',
  });
  await t.approve('DELETEFIXITEM');
  expect(t.shown()).toContain('Taken back');
  // Undo marks the freezer as found. Taking it back again needs no second approval, hence no
  // `approve` before the save.
  await t.tap('undo');
  await t.tap('RemoveFixture', FREEZER);
  await save(t);
  expect(await lines(t)).toEqual([
    { ItemBatch: 'FZ-3308', action: 3, found: -1, exist: 1, usage: 0, status: 0 },
  ]);

  // Data of the company have come that know nothing of it yet. Today's check is open again.
  await t.rows('UPDATE bfrdCustomerFixture SET _FixtureCheckAvailableQty = NULL');
  await t.run(() =>
    t.app.data.transaction((tx) => t.app.tolka.countWaitingWork(tx, ['bfrdCustomerFixture'])),
  );
  await t.open('merch-fixturecheck');
  expect(t.shown()).toContain('Taken back');
  await t.tap('Checked', FRIDGE);
  await save(t);
  // The same document was written anew: still one header, now with the fridge beside the freezer.
  expect(await t.rows('SELECT FixtureCheckNumber FROM bfruFixtureCheckHeader')).toHaveLength(1);
  expect(await lines(t)).toHaveLength(2);

  // The company gets it while it is open once more.
  await t.open('merch-fixturecheck');
  await t.tap('Checked', STAND);
  // The upload comes between the tick and Save, so the open check can no longer be corrected. The
  // save below makes new lines: two were there, two more come, and the freezer is not told of
  // again.
  await t.run(() => t.app.sync.fullUpload());
  await t.tap('Save');
  expect(t.message()).toBe('TodaysCheckIsSent');
  await t.tap('ok');
  expect(t.shown()).not.toContain(FREEZER);
  await save(t);
  expect((await lines(t)).map(({ action }) => action)).toEqual([2, 3, 2, 2]);
});

test('new fixtures are added with their serials, each once; what has come by a slip just goes', async () => {
  const t = await checking();
  await t.tap('more');
  await t.tap('addFixtureButton');
  // With nothing added yet, the page asks for a kind by itself. That choice is closed here, so
  // that the scan finds an empty page.
  await t.tap('close');
  // The serial comes first: then he says what it is.
  await t.scan('cm-1');
  await t.pick('Coffee machine');
  await t.tap('AddSerial');
  await t.type('inputValue', 'CM-2');
  await t.tap('OK');
  // Differs from the first serial only in case and is refused. The last one added is a coffee
  // machine too, so the double is sought within the same kind.
  await t.scan('CM-1');
  expect(t.message()).toBe('ItemBatchExists');
  await t.tap('ok');
  // A second fridge, which was scanned by what it is. Nobody finds its serial.
  await t.scan('6281000900110');
  await t.tap('Cancel');
  await t.tap('Confirm');
  await t.tap('Save');
  expect(t.message()).toBe('FixtrueInvalidData');
  await t.tap('ok');
  // Cancelling the serial stops the save. The fridge can then be removed without a supervisor,
  // because the company does not know it.
  await t.tap('Cancel');
  await t.tap('RemoveFixture');
  await save(t);
  expect(await lines(t)).toEqual([
    { ItemBatch: 'cm-1', action: 1, found: 1, exist: 1, usage: 1, status: 1 },
    { ItemBatch: 'CM-2', action: 1, found: 1, exist: 1, usage: 1, status: 1 },
  ]);
  // He reopens it: one of them is not there after all.
  await t.open('merch-fixturecheck');
  // After the restart, fixtures added by the saved check count only if they are in the kept work.
  // CM-2 is not, so the save also takes it out of the customer's list.
  await t.tap('Expand', 'CM-2');
  await t.tap('RemoveFixture');
  await t.restart();
  await t.signIn('maya');
  await save(t);
  expect(await t.rows("SELECT ItemBatch FROM bfrdCustomerFixture WHERE ItemBatch LIKE 'CM%'")).toEqual([
    { ItemBatch: 'cm-1' },
  ]);
});

test('a scan finds what was reported missing; what belongs to another customer is taken over', async () => {
  // Mode 2 asks for a scan only of fixtures with serials: the fridge cannot be ticked by hand, but
  // the stands can. Reporting one as missing needs no scan.
  const t = await checking({ MustScanFixtureBarcode: 2, MustCheckAllFixtures: 1 });
  await t.tap('Checked', FRIDGE);
  expect(t.message()).toBe('MustReadItemBarcode');
  await t.tap('ok');
  await t.tap('Expand', FRIDGE);
  await t.tap('ItemNotExist');
  await t.tap('yes');
  await t.scan('fr-20417');
  expect(t.shown()).not.toContain('Not found');
  await t.tap('Checked', STAND);
  await t.tap('Save');
  expect(t.message()).toBe('MustCheckAllFixItem');
  await t.tap('ok');
  await t.scan('FZ-3308');

  // Not on this shop's list, so the first "yes" agrees to look for it online. It is appended to
  // the check, which is why its line is read from the end.
  await t.scan('FR-20108');
  await t.tap('yes');
  await t.tap('Report');
  await t.pick('Not in use');
  await t.pick('Damaged');
  await save(t);
  expect((await lines(t)).at(-1)).toEqual({
    ItemBatch: 'FR-20108',
    action: 1,
    found: 1,
    exist: 1,
    usage: 3,
    status: 2,
  });
});

test('of a known fixture the company is told what it has words for; its serial stays as it is listed, and another one has its own', async () => {
  const t = await startTestApp({ user: 'maya' });
  // Done before the screen opens, since it reads the list then. With an empty serial and its own
  // sticker code, the fridge can be found only by that code or its kind's.
  await t.rows(`UPDATE bfrdCustomerFixture SET FixtureUsageID = 0, FixtureStatusID = 0, ItemBatch = '',
    CouponBarcode = 'STICKER-' || ItemID`);
  // With no statuses to choose from, none is asked for, and both lines carry 0.
  await t.rows('DELETE FROM bfrdFixtureStatus');
  await t.visitCustomer(dueWork.fixtures);
  await t.open('merch-fixturecheck');
  await t.scan('STICKER-9001');
  await t.tap('more');
  await t.tap('addFixtureButton');
  await t.pick(FRIDGE);
  await t.type('inputValue', 'FR-2');
  await t.tap('OK');
  await t.tap('Confirm');
  await t.tap('Save');
  // The listed fridge lacks its usage, not its serial: one that the company itself lists without a
  // serial needs none. The added one took the first usage by itself.
  expect(t.message()).toBe('FixtrueInvalidData');
  await t.tap('ok');
  await t.pick('Not in use');
  await t.tap('yes');
  expect(await lines(t)).toEqual([
    { ItemBatch: '', action: 2, found: 1, exist: 1, usage: 3, status: 0 },
    { ItemBatch: 'FR-2', action: 1, found: 1, exist: 1, usage: 1, status: 0 },
  ]);
});

test('nobody begins a check that the company has no numbers for', async () => {
  const t = await startTestApp({ user: 'maya' });
  // Without this row there is no number to give, and the screen answers with a message on opening,
  // before anything can be ticked.
  await t.rows("DELETE FROM bfrdOwnerVou WHERE VouTypeCode = 'FIXTURECHECK'");
  await t.visitCustomer(dueWork.fixtures);
  await t.open('merch-fixturecheck');
  expect(t.message()).toBe('VouNotFound');
});
