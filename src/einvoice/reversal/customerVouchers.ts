/** What a customer has bought and given back on this device, and which of it is reversed. */
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { OwnerVou } from '../../data/tables/vouchers.ts';

export interface ListedVoucher extends Pick<OwnerVou, `VouTypeNameLan${1 | 2 | 3 | 4}`> {
  VoucherCode: string;
  VoucherType: number;
  VoucherNumber: string;
  VoucherDate: string;
  /** "A" counts, "C" is cancelled, "D" deleted. */
  VoucherStatusID: string;
  IsDeliveryNote: 0 | 1;
  LineOfBusinessID: number | null;
  VoucherQtyPriceVal: number;
  VoucherTotalDiscountVal: number;
  VoucherTaxVal: number;
  VoucherTotalVal: number;
  /** Of goods that came back: the invoice that they were sold with. */
  InvNumber: string | null;
  IsReversed: 0 | 1;
  /** The document that an invoice reverses, or by which a return is reversed. */
  otherNumber: string | null;
}

const columnsOf = (
  kind: 'Invoice' | 'Return',
): string => `${kind}Type AS VoucherType, ${kind}Number AS VoucherNumber,
  ${kind}Date AS VoucherDate, ${kind}StatusID AS VoucherStatusID, IsDeliveryNote, LineOfBusinessID, ${kind}QtyPriceVal AS VoucherQtyPriceVal,
  ${kind}TotalDiscountVal AS VoucherTotalDiscountVal, ${kind}TaxVal AS VoucherTaxVal, ${kind}TotalVal AS VoucherTotalVal`;

/** An invoice that was cancelled reverses nothing. */
const REVERSAL = `FROM bfruReversalVoucher r JOIN bfruInvoiceHeader i
  ON i.InvoiceType = r.InvoiceType AND i.InvoiceNumber = r.InvoiceNumber AND i.InvoiceStatusID = 'A'`;

const VOUCHERS = sql<ListedVoucher, [customerId: number]>`
  SELECT v.*, o.VouTypeCode AS VoucherCode, o.VouTypeNameLan1, o.VouTypeNameLan2, o.VouTypeNameLan3, o.VouTypeNameLan4 FROM (
    SELECT ${columnsOf('Invoice')}, NULL AS InvNumber, 0 AS IsReversed,
      (SELECT r.VoucherNumber FROM bfruReversalVoucher r
        WHERE r.InvoiceType = h.InvoiceType AND r.InvoiceNumber = h.InvoiceNumber) AS otherNumber
    FROM bfruInvoiceHeader h WHERE CustomerID = ?1
    UNION ALL
    SELECT ${columnsOf('Return')}, ReturnInvoiceNumber, reversal IS NOT NULL, reversal FROM (
      SELECT *, (SELECT r.InvoiceNumber ${REVERSAL}
        WHERE r.VoucherType = ReturnType AND r.VoucherNumber = ReturnNumber) AS reversal
      FROM bfruReturnHeader WHERE CustomerID = ?1)
  ) v JOIN bfrdOwnerVou o ON o.VouTypeID = v.VoucherType
  ORDER BY VoucherDate DESC, VoucherNumber DESC`;

export const readVouchers = (tx: Transaction, customerId: number): Promise<ListedVoucher[]> =>
  tx.getData(VOUCHERS, customerId);

const REVERSED = sql<{ InvoiceNumber: string }, [type: number, number: string]>`
  SELECT r.InvoiceNumber ${REVERSAL} WHERE r.VoucherType = ? AND r.VoucherNumber = ?`;

/** Somebody may have tapped twice. */
export const isReversed = async (
  tx: Transaction,
  { VoucherNumber, VoucherType }: Pick<ListedVoucher, 'VoucherNumber' | 'VoucherType'>,
): Promise<boolean> => (await tx.getRecord(REVERSED, VoucherType, VoucherNumber)) !== undefined;
