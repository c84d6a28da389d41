import type { SaveObject } from '../../../../data/database/Transaction.ts';
import type { Voucher } from '../../Voucher.ts';
import type { RowsOf } from '../draft.ts';
import { headerRow } from '../headerRow.ts';
import { invoiceOf, lineRows } from '../lineRows.ts';
import type { Stamp } from '../stamp.ts';

/** What a customer gives back, or asks to give back, with the invoice that he had it from, as far as that is known. */

/** Nobody asks with which invoice they were sold, or nobody knows. */
const NO_INVOICE = { InvoiceID: null, InvoiceType: 0, InvoiceNumber: '', InvoiceDate: null };

export const returnRows: RowsOf = (voucher, stamp): SaveObject | undefined => {
  const vou = stamp.numbers.return;
  if (!vou) return undefined;
  const { isReturnRequest } = voucher.kind;
  const name = isReturnRequest ? 'ReturnRequest' : 'Return';
  const key = { [`${name}Type`]: vou.VouTypeID, [`${name}Number`]: vou.VouNumber };
  const sold = voucher.rfi?.InvoiceHeader;
  const lines = voucher.filled
    .filter((line) => line.ReturnTotalQty > 0)
    .map((line) => {
      const { rows, batches } = lineRows({ voucher, part: 'Return', line, stamp, name });
      const { IncludedInReturnLimitValidation } = line;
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
  const rows = lines.flatMap((line) => line.rows);
  const batches = lines.flatMap((line) => line.batches);
  const header = { ...headerRow(voucher, 'Return', 'return', stamp, name), ...soldWith(voucher) };
  if (isReturnRequest) {
    return {
      bfruReturnRequestHeaderV2: [header],
      bfruReturnRequestDetailV2: rows,
      bfruReturnRequestBatchDetailV2: batches,
    };
  }
  return {
    bfruReturnHeader: [{ ...header, ...besides(voucher, stamp) }],
    bfruReturnDetail: rows,
    bfruReturnBatchDetail: batches,
  };
};

const besides = (
  { header: { fetchedRequest } }: Voucher,
  { isDeliveryNote, numbers: { invoice } }: Stamp,
) => ({
  IsDeliveryNote: isDeliveryNote ? 1 : 0,
  _InvoiceType: invoice?.VouTypeID ?? null,
  _InvoiceNumber: invoice?.VouNumber ?? null,
  DocumentType: fetchedRequest?.type ?? null,
  DocumentNumber: fetchedRequest?.number ?? null,
});

function soldWith(voucher: Voucher) {
  const sold = voucher.rfi?.InvoiceHeader;
  return {
    ReturnInvoiceType: sold?.InvoiceType ?? null,
    ReturnInvoiceNumber: sold?.InvoiceNumber ?? (invoicesOf(voucher) || voucher.header.ReferenceInvoice),
    ReturnInvoiceID: sold?.InvoiceID || null,
    ReturnInvoiceGuid: sold?.InvoiceGuid ?? null,
    ReturnInvoiceTotalVal: sold?.InvoiceTotalVal ?? null,
  };
}

/** Of several invoices, their numbers. */
const invoicesOf = ({ filled }: Voucher): string =>
  [...new Set(filled.flatMap(({ Return }) => Return.sales.map(({ InvoiceNumber }) => InvoiceNumber)))].join();
