/**
 * Takes money by a terminal, a gateway or a wallet, once: while nobody knows what came of an earlier attempt, it is asked about before
 * anybody is asked for money again. Money of which no document tells in the end becomes an advance payment of the customer.
 */
import './terminalMessages.ts';
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { moneyInHand } from '../../core/product/heldMoney.ts';
import { advanceNoteRows, noteSource } from '../../core/product/money.ts';
import type { AdvanceNoteDetail, PaymentAttempt } from '../../data/tables/onlinePayments.ts';
import { isFull, STORAGE_FULL } from '../../platform/storage/Storage.ts';
import { askAbout, receiptOf } from './askAbout.ts';
import { askWallet, endEarlier } from './askWallet.ts';
import {
  AttemptStatus,
  attemptOf,
  beginAttempt,
  changeAttempt,
  isAttemptOpen,
  isAwaited,
  noteAnswer,
  openAttempts,
  settleAttempt,
  trustSilence,
} from './attempts.ts';
import { chooseMachine, payAtMachine } from './cardMachine.ts';
import { type Charge, getPaymentParameters, isRegistered, openService, services } from './services.ts';

export interface PaymentTaken {
  /** The attempt, which the document names as it is saved. */
  id: string;
  /** What the terminal has answered; null where it has not, and the company wants the document all the same. */
  reply: string | null;
}

/** What came of it; nothing when no money was taken. Of all but a payment the user has been told. */
export type PaymentEnd = PaymentTaken | 'unknown' | undefined;

/** "otherAmount": the salesman wants to type another one first. */
export async function takePayment(app: App, charge: Charge): Promise<PaymentEnd | 'otherAmount'> {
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

  const machine = service.kind === 'machine' ? await chooseMachine(app, charge) : undefined;
  if (service.kind === 'machine' && !machine) return undefined;
  const parameters = await data.transaction((tx) => getPaymentParameters(tx, charge.PaymentType));
  if (!isRegistered(service, parameters)) return void (await core.showMessage(service.unregistered!));
  const attempt = await beginAttempt(app, charge, { _ListedBefore });
  const open = () =>
    openService(app, charge, parameters, attempt.VoucherPaymentTransactionID, {
      remember: (confirmation) =>
        data.transaction((tx) =>
          changeAttempt(tx, attempt, {
            _Confirmation: JSON.stringify(confirmation),
            _AskedDate: toTolkaString(core.getDate()),
          }),
        ),
      find: (refusal) => askWallet(app, attempt, refusal),
      hearLate: async (reply) => {
        // Where the wallet lists payments, this one is found there, and may count for another attempt.
        if (attempt._ListedBefore === null)
          await noteAnswer(app, attempt, { status: AttemptStatus.approved, reply });
      },
    });
  const taken = await (machine ? payAtMachine(app, machine, attempt) : open());
  if (!taken) return 'unknown';
  if (taken.status === 'unanswered') {
    await trustSilence(app, attempt);
    return { id: attempt.VoucherPaymentTransactionID, reply: null };
  }
  if (taken.status === 'otherAmount') {
    await noteAnswer(app, attempt, { status: AttemptStatus.refused });
    return 'otherAmount';
  }
  const status = {
    approved: AttemptStatus.approved,
    notFound: AttemptStatus.notFound,
    refused: (await isSure(app, attempt)) ? AttemptStatus.refused : AttemptStatus.notFound,
  };
  const value = taken.status === 'approved' ? taken.value : undefined;
  const note = () => noteAnswer(app, attempt, { status: status[taken.status], reply: taken.reply, value });
  const known = await (taken.status === 'approved' ? insist(app, note) : note());
  // It may have been heard of meanwhile, whatever was said here.
  if (known.PaymentTransactionStatusID !== AttemptStatus.approved) return undefined;
  if (known.PaymentVal === attempt.PaymentVal) return takenBy(known);
  await tellAmount(app, known, charge);
  return undefined;
}

/** It pays for the document as soon as that says so. */
function tellAmount(
  { core, utils }: App,
  { PaymentVal }: PaymentAttempt,
  { paymentAmount }: Pick<Charge, 'paymentAmount'>,
): Promise<void> {
  return core.showMessage('OtherAmountTaken', [utils.moneyText(PaymentVal), utils.moneyText(paymentAmount)]);
}

/** A refusal names no payment: while another one is not answered, a terminal may have spoken of that. */
async function isSure(app: App, { PaymentType, VoucherPaymentTransactionID: id }: PaymentAttempt) {
  if (services[PaymentType]!.kind !== 'terminal') return true;
  return (await openAttempts(app, 0)).every(
    (one) =>
      one.VoucherPaymentTransactionID === id ||
      one.PaymentType !== PaymentType ||
      one.PaymentTransactionStatusID !== AttemptStatus.requested,
  );
}

/** Money has gone over: that is written down, however long he needs to make room on a full device. */
async function insist<Result>({ core }: App, write: () => Promise<Result>): Promise<Result> {
  for (;;) {
    try {
      return await write();
    } catch (error) {
      if (!isFull(error)) throw error;
      await core.showMessage(STORAGE_FULL);
    }
  }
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
    if (earlier._IsSettled || earlier._RefundDate || earlier.PaymentType !== PaymentType) continue;
    const isOwn = (earlier._DocumentID ?? documentId) === documentId;
    if (!isOwn && (await isAwaited(app, earlier))) continue;
    const known = await core.busy('Loading', () => askAbout(app, earlier, isOwn));
    if (known.PaymentTransactionStatusID === AttemptStatus.requested) {
      await core.showMessage('PaymentIsUnknown', [utils.moneyText(earlier.PaymentVal)]);
      return 'unknown';
    }
    if (known.PaymentTransactionStatusID !== AttemptStatus.approved) continue;
    if (isOwn && known.PaymentVal === paymentAmount) return takenBy(known);
    // Who has paid at a counter may never come back: it goes towards what he buys now.
    const isPart = isOwn && services[PaymentType]!.kind === 'machine' && known.PaymentVal < paymentAmount;
    if (isPart) await tellAmount(app, known, { paymentAmount });
    else await keepAsAdvance(app, known);
    return 'kept';
  }
  return undefined;
}

const takenBy = (attempt: PaymentAttempt): PaymentTaken => ({
  id: attempt.VoucherPaymentTransactionID,
  reply: receiptOf(attempt),
});

// Money of which no document tells -------------------------------------------------------------------------------------

/**
 * Settles the payments for documents that are nowhere any more: the app was killed over them. With 0, those of all customers. What nobody can
 * tell now is asked again another time.
 */
export async function settlePayments(app: App, customerId: number): Promise<void> {
  for (const attempt of await openAttempts(app, customerId))
    if (attempt._RefundDate || !(await isAwaited(app, attempt)))
      await settle(app, await askAbout(app, attempt), attempt);
}

/** Settles a payment that its document wants no more. */
export async function giveUpPayment(app: App, id: string): Promise<void> {
  const attempt = await attemptOf(app, id);
  if (attempt) await settle(app, await app.core.busy('Loading', () => askAbout(app, attempt)), attempt);
}

/** Keeps money that was taken after all, and tells of money that a document tells of and that was never taken. */
async function settle(app: App, known: PaymentAttempt, before: PaymentAttempt): Promise<void> {
  const { PaymentTransactionStatusID: status } = known;
  if (status === AttemptStatus.approved && !before._IsSettled) return keepAsAdvance(app, known);
  if (status <= AttemptStatus.approved || !before._IsSettled) return;
  await app.core.showMessage('PaymentWasNotMade', [
    app.utils.moneyText(before.PaymentVal),
    before.VoucherNumber,
  ]);
}

/** The money is the customer's: it becomes an advance payment, unless a document tells of it by now. */
async function keepAsAdvance(app: App, attempt: PaymentAttempt): Promise<void> {
  const { core, customer, data, tolka, utils } = app;
  const { CustomerID, PaymentType, PaymentVal, VoucherPaymentTransactionID: id } = attempt;
  const kept = await tolka.saveDocument(async (tx, save): Promise<'kept' | 'spent'> => {
    if (!(await isAttemptOpen(tx, id))) return 'spent';
    const vou = await save.takeNumberAlong('ADVANCENOTE');
    await settleAttempt(tx, id, vou);
    const payment = {
      PaymentType,
      CurrencyID: tolka.getSetting('BaseCurrencyID', 0),
      MomknPaymentInfo: receiptOf(attempt),
    };
    const document = { VouTypeID: attempt.VoucherType, VouNumber: attempt.VoucherNumber };
    const advance = { CustomerID, value: PaymentVal, document, payment };
    const { note, rows } = await advanceNoteRows(app, tx, save, vou, advance);
    await save.insertData(rows);
    const received = (rows.bfruAdvanceNoteDetail ?? []) as AdvanceNoteDetail[];
    await save.post([note, ...moneyInHand(save.date, vou, received, noteSource)]);
    const { VouNumber, VouTypeID } = vou;
    await save.demand(app.action.onConfirmAdvancePayment(tx, PaymentVal, VouTypeID, VouNumber, save.date));
    return 'kept';
  });
  if (kept !== 'kept') return;
  const names = await data.transaction((tx) => customer.getCustomerNames(tx, CustomerID));
  await core.showMessage('AdvanceNoteMomkn', [
    utils.moneyText(PaymentVal),
    names ? core.lan(names, 'CustomerDesc') : '',
  ]);
}
