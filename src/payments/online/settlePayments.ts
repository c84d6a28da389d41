/** Money that was taken by a terminal, and of which no document tells: the app was killed, or the document was given up. */
import type { App } from '../../app.ts';
import { messages } from '../../base/texts.ts';
import { askAbout } from './askAbout.ts';
import { openAttempts, Status } from './attempts.ts';
import { keepAsAdvance } from './keepAsAdvance.ts';

messages({
  PaymentWasNotMade: [
    '{0} on receipt {1} was not paid after all',
    'لم يُدفع مبلغ {0} في سند القبض {1}',
    "Les {0} du reçu {1} n'ont finalement pas été payés",
  ],
  'PaymentWasNotMade.more': [
    'The terminal took no money. Collect it from the customer, and tell the company.',
    'لم يستلم جهاز الدفع أي مبلغ. حصّله من العميل وأبلغ الشركة.',
    "Le terminal n'a rien encaissé. Encaissez-les auprès du client et prévenez l'entreprise.",
  ],
});

/** With 0, of all customers. What nobody can tell now is asked again another time. */
export async function settlePayments(app: App, customerId: number): Promise<void> {
  for (const attempt of await openAttempts(app, customerId)) {
    const known = await app.core.busy('Loading', () => askAbout(app, attempt));
    const { PaymentTransactionStatusID: status } = known;
    const isPaid = status === Status.approved;
    if (isPaid && !attempt._IsSettled) await keepAsAdvance(app, known);
    if (isPaid || status === Status.requested || !attempt._IsSettled) continue;
    await app.core.showMessage('PaymentWasNotMade', [
      app.utils.moneyText(attempt.PaymentVal),
      attempt.VoucherNumber,
    ]);
  }
}
