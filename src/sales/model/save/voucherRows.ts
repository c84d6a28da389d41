/** All rows that a voucher is stored as: a pure function of what was entered and of the stamp. */
import type { SaveObject } from '../../../data/database/Transaction.ts';
import type { Voucher } from '../Voucher.ts';
import type { RowsOf } from './draft.ts';
import { creditNoteRows } from './rows/creditNote.ts';
import { distributionRows } from './rows/distributionRows.ts';
import { invoiceRows } from './rows/invoiceRows.ts';
import { orderRows } from './rows/orderRows.ts';
import { promotionRows } from './rows/promotionRows.ts';
import { receiptRows } from './rows/receiptRows.ts';
import { returnRows } from './rows/returnRows.ts';
import { giftAdjustmentRows } from './rows/stockAdjustmentRows.ts';
import { pictureRows } from './rows/voucherPictures.ts';
import type { Stamp } from './stamp.ts';

/**
 * Rows for the same table are joined in the order of this list, so moving an entry can change the
 * order in which they stand in the result.
 */
const documents: readonly RowsOf[] = [
  creditNoteRows,
  distributionRows,
  invoiceRows,
  orderRows,
  pictureRows,
  promotionRows,
  receiptRows,
  returnRows,
  giftAdjustmentRows,
];

/** What the customer signs stands on all papers that the voucher makes. */
const SIGNED = [
  'bfruInvoiceHeader',
  'bfruReturnHeader',
  'bfruReturnRequestHeaderV2',
  'bfruOrderHeader',
  'bfruReceiptHeader',
];

export function voucherRows(voucher: Voucher, stamp: Stamp): SaveObject {
  const { signature } = voucher.header;
  // Without a signature this stays falsy, and spreading it below adds no columns.
  const signed = signature && {
    DigitalSignature: signature.signatureData,
    DigitalSignatureCode: signature.signatureNote,
  };
  const all: SaveObject = {};
  for (const rowsOf of documents) {
    // A function that has nothing to store for this voucher may return nothing; the empty object
    // then skips it.
    for (const [table, own] of Object.entries(rowsOf(voucher, stamp) ?? {})) {
      // The signature is spread last, so it replaces values that a row already has in these two
      // columns. Signed rows are copies; those of other tables pass through as they are.
      const complete = SIGNED.includes(table) ? own.map((row) => ({ ...row, ...signed })) : own;
      // Appends instead of assigning, since several functions may fill one table: two rows from
      // one and one from a later one make three.
      all[table] = [...(all[table] ?? []), ...complete];
    }
  }
  return all;
}
