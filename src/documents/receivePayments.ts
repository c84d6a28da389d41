/** What payments change that a document tells of, whatever they are for. */
import type { App } from '../app.ts';
import { messages } from '../base/translations.ts';
import { moneyInHand, type ReceivedPayment } from '../core/product/heldMoney.ts';
import { type noteSource, overspent, spentNotes } from '../core/product/money.ts';
import type { DocumentName } from '../core/product/posting.ts';
import type { DocumentSave } from '../core/product/saveDocument.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import type { Payment } from '../ui/payment/paymentOf.ts';
import '../ui/payment/texts.ts';

messages({
  PaymentIsSpent: [
    'This payment belongs to another document already',
    'هذه الدفعة مسجلة في مستند آخر',
    'Ce paiement appartient déjà à un autre document',
  ],
  'PaymentIsSpent.more': [
    'Tap it on the payment page to take it off there. What the customer has paid in advance he can pay with.',
    'اضغط عليها في صفحة الدفع لإزالتها. ويمكن للعميل الدفع مما دفعه مقدمًا.',
    "Touchez-le sur la page de paiement pour l'enlever. Le client peut payer avec ses acomptes.",
  ],
});

const NOTES = sql<DocumentName, [numbers: string]>`
  SELECT AdvanceNoteType AS VouTypeID, AdvanceNoteNumber AS VouNumber FROM bfrdAdvanceNote
  WHERE AdvanceNoteNumber IN (SELECT value FROM json_each(?))`;

interface Received {
  receipt: DocumentName;
  CustomerID: number;
  /** As they are stored; what is paid out stands below 0. */
  rows: readonly ReceivedPayment[];
  payment: Payment;
  /** Where the company reads of them; on a receipt unless said otherwise. */
  sourceOf?: typeof noteSource;
}

export async function receivePayments(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  { CustomerID, payment, receipt, rows, sourceOf }: Received,
): Promise<void> {
  const spent = spentNotes(receipt, CustomerID, rows);
  await save.post([...moneyInHand(save.date, receipt, rows, sourceOf), ...spent]);
  // Another document may have spent it meanwhile.
  if (await overspent(tx, spent)) save.refuse('ExceedCustomerBalance');
  // What a cancelled document has left over goes with it.
  const notes = JSON.stringify(spent.map(({ key }) => key.AdvanceNoteNumber));
  await app.sales.refuseCancelled(tx, save, await tx.getData(NOTES, notes));
  for (const { attempt } of payment.lines) {
    // From now on nobody looks for money that a terminal has taken.
    if (attempt && !(await app.sales.spendPayment(tx, attempt, receipt))) save.refuse('PaymentIsSpent');
  }
}
