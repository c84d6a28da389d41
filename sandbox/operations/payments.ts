/** What terminals say while payments are taken with them: `company.uploaded('PaymentTypeLog')` has it step by step. */
import { operations } from '../operation.ts';

const COLUMNS = [
  'paymentType',
  'paymentRequestHeader',
  'paymentRequestJson',
  'paymentResponseStatus',
  'paymentResponseJson',
  'voucherPaymentTransactionID',
];

export default operations(({ records }) => ({
  PaymentTypeLogInsert: async (fields, owner) => {
    const step = COLUMNS.map((column) => fields[column.toLowerCase()] || null);
    await (await records).take(owner.id, crypto.randomUUID(), { PaymentTypeLog: { f: COLUMNS, d: [step] } });
    return { success: true };
  },
}));
