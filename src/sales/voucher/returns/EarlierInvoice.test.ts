/*
 * Drives the whole app, from tapping items to reading the saved rows, to show that goods of an
 * earlier invoice come back no more than once and for what was paid. A test usually starts a
 * visit, sells something, opens that invoice again and enters a return. It then checks what is
 * left on the voucher line, the message shown or the stored return. Synchronisations, deleted rows
 * and changed company data in between decide whether the device or the company knows of the sale.
 * The helpers share no state: each takes the app that visit() started, and a customer visit has to
 * be running before a voucher is opened.
 */
import { expect, test } from 'vitest';
import { tableOf } from '../../../../sandbox/data.ts';
import { FIRST_ID } from '../../../../sandbox/effects/earlierInvoices.ts';
import { startTestApp, type TestApp } from '../../../../tests/app.ts';
import type { RequestedBefore } from '../../../data/tables/creditNoteRequests.ts';
import type { EarlierInvoice, EarlierLine } from '../../../data/tables/earlierInvoices.ts';
import type { InvoiceHeader } from '../../../data/tables/invoices.ts';
import type { PartEntries } from '../../model/lines.ts';
import { screenOf } from '../testScreen.ts';

const voucherOf = (t: TestApp) => screenOf(t).voucher;

/**
 * Starts a new app for each call, so invoices and returns of one test are not seen by another. The
 * settings choose, for example, where the list of invoices comes from.
 */
async function visit(settings: Record<string, string | number> = {}) {
  const t = await startTestApp({ user: 'sami', settings });
  await t.visitCustomer();
  return t;
}

/** Opens it on an invoice of the list. */
async function pick(t: TestApp, number: string, featureCode = 'F') {
  await t.open('sales-invoice', { featureCode });
  // Where nothing is left on the invoice, this tap brings the message InvoiceIsReturned instead of
  // a voucher to fill in. Several tests end by checking just that.
  await t.tap('invoice', number);
}

/**
 * Expects the page of items on top with its entries made. The answers are tapped in order after
 * the second Next, such as ['1', 'Good'] for the state of returned goods. Vouchers that show a
 * further page, as with promotions, need an extra Next before this is called.
 */
async function save(t: TestApp, ...answers: [key: string, row: string][]) {
  await t.wait(3_000);
  await t.tap('Next');
  await t.tap('Next');
  for (const answer of answers) await t.tap(...answer);
  // Checked before the tap on yes, because another question could also have a yes. An unexpected
  // message then fails here instead of being accepted.
  expect(t.message()).toBe('ConfirmVoucher');
  await t.tap('yes');
}

const WATER = 'Still water 600 ml';

/** Ten pieces. Answers the number of the invoice. */
async function sellWater(t: TestApp): Promise<string> {
  await t.open('sales-invoice');
  await t.tap('item', WATER);
  // The keypad takes digits one by one, so '1' and '0' make 10.
  for (const key of ['unit1', '1', '0', 'ok']) await t.tap(key);
  await save(t);
  // Takes the first row without an order, which is the new invoice as long as the test has sold
  // nothing before.
  const [sold] = await t.rows<InvoiceHeader>('SELECT * FROM bfruInvoiceHeader');
  return sold!.InvoiceNumber;
}

// Runs the same story for two sources of the invoice. Of 10 pieces 3 come back, which leaves 7;
// then 8 are refused and 7 accepted, and the invoice is used up.
test.each([
  ['the device', 1],
  ['the list of open invoices', 2],
])(
  'what %s knows was sold comes back once: within the hour, in parts, and after the company has counted it',
  async (_, mode) => {
    const t = await visit({ invoiceListInReturnFromInvoice: mode });
    const number = await sellWater(t);
    const [sold] = await t.rows<InvoiceHeader>('SELECT * FROM bfruInvoiceHeader');

    await pick(t, number);
    await t.tap('item', WATER);
    for (const key of ['3', 'ok']) await t.tap(key);
    await save(t, ['1', 'Good']);

    // The price per piece must stay that of the sale: its value divided by the ten pieces sold,
    // not by the seven that are left.
    const left = { InvoiceItemQty: 7, InvoiceItemPrice: expect.closeTo(sold!.InvoiceQtyPriceVal / 10) };
    await pick(t, number);
    expect(voucherOf(t).line(1013)!.rfi).toMatchObject(left);
    await t.tap('backButton');
    await t.tap('backButton');
    // After this the company has counted the return that the device also still knows. The line
    // must stay at 7; subtracting the 3 from both sources would give 4.
    await t.run(() => t.app.sync.fullSync());
    await pick(t, number);
    expect(voucherOf(t).line(1013)!.rfi).toMatchObject(left);
    await t.tap('item', WATER);
    await t.tap('8');
    await t.tap('ok');
    expect(t.message()).toBe('QtyOverInvoice');
    await t.tap('ok');
    // The refused 8 is still in the entry. Without this the next digit would make 87.
    await t.tap('delete');
    await t.tap('7');
    await t.tap('ok');
    await save(t, ['1', 'Good']);

    // The parts of 3 and 7 are rounded separately, yet together they must give the total of the
    // invoice.
    expect(await totalBack(t)).toBeCloseTo(sold!.InvoiceTotalVal);
    await pick(t, number);
    expect(t.message()).toBe('InvoiceIsReturned');
  },
);

test('of several invoices the salesman says how much comes back from which, and in which state', async () => {
  const t = await visit();
  const CustomerID = t.app.core.getIntSetting('VisitCustomerID', 0);
  // Both invoices have ten of it, at 2 and at 4.
  t.company.change((data) => {
    const lines = tableOf<EarlierLine>(data, 'bfrdInvoiceDetailHistory');
    const invoices = tableOf<EarlierInvoice>(data, 'bfrdInvoiceHistory');
    // The index runs over this customer's invoices alone, after the filter. The first gets 20 for
    // ten pieces, so 2 each, and the second 40, so 4 each.
    for (const [index, { InvoiceID }] of invoices.filter((one) => one.CustomerID === CustomerID).entries()) {
      const sold = { ItemID: 1013, InvoiceItemQty: 10, InvoiceItemQtyPriceVal: 20 + 20 * index };
      Object.assign(lines.find((line) => line.InvoiceID === InvoiceID)!, sold);
    }
  });
  // The change was made at the company, so the device has to download it before the voucher is
  // opened.
  await t.run(() => t.app.sync.fullSync());
  await t.open('sales-invoice', { featureCode: 'MULR' });
  await t.tap('item', WATER);
  // Relies on the page listing the newest invoice first. That is the one with the price of 2.
  const [newest, oldest] = t.shown().match(/INV\d+/g) as [string, string];
  await t.tap('ReturnMIItemQtyAdd', oldest);
  // The oldest has one piece by now. Here 11 is typed for the newest, one more than the ten it
  // sold, and is refused.
  await t.tap('ReturnMIItemQty', newest);
  for (const key of ['1', '1', 'ok']) await t.tap(key);
  expect(t.message()).toBe('ExceedRemainingValue');
  await t.tap('ok');
  // Two deletes, since both digits of the refused 11 are still there.
  for (const key of ['delete', 'delete', '3', 'ok']) await t.tap(key);
  await t.tap('ReturnStatusID');
  await t.tap('3', 'Damaged');
  expect(voucherOf(t).line(1013)!.ReturnItemQtyPriceVal).toBe(3 * 2 + 4);
  await t.tap('done');
  // No answer is passed, because the state was already chosen on the page of the invoices.
  await save(t);
  // One row for each invoice, at that invoice's own price. An average of 10 / 4 = 2.5 would give
  // the same total but wrong rows. The state was chosen once and holds for both.
  expect(
    await t.rows(
      `SELECT InvoiceNumber, ItemStatusID, ReturnItemQty, ReturnItemPrice, ReturnItemQtyPriceVal
       FROM bfruReturnDetail ORDER BY InvoiceNumber`,
    ),
  ).toEqual([
    {
      InvoiceNumber: newest,
      ItemStatusID: 2,
      ReturnItemQty: 3,
      ReturnItemPrice: 2,
      ReturnItemQtyPriceVal: 6,
    },
    {
      InvoiceNumber: oldest,
      ItemStatusID: 2,
      ReturnItemQty: 1,
      ReturnItemPrice: 4,
      ReturnItemQtyPriceVal: 4,
    },
  ]);
});

test('a customer asks to give back goods of an invoice that went to one of his addresses', async () => {
  const t = await visit();
  const number = await sellWater(t);
  await t.app.data.transaction(async (tx) => {
    const CustomerID = t.app.core.getIntSetting('VisitCustomerID', 0);
    const address = { CustomerID, ShippingAddressDescLan1: 'Back door', ShippingAddressID: 7 };
    await tx.insertData({ bfrdCustomerShippingAddress: [address] });
    // Moves the sale to the new address afterwards. No condition is needed, as it is the one
    // invoice on the device.
    await tx.executeSql('UPDATE bfruInvoiceHeader SET ShippingAddressID = 7', []);
  });
  await t.open('sales-invoice', { featureCode: 'F', isReturnRequest: 1 });
  await t.tap('ShippingAddress');
  await t.pick('Back door');
  expect(t.shown().match(/INV\d+/g)).toEqual([number]);
  await t.tap('invoice', number);
  await t.tap('item', WATER);
  for (const key of ['3', 'ok', 'Next', 'Next']) await t.tap(key);
  await t.pick('Good');
  // The keys of the reasons contain an id from the data, so the first reason on the page is taken,
  // whichever it is.
  await t.tap(document.querySelector('[key^=reason_]')!.getAttribute('key')!);
  for (const key of ['ok', 'yes']) await t.tap(key);
  expect(await t.rows('SELECT InvoiceNumber, ReturnRequestItemQty FROM bfruReturnRequestDetailV2')).toEqual([
    { InvoiceNumber: number, ReturnRequestItemQty: 3 },
  ]);
  // What was asked for cannot be asked for again, but it can come back.
  const left = async (isReturnRequest: 0 | 1) => {
    await t.open('sales-invoice', { featureCode: 'F', isReturnRequest });
    // The address is asked for in some cases and not in others, so it is picked where the question
    // is shown.
    if (t.shown().includes('Back door')) await t.pick('Back door');
    await t.tap('invoice', number);
    const { InvoiceItemQty } = voucherOf(t).line(1013)!.rfi!;
    // Closes the voucher without saving, so that looking at what is left does not change what the
    // next call finds.
    await t.run(() => t.app.core.removePanel(screenOf(t)));
    return InvoiceItemQty;
  };
  // The request for 3 leaves 10 - 3 = 7 for another request. A real return still finds all 10,
  // since nothing has come back yet.
  expect([await left(1), await left(0)]).toEqual([7, 10]);
});

test.each(['before', 'after'])(
  'free goods come back with those that earned them, %s a download',
  async (when) => {
    const t = await visit();
    // Gives the item a quantity of 50, so that the 24 sold below do not depend on what the test
    // data holds.
    await t.app.data.transaction((tx) =>
      tx.executeSql('UPDATE bfrdOwnerItemQty SET OwnerItemQty = 50 WHERE ItemID = 1031', []),
    );
    await t.open('sales-invoice');
    const sold = voucherOf(t);
    const [juice, free] = [1031, 1032];
    await t.run(() => sold.enter(sold.line(juice)!, 'Invoice', { ItemQty: 24 }));
    // One Next more than save() taps, so the steps are written out here.
    for (const key of ['Next', 'Next', 'Next', 'yes']) await t.tap(key);
    const [{ InvoiceNumber } = { InvoiceNumber: '' }] = await t.rows<InvoiceHeader>(
      'SELECT * FROM bfruInvoiceHeader',
    );
    if (when === 'after') await t.run(() => t.app.sync.fullSync());

    // 24 earned 4; the 12 that he keeps earn 2.
    for (const ReturnItemBonusProQty of [2, 2]) {
      await pick(t, InvoiceNumber);
      const voucher = voucherOf(t);
      // The first round leaves 12, which still earn 2 of the 4 free ones, so 2 come back. The
      // second leaves none, and the other 2 follow.
      await t.run(() => voucher.enter(voucher.line(juice)!, 'Return', { ItemQty: 12 }));
      for (const key of ['Next', 'Next', 'Next']) await t.tap(key);
      // The state is asked twice, for the goods that were paid and for the free ones.
      await t.pick('Good');
      await t.pick('Good');
      await t.tap('yes');
      // Newest first, so the free item, stored after the juice, comes on top. Its quantity is in
      // the promotion column and its ordinary quantity is 0.
      expect(
        await t.rows(
          'SELECT ItemID, ReturnItemQty, ReturnItemBonusProQty FROM bfruReturnDetail ORDER BY Id DESC LIMIT 2',
        ),
      ).toEqual([
        { ItemID: free, ReturnItemQty: 0, ReturnItemBonusProQty },
        { ItemID: juice, ReturnItemQty: 12, ReturnItemBonusProQty: 0 },
      ]);
    }
    await pick(t, InvoiceNumber);
    expect(t.message()).toBe('InvoiceIsReturned');
  },
);

test('what is on a return stays within the invoice when a download counts another return of it', async () => {
  const t = await visit();
  const number = await sellWater(t);
  await pick(t, number);
  await t.tap('item', WATER);
  for (const key of ['6', 'ok']) await t.tap(key);
  await save(t, ['1', 'Good']);
  await pick(t, number);
  await t.tap('item', WATER);
  for (const key of ['4', 'ok']) await t.tap(key);
  // Synchronises while a return of 4 is still being entered. Of 10 sold, 6 are back, so 4 must
  // remain: neither the saved 6 counted twice nor the open 4 counted already.
  await t.run(() => t.app.sync.fullSync());
  const line = voucherOf(t).line(1013)!;
  expect(line).toMatchObject({ ReturnItemQty: 4, rfi: { InvoiceItemQty: 4 } });
  // Stands for a download that counted one more piece elsewhere. The entry of 4 was allowed when
  // it was made, so the limit of 3 has to be checked again on Next.
  Object.assign(line, { rfi: { ...line.rfi, InvoiceItemQty: 3 } });
  await t.tap('Next');
  expect(t.message()).toBe('ReturnOverInvoices');
});

test('a return that the company took after its data was downloaded counts as one', async () => {
  const t = await visit();
  const number = await sellWater(t);
  await pick(t, number);
  await t.tap('item', WATER);
  for (const key of ['3', 'ok']) await t.tap(key);
  await save(t, ['1', 'Good']);
  const [returned] = await t.rows<{ ReturnNumber: string }>('SELECT ReturnNumber FROM bfruReturnHeader');
  // The refusal keeps the return out of the company's count while the data is downloaded. Called
  // again without a reason, refuse() lifts it.
  t.company.refuse(returned!.ReturnNumber, 'NotWanted');
  await t.run(() => t.app.sync.fullSync());
  t.company.refuse(returned!.ReturnNumber);
  await t.run(() => t.app.sync.retryRefused());
  // Uploads without a download. The return is now marked as uploaded, but the history on the
  // device is older than it.
  await t.run(() => t.app.sync.fullUpload());
  expect(await t.rows('SELECT _IsUploaded FROM bfruReturnHeader')).toEqual([{ _IsUploaded: 1 }]);
  await pick(t, number);
  // 10 - 3 = 7. Taking every uploaded return as already contained in the downloaded history would
  // give 10 here.
  expect(voucherOf(t).line(1013)!.rfi!.InvoiceItemQty).toBe(7);
});

test('what comes back after the clock was put right is no more to be returned', async () => {
  const t = await visit();
  const number = await sellWater(t);
  await t.run(() => t.app.sync.fullSync());
  // Sets the clock 90 seconds back, so the return gets a time before the download although it was
  // made after it. Comparing those times alone would leave it out and show 10 instead of 7.
  t.setClock(new Date(Date.now() - 90_000));
  await pick(t, number);
  await t.tap('item', WATER);
  for (const key of ['3', 'ok']) await t.tap(key);
  await save(t, ['1', 'Good']);
  await t.run(() => t.app.sync.fullUpload());
  await pick(t, number);
  expect(voucherOf(t).line(1013)!.rfi).toMatchObject({ InvoiceItemQty: 7 });
});

/**
 * Adds up all returns on the device, so it fits tests whose returns all belong to one sale.
 * Without returns it gives 0.
 */
const totalBack = async (t: TestApp) => {
  const returned = await t.rows<{ ReturnTotalVal: number }>('SELECT * FROM bfruReturnHeader');
  return returned.reduce((sum, { ReturnTotalVal }) => sum + ReturnTotalVal, 0);
};

test.each<[string, hasHeader: boolean, featureCode: string, ItemQty: number]>([
  ['the first part from any invoice', true, 'MULR', 9],
  ['its price spread over all of them, where the device has no header of it', false, 'F', 5],
])('goods that came with free ones bring back what was paid: %s', async (_, hasHeader, first, ItemQty) => {
  const t = await visit({ invoiceListInReturnFromInvoice: 2, ReturnFromInvoicePricingMode: 2 });
  await t.open('sales-invoice');
  const sold = voucherOf(t);
  // 9 paid and 12 free pieces make 21. The first return takes 9 or 5 of them, and FullReturn takes
  // whatever is left.
  const entries = { ItemQty: 9, BonusQty: 12, ItemDiscountPer: 0.1 };
  await t.run(() => sold.enter(sold.line(1013)!, 'Invoice', entries));
  await save(t);
  const [invoice] = await t.rows<InvoiceHeader>('SELECT * FROM bfruInvoiceHeader');
  await t.run(() => t.app.sync.fullSync());
  if (!hasHeader)
    await t.app.data.transaction(async (tx) => {
      // Removes the header both as downloaded and as the device made it. The lines stay, so the
      // goods are known but not the totals of their invoice.
      for (const table of ['bfrdInvoiceHistory', 'bfruInvoiceHeader'])
        await tx.executeSql(`DELETE FROM ${table}`);
    });
  await t.open('sales-invoice', { featureCode: first });
  // With MULR no invoice is chosen beforehand, so there is nothing to tap.
  if (first === 'F') await t.tap('invoice', invoice!.InvoiceNumber);
  const voucher = voucherOf(t);
  await t.run(() => voucher.enter(voucher.line(1013)!, 'Return', { ItemQty }));
  await save(t, ['1', 'Good']);
  await pick(t, invoice!.InvoiceNumber);
  await t.tap('FullReturn');
  await t.tap('ok');
  await save(t);
  expect(await totalBack(t)).toBeCloseTo(invoice!.InvoiceTotalVal);
});

// The parts add up to what was sold, 1 + 2 = 3 and 2 + 1 + 4 = 7. The prices are ones that
// rounding can distort: 7 x 1.0005 = 7.0035 does not fit into three decimals.
test.each<[string, Record<string, number>, Partial<PartEntries>, parts: number[]]>([
  [
    'the company counts returns',
    { invoiceListInReturnFromInvoice: 2 },
    { ItemQty: 3, ItemPriceUnit1: 0.55 },
    [1, 2],
  ],
  [
    'money has three decimals',
    { MoneyRound: 3 },
    { ItemQty: 7, ItemPriceUnit1: 1.0005, ItemDiscountPer: 0.125 },
    [2, 1, 4],
  ],
])(
  'with a synchronisation after each part all comes back for what was paid, where %s',
  async (_, settings, entries, parts) => {
    const t = await visit(settings);
    await t.open('sales-invoice');
    const sold = voucherOf(t);
    await t.run(() => sold.enter(sold.line(1013)!, 'Invoice', entries));
    await save(t);
    const [invoice] = await t.rows<InvoiceHeader>('SELECT * FROM bfruInvoiceHeader');
    for (const ItemQty of parts) {
      await pick(t, invoice!.InvoiceNumber);
      const voucher = voucherOf(t);
      await t.run(() => voucher.enter(voucher.line(1013)!, 'Return', { ItemQty }));
      await save(t, ['1', 'Good']);
      await t.run(() => t.app.sync.fullSync());
    }
    // Six digits, because the default of two accepts a difference below 0.005 and would miss an
    // error in the third decimal.
    expect(await totalBack(t)).toBeCloseTo(invoice!.InvoiceTotalVal, 6);
  },
);

test('an invoice is found by the barcode on its paper, here and at the company, whenever it was made', async () => {
  const t = await visit();
  // Has to come before the sale, which stores the barcode with the invoice.
  await t.app.data.transaction((tx) => tx.executeSql('UPDATE bfrdOwnerVou SET VouTypeBarcodeID = 3'));
  const number = await sellWater(t);
  const [{ InvoiceBarcode } = { InvoiceBarcode: '' }] = await t.rows<InvoiceHeader>(
    'SELECT * FROM bfruInvoiceHeader',
  );
  // If the barcode were part of the number, a search by number would also find the invoice and the
  // test would prove nothing.
  expect(number).not.toContain(InvoiceBarcode);
  await t.open('sales-invoice', { featureCode: 'F' });
  const { filter } = screenOf(t).pages.invoicePicker;
  const scan = async () => {
    // Narrows the dates to one day in January 2020 before each scan. The barcode must find the
    // invoice in spite of that range.
    Object.assign(filter, { filterDate: '20200101000000000', toFilterDate: '20200102000000000' });
    await t.scan(InvoiceBarcode!);
    expect(t.shown().match(/INV\d+/g)).toEqual([number]);
  };
  await scan();
  await t.run(() => t.app.sync.fullSync());
  // The second scan can no longer use the header that the device wrote itself.
  await t.app.data.transaction((tx) => tx.executeSql('DELETE FROM bfruInvoiceHeader'));
  await scan();
});

test('nobody gets more for what comes back than he has paid', async () => {
  const t = await visit();
  await pick(t, await sellWater(t));
  await t.tap('item', WATER);
  for (const key of ['3', 'ok']) await t.tap(key);
  const voucher = voucherOf(t);
  const line = voucher.line(1013)!;
  await t.wait(3_000);
  // Enters a price alone, as a multiple of what was paid for a piece. The quantity of 3 stays on
  // the line.
  const priced = (factor: number) =>
    t.run(() => voucher.enter(line, 'Return', { ItemPriceUnit1: line.rfi!.InvoiceItemPrice * factor }));
  await priced(1.1);
  await t.tap('Next');
  expect(t.message()).toBe('ReturnOverPaid');
  await t.tap('ok');
  // Half the paid price is accepted: the limit works upwards only.
  await priced(0.5);
  await t.wait(3_000);
  await t.tap('Next');
  expect(t.shown()).toContain('Summary');
});

test.each([
  ['from their invoice', 'F', 1],
  ['from any invoice', 'MULR', 1],
  ['from an invoice that only the company knows', 'F', 3],
])(
  'whoever takes goods back after their money was requested is asked, unless enough is left of it: %s',
  async (_, featureCode, invoiceListInReturnFromInvoice) => {
    const t = await visit({ invoiceListInReturnFromInvoice });
    const number = await sellWater(t);
    const [sold] = await t.rows<InvoiceHeader>('SELECT * FROM bfruInvoiceHeader');
    t.company.change((data) => {
      // Half of the invoice has been requested as money, so goods for the other half can come back
      // without a question.
      const value = sold!.InvoiceTotalVal / 2;
      tableOf<RequestedBefore>(data, 'bfrdInvoiceCreditNoteRequestHistory').push({
        InvoiceID: FIRST_ID,
        ItemID: 1013,
        ItemCreditNoteRequestVal: value,
        ItemCreditNoteRequestRemainVal: value,
      });
    });
    await t.run(() => t.app.sync.fullSync());
    // Deletes the downloaded requests, so the device has to learn of them from the company.
    if (invoiceListInReturnFromInvoice === 3)
      await t.app.data.transaction((tx) => tx.executeSql('DELETE FROM bfrdInvoiceCreditNoteRequestHistory'));
    const takeHalf = async () => {
      await t.open('sales-invoice', { featureCode });
      if (featureCode === 'F') await t.tap('invoice', number);
      const voucher = voucherOf(t);
      await t.run(() => voucher.enter(voucher.line(1013)!, 'Return', { ItemQty: 5 }));
    };
    await takeHalf();
    // The first 5 of 10 use up the half that was not requested. save() would fail here if a
    // question came before the confirmation.
    await save(t, ['1', 'Good']);
    await takeHalf();
    await t.wait(3_000);
    for (const key of ['Next', 'Next']) await t.tap(key);
    await t.tap('1', 'Good');
    // The second 5 reach into the requested half. The question comes after the state is chosen,
    // and yes goes on to the usual confirmation.
    expect(t.message()).toBe('RequestedBefore');
    expect(t.shown()).toContain(WATER);
    await t.tap('yes');
    expect(t.message()).toBe('ConfirmVoucher');
  },
);

test('what is only exchanged leaves as it comes back, at the price that it had', async () => {
  const t = await visit();
  const number = await sellWater(t);
  await t.app.data.transaction(async (tx) => {
    await tx.executeSql('UPDATE bfrdItem SET DisableSoldQtyWhenReplacement = 1 WHERE ItemID = 1013', []);
    // Changes the list price after the sale. If the goods went out at 9 instead of the old price,
    // the total below would not be 0.
    await tx.executeSql('UPDATE bfrdPriceList SET PListSellPrice1 = 9 WHERE ItemID = 1013', []);
  });
  await pick(t, number, 'IF');
  await t.type('searchtext', WATER);
  await t.tap('item', WATER);
  expect(t.shown()).not.toContain('Sold');
  for (const key of ['4', 'ok']) await t.tap(key);
  const line = voucherOf(t).line(1013)!;
  // Entering 4 as returned also puts 4 on the invoice side, and the two values cancel out.
  expect([line.InvoiceItemQty, voucherOf(t).totals.TotaLValue]).toEqual([4, 0]);
  // Also a gift is exchanged, whatever else the customer buys on credit.
  Object.assign(line, { ItemKindID: 8 });
  // Switches the type of sale there and back. Neither change may bring a message or clear the
  // quantity.
  for (const type of ['2', '1']) {
    await t.tap('SaleType');
    await t.tap(type);
    expect([t.message(), line.InvoiceItemQty]).toEqual([undefined, 4]);
  }
  await save(t, ['1', 'Good']);
  expect(await t.rows('SELECT InvoiceItemQty FROM bfruInvoiceDetail ORDER BY Id')).toEqual([
    { InvoiceItemQty: 10 },
    { InvoiceItemQty: 4 },
  ]);
  expect(await t.rows('SELECT InvoiceNumber, ReturnItemQty FROM bfruReturnDetail')).toEqual([
    { InvoiceNumber: number, ReturnItemQty: 4 },
  ]);
});

test('what is lost of a promotion comes off the goods that are returned, once, though it was given on others', async () => {
  const t = await visit();
  const [of25, of50] = [6011, 6012];
  const enter = (part: 'Invoice' | 'Return', items: Record<number, number>) =>
    t.run(() => {
      const voucher = voucherOf(t);
      for (const [id, ItemQty] of Object.entries(items))
        voucher.enter(voucher.line(Number(id))!, part, { ItemQty });
    });
  await t.open('sales-invoice');
  await enter('Invoice', { [of25]: 12, [of50]: 6 });
  // The promotion adds a page, which this Next passes before save() does its own two.
  await t.tap('Next');
  await save(t);
  const [sold] = await t.rows<InvoiceHeader>('SELECT * FROM bfruInvoiceHeader');

  await pick(t, sold!.InvoiceNumber);
  await enter('Return', { [of25]: 12 });
  await t.tap('Next');
  await save(t, ['1', 'Good']);
  await pick(t, sold!.InvoiceNumber);
  await enter('Return', { [of50]: 6 });
  await save(t, ['1', 'Good']);
  const returned = await t.rows<{ ReturnTotalVal: number; ReturnTotalDiscountVal: number }>(
    'SELECT * FROM bfruReturnHeader',
  );
  // The first return breaks the promotion, so its whole loss of 6.83 is taken off there. The
  // second brings back the rest and must not lose it again.
  expect(returned.map(({ ReturnTotalDiscountVal }) => ReturnTotalDiscountVal)).toEqual([6.83, 0]);
  const sum = returned.reduce((total, { ReturnTotalVal }) => total + ReturnTotalVal, 0);
  expect(sum).toBeCloseTo(sold!.InvoiceTotalVal);
});

test('what was asked for counts also where the company lists the invoices and has not heard of it', async () => {
  const t = await visit({ invoiceListInReturnRequestFromInvoice: 3 });
  const number = await sellWater(t);
  // The company has to know the sale before it can list it. No synchronisation follows the request
  // below, so the device must subtract that itself.
  await t.run(() => t.app.sync.fullSync());
  const ask = async () => {
    await t.open('sales-invoice', { featureCode: 'F', isReturnRequest: 1 });
    await t.tap('invoice', number);
    return voucherOf(t).line(1013)!.rfi!.InvoiceItemQty;
  };
  expect(await ask()).toBe(10);
  // Goes on in the voucher that ask() left open.
  await t.tap('item', WATER);
  for (const key of ['unit1', '6', 'ok']) await t.tap(key);
  await t.wait(3_000);
  for (const key of ['Next', 'Next']) await t.tap(key);
  await t.pick('Good');
  for (const key of ['reason_3630', 'ok', 'yes']) await t.tap(key);
  // 10 - 6 = 4, though the company's list still has all ten.
  expect(await ask()).toBe(4);
});
