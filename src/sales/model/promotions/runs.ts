/** Which parts of a voucher earn promotions, and whose: the customer's own of today, or those of an earlier document. */
import type { App } from '../../../app.ts';
import type { PromotionConfig } from '../../promotions/CustomerPromotions.ts';
import type { EarnedPromotion } from '../../promotions/engine/EarnedPromotion.ts';
import { asPromised, type Promised } from '../../promotions/promised.ts';
import type { PricedPart } from '../kinds.ts';
import type { Voucher } from '../Voucher.ts';
import { basketOf } from './basket.ts';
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

export function runsOf(app: App, voucher: Voucher, promised?: Promised): Run[] {
  const runs = [orderRun(app, voucher, promised), invoiceRun(voucher, promised), returnRun(app, voucher)];
  // Of an invoice that comes back as a whole the customer keeps nothing, and what it gave is taken back.
  return runs
    .filter((run) => run !== undefined)
    .filter(({ config, settle }) => settle || config.ItemList.length > 0);
}

function orderRun(app: App, voucher: Voucher, promised?: Promised): Run | undefined {
  const { header, kind } = voucher;
  if (!kind.isOrder || kind.isCustomerStockRequest || header.orderType !== 'normalOrder') return undefined;
  const basket = { ...basketOf(voucher, 'Order'), ...picksOf(voucher) };
  const isAsInvoice = earnsAsInvoice(app) && !kind.hasPlainPromotions;
  const config: PromotionConfig = isAsInvoice
    ? {
        ...basket,
        VouType: 'INVOICE',
        InvoiceType: header.isCashOnDelivery ? 'cashInvoice' : 'creditInvoice',
      }
    : { ...basket, VouType: 'ORDER', OrderDeliveryDate: header.OrderClosingDate ?? undefined };
  if (!kind.isPriceQuotationProcessing || !promised)
    return { part: 'Order', config, ...(isAsInvoice && { settle: withoutInvoicesOnly }) };
  const run = { part: 'Order', config: { ...config, ...promisedBy(promised) } } as const;
  return promised.isEditable ? run : { ...run, settle: (earned) => asPromised(earned, promised) };
}

/** A credit note needs an invoice: what it gives back is no matter of orders, unless the company says so. */
const withoutInvoicesOnly = (earned: EarnedPromotion[]): EarnedPromotion[] =>
  earned.filter(({ proData }) => !proData.ProApplyDiscountAsCreditNote || proData.ProApplyInOrder);

function invoiceRun(voucher: Voucher, promised?: Promised): Run | undefined {
  const { header, kind } = voucher;
  const config: PromotionConfig = {
    ...basketOf(voucher, 'Invoice'),
    ...picksOf(voucher),
    VouType: 'INVOICE',
    InvoiceType: header.invoiceType,
  };
  if (kind.isOrderDelivery && promised) {
    const settle = (earned: EarnedPromotion[]) => asPromised(earned, promised);
    return { part: 'Invoice', config: { ...config, ...promisedBy(promised) }, settle };
  }
  const isEarning = (kind.isInvoice || kind.isOrderDelivery) && header.invoiceType !== 'freeInvoice';
  return isEarning ? { part: 'Invoice', config } : undefined;
}

/** Goods from an invoice take back what they had earned, unless it was in their prices. */
function returnRun({ tolka }: App, voucher: Voucher): Run | undefined {
  const { kind, rfi, terms } = voucher;
  if (rfi) {
    const { InvoiceDetail, InvoiceHeader, InvoicePromotionDefinition, InvoicePromotionInput } = rfi;
    if (InvoiceHeader.IsNetPrice !== 1 || !InvoicePromotionDefinition) return undefined;
    const config: PromotionConfig = {
      VouType: 'INVOICE',
      ItemList: keptOf(InvoiceDetail, voucher),
      promotionList: InvoicePromotionDefinition,
      ignoreValidation: true,
      isReturnFromInvoice: true,
      invoicePromotionInput: InvoicePromotionInput,
    };
    return {
      part: 'Return',
      config,
      settle: (earned) => takenBack(earned, rfi, config.ItemList, terms.toMoney),
    };
  }
  const needsInvoices = !kind.isReturnRequest && tolka.getSetting('returnFromInvoiceReference', 1) !== 1;
  const isFromInvoices = kind.isMultiInvoiceReturn || needsInvoices;
  const isNet = tolka.getSetting('ReturnFromInvoicePricingMode', 1) === AT_NET_PRICES && isFromInvoices;
  if (!kind.isReturn || isNet) return undefined;
  return {
    part: 'Return',
    config: { ...basketOf(voucher, 'Return'), ...picksOf(voucher), VouType: 'RETURN' },
  };
}

const promisedBy = ({ definitions }: Promised) => ({
  promotionList: definitions,
  ignoreValidation: true,
});

const picksOf = ({ header }: Voucher) => ({
  proSelectedGroupID: header.proSelectedGroupID,
  selectedManualPromotion: header.selectedManualPromotion,
  ignoredManualPromotion: header.ignoredManualPromotion,
});
