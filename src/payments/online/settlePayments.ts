/** Money that was taken by a terminal, and of which no document tells: the app was killed, or the document was given up. */
import type { App } from '../../app.ts';
import { messages } from '../../base/translations.ts';
import type { PaymentAttempt } from '../../data/tables/onlinePayments.ts';
import { askAbout } from './askAbout.ts';
import { attemptOf, isAwaited, openAttempts, Status } from './attempts.ts';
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

/** Of documents that are nowhere any more; with 0, of all customers. What nobody can tell now is asked again another time. */
export async function settlePayments(app: App, customerId: number): Promise<void> {
  for (const attempt of await openAttempts(app, customerId))
    if (!isAwaited(app, attempt)) await settle(app, await askAbout(app, attempt), attempt);
}

/** Its document wants the money no more. */
export async function giveUpPayment(app: App, id: string): Promise<void> {
  const attempt = await attemptOf(app, id);
  if (attempt) await settle(app, await app.core.busy('Loading', () => askAbout(app, attempt)), attempt);
}

async function settle(app: App, known: PaymentAttempt, before: PaymentAttempt): Promise<void> {
  const { PaymentTransactionStatusID: status } = known;
  if (status === Status.approved && !before._IsSettled) return keepAsAdvance(app, known);
  // A document tells of money that was never taken.
  if (status <= Status.approved || !before._IsSettled) return;
  await app.core.showMessage('PaymentWasNotMade', [
    app.utils.moneyText(before.PaymentVal),
    before.VoucherNumber,
  ]);
}
