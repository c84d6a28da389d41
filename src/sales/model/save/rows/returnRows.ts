/** What a customer gives back, or asks to give back, with the invoice that he had it from, as far as that is known. */
import type { SaveObject } from '../../../../data/database/Transaction.ts';
import type { Voucher } from '../../Voucher.ts';
import type { RowsOf } from '../draft.ts';
import type { Stamp } from '../stamp.ts';
import { headerRow, invoiceOf, lineRows } from './documentRows.ts';

/**
 * Builds the rows of a return or of a return request, as the voucher's kind says; the two go to
 * different tables under different key columns. Both get their lines and batches from
 * returnedLines and the original invoice from soldWith, and both name the invoice made in the same
 * save, if there is one. Without a return number in the stamp there are no rows.
 */
export const returnRows: RowsOf = (voucher, stamp): SaveObject | undefined => {
  const vou = stamp.numbers.return;
  if (!vou) return undefined;
  const { invoice } = stamp.numbers;
  const beside = { _InvoiceType: invoice?.VouTypeID ?? null, _InvoiceNumber: invoice?.VouNumber ?? null };
  if (voucher.kind.isReturnRequest) {
    const key = { ReturnRequestType: vou.VouTypeID, ReturnRequestNumber: vou.VouNumber };
    const { rows, batches } = returnedLines(voucher, stamp, 'ReturnRequest', key);
    return {
      bfruReturnRequestHeaderV2: [
        { ...headerRow(voucher, 'Return', stamp, 'ReturnRequest'), ...soldWith(voucher), ...beside },
      ],
      bfruReturnRequestDetailV2: rows,
      bfruReturnRequestBatchDetailV2: batches,
    };
  }
  const key = { ReturnType: vou.VouTypeID, ReturnNumber: vou.VouNumber };
  const { rows, batches } = returnedLines(voucher, stamp, 'Return', key);
  const { fetchedRequest } = voucher.header;
  return {
    bfruReturnHeader: [
      {
        ...headerRow(voucher, 'Return', stamp),
        ...soldWith(voucher),
        IsDeliveryNote: stamp.isDeliveryNote ? 1 : 0,
        ...beside,
        DocumentType: fetchedRequest?.type ?? null,
        DocumentNumber: fetchedRequest?.number ?? null,
      },
    ],
    bfruReturnDetail: rows,
    bfruReturnBatchDetail: batches,
  };
};

/** Nobody asks with which invoice they were sold, or nobody knows. */
const NO_INVOICE = { InvoiceID: null, InvoiceType: 0, InvoiceNumber: '', InvoiceDate: null };

/**
 * The key and the invoice columns are spread before each row, so a column that lineRows delivers
 * itself wins over them. The limit flag and the production date come after the row and replace
 * what it holds.
 */
function returnedLines(
  voucher: Voucher,
  stamp: Stamp,
  document: 'Return' | 'ReturnRequest',
  key: object,
): { rows: object[]; batches: object[] } {
  const sold = voucher.rfi?.InvoiceHeader;
  const lines = voucher.filled
    .filter((line) => line.ReturnTotalQty > 0)
    .map((line) => {
      const { rows, batches } = lineRows({ voucher, part: 'Return', line, stamp, document });
      const { IncludedInReturnLimitValidation } = line;
      // Production dates by item state, taken only from places without a batch. If state 1 has a
      // place with BatchID 0 and state 2 only one with BatchID 7, rows of state 1 get the date and
      // rows of state 2 get null.
      const madeOn = new Map(
        line.Return.places
          .filter(({ BatchID }) => BatchID === 0)
          .map(({ ItemStatusID, ProductionDate }) => [ItemStatusID, ProductionDate]),
      );
      return {
        rows: rows.map((row) => ({
          ...key,
          ...(sold ? invoiceOf(sold) : NO_INVOICE),
          ...row,
          IncludedInReturnLimitValidation,
          ReturnProductionDate: madeOn.get(row.ItemStatusID) ?? null,
        })),
        batches: batches.map((row) => ({ ...key, ...row })),
      };
    });
  return { rows: lines.flatMap(({ rows }) => rows), batches: lines.flatMap(({ batches }) => batches) };
}

/** The invoice that the goods come back from, as far as it is known. */
export function soldWith(voucher: Voucher) {
  const sold = voucher.rfi?.InvoiceHeader;
  // `||` turns an InvoiceID of 0 into null as well, while `??` keeps a type or total of 0 as it
  // is.
  return {
    ReturnInvoiceType: sold?.InvoiceType ?? null,
    ReturnInvoiceNumber: invoicesOfReturn(voucher),
    ReturnInvoiceID: sold?.InvoiceID || null,
    ReturnInvoiceGuid: sold?.InvoiceGuid ?? null,
    ReturnInvoiceTotalVal: sold?.InvoiceTotalVal ?? null,
  };
}

/** The number of the invoice that the goods come back from; of several invoices, all of them. */
export function invoicesOfReturn({ filled, header, rfi }: Voucher): string | null {
  if (rfi) return rfi.InvoiceHeader.InvoiceNumber;
  const numbers = filled.flatMap(({ Return }) => Return.sales.map(({ InvoiceNumber }) => InvoiceNumber));
  // The set drops repeats and keeps the order of first appearance: A, B, A becomes A,B. Without
  // any sales the join is empty, and the reference in the header is used instead.
  return [...new Set(numbers)].join() || header.ReferenceInvoice;
}
