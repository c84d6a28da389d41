import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import type { Department } from '../data/tables/booklets.ts';

export interface RejectedVoucher {
  VoucherType: 'Invoice' | 'Return';
  VoucherTypeID: number;
  VoucherNumber: string;
  CustomerID: number;
}

/** Those that still wait for an answer may yet be taken. */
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

/** E-invoices that the tax authority has not taken, without those that are cancelled. With 0, those of all customers. */
export const rejectedVouchers = (tx: Transaction, customerId: number) => tx.getData(REJECTED, customerId);

export const DEPARTMENT = sql<Department>`SELECT * FROM bfrdDepartment ORDER BY Id LIMIT 1`;
