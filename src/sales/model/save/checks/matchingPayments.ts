/** What a receipt settles is what was paid, to the cent: whatever is wrong with a payment, it is not saved. */
import { messages } from '../../../../base/texts.ts';
import type { ReceiptDetail, ReceiptInvoice } from '../../../../data/tables/receipts.ts';
import type { Check } from '../../asking.ts';
import type { Draft } from '../saveVoucher.ts';

messages({
  ReceiptDetailNotMatch: [
    'The payments do not come to what the receipt settles',
    'مجموع الدفعات لا يطابق قيمة سند القبض',
    'Les paiements ne correspondent pas au montant du reçu',
  ],
});

const match: Check<Draft> = ({ rows, voucher: { terms } }) => {
  const settled = (rows.bfruReceiptInvoice ?? []) as ReceiptInvoice[];
  const paid = (rows.bfruReceiptDetail ?? []) as ReceiptDetail[];
  const sums = [
    settled.reduce((sum, { ReceiptPaymentVal }) => sum + ReceiptPaymentVal, 0),
    paid.reduce((sum, { PaymentVal }) => sum + PaymentVal, 0),
  ].map(terms.toMoney);
  return sums[0] === sums[1] ? undefined : { message: 'ReceiptDetailNotMatch' };
};
export default match;
