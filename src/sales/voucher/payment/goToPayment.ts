/** From the summary to the saved document: at once where the app knows how the customer pays, else over the payment page. */
import { isFilledIn } from '../../../ui/payment/paymentOf.ts';
import { allowanceOf, dueOf, isPaidLater, settlementOf, voucherPayment } from '../../model/voucherPayment.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { save } from '../save.ts';

/** Whether the customer can pay now. What he has paid for goods that were taken off again is put right there too. */
export const isPayable = ({ voucher }: InvoiceController): boolean => {
  const { invoiceType } = voucher.header;
  const { InvoicePaymentVal } = voucherPayment(voucher);
  return (
    invoiceType !== 'freeInvoice' &&
    !isPaidLater(voucher) &&
    dueOf(voucher) + InvoicePaymentVal + allowanceOf(voucher) > 0
  );
};

/** The salesman has said how the customer pays, and not only looked at what the app has filled in. */
const isTold = ({ header, terms }: InvoiceController['voucher']): boolean => {
  const [first, ...others] = header.payments ?? [];
  const isUntouched =
    first?.Checked === 1 && isFilledIn(first) && first.CurrencyID === terms.CurrencyID && others.length === 0;
  return header.payments !== null && !isUntouched;
};

/** 1 where the salesman says how the customer pays before the voucher is saved, 0 where it goes without saying. */
export function paymentMode(screen: InvoiceController): 0 | 1 {
  const { customerData, tolka, voucher } = screen;
  const { header, terms } = voucher;
  if (settlementOf(voucher)) return 1;
  if (!isPayable(screen)) return 0;
  const { isFilled } = terms.cashRuleOf(header);
  if (header.invoiceType === 'creditInvoice') return isFilled || isTold(voucher) ? 1 : 0;
  const hasPaper = tolka.getCustomerSetting('PaperReceiptNumberInSmart', customerData.CustomerID, 1) === 2;
  return !isFilled || hasPaper || isTold(voucher) ? 1 : 0;
}

/** Where the app proposes a payment for what is sold on credit, he may leave it at that. */
export const mayOweAll = (screen: InvoiceController): boolean =>
  screen.voucher.header.invoiceType === 'creditInvoice' && isPayable(screen) && paymentMode(screen) === 1;

export async function oweAll(screen: InvoiceController): Promise<void> {
  screen.voucher.change({ payments: [], InvoiceCustomAllowance: 0 });
  await save(screen);
}

export async function payAndSave(screen: InvoiceController): Promise<void> {
  if (paymentMode(screen) === 0) await save(screen);
  else await screen.pages.payment.showPayment();
}
