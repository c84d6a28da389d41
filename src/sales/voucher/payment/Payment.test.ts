/*
 * Takes a sale of 230 to the payment page and checks both what the screen says and what is written
 * to the receipt tables. Most tests share `sell`, which picks the customer by an SQL condition;
 * after that they choose a way to pay, fill in its fields, and confirm. Cash is the part that
 * gives way: it is proposed for the whole sum and shrinks as other payments are added. The later
 * tests turn to returns, to limits on the salesman's cash, and to invoices on credit, and some
 * sync with the company to show that no sum is counted twice.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestAppOptions } from '../../../../tests/app.ts';
import { changeSaleType } from '../changeSaleType.ts';
import { openVoucherScreen, screenOf, tapAll } from '../testScreen.ts';

/** Goods for 230, on the way to be paid. */
async function sell(options: TestAppOptions = {}, customer = 'PaymentMethodID = 1') {
  const t = await startTestApp({ user: 'sami', ...options });
  await t.visitCustomer();
  // He may pay in every way.
  await t.app.data.transaction((tx) => tx.executeSql('DELETE FROM bfrdOwnerPaymentVouMatrix', []));
  // The condition is put into the statement as it stands, so a test can choose by payment method
  // or by a subquery. The lowest number wins, which keeps the choice the same in each run; if no
  // customer matches, this line throws.
  const [{ CustomerID }] = (await t.rows<{ CustomerID: number }>(
    `SELECT CustomerID FROM bfrdCustomer WHERE ${customer} ORDER BY CustomerID`,
  )) as [{ CustomerID: number }];
  await t.open('sales-invoice', { CustomerID });
  const screen = screenOf(t);
  const line = screen.itemStore.find(({ ItemNameLan1 }) => ItemNameLan1 === 'Still water 600 ml')!;
  // Twenty pieces at 10 come to 230 to pay, the sum that the figures below start from.
  await t.run(() =>
    screen.voucher.enter(line, 'Invoice', {
      ItemQty: 20,
      ItemPriceUnit1: 10,
      ItemPriceUnit2: 120,
      ItemDiscountPer: 0,
      CashDiscountPer: 0,
    }),
  );
  await t.tap('Next');
  return { t, screen, CustomerID };
}

test('a cheque takes its part of the cash, and both stand on the receipt', async () => {
  const { t, screen } = await sell();
  await t.tap('Payment');
  expect(t.shown()).toMatch(/Cash 230.00/);
  await t.tap('PaymentType', 'Cheque');
  // 100 is a valid sum, but the cheque is held back until its date is there; the steps after it
  // fill in the number, the owner, the branch and the date.
  await tapAll(t, 'Value', '1', '0', '0', 'ok', 'OK');
  expect(t.message()).toBe('SelectCheckDate');
  await tapAll(t, 'ok', 'Number', '8', '8', '1', 'ok', 'CheckOwner');
  await t.type('inputValue', 'Omar');
  await t.tap('OK');
  await t.tap('BankBranchID');
  await t.pick('Malaz');
  await t.tap('CheckDate');
  await t.tap('Ok');
  await t.tap('OK');
  // 230 - 100 = 130 stays as cash without anybody changing it.
  expect(t.shown()).toMatch(/Cash 130.00 .*Cheque 100.00/);
  await t.tap('Confirm');
  await t.tap('yes');
  expect(screen.voucher.header.payments).toHaveLength(2);
  const paid =
    'SELECT PaymentType, PaymentNumber, PaymentVal, BankID, CheckOwner FROM bfruReceiptDetail ORDER BY PaymentType';
  // The cash line is numbered after the receipt, the cheque keeps the number that was typed. Bank
  // and owner stay empty for cash.
  expect((await t.rows(paid)).map(Object.values)).toEqual([
    [1, 'REC00018', 130, null, null],
    [2, '881', 100, 1, 'Omar'],
  ]);
});

test('cash in another currency leaves less of the own one at once, and cash that is taken off stays off', async () => {
  const { t } = await sell();
  await t.tap('Payment');
  await t.tap('PaymentType', 'Cash');
  expect(t.shown()).toContain('US dollar 1 USD = 3.75 SAR');
  await t.tap('ValueInSelected', 'US dollar');
  // 20 dollars at 3.75 are 75 riyals, so the cash in riyals falls from 230 to 155 and the total
  // stays at 230.
  await tapAll(t, '2', '0', 'ok');
  expect(t.shown()).toMatch(/Saudi riyal 155.00 .*Paid 230.00/);
  // Takes the tick off the riyals: only the dollars are left, and 155 is open.
  await tapAll(t, 'SelectCash', 'OK');
  expect(t.shown()).toContain('Still to pay 155.00');
  await t.tap('PaymentType', 'Cash');
  // Opening the page and closing it again must not bring the proposal back, as the salesman has
  // taken it off on purpose.
  await t.tap('OK');
  expect(t.shown()).toContain('Still to pay 155.00');
});

test('who hands over more cash than there is to pay gets the rest back', async () => {
  const { t } = await sell();
  await t.tap('Payment');
  await t.tap('PaymentType', 'Cash');
  await t.tap('Value', 'Saudi riyal');
  // 300 are handed over for 230, which leaves 70 to give back.
  await tapAll(t, '3', '0', '0', 'ok');
  expect(t.shown()).toMatch(/Received 300.00 .*Change 70.00/);
  await t.tap('OK');
  expect(t.shown()).toMatch(/Cash 230.00 .*Change 70.00/);
  // What he pays by card comes back as well.
  await t.tap('PaymentType', 'Bank card');
  // The card takes 100, so only 130 is needed in cash. Of the 300 handed over 170 now goes back.
  await tapAll(t, 'Value', '1', '0', '0', 'ok', 'Number', '7', 'ok', 'OK');
  expect(t.shown()).toMatch(/Cash 130.00 .*Change 170.00/);
  await tapAll(t, 'Confirm', 'yes');
  // The receipt holds the 130 that was kept, not the 300 received.
  const paid = await t.rows('SELECT PaymentVal FROM bfruReceiptDetail ORDER BY PaymentType');
  expect(paid).toEqual([{ PaymentVal: 130 }, { PaymentVal: 100 }]);
});

test('he gets it back as well where only one currency is taken, and what he has handed over can be corrected', async () => {
  // With this setting there is no list of currencies, so the keypad opens as soon as cash is
  // chosen.
  const { t } = await sell({ settings: { MultiCurrencyMode: 0 } });
  await t.tap('Payment');
  await t.tap('PaymentType', 'Cash');
  await tapAll(t, '3', '0', '0', 'ok');
  expect(t.shown()).toMatch(/Cash 230.00 .*Change 70.00/);
  await t.tap('PaymentType', 'Cash');
  // The keypad shows the 300 that was handed over rather than the 230 that counts as paid. Typing
  // 200 replaces it, and 230 - 200 = 30 is open.
  expect(t.shown()).toContain('300');
  await tapAll(t, '2', '0', '0', 'ok');
  expect(t.shown()).toMatch(/Cash 200.00 .*Still to pay 30.00/);
});

test('where no cash is proposed, a tick takes all of it', async () => {
  const { t } = await sell({ settings: { CashDefaultPayment: 0 } });
  await tapAll(t, 'Next');
  await t.tap('PaymentType', 'Cash');
  // Nothing is typed: the tick alone puts in the 230 that is due.
  await tapAll(t, 'SelectCash', 'OK', 'Confirm', 'yes');
  expect(await t.rows('SELECT PaymentVal FROM bfruReceiptDetail')).toEqual([{ PaymentVal: 230 }]);
});

test('a card with a commission says what is charged, and the receipt keeps both', async () => {
  const { t } = await sell();
  await t.tap('Payment');
  await t.tap('PaymentType', 'Credit card');
  await tapAll(t, 'Value', '5', '0', 'ok', 'CreditCardTypeID');
  await t.pick('Gold card');
  // 1.5% of 50 is 0.75, so the card is charged 50.75. Only the 50 counts towards the invoice, and
  // the receipt has the commission in a column of its own.
  expect(t.shown()).toContain('With a commission of 1.5% 50.75');
  await tapAll(t, 'Number', '4', '2', 'ok', 'OK', 'Confirm', 'yes');
  const card = 'SELECT PaymentVal, CommissionValue FROM bfruReceiptDetail WHERE PaymentType = 3';
  expect(await t.rows(card)).toEqual([{ PaymentVal: 50, CommissionValue: 0.75 }]);
});

test('"Done" takes what is shown, and marks what is missing; the back key leaves without paying', async () => {
  const { t } = await sell();
  await t.tap('Payment');
  await t.tap('PaymentType', 'Bank card');
  // All that there is to pay, into the only account.
  expect(t.shown()).toMatch(/Amount 230.00 .*Account Desert Bank 0417/);
  // Nothing was changed yet, so the back key leaves without a question. Further down, with a
  // number typed in, it asks first.
  await tapAll(t, 'backButton');
  await t.tap('PaymentType', 'Bank card');
  await t.tap('OK');
  expect(t.message()).toBe('EmptyPaymentNo');
  await t.tap('ok');
  const isMarked = 'Payment number Enter the number of the payment';
  expect(t.shown()).toContain(isMarked);
  await tapAll(t, 'Number', '7', 'ok');
  expect(t.shown()).not.toContain(isMarked);
  await t.tap('backButton');
  expect(t.message()).toBe('cancelInvoice');
  await t.tap('yes');
  // The card payment was not taken over, so the full 230 is proposed as cash again.
  expect(t.shown()).toMatch(/Cash 230.00 .*Paid 230.00/);
  await t.tap('PaymentType', 'Bank card');
  await tapAll(t, 'Number', '7', 'ok', 'OK');
  expect(t.shown()).toMatch(/Bank card 230.00 SAR 7 /);
});

test('a payment that was entered by mistake can be taken off, whatever is wrong with it', async () => {
  const { t } = await sell();
  await t.tap('Payment');
  await t.tap('PaymentType', 'Bank card');
  await tapAll(t, 'Value', '4', '0', 'ok', 'Number', '7', 'ok', 'OK');
  await t.tap('PaymentType', 'Bank card');
  // A sum of 0 is not accepted with "OK", so it cannot serve to get rid of the payment.
  // "RemoveAll" works in spite of the error, and the 40 goes back to cash.
  await tapAll(t, 'Value', '0', 'ok', 'OK');
  expect(t.message()).toBe('ZeroCashValue');
  await tapAll(t, 'ok', 'RemoveAll');
  expect(t.shown()).toMatch(/Cash 230.00 .*Paid 230.00/);
});

test('who only looks at the ways to pay saves as before', async () => {
  const { t } = await sell();
  await tapAll(t, 'Payment', 'backButton');
  // Looking at the page and leaving it has marked nothing as chosen by hand: the save still runs
  // from the voucher with the proposed cash.
  await tapAll(t, 'Next', 'yes');
  expect(await t.rows('SELECT PaymentVal FROM bfruReceiptDetail')).toEqual([{ PaymentVal: 230 }]);
});

test('dollars and an advance payment leave less to pay in riyals, and are only spent once', async () => {
  const { t } = await sell({}, 'CustomerID IN (SELECT CustomerID FROM bfrdAdvanceNote)');
  await t.tap('Payment');
  await t.tap('PaymentType', 'Cash');
  await t.tap('ValueInSelected', 'US dollar');
  await tapAll(t, '2', '0', 'ok', 'OK');
  expect(t.shown()).toMatch(/Cash 230.00 SAR 20.00 USD/);
  await t.tap('PaymentType', 'Advance');
  // He has 180.50, and 155.00 are due.
  await tapAll(t, '2', '0', '0', 'ok');
  expect(t.message()).toBe('ExceedCustomerBalance');
  // 170 is within his 180.50 but above the 155 that is due, so the second limit stops it. "rest"
  // then fills in the 155.
  await tapAll(t, 'ok', '1', '7', '0', 'ok');
  expect(t.message()).toBe('ExceedTotalSelectedInvoices');
  await tapAll(t, 'ok', 'rest', 'ok');
  // The 75.00 here is the worth of the 20 dollars and not riyals on top of them: 75 + 155 = 230.
  expect(t.shown()).toMatch(/Cash 75.00 SAR 20.00 USD .*Advance payment 155.00/);
  await tapAll(t, 'Confirm', 'yes');

  const paid =
    'SELECT PaymentType, PaymentNumber, PaymentVal, CurrConvRate FROM bfruReceiptDetail ORDER BY PaymentType';
  // There is one cash line, since no riyals are left to book. It stores the value in riyals, with
  // the rate turned round as 1 / 3.75.
  expect((await t.rows(paid)).map(Object.values)).toEqual([
    [1, 'REC00018_2', 75, 1 / 3.75],
    [69, expect.stringContaining('ADV'), 155, 1],
  ]);
  const left = 'SELECT MIN(AdvanceNoteRemainingVal) AS Left FROM bfrdAdvanceNote';
  const inHand = 'SELECT CurrencyID, TotalCashValue FROM bfrdRemainingCashSettlement';
  // Brings each held voucher down to one line of text, such as "REC00018: 20 USD, 75", so that the
  // books can be compared as a whole.
  const held = async () =>
    (await t.app.data.transaction((tx) => t.app.tolka.getSettlementVouchersData(tx))).map(
      ({ CurrencySymbol, TotalCurrencyValue, TotalPaymentValue, VoucherNumber }) =>
        `${VoucherNumber}: ${TotalPaymentValue} ${CurrencySymbol}, ${TotalCurrencyValue}`,
    );
  // The advance is down to 180.50 - 155 = 25.50, and the dollars in hand count as 75.
  const expected = [[{ Left: 25.5 }], [{ CurrencyID: 2, TotalCashValue: 75 }], ['REC00018: 20 USD, 75']];
  const books = async () => [await t.rows(left), await t.rows(inHand), await held()];
  expect(await books()).toEqual(expected);
  // A receipt that the company does not take counts all the same, and no longer twice when it has taken it.
  t.company.refuse('REC00018', 'Reason');
  await t.run(() => t.app.sync.fullSync());
  expect(await books()).toEqual(expected);
  // Called without a reason this lifts the refusal, and the next sync can deliver the receipt.
  t.company.refuse('REC00018');
  await t.run(() => t.app.sync.fullSync());
  expect(await books()).toEqual(expected);
  // Two syncs have tried to send it, but the company has it once.
  expect(await t.company.uploaded('bfruReceiptHeader')).toHaveLength(1);
});

test('another exchange rate is allowed once for as long as the keypad is open, and that is told to the company', async () => {
  const { t } = await sell({ settings: { ChangeCurrencyRate: 3 } });
  await t.tap('Payment');
  await t.tap('PaymentType', 'Cash');
  await t.tap('ValueInSelected', 'US dollar');
  // Nobody types a rate the other way round.
  await tapAll(t, '2', '0', 'field2', '0', 'dot', '2', '7', 'field1');
  expect(t.shown()).toMatch(/between 3.6810 and 3.8216/);
  // 3.7 lies within the allowed range and still needs an approval, which is asked for on leaving
  // the field.
  await tapAll(t, 'ok', '3', 'dot', '7', 'field1');
  await t.approve('CHNCRNCYRAT');
  // The keypad has not been closed, so 3.72 goes through on the approval already given.
  await tapAll(t, 'field2', '3', 'dot', '7', '2', 'ok');
  await t.tap('ValueInSelected', 'US dollar');
  // The keypad was opened anew, so another rate has to be approved again.
  await tapAll(t, 'field2', '3', 'dot', '8', 'ok');
  await t.approve('CHNCRNCYRAT');
  await t.tap('OK');
  expect(t.shown()).toMatch(/Cash 230.00 SAR 20.00 USD/);
  await tapAll(t, 'Confirm', 'yes');
  const paid = 'SELECT PaymentVal, CurrConvRate FROM bfruReceiptDetail WHERE CurrencyID = 2';
  // 20 dollars at the last rate of 3.8 are 76 riyals.
  expect(await t.rows(paid)).toEqual([{ PaymentVal: 76, CurrConvRate: 1 / 3.8 }]);
  const allowed = 'SELECT IsUsingAC FROM bfruACReason WHERE ACReasonTransNumber IS NOT NULL';
  expect(await t.rows(allowed)).toEqual([{ IsUsingAC: 1 }]);
});

test('what is sold on credit can be paid in part, and the rest is owed', async () => {
  const { t } = await sell({}, 'PaymentMethodID = 3');
  await t.tap('Payment');
  await t.tap('PaymentType', 'Cash');
  // Nothing after all: the way to save it is the same as before.
  await tapAll(t, 'OK', 'backButton');
  // The pattern ends with "Save": the voucher still offers to save directly, as it did before the
  // page was opened.
  expect(t.shown()).toMatch(/Payment Save$/);

  await t.tap('Payment');
  await t.tap('PaymentType', 'Cash');
  await t.tap('Value', 'Saudi riyal');
  await tapAll(t, '3', '0', 'ok', 'OK');
  // 230 - 30 = 200 is left on credit and needs no payment of its own.
  expect(t.shown()).toContain('On credit 200.00');
  await tapAll(t, 'Confirm', 'yes');
  const owed =
    "SELECT InvoiceTotalVal, InvoicePaidVal FROM bfrdInvoiceAging WHERE InvoiceNumber = 'CRD00012'";
  // The invoice is listed among the open ones with the 30 already taken off, so only 200 is asked
  // for later.
  expect(await t.rows(owed)).toEqual([{ InvoiceTotalVal: 230, InvoicePaidVal: 30 }]);
});

test('points pay for an invoice as far as they reach, and are gone then', async () => {
  // His tier wants fifty before any are spent.
  const member =
    'CustomerID IN (SELECT CustomerID FROM bfrdLoyaltyProgramCustomerPointBalance WHERE PointQty >= 50)';
  const { t, CustomerID } = await sell({}, member);
  // Adds up the value over all the balance rows of the customer, rounded to two places to compare
  // it with the sum on the receipt.
  const worth = async () =>
    (
      await t.rows<{ Value: number }>(
        'SELECT round(SUM(PointValue), 2) AS Value FROM bfrdLoyaltyProgramCustomerPointBalance WHERE CustomerID = ?',
        CustomerID,
      )
    )[0]!.Value;
  const before = await worth();
  await t.tap('Payment');
  await t.tap('PaymentType', 'Loyalty');
  // "rest" proposes what the points are worth, because here that is less than the invoice; the
  // remainder stays with the other payment.
  await tapAll(t, 'rest', 'ok', 'Confirm');
  expect(t.shown()).toContain('Points spent');
  await t.tap('yes');
  const paid = 'SELECT PaymentVal FROM bfruReceiptDetail WHERE PaymentType = 11';
  expect(await t.rows(paid)).toEqual([{ PaymentVal: before }]);
  // The check that there was something to spend keeps the test from passing with an empty balance.
  expect([before > 0, await worth()]).toEqual([true, 0]);
  // The balance must not come back when the company's data is loaded again.
  await t.run(() => t.app.sync.fullSync());
  expect(await worth()).toBe(0);
});

// Each row sets one settlement mode and one kind of customer. The expected sums are changes
// against the state before the return, and only one of them moves: cash in hand, debts, or what is
// kept for later.
test.each<[string, number, string, object]>([
  [
    'is paid out to a customer who pays in cash',
    5,
    'PaymentMethodID = 1',
    { paid: [{ PaymentType: 1, PaymentVal: -6.49 }], inHand: -6.49, owed: 0, kept: 0 },
  ],
  ['pays what a customer owes', 5, 'PaymentMethodID = 3', { paid: [], inHand: 0, owed: -6.9, kept: 0 }],
  ['is kept for later', 10, 'PaymentMethodID = 1', { paid: [], inHand: 0, owed: 0, kept: 6.49 }],
])('the value of goods that come back %s', async (_, mode, customer, expected) => {
  const t = await startTestApp({ user: 'sami', settings: { ReturnSettlementMode: mode } });
  await t.visitCustomer();
  const [{ CustomerID }] = (await t.rows<{ CustomerID: number }>(
    `SELECT CustomerID FROM bfrdCustomer WHERE ${customer} ORDER BY CustomerID`,
  )) as [{ CustomerID: number }];
  const sums = async () => {
    // TOTAL gives 0 for a table without rows where SUM would give NULL, so the subtraction below
    // works with empty tables as well.
    const [row] = await t.rows<{ inHand: number; owed: number; kept: number }>(`
      SELECT (SELECT TOTAL(TotalCashValue) FROM bfrdRemainingCashSettlement) AS inHand,
        (SELECT TOTAL(InvoiceTotalVal - InvoicePaidVal - NewPaymentVal) FROM bfrdInvoiceAging) AS owed,
        (SELECT TOTAL(AdvanceNoteRemainingVal) FROM bfrdAdvanceNote) AS kept`);
    return row!;
  };
  const before = await sums();
  const changed = async () => {
    const now = await sums();
    // The differences are rounded as money, as subtracting fractions can leave tiny remainders
    // that would break the comparison.
    return Object.fromEntries(
      (['inHand', 'owed', 'kept'] as const).map((key) => [key, t.app.utils.toMoney(now[key] - before[key])]),
    );
  };
  await t.open('sales-invoice', { featureCode: 'R', CustomerID });
  await t.tap('item', 'Still water 600 ml');
  await tapAll(t, '6', 'ok', 'Next', 'Next');
  await t.tap('1', 'Good');
  await tapAll(t, 'Confirm', 'yes');
  const paid = await t.rows('SELECT PaymentType, PaymentVal FROM bfruReceiptDetail');
  expect({ paid, ...(await changed()) }).toEqual(expected);
  // The company has the same sums when it has taken it.
  await t.run(() => t.app.sync.fullSync());
  // If the sync booked the return a second time, these sums would be twice as large.
  expect({ paid, ...(await changed()) }).toEqual(expected);
});

test('a salesman pays out no more than he holds, where the company checks it', async () => {
  const { t } = await openVoucherScreen(
    { featureCode: 'R', CustomerID: 102 },
    { ReturnSettlementMode: 5, CheckSalemanCash: 1 },
  );
  await t.tap('item', 'Still water 600 ml');
  await tapAll(t, '6', 'ok', 'Next');
  expect(t.shown()).toMatch(/Refund$/);
  await t.tap('Next');
  await t.tap('1', 'Good');
  // The check comes with "Confirm", before the question whether to save, so nothing has been
  // written yet.
  await t.tap('Confirm');
  expect(t.message()).toBe('NotEnoughCash');
});

test('a salesman whose cash grows beyond his limit needs an approval, also where nobody looks at the payment', async () => {
  // The limit is one riyal below the 230 of the sale, so this payment alone goes over it.
  const { t } = await sell({ settings: { SalesmanMaxFieldCashVal: 229 } });
  await tapAll(t, 'Next');
  // The payment page was not opened, and yet the approval is asked for, ahead of the question
  // whether to save.
  await t.approve('NEGLECTSETTELE');
  await t.tap('yes');
  expect(await t.rows('SELECT PaymentVal FROM bfruReceiptDetail')).toEqual([{ PaymentVal: 230 }]);
});

test('what was paid for goods that are taken off again can be put right', async () => {
  const { t, screen } = await sell();
  await t.tap('Payment');
  await t.tap('PaymentType', 'Cash');
  await t.tap('Value', 'Saudi riyal');
  await tapAll(t, '2', '0', '0', 'ok', 'OK', 'backButton');
  // Of what is left nothing is paid for.
  await t.run(() => screen.voucher.enter(screen.voucher.filled[0]!, 'Invoice', { ItemDiscountPer: 1 }));
  // Saving is held up here: the payment page opens so that the 200 can be corrected.
  await t.tap('Next');
  expect(t.shown()).toContain('Change 200.00');
  await t.tap('backButton');
  // Free goods have no payment to put right.
  await t.run(() => changeSaleType(screen, 'freeInvoice'));
  expect(screen.voucher.header.payments).toBe(null);
});

test('where a payment is proposed for credit invoices as well, all of it can be owed with one tap', async () => {
  const { t } = await sell({ settings: { CashDefaultPayment: 5 } }, 'PaymentMethodID = 3');
  // The full sum goes on credit in one step. The invoice is open with 0 paid, and no receipt is
  // written, since there is no payment to put on it.
  await tapAll(t, 'ConfirmFullCredit', 'yes');
  const owed = 'SELECT InvoiceTotalVal, InvoicePaidVal FROM bfruInvoiceAging';
  expect(await t.rows(owed)).toEqual([{ InvoiceTotalVal: 230, InvoicePaidVal: 0 }]);
  expect(await t.rows('SELECT 1 FROM bfruReceiptHeader')).toEqual([]);
});

test('goods that are only sold for cash are paid in cash, also on a credit invoice', async () => {
  const { t, screen } = await sell({ settings: { FilterItemsByInvoiceType: 2 } }, 'PaymentMethodID = 3');
  // Changes the line in place after the sale was entered, which marks the goods as not for sale on
  // credit.
  Object.assign(screen.voucher.filled[0]!, { AllowCreditSales: 0 });
  // Saving on credit is refused until the payment covers these goods. As they are all there is on
  // the invoice, the full 230 has to be paid.
  await t.tap('Next');
  expect(t.message()).toBe('PaymentValLessAllowCred');
  await tapAll(t, 'ok', 'Payment');
  await t.tap('PaymentType', 'Cash');
  await t.tap('Value', 'Saudi riyal');
  await tapAll(t, '2', '3', '0', 'ok', 'OK', 'Confirm', 'yes');
  expect(await t.rows('SELECT PaymentVal FROM bfruReceiptDetail')).toEqual([{ PaymentVal: 230 }]);
});
