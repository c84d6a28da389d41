/**
 * The device's own copies of who holds and owes how much. They change with each receipt, and again after a download: it knows
 * nothing of receipts that the company has not received yet.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/types.ts';
import { sql } from '../../data/sql.ts';
import type { InvoiceAging } from '../../data/tables/customers.ts';
import type { PointTransaction } from '../../data/tables/loyaltyProgrammes.ts';
import type { AdvanceNoteHeader } from '../../data/tables/onlinePayments.ts';
import type { ReceiptDetail, ReceiptInvoice } from '../../data/tables/receipts.ts';

export type ReceivedPayment = Pick<
  ReceiptDetail,
  'CurrencyID' | 'PaymentNumber' | 'PaymentType' | 'PaymentVal'
>;

const CASH = 1;
const CHEQUE = 2;
const ADVANCE_NOTE = 69;

const ADD = sql<never, [currencyId: number, cash: number, cheques: number]>`
  UPDATE bfrdRemainingCashSettlement
  SET TotalCashValue = round(TotalCashValue + ?2, 6), TotalChecksValue = round(TotalChecksValue + ?3, 6)
  WHERE CurrencyID = ?1`;

/** What the salesman has received he hands over at the end of his day: cash and cheques, by currency. */
export async function addMoneyInHand(tx: Transaction, payments: readonly ReceivedPayment[]): Promise<void> {
  for (const { CurrencyID, PaymentType, PaymentVal } of payments) {
    if (PaymentType !== CASH && PaymentType !== CHEQUE) continue;
    const TotalCashValue = PaymentType === CASH ? PaymentVal : 0;
    const TotalChecksValue = PaymentType === CHEQUE ? PaymentVal : 0;
    const changed = await tx.executeSql(ADD.text, [CurrencyID, TotalCashValue, TotalChecksValue]);
    if (changed > 0) continue;
    await tx.insertData({ bfrdRemainingCashSettlement: [{ CurrencyID, TotalCashValue, TotalChecksValue }] });
  }
}

const SPEND = sql<never, [customerId: number, number: string, value: number]>`
  UPDATE bfrdAdvanceNote SET AdvanceNoteRemainingVal = round(AdvanceNoteRemainingVal - ?3, 6)
  WHERE CustomerID = ?1 AND AdvanceNoteNumber = ?2 AND AdvanceNoteRemainingVal > ?3 - 0.0005`;

/** What a customer has paid in advance is there to be spent once. False when it has gone. */
export async function spendNotes(
  tx: Transaction,
  customerId: number,
  payments: readonly ReceivedPayment[],
): Promise<boolean> {
  for (const { PaymentNumber, PaymentType, PaymentVal } of payments) {
    if (PaymentType !== ADVANCE_NOTE) continue;
    const changed = await tx.executeSql(SPEND.text, [customerId, PaymentNumber, PaymentVal]);
    if (changed === 0) return false;
  }
  return true;
}

const OWE = sql<never, [customerId: number, value: number]>`
  UPDATE bfrdCustomer SET CustomerBalance = round(CustomerBalance + ?2, 6) WHERE CustomerID = ?1`;

/** What a customer has bought on credit. */
export const owe = (tx: Transaction, debts: readonly Pick<InvoiceAging, Debt>[]) =>
  tx.executeEach(
    OWE.text,
    debts.map((debt) => [debt.CustomerID, debt.InvoiceTotalVal - debt.InvoicePaidVal]),
  );
type Debt = 'CustomerID' | 'InvoiceTotalVal' | 'InvoicePaidVal';

const RELIEVE = sql<never, [type: number, number: string, value: number]>`
  UPDATE bfrdCustomer SET CustomerBalance = round(CustomerBalance - ?3, 6)
  WHERE CustomerID = (SELECT CustomerID FROM bfrdInvoiceAging WHERE InvoiceType = ?1 AND InvoiceNumber = ?2)`;
const PAY = sql<never, [type: number, number: string, value: number]>`
  UPDATE bfrdInvoiceAging SET NewPaymentVal = round(NewPaymentVal + ?3, 6) WHERE InvoiceType = ?1 AND InvoiceNumber = ?2`;

type PaidInvoice = Pick<ReceiptInvoice, 'InvoiceType' | 'InvoiceNumber' | 'InvoiceTotalPaidVal'>;
const paymentOf = ({ InvoiceType, InvoiceNumber, InvoiceTotalPaidVal }: PaidInvoice) => [
  InvoiceType,
  InvoiceNumber,
  InvoiceTotalPaidVal,
];

/** Open invoices that were paid, in whole or in part. */
export async function payInvoices(tx: Transaction, paid: readonly PaidInvoice[]): Promise<void> {
  const values = paid.map(paymentOf);
  await tx.executeEach(PAY.text, values);
  await tx.executeEach(RELIEVE.text, values);
}

// After a download ----------------------------------------------------------------------------------------------------

/** What the company has not received of this salesman's work. It may have refused a document, and taken others that build on it. */
const isWaiting = (row: string): string =>
  `(${row}._IsUploaded IS NOT 1 AND (${row}._OwnerID IS NULL OR ${row}._OwnerID = ?1))`;
const OF_RECEIPT = (row: string): string => `JOIN bfruReceiptHeader h ON h.ReceiptType = ${row}.ReceiptType
  AND h.ReceiptNumber = ${row}.ReceiptNumber AND h.ReceiptStatusID <> 'C'`;

type Payments = ReceivedPayment & { CustomerID: number };
const PAYMENTS = sql<Payments, [ownerId: number]>`
  SELECT d.*, h.CustomerID FROM bfruReceiptDetail d ${OF_RECEIPT('d')} WHERE ${isWaiting('d')} ORDER BY d.Id`;
/** Also what was spent of an advance payment that only this device knows. */
const SPENT = sql<Payments, [ownerId: number]>`
  SELECT d.*, h.CustomerID FROM bfruReceiptDetail d ${OF_RECEIPT('d')}
  WHERE d.PaymentType = 69 AND (${isWaiting('d')} OR EXISTS (SELECT 1 FROM bfruAdvanceNoteHeader n
    WHERE n.AdvanceNoteNumber = d.PaymentNumber AND ${isWaiting('n')})) ORDER BY d.Id`;
const NOTES = sql<AdvanceNoteHeader, [ownerId: number]>`
  SELECT * FROM bfruAdvanceNoteHeader n WHERE ${isWaiting('n')} AND AdvanceNoteStatusID <> 'C'`;
const POINTS = sql<PointTransaction, [ownerId: number]>`
  SELECT * FROM bfruLoyaltyProgramPointTransaction p WHERE ${isWaiting('p')}`;
/** Also what was paid of a debt that only this device knows. Invoices that were paid as they were made owe only the rest. */
const PAID = sql<ReceiptInvoice, [ownerId: number]>`
  SELECT i.* FROM bfruReceiptInvoice i ${OF_RECEIPT('i')} AND h.DocumentNumber IS NOT i.InvoiceNumber
  WHERE ${isWaiting('i')} OR EXISTS (SELECT 1 FROM bfruInvoiceAging a
    WHERE a.InvoiceType = i.InvoiceType AND a.InvoiceNumber = i.InvoiceNumber AND ${isWaiting('a')})`;
const DEBTS = sql<InvoiceAging, [ownerId: number]>`SELECT * FROM bfruInvoiceAging a WHERE ${isWaiting('a')}`;

const UNSENT = sql<{ UnsentVal: number }, [ownerId: number, customerId: number]>`
  SELECT (SELECT TOTAL(a.InvoiceTotalVal - a.InvoicePaidVal) FROM bfruInvoiceAging a
      WHERE a.CustomerID = ?2 AND ${isWaiting('a')})
    - (SELECT TOTAL(p.InvoiceTotalPaidVal) FROM (${PAID.text}) p
      JOIN bfrdInvoiceAging d ON d.InvoiceType = p.InvoiceType AND d.InvoiceNumber = p.InvoiceNumber
      WHERE d.CustomerID = ?2) AS UnsentVal`;

const ownerOf = ({ core }: App): number => core.getIntSetting('ownerId', 0);

export async function notesAfterSync(app: App, tx: Transaction): Promise<void> {
  const notes = await tx.getData(NOTES, ownerOf(app));
  await tx.insertData({
    bfrdAdvanceNote: notes.map((note) => ({
      AdvanceNoteType: note.AdvanceNoteType,
      AdvanceNoteNumber: note.AdvanceNoteNumber,
      CustomerID: note.CustomerID,
      AdvanceNotePaymentVal: note.AdvanceNotePaymentVal,
      AdvanceNoteRemainingVal: note.AdvanceNotePaymentVal,
      AdvanceNoteDate: note.AdvanceNoteDate,
      WithPendingPayment: note.AdvanceNoteStatusID === 'P' ? 1 : 0,
    })),
  });
  for (const payment of await tx.getData(SPENT, ownerOf(app)))
    await spendNotes(tx, payment.CustomerID, [payment]);
}

export async function pointsAfterSync(app: App, tx: Transaction): Promise<void> {
  const moves = await tx.getData(POINTS, ownerOf(app));
  await tx.insertData({ bfrdLoyaltyProgramCustomerPointBalance: moves.map(withoutMarks) });
}

export async function debtsAfterSync(app: App, tx: Transaction): Promise<void> {
  const debts = await tx.getData(DEBTS, ownerOf(app));
  await tx.insertData({
    bfrdInvoiceAging: debts.map((debt) => ({
      ...withoutMarks(debt),
      InvoiceNearDueDate: debt.InvoiceDueDate,
      NewPaymentVal: 0,
    })),
  });
  await tx.executeEach(PAY.text, (await tx.getData(PAID, ownerOf(app))).map(paymentOf));
}

export async function balancesAfterSync(app: App, tx: Transaction): Promise<void> {
  await owe(tx, await tx.getData(DEBTS, ownerOf(app)));
  await tx.executeEach(RELIEVE.text, (await tx.getData(PAID, ownerOf(app))).map(paymentOf));
}

/** So much of what a customer owes here the company has not heard of. His balance holds it already. */
export const unsentBalance = async (app: App, tx: Transaction, customerId: number): Promise<number> =>
  app.utils.toMoney((await tx.getRecord(UNSENT, ownerOf(app), customerId))!.UnsentVal);

export const cashAfterSync = async (app: App, tx: Transaction): Promise<void> =>
  addMoneyInHand(tx, await tx.getData(PAYMENTS, ownerOf(app)));

/** What only the device's table has. */
function withoutMarks(row: object): Record<string, unknown> {
  const { HHUserID: _, Id: __, ...values } = row as Record<string, unknown>;
  return Object.fromEntries(Object.entries(values).filter(([column]) => !column.startsWith('_')));
}
