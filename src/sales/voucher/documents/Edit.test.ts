/*
 * Saves vouchers through the screens of a test app, opens them again and compares what the
 * device's tables hold before and after. Most tests work on an order, one on a check of goods in a
 * shop. The helpers start the app with a customer being visited and tap keys in turn; the state
 * that counts is in the tables, so a test reads its rows before the voucher is opened again. The
 * order of the steps matters, as each save builds on the one before.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../../tests/app.ts';
import { TO_DELETE } from '../../../core/images/Images.ts';
import { kindOf } from '../../model/voucherKinds.ts';
import { screenOf } from '../testScreen.ts';
import { readEarlierOnes, readStoredOrder } from './storedOrder.ts';

async function visit(settings: Record<string, string | number> = {}) {
  const t = await startTestApp({ user: 'sami', settings });
  await t.visitCustomer();
  return t;
}

/**
 * A plain string is the key alone; a pair also gives the text that tells apart elements with the
 * same key, such as the items of a list. Each tap is awaited before the next, which may need the
 * page that it opens.
 */
async function tap(t: TestApp, ...keys: (string | [string, string])[]): Promise<void> {
  for (const key of keys) await (typeof key === 'string' ? t.tap(key) : t.tap(...key));
}

const WATER = 'Still water 600 ml';
const JUICE = 'Orange juice 1 L';
/**
 * Rows with a quantity of zero are left out, so only promotions that have really given something
 * are compared.
 */
const promised = 'SELECT ProID, TotalBonusQty FROM bfrdProCustomerIssuedBonus WHERE TotalBonusQty <> 0';

test('an order is changed under its number, and its promotions count once', async () => {
  const t = await visit();
  await t.open("sales-invoice.{featureCode:'O'}");
  await tap(t, ['item', JUICE], '1', '2', 'ok', 'Next');
  // Taps on until the summary is there, so the test does not depend on how many pages come before
  // it.
  while (screenOf(t).page?.name !== 'summary') await t.tap('Next');
  await tap(t, 'Next', 'yes');
  const [before] = await t.rows<{ OrderNumber: string }>('SELECT * FROM bfruOrderHeader');
  const given = await t.rows(promised);
  // Without this the later comparison could hold between two empty lists and prove nothing.
  expect(given.length).toBeGreaterThan(0);
  // Nothing has left the device.
  t.isOnline = false;
  // An upload that fails for want of a connection must leave the order open to changes, which the
  // next steps rely on.
  await t.run(() => t.app.sync.fullUpload());
  t.isOnline = true;

  await t.open("sales-invoice.{featureCode:'O'}");
  await t.tap('EarlierOnes');
  await t.pick(before!.OrderNumber);
  const lines = screenOf(t).voucher.filled.map(({ ItemNameLan1, OrderItemQty }) => [
    ItemNameLan1,
    OrderItemQty,
  ]);
  // The 12 that were typed are cases of 6, hence 72 pieces.
  expect(lines).toEqual([[JUICE, 72]]);
  // The app is started again in the middle of the change. The order must come back with its line
  // and its number, or the save below would make a second one.
  await t.restart();
  await t.signIn('sami');
  await tap(t, ['item', WATER], '5', 'ok', 'Next');
  while (screenOf(t).page?.name !== 'summary') await t.tap('Next');
  await tap(t, 'Next', 'yes');

  expect(await t.rows('SELECT OrderNumber FROM bfruOrderHeader')).toEqual([
    { OrderNumber: before!.OrderNumber },
  ]);
  expect(
    await t.rows('SELECT OrderItemQty FROM bfruOrderDetail WHERE OrderItemQty > 0 ORDER BY OrderItemQty'),
  ).toEqual([{ OrderItemQty: 60 }, { OrderItemQty: 72 }]);
  // The bonus of the first save must be replaced, not added to, when the same order is saved
  // again.
  expect(await t.rows(promised)).toEqual(given);
  await t.run(() => t.app.sync.fullUpload());
  expect(await t.company.uploaded('bfruOrderHeader')).toHaveLength(1);
  await t.open("sales-invoice.{featureCode:'O'}");
  // Once uploaded, the order may no longer be offered for changing.
  expect(t.shown()).not.toContain('Saved ones');
});

test('an order that is opened again still gives what was chosen, and nothing that was refused', async () => {
  const t = await visit();
  const [CORN, TEA, OIL, PASTE, JUICE] = [4042, 6011, 5011, 4061, 1031];
  await t.open("sales-invoice.{featureCode:'O'}");
  // Enters 24 pieces of each item straight into the voucher, as the keypad is not what is tested
  // here.
  await t.run(() => {
    const { voucher } = screenOf(t);
    for (const [id, ItemQty] of [PASTE, TEA, OIL, JUICE].map((id) => [id, 24] as const))
      voucher.enter(voucher.line(id)!, 'Order', { ItemQty });
  });
  await tap(t, 'Next', 'Radio_13', 'Next');
  await tap(t, 'choose', ['EditItemQty', 'Sweet corn'], 'unit1', '4', 'ok');
  await tap(t, ['EditItemQty', 'Green peas'], 'rest', 'ok', 'confirm');
  await tap(t, ['switch', 'Tea'], ['less', 'Orange juice'], '3', 'ok');
  await tap(t, 'Next', 'yes', 'Next', 'yes');
  const rows = () =>
    t.rows<{ ProID: number }>(
      'SELECT ProID, ItemID, TotalBonusQty, TotalDiscountVal FROM bfruProOutput ORDER BY ProID, ItemID',
    );
  const given = await rows();
  // `ProID` 2 is split over two rows: 4 of sweet corn as typed, and 6 from the key `rest`. The
  // lists must also be of the same length, so a further promotion would fail here.
  expect(given).toMatchObject([
    { ProID: 1, TotalBonusQty: 3 },
    { ProID: 2, ItemID: CORN, TotalBonusQty: 4 },
    { ProID: 2, TotalBonusQty: 6 },
    { ProID: 13 },
  ]);

  await t.open("sales-invoice.{featureCode:'O'}");
  await tap(t, 'EarlierOnes');
  await t.pick('ORD');
  await t.restart();
  await t.signIn('sami');
  // Nothing is chosen this time: the pages are only confirmed, so equal rows show that the earlier
  // choices were restored.
  await tap(t, 'Next', 'Next', 'yes', 'Next', 'yes');
  expect(await rows()).toEqual(given);

  // A promotion that has begun since is given.
  const later = '20260302083000000';
  // The order is dated 08:00, the promotion begins at 08:30 and the clock is set to 09:00 (months
  // count from 0 in `Date`). So `ProID` 3 is new to the order, while the other rows stay.
  await t.rows('UPDATE bfrdPromotion SET ProActiveFromDate = ? WHERE ProID = 3', later);
  await t.rows('UPDATE bfruOrderHeader SET OrderDate = ?', '20260302080000000');
  t.setClock(new Date(2026, 2, 2, 9));
  await t.open("sales-invoice.{featureCode:'O'}");
  await tap(t, 'EarlierOnes');
  await t.pick('ORD');
  await tap(t, 'Next', 'Next', 'yes', 'Next', 'yes');
  expect((await rows()).map(({ ProID }) => ProID)).toEqual([1, 2, 2, 3, 13]);
});

test('who may only make orders changes none', async () => {
  const t = await visit();
  const order = {
    OrderType: 1,
    OrderNumber: 'ORD1',
    CustomerID: 101,
    OrderStatusID: 'A',
    OrderDate: '20260302080000000',
  };
  const grant = (Privilege: number) =>
    t.app.data.transaction(async (tx) => {
      const HHUserID = t.app.core.getIntSetting('HHUserID', 0);
      // The old rights go first, so that the inserted row is the only one that can decide.
      await tx.executeSql('DELETE FROM bfrdHHUserPrivilegeVou', []);
      await tx.insertData({
        bfrdHHUserPrivilegeVou: [{ HHUserID, VouType: 1, Privilege, HolidayPrivilege: Privilege }],
      });
    });
  await t.app.data.transaction((tx) => tx.insertData({ bfruOrderHeader: [order] }));
  const changeable = async () => (await readEarlierOnes(t.app, kindOf('O'), 101)).length;
  await grant(1);
  // The list of earlier orders and the reading of a single one must agree: right 1 alone opens
  // neither, and 1 + 4 opens both.
  expect([await changeable(), await readStoredOrder(t.app, 1, 'ORD1')]).toEqual([0, undefined]);
  await grant(1 + 4);
  expect([await changeable(), await readStoredOrder(t.app, 1, 'ORD1')]).toEqual([1, expect.anything()]);
  // Somebody else has taken it who had the device before.
  await t.rows('UPDATE bfruOrderHeader SET _OwnerID = 999');
  expect([await changeable(), await readStoredOrder(t.app, 1, 'ORD1')]).toEqual([0, undefined]);
});

test('an order that is only looked through again costs the same, and its notes are still there', async () => {
  const t = await visit({ OrderClassDiscountMode: 2, EnableUserDefineClassDiscount: 1 });
  // The join has no condition, so each detail is paired with each header. If the changed order
  // were saved as a second one, the rows would multiply and the comparison would fail.
  const order =
    'SELECT OrderTotalVal, h.OrderDiscountVal, ItemID, ItemNote FROM bfruOrderHeader h JOIN bfruOrderDetail d';
  const save = async () => {
    await t.tap('Next');
    while (screenOf(t).page?.name !== 'summary') await t.tap('Next');
    await tap(t, 'Next', 'yes');
  };
  await t.open("sales-invoice.{featureCode:'O'}");
  for (const item of [WATER, 'Olive oil 250 ml', 'Fresh milk 1 L', 'Halva 250 g']) {
    await t.type('searchtext', item);
    await tap(t, ['item', item], '1', 'ok');
  }
  await t.hold('item', 'Halva 250 g');
  await t.tap('ItemNote');
  await t.type('Notes', 'With pistachios');
  await tap(t, 'ok', 'backButton');
  await t.run(() => screenOf(t).voucher.change({ OrderDiscountVal: 1.01 }));
  await save();
  const before = await t.rows(order);
  expect(before).toContainEqual(expect.objectContaining({ ItemNote: 'With pistachios' }));

  await t.open("sales-invoice.{featureCode:'O'}");
  await t.tap('EarlierOnes');
  await t.pick('ORD00031');
  // An item is added and then undone with `Reset`, which must bring back the order as saved, with
  // its discount and its note.
  await tap(t, ['item', JUICE], '1', 'ok', 'Reset', 'yes');
  await save();
  expect(await t.rows(order)).toEqual(before);
});

test('an amount that was taken off an order stays the same when the order is changed to fewer goods', async () => {
  const t = await visit({ OrderClassDiscountMode: 2, EnableUserDefineClassDiscount: 1 });
  await t.open("sales-invoice.{featureCode:'O'}");
  await tap(t, ['item', WATER], '4', 'ok', 'Next', 'OrderDiscountValue', '2', 'ok');
  while (screenOf(t).page?.name !== 'summary') await t.tap('Next');
  await tap(t, 'Next', 'yes');

  await t.open("sales-invoice.{featureCode:'O'}");
  await t.tap('EarlierOnes');
  await t.pick('ORD00031');
  await tap(t, ['item', WATER], '1', 'ok');
  const { header, totals } = screenOf(t).voucher;
  // The discount stays an amount of 2 although the goods fall from 4 to 1; it has not been turned
  // into a percentage that would shrink with them.
  expect([header.OrderDiscountPer, header.OrderDiscountVal]).toEqual([0, 2]);
  // In the totals the 2 is divided by 1.15, which gives about 1.74.
  expect(totals.OrderHeaderDiscountVal).toBeCloseTo(2 / 1.15, 2);
});

test('what was found in a shop is corrected, and so is what the customer may need', async () => {
  // With type 2 only the shelf is counted, so the keypad asks for one quantity.
  const t = await visit({ DefaultDistributionType: 2 });
  // The fixed order matters, as the rows are compared by their position further down.
  const suggested = () => t.rows('SELECT SuggestedQuantity FROM bfrdCustomerSuggestedOrder ORDER BY Id');
  const before = await suggested();
  const open = "sales-invoice.{featureCode:'D'}" as const;
  await t.open(open);
  await tap(t, ['item', WATER], '2', 'ok', 'Next', 'Next', 'yes');

  await t.open(open);
  await t.tap('LastDistribution');
  await tap(t, ['item', WATER], '0', 'ok');
  await tap(t, ['item', JUICE], '1', 'ok', 'Next', 'Next', 'yes');
  expect(await t.rows('SELECT DistNumber, DistShelfQty FROM bfruDistributionDetail')).toEqual([
    // None of it, which is worth knowing.
    { DistNumber: 'DST00001', DistShelfQty: 0 },
    { DistNumber: 'DST00001', DistShelfQty: 1 },
  ]);
  expect(await t.rows('SELECT 1 FROM bfruDistributionHeader')).toHaveLength(1);
  // Keeps the rows that differ from those before the first check. Saving twice may leave at most
  // one of them changed.
  const changed = (await suggested()).filter(
    (row, index) => JSON.stringify(row) !== JSON.stringify(before[index]),
  );
  expect(changed.length).toBeLessThanOrEqual(1);
});

test('pictures belong to their order, also when it is changed, and go with one that is given up', async () => {
  const t = await visit();
  const take = async () => {
    await tap(t, 'MoreInfo', 'VoucherImages', 'TakePicture');
    await t.takePicture();
    await tap(t, 'Back', 'ok');
  };
  const pictures = () =>
    t.rows('SELECT VoucherTypeID, VoucherNumber, IsAttachment FROM bfruVoucherPicturesData');
  await t.open("sales-invoice.{featureCode:'O'}");
  await tap(t, ['item', JUICE], '1', 'ok');
  await take();
  await t.tap('Next');
  while (screenOf(t).page?.name !== 'summary') await t.tap('Next');
  await tap(t, 'Next', 'yes');
  const one = { VoucherTypeID: 1, VoucherNumber: 'ORD00031', IsAttachment: 0 };
  expect(await pictures()).toEqual([one]);

  await t.open("sales-invoice.{featureCode:'O'}");
  await t.tap('EarlierOnes');
  await t.pick(one.VoucherNumber);
  await take();
  await t.tap('Next');
  while (screenOf(t).page?.name !== 'summary') await t.tap('Next');
  await tap(t, 'Next', 'yes');
  // The picture of the first save must still be there beside the new one, both under the same
  // order number.
  expect(await pictures()).toEqual([one, one]);
  await t.run(() => t.app.sync.fullUpload());
  expect(await t.company.uploaded('bfruVoucherPicturesData')).toHaveLength(2);

  await t.open("sales-invoice.{featureCode:'O'}");
  await take();
  // Read before the panel is removed, as the voucher is reached through its screen.
  const given = screenOf(t).voucher.header.pictures;
  await t.run(() => t.app.core.screens.removePanel());
  // Exactly the picture of the abandoned order is marked for deletion; the two of the saved order
  // must not be in the list.
  expect(t.app.core.images.getImages(TO_DELETE)).toEqual([given[0]!.PictureID]);
});
