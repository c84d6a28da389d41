/*
 * Plays redemptions through the whole app: scans and taps go in, and the visible text, the
 * messages and the database tables are checked. Each test starts its own app, in most cases
 * through a helper that opens the screen at the technicians' customer. The order of the steps
 * matters, because after Confirm a scan is read as the serial of a piece and no longer as a
 * coupon.
 */
import { expect, test } from 'vitest';
import { TECHNICIANS_PLACE } from '../../../sandbox/demo/technicians.ts';
import { startTestApp } from '../../../tests/app.ts';
import type { Customer } from '../../data/tables/customers.ts';

/** At the shop for which technicians work, where he redeems their coupons. */
async function atTechnicians() {
  const t = await startTestApp({ user: 'sami' });
  const [customer] = await t.rows<Customer>(
    'SELECT * FROM bfrdCustomer WHERE CustomerSequence = ?',
    TECHNICIANS_PLACE,
  );
  await t.visitCustomer(customer!.CustomerDescLan1!);
  await t.open('sales-coupontechnician');
  // The codes go in one after the other, each awaited, because a scan builds on what the one
  // before it left.
  const scan = async (...codes: string[]) => {
    for (const code of codes) await t.scan(code);
  };
  /** What was refused, which the user then closes. */
  const refused = async (code: string) => {
    // The message is read before the tap, which closes it.
    await t.scan(code);
    const message = t.message();
    await t.tap('ok');
    return message;
  };
  // Sums the quantity over all rows of the item with status 0, so it doesn't matter which batch
  // the goods left.
  const stock = async (ItemID: number) => {
    const [row] = await t.rows<{ Qty: number }>(
      'SELECT SUM(OwnerItemQty) AS Qty FROM bfrdOwnerItemQty WHERE ItemID = ? AND ItemStatusID = 0',
      ItemID,
    );
    return row!.Qty;
  };
  return { t, scan, refused, stock };
}

const TEA = 6011;
const DISPENSER = 12011;

test('coupons are good for their goods once, whatever happens to the app and its messages', async () => {
  const { t, scan, refused, stock } = await atTechnicians();
  const before = await Promise.all([stock(TEA), stock(DISPENSER)]);
  // The first scan finds its owner.
  await scan('TC1001', 'TC1002', 'TC1003');
  // TC1001 and TC1002 stand for 2 pieces each, which makes 4 from 2 coupons. TC1003 asks for a
  // piece with a serial, and none is chosen yet.
  expect(t.shown()).toMatch(/Jamil Tannous.* 4 pc Coupons: 2.*Serials: 0 of 1/);

  await t.tap('Confirm');
  expect(await refused('WD-1')).toBe('InvalidSerial');
  await scan('WD-4713');
  // The uploads fail from here on, yet the redemption must still succeed on the device and take
  // its goods from the van.
  t.company.fail('InsertUploadRecords', 'lose', { times: 9 });
  await t.tap('ok');
  expect(t.message()).toBe('CouponsRedeemed');
  await t.tap('ok');
  expect(t.shown()).toMatch(/Jamil Tannous Coupons: 0 Samir Fares Coupons: 2/);
  expect(await Promise.all([stock(TEA), stock(DISPENSER)])).toEqual([before[0]! - 4, before[1]! - 1]);

  expect(await refused('TC1001')).toBe('CouponUsed');
  // After upload, restart and sync the coupon must still count as used, whether the device's own
  // document or the customer's coupon table tells so.
  await t.run(() => t.app.sync.fullUpload());
  await t.restart();
  await t.signIn('sami');
  t.company.start();
  await t.run(() => t.app.sync.fullSync());
  while (t.message()) await t.tap('ok');
  await t.open('sales-coupontechnician');
  expect(await refused('TC1002')).toBe('CouponUsed');
  expect(await stock(TEA)).toBe(before[0]! - 4);
  const handedOver = await t.company.uploaded('bfruCouponRedeemItem');
  // The exact list also proves that the repeated uploads brought the document over once: a second
  // copy would add rows.
  expect(handedOver.map(({ ItemID, ItemBatch, ItemQty }) => [ItemID, ItemBatch, ItemQty])).toEqual([
    [TEA, '0', 4],
    [DISPENSER, 'WD-4713', 1],
  ]);
});

test('a coupon that cannot be taken leaves the others as they are', async () => {
  const { t, scan, refused } = await atTechnicians();
  expect(await refused('TC1004')).toBe('CouponUsed');
  expect(await refused('nothing')).toBe('CouponBarcodeInvalid');
  await scan('TC1001');
  expect(await refused('TC1001')).toBe('AlreadyScannedBarcode');
  expect(await refused('TC2002')).toBe('CouponForOtherTech');
  // The codes of a sheet are taken in order until one is refused. TC1003 joins TC1001, TC2001
  // belongs to another technician, and TC1002 is not reached, so the count is 2 and not 3.
  const sheet = ['TC1003', 'TC2001', 'TC1002'].map((coupon_serial) => ({ coupon_serial }));
  expect(await refused(JSON.stringify([{ coupons: sheet }]))).toBe('CouponForOtherTech');
  expect(t.shown()).toMatch(/Coupons 2 Hand over/);

  // The van has no more of them.
  await t.app.data.transaction((tx) => tx.executeSql('DELETE FROM bfrdOwnerItemQty WHERE ItemID = ?', [TEA]));
  // The coupons were accepted while the van still had the goods. Saving reads the stock again, so
  // the refusal comes only now, and no header may be left behind.
  await t.tap('Confirm');
  await scan('WD-4711');
  await t.tap('ok');
  expect(t.message()).toBe('VanHoldsLess');
  await t.tap('ok');
  expect(await t.rows('SELECT * FROM bfruCouponRedeemHeader')).toEqual([]);

  await t.tap('backButton');
  expect(t.message()).toBe('cancelOrder');
  await t.tap('yes');
  expect(t.shown()).toContain('Samir Fares');
});

test('a coupon for several items is taken for all of them or for none', async () => {
  const { t, refused, scan } = await atTechnicians();
  // A second row under the same code makes TC1001 a coupon for two items.
  const more = { CouponBarcode: 'TC1001', CustomerUserID: 1, ItemID: DISPENSER, CouponQty: 1 };
  await t.app.data.transaction((tx) => tx.insertData({ bfrdCustomerUserCoupon: [more] }));
  await scan('TC1001');
  // Each item's row counts the coupon, but the total in the footer stays at 1.
  expect(t.shown()).toMatch(/ 2 pc Coupons: 1 .* 1 pc Coupons: 1 .* Coupons 1 /);

  await t.tap('reset');
  await t.tap('yes');
  await t.app.data.transaction((tx) =>
    tx.updateData({ bfrdCustomerUserCoupon: [{ pk: { ItemID: DISPENSER }, dt: { CouponQty: 99 } }] }),
  );
  // The van could still give the tea, but 99 of the other item are too many, so neither is taken.
  // Without the key to hand over the page is empty again.
  expect(await refused('TC1001')).toBe('VanHoldsLess');
  expect(t.shown()).not.toContain('Hand over');
});

test('a confirmation that comes twice hands over once', async () => {
  const { t, scan } = await atTechnicians();
  await scan('TC2002');
  const screen = t.app.core.getViewController('sales-coupontechnician') as unknown as {
    onRedemptionLabelTap(tap: { key: string }): Promise<void>;
  };
  // The second call starts before the first has been awaited, so it meets a redemption that is
  // still under way.
  await t.run(() => Promise.all([1, 2].map(() => screen.onRedemptionLabelTap({ key: 'Confirm' }))));
  expect(await t.rows('SELECT CouponBarcode FROM bfruCouponRedeemDetail')).toHaveLength(1);
});

test('whoever leaves without having redeemed a coupon is asked once more', async () => {
  const { t, scan } = await atTechnicians();
  // Confirms the exit and answers with the message that follows it, if there is one.
  const leave = async () => {
    await t.run(() => t.app.menu.confirmExitCustomer());
    await t.tap('yes');
    return t.message();
  };
  expect(await leave()).toBe('ExitWithoutRedemption');
  await t.tap('no');
  await scan('TC2002');
  await t.tap('Confirm');
  await t.tap('ok');
  expect(await leave()).not.toBe('ExitWithoutRedemption');
});

test('without technicians there is nothing to redeem', async () => {
  // This visit doesn't name the technicians' customer.
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.open('sales-coupontechnician');
  expect(t.message()).toBe('noTechnicians');
});

test('coupons and pieces are there again after the app was killed, until they are redeemed', async () => {
  const { t, scan } = await atTechnicians();
  await scan('TC1001', 'TC1003');
  await t.tap('Confirm');
  await scan('WD-4713');
  await t.restart();
  await t.signIn('sami');
  // The page comes back without being opened, with the chosen piece still counted. Confirm
  // therefore has no serial to ask for.
  expect(t.shown()).toMatch(/Jamil Tannous.* 2 pc Coupons: 1.*Serials: 1 of 1/);
  await t.tap('Confirm');
  await t.tap('ok');
  await t.restart();
  await t.signIn('sami');
  // Two of his three coupons are gone, and the list of technicians shows that nothing of the
  // finished redemption was restored.
  expect(t.shown()).toContain('Jamil Tannous Coupons: 1 Samir Fares');
});
