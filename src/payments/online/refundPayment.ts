/**
 * Gives a customer his money back that a gateway has taken for a document which is to be paid otherwise. From the question on no document can
 * tell of this money: while nobody knows the answer, the gateway is asked again, and what it keeps becomes an advance payment.
 */
import './terminalMessages.ts';
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { readObject } from '../../base/encodings.ts';
import type { PaymentAttempt } from '../../data/tables/onlinePayments.ts';
import { AttemptStatus, attemptOf, changeAttempt, isAttemptOpen } from './attempts.ts';
import { type GatewayAnswer, type OpenRequest, refundPayment as refund } from './paymentGateway.ts';
import { tokenOf } from './services.ts';

/** Answers whether the document has to be paid otherwise. If not, the gateway keeps the money, and the user knows why. */
export async function refundPayment(app: App, id: string): Promise<boolean> {
  const { core, data, utils } = app;
  const isOpen = await data.transaction(async (tx) => {
    if (!(await isAttemptOpen(tx, id))) return false;
    await changeAttempt(
      tx,
      { VoucherPaymentTransactionID: id },
      { _RefundDate: toTolkaString(core.getDate()) },
    );
    return true;
  });
  const attempt = isOpen && (await attemptOf(app, id));
  if (!attempt) return true;
  const { answer, known } = await core.busy('Loading', () => askForRefund(app, attempt));
  const amount = utils.moneyText(attempt.PaymentVal);
  if (answer.ok) core.tell('PaymentGivenBack', [amount]);
  else if (answer.isKnown) await core.showMessage('PaymentNotGivenBack', [amount, answer.message]);
  else await core.showMessage('RefundIsUnknown', [amount]);
  return known.PaymentTransactionStatusID !== AttemptStatus.approved;
}

/** The attempt counts as refused once he has his money back, and as requested while nobody knows. */
export async function askForRefund(
  app: App,
  attempt: PaymentAttempt,
): Promise<{ known: PaymentAttempt; answer: GatewayAnswer }> {
  const paid = {
    ...(readObject(attempt._Confirmation) as object as OpenRequest),
    paymentResponse: attempt.PaymentResponseBody ?? '',
  };
  const answer = await refund(app, paid, await tokenOf(app, attempt.PaymentType));
  if (!answer.ok && !answer.isKnown)
    return { answer, known: { ...attempt, PaymentTransactionStatusID: AttemptStatus.requested } };
  const changes: Partial<PaymentAttempt> = answer.ok
    ? {
        PaymentTransactionStatusID: AttemptStatus.refused,
        PaymentResponseBody: answer.result,
        PaymentResponseDate: toTolkaString(app.core.getDate()),
        _IsSettled: 1,
        _Confirmation: null,
      }
    : { _RefundDate: null };
  await app.data.transaction((tx) => changeAttempt(tx, attempt, changes));
  return { answer, known: { ...attempt, ...changes } };
}
