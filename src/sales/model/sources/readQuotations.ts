/** The quotations that were made on this device: what each of them says, and the order that it becomes. */
import type { App } from '../../../app.ts';
import { round } from '../../../core/utils/numbers.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import { readPictures } from '../../../documents/pictures.ts';
import type { Promotion } from '../../promotions/engine/promotion.ts';
import { readGiven } from '../../promotions/issuedBonus.ts';
import { asPromised } from '../../promotions/promised.ts';
import { discountBase, restoreAmount } from '../entries/discountRules.ts';
import { discountHeader, type Header } from '../header.ts';
import { withinPrices } from '../promotions/VoucherPromotions.ts';
import type { Voucher } from '../Voucher.ts';
import { atQuotedPrice, type OpenQuotation, type Quotation, type ValuedLine } from './quotedOrder.ts';

const ORDERS = sql<{ DocumentNumber: string }, [customerId: number]>`
  SELECT DocumentNumber FROM bfruOrderHeader
  WHERE CustomerID = ? AND OrderStatusID = 'A' AND DocumentNumber IS NOT NULL AND DocumentNumber <> OrderNumber`;

/** The numbers of those that orders have come from: they are done, unless the order was cancelled. */
export const orderedQuotations = async (tx: Transaction, customerId: number): Promise<string[]> =>
  (await tx.getData(ORDERS, customerId)).map(({ DocumentNumber }) => DocumentNumber);

const QUOTATIONS = sql<Quotation, [customerId: number]>`
  SELECT h.OrderType, h.OrderNumber, h.OrderTotalVal, h.OrderReferenceNumber, h.OrderNote, h.OrderDeliveryDate,
    h.OrderDiscountPer, h.OrderDiscountVal, h._OrderDiscountAmount, h.QuotationActiveFromDate, h.QuotationActiveToDate
  FROM bfruOrderHeader h JOIN bfrdOwnerVou v ON v.VouTypeID = h.OrderType AND v.VouTypeCode = 'PRICEQUOTATION'
  WHERE h.CustomerID = ? AND h.OrderStatusID = 'A' GROUP BY h.OrderNumber ORDER BY h.OrderNumber DESC`;

export const getPriceQuotationDataOffline = (tx: Transaction, customerId: number): Promise<Quotation[]> =>
  tx.getData(QUOTATIONS, customerId);

const LINES = sql<ValuedLine, [type: number, number: string]>`
  SELECT ItemID, SUM(OrderItemQty) AS OrderItemQty, SUM(OrderItemCWQty) AS OrderItemCWQty,
    SUM(OrderItemBonusCustomQty) AS OrderItemBonusCustomQty, SUM(OrderItemBonusTotalQty) AS OrderItemBonusTotalQty,
    ROUND(SUM(OrderItemBonusTotalCWQty * OrderItemBonusCustomQty / MAX(1.0, OrderItemBonusTotalQty))) AS OrderItemBonusCustomCWQty,
    OrderItemPrice, SUM(OrderItemQtyPriceVal) AS QtyPriceVal, OrderItemExtraChargePer, OrderItemDiscountPer,
    OrderCashDiscountPer, OrderItemTaxPer
  FROM bfruOrderDetail WHERE OrderType = ? AND OrderNumber = ? GROUP BY ItemID ORDER BY MIN(Id)`;

const DEFINITIONS = sql<Promotion, [type: number, number: string]>`
  SELECT * FROM bfrdPromotion WHERE ProID IN (
    SELECT ProID FROM bfruProOutput WHERE DocumentTypeID = ?1 AND DocumentNumber = ?2
    UNION SELECT ProID FROM bfruPromotionLoyaltyProgramPointOutput WHERE DocumentTypeID = ?1 AND DocumentNumber = ?2)
  ORDER BY Id`;

export async function getOfflinePriceQuotationDetail(
  app: App,
  tx: Transaction,
  quotation: Quotation,
): Promise<Omit<OpenQuotation, 'quotation'>> {
  const { OrderNumber, OrderType } = quotation;
  const [lines, given, definitions, pictures] = await Promise.all([
    tx.getData(LINES, OrderType, OrderNumber),
    readGiven(tx, OrderType, OrderNumber),
    tx.getData(DEFINITIONS, OrderType, OrderNumber),
    readPictures(tx, OrderType, OrderNumber),
  ]);
  return {
    lines: lines.map((line) => atQuotedPrice(app, line)),
    promised: { definitions, ...given },
    pictures,
    isPriceQuotationEditable: false,
  };
}

/** Enters what was offered. What is no item any more is left out; answers its ids. */
export function fillFromQuotation(app: App, voucher: Voucher): number[] {
  const { lines, quotation } = voucher.quotation!;
  const missing = lines.flatMap((quoted) => {
    const line = voucher.line(quoted.ItemID);
    if (!line) return quoted.ItemID;
    voucher.enter(line, 'Order', {
      ItemQty: quoted.OrderItemQty,
      BonusQty: quoted.OrderItemBonusCustomQty,
      ItemCWQty: quoted.OrderItemCWQty,
      ItemBonusCWQty: quoted.OrderItemBonusCustomCWQty,
    });
    return [];
  });
  if (missing.length === 0) {
    restoreAmount(voucher, quotation);
    if (quotation.isOnline) restoreTotal(app, voucher, voucher.quotation!);
  }
  return missing;
}

/** Rates are given as 5 % or 12.5 %. */
const RATE_DECIMALS = 3;
/** How many coins an amount may be off, since each line rounds its share. */
const NEAR = [0, 1, -1, 2, -2, 3, -3, 4, -4, 5, -5, 6, -6, 7, -7, 8, -8];

/** The company may say what the whole costs and not which discount was on it: that is what the lines come to beyond the total. */
function restoreTotal({ utils }: App, voucher: Voucher, { promised, quotation }: OpenQuotation): void {
  const { OrderDiscountPer, OrderDiscountVal } = voucher.header;
  if (OrderDiscountPer || OrderDiscountVal || quotation.OrderTotalVal <= 0) return;
  // They cost less with what promotions take off.
  voucher.earn({ Order: withinPrices(asPromised([], promised), 'Order', voucher) });
  const beyond = (discount: Partial<Header>): number =>
    utils.toMoney(voucher.totalsUnder(discount).OrderItemTotalVal - quotation.OrderTotalVal);
  const about = beyond({});
  const discounts = [
    discountHeader('Order', round(about / discountBase(voucher, 'Order'), RATE_DECIMALS), false),
    ...NEAR.map((coins) =>
      discountHeader('Order', utils.toMoney(about + coins / 10 ** utils.moneyRound), true),
    ),
  ];
  const discount = discounts.find((one) => beyond(one) === 0) ?? discountHeader('Order', about, true);
  voucher.earn(undefined);
  if (about > 0) voucher.change(discount);
}
