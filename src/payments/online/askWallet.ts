/**
 * Wallets know payments by their sum and a number of their own. So one is found by what was not listed before it, and ends when the next one
 * begins: what is listed only later may be anybody's. Some wallets give no list that can be read: whoever stands before them looks there, and
 * says whether the customer has paid.
 */
import type { App } from '../../app.ts';
import { inTime } from '../../base/async.ts';
import { addDays, toTolkaDate } from '../../base/dates.ts';
import { readObject } from '../../base/encodings.ts';
import { type Translations, texts } from '../../base/translations.ts';
import type { PaymentAnswer, PaymentRequest } from '../../data/device/paymentDevices.ts';
import { sql } from '../../data/sql.ts';
import type { PaymentAttempt } from '../../data/tables/onlinePayments.ts';
import type { PaymentDevices } from '../../platform/device/DeviceInfo.ts';
import { WALLET } from '../../ui/payment/paymentKinds.ts';
import { AttemptStatus, changeAttempt, noteAnswer } from './attempts.ts';
import type { PaymentOutcome } from './services.ts';

const own = texts({
  isTaken: [
    'The wallet device has not answered. Has it taken {0} from {1}, around {2}?',
    'لم يصل رد من جهاز المحفظة. هل حصّل {0} من {1} قرابة {2}؟',
    "L'appareil du portefeuille n'a pas répondu. A-t-il encaissé {0} de {1}, vers {2} ?",
  ],
  takenHint: ['Its list of payments says so.', 'يظهر ذلك في قائمة دفعاته.', 'Sa liste de paiements le dit.'],
  notTakenHint: [
    'And it does not wait for the customer any more.',
    'ولم يعد ينتظر العميل.',
    "Et il n'attend plus le client.",
  ],
  taken: ['Yes, it has', 'نعم، تم التحصيل', 'Oui'],
  notTaken: ['No, nothing', 'لا، لم يُحصّل شيء', 'Non, rien'],
});

interface WalletPayment {
  amount: unknown;
  id: unknown;
}

/** The wallet has a clock of its own, and that of this device may be corrected: so many days are listed on both sides. */
const SPAN = 3;

/** How long one waits for its list, in milliseconds. */
const PATIENCE = 20_000;

/** Asks the device, which may never answer: whoever waits for it can stop, and then has no answer. */
export const askPatiently = <Name extends PaymentRequest>(
  app: App,
  mask: string,
  name: Name,
  ...request: Parameters<PaymentDevices[Name]>
): Promise<PaymentAnswer> => waitFor(app, mask, app.device.askPaymentDevice(name, ...request));

/** Covers the app until the device has answered, or its user waits no more. */
export function waitFor(
  { core }: App,
  mask: string,
  answered: Promise<PaymentAnswer>,
): Promise<PaymentAnswer> {
  let stop = (): void => {};
  const stopped = new Promise<PaymentAnswer>((resolve) => {
    stop = () => resolve({ ok: false, message: '' });
  });
  return core.busy(mask, () => Promise.race([answered, stopped]), { abort: stop });
}

/** Answers come as texts or as objects; empty where there is none. */
export const answerText = (answer: unknown = ''): string =>
  typeof answer === 'string' ? answer : JSON.stringify(answer);

const isPayment = (row: unknown): row is WalletPayment =>
  typeof row === 'object' && row !== null && 'amount' in row && 'id' in row;

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** The list of payments, wherever it stands in the answer. Null where there is none. */
function listIn(answer: unknown): readonly WalletPayment[] | null {
  if (typeof answer === 'string') return listIn(parse(answer));
  if (Array.isArray(answer)) return answer.every(isPayment) ? answer : null;
  const lists = Object.values(answer ?? {}).flatMap((part) => {
    const list = listIn(part);
    return list ? [list] : [];
  });
  return lists.find(({ length }) => length > 0) ?? lists[0] ?? null;
}

/** The payments that the wallet lists for these days; null where it gives no list, and nothing where it does not answer. */
async function readList(
  { device }: App,
  from: Date,
  to: Date,
): Promise<readonly WalletPayment[] | null | undefined> {
  try {
    const asked = device.askPaymentDevice('momkinGetTransactions', from, to);
    const listed = await inTime(asked, PATIENCE, 'No answer');
    if (!listed.ok) return null;
    return listed.answer === undefined ? undefined : listIn(listed.answer);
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

/** Whoever stands before a device says whether it has taken the money. Who leaves the question has not looked yet, and is asked again. */
export async function askWhetherTaken(
  { core }: App,
  title: string,
  hints: { takenHint: Translations; notTakenHint: Translations },
): Promise<boolean | undefined> {
  const answer = await core.showMenuList({
    rows: [
      { isTaken: true, name: core.getText(own.taken), hint: core.getText(hints.takenHint) },
      { isTaken: false, name: core.getText(own.notTaken), hint: core.getText(hints.notTakenHint) },
    ],
    valueField: 'isTaken',
    displayField: 'name',
    more: ({ hint }) => hint,
    title,
  });
  return answer?.isTaken;
}

async function askPeople(app: App, attempt: PaymentAttempt): Promise<PaymentOutcome> {
  const { core, customer, data, utils } = app;
  const { CustomerID, PaymentRequestDate, PaymentVal } = attempt;
  const names = await data.transaction((tx) => customer.getCustomerNames(tx, CustomerID));
  const title = core.getText(own.isTaken, [
    utils.moneyText(PaymentVal),
    names ? core.lan(names, 'CustomerDesc') : '',
    utils.toLocalizationString(toTolkaDate(PaymentRequestDate)!),
  ]);
  const isTaken = await askWhetherTaken(app, title, own);
  if (isTaken === undefined) return undefined;
  return isTaken
    ? { status: 'Approved', reply: JSON.stringify({ amount: PaymentVal }) }
    : { status: 'Aborted', reply: '' };
}

/** What came of an attempt. `refusal`: the words in which the wallet has refused it just now, which hold where it gives no list. */
export async function askWallet(app: App, attempt: PaymentAttempt, refusal = ''): Promise<PaymentOutcome> {
  const requested = toTolkaDate(attempt.PaymentRequestDate)!;
  const now = app.core.getDate();
  const [first, last] = requested < now ? [requested, now] : [now, requested];
  // Without a list from before, nothing can be found in a later one.
  const list =
    attempt._ListedBefore === null ? null : await readList(app, addDays(first, -SPAN), addDays(last, SPAN));
  if (list) return findIn(list, app, attempt);
  if (list === undefined) return undefined;
  return refusal ? { status: 'Declined', reply: refusal } : askPeople(app, attempt);
}

/**
 * Ends all earlier payments. Answers those of this sum that are listed by now; null where the wallet gives no list, and nothing where it does
 * not answer.
 */
export async function endEarlier(app: App, value: number): Promise<string | null | undefined> {
  const now = app.core.getDate();
  // Later questions may begin earlier, by a corrected clock.
  const list = await readList(app, addDays(now, -2 * SPAN), addDays(now, 2 * SPAN));
  if (list === undefined) return undefined;
  const open = await app.data.transaction((tx) => tx.getData(OPEN, WALLET));
  if (!list) {
    // What is listed from now on may be that of the next one.
    await app.data.transaction(async (tx) => {
      for (const attempt of open) await changeAttempt(tx, attempt, { _ListedBefore: null });
    });
    return null;
  }
  for (const attempt of open) {
    if (attempt._ListedBefore === null) continue;
    const found = await findIn(list, app, attempt);
    const status = found?.status === 'Approved' ? AttemptStatus.approved : AttemptStatus.notFound;
    await noteAnswer(app, attempt, { status, reply: found?.reply, isOver: true });
  }
  return JSON.stringify(list.filter(({ amount }) => Number(amount) === value).map(({ id }) => String(id)));
}
