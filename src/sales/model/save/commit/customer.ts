/** The customer remembers when work was last done with him: leaving him asks for what is still due. */
import type { DocumentRole } from '../documents.ts';
import type { CommitStep } from '../saveVoucher.ts';

const dates: Partial<Record<DocumentRole, string>> = {
  invoice: '_LastInvoiceDate',
  return: '_LastReturnDate',
  order: '_LastOrderDate',
  distribution: '_LastDistributionDate',
  receipt: '_LastReceiptDate',
};

const stampCustomer: CommitStep = async (tx, _, { voucher, stamp }) => {
  // He has only asked for a price, or been asked what he has sold.
  if (voucher.kind.isPriceQuotation || voucher.kind.isSalesOut) return;
  const all = Object.keys(stamp.numbers) as DocumentRole[];
  const made = all.filter((role) => dates[role] && (role !== 'return' || !voucher.kind.isReturnRequest));
  if (made.length === 0) return;
  const dt = Object.fromEntries(made.map((role) => [dates[role], stamp.date]));
  await tx.updateData({ bfrdCustomer: [{ pk: { CustomerID: voucher.terms.CustomerID }, dt }] });
};
export default stampCustomer;
