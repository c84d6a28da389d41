/*
 * Checks how a voucher takes over the goods of an order, and when it asks or refuses because some
 * are missing. A case of the first test may change the ordered line, the item or the settings; the
 * order is handed to the voucher, fillDelivery runs, and its answer, the messages told and the
 * voucher's line are compared. The second test follows a price through both sides: an order is
 * entered and turned into rows, and a delivery built on the stored row must come to the same
 * value.
 */
import { expect, test } from 'vitest';
import type { Delivery } from '../../../data/tables/deliveries.ts';
import type { OrderDetail } from '../../../data/tables/orders.ts';
import type { Objection } from '../../../ui/asking/agree.ts';
import type { PartLine } from '../lines.ts';
import { orderRows } from '../save/rows/orderRows.ts';
import type { Stamp } from '../save/stamp.ts';
import { startVoucher, type TestItem } from '../testVoucher.ts';
import { fillDelivery } from './fillDelivery.ts';
import type { OrderDelivery, OrderedLine } from './orderDelivery.ts';

/**
 * The ordered line that a case starts from. 24 at 1.1 are 26.4; the discount of 0.1 takes off
 * 2.64, and the remaining 23.76 with a tax of 0.05 come to 24.948.
 */
const water: OrderedLine = {
  ItemID: 1,
  OrderItemQty: 24,
  OrderItemCWQty: 0,
  OrderItemBonusCustomQty: 0,
  OrderItemBonusCustomCWQty: 0,
  OrderItemBonusTotalQty: 0,
  OrderItemPrice: 1.1,
  OrderItemExtraChargePer: 0,
  OrderItemDiscountPer: 0.1,
  OrderItemTaxPer: 0.05,
};

interface Case {
  /** `AllowCancelChangeDeliveredOrders`, and the mode of the order. */
  policy?: number;
  mode?: number;
  /**
   * Spread after the policy, so the same code given here would win over it.
   */
  settings?: Record<string, number>;
  isGift?: true;
  item?: TestItem;
  ordered?: Partial<OrderedLine>;
  /**
   * Keys of the messages, in the order they are told. Left out, it stands for none: the goods must
   * then go through without a question.
   */
  asked?: string[];
  /** Nothing where it cannot be delivered. */
  line?: Partial<PartLine>;
}

const carton = { DefaultSalesUnit: 2 };
/**
 * 5500 ordered against 5200 in the van would be short, but such goods are compared by their
 * pieces: 5 are ordered and 5 are there. So nothing is asked, and the 5200 are entered.
 */
const chicken = { IsCWItem: 1, ItemCWNominalQty: 1000, VanQty: 5200, VanCWQty: 5 } as TestItem;
const gift = { ItemKindID: 8 };

/**
 * The van has 30 of the item unless a case says otherwise. With 29 sold and 4 free, 33 are wanted:
 * 29 are entered as sold, which leaves 1 to give. Where only whole cartons of 12 may go, the 30
 * come down to 24.
 */
const cases: Record<string, Case> = {
  'as it was agreed': {
    line: {
      ItemQty: 24,
      ItemQtyPriceVal: 26.4,
      ItemDiscountVal: 2.64,
      ItemTaxPer: 0.05,
      ItemTotalVal: 24.948,
    },
  },
  'with what was promised, whoever may give it': {
    settings: { EnableUserDefineBonus: 3 },
    ordered: { OrderItemBonusCustomQty: 2, OrderItemBonusTotalQty: 2 },
    line: { ItemQty: 24, BonusQty: 2 },
  },
  'from several states, one after the other': {
    item: { places: [{ ExistQty: 20 }, { ExistQty: 10 }] },
    line: { ItemQty: 24, SelectedItemQty: 24 },
  },
  'more than the van has': {
    policy: 1,
    ordered: { OrderItemQty: 31 },
    asked: ['OrderDeliveryQtyNotAvailable'],
  },
  'as much as the van has': {
    policy: 2,
    ordered: { OrderItemQty: 29, OrderItemBonusCustomQty: 4, OrderItemBonusTotalQty: 4 },
    asked: ['OrderDeliveryQtyAvailabily'],
    line: { ItemQty: 29, BonusQty: 1 },
  },
  'in whole cartons': {
    policy: 2,
    settings: { EnforceMinUnitPolicy: 1 },
    item: carton,
    ordered: { OrderItemQty: 36 },
    asked: ['OrderDeliveryQtyAvailabily'],
    line: { ItemQty: 24 },
  },
  'in part by the mode of the order': {
    policy: 8,
    mode: 2,
    ordered: { OrderItemQty: 31 },
    asked: ['OrderDeliveryQtyAvailabily'],
    line: { ItemQty: 30 },
  },
  'in part, but not orders of this mode': {
    policy: 8,
    mode: 1,
    ordered: { OrderItemQty: 31 },
    asked: ['OrderDeliveryQtyNotAvailable'],
  },
  'a service, which no van holds': {
    item: { ItemIsService: 1, VanQty: -1, places: [] },
    line: { ItemQty: 24 },
  },
  'by the piece, whatever the pieces weigh': {
    item: chicken,
    ordered: { OrderItemQty: 5500, OrderItemCWQty: 5 },
    line: { ItemQty: 5200, ItemCWQty: 5 },
  },
  'what is no longer sold to him, or not by itself': {
    item: { ItemKindID: 2, ViewInSales: 0 },
    line: { ItemQty: 24 },
  },
  'a gift that is not sold on credit': {
    isGift: true,
    item: { ...gift, AllowCreditSales: 0 },
    ordered: { OrderItemQty: 3 },
    line: { ItemQty: 3 },
  },
  'a gift within its limit': { isGift: true, item: gift, ordered: { OrderItemQty: 3 }, line: { ItemQty: 3 } },
  'more gifts than the customer may get': {
    isGift: true,
    item: gift,
    ordered: { OrderItemQty: 4 },
    asked: ['QtyExceedLimit'],
  },
  'what he is not offered': { ordered: { ItemID: 2 }, asked: ['ItemNotAssignOrNoQtyAvailable'] },
};

test.each(Object.entries(cases))('an order is delivered: %s', async (_, of) => {
  const { asked = [], isGift, item = {}, line, mode = 1, ordered, policy = 1, settings } = of;
  const { app, voucher } = await startVoucher([item], {
    featureCode: isGift ? 'V' : 'Y',
    settings: { AllowCancelChangeDeliveredOrders: policy, ...settings },
  });
  // Up to 3 of item 1 may be given. This limit is met only while the quantity is entered, after
  // the checks for offered and available goods have passed, so 4 are still refused although the
  // van has them.
  voucher.gifts = new Map([[1, 3]]);
  const order = { CustomerID: 7, IsCashOnDelivery: 1, OrderModeID: mode } as Delivery;
  const lines = [{ ...water, ...ordered }];
  const promised = { definitions: [], outputs: [] };
  const delivery: OrderDelivery = { order, lines, promised, holds: 'whole', conversions: [] };
  voucher.deliver(delivery);

  const told: string[] = [];
  // Agrees to questions and to nothing else: a shortage that may be delivered in part goes on,
  // while a plain refusal ends with false.
  const settle = async ({ isQuestion, message }: Objection) => {
    told.push(message);
    return isQuestion === true;
  };
  // The voucher must have its delivery by now, since fillDelivery reads it from there and not from
  // its arguments.
  const isFilled = await fillDelivery({ app, voucher }, { settle });
  expect([isFilled, told]).toEqual([line !== undefined, asked]);
  // Only the fields that a case names are compared.
  if (line) expect(voucher.line(1)!.Invoice).toMatchObject(line);
});

// A carton of 12 costs 115, where twelve single pieces at 11.5 would be 138. So 14 pieces come to
// 115 + 2 × 11.5 = 138, and 5 to 57.5.
test.each([
  ['a carton that costs less than its pieces', 12, 115],
  ['with some more pieces', 14, 138],
  ['pieces alone', 5, 57.5],
])('what was ordered is delivered at its price: %s', async (_, ItemQty, value) => {
  const item = { prices: { PLModeID: 2, PListSellPrice1: 11.5, PListSellPrice2: 115 } };
  const ordering = await startVoucher([item], { featureCode: 'O' });
  ordering.voucher.enter(ordering.lines[0]!, 'Order', { ItemQty });
  const numbers = { order: { VouTypeID: 1, VouNumber: 'ORD1' } };
  const { bfruOrderDetail } = orderRows(ordering.voucher, { madeBy: {}, numbers } as object as Stamp)!;
  const [stored] = bfruOrderDetail as [OrderDetail];
  expect([stored.OrderItemQtyPriceVal, stored.OrderItemBasePrice]).toEqual([value, stored.OrderItemPrice]);

  const { lines, voucher } = await startVoucher([item], { featureCode: 'Y' });
  const order = { CustomerID: 7, IsCashOnDelivery: 1, OrderModeID: 1 } as Delivery;
  const promised = { definitions: [], outputs: [] };
  // What was stored wins; water only fills in fields that the row lacks.
  const ordered = { ...water, ...stored };
  voucher.deliver({ order, lines: [ordered], promised, holds: 'whole', conversions: [] });
  // Entered straight on the line, without fillDelivery: only the price matters here.
  voucher.enter(lines[0]!, 'Invoice', { ItemQty });
  expect(lines[0]!.InvoiceItemQtyPriceVal).toBe(value);
});
