/** What was sold may come back before the company has told of the invoice. */
import {
  type OutstandingLine,
  bfrdOutstandingInvoiceDetail as outstanding,
} from '../../../../data/tables/earlierInvoices.ts';
import type { InvoiceDetail } from '../../../../data/tables/invoices.ts';
import type { CommitStep } from '../saveVoucher.ts';

/**
 * Spread over each sold line, so that its returned quantities and values start at 0.
 */
const NOTHING_BACK = {
  ...{ ReturnItemQty: 0, ReturnItemBonusCustomQty: 0, ReturnItemBonusProQty: 0 },
  ...{ ReturnItemTaxBonusVal: 0, ReturnItemTaxVal: 0, ReturnItemTotalVal: 0 },
};

/**
 * Without invoice lines nothing is inserted.
 */
const keepLines: CommitStep = async (tx, _, { rows, voucher }) => {
  const sold = (rows.bfruInvoiceDetail ?? []) as InvoiceDetail[];
  const { CustomerID } = voucher.terms;
  const lines = sold.map((line) => {
    // The order of the spreads matters: the zeros and the customer come after the line and replace
    // fields of the same name in it.
    const row = { ...line, ...NOTHING_BACK, CustomerID, InvoicePriceDistributed: null };
    // The table's own columns decide what is kept. Fields of the invoice line that the table does
    // not have are dropped, and a column added to the table is looked up in the row by its name.
    const columns = Object.keys(outstanding.columns) as (keyof OutstandingLine)[];
    return Object.fromEntries(columns.map((column) => [column, row[column]]));
  });
  if (lines.length > 0) await tx.insertData({ bfrdOutstandingInvoiceDetail: lines });
};
export default keepLines;
