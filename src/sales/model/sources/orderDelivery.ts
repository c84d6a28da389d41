/**
 * The order that a voucher delivers. Its goods cost what was agreed when they were ordered, and what it was promised comes with
 * them. How far the salesman may depart from it is up to the company, customer by customer.
 */
import type { App } from '../../../app.ts';
import type { Delivery, DeliveryLine } from '../../../data/tables/deliveries.ts';
import type { Item } from '../../../data/tables/items.ts';
import type { Promised } from '../../promotions/promised.ts';
import type { Terms } from '../terms.ts';
import type { VoucherKind } from '../voucherKinds.ts';
import type { Conversion, GiftInvoice } from './giftDelivery.ts';

/** What was ordered of an item, and at which price and rates. */
export type OrderedLine = Pick<
  DeliveryLine,
  | 'ItemID'
  | 'OrderItemQty'
  | 'OrderItemCWQty'
  | 'OrderItemBonusCustomQty'
  | 'OrderItemBonusCustomCWQty'
  | 'OrderItemBonusTotalQty'
  | 'OrderItemPrice'
  | 'OrderItemExtraChargePer'
  | 'OrderItemDiscountPer'
  | 'OrderItemTaxPer'
> & {
  /** Of quotations. */
  OrderCashDiscountPer?: number;
};

export interface OrderDelivery {
  order: Delivery;
  lines: readonly OrderedLine[];
  /** Its promotions, as they were promised. */
  promised: Promised;
  /** How much of it holds: all of it, as much as the van has, or what the salesman makes of it at the prices of today. */
  holds: 'whole' | 'part' | 'changed';
  /** The number of its invoice, where the company gives it. */
  reservedNumber?: string;
  /** Goods for sale of the van that are given away in the place of gifts. */
  conversions: readonly Conversion[];
  /** Of gifts: the invoice that they were promised with, which has paid for them. */
  invoice?: GiftInvoice | undefined;
}

/** The values of `AllowCancelChangeDeliveredOrders` that have each policy. */
const Policies = {
  rejectedWithApproval: [5, 7, 9, 11],
  changedWithApproval: [3, 5, 9, 11],
  /** The van was loaded for them: its stock is not looked at while they are filled. */
  loadedFor: [2, 3, 4, 5, 8, 9],
  /** The customer gets no more than he has ordered. */
  noMore: [1, 2, 3, 10, 11],
  /** What is given of goods by weight is counted to the piece. */
  toThePiece: [8, 9],
  /** He may get a part of what he has ordered; below only where the order is of one mode. */
  inPart: [2, 3, 4, 5],
  inPartByMode: [8, 9],
  /** Only orders of the first mode are changed. */
  onlyFirstMode: [10, 11],
} as const satisfies Record<string, readonly number[]>;
type Policy = keyof typeof Policies;

const FIRST_MODE = 1;
const DIVISIBLE_MODE = 2;
/** Was made together with its promotions. */
const PROMOTED_MODE = 3;

/** What these rules look at of a voucher. */
interface Delivering {
  readonly kind: VoucherKind;
  readonly terms: Terms;
  readonly delivery: OrderDelivery | undefined;
  readonly filled: readonly Weighed[];
}
type Weighed = Pick<Item, 'IsCWItem'>;

/** Whether the company wants it so with the orders of this customer. */
export const hasPolicy = ({ tolka }: App, CustomerID: number, policy: Policy): boolean =>
  (Policies[policy] as readonly number[]).includes(
    tolka.getCustomerSetting('AllowCancelChangeDeliveredOrders', CustomerID, 1),
  );

/** The same for the customer of a voucher that delivers an order. Gifts are delivered as they are. */
export const isDeliveredWith = (
  app: App,
  { kind, terms }: Pick<Delivering, 'kind' | 'terms'>,
  policy: Policy,
): boolean => kind.isOrderDelivery && hasPolicy(app, terms.CustomerID, policy);

export const mayBeInPart = (app: App, { CustomerID, OrderModeID }: Delivery): boolean =>
  hasPolicy(app, CustomerID, 'inPart') ||
  (hasPolicy(app, CustomerID, 'inPartByMode') && OrderModeID === DIVISIBLE_MODE);

/** Whether its promotions were earned by the order as a whole. */
export const isPromotedAsWhole = ({ order }: OrderDelivery): boolean => order.OrderModeID === PROMOTED_MODE;

/** Nobody has changed the order yet. */
export const isLocked = ({ delivery }: Pick<Delivering, 'delivery'>): boolean =>
  delivery !== undefined && delivery.holds !== 'changed';

/** Whether a line is never changed, by the mode of its order. */
function isFixed(app: App, { CustomerID, OrderModeID }: Delivery, { IsCWItem }: Weighed): boolean {
  const isPromoted = OrderModeID === PROMOTED_MODE && hasPolicy(app, CustomerID, 'toThePiece');
  return (
    (isPromoted && !IsCWItem) || (OrderModeID !== FIRST_MODE && hasPolicy(app, CustomerID, 'onlyFirstMode'))
  );
}

/** The line is delivered as it was ordered: only where its goods come from may be told. */
export const isAsOrdered = (app: App, voucher: Pick<Delivering, 'delivery'>, line: Weighed): boolean =>
  voucher.delivery !== undefined && (isLocked(voucher) || isFixed(app, voucher.delivery.order, line));

/** Gifts are delivered as they are. */
export const canBeChanged = (app: App, voucher: Delivering): boolean =>
  voucher.kind.isOrderDelivery &&
  isLocked(voucher) &&
  voucher.filled.some((line) => !isFixed(app, voucher.delivery!.order, line));
