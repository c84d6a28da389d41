/*
 * Binds the shared promotion page to the `Invoice` part of the voucher.
 */
import { PromotionPage } from '../promotions/PromotionPage.ts';

declare global {
  interface VoucherPages {
    invoicePromotion: InvoicePromotionPage;
  }
}

export default class InvoicePromotionPage extends PromotionPage {
  readonly part = 'Invoice';
}
