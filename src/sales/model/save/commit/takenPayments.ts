/** The receipt tells of the money that a terminal has taken: from now on nobody looks for it. */
import { messages } from '../../../../base/translations.ts';
import { voucherPayment } from '../../voucherPayment.ts';
import type { CommitStep } from '../saveVoucher.ts';

messages({
  PaymentIsSpent: [
    'This payment belongs to another document already',
    'هذه الدفعة مسجلة في مستند آخر',
    'Ce paiement appartient déjà à un autre document',
  ],
  'PaymentIsSpent.more': [
    'Tap it on the payment page to take it off there. What the customer has paid in advance he can pay with.',
    'اضغط عليها في صفحة الدفع لإزالتها. ويمكن للعميل الدفع مما دفعه مقدمًا.',
    "Touchez-le sur la page de paiement pour l'enlever. Le client peut payer avec ses acomptes.",
  ],
});

/**
 * Goes through the payment lines one after another and ties each terminal payment to the number of
 * this receipt, within the transaction of the save.
 */
const spendPayments: CommitStep = async (tx, save, { app, stamp, voucher }) => {
  const { receipt } = stamp.numbers;
  for (const { attempt } of voucherPayment(voucher).lines) {
    // Lines without an attempt have no terminal payment to mark, and without a receipt there is no
    // document to tie one to.
    if (!receipt || !attempt) continue;
    // A false result means that the payment could not be spent for this receipt, and the save is
    // refused.
    if (!(await app.sales.spendPayment(tx, attempt, receipt))) save.refuse('PaymentIsSpent');
  }
};
export default spendPayments;
