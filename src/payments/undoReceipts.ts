/**
 * Takes back what was paid for one invoice that stays: the money leaves the salesman's hand, what was paid from advance payments and points is
 * the customer's again, and the company hears that the receipts are cancelled. What an online service has taken becomes an advance payment.
 */
import type { App } from '../app.ts';
import { messages } from '../base/translations.ts';
import { owed, owedMore, standingOf } from '../core/product/money.ts';
import type { DocumentName } from '../core/product/posting.ts';
import type { DocumentSave } from '../core/product/saveDocument.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import type { InvoiceAgingRow, InvoiceHeader } from '../data/tables/invoices.ts';
import type { PointTransaction } from '../data/tables/loyaltyProgrammes.ts';
import type { ReceiptInvoice } from '../data/tables/receipts.ts';
import { postPoints, sharePoints } from '../documents/pointMoves.ts';
import type { Objection } from '../ui/asking/agree.ts';
import { ofMoneyAndGoods } from './cancelChecks.ts';
import { refuseCancelled } from './openCancellations.ts';
import { SAVED, type SavedDocument } from './savedSale.ts';
import { undo } from './undoSale.ts';

messages({
  InvoicePaidByCard: [
    '{0} was paid by card, so it stays paid',
    'تم دفع {0} بالبطاقة، فتبقى مدفوعة',
    '{0} a été payée par carte et reste payée',
  ],
  InvoicePaidWithOthers: [
    '{0} was paid together with other invoices, so it stays paid',
    'دُفعت {0} مع فواتير أخرى، فتبقى مدفوعة',
    "{0} a été payée avec d'autres factures et reste payée",
  ],
  InvoicePaidElsewhere: [
    'What was paid for {0} is not on this device',
    'سند دفع {0} غير موجود على هذا الجهاز',
    "Le paiement de {0} n'est pas sur cet appareil",
  ],
});

/** Those that count, with what came along with them: money left over, and what the customer has earned by paying. */
const RECEIPTS = sql<SavedDocument, [type: number, number: string]>`
  WITH RECURSIVE saved AS (${SAVED}), receipt AS (
    SELECT s.* FROM saved s JOIN bfruReceiptInvoice i ON i.ReceiptType = s.VouTypeID AND i.ReceiptNumber = s.VouNumber
    WHERE i.InvoiceType = ? AND i.InvoiceNumber = ?
    UNION SELECT d.* FROM receipt r JOIN saved d ON d.WithType = r.VouTypeID AND d.WithNumber = r.VouNumber)
  SELECT * FROM receipt WHERE StatusID <> 'C'`;

/** Geidea, Nearpay and SPAN machines pay nothing back here. */
const BY_CARD = 'PaymentType IN (13, 34, 35)';
const PAYMENTS = sql<{ isByCard: 0 | 1; invoices: number }, [receipts: string]>`
  SELECT EXISTS (SELECT 1 FROM bfruReceiptDetail d WHERE d.ReceiptType = h.ReceiptType AND d.ReceiptNumber = h.ReceiptNumber
      AND ${BY_CARD}) AS isByCard,
    (SELECT COUNT(*) FROM bfruReceiptInvoice i WHERE i.ReceiptType = h.ReceiptType AND i.ReceiptNumber = h.ReceiptNumber) AS invoices
  FROM bfruReceiptHeader h JOIN json_each(?) r ON h.ReceiptType = r.value ->> '$.VouTypeID' AND h.ReceiptNumber = r.value ->> '$.VouNumber'`;

/** Why an invoice stays paid, if it does. */
async function paidForGood(tx: Transaction, invoice: DocumentName): Promise<Objection | undefined> {
  const receipts = await tx.getData(RECEIPTS, invoice.VouTypeID, invoice.VouNumber);
  const payments = await tx.getData(PAYMENTS, JSON.stringify(receipts));
  const because = (message: string): Objection => ({ message, params: [invoice.VouNumber] });
  if (payments.length === 0) return because('InvoicePaidElsewhere');
  if (payments.some(({ isByCard }) => isByCard)) return because('InvoicePaidByCard');
  return payments.some(({ invoices }) => invoices > 1) ? because('InvoicePaidWithOthers') : undefined;
}

/** Answers how many online payments are the customer's again: `sales.settlePayments` keeps them for him. */
export async function undoReceipts(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  invoice: DocumentName,
): Promise<number> {
  await refuseCancelled(tx, save, [invoice]);
  const fault = await paidForGood(tx, invoice);
  if (fault) save.refuse(fault.message, ...fault.params!);
  await returnPaidPoints(app, tx, save, invoice);
  const documents = await tx.getData(RECEIPTS, invoice.VouTypeID, invoice.VouNumber);
  return undo(app, tx, save, { voucher: documents[0]!, documents }, { reasons: ofMoneyAndGoods });
}

/** What was paid of it as it was made. */
const PAID_AT_ONCE = sql<
  InvoiceHeader & Pick<ReceiptInvoice, 'ReceiptPaymentVal' | 'InvoiceCustomAllowance'>,
  Name
>`
  SELECT h.*, r.ReceiptPaymentVal, r.InvoiceCustomAllowance FROM bfruReceiptInvoice r
  JOIN bfruInvoiceHeader h ON h.InvoiceType = r.InvoiceType AND h.InvoiceNumber = r.InvoiceNumber
  WHERE r.ReceiptType = ? AND r.ReceiptNumber = ?`;
const LEFT = sql<
  InvoiceAgingRow,
  Name
>`SELECT * FROM bfruInvoiceAging WHERE InvoiceType = ? AND InvoiceNumber = ?`;
type Name = [type: number, number: string];

/** Before a receipt is cancelled with which a credit invoice was paid as it was made: its customer owes that money from now on. */
export async function oweAgain(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  receipt: DocumentName,
): Promise<void> {
  const paid = (await tx.getRecord(PAID_AT_ONCE, receipt.VouTypeID, receipt.VouNumber))!;
  const { CustomerID, InvoiceDate, InvoiceNumber, InvoiceTotalVal, InvoiceType, LineOfBusinessID } = paid;
  const invoice = { VouTypeID: InvoiceType, VouNumber: InvoiceNumber };
  await refuseCancelled(tx, save, [invoice]);
  await returnPaidPoints(app, tx, save, invoice);
  const value = app.utils.toMoney(paid.ReceiptPaymentVal + paid.InvoiceCustomAllowance);
  const { InvoiceDueDate, InvoiceNearDueDate } = await standingOf(app, tx, CustomerID, InvoiceDate);
  const debt = { InvoiceType, InvoiceNumber, CustomerID, InvoiceDate, InvoiceDueDate, InvoiceTotalVal };
  const known = { ...debt, InvoiceNearDueDate, LineOfBusinessID, PaymentStatusID: 'N' };
  const left = await tx.getRecord(LEFT, InvoiceType, InvoiceNumber);
  if (left) {
    const dt = { InvoicePaidVal: app.utils.toMoney(left.InvoicePaidVal - value) };
    await tx.updateData({ bfruInvoiceAging: [{ pk: { InvoiceType, InvoiceNumber }, dt }] });
    return save.post(owedMore(known, value));
  }
  await save.insertData({ bfruInvoiceAging: [{ ...debt, InvoicePaidVal: 0, PaymentStatusID: 'N' }] });
  await save.post(owed(app, { ...known, InvoicePaidVal: 0 }));
}

const PAID_IN_POINTS = sql<{ Value: number }, [type: number, number: string]>`
  SELECT TOTAL(d.PaymentVal) AS Value FROM bfruReceiptHeader h
  JOIN bfruReceiptDetail d ON d.ReceiptType = h.ReceiptType AND d.ReceiptNumber = h.ReceiptNumber AND d.PaymentType = 11
  WHERE h.DocumentType = ? AND h.DocumentNumber = ? AND h.ReceiptStatusID <> 'C'`;
const SPENT = sql<PointTransaction, [type: number, number: string]>`
  SELECT * FROM bfruLoyaltyProgramPointTransaction WHERE DocumentTypeID = ? AND DocumentNumber = ? AND PointValue < 0 ORDER BY Id DESC`;

/** What was paid with points as the invoice was made stands with the invoice, among others that have earned a discount. */
async function returnPaidPoints(
  { utils }: App,
  tx: Transaction,
  save: DocumentSave,
  document: DocumentName,
): Promise<void> {
  const { VouNumber, VouTypeID } = document;
  const { Value } = (await tx.getRecord(PAID_IN_POINTS, VouTypeID, VouNumber))!;
  if (Value === 0) return;
  const spent = await tx.getData(SPENT, VouTypeID, VouNumber);
  const earned = spent.map((points) => ({
    ...points,
    PointTransactionID: points.RefPointTransactionID!,
    PointTransactionDate: points.RefPointTransactionDate!,
  }));
  const { date, fiscDate } = save;
  const of = {
    document,
    CustomerID: spent[0]!.CustomerID,
    date,
    fiscDate,
    toMoney: (value: number) => utils.toMoney(value),
  };
  const { moves } = sharePoints(of, Value, earned, ({ PointValue }) => -PointValue);
  await postPoints(save, moves);
}
