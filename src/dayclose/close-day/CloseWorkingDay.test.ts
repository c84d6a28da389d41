/*
 * Closes working days on a simulated phone with a simulated company, and checks the saved rows,
 * the messages, the printed paper and what is uploaded. Each test starts from begin(), which
 * leaves an open day with 160 in cash and a cheque over 240, 400 altogether. Several then use
 * close(), which counts 155 and stops at whatever follows the last confirmation, so a test that
 * goes on with the phone first answers the question about printing. Where the time matters, tests
 * replace the app's getDate.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { tableOf, withColumns } from '../../../sandbox/data.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { HeldInvoice } from '../../core/product/heldInvoices.ts';
import { heldLines } from '../../core/product/heldMoney.ts';
import { bfrdCashSettlementVouchers } from '../../data/tables/journey.ts';
import type { WorkingDay } from '../../data/tables/workingDay.ts';
import { paperOf } from '../../printing/testPaper.ts';
import { noteOffer } from '../cash-transfer/moneyLedger.ts';

/**
 * The voucher number serves as payment number as well, so each payment here needs a voucher number
 * of its own.
 */
const payment = (PaymentType: number, VoucherNumber: string, value: number) => ({
  VoucherType: 2,
  VoucherNumber,
  PaymentType,
  PaymentNumber: VoucherNumber,
  CurrencyID: 1,
  TotalPaymentValue: value,
  TotalCurrencyValue: value,
  PaymentDate: '20260302080000000',
});

/** He holds 160 in cash and a cheque over 240, and has opened his day with it. */
async function begin(settings = {}, device = {}): Promise<TestApp> {
  // The money and the settings are put into the company before the app starts, so that the day is
  // opened with them.
  const company = createCompany();
  company.change((data) =>
    tableOf<object>(data, 'bfrdCashSettlementVouchers').push(
      ...[payment(1, 'R1', 100), payment(1, 'R2', 60), payment(2, 'R3', 240)].map((row) =>
        withColumns<object>(bfrdCashSettlementVouchers, row),
      ),
    ),
  );
  for (const [code, value] of Object.entries(settings)) company.setSetting(code, value as number);
  const t = await startTestApp({ user: 'sami', company, device });
  await t.run(() => t.app.core.addPanelModal('sales-openworkingday'));
  await t.tap('Start');
  await t.tap('yes');
  return t;
}

/**
 * Takes the first row without sorting, so it suits a test only while there is a single day.
 */
const dayOf = async (t: TestApp) => (await t.rows<WorkingDay>('SELECT * FROM bfrdOwnerWorkingDay'))[0]!;

/** Counts 155 in cash, and closes. */
async function close(t: TestApp): Promise<void> {
  // Only the cash is typed in. The cheque is left alone and counts with its full 240, which makes
  // 395 in all.
  await t.open('sales-closeworkingday');
  await t.tap('TotalPaymentCountedValue');
  for (const key of ['1', '5', '5', 'ok', 'Next', 'Finish', 'yes']) await t.tap(key);
}

test('5 are missing in the evening: the company hears of it, and the paper says it', async () => {
  const t = await begin();
  await close(t);
  const day = await dayOf(t);
  // The day opened with 100 + 60 + 240 = 400 and closed with 155 + 240 = 395. The difference is
  // expected minus counted, so missing money is positive.
  expect(day).toMatchObject({
    WorkingDayStatusID: 'C',
    WorkingDayOpenBalanceAmount: 400,
    WorkingDayCloseAmount: 395,
    WorkingDayCloseDifferenceAmount: 5,
  });
  expect(t.message()).toBe('printCloseWorkingDayMsg');
  const { WorkingDayNumber: VoucherNumber, WorkingDayType: VoucherType } = day;
  const record = { VoucherCode: 'WORKINGDAY', VoucherNumber, VoucherType };
  // Declines the paper that the app offers, so that the next step can print it by its record and
  // look at the data.
  await t.tap('no');
  expect(await paperOf(t, () => t.app.printing.print(record, true))).toMatchObject({
    LayoutDocID: 210,
    isDirectPrint: true,
    VouNumber: VoucherNumber,
    printData: {
      CashOnHandData: [
        { CashCount: 2, TotalCashValue: 160, CheckCount: 1, cashOnHandCount: 3, TotalCashOnHand: 400 },
      ],
      SalesData: [{ TodaySales: 0, NumberOfSalesTrans: 0 }],
    },
  });

  const counts = `SELECT PaymentAmount AS counted, OriginalPaymentAmount AS expected FROM bfrdOwnerWorkingDay`;
  const counted = () =>
    Promise.all([t.rows(`${counts}CashPaymentCounted`), t.rows(`${counts}NonCashPaymentCounted`)]);
  // The 155 is spread over the cash payments in turn: R1 gets its full 100, and R2 the remaining
  // 55 of its 60. The shortage thus lands on the last one.
  const cash = [
    { counted: 100, expected: 100 },
    { counted: 55, expected: 60 },
  ];
  const each = [cash, [{ counted: 240, expected: 240 }]];
  expect(await counted()).toEqual(each);
  // A full sync must neither undo nor double the counts, and the day reaches the company as one
  // row.
  await t.run(() => t.app.sync.fullSync());
  expect(await counted()).toEqual(each);
  expect(await dayOf(t)).toMatchObject({ WorkingDayStatusID: 'C', WorkingDayCloseAmount: 395 });
  expect(await t.company.uploaded('bfruOwnerWorkingDay')).toHaveLength(1);
});

test('a day that was closed without a network stays closed, whatever comes before it is sent', async () => {
  const t = await begin();
  // Uploads while there is still a network, so that what waits afterwards comes from the closing.
  await t.run(() => t.app.sync.fullUpload());
  t.isOnline = false;
  await close(t);
  await t.restart();
  t.isOnline = true;
  // New data come, but nothing has got through to the company.
  t.company.fail('InsertUploadRecords', 'drop', { times: 9 });
  // With both upload calls failing, the download arrives while the closing is still unsent. It
  // must not put the phone's day back to open.
  t.company.fail('SyncUpload', 'drop', { times: 9 });
  await t.run(() => t.app.sync.download({ syncDownloadGuid: 'g' }));
  expect(await dayOf(t)).toMatchObject({ WorkingDayStatusID: 'C', WorkingDayCloseAmount: 395 });
  t.company.start();
  // Once the company answers again, the closing arrives, as exactly one row.
  await t.run(() => t.app.sync.fullSync());
  expect(await t.company.uploaded('bfruOwnerWorkingDay')).toMatchObject([{ WorkingDayStatusID: 'C' }]);
});

test('of several days that are open still the oldest is closed first; after midnight a new one begins', async () => {
  const t = await begin();
  // Months count from 0 in JavaScript, so this is 27 February 2026 at 8:00.
  const opened = new Date(2026, 1, 27, 8);
  // Id is taken out because the two copies would otherwise bring along the key of the existing
  // row.
  const { Id: _, ...today } = (await dayOf(t)) as WorkingDay & { Id: number };
  // Day '1' is 28 February and day '0' the 27th. The later one goes in first, so the order of
  // insertion can't pass for the order of age.
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfrdOwnerWorkingDay: [1, 0].map((later) => {
        const date = toTolkaString(new Date(opened.getTime() + later * 86_400_000));
        return { ...today, WorkingDayID: `${later}`, WorkingDayDate: date, WorkingDayOpenDate: date };
      }),
    }),
  );
  await close(t);
  await t.tap('no');
  const open = `SELECT WorkingDayID AS id FROM bfrdOwnerWorkingDay WHERE WorkingDayStatusID = 'O' ORDER BY WorkingDayOpenDate`;
  // Day '0' is gone from the open ones, which leaves the 28th and then today's.
  expect(await t.rows(open)).toEqual([{ id: '1' }, { id: today.WorkingDayID }]);

  // Work after midnight belongs to the open day, and to the new one when that is closed.
  const night = new Date(2026, 2, 3, 1);
  // It is now 3 March, 1:00.
  t.app.core.getDate = () => night;
  const fiscDate = () => t.app.utils.toFiscDate(night).getDate();
  // Two days are open here, and the work counts for the later one, 2 March, not for 28 February.
  expect(fiscDate()).toBe(2);
  // Two rounds close the two remaining days. close() takes no id, so the loop values merely show
  // which day is expected to go.
  for (const _ of ['1', today.WorkingDayID]) {
    await close(t);
    await t.tap('no');
  }
  // With no day left open, the calendar date applies.
  expect(fiscDate()).toBe(3);
});

test('who closes after midnight reads what was sold since the day was opened', async () => {
  const t = await begin();
  // Sells one item and returns the total of all invoices so far, not just of the new one.
  const sell = async (): Promise<number> => {
    await t.open('sales-invoice');
    await t.tap('item', 'Still water 600 ml');
    for (const key of ['1', 'ok', 'Next', 'Next', 'yes']) await t.tap(key);
    const [sold] = await t.rows<{ value: number }>(
      'SELECT TOTAL(InvoiceTotalVal) AS value FROM bfruInvoiceHeader',
    );
    return sold!.value;
  };
  await t.visitCustomer();
  await sell();
  const night = new Date(2026, 2, 3, 0, 30);
  t.app.core.getDate = () => night;
  // This second sale is made at 0:30 on 3 March, so the total covers one sale before midnight and
  // one after it.
  const TodaySales = await sell();
  await t.open('sales-closeworkingday');
  await t.tap('Next');
  // The date is that of the open day, and the sum includes what was sold after midnight.
  expect(t.shown()).toContain(`02/03/2026 Sold ${t.app.utils.moneyText(TodaySales)} SAR`);
  for (const key of ['Finish', 'yes', 'no']) await t.tap(key);
  const { WorkingDayNumber: VoucherNumber, WorkingDayType: VoucherType } = await dayOf(t);
  const record = { VoucherCode: 'WORKINGDAY', VoucherNumber, VoucherType };
  // Both sales belong to the day on paper too, hence 2 transactions.
  expect(await paperOf(t, () => t.app.printing.print(record, true))).toMatchObject({
    printData: { SalesData: [{ TodaySales, NumberOfSalesTrans: 2 }] },
  });
});

test('what was counted is not lost by a slip, and the last question says what is missing', async () => {
  const t = await begin();
  await t.open('sales-closeworkingday');
  await t.tap('TotalPaymentCountedValue');
  // Exit asks first because something has been entered. With 'no' the 155 stays, and the count
  // goes on to the final question.
  for (const key of ['1', '5', '5', 'ok', 'Exit', 'no', 'Next', 'Finish']) await t.tap(key);
  // 155 in cash and the untouched cheque of 240 make 395, and 400 were expected.
  expect(t.shown()).toContain('Counted: 395.00 · 5.00 missing');
  for (const key of ['no', 'Back', 'Exit', 'yes']) await t.tap(key);
  expect(t.app.core.activePanel?.panelCode).toBe('tolka-home');
  // Who has entered nothing just leaves.
  await t.open('sales-closeworkingday');
  // No question comes this time, so the count that was given up above no longer stands as an
  // entry.
  await t.tap('Exit');
  expect(t.app.core.activePanel?.panelCode).toBe('tolka-home');
});

test('what the company has counted since the last closing is shown; what the van lacks comes next', async () => {
  const t = await begin({ BehaviorAfterTheEOD: 2 });
  // The value is a text with its type beside it, and the screen shows it as an amount with two
  // decimals.
  const late = { DashboardKey: 'AfterClosingDateSales', DashboardValue: '77.5', DashboardValueType: 'float' };
  await t.app.data.transaction((tx) => tx.insertData({ bfrdDashboard: [late] }));
  await t.open('sales-closeworkingday');
  await t.tap('Next');
  expect(t.shown()).toContain('After the last closing Sold 77.50');
  await t.tap('Finish');
  await t.tap('yes');
  // With BehaviorAfterTheEOD at 2, the confirmed closing leads on to the replenishment panel.
  expect(t.app.core.activePanel?.type).toBe('replenishment');
});

test('money that comes while it is counted has to be counted as well', async () => {
  const t = await begin();
  await t.open('sales-closeworkingday');
  // What was typed in vain goes back to what there should be.
  await t.tap('TotalPaymentCountedValue');
  for (const key of ['9', 'ok', 'TotalPaymentCountedValue', 'TotalCurrencyValue', 'ok', 'Next'])
    await t.tap(key);
  // The payment arrives after the count was finished but before it is confirmed, so the count no
  // longer matches what he holds.
  await t.app.data.transaction((tx) => tx.insertData({ bfrdCashSettlementVouchers: [payment(1, 'R4', 10)] }));
  await t.tap('Finish');
  await t.tap('yes');
  expect(t.message()).toBe('heldMoneyHasChanged');
  await t.tap('ok');
  // The expected sum is now 400 + 10 = 410, and the count has to be gone through again before the
  // day can close.
  expect(t.shown()).toContain('410.00');
  for (const key of ['Next', 'Finish', 'yes']) await t.tap(key);
  expect(await dayOf(t)).toMatchObject({ WorkingDayCloseAmount: 410, WorkingDayCloseDifferenceAmount: 0 });
});

// What waits at the counter -------------------------------------------------------------------------------------------

const item = { ItemID: 1011, ItemNumber: '1011', ItemNameLan1: 'Still water 200 ml', NumberOfUnits: 1 };
/**
 * An invoice or a return on hold with one item, 2 pieces sold or 3 returned. The id goes into the
 * time and the text is cut to 17 digits, so id 1 gives 08:10 and id 2 gives 08:20.
 */
const held = (InvoiceID: number, IsInvoice: boolean, value: number): HeldInvoice => ({
  InvoiceID,
  InvoiceType: IsInvoice ? 4 : 10,
  InvoiceDescLan1: IsInvoice ? 'Invoice' : 'Return',
  InvoiceTotalVal: value,
  InvoiceDate: `2026030208${InvoiceID}000000000`.slice(0, 17),
  CustomerID: 160,
  CustomerDescLan1: `Customer ${InvoiceID}`,
  HHUserID: 1,
  HHUserDescLan1: 'Carla',
  IsInvoice,
  InvoiceDetail: [
    {
      ...item,
      InvoiceItemQty: IsInvoice ? 2 : 0,
      InvoiceItemTotalVal: IsInvoice ? value : 0,
      ReturnItemQty: IsInvoice ? 0 : 3,
      ReturnItemTotalVal: IsInvoice ? 0 : value,
    },
  ],
  featureCode: IsInvoice ? 'I' : 'R',
});

test('each invoice on hold is given up or kept before the money is counted', async () => {
  // With both settings at 2, giving up and keeping each need an approval, which the approve calls
  // below give.
  const t = await begin({ AllowVoidItemsInPOSScreens: 2, AllowKeepPOSInprocessVouchersPending: 2 });
  const ids = () => t.app.tolka.inProcessInvoices.Invoices.map(({ InvoiceID }) => InvoiceID);
  t.app.tolka.inProcessInvoices.Invoices = [held(1, true, 10), held(2, false, 30), held(3, true, 20)];
  await t.open('sales-closeworkingday');
  await t.tap('Next');
  // The count can't be reached while a voucher on hold is undecided, and Delete with nothing
  // marked just gives a message.
  expect(t.message()).toBe('CheckAllInprocess');
  await t.tap('ok');
  await t.tap('Delete');
  expect(t.message()).toBe('NoSelectedVoucher');
  await t.tap('ok');

  // Only what is shown is marked.
  await t.tap('Return');
  await t.tap('SelectAll');
  await t.tap('Delete');
  await t.tap('yes');
  const asked = t.app.core.getActiveModal()?.config as { ACCustomField9: string };
  // The request for approval describes the one return: 3 pieces worth 30. The two invoices are not
  // shown, so SelectAll has not touched them.
  expect(JSON.parse(asked.ACCustomField9)).toMatchObject({ NoOfItem: 1, TotalQty: 3, TotalValue: 30 });
  await t.approve('ALLWVOIDRTNITMS');
  expect(ids()).toEqual([1, 3]);

  // This marks the two invoices that are left. Keeping them lets the closing go on to the count of
  // 400, and they stay on the list.
  await t.tap('SelectAll');
  await t.tap('Keep');
  await t.tap('yes');
  await t.approve('ALLWKEEPVOUEOD');
  await t.tap('Next');
  expect(t.shown()).toContain('400.00');
  // They wait after a restart, and are asked about at the next closing.
  await t.restart();
  expect(ids()).toEqual([1, 3]);
  await t.open('sales-closeworkingday');
  await t.tap('Next');
  expect(t.message()).toBe('CheckAllInprocess');
});

// At 1 a voucher can be given up without approval, at 0 not at all. The setting for keeping is not
// made in either run, so Keep is missing in both.
test.each([1, 0])('what nobody may do with invoices on hold is not offered: %i', async (mode) => {
  const t = await begin({ AllowVoidItemsInPOSScreens: mode });
  t.app.tolka.inProcessInvoices.Invoices = [held(1, true, 10)];
  await t.open('sales-closeworkingday');
  expect(t.shown()).not.toContain('Keep');
  // The run with 0 ends here, as there is no button to go on with.
  if (mode === 0) return expect(t.shown()).not.toContain('Give up');
  await t.tap('selectItem');
  await t.tap('Delete');
  await t.tap('yes');
  expect(t.app.tolka.inProcessInvoices.Invoices).toEqual([]);
});

test('what is set aside for a colleague is no part of the count, which he is told', async () => {
  const t = await begin();
  const [cash] = await t.app.data.transaction(async (tx) =>
    heldLines(await t.app.tolka.getSettlementVouchersData(tx)),
  );
  const partner = { OwnerID: 106, HHUserID: 6, RouteID: 0 };
  // The offer covers 100 of the 400 he holds, so 300 remain to be counted.
  const handed = [{ line: cash!, value: 100 }];
  await t.run(() => noteOffer(t.app, 'offer', { Note: null, RefNo: null, partner, handed }));
  await t.open('sales-closeworkingday');
  expect(t.shown()).toMatch(/100.00 is set aside for a colleague.* Expected 300.00 SAR/);
});

test('what was counted in the evening is there again after the app was killed', async () => {
  const t = await begin();
  await t.open('sales-closeworkingday');
  await t.tap('TotalPaymentCountedValue');
  for (const key of ['1', '5', '5', 'ok']) await t.tap(key);
  // The restart comes before Next or Finish, so the 155 exists only as an entry on an unfinished
  // screen.
  await t.restart();
  await t.signIn('sami');
  // The screen isn't opened again: after signing in he goes straight on, and the difference of 5
  // shows that the 155 has survived.
  for (const key of ['Next', 'Finish', 'yes']) await t.tap(key);
  expect(await dayOf(t)).toMatchObject({ WorkingDayStatusID: 'C', WorkingDayCloseDifferenceAmount: 5 });
});
