/*
 * Tests the list of saved documents in two ways. The first tests sell through the voucher screen
 * and cancel what came of it, with approvals, lost answers and the stock of the van. The later
 * ones write the headers of the saved table into the device and check which of them remain when
 * the list is narrowed by kind, number, customer, visit or day. Dates in that table count from a
 * clock that stands at 2 March 2026, so a changed starting day would break them.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp, type TestAppOptions } from '../../../tests/app.ts';
import { screenOf, tapAll } from '../../sales/voucher/testScreen.ts';
import type { ViewSalesController } from './ViewSalesController.ts';

const DAY = 24 * 60 * 60_000;

/**
 * The pieces of all items together. One figure is enough to see whether a cancellation has put
 * back what the sale took.
 */
const VAN = 'SELECT TOTAL(OwnerItemQty) AS pieces FROM bfrdOwnerItemQty';

async function sell(options: TestAppOptions = {}) {
  const t = await startTestApp({ user: 'sami', ...options });
  // Counted before the sale, so that a test can compare the stock after a cancellation with it.
  const before = await t.rows(VAN);
  await t.visitCustomer();
  await t.open('sales-invoice');
  const { itemStore, voucher } = screenOf(t);
  // More than 24 on the van, so that selling 24 does not run out of stock.
  const line = itemStore.find(({ VanQty }) => VanQty > 24)!;
  await t.run(() => voucher.enter(line, 'Invoice', { ItemQty: 24 }));
  await tapAll(t, 'Next', 'Next', 'yes');
  return { before, line, t };
}

test("yesterday's invoice is found, opened, printed, and cancelled with an approval, also on a day off", async () => {
  // The clock starts on a Monday. One day later it is Tuesday, which these settings make a day off
  // without work, and cancelling has to be possible all the same.
  const { before, line, t } = await sell({ settings: { WeekEnd1: 'Tuesday', CanWorkInWeekEnds: 0 } });
  t.setClock(new Date(Date.now() + DAY));

  await t.open('sales-viewsales');
  expect(t.shown()).toMatch(
    /Yesterday .* 8:00 AM not sent yet .* Cancel cash invoice Print Open Cash invoice INV00007/,
  );
  await t.tap('View');
  expect(t.shown()).toContain(line.ItemNameLan1);
  await t.tap('Print');
  expect(t.app.core.activePanel!.type).toBe('print');
  // The first step back leaves the print panel, the second the opened document. Delete is then
  // tapped in the list, where the invoice is still marked.
  await tapAll(t, 'backButton', 'backButton', 'Delete');
  // The receipt that was made with the cash invoice is named in the question, as it is cancelled
  // together with it.
  expect(t.shown()).toContain('Cash invoice INV00007, REC00018 cannot be brought back');
  await t.tap('yes');
  await t.approve('XCASHINV');
  expect(t.shown()).toMatch(
    /Cash invoice INV00007 · 8:00 AM cancelled .*Receipt REC00018 · 8:00 AM cancelled/,
  );
  // The 24 pieces are on the van again.
  expect(await t.rows(VAN)).toEqual(before);
});

test('what was allowed for a cancellation is not asked again when the network was gone by then', async () => {
  const { t } = await sell();
  // The invoice is uploaded first, so that the company has it already and the cancellation needs
  // the network.
  await t.run(() => t.app.sync.fullUpload());
  await t.open('sales-viewsales');
  await tapAll(t, 'Delete', 'yes');
  t.isOnline = false;
  await t.approve('XCASHINV');
  expect(t.message()).toBe('ServerNotAvailable');
  t.isOnline = true;
  // No approval follows this second Delete. If the first one had not been kept, the cancellation
  // would stop at the question for it and the line below would fail.
  await tapAll(t, 'ok', 'Delete', 'yes');
  expect(t.shown()).toMatch(/INV00007 · 8:00 AM cancelled/);
});

test('an exchange is cancelled as its invoice, whichever part of it is marked', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.open('sales-invoice', { featureCode: 'IR' });
  const { itemStore, voucher } = screenOf(t);
  // Two different items, one to sell and one to take back, both with enough on the van.
  const [sold, back] = itemStore.rows.filter(({ VanQty }) => VanQty > 24);
  await t.run(() => voucher.enter(sold!, 'Invoice', { ItemQty: 24 }));
  await t.run(() => voucher.enter(back!, 'Return', { ItemQty: 3 }));
  await tapAll(t, 'Next', 'Next');
  await t.pick('Good');
  await t.tap('yes');
  await t.open('sales-viewsales');
  // The return is the marked part here, yet the question names the invoice first and the approval
  // asked for is that of a cash invoice.
  await tapAll(t, ['voucher', 'RET00004'], 'Delete');
  expect(t.shown()).toMatch(/Cash invoice INV00007, .*RET00004.* cannot be brought back/);
  await t.tap('yes');
  await t.approve('XCASHINV');
  expect(t.shown()).toMatch(/INV00007 · 8:00 AM cancelled .*RET00004 · 8:00 AM cancelled/);
});

test('who has allowed a cancellation is told with it, however late the company answers, and is not asked twice', async () => {
  const { t } = await sell();
  await t.run(() => t.app.sync.fullUpload());
  await t.open('sales-viewsales');
  // The request gets no answer, so the device can't know whether the company has cancelled. Both
  // documents stand as being cancelled until it does.
  t.company.fail('CanclelVoucher', 'drop');
  await tapAll(t, 'Delete', 'yes');
  await t.approve('XCASHINV');
  expect(t.message()).toBe('CancellationUnanswered');
  await t.tap('ok');
  expect(t.shown()).toMatch(/INV00007 · 8:00 AM being cancelled .*REC00018 · 8:00 AM being cancelled/);
  t.company.fail('CanclelVoucher', 'lose');
  // Asked again without an approval in between, and unanswered again. The restart after it shows
  // that the open cancellation outlasts the running app.
  await tapAll(t, 'Delete', 'yes');
  expect(t.message()).toBe('CancellationUnanswered');
  await t.restart();
  await t.signIn('sami');
  const reasons =
    "SELECT ACReasonTransNumber AS number FROM bfruACReason WHERE ACReasonTransNumber = 'INV00007'";
  // While the answer is out, the device has no reason on record. It comes with the synchronisation
  // below, once, although the cancellation was sent twice.
  expect(await t.rows(reasons)).toEqual([]);
  await t.run(() => t.app.sync.fullSync());
  expect(await t.rows('SELECT InvoiceStatusID AS state FROM bfruInvoiceHeader')).toEqual([{ state: 'C' }]);
  expect(await t.rows(reasons)).toHaveLength(1);
});

// What is listed -------------------------------------------------------------------------------------------------------

const [AL_NOOR, OLAYA_STAR] = [101, 102];

/** Kind, number, customer, day and, of returns, the invoice beside them. Today is 2 March. */
const saved = [
  ['Invoice', 4, 'INV12', AL_NOOR, '20260302'],
  ['Order', 1, 'ORD12', OLAYA_STAR, '20260302'],
  ['Return', 10, 'RET1', AL_NOOR, '20260301', 'INV12'],
  ['Return', 10, 'RET2', OLAYA_STAR, '20260227'],
  ['Receipt', 3, 'REC3', OLAYA_STAR, '20260223'],
] as const;

async function save(t: TestApp): Promise<void> {
  for (const [name, type, number, CustomerID, day, invoice] of saved) {
    // Column names are made from the kind: for RET1 they become ReturnType, ReturnNumber,
    // ReturnDate and so on, in bfruReturnHeader. Each document is dated 23:59 of its day, and its
    // barcode is its number with a B before it.
    const own = {
      Type: type,
      Number: number,
      Serial: 1,
      Barcode: `B${number}`,
      Date: `${day}235900000`,
      StatusID: 'A',
    };
    const row = Object.fromEntries(Object.entries(own).map(([column, value]) => [name + column, value]));
    // Undefined for the rows that name no invoice, and spreading undefined adds no columns.
    const beside = invoice && { _InvoiceType: 4, _InvoiceNumber: invoice };
    await t.app.data.transaction((tx) =>
      tx.insertData({ [`bfru${name}Header`]: [{ ...row, ...beside, [`${name}TotalVal`]: 10, CustomerID }] }),
    );
  }
}

async function openSaved(options: TestAppOptions = {}): Promise<TestApp> {
  // Seven days back from 2 March is 23 February, the day of REC3, so the oldest document is just
  // within reach. Options that bring settings of their own replace this one altogether.
  const t = await startTestApp({ user: 'sami', settings: { KeepVoucherOnMobileForDays: 7 }, ...options });
  await save(t);
  await t.open('sales-viewsales');
  return t;
}

const DESK = { device: { deviceType: 'Desktop' } } as const;
/** The opened one names others, too. */
const listed = (t: TestApp) => {
  const { rows } = (t.app.core.activePanel as ViewSalesController).voucherStore;
  // Goes through the saved table and not through the list, so the numbers come in the order of the
  // table. A test that uses it checks what is listed, not how it is sorted.
  return saved
    .map(([, , number]) => number)
    .filter((number) => rows.some(({ VoucherNumber }) => VoucherNumber === number));
};
const choose = async (t: TestApp, name: string) => {
  await t.tap('Customer');
  await t.pick(name);
  await t.tap('ok');
};

test.each<[string, (t: TestApp) => Promise<unknown>, numbers: string[]]>([
  ['all', async () => {}, ['INV12', 'ORD12', 'RET1', 'RET2', 'REC3']],
  ['a kind', (t) => t.tap('ORDER'), ['ORD12']],
  ['returns alone', (t) => t.tap('RETURN'), ['RET2']],
  ['returns with an invoice', (t) => t.tap('RETURNANDINVOICE'), ['RET1']],
  ['a part of the number', (t) => t.type('filterText', '12'), ['INV12', 'ORD12']],
  ['a customer', (t) => choose(t, 'Olaya Star'), ['ORD12', 'RET2', 'REC3']],
])('%s can be looked at', async (_, narrow, numbers) => {
  // Starts anew for each case, so no narrowing adds to the one before. RET1 has an invoice beside
  // it and therefore counts as an exchange: it is missing under RETURN and found under
  // RETURNANDINVOICE.
  const t = await openSaved();
  await narrow(t);
  expect(listed(t)).toEqual(numbers);
});

test('where the customer has to answer questions first, nothing opens', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  // Turns the surveys of the test data into ones due before the activity. The controller asks for
  // them before it loads any documents, and refuses.
  await t.rows("UPDATE bfrdMSGroup SET MSGroupFeatureCode = 'PA'");
  await t.open('sales-viewsales');
  expect(t.message()).toBe('MustFillCustomerPreActivitySurvey');
});

test('several payments for one document have numbers of their own', async () => {
  const t = await startTestApp({ user: 'sami' });
  await save(t);
  const slip = {
    VoucherType: 4,
    VoucherNumber: 'INV12',
    CustomerID: AL_NOOR,
    PaymentType: 34,
    PaymentVal: 5,
  };
  // Minute 1 gives 07:10 and minute 2 gives 07:20. The list has the newest first and numbers in
  // that order, so the later payment becomes INV12-1.
  const slips = [1, 2].map((minute) => ({
    ...slip,
    VoucherPaymentTransactionID: `${minute}`,
    PaymentUniqueID: `${minute}`,
    PaymentTransactionStatusID: 2,
    PaymentRequestDate: `2026030207${minute}000000`,
  }));
  await t.app.data.transaction((tx) => tx.insertData({ bfruVoucherPaymentTransaction: slips }));
  await t.open('sales-viewsales');
  expect(t.shown()).toMatch(/invoice INV12 · .*INV12-1 · 7:20 AM.*INV12-2 · 7:10 AM/);
});

test('a return that was reversed says so', async () => {
  const t = await startTestApp({ user: 'sami' });
  await save(t);
  // The reversal names the return and the invoice that undid it. The header of RET2 itself is left
  // as it was, so the state must come from this row.
  const reversal = { InvoiceType: 4, InvoiceNumber: 'INV12', VoucherType: 10, VoucherNumber: 'RET2' };
  const by = { CustomerID: OLAYA_STAR, HHUserID: 1, ReversalDate: '20260302120000000' };
  await t.app.data.transaction((tx) => tx.insertData({ bfruReversalVoucher: [{ ...reversal, ...by }] }));
  await t.open('sales-viewsales');
  expect(t.shown()).toMatch(/RET2 · 11:59 PM reversed/);
});

test('in a visit only its customer is looked at', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await save(t);
  const visited = t.app.core.getIntSetting('VisitCustomerID', 0);
  // Both returns are given to the visited customer, while the other documents stay with theirs and
  // have to be gone from the list.
  await t.rows('UPDATE bfruReturnHeader SET CustomerID = ?', visited);
  await t.open('sales-viewsales');
  expect(listed(t)).toEqual(['RET1', 'RET2']);
  await expect(t.tap('Customer')).rejects.toThrow('no "Customer"');
});

test('a search and a scan look through all, whatever the list is narrowed by', async () => {
  const t = await openSaved();
  await t.tap('ORDER');
  // The search is for the word "return" while orders alone are chosen. Both returns are found, so
  // the search sets the chosen kind aside, and choosing a kind again ends it.
  await t.tap('titlebarSearch');
  await t.type('searchField', 'return');
  expect(listed(t)).toEqual(['RET1', 'RET2']);
  await t.tap('ORDER');
  expect(listed(t)).toEqual(['ORD12']);
  // Orders are still chosen, and the barcode of the receipt is found nevertheless.
  await t.scan('BREC3');
  expect(t.shown()).toContain('Open Receipt REC3');
});

test('what the tax authority has told the company alone is seen here as well', async () => {
  const t = await startTestApp({ user: 'sami' });
  await save(t);
  // The device has status 1 for this e-invoice. Only the company is told of status 3, under the
  // same VoucherGuid, which is what joins the two.
  const eInvoice = { VoucherGuid: 'a-guid', VoucherNumber: 'INV12', VoucherType: 4, CustomerID: AL_NOOR };
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruZatcaVoucher: [{ ...eInvoice, ZatcaStatusID: 1, ZatcaVoucherTypeID: 2, IsCompleted: 0 }],
    }),
  );
  await (await t.company.records).note('TaxInvoice', ['a-guid'], { InvoiceGuid: 'a-guid', StatusID: 3 });
  // Without a network the question to the company stays unanswered, and the list opens with the
  // device's own state.
  t.isOnline = false;
  await t.open('sales-viewsales');
  expect(t.shown()).not.toContain('rejected');
  t.isOnline = true;
  // The company is asked when the panel is set up, so the list has to be left and opened again for
  // the answer to show.
  await t.tap('backButton');
  await t.open('sales-viewsales');
  expect(t.shown()).toContain('INV12 · 11:59 PM e-invoice rejected');
  await t.tap('voucher', 'INV12');
  await t.tap('View');
  expect(t.shown()).toContain('Rejected by the tax authority');
});

test('a collection that the company hears of at once is shown among the others, and then printed', async () => {
  const t = await startTestApp({
    user: 'sami',
    settings: { ConfirmReceiptNextScreen: 1, CashDefaultPayment: 2 },
  });
  await t.open('sales-collection', { CustomerID: 104 });
  await t.tap('SelectInvoice', 'CRD031');
  await t.tap('Next');
  await t.tap('PaymentType', 'Cash');
  await t.tap('Value', 'riyal');
  // 50 is typed in and confirmed. The receipt goes to print at once, and the step back from there
  // leads to the list of documents with the new receipt marked, not to the collection.
  await tapAll(t, '5', '0', 'ok', 'OK', 'Confirm', 'choice', 'yes');
  expect(t.app.core.activePanel!.type).toBe('print');
  await t.tap('backButton');
  expect(t.shown()).toMatch(/^Documents .*Today .*Open Receipt REC00018/);
});

// At a desk ------------------------------------------------------------------------------------------------------------

test('the days at a desk keep to what the device has', async () => {
  const t = await openSaved(DESK);
  // Answers the calendar by closing its modal with a date, as if it had been picked. It gives back
  // the message that the choice raised, already dismissed, or undefined when the date was taken.
  const day = async (key: string, date: Date) => {
    await t.tap(key);
    t.app.core.getActiveModal()!.close({ date });
    await t.wait();
    const message = t.message();
    if (message) await t.tap('ok');
    return message;
  };
  expect(listed(t)).toEqual(['INV12', 'ORD12', 'RET1', 'RET2', 'REC3']);
  // Months count from 0 in Date, so this is 1 March. The two documents of 2 March drop out.
  expect(await day('toDate', new Date(2026, 2, 1))).toBeUndefined();
  expect(listed(t)).toEqual(['RET1', 'RET2', 'REC3']);
  // The first day would come after the last one, 1 March.
  expect(await day('fromDate', new Date(2026, 2, 2))).toBe('invalidSelectedDate');
  // Seven days before the last one, whatever day is today.
  expect(await day('fromDate', new Date(2026, 1, 21))).toBe('exceedavailabledays');
  // The first day is counted in: RET2 of 27 February stays, and REC3 of the 23rd goes.
  expect(await day('fromDate', new Date(2026, 1, 27))).toBeUndefined();
  expect(listed(t)).toEqual(['RET1', 'RET2']);
});

test('the marked document is read beside the list, when the arrow keys have come to rest', async () => {
  const { line, t } = await sell(DESK);
  await t.open('sales-viewsales');
  expect(t.shown()).not.toContain(line.ItemNameLan1);
  // The content of the marked document is read after a short rest, so that running through the
  // list by keyboard doesn't read every document passed.
  await t.wait(200);
  expect(t.shown()).toContain(line.ItemNameLan1);
  t.keyed.find((one) => one.getAttribute('key') === 'voucher')!.focus();
  await t.press('ArrowDown');
  // Number and total are there at once, as the list has them already. How it was paid follows
  // after the rest.
  expect(t.shown()).toMatch(/Receipt REC00018 Total 13\.52 SAR/);
  await t.wait(200);
  expect(t.shown()).toMatch(/Cash 13\.52 SAR/);
});
