/** Last of all, when nothing else can stop the save, the customer pays on his terminal. He is charged once, however often it is tried. */
import { messages } from '../../../../base/translations.ts';
import type { Charge } from '../../../../payments/online/services.ts';
import type { PaymentTaken } from '../../../../payments/online/takePayment.ts';
import type { Check } from '../../../../ui/asking/agree.ts';
import { isAsked, onlinePayments, type PaymentLine } from '../../../../ui/payment/paymentOf.ts';
import type { Voucher } from '../../Voucher.ts';
import { dueOf, voucherPayment } from '../../voucherPayment.ts';
import type { Draft } from '../draft.ts';

messages({
  WalletHasPaid: [
    'The customer has paid {0} with his wallet',
    'دفع العميل {0} بمحفظته',
    'Le client a payé {0} avec son portefeuille',
  ],
  'WalletHasPaid.more': [
    'It counts for this document. If you have taken cash for it, give it back.',
    'يُحتسب المبلغ لهذا المستند. إذا استلمت نقدًا بدلًا منه، فأعده إلى العميل.',
    'Ce paiement compte pour ce document. Si vous avez encaissé des espèces à la place, rendez-les.',
  ],
});

/**
 * The line brings what is paid now, and dueOf brings what the whole voucher costs: a line of 40 on
 * a voucher of 100 gives paymentAmount 40 and transactionAmount 100. A line without a Value counts
 * as 0.
 */
export const chargeOf = (
  voucher: Voucher,
  { PaymentTypeID, Value = 0 }: PaymentLine,
  documents: Pick<Charge, 'transactionDate' | 'invoice' | 'receipt'>,
): Charge => ({
  PaymentType: PaymentTypeID,
  CustomerID: voucher.terms.CustomerID,
  documentId: voucher.id,
  paymentAmount: Value,
  transactionAmount: dueOf(voucher),
  ...documents,
});

/** With what a terminal has answered. */
export const paidBy = (payment: PaymentLine, { id, reply }: PaymentTaken): PaymentLine => ({
  ...payment,
  attempt: id,
  ...(reply !== null && { MomknPaymentInfo: reply }),
});

/** The app may have been killed right after a wallet had taken the money. */
const isFound: Check<Draft> = (draft) => {
  // Without such a line there is no objection, and isCharged has its turn.
  const asked = draft.voucher.header.payments?.find(isAsked);
  return asked && { message: 'Loading', fetch: () => find(draft, asked) };
};

async function find({ app, voucher }: Draft, asked: PaymentLine): Promise<boolean> {
  const found = await app.sales.findPayment({
    PaymentType: asked.PaymentTypeID,
    CustomerID: voucher.terms.CustomerID,
    documentId: voucher.id,
    paymentAmount: asked.Value ?? 0,
  });
  // The asked line stays on the voucher, so the next run looks for the payment again.
  if (found === 'unknown') return false;
  // Three answers are left. A payment that was taken replaces the line, no payment removes it and
  // lets the save go on, and 'kept' removes it too but stops this run.
  const isTaken = found && found !== 'kept';
  // Until now the document was to be paid in another way.
  if (isTaken) await app.core.showMessage('WalletHasPaid', [app.utils.moneyText(asked.Value ?? 0)]);
  replace(voucher, asked, isTaken ? [paidBy(asked, found)] : []);
  return found !== 'kept';
}

const isCharged: Check<Draft> = (draft) => {
  // Only lines without an attempt are still to be charged. Each success writes one, so several
  // online payments are taken one after the other, run by run.
  const payment = onlinePayments(voucherPayment(draft.voucher)).find(({ attempt }) => !attempt);
  return payment && { message: 'Loading', fetch: () => charge(draft, payment) };
};

async function charge({ app, rehearse, stamp, voucher }: Draft, payment: PaymentLine): Promise<boolean> {
  const { invoice, receipt } = stamp.numbers;
  // Nothing here gives money back, so whatever can refuse has to do so before takePayment: both
  // document numbers must be there, and the rehearsal must succeed.
  if (!invoice || !receipt || !(await rehearse())) return false;
  const documents = { transactionDate: stamp.date, invoice, receipt };
  const taken = await app.sales.takePayment(chargeOf(voucher, payment, documents));
  // The line keeps no attempt, so the next run finds it again.
  if (!taken || taken === 'unknown') return false;
  replace(voucher, payment, [paidBy(payment, taken)]);
  return true;
}

function replace(voucher: Voucher, { PaymentTypeID }: PaymentLine, lines: readonly PaymentLine[]): void {
  // Lines are matched by PaymentTypeID and not by identity, because the line to replace may come
  // from voucherPayment and not from the header. With types 1 and 7, replacing 7 by an empty list
  // leaves 1.
  const others = (voucher.header.payments ?? []).filter((line) => line.PaymentTypeID !== PaymentTypeID);
  voucher.change({ payments: [...others, ...lines] });
}

/**
 * The order matters: a payment that isFound recovers gets its attempt before isCharged looks for
 * lines without one.
 */
export default [isFound, isCharged];
