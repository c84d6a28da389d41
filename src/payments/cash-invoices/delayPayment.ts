/** The payment of a cash invoice is delayed: what was paid for it goes back, and its customer owes it. */
import type { App } from '../../app.ts';
import { owed, standingOf } from '../../core/product/money.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { InvoiceHeader } from '../../data/tables/invoices.ts';
import type { ReceiptInvoice } from '../../data/tables/receipts.ts';
import { endRehearsal, rehearse } from '../../documents/confirmDocument.ts';
import { markUnpaid } from '../../documents/payDebts.ts';
import type { ApprovalDetails } from '../../ui/access-card/Approvals.ts';
import { agree, type Check, type SlowCheck } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { undoReceipts } from '../undoReceipts.ts';
import type { CashInvoice } from './queries.ts';

// Whether he may ------------------------------------------------------------------------------------------------------

interface Facts {
  app: App;
  invoice: CashInvoice;
  /** What his customers have not paid yet of their cash invoices. */
  unpaid: number;
}

/** The values of `AllowPaymentDelayForCashInvoices`. */
const Delay = { refused: 1, allowed: 2, approved: 3 };
/** The values of `AllowExceedMaxUnpaidPaymentsValue`. */
const Excess = { refused: 1, approved: 3 };

const delayOf = ({ app, invoice }: Facts): number =>
  app.tolka.getCustomerSetting('AllowPaymentDelayForCashInvoices', invoice.CustomerID, Delay.refused);
/** With any other value the company has not said that he may. */
const mayDelay = (facts: Facts): boolean => [Delay.allowed, Delay.approved].includes(delayOf(facts));
const excessOf = ({ app }: Facts): number =>
  app.tolka.getSetting('AllowExceedMaxUnpaidPaymentsValue', Excess.refused);
const mostUnpaid = ({ app }: Facts): number => app.tolka.getSetting('MaxUnpaidPaymentsValue', 0);

const isAllowed: Check<Facts> = (facts) =>
  delayOf(facts) === Delay.refused ? { message: 'NotAllowedPaymentDelayForCashInvoices' } : undefined;

/** The invoice that leads beyond the limit is still allowed; the next one is not. */
const isWithinLimit: Check<Facts> = (facts) => {
  const { app, unpaid } = facts;
  return excessOf(facts) === Excess.refused && unpaid > mostUnpaid(facts)
    ? {
        message: 'ExceedMaxUnpaidPaymentsValue',
        params: [unpaid, mostUnpaid(facts)].map((value) => app.utils.moneyText(value)),
      }
    : undefined;
};

/** Whatever speaks against it he reads before he asks a supervisor. */
const canGoBack: SlowCheck<Facts> = async ({ app, invoice }) => {
  const isPossible = await rehearse(() => saveDelay(app, invoice, async () => endRehearsal()));
  return isPossible ? undefined : { message: 'InvoicePaidElsewhere', ask: async () => false };
};

const isConfirmed: Check<Facts> = ({ app, invoice }) => ({
  message: 'MarkInvoiceAsUnpaid',
  params: [invoice.InvoiceNumber, app.utils.moneyText(invoice.InvoiceTotalVal)],
  isQuestion: true,
});

const detailsOf = ({ invoice }: Facts): ApprovalDetails => ({
  ACCustomField3: invoice.CustomerID,
  reasons: 'ifWanted',
  ACCustomField9: JSON.stringify({ HeaderNetValue: invoice.InvoiceTotalVal }),
});

const isApproved: Check<Facts> = (facts) =>
  delayOf(facts) === Delay.approved
    ? { message: 'ALLOWDELAYCSHINV', approval: 'ALLOWDELCSHINV', details: detailsOf(facts) }
    : undefined;

const isExcessApproved: Check<Facts> = (facts) => {
  const { app, invoice, unpaid } = facts;
  const after = app.utils.toMoney(unpaid + invoice.InvoiceTotalVal);
  return mayDelay(facts) && excessOf(facts) === Excess.approved && after > mostUnpaid(facts)
    ? {
        message: 'ALLOWEXDMAXPAY',
        approval: 'ALLOWEXDMAXPAY',
        details: detailsOf(facts),
        params: [after, mostUnpaid(facts)].map((value) => app.utils.moneyText(value)),
      }
    : undefined;
};

const checks = [isAllowed, isWithinLimit, canGoBack, isConfirmed, isApproved, isExcessApproved];

/** An approval is good for this invoice alone. */
export async function delayPayment(app: App, invoice: CashInvoice): Promise<void> {
  const { core, data, sales, tolka } = app;
  const asker = new UserAsker(app);
  const owner = await data.transaction((tx) => tolka.getOwner(tx));
  const facts = { app, invoice, unpaid: owner?.OwnerUnpaidInvoicesValue ?? 0 };
  if (!(await agree(checks, facts, asker)) || !mayDelay(facts)) return;
  const { InvoiceDate, InvoiceNumber, InvoiceType } = invoice;
  const saved = await core.busy('Loading', () =>
    saveDelay(app, invoice, (tx) =>
      asker.approvals.save(tx, { type: InvoiceType, number: InvoiceNumber, date: InvoiceDate }),
    ),
  );
  if (!saved) return;
  if (saved.released > 0) core.run(() => sales.settlePayments(0));
  core.tell('InvoiceIsUnpaid', [InvoiceNumber]);
}

// The save ------------------------------------------------------------------------------------------------------------

/** Answers how many online payments are the customer's again; nothing when it was refused, which the user knows. */
const saveDelay = (app: App, invoice: CashInvoice, end: (tx: Transaction) => Promise<unknown>) =>
  app.tolka.saveDocument(async (tx, save) => {
    const released = await writeDelay(app, tx, save, invoice);
    await end(tx);
    return { released };
  });

const INVOICE = sql<InvoiceHeader, [type: number, number: string]>`
  SELECT * FROM bfruInvoiceHeader WHERE InvoiceType = ? AND InvoiceNumber = ? AND InvoiceStatusID = 'A'`;
/** The receipt that was made with it. Goods that came back with it have paid their part for good. */
const PAID_AT_ONCE = sql<ReceiptInvoice, [type: number, number: string]>`
  SELECT i.* FROM bfruReceiptInvoice i JOIN bfruReceiptHeader h ON h.ReceiptType = i.ReceiptType AND h.ReceiptNumber = i.ReceiptNumber
  WHERE h.DocumentType = i.InvoiceType AND h.DocumentNumber = i.InvoiceNumber AND h.ReceiptStatusID <> 'C'
    AND i.InvoiceType = ? AND i.InvoiceNumber = ?`;

/** Answers how many online payments are the customer's again. */
export async function writeDelay(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  { InvoiceNumber, InvoiceType }: Pick<CashInvoice, 'InvoiceType' | 'InvoiceNumber'>,
): Promise<number> {
  const { action, utils } = app;
  const invoice = await tx.getRecord(INVOICE, InvoiceType, InvoiceNumber);
  if (!invoice) return save.refuse('InvoicePaidElsewhere', InvoiceNumber);
  const { CustomerID, InvoiceDate, InvoiceTotalVal, LineOfBusinessID } = invoice;
  const atOnce = await tx.getRecord(PAID_AT_ONCE, InvoiceType, InvoiceNumber);
  const value = atOnce ? atOnce.ReceiptPaymentVal + atOnce.InvoiceCustomAllowance : 0;
  const { InvoiceDueDate, InvoiceNearDueDate } = await standingOf(app, tx, CustomerID, InvoiceDate);
  const debt = {
    InvoiceType,
    InvoiceNumber,
    CustomerID,
    InvoiceDate,
    InvoiceDueDate,
    InvoiceTotalVal,
    InvoicePaidVal: utils.toMoney(InvoiceTotalVal - value),
    PaymentStatusID: 'N',
  };
  if (value > 0) await save.insertData({ bfruInvoiceAging: [debt] });
  // What was collected later comes back to the debt that it had paid, and which the company may have dropped since.
  await save.post(owed(app, { ...debt, InvoiceNearDueDate, LineOfBusinessID }));
  const released = await undoReceipts(app, tx, save, { VouTypeID: InvoiceType, VouNumber: InvoiceNumber });
  await markUnpaid(tx, [invoice]);
  const document = [InvoiceType, InvoiceNumber, save.date] as const;
  await save.demand(action.onCashPaymentManagement(tx, CustomerID, true, InvoiceTotalVal, ...document));
  return released;
}
