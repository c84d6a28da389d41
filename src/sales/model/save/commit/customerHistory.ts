/** What is known of the customer as soon as a voucher is saved, before the company has told of it: his next documents rely on that. */
import {
  type OutstandingLine,
  bfrdOutstandingInvoiceDetail as outstanding,
} from '../../../../data/tables/earlierInvoices.ts';
import type { InvoiceDetail } from '../../../../data/tables/invoices.ts';
import type { CommitStep } from '../draft.ts';
import type { DocumentRole } from '../voucherDocuments.ts';

/** The columns of a customer that tell when he had a document last. */
const LAST_DATES: Partial<Record<DocumentRole, string>> = {
  invoice: '_LastInvoiceDate',
  return: '_LastReturnDate',
  order: '_LastOrderDate',
  distribution: '_LastDistributionDate',
  receipt: '_LastReceiptDate',
};

/** When work was last done with him: leaving him asks for what is still due. */
export const dateLastWork: CommitStep = async (tx, _, { voucher, stamp }) => {
  // He has only asked for a price, or been asked what he has sold.
  if (voucher.kind.isPriceQuotation || voucher.kind.isSalesOut) return;
  const all = Object.keys(stamp.numbers) as DocumentRole[];
  const made = all.filter((role) => LAST_DATES[role] && (role !== 'return' || !voucher.kind.isReturnRequest));
  if (made.length === 0) return;
  const dt = Object.fromEntries(made.map((role) => [LAST_DATES[role], stamp.date]));
  await tx.updateData({ bfrdCustomer: [{ pk: { CustomerID: voucher.terms.CustomerID }, dt }] });
};

/** What has come back of a line by now. */
const NOTHING_BACK = {
  ...{ ReturnItemQty: 0, ReturnItemBonusCustomQty: 0, ReturnItemBonusProQty: 0 },
  ...{ ReturnItemTaxBonusVal: 0, ReturnItemTaxVal: 0, ReturnItemTotalVal: 0 },
};

/** What was sold may come back from now on. */
export const keepSoldLines: CommitStep = async (tx, _, { rows, voucher }) => {
  const sold = (rows.bfruInvoiceDetail ?? []) as InvoiceDetail[];
  const { CustomerID } = voucher.terms;
  const lines = sold.map((line) => {
    const row = { ...line, ...NOTHING_BACK, CustomerID, InvoicePriceDistributed: null };
    const columns = Object.keys(outstanding.columns) as (keyof OutstandingLine)[];
    return Object.fromEntries(columns.map((column) => [column, row[column]]));
  });
  if (lines.length > 0) await tx.insertData({ bfrdOutstandingInvoiceDetail: lines });
};
