/**
 * Wallets know payments by their sum and a number of their own. So one is found by what was not listed before it, and ends when the next one
 * begins: what is listed only later may be anybody's.
 */
import type { App } from '../../app.ts';
import { inTime } from '../../base/async.ts';
import { addDays, toTolkaDate } from '../../base/dates.ts';
import { readObject } from '../../base/encodings.ts';
import type { PaymentAnswer, PaymentRequest } from '../../data/device/paymentDevices.ts';
import { sql } from '../../data/sql.ts';
import type { PaymentAttempt } from '../../data/tables/onlinePayments.ts';
import type { PaymentDevices } from '../../platform/device/DeviceInfo.ts';
import { WALLET } from '../../ui/payment/paymentKinds.ts';
import { AttemptStatus, noteAnswer } from './attempts.ts';
import type { PaymentOutcome } from './services.ts';

interface WalletPayment {
  amount?: unknown;
  id?: unknown;
}

/** The wallet has a clock of its own, and that of this device may be corrected: so many days are listed on both sides. */
const SPAN = 3;

/** How long one waits for its list, in milliseconds. */
const PATIENCE = 20_000;

/** Asks the device, which may never answer: whoever waits for it can stop, and then has no answer. */
export function askPatiently<Name extends PaymentRequest>(
  { core, device }: App,
  mask: string,
  name: Name,
  ...request: Parameters<PaymentDevices[Name]>
): Promise<PaymentAnswer> {
  let stop = (): void => {};
  const stopped = new Promise<PaymentAnswer>((resolve) => {
    stop = () => resolve({ ok: false, message: '' });
  });
  const answered = device.askPaymentDevice(name, ...request);
  return core.busy(mask, () => Promise.race([answered, stopped]), { abort: stop });
}

/** Answers come as texts or as objects; empty where there is none. */
export const answerText = (answer: unknown = ''): string =>
  typeof answer === 'string' ? answer : JSON.stringify(answer);

/** The payments that the wallet lists for these days; nothing where it does not answer. */
async function readList(
  { device }: App,
  from: Date,
  to: Date,
): Promise<readonly WalletPayment[] | undefined> {
  try {
    const asked = device.askPaymentDevice('momkinGetTransactions', from, to);
    const listed = await inTime(asked, PATIENCE, 'No answer');
    if (!listed.ok) return undefined;
    const list: unknown = typeof listed.answer === 'string' ? JSON.parse(listed.answer) : listed.answer;
    return Array.isArray(list) ? list : undefined;
  } catch {
    return undefined;
  }
}

const OPEN = sql<PaymentAttempt, [paymentType: number]>`
  SELECT * FROM bfruVoucherPaymentTransaction
  WHERE PaymentType = ? AND PaymentTransactionStatusID IN (1, 4) AND _IsSettled = 0 ORDER BY Id`;
const REPLIES = sql<Pick<PaymentAttempt, 'PaymentResponseBody'>, [paymentType: number]>`
  SELECT PaymentResponseBody FROM bfruVoucherPaymentTransaction
  WHERE PaymentType = ? AND PaymentTransactionStatusID = 2`;

/** Finds the payment of an attempt: it is listed, and neither was there before nor belongs to another attempt. */
async function findIn(
  list: readonly WalletPayment[],
  { data }: App,
  { _ListedBefore, PaymentVal }: PaymentAttempt,
): Promise<PaymentOutcome> {
  const answered = await data.transaction((tx) => tx.getData(REPLIES, WALLET));
  const known = [
    ...(JSON.parse(_ListedBefore ?? '[]') as string[]),
    ...answered.map(({ PaymentResponseBody }) => String(readObject(PaymentResponseBody).id)),
  ];
  const paid = list.find(({ amount, id }) => Number(amount) === PaymentVal && !known.includes(String(id)));
  return paid ? { status: 'Approved', reply: JSON.stringify(paid) } : { status: 'NotExist', reply: '' };
}

export async function askWallet(app: App, attempt: PaymentAttempt): Promise<PaymentOutcome> {
  const requested = toTolkaDate(attempt.PaymentRequestDate)!;
  const now = app.core.getDate();
  const [first, last] = requested < now ? [requested, now] : [now, requested];
  const list = await readList(app, addDays(first, -SPAN), addDays(last, SPAN));
  return list && findIn(list, app, attempt);
}

/** Ends all earlier payments. Answers those of this sum that are listed by now; nothing where nobody can say. */
export async function endEarlier(app: App, value: number): Promise<string | undefined> {
  const now = app.core.getDate();
  // Later questions may begin earlier, by a corrected clock.
  const list = await readList(app, addDays(now, -2 * SPAN), addDays(now, 2 * SPAN));
  if (!list) return undefined;
  for (const attempt of await app.data.transaction((tx) => tx.getData(OPEN, WALLET))) {
    const found = await findIn(list, app, attempt);
    const status = found?.status === 'Approved' ? AttemptStatus.approved : AttemptStatus.notFound;
    await noteAnswer(app, attempt, { status, reply: found?.reply, isOver: true });
  }
  return JSON.stringify(list.filter(({ amount }) => Number(amount) === value).map(({ id }) => String(id)));
}
