/*
 * Drives the collection screen in a started test app, mostly by tapping keys as the salesman
 * would, and checks what is shown, what the device's tables hold and what the company received.
 * collect() opens the screen for one customer, ticks invoices and goes on to the payment; cash()
 * enters money there; books() and open() read balances and open debts to compare. Most cases share
 * the same two invoices, so their figures follow from 865.00, 2,310.75 and the 2 % that is let off
 * the later one.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp, type TestApp, type TestAppOptions } from '../../../tests/app.ts';
import { TO_DELETE } from '../../core/images/Images.ts';
import type { KeyTap } from '../../kit/label.ts';
import { paperOf } from '../../printing/testPaper.ts';
import type { SignatureController } from '../../ui/signature/core-signature.ts';
import type { CollectionController } from './CollectionController.ts';

/** He owes 865.00 since 27 days and 2,310.75 since 6 days, and is let off 2 % of what he pays within a week. */
const CustomerID = 104;

/**
 * The customer owes two invoices, so the screen opens with none ticked and a tap on SelectInvoice
 * adds one. A caller's settings come last and win over the default. With an empty list, Next stays
 * on the invoices and leaves its message to be checked.
 */
async function collect(settings: TestAppOptions['settings'] = {}, ticked = ['CRD031', 'CRD032']) {
  const t = await startTestApp({ user: 'sami', settings: { CashDefaultPayment: 2, ...settings } });
  await t.open('sales-collection', { CustomerID });
  for (const number of ticked) await t.tap('SelectInvoice', number);
  await t.tap('Next');
  return t;
}

const screenOf = (t: TestApp) => t.app.core.activePanel as CollectionController;
/**
 * Types the amount digit by digit. 'ok' and 'OK' are two different keys, and both are tapped.
 */
const cash = async (t: TestApp, amount: string) => {
  await t.tap('PaymentType', 'Cash');
  await t.tap('Value', 'riyal');
  for (const key of [...amount, 'ok', 'OK']) await t.tap(key);
};
/** What he owes, and what the salesman holds. */
const books = async (t: TestApp) =>
  (
    await t.rows<{ owed: number; held: number; advance: number }>(
      `SELECT (SELECT CustomerBalance FROM bfrdCustomer WHERE CustomerID = ?1) AS owed,
        (SELECT TOTAL(TotalCashValue) FROM bfrdRemainingCashSettlement) AS held,
        (SELECT TOTAL(AdvanceNoteRemainingVal) FROM bfrdAdvanceNote WHERE CustomerID = ?1) AS advance`,
      CustomerID,
    )
  )[0]!;
/**
 * NewPaymentVal is subtracted as well, so a receipt counts as soon as the device has booked it.
 * Without the rounding, a tiny binary remainder could keep a paid invoice in the list.
 */
const open = (t: TestApp) =>
  t.rows(
    `SELECT InvoiceNumber, round(InvoiceTotalVal - InvoicePaidVal - NewPaymentVal, 2) AS Rest FROM bfrdInvoiceAging
     WHERE CustomerID = ? AND Rest > 0`,
    CustomerID,
  );

test('two invoices are paid, the later one in part and early: receipt, debts, cash and company agree', async () => {
  const t = await collect();
  // 2 % of 2,310.75 is 46.22, which leaves 2,264.53; with the 865.00 that are too old for a
  // discount, this makes 3,129.53.
  expect(t.shown()).toContain('3,129.53');
  const before = await books(t);
  await cash(t, '1865');
  // Of the 1,865, the older invoice takes 865 and the later one 1,000, which earns 20 off. The
  // receipt is therefore worth 1,885, while the amount still to pay falls by the money alone:
  // 3,129.53 - 1,865 = 1,264.53.
  expect(t.shown()).toContain('Paid 1,865.00 SAR Still to pay 1,264.53 SAR Receipt total 1,885.00');
  await t.tap('Confirm');
  await t.tap('yes');

  // CRD032 falls by 1,000 of money and 20 let off: 2,310.75 - 1,020 = 1,290.75. The debt falls by
  // the whole receipt, but the salesman holds just the cash.
  const left = [{ InvoiceNumber: 'CRD032', Rest: 1290.75 }];
  const after = { ...before, owed: before.owed - 1885, held: before.held + 1865 };
  expect([await open(t), await books(t)]).toEqual([left, after]);
  // The same figures are expected again after a full sync, which would show a receipt that was
  // counted twice or lost on the way.
  await t.run(() => t.app.sync.fullSync());
  expect([await open(t), await books(t)]).toEqual([left, after]);
  const receipt = { ReceiptType: 3, ReceiptNumber: 'REC00018' };
  expect(await t.company.uploaded('bfruReceiptHeader')).toMatchObject([
    { ...receipt, ReceiptTotalVal: 1885, ReceiptTotalAllowance: 20 },
  ]);
  // The detail tells of the money, so it lacks the 20 that the header's total includes.
  expect(await t.company.uploaded('bfruReceiptDetail')).toMatchObject([{ ...receipt, PaymentVal: 1865 }]);
  expect(await t.company.uploaded('bfruReceiptInvoice')).toMatchObject([
    { ...receipt, InvoiceNumber: 'CRD031', InvoicePaidVal: 865, InvoiceTotalPaidVal: 865 },
    { ...receipt, InvoiceNumber: 'CRD032', InvoicePaidVal: 1000, InvoicePaymentAllowance: 20 },
  ]);
});

// The last value is both the sum that stays as an advance, 900 - 865 = 35, and the choice of the
// key: 0 means that the message is a refusal to be closed with 'ok'.
test.each([
  [0, 'TotalPaymentOverTotalReceipt', 0],
  [1, 'ConfirmVoucher', 35],
])('money beyond the invoices, where the company keeps it or not: %s', async (mode, message, kept) => {
  const t = await collect({ AllowExtraPaymentWhileCollection: mode }, ['CRD031']);
  const { advance } = await books(t);
  await cash(t, '900');
  await t.tap('Confirm');
  expect(t.message()).toBe(message);
  await t.tap(kept ? 'yes' : 'ok');
  expect((await books(t)).advance).toBe(advance + kept);
});

// Both invoices are chosen while 1,000 is entered; the second tap on CRD032 then takes it away
// again. What remains owes 865.00, so the 1,000 alone are already too much, and the 100 in cash
// cannot account for the whole surplus of 235.
test.each([
  ['PaymentType', 'Hala'],
  ['CustomAllowance', undefined],
])('where fewer invoices are chosen, nothing but money is kept for later: %s %s', async (key, name) => {
  const mayLetOff = { SupportCustomAllowance: 1, MaxAllowancePercentagePerReceipt: 1 };
  const t = await collect({ AllowExtraPaymentWhileCollection: 1, ...mayLetOff });
  await t.tap(key, name);
  for (const one of [...'1000', 'ok', 'backButton']) await t.tap(one);
  await t.tap('SelectInvoice', 'CRD032');
  await t.tap('Next');
  await cash(t, '100');
  await t.tap('Confirm');
  expect([t.message(), t.shown()]).toEqual([
    'ExceedTotalSelectedInvoices',
    expect.stringContaining('865.00'),
  ]);
});

test('what a transfer leaves over cannot be spent before its money is there', async () => {
  const later = { AllowExtraPaymentWhileCollection: 1, DealingWithIndirectPaymentTypes: 1 };
  const t = await collect(later, ['CRD031']);
  const transfer = { PaymentTypeID: 5, CurrencyID: 1, Checked: 1, Value: 900, Number: '17' } as const;
  // The line is handed to the collection directly, past the form in which a transfer would be
  // entered.
  screenOf(t).collection.pay([transfer]);
  for (const key of ['Confirm', 'yes']) await t.tap(key);
  // The customer may have older advances, so the newest row is the one that this receipt made: 900
  // - 865 = 35.
  const note = `SELECT WithPendingPayment, AdvanceNoteRemainingVal AS Rest FROM bfrdAdvanceNote ORDER BY Id DESC LIMIT 1`;
  expect(await t.rows(note)).toEqual([{ WithPendingPayment: 1, Rest: 35 }]);
});

// Both runs hold the same two lines and differ in Checked alone: an unticked line stays in the
// list but does not count as a second kind of payment.
test.each([
  [0, 'ConfirmVoucher'],
  [1, 'MixPaymentTypeNotAllowed'],
] as const)(
  'where kinds are not mixed, a cheque stands beside cash only as long as it is not ticked: %s',
  async (Checked, message) => {
    const t = await collect({ AllowMixPaymentType: 0 }, ['CRD031']);
    const cheque = { PaymentTypeID: 2, CurrencyID: 1, Checked, Value: 300, Number: '17' };
    screenOf(t).collection.pay([cheque, { PaymentTypeID: 1, CurrencyID: 1, Checked: 1, Value: 500 }]);
    await t.tap('Confirm');
    expect(t.message()).toBe(message);
  },
);

// No payment is entered here, so cash covers the invoice by default, and the question is asked
// about 865.00.
test('what was agreed to is what is saved, although new data come under the question', async () => {
  const t = await collect({}, ['CRD031']);
  await t.tap('Confirm');
  expect(t.shown()).toContain('865.00');
  await t.app.data.transaction((tx) =>
    tx.executeSql("UPDATE bfrdInvoiceAging SET InvoicePaidVal = 500 WHERE InvoiceNumber = 'CRD031'"),
  );
  // Reads the invoices again while the question is still open, which changes the receipt beneath
  // it.
  await t.run(() => screenOf(t).onPanelChange());
  await t.tap('yes');
  expect(t.message()).toBe('totalHasChanged');
  for (const key of ['ok', 'Confirm', 'yes']) await t.tap(key);
  // A single row shows that the first 'yes' saved nothing. The second one was given for the new
  // amount, 865 - 500 = 365.
  expect(await t.rows('SELECT ReceiptTotalVal FROM bfruReceiptHeader')).toEqual([{ ReceiptTotalVal: 365 }]);
});

test('the customer says which invoices his money is for', async () => {
  const t = await collect({ CollectionPolicy: 3 });
  // The customer may divide his money himself only where nothing is let off, so the discount has
  // to go first, and the invoices are read again without it.
  await t.app.data.transaction((tx) => tx.executeSql('DELETE FROM bfrdPaymentTermDiscount'));
  await t.run(() => screenOf(t).onPanelChange());
  await cash(t, '1000');
  await t.tap('Confirm');
  // Nothing has been assigned yet, so the 1,000 exceed what the invoices were given and the page
  // refuses to go on.
  await t.tap('ConfirmInvoiceSelected');
  expect(t.message()).toBe('CollectedExceedInvoiceSelection');
  await t.tap('ok');
  await t.tap('invoice', 'CRD032');
  for (const key of ['7', '0', '0', 'ok']) await t.tap(key);
  await t.tap('invoice', 'CRD031');
  // 'rest' gives CRD031 the 300 that are left after the 700. The question is answered with 'no' so
  // that the shares can be tested further before anything is saved.
  for (const key of ['rest', 'ok', 'ConfirmInvoiceSelected', 'no']) await t.tap(key);
  // New data leave what he has said.
  await t.run(() => screenOf(t).onPanelChange());
  const { collection } = screenOf(t);
  // An allowance sets the shares aside without deleting them: the receipt is settled in the usual
  // way and comes to 1,000 + 10. Back at 0, the shares add up to the money again and hold.
  collection.change({ InvoiceCustomAllowance: 10 });
  expect(collection.receipt.ReceiptTotalVal).toBe(1010);
  collection.change({ InvoiceCustomAllowance: 0 });
  for (const key of ['ConfirmInvoiceSelected', 'yes']) await t.tap(key);
  // 865 - 300 = 565 and 2,310.75 - 700 = 1,610.75. Had his shares been lost, the oldest debt would
  // have been paid first and CRD031 would be gone from the list.
  expect(await open(t)).toEqual([
    { InvoiceNumber: 'CRD031', Rest: 565 },
    { InvoiceNumber: 'CRD032', Rest: 1610.75 },
  ]);
});

test('what an invoice had that is paid meanwhile is not shared out behind his back', async () => {
  const t = await collect({ CollectionPolicy: 3 });
  await t.app.data.transaction((tx) => tx.executeSql('DELETE FROM bfrdPaymentTermDiscount'));
  await t.run(() => screenOf(t).onPanelChange());
  await cash(t, '1000');
  for (const key of ['Confirm', 'AutoAllocate']) await t.tap(key);
  // Paid in full, CRD031 is no longer open, and its part of the 1,000 belongs to no invoice on the
  // page.
  await t.app.data.transaction((tx) =>
    tx.executeSql(
      "UPDATE bfrdInvoiceAging SET InvoicePaidVal = InvoiceTotalVal WHERE InvoiceNumber = 'CRD031'",
    ),
  );
  await t.run(() => screenOf(t).onPanelChange());
  await t.tap('ConfirmInvoiceSelected');
  // CRD032 does not silently take over the freed money; the user has to assign it.
  expect(t.message()).toBe('CollectedExceedInvoiceSelection');
});

// collect() taps Next itself, so the message is already there when it returns. In the first case
// CRD031 is older and was left out.
test.each<[string, TestAppOptions['settings'], string[], string]>([
  ['an older invoice stays open', { AlertFiFoOnCollection: 1 }, ['CRD032'], 'CollectionIsNotFifo'],
  ['nothing is chosen', {}, [], 'selectInvoice'],
])('%s', async (_, settings, ticked, message) => {
  const t = await collect(settings, ticked);
  expect(t.message()).toBe(message);
});

test('what the receipt has to say, or what he hands over, can be typed: the rest is cash', async () => {
  const t = await collect({ SupportCustomAllowance: 1 });
  const type = async (key: string, amount: string) => {
    await t.tap(key);
    for (const one of [...amount, 'ok']) await t.tap(one);
  };
  // From a wanted receipt total of 1,885 the cash is worked out backwards: 1,865 paid and 20 let
  // off.
  await type('TotalReciept', '1885');
  expect(t.shown()).toContain('Paid 1,865.00 SAR Still to pay 1,264.53 SAR Receipt total 1,885.00');
  // What he is let off counts as if he had paid it.
  await type('CustomAllowance', '100');
  // CRD032 now gets 1,000 in cash and 100 as a gift, and 2 % of these 1,100 are 22. The receipt
  // comes to 1,865 + 100 + 22 = 1,987, and 3,129.53 - 100 - 1,865 = 1,164.53 are left.
  expect(t.shown()).toContain('Paid 1,865.00 SAR Still to pay 1,164.53 SAR Receipt total 1,987.00');
  await t.tap('PaymentType', 'Hala');
  for (const key of ['5', '0', '0', 'ok']) await t.tap(key);
  // 500 are already paid by other means, so a receipt of 400 would need less than no cash.
  await type('TotalReciept', '400');
  expect(t.message()).toBe('PaidOtherwise');
});

test('a receipt keeps its pictures; those of one that was given up go', async () => {
  const t = await collect({}, ['CRD031']);
  const { images } = t.app.core;
  const take = async () => {
    await t.tap('Option');
    await t.tap('VoucherImages');
    await t.tap('TakePicture');
    await t.takePicture();
    for (const key of ['Back', 'ok']) await t.tap(key);
  };
  await take();
  for (const key of ['Confirm', 'yes']) await t.tap(key);
  const [kept] = await t.rows('SELECT * FROM bfruVoucherPicturesData');
  expect(kept).toMatchObject({ VoucherTypeID: 3, VoucherNumber: 'REC00018', CustomerID });

  await t.open('sales-collection', { CustomerID });
  // No invoice is ticked by hand: CRD032 is the only one still open, and a single invoice is
  // chosen on opening.
  await t.tap('Next');
  await take();
  await t.run(() => t.app.core.removePanel());
  // The picture of the saved receipt still waits under its own identifier, while the one taken for
  // the abandoned collection has moved to those to be deleted.
  expect([images.waiting, images.getImages(TO_DELETE)]).toEqual([[kept!.PictureID], [expect.any(String)]]);
});

test('who pays with points reads before what it costs him', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('sales-collection', { CustomerID: 107 });
  await t.tap('SelectAll');
  await t.tap('Next');
  await t.tap('PaymentType', 'Loyalty points');
  for (const key of ['2', 'ok', 'Confirm']) await t.tap(key);
  // The cost has to be on the question itself, before 'yes' books it. It is stored as -40, since
  // spent points are a negative movement.
  expect(t.shown()).toContain('Points spent: 40');
  await t.tap('yes');
  expect(await t.rows('SELECT PointQty FROM bfruLoyaltyProgramPointTransaction')).toEqual([
    { PointQty: -40 },
  ]);
});

test('what was entered outlives a killed app, and a card is charged once', async () => {
  const t = await collect({}, ['CRD031']);
  await t.tap('PaymentType', 'Card terminal');
  for (const key of ['rest', 'ok', 'Confirm']) await t.tap(key);
  t.company.fail('purchase', 'lose');
  await t.tap('yes');
  await t.restart();
  await t.signIn('sami');
  // Neither the invoice nor the payment is entered again after the restart: both come from what
  // was kept.
  for (const key of ['Next', 'Confirm', 'yes']) await t.tap(key);
  expect(t.message()).toBe('geideaPaymentSuccessfulMsg');
  // Payment was confirmed twice, but the ledger has one entry, so the second attempt found the
  // first charge instead of making another.
  expect(await t.company.uploaded('PaymentLedger')).toHaveLength(1);
  expect(await open(t)).toEqual([{ InvoiceNumber: 'CRD032', Rest: 2310.75 }]);
});

test('a terminal is told what is taken, and what the receipt comes to', async () => {
  const t = await collect({}, ['CRD032']);
  // The spy records the call and lets it through, so the payment runs as usual.
  const asked = vi.spyOn(t.app.sales, 'takePayment');
  await t.tap('PaymentType', 'Card terminal');
  for (const key of ['rest', 'ok', 'Confirm', 'yes']) await t.tap(key);
  // The card is charged the discounted 2,264.53, and the receipt settles the full 2,310.75; the
  // difference is the 46.22 let off.
  expect(asked.mock.calls).toMatchObject([[{ paymentAmount: 2264.53, transactionAmount: 2310.75 }]]);
});

test('a customer who has signed does not sign again when he has to look for the code on his phone', async () => {
  const t = await collect({ RequireOTPForMobileOperations: 4 }, ['CRD031']);
  const screen = screenOf(t);
  screen.vou.UseDigitalSignature = 1;
  await t.tap('Confirm');
  const pad = t.app.core.getActiveModal() as SignatureController;
  pad.run(() => pad.onSignatureDrawn({ strokes: [] }, 'his name'));
  await t.tap('ok');
  // Closes the question for the code, as he would to look at his messages. The next Confirm has to
  // lead straight to ConfirmVoucher, with no second signature.
  await t.run(() => t.app.core.removePanelModal());
  await t.tap('Confirm');
  expect(t.message()).toBe('ConfirmVoucher');
  await t.tap('yes');
  await t.type('verificationField', '1234');
  expect(await t.rows('SELECT DigitalSignature FROM bfruReceiptHeader')).toEqual([
    { DigitalSignature: 'his name' },
  ]);
});

test('the draft tells of each invoice that was chosen, also where the money does not reach it', async () => {
  const t = await collect();
  await cash(t, '500');
  const paper = await paperOf(t, () => screenOf(t).onPaymentDataLabelTap({ key: 'PrintDraft' } as KeyTap));
  // 500 pay part of the older invoice, 865 - 500 = 365, and nothing reaches CRD032, which is
  // printed with its full debt. No discount is earned, so the balance falls by exactly 500.
  expect(paper!.printData.ReceiptInvoice).toMatchObject([
    { InvoiceNumber: 'CRD031', InvoiceTotalPaidVal: 500, InvoiceRemainingVal: 365 },
    { InvoiceNumber: 'CRD032', InvoiceTotalPaidVal: 0, InvoiceRemainingVal: 2310.75 },
  ]);
  expect(paper!.printData.ReceiptHeader).toMatchObject([
    { OldCustomerCreditBalance: 3175.75, NewCustomerCreditBalance: 2675.75 },
  ]);
});

test('a line of business numbers the receipts for its invoices', async () => {
  const t = await startTestApp({
    user: 'sami',
    settings: { CashDefaultPayment: 2, ItemLineOfBusinessMode: 1 },
  });
  const [series] = await t.rows<object>("SELECT * FROM bfrdOwnerVou WHERE VouTypeCode = 'RECEIPT'");
  // A copy of the general receipt series with a prefix of its own, so that the number on the
  // receipt tells which of the two was used.
  const own = { ...series, LOBID: 2, VouPrefix: 'FOOD', CurrentSerial: 1 };
  await t.app.data.transaction((tx) => tx.insertData({ bfrdOwnerLOBVou: [own] }));
  const invoice = { InvoiceNumber: 'CRD031', InvoiceType: 5, LineOfBusinessID: 2 };
  // The invoice is named on opening and therefore ticked without a tap.
  await t.open('sales-collection', { CustomerID, isFromCollectionPlan: true, ...invoice });
  for (const key of ['Next', 'Confirm', 'yes']) await t.tap(key);
  expect(await t.rows('SELECT ReceiptNumber, LineOfBusinessID FROM bfruReceiptHeader')).toEqual([
    { ReceiptNumber: expect.stringMatching(/^FOOD/), LineOfBusinessID: 2 },
  ]);
});
