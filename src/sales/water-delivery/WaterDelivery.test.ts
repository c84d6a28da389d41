/*
 * Drives the water delivery screen in a test app with a database: coupons are typed and scanned,
 * then the visible text, the messages and the written rows are checked. One test follows a
 * delivery until it is saved and sees that its coupon is refused afterwards. The other restarts
 * the app between reading coupons and looking at them. Both open a customer visit before the
 * screen.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';

test('coupons add up to goods, count once, and are used for good once the delivery is saved', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.open('sales-waterdelivery');
  // Typed in Arabic-Indic digits on purpose: readBarcode has to turn them into 5001 before it
  // looks for the coupon.
  await t.type('CouponSerial', '٥٠٠١');
  await t.tap('Scan');
  await t.scan('5002');
  await t.scan('6010');
  // Item 1014 is in all three coupons with 6 pieces each, and 18 pieces show as 1 pack and 6
  // pieces.
  expect(t.shown()).toMatch(/Still water 1.5 L 1 pk 6 pc 1014 Still water 600 ml 1 pk .* Items 3 Coupons 3/);
  for (const [serial, message] of [
    ['5002', 'CouponAlreadyScanned'],
    ['6001', 'BookletCouponUsed'],
    ['9999', 'InvalidCouponSerial'],
    ['water', 'InvalidCouponSerial'],
  ] as const) {
    await t.scan(serial);
    expect(t.message()).toBe(message);
    await t.tap('ok');
  }
  await t.tap('Confirm');
  await t.tap('yes');

  const number = { BookletCouponType: 1016, BookletCouponNumber: 'WTR00001', DepartmentID: 1 };
  expect(await t.rows('SELECT * FROM bfruBookletCouponHeader')).toMatchObject([number]);
  const delivered = await t.rows('SELECT * FROM bfruBookletCouponDetail ORDER BY Id');
  // Lines are kept for each coupon and item, not summed as on the screen: 1014 stands here three
  // times with 6.
  expect(delivered.map((row) => [row.GeneratedBookletCouponID, row.ItemID, row.ItemQty])).toEqual([
    [100, 1014, 6],
    [101, 1014, 6],
    [209, 1013, 12],
    [209, 1014, 6],
    [209, 1031, 6],
  ]);

  const isUsed = async () => {
    await t.open('sales-waterdelivery');
    await t.scan('5002');
    expect(t.message()).toBe('BookletCouponUsed');
    await t.tap('ok');
    await t.run(() => t.app.core.removePanel(t.app.core.panels.at(-1)!));
  };
  await isUsed();
  await t.run(() => t.app.sync.fullSync());
  // With the app's own lines gone, only the status of the downloaded coupon can still tell that it
  // was used.
  await t.run(() => t.app.data.transaction((tx) => tx.executeSql('DELETE FROM bfruBookletCouponDetail')));
  await isUsed();
});

test('coupons that were read are there again after the app was killed, without those that are used by then', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.open('sales-waterdelivery');
  for (const serial of ['5001', '5002']) await t.scan(serial);
  // Coupon 100 has the serial 5001. Status 2 counts as used, so only the 6 pieces of 5002 come
  // back.
  await t.app.data.transaction((tx) =>
    tx.updateData({
      bfrdGeneratedBookletCoupon: [
        { pk: { GeneratedBookletCouponID: 100 }, dt: { GeneratedBookletCouponStatusID: 2 } },
      ],
    }),
  );
  await t.restart();
  await t.signIn('sami');
  expect(t.shown()).toMatch(/Still water 1.5 L 6 pc .* Coupons 1/);
});
