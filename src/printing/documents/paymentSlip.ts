/** The slip of a payment that a terminal has taken: printed alone, or after the receipt or the invoice that was paid with it. */
import type { App } from '../../app.ts';
import { toTolkaDate } from '../../base/dates.ts';
import { readObject } from '../../base/encodings.ts';
import { messages } from '../../base/translations.ts';
import { filledFrom } from '../../core/utils/qrPayload.ts';
import { sql } from '../../data/sql.ts';
import type { PaymentAttempt } from '../../data/tables/onlinePayments.ts';
import type { PrintRow } from '../printData.ts';
import { type PrintRecord, printedDocument } from '../printedDocument.ts';

type Payment = Pick<PaymentAttempt, 'PaymentRequestDate' | 'PaymentResponseBody'>;

const PAYMENT = sql<Payment, [id: string]>`
  SELECT VoucherPaymentTransactionID, VoucherType, VoucherNumber, CustomerID, PaymentType, PaymentVal,
    PaymentTransactionStatusID, PaymentUniqueID, PaymentRequestDate, PaymentResponseDate, PaymentResponseBody
  FROM bfruVoucherPaymentTransaction WHERE VoucherPaymentTransactionID = ?`;

/** Together with what the terminal has answered. An answer that cannot be read keeps nobody from his slip. */
const slipOf = (payment: Payment) =>
  filledFrom(
    { ...payment, PaymentRequestDate: toTolkaDate(payment.PaymentRequestDate) },
    answerOf(payment.PaymentResponseBody),
  );

/** The receipt of the terminal lies somewhere in its answer, or the reason why there is none. */
function answerOf(reply: string | null): PrintRow {
  const answer = readObject(reply);
  const [asked] = [answer.message].flat().filter(isRecord);
  if (asked) return { ...flat(asked), amount: asked.formatted_amount };
  if (!isRecord(answer.result)) return flat(answer);
  const { approved_receipts, declined_receipt, receipts, rejection_message } = answer.result;
  const receipt = [approved_receipts, declined_receipt, receipts].flat().find(isRecord);
  return receipt ? flat(receipt) : { rejection_message };
}

const isRecord = (value: unknown): value is PrintRow =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** What lies within has the whole way there as its name, as in `merchant_name_english`. */
const flat = (record: PrintRow, way = ''): PrintRow =>
  Object.assign(
    {},
    ...Object.entries(record).map(([name, value]) =>
      isRecord(value) ? flat(value, `${way}${name}_`) : { [way + name]: value },
    ),
  );

const CODE = 'E-Payments';

export default printedDocument({
  codes: [CODE],
  layout: 212,
  needs: ['ePaymentData'],
  read: async ({ tx, VoucherPaymentTransactionID: id }) => ({
    ePaymentData: (await tx.getData(PAYMENT, String(id))).map(slipOf),
  }),
  isDirect: true,
  log: {
    saved: 'electronicPayments',
    value: 'PaymentVal',
    type: 'VoucherType',
    number: 'VoucherNumber',
    date: 'PaymentRequestDate',
  },
});

/** The values of `EPaymentPrintingBehaviour` with which a slip comes after the paper. */
const Behaviour = { asked: 2, always: 3 };

/** Prints the slip after the paper of a document, as the company wants it for the customer who is visited. */
export async function printSlip(app: App, { voucherPaymentTransactionID: id, ...paid }: PrintRecord) {
  const { core, data, printing, tolka } = app;
  const customerId = core.getIntSetting('VisitCustomerID', 0);
  const behaviour = tolka.getCustomerSetting('EPaymentPrintingBehaviour', customerId, 1);
  if (!id || !Object.values(Behaviour).includes(behaviour)) return;
  if (!(await data.transaction((tx) => tx.getRecord(PAYMENT, id)))) return;
  if (behaviour === Behaviour.asked && (await core.showConfirmMessage('ConfirmPrintPayment')) !== true)
    return;
  const slip = { ...paid, VoucherCode: CODE, VoucherPaymentTransactionID: id };
  await printing.print({ ...slip, countedAs: `${CODE} ${paid.VoucherNumber}` }, true);
}

messages({
  ConfirmPrintPayment: [
    'Print the slip of the card payment too?',
    'هل تريد طباعة إيصال الدفع بالبطاقة أيضًا؟',
    'Imprimer aussi le ticket du paiement par carte ?',
  ],
  'ConfirmPrintPayment.yes': ['Print', 'طباعة', 'Imprimer'],
});
