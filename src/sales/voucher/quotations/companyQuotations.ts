/** The quotations that the company has for a customer, and what it hears of them. */
import type { App } from '../../../app.ts';
import { type Outcome, tellWhy } from '../../../data/outcomes.ts';
import { asRows } from '../../../data/sync/asRows.ts';
import {
  bfrdPromotion,
  bfruPromotionLoyaltyProgramPointOutput,
  bfruProOutput,
} from '../../../data/tables/promotions.ts';
import { dateTime, decimal, int, type Row, type Table, text } from '../../../data/tables/table.ts';
import { bfruVoucherPicturesData } from '../../../data/tables/visits.ts';
import { pictureOf } from '../../../documents/pictures.ts';
import {
  atQuotedPrice,
  type OpenQuotation,
  type Quotation,
  type QuotedLine,
} from '../../model/sources/quotedOrder.ts';

const STANDARD = { standard: ['hhVersion', 'dbVersion', 'companyId', 'ownerId'] } as const;

const history = {
  columns: {
    OrderID: int,
    OrderType: int,
    OrderNumber: text,
    OrderTotalVal: decimal,
    OrderReferenceNumber: text.null,
    OrderNote: text.null,
    OrderDeliveryDate: dateTime.null,
    QuotationActiveFromDate: dateTime.null,
    QuotationActiveToDate: dateTime.null,
    OrderDiscountPer: decimal,
    OrderDiscountVal: decimal,
  },
};

/** The quotations that the company has for the customer. Without a network none are known. */
export async function getPriceQuotationDataOnline(
  { sync }: App,
  customerId: number,
): Promise<{ isKnown: boolean; quotations: Quotation[] }> {
  const asked = await sync.request<{ data: unknown }>('GetPriceQuotationHistory', { customerId }, STANDARD);
  if (!asked.ok) return { isKnown: false, quotations: [] };
  const rows = asRows(history, asked.reply.data, ['OrderID', 'OrderType', 'OrderNumber']);
  return { isKnown: true, quotations: rows.map((row) => ({ ...row, isOnline: 1 })) };
}

/** The company sends the lines as the voucher has them. */
const lines = {
  columns: {
    ItemID: int,
    OrderItemQty: decimal,
    OrderBonusQty: decimal,
    OrderItemCWQty: decimal,
    OrderItemBonusCustomCWQty: decimal,
    OrderItemPriceUnit1: decimal,
    OrderExtrachargePer: decimal,
    OrderCashDiscountPer: decimal,
    OrderItemDiscountPer: decimal,
    OrderItemTaxPer: decimal,
    /** Not every company sends it. */
    OrderItemQtyPriceVal: decimal.null,
  },
};
type OrderLine = Row<Table<(typeof lines)['columns']>>;

/** The reply: the lines of a quotation, what its promotions have given, what these promotions were, and its pictures. */
type WholeQuotation = Record<'data' | 'data1' | 'data2' | 'data3', unknown>;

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
  const { data, data1, data2, data3 } = asked.reply;
  const ofPoints = ['ProID', 'LoyaltyProgramID', 'PointQty'] as const;
  const points = asRows(bfruPromotionLoyaltyProgramPointOutput, data1, ofPoints);
  return {
    lines: asRows(lines, data, ['ItemID', 'OrderItemQty', 'OrderItemPriceUnit1']).map((line) =>
      quotedLine(app, line),
    ),
    promised: {
      outputs: asRows(bfruProOutput, data1, ['ProID', 'ItemID']),
      definitions: asRows(bfrdPromotion, data2, ['ProID']),
      // Not every company sends them.
      points: points.length > 0 ? points : undefined,
    },
    pictures: asRows(bfruVoucherPicturesData, data3, ['PictureID', 'PictureTakeTime']).map(pictureOf),
    isPriceQuotationEditable: false,
  };
}

const quotedLine = (app: App, line: OrderLine): QuotedLine =>
  atQuotedPrice(app, {
    QtyPriceVal: line.OrderItemQtyPriceVal ?? line.OrderItemPriceUnit1 * line.OrderItemQty,
    ItemID: line.ItemID,
    OrderItemQty: line.OrderItemQty,
    OrderItemCWQty: line.OrderItemCWQty,
    OrderItemBonusCustomQty: line.OrderBonusQty,
    OrderItemBonusCustomCWQty: line.OrderItemBonusCustomCWQty,
    OrderItemBonusTotalQty: line.OrderBonusQty,
    OrderItemPrice: line.OrderItemPriceUnit1,
    OrderItemExtraChargePer: line.OrderExtrachargePer,
    OrderItemDiscountPer: line.OrderItemDiscountPer,
    OrderCashDiscountPer: line.OrderCashDiscountPer,
    OrderItemTaxPer: line.OrderItemTaxPer,
  });

/** What has become of a quotation: it was rejected, an order has come from it, or one has come and it stays open. */
type Fate = 'RejectPriceQuotation' | 'ConfirmPriceQuotation' | 'SavePriceQuotation';

export const tellFate = (
  { sync }: App,
  operation: Fate,
  { OrderNumber: orderNumber, OrderType: orderType }: Quotation,
): Promise<Outcome> =>
  sync.request(operation, { orderType, orderNumber }, { ...STANDARD, takesAnyAnswer: true });
