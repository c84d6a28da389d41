/*
 * Makes orders through the keypad and follows them into the order tables, the user log and the
 * upload. The first test takes three kinds of order along the same path and compares the warehouse
 * before and after. The second follows one quota through several orders, where each step relies on
 * what the earlier ones stored, uploaded or gave up, so their order matters.
 */
import { expect, test } from 'vitest';
import { openVoucherScreen, screenOf, tapAll } from './testScreen.ts';

/** The salesman at a customer's, where he opens the entry of his menu. */
async function open(featureCode: string) {
  const { t } = await openVoucherScreen({ featureCode });
  return t;
}

test.each([
  ['O', { OrderType: 1, OrderNumber: 'ORD00031' }],
  ['CO', { OrderType: 93, OrderNumber: 'CSR00001' }],
  ['QUO', { OrderType: 105, OrderNumber: 'QUO00005' }],
])('what is ordered stays in the warehouse, and the company has it: %s', async (featureCode, number) => {
  const t = await open(featureCode);
  // The sum over all goods, read once before the order and once after it; an equal sum shows that
  // saving took nothing out.
  const held = () => t.rows('SELECT SUM(OwnerItemQty) FROM bfrdOwnerItemQty');
  const before = await held();
  await t.tap('item', 'Still water 600 ml');
  // Two packs, then `field1` moves to the free goods for one pack more. With 12 in a pack, 24 and
  // 12 are stored.
  for (const key of ['2', 'field1', '1', 'ok']) await t.tap(key);
  await t.type('searchtext', 'whole chicken');
  await t.tap('item', 'Whole chicken');
  // Three pieces of goods by weight: 3 is stored as the count and 3 × 1100 = 3300 as the quantity.
  for (const key of ['3', 'ok']) await t.tap(key);
  await t.tap('Next');
  expect(t.shown()).toMatch(/600 ml .* 2 pk 1 pk free Whole chicken .* 3 pc/);
  await t.tap('Next');
  await t.tap('yes');

  expect(await t.rows('SELECT * FROM bfruOrderHeader')).toMatchObject([{ ...number, OrderStatusID: 'A' }]);
  expect(await t.rows('SELECT * FROM bfruOrderDetail ORDER BY Id')).toMatchObject([
    { ...number, OrderItemQty: 24, OrderItemBonusCustomQty: 12 },
    { ...number, OrderItemQty: 3300, OrderItemCWQty: 3 },
  ]);
  expect(await held()).toEqual(before);
  expect(await t.rows('SELECT HHLogTransNumber FROM bfruHHUserLog WHERE HHActionID = 18')).toEqual([
    { HHLogTransNumber: number.OrderNumber },
  ]);
  // The header must reach the company under the number that the device gave it.
  await t.run(() => t.app.sync.fullUpload());
  expect(await t.company.uploaded('bfruOrderHeader')).toMatchObject([number]);
});

test('a quota is for all orders together, until the company has taken them off it', async () => {
  const t = await open('O');
  const setQuota = () =>
    t.rows("UPDATE bfrdItem SET QuotaQty = 24 WHERE ItemNameLan1 = 'Still water 600 ml'");
  const order = async (boxes: string) => {
    await t.open('sales-invoice', { featureCode: 'O' });
    await t.tap('item', 'Still water 600 ml');
    await tapAll(t, boxes, 'ok');
  };
  // One pack is 12 pieces. With 24 of the quota used by the saved order, even that needs an
  // approval. The order is then given up, so it uses no quota and the next one starts empty.
  const orderTooMuch = async () => {
    await order('1');
    await t.approve('EXDQUOTAQTY');
    await tapAll(t, 'backButton', 'yes');
  };
  await setQuota();
  await order('2');
  await tapAll(t, 'Next', 'Next', 'yes');
  await orderTooMuch();

  // One that is changed wants its own goods only once.
  await t.open('sales-invoice', { featureCode: 'O', OrderType: 1, OrderNumber: 'ORD00031' });
  // The quota is spent, yet the line shows 24: the order's own 24 pieces are given back to it
  // while it is changed.
  expect(screenOf(t).voucher.filled).toMatchObject([{ OrderItemQty: 24, QuotaQty: 24 }]);
  await tapAll(t, 'backButton', 'yes');

  await t.run(() => t.app.sync.fullUpload());
  // An upload alone frees nothing; the order still counts against the quota.
  await orderTooMuch();
  await t.run(() => t.app.sync.fullSync());
  // After the full sync the quota is written once more. Now 24 pieces pass unasked, which they
  // would not if the first order still counted.
  await setQuota();
  await order('2');
  expect(screenOf(t).voucher.filled).toMatchObject([{ OrderItemQty: 24 }]);
});
