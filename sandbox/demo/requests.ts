/** What colleagues have asked for at customers of today's route: goods from the van, and goods for the vendor to take back. */
import { bfrdDeliveryDetail, bfrdDeliveryHeader } from '../../src/data/tables/deliveries.ts';
import { bfrdSetting } from '../../src/data/tables/settings.ts';
import { bfrdReturnToVendorDetail, bfrdReturnToVendorHeader } from '../../src/data/tables/vendorRequests.ts';
import { rows, setting } from '../data.ts';
import { items } from './catalogue.ts';
import { customerOnRoute } from './customers.ts';
import { demo } from './demo.ts';
import { owners } from './owners.ts';

/** Where they wait, by the places on the route. */
export const requestsAt = { stock: 3, vendor: 8 } as const;

/**
 * Goes into `OrderType` of both the headers and the lines, since each line copies the whole
 * `order` object.
 */
const STOCK_REQUEST = 93;
const RETURN_TO_VENDOR = 94;
/**
 * The two states fill `ItemStatusID`, the middle number of a triple in `listed`. The first return
 * names item 1013 under both, so item and return number alone do not tell its lines apart.
 */
const SHORT_DATED = 1;
const DAMAGED = 2;
/**
 * A factor that holds the price itself as well: goods worth 100 come to 115. The lines of the
 * stock requests state the same tax as the rate 0.15, so the two have to change together.
 */
const VAT = 1.15;

/**
 * The `!` silences the type checker and nothing more. An item that the catalogue lacks throws
 * here, while the rows are being built.
 */
const priceOf = (ItemID: number): number => items.find((item) => item.ItemID === ItemID)!.price;

/** Items with their quantities. The second request asks for more of the first item than the van has left then. */
const wanted: [number, number][][] = [
  [
    [1013, 24],
    [1012, 12],
  ],
  [
    [1013, 24],
    [1031, 6],
  ],
];

/** Items with their states and quantities. Both list damaged goods of the first item. */
const listed: [number, number, number][][] = [
  [
    [1013, DAMAGED, 4],
    [1013, SHORT_DATED, 6],
  ],
  [
    [1013, DAMAGED, 2],
    [1031, DAMAGED, 3],
  ],
];

export default demo(({ days }) => {
  // Taken from the merchandiser whatever role is being set up, so that the requests come from a
  // colleague's name.
  const { OwnerDescLan1, OwnerDescLan2, OwnerDescLan3, OwnerID } = owners.merchandiser;
  // Whatever stands in `order` lands in the header and, by the spread, in each line; `OrderID` and
  // the totals are added to the header alone. Both requests go to the same customer, and so
  // `OrderNumber` has to tell them apart: CSR04101 and CSR04102.
  const orders = wanted.map((lines, index) => ({
    lines,
    order: {
      OrderNumber: `CSR0410${index + 1}`,
      OrderType: STOCK_REQUEST,
      CustomerID: customerOnRoute(days, requestsAt.stock),
      OrderStatusID: 'A',
    },
  }));
  // Numbered before any rows are made, because header and lines are built apart and meet again by
  // this number: 5201 for the first list, 5202 for the second.
  const returns = listed.map((lines, index) => ({ lines, ReturnToVendorID: 5_201 + index }));
  return [
    rows(bfrdSetting, [
      setting('openCSRAfterInvoivce', 1),
      setting('openRTVfterReturn', 1),
      setting('openReturnRequestAfterReturn', 1),
      setting('AllowRejectReturnRequestUponPickup', 2),
    ]),
    rows(
      bfrdDeliveryHeader,
      orders.map(({ lines, order }, index) => ({
        OrderID: 41_001 + index,
        ...order,
        OrderDate: days.at(-1, 10 + index),
        OrderTotalVal: lines.reduce((sum, [ItemID, quantity]) => sum + quantity * priceOf(ItemID) * VAT, 0),
        IsCashOnDelivery: 0,
        OrderModeID: 1,
        OrderOwnerID: OwnerID,
        OrderOwnerDescLan1: OwnerDescLan1,
        OrderOwnerDescLan2: OwnerDescLan2,
        OrderOwnerDescLan3: OwnerDescLan3,
      })),
    ),
    rows(
      bfrdDeliveryDetail,
      orders.flatMap(({ lines, order }) =>
        lines.map(([ItemID, OrderItemQty]) => ({
          ...order,
          ItemID,
          OrderItemQty,
          OrderItemCWQty: 0,
          OrderItemBonusCustomQty: 0,
          OrderItemBonusCustomCWQty: 0,
          OrderItemBonusTotalQty: 0,
          OrderItemPrice: priceOf(ItemID),
          OrderItemExtraChargePer: 0,
          OrderItemDiscountPer: 0,
          OrderItemTaxPer: 0.15,
        })),
      ),
    ),
    rows(
      bfrdReturnToVendorHeader,
      returns.map(({ ReturnToVendorID }, index) => ({
        ReturnToVendorID,
        ReturnToVendorType: RETURN_TO_VENDOR,
        ReturnToVendorNumber: `RTV0520${index + 1}`,
        ReturnToVendorRefNumber: `PO-${7_311 + index}`,
        ReturnToVendorDate: days.at(-2, 9 + index),
        ReturnToVendorStatusID: 'A',
        CustomerID: customerOnRoute(days, requestsAt.vendor),
      })),
    ),
    rows(
      bfrdReturnToVendorDetail,
      returns.flatMap(({ lines, ReturnToVendorID }) =>
        lines.map(([ItemID, ItemStatusID, ReturnToVendorItemQty]) => ({
          ReturnToVendorID,
          ItemID,
          ItemStatusID,
          ReturnToVendorItemQty,
          ReturnToVendorItemPrice: priceOf(ItemID),
          ReturnToVendorItemQtyPriceVal: ReturnToVendorItemQty * priceOf(ItemID),
          ReturnToVendorItemTotalVal: ReturnToVendorItemQty * priceOf(ItemID) * VAT,
        })),
      ),
    ),
  ];
});
