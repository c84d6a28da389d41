/**
 * Takes money by a terminal or a gateway, once. The attempt is written down before anybody is asked, so it outlives a killed app.
 * While nobody knows what came of an attempt, the terminal is asked about it before it is asked for money again.
 */
import type { App } from '../../app.ts';
import { messages } from '../../base/texts.ts';
import type { PaymentAttempt } from '../../data/tables/onlinePayments.ts';
import { askAbout } from './askAbout.ts';
import { beginAttempt, changeAttempt, noteAnswer, openAttempts, Status } from './attempts.ts';
import { keepAsAdvance } from './keepAsAdvance.ts';
import { type Charge, getPaymentParameters, isRegistered, openService, services } from './services.ts';

messages({
  PaymentIsUnknown: [
    'Nobody knows yet whether {0} was paid',
    'لم يتأكد بعد دفع مبلغ {0}',
    'On ne sait pas encore si {0} a été payé',
  ],
  'PaymentIsUnknown.more': [
    'Try again in a moment. The customer is not charged twice.',
    'حاول مرة أخرى بعد لحظات. لن يُخصم المبلغ من العميل مرتين.',
    'Réessayez dans un instant. Le client ne sera pas débité deux fois.',
  ],
});

export interface PaymentTaken {
  /** The attempt, which the document names as it is saved. */
  id: string;
  /** What the terminal has answered; null where it has not, and the company wants the document all the same. */
  reply: string | null;
}

/** Nothing when no money was taken, or nobody knows: the user has been told. */
export async function takePayment(app: App, charge: Charge): Promise<PaymentTaken | undefined> {
  const { core, data, utils } = app;
  for (const earlier of await openAttempts(app, charge.CustomerID)) {
    if (earlier._IsSettled || earlier.PaymentType !== charge.PaymentType) continue;
    const known = await core.busy('Loading', () => askAbout(app, earlier));
    if (known.PaymentTransactionStatusID === Status.requested)
      return void (await core.showMessage('PaymentIsUnknown', [utils.moneyText(earlier.PaymentVal)]));
    if (known.PaymentTransactionStatusID !== Status.approved) continue;
    if (known.PaymentVal === charge.paymentAmount) return takenBy(known);
    // He has paid for what the document was then. He can spend it on what it is now.
    return void (await keepAsAdvance(app, known));
  }
  const service = services[charge.PaymentType]!;
  const parameters = await data.transaction((tx) => getPaymentParameters(tx, charge.PaymentType));
  if (!isRegistered(service, parameters)) return void (await core.showMessage(service.unregistered!));
  const attempt = await beginAttempt(app, charge);
  const { VoucherPaymentTransactionID: id } = attempt;
  const taken = await openService(app, charge, parameters, id, (confirmation) =>
    data.transaction((tx) => changeAttempt(tx, attempt, { _Confirmation: JSON.stringify(confirmation) })),
  );
  if (!taken) return undefined;
  if (taken.status === 'unanswered') return { id, reply: null };
  if (taken.status === 'approved')
    return takenBy(await noteAnswer(app, attempt, Status.approved, taken.reply));
  await noteAnswer(app, attempt, taken.status === 'notFound' ? Status.notFound : Status.refused, taken.reply);
  return undefined;
}

const takenBy = ({ VoucherPaymentTransactionID: id, PaymentResponseBody: reply }: PaymentAttempt) => ({
  id,
  reply,
});
