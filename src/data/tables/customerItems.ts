/** What holds for a customer and an item together: which he is offered, by what names he knows them, how many he may have. */
import { bit, dateTime, decimal, index, inLanguages, int, type Row, table, text } from './table.ts';

/** Empty columns leave it to the customer's group, and then to the item. */
const view = {
  ItemID: int,
  ViewInSales: bit.null,
  ViewInReturn: bit.null,
  ViewInOrderTaking: bit.null,
  // His own units, and how many of the smallest of ours make one.
  CustomerUnit1: text.null,
  CustomerUnit2: text.null,
  CustomerUnit3: text.null,
  CustomerUnit4: text.null,
  CustomerUnit1ToSmallest: int.null,
  CustomerUnit2ToSmallest: int.null,
  CustomerUnit3ToSmallest: int.null,
  CustomerUnit4ToSmallest: int.null,
};

export const bfrdCustomerItemInfo = table('bfrdCustomerItemInfo', {
  CustomerID: int,
  ...view,
  CustomerItemNumber: text.null,
});
export type CustomerItemInfo = Row<typeof bfrdCustomerItemInfo>;

export const bfrdCustomerGroupItemInfo = table('bfrdCustomerGroupItemInfo', {
  CustomerGroupID: int,
  ...view,
  CustomerGroupItemNumber: text.null,
});
export type CustomerGroupItemInfo = Row<typeof bfrdCustomerGroupItemInfo>;

/** The groups of the customers. Of several the first one counts. */
export const bfrdCustomerGroupDetail = table('bfrdCustomerGroupDetail', {
  CustomerID: int,
  CustomerGroupID: int,
});

export const bfrdCustomerSuggestedOrder = table('bfrdCustomerSuggestedOrder', {
  CustomerID: int,
  ItemID: int,
  SuggestedQuantity: int,
});
export type SuggestedOrder = Row<typeof bfrdCustomerSuggestedOrder>;

/** How many gifts he may have in a period, in smallest units. */
export const bfrdCustomerGiftItemLimits = table('bfrdCustomerGiftItemLimits', {
  CustomerID: int,
  ItemID: int,
  /** -1 without a limit. */
  ItemGiftQuantityLimit: int,
  ItemIssuedGiftQuantity: int,
  ItemGiftLimitPeriodStartDate: dateTime,
  /** The length of the period, in days. */
  ItemGiftLimitPeriod: int,
  RepeateItemGiftPeriod: bit,
});
export type GiftItemLimit = Row<typeof bfrdCustomerGiftItemLimits>;

/** The lines of business in which he buys. */
export const bfrdCustomerLineOfBusiness = table('bfrdCustomerLineOfBusiness', {
  CustomerID: int,
  LOBID: int,
});

/** The addresses to which a customer's orders may go. */
export const bfrdCustomerShippingAddress = table('bfrdCustomerShippingAddress', {
  ShippingAddressID: int,
  CustomerID: int,
  ...inLanguages('ShippingAddressDesc'),
});
export type ShippingAddress = Row<typeof bfrdCustomerShippingAddress>;

/** How much of an item group the salesman may take back, and what he has so far; the company counts up to the download. */
export const bfrdOwnerItemGroupLimitation = table('bfrdOwnerItemGroupLimitation', {
  ItemGroupLimitationID: int,
  ItemGroupLimitationDescription: text,
  ItemGroupLimitationActiveFromDate: dateTime,
  ItemGroupLimitationActiveToDate: dateTime,
  ReturnLimitDailyAbsolute: decimal.null,
  ReturnLimitWeeklyAbsolute: decimal.null,
  ReturnLimitMonthlyAbsolute: decimal.null,
  ReturnLimitDailyPercent: decimal.null,
  ReturnLimitWeeklyPercent: decimal.null,
  ReturnLimitMonthlyPercent: decimal.null,
  ReturnDailyAmount: decimal,
  ReturnWeeklyAmount: decimal,
  ReturnMonthlyAmount: decimal,
  SalesDailyAmount: decimal,
  SalesWeeklyAmount: decimal,
  SalesMonthlyAmount: decimal,
  ReturnRequestDailyAmount: decimal,
  ReturnRequestWeeklyAmount: decimal,
  ReturnRequestMonthlyAmount: decimal,
  LastDownloadDate: dateTime,
});
export type ItemGroupLimitation = Row<typeof bfrdOwnerItemGroupLimitation>;

export const indexes = [
  index(bfrdCustomerItemInfo, 'CustomerID', 'ItemID'),
  index(bfrdCustomerGroupItemInfo, 'CustomerGroupID', 'ItemID'),
  index(bfrdCustomerSuggestedOrder, 'CustomerID', 'ItemID'),
];
