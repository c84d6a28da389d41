/*
 * Runs whole sales through the till as a cashier does, by taps, keys and scans, and checks both
 * what the screen says and what ends up in the database. Each test starts with `sell`, which fills
 * an invoice and leaves the counter by the given key. From there the test enters payments, and
 * `receipt` and `charged` tell what was booked and what the card machine took. The steps within a
 * test build on each other, since they share one app and one database.
 */
import { expect, test } from 'vitest';
import type { Charged } from '../../../sandbox/operations/terminals.ts';
import type { TestApp, TestAppOptions } from '../../../tests/app.ts';
import { changeSaleType } from '../voucher/changeSaleType.ts';
import { tapAll } from '../voucher/testScreen.ts';
import { codesOf, counterOf, openCounter } from './testCounter.ts';

/** Water for 25.42, on the way to be paid. */
async function sell(key = 'ConfirmPayment', options: TestAppOptions = {}) {
  // Two scans of the same code make two boxes on one line, 2 × 12.71 = 25.42. A `device` in the
  // options replaces this one as a whole.
  const t = await openCounter({ device: { deviceType: 'Desktop' }, ...options });
  const [, box] = await codesOf(t, 'Still water 600 ml');
  for (const code of [box!, box!]) await t.scan(code);
  await t.tap(key);
  return { t, box: box! };
}

/**
 * One pair of type and amount for each payment, over all sales in the database. In these tests
 * type 1 is cash and 35 the card machine, so cash comes first.
 */
const receipt = async (t: TestApp) =>
  (await t.rows('SELECT PaymentType, PaymentVal FROM bfruReceiptDetail ORDER BY PaymentType')).map(
    Object.values,
  );
const charged = async (t: TestApp) =>
  ((await t.company.uploaded('PaymentLedger')) as object[] as Charged[]).map(({ Amount }) => Amount);

test('the change follows every digit, with the keyboard alone', async () => {
  const { t } = await sell('ConfirmPayment', { settings: { PaymentCashNumber: 'CASH' } });
  expect(t.shown()).toMatch(/To pay 25.42 .*Received in cash 25.42/);
  // The first digit replaces the 25.42 that stood there: 1 leaves 24.42, 10 leaves 15.42, and 100
  // gives back 74.58.
  const seen: string[] = [];
  for (const digit of '100') {
    await t.keys(digit);
    seen.push(/(Change|Still to pay) [\d.]+/.exec(t.shown())![0]);
  }
  expect(seen).toEqual(['Still to pay 24.42', 'Still to pay 15.42', 'Change 74.58']);
  // Neither the two Enters nor the 7 after them may alter the 100: the change told at the end is
  // still 74.58.
  await t.keys('\n\n7');
  await t.press('Control+Enter');
  expect(t.app.core.messages.told?.text).toBe('Change: 74.58');
  // The receipt holds what was owed, not the 100 that was handed over.
  expect(await receipt(t)).toEqual([[1, 25.42]]);
  expect(await t.rows('SELECT PaymentNumber FROM bfruReceiptDetail')).toEqual([{ PaymentNumber: 'CASH' }]);
});

test('what is paid by card counts first, and the machine charges it when the sale is sure', async () => {
  const { t } = await sell();
  await t.tap('PaymentType', 'Card machine');
  // 26 is more than the 25.42 owed and is refused, as a card gives no change. With 20 on the card,
  // 5.42 is left for cash.
  await tapAll(t, '2', '6', 'ok');
  expect(t.message()).toBe('ExceedTotalSelectedInvoices');
  await tapAll(t, 'ok', '2', '0', 'ok');
  expect(t.shown()).toMatch(/To pay 5.42 .*Left of 25.42 5.42/);
  await tapAll(t, '1', '0');
  expect(t.shown()).toMatch(/Change 4.58 .*Received 10.00/);
  await tapAll(t, 'Confirm', 'yes');
  // Agreeing to the sale charges nothing yet; that comes once a machine is picked.
  expect(await charged(t)).toEqual([]);
  await t.pick('Counter 1');
  expect([await charged(t), await receipt(t)]).toEqual([
    [20],
    [
      [1, 5.42],
      [35, 20],
    ],
  ]);
  const [{ PaymentNumber, MomknPaymentInfo }] = (await t.rows(
    'SELECT PaymentNumber, MomknPaymentInfo FROM bfruReceiptDetail WHERE PaymentType = 35',
  )) as [{ PaymentNumber: string; MomknPaymentInfo: string }];
  expect(JSON.parse(MomknPaymentInfo)).toMatchObject({ RRN: PaymentNumber, Amount: 20, byIP: true });
});

test('where cards and cash do not go together, neither takes a part beside the other', async () => {
  const { t } = await sell('ConfirmPayment', { settings: { AllowMixPaymentType: 2 } });
  const refused = 'MixWithOnlinePaymentTypeNotAllowed';
  await t.tap('5');
  await t.tap('PaymentType', 'Card machine');
  expect(t.message()).toBe(refused);
  await tapAll(t, 'ok', 'C');
  await t.tap('PaymentType', 'Card machine');
  await tapAll(t, '2', '0', 'ok', '5');
  expect(t.message()).toBe(refused);
  await t.tap('ok');
  await t.tap('PaymentType', 'Cash');
  expect(t.message()).toBe(refused);
  // Only the 20 by card stands, as the cash was refused, so 5.42 of the 25.42 is uncovered.
  await tapAll(t, 'ok', 'Confirm');
  expect(t.message()).toBe('PaymentIsMissing');
});

test('nothing counts as cash where the cashier begins with the ways to pay', async () => {
  const { t } = await sell('AdvancePayment');
  await tapAll(t, 'Confirm');
  expect(t.message()).toBe('PaymentIsMissing');
  await t.tap('ok');
  await t.tap('PaymentType', 'Card machine');
  // Without digits, ok puts the whole 25.42 on the card.
  await tapAll(t, 'ok', 'Confirm', 'yes');
  await t.pick('Counter 2');
  expect(await receipt(t)).toEqual([[35, 25.42]]);
});

test('on credit the customer may pay a part of it now', async () => {
  const { t } = await sell('InProcessInvoiceAdd');
  await t.tap('ShowInProcessInvoices');
  await t.pick('25.42');
  await t.run(() => changeSaleType(counterOf(t), 'creditInvoice'));
  await t.tap('AdvancePayment');
  expect(t.shown()).toContain('On credit 25.42');
  await t.tap('PaymentType', 'Cash');
  await tapAll(t, '1', '0');
  expect(t.shown()).toContain('On credit 15.42');
  await t.tap('Confirm');
  expect(t.shown()).toContain('25.42 SAR Paid now: 10.00. On credit: 15.42.');
  await t.tap('yes');
  // The whole total is entered as a debt with the 10 as paid on it, which leaves 15.42.
  const owed = 'SELECT InvoiceTotalVal, InvoicePaidVal FROM bfruInvoiceAging';
  expect(await t.rows(owed)).toEqual([{ InvoiceTotalVal: 25.42, InvoicePaidVal: 10 }]);
});

test('a scan at the till adds the goods: they are seen before they are paid, though the scanner presses Enter twice', async () => {
  const { t, box } = await sell();
  await t.keys('50');
  // The second Enter must not confirm the payment, and the 50 typed before is forgotten: the till
  // later starts from the full 38.12.
  await t.keys(`${box}\n\n`, 10);
  expect(counterOf(t).page?.name).toBe('items');
  expect(t.shown()).toContain('3 Still water 600 ml');
  await t.tap('ConfirmPayment');
  // Nobody has counted what he gets for that yet.
  expect(t.shown()).toMatch(/To pay 38.12 .*Received in cash 38.12/);
  expect(await receipt(t)).toEqual([]);
});

test('without a card machine in use the cashier hears so before anything is entered', async () => {
  const { t } = await sell();
  // The till is already open here, so the machines have to be looked up when the card is chosen.
  await t.app.data.transaction((tx) =>
    tx.executeSql('UPDATE bfrdSpanMachine SET SpanMachineIsActive = 0', []),
  );
  await t.tap('PaymentType', 'Card machine');
  expect(t.message()).toBe('NoDefinedSpanMachines');
});

test('what was charged stays with the invoice on hold, and pays for it when it is taken up', async () => {
  const { t, box } = await sell('AdvancePayment');
  await t.tap('PaymentType', 'Card machine');
  // The connection breaks during the charge, so the app can't know whether the money was taken and
  // has to ask.
  t.company.fail('spanPayment', 'stop');
  await tapAll(t, 'ok', 'Confirm', 'yes');
  await t.pick('Counter 1');
  expect(t.shown()).toContain('Has it taken 25.42');
  t.company.start();
  // He looks later, and serves the next customer.
  await t.press('Escape');
  await tapAll(t, 'backButton', 'InProcessInvoiceAdd');
  await t.scan(box);
  await tapAll(t, 'ConfirmPayment', 'Confirm', 'yes', 'backButton');
  // Only the second sale, one box in cash, is booked; the first still waits with its open charge.
  expect([t.message(), await receipt(t)]).toEqual([undefined, [[1, 12.71]]]);

  await t.open('sales-posinvoice');
  await t.tap('ShowInProcessInvoices');
  await t.pick('25.42');
  // No payment is entered this time, yet Confirm is accepted: the charge kept with the invoice
  // covers it. Once the cashier says it went through and types its number, it is booked without a
  // second charge.
  await tapAll(t, 'AdvancePayment', 'Confirm', 'yes');
  await t.pick('Yes, it has');
  await t.type('inputValue', '000417');
  await t.tap('OK');
  expect(await receipt(t)).toEqual([
    [1, 12.71],
    [35, 25.42],
  ]);
});
