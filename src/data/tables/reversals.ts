/** Invoices by which goods that had come back go to their customer again. */
import { dateTime, int, type Row, table, text } from './table.ts';

export const bfruReversalVoucher = table(
  'bfruReversalVoucher',
  {
    /** The invoice that was made for it. */
    InvoiceType: int,
    InvoiceNumber: text,
    /** What it reverses. */
    VoucherType: int,
    VoucherNumber: text,
    CustomerID: int,
    HHUserID: int,
    ReversalDate: dateTime,
  },
  ['InvoiceType', 'InvoiceNumber'],
  { isEntered: false },
);
export type ReversalVoucher = Row<typeof bfruReversalVoucher>;
