/*
 * Takes the shelving check through a test app, from the first reading to the upload, the
 * correction and the cancelling. The usual path is a visit, an item found by search, input on the
 * keypad and a confirmed save; then the screen, the local tables or what the company received are
 * compared. Restarts, uploads and lost connections are put between these steps, since an unsaved
 * check must outlast a restart while an uploaded one may no longer be changed.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { TO_DELETE, TO_UPLOAD } from '../../core/images/Images.ts';
import { tapAll } from '../../sales/voucher/testScreen.ts';

const MILK = 'Fresh milk 1 L';
const WATER = 'Still water 600 ml';
/**
 * The second is the place expected for goods that nobody has placed.
 */
const [AT_EYE_LEVEL, USUAL_PLACE] = [1, 17];

async function inShop(settings: Record<string, number> = {}): Promise<TestApp> {
  const t = await startTestApp({ user: 'maya', settings });
  await t.visitCustomer();
  return t;
}

const visited = (t: TestApp): number => t.app.core.getIntSetting('VisitCustomerID', 0);

/** Opens the keypad on an item, whatever the list was searched for. */
async function find(t: TestApp, name: string): Promise<void> {
  await t.type('searchtext', name);
  await t.tap('item', name);
}

const save = (t: TestApp) => tapAll(t, 'Next', 'yes');

const found = (t: TestApp) =>
  t.rows(`SELECT ItemNameLan1, ShelfReading, ShelfTypeID FROM bfruShelvingDetail JOIN bfrdItem USING (ItemID)
    ORDER BY ItemNameLan1`);

test('a merchandiser reads one item after the other offline, and the company learns where they stand', async () => {
  const t = await inShop();
  // Offline from before the check opens until it is saved, so all of that has to work from the
  // device alone.
  t.isOnline = false;
  await t.open('merch-shelving');
  await t.type('searchtext', 'milk');
  await tapAll(t, ['item', MILK], '1', '2', `ShelfType${AT_EYE_LEVEL}`, 'ShelfImage');
  await t.takePicture();
  // The first down moves on to the next item with the keypad still open, so 7.5 belongs to the
  // item below the milk. The second moves on once more, and ok with nothing typed adds no reading:
  // two items are checked, not three.
  await tapAll(t, 'down', '7', 'dot', '5', 'down', 'ok');
  // Nothing has been saved yet, so both readings must come back from what was kept of the open
  // check.
  await t.restart();
  await t.signIn('maya');
  expect(t.shown()).toMatch(/Fresh milk 1 L 12 2013 At eye level .* Checked 2 \/ \d+/);

  await save(t);
  t.isOnline = true;
  await t.run(() => t.app.sync.fullSync());
  const CustomerID = visited(t);
  // Type and number together tie the lines and the picture to their header.
  const document = { ShelvingType: 17, ShelvingNumber: 'SHV00001' };
  expect(await t.company.uploaded('bfruShelvingHeader')).toMatchObject([
    { ...document, CustomerID, ShelvingStatusID: 'A' },
  ]);
  const lines = await t.company.uploaded('bfruShelvingDetail');
  // Only the milk was given a place; the other line is sent with the usual one.
  expect(lines).toMatchObject([
    { ...document, ShelfReading: 12, ShelfTypeID: AT_EYE_LEVEL },
    { ...document, ShelfReading: 7.5, ShelfTypeID: USUAL_PLACE },
  ]);
  // The picture was taken while the milk was open, so it carries the item of the first line.
  expect(await t.company.uploaded('bfruMerchPictures')).toMatchObject([
    { VoucherType: 17, VoucherNumber: 'SHV00001', ItemID: lines[0]!.ItemID },
  ]);
  expect(await t.rows('SELECT HHLogTransNumber FROM bfruHHUserLog WHERE HHActionID = 24')).toEqual([
    { HHLogTransNumber: 'SHV00001' },
  ]);
  expect(await t.rows('SELECT CustomerID FROM bfrdCustomer WHERE _LastShelvingDate IS NOT NULL')).toEqual([
    { CustomerID },
  ]);

  // The next time a tick says that it stands as before. A second one takes that back.
  await t.open('merch-shelving');
  await t.type('searchtext', MILK);
  expect(t.shown()).toContain('Before: 12 · At eye level');
  // Three ticks: the first takes over 12 at eye level, the second clears the row but remembers
  // that standing, and the third brings it back.
  await tapAll(t, ['CheckBox', MILK], ['CheckBox', MILK], ['CheckBox', MILK]);
  expect(t.shown()).toMatch(/Fresh milk 1 L 12 2013 At eye level/);
  // Goods that are read anew stand where they have stood.
  await tapAll(t, ['CheckBox', MILK], ['item', MILK], '9', 'ok');
  // Unticking keeps 12 at eye level as the standing before. The new reading replaces the 12 alone,
  // since ShelfCheck fills in the remembered place before it notes what was read.
  expect(t.shown()).toMatch(/Fresh milk 1 L 9 2013 At eye level/);
});

test('a saved check is looked at, corrected and cancelled from outside, and stays with its shop', async () => {
  const t = await inShop();
  const CustomerID = visited(t);
  await t.open('merch-shelving');
  await find(t, MILK);
  await tapAll(t, '9', 'ok');
  // Unticked after it was read, so the milk must be missing from the saved check.
  await t.tap('CheckBox', MILK);
  await find(t, WATER);
  await tapAll(t, '3', 'ok');
  await save(t);
  const header = 'SELECT * FROM bfruShelvingHeader';
  // Sets _Saves and Id aside, so that only the other columns are compared after the correction.
  const [{ _Saves, Id: _, ...before } = {}] = await t.rows(header);
  // From here on the shop has been left, and the check is reached from the list of documents.
  await t.run(() => t.app.customer.exitCustomer());

  await t.open('merch-viewmerch');
  await t.tap('View');
  expect(t.shown()).toMatch(/SHV00001 .*Still water 600 ml 3 1013 Usual place/);
  expect(t.shown()).not.toContain(MILK);
  await t.tap('Edit');
  await find(t, WATER);
  // The old 3 is deleted first, so that the reading becomes 4.
  await tapAll(t, 'delete', '4', 'ok');
  await save(t);
  expect(t.shown()).toMatch(/Still water 600 ml 4/);
  expect(await t.rows(header)).toMatchObject([before]);
  // A correction is no second check: the log still has its single entry.
  expect(await t.rows('SELECT Id FROM bfruHHUserLog WHERE HHActionID = 24')).toHaveLength(1);

  // Answering no comes first, to show that the question alone cancels nothing.
  await tapAll(t, 'backButton', 'Delete', 'no');
  const cancelled = 'SELECT HHLogCustomCharField1 FROM bfruHHUserLog WHERE HHActionID = 345';
  expect(await t.rows(cancelled)).toEqual([]);
  await tapAll(t, 'Delete', 'yes');
  // The header stays and only changes its status.
  expect(await t.rows('SELECT ShelvingStatusID FROM bfruShelvingHeader')).toEqual([
    { ShelvingStatusID: 'C' },
  ]);
  expect(await t.rows(cancelled)).toEqual([{ HHLogCustomCharField1: String(CustomerID) }]);
  // The only check of this shop is cancelled, so the date of the last one is gone as well.
  expect(await t.rows('SELECT CustomerID FROM bfrdCustomer WHERE _LastShelvingDate IS NOT NULL')).toEqual([]);
});

test('where one check a day is wanted, today’s is opened again until the company has it', async () => {
  const t = await inShop({ ShelvingDailyFrequency: 1 });
  await t.open('merch-shelving');
  await find(t, MILK);
  await tapAll(t, '9', 'ok');
  await save(t);
  // Opens the check that was just saved, so the water joins the milk: one number with two lines.
  await t.open('merch-shelving');
  await find(t, WATER);
  await tapAll(t, '3', 'ok');
  await save(t);
  expect(await t.rows('SELECT ShelvingNumber FROM bfruShelvingHeader')).toEqual([
    { ShelvingNumber: 'SHV00001' },
  ]);
  expect(await found(t)).toHaveLength(2);

  // Not that of a colleague who had the device before.
  await t.rows('UPDATE bfruShelvingHeader SET _OwnerID = 999');
  await t.open('merch-shelving');
  expect(t.shown()).toMatch(/Checked 0 \//);
  await t.tap('backButton');
  // Asked for by its number, the check of a colleague is refused with a message, whereas opening
  // without a number simply began an empty one.
  await t.open('merch-shelving', { ShelvingType: 17, ShelvingNumber: 'SHV00001' });
  expect(t.message()).toBe('VoucherOfColleague');
  await t.tap('ok');

  // The owner is taken out again first, so that only the upload can be the reason why an empty
  // check opens.
  await t.rows('UPDATE bfruShelvingHeader SET _OwnerID = NULL');
  await t.run(() => t.app.sync.fullUpload());
  await t.open('merch-shelving');
  expect(t.shown()).toMatch(/Checked 0 \//);
});

// Each row has the expected message, the statement that sets the restriction and the value of the
// setting. The second needs no statement, as the setting of 0 restricts by itself.
test.each([
  ['CustomerNoteRestrictionShelving', 'UPDATE bfrdNote SET RestrictionShelving = 1, CustomerID = ?', 1],
  ['OwnerRestrictionShelving', undefined, 0],
  ['CustomerRestrictionShelving', 'UPDATE bfrdCustomer SET RestrictionShelving = 1 WHERE CustomerID = ?', 1],
])('%s: one approval opens it', async (message, restriction, ActivateShelving) => {
  const t = await inShop({ ActivateShelving });
  if (restriction) await t.rows(restriction, visited(t));
  // Not awaited here, because opening only ends once the approval is given; the short wait lets
  // the question appear.
  const opened = t.open('merch-shelving');
  await t.wait(1);
  expect(t.app.core.getActiveModal()?.config).toMatchObject({ messageCode: message, ACCustomField5: 17 });
  await t.approve('ALLOWSHEVING');
  await opened;
  expect(t.shown()).toContain('Checked 0 /');
});

test('pictures that nobody saves are not sent', async () => {
  const t = await inShop();
  const { images } = t.app.core;
  await t.open('merch-shelving');
  await find(t, MILK);
  await t.tap('ShelfImage');
  await t.takePicture();
  await t.tap('ok');
  // The picture is queued for upload as soon as it is taken, before any save, so giving up the
  // check has to change its status.
  const [taken] = images.getImages(TO_UPLOAD);
  expect(images.getImageType(taken!)).toBe(2);
  await tapAll(t, 'backButton', 'yes');
  expect(images.getImageStatus(taken!)).toBe(TO_DELETE);
});

test('outside of a visit nothing is checked; a correction that came too late is told once', async () => {
  const t = await startTestApp({ user: 'maya' });
  await t.startJourney();
  await t.open('merch-shelving');
  expect(t.message()).toBe('notAtCustomer');
  await t.tap('ok');

  await t.visitCustomer();
  await t.open('merch-shelving');
  await find(t, MILK);
  await tapAll(t, '1', 'ok');
  await save(t);
  await t.open('merch-shelving', { ShelvingType: 17, ShelvingNumber: 'SHV00001' });
  await find(t, WATER);
  await tapAll(t, 'ShelfImage');
  await t.takePicture();
  // One is asked for while another one is open.
  await t.open('merch-shelving');
  expect(t.message()).toBe('closeOpenPanel');
  // The upload happens while the correction is still open, so after the restart it comes too late
  // to be saved.
  await t.run(() => t.app.sync.fullUpload());
  await t.restart();
  expect(t.message()).toBe('VoucherIsUploaded');
  // The picture taken for the lost correction must not be sent either.
  expect(t.app.core.images.waiting).toEqual([]);
  // The draft is gone after the first message, so a second start says nothing.
  await t.restart();
  expect(t.message()).toBeUndefined();
});

test('a quick thumb that taps a place after "ok" has confirmed, and nothing else', async () => {
  const t = await inShop();
  await t.open('merch-shelving');
  await find(t, MILK);
  await t.tap('7');
  // Both buttons are fetched before the first click, so that the second click still has its target
  // if ok closes the keypad.
  const [ok, place] = ['ok', `ShelfType${AT_EYE_LEVEL}`].map(
    (key) => t.keyed.find((one) => one.getAttribute('key') === key)!,
  );
  await t.wait(3000);
  ok!.click();
  // Lets one turn of the event loop pass, so that the second click comes after ok has begun its
  // work but without waiting for all of it.
  await new Promise((resolve) => setImmediate(resolve));
  place!.click();
  await t.wait();
  // No message may appear, and no line is in the table because the check was never saved.
  expect([t.message(), await found(t)]).toEqual([undefined, []]);
});
