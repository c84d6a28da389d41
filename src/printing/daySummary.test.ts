/*
 * Checks the summary of a salesman's day in two steps. First `summaryHeader` gets ready sums and
 * payments, so that its arithmetic is tested without a database. Then vouchers are written into a
 * started app and the whole paper is read back through `paperOf`, which also covers which vouchers
 * count and how quantities of goods are written.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../tests/app.ts';
import { type DaySums, summaryHeader } from './daySummary.ts';
import { paperOf } from './testPaper.ts';

const sums: DaySums = {
  TotalCashInvoiceValue: 100.1,
  TotalCreditInvoiceValue: 200.2,
  TotalReturnValue: 50,
  TotalNumberOfCashInvoices: 1,
  TotalNumberOfCreditInvoices: 1,
  TotalNumberOfFullyPaidCreditInvoices: 0,
  TotalNumberOfReturns: 1,
  TodayReceiptsTotalVal: 100.1,
  PrevReceiptsTotalVal: 30,
  TotalNumberOfCollectionReceiptsTodayInvoice: 1,
  TotalNumberOfCollectionReceiptsPrevInvoice: 1,
  TotalReceiptsForCreditInvoice: 30,
};

test('what was sold, earned and is owed now', () => {
  // One payment for each way of paying: type 1 counts as cash, 2 as a check, 13 among the others.
  // Only the check has `IsOfDay` 0, so it is in TotalEarnedChecks but not in the payments for
  // today's sales.
  const payments = [
    { PaymentType: 1, PaymentVal: 60.1, IsOfDay: 1 },
    { PaymentType: 13, PaymentVal: 40, IsOfDay: 1 },
    { PaymentType: 2, PaymentVal: 30, IsOfDay: 0 },
  ] as const;
  // Net sales are 100.1 + 200.2 - 50 = 250.3; earned are 60.1 + 40 + 30 = 130.1, and 80.1 after
  // the return of 50. Credit grows by 200.2 - 30 = 170.2. Numbers are compared exactly, so a tail
  // left by floating point would fail here.
  expect(summaryHeader(sums, payments)).toMatchObject({
    NetSales: 250.3,
    TotalEarnedValue: 130.1,
    TotalNetEarnedValue: 80.1,
    CreditIncrement: 170.2,
    TotalEarnedCash: 60.1,
    TotalEarnedChecks: 30,
    TotalEarnedOtherTypes: 40,
    TotalTodaySalesCashPayment: 60.1,
    TotalTodaySalesCheckPayment: 0,
    TotalTodaySalesOtherPayment: 40,
  });
});

test('the paper has the vouchers of the day, and goods that were only returned below zero', async () => {
  const t = await startTestApp({ user: 'sami' });
  // With more than 2 pieces in a box, one piece over a full box stays a remainder of 1 and cannot
  // fill a second box.
  const [box] = await t.rows<{ ItemID: number; ItemPackSize12: number }>(
    'SELECT * FROM bfrdItem WHERE NumberOfUnits = 2 AND ItemPackSize12 > 2',
  );
  const [still] = await t.rows<{ ItemID: number }>('SELECT ItemID FROM bfrdItem WHERE NumberOfUnits = 1');
  // Sets the status to 'A' as well, so a row that needs another one, as D2 does, has to name it
  // after this spread.
  const dated = (kind: string) => ({
    [`${kind}FiscDate`]: '20260302000000000',
    [`${kind}StatusID`]: 'A',
  });
  // Type and number together tie the details and the receipt's rows to their invoice.
  const invoice = (InvoiceType: number, InvoiceNumber: string) => ({ InvoiceType, InvoiceNumber });
  const receipt = { ReceiptType: 3, ReceiptNumber: 'R1' };
  const back = { ReturnType: 10, ReturnNumber: 'B1' };
  // C1 and D1 count, 100 and 70; the two of 999 must not, D2 being cancelled and OMAR a
  // colleague's. The receipt of 140 pays 100 for C1 of today and 40 for OLD, which has no header
  // among today's invoices.
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruInvoiceHeader: [
        { ...invoice(4, 'C1'), ...dated('Invoice'), InvoiceTotalVal: 100 },
        { ...invoice(5, 'D1'), ...dated('Invoice'), InvoiceTotalVal: 70 },
        { ...invoice(5, 'D2'), ...dated('Invoice'), InvoiceTotalVal: 999, InvoiceStatusID: 'C' },
        { ...invoice(5, 'OMAR'), ...dated('Invoice'), InvoiceTotalVal: 999 },
      ],
      bfruInvoiceDetail: [
        { ...invoice(4, 'C1'), ItemID: still!.ItemID, InvoiceItemQty: 5 },
        { ...invoice(5, 'D2'), ItemID: still!.ItemID, InvoiceItemQty: 99 },
      ],
      bfruReturnHeader: [{ ...back, ...dated('Return'), ReturnTotalVal: 20 }],
      bfruReturnDetail: [{ ...back, ItemID: box!.ItemID, ReturnItemQty: box!.ItemPackSize12 + 1 }],
      bfruReceiptHeader: [{ ...receipt, ...dated('Receipt') }],
      bfruReceiptInvoice: [
        { ...receipt, ...invoice(4, 'C1'), ReceiptPaymentVal: 100, InvoiceTotalPaidVal: 100 },
        { ...receipt, ...invoice(5, 'OLD'), ReceiptPaymentVal: 40, InvoiceTotalPaidVal: 40 },
      ],
      bfruReceiptDetail: [{ ...receipt, PaymentType: 1, PaymentNumber: '1', PaymentVal: 140 }],
    }),
  );
  // A colleague had the device this morning.
  await t.rows("UPDATE bfruInvoiceHeader SET _OwnerID = 106 WHERE InvoiceNumber = 'OMAR'");
  const { printData } = (await paperOf(t, () => t.app.printing.printDaySummary()))!;
  // Net sales are 100 + 70 - 20 = 150, and credit grows by 70 - 40 = 30. A voucher of 999 that
  // slipped in would show at once.
  expect(printData.TodaySummaryHeader).toMatchObject([
    {
      OwnerName: 'Sami Haddad',
      TotalCashInvoiceValue: 100,
      TotalCreditInvoiceValue: 70,
      NetSales: 150,
      TodayReceiptsTotalVal: 100,
      PrevReceiptsTotalVal: 40,
      CreditIncrement: 30,
      TotalEarnedCash: 140,
    },
  ]);
  // Looked up by item, so the order of the rows does not matter.
  const goods = new Map(printData.netSoldQty!.map((row) => [row.ItemID, row]));
  expect(goods.get(still!.ItemID)).toMatchObject({ NetSoldQty: 5, totalReturnedQtyStr: '0' });
  // With 12 in a box, 13 pieces came back: '1/1' is one box and one piece. As none were sold, the
  // net is -13, written with a single sign in front.
  expect(goods.get(box!.ItemID)).toMatchObject({
    TotalSoldQtyStr: '0',
    totalReturnedQtyStr: '1/1',
    NetSoldQty: -(box!.ItemPackSize12 + 1),
    NetSoldQtyStr: '-1/1',
  });
});
