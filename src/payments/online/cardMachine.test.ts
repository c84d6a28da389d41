/*
 * These tests drive the app as a cashier does, from the request for money to the dialogs he
 * answers, against a simulated company and card machine. The helper that pays returns while the
 * payment may still be waiting for an answer, so a test first deals with what is on the screen and
 * then reads the result. What counts in the end is the money in the company's ledger beside the
 * attempts that the device has kept. Faults are set before paying, since the simulated machine
 * meets them when it is asked.
 */
import { expect, test } from 'vitest';
import type { Charged } from '../../../sandbox/operations/terminals.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { readObject } from '../../base/encodings.ts';
import type { SpanRequest } from '../../platform/device/DeviceInfo.ts';
import { SPAN } from '../../ui/payment/paymentKinds.ts';
import type { PaymentTaken } from './takePayment.ts';

const WALK_IN = 160;

/** He pays at the counter, with the machine of this name. */
async function pay(t: TestApp, { machine = 'Counter 1', documentId = 'sale', amount = 60 } = {}) {
  // The payment is not awaited to its end here: `answer` on the returned object stays undefined
  // until the dialogs have been dealt with.
  const paying = await t.run(() =>
    t.app.sales.takePayment({
      PaymentType: SPAN,
      CustomerID: WALK_IN,
      documentId,
      paymentAmount: amount,
      transactionAmount: amount,
      transactionDate: '20260302080000000',
      invoice: { VouNumber: 'INV1', VouTypeID: 4 },
      receipt: { VouNumber: 'REC1', VouTypeID: 3 },
    }),
  );
  // The machine is picked only if the list is on the screen. When the app is offline, has no
  // machine or first asks about an earlier payment, the test itself goes on from there.
  if (t.shown().includes(machine)) await t.pick(machine);
  return paying;
}

const openShop = () => startTestApp({ user: 'carla' });
/**
 * The amounts that were really charged, as the company knows them.
 */
const ledger = async (t: TestApp) =>
  ((await t.company.uploaded('PaymentLedger')) as object[] as Charged[]).map(({ Amount }) => Amount);
/**
 * One pair for each attempt, status before settled flag: [2, 0] is approved with no document
 * telling of it yet, [3, 1] is refused and closed.
 */
const attempts = async (t: TestApp) =>
  (await t.rows('SELECT PaymentTransactionStatusID, _IsSettled FROM bfruVoucherPaymentTransaction')).map(
    Object.values,
  );

test('the machine that the cashier chooses takes the money, and answers under which number', async () => {
  const t = await openShop();
  // The second machine is chosen instead of the helper's default, so the connection data in the
  // reply shows that the choice reached the request.
  const paying = await pay(t, { machine: 'Counter 2' });
  const { reply } = paying.answer as PaymentTaken;
  // The reply holds the request together with the machine's own answer: `PaymentVal` is what was
  // asked for, `Amount` what was taken.
  expect(readObject(reply)).toMatchObject({
    ipAddress: '192.168.1.41',
    port: '5000',
    byIP: true,
    byCOM: false,
    PaymentVal: 60,
    refTrxNumber: 'REC1',
    RRN: expect.any(String),
    Amount: 60,
    spanPaymentIsfullyTaken: 1,
  });
  expect([await ledger(t), await attempts(t)]).toEqual([[60], [[2, 0]]]);
});

// The first case is an answer that declines the card, the second a machine that gives no answer of
// its own. Both must end as a refused attempt with the reason on the screen.
test.each([
  ['refuses the card', { amount: 6000 }, undefined, 'Above the limit of this card'],
  ['is not reached', {}, 'refuse:It is switched off', 'It is switched off'],
])('a machine that %s has taken nothing, and says why', async (_, payment, fault, words) => {
  const t = await openShop();
  if (fault) t.company.fail('spanPayment', fault as 'drop');
  const paying = await pay(t, payment);
  expect([t.message(), t.shown()]).toEqual(['PaymentFailed', expect.stringContaining(words)]);
  await t.tap('ok');
  expect([paying, await ledger(t), await attempts(t)]).toMatchObject([{ answer: undefined }, [], [[3, 1]]]);
});

test('a card that has paid less is charged for that once, and the sale goes on with it', async () => {
  const t = await openShop();
  const { device } = t.app;
  // Bound before it is replaced, so the wrapper can still call the real method with its own
  // `this`. The machine is then asked for 45 while the attempt says 60, as if the card had no more
  // on it.
  const ask = device.askPaymentDevice.bind(device);
  const askForLess = (name: 'spanPayment', request: SpanRequest) => ask(name, { ...request, PaymentVal: 45 });
  device.askPaymentDevice = askForLess as typeof ask;
  const paying = await pay(t);
  // The sale gets no answer although 45 was taken, because the cashier has to enter that sum
  // first.
  expect([t.message(), t.shown()]).toEqual(['OtherAmountTaken', expect.stringContaining('Enter 45.00')]);
  await t.tap('ok');
  expect(paying.answer).toBeUndefined();
  // He buys one thing more meanwhile.
  await pay(t, { amount: 70 });
  // Asking for 70 charges nothing either: the 45 that is already there has to be used first.
  expect(t.message()).toBe('OtherAmountTaken');
  await t.tap('ok');
  // Now the sum equals what was taken, so the waiting attempt serves the sale. One ledger entry
  // and one attempt after three tries show that nothing was charged again.
  const again = await pay(t, { amount: 45 });
  expect([again.answer, await ledger(t), await attempts(t)]).toMatchObject([{}, [45], [[2, 0]]]);
});

test('without the company or a machine nobody is asked for money', async () => {
  const t = await openShop();
  // The connection is looked at before the machines, so this message comes although machines are
  // still in use.
  t.isOnline = false;
  await pay(t);
  expect(t.message()).toBe('InvalidConnection');
  await t.tap('ok');
  t.isOnline = true;
  await t.app.data.transaction((tx) =>
    tx.executeSql('UPDATE bfrdSpanMachine SET SpanMachineIsActive = 0', []),
  );
  await pay(t);
  expect(t.message()).toBe('NoDefinedSpanMachines');
  // No attempt is written down either, as no machine was ever chosen.
  expect([await ledger(t), await attempts(t)]).toEqual([[], []]);
});

test('where the answer is lost, the cashier looks at the machine: nobody is charged twice', async () => {
  const t = await openShop();
  // The machine charges the card, but its answer never arrives. The ledger below therefore holds
  // 60 even though the app has to ask.
  t.company.fail('spanPayment', 'lose');
  const paying = await pay(t);
  expect(t.shown()).toContain('Has it taken 60.00 for receipt REC1?');
  await t.pick('Yes, it has');
  await t.type('inputValue', '000417');
  await t.tap('OK');
  expect(readObject((paying.answer as PaymentTaken).reply)).toMatchObject({ RRN: '000417', Amount: 60 });
  expect([await ledger(t), await attempts(t)]).toEqual([[60], [[2, 0]]]);
});

test('who was killed while the customer paid is asked first, and only then charges anew', async () => {
  const t = await openShop();
  // The attempt is left as requested when the app dies, and the restarted app finds it in its
  // database.
  t.company.fail('spanPayment', 'stop');
  await pay(t);
  await t.restart();
  t.company.start();
  await t.signIn('carla');
  await pay(t);
  // This answers for the old attempt, which becomes [3, 1]. The list of machines appears only
  // afterwards, so the helper has not picked from it.
  await t.pick('No, nothing');
  await t.pick('Counter 1');
  expect([await ledger(t), await attempts(t)]).toEqual([
    [60],
    [
      [3, 1],
      [2, 0],
    ],
  ]);
});

test('who gives up waiting hears all the same that the customer has paid, and keeps it for him', async () => {
  const t = await openShop();
  t.company.fail('spanPayment', 'delay:60000');
  await pay(t);
  expect(t.shown()).toContain('The customer pays at the card machine');
  await t.tap('abort');
  // The cashier's no closes the attempt as refused. The approval that arrives a minute later
  // overrules him and opens it again, hence [2, 0].
  await t.pick('No, nothing');
  await t.wait(60_000);
  expect([await ledger(t), await attempts(t)]).toEqual([[60], [[2, 0]]]);
  // No document has used the money, so it turns into an advance payment.
  await t.run(() => t.app.sales.settlePayments(0));
  expect(t.message()).toBe('AdvanceNoteMomkn');
});

test('what was paid for an invoice on hold is left to it', async () => {
  const t = await openShop();
  await pay(t, { documentId: 'on hold' });
  // The id only has to occur somewhere in the held invoices, as they are searched as text; the
  // rest of the invoice does not matter.
  t.app.tolka.inProcessInvoices.Invoices = [{ InvoiceID: 1, kept: { voucher: { id: 'on hold' } } } as never];
  await t.run(() => t.app.sales.settlePayments(0));
  await pay(t, { documentId: 'next' });
  // No message means that no advance was made, and the next sale was charged for itself: 60 twice.
  expect([t.message(), await ledger(t)]).toEqual([undefined, [60, 60]]);
});
