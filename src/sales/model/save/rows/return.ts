/** What a customer gives back, with the invoice that he had it from, as far as that is known. */
import { salesFor } from '../../earlierSales.ts';
import type { Voucher } from '../../Voucher.ts';
import { headerRow } from '../headerRow.ts';
import { lineRows } from '../lineRows.ts';
import type { RowsOf } from '../rows.ts';

/**
 * Turns the returned goods of a voucher into rows for three tables: one header, its detail lines
 * and their batches. Nothing is built unless the stamp holds a number for the return. Each filled
 * line with a returned quantity goes through lineRows, and the type and number of the return are
 * put on the detail and batch rows, which ties them to their document.
 */
const returnRows: RowsOf = (voucher, stamp) => {
  const vou = stamp.numbers.return;
  if (!vou) return undefined;
  const key = { ReturnType: vou.VouTypeID, ReturnNumber: vou.VouNumber };
  const { invoice } = stamp.numbers;
  const sold = voucher.rfi?.InvoiceHeader;
  const lines = voucher.filled
    .filter((line) => line.ReturnTotalQty > 0)
    .map((line) => {
      const { rows, batches } = lineRows({ voucher, part: 'Return', line, stamp });
      const { IncludedInReturnLimitValidation } = line;
      return {
        rows: rows.map((row) => ({
          ...key,
          ...row,
          IncludedInReturnLimitValidation,
          ReturnProductionDate: null,
        })),
        batches: batches.map((row) => ({ ...key, ...row })),
      };
    });
  // The voucher's own invoice comes first. Without one, the distinct numbers found by invoicesOf
  // are joined with commas, so 17, 18 and 17 give 17,18. No numbers give an empty string, and `||`
  // then lets ReferenceInvoice in.
  return {
    bfruReturnHeader: [
      {
        ...headerRow(voucher, 'Return', 'return', stamp),
        IsDeliveryNote: 0,
        ReturnInvoiceType: sold?.InvoiceType ?? null,
        ReturnInvoiceNumber: sold?.InvoiceNumber ?? (invoicesOf(voucher) || voucher.header.ReferenceInvoice),
        ReturnInvoiceID: sold?.InvoiceID ?? null,
        ReturnInvoiceGuid: sold?.InvoiceGuid ?? null,
        ReturnInvoiceTotalVal: sold?.InvoiceTotalVal ?? null,
        _InvoiceType: invoice?.VouTypeID ?? null,
        _InvoiceNumber: invoice?.VouNumber ?? null,
        DocumentType: null,
        DocumentNumber: null,
      },
    ],
    bfruReturnDetail: lines.flatMap(({ rows }) => rows),
    bfruReturnBatchDetail: lines.flatMap(({ batches }) => batches),
  };
};
export default returnRows;

/** Of several invoices, their numbers. */
const invoicesOf = ({ filled }: Voucher): string =>
  [
    ...new Set(
      filled.flatMap(({ ReturnItemQty, rfmi = [] }) =>
        salesFor(rfmi, ReturnItemQty).map(({ InvoiceNumber }) => InvoiceNumber),
      ),
    ),
  ].join();
