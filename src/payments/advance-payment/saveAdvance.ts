/** Saves money in advance: the note that tells of it, from which the customer can pay at once. */
import { toTolkaString } from '../../base/dates.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import { noteSource, paidInAdvance } from '../../core/product/money.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { AdvanceNoteDetail } from '../../data/tables/onlinePayments.ts';
import { type ChargedDocument, chargeChecks, tellCharge } from '../../documents/charge.ts';
import { confirmDocument, type DocumentDraft } from '../../documents/confirmDocument.ts';
import { receivePayments } from '../../documents/receivePayments.ts';
import type { Check } from '../../ui/asking/agree.ts';
import { readStanding } from '../../ui/payment/customerStanding.ts';
import { fieldLimits } from '../../ui/payment/fieldLimits.ts';
import { CUSTOMER_BALANCE } from '../../ui/payment/paymentKinds.ts';
import { onlinePayments, receiptLines } from '../../ui/payment/paymentOf.ts';
import type { AdvancedPaymentController } from './AdvancedPaymentController.ts';
import type { AdvancePayment } from './AdvancePayment.ts';

/**
 * What the checks need to know. It is kept this small so that a draft can be checked without a
 * voucher being confirmed.
 */
interface Facts {
  advance: AdvancePayment;
}
type Draft = DocumentDraft & Facts;

/**
 * Exactly 0 is refused as well, so no note without money is written.
 */
const isPaid: Check<Facts> = ({ advance: { payment } }) =>
  payment.InvoicePaymentVal > 0 ? undefined : { message: 'TotalAdvanceNoteLessOREqualZero' };

/** Of two, one could fail after the other had charged the customer. */
const isChargedOnce: Check<Facts> = ({ advance: { payment } }) =>
  onlinePayments(payment).length > 1 ? { message: 'OneOnlinePaymentOnly' } : undefined;

/**
 * Saving and printing a draft share these. The empty payment comes first, so that is what the user
 * hears of.
 */
export const advanceChecks = [isPaid, isChargedOnce] as const;

/** The payment, as terminals and wallets have to know it. */
export const chargedAdvance = (
  advance: AdvancePayment,
  vou: NumberedVoucher,
): Omit<ChargedDocument, 'rehearse'> => ({
  app: advance.app,
  id: advance.entered.id,
  CustomerID: advance.customer.CustomerID,
  due: advance.payment.InvoicePaymentVal,
  payments: advance.payments,
  online: onlinePayments(advance.payment),
  // Changed payments go back into the same `advance` that the note is written from later.
  pay: (payments) => advance.pay(payments),
  numbers: { transactionDate: toTolkaString(advance.app.core.getDate()), invoice: vou, receipt: vou },
});

/**
 * Fits the checks shared by charged documents to this draft. The document is built anew for each
 * check, so each sees the payment as it stands then.
 */
const isCharged = chargeChecks.map(
  (check): Check<Draft> =>
    ({ advance, rehearse, vou }) =>
      check({ ...chargedAdvance(advance, vou), rehearse }),
);

/**
 * Gives `confirmDocument` all that it needs to check, charge and write the note. The amounts are
 * read from `advance` inside functions, because the payment may still change on the way.
 */
export async function saveAdvance(screen: AdvancedPaymentController): Promise<void> {
  const { advance, app, asker, utils, vou } = screen;
  await confirmDocument(screen, {
    vou,
    asker,
    facts: { advance },
    checks: [
      ...advanceChecks,
      ...fieldLimits<Draft>(({ advance: { customer, payment }, vou }) => ({
        app,
        vou,
        CustomerID: customer.CustomerID,
        payment,
      })),
    ],
    total: () => utils.moneyText(advance.payment.InvoicePaymentVal),
    isPrinted: true,
    lastChecks: isCharged,
    // This `vou` hides the one of the screen: the note is written with the voucher that is handed
    // in here.
    write: (tx, save, { vou }) => writeAdvance(tx, save, advance, vou),
    menuCode: 'sales-advancedpayment',
    follow: [() => tellCharge(app, advance.payment)],
  });
}

/** The note, and all that changes with it. */
export async function writeAdvance(
  tx: Transaction,
  save: DocumentSave,
  advance: AdvancePayment,
  vou: NumberedVoucher,
): Promise<void> {
  // The inner call runs first: the rows are written, and then `count` books the money from what it
  // returns.
  await count(tx, save, advance, vou, await writeNote(tx, save, advance, vou));
  const { VouNumber, VouTypeID } = vou;
  const total = advance.payment.InvoicePaymentVal;
  await save.demand(advance.app.action.onConfirmAdvancePayment(tx, total, VouTypeID, VouNumber, save.date));
}

/**
 * Passed from `writeNote` to `count`, so the money is booked from the very rows that were written.
 */
interface Written {
  payments: AdvanceNoteDetail[];
  /** "P" as long as a part of the money has not arrived. */
  status: 'A' | 'P';
}

/** The rows of the note. Its draft is printed from them as well. */
export async function writeNote(
  tx: Transaction,
  save: DocumentSave,
  { app, customer, entered, payment, terms }: AdvancePayment,
  vou: NumberedVoucher,
): Promise<Written> {
  const { CustomerID } = customer;
  const { pendingTypes } = await readStanding(app, tx, CustomerID, save.date);
  // One pending part makes the whole note pending: 100 in cash with 50 of a pending type gives
  // "P". A pending type with 0 does not.
  const status = pendingTypes.some((type) => payment.totalOf(type) > 0) ? 'P' : 'A';
  // Without a department the column gets null.
  const { DepartmentID = null } = (await app.sales.getDepartment(tx)) ?? {};
  const note = {
    ...save.madeBy,
    AdvanceNoteType: vou.VouTypeID,
    AdvanceNoteNumber: vou.VouNumber,
    CustomerID,
    DepartmentID,
  };
  // `DrawerId` is taken out of each line and the rest is kept. The columns of the note are
  // repeated in each row, which ties it to its header.
  const payments = receiptLines(payment, vou.VouNumber, terms.CurrencyID).map(({ DrawerId: _, ...line }) => ({
    ...note,
    ...line,
  }));
  await save.insertData({
    bfruAdvanceNoteHeader: [
      {
        ...note,
        AdvanceNoteSerial: vou.CurrentSerial,
        AdvanceNoteRefNo: entered.ReceiptRefNo,
        Note: entered.ReceiptNote,
        AdvanceNotePaymentVal: payment.InvoicePaymentVal,
        AdvanceNoteRoundDiff: 0,
        AdvanceNoteStatusID: status,
        AdvanceNoteDate: save.date,
        AdvanceNoteFiscDate: save.fiscDate,
      },
    ],
    bfruAdvanceNoteDetail: payments,
  });
  return { payments, status };
}

/** The money is in the salesman's hand, and the customer can pay with the note. */
async function count(
  tx: Transaction,
  save: DocumentSave,
  { app, customer: { CustomerID }, payment }: AdvancePayment,
  vou: NumberedVoucher,
  { payments, status }: Written,
): Promise<void> {
  await receivePayments(app, tx, save, {
    receipt: vou,
    CustomerID,
    rows: payments,
    payment,
    sourceOf: noteSource,
  });
  // Nothing is spent yet, so what remains equals what was paid: a note of 300 starts with 300
  // left.
  const note = paidInAdvance({
    AdvanceNoteType: vou.VouTypeID,
    AdvanceNoteNumber: vou.VouNumber,
    CustomerID,
    AdvanceNotePaymentVal: payment.InvoicePaymentVal,
    AdvanceNoteRemainingVal: payment.InvoicePaymentVal,
    AdvanceNoteDate: save.date,
    WithPendingPayment: status === 'P' ? 1 : 0,
  });
  const fromBalance = payment.totalOf(CUSTOMER_BALANCE);
  // Without money from the balance, the note is all there is to post.
  if (fromBalance === 0) return save.post([note]);
  // It is one amount, however often it is paid from.
  const customer = await app.customer.getCustomer(tx, CustomerID);
  // The balance is read again in this transaction, as the page may have been open for a while. A
  // missing customer or balance counts as 0.
  const balance = app.utils.toMoney(customer?.CustomerPLBalance ?? 0);
  // The sum is compared, not each line: 100 and 60 would each fit into 150, but together they make
  // 160 and are refused.
  if (fromBalance > balance) save.refuse('CustomerPLBalanceNotCoverPayment', app.utils.moneyText(balance));
  // Both go in one post, so the balance falls by what the note gains from it: with 150 moved, 150
  // becomes 0.
  await save.post([
    note,
    {
      source: noteSource(vou),
      table: 'bfrdCustomer',
      key: { CustomerID },
      add: { CustomerPLBalance: -fromBalance },
    },
  ]);
}
