/*
 * Drives the app as a salesman with a test double of the company: he opens an order or gift from
 * the list of what waits, goes through the voucher and saves it. Each test starts its own app,
 * changes its tables or settings where the case needs it, and then taps by name. The outcome is
 * checked twice, in what the screen or its message says and in the rows that the save leaves
 * behind. Order matters: settings go in when the app starts, and table changes have to come before
 * the step that reads them.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp, type TestApp } from '../../../../tests/app.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { tapAll } from '../testScreen.ts';

/**
 * The sample data tie these customers to their orders: ORD30001 to ORD30003 wait for the bakery,
 * and the gift GFT30004 for the café. Tests that need another constellation move the rows with
 * SQL.
 */
const BAKERY = 'Saj Corner Bakery';
const CAFE = 'Museum Café';

/** The salesman with a customer, before the orders that wait for him. */
async function openDeliveries(
  customer: string,
  featureCode: 'Y' | 'V' = 'Y',
  settings: Record<string, string | number> = {},
) {
  const t = await startTestApp({ user: 'sami', settings });
  await t.visitCustomer(customer);
  // 'Y' opens the list of orders and 'V' that of gifts. The visit comes first, as it narrows the
  // list to one customer; the tests that only start a journey see the orders of several customers.
  await t.open(`sales-invoice.{featureCode:'${featureCode}'}`);
  return t;
}

/**
 * The cast is not checked, so this holds only while a voucher is the active panel. It looks the
 * panel up at each call, which is why it still finds the right voucher after a restart.
 */
const screenOf = ({ app }: TestApp) => app.core.activePanel as InvoiceController;
const voucherOf = (t: TestApp) => screenOf(t).voucher;

const onVan = async (t: TestApp, ItemID: number) => {
  // The sum covers an item that has more than one row. An aggregate without grouping yields
  // exactly one row, so the first one is there even for an unknown item; its Qty is null then.
  const sum = 'SELECT SUM(OwnerItemQty) AS Qty FROM bfrdOwnerItemQty WHERE ItemID = ?';
  return (await t.rows<{ Qty: number }>(sum, ItemID))[0]!.Qty;
};

test('an order is delivered as it was taken, once, with its promotions, batches and serials', async () => {
  const t = await openDeliveries(BAKERY);
  expect(t.shown()).toMatch(/ORD30001 .* ORD30002 .* ORD30003/);
  await t.tap('OrderGiftDeliveryItem', 'ORD30002');
  expect(t.shown()).toMatch(/Orange juice 330 ml Promotion 2 pk .* Fresh milk 1 L 11 pc/);
  const ordered = { InvoiceItemQty: 12, InvoiceItemPriceUnit1: 2.25, InvoiceItemDiscountPer: 0 };
  expect(voucherOf(t).filled[0]).toMatchObject(ordered);

  await tapAll(t, 'Next', 'Next', 'Next');
  await t.pick('L2'); // the milk
  await t.tap('entry', 'WD-4711');
  await t.tap('entry', 'WD-4712');
  await t.tap('ok');
  expect(t.message()).toBe('ConfirmVoucher');
  await t.tap('yes');
  const { MenuState, menuLevel, menuStore } = t.app.menu;
  const deliveries = menuStore.find(
    ({ MenuCode, MenuLevel }) => MenuCode === "sales-invoice.{featureCode:'Y'}" && MenuLevel === menuLevel,
  );
  // Only ORD30002 has been delivered. Two orders of this customer still wait, so the entry in the
  // menu must not count as done.
  expect(deliveries?.MenuOperationState).toBe(MenuState.NotCompleted);

  const invoice = { InvoiceType: 4, InvoiceNumber: 'INV00007' };
  const order = { OrderType: 1, OrderNumber: 'ORD30002' };
  expect(await t.rows('SELECT * FROM bfruInvoiceHeader')).toMatchObject([{ ...invoice, ...order }]);
  expect(await t.rows('SELECT * FROM bfruDeliveryStatus')).toMatchObject([
    { ...order, ...invoice, OrderStatusID: 'D' },
  ]);
  // IsIssued is 0 because these two free packs were promised with the order. What a delivery earns
  // on top is saved with 1, as the test with the partial order shows.
  expect(await t.rows('SELECT ItemID, TotalBonusQty, IsIssued FROM bfruProOutput')).toEqual([
    { ItemID: 1032, TotalBonusQty: 2, IsIssued: 0 },
  ]);

  // Also a download that comes before the upload does not bring it back.
  const { sync } = t.app;
  // Each kind of synchronization gets its turn, those without an upload first, and the list is
  // opened anew after each. The back button leaves the list, so that the next round starts from
  // the menu again.
  for (const next of [
    () => sync.connect(),
    () => sync.download(),
    () => sync.fullUpload(),
    () => sync.fullSync(),
  ]) {
    await t.run(() => next());
    await t.open("sales-invoice.{featureCode:'Y'}");
    expect(t.shown()).toMatch(/ORD30001 .* ORD30003/);
    expect(t.shown()).not.toContain('ORD30002');
    await t.tap('backButton');
  }
  // An array in toMatchObject must also agree in length: the status has to arrive exactly once,
  // although two of the rounds above upload.
  expect(await t.company.uploaded('bfruDeliveryStatus')).toMatchObject([order]);
});

test('what the van lacks is left out, when he agrees; the prices stay', async () => {
  const t = await openDeliveries(BAKERY);
  await t.tap('OrderGiftDeliveryItem', 'ORD30003');
  expect(t.message()).toBe('OrderDeliveryQtyAvailabily');
  expect(t.shown()).toContain('Tuna in oil 95 g: 6 pk 2 pc missing');
  // Saying no leads back to the list and leaves the order waiting, so the same order can be tapped
  // once more below.
  await t.tap('no');
  expect(t.shown()).toMatch(/ORD30003/);

  await t.tap('OrderGiftDeliveryItem', 'ORD30003');
  await t.tap('yes');
  expect(t.shown()).toMatch(/Tuna in oil 95 g .* 1 ct ordered/);
  // Water stays whole at 12, and tuna is cut to the 22 that the van can give. Its price remains
  // 5.5, since leaving out what is missing does not count as changing the order.
  expect(voucherOf(t).filled).toMatchObject([
    { ItemID: 1013, InvoiceItemQty: 12 },
    { ItemID: 4011, InvoiceItemQty: 22, InvoiceItemPriceUnit1: 5.5 },
  ]);
});

test('an order that is delivered in part still earns what the customer gets once, and has ordered', async () => {
  const t = await openDeliveries(BAKERY);
  // The first two are items, the last is a promotion. The statements below build the case: an item
  // of the order is exchanged, the promotion is attached to the order with its gift, and the
  // customer is marked as having had it.
  const [NECTAR, COCOA, ONCE] = [1041, 13031, 9];
  const { CustomerID } = (
    await t.rows<{ CustomerID: number }>(
      "SELECT CustomerID FROM bfrdDeliveryHeader WHERE OrderNumber = 'ORD30003'",
    )
  )[0]!;
  await t.rows(
    "UPDATE bfrdDeliveryDetail SET ItemID = ? WHERE OrderNumber = 'ORD30003' AND ItemID = 1013",
    NECTAR,
  );
  await t.rows(
    `INSERT INTO bfrdDeliveryPromotionDefinition (OrderID, ProGuid, ProID, ProTemplateID, ProJsonData)
     SELECT 30003, ProGuid, ProID, ProTemplateID, ProJsonData FROM bfrdPromotion WHERE ProID = ?`,
    ONCE,
  );
  await t.rows(
    `INSERT INTO bfrdDeliveryPromotionOutput (OrderID, ProGuid, ProID, ItemID, BatchID, TotalBonusQty, TotalDiscountVal)
     VALUES (30003, '', ?, ?, 0, 2, 0)`,
    ONCE,
    COCOA,
  );
  // The count of 1 is what makes the case: a fresh calculation would find the promotion used up.
  // The 2 cocoa expected below can therefore only come from what the order has promised.
  await t.rows(
    "INSERT INTO bfrdPromotionExecutionCount (CustomerID, ProID, ProExecutionCount, LastCalculationTime) VALUES (?, ?, 1, '')",
    CustomerID,
    ONCE,
  );
  await t.tap('OrderGiftDeliveryItem', 'ORD30003');
  await tapAll(t, 'yes', 'Next');
  expect(voucherOf(t).line(COCOA)!.InvoiceProQty).toBe(2);

  // What comes on top of the order counts with the delivery.
  await tapAll(t, 'Next', 'confirm', 'Next', 'yes');
  // Both kinds stand side by side here: 0 for what came with the order, 1 for what the delivery
  // has earned by itself.
  expect(await t.rows('SELECT ProID, IsIssued FROM bfruProOutput ORDER BY ProID')).toEqual([
    { ProID: 8, IsIssued: 1 },
    { ProID: ONCE, IsIssued: 0 },
  ]);
});

test('where the van lacks only what is free, the order is sold as a whole, and less is given', async () => {
  const t = await openDeliveries(BAKERY);
  // The order takes 12 that are sold and 2 that are free, 14 in all. With 13 on the van only a
  // free one is lacking: the sale stays at 12 and the gift goes down to 1, which makes 13.
  await t.rows('UPDATE bfrdOwnerItemQty SET OwnerItemQty = 13 WHERE ItemID = 1032');
  await t.tap('OrderGiftDeliveryItem', 'ORD30002');
  expect(t.message()).toBe('OrderDeliveryQtyAvailabily');
  await tapAll(t, 'yes', 'Next', 'Next');
  expect(t.message()).toBe('PromisedNotInVan');
  await tapAll(t, 'ok', 'less', '1', 'ok', 'Next', 'yes');
  expect(voucherOf(t).line(1032)).toMatchObject({ InvoiceItemQty: 12, InvoiceProQty: 1 });
});

test('where nothing may be left out, the order waits', async () => {
  // With this setting the shortage cannot be agreed to. The same order that elsewhere asks whether
  // to leave something out now only gives a message to acknowledge, and it still waits after a
  // restart.
  const t = await openDeliveries(BAKERY, 'Y', { AllowCancelChangeDeliveredOrders: 1 });
  await t.tap('OrderGiftDeliveryItem', 'ORD30003');
  expect(t.message()).toBe('OrderDeliveryQtyNotAvailable');
  await t.tap('ok');
  await t.restart();
  await t.signIn('sami');
  expect(t.shown()).toMatch(/ORD30003/);
});

test('scans check the goods of an order, and take no more of them', async () => {
  const t = await openDeliveries(BAKERY);
  await t.tap('OrderGiftDeliveryItem', 'ORD30002');
  await t.scan(voucherOf(t).line(1032)!.ItemUnitBarcode2!);
  expect(t.shown()).toMatch(/Orange juice 330 ml Promotion 2 pk .* Scanned Fresh milk/);
  for (const serial of ['WD-4711', 'WD-4712']) await t.scan(serial);
  const dispenser = voucherOf(t).line(12011)!;
  // The first number is what the order asks for, the second what has been scanned of it. Both
  // serials bring the second up to 2; a third one is turned down with a message, and the ordered
  // quantity stays as it is.
  expect([dispenser.InvoiceItemQty, dispenser.InvoiceSelectedItemQty]).toEqual([2, 2]);
  await t.scan('WD-4713');
  expect(t.message()).toBe('SelectedQtyExceedRequired');
  await t.tap('ok');
  expect(dispenser.InvoiceItemQty).toBe(2);
});

test('the title says which order this is and what becomes of it, in the language of the moment', async () => {
  const t = await openDeliveries(BAKERY);
  await t.tap('OrderGiftDeliveryItem', 'ORD30001');
  await t.tap('Next');
  expect(t.shown()).toMatch(/^Order delivery Summary · ORD30001 · /);
  // The language changes while the summary is open. The title has to be made again from its texts,
  // not kept as it was first written; the order's number stays in it.
  await t.run(() => t.app.core.changeLanguageTo('fr'));
  expect(t.shown()).toMatch(/^Livraison Récapitulatif · ORD30001 · /);
});

test('an order that is changed costs what it does today, and a supervisor allows it', async () => {
  const t = await openDeliveries(BAKERY);
  // The order gets a price that differs from the price list, so that the two can be told apart.
  // 19.2 at 0.8 each means that 24 are ordered.
  await t.app.data.transaction((tx) =>
    tx.executeSql('UPDATE bfrdDeliveryDetail SET OrderItemPrice = 0.8 WHERE ItemID = 1013'),
  );
  await t.tap('OrderGiftDeliveryItem', 'ORD30001');
  // A function and not a constant, because the restart below puts another voucher with other lines
  // in place of this one.
  const water = () => voucherOf(t).line(1013)!;
  expect([water().InvoiceItemPriceUnit1, water().InvoiceItemQtyPriceVal]).toEqual([0.8, 19.2]);

  await t.tap('item', 'Still water');
  expect(t.message()).toBe('ConfirmChangeDelivery');
  await t.tap('yes');
  await t.approve('EDITORDDELV');
  const today = water().selling!.PListSellPrice1;
  expect(water().InvoiceItemPriceUnit1).toBe(today);
  // In the unit that is typed here 1 comes to 12, so 3 of them would be 36, more than the 24
  // ordered. That is refused even after the supervisor has allowed the change: an order may
  // shrink, but not grow.
  await tapAll(t, '3', 'ok');
  expect(t.message()).toBe('QtyExceedDeliveryOrderQty');
  await tapAll(t, 'ok', 'delete', '1', 'ok');
  expect(water().InvoiceItemQty).toBe(12);

  // The changed quantity and today's price must both survive a restart. Otherwise the order would
  // come back with 24 at 0.8.
  await t.restart();
  await t.signIn('sami');
  expect([water().InvoiceItemQty, water().InvoiceItemPriceUnit1]).toEqual([12, today]);
});

test('who is cut off from deliveries gets his order once a supervisor allows it', async () => {
  const t = await openDeliveries(BAKERY);
  await t.app.data.transaction((tx) => tx.executeSql('UPDATE bfrdCustomer SET RestrictionOrderDelivery = 1'));
  await t.tap('OrderGiftDeliveryItem', 'ORD30002');
  await t.approve('ALLOWSALES');
  expect(voucherOf(t).filled).not.toEqual([]);
});

test('on the road orders of all customers wait, where the company lets him deliver there', async () => {
  // There is no visit here, only a journey, so no customer has been chosen and the list names the
  // customer of each order. Opening one needs an approval first.
  const t = await startTestApp({ user: 'sami', settings: { DeliveryRestriction: 3 } });
  await t.startJourney();
  await t.open("sales-invoice.{featureCode:'Y'}");
  expect(t.shown()).toMatch(/Saj Corner Bakery .* Abu Turki Grocery/);
  await t.tap('OrderGiftDeliveryItem', 'ORD30001');
  await t.approve('ALLOWDELIVERY');
  await t.tap('backButton');
  // Allowed once is allowed for all of them.
  await t.tap('OrderGiftDeliveryItem', 'ORD30005');
  expect(voucherOf(t).header.invoiceType).toBe('creditInvoice');
  // The order has counted as one of the two times in a month that the points are given.
  await t.rows('UPDATE bfrdPromotion SET ProIsActive = 0');
  await tapAll(t, 'Next', 'Next', 'Next', 'yes');
  expect(await t.rows('SELECT CustomerID, OrderNumber FROM bfruInvoiceHeader')).toEqual([
    { CustomerID: 139, OrderNumber: 'ORD30005' },
  ]);
  // Object.values relies on the order of the columns, so the lists below have to follow this
  // SELECT. The points are given although all promotions were switched off after the order was
  // opened: they come from the order.
  const points =
    'SELECT ProID, PointQty, IsIssued, AccumulatedPeriodID FROM bfruPromotionLoyaltyProgramPointOutput';
  expect((await t.rows(points)).map(Object.values)).toEqual([
    [4, 10, 0, null],
    [5, 50, 0, 1],
  ]);
  expect(await t.rows('SELECT InvoiceNumber FROM bfruInvoiceAging')).toHaveLength(1);
});

test('whose customer is out of use hears that when he is to deliver an order', async () => {
  const t = await startTestApp({ user: 'sami', settings: { DeliveryRestriction: 3 } });
  await t.startJourney();
  // The customer goes missing after the journey has begun and before the list is opened. The order
  // is still listed and can still be approved; only then does the salesman hear about the
  // customer.
  await t.rows('DELETE FROM bfrdCustomer');
  await t.open("sales-invoice.{featureCode:'Y'}");
  await t.tap('OrderGiftDeliveryItem', 'ORD30005');
  await t.approve('ALLOWDELIVERY');
  expect(t.message()).toBe('CustomerIsInactive');
});

test('what was ordered is delivered, though nobody could buy it so: for cash, where nobody gets it on credit', async () => {
  const t = await startTestApp({ user: 'sami', settings: { DeliveryRestriction: 3 } });
  await t.startJourney();
  const [BUTTER, JUICE, COFFEE] = [2112, 1032, 6041];
  // Each of the three items gets its own reason why it could not be entered on a usual credit
  // invoice. The first one also turns the whole order, which is on credit in the sample data, into
  // a cash sale.
  await t.rows('UPDATE bfrdItem SET AllowCreditSales = 0 WHERE ItemID = ?', BUTTER);
  await t.rows('UPDATE bfrdItem SET ViewInSales = 0 WHERE ItemID = ?', JUICE);
  await t.rows('UPDATE bfrdItem SET ItemKindID = 2 WHERE ItemID = ?', COFFEE);
  await t.open("sales-invoice.{featureCode:'Y'}");
  expect(t.shown()).toMatch(/ORD30005 3 items · Cash/);
  await t.tap('OrderGiftDeliveryItem', 'ORD30005');
  await t.approve('ALLOWDELIVERY');
  expect(voucherOf(t).filled.map(({ ItemID, InvoiceItemQty }) => [ItemID, InvoiceItemQty])).toEqual([
    [JUICE, 6],
    [BUTTER, 10],
    [COFFEE, 6],
  ]);
  // The voucher is restored from what was stored, and there too the three lines must not be
  // dropped as goods that nobody can buy.
  await t.restart();
  await t.signIn('sami');
  await tapAll(t, 'Next', 'Next', 'Next', 'yes');
  const CASH_INVOICE = 4;
  expect(await t.rows('SELECT InvoiceType, OrderNumber FROM bfruInvoiceHeader')).toEqual([
    { InvoiceType: CASH_INVOICE, OrderNumber: 'ORD30005' },
  ]);
});

test('orders go back or are refused, each once', async () => {
  const t = await openDeliveries(BAKERY, 'Y', { AllowCancelChangeDeliveredOrders: 5 });
  await t.tap('sendBackOrder', 'ORD30001');
  await t.tap('no');
  expect(await t.rows('SELECT * FROM bfruDeliveryStatus')).toEqual([]);
  await t.tap('sendBackOrder', 'ORD30001');
  await t.tap('yes');
  await t.tap('deleteGiftDeliveryOrder', 'ORD30003');
  // Refusing an order needs a supervisor here, and his reason is stored with the order's number.
  // Sending one back needs only the confirmation.
  await t.approve('REJCTORDERDELV');
  await t.tap('yes');
  expect(t.shown()).toMatch(/ORD30002/);
  expect(t.shown()).not.toMatch(/ORD3000[13]/);
  expect(await t.app.sync.waitingWork()).toMatchObject({ documents: 2 });

  const told = 'SELECT OrderNumber, OrderStatusID, InvoiceNumber FROM bfruDeliveryStatus ORDER BY Id';
  // Neither has an invoice, so the number is null. 'W' stands for the order that was sent back and
  // 'U' for the refused one, where a delivered order has 'D'.
  expect((await t.rows(told)).map(Object.values)).toEqual([
    ['ORD30001', 'W', null],
    ['ORD30003', 'U', null],
  ]);
  const steps = 'SELECT HHActionID, HHLogTransNumber FROM bfruHHUserLog WHERE HHActionID > 360 ORDER BY Id';
  expect((await t.rows(steps)).map(Object.values)).toEqual([
    [363, 'ORD30001'],
    [364, 'ORD30003'],
  ]);
  expect(await t.rows("SELECT 1 FROM bfruACReason WHERE ACReasonTransNumber = 'ORD30003'")).toHaveLength(1);
});

test('an order that was closed in the meantime is not delivered again, and nothing is saved by half', async () => {
  const t = await openDeliveries(BAKERY);
  await t.tap('OrderGiftDeliveryItem', 'ORD30001');
  await tapAll(t, 'Next', 'Next');
  // The order is closed behind the open summary, after the last check on the way there and before
  // the confirmation. The save itself has to notice it.
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruDeliveryStatus: [
        {
          YearID: 2026,
          OrderType: 1,
          OrderNumber: 'ORD30001',
          OrderStatusID: 'D',
          InvoiceType: 4,
          InvoiceNumber: 'X',
        },
      ],
    }),
  );
  await t.tap('yes');
  expect(t.message()).toBe('OrderIsClosed');
  // The union gives a row as soon as either table has one, so an invoice without its receipt would
  // show up as well as a receipt without its invoice.
  expect(await t.rows('SELECT 1 FROM bfruInvoiceHeader UNION SELECT 1 FROM bfruReceiptHeader')).toEqual([]);
});

test('the company may number the invoices of its deliveries', async () => {
  const t = await openDeliveries(BAKERY, 'Y', { DeliveryNumberingMode: 2 });
  await t.tap('OrderGiftDeliveryItem', 'ORD30001');
  await t.tap('Next');
  // The number comes from the server on the way to the confirmation. Without a network the
  // salesman stays where he is, and the same tap succeeds once the connection is back.
  t.isOnline = false;
  await t.tap('Next');
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  t.isOnline = true;
  await t.tap('Next');
  expect(t.shown()).toContain('DEL30001-1');
  await t.tap('yes');
  expect(t.message()).toBeUndefined();
  const numbers = `SELECT d.InvoiceNumber, h.InvoiceSerial, s.InvoiceNumber AS Told, r.DocumentNumber FROM bfruInvoiceHeader h
    JOIN bfruInvoiceDetail d JOIN bfruDeliveryStatus s JOIN bfruReceiptHeader r LIMIT 1`;
  const number = 'DEL30001-1';
  expect((await t.rows(numbers)).map(Object.values)).toEqual([[number, 0, number, number]]);
  // The salesman's own series has not moved: INV00007 is still the next number, the one that an
  // ordinary first delivery takes.
  const next = await t.app.data.transaction((tx) => t.app.tolka.getOwnerVou(tx, 'CASHINV'));
  expect(next).toMatchObject({ vou: { VouNumber: 'INV00007' } });
});

test('gifts that the van lacks are made of other goods; their invoice has paid for them', async () => {
  const t = await openDeliveries(CAFE, 'V');
  const [glasses, sugar] = [await onVan(t, 13041), await onVan(t, 6071)];
  await t.tap('OrderGiftDeliveryItem', 'GFT30004');
  expect(t.shown()).toMatch(/Tea glass: 2 pc missing/);
  await t.pick('Sugar 1 kg');
  expect(t.shown()).toMatch(/Coffee mug 2 pc .* Tea glass 9 pc/);
  await tapAll(t, 'Next', 'Next', 'yes');

  // The gift asks for 9 glasses and the van has 7. Four of the sugar are turned into the 2 missing
  // glasses, and then all 9 leave: 7 + 2 - 9 = 0. The adjustment is saved with the quantities
  // before it, so both steps can be followed.
  expect([await onVan(t, 13041), await onVan(t, 6071)]).toEqual([glasses + 2 - 9, sugar - 4]);
  const adjusted =
    'SELECT ItemID, ItemQty, OriginalItemQty FROM bfruStockAdjustmentRequestDetail ORDER BY ItemQty';
  expect((await t.rows(adjusted)).map(Object.values)).toEqual([
    [6071, -4, sugar],
    [13041, 2, 7],
  ]);
  expect(await t.rows('SELECT 1 FROM bfruReceiptHeader UNION SELECT 1 FROM bfruInvoiceAging')).toEqual([]);

  const given =
    'SELECT ItemIssuedGiftQuantity AS Qty FROM bfrdCustomerGiftItemLimits WHERE ItemID = 13041 AND CustomerID = 135';
  const [{ Qty }] = (await t.rows<{ Qty: number }>(given)) as [{ Qty: number }];
  const waits = 'SELECT IsGiftOrderDelivery FROM bfrdCustomer WHERE CustomerID = 135';
  expect(await t.rows(waits)).toEqual([{ IsGiftOrderDelivery: 0 }]);
  // What the delivery has already booked must not be booked again or undone when the company's
  // data arrive: the gifts given, the empty stock and the cleared mark of the customer all stay
  // the same.
  await t.run(() => t.app.sync.fullSync());
  expect([(await t.rows(given))[0], await onVan(t, 13041)]).toEqual([{ Qty }, 0]);
  expect(await t.rows(waits)).toEqual([{ IsGiftOrderDelivery: 0 }]);
});

test('who looks for gifts among the orders is led to them, and back', async () => {
  const t = await openDeliveries(CAFE);
  expect(t.shown()).toContain('No order is waiting But there are gifts to deliver.');
  await t.tap('others');
  expect(t.shown()).toContain('GFT30004');
  await t.tap('backButton');
  // The lists of orders and gifts do not pile up: a single step back from the second one leads to
  // the menu.
  expect(t.app.core.panels).toHaveLength(1);

  await t.rows("UPDATE bfrdDeliveryHeader SET CustomerID = 135 WHERE OrderNumber = 'ORD30001'");
  await t.rows("UPDATE bfrdDeliveryHeader SET OrderStatusID = 'D' WHERE OrderNumber = 'GFT30004'");
  await t.open("sales-invoice.{featureCode:'V'}");
  expect(t.shown()).toContain('No gift is waiting But there are orders to deliver.');
  await t.tap('others');
  expect(t.shown()).toContain('ORD30001');
});

test('who sells from the warehouse delivers from there, and it is asked again before the order is saved', async () => {
  const t = await startTestApp({ user: 'sami', settings: { AllowCancelChangeDeliveredOrders: 2 } });
  await t.visitCustomer(BAKERY);
  await t.app.data.transaction((tx) => tx.executeSql('UPDATE bfrdOwner SET AllowOnlineInvoice = 1'));
  const [WATER, TUNA] = [1013, 4011];
  const before = await onVan(t, WATER);
  t.isOnline = false;
  await t.open("sales-invoice.{featureCode:'Y'}");
  // Without a network the list may open with messages, and how many does not matter here. They are
  // cleared until the list itself can be tapped.
  while (t.message()) await t.tap('ok');
  await t.tap('OrderGiftDeliveryItem', 'ORD30003');
  expect(t.message()).toBe('InvalidConnectionCannotConfirm');
  await t.tap('ok');
  expect([t.message(), t.shown().includes('ORD30003')]).toEqual([undefined, true]);
  t.isOnline = true;
  await t.tap('OrderGiftDeliveryItem', 'ORD30003');
  const ordered = voucherOf(t).line(TUNA)!.InvoiceItemQty;
  expect(ordered).toBeGreaterThan(await onVan(t, TUNA));

  const held = (ItemID: number, StockQty: number) => ({ ItemID, ItemStatusID: 0, StockQty });
  // The answer holds for one question only, the one asked on the way to the confirmation. It says
  // that 5 tuna are left, fewer than ordered; later questions get the usual reply again.
  vi.spyOn(t.app.sales, 'getOnlineInvoiceStockQty').mockResolvedValueOnce({
    ok: true,
    reply: { data: [held(WATER, 100), held(TUNA, 5)], data1: [] },
  } as never);
  await tapAll(t, 'Next', 'Next');
  expect(t.message()).toBe('overOnlineStock');
  await t.tap('yes');
  expect(t.message()).toBe('OrderDeliveryQtyAvailabily');
  await tapAll(t, 'yes', 'Next', 'Next', 'yes');
  expect(await t.rows('SELECT ItemID, InvoiceItemQty FROM bfruInvoiceDetail')).toEqual([
    { ItemID: WATER, InvoiceItemQty: 12 },
    { ItemID: TUNA, InvoiceItemQty: 5 },
  ]);
  // The goods left the warehouse, so the stock of the van is the same as before the sale.
  expect(await onVan(t, WATER)).toBe(before);
});

test('gifts need their invoice, and so a network', async () => {
  const t = await openDeliveries(CAFE, 'V', { AllowConvertSalesToGiftItem: 1 });
  await t.tap('OrderGiftDeliveryItem', 'GFT30004');
  expect(t.message()).toBe('OrderDeliveryQtyNotAvailable');
  await t.tap('ok');
  // With a quantity of 1 nothing is lacking any more. That takes the first obstacle away, so the
  // message that follows can only be due to the missing network.
  await t.app.data.transaction((tx) => tx.executeSql('UPDATE bfrdDeliveryDetail SET OrderItemQty = 1'));
  t.isOnline = false;
  await t.tap('OrderGiftDeliveryItem', 'GFT30004');
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  expect(t.shown()).toContain('GFT30004');
});

test('requests for goods of the van are no orders to be delivered, also for those who number none themselves', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.startJourney();
  // Without a number series of his own for such requests, the salesman might be shown them in
  // another way. The list must leave them out in this case too.
  await t.app.data.transaction((tx) =>
    tx.executeSql("DELETE FROM bfrdOwnerVou WHERE VouTypeCode = 'CUSSTOCKREQ'"),
  );
  await t.open('sales-invoice', { featureCode: 'Y' });
  expect(t.shown()).toContain('ORD30001');
  expect(t.shown()).not.toContain('CSR');
});
