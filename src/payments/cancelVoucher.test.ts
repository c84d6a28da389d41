/*
 * Cancels vouchers on a simulated device that talks to a sandbox company, and checks what is left
 * on both sides. Each test calls start, directly or through payWithReward, and so gets a company
 * and an app of its own that has done its first download. Vouchers are saved through the normal
 * saving path, then cancelled, and the outcome is read with plain SQL: document states, cash,
 * debts and stock. Faults are set on the company before the call that is to meet them. Refusals
 * arrive as errors whose text holds the message key, which the helpers cut out so that it can be
 * compared.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createCompany } from '../../sandbox/company.ts';
import { tableOf, withColumns } from '../../sandbox/data.ts';
import { eInvoicing } from '../../sandbox/eInvoicing.ts';
import collections from '../../tests/faults/documents/collections.ts';
import { MortalDevice } from '../../tests/faults/MortalDevice.ts';
import { Random } from '../../tests/faults/random.ts';
import { saveAgreed } from '../../tests/faults/saveAgreed.ts';
import { CustomerID, START, smallCompany } from '../../tests/faults/smallCompany.ts';
import type { DocumentName } from '../core/product/posting.ts';
import type { Customer } from '../data/tables/customers.ts';
import { bfrdItem } from '../data/tables/items.ts';
import { ListMode, listReturnable, readEarlierInvoice } from '../sales/model/returns/readSoldBefore.ts';
import { soldLines } from '../sales/model/returns/soldBefore.ts';
import { testVoucher } from '../sales/model/testVoucher.ts';
import { CASH, GEIDEA } from '../ui/payment/paymentKinds.ts';
import type { CancelOptions } from './cancelVoucher.ts';
import { collectAll } from './testCollection.ts';

const DAY = 24 * 60 * 60_000;
// Two tests put a false clock in place and move it on by days. Without this the tests after them
// would run on that clock.
afterEach(() => void vi.useRealTimers());

/**
 * The first download has to end before anything is sold, as the customer, the items and the
 * settings come with it. The helpers returned here share this one app, so what one of them saves
 * the others see.
 */
async function start() {
  const company = createCompany({ data: smallCompany });
  const device = new MortalDevice({ company });
  await device.start();
  const { app } = device;
  await app.sync.firstDownload();
  // Each call is a transaction of its own, so it reads what has been saved by then, not what a
  // voucher still holds in memory.
  const rows = <Row = Record<string, unknown>>(text: string) =>
    app.data.transaction((tx) => tx.getData<Row, []>({ text }));
  return {
    app,
    company,
    rows,
    /** For 11.5, paid at once or later. */
    async sell(
      invoiceType: 'cashInvoice' | 'creditInvoice' = 'cashInvoice',
      PaymentTypeID = CASH,
      Value = invoiceType === 'cashInvoice' ? 11.5 : 0,
    ) {
      // With the default value of 0 a credit invoice gets no payment and stays open in full. With
      // a value of 5 it is paid in part, and 11.5 - 5 = 6.5 stay owed.
      const { voucher, lines } = testVoucher(app);
      voucher.enter(lines[0]!, 'Invoice', { ItemQty: 8 });
      const { CurrencyID } = voucher.terms;
      if (Value > 0) voucher.change({ payments: [{ PaymentTypeID, CurrencyID, Checked: 1, Value }] });
      voucher.change({ invoiceType });
      return (await saveAgreed(app, voucher))!.numbers.invoice!;
    },
    /** It is paid out at once. */
    async takeBack(ItemQty: number) {
      const { voucher, lines } = testVoucher(app, [{}], { featureCode: 'R' });
      voucher.settlesBy = { mode: 5, PaymentMethodID: 1, open: [] };
      voucher.enter(lines[0]!, 'Return', { ItemQty });
      return (await saveAgreed(app, voucher))!.numbers.return!;
    },
    /** Whether it is cancelled, or what the user was told. */
    cancel: (voucher: DocumentName, options?: CancelOptions) =>
      app.sales.cancelVoucher(voucher, options).catch((error) => String(error).match(/Refused: (\w+)/)?.[1]),
    // The answers follow the order of the arguments, not that of the table. Only invoices are
    // looked up: the name of a return or an order would find no row and throw.
    states: async (...vouchers: DocumentName[]) => {
      const saved = await rows<{ InvoiceNumber: string; InvoiceStatusID: string }>(
        'SELECT * FROM bfruInvoiceHeader',
      );
      return vouchers.map(
        ({ VouNumber }) => saved.find((one) => one.InvoiceNumber === VouNumber)!.InvoiceStatusID,
      );
    },
    // TOTAL answers 0 where there are no rows, while SUM would answer NULL and break the
    // comparisons with 0.
    cash: async () =>
      (await rows('SELECT TOTAL(TotalCashValue) AS v FROM bfrdRemainingCashSettlement'))[0]!.v,
  };
}

test('what the company has is only cancelled with its consent', async () => {
  const { app, cancel, cash, company, sell, states } = await start();
  const sale = await sell();
  // Only an uploaded sale is cancelled at the company first. Without this step cancelVoucher would
  // take it back on the device alone, and none of the faults below would be met.
  await app.sync.fullUpload();
  company.fail('Connect', 'stop');
  expect(await cancel(sale)).toBe('ServerNotAvailable');
  company.start();
  company.refuse(sale.VouNumber, 'NotWanted');
  expect(await cancel(sale)).toBe('UploadedInvoiceNotCancable');
  // Both attempts rehearsed the whole cancellation before they failed. The state and the 11.5 in
  // cash show that nothing of the rehearsal was kept.
  expect([await states(sale), await cash()]).toEqual([['A'], 11.5]);

  // Called without a reason, this lifts the refusal set above.
  company.refuse(sale.VouNumber);
  // The second call finds the sale cancelled and answers true at once, before it rehearses or
  // connects. Cancelling twice therefore does no harm, and the cash falls to 0, not to -11.5.
  expect([await cancel(sale), await cancel(sale)]).toEqual([true, true]);
  expect([await states(sale), await cash()]).toEqual([['C'], 0]);
  const [receipt] = await company.uploaded('bfruReceiptHeader');
  expect(receipt).toMatchObject({ ReceiptStatusID: 'C' });
});

test('a cancellation that the company has not answered is finished before its next data come', async () => {
  const { app, cancel, cash, company, sell, states } = await start();
  const sale = await sell();
  await app.sync.fullUpload();
  company.fail('CanclelVoucher', 'lose');
  // After a silent answer the note that the company was asked stays, as endAsked is called here
  // only for a refusal. The sale stays in force until the question is settled.
  expect(await cancel(sale)).toBe('CancellationUnanswered');
  expect([await states(sale), await cash()]).toEqual([['A'], 11.5]);
  // The first synchronisation meets this fault while it asks again, and has to fail rather than
  // fetch data that may already lack the sale. The second gets its answer and finishes the
  // cancellation.
  company.fail('CanclelVoucher', 'drop');
  expect(await app.sync.fullSync()).toMatchObject({ ok: false });
  expect(await app.sync.fullSync()).toEqual({ ok: true });
  expect([await states(sale), await cash()]).toEqual([['C'], 0]);
});

test('whatever speaks against it is found before the company is asked', async () => {
  const { app, cancel, company, rows, sell, states, takeBack } = await start();
  company.change((data) =>
    tableOf(data, 'bfrdItem').push(withColumns<object>(bfrdItem, { ItemID: 1, ItemNameLan1: 'Water' })),
  );
  const cleared = await sell();
  await app.data.transaction((tx) =>
    tx.insertData({
      bfruZatcaVoucher: [
        {
          VoucherType: cleared.VouTypeID,
          VoucherNumber: cleared.VouNumber,
          ZatcaStatusID: 2,
          IsCompleted: 1,
        },
      ],
    }),
  );
  const returned = await takeBack(20);
  // The first sale and the return reach the company here; the sale after it stays on the device.
  // So the check at the end can tell whether the company was asked to cancel the return.
  await app.sync.fullSync();
  const sold = await sell();
  // The empty key narrows nothing, so the status is set on the whole table, which holds the one
  // row inserted above.
  const decided = async (ZatcaStatusID: number) => {
    await app.data.transaction((tx) =>
      tx.updateData({ bfruZatcaVoucher: [{ pk: {}, dt: { ZatcaStatusID } }] }),
    );
    return cancel(cleared);
  };
  expect(await decided(2)).toBe('ClearedVoucherNotCancable');
  // It would be cleared afterwards.
  expect(await decided(1)).toBe('WaitingVoucherNotCancable');
  // 4 of them are sold already.
  expect(await cancel(returned)).toBe('ReturnQtyOverVan');
  // With 4 of the 20 gone, the van holds 16. Cancelling this sale puts 8 back, and 24 are enough
  // to give up the return. Only then does the next obstacle, the kind of payment, come to light.
  await cancel(sold);
  await app.data.transaction((tx) =>
    tx.updateData({ bfruReceiptDetail: [{ pk: {}, dt: { PaymentType: 34 } }] }),
  );
  expect(await cancel(returned)).toBe('cancellationNotAllowedForOnlinePayments');
  expect(await states(cleared, sold)).toEqual(['A', 'C']);
  expect(await rows("SELECT 1 FROM bfruReturnHeader WHERE ReturnStatusID = 'C'")).toEqual([]);
  // The company still has the return in force: the refusals came from the rehearsal, which runs
  // before cancelAtCompany.
  expect(await company.uploaded('bfruReturnHeader')).toMatchObject([{ ReturnStatusID: 'A' }]);
});

test('a sale that its customer has paid on another phone stays as it is', async () => {
  const { app, cancel, sell } = await start();
  const sale = await sell('creditInvoice');
  await app.sync.fullSync();
  // Stands in for a payment that came in with new data: the device has no receipt for it, only a
  // higher paid value. There is no WHERE, as the one credit sale is the only open invoice.
  const pay = (value: number) =>
    app.data.transaction((tx) =>
      tx.executeSql(`UPDATE bfrdInvoiceAging SET InvoicePaidVal = InvoicePaidVal + ${value}`),
    );
  await pay(5);
  expect(await cancel(sale)).toBe('NotNewVoucher');
  // With the paid value back at 0 the same sale can be cancelled, so the payment alone was in the
  // way.
  await pay(-5);
  expect(await cancel(sale)).toBe(true);
});

test('a payment is not cancelled where its customer would then owe more than he may', async () => {
  const { app, sell } = await start();
  await sell('creditInvoice');
  // The receipt covers the whole invoice. If it were cancelled, the customer would owe 11.5 again,
  // and the limits below are measured against that sum.
  const receipt = await collectAll(app, CustomerID, 11.5);
  // The settings add up from call to call, as nothing resets them. The expression takes the rest
  // of the line, so the limit named in the message is compared too.
  const told = async (customer: string) => {
    await app.data.transaction((tx) => tx.executeSql(`UPDATE bfrdCustomer SET ${customer}`));
    return app.sales.mayCancel(receipt).catch((error) => String(error).match(/Refused: (.*)/)?.[1]);
  };
  // A limit of 11 is passed by 11.5, while one of 11.5 is just reached and still allowed. The
  // engagement limit of 10 then refuses, until going over it is permitted. The order matters: the
  // second call has to lift the credit limit out of the way for the third.
  expect([
    await told('AllowOverCreditLimit = 0, CustomerCreditLimit = 11'),
    await told('CustomerCreditLimit = 11.5'),
    await told('CustomerEngagementLimit = 10'),
    await told('AllowOverEngagementLimit = 1'),
  ]).toEqual(['OverCreditLimit 11.00', true, 'OverEngagementLimit 10.00', true]);
});

test('a return stays where its customer has as many open invoices as he may have', async () => {
  const { app, company, sell, takeBack } = await start();
  await sell('creditInvoice');
  const returned = await takeBack(1);
  const mayCancel = () =>
    app.sales.mayCancel(returned).catch((error) => String(error).match(/Refused: (\w+)/)?.[1]);
  const allow = (open: number) =>
    app.data.transaction((tx) =>
      tx.executeSql(`UPDATE bfrdCustomer SET CustomerOutstandingInvoice = ${open}`),
    );
  // The customer has one open invoice. A limit of 2 leaves room for the cancellation, a limit of 1
  // is already used up.
  await allow(2);
  expect(await mayCancel()).toBe(true);
  await allow(1);
  expect(await mayCancel()).toBe('EXDOUTSTANDINV');
  company.setSetting('AllowExceedOutStandingCountLimit', 1);
  await app.sync.fullSync();
  // Set once more, as the synchronisation may have brought the customer anew. With the limit
  // surely at 1, the changed setting alone explains the new answer.
  await allow(1);
  expect(await mayCancel()).toBe(true);
});

test('the receipt of a cash invoice goes with it; that of a credit invoice goes alone, and the customer owes the money', async () => {
  const { cancel, cash, rows, sell, states } = await start();
  const sales = [await sell('cashInvoice'), await sell('creditInvoice', CASH, 5)];
  // The aliases give the rows the shape of a DocumentName, so that they can be handed to cancel as
  // they are. Sorted by Id, the receipts stand in the order of the sales.
  const receipts = await rows<DocumentName>(
    'SELECT ReceiptType AS VouTypeID, ReceiptNumber AS VouNumber FROM bfruReceiptHeader ORDER BY Id',
  );
  const owed = () => rows('SELECT InvoiceTotalVal - InvoicePaidVal AS v FROM bfrdInvoiceAging');
  // The cash is 11.5 + 5 = 16.5. The cash invoice leaves no row among the debts, so the single 6.5
  // belongs to the credit invoice.
  expect([await cash(), await owed()]).toEqual([16.5, [{ v: 6.5 }]]);
  // Cancelling the second receipt takes its 5 out of the cash, 16.5 - 5 = 11.5, and adds them to
  // the debt, 6.5 + 5 = 11.5. Both invoices stay in force.
  expect([await cancel(receipts[0]!), await cancel(receipts[1]!)]).toEqual(['CancelledWithAnother', true]);
  expect([await states(...sales), await cash(), await owed()]).toEqual([['A', 'A'], 11.5, [{ v: 11.5 }]]);
});

test('an order whose goods the customer has got stays as it is', async () => {
  const { app, cancel, sell } = await start();
  const { voucher, lines } = testVoucher(app, [{}], { featureCode: 'O' });
  voucher.enter(lines[0]!, 'Order', { ItemQty: 8 });
  const order = (await saveAgreed(app, voucher))!.numbers.order!;
  const sale = await sell();
  // Ties the sale to the order, as if the order had been delivered by it. The key is empty because
  // there is only this one invoice.
  await app.data.transaction((tx) =>
    tx.updateData({ bfruInvoiceHeader: [{ pk: {}, dt: { OrderNumber: order.VouNumber } }] }),
  );
  // The elements are awaited one after the other. The order is refused while its sale stands, and
  // becomes free once that sale is cancelled.
  expect([await cancel(order), await cancel(sale), await cancel(order)]).toEqual([
    'CancelVoucherNotAllowed',
    true,
    true,
  ]);
});

test('goods of a sale that is cancelled, or about to be, do not come back once more', async () => {
  const { app, cancel, company, sell } = await start();
  const sales = [await sell(), await sell()];
  await app.sync.fullUpload();
  // The earlier invoices are read while both sales are in force, as for a user who has opened a
  // return before the sale is cancelled. So the refusal has to come when the return is saved, not
  // from the list.
  const returns = await app.data.transaction(async (tx) => {
    const listed = await listReturnable(app, tx, CustomerID, ListMode.device);
    return Promise.all(
      sales.map(async ({ VouNumber }) => {
        const invoice = listed.find(({ InvoiceNumber }) => InvoiceNumber === VouNumber)!;
        return (await readEarlierInvoice(app, tx, CustomerID, ListMode.device, invoice, false))!;
      }),
    );
  });
  await cancel(sales[0]!);
  // The second sale is left between the two states: the company was asked and did not answer, so
  // it is still in force here but noted as asked.
  company.fail('CanclelVoucher', 'drop');
  await cancel(sales[1]!);
  const told = returns.map((rfi) => {
    // The items are built from the sold lines, each with its own sold line attached, so the return
    // of 4 stays within the 8 that were sold.
    const items = [...soldLines(rfi)].map(([ItemID, sold]) => ({ ItemID, rfi: sold }));
    const { lines, voucher } = testVoucher(app, items, { featureCode: 'F' });
    voucher.rfi = rfi;
    voucher.enter(lines[0]!, 'Return', { ItemQty: 4 });
    return saveAgreed(app, voucher).catch((error) => String(error).match(/Refused: (\w+)/)?.[1]);
  });
  expect(await Promise.all(told)).toEqual(['CanceldVouchre', 'CancellationUnanswered']);
});

test('a sale that the company has refused brings its goods back into the van days later, too', async () => {
  // Only Date is replaced. Real timers go on, so that whatever the app waits for can still end
  // while the test moves the days itself.
  vi.useFakeTimers({ toFake: ['Date'] });
  const { app, cancel, cash, company, rows, sell } = await start();
  company.setSetting('KeepVoucherOnMobileForDays', 1);
  const sale = await sell();
  company.refuse(sale.VouNumber, 'NotWanted');
  // Vouchers are to be kept for 1 day, and four synchronisations on four days go well beyond that.
  // The refused sale and its lines must outlast them, or there would be nothing to take the goods
  // back from.
  for (let day = 0; day < 4; day++) {
    await app.sync.fullSync();
    vi.setSystemTime(Date.now() + DAY);
  }
  // The company would still refuse, yet the answer is true: it never took the sale, so takeBack
  // runs on the device without asking.
  expect(await cancel(sale)).toBe(true);
  const van = await rows('SELECT TOTAL(OwnerItemQty) AS v FROM bfrdOwnerItemQty');
  // The sum is the stock that the van began with, so the 8 sold are back, and so is the 11.5 of
  // cash.
  expect([van, await cash()]).toEqual([
    [{ v: START.couponGoods + START.earnedGoods + START.goodsToFetch }],
    0,
  ]);
});

test('a sale of yesterday lowers nothing of today', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const { app, cancel, rows, sell } = await start();
  await app.tolka.checkChangeDate();
  const yesterday = await sell();
  vi.setSystemTime(Date.now() + DAY);
  // The change of day has to be noticed before the second sale, so that the figure for today
  // starts anew and holds 11.5, not 23.
  await app.tolka.checkChangeDate();
  const today = await sell();
  const soldToday = () =>
    rows("SELECT TOTAL(DashboardValue) AS v FROM bfrdDashboard WHERE DashboardKey = 'TodaySales'");
  // Cancelling the sale of yesterday leaves the 11.5 of today alone; cancelling the one of today
  // brings them to 0.
  expect([await cancel(yesterday), await soldToday()]).toEqual([true, [{ v: 11.5 }]]);
  expect([await cancel(today), await soldToday()]).toEqual([true, [{ v: 0 }]]);
});

test('money that a terminal took for a rejected invoice stays the money of its customer; nobody cancels another', async () => {
  const { app, cancel, rows, sell } = await start();
  const sale = await sell('cashInvoice', GEIDEA);
  expect(await cancel(sale)).toBe('cancellationNotAllowedForOnlinePayments');
  // The same sale that was just refused passes with isRejected, which takeBack hands on to undo.
  expect(await cancel(sale, { isRejected: true })).toBe(true);
  // takeBack merely starts this in the background when money was released. Awaited here, it has
  // had its chance to use the note before the remaining value is read; whether it succeeds does
  // not matter.
  await app.sales.settlePayments(0).catch(() => {});
  expect(await rows('SELECT AdvanceNoteRemainingVal FROM bfrdAdvanceNote')).toEqual([
    { AdvanceNoteRemainingVal: 11.5 },
  ]);
});

test('what the company has cancelled itself is cancelled here too, as far as it can be asked', async () => {
  const { app, cash, company, sell, states } = await start();
  const sales = [await sell(), await sell(), await sell()];
  await app.data.transaction((tx) =>
    tx.insertData({
      bfruZatcaVoucher: sales.map(({ VouNumber, VouTypeID }) => ({
        VoucherType: VouTypeID,
        VoucherNumber: VouNumber,
        VoucherGuid: VouNumber,
        ZatcaStatusID: 3,
        IsCompleted: 0,
      })),
    }),
  );
  await app.sync.fullUpload();
  const records = await company.records;
  // The company cancels the first and the third by itself, and the device does not know of it yet.
  for (const sale of [sales[0]!, sales[2]!]) await records.cancel(101, sale.VouTypeID, sale.VouNumber);
  const rejected = () => app.data.transaction((tx) => app.sales.getPendingZatcaRejectedVouchers(tx, 7));
  expect(await rejected()).toHaveLength(3);
  // Two questions are answered and the third is lost. So the first sale is cancelled here, the
  // second is found in force, and the third stays unknown: 'A' for now, with 2 x 11.5 = 23 in
  // cash.
  company.fail('GetVoucherStatus', 'drop', { after: 2 });
  await app.sales.checkVoucherStatus(await rejected());
  expect([await states(...sales), await cash()]).toEqual([['C', 'A', 'A'], 23]);
  // The cancelled sale has left the list. The one still in force and the one without an answer
  // stay on it and are asked about again.
  expect(await rejected()).toHaveLength(2);
  // New data would lack it.
  await app.sync.fullSync();
  expect([await states(...sales), await cash()]).toEqual([['C', 'A', 'C'], 11.5]);
});

test.each([
  [1, 'A'],
  [2, 'C'],
])(
  'what was exchanged goes together when a part of it is rejected, unless the company forbids it: %i',
  async (mode, state) => {
    const { app, company, rows } = await start();
    company.change(
      eInvoicing(1, {
        ZatcaB2CDirectClearanceModeID: 2,
        ZatcaGatewayUrl: 'http://company/gateway',
        ZatcaRejectedVoucherCancellationModeID: 2,
        ZatcaRejectedMobileReturnsCancellationModeID: mode,
      }),
    );
    // Boxes close at once without a choice, so no step waits for a user.
    Object.assign(app.core, { showNewMessageBox: async () => undefined });
    // Brings the changed settings to the device. They have to be there before the voucher is
    // saved.
    await app.sync.fullSync();
    const { lines, voucher } = testVoucher(app, [{}, {}], { featureCode: 'IR' });
    voucher.settlesBy = { mode: 5, PaymentMethodID: 1, open: [] };
    voucher.enter(lines[0]!, 'Return', { ItemQty: 2 });
    voucher.enter(lines[1]!, 'Invoice', { ItemQty: 8 });
    const { numbers } = (await saveAgreed(app, voucher))!;
    // Nobody was there when it was saved: it has waited.
    for (const one of [numbers.invoice!, numbers.return!])
      company.taxAuthority.order({ kind: 'reject', message: 'No such street', number: one.VouNumber });
    await app.einvoice.resendPendingZatcaInvoices();
    // UNION ALL keeps both rows though their states are equal; a plain UNION would merge them into
    // one and hide a missing document.
    const all = `SELECT InvoiceStatusID AS state FROM bfruInvoiceHeader UNION ALL SELECT ReturnStatusID FROM bfruReturnHeader`;
    expect(await rows(all)).toEqual([{ state }, { state }]);
  },
);

/** A customer pays what he owes, and gets money off for it, by a note that the tax authority has not seen yet. */
async function payWithReward() {
  const t = await start();
  const { app, company, rows, sell } = t;
  const rules = { ZatcaB2CDirectClearanceModeID: 2, ZatcaRejectedVoucherCancellationModeID: 2 };
  company.change(eInvoicing(1, { ...rules, ZatcaGatewayUrl: 'http://company/gateway' }));
  company.change((data) => {
    for (const customer of tableOf<Customer>(data, 'bfrdCustomer'))
      Object.assign(customer, { ClassID: 0, Tax1Applicable: 1 });
  });
  Object.assign(app.core, { showMessage: async () => {}, showNewMessageBox: async () => undefined });
  await app.sync.fullSync();
  await sell('creditInvoice');
  // Settles the invoice with the tax authority before the payment, so that the note earned by
  // paying is the one left to be decided on.
  await app.einvoice.resendPendingZatcaInvoices();
  // Chance is turned off: whatever may happen does, and the last of several choices is taken. That
  // is how the collection comes to grant its reward.
  const generous = Object.assign(new Random(1), {
    isOnceIn: () => true,
    pick: <Item>(items: readonly Item[]) => items.at(-1)!,
  });
  await collections(app, generous);
  const [note] = await rows<DocumentName>(
    'SELECT ReturnType AS VouTypeID, ReturnNumber AS VouNumber FROM bfruReturnHeader',
  );
  // Receipt states and cash are read together, so one comparison before and after shows whether
  // the payment was touched.
  const paid = async () => [
    await rows('SELECT ReceiptStatusID AS state FROM bfruReceiptHeader'),
    await t.cash(),
  ];
  return { ...t, note: note!, paid };
}

test('a customer has paid, whatever the tax authority or the company makes of what he has earned by it', async () => {
  const { app, company, note, paid, rows } = await payWithReward();
  const before = await paid();
  // The amount of cash is left open, as it depends on what was collected. What counts is that it
  // stays the same.
  expect(before).toEqual([[{ state: 'A' }], expect.any(Number)]);
  company.taxAuthority.order({ kind: 'reject', message: 'No such street', number: note.VouNumber });
  await app.einvoice.resendPendingZatcaInvoices();
  // The company cancels rejected vouchers under these rules, but here the note was earned by the
  // payment. The receipt and the cash must not go with it.
  expect(await paid()).toEqual(before);
  await app.sync.fullUpload();
  expect(await rows(REJECTED_NOTES)).toHaveLength(1);

  const [row] = await company.uploaded('bfruReturnHeader');
  // The company cancels the note on its own side: its uploaded row is written back with the state
  // changed to 'C'.
  await (await company.records).note(
    'bfruReturnHeader',
    [note.VouTypeID, note.VouNumber],
    { ...row!, ReturnStatusID: 'C' } as never,
    101,
  );
  await app.sales.checkVoucherStatus(
    await app.data.transaction((tx) => app.sales.getPendingZatcaRejectedVouchers(tx, 0)),
  );
  // The note is now cancelled here as well, but alone. takeBack can leave out the documents saved
  // beside a voucher that names the receipt it was earned by.
  expect(await paid()).toEqual(before);
  expect(await app.data.transaction((tx) => app.sales.getPendingZatcaRejectedVouchers(tx, 0))).toEqual([]);
});
/**
 * Used above its declaration, which works because the test bodies run after the whole module has
 * been evaluated. Used at the top level up there, it would throw.
 */
const REJECTED_NOTES = 'SELECT 1 FROM bfruZatcaVoucher WHERE ZatcaStatusID = 3';
