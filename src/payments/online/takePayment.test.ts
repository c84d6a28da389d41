/*
 * Plays whole payments through the app, with the company and the payment devices made to fail on
 * purpose, to prove that money is taken once and that none of it gets lost. A payment is started
 * by pay, which hands back the running call, and the test goes on as a user would, typing and
 * tapping. The ledger of the company tells what was really charged, and the advance notes on the
 * phone tell whose money was kept. A fault has to be set before the step that meets it, and the
 * clock moved before the settle that is to notice it.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import type { Charged } from '../../../sandbox/operations/terminals.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { PaymentDevices } from '../../platform/device/DeviceInfo.ts';
import { TestTerminals } from '../../platform/device/standIns.ts';
import { GEIDEA, HALA, TAMARA, WALLET } from '../../ui/payment/paymentKinds.ts';
import type { PaymentTaken } from './takePayment.ts';

const [ahmad, basma] = [101, 102];
const HOUR = 60 * 60_000;

/** He wants to pay 50 for a document of his. */
async function pay(t: TestApp, CustomerID: number, PaymentType: number) {
  // The call comes back while the payment is still going on, so tests read isDone and answer
  // later. The document id follows from the customer: a second payment for 101 is again for "of
  // 101", and findPayment treats the earlier one as the document's own.
  const paying = await t.run(() =>
    t.app.sales.takePayment({
      PaymentType,
      CustomerID,
      documentId: `of ${CustomerID}`,
      paymentAmount: 50,
      transactionAmount: 50,
      transactionDate: '20260302080000000',
      invoice: { VouNumber: 'INV1', VouTypeID: 1 },
      receipt: { VouNumber: 'REC1', VouTypeID: 3 },
    }),
  );
  if (PaymentType === WALLET) await t.tap('Pay');
  return paying;
}

/**
 * Counts entries whatever their amount, where taken adds the amounts up: 50 and its refund come to
 * 0 there.
 */
const charged = async (t: TestApp) =>
  ((await t.company.uploaded('PaymentLedger')) as object[] as Charged[]).length;
/** What is left of it once refunds are taken off. */
const taken = async (t: TestApp) =>
  ((await t.company.uploaded('PaymentLedger')) as object[] as Charged[]).reduce(
    (sum, { Amount }) => sum + Amount,
    0,
  );
/**
 * Gives one entry for each advance note, so money kept twice would show the customer twice. A
 * result of [ahmad] therefore also proves that it was kept once.
 */
const keptFor = async (t: TestApp) =>
  (await t.rows('SELECT CustomerID FROM bfruAdvanceNoteHeader ORDER BY Id')).map(
    ({ CustomerID }) => CustomerID,
  );
/** Until all notices are read. */
async function settle(t: TestApp) {
  // Settling waits at each notice until it is read, so the loop has to tap for as long as another
  // one turns up.
  await t.run(() => t.app.sales.settlePayments(0));
  while (t.message()) await t.tap('ok');
}

// The ledger ends with two sums, the stranger's and Basma's, because Ahmad's request never
// arrives. All three are of 50, so the amount alone cannot tell whose payment the wallet lists.
// Only Basma may get an advance: a note for Ahmad would mean that he was credited with money of
// somebody else.
test('what one customer has paid by wallet is not taken for the payment of another one', async () => {
  const t = await startTestApp({ user: 'sami' });
  const loseAnswers = (fault: 'drop' | 'lose') => {
    // With "drop" the request does not arrive and nothing is charged; with "lose" it is carried
    // out and only the answer is missing. The list of payments works once, for the look that
    // takePayment takes before it charges, and fails when it is wanted again afterwards.
    t.company.fail('momkinPay', fault);
    t.company.fail('momkinGetTransactions', 'drop', { after: 1 });
  };
  // Somebody has paid the same sum on another phone.
  await t.app.device.askPaymentDevice('momkinPay', 50);
  loseAnswers('drop');
  await pay(t, ahmad, WALLET);
  await t.tap('ok');
  loseAnswers('lose');
  await pay(t, basma, WALLET);
  await t.tap('ok');
  await settle(t);
  expect([await charged(t), await keptFor(t)]).toEqual([2, [basma]]);
});

/** It gives no list of its payments, and answers when the test says so. */
async function startWithoutList() {
  // Each call of momkinPay leaves its resolver here, in the order of the calls. The test thus
  // answers the first request with answers[0], even after the second one, and the length tells how
  // often the wallet was asked for money.
  const answers: ((answer: unknown) => void)[] = [];
  const paymentDevices: Partial<PaymentDevices> = {
    momkinGetTransactions: async () => ({ state: 'ready' }),
    momkinPay: () => new Promise((resolve) => answers.push(resolve)),
  };
  const device = { paymentDevices: paymentDevices as PaymentDevices };
  return { t: await startTestApp({ user: 'sami', device }), answers };
}

test('a wallet that lists no payments takes money all the same', async () => {
  const { answers, t } = await startWithoutList();
  const paying = await pay(t, ahmad, WALLET);
  await t.run(() => answers[0]!('Paid, thank you'));
  expect(paying.answer).toMatchObject({ reply: 'Paid, thank you' });
});

// Closing the question decides nothing: the payment ends as "unknown" and stays open, so
// settlePayments can put the question again. One resolver in the end shows that the wallet was
// asked for money just once.
test('where such a wallet loses its answer, people look at it before anybody is asked for money again', async () => {
  const { answers, t } = await startWithoutList();
  const first = await pay(t, ahmad, WALLET);
  await t.run(() => answers[0]!(undefined));
  expect(t.shown()).toMatch(/Has it taken 50.00 from Al Noor Grocery, around .*8:00/);
  await t.tap('close');
  expect([t.message(), first.answer]).toEqual(['WalletIsSilent', undefined]);
  await t.tap('ok');
  expect(first.answer).toBe('unknown');
  await t.run(() => t.app.sales.settlePayments(ahmad));
  await t.pick('Yes, it has');
  expect([answers.length, await keptFor(t)]).toEqual([1, [ahmad]]);
});

// Here both requests are paid in the end, the second one before the first. A late answer is noted
// by hearLate only where the wallet gave no list beforehand, as is the case here.
test('what such a wallet takes after people have said no is kept for the customer', async () => {
  const { answers, t } = await startWithoutList();
  const first = await pay(t, ahmad, WALLET);
  await t.tap('abort');
  await t.pick('No, nothing');
  expect([first.isDone, first.answer]).toEqual([true, undefined]);
  const second = await pay(t, ahmad, WALLET);
  await t.run(() => answers[1]!({ id: 'second' }));
  expect(second.answer).toMatchObject({ reply: '{"id":"second"}' });
  const receipt = { VouTypeID: 3, VouNumber: 'REC1' };
  const { id } = second.answer as PaymentTaken;
  // The receipt takes up the second payment before the first one is answered. That leaves one
  // payment without a document, hence a single note for Ahmad and not two.
  await t.app.data.transaction((tx) => t.app.sales.spendPayment(tx, id, receipt));
  await t.run(() => answers[0]!({ id: 'first' }));
  await settle(t);
  expect(await keptFor(t)).toEqual([ahmad]);
});

// Each row gives the fault, the sums in the ledger and the customers with an advance after an
// hour. Directly after the cancel nothing is kept in either case; an hour later the charged 50 has
// been found. The number of charges has to stay the same throughout, so asking about a payment
// must not take money itself.
test.each([
  ['did not arrive', 'drop', 0, []],
  ['was not answered', 'lose', 1, [ahmad]],
] as const)(
  'a code that %s takes no money when the customer wants to pay otherwise',
  async (_, fault, sums, kept) => {
    const t = await startTestApp({ user: 'sami' });
    await pay(t, ahmad, HALA);
    await t.type('mobileNumber', '0500000000');
    await t.tap('request');
    t.company.fail('ConfirmPayment', fault);
    await t.type('verificationField', '1234');
    await t.tap('ok');
    await t.tap('cancel');
    await settle(t);
    expect([await charged(t), await keptFor(t)]).toEqual([sums, []]);
    t.setClock(new Date(Date.now() + HOUR));
    await settle(t);
    expect([await charged(t), await keptFor(t)]).toEqual([sums, kept]);
  },
);

// The expected values are the notice, the sum left after the refund was asked for, the sum left
// after settling, and whose money was kept. With "drop" they run from 50 to 0, as settling sends
// the refund again; with "lose" the sum is 0 at once and must not fall to -50.
test.each([
  ['goes back to him at once', undefined, [undefined, 0, 0, []]],
  ['goes back to him once, though the answer was lost', 'lose', ['RefundIsUnknown', 0, 0, []]],
  ['goes back to him later, when the gateway is reached', 'drop', ['RefundIsUnknown', 50, 0, []]],
  [
    'is kept for him where the gateway does not give it back',
    'never',
    ['PaymentNotGivenBack', 50, 50, [ahmad]],
  ],
] as const)('what a customer wants to pay otherwise %s', async (_, fault, expected) => {
  const t = await startTestApp({ user: 'sami' });
  const paying = await pay(t, ahmad, HALA);
  await t.type('mobileNumber', '0500000000');
  await t.tap('request');
  await t.type('verificationField', '1234');
  const { id } = paying.answer as PaymentTaken;
  // "never" is no fault of the company: emptying the stored answer of the gateway is what makes
  // the refund impossible. The update needs no condition, since the test has made one payment
  // only.
  if (fault === 'never')
    await t.app.data.transaction((tx) =>
      tx.executeSql("UPDATE bfruVoucherPaymentTransaction SET PaymentResponseBody = '{}'"),
    );
  else if (fault) t.company.fail('RefundPayment', fault);
  await t.run(() => t.app.sales.refundPayment(id));
  // Both values have to be read before the notice is closed and before settle runs, because
  // settling may change the sum.
  const told = [t.message(), await taken(t)];
  if (t.message()) await t.tap('ok');
  const receipt = { VouTypeID: 3, VouNumber: 'REC1' };
  const spend = () => t.app.data.transaction((tx) => t.app.sales.spendPayment(tx, id, receipt));
  // Until the gateway has refused it nobody can spend the money.
  if (fault !== 'never') expect(await spend()).toBe(false);
  await settle(t);
  expect([...told, await taken(t), await keptFor(t)]).toEqual(expected);
});

test.each([
  ['is withdrawn, also when its answer was lost', undefined, [0, []]],
  ['that cannot be withdrawn may be confirmed later: the money is kept for him', 'refuse:Busy', [1, [ahmad]]],
] as const)('a request to say yes on a phone %s', async (_, fault, expected) => {
  const t = await startTestApp({ user: 'sami' });
  const paying = await pay(t, ahmad, TAMARA);
  await t.type('mobileNumber', '0500000000');
  // Without a fault the request is made twice, the first time with its answer lost. An empty
  // ledger then proves that the lost one cannot be charged later either.
  if (!fault) {
    t.company.fail('RequestPayment', 'lose');
    await t.tap('request');
    await t.tap('ok');
  }
  await t.tap('request');
  // The refusal has to be in place before the cancel, which is what withdraws the request. The
  // payment ends for the user all the same; ten seconds later the request has been charged, and
  // settle keeps the money.
  if (fault) t.company.fail('VoidPayment', fault);
  await t.tap('cancel');
  expect(paying.isDone).toBe(true);
  t.setClock(new Date(Date.now() + 10_000));
  await settle(t);
  expect([await charged(t), await keptFor(t)]).toEqual(expected);
});

/** The device is full until the answer puts it right again. */
function fill({ disk }: TestApp): () => void {
  // The failing save is put on this one object and hides the inherited one, so deleting it brings
  // the real one back. The name of the error matters: it is how a full device is told from other
  // failures, which insist would throw on.
  disk.save = async () => {
    throw new DOMException('No room', 'QuotaExceededError');
  };
  return () => Reflect.deleteProperty(disk, 'save');
}

test('money that was taken is written down once there is room for it', async () => {
  const t = await startTestApp({ user: 'sami' });
  const paying = await pay(t, ahmad, HALA);
  await t.type('mobileNumber', '0500000000');
  await t.tap('request');
  t.company.fail('ConfirmPayment', 'delay:1000');
  await t.type('verificationField', '1234');
  // The device fills up only while the answer is on its way. Any earlier, and the attempt itself
  // could not have been written down.
  const makeRoom = fill(t);
  await t.wait(1000);
  expect([t.message(), paying.isDone]).toEqual(['storageFull', false]);
  // Tapping ok without making room brings the same notice again, as insist tries until the write
  // succeeds. The payment must not end before that, or the money would be known to nobody.
  await t.tap('ok');
  expect(t.message()).toBe('storageFull');
  makeRoom();
  await t.tap('ok');
  expect(paying.answer).toMatchObject({ reply: expect.stringContaining('50') });
});

test('a request that a full device cannot write down is withdrawn at once', async () => {
  const t = await startTestApp({ user: 'sami' });
  await pay(t, ahmad, TAMARA);
  await t.type('mobileNumber', '0500000000');
  t.company.fail('RequestPayment', 'delay:1000');
  await t.tap('request');
  const makeRoom = fill(t);
  await t.wait(1000);
  expect(t.message()).toBe('storageFull');
  await t.tap('ok');
  makeRoom();
  // The wait comes before the cancel on purpose: a request still standing would be charged within
  // these ten seconds, so the cancel cannot be what saved the customer.
  await t.wait(10_000);
  await t.tap('cancel');
  await settle(t);
  expect([await charged(t), await keptFor(t)]).toEqual([0, []]);
});

test('a clock that goes ahead lets no gateway take money that nobody wants any more', async () => {
  let ahead = 0;
  // The company reads its time anew at each call and takes off what the phone is ahead. When both
  // move by an hour its own time stands still, and only the phone believes that the hour has
  // passed.
  const company = createCompany({ now: () => new Date(Date.now() - ahead) });
  const t = await startTestApp({ user: 'sami', company });
  await pay(t, ahmad, HALA);
  await t.type('mobileNumber', '0500000000');
  await t.tap('request');
  t.company.fail('ConfirmPayment', 'drop');
  await t.type('verificationField', '1234');
  await t.tap('ok');
  await t.tap('cancel');
  // This has to come first, because the next line moves the clock by the same value.
  ahead = HOUR;
  t.setClock(new Date(Date.now() + ahead));
  await settle(t);
  expect([await charged(t), await keptFor(t)]).toEqual([0, []]);
});

test('a gateway of which nobody hears for a day keeps no customer from paying, and what it took is found all the same', async () => {
  const t = await startTestApp({ user: 'sami' });
  // Gives the notice that stopped the payment, or undefined when the customer could go on to pay;
  // that second form is cancelled, so it adds no charge.
  const payAgain = async () => {
    await pay(t, ahmad, HALA);
    const told = t.message();
    await t.tap(told ? 'ok' : 'cancel');
    return told;
  };
  await pay(t, ahmad, HALA);
  await t.type('mobileNumber', '0500000000');
  await t.tap('request');
  t.company.fail('ConfirmPayment', 'lose');
  await t.type('verificationField', '1234');
  await t.tap('ok');
  await t.tap('cancel');
  const told: unknown[] = [];
  // After one day the old payment still blocks with PaymentIsUnknown, after two it does not. It is
  // not forgotten, though: the settle below finds the one charge and keeps it.
  for (let days = 0; days < 2; days++) {
    t.setClock(new Date(Date.now() + 24 * HOUR));
    t.company.fail('ConfirmPayment', 'refuse:Busy');
    told.push(await payAgain());
  }
  expect(told).toEqual(['PaymentIsUnknown', undefined]);
  t.setClock(new Date(Date.now() + HOUR));
  await settle(t);
  expect([await charged(t), await keptFor(t)]).toEqual([1, [ahmad]]);
});

test('what a terminal says of one payment is not taken for its answer about another one', async () => {
  const t = await startTestApp({ user: 'sami' });
  for (const [customer, fault] of [
    [ahmad, 'drop'],
    [basma, 'lose'],
  ] as const) {
    t.company.fail('purchase', fault);
    await pay(t, customer, GEIDEA);
    await t.tap('ok');
  }
  // It answers one question after the other, in its time.
  for (const seconds of [5, 10])
    t.company.fail('getTransactionDetailsBasedOnOrderID', `delay:${seconds * 1000}`);
  await t.run(() => t.app.sales.settlePayments(ahmad));
  const paying = await pay(t, basma, GEIDEA);
  // The two questions take 5 and 10 seconds one after the other, 15 in all, so 20 are enough for
  // both. Were the answer about Ahmad, who was not charged, taken for Basma's, she would be
  // charged again and the ledger would hold 2.
  await t.wait(20_000);
  expect([paying.isDone, await charged(t)]).toEqual([true, 1]);
});

test('a card that is charged hours later is found, whatever the clock said meanwhile', async () => {
  const t = await startTestApp({ user: 'sami' });
  t.company.fail('purchase', 'late:40');
  await pay(t, ahmad, GEIDEA);
  await t.tap('ok');
  await settle(t);
  // The phone is three days ahead for one settle and then goes back. That must not close the
  // payment for good, since the charge arrives only during the forty connections that follow.
  t.setClock(new Date(Date.now() + 72 * HOUR));
  await settle(t);
  expect([await charged(t), await keptFor(t)]).toEqual([0, []]);
  t.setClock(new Date(Date.now() - 72 * HOUR));
  for (let requests = 0; requests < 40; requests++) await t.run(() => t.app.sync.connect());
  await settle(t);
  expect([await charged(t), await keptFor(t)]).toEqual([1, [ahmad]]);
});

test('a payment is looked for until a day has passed', async () => {
  const t = await startTestApp({ user: 'sami' });
  t.company.fail('purchase', 'drop');
  await pay(t, ahmad, GEIDEA);
  await t.tap('ok');
  const isOpen = async () =>
    (await t.rows('SELECT 1 FROM bfruVoucherPaymentTransaction WHERE _IsSettled = 0')).length === 1;
  const open: boolean[] = [];
  // The clock moves before each look, so the payment is checked at 10, 20 and 30 hours: open
  // twice, then closed.
  for (let hours = 0; hours < 30; hours += 10) {
    t.setClock(new Date(Date.now() + 10 * HOUR));
    await settle(t);
    open.push(await isOpen());
  }
  expect(open).toEqual([true, true, false]);
});

test('on a phone that goes to a colleague, money that no document tells of stays the work of the first salesman', async () => {
  const t = await startTestApp({ user: 'sami' });
  t.company.fail('purchase', 'lose');
  await pay(t, ahmad, GEIDEA);
  await t.tap('ok');
  const goTo = async (role: 'salesman' | 'merchandiser') => {
    t.company.assign('test-device', role);
    await t.run(() => t.app.sync.connect());
    await t.run(() => t.app.sync.download({ syncDownloadGuid: role }));
    await settle(t);
  };
  // Settling as the merchandiser must neither keep the money nor close the payment, or the
  // salesman would find nothing on his return.
  await goTo('merchandiser');
  expect(await keptFor(t)).toEqual([]);
  await goTo('salesman');
  expect(await keptFor(t)).toEqual([ahmad]);
});

test('a document that was saved without an answer of the terminal is told of after a day, when nobody has paid', async () => {
  const terminals = new TestTerminals();
  const t = await startTestApp({ user: 'sami', device: { cardTerminals: terminals } });
  t.app.tolka.geideaSetting = { NumberOfAttempts: 1, ConfirmVoucherAfterTrials: 1 };
  const paying = await pay(t, ahmad, GEIDEA);
  await t.run(() => terminals.answer('register', 'Registered'));
  // Two rounds without an answer use up the trials set above, after which the payment ends with an
  // id but no reply.
  for (let asked = 0; asked <= 1; asked++) {
    await t.wait(31_000);
    await t.tap('paymentVerify');
  }
  const { id } = paying.answer as PaymentTaken;
  const receipt = { VouTypeID: 3, VouNumber: 'REC1' };
  await t.app.data.transaction((tx) => t.app.sales.spendPayment(tx, id, receipt));
  const told: unknown[] = [];
  for (let hours = 0; hours < 30; hours += 10) {
    t.setClock(new Date(Date.now() + 10 * HOUR));
    // The helper settle would not do here: the terminal has to be answered while the settling
    // waits, and the notice has to stay open to be read.
    await t.run(() => t.app.sales.settlePayments(0));
    await t.run(() => terminals.answer('getLastTransactionByOrderID', 'Failed', '{"code":1038}'));
    told.push(t.message());
  }
  expect(told).toEqual([undefined, undefined, 'PaymentWasNotMade']);
});
