/*
 * Drives the whole app as a salesman would, by taps on its screens, and checks what delaying or
 * collecting the payment of a cash invoice does to the money. A test begins with start, makes
 * invoices of 69.00 with sell and then works on the cash payment screen. Most results are read
 * back through books, whose three figures have to move together: cash in hand, the customer's
 * balance and the unpaid cash invoices. Other checks look at messages, printed paper and the flag
 * on the invoice header. Every test starts an app of its own, so the amounts can be written out in
 * full.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp, type TestAppOptions } from '../../../tests/app.ts';
import { paperOf } from '../../printing/testPaper.ts';
import { readCustomerCard } from '../../ui/payment/customerStanding.ts';
import { readUnsettled } from '../../ui/payment/unsettled.ts';
import type { CashInvoicePaymentController } from './CashInvoicePaymentController.ts';

/**
 * The visit comes before anything else, because books and the invoice list both read
 * VisitCustomerID, and 0 there stands for no customer.
 */
async function start(settings: TestAppOptions['settings'] = {}) {
  const t = await startTestApp({ user: 'sami', settings });
  await t.visitCustomer();
  return t;
}
/**
 * Waits for each tap before the next, since a later key may be on a panel that the earlier one
 * opens.
 */
const tapAll = async (t: TestApp, ...keys: string[]) => {
  for (const key of keys) await t.tap(key);
};
/** For 69.00 in cash, now or later. Answers its number. */
async function sell(t: TestApp, isPaid = true): Promise<string> {
  await t.open('sales-invoice');
  await t.enter('Dispenser cleaning', 1);
  // The sale has to be marked before Next, and leaving it unpaid takes the same approval as
  // delaying a payment afterwards.
  if (!isPaid) {
    await t.tap('UnpaidInvoice');
    await t.approve('ALLOWDELCSHINV');
  }
  await tapAll(t, 'Next', 'Next', 'yes');
  // The highest Id is the invoice just saved, so two sales in a row answer two different numbers.
  const rows = await t.rows<{ n: string }>(
    'SELECT InvoiceNumber AS n FROM bfruInvoiceHeader ORDER BY Id DESC',
  );
  return rows[0]!.n;
}
/** In the salesman's hand, on the customer's account, and what of his cash invoices is not paid. */
const books = async (t: TestApp) =>
  (
    await t.rows(
      `SELECT (SELECT TOTAL(TotalCashValue) FROM bfrdRemainingCashSettlement) AS held,
        (SELECT CustomerBalance FROM bfrdCustomer WHERE CustomerID = ?) AS owed,
        (SELECT TOTAL(OwnerUnpaidInvoicesValue) FROM bfrdOwner) AS unpaid`,
      t.app.core.getIntSetting('VisitCustomerID', 0),
    )
  )[0] as { held: number; owed: number; unpaid: number };

// The limit is compared with what was unpaid before the invoice at hand. The first delay finds 0
// unpaid and passes; the second finds 69 and is refused until the first invoice is paid.
test('a payment is delayed with an approval, and the next one only when that is paid', async () => {
  const t = await start();
  const first = await sell(t);
  const second = await sell(t);
  // Read after both sales, so that every later figure is a difference from the state in which both
  // invoices are paid.
  const before = await books(t);
  await t.open('sales-cashpaymentmanagement');
  await t.tap('MarkasUnpaid', first);
  await t.tap('yes');
  await t.approve('ALLOWDELCSHINV');
  // The 69 changes sides: it leaves the cash in hand and is added to the customer's balance, and
  // the same 69 counts as unpaid.
  const delayed = { held: before.held - 69, owed: before.owed + 69, unpaid: 69 };
  expect(await books(t)).toEqual(delayed);
  // A full sync must leave the figures alone; a delay that was lost or counted twice in the
  // exchange would show here.
  await t.run(() => t.app.sync.fullSync());
  expect(await books(t)).toEqual(delayed);

  // No question comes first: the limit is checked before the user is asked to confirm.
  await t.tap('MarkasUnpaid', second);
  expect(t.message()).toBe('ExceedMaxUnpaidPaymentsValue');
  await tapAll(t, 'ok', 'UnPaid');
  await t.tap('MarkasPaid', first);
  // Only the card's 40 is typed. The other 29 of the 69 appears as cash by itself.
  await t.tap('PaymentType', 'Bank card');
  await tapAll(t, 'Value', '4', '0', 'ok', 'Number', '7', 'ok', 'BankAccountID');
  await t.pick('Desert Bank 0417');
  await t.tap('OK');
  expect(t.shown()).toMatch(/Cash\s*29.00/);
  // The credit limit that the screen foretells has to be read before Confirm, to be compared with
  // the customer's card after the save.
  const { collection, more, ways } = t.app.core.activePanel as CashInvoicePaymentController;
  const { NextCreditLimit } = ways.limits;
  // The draft is printed before anything is saved, yet shows the balance as it will be:
  // before.owed + 69 for the delay, less the 69 now paid.
  const draft = await paperOf(
    t,
    async () => void (await more.tap({ key: 'PrintDraft', element: undefined })),
  );
  expect(draft).toMatchObject({
    LayoutDocID: 3,
    printData: {
      ReceiptHeader: [{ ReceiptTotalValue: 69, TotalCash: 29, CurrentOutstandingInvoices: before.owed }],
      ReceiptDetail: [{ CheckValue: 29 }, { CheckValue: 40, CheckNumber: '7' }],
      ReceiptInvoice: [{ InvoiceNumber: first, InvoiceTotalPaidVal: 69 }],
    },
  });
  await tapAll(t, 'Confirm', 'yes');
  // Of the 69 that left his hand 29 comes back as cash, so he holds 40 less than before the delay;
  // the card payment is not cash in hand.
  const paid = { held: before.held - 40, owed: before.owed, unpaid: 0 };
  expect(await books(t)).toEqual(paid);
  const card = await t.app.data.transaction((tx) => readCustomerCard(t.app, tx, collection.customer));
  expect(card.CurrentLimitVal).toBe(NextCreditLimit);
  await t.run(() => t.app.sync.fullSync());
  expect(await books(t)).toEqual(paid);
  // Nothing is unpaid any more, so the second invoice passes the limit and gets as far as the
  // question.
  await t.tap('Paid');
  await t.tap('MarkasUnpaid', second);
  expect(t.message()).toBe('MarkInvoiceAsUnpaid');
});

// The debt goes from 69 to 39 on the collection screen, which takes a part. The cash invoice page
// wants all that is left: 38 of 39 is refused, 39 is accepted.
test('what is left unpaid at the sale can be collected like any debt, in part and by this page', async () => {
  const t = await start();
  const number = await sell(t, false);
  expect(await books(t)).toMatchObject({ owed: 69, unpaid: 69 });
  await t.open('sales-collection');
  // The only one is chosen already.
  await t.tap('Next');
  await t.tap('PaymentType', 'Cash');
  await t.tap('Value', 'riyal');
  await tapAll(t, '3', '0', 'ok', 'OK', 'Confirm', 'yes');
  expect(await books(t)).toMatchObject({ owed: 39, unpaid: 39 });

  await t.open('sales-cashpaymentmanagement');
  await t.tap('UnPaid');
  expect(t.shown()).toContain('39.00 left to pay');
  await t.tap('MarkasPaid', number);
  await t.tap('PaymentType', 'Cash');
  await t.tap('Value', 'riyal');
  await tapAll(t, '3', '8', 'ok', 'OK', 'Confirm');
  expect(t.message()).toBe('PaymentIsMissing');
  await t.tap('ok');
  // The 38 entered but not saved outlives the restart, hence 1.00 still to pay. The 39 typed next
  // takes its place and is not added to it.
  await t.restart();
  await t.signIn('sami');
  expect(t.shown()).toContain('Still to pay 1.00');
  await t.tap('PaymentType', 'Cash');
  await t.tap('Value', 'riyal');
  await tapAll(t, '3', '9', 'ok', 'OK', 'Confirm', 'yes');
  expect(await books(t)).toMatchObject({ owed: 0, unpaid: 0 });
  expect(await t.rows('SELECT InvoiceIsUnpaid FROM bfruInvoiceHeader')).toEqual([{ InvoiceIsUnpaid: 0 }]);
});

// Each case gives the settings, the approvals in the order they are asked for, and the message if
// the delay is refused. In the last case 0 + 69 goes beyond the limit, so a second approval
// follows the one for the delay itself.
test.each<[string, TestAppOptions['settings'], string[], string | undefined]>([
  [
    'not for this customer',
    { AllowPaymentDelayForCashInvoices: 1 },
    [],
    'NotAllowedPaymentDelayForCashInvoices',
  ],
  ['by the salesman alone', { AllowPaymentDelayForCashInvoices: 2 }, [], undefined],
  [
    'beyond the limit with two approvals',
    { AllowExceedMaxUnpaidPaymentsValue: 3 },
    ['ALLOWDELCSHINV', 'ALLOWEXDMAXPAY'],
    undefined,
  ],
])('payments are delayed %s', async (_, settings, approvals, refusal) => {
  const t = await start(settings);
  const number = await sell(t);
  await t.open('sales-cashpaymentmanagement');
  await t.tap('MarkasUnpaid', number);
  if (refusal) {
    expect(t.message()).toBe(refusal);
    return;
  }
  await t.tap('yes');
  for (const operation of approvals) await t.approve(operation);
  expect(await books(t)).toMatchObject({ owed: 69, unpaid: 69 });
  expect(await t.rows('SELECT InvoiceIsUnpaid FROM bfruInvoiceHeader')).toEqual([{ InvoiceIsUnpaid: 1 }]);
  // Printed again after the delay, the invoice has one empty payment line, as the cash it was sold
  // for has been taken back.
  const invoice = { VoucherCode: 'CASHINV', VoucherType: 4, VoucherNumber: number };
  const paper = await paperOf(t, () => t.app.printing.print(invoice, true));
  expect(paper!.printData.ReceiptDetail).toEqual([{}]);
});

// The obstacle has to show on the tap itself, before a question, an approval or any entry of
// money.
test.each([
  ['delayed', 'MarkasUnpaid', true],
  ['made', 'MarkasPaid', false],
])('what keeps a payment from being %s is told at once', async (_, key, isPaid) => {
  const t = await start();
  const VouNumber = await sell(t, isPaid);
  // The sale is uploaded first and the call that cancels it is then made to fail, which leaves the
  // invoice with a cancellation that has no answer.
  await t.run(() => t.app.sync.fullUpload());
  t.company.fail('CanclelVoucher', 'drop');
  await t.run(() => t.app.sales.cancelVoucher({ VouTypeID: 4, VouNumber }));
  await t.tap('ok');
  await t.open('sales-cashpaymentmanagement');
  await t.tap(isPaid ? 'Paid' : 'UnPaid');
  await t.tap(key, VouNumber);
  expect(t.message()).toBe('CancellationUnanswered');
});

test.each([0, 2, 3])(
  'with %i decimals, less than half a coin is no debt, and no money',
  async (MoneyRound) => {
    const t = await start({ MoneyRound, MustDueTodayInvoices: 1 });
    const number = await sell(t, false);
    const CustomerID = t.app.core.getIntSetting('VisitCustomerID', 0);
    // Four tenths of the smallest coin: 0.4 with no decimals, 0.004 with two, 0.0004 with three.
    // It rounds away to nothing in each case.
    const trace = 0.4 * 10 ** -MoneyRound;
    await t.app.data.transaction(async (tx) => {
      await tx.executeSql('UPDATE bfrdInvoiceAging SET InvoiceTotalVal = InvoiceTotalVal + ?', [trace]);
      await tx.executeSql('DELETE FROM bfrdAdvanceNote');
      const note = {
        AdvanceNoteType: 69,
        CustomerID,
        AdvanceNoteDate: '20260101000000000',
        WithPendingPayment: 0,
      };
      // With two decimals the notes are 49.996, 18.996 and 0.004, which round to 50, 19 and 0.
      // Together they cover the 69 that the debt of 69.004 rounds to, although the exact sums
      // differ.
      const notes = [50 - trace, 19 - trace, trace].map((value, index) => ({
        ...note,
        AdvanceNoteNumber: `ADV${index}`,
        AdvanceNotePaymentVal: value,
        AdvanceNoteRemainingVal: value,
      }));
      await tx.insertData({ bfrdAdvanceNote: notes });
    });
    await t.open('sales-cashpaymentmanagement');
    await tapAll(t, 'UnPaid');
    await t.tap('MarkasPaid', number);
    await t.tap('PaymentType', 'Advance payment');
    await tapAll(t, 'rest', 'ok', 'Confirm', 'yes');
    expect(t.message()).toBeUndefined();
    expect(await t.rows('SELECT InvoiceIsUnpaid FROM bfruInvoiceHeader')).toEqual([{ InvoiceIsUnpaid: 0 }]);
    const { app } = t;
    // The single 0 is the unpaid total, so the customer's outstanding invoices must have come back
    // as an empty list.
    const owed = await app.data.transaction(async (tx) => [
      ...(await app.customer.getCustomerOutstandingInvoice(tx, CustomerID)),
      (await readUnsettled(app, tx)).unpaidInvoices,
    ]);
    expect(owed).toEqual([0]);
  },
);

// The approval is asked for from the amount pad, before the payment is saved, so the invoice's
// number and type have to travel in the request.
test('who allows another exchange rate for a cash invoice reads which one it is', async () => {
  const t = await start({ ChangeCurrencyRate: 3 });
  const number = await sell(t, false);
  await t.open('sales-cashpaymentmanagement');
  await t.tap('UnPaid');
  await t.tap('MarkasPaid', number);
  await t.tap('PaymentType', 'Cash');
  await t.tap('ValueInSelected', 'US dollar');
  // The amount of 10 goes into the first field and the rate of 3.8 into the second.
  await tapAll(t, '1', '0', 'field2', '3', 'dot', '8', 'ok');
  expect(t.app.core.getActiveModal()!.config).toMatchObject({ ACCustomField4: number, ACCustomField5: 4 });
});

test('who pays a cash invoice late is let off nothing, wherever it is paid', async () => {
  const t = await start();
  // The discount is in place before the sale and covers day 0, so an invoice of today would fall
  // under it; the full 69.00 must still be asked.
  await t.app.data.transaction((tx) => tx.executeSql(EARLY));
  await sell(t, false);
  await t.open('sales-collection');
  await t.tap('Next');
  expect(t.shown()).toContain('To pay 69.00');
});
/**
 * DISTINCT gives one row for each payment term, however many customers share it. The constant may
 * stand below the tests because their bodies run after the module has been loaded.
 */
const EARLY = `INSERT INTO bfrdPaymentTermDiscount (PaymentTermID, PaymentTermFromDay, PaymentTermToDay, PaymentTermDiscount)
  SELECT DISTINCT PaymentTermID, 0, 30, 0.5 FROM bfrdCustomer`;
