/** Invoices that are paid after they were made: what a document pays of them, and which cash invoices still wait for their money. */
import type { App } from '../app.ts';
import { messages } from '../base/translations.ts';
import { CASH_INVOICE, paid } from '../core/product/money.ts';
import type { DocumentName } from '../core/product/posting.ts';
import type { DocumentSave } from '../core/product/saveDocument.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import { LEFT_TO_PAY } from '../data/tables/customers.ts';
import type { InvoiceHeader } from '../data/tables/invoices.ts';
import type { ReceiptInvoice } from '../data/tables/receipts.ts';

messages({
  InvoicePaidMeanwhile: [
    'What is left of invoice {0} has changed',
    'تغيّر المبلغ المتبقي من الفاتورة {0}',
    'Le reste dû de la facture {0} a changé',
  ],
  'InvoicePaidMeanwhile.more': [
    'The list shows what is open now. Look at the payment again.',
    'تعرض القائمة المبالغ الحالية. راجع الدفع مرة أخرى.',
    'La liste montre ce qui est ouvert maintenant. Vérifiez le paiement.',
  ],
});

type InvoiceName = Pick<InvoiceHeader, 'InvoiceType' | 'InvoiceNumber'>;

interface PaidDebts {
  receipt: DocumentName;
  CustomerID: number;
  invoices: readonly Pick<ReceiptInvoice, keyof InvoiceName | 'InvoiceTotalPaidVal'>[];
}

const LEFT = sql<{ Rest: number }, [type: number, number: string]>`
  SELECT ${LEFT_TO_PAY} AS Rest FROM bfrdInvoiceAging WHERE InvoiceType = ? AND InvoiceNumber = ?`;

/** Another document may have paid them since they were read, and one that is about to be cancelled takes the money with it. */
export async function payDebts(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  { CustomerID, invoices, receipt }: PaidDebts,
): Promise<void> {
  const toMoney = (value: number) => app.utils.toMoney(value);
  for (const { InvoiceNumber, InvoiceTotalPaidVal, InvoiceType } of invoices) {
    await app.sales.refuseCancelled(tx, save, [{ VouTypeID: InvoiceType, VouNumber: InvoiceNumber }]);
    const debt = await tx.getRecord(LEFT, InvoiceType, InvoiceNumber);
    if (toMoney(debt?.Rest ?? 0) < toMoney(InvoiceTotalPaidVal))
      save.refuse('InvoicePaidMeanwhile', InvoiceNumber);
  }
  await save.post(paid(app, receipt, CustomerID, invoices));
  await markUnpaid(tx, invoices);
}

/** Those whose mark says something else than the customer's debts. */
const WRONGLY_MARKED = sql<
  InvoiceName & Pick<InvoiceHeader, 'InvoiceIsUnpaid'>,
  [type: number, names: string]
>`
  SELECT InvoiceType, InvoiceNumber, 1 - InvoiceIsUnpaid AS InvoiceIsUnpaid FROM bfruInvoiceHeader h
  WHERE InvoiceType = ? AND InvoiceStatusID = 'A' AND InvoiceNumber IN (SELECT value FROM json_each(?))
    AND InvoiceIsUnpaid <> EXISTS (SELECT 1 FROM bfrdInvoiceAging d
      WHERE d.InvoiceType = h.InvoiceType AND d.InvoiceNumber = h.InvoiceNumber AND ${LEFT_TO_PAY} > 0)`;

/** A cash invoice is unpaid as long as anything of it is owed. */
export async function markUnpaid(tx: Transaction, invoices: readonly InvoiceName[]): Promise<void> {
  const names = JSON.stringify(invoices.map(({ InvoiceNumber }) => InvoiceNumber));
  const changes = (await tx.getData(WRONGLY_MARKED, CASH_INVOICE, names)).map(
    ({ InvoiceIsUnpaid, ...pk }) => ({
      pk,
      dt: { InvoiceIsUnpaid },
    }),
  );
  if (changes.length > 0) await tx.updateData({ bfruInvoiceHeader: changes });
}
