import { sql } from '../../../src/data/sql.ts';
import { isOwn } from '../../../src/data/sync/upload/queries.ts';
import { writeDelay } from '../../../src/payments/cash-invoices/delayPayment.ts';
import { documentKind } from '../documentKind.ts';
import { CANCELLED_TOGETHER } from './cancellations.ts';

const PAID = sql<{ InvoiceType: number; InvoiceNumber: string }>`
  SELECT InvoiceType, InvoiceNumber FROM bfruInvoiceHeader WHERE InvoiceType = 4 AND InvoiceStatusID = 'A' AND InvoiceIsUnpaid = 0
    AND ${isOwn()}`;

/** A cash invoice that was paid is not paid after all. Collections may pay it again. */
export default documentKind(
  async (app, random) => {
    const invoice = random.pick(await app.data.transaction((tx) => tx.getData(PAID)));
    if (!invoice) return;
    await app.tolka
      .saveDocument(async (tx, save) => {
        await writeDelay(app, tx, save, invoice);
        return true;
      })
      .catch((error) => {
        // It may have been paid by card, or together with others, the money be gone, or it is about to be cancelled.
        if (
          !/Refused: (InvoicePaid|PaidCashIsGone|PaymentHandedOn|CancellationUnanswered)/.test(String(error))
        )
          throw error;
      });
  },
  undefined,
  // With the invoice its receipts change, what these had left over, and what the customer has earned by paying.
  { changesEarlier: CANCELLED_TOGETHER },
);
