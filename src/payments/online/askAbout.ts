/** Asks what has become of an attempt that was never answered. It is as it was where nobody can say. */
import type { App } from '../../app.ts';
import { toTolkaDate } from '../../base/dates.ts';
import { readObject } from '../../base/json.ts';
import { sql } from '../../data/sql.ts';
import type { PaymentAttempt } from '../../data/tables/onlinePayments.ts';
import { noteAnswer, Status } from './attempts.ts';
import { type Confirmation, confirmPayment } from './gateway.ts';
import { nearpay } from './nearpay.ts';
import { getPaymentParameters, services, type TerminalRequest } from './services.ts';
import { TerminalLink } from './TerminalLink.ts';
import { type Outcome, type Terminal, terminals } from './terminals.ts';

export const terminalOf = (paymentType: number): Terminal => terminals[paymentType] ?? nearpay;

/** How long one waits for a terminal that was left alone, in milliseconds. */
const PATIENCE = 20_000;

const ANSWERED = sql<Pick<PaymentAttempt, 'PaymentResponseBody'>, [paymentType: number]>`
  SELECT PaymentResponseBody FROM bfruVoucherPaymentTransaction
  WHERE PaymentType = ? AND PaymentTransactionStatusID = 2`;

export async function askAbout(app: App, attempt: PaymentAttempt): Promise<PaymentAttempt> {
  const isKnown = [Status.approved, Status.refused].includes(attempt.PaymentTransactionStatusID);
  if (isKnown) return attempt;
  const ask = { gateway: askGateway, terminal: askTerminal, wallet: askWallet };
  const outcome = await ask[services[attempt.PaymentType]!.kind](app, attempt);
  if (!outcome) return attempt;
  const { reply, status } = outcome;
  const found =
    { Approved: Status.approved, NotExist: Status.notFound }[status as 'Approved'] ?? Status.refused;
  return noteAnswer(app, attempt, found, reply);
}

async function askTerminal(app: App, attempt: PaymentAttempt): Promise<Outcome> {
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
  let timer: ReturnType<typeof setTimeout> | undefined;
  const silence = new Promise<undefined>((resolve) => {
    timer = setTimeout(() => resolve(undefined), PATIENCE);
  });
  try {
    return await Promise.race([terminal.find(new TerminalLink(app, terminal, request)), silence]);
  } catch {
    return undefined;
  } finally {
    clearTimeout(timer);
  }
}

/** It knows payments by their time and amount alone. Those that others are known to have made are not meant. */
async function askWallet({ core, data, device }: App, attempt: PaymentAttempt): Promise<Outcome> {
  const from = toTolkaDate(attempt.PaymentRequestDate)!;
  const listed = await device.askPaymentDevice('momkinGetTransactions', from, core.getDate());
  if (!listed.ok) return undefined;
  const list = typeof listed.answer === 'string' ? JSON.parse(listed.answer) : listed.answer;
  const payments = (Array.isArray(list) ? list : []) as { amount?: unknown; id?: unknown }[];
  const known = await data.transaction((tx) => tx.getData(ANSWERED, attempt.PaymentType));
  const others = known.map(({ PaymentResponseBody }) => String(readObject(PaymentResponseBody).id));
  const paid = payments.find(
    ({ amount, id }) => Number(amount) === attempt.PaymentVal && !others.includes(String(id)),
  );
  return paid ? { status: 'Approved', reply: JSON.stringify(paid) } : { status: 'NotExist', reply: '' };
}

/** Before the customer's code was sent, a gateway takes no money. Sent again, the code is answered as before. */
async function askGateway(app: App, { _Confirmation, PaymentType }: PaymentAttempt): Promise<Outcome> {
  if (!_Confirmation) return { status: 'NotExist', reply: '' };
  const { Token } = await app.data.transaction((tx) => getPaymentParameters(tx, PaymentType));
  const confirmation = readObject(_Confirmation) as object as Confirmation;
  const answer = await confirmPayment(app, { ...confirmation, token: String(Token ?? '') });
  if (answer.ok) return { status: 'Approved', reply: answer.result };
  return answer.isKnown ? { status: 'Failed', reply: answer.message } : undefined;
}
