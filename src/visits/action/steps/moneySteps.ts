/** Payments, credit and debit notes. */
import type { Moment } from '../../../base/dates.ts';
import { type LogDocument, type LogFlag, type LogNote, type LogText, steps } from '../LogSteps.ts';

/**
 * A payment belongs to the visited customer unless the caller passes another; the default is
 * worked out at each call, so it follows the current visit. The steps built by fields.savedValue
 * choose differently: the override comes first, then the visited customer, then the given one,
 * then 0. While 57 is visited, a given 80 is still stored as "57", and only an override of 90
 * gives "90"; without a visit 80 is used. In the debit note the visit state must come after the
 * spread, since fields.note has already set that field from the visited customer.
 */
const kinds = steps(({ step, fields }) => ({
  onConfirmPayment: step(
    21,
    (
      value: number,
      type: number,
      number: string,
      date: Moment,
      /** Other steps store the opposite: here 1 stands for a new one. */
      isNew: LogFlag,
      text2?: LogText,
      text3?: LogText,
      flag1?: LogFlag,
      acCode?: LogText,
      customerId = Number(fields.visitCustomer),
    ) => ({
      ...fields.customerDocument(customerId, type, number, date),
      HHLogCustomCharField2: text2,
      HHLogCustomCharField3: text3,
      HHLogCustomIntField1: flag1 ? 1 : 0,
      HHLogCustomIntField2: isNew ? 1 : 0,
      HHLogCustomNumField: value,
      HHLogACCode: acCode,
    }),
  ),
  onConfirmAdvancePayment: step(370, (value: number, ...document: LogDocument) => ({
    ...fields.visitDocument(...document),
    HHLogCustomNumField: value,
  })),
  onCancelAdvancePayment: step(371, fields.savedValue),
  onConfirmCreditNote: step(134, fields.note),
  onConfirmCreditNoteRequest: step(374, fields.savedValue),
  onConfirmDebitNote: step(244, (...note: LogNote) => ({
    ...fields.note(...note),
    HHLogCustomIntField1: fields.visitState(note[0]),
  })),
  /** An invoice was marked as unpaid, or as paid after all. */
  onCashPaymentManagement: step(
    197,
    (customerId: number, isUnpaid: LogFlag, value: number, ...invoice: LogDocument) => ({
      ...fields.customerDocument(customerId, ...invoice),
      HHLogCustomIntField1: fields.visitState(),
      HHLogCustomIntField2: isUnpaid ? 0 : 1,
      HHLogCustomNumField: value,
    }),
  ),
  onRejectCashTransfer: step(372, (number: string, type: number, date: Moment) =>
    fields.document(type, number, date),
  ),
  /** A card machine was set up. */
  onConfirmSpanMachine: step(
    373,
    (date: Moment, description: string, deviceModel: string, deviceNumber: string) => ({
      HHLogCustomCharField2: description,
      HHLogCustomCharField3: deviceModel,
      HHLogCustomCharField4: deviceNumber,
      HHLogTransDate: date,
    }),
  ),
}));
export default kinds;

/**
 * Types only: callers of LogSteps see the optional customerId of a payment through this merge.
 */
declare module '../LogSteps.ts' {
  interface LogSteps extends ReturnType<typeof kinds> {}
}
