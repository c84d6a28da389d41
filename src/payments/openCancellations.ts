/**
 * The vouchers of which the company was asked whether they can be cancelled, and has not answered yet. Each counts here until it has. But nothing
 * new can be made of it: it may be gone in a moment, as the company sees it is gone already.
 */
import { messages } from '../base/translations.ts';
import type { DocumentName } from '../core/product/posting.ts';
import type { DocumentSave } from '../core/product/saveDocument.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import type { Held } from '../ui/access-card/Approvals.ts';

const ASKED = 'CancellationsAsked';

type Settings = { getSetting(key: string): string | undefined };

interface AskedVoucher extends DocumentName {
  /** What was saved together with it goes with it. */
  documents: readonly DocumentName[];
  /** Who has allowed it, and why: saved with its end. */
  approvals: Held;
}

export const askedToCancel = (from: Settings): AskedVoucher[] => JSON.parse(from.getSetting(ASKED) || '[]');

const isSame =
  (one: DocumentName) =>
  (other: DocumentName): boolean =>
    one.VouNumber === other.VouNumber && one.VouTypeID === other.VouTypeID;

/** What was allowed for a cancellation that the company has not answered. Nobody allows it twice. */
export const allowedFor = (from: Settings, voucher: DocumentName): Held =>
  askedToCancel(from).find(isSame(voucher))?.approvals ?? [];

/** Said before the company is asked. */
export function noteAsked(
  tx: Transaction,
  voucher: DocumentName,
  sale: readonly DocumentName[],
  approvals: Held,
): void {
  endAsked(tx, voucher);
  const named = ({ VouNumber, VouTypeID }: DocumentName) => ({ VouTypeID, VouNumber });
  const asked: AskedVoucher = { ...named(voucher), documents: sale.map(named), approvals };
  tx.setSetting(ASKED, JSON.stringify([...askedToCancel(tx), asked]));
}

/** It has answered. */
export function endAsked(tx: Transaction, voucher: DocumentName): void {
  const isOne = isSame(voucher);
  const others = askedToCancel(tx).filter((one) => !isOne(one));
  tx.setSetting(ASKED, others.length > 0 ? JSON.stringify(others) : null);
}

/** Whether nobody knows if it still counts. */
export const isBeingCancelled = (from: Settings, voucher: DocumentName): boolean =>
  askedToCancel(from).some(({ documents }) => documents.some(isSame(voucher)));

const CANCELLED = sql<DocumentName, [type: number, number: string]>`
  SELECT InvoiceType AS VouTypeID, InvoiceNumber AS VouNumber FROM bfruInvoiceHeader
    WHERE InvoiceType = ?1 AND InvoiceNumber = ?2 AND InvoiceStatusID <> 'A'
  UNION ALL SELECT ReturnType, ReturnNumber FROM bfruReturnHeader
    WHERE ReturnType = ?1 AND ReturnNumber = ?2 AND ReturnStatusID <> 'A'`;

/** Ends the save of what is made of vouchers that do not count any more, or may not. */
export async function refuseCancelled(
  tx: Transaction,
  save: DocumentSave,
  vouchers: readonly DocumentName[],
): Promise<void> {
  const asked = askedToCancel(tx).flatMap(({ documents }) => documents);
  for (const voucher of vouchers) {
    const { VouNumber, VouTypeID } = voucher;
    if (asked.some(isSame(voucher))) save.refuse('CancellationUnanswered', VouNumber);
    if (await tx.getRecord(CANCELLED, VouTypeID, VouNumber)) save.refuse('CanceldVouchre', VouNumber);
  }
}

messages({
  CanceldVouchre: ['{0} is cancelled', '{0} ملغى', '{0} est annulé'],
  CancellationUnanswered: [
    'The company has not answered whether {0} is cancelled',
    'لم يصل رد الشركة بشأن إلغاء {0}',
    "L'entreprise n'a pas répondu sur l'annulation de {0}",
  ],
  'CancellationUnanswered.more': [
    'It is asked again with the next synchronisation.',
    'سيُعاد السؤال مع المزامنة التالية.',
    'La question sera reposée à la prochaine synchronisation.',
  ],
});
