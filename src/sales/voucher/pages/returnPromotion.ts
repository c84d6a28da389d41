/*
 * Supplies the shared promotion page with 'Return' as its fixed part.
 */
import { PromotionPage } from '../promotions/PromotionPage.ts';

declare global {
  interface VoucherPages {
    returnPromotion: ReturnPromotionPage;
  }
}

export default class ReturnPromotionPage extends PromotionPage {
  readonly part = 'Return';
}
