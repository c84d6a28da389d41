/** Where the company lets customers turn points into a discount, a page asks for it, last of all. */
import type { Check } from '../../../ui/asking/agree.ts';
import type { InvoiceController } from '../InvoiceController.ts';

/** The value of `InvoiceClassDiscountMode` with which points take something off an invoice. */
const BY_POINTS = 6;

const isPassed: Check<InvoiceController> = (screen) => {
  const { customerData, pages, tolka, voucher } = screen;
  const { header, kind, totals } = voucher;
  const mode = tolka.getCustomerSetting('InvoiceClassDiscountMode', customerData.CustomerID, 1);
  const isOffered =
    kind.hasMaxDiscount && header.invoiceType !== 'freeInvoice' && totals.InvoiceItemQtyPriceVal > 0;
  if (mode !== BY_POINTS || !isOffered || pages.loyaltyDiscount.isPassed) return undefined;
  return { message: 'Loading', fetch: () => pages.loyaltyDiscount.offer() };
};
export default isPassed;
