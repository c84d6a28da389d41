/**
 * Takes money by a terminal, a gateway or a wallet, once: while nobody knows what came of an earlier attempt, it is asked about before
 * anybody is asked for money again.
 */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { PaymentAttempt } from '../../data/tables/onlinePayments.ts';
import { askAbout } from './askAbout.ts';
import { beginAttempt, changeAttempt, isAwaited, noteAnswer, openAttempts, Status } from './attempts.ts';
import { keepAsAdvance } from './keepAsAdvance.ts';
import { type Charge, getPaymentParameters, isRegistered, openService, services } from './services.ts';
import { askWallet, endEarlier } from './wallet.ts';
import './terminalMessages.ts';

export interface PaymentTaken {
  /** The attempt, which the document names as it is saved. */
  id: string;
  /** What the terminal has answered; null where it has not, and the company wants the document all the same. */
  reply: string | null;
}

/** Nothing when no money was taken. Of all but a payment the user has been told. */
export type PaymentEnd = PaymentTaken | 'unknown' | undefined;

export async function takePayment(app: App, charge: Charge): Promise<PaymentEnd> {
  const { core, data } = app;
  const service = services[charge.PaymentType]!;
  let _ListedBefore: string | null = null;
  if (service.kind === 'wallet') {
    const listed = await core.busy('Loading', () => endEarlier(app, charge.paymentAmount));
    if (listed === undefined) {
      const attempts = await openAttempts(app, charge.CustomerID);
      const isAsked = attempts.some((one) => one._DocumentID === charge.documentId && !one._IsSettled);
      await core.showMessage(isAsked ? 'WalletIsSilent' : 'WalletNotReached');
      return isAsked ? 'unknown' : undefined;
    }
    _ListedBefore = listed;
  }
  const earlier = await findPayment(app, charge);
  if (earlier) return earlier === 'kept' ? undefined : earlier;

  const parameters = await data.transaction((tx) => getPaymentParameters(tx, charge.PaymentType));
  if (!isRegistered(service, parameters)) return void (await core.showMessage(service.unregistered!));
  const attempt = await beginAttempt(app, charge, { _ListedBefore });
  const taken = await openService(app, charge, parameters, attempt.VoucherPaymentTransactionID, {
    remember: (confirmation) =>
      data.transaction((tx) =>
        changeAttempt(tx, attempt, {
          _Confirmation: JSON.stringify(confirmation),
          _AskedDate: toTolkaString(core.getDate()),
        }),
      ),
    find: () => askWallet(app, attempt),
  });
  if (!taken) return 'unknown';
  if (taken.status === 'unanswered') return { id: attempt.VoucherPaymentTransactionID, reply: null };
  const status = { approved: Status.approved, notFound: Status.notFound, refused: Status.refused };
  const known = await noteAnswer(app, attempt, { status: status[taken.status], reply: taken.reply });
  return taken.status === 'approved' ? takenBy(known) : undefined;
}

/** What the customer has paid for this document already. What he has paid for anything else is "kept": he can spend it now. */
export async function findPayment(
  app: App,
  {
    CustomerID,
    documentId,
    paymentAmount,
    PaymentType,
  }: Pick<Charge, 'CustomerID' | 'documentId' | 'paymentAmount' | 'PaymentType'>,
): Promise<PaymentEnd | 'kept'> {
  const { core, utils } = app;
  for (const earlier of await openAttempts(app, CustomerID)) {
    if (earlier._IsSettled || earlier.PaymentType !== PaymentType) continue;
    const isOwn = (earlier._DocumentID ?? documentId) === documentId;
    if (!isOwn && isAwaited(app, earlier)) continue;
    const known = await core.busy('Loading', () => askAbout(app, earlier, isOwn));
    if (known.PaymentTransactionStatusID === Status.requested) {
      await core.showMessage('PaymentIsUnknown', [utils.moneyText(earlier.PaymentVal)]);
      return 'unknown';
    }
    if (known.PaymentTransactionStatusID !== Status.approved) continue;
    if (isOwn && known.PaymentVal === paymentAmount) return takenBy(known);
    await keepAsAdvance(app, known);
    return 'kept';
  }
  return undefined;
}

const takenBy = ({ VoucherPaymentTransactionID: id, PaymentResponseBody: reply }: PaymentAttempt) => ({
  id,
  reply,
});
