/*
 * Supplies the shared promotion page with 'Order' as its fixed part.
 */
import { PromotionPage } from '../promotions/PromotionPage.ts';

declare global {
  interface VoucherPages {
    orderPromotion: OrderPromotionPage;
  }
}

export default class OrderPromotionPage extends PromotionPage {
  readonly part = 'Order';
}
