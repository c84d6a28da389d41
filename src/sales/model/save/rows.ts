/**
 * The rows of a voucher: a pure function of what was entered and of the stamp. Each kind of document has a file in `rows/`, which
 * answers nothing where the voucher has no such document.
 */
import type { SaveObject } from '../../../data/database/Transaction.ts';
import type { Voucher } from '../Voucher.ts';
import type { Stamp } from './stamp.ts';

export type RowsOf = (voucher: Voucher, stamp: Stamp) => SaveObject | undefined;

const documents = import.meta.glob<{ default: RowsOf }>('./rows/*.ts', { eager: true });

/** What the customer signs stands on all papers that the voucher makes. */
const SIGNED = [
  'bfruInvoiceHeader',
  'bfruReturnHeader',
  'bfruReturnRequestHeaderV2',
  'bfruOrderHeader',
  'bfruReceiptHeader',
];

export function rowsOf(voucher: Voucher, stamp: Stamp): SaveObject {
  const { signature } = voucher.header;
  const signed = signature && {
    DigitalSignature: signature.signatureData,
    DigitalSignatureCode: signature.signatureNote,
  };
  const all: SaveObject = {};
  for (const { default: rows } of Object.values(documents)) {
    for (const [table, own] of Object.entries(rows(voucher, stamp) ?? {})) {
      const complete = SIGNED.includes(table) ? own.map((row) => ({ ...row, ...signed })) : own;
      all[table] = [...(all[table] ?? []), ...complete];
    }
  }
  return all;
}
