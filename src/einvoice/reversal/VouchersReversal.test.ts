/*
 * Plays the reversal of returns against a sandbox company and compares stock, money, points and
 * e-invoices before and after. Tests that go through the screens begin with `start` and make the
 * return with `takeBack`; `reverse` then stops at the question, so that each test can read it or
 * answer it. `books` is the snapshot that two moments are compared by. Faults and rejections are
 * ordered from the company before the step that is to meet them. The test of points has no screens
 * and calls `reverseReturn` itself.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { tableOf } from '../../../sandbox/data.ts';
import { eInvoicing } from '../../../sandbox/eInvoicing.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import invoiceReturns from '../../../tests/faults/documents/invoiceReturns.ts';
import { MortalDevice } from '../../../tests/faults/MortalDevice.ts';
import { Random } from '../../../tests/faults/random.ts';
import { saveAgreed } from '../../../tests/faults/saveAgreed.ts';
import { CustomerID, START, smallCompany } from '../../../tests/faults/smallCompany.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { ZatcaVoucher } from '../../data/tables/einvoice.ts';
import type { Stamp } from '../../sales/model/save/stamp.ts';
import { testVoucher } from '../../sales/model/testVoucher.ts';
import type { InvoiceController } from '../../sales/voucher/InvoiceController.ts';
import type { EInvoiceSet } from '../eInvoiceSet.ts';
import { unpack } from '../packed.ts';
import { readVouchers } from './customerVouchers.ts';
import { reverseReturn } from './reverseReturn.ts';
import type { VouchersReversalController } from './VouchersReversalController.ts';

async function start(settings: Record<string, number> = {}): Promise<TestApp> {
  const company = createCompany();
  company.change(eInvoicing(1));
  company.change((data) => {
    for (const customer of tableOf<Customer>(data, 'bfrdCustomer'))
      customer.CustomerVatNumber = '300000000000003';
  });
  const t = await startTestApp({ user: 'sami', company, settings });
  await t.visitCustomer();
  return t;
}

/** Goods come back; how the customer is paid is said on the last page, where the company wants to know. */
async function takeBack(t: TestApp, ...last: string[]): Promise<void> {
  await t.open('sales-invoice', { featureCode: 'R' });
  const { voucher } = t.app.core.getViewController('sales-invoice') as InvoiceController;
  await t.run(() => voucher.change({ ReferenceInvoice: 'INV00001' }));
  await t.tap('item', 'Still water 600 ml');
  // Six pieces are taken back. `last` comes just before the final "yes", because the last page has
  // a "Confirm" to tap with settlement modes 5 and 10 and none with 0.
  for (const key of ['6', 'ok', 'Next', 'Next', '1', ...last, 'yes']) await t.tap(key);
  if (t.message()) await t.tap('ok');
}

/**
 * Leaves the question open: nothing is saved until the caller taps "yes".
 */
async function reverse(t: TestApp): Promise<void> {
  await t.open('sales-vouchersreversal');
  await t.tap('Revers');
}

/** What the van holds, what the salesman has in hand, and what customers owe and have with the company. */
async function books(t: TestApp) {
  // TOTAL gives 0 for a table without rows where SUM would give NULL, so each of the sums is a
  // number even before the first document.
  const [sums] = await t.rows<Record<'van' | 'inHand' | 'owed' | 'kept', number>>(`
    SELECT (SELECT TOTAL(OwnerItemQty) FROM bfrdOwnerItemQty) AS van,
      (SELECT TOTAL(TotalCashValue) FROM bfrdRemainingCashSettlement) AS inHand,
      (SELECT TOTAL(InvoiceTotalVal - InvoicePaidVal - NewPaymentVal) FROM bfrdInvoiceAging) AS owed,
      (SELECT TOTAL(AdvanceNoteRemainingVal) FROM bfrdAdvanceNote) AS kept`);
  // Rounded to money, since `toEqual` is exact and sums of fractions may differ in their last
  // digits.
  return Object.fromEntries(Object.entries(sums!).map(([name, sum]) => [name, t.app.utils.toMoney(sum)]));
}

/**
 * In the order of making: a return comes before the invoice that reverses it, and the tests rely
 * on that.
 */
const eInvoices = (t: TestApp) => t.rows<ZatcaVoucher>('SELECT * FROM bfruZatcaVoucher ORDER BY Id');

// biome-ignore format: to be read as a table
test.each([
  ['that was paid out is paid back',        5,  ['Confirm'], 'Take 6.90', 'CASHINV',   0],
  ['that was kept for him pays for it',     10, ['Confirm'], '6.90 SAR of what was kept', 'CASHINV', 0],
  ['that the company has settled is owed',  0,  [],          'He owes 6.90',  'CREDITINV', 6.9],
])('a return %s when it is reversed, and all else is as before', async (_, ReturnSettlementMode, last, told, code, owed) => {
  // `readRefund` starts with 6.90 to cover. In mode 5 the cash paid out takes 6.90 and leaves 0,
  // in mode 10 the kept note does the same, and both make a CASHINV. In mode 0 neither exists, so
  // 6.90 stays owed and the invoice is a CREDITINV.
  const t = await start({ ReturnSettlementMode });
  const before = await books(t);
  await takeBack(t, ...last);
  await reverse(t);
  expect(t.shown()).toContain(told);
  await t.tap('yes');
  expect(t.app.core.messages.told?.text).toMatch(/^RET\d+ is reversed by/);
  // The snapshot is from before the return, so return and reversal must cancel out in van, cash
  // and notes. Just the debt may grow, by 6.90 in the last case.
  const expected = { ...before, owed: t.app.utils.toMoney(before.owed! + owed) };
  expect(await books(t)).toEqual(expected);
  // The customer bought nothing on this device, so the one row here is the reversing invoice.
  const [invoice] = await t.rows('SELECT InvoiceNumber, VouTypeCode FROM bfruInvoiceHeader JOIN bfrdOwnerVou ON VouTypeID = InvoiceType');
  expect(invoice).toMatchObject({ VouTypeCode: code });
  expect(t.shown()).toContain(`Reversed by ${invoice!.InvoiceNumber}`);

  const [returned, sold] = await eInvoices(t);
  // The counter runs on from the return to its reversal, so the two must be issued one after the
  // other.
  expect([returned, sold]).toMatchObject([
    { VoucherCounter: 1, ZatcaStatusID: 2 },
    { VoucherNumber: invoice!.InvoiceNumber, VoucherCounter: 2, ZatcaStatusID: 2 },
  ]);
  const set = JSON.parse(unpack(sold!.VoucherPrintData!)) as EInvoiceSet;
  expect(set.InvoiceHeader).toMatchObject([{ InvoiceTypeCode: '388', InvoiceTotalAmount: 6.9 }]);
  // `factsOf` numbers the lines from 0, after it has dropped those without a quantity.
  expect(set.InvoiceDetail).toMatchObject([{ ItemSequence: 0, ItemQty: 6 }]);
  // The company has the same sums when it has taken all.
  await t.run(() => t.app.sync.fullSync());
  expect(await books(t)).toEqual(expected);
});

test('a reversal is one invoice, also while nobody answers and after the app was killed', async () => {
  const t = await start();
  await takeBack(t);
  // The answer to the posted e-invoice gets lost. The invoice is already saved by then, because
  // `reverseReturn` sends after `issue` has written.
  t.company.fail('PostInvoiceXml', 'lose');
  await reverse(t);
  await t.tap('yes');
  expect(t.message()).toBe('invalidZatcaRequestAndRetry');
  await t.restart();
  await t.signIn('sami');
  await t.open('sales-vouchersreversal');
  expect(t.shown()).toContain('Reversed by');
  // The reversal is read from the database after the restart, so the list offers no second one.
  expect(t.keyed.map((one) => one.getAttribute('key'))).not.toContain('Revers');
  await t.run(() => t.app.einvoice.resendPendingZatcaInvoices());
  expect(await eInvoices(t)).toMatchObject([{ ZatcaStatusID: 2 }, { ZatcaStatusID: 2 }]);
  // One for the return and one for its reversal: sending again must not make a third.
  expect(await t.company.uploaded('TaxInvoice')).toHaveLength(2);
});

test('what the van no longer holds stays returned, and so does what was reversed or cancelled meanwhile', async () => {
  const t = await start();
  await takeBack(t);
  const change = (sql: string) => t.app.data.transaction((tx) => tx.executeSql(sql));
  const { app } = t;
  await t.open('sales-vouchersreversal');
  // This record is kept from before the reversal and goes on saying that the return is not
  // reversed. Handing it to `reverseReturn` below passes by the checks of the screen.
  const [voucher] = (app.core.activePanel as VouchersReversalController).VoucherStore;
  // With nothing in the van, taking the six pieces out again leaves too few, and the whole save is
  // refused.
  await change('UPDATE bfrdOwnerItemQty SET OwnerItemQty = 0');
  await t.tap('Revers');
  await t.tap('yes');
  expect(t.message()).toBe('reversedGoodsGone');
  await t.tap('ok');
  await change('UPDATE bfrdOwnerItemQty SET OwnerItemQty = 100');
  // Both calls start from the same record, as after a double tap. `isReversed` is asked again
  // inside the writing transaction, so the second finds the first one's row and is refused.
  await t.run(() => Promise.all([reverseReturn(app, voucher!), reverseReturn(app, voucher!)]));
  expect(t.message()).toBe('AlreadyReversed');
  // Neither the refusal for stock nor the one for the double tap has left an invoice behind.
  expect(await t.rows('SELECT Id FROM bfruInvoiceHeader')).toHaveLength(1);
  expect(await eInvoices(t)).toHaveLength(2);
});

test('a reversed return stays; with its reversal cancelled it counts again', async () => {
  const t = await start({ ReturnSettlementMode: 5 });
  t.company.taxAuthority.order({ kind: 'reject', message: 'No such street', number: 'RET00004' });
  await takeBack(t, 'Confirm');
  await t.tap('ok');
  const returned = await books(t);
  t.company.taxAuthority.order({ kind: 'reject', message: 'No such street' });
  await reverse(t);
  await t.tap('yes');
  await t.tap('ok');
  const cancel = async (VouTypeID: number, VouNumber: string) =>
    (await t.run(() => t.app.sales.cancelVoucher({ VouTypeID, VouNumber }))).answer;
  // While an invoice reverses it, the return cannot be cancelled, or its goods and money would be
  // taken back twice.
  await cancel(10, 'RET00004');
  expect(t.message()).toBe('CancelVoucherNotAllowed');
  await t.tap('ok');
  expect(await cancel(4, 'INV00007')).toBe(true);
  // Cancelling the invoice restores the state after the return, not the one before it.
  expect(await books(t)).toEqual(returned);
  // A cancelled invoice reverses nothing, as the query joins invoices with status "A" alone, so
  // the key is back on the same open screen.
  await t.tap('Revers');
  await t.tap('yes');
  expect(t.app.core.messages.told?.text).toMatch(/^RET\d+ is reversed by/);
});

test('points that have paid for the goods pay for them again, and so do those that promotions had given', async () => {
  const company = createCompany({ data: smallCompany });
  const device = new MortalDevice({ company });
  await device.start();
  const { app } = device;
  await app.sync.firstDownload();
  const pointsLeft = async () => {
    const [sum] = await device.rows(
      'SELECT TOTAL(PointQty) AS points FROM bfrdLoyaltyProgramCustomerPointBalance',
    );
    return app.utils.toMoney(Number(sum!.points));
  };
  const { lines, voucher } = testVoucher(app, [{ AllowChangeDiscount: 1 }]);
  voucher.enter(lines[0]!, 'Invoice', { ItemQty: 20 });
  // Part of the price is paid with points, so that the return has points to bring back.
  voucher.change({ InvoiceLoyaltyDiscountVal: 10 });
  const sold = (await saveAgreed(app, voucher))!;
  const { VouNumber: DocumentNumber, VouTypeID: DocumentTypeID } = sold.numbers.invoice!;
  // The row of a promotion is put in by hand: nine points given with the sale.
  const given = {
    DocumentTypeID,
    DocumentNumber,
    DocumentStatusID: 'A',
    CustomerID,
    ProID: 1,
    IsIssued: 1,
    ProGuid: crypto.randomUUID(),
    LoyaltyProgramID: 1,
    PointQty: 9,
    AccumulatedPeriodID: null,
  };
  await app.data.transaction((tx) => tx.insertData({ bfruPromotionLoyaltyProgramPointOutput: [given] }));
  const paid = await pointsLeft();
  expect(paid).toBeLessThan(START.points);

  const returned = ((await invoiceReturns(app, new Random(1))) as Stamp).numbers.return!;
  // The same promotion and the same nine points, now lost with the return. `giveAgain` looks for
  // such rows by the name of the return and copies them to the new invoice.
  const lost = {
    ...given,
    DocumentTypeID: returned.VouTypeID,
    DocumentNumber: returned.VouNumber,
    IsIssued: 0,
  };
  await app.data.transaction((tx) => tx.insertData({ bfruPromotionLoyaltyProgramPointOutput: [lost] }));
  const withReturn = await pointsLeft();
  expect(withReturn).toBeGreaterThan(paid);
  const [listed] = (await app.data.transaction((tx) => readVouchers(tx, CustomerID))).filter(
    ({ VoucherCode }) => VoucherCode === 'RETURN',
  );
  const invoice = await reverseReturn(app, listed!);
  // The points that came back are spent again with the opposite sign. The nine of the promotion
  // are not in the balance yet.
  expect(await pointsLeft()).toBe(paid);
  // The company counts what the promotion has given: once, since the return is reversed.
  await app.sync.fullSync();
  // A second sync must change nothing: the balance is `paid` plus 9, not plus 18.
  await app.sync.fullSync();
  expect(await pointsLeft()).toBe(app.utils.toMoney(paid + given.PointQty));
  await app.sales.cancelVoucher(invoice!);
  await app.sync.fullSync();
  // With the invoice cancelled the return counts again: the spent points are back and the nine are
  // gone.
  expect(await pointsLeft()).toBe(withReturn);
});

test('a return whose cancellation the company has not answered is not reversed besides', async () => {
  const t = await start();
  t.company.taxAuthority.order({ kind: 'reject', message: 'No such street' });
  await takeBack(t);
  await t.tap('ok');
  await t.run(() => t.app.sync.fullUpload());
  // The company's answer to the cancellation gets lost, so the device cannot know whether the
  // return still counts.
  t.company.fail('CanclelVoucher', 'lose');
  await t.run(() => t.app.sales.cancelVoucher({ VouTypeID: 10, VouNumber: 'RET00004' }));
  await t.tap('ok');
  await reverse(t);
  await t.tap('yes');
  expect(t.message()).toBe('CancellationUnanswered');
  // `refuseCancelled` comes first in the write, before a number is taken or a row inserted.
  expect(await t.rows('SELECT Id FROM bfruInvoiceHeader')).toEqual([]);
});

test('a company may forbid it for a customer, and who has bought nothing has nothing to reverse', async () => {
  const t = await start();
  await t.open('sales-vouchersreversal');
  expect(t.message()).toBe('NoVoucher');
  await t.tap('ok');
  await takeBack(t);
  await t.open('sales-vouchersreversal');
  t.company.setSetting('AllowVoucherReversal', 2);
  await t.run(() => t.app.sync.fullSync());
  // The key is still drawn, as `isReversible` does not look at the setting. The tap reads it anew
  // and refuses before any question.
  await t.tap('Revers');
  expect(t.message()).toBe('NotAllowed');
  await t.tap('ok');
  await t.run(() => t.app.core.removePanel());
  // Opening the screen anew meets the same rule in `initPanel`, before the vouchers are read.
  await t.open('sales-vouchersreversal');
  expect(t.message()).toBe('NotAllowed');
});
