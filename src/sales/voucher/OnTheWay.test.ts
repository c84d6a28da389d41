/** What the item list asks for before it lets a voucher go on. */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { PricedPart } from '../model/voucherKinds.ts';
import { openVoucherScreen, screenOf } from './testScreen.ts';

/**
 * Each entry is a setting of the app, given before the app starts, so a test picks its rule by a
 * mode number.
 */
type Settings = Record<string, string | number>;

/**
 * Signs in, visits a customer and runs the given statements before the voucher screen opens, so
 * that a row such as a second address is there from the start. Each statement gets the customer's
 * ID as ?1. The returned `enter` goes past the keypad: it puts the quantity straight on the first
 * part of the voucher's kind, which is the invoice for 'I' and the order for 'O'.
 */
async function open(settings: Settings = {}, featureCode = 'I', ...statements: string[]) {
  const t = await startTestApp({ user: 'sami', settings });
  await t.visitCustomer();
  // The ID has to be read after the visit has begun; without one this would give 0, and an address
  // would belong to nobody.
  const customer = t.app.core.getIntSetting('VisitCustomerID', 0);
  await t.app.data.transaction(async (tx) => {
    for (const statement of statements) await tx.executeSql(statement, [customer]);
  });
  await t.open('sales-invoice', { featureCode });
  const screen = screenOf(t);
  // The result is asserted, not checked: a misspelt name hands undefined on to `enter`.
  const find = (name: string) => screen.itemStore.allRows.find((line) => line.ItemNameLan1 === name)!;
  const enter = (name: string, ItemQty: number) =>
    t.run(() => screen.voucher.enter(find(name), screen.voucher.kind.parts[0]! as PricedPart, { ItemQty }));
  return { t, screen, enter };
}

const secondAddress = `INSERT INTO bfrdCustomerShippingAddress (ShippingAddressID, CustomerID, ShippingAddressDescLan1)
  VALUES (777, ?1, 'Back door')`;

// The question comes at Next, and yes opens a form with the address and the reference number. The
// form's ok does not save: Next and yes are still needed before the header is stored.
test('who has several addresses is asked where the goods go, and the invoice tells it', async () => {
  const { t, enter } = await open({ mustFillShippingAddressInInvoice: 4 }, 'I', secondAddress);
  await enter('Still water 600 ml', 1);
  await t.tap('Next');
  expect(t.message()).toBe('SelectShippingAddressContinue');
  await t.tap('yes');
  await t.tap('value');
  await t.pick('Back door');
  await t.type('ReferenceNumber', 'A-17');
  await t.tap('ok');
  for (const key of ['Next', 'yes']) await t.tap(key);
  expect(await t.rows('SELECT * FROM bfruInvoiceHeader')).toMatchObject([
    { ShippingAddressID: 777, InvoiceRefNumber: 'A-17' },
  ]);
});

// The closing date is asked for, but the number is typed into the same form. Here ok leads
// straight on to the summary, without another Next.
test('an order tells the customer’s own number, and until when it is wanted', async () => {
  const { t, screen, enter } = await open({ ClosingDateInOrderTaking: 1 }, 'O');
  await enter('Still water 600 ml', 1);
  await t.tap('Next');
  expect(t.message()).toBe('OrderClosingDateNotSet');
  await t.tap('yes');
  await t.type('PONumber', 'PO-9');
  await t.tap('OrderClosingDate');
  // This takes the day the picker offers. It is no fixed value, which is why the header is checked
  // for a string and not for a certain date.
  await t.tap('Ok');
  await t.tap('ok');
  expect(screen.page!.name).toBe('summary');
  expect(screen.voucher.header).toMatchObject({ PONumber: 'PO-9', OrderClosingDate: expect.any(String) });
});

// The voucher kind 'IR' has both parts on one screen, so the same line can be sold or taken back.
// The second value is the expected message, and undefined means that Next goes on unasked.
test.each([
  ['Invoice', undefined],
  ['Return', 'FillReferenceInvoice'],
] as const)('only goods that come back without their invoice need its number: %s', async (part, message) => {
  const { t, screen } = await open({}, 'IR');
  // The start date lies in the past, so the rule about reference numbers is in force. It is set
  // after the screen has opened, and is still in time for Next.
  Object.assign(t.app.tolka, { zatcaSetting: { ZatcaStartDate: '20200101000000000' } });
  const [line] = screen.voucher.lines;
  await t.run(() => screen.voucher.enter(line!, part, { ItemQty: 1 }));
  await t.tap('Next');
  expect(t.message()).toBe(message);
});

/**
 * More than the warehouse has of the water, so that the order exceeds the stock whenever somebody
 * looks.
 */
const ample = 1_000_000;

// The columns are the case, the mode, the pieces, the message and the page after Next. The modes
// differ in what a shortage does: with 5 the order stays on the items, with 6 it stays there until
// the question is answered, and with 1 the million pieces pass to the summary.
test.each<[string, number, number, string | undefined, string]>([
  ['the warehouse has it', 5, 1, undefined, 'summary'],
  ['it has less, and no more is ordered', 5, ample, 'orderItemsExceedWHqty', 'items'],
  ['it has less, and may be asked for more', 6, ample, 'orderItemsExceedWHqtyMessage', 'items'],
  ['nobody looks', 1, ample, undefined, 'summary'],
])('an order is checked against the warehouse: %s', async (_, mode, ItemQty, message, page) => {
  const { t, screen, enter } = await open({ SalesOrderWHStockValidationMode: mode }, 'O');
  await enter('Still water 600 ml', ItemQty);
  await t.tap('Next');
  expect([t.message(), screen.page!.name]).toEqual([message, page]);
  // Mode 6 with too many pieces is the one row that ends in a question; the other rows are
  // finished here.
  if (message !== 'orderItemsExceedWHqtyMessage') return;
  await t.tap('yes');
  expect(screen.page!.name).toBe('summary');
});

// The order takes the whole stock of one item and is then opened again. If its own goods counted
// as gone, nothing would be left for it and Next would complain about the very quantity it already
// holds.
test('an order that is changed wants its goods of the warehouse only once', async () => {
  const { t, screen } = await open({ SalesOrderWHStockValidationMode: 5 }, 'O');
  // The line must have stock: with zero in the warehouse the order would be empty and prove
  // nothing.
  const all = [...screen.voucher.lines].find(({ WHQty }) => WHQty > 0)!;
  await t.run(() => screen.voucher.enter(all, 'Order', { ItemQty: all.WHQty }));
  // From the items to the summary, from there to the question, and then saved.
  for (const key of ['Next', 'Next', 'yes']) await t.tap(key);
  await t.open('sales-invoice', { featureCode: 'O' });
  await t.tap('EarlierOnes');
  // The number that the order just saved has received; picking it loads that order for a change.
  await t.pick('ORD00031');
  await t.tap('Next');
  expect(t.message()).toBeUndefined();
});

// Both modes tell that the quantities are outdated. The difference shows after ok: mode 5 needs
// the stock and stays on the items, while mode 6 goes on to the summary.
test('without a network an order goes on only where more may be ordered than there is', async () => {
  for (const [mode, page] of [
    [5, 'items'],
    [6, 'summary'],
  ] as const) {
    // A fresh app for each mode, so the first order cannot influence the second.
    const { t, screen, enter } = await open({ SalesOrderWHStockValidationMode: mode }, 'O');
    await enter('Still water 600 ml', 1);
    // The network goes after the entry, so opening the screen and typing still had it and Next is
    // the first step without it.
    t.isOnline = false;
    await t.tap('Next');
    expect(t.message()).toBe('OutdatedQtys');
    await t.tap('ok');
    expect(screen.page!.name).toBe(page);
  }
});

// The microphone is replaced by a function that returns a sentence, so the words are tested and
// not the hearing. "Still water" fits several sizes, and the 200 ml one is taken; the spoken three
// becomes three pieces.
test('an order is spoken: what was understood is on it, and what cannot be ordered is told', async () => {
  const { t, screen } = await open({}, 'O');
  const say = async (text: string) => {
    Object.assign(t.app.platform.device, { listen: async () => text });
    await t.tap('Record');
  };
  await say('three still water and two fresh milk');
  const ordered = screen.voucher.filled.map((line) => [line.ItemNameLan1, line.OrderItemQty]);
  expect(ordered).toEqual([
    ['Still water 200 ml', 3],
    ['Fresh milk 200 ml', 2],
  ]);
  // A sentence without goods gives a message instead of lines.
  await say('good morning');
  expect(t.message()).toBe('NothingUnderstood');
});

// The flag and the order type move together. A new order starts as paid on delivery, choosing the
// free type clears the flag, and setting it again turns the order back into a normal one.
test('an order is paid on delivery after a question, and never when it is free', async () => {
  const { t, screen } = await open({ ApplyCashOnDelivery: 1 }, 'O');
  // A function and not a value, because the header is read anew after each tap.
  const isPaidThen = () => screen.voucher.header.isCashOnDelivery;
  expect(isPaidThen()).toBe(true);
  await t.tap('SaleType');
  await t.tap('2');
  expect([isPaidThen(), screen.voucher.header.orderType]).toEqual([false, 'freeOrder']);
  await t.tap('COD');
  await t.tap('yes');
  expect([isPaidThen(), screen.voucher.header.orderType]).toEqual([true, 'normalOrder']);
});

// Mode 5 holds back an order that exceeds the warehouse, yet these 1000 pieces go through to the
// stored row without a question. The mark given when the screen opens has to arrive in the header
// table.
test('an order ahead of a visit asks no warehouse, and the company knows what it is', async () => {
  const {
    t,
    screen: { voucher },
  } = await openVoucherScreen(
    { featureCode: 'O', isPreSalesOrder: 1 },
    { SalesOrderWHStockValidationMode: 5 },
  );
  const [line] = voucher.lines;
  await t.run(() => voucher.enter(line!, 'Order', { ItemQty: 1000 }));
  for (const key of ['Next', 'Next', 'yes']) await t.tap(key);
  expect(await t.rows('SELECT IsPreSalesOrder FROM bfruOrderHeader')).toEqual([{ IsPreSalesOrder: 1 }]);
});
