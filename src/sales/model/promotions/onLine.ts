/** The promotions that an item may earn on a voucher, as a list of items can show them. Dates, limits and quantities do not count. */
import type { App } from '../../../app.ts';
import type { CustomerPromotions } from '../../promotions/CustomerPromotions.ts';
import type { Promotion } from '../../promotions/engine/promotion.ts';
import type { PricedPart } from '../kinds.ts';
import type { Voucher } from '../Voucher.ts';
import { earnsAsInvoice } from './runs.ts';

/** The value of `PromotionsOnReturnAndInvoiceScreenMode` that shows none for what comes back where something is sold too. */
const SOLD_ONLY = 2;

export function promotionsOnLine(
  app: App,
  voucher: Voucher,
  promotions: CustomerPromotions,
  ItemID: number,
  part: PricedPart,
): readonly Promotion[] {
  const applies = appliesIn[part](app, voucher);
  return promotions.promotionsOn(ItemID).filter(applies);
}

type Applies = (promotion: Promotion) => boolean;

const appliesIn: Record<PricedPart, (app: App, voucher: Voucher) => Applies> = {
  Invoice:
    (_, { header }) =>
    (promotion) =>
      Boolean(promotion.ProApplyInInvoice) &&
      ((header.invoiceType === 'creditInvoice' && promotion.ProApplyInCreditInvoice === 1) ||
        (header.invoiceType === 'cashInvoice' && promotion.ProApplyInCashInvoice === 1)),

  Return: ({ tolka }, { kind }) => {
    const isHidden =
      kind.isInvoice &&
      kind.isReturn &&
      tolka.getSetting('PromotionsOnReturnAndInvoiceScreenMode', 1) === SOLD_ONLY;
    return (promotion) => !isHidden && Boolean(promotion.ProApplyInReturn);
  },

  Order: (app, { header }) => {
    const asInvoice = earnsAsInvoice(app) && header.orderType !== 'freeOrder';
    return (promotion) => {
      if (promotion.ProApplyInOrder) return true;
      const isForKind = header.isCashOnDelivery
        ? promotion.ProApplyInCashInvoice
        : promotion.ProApplyInCreditInvoice;
      return asInvoice && Boolean(isForKind && (promotion.ProApplyInInvoice || promotion.ProApplyInReturn));
    };
  },
};
