/*
 * Pays the same sale of 115 through terminals, gateways and a wallet, and compares what the
 * company has charged with what the app has saved. The tests tap through the screens and arm a
 * fault with `fail` before the step that it should hit: an answer is lost, delayed or refused, or
 * the app is restarted. After that `ledger` tells the company's side and `documents` the app's
 * side. In most cases a second try has to find the first charge instead of making another; where
 * money has no invoice to go to, it has to turn up as an advance payment.
 */
import { expect, test } from 'vitest';
import type { Charged } from '../../../../sandbox/operations/terminals.ts';
import type { TestAppOptions } from '../../../../tests/app.ts';
import { openVoucherScreen, tapAll } from '../testScreen.ts';

/** Goods for 115, on the way to be paid. */
async function sell(settings: TestAppOptions['settings'] = {}) {
  const { t, screen } = await openVoucherScreen({}, settings);
  const line = screen.itemStore.find(({ ItemNameLan1 }) => ItemNameLan1 === 'Still water 600 ml')!;
  const price = { ItemPriceUnit1: 10, ItemPriceUnit2: 120, ItemDiscountPer: 0, CashDiscountPer: 0 };
  // Ten pieces at 10 come to 115 with what is added to the price, which is the sum that the tests
  // expect to be charged.
  await t.run(() => screen.voucher.enter(line, 'Invoice', { ItemQty: 10, ...price }));
  await tapAll(t, 'Next', 'Payment');
  // Read from the company and not from the app, so a charge counts here even when its answer did
  // not reach the phone.
  const ledger = async () =>
    ((await t.company.uploaded('PaymentLedger')) as object[] as Charged[]).map(({ Amount }) => Amount);
  // Reads the app's own tables. `IsProved` is 1 when the receipt line carries payment information,
  // and each attempt becomes a pair of status and settled mark, oldest first: [1, 0] while the
  // outcome is open, [2, 1] once it is paid and used.
  const documents = async () => ({
    invoices: (await t.rows('SELECT 1 FROM bfruInvoiceHeader')).length,
    paid: await t.rows('SELECT PaymentVal, MomknPaymentInfo IS NOT NULL AS IsProved FROM bfruReceiptDetail'),
    attempts: (
      await t.rows(
        'SELECT PaymentTransactionStatusID, _IsSettled FROM bfruVoucherPaymentTransaction ORDER BY Id',
      )
    ).map(Object.values),
  });
  return { t, screen, ledger, documents };
}

/** On a terminal, when the salesman says yes. */
async function payBy(kind: string) {
  // Stops at the question that follows "Confirm". The test answers it itself, which leaves room to
  // arm a fault before any request for money goes out.
  const sold = await sell();
  await sold.t.tap('PaymentType', kind);
  // The rest is proposed.
  await tapAll(sold.t, 'ok', 'Confirm');
  return sold;
}

/**
 * The result of a full payment without its attempts, which the tests add because their number and
 * state differ.
 */
const paid = { invoices: 1, paid: [{ PaymentVal: 115, IsProved: 1 }] };

test.each([
  ['Card terminal', 'geideaPaymentSuccessfulMsg'],
  ['Card on this phone', 'geideaNearpayPaymentSuccessfulMsg'],
])('%s: the card is charged once, and its receipt proves it', async (kind, message) => {
  const { t, documents, ledger } = await payBy(kind);
  await t.tap('yes');
  expect(t.message()).toBe(message);
  expect(await ledger()).toEqual([115]);
  expect(await documents()).toEqual({ ...paid, attempts: [[2, 1]] });
});

test('a code on the phone of the customer pays through a gateway', async () => {
  const { t, documents, ledger } = await payBy('Hala');
  // A wrong code first: it is turned down with a message of its own, and the same field takes the
  // next try.
  await tapAll(t, 'yes', 'request');
  await t.type('verificationField', '9999');
  expect(t.message()).toBe('PaymentCodeNotConfirmed');
  await t.tap('ok');
  // The company confirms the code but its answer is lost. The ledger already holds 115 while the
  // app can only say that it does not know.
  t.company.fail('ConfirmPayment', 'lose');
  await t.type('verificationField', '1234');
  expect([t.message(), await ledger()]).toEqual(['PaymentCodeUnanswered', [115]]);
  // It may be the right code.
  expect(t.shown()).not.toContain('not the right code');
  await t.tap('ok');
  // The same code once more gets the answer that was missed, and the ledger still has a single
  // entry.
  await t.type('verificationField', '1234');
  expect(t.message()).toBe('halaPaymentSuccessfulMsg');
  expect(await ledger()).toEqual([115]);
  expect(await documents()).toEqual({ ...paid, attempts: [[2, 1]] });
});

test('a customer who says yes on his own phone is waited for', async () => {
  const { t, documents, ledger } = await payBy('Tamara');
  await tapAll(t, 'yes', 'request');
  // After four seconds the customer has not agreed yet, so the ledger is empty. Four more are
  // enough, and the payment goes through without a code being typed.
  await t.wait(4000);
  expect([t.shown(), await ledger()]).toEqual([expect.stringContaining('Waiting until'), []]);
  await t.wait(4000);
  await t.tap('continue');
  expect(t.message()).toBe('tamaraPaymentSuccessfulMsg');
  expect(await ledger()).toEqual([115]);
  expect(await documents()).toEqual({ ...paid, attempts: [[2, 1]] });
});

test('what a customer has confirmed after the app was killed is not asked for again', async () => {
  const { t, documents, ledger } = await payBy('Tamara');
  await tapAll(t, 'yes', 'request');
  await t.restart();
  await t.signIn('sami');
  // Moves the clock ten seconds on, past the eight that the test above waits, so the customer has
  // agreed by the time the app asks again.
  t.setClock(new Date(Date.now() + 10_000));
  // No way to pay is chosen after the restart: the voucher still knows of the payment that was
  // under way.
  await tapAll(t, 'Next', 'Next', 'Confirm', 'yes');
  expect(t.message()).toBe('tamaraPaymentSuccessfulMsg');
  expect(await ledger()).toEqual([115]);
  expect(await documents()).toEqual({ ...paid, attempts: [[2, 1]] });
});

test('a terminal whose answer is lost is asked, not told to charge again: also after the app was killed', async () => {
  const { t, documents, ledger } = await payBy('Card terminal');
  // The terminal charges the card, yet the app does not hear of it.
  t.company.fail('purchase', 'lose');
  await t.tap('yes');
  expect(t.message()).toBe('geideaOperationInterrupted');
  await t.tap('ok');
  // The attempt is kept as open and nothing is saved. This row is what lets the next try ask about
  // the first charge, even after a restart.
  expect(await documents()).toMatchObject({ invoices: 0, attempts: [[1, 0]] });
  await t.restart();
  await t.signIn('sami');
  await tapAll(t, 'Next', 'Next', 'Confirm', 'yes');
  expect(t.message()).toBe('geideaPaymentSuccessfulMsg');
  expect(await ledger()).toEqual([115]);
  expect(await documents()).toEqual({ ...paid, attempts: [[2, 1]] });
});

test('what was paid for more than is sold in the end can be spent on it at once', async () => {
  const { t, documents, ledger, screen } = await payBy('Card terminal');
  t.company.fail('purchase', 'lose');
  await tapAll(t, 'yes', 'ok', 'backButton', 'backButton');
  // Five pieces make 57.50, while the terminal has already taken 115 for the ten of before.
  await t.run(() => screen.voucher.enter(screen.voucher.filled[0]!, 'Invoice', { ItemQty: 5 }));
  await tapAll(t, 'Next', 'Next');
  await t.tap('PaymentType', 'Card terminal');
  // The new try finds the old charge, which no longer fits the invoice. It becomes an advance
  // payment instead of being booked on the smaller sum.
  await tapAll(t, 'rest', 'ok', 'Confirm', 'yes');
  expect(t.message()).toBe('AdvanceNoteMomkn');
  await t.tap('ok');
  await t.tap('PaymentType', 'Card terminal');
  // Setting the terminal payment to 0 takes it off, so that the rest of 57.50 can come out of the
  // advance. The ledger does not grow, since no new money is needed.
  await tapAll(t, '0', 'ok');
  await t.tap('PaymentType', 'Advance payment');
  await tapAll(t, 'rest', 'ok', 'Confirm', 'yes');
  expect(await ledger()).toEqual([115]);
  expect((await documents()).paid).toMatchObject([{ PaymentVal: 57.5 }]);
});

test('whoever gives the invoice up has paid in advance', async () => {
  const { t, documents, ledger, screen } = await payBy('Card terminal');
  t.company.fail('purchase', 'lose');
  await tapAll(t, 'yes', 'ok');
  // Closes the voucher while the outcome of the charge is still open. The terminal is asked at
  // this point, and the 115 is kept for the customer although there is no invoice.
  await t.run(() => screen.core.removePanel(screen));
  expect(t.message()).toBe('AdvanceNoteMomkn');
  await t.tap('ok');
  expect(await ledger()).toEqual([115]);
  expect(await documents()).toMatchObject({ invoices: 0, attempts: [[2, 1]] });
  const notes = 'SELECT AdvanceNoteRemainingVal FROM bfrdAdvanceNote WHERE CustomerID = ?';
  const kept = [{ AdvanceNoteRemainingVal: 115 }];
  expect(await t.rows(notes, screen.customerData.CustomerID)).toEqual(kept);
  // The balance is compared again after a full sync, because the note must neither be lost nor
  // counted twice when the company has it too.
  await t.run(() => t.app.sync.fullSync());
  expect(await t.rows(notes, screen.customerData.CustomerID)).toEqual(kept);
});

test('who pays when the terminal knew of nothing yet, and then once more, has paid in advance', async () => {
  const { t, documents, ledger } = await payBy('Card terminal');
  // The first charge becomes known only after many more requests. When the app asks, the terminal
  // knows nothing of it, so the second "Confirm" charges again.
  t.company.fail('purchase', 'late:40');
  await tapAll(t, 'yes', 'ok', 'Confirm', 'yes');
  expect(t.message()).toBe('geideaPaymentSuccessfulMsg');
  await t.tap('ok');
  // The first attempt is closed as [4, 0] and the second pays the invoice.
  expect(await documents()).toMatchObject({
    ...paid,
    attempts: [
      [4, 0],
      [2, 1],
    ],
  });
  // Forty connections are enough for the late charge to appear, and the ledger then has 115 twice.
  // The next invoice that is opened tells the salesman that the extra sum is now an advance.
  for (let requests = 0; requests < 40; requests++) await t.run(() => t.app.sync.connect());
  expect(await ledger()).toEqual([115, 115]);
  await t.open('sales-invoice');
  expect(t.message()).toBe('AdvanceNoteMomkn');
});

test('a terminal that does not take a question has told nothing of the payment', async () => {
  const { t, documents, ledger } = await payBy('Card terminal');
  // The answer takes 60 seconds. The salesman asks after 31, so the question is put while the
  // charge is still under way.
  t.company.fail('purchase', 'delay:60000');
  await t.tap('yes');
  await t.wait(31_000);
  // The question is refused with "Busy". That is not the same as "nothing was paid", so the
  // attempt has to stay open as [1, 0]; closing it would let the next try charge twice.
  t.company.fail('getTransactionDetailsBasedOnOrderID', 'refuse:Busy');
  await t.tap('paymentVerify');
  await t.tap('ok');
  await t.wait(60_000);
  expect(await documents()).toMatchObject({ invoices: 0, attempts: [[1, 0]] });
  await tapAll(t, 'Confirm', 'yes');
  expect(await ledger()).toEqual([115]);
  expect(await documents()).toEqual({ ...paid, attempts: [[2, 1]] });
});

test('nobody is charged for an invoice that cannot be saved', async () => {
  const { t, ledger, screen } = await payBy('Card terminal');
  const { ItemID } = screen.voucher.filled[0]!;
  // Takes 35 pieces out of the van after the payment was prepared, so the 10 on the voucher are no
  // longer covered.
  const loss = { ItemID, ItemStatusID: 0, Qty: -35 };
  await t.app.data.transaction((tx) =>
    t.app.tolka.moveVanStock(tx, { VouTypeID: 4, VouNumber: 'INV1' }, [loss]),
  );
  await t.tap('yes');
  // The empty ledger shows the order: the stock is checked before the terminal is told to charge.
  expect([t.message(), await ledger()]).toEqual(['VanHoldsLess', []]);
});

test('a code whose answer was lost is asked about before there is another one', async () => {
  const { t, documents, ledger } = await payBy('Hala');
  await tapAll(t, 'yes', 'request');
  t.company.fail('ConfirmPayment', 'lose');
  await t.type('verificationField', '1234');
  await t.tap('ok');
  // Two minutes go by before another code is asked for.
  await t.wait(120_000);
  // "resend" first goes back to the code whose answer was lost. As long as that is refused it
  // stays unanswered and no new code is sent; the second tap gets the answer and finds the payment
  // made.
  t.company.fail('ConfirmPayment', 'refuse:Busy');
  await t.tap('resend');
  expect(t.message()).toBe('PaymentCodeUnanswered');
  await tapAll(t, 'ok', 'resend');
  expect(t.message()).toBe('halaPaymentSuccessfulMsg');
  expect(await ledger()).toEqual([115]);
  expect(await documents()).toEqual({ ...paid, attempts: [[2, 1]] });
});

test.each([
  ['in time', {}],
  ['by a clock that goes ahead of it', { DeviationFromServerTimeInMinute: 5 }],
])('a wallet pays before the save, and an answer that was lost is looked up: %s', async (_, settings) => {
  const { t, documents, ledger } = await sell(settings);
  t.company.fail('momkinPay', 'lose');
  // The first lookup still works and the later ones fail, so the app cannot find out at once that
  // the 115 was taken.
  t.company.fail('momkinGetTransactions', 'drop', { after: 1 });
  await t.tap('PaymentType', 'Wallet');
  await tapAll(t, 'rest', 'ok', 'Pay');
  expect([t.message(), await ledger()]).toEqual(['WalletIsSilent', [115]]);
  await t.tap('ok');
  expect(t.shown()).toMatch(/Cash 115.00/);
  // The sum stands there still.
  await t.tap('PaymentType', 'Wallet');
  // Opening the wallet again and accepting the sum is enough: the lookup now finds the earlier
  // payment, and the ledger keeps its one entry.
  await t.tap('ok');
  expect(t.shown()).toMatch(/Wallet 115.00/);
  await tapAll(t, 'Confirm', 'yes');
  expect(await ledger()).toEqual([115]);
  expect(await documents()).toEqual({ ...paid, attempts: [[2, 1]] });
});

// Each row gives the moment of the restart, what the company has charged by the end, and the
// receipt line that is expected. Only the payment that went through has its proof.
test.each([
  ['before the customer has paid', false, [], { PaymentVal: 115, IsProved: 0 }],
  ['when he has just paid', true, [115], { PaymentVal: 115, IsProved: 1 }],
])('a wallet pays for what it has taken: the app is killed %s', async (_, isPaid, charged, line) => {
  const { t, documents, ledger } = await sell();
  await t.tap('PaymentType', 'Wallet');
  await tapAll(t, 'rest', 'ok');
  if (isPaid) {
    // The company books the money but holds its answer back for a minute, so the app is killed in
    // between.
    t.company.fail('momkinPay', 'delay:60000');
    await t.tap('Pay');
  }
  await t.restart();
  t.company.start();
  await t.signIn('sami');
  await tapAll(t, 'Next', 'Next');
  // The voucher comes back with cash proposed in both cases. Whether the wallet has paid turns out
  // only on saving.
  expect(t.shown()).toMatch(/Cash 115.00/);
  await tapAll(t, 'Confirm', 'yes');
  // He may just have taken cash for it.
  expect(t.message()).toBe(isPaid ? 'WalletHasPaid' : undefined);
  if (isPaid) await t.tap('ok');
  expect(await ledger()).toEqual(charged);
  expect(await documents()).toMatchObject({ invoices: 1, paid: [line] });
});

test('nobody has to wait for a wallet that never answers: what is paid later is found all the same', async () => {
  const { t, documents, ledger } = await sell();
  // An answer after 100 minutes stands for none at all; the salesman leaves the waiting screen
  // with "abort".
  t.company.fail('momkinPay', 'delay:6000000');
  await t.tap('PaymentType', 'Wallet');
  await tapAll(t, 'rest', 'ok', 'Pay');
  expect(t.shown()).toContain('Waiting for the customer to pay');
  await t.tap('abort');
  expect(t.message()).toBe('WalletIsSilent');
  await t.tap('ok');
  // Giving up the wait does not settle the matter: the sum is shown as unknown, and saving looks
  // it up once more and books the payment as proved.
  expect(t.shown()).toContain('Not known yet whether 115.00 was paid');
  t.company.start();
  await tapAll(t, 'Confirm', 'yes');
  expect(t.message()).toBe('WalletHasPaid');
  await t.tap('ok');
  expect([await ledger(), await documents()]).toEqual([[115], { ...paid, attempts: [[2, 1]] }]);
});

test.each(['drop', 'delay:600000'] as const)(
  'a wallet that is not reached has asked nobody for money: %s',
  async (fault) => {
    const { t, documents } = await sell();
    // The lookup that comes before the request for money fails, either at once or by not answering
    // for ten minutes. The wait of 20 seconds is for the second case.
    t.company.fail('momkinGetTransactions', fault);
    await t.tap('PaymentType', 'Wallet');
    await tapAll(t, 'rest', 'ok');
    await t.wait(20_000);
    expect(t.message()).toBe('WalletNotReached');
    await t.tap('ok');
    expect(t.shown()).not.toContain('Not known yet');
    // No attempt is stored, because none was made; otherwise the app would go on asking about a
    // payment that cannot exist.
    expect((await documents()).attempts).toEqual([]);
  },
);

test('what was paid for one invoice stays with it, whatever else is sold to the customer', async () => {
  const { t, documents, screen } = await sell();
  await t.tap('PaymentType', 'Wallet');
  await tapAll(t, 'rest', 'ok', 'Pay');
  await t.open("sales-invoice.{featureCode:'O'}");
  const other = t.app.core.activePanel!;
  // Makes sure that a second voucher was really opened, as the test would prove nothing if the
  // first one had only been shown again.
  expect(other).not.toBe(screen);
  await t.run(() => t.app.core.removePanel(other));
  await tapAll(t, 'Confirm', 'yes');
  expect(await documents()).toEqual({ ...paid, attempts: [[2, 1]] });
});
