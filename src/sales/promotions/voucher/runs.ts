/** Which parts of a voucher earn promotions, and whose: the customer's own of today, or those of an earlier document. */
import type { App } from '../../../app.ts';
import type { PricedPart } from '../../model/kinds.ts';
import type { Voucher } from '../../model/Voucher.ts';
import type { PromotionConfig } from '../CustomerPromotions.ts';
import type { EarnedPromotion } from '../engine/earned.ts';
import { basketOf } from './basket.ts';
import { asPromised, type SourcePromotions } from './source.ts';
import { keptOf, takenBack } from './takeBack.ts';

export interface Run {
  part: PricedPart;
  config: PromotionConfig;
  /** What the earlier document makes of it. */
  settle?: (earned: EarnedPromotion[]) => EarnedPromotion[];
}

/** The value of `ApplyPromotionsOnSalesOrder` with which orders earn what an invoice would. */
const AS_INVOICES = 2;
export const earnsAsInvoice = ({ tolka }: App): boolean =>
  tolka.getSetting('ApplyPromotionsOnSalesOrder', 1) === AS_INVOICES;

/** The value of `ReturnFromInvoicePricingMode` with which returns cost what was paid, promotions included. */
const AT_NET_PRICES = 2;

export function runsOf(app: App, voucher: Voucher, source?: SourcePromotions): Run[] {
  const runs = [orderRun(app, voucher, source), invoiceRun(voucher, source), returnRun(app, voucher, source)];
  // Of an invoice that comes back as a whole the customer keeps nothing, and what it gave is taken back.
  return runs
    .filter((run) => run !== undefined)
    .filter(({ config, settle }) => settle || config.ItemList.length > 0);
}

function orderRun(app: App, voucher: Voucher, source?: SourcePromotions): Run | undefined {
  const { header, kind } = voucher;
  if (!kind.isOrder || kind.isCustomerStockRequest || header.orderType !== 'normalOrder') return undefined;
  const basket = { ...basketOf(voucher, 'Order'), ...picksOf(voucher) };
  const config: PromotionConfig = earnsAsInvoice(app)
    ? {
        ...basket,
        VouType: 'INVOICE',
        InvoiceType: header.isCashOnDelivery ? 'cashInvoice' : 'creditInvoice',
      }
    : { ...basket, VouType: 'ORDER', OrderDeliveryDate: header.OrderClosingDate ?? undefined };
  if (!kind.isPriceQuotationProcessing || !source) return { part: 'Order', config };
  const run = { part: 'Order', config: { ...config, ...promisedBy(source) } } as const;
  return source.isEditable ? run : { ...run, settle: (earned) => asPromised(earned, source) };
}

function invoiceRun(voucher: Voucher, source?: SourcePromotions): Run | undefined {
  const { header, kind } = voucher;
  const config: PromotionConfig = {
    ...basketOf(voucher, 'Invoice'),
    ...picksOf(voucher),
    VouType: 'INVOICE',
    InvoiceType: header.invoiceType,
  };
  if (kind.isOrderDelivery && source) {
    const settle = (earned: EarnedPromotion[]) => asPromised(earned, source);
    return { part: 'Invoice', config: { ...config, ...promisedBy(source) }, settle };
  }
  const isEarning = (kind.isInvoice || kind.isOrderDelivery) && header.invoiceType !== 'freeInvoice';
  return isEarning ? { part: 'Invoice', config } : undefined;
}

/** Goods from an invoice take back what they had earned, unless its prices were net of it. */
function returnRun({ tolka }: App, voucher: Voucher, source?: SourcePromotions): Run | undefined {
  const { kind, terms } = voucher;
  const { invoice } = source ?? {};
  if (invoice && source) {
    const config: PromotionConfig = {
      VouType: 'INVOICE',
      ItemList: keptOf(invoice.lines, voucher),
      ...promisedBy(source),
      isReturnFromInvoice: true,
      invoicePromotionInput: invoice.inputs,
    };
    return { part: 'Return', config, settle: (earned) => takenBack(earned, source, terms.toMoney) };
  }
  const isFromInvoices = kind.isMultiInvoiceReturn || tolka.getSetting('returnFromInvoiceReference', 1) !== 1;
  const isNet = tolka.getSetting('ReturnFromInvoicePricingMode', 1) === AT_NET_PRICES && isFromInvoices;
  if (!kind.isReturn || isNet) return undefined;
  return {
    part: 'Return',
    config: { ...basketOf(voucher, 'Return'), ...picksOf(voucher), VouType: 'RETURN' },
  };
}

const promisedBy = ({ definitions }: SourcePromotions) => ({
  promotionList: definitions,
  ignoreValidation: true,
});

const picksOf = ({ header }: Voucher) => ({
  proSelectedGroupID: header.proSelectedGroupID,
  selectedManualPromotion: header.selectedManualPromotion,
  ignoredManualPromotion: header.ignoredManualPromotion,
});
