/** The quotations that the company has for a customer, and what it hears of them. */
import type { App } from '../../../app.ts';
import type { Outcome } from '../../../data/sync/outcomes.ts';
import { tellWhy } from '../../companyAnswers.ts';
import type { NamedFields } from '../../model/partFields.ts';
import {
  atQuotedPrice,
  type OpenQuotation,
  type Quotation,
  type QuotedLine,
} from '../../model/quotations/quotation.ts';
import type { Promotion } from '../../promotions/engine/promotion.ts';
import type { StoredOutput } from '../../promotions/engine/result.ts';

const STANDARD = { standard: ['hhVersion', 'dbVersion', 'companyId', 'ownerId'] } as const;

/** Without a network there are none. */
export async function getPriceQuotationDataOnline(
  { sync }: App,
  customerId: number,
): Promise<{ isKnown: boolean; quotations: Quotation[] }> {
  const asked = await sync.request<{ data: Quotation[] }>(
    'GetPriceQuotationHistory',
    { customerId },
    STANDARD,
  );
  if (!asked.ok) return { isKnown: false, quotations: [] };
  return { isKnown: true, quotations: asked.reply.data.map((row) => ({ ...row, isOnline: 1 })) };
}

/** The company sends the lines as the voucher has them. */
type OrderLine = { ItemID: number } & Pick<
  NamedFields,
  | 'OrderItemQty'
  | 'OrderBonusQty'
  | 'OrderItemCWQty'
  | 'OrderItemBonusCWQty'
  | 'OrderItemPriceUnit1'
  | 'OrderExtrachargePer'
  | 'OrderCashDiscountPer'
  | 'OrderItemDiscountPer'
  | 'OrderItemTaxPer'
> &
  Partial<Pick<NamedFields, 'OrderItemQtyPriceVal'>>;

interface WholeQuotation {
  data: OrderLine[];
  data1?: StoredOutput[];
  data2?: Promotion[];
}

/** Nothing when the company did not answer, which the user knows. */
export async function getOnlinePriceQuotationDetail(
  app: App,
  { OrderID = 0 }: Quotation,
): Promise<Omit<OpenQuotation, 'quotation'> | undefined> {
  const asked = await app.sync.request<WholeQuotation>(
    'GetPriceQuotationDetails',
    { orderId: OrderID },
    STANDARD,
  );
  if (!asked.ok) {
    return tellWhy(app.core, asked);
  }
  const { data, data1 = [], data2 = [] } = asked.reply;
  return {
    lines: data.map(quotedLine),
    promised: { outputs: data1, definitions: data2 },
    isPriceQuotationEditable: false,
  };
}

const quotedLine = (line: OrderLine): QuotedLine =>
  atQuotedPrice({
    QtyPriceVal: line.OrderItemQtyPriceVal ?? line.OrderItemPriceUnit1 * line.OrderItemQty,
    ItemID: line.ItemID,
    OrderItemQty: line.OrderItemQty,
    OrderItemCWQty: line.OrderItemCWQty ?? 0,
    OrderItemBonusCustomQty: line.OrderBonusQty ?? 0,
    OrderItemBonusCustomCWQty: line.OrderItemBonusCWQty ?? 0,
    OrderItemBonusTotalQty: line.OrderBonusQty ?? 0,
    OrderItemPrice: line.OrderItemPriceUnit1,
    OrderItemExtraChargePer: line.OrderExtrachargePer ?? 0,
    OrderItemDiscountPer: line.OrderItemDiscountPer ?? 0,
    OrderCashDiscountPer: line.OrderCashDiscountPer ?? 0,
    OrderItemTaxPer: line.OrderItemTaxPer ?? 0,
  });

/** It was rejected, an order has come from it, or one has come and it stays open. */
type Fate = 'RejectPriceQuotation' | 'ConfirmPriceQuotation' | 'SavePriceQuotation';

export const tellFate = (
  { sync }: App,
  operation: Fate,
  { OrderNumber: orderNumber, OrderType: orderType }: Quotation,
): Promise<Outcome> => sync.request(operation, { orderType, orderNumber }, STANDARD);
