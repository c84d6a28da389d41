/** The company of the simulation: its data are small, so that there is time for many rounds, and nearly all books begin empty. */
import type { CompanyOptions } from '../../sandbox/company.ts';
import { type CompanyData, setting, tableOf, withColumns } from '../../sandbox/data.ts';
import { demoData } from '../../sandbox/demo/index.ts';
import type { Role } from '../../sandbox/demo/owners.ts';
import { CHANGED_BY_WORK } from '../../src/core/product/waitingWork.ts';
import { bfrdCustomerGiftItemLimits } from '../../src/data/tables/customerItems.ts';
import { bfrdCustomer } from '../../src/data/tables/customers.ts';
import { bfrdDashboard } from '../../src/data/tables/dashboard.ts';
import { bfrdInvoiceDetailHistory } from '../../src/data/tables/earlierInvoices.ts';
import { bfrdExceptionTrackingResult, bfrdUserTask, TaskStatus } from '../../src/data/tables/exceptions.ts';
import { bfrdItem } from '../../src/data/tables/items.ts';
import { bfrdLoadRequestDetail, LOAD_REQUEST } from '../../src/data/tables/loadRequests.ts';
import { bfrdCustomerUser } from '../../src/data/tables/loyalty.ts';
import {
  bfrdLoyaltyProgram,
  bfrdLoyaltyProgramCustomer,
  bfrdLoyaltyProgramCustomerPointBalance,
  bfrdLoyaltyProgramTier,
} from '../../src/data/tables/loyaltyProgrammes.ts';
import { bfrdStockIOHeader, PreparedKind } from '../../src/data/tables/preparedLoads.ts';
import { bfrdPriceList } from '../../src/data/tables/prices.ts';
import type { Setting } from '../../src/data/tables/settings.ts';
import { promotionRow } from '../../src/sales/promotions/testEngine.ts';
import { TODAY_ONLY } from '../../src/visits/customer/dashboard.ts';

/** Whom test vouchers are for. */
export const CustomerID = 7;

/** What there was before the first document. */
export const START = {
  /** In the van, of goods that coupons are good for. */
  couponGoods: 1000,
  earnedGoods: 1000,
  /** Goods that a warehouse is asked to take back, sound and damaged. */
  goodsToFetch: 300,
  points: 5000,
  coupons: 20,
  /** Granted out of the budget for special discounts. */
  discounts: 780,
};
/** What a piece counts against the value of the van. */
export const STOCK_PRICE = 2;
/**
 * The coupons in bfrdCustomerUserCoupon are for this item. There are START.coupons of them, 20,
 * each for one piece, so the 1000 pieces in the van outlast them.
 */
export const COUPON_ITEM = 20;
/** Nobody sells them. */
export const ITEMS_TO_FETCH = [22, 23, 24];
/**
 * The values of ItemStatusID under which goods to fetch lie in the van. An item of ITEMS_TO_FETCH
 * gets one stock row for each of them.
 */
const STATES = [0, 2];
/**
 * Pieces in one stock row: 300 / 3 items / 2 states = 50, and the six rows add up to 300 again.
 * Whoever changes goodsToFetch, the items or the states should keep this a whole number.
 */
const toFetchAt = START.goodsToFetch / ITEMS_TO_FETCH.length / STATES.length;
/** What customers get for paying their invoices. */
export const EARNED_ITEM = 21;
/** An invoice from before, of two items, of which money can be asked back. */
export const EARLIER_INVOICE = 1;
/** Given away for nothing, as long as the customer's limit allows it. */
export const GIFT_ITEM = 3;

/** What was noticed, and has to be seen to. */
export const EXCEPTIONS = [7_201, 7_202, 7_203];

/**
 * Bounds for whatever has to be valid during the whole simulation: programmes and gift limits
 * begin at the first, points expire at the second. As text of fixed length with the year in front,
 * such times sort in their true order.
 */
const WHOLE_TIME = { from: '20200101000000000', to: '29991231000000000' };

/**
 * Builds the data of a role at the first call and keeps them, so that later companies cost no more
 * than a copy. The role alone is the key: dbVersion and today count at the call that builds, and
 * not at later ones for the same role. What is built is the demo cut down to FROM_THE_DEMO, then
 * empty tables, then the rows of this file, and each of these steps relies on the one before.
 */
export const smallCompany: NonNullable<CompanyOptions['data']> = async (role, dbVersion, today) => {
  let data = companies.get(role);
  if (!data) {
    data = await demoData(role, dbVersion, today);
    // Deleting while walking over the keys of a Map is allowed: the keys still to come are visited
    // all the same.
    for (const table of data.keys()) if (!FROM_THE_DEMO.includes(table)) data.delete(table);
    // A table that work writes to has to exist, if only empty. This comes after the deletion,
    // which may just have removed it, and before the rows below, which replace the empty lists.
    for (const table of CHANGED_BY_WORK) if (!data.has(table)) data.set(table, []);
    // The row for CODES that came from the demo is filtered out first, so that the code stands
    // here once, with the value 1. This reads the table after the deletion above, hence
    // bfrdSetting has to be in FROM_THE_DEMO.
    data.set('bfrdSetting', [
      ...tableOf<Setting>(data, 'bfrdSetting').filter(isNoCode),
      // Nobody is there who could confirm by phone.
      setting(CODES, 1),
      setting('SplitUnloadRequestMode', 2),
    ]);
    // Has to be worked out before the next line replaces bfrdDeliveryHeader, because waitingOrders
    // copies the first row that the demo has there. The salesman gets 3 orders and 3 requests, six
    // rows; other roles get an empty list, so no order waits on two phones.
    const waiting = role === 'salesman' ? [...waitingOrders(data), ...stockRequests] : [];
    data.set('bfrdDeliveryHeader', waiting);
    // Other roles get the customer too, though not the rest of the books: the colleague also
    // collects money from him and writes vouchers for him.
    data.set('bfrdCustomer', books.bfrdCustomer);
    if (role === 'salesman') {
      // These replace the empty lists from above. The three objects have no table in common, so
      // their order in the spread does not matter; with a common one the last would win without a
      // word.
      for (const [table, rows] of Object.entries({ ...orders, ...requests, ...books })) data.set(table, rows);
    }
    // Kept only now that the tables are complete: a call that fails on its way leaves nothing half
    // built for the next one.
    companies.set(role, data);
  }
  // A deep copy, because a company changes its rows while it works. Without it the changes of one
  // round would be there at the start of the next, and the rows in the constants below, which are
  // shared as well, would change with them. Rows must therefore be plain data: structuredClone
  // throws on functions.
  return structuredClone(data);
};
/**
 * Declared below the function that uses it, which works because the function is not called before
 * the module has been loaded. The copies to give away come from here, by role.
 */
const companies = new Map<Role, CompanyData>();

const CODES = 'RequireOTPForMobileOperations';
const isNoCode = ({ SettingCode }: Setting): boolean => SettingCode !== CODES;

/**
 * What is not named here is deleted from the demo's data. bfrdSetting and bfrdDeliveryHeader are
 * also read after the deletion, and without the second one waitingOrders would throw. A table that
 * work begins to need from the demo has to be added.
 */
const FROM_THE_DEMO = [
  'bfrdCompany',
  'bfrdOwner',
  'bfrdOwnerFoilCashBox',
  'bfrdUserToken',
  'bfrdHHUser',
  'bfrdOwnerVou',
  'bfrdSetting',
  'bfrdCurrency',
  'bfrdPaymentTypeConfig',
  'bfrdDeliveryHeader',
  'bfrdSpecialDiscountInvoiceBudgetDef',
  'bfrdCustomerNew',
  'bfrdProTemplate',
  'bfrdItemStatus',
];

/** So few that one would soon be delivered again. */
const waitingOrders = (data: CompanyData): object[] =>
  Array.from({ length: 3 }, (_, index) => ({
    ...data.get('bfrdDeliveryHeader')![0],
    OrderID: index + 1,
    OrderNumber: `W${index + 1}`,
  }));

/** He has asked for goods, and to give others back. */
const numbers = [1, 2, 3];
/**
 * The columns that an order's header and its detail row share. Both spread the same object, so
 * that CSR1 in the one finds CSR1 in the other.
 */
const stockRequest = (number: number) => ({
  OrderNumber: `CSR${number}`,
  OrderType: 93,
  CustomerID,
  OrderStatusID: 'A',
});
/**
 * Their ids are 91, 92 and 93, well away from 1 to 3 of waitingOrders, as both kinds stand in the
 * same table.
 */
const stockRequests = numbers.map((number) => ({
  ...stockRequest(number),
  OrderID: 90 + number,
  OrderDate: '20260301100000000',
  OrderTotalVal: 0,
  IsCashOnDelivery: 0,
  OrderModeID: 1,
  OrderOwnerID: 102,
}));
/**
 * The rows that belong to the requests. The number is the quantity as well: CSR1 asks for one
 * piece of item 1 and CSR3 for three, six together. The three returns ask for two pieces each,
 * also six. The headers of the orders are not here but in stockRequests, because they share their
 * table with the waiting orders.
 */
const requests = {
  bfrdDeliveryDetail: numbers.map((number) => ({ ...stockRequest(number), ItemID: 1, OrderItemQty: number })),
  bfrdReturnToVendorHeader: numbers.map((number) => ({
    ReturnToVendorID: number,
    ReturnToVendorType: 94,
    ReturnToVendorNumber: `RTV${number}`,
    ReturnToVendorDate: '20260301100000000',
    ReturnToVendorStatusID: 'A',
    CustomerID,
  })),
  bfrdReturnToVendorDetail: numbers.map((ReturnToVendorID) => ({
    ReturnToVendorID,
    ItemID: 1,
    ItemStatusID: 0,
    ReturnToVendorItemQty: 2,
  })),
};

/** What a warehouse has prepared for the van, and wants back: as much as the numbers say. */
const prepared = numbers.flatMap((number) => [
  { StockIOType: PreparedKind.load, StockIONumber: `PL${number}` },
  { StockIOType: PreparedKind.unload, StockIONumber: `PU${number}` },
]);
/**
 * The three columns by which header and details of a load request belong together; both spread
 * them, so they cannot differ.
 */
const loadRequests = numbers.map((number) => ({
  YearID: 2026,
  LoadRequestType: LOAD_REQUEST,
  LoadRequestNumber: `LR${number}`,
}));
/**
 * The warehouse's orders, in the sequence PL1, PU1, PL2, PU2, PL3, PU3. The quantity is one more
 * than the index, so loads bring 1 + 3 + 5 = 9 pieces of EARNED_ITEM and unloads take 2 + 4 + 6 =
 * 12. The van begins with 1000 of them, so the unloads can be met in whatever order they come.
 * Each load request asks for 7 pieces in two states, 14, which makes 42 for the three.
 */
const orders = {
  bfrdStockIOHeader: prepared.map((order, index) =>
    withColumns<object>(bfrdStockIOHeader, {
      ...order,
      StockIOSerial: index,
      StockIOStatusID: 'R',
      StockIODate: '20260301100000000',
    }),
  ),
  bfrdStockIODetail: prepared.map((order, index) => ({
    ...order,
    ItemID: EARNED_ITEM,
    ItemStatusID: 0,
    ItemBatch: '0',
    BatchID: 0,
    StockIOItemQty: 1 + index,
    StockIOItemCWQty: 0,
    PASItemQty: 1 + index,
    PASItemCWQty: 0,
  })),
  bfrdLoadRequestHeader: loadRequests.map((request) => ({ ...request, LoadRequestStatusID: 'N' })),
  bfrdLoadRequestDetail: loadRequests.flatMap((request) =>
    [0, 2].map((ItemStatusID) =>
      withColumns<object>(bfrdLoadRequestDetail, {
        ...request,
        ItemID: EARNED_ITEM,
        ItemStatusID,
        ItemBatch: '0',
        ItemQty: 7,
        BatchID: 0,
      }),
    ),
  ),
};

/**
 * Programme, tier, customer and balances all refer to this id, and have to agree on it.
 */
const LoyaltyProgramID = 1;
const LoyaltyProgramTierID = 1;
/**
 * What one point is worth: the 5000 points of START come to 500. They stand in two balances, of 50
 * points worth 5 and of 4950 worth 495, so a payment of more than 5 has to draw on both or on the
 * larger one.
 */
const LoyaltyProgramTierPointValue = 0.1;

/**
 * Everything else with which the salesman begins. Quantities come from START, so that a sum
 * changed there changes here too. Rows that refer to each other have to keep their ids in step:
 * the tasks are numbered 7301 to 7303 and point to the exceptions 7201 to 7203. The money has to
 * add up as well: a line of the earlier invoice is 10 pieces at 20, which is 200, with 15 percent
 * tax 30, so 230, and the invoice has two such lines.
 */
const books = {
  bfrdCustomer: [
    withColumns<object>(bfrdCustomer, {
      CustomerID,
      CustomerSalesDirectionID: 1,
      Tax1Applicable: 1,
      ClassID: 0,
      AllowOverCreditLimit: 1,
    }),
  ],
  bfrdDashboard: TODAY_ONLY.map((DashboardKey) =>
    withColumns<object>(bfrdDashboard, { DashboardKey, DashboardValue: '0', CustomerID: null }),
  ),
  bfrdOwnerItemQty: [
    [COUPON_ITEM, START.couponGoods, 0] as const,
    [EARNED_ITEM, START.earnedGoods, 0] as const,
    ...ITEMS_TO_FETCH.flatMap((id) => STATES.map((state) => [id, toFetchAt, state] as const)),
  ].map(([ItemID, OwnerItemQty, ItemStatusID]) => ({
    ItemID,
    ItemStatusID,
    ItemBatch: '0',
    ItemBatchTo: null,
    OwnerItemQty,
    OwnerItemCWQty: 0,
  })),
  bfrdItem: [
    withColumns<object>(bfrdItem, {
      ItemID: EARNED_ITEM,
      ItemTypeID: 1,
      BatchTrackingModeID: 1,
      ItemKindID: 1,
      ItemUnitListID: 1,
      NumberOfUnits: 1,
      ItemUnitID1: 1,
      ItemTax1: 0.15,
      ItemTaxExciseVal: 0,
      ItemTaxExcisePer: 0,
      ItemTax2: 0,
      ItemTax3: 0,
      ItemIsService: 0,
    }),
  ],
  bfrdInvoiceDetailHistory: [1, 2].map((ItemID) =>
    withColumns<object>(bfrdInvoiceDetailHistory, {
      InvoiceID: EARLIER_INVOICE,
      ItemID,
      ItemNumber: '',
      ItemBatch: '0',
      InvoiceItemQty: 10,
      InvoiceItemPrice: 20,
      InvoiceItemTaxPer: 0.15,
      InvoiceItemTaxVal: 30,
      InvoiceItemTotalVal: 230,
    }),
  ),
  bfrdPriceList: [
    withColumns<object>(bfrdPriceList, {
      ItemID: EARNED_ITEM,
      ClassID: 0,
      PLModeID: 1,
      PListSellPrice1: 1.25,
      PListSmallSellingUnit: 1,
      PListCashDiscountPer: 0,
      PListOtherDiscountPer: 0,
      PListExtrachargePer: 0,
    }),
    ...[1, 2, 3].map((ItemID) =>
      withColumns<object>(bfrdPriceList, { ItemID, ClassID: 1, PListSellPrice1: STOCK_PRICE }),
    ),
  ],
  bfrdCustomerUser: [
    withColumns<object>(bfrdCustomerUser, {
      CustomerID,
      CustomerUserID: 1,
      NoOfRedeemedCoupons: START.coupons,
    }),
  ],
  bfrdCustomerUserCoupon: Array.from({ length: START.coupons }, (_, index) => ({
    CouponBarcode: `C${index}`,
    CustomerUserID: 1,
    ItemID: COUPON_ITEM,
    CouponQty: 1,
    CouponRedeemDate: null,
  })),
  bfrdCustomerGiftItemLimits: [
    withColumns<object>(bfrdCustomerGiftItemLimits, {
      CustomerID,
      ItemID: GIFT_ITEM,
      ItemGiftQuantityLimit: 100_000,
      ItemIssuedGiftQuantity: 0,
      ItemGiftLimitPeriod: 0,
      ItemGiftLimitPeriodStartDate: WHOLE_TIME.from,
      RepeateItemGiftPeriod: 0,
    }),
  ],
  bfrdExceptionTrackingResult: EXCEPTIONS.map((ExceptionResultID) =>
    withColumns<object>(bfrdExceptionTrackingResult, {
      ExceptionResultID,
      ExceptionID: 1,
      CustomerID,
      ExceptionStatusID: TaskStatus.open,
    }),
  ),
  bfrdUserTask: EXCEPTIONS.map((RefExceptionResultID) =>
    withColumns<object>(bfrdUserTask, {
      UserTaskID: RefExceptionResultID + 100,
      TaskStatusID: TaskStatus.open,
      RefExceptionResultID,
    }),
  ),
  // For ten of the first item two of the second, and a discount on the first one.
  bfrdPromotion: [
    promotionRow({}, 0),
    promotionRow({ template: 'discount', parameters: { BuyItems: [1], BuyValue: 15, DiscountPer: 0.1 } }, 1),
  ],
  bfrdLoyaltyProgram: [
    withColumns<object>(bfrdLoyaltyProgram, {
      LoyaltyProgramID,
      LoyaltyProgramIsActive: 1,
      LoyaltyProgramAcceptDecimal: 1,
      LoyaltyProgramFromDate: WHOLE_TIME.from,
      LoyaltyProgramToDate: null,
    }),
  ],
  bfrdLoyaltyProgramTier: [
    withColumns<object>(bfrdLoyaltyProgramTier, {
      LoyaltyProgramTierID,
      LoyaltyProgramID,
      LoyaltyProgramTierPointValue,
      LoyaltyProgramTierIsActive: 1,
      LoyaltyProgramTierPointFrom: 0,
      LoyaltyProgramTierPointTo: 1e9,
    }),
  ],
  bfrdLoyaltyProgramCustomer: [
    withColumns<object>(bfrdLoyaltyProgramCustomer, {
      CustomerID,
      LoyaltyProgramID,
      LoyaltyProgramTierID,
      LoyaltyProgramCustomerIsActive: 1,
      LoyaltyProgramCustomerEnrollmentDate: WHOLE_TIME.from,
    }),
  ],
  // Earned in two parts, so that a payment may take some of each.
  bfrdLoyaltyProgramCustomerPointBalance: [0.01, 0.99].map((share, index) =>
    withColumns<object>(bfrdLoyaltyProgramCustomerPointBalance, {
      PointTransactionID: `earned ${index}`,
      CustomerID,
      LoyaltyProgramID,
      LoyaltyProgramTierID,
      LoyaltyProgramTierPointValue,
      DocumentTypeID: 4,
      DocumentNumber: `EARLIER${index}`,
      PointQty: START.points * share,
      PointValue: START.points * share * LoyaltyProgramTierPointValue,
      PointExpiryDate: WHOLE_TIME.to,
      PointTransactionDate: WHOLE_TIME.from,
      PointTransactionFiscDate: WHOLE_TIME.from,
      RefPointTransactionID: null,
      RefPointTransactionDate: null,
    }),
  ),
};
