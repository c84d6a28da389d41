/**
 * E-invoices that the tax authority has not taken. The company may have cancelled such a voucher in the meantime, of
 * which the device learns here.
 */
import type { App } from '../app.ts';
import { forgetCancelled } from '../core/product/ledger.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';

export interface RejectedVoucher {
  VoucherType: 'Invoice' | 'Return';
  VoucherTypeID: number;
  VoucherNumber: string;
  CustomerID: number;
}

/** Refused ones only: those that still wait for an answer may yet be taken. */
const REJECTED = sql<RejectedVoucher, [customerId: number]>`
  SELECT 'Invoice' AS VoucherType, v.VoucherType AS VoucherTypeID, v.VoucherNumber, v.CustomerID
  FROM bfruZatcaVoucher v
  JOIN bfruInvoiceHeader ON InvoiceType = v.VoucherType AND InvoiceNumber = v.VoucherNumber AND InvoiceStatusID <> 'C'
  WHERE ?1 IN (0, v.CustomerID) AND v.IsCompleted = 0 AND coalesce(v.ZatcaStatusID, 3) = 3
  UNION ALL
  SELECT 'Return', v.VoucherType, v.VoucherNumber, v.CustomerID
  FROM bfruZatcaVoucher v
  JOIN bfruReturnHeader ON ReturnType = v.VoucherType AND ReturnNumber = v.VoucherNumber AND ReturnStatusID <> 'C'
  WHERE ?1 IN (0, v.CustomerID) AND v.IsCompleted = 0 AND coalesce(v.ZatcaStatusID, 3) = 3`;

/** The refused e-invoices of a customer that are not cancelled; with 0, those of all customers. */
export const rejectedVouchers = (tx: Transaction, customerId: number) => tx.getData(REJECTED, customerId);

/** The receipts for a voucher. */
const RECEIPTS = sql<{ VouTypeID: number; VouNumber: string }, [type: number, number: string]>`
  SELECT ReceiptType AS VouTypeID, ReceiptNumber AS VouNumber FROM bfruReceiptHeader
  WHERE DocumentType = ? AND DocumentNumber = ?`;

/** The states of vouchers that the company has cancelled or deleted. */
const CANCELLED = ['C', 'D'];

/**
 * Asks the company about each of them. Ends early when it cannot be reached: the vouchers left stay as they are.
 */
export async function checkVoucherStatus(app: App, vouchers: readonly RejectedVoucher[]): Promise<void> {
  const { data, sync } = app;
  for (const voucher of vouchers) {
    const fields = {
      voucherNumber: voucher.VoucherNumber,
      voucherType: voucher.VoucherType === 'Invoice' ? 1 : 2,
    };
    const outcome = await sync.request<{ data: { VoucherStatusID: string }[] }>('GetVoucherStatus', fields, {
      standard: ['dbVersion', 'companyId', 'ownerId'],
    });
    if (!outcome.ok && outcome.reason !== 'refused') return;
    const status = outcome.ok ? outcome.reply.data?.[0]?.VoucherStatusID : undefined;
    if (CANCELLED.includes(status ?? '')) await data.transaction((tx) => markCancelled(app, tx, voucher));
  }
}

async function markCancelled({ promotion }: App, tx: Transaction, voucher: RejectedVoucher): Promise<void> {
  const { VoucherType, VoucherTypeID: type, VoucherNumber: number } = voucher;
  await tx.updateData({
    ...(VoucherType === 'Invoice'
      ? {
          bfruInvoiceHeader: [
            { pk: { InvoiceType: type, InvoiceNumber: number }, dt: { InvoiceStatusID: 'C' } },
          ],
        }
      : {
          bfruReturnHeader: [{ pk: { ReturnType: type, ReturnNumber: number }, dt: { ReturnStatusID: 'C' } }],
        }),
    bfruReceiptHeader: [{ pk: { DocumentType: type, DocumentNumber: number }, dt: { ReceiptStatusID: 'C' } }],
    bfruZatcaVoucher: [{ pk: { VoucherType: type, VoucherNumber: number }, dt: { IsCompleted: 1 } }],
  });
  // The customer may get the discount elsewhere.
  await tx.deleteData({
    bfruCustomerDiscountTransaction: {
      DocumentTypeID: type,
      DocumentNumber: number,
      CustomerID: voucher.CustomerID,
    },
  });
  const receipts = await tx.getData(RECEIPTS, type, number);
  await forgetCancelled(tx, [{ VouTypeID: type, VouNumber: number }, ...receipts]);
  await promotion.withdrawPromotions(tx, type, number);
}
