/*
 * Plays both sides of a card payment: the app asks a test terminal for money, and the test answers
 * by hand in the terminal's name. `pay` starts a payment and leaves it open, so a test can log in
 * or register the terminal, answer, stay silent or let time pass, and then look at what the
 * payment ended with. The commands the terminal received tell whether money was asked for, and
 * with which session and order. The order of answers matters, since a purchase is sent after the
 * login or registration has been answered.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { TestTerminals } from '../../platform/device/standIns.ts';
import { GEIDEA, GEIDEA_NEARPAY } from '../../ui/payment/paymentKinds.ts';
import type { PaymentTaken } from './takePayment.ts';

/** A customer pays 12.50 by card. */
async function pay(PaymentType: number) {
  const terminals = new TestTerminals();
  const t = await startTestApp({ user: 'sami', device: { cardTerminals: terminals } });
  // Gives back a handle while the payment still waits for its terminal: `isDone` and `answer`
  // change as the test goes on.
  const paying = await t.run(() =>
    t.app.sales.takePayment({
      PaymentType,
      CustomerID: 7,
      documentId: 'one',
      paymentAmount: 12.5,
      transactionAmount: 12.5,
      transactionDate: '20260302080000000',
      invoice: { VouNumber: 'INV1', VouTypeID: 4 },
      receipt: { VouNumber: 'REC1', VouTypeID: 3 },
    }),
  );
  const answer = (name: string, ...texts: string[]) => t.run(() => terminals.answer(name, ...texts));
  // A command is an array with its name first, so index 4 of a `nearpayPurchase` is its fourth
  // argument, the order.
  const sent = (command: string) => terminals.commands.filter(([one]) => one === command);
  return { t, paying, answer, sent };
}

/**
 * The purchase answer travels as base64 of JSON, unlike the login answer, which is plain JSON.
 */
const coded = (answer: object): string => btoa(JSON.stringify(answer));
const signedIn = (session_uuid: string) => JSON.stringify({ result: { session_uuid } });

test('a phone that its terminal app has forgotten signs in again, and asks for the same payment', async () => {
  const { t, answer, paying, sent } = await pay(GEIDEA_NEARPAY);
  await answer('nearpayLogin', signedIn('first'));
  await answer('nearpayPurchase', coded({ error: { not_authorized: {} } }));
  await answer('nearpayLogin', signedIn('second'));
  const plain = { id: 'r1', retrieval_reference_number: 'r1', cardholader_verfication_result: '1F0002' };
  // The amount comes nested and is expected flat in the reply: `amount_authorized.value` becomes
  // `amount_authorized_value`, and a field the terminal left out, such as `merchant_id`, becomes
  // null.
  const receipt = { ...plain, amount_authorized: { value: '12.50' } };
  await answer('nearpayPurchase', coded({ result: { approved_receipts: [receipt] } }));
  const [first, second] = sent('nearpayPurchase');
  // 12.50 is sent as the whole number 1250.
  expect(first).toMatchObject({ 1: 'io.practice.pay', 2: 'first', 6: 1250 });
  // The new session goes with the old order. A new order here could charge the customer twice.
  expect(second).toMatchObject({ 2: 'second', 4: first![4] });
  const { reply } = paying.answer as PaymentTaken;
  expect(JSON.parse(reply!)).toMatchObject({ ...plain, amount_authorized_value: '12.50', merchant_id: null });
  // The company reads what was answered, but for what would let others take money.
  const log = JSON.stringify(await t.company.uploaded('PaymentTypeLog'));
  expect(log).toContain('approved_receipts');
  expect(log).not.toMatch(/first|second/);
  // One row for both attempts, holding the decoded answer as it came, not the flattened reply.
  expect(await t.rows('SELECT PaymentResponseBody FROM bfruVoucherPaymentTransaction')).toEqual([
    { PaymentResponseBody: JSON.stringify({ result: { approved_receipts: [receipt] } }) },
  ]);
});

test('what a terminal says late of another payment is not taken for its answer', async () => {
  const { answer, paying, sent } = await pay(GEIDEA_NEARPAY);
  await answer('nearpayLogin', signedIn('first'));
  // The order is made while paying, so it has to be read from the command that was sent.
  const order = String(sent('nearpayPurchase')[0]![4]);
  const paid = (customer_reference_number: string, id: string) =>
    coded({ result: { approved_receipts: [{ customer_reference_number, id }] } });
  await answer('nearpayPurchase', paid('7_earlier', 'r1'));
  // An approval with another reference must neither end the payment nor fail it: the right one can
  // still follow.
  expect(paying.isDone).toBe(false);
  await answer('nearpayPurchase', paid(order, 'r2'));
  expect(JSON.parse((paying.answer as PaymentTaken).reply!)).toMatchObject({ id: 'r2' });
});

test('why a phone cannot take cards is told, and nobody was charged', async () => {
  const { t, answer, paying } = await pay(GEIDEA_NEARPAY);
  await answer('nearpayLogin', signedIn('first'));
  await answer('nearpayPurchase', coded({ error: { health_check_error: [6, 8] } }));
  expect(t.shown()).toContain('NFC is switched off, location is switched off');
  await t.tap('ok');
  expect(paying).toMatchObject({ isDone: true, answer: undefined });
});

test('nobody has to stay with a terminal that does not get ready: it is asked for no money afterwards', async () => {
  const { t, answer, paying, sent } = await pay(GEIDEA);
  // `register` has not been answered by now, so no purchase has gone out and giving up costs
  // nobody anything.
  await t.wait(21_000);
  await t.tap('paymentVerify');
  expect(paying).toMatchObject({ isDone: true, answer: undefined });
  await answer('register', 'Registered');
  // The late registration would normally set off the purchase.
  expect(sent('purchase')).toEqual([]);
});

test.each([
  ['says late that it was paid', '{"message":[{"transaction_status":"Approved","rrn":"r1"}]}'],
  ['never answers', undefined],
])('a terminal that %s sums up its payments all the same', async (_, found) => {
  const { t, answer, paying, sent } = await pay(GEIDEA);
  const { core, sales, tolka } = t.app;
  tolka.geideaSetting = {
    ...tolka.geideaSetting,
    ReconciliationMethod: 1,
    NumberOfAttempts: 0,
    ConfirmVoucherAfterTrials: 1,
  };
  await answer('register', 'Registered');
  if (found) {
    // It breaks off, and is asked again once the document is given up.
    await answer('nativeError', 'Battery');
    await t.tap('ok');
    // Whether the money was taken is still open, so the payments are not summed up yet.
    expect(sent('reconciliation')).toEqual([]);
    // Settling customer 7 makes the app ask for the order again, which the next answer resolves as
    // approved.
    await t.run(() => sales.settlePayments(7));
    await answer('getLastTransactionByOrderID', 'Success', found);
  } else {
    await t.wait(31_000);
    await t.tap('paymentVerify');
    // With `ConfirmVoucherAfterTrials` at 1, silence ends as a payment taken without a reply.
    expect(paying.answer).toMatchObject({ reply: null });
  }
  // Both ways lead to one count in the setting and a single command without arguments.
  expect([core.getIntSetting('geideaStartReconciliation'), sent('reconciliation')]).toEqual([
    1,
    [['reconciliation']],
  ]);
});

test('where nobody knows whether the phone has taken the money, it is the phone that is told of', async () => {
  const { t, answer, paying } = await pay(GEIDEA_NEARPAY);
  const { tolka } = t.app;
  // With no confirmation after the trials, the payment ends as `unknown` instead of being taken as
  // paid.
  const own = { NumberOfAttempts: 0, ConfirmVoucherAfterTrials: 0 };
  tolka.geideaNearpaySetting = { ...tolka.geideaNearpaySetting, ...own };
  await answer('nearpayLogin', signedIn('first'));
  await t.wait(31_000);
  await t.tap('paymentVerify');
  expect(t.message()).toBe('attemptsCheckGeideaNearpayPayment');
  await t.tap('ok');
  expect(paying.answer).toBe('unknown');
});

test('a terminal that packs its list of payments into a text, and names no order, is understood', async () => {
  const { t, answer, paying } = await pay(GEIDEA);
  await answer('register', 'Registered');
  await t.wait(21_000);
  await t.tap('paymentVerify');
  // The quotes inside the packed list are not escaped, so the text as a whole is not valid JSON
  // and a plain parse would throw.
  const packed = '{"message":"[{"transaction_status":"Approved","formatted_amount":"12.50","rrn":"r1"}]"}';
  await answer('getLastTransactionByOrderID', 'Success', packed);
  const { reply } = paying.answer as PaymentTaken;
  expect(JSON.parse(reply!)).toMatchObject({ amount: '12.50', rrn: 'r1' });
});
