/*
 * Enters one sale on the voucher screen of a test app, prints it and checks the rows that the
 * layouts receive. A saved invoice is found again by the code, type and number of its header.
 * Tests then change stored rows directly and print anew, so a paper shows what the tables hold at
 * that moment and the order of steps counts. A draft goes another way: its rows are made from the
 * voucher and handed to printing without being saved.
 */
import { expect, test } from 'vitest';
import type { TestApp } from '../../tests/app.ts';
import { readStamp } from '../sales/model/save/stamp.ts';
import { voucherRows } from '../sales/model/save/voucherRows.ts';
import type { InvoiceController } from '../sales/voucher/InvoiceController.ts';
import { openVoucherScreen } from '../sales/voucher/testScreen.ts';
import type { PrintRecord } from './printedDocument.ts';
import { paperOf } from './testPaper.ts';

/**
 * The voucher has no note here, so a code computed by this format ends with the space that stands
 * before the note.
 */
const settings = {
  QRCodeFormat: '{CompanyVatNumber} {VoucherNetValue:0.00} {VoucherNote}',
  QRCodeValue: 2,
};

/** 13 pieces of water and 2 for nothing, which the customer pays at once. */
async function enterWater() {
  const { t, screen } = await openVoucherScreen({ featureCode: 'I' }, settings);
  await t.run(() => screen.voucher.enter(screen.itemStore.rows[0]!, 'Invoice', { ItemQty: 13, BonusQty: 2 }));
  return { t, screen };
}

async function save(t: TestApp): Promise<PrintRecord> {
  for (const key of ['Next', 'Next', 'yes']) await t.tap(key);
  // The header is read without a condition and the first row is taken, which holds as long as a
  // test saves a single invoice.
  const [saved] = await t.rows<{ InvoiceType: number; InvoiceNumber: string }>(
    'SELECT * FROM bfruInvoiceHeader',
  );
  return { VoucherCode: 'CASHINV', VoucherType: saved!.InvoiceType, VoucherNumber: saved!.InvoiceNumber };
}

const change = (t: TestApp, statement: string) => t.app.data.transaction((tx) => tx.executeSql(statement));

test('an invoice tells what was sold, to whom, and how it was paid', async () => {
  const { t } = await enterWater();
  const invoice = await save(t);
  const paper = await paperOf(t, () => t.app.printing.print(invoice, true));
  expect(paper).toMatchObject({ LayoutDocID: 1, isDirectPrint: true, isOriginal: 1, VouNumber: 'INV00007' });
  // A box holds 12 pieces here: the 13 sold read 1/1, and together with the 2 free ones 15 read
  // 1/3. Among the lines with bonus, the free 2 stand before the 13 that were paid for.
  expect(paper!.printData).toMatchObject({
    InvoiceHeader: [
      {
        InvoiceTypeLan1: 'Cash invoice',
        InvoiceNetValue: 7.34,
        BusinessType: 'B2C',
        InvoiceTotalQtyStr: '1/3',
        LiableOwnerDescLan2: 'سامي حداد',
        Geo2DescLan1: 'Riyadh',
        GeoLevel4DescLan1: 'District',
        InvoiceDate: expect.any(Date),
      },
    ],
    EInvoiceQRCode: [{ QRCodeData: '300000000000003 7.34 ' }],
    InvoiceDetail: [
      { ItemNumber: '1011', ItemSoldQtyDesc: '1/1', ItemNetValue: 7.34, BaseCurrencySymbol: 'SAR' },
    ],
    InvoiceDetailWithBonusLine: [
      { SalesBonusQtyInt: 2 },
      { SalesBonusQtyInt: 13, SalesBonusUnitPrice: 5.88 },
    ],
    ReceiptHeader: [
      { ReceiptTotalValue: 7.34, TotalCash: 7.34, VoucherLocationDescLan3: 'Encaissé chez le client' },
    ],
    ReceiptDetail: [{ PaymentTypeLan1: 'Cash', CheckValue: 7.34 }],
    ReceiptInvoice: [{ InvoiceNumber: 'INV00007', InvoiceTotalPaidVal: 7.34 }],
  });

  // What is no longer for sale has no name, but it was paid for.
  await change(t, 'DELETE FROM bfrdItem WHERE ItemID = 1011');
  // The item is joined with a LEFT JOIN in storedLines, so the line keeps its quantity and value
  // when its item is gone.
  const later = await paperOf(t, () => t.app.printing.print(invoice));
  expect(later!.printData.InvoiceDetail).toMatchObject([
    { ItemName: null, ItemSoldQty: 13, ItemNetValue: 7.34 },
  ]);

  // This comes last because the prints above need the lines. A header without lines gives a
  // message and no paper.
  await change(t, 'DELETE FROM bfruInvoiceDetail');
  expect(await paperOf(t, () => t.app.printing.print(invoice))).toBeUndefined();
  expect(t.message()).toBe('InvalidPrintData');
});

test('a draft says what the saved paper will say, but for its number and its code, and leaves nothing', async () => {
  const { t, screen } = await enterWater();
  const draft = await paperOf(t, () => printDraft(t, screen));
  expect(await t.rows('SELECT Id FROM bfruInvoiceHeader')).toEqual([]);
  const invoice = await save(t);
  const saved = await paperOf(t, () => t.app.printing.print(invoice));
  expect(draft).not.toHaveProperty('isOriginal');
  // The saved header is spread first and the fields named after it replace its own, so a
  // difference in another field fails the test. The date, the type and two of its names need only
  // be of the right kind.
  expect(draft!.printData.InvoiceHeader).toEqual([
    {
      ...saved!.printData.InvoiceHeader![0],
      InvoiceNumber: '',
      InvoiceDate: expect.any(Date),
      InvoiceType: expect.any(String),
      InvoiceTypeLan1: 'Cash invoice (draft)',
      InvoiceTypeLan2: expect.any(String),
      InvoiceTypeLan3: expect.any(String),
    },
  ]);
  expect(draft!.printData.EInvoiceQRCode).toMatchObject([{ QRCodeData: '' }]);
  for (const lines of ['InvoiceDetail', 'InvoiceDetailWithBonusLine', 'ReceiptDetail'])
    expect(draft!.printData[lines]).toEqual(saved!.printData[lines]);
});

async function printDraft(t: TestApp, { voucher }: InvoiceController): Promise<void> {
  // The record and the rows must come from the same stamp: printing looks for the rows by the
  // number and type that the record names.
  const stamped = await readStamp(t.app, voucher);
  if (!stamped.ok) throw new Error(stamped.message);
  const { VouNumber, VouTypeCode, VouTypeID } = stamped.stamp.numbers.invoice!;
  const record = { VoucherCode: VouTypeCode, VoucherType: VouTypeID, VoucherNumber: VouNumber };
  await t.app.printing.printDraft(record, (tx) => tx.insertData(voucherRows(voucher, stamped.stamp)));
}

test('each kind of invoice has its paper, and the code of its e-invoice where it is one', async () => {
  const { t } = await enterWater();
  const cash = await save(t);
  const free = { ...cash, VoucherCode: 'FREEINV' };
  const codes = async (): Promise<unknown[]> => {
    // One stored invoice is printed under four records, so the layout number follows the record
    // and not the row. The expected pairs below stand in this order.
    const papers = [cash, { ...cash, IsDeliveryNote: 1 }, free, { ...free, IsDeliveryNote: 1 }];
    const told: unknown[] = [];
    for (const record of papers) {
      const paper = await paperOf(t, () => t.app.printing.print(record));
      told.push([paper!.LayoutDocID, paper!.printData.EInvoiceQRCode![0]!.QRCodeData]);
    }
    return told;
  };
  const computed = '300000000000003 7.34 ';
  expect(await codes()).toEqual([
    [1, computed],
    [58, ''],
    [36, computed],
    [60, computed],
  ]);
  const { VoucherNumber, VoucherType } = cash;
  const eInvoice = { VoucherType, VoucherNumber, CustomerID: 1, IsCompleted: 1, VoucherQrCode: 'AQI=' };
  await t.app.data.transaction((tx) => tx.insertData({ bfruZatcaVoucher: [eInvoice] }));
  // The stored code takes the place of the computed one, but the delivery note of the cash invoice
  // has none either way.
  expect(await codes()).toEqual([
    [1, 'AQI='],
    [58, ''],
    [36, 'AQI='],
    [60, 'AQI='],
  ]);
  // Nor is what one part of the company sells to another.
  await change(t, 'UPDATE bfrdCustomer SET CustomerSalesDirectionID = 3');
  // The e-invoice is still stored, so it is the changed customer that empties the first and third
  // code. The free delivery note keeps its own.
  expect(await codes()).toEqual([
    [1, ''],
    [58, ''],
    [36, ''],
    [60, 'AQI='],
  ]);
});

test('at a counter the paper names who bought', async () => {
  const { t } = await enterWater();
  const invoice = await save(t);
  await change(t, 'UPDATE bfruInvoiceHeader SET POSCustomerID = 4');
  const buyer = {
    POSCustomerID: 4,
    POSCustomerName: 'Sara',
    POSCustomerMobileNo: '0551',
    POSCustomerCustom3: '1',
  };
  await t.app.data.objects.put('POSCustomers', { POSCUS: 'POSCUS', data: [buyer] });
  const paper = await paperOf(t, () => t.app.printing.print(invoice));
  // A 1 in the third custom field is printed as Female, and the mobile number takes the first
  // address line.
  const named = { CustomerNameLan2: 'Sara', CustAddressLan1: '0551', CustAddressLan4: 'Female' };
  expect(paper!.printData).toMatchObject({ InvoiceHeader: [named], EInvoiceQRCode: [named] });
});

test('whoever takes cards has his own receipt on the paper, as far as it can be read', async () => {
  const { t } = await enterWater();
  const invoice = await save(t);
  const payments = async (reply: string) => {
    await change(t, `UPDATE bfruReceiptDetail SET PaymentType = 34, MomknPaymentInfo = '${reply}'`);
    return (await paperOf(t, () => t.app.printing.print(invoice)))!.printData.ReceiptDetail;
  };
  // The reply says 9, but the stored 7.34 wins; what only the reply knows is added.
  expect(await payments('{"tid":"T1","CheckValue":9,"BankName":"ANB"}')).toMatchObject([
    { tid: 'T1', CheckValue: 7.34, BankName: 'ANB' },
  ]);
  // A reply that is no JSON must not stop the print.
  expect(await payments('<html>')).toMatchObject([{ CheckValue: 7.34 }]);
});
