/*
 * Plays whole checks of a shop through the screen, from the visit to the saved rows, and now and
 * then on to the company. Each test opens its own app through `openCheck`, taps keys as a user
 * would, and then reads the database, the shown text or the voucher itself. The order of the taps
 * matters, as each key acts on the item, page or question that the one before it has opened. Many
 * tests save with Next, Next and yes, and some open the saved check again under DST00001, the
 * first number of a new app.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';
import { TestCamera } from '../../../platform/device/standIns.ts';
import { screenOf } from '../testScreen.ts';

async function openCheck(featureCode: string, settings: Record<string, string | number> = {}) {
  const t = await startTestApp({
    user: 'sami',
    settings,
    device: { openCamera: async () => new TestCamera() },
  });
  await t.visitCustomer();
  await t.open('sales-invoice', { featureCode });
  const tap = async (...keys: string[]) => {
    for (const key of keys) await t.tap(key);
  };
  // The search comes first, for goods further down the list; the item that it finds is then
  // tapped, which opens it.
  const find = async (item: string) => {
    await t.type('searchtext', item);
    await t.tap('item', item);
  };
  // In the order of their saving, as the tests compare by position. `Object.values` makes of each
  // row its batch, shelf quantity and store room quantity; the batch is '0' without a date or a
  // number.
  const rows = () =>
    t.rows('SELECT ItemBatch, DistShelfQty, DistStoreQty FROM bfruDistributionDetail ORDER BY Id');
  return { t, tap, find, rows };
}

// Both kinds go through the same taps and differ only in the type, the number series and the step
// that is logged.
test.each([
  ['D', { DistType: 16, DistNumber: 'DST00001' }, 341],
  ['SO', { DistType: 97, DistNumber: 'SOC00001' }, 342],
])('what is found in the shop is at the company, and no van has changed: %s', async (kind, number, step) => {
  const { t, tap, find, rows } = await openCheck(kind);
  await t.tap('item', 'Still water 600 ml');
  // 6 goes on the shelf and 12 into the store room. The first IsExist, confirmed with yes, clears
  // both, and the second ticks the item again. So only the 5 that is typed last may be saved.
  await tap('6', 'field1', '1', '2', 'IsExist', 'yes', 'IsExist', 'field0', '5', 'ok');
  await find('Olive oil 250 ml');
  await tap('IsExist', 'ok', 'Next');
  expect(t.shown()).toMatch(/600 ml .* Olive oil 250 ml In the shop/);
  await tap('Next', 'yes');

  expect(await t.rows('SELECT * FROM bfruDistributionHeader')).toMatchObject([number]);
  // The oil was ticked and never counted. It has a row all the same, since the row itself says
  // that it is there.
  expect((await rows()).map(Object.values)).toEqual([
    ['0', 5, 0],
    ['0', 0, 0],
  ]);
  expect(await t.rows('SELECT 1 FROM bfruVanStockMove')).toEqual([]);
  expect(await t.rows(`SELECT HHActionID FROM bfruHHUserLog WHERE HHActionID = ${step}`)).toHaveLength(1);
  await t.run(() => t.app.sync.fullUpload());
  expect(await t.company.uploaded('bfruDistributionHeader')).toMatchObject([number]);
});

// The 7 is counted before dates are switched on, and the 5 with a date takes its place. The row of
// the 330 ml stays first, as that item was entered first, though its date came last.
test('goods by their dates, which go when nobody wants them any more, while the quantities stay', async () => {
  const { t, tap, rows } = await openCheck('D');
  await t.tap('item', 'Still water 330 ml');
  await tap('7', 'ok', 'DistItemIsBatch');
  await t.tap('item', 'Still water 600 ml');
  await tap('addFeature', '3', 'ok');
  await t.tap('item', 'Still water 330 ml');
  await tap('addFeature', '5', 'ok', 'Next', 'Next', 'yes');
  const date = '02-03-2026 00:00:00';
  expect((await rows()).map(Object.values)).toEqual([
    [date, 5, 0],
    [date, 3, 0],
  ]);

  // The yes answers the question whether the dates may go. The same 5 and 3 must remain, now under
  // batch '0'.
  await t.open('sales-invoice', { featureCode: 'D', DistributionNumber: 'DST00001' });
  await tap('DistItemIsBatch', 'yes', 'Next', 'Next', 'yes');
  expect((await rows()).map(Object.values)).toEqual([
    ['0', 5, 0],
    ['0', 3, 0],
  ]);
});

// The test data already has two dates for the milk, before anything is saved here. One is deleted
// and the other counted, and the next check must begin with the remaining one alone.
test('a count by dates begins with those of the last one', async () => {
  const { t, tap, find, rows } = await openCheck('D');
  const shownDates = async () => {
    await tap('DistItemIsBatch');
    await find('Fresh milk 1 L');
    // Only dates with a quantity in pieces behind them count, which leaves out other dates on the
    // screen.
    return t.shown().match(/\d\d\/\d\d\/\d{4}(?= \d+ pc)/g);
  };
  expect(await shownDates()).toEqual(['06/03/2026', '13/03/2026']);
  await t.tap('entry', '06/03/2026');
  await tap('deleteFeature', '3', 'ok', 'Next', 'Next', 'yes');
  expect((await rows()).map(Object.values)).toEqual([['13-03-2026 00:00:00', 3, 0]]);

  await t.open('sales-invoice', { featureCode: 'D' });
  expect(await shownDates()).toEqual(['13/03/2026']);
});

test('an item has the last picture that was taken of it; those of a count that is given up go', async () => {
  const { t, tap, find } = await openCheck('D');
  const { images } = t.app.core;
  const pictures = () => t.rows('SELECT PictureID FROM bfruDistributionDetail');
  const takePicture = () => tap('TakePicture', 'capture', 'confirm');
  await find('Olive oil 250 ml');
  await takePicture();
  await takePicture();
  // Read before the save, while both pictures still wait to be sent. Saving keeps the second,
  // which the row names, and drops the first.
  const [first, second] = images.waiting;
  await tap('ok', 'Next', 'Next', 'yes');
  expect([await pictures(), images.waiting]).toEqual([[{ PictureID: second }], [second]]);

  await t.open('sales-invoice', { featureCode: 'D', DistributionNumber: 'DST00001' });
  await find('Olive oil 250 ml');
  await takePicture();
  // Leaves the corrected check without saving. The picture taken in it goes, while the saved one
  // must keep its place in the row and in the queue.
  await t.run(() => t.app.core.removePanel());
  expect([await pictures(), images.waiting, first]).toEqual([[{ PictureID: second }], [second], first]);
});

// The last column lists the taps, divided by spaces. A plus stands for a number that is typed and
// then added: '+WD-17' fills ItemBatch and taps addFeature. In the third case the number is asked
// for only after the quantity, on the way to the save.
test.each<[string, Record<string, number>, string, string]>([
  ['told one by one', {}, 'Hot and cold dispenser', '+WD-17 ok Next Next yes'],
  ['as booklets are', {}, 'Water coupons', '+WD-17 ok Next Next yes'],
  ['counted first', { DistributionQtyMode: 2 }, 'Hot and cold dispenser', '1 ok Next Next +WD-17 ok yes'],
  ['only counted', { DistributionQtyMode: 1 }, 'Hot and cold dispenser', '1 ok Next Next yes'],
])('goods with numbers of their own: %s', async (_, settings, item, taps) => {
  const { t, tap, find, rows } = await openCheck('D', settings);
  await find(item);
  for (const key of taps.split(' ')) {
    if (key.startsWith('+')) await t.type('ItemBatch', key.slice(1));
    await tap(key.startsWith('+') ? 'addFeature' : key);
  }
  // A number that was typed becomes the batch, and goods that are only counted keep '0'. The
  // quantity is 1 either way.
  expect((await rows()).map(Object.values)).toEqual([[taps.includes('+') ? 'WD-17' : '0', 1, 0]]);
});

// The last column is the field that the keypad waits for after the tap. In the third case type 2
// counts on the shelf alone, so no store room is asked for. The item is on the voucher in all
// three.
test.each([
  ['ticked, and no more', {}, undefined],
  ['counted in the store room at once', { DefaultDistributionPlace: 2 }, 'DistributionStoreQty'],
  [
    'where nobody goes into the store room',
    { DefaultDistributionPlace: 1, DefaultDistributionType: 2 },
    undefined,
  ],
])('goods are there with one tap: %s', async (_, settings, asked) => {
  const { t } = await openCheck('D', settings);
  await t.tap('CheckBox', 'Still water 600 ml');
  const { keypad, voucher } = screenOf(t);
  expect([keypad.fieldName, voucher.filled[0]?.ItemNameLan1]).toEqual([asked, 'Still water 600 ml']);
});

// Unticking counted goods asks first: no keeps the 6, yes removes it.
test('a slip takes nothing off that was counted, and whoever has only written a note is asked before it is lost', async () => {
  const { t, tap, rows } = await openCheck('D');
  await t.tap('item', 'Still water 600 ml');
  await tap('6', 'ok');
  await t.tap('CheckBox', 'Still water 600 ml');
  expect(t.message()).toBe('NotInShop');
  await tap('no');
  expect(screenOf(t).voucher.filled).toHaveLength(1);
  await t.tap('CheckBox', 'Still water 600 ml');
  await tap('yes', 'noteButton');
  await t.type('Notes', 'Shelf is being rebuilt');
  // No goods are left on the check by now, so it is the note alone that brings up the question.
  await tap('ok', 'backButton');
  expect(t.message()).toBe('CancelDistribution');
  await tap('no');
  await t.tap('CheckBox', 'Still water 330 ml');
  await tap('Next', 'Next', 'yes');
  expect(await t.rows('SELECT DistNote FROM bfruDistributionHeader')).toEqual([
    { DistNote: 'Shelf is being rebuilt' },
  ]);
  // The row is that of the 330 ml, as the 600 ml was taken back.
  expect(await rows()).toHaveLength(1);
});

// A long press opens the page in place of the keypad. Its picture button reads 'Take a new
// picture' once there is one.
test('the page of an item tells where it was found, and takes its picture', async () => {
  const { t, tap } = await openCheck('D');
  await t.hold('item', 'Still water 600 ml');
  await tap('CheckBox', 'DistributionShelfQty', '5', 'ok', 'TakePicture', 'capture', 'confirm');
  expect(t.shown()).toMatch(/Shelf 5 pc Store room 0 In the shop Take a new picture/);
  expect(screenOf(t).voucher.filled).toHaveLength(1);
});

// Type 1 counts no places, so a tap only switches. The 600 ml is tapped twice and is off again
// without a question, which leaves the 330 ml.
test('where it is enough that they are there, a tap says so and takes it back', async () => {
  const { t, tap, rows } = await openCheck('D', { DefaultDistributionType: 1 });
  for (const size of ['600 ml', '330 ml', '600 ml']) await t.tap('CheckBox', `Still water ${size}`);
  await tap('Next', 'Next', 'yes');
  expect(await rows()).toHaveLength(1);
});

test('what was written down is corrected under its number, until the company has it', async () => {
  const { t, tap, find, rows } = await openCheck('D');
  await t.tap('item', 'Still water 600 ml');
  await tap('6', 'ok');
  await find('Olive oil 250 ml');
  await tap('IsExist', 'ok', 'Next', 'Next', 'yes');

  await t.open('sales-invoice', { featureCode: 'D' });
  // Loads the saved check into the new one that is open. The 4 replaces the 6, the untouched oil
  // stays, and no second number is used.
  await tap('LastDistribution');
  await t.tap('item', 'Still water 600 ml');
  await tap('4', 'ok', 'Next', 'Next', 'yes');
  expect(await t.rows('SELECT DistNumber FROM bfruDistributionHeader')).toEqual([{ DistNumber: 'DST00001' }]);
  expect((await rows()).map(Object.values)).toEqual([
    ['0', 4, 0],
    ['0', 0, 0],
  ]);

  await t.run(() => t.app.sync.fullUpload());
  // After the upload there is nothing left to correct under this number, so the screen refuses it.
  await t.open('sales-invoice', { featureCode: 'D', DistributionNumber: 'DST00001' });
  expect(t.message()).toBe('VoucherNotEditable');
});

test("a check that is corrected on the road stays its shop's and its visit's", async () => {
  const { t, tap } = await openCheck('D');
  await t.tap('CheckBox', 'Still water 600 ml');
  await tap('Next', 'Next', 'yes');
  // All that a correction must leave alone, with the date of the last distribution that is kept at
  // the customer.
  const header = () =>
    t.rows(`SELECT h.CustomerID, JourneyNo, VisitNo, h.RouteID, DistNumber, DistDate, _LastDistributionDate
      FROM bfruDistributionHeader h JOIN bfrdCustomer c ON c.CustomerID = h.CustomerID`);
  const before = await header();
  await t.run(() => t.app.customer.exitCustomer());
  // A minute passes, so that a date written anew would differ from the first.
  await t.wait(60_000);
  await t.open('merch-distribution', { DistType: 16, DistNumber: 'DST00001' });
  // A new one is not taken for it.
  await t.open('merch-distribution');
  expect(t.message()).toBe('closeOpenPanel');
  await t.tap('ok');
  await t.tap('CheckBox', 'Still water 330 ml');
  await tap('Next', 'Next', 'yes');
  expect([await header(), await t.rows('SELECT ItemID FROM bfruDistributionDetail')]).toEqual([
    before,
    [expect.anything(), expect.anything()],
  ]);
  // One entry for each save. The second is made outside the visit and must still name the shop.
  const logged = await t.rows(
    'SELECT HHLogCustomCharField1 AS customer FROM bfruHHUserLog WHERE HHActionID = 341',
  );
  expect(logged.map(({ customer }) => Number(customer))).toEqual([
    before[0]!.CustomerID,
    before[0]!.CustomerID,
  ]);
});

test('where the company wants one check a day, it goes on until the company has it', async () => {
  const { t, tap, rows } = await openCheck('D', { DistributionDailyFrequency: 1 });
  // The second round opens the check of the first, so its item is added to the one already there.
  // The screen then shows two found, in two rows.
  for (const size of ['600 ml', '330 ml']) {
    await t.tap('CheckBox', `Still water ${size}`);
    await tap('Next', 'Next', 'yes');
    // As an upload without a network leaves it.
    await t.run(() => t.app.sync.getUploadData());
    await t.open('merch-distribution');
  }
  expect([t.shown(), await rows()]).toEqual([
    expect.stringContaining('Found 2'),
    [expect.anything(), expect.anything()],
  ]);
  await tap('backButton');
  // Now the company has it, and the same day begins again with an empty check.
  await t.run(() => t.app.sync.fullUpload());
  await t.open('merch-distribution');
  expect(t.shown()).toContain('Choose the items 0');
});

// Quantities are those of the shelf and the store room after one scan, which counts 12. Without a
// setting the last counted place is taken, the store room. In the third case the store room is
// asked for but not counted, so the shelf takes its place.
test.each<[string, Record<string, number>, number[]]>([
  ['in the store room', {}, [0, 12]],
  ['where the company says', { DefaultDistributionPlace: 1 }, [12, 0]],
  ['where they are counted at all', { DefaultDistributionPlace: 2, DefaultDistributionType: 2 }, [12, 0]],
])('scanned goods are counted %s', async (_, settings, counted) => {
  const { t } = await openCheck('D', { BarcodeCounting: 1, DefaultDistributionType: 4, ...settings });
  const { itemStore } = screenOf(t);
  const water = itemStore.rows.find(({ ItemNameLan1 }) => ItemNameLan1 === 'Still water 600 ml')!;
  await t.scan(water.ItemUnitBarcode2!);
  expect([water.DistributionShelfQty, water.DistributionStoreQty]).toEqual(counted);
  // By dates, a scan opens the item and waits for the date on the pack, with nothing counted yet.
  await t.tap('DistItemIsBatch');
  await t.scan(water.ItemUnitBarcode2!);
  expect(t.shown()).toMatch(/Date on pack [\d/]+ Nothing here yet/);
});
