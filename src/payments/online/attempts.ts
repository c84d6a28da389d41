/** The attempts to take money, as the device keeps them: each is written down before anybody is asked for the money. */
import type { App } from '../../app.ts';
import { toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/types.ts';
import { sql } from '../../data/sql.ts';
import type { PaymentAttempt } from '../../data/tables/onlinePayments.ts';
import type { Charge } from './services.ts';

export const Status = { requested: 1, approved: 2, refused: 3, notFound: 4 };

/** No document tells of them yet, or nobody knows whether what it tells is true. With 0, those of all customers. */
const OPEN = sql<PaymentAttempt, [customerId: number]>`
  SELECT * FROM bfruVoucherPaymentTransaction WHERE (_IsSettled = 0 OR PaymentTransactionStatusID = 1) AND ?1 IN (0, CustomerID) ORDER BY Id`;
const ONE = sql<PaymentAttempt, [id: string]>`
  SELECT * FROM bfruVoucherPaymentTransaction WHERE VoucherPaymentTransactionID = ?`;

export const openAttempts = ({ data }: App, customerId: number): Promise<PaymentAttempt[]> =>
  data.transaction((tx) => tx.getData(OPEN, customerId));

export async function beginAttempt({ core, data }: App, charge: Charge): Promise<PaymentAttempt> {
  const VoucherPaymentTransactionID = crypto.randomUUID();
  const attempt: PaymentAttempt = {
    VoucherPaymentTransactionID,
    VoucherType: charge.receipt.VouTypeID,
    VoucherNumber: charge.receipt.VouNumber,
    CustomerID: charge.CustomerID,
    PaymentType: charge.PaymentType,
    PaymentVal: charge.paymentAmount,
    PaymentTransactionStatusID: Status.requested,
    PaymentUniqueID: `${charge.CustomerID}_${VoucherPaymentTransactionID}`,
    PaymentRequestDate: toTolkaString(core.getDate()),
    PaymentResponseBody: null,
    PaymentResponseDate: null,
    _IsSettled: 0,
    _Confirmation: null,
  };
  await data.transaction((tx) => tx.insertData({ bfruVoucherPaymentTransaction: [attempt] }));
  return attempt;
}

export const changeAttempt = (
  tx: Transaction,
  { VoucherPaymentTransactionID }: Pick<PaymentAttempt, 'VoucherPaymentTransactionID'>,
  dt: Partial<PaymentAttempt>,
) => tx.updateData({ bfruVoucherPaymentTransaction: [{ pk: { VoucherPaymentTransactionID }, dt }] });

/** For so long, in milliseconds, a customer may still be about to pay on a terminal that knows of no payment yet. */
const STILL_PAYING = 10 * 60_000;

const isStillPaying = (now: Date, { PaymentRequestDate }: PaymentAttempt): boolean =>
  Math.abs(now.getTime() - toTolkaDate(PaymentRequestDate)!.getTime()) < STILL_PAYING;

/** What came of it. Where no money was taken, nothing is left to tell. */
export async function noteAnswer(
  { core, data }: App,
  attempt: PaymentAttempt,
  status: number,
  reply: string | null = null,
): Promise<PaymentAttempt> {
  const isTaken = status === Status.approved;
  return data.transaction(async (tx) => {
    const now = (await tx.getRecord(ONE, attempt.VoucherPaymentTransactionID)) ?? attempt;
    const wasGivenUp = now.PaymentTransactionStatusID > Status.approved;
    if (status === Status.notFound && isStillPaying(core.getDate(), now)) {
      // He may pay anew. Money that comes after all is asked about again; whether a document is paid nobody knows yet.
      if (now._IsSettled) return now;
      const dt = { PaymentTransactionStatusID: status };
      if (!wasGivenUp) await changeAttempt(tx, attempt, dt);
      return { ...now, ...dt };
    }
    const dt: Partial<PaymentAttempt> = {
      PaymentTransactionStatusID: status,
      PaymentResponseBody: reply,
      PaymentResponseDate: toTolkaString(core.getDate()),
      // Money that comes after all is there to be told of.
      _IsSettled: isTaken ? (wasGivenUp ? 0 : now._IsSettled) : 1,
      ...(!isTaken && { _Confirmation: null }),
    };
    await changeAttempt(tx, attempt, dt);
    return { ...now, ...dt };
  });
}

export const isOpen = async (tx: Transaction, id: string): Promise<boolean> =>
  (await tx.getRecord(ONE, id))?._IsSettled === 0;

/** A document tells of the money. False where another one does already. */
export async function settleAttempt(
  tx: Transaction,
  id: string,
  document: { VouTypeID: number; VouNumber: string },
): Promise<boolean> {
  if (!(await isOpen(tx, id))) return false;
  await changeAttempt(
    tx,
    { VoucherPaymentTransactionID: id },
    {
      VoucherType: document.VouTypeID,
      VoucherNumber: document.VouNumber,
      _IsSettled: 1,
      _Confirmation: null,
    },
  );
  return true;
}
