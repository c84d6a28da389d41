/**
 * The attempts to take money, as the device keeps them. Each asks one customer for one sum, for one document that is not saved yet, and is
 * written down before anybody is asked for the money. So it outlives a killed app.
 *
 * Money counts once its attempt is approved, and on one document: on that which it was taken for, else on an advance note. Until somebody
 * has told what came of it, an attempt is asked about and not repeated.
 */
import type { App } from '../../app.ts';
import { toTolkaDate, toTolkaString } from '../../base/dates.ts';
import { readObject } from '../../base/encodings.ts';
import { readHeldInvoices } from '../../core/product/heldInvoices.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { isOwn } from '../../data/sync/upload/queries.ts';
import type { PaymentAttempt } from '../../data/tables/onlinePayments.ts';
import { GEIDEA } from '../../ui/payment/paymentKinds.ts';
import type { Charge } from './services.ts';

export const AttemptStatus = { requested: 1, approved: 2, refused: 3, notFound: 4 };

/** Attempts of which no document tells yet, or nobody knows whether what it tells is true. Those of another salesman wait for him. */
const OPEN = sql<PaymentAttempt, [customerId: number]>`
  SELECT * FROM bfruVoucherPaymentTransaction
  WHERE (_IsSettled = 0 OR PaymentTransactionStatusID = 1) AND ?1 IN (0, CustomerID) AND ${isOwn()}
  ORDER BY Id`;
const ONE = sql<PaymentAttempt, [id: string]>`
  SELECT * FROM bfruVoucherPaymentTransaction WHERE VoucherPaymentTransactionID = ?`;

/** The open attempts of a customer; with 0, those of all customers. */
export const openAttempts = ({ data }: App, customerId: number): Promise<PaymentAttempt[]> =>
  data.transaction((tx) => tx.getData(OPEN, customerId));

export const attemptOf = ({ data }: App, id: string): Promise<PaymentAttempt | undefined> =>
  data.transaction((tx) => tx.getRecord(ONE, id));

/**
 * Whether its document is still being made, waits for it after a restart, or is on hold at the counter: then nobody else may have the money.
 */
export async function isAwaited(
  app: App,
  { _DocumentID, VoucherPaymentTransactionID }: PaymentAttempt,
): Promise<boolean> {
  await readHeldInvoices(app);
  const { core, tolka } = app;
  const held = JSON.stringify(tolka.inProcessInvoices.Invoices);
  return [_DocumentID, VoucherPaymentTransactionID].some(
    (id) => id && (core.screens.runtime.mentions(id) || held.includes(id)),
  );
}

export async function beginAttempt(
  { core, data }: App,
  charge: Charge,
  more: Pick<PaymentAttempt, '_ListedBefore'>,
): Promise<PaymentAttempt> {
  const VoucherPaymentTransactionID = crypto.randomUUID();
  const attempt: PaymentAttempt = {
    VoucherPaymentTransactionID,
    VoucherType: charge.receipt.VouTypeID,
    VoucherNumber: charge.receipt.VouNumber,
    CustomerID: charge.CustomerID,
    PaymentType: charge.PaymentType,
    PaymentVal: charge.paymentAmount,
    PaymentTransactionStatusID: AttemptStatus.requested,
    PaymentUniqueID: `${charge.CustomerID}_${VoucherPaymentTransactionID}`,
    PaymentRequestDate: toTolkaString(core.getDate()),
    PaymentResponseBody: null,
    PaymentResponseDate: null,
    _IsSettled: 0,
    _DocumentID: charge.documentId,
    _Confirmation: null,
    _RefundDate: null,
    _AskedDate: null,
    _AskedDays: 0,
    ...more,
  };
  await data.transaction((tx) => tx.insertData({ bfruVoucherPaymentTransaction: [attempt] }));
  return attempt;
}

export const changeAttempt = (
  tx: Transaction,
  { VoucherPaymentTransactionID }: Pick<PaymentAttempt, 'VoucherPaymentTransactionID'>,
  dt: Partial<PaymentAttempt>,
) => tx.updateData({ bfruVoucherPaymentTransaction: [{ pk: { VoucherPaymentTransactionID }, dt }] });

/** For so many days a customer may still be about to pay where nobody knows of his payment yet. */
const STILL_PAYING = 1;
/** Clocks are set and corrected: no more time counts from one question to the next. */
const AT_ONCE = STILL_PAYING / 2;
const DAY = 24 * 60 * 60_000;

/** For how long it has been asked about, as far as a clock can tell. */
function askedDays(now: Date, { _AskedDate, _AskedDays, PaymentRequestDate }: PaymentAttempt): number {
  const days = (now.getTime() - toTolkaDate(_AskedDate ?? PaymentRequestDate)!.getTime()) / DAY;
  return (_AskedDays ?? 0) + Math.min(Math.max(days, 0), AT_ONCE);
}

interface Answer {
  /** "requested" where nobody has said anything. */
  status: number;
  reply?: string | null | undefined;
  /** What was really taken, where that is another amount than was asked for. */
  value?: number | undefined;
  /** Money that comes from now on is not its own. */
  isOver?: boolean;
}

/** Writes down what came of an attempt. Where no money was taken, nothing is left to tell. */
export async function noteAnswer(app: App, attempt: PaymentAttempt, answer: Answer): Promise<PaymentAttempt> {
  const { core, data } = app;
  const { isNewlyTaken, known } = await data.transaction(async (tx) => {
    const before = (await tx.getRecord(ONE, attempt.VoucherPaymentTransactionID)) ?? attempt;
    const dt = changesBy(core.getDate(), before, answer);
    if (dt) await changeAttempt(tx, attempt, dt);
    const isNewlyTaken = dt?.PaymentTransactionStatusID === AttemptStatus.approved;
    if (isNewlyTaken) demandSum(tx, attempt);
    return { isNewlyTaken, known: { ...before, ...dt } };
  });
  if (isNewlyTaken) sumUp(app, attempt);
  return known;
}

/** A document counts as paid although its terminal has not answered. */
export async function trustSilence(app: App, attempt: PaymentAttempt): Promise<void> {
  await app.data.transaction(async (tx) => demandSum(tx, attempt));
  sumUp(app, attempt);
}

/** This terminal app has to sum up what it has taken. That stays due until it has done so. */
function demandSum(tx: Transaction, { PaymentType }: PaymentAttempt): void {
  if (PaymentType === GEIDEA) tx.setSetting('geideaStartReconciliation', 1);
}

const AFTER_PAYMENT = 1;

/** Some companies want it after each payment. */
function sumUp({ core, device }: App, { PaymentType }: PaymentAttempt): void {
  if (PaymentType === GEIDEA) core.run(() => device.geideaPaymentGatewayReconciliation(AFTER_PAYMENT));
}

function changesBy(
  now: Date,
  known: PaymentAttempt,
  { isOver, reply = null, status, value }: Answer,
): Partial<PaymentAttempt> | undefined {
  const { _IsSettled, PaymentTransactionStatusID: before } = known;
  // Money that was taken stays taken, whatever an older answer says.
  if (before === AttemptStatus.approved) return undefined;
  const _AskedDays = askedDays(now, known);
  const isLate = _AskedDays >= STILL_PAYING;
  const isSilent = status === AttemptStatus.requested;
  if (isSilent || (status === AttemptStatus.notFound && !isOver && !isLate)) {
    // He may pay anew, at once or after a day of silence, and money that comes after all is found. Whether a saved document is paid nobody
    // knows yet.
    const isNews = before !== AttemptStatus.notFound && !_IsSettled && (isLate || !isSilent);
    const asked = { _AskedDate: toTolkaString(now), _AskedDays };
    return { ...asked, ...(isNews && { PaymentTransactionStatusID: AttemptStatus.notFound }) };
  }
  const isTaken = status === AttemptStatus.approved;
  return {
    PaymentTransactionStatusID: status,
    ...(isTaken && value !== undefined && { PaymentVal: value }),
    PaymentResponseBody: reply,
    PaymentResponseDate: toTolkaString(now),
    // Money that comes after all is there to be told of.
    _IsSettled: isTaken ? (before === AttemptStatus.requested ? _IsSettled : 0) : 1,
    _Confirmation: isTaken ? withoutCode(known._Confirmation) : null,
  };
}

const withoutCode = (confirmation: string | null | undefined): string | null =>
  confirmation ? JSON.stringify({ ...readObject(confirmation), paymentOtp: '' }) : null;

const isSpendable = (attempt: PaymentAttempt | undefined): boolean =>
  attempt?._IsSettled === 0 &&
  !attempt._RefundDate &&
  [AttemptStatus.requested, AttemptStatus.approved].includes(attempt.PaymentTransactionStatusID);

export const isAttemptOpen = async (tx: Transaction, id: string): Promise<boolean> =>
  isSpendable(await tx.getRecord(ONE, id));

/** A document tells of the money. False where another one does already, or where there is none. */
export async function settleAttempt(
  tx: Transaction,
  id: string,
  document: { VouTypeID: number; VouNumber: string },
): Promise<boolean> {
  const attempt = await tx.getRecord(ONE, id);
  if (!attempt || !isSpendable(attempt)) return false;
  await changeAttempt(
    tx,
    { VoucherPaymentTransactionID: id },
    {
      VoucherType: document.VouTypeID,
      VoucherNumber: document.VouNumber,
      _IsSettled: 1,
      ...(attempt.PaymentTransactionStatusID === AttemptStatus.approved && { _Confirmation: null }),
    },
  );
  return true;
}

const TOLD = sql<PaymentAttempt, [type: number, number: string]>`
  SELECT * FROM bfruVoucherPaymentTransaction
  WHERE VoucherType = ? AND VoucherNumber = ? AND _IsSettled = 1 AND PaymentTransactionStatusID IN (1, 2)`;

/**
 * The money that a cancelled receipt has told of is the customer's again: his next document tells of it, or an advance payment. Answers how
 * many payments that are.
 */
export async function releaseAttempts(
  tx: Transaction,
  { VouNumber, VouTypeID }: { VouTypeID: number; VouNumber: string },
): Promise<number> {
  const attempts = await tx.getData(TOLD, VouTypeID, VouNumber);
  for (const attempt of attempts) await changeAttempt(tx, attempt, { _IsSettled: 0, _DocumentID: null });
  return attempts.length;
}
