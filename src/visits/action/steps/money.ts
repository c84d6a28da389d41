/** Payments, credit and debit notes. */
import type { Moment } from '../../../base/dates.ts';
import { steps } from '../LogSteps.ts';
import type { Document, Flag, Note, Text } from '../StepFields.ts';

/**
 * A debit note spreads fields.note first and then replaces the first integer field; the other way
 * round the replacement would be lost. The credit note judges the visit state by the visited
 * customer, the debit note by the customer of the note. With a journey open, nobody visited and a
 * note for customer 57, the credit note stores 1 and the debit note 2; without a journey both
 * store 0. A rejected cash transfer receives the number before the type and turns them round for
 * fields.document. An invoice marked unpaid is stored as 0, a paid one as 1.
 */
const kinds = steps(({ step, fields }) => ({
  onConfirmPayment: step(
    21,
    (
      value: number,
      type: number,
      number: string,
      date: Moment,
      flag2: Flag,
      text2?: Text,
      text3?: Text,
      flag1?: Flag,
      acCode?: Text,
    ) => ({
      ...fields.visitDocument(type, number, date),
      HHLogCustomCharField2: text2,
      HHLogCustomCharField3: text3,
      HHLogCustomIntField1: flag1 ? 1 : 0,
      HHLogCustomIntField2: flag2 ? 1 : 0,
      HHLogCustomNumField: value,
      HHLogACCode: acCode,
    }),
  ),
  onConfirmAdvancePayment: step(370, (value: number, ...document: Document) => ({
    ...fields.visitDocument(...document),
    HHLogCustomNumField: value,
  })),
  onCancelAdvancePayment: step(371, fields.savedValue),
  onConfirmCreditNote: step(134, fields.note),
  onConfirmDebitNote: step(244, (...note: Note) => ({
    ...fields.note(...note),
    HHLogCustomIntField1: fields.visitState(note[0]),
  })),
  /** An invoice was marked as unpaid, or as paid after all. */
  onCashPaymentManagement: step(
    197,
    (customerId: number, isUnpaid: Flag, value: number, ...invoice: Document) => ({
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

declare module '../LogSteps.ts' {
  interface LogSteps extends ReturnType<typeof kinds> {}
}
