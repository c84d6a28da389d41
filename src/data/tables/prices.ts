/** What items cost: a price list for each class of customers. */
import { dateTime, decimal, index, inLanguages, int, type Row, table } from './table.ts';

export const bfrdPriceClass = table('bfrdPriceClass', { ClassID: int, ...inLanguages('ClassDesc') });
export type PriceClass = Row<typeof bfrdPriceClass>;

export const bfrdPriceList = table('bfrdPriceList', {
  ClassID: int,
  /** The class that the price was made for. Only where both are the same may a further class bring the price. */
  PriceClassID: int,
  ItemID: int,
  /** 1: the price of unit 1 gives those of the others; 2: each unit has its own. */
  PLModeID: int,
  PListSellPrice1: decimal,
  PListSellPrice2: decimal.null,
  PListSellPrice3: decimal.null,
  PListSellPrice4: decimal.null,
  PListReturnPrice1: decimal,
  PListReturnPrice2: decimal.null,
  PListReturnPrice3: decimal.null,
  PListReturnPrice4: decimal.null,
  /** The limits within which the salesman may set the price of unit 1; -1 without a limit. */
  PListMinSellPrice1: decimal,
  PListMaxSellPrice1: decimal,
  PListCashDiscountPer: decimal,
  PListOtherDiscountPer: decimal,
  /** What is added where less than one of this unit is sold. */
  PListExtrachargePer: decimal,
  PListSmallSellingUnit: int,
});
export type PriceListEntry = Row<typeof bfrdPriceList>;

/** Further price classes of a customer, for some time. Those that hold stand before his own class. */
export const bfrdCustomerClassDuration = table('bfrdCustomerClassDuration', {
  CustomerID: int,
  ClassID: int,
  SalesFromDate: dateTime,
  SalesToDate: dateTime,
});
export type CustomerClassDuration = Row<typeof bfrdCustomerClassDuration>;

export const indexes = [
  index(bfrdPriceList, 'ItemID', 'ClassID'),
  index(bfrdCustomerClassDuration, 'CustomerID'),
];
