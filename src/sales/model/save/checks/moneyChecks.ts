/** What has to be paid, and how, before a voucher is saved. */
import type { App } from '../../../../app.ts';
import { sumOf } from '../../../../base/arrays.ts';
import { messages } from '../../../../base/translations.ts';
import type { ReceiptDetail, ReceiptInvoice } from '../../../../data/tables/receipts.ts';
import type { Check } from '../../../../ui/asking/agree.ts';
import { fieldLimits } from '../../../../ui/payment/fieldLimits.ts';
import { CASH } from '../../../../ui/payment/paymentKinds.ts';
import { onlinePayments } from '../../../../ui/payment/paymentOf.ts';
import '../../../../ui/payment/texts.ts';
import type { Voucher } from '../../Voucher.ts';
import { isPaidLater, settlementOf, voucherPayment } from '../../voucherPayment.ts';
import type { Draft } from '../draft.ts';

messages({
  TotalPaymentNotEqualSuggestion: [
    'The customer gets {0}, no more and no less',
    'يُدفع للعميل {0} بالضبط',
    'Le client reçoit {0}, ni plus ni moins',
  ],
  PaymentIsTooMuch: [
    'The customer pays {0} too much',
    'المبلغ المدفوع يزيد بمقدار {0}',
    'Le client paie {0} de trop',
  ],
  PaymentValLessAllowCred: [
    'Some of these goods are only sold for cash: {0} has to be paid in cash',
    'بعض هذه الأصناف تُباع نقدًا فقط: يجب دفع {0} نقدًا',
    "Certains articles ne se vendent qu'au comptant : {0} sont à payer en espèces",
  ],
  PartOfPaymentNotAllowed: [
    'The customer has to pay all of it now, or nothing',
    'على العميل سداد المبلغ كاملًا الآن أو عدم الدفع',
    'Le client doit tout payer maintenant, ou rien',
  ],
  ReceiptDetailNotMatch: [
    'The payments do not come to what the receipt settles',
    'مجموع الدفعات لا يطابق قيمة سند القبض',
    'Les paiements ne correspondent pas au montant du reçu',
  ],
});

interface PaidVoucher {
  app: App;
  voucher: Voucher;
}

/** Where the item list leaves it to the payment which goods are sold on credit. */
const PAID_LATER = 2;

/** What the goods cost that nobody gets on credit. */
function cashOnly({ app: { tolka }, voucher: { filled, header, terms } }: PaidVoucher): number {
  const isLooked =
    header.invoiceType === 'creditInvoice' && tolka.getSetting('FilterItemsByInvoiceType', 1) === PAID_LATER;
  const lines = isLooked ? filled.filter(({ AllowCreditSales }) => !AllowCreditSales) : [];
  return terms.toMoney(sumOf(lines, ({ Invoice }) => Invoice.ItemTotalVal));
}

/** What is sold for cash is paid in full. On credit the customer may pay a part of it, where the company agrees. */
export const isSettled: Check<PaidVoucher> = (facts) => {
  const { app, voucher } = facts;
  const { tolka, utils } = app;
  const { header, terms } = voucher;
  const payment = voucherPayment(voucher);
  const { excess, InvoicePaymentVal: paid, unpaid: owed } = payment;
  // Of two, one could fail after the other had charged the customer.
  if (onlinePayments(payment).length > 1) return { message: 'OneOnlinePaymentOnly' };
  const settlement = settlementOf(voucher);
  if (settlement)
    return paid === settlement.toPayOut
      ? undefined
      : { message: 'TotalPaymentNotEqualSuggestion', params: [utils.moneyText(settlement.toPayOut)] };
  if (excess > 0) return { message: 'PaymentIsTooMuch', params: [utils.moneyText(excess)] };
  if (owed === 0 || isPaidLater(voucher)) return undefined;
  const inCash = cashOnly(facts);
  if (payment.totalOf(CASH) < inCash)
    return { message: 'PaymentValLessAllowCred', params: [utils.moneyText(inCash)] };
  if (header.invoiceType === 'cashInvoice')
    return { message: 'PaymentIsMissing', params: [utils.moneyText(owed)] };
  const mayPayPart =
    tolka.getCustomerSetting('AllowPartialCollectionAndPaymentForCreditInvoice', terms.CustomerID, 1) === 1;
  return paid > 0 && !mayPayPart ? { message: 'PartOfPaymentNotAllowed' } : undefined;
};

/** The salesman may only carry so much of what he takes. Whatever he pays out makes it less. */
export const isMoneyWithinLimits = fieldLimits<Draft>(({ app, stamp, voucher }) => {
  const { receipt: vou } = stamp.numbers;
  if (!vou || settlementOf(voucher)) return undefined;
  return { app, vou, CustomerID: voucher.terms.CustomerID, payment: voucherPayment(voucher) };
});

/** What a receipt settles is what was paid, to the cent: whatever is wrong with a payment, it is not saved. */
export const paymentsMatch: Check<Draft> = ({ rows, voucher: { terms } }) => {
  const settled = (rows.bfruReceiptInvoice ?? []) as ReceiptInvoice[];
  const paid = (rows.bfruReceiptDetail ?? []) as ReceiptDetail[];
  const sums = [
    sumOf(settled, ({ ReceiptPaymentVal }) => ReceiptPaymentVal),
    sumOf(paid, ({ PaymentVal }) => PaymentVal),
  ].map(terms.toMoney);
  return sums[0] === sums[1] ? undefined : { message: 'ReceiptDetailNotMatch' };
};
