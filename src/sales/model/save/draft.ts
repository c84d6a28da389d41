/** A voucher as it would be saved, and what works on it: the makers of its rows, and the steps that are taken with them. */
import type { App } from '../../../app.ts';
import type { Choice } from '../../../core/messages/Messages.ts';
import type { DocumentSave } from '../../../core/product/saveDocument.ts';
import type { SaveObject, Transaction } from '../../../data/database/Transaction.ts';
import type { MadeInvoices } from '../../../einvoice/makeInvoices.ts';
import type { Approvals } from '../../../ui/access-card/Approvals.ts';
import type { Voucher } from '../Voucher.ts';
import type { Stamp } from './stamp.ts';

export interface Draft {
  app: App;
  voucher: Voucher;
  /** What the rows rely on: with new data the voucher has others. */
  terms: Voucher['terms'];
  approvals: Approvals;
  stamp: Stamp;
  /** What the tax authority gets of it. They are written together with the rows. */
  eInvoices: MadeInvoices | undefined;
  rows: SaveObject;
  /** Whether he wants it on paper at once, which the last question asks. */
  paper: Choice | undefined;
  /** Saves it, and takes everything back. Whatever would stop it then is told now: before the customer is charged. */
  rehearse(): Promise<boolean>;
}

/** The rows of one of the documents that a voucher can become; nothing where it has no such document. */
export type RowsOf = (voucher: Voucher, stamp: Stamp) => SaveObject | undefined;

/** Something that changes together with the rows. It may wait for its transaction only. */
export type CommitStep = (tx: Transaction, save: DocumentSave, draft: Draft) => Promise<void>;

/** One that also serves vouchers that come along with another document, where nobody is asked. */
export type PlainStep = (
  tx: Transaction,
  save: DocumentSave,
  made: Pick<Draft, 'app' | 'rows' | 'stamp' | 'voucher'>,
) => Promise<void>;
