/** Asks terminals, gateways and wallets what has become of an attempt that was never answered. */
import type { App } from '../../app.ts';
import { toTolkaDate } from '../../base/dates.ts';
import { readObject } from '../../base/encodings.ts';
import type { PaymentAttempt } from '../../data/tables/onlinePayments.ts';
import { GEIDEA } from '../../ui/payment/paymentKinds.ts';
import { askWallet } from './askWallet.ts';
import { AttemptStatus, noteAnswer } from './attempts.ts';
import { askCashier } from './cardMachine.ts';
import { geidea } from './geidea.ts';
import { nearpay } from './nearpay.ts';
import { type Confirmation, confirmPayment, type OpenRequest, withdrawRequest } from './paymentGateway.ts';
import { askForRefund } from './refundPayment.ts';
import { type PaymentOutcome, services, type TerminalRequest, tokenOf } from './services.ts';
import { type Terminal, TerminalLink } from './TerminalLink.ts';

export const terminalOf = (paymentType: number): Terminal => (paymentType === GEIDEA ? geidea : nearpay);

/** What a document tells of the payment. Null where it was not answered. */
export function receiptOf({
  PaymentResponseBody: answer,
  PaymentType,
  PaymentUniqueID,
}: PaymentAttempt): string | null {
  const isOfTerminal = services[PaymentType]!.kind === 'terminal';
  return answer && isOfTerminal ? terminalOf(PaymentType).receiptIn(answer, PaymentUniqueID) : answer;
}

/** In milliseconds: how long one waits for a terminal that was left alone, and how long its answer may still come. */
const PATIENCE = 20_000;
const LATEST = 2 * PATIENCE;

const silence = (time: number): Promise<undefined> =>
  new Promise((resolve) => setTimeout(() => resolve(undefined), time));

/** The attempt with what is known of it now. It is as it was where nobody can say. */
export async function askAbout(
  app: App,
  attempt: PaymentAttempt,
  /** The document that it was for is still to be paid so. */
  isWanted = false,
): Promise<PaymentAttempt> {
  if (attempt._RefundDate) return (await askForRefund(app, attempt)).known;
  const isKnown = [AttemptStatus.approved, AttemptStatus.refused].includes(
    attempt.PaymentTransactionStatusID,
  );
  if (isKnown) return attempt;
  const ask = {
    customer: askCustomer,
    gateway: askGateway,
    machine: askCashier,
    terminal: askTerminal,
    wallet: () => askWallet(app, attempt),
  };
  const outcome = await ask[services[attempt.PaymentType]!.kind](app, attempt, isWanted);
  if (outcome === 'later') return attempt;
  if (!outcome) return noteAnswer(app, attempt, { status: AttemptStatus.requested });
  const { reply, status } = outcome;
  const found =
    { Approved: AttemptStatus.approved, NotExist: AttemptStatus.notFound }[status as 'Approved'] ??
    AttemptStatus.refused;
  return noteAnswer(app, attempt, { status: found, reply });
}

async function askTerminal(app: App, attempt: PaymentAttempt): Promise<PaymentOutcome> {
  const terminal = terminalOf(attempt.PaymentType);
  const request: TerminalRequest = {
    TID: '',
    customerID: attempt.CustomerID,
    paymentAmount: attempt.PaymentVal,
    transactionNumber: attempt.VoucherNumber,
    transactionType: attempt.VoucherType,
    transactionAmount: attempt.PaymentVal,
    transactionPaymentUniqueID: attempt.VoucherPaymentTransactionID,
    paymentUniqueID: attempt.PaymentUniqueID,
  };
  const ask = () => terminal.find(new TerminalLink(app, terminal, request)).catch(() => undefined);
  const answered = app.sales.atTerminal(() => Promise.race([ask(), silence(LATEST)]));
  return Promise.race([answered, silence(PATIENCE)]);
}

/** The customer may still say yes on his phone, to a request that nobody waits for: it is withdrawn. */
async function askCustomer(
  app: App,
  { _Confirmation, PaymentType }: PaymentAttempt,
): Promise<PaymentOutcome> {
  if (!_Confirmation) return { status: 'Failed', reply: '' };
  const open = readObject(_Confirmation) as object as OpenRequest;
  return withdrawRequest(app, open, await tokenOf(app, PaymentType));
}

/** For so long, in milliseconds, a gateway may take money for a code. */
const CODE_HOLDS = 10 * 60_000;

/**
 * Before the customer's code was sent, a gateway takes no money. It is asked by sending the code again, and would take the money then if it
 * has not yet: where nobody wants that any more, it is asked later, when the code is worth nothing.
 */
async function askGateway(
  app: App,
  { _AskedDate, _Confirmation, PaymentType }: PaymentAttempt,
  isWanted: boolean,
): Promise<PaymentOutcome | 'later'> {
  if (!_Confirmation) return { status: 'Failed', reply: '' };
  const isOver = (): boolean =>
    Math.abs(app.core.getDate().getTime() - (toTolkaDate(_AskedDate)?.getTime() ?? 0)) >= CODE_HOLDS;
  // The clock may have been set meanwhile: the company knows what time it is.
  if (!isWanted && !(isOver() && (await app.sync.connect({ silent: true })).ok && isOver())) return 'later';
  const confirmation = readObject(_Confirmation) as object as Confirmation;
  const answer = await confirmPayment(app, confirmation, await tokenOf(app, PaymentType), true);
  if (answer.ok) return { status: 'Approved', reply: answer.result };
  return answer.isKnown ? { status: 'Failed', reply: answer.message } : undefined;
}
