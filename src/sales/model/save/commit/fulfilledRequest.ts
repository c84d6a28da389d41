/** Goods that were asked to be fetched have been: the customer has one request less. */
import { sql } from '../../../../data/sql.ts';
import type { ReturnHeader } from '../../../../data/tables/returns.ts';
import type { CommitStep } from '../saveVoucher.ts';

const LOWER = sql<never, [customerId: number]>`
  UPDATE bfrdCustomer SET PendingReturnRequestCount = MAX(0, PendingReturnRequestCount - 1) WHERE CustomerID = ?`;

const endRequest: CommitStep = async (tx, _, { rows, voucher }) => {
  const [header] = (rows.bfruReturnHeader ?? []) as ReturnHeader[];
  if (header?.DocumentType && header.DocumentNumber)
    await tx.executeSql(LOWER.text, [voucher.terms.CustomerID]);
};
export default endRequest;
