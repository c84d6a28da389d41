/*
 * Plays the salesman at the order screen: taps, typed digits, scans and approvals go in through
 * the test app, and the shown text, the messages and the device's tables are what is checked. Each
 * test starts an app with the settings it needs, visits a customer and opens the order, mostly
 * through openOrder. From there the path is list, basket, promotions if any were earned, summary,
 * saving, and each tap on Next moves one step. That is why the number of these taps differs
 * between tests.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { MenuState } from '../../core/menu/menuEntries.ts';

/**
 * The customer has to be visited before the menu entry is opened. The code chooses the kind of
 * order; without one it is a paid order.
 */
async function openOrder(settings = {}, code: 'sales-order' | 'sales-order.{isFree:true}' = 'sales-order') {
  const t = await startTestApp({ user: 'sami', settings });
  await t.visitCustomer();
  await t.open(code);
  return t;
}

/** So many boxes of an item. */
async function order(t: TestApp, item: string, ...digits: string[]): Promise<void> {
  // The keypad takes one key at a time, so 100 is passed as '1', '0', '0'. The closing ok is added
  // here, and a single '0' takes the item off the order again.
  await t.tap('item', item);
  for (const key of [...digits, 'ok']) await t.tap(key);
}

/**
 * Also false where the menu has no entry of that code.
 */
const isDone = (t: TestApp, code: string): boolean =>
  t.app.menu.menuStore.find(({ MenuCode }) => MenuCode === code)?.MenuOperationState === MenuState.Finished;

const header = (t: TestApp) => t.rows('SELECT * FROM bfruOrderHeader ORDER BY Id');
/**
 * Sorted by item and not by entry, so the expected rows follow the ItemID.
 */
const lines = (t: TestApp) =>
  t.rows('SELECT ItemID, OrderItemQty, OrderItemBonusProQty FROM bfruOrderDetail ORDER BY ItemID');

test('from the list over basket and promotions to a saved order, which can be changed until the company has it', async () => {
  const t = await openOrder();
  await order(t, 'Still water 600 ml', '2');
  await order(t, 'Orange juice 200 ml', '2');
  // The price is changed on the item's own page. It then differs from the price list, which is why
  // CHNGITMPRICE has to be approved before going on.
  await t.tap('item', 'Still water 600 ml');
  await t.tap('ItemPage');
  await t.tap('ItemPrice');
  for (const key of ['5', 'ok']) await t.tap(key);
  await t.approve('CHNGITMPRICE');
  await t.tap('basket');
  expect(t.shown()).toMatch(/Still water 600 ml .* 2 pk Orange juice 200 ml .* 2 pk Quantity 4 pk/);
  await t.tap('Next');
  // Two packs of juice are 12 pieces and earn 2 more. The water, also two packs, is stored as 24
  // pieces, and the 2 given pieces get a row of their own.
  expect(t.shown()).toMatch(/Orange juice: 12 \+ 2/);
  await t.tap('Next');
  await t.type('OrderNote', 'Ring twice');
  await t.tap('Next');

  const own = { DocumentType: 1, DocumentNumber: 'ORD00031' };
  const number = { OrderType: 1, OrderNumber: 'ORD00031', OrderSerial: 31, ...own };
  expect(await header(t)).toMatchObject([
    { ...number, OrderNote: 'Ring twice', OrderDeliveryDate: expect.stringMatching(/^20260304/) },
  ]);
  // Kept to compare with the total after the juice has been taken off.
  const [{ OrderTotalVal: total } = {}] = await header(t);
  expect(await lines(t)).toMatchObject([
    { OrderItemQty: 24 },
    { OrderItemQty: 12 },
    { OrderItemBonusProQty: 2 },
  ]);
  expect(isDone(t, 'sales-order')).toBe(true);

  // Read after both savings: two rows after the first, four after the second.
  const logged = () =>
    t.rows('SELECT HHActionID, HHLogACCode FROM bfruHHUserLog WHERE HHActionID IN (18, 355) ORDER BY Id');
  expect(await logged()).toEqual([
    { HHActionID: 355, HHLogACCode: '4711' },
    { HHActionID: 18, HHLogACCode: null },
  ]);

  // The stored order is changed. Without the juice nothing is earned, so the promotions are
  // skipped and the second Next already shows the summary with its delivery day.
  await t.open('sales-order');
  await t.tap('EarlierOnes');
  await t.pick('ORD00031');
  await order(t, 'Orange juice 200 ml', '0');
  for (const key of ['Next', 'Next']) await t.tap(key);
  expect(t.shown()).toMatch(/04\/03\/2026/);
  await t.tap('Next');
  // Still a single header with the same number: saving again replaces the order and uses up no
  // further number, so the serial stands at 32, one after 31.
  expect(await header(t)).toMatchObject([{ ...number, OrderNote: 'Ring twice' }]);
  expect((await header(t))[0]?.OrderTotalVal).toBeLessThan(Number(total));
  expect(await lines(t)).toMatchObject([{ OrderItemQty: 24 }]);
  expect(await logged()).toHaveLength(4);
  expect(await t.rows('SELECT * FROM bfruProOutput')).toEqual([]);
  expect(await t.rows("SELECT CurrentSerial FROM bfrdOwnerVou WHERE VouTypeCode = 'ORDER'")).toEqual([
    { CurrentSerial: 32 },
  ]);

  // After the upload the order can no longer be opened for a change, even when asked for by its
  // number.
  await t.run(() => t.app.sync.fullUpload());
  expect(await t.company.uploaded('bfruOrderHeader')).toMatchObject([number]);
  await t.open('sales-order', { OrderType: 1, OrderNumber: 'ORD00031' });
  expect(t.message()).toBe('VoucherNotEditable');
});

// Its number comes from a series of its own, and only its own menu entry is marked as finished.
// Three taps on Next are enough, as there are no promotions to settle, but it has to be signed.
test('a free order costs nothing and earns nothing, and has numbers and a mark of its own', async () => {
  const t = await openOrder({}, 'sales-order.{isFree:true}');
  await order(t, 'Orange juice 200 ml', '1');
  for (const key of ['Next', 'Next', 'Next']) await t.tap(key);
  await t.sign();
  expect(await header(t)).toMatchObject([{ OrderType: 2, OrderNumber: 'FOR00001', OrderTotalVal: 0 }]);
  expect(await t.rows('SELECT * FROM bfruHHUserLog WHERE HHActionID BETWEEN 350 AND 357')).toEqual([]);
  expect([isDone(t, 'sales-order.{isFree:true}'), isDone(t, 'sales-order')]).toEqual([true, false]);
});

// With 0 the check for full outputs refuses first. With 1 that check lets less pass, and the next
// one reports that the promotion is not completed.
test.each([
  [0, 'PromotionMustFilled'],
  [1, 'PromotionNotCompleted'],
])(
  'less than was earned is given where the company allows it: %s',
  async (AllowDecreaseProOutput, message) => {
    const t = await openOrder({ AllowDecreaseProOutput });
    await t.type('searchtext', 'tomato paste 70');
    await order(t, 'Tomato paste', '4');
    await t.tap('Next');
    await t.tap('Next');
    await t.tap('Next');
    expect(t.message()).toBe(message);
  },
);

// The setting 2 is neither never (0) nor always (1), so the first switch needs the approval. It
// covers the whole order: switching on and off again asks no more, and the promotion ends up left
// out.
test('a promotion is left out with one approval for the whole order', async () => {
  const t = await openOrder({ AllowNotApplayPromotion: 2 });
  await order(t, 'Orange juice 200 ml', '2');
  await t.tap('Next');
  await t.tap('Next');
  await t.tap('switch');
  await t.approve('ALLOWDISABLEPRO');
  for (const _ of ['on', 'off']) await t.tap('switch');
  await t.tap('Next');
  expect(t.shown()).not.toContain('Orange juice 330 ml');
});

test('an order without a value is a slip, and is not saved', async () => {
  const t = await openOrder();
  await order(t, 'Still water 600 ml', '2');
  await t.tap('item', 'Still water 600 ml');
  await t.tap('ItemPage');
  // The cash discount goes to 0 first, because both discounts together may not exceed 100%. Then
  // 100% on the item brings the total to nothing.
  await t.tap('CashDiscountPer');
  for (const key of ['0', 'ok']) await t.tap(key);
  await t.tap('ItemDiscountPer');
  for (const key of ['1', '0', '0', 'ok']) await t.tap(key);
  await t.tap('Next');
  await t.tap('Next');
  await t.tap('Next');
  expect([t.message(), await header(t)]).toEqual(['TotalOrderLessThanZero', []]);
  await t.tap('ok');
});

// The app is restarted before anything was saved. After signing in, the basket is there at once,
// without a new visit or opening the order again.
test('what was entered outlives a killed app', async () => {
  const t = await openOrder();
  await order(t, 'Still water 600 ml', '2');
  await t.restart();
  await t.signIn('sami');
  await t.tap('basket');
  expect(t.shown()).toContain('Still water 600 ml');
});

test('whoever may not order, or owes too much, needs an approval, each once', async () => {
  const t = await startTestApp({ user: 'sami', settings: { AllowExceedOutStandingCountLimit: 1 } });
  await t.visitCustomer();
  const owes = 'SELECT CustomerID FROM bfrdInvoiceAging GROUP BY CustomerID LIMIT 1';
  // Must happen before the order is opened, since opening it asks for the approvals. All customers
  // are changed, so whichever one the query finds is restricted too.
  await t.run(() =>
    t.app.data.transaction((tx) =>
      tx.executeSql(`UPDATE bfrdCustomer SET RestrictionOrderTaking = 1, CustomerOutstandingInvoice = 1`),
    ),
  );
  const [{ CustomerID } = {}] = await t.rows(owes);
  await t.open('sales-order', { CustomerID: Number(CustomerID) });
  await t.approve('ALLOWORDER');
  await t.approve('EXDOUTSTANDINV');
  expect(t.shown()).toContain('Still water');
});

test('a scan opens the unit that it stands on; again it adds one; where one item is shown, it shows another', async () => {
  const t = await openOrder({ BarcodeCounting: 1 });
  const items = await t.rows<{ ItemNameLan1: string; ItemUnitBarcode2: string }>(
    "SELECT * FROM bfrdItem WHERE ItemNameLan1 IN ('Still water 200 ml', 'Orange juice 200 ml') ORDER BY ItemID",
  );
  // Relies on the sorting by ItemID: the water comes first.
  const [water, juice] = items.map(({ ItemUnitBarcode2 }) => ItemUnitBarcode2);
  await t.scan(water!);
  await t.tap('1');
  // The keypad is still open with 1 in it, so the second scan makes it 2.
  await t.scan(water!);
  await t.tap('ok');
  expect(t.shown()).toMatch(/Still water 200 ml 2 pk/);
  await t.tap('item', 'Still water 200 ml');
  await t.tap('ItemPage');
  // No keypad is open on the item's page, so the scan changes the item shown and enters nothing:
  // Ordered stays 0. The discount typed next belongs to the juice.
  await t.scan(juice!);
  expect(t.shown()).toMatch(/Orange juice 200 ml .* Ordered 0/);
  await t.tap('ItemDiscountPer');
  for (const key of ['5', 'ok']) await t.tap(key);
  expect(t.shown()).toMatch(/Discount 5%/);
  await t.scan('unknown');
  expect(t.message()).toBe('InvalidBarcode');
});
