/** Orders that were saved and are still on the device: they can be changed. */
import type { App } from '../../../app.ts';
import { messages } from '../../../base/translations.ts';
import { STOCK_REQUEST } from '../../../core/product/waitingOrders.ts';
import { exact } from '../../../core/utils/numbers.ts';
import { normalUnits } from '../../../core/utils/units.ts';
import { sql } from '../../../data/sql.ts';
import { IS_ONLY_HERE, isOwn } from '../../../data/sync/upload/queries.ts';
import type { Item } from '../../../data/tables/items.ts';
import type { OrderDetail, OrderHeader } from '../../../data/tables/orders.ts';
import { readPictures } from '../../../documents/pictures.ts';
import { restoreAmount } from '../../model/entries/discountRules.ts';
import {
  type EditedDocument,
  type Header,
  madeByOf,
  type StoredDiscount,
  storedDiscount,
} from '../../model/header.ts';
import type { Line, PartEntries } from '../../model/lines.ts';
import { linesOfItems } from '../../model/offerItems.ts';
import { orderCodes } from '../../model/saleTypes.ts';
import { EDITABLE_ORDER } from '../../model/save/replaceEdited.ts';
import type { UnitPrices } from '../../model/unitPrices.ts';
import type { KeptVoucher, Voucher } from '../../model/Voucher.ts';
import type { FeatureCode, VoucherKind } from '../../model/voucherKinds.ts';
import { readGiven } from '../../promotions/issuedBonus.ts';
import type { EarlierOne, VoucherScreen } from '../VoucherScreen.ts';
import { type GivenBefore, readAllowed, recallApprovals, recallChoices } from './recallDecisions.ts';

/** Orders of a customer that the company has not got, by their codes in a JSON list. An order from a quotation stays as it was offered. */
const ORDERS = sql<EarlierOne & { hasOwnTaxes: 0 | 1 }, [customerId: number, codes: string]>`
  SELECT OrderType AS type, OrderNumber AS number, OrderDate AS date, OrderTotalVal AS total,
    OrderTaxExciseTotalVal <> 0 OR OrderDiscountVal <> 0 AS hasOwnTaxes FROM bfruOrderHeader
  WHERE CustomerID = ?1 AND OrderStatusID = 'A' AND ${IS_ONLY_HERE} AND ${isOwn()}
    AND coalesce(DocumentNumber, OrderNumber) = OrderNumber
    AND OrderType IN (SELECT VouTypeID FROM bfrdOwnerVou WHERE VouTypeCode IN (SELECT value FROM json_each(?2)))
  ORDER BY Id DESC`;

const editableCodes: Partial<Record<FeatureCode, readonly string[]>> = {
  O: ['ORDER', 'FREEORDER'],
  CO: ['CUSSTOCKREQ'],
  QO: ['ORDER', 'FREEORDER'],
};

/** The customer's orders that wait for their upload, or that the company has refused, as far as the salesman may change them. */
export async function readEarlierOnes(
  { data, tolka }: App,
  { featureCode, hasPlainTaxes }: VoucherKind,
  customerId: number,
): Promise<EarlierOne[]> {
  const ofKind = editableCodes[featureCode];
  if (!ofKind) return [];
  const orders = await data.transaction(async (tx) => {
    const editable: string[] = [];
    for (const code of ofKind)
      if (await tolka.havePrivilegeVou(tx, code, tolka.VouPrivilegEdit)) editable.push(code);
    return tx.getData(ORDERS, customerId, JSON.stringify(editable));
  });
  // The order screen would calculate some of them otherwise: these are left to the voucher screen.
  return hasPlainTaxes ? orders.filter(({ hasOwnTaxes }) => !hasOwnTaxes) : orders;
}

// One of them is read ---------------------------------------------------------------------------------------------

/** The type of free orders. */
export const FREE_ORDER = 2;

function orderTypeOf(type: number): Header['orderType'] {
  return type === FREE_ORDER ? 'freeOrder' : type === STOCK_REQUEST ? 'customerStockReq' : 'normalOrder';
}

type NamedDetail = OrderDetail &
  Pick<Item, 'ItemNumber'> &
  Record<`ItemNameLan${1 | 2 | 3 | 4}`, string | null>;

export interface StoredOrder {
  /** All but its lines. */
  kept: KeptVoucher;
  lines: readonly NamedDetail[];
  discount: StoredDiscount;
  promotions: GivenBefore;
  allowed: Awaited<ReturnType<typeof readAllowed>>;
}

const HEADER = sql<OrderHeader, [type: number, number: string]>`
  SELECT * FROM bfruOrderHeader WHERE OrderType = ? AND OrderNumber = ?`;

const LINES = sql<NamedDetail, [type: number, number: string]>`
  SELECT i.ItemNumber, i.ItemNameLan1, i.ItemNameLan2, i.ItemNameLan3, i.ItemNameLan4, d.*
  FROM bfruOrderDetail d LEFT JOIN bfrdItem i ON i.ItemID = d.ItemID
  WHERE d.OrderType = ? AND d.OrderNumber = ? AND d.OrderItemQty + d.OrderItemBonusCustomQty > 0 ORDER BY d.Id`;

/** Nothing when the company has it already. */
export function readStoredOrder(app: App, type: number, number: string): Promise<StoredOrder | undefined> {
  return app.data.transaction(async (tx) => {
    const header = (await tx.getRecord(EDITABLE_ORDER, type, number))
      ? await tx.getRecord(HEADER, type, number)
      : undefined;
    const orderType = orderTypeOf(type);
    const { tolka } = app;
    if (!(await tolka.havePrivilegeVou(tx, orderCodes[orderType], tolka.VouPrivilegEdit))) return undefined;
    const numbered = await app.tolka.getOwnerVou(tx, orderCodes[orderType], header?.LineOfBusinessID);
    if (!header || !numbered.ok) return undefined;
    const edited: EditedDocument = {
      ...numbered.vou,
      madeBy: madeByOf(header),
      VouTypeID: type,
      VouNumber: number,
      VouBarcode: header.OrderBarcode ?? '',
      CurrentSerial: header.OrderSerial,
      VouSerial: String(header.OrderSerial),
    };
    const pictures = await readPictures(tx, type, number);
    return {
      kept: { header: { ...headerOf(header), orderType, edited, pictures }, lines: [] },
      lines: await tx.getData(LINES, type, number),
      discount: header,
      promotions: { date: header.OrderDate, ...(await readGiven(tx, type, number)) },
      allowed: await readAllowed(tx, type, number),
    };
  });
}

function headerOf(header: OrderHeader): KeptVoucher['header'] {
  return {
    LOBID: header.LineOfBusinessID,
    Notes: header.OrderNote,
    ShippingAddressID: header.ShippingAddressID ?? -1,
    OrderDeliveryDate: header.OrderDeliveryDate,
    OrderClosingDate: header.OrderClosingDate,
    PONumber: header.PONumber,
    PODate: header.PODate,
    isCashOnDelivery: header.IsCashOnDelivery === 1,
    isPreSalesOrder: header.IsPreSalesOrder,
    ...storedDiscount(header),
  };
}

// The voucher is filled from it -----------------------------------------------------------------------------------

/** Enters what was ordered, at the prices that were agreed. What the customer is no longer offered is named. */
export async function fillFrom(
  screen: VoucherScreen,
  { allowed, discount, lines, promotions }: StoredOrder,
): Promise<void> {
  const { core, itemList, voucher } = screen;
  if (itemList.isSearched) {
    await linesOfItems(
      screen,
      lines.map(({ ItemID }) => ItemID),
    );
  }
  const gone: string[] = [];
  for (const stored of lines) {
    const line = voucher.line(stored.ItemID);
    if (line?.ViewInOrderTaking) enterStored(voucher, line, stored);
    else gone.push(core.lan(stored, 'ItemName'));
  }
  if (gone.length === 0) restoreAmount(voucher, discount);
  recallApprovals(screen, allowed);
  if (gone.length > 0) return core.showMessage('OrderedItemsGone', [screen.utils.series(gone)]);
  await recallChoices(screen, promotions);
}

function enterStored(voucher: Voucher, line: Line, stored: NamedDetail): void {
  const { OrderItemBonusCustomQty: BonusQty, OrderItemCWQty: ItemCWQty, OrderItemQty: ItemQty } = stored;
  const ItemBonusCWQty = Math.trunc(BonusQty / (line.ItemCWNominalQty || 1));
  const pieces = line.IsCWItem ? { ItemCWQty, ItemBonusCWQty } : {};
  voucher.enter(line, 'Order', { ItemQty, BonusQty, ...pieces });
  if (stored.ItemNote) voucher.note(line, stored.ItemNote);
  const value = stored.OrderItemQtyPriceVal;
  const isAsStored = () => line.Order.ItemQtyPriceVal === value;
  // Earlier versions stored the price of a single piece: where a carton had one of its own, the whole tells what a piece came to.
  if (!isAsStored()) voucher.enter(line, 'Order', pricesBy(line, stored.OrderItemPrice));
  if (!isAsStored() && ItemQty > 0) voucher.enter(line, 'Order', pricesBy(line, value / ItemQty));
  // Whatever its discounts were, it costs nothing.
  if (voucher.header.orderType === 'freeOrder') return;
  const rates: Partial<PartEntries> = {
    CashDiscountPer: stored.OrderCashDiscountPer,
    ItemDiscountPer: stored.OrderItemDiscountPer,
    ExtrachargePer: stored.OrderItemExtraChargePer,
    ItemTaxPer: stored.OrderItemTaxPer,
  };
  const changed = Object.entries(rates).filter(
    ([name, rate]) => line.Order[name as keyof PartEntries] !== rate,
  );
  if (changed.length > 0) voucher.enter(line, 'Order', Object.fromEntries(changed));
}

function pricesBy(line: Line, ofSmallest: number): UnitPrices {
  const { count, packs } = normalUnits(line);
  const priceOf = (unit: number) => (unit < Math.max(1, count) ? exact(ofSmallest * packs[unit]!) : -1);
  return {
    ItemPriceUnit1: priceOf(0),
    ItemPriceUnit2: priceOf(1),
    ItemPriceUnit3: priceOf(2),
    ItemPriceUnit4: priceOf(3),
  };
}

messages({
  OrderedItemsGone: [
    'No longer on offer, and left out: {0}',
    'لم تعد متاحة وتم استبعادها: {0}',
    'Plus proposés, et laissés de côté : {0}',
  ],
});
