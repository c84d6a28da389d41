/**
 * Earlier versions of the app kept no ledger. What their documents have changed is in the company's tables already, and is written down
 * once, so that it is there to be added again after the next download, or taken back.
 */
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { InvoiceAgingRow, InvoiceHeader } from '../../data/tables/invoices.ts';
import type { PointTransaction } from '../../data/tables/loyaltyProgrammes.ts';
import type { AdvanceNoteHeader } from '../../data/tables/onlinePayments.ts';
import type { ReceiptDetail, ReceiptHeader, ReceiptInvoice } from '../../data/tables/receipts.ts';
import type { ReturnHeader } from '../../data/tables/returns.ts';
import { dayWork } from './dayCounters.ts';
import { type Posting, remember } from './ledger.ts';
import { moneyInHand, movedPoints, owed, paid, paidInAdvance, spentNotes } from './money.ts';

const DONE = 'hasLedger';

const DEBTS = sql<InvoiceAgingRow>`SELECT * FROM bfruInvoiceAging ORDER BY Id`;
const NOTES = sql<AdvanceNoteHeader>`SELECT * FROM bfruAdvanceNoteHeader WHERE AdvanceNoteStatusID <> 'C' ORDER BY Id`;
const POINTS = sql<PointTransaction>`SELECT * FROM bfruLoyaltyProgramPointTransaction ORDER BY Id`;
const RECEIPTS = sql<ReceiptHeader>`SELECT * FROM bfruReceiptHeader WHERE ReceiptStatusID <> 'C' ORDER BY Id`;
const PAYMENTS = sql<ReceiptDetail, [type: number, number: string]>`
  SELECT * FROM bfruReceiptDetail WHERE ReceiptType = ? AND ReceiptNumber = ? ORDER BY Id`;
const PAID = sql<ReceiptInvoice, [type: number, number: string]>`
  SELECT * FROM bfruReceiptInvoice WHERE ReceiptType = ? AND ReceiptNumber = ? ORDER BY Id`;
/** A gift is worth something, but nobody has sold it. */
const SOLD = sql<InvoiceHeader>`SELECT * FROM bfruInvoiceHeader WHERE InvoiceStatusID = 'A' AND (OrderType IS NULL
  OR OrderType NOT IN (SELECT VouTypeID FROM bfrdOwnerVou WHERE VouTypeCode = 'GIFTORDER')) ORDER BY Id`;
const RETURNED = sql<ReturnHeader>`SELECT * FROM bfruReturnHeader WHERE ReturnStatusID = 'A' ORDER BY Id`;

export async function rememberEarlierWork(tx: Transaction): Promise<void> {
  if (tx.getSetting(DONE)) return;
  tx.setSetting(DONE, 1);
  const postings: Posting[] = [];
  for (const debt of await tx.getData(DEBTS))
    postings.push(...owed({ ...withoutMarks(debt), InvoiceNearDueDate: debt.InvoiceDueDate }));
  for (const note of await tx.getData(NOTES)) {
    const {
      AdvanceNoteDate,
      AdvanceNoteNumber,
      AdvanceNotePaymentVal,
      AdvanceNoteStatusID,
      AdvanceNoteType,
    } = note;
    postings.push(
      paidInAdvance({
        ...{ AdvanceNoteType, AdvanceNoteNumber, CustomerID: note.CustomerID, AdvanceNotePaymentVal },
        ...{ AdvanceNoteRemainingVal: AdvanceNotePaymentVal, AdvanceNoteDate },
        WithPendingPayment: AdvanceNoteStatusID === 'P' ? 1 : 0,
      }),
    );
  }
  for (const points of await tx.getData(POINTS)) postings.push(movedPoints(withoutMarks(points)));
  for (const receipt of await tx.getData(RECEIPTS)) postings.push(...(await ofReceipt(tx, receipt)));
  for (const { InvoiceDate, InvoiceNumber, InvoiceTotalVal, InvoiceType } of await tx.getData(SOLD))
    postings.push(
      ...dayWork(
        InvoiceDate,
        { invoice: { VouTypeID: InvoiceType, VouNumber: InvoiceNumber } },
        { sold: InvoiceTotalVal },
      ),
    );
  for (const { ReturnDate, ReturnNumber, ReturnTotalVal, ReturnType } of await tx.getData(RETURNED))
    postings.push(
      ...dayWork(
        ReturnDate,
        { return: { VouTypeID: ReturnType, VouNumber: ReturnNumber } },
        { returned: ReturnTotalVal },
      ),
    );
  await remember(tx, postings);
}

async function ofReceipt(tx: Transaction, header: ReceiptHeader): Promise<Posting[]> {
  const { CustomerID, DocumentNumber, ReceiptDate, ReceiptNumber, ReceiptType } = header;
  const receipt = { VouTypeID: ReceiptType, VouNumber: ReceiptNumber };
  const payments = await tx.getData(PAYMENTS, ReceiptType, ReceiptNumber);
  // An invoice that was paid as it was made owes only the rest.
  const invoices = (await tx.getData(PAID, ReceiptType, ReceiptNumber)).filter(
    ({ InvoiceNumber }) => InvoiceNumber !== DocumentNumber,
  );
  return [
    ...moneyInHand(receipt, payments),
    ...spentNotes(receipt, CustomerID, payments),
    ...paid(receipt, CustomerID, invoices),
    ...dayWork(ReceiptDate, { receipt }, { payments }),
  ];
}

/** What only the device's table has. */
function withoutMarks<Row extends object>(row: Row): Row {
  const { HHUserID: _, Id: __, ...values } = row as Record<string, unknown>;
  return Object.fromEntries(Object.entries(values).filter(([column]) => !column.startsWith('_'))) as Row;
}
