/** What a receipt settles is what was paid, to the cent: whatever is wrong with a payment, it is not saved. */
import { sumOf } from '../../../../base/arrays.ts';
import { messages } from '../../../../base/translations.ts';
import type { ReceiptDetail, ReceiptInvoice } from '../../../../data/tables/receipts.ts';
import type { Check } from '../../../../ui/asking/agree.ts';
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
    sumOf(settled, ({ ReceiptPaymentVal }) => ReceiptPaymentVal),
    sumOf(paid, ({ PaymentVal }) => PaymentVal),
  ].map(terms.toMoney);
  return sums[0] === sums[1] ? undefined : { message: 'ReceiptDetailNotMatch' };
};
export default match;
