/*
 * Checks refused e-invoices against scripted answers of the company: the seeded vouchers are read,
 * asked about in turn, and read again to see which are left.
 */
import { expect, test } from 'vitest';
import { startRules } from '../core/product/testRules.ts';
import { PromotionController } from '../sales/promotions/PromotionController.ts';
import { SalesController } from './SalesController.ts';

const CUSTOMER = 7;
const CASH_INVOICE = 4;
const RETURN = 10;

/**
 * No `ZatcaStatusID` is given; the query counts a missing one as 3, which is refused.
 */
const voucher = (VoucherType: number, VoucherNumber: string, IsCompleted = 0) => ({
  VoucherType,
  VoucherNumber,
  CustomerID: CUSTOMER,
  IsCompleted,
});
const invoice = (InvoiceNumber: string, InvoiceStatusID: string) => ({
  InvoiceType: CASH_INVOICE,
  InvoiceNumber,
  InvoiceStatusID,
});

test('what the company has cancelled is cancelled here too, as far as it can be asked', async () => {
  const app = await startRules({
    bfruZatcaVoucher: [
      voucher(CASH_INVOICE, 'A'),
      voucher(CASH_INVOICE, 'B'),
      voucher(CASH_INVOICE, 'taken', 1),
      voucher(CASH_INVOICE, 'cancelled'),
      voucher(RETURN, 'A'),
    ],
    bfruInvoiceHeader: [
      invoice('A', 'A'),
      invoice('B', 'A'),
      invoice('taken', 'A'),
      invoice('cancelled', 'C'),
    ],
    bfruReturnHeader: [{ ReturnType: RETURN, ReturnNumber: 'A', ReturnStatusID: 'A' }],
  });
  // Used up in the order of asking: invoice A is deleted there, invoice B stands, and for return A
  // there is no connection.
  const replies = [
    { ok: true, reply: { data: [{ VoucherStatusID: 'D' }] } },
    { ok: true, reply: { data: [{ VoucherStatusID: 'A' }] } },
    { ok: false, reason: 'noConnection' },
  ];
  const asked: unknown[] = [];
  const request = async (_: string, fields: object) => {
    asked.push(Object.values(fields));
    return replies.shift();
  };
  Object.assign(app, { sync: { request }, promotion: new PromotionController(app) });
  const sales = new SalesController(app);
  const rejected = () => app.data.transaction((tx) => sales.getPendingZatcaRejectedVouchers(tx, CUSTOMER));

  await sales.checkVoucherStatus(await rejected());
  // The completed voucher and the one with state C are not asked about. The second value is 1 for
  // invoices and 2 for returns, not the type 4 or 10 of the tables.
  expect(asked).toEqual([
    ['A', 1],
    ['B', 1],
    ['A', 2],
  ]);
  // Only a clear answer removes a voucher, so return A stays.
  expect((await rejected()).map(({ VoucherType, VoucherNumber }) => VoucherType + VoucherNumber)).toEqual([
    'InvoiceB',
    'ReturnA',
  ]);
});
