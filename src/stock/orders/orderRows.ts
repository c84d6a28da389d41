/** What the company tells of the loads and unloads that its supervisors order. Quantities count the smallest unit. */
import type { RequestOptions } from '../../data/sync/companyService.ts';
import { bfrdItem, movedColumns } from '../../data/tables/items.ts';
import {
  bit,
  dateTime,
  decimal,
  inLanguages,
  int,
  type Row,
  type Table,
  text,
} from '../../data/tables/table.ts';

export const itemOfOrder = Object.fromEntries(
  movedColumns.map((name) => [name, bfrdItem.columns[name]]),
) as Pick<typeof bfrdItem.columns, (typeof movedColumns)[number]>;

/** The standard fields where a supervisor asks about one of her salesmen: he is named in her place. */
export const ofSalesman = {
  standard: ['hhVersion', 'dbVersion', 'companyId'],
} as const satisfies RequestOptions;

/** One of her salesmen, with the order where there is one already. */
export const orderOwner = {
  OwnerID: int,
  OwnerNumber: text.null,
  ...inLanguages('OwnerDesc'),
  SRNumber: text.null,
  WHID: int.null,
  AutoSRDate: dateTime.null,
  AutoSRLoadDate: dateTime.null,
  /** What the goods of his van may be worth. */
  OwnerMaxStockVal: decimal,
  /** Nothing can be unloaded until his last unload is done. */
  LockUnload: bit,
};
export type OrderOwner = Row<Table<typeof orderOwner>>;

export const orderItem = {
  ...itemOfOrder,
  ItemPrice: decimal,
  SRDate: dateTime.null,
  /** On his van, with its limits; -1 without a maximum. */
  OwnerVanQty: int,
  OwnerVanMinQty: int,
  OwnerVanLimitQty: int,
  /** What he has asked for; and of an order that came back, what was ordered. */
  OwnerSRQty: int,
  /** What other orders bring to his van already. */
  OwnerReservedQty: int,
  TodayTargetQty: int,
  /** What he usually loads. */
  SRTemp: int,
  StandardStockQty: int,
  SalesOutQty: int,
  WHAvailableQty: int,
  WHReservedQty: int,
  // The same on every line: what the goods of his van may be worth, and what of that is taken.
  OwnerMaxStockValue: decimal,
  OwnerUsedStockValue: decimal,
  OwnerReservedStockValue: decimal,
  OwnerAvailableStockVal: decimal,
};
export type OrderItem = Row<Table<typeof orderItem>>;

/** An item in one state, in the warehouse or on the van. */
export const itemInState = {
  ItemID: int,
  ItemStatusID: int,
  ...inLanguages('ItemStatusDesc'),
  OwnerVanQty: int,
  WHAvailableQty: int,
  WHReservedQty: int,
  /** Of an unload that came back, what was ordered. */
  ActualLoadQty: int,
};
export type ItemInState = Row<Table<typeof itemInState>>;

/** What the company answers to an order: the first row tells what has become of it, others what is wrong with an item. */
export const orderResult = { MessageCode: text, SRNumber: text.null, ItemID: int.null };

/** An order of one of her salesmen, in whosever hands it is. */
export const reportedOrder = {
  SRTypeID: int,
  SRNumber: text,
  WHID: int,
  ...inLanguages('StoreDesc'),
  /** An `OrderState`. */
  SRStatusID: text,
  SRDate: dateTime,
  SRLoadDate: dateTime.null,
  ItemCount: int,
};
export type ReportedOrder = Row<Table<typeof reportedOrder>>;

export const reportedLine = {
  ...itemOfOrder,
  ...inLanguages('ItemStatusDesc'),
  ItemStatusID: int,
  ItemQty: int,
};
export type ReportedLine = Row<Table<typeof reportedLine>>;

/** What is sent to the company of an order. */
export interface OrderedLine {
  ItemID: number;
  ItemUnitID: number;
  ItemQty: number;
  ItemStatusID: number;
}
