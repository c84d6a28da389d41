/** The goods in the van, by the state they are in, by batch and by serial. All quantities count the smallest unit. */
import {
  bit,
  dateTime,
  decimal,
  guid,
  index,
  inLanguages,
  int,
  type Row,
  table,
  text,
  withDefault,
} from './table.ts';

/** The state of goods that can be sold as new. Those of others are damaged or set apart. */
export const SOUND = 0;

export const bfrdItemStatus = table('bfrdItemStatus', {
  ItemStatusID: int,
  ...inLanguages('ItemStatusDesc'),
  ItemStatusSequence: int,
  CanBeSold: bit,
  /** 0: only to the customers of `bfrdItemStatusCustomer`. */
  SellableForAllCustomers: bit,
  ItemStatusMustUseAC: bit,
  /** 3: what comes back in it tells when it was made. */
  ReturnDateEntryModeID: int.null,
});
export type ItemStatus = Row<typeof bfrdItemStatus>;
/** A state with what it is called. */
export type NamedState = Pick<ItemStatus, 'ItemStatusID' | `ItemStatusDescLan${1 | 2 | 3 | 4}`>;

export const bfrdItemStatusCustomer = table('bfrdItemStatusCustomer', { ItemStatusID: int, CustomerID: int });
export type ItemStatusCustomer = Row<typeof bfrdItemStatusCustomer>;

/** Why goods come back in that state. */
export const bfrdItemStatusReason = table('bfrdItemStatusReason', {
  ItemStatusReasonID: int,
  ItemStatusID: int,
  ...inLanguages('ItemStatusReasonName'),
  /** Whether the vendor wants to know the dates of what goes back for it: see `VendorReturn`. */
  ItemStatusReasonDateModeID: int,
});
export type ItemStatusReason = Row<typeof bfrdItemStatusReason>;

export const bfrdItemBatch = table('bfrdItemBatch', {
  BatchID: int,
  ItemID: int,
  BatchNumber: text,
  BatchBarcode: text.null,
  BatchGRNumber: text.null,
  LotNumber: text.null,
  ProductionDate: dateTime.null,
  ExpiryDate: dateTime.null,
  GRNDate: dateTime.null,
  WHReceivedDate: dateTime.null,
  BestBeforeDate: dateTime.null,
  BatchCostPrice: decimal.null,
  BatchIdentity: text.null,
  BatchCode1: text.null,
  BatchCode2: text.null,
  BatchCode3: text.null,
  BatchCode4: text.null,
  BatchCode5: text.null,
  BatchCode6: text.null,
  BatchCreationDate: dateTime.null,
});
export type ItemBatch = Row<typeof bfrdItemBatch>;

const quantity = {
  OwnerItemQty: withDefault(int, '0'),
  /** What was counted beside the weight of an item that is sold by weight. */
  OwnerItemCWQty: withDefault(int, '0'),
};

/**
 * The van's stock: a row for each item and status, with the setting `ItemBatchStaticValue` as its batch, or for each
 * serial number. The app changes it with `tolka.moveVanStock` only.
 */
export const bfrdOwnerItemQty = table('bfrdOwnerItemQty', {
  ItemID: int,
  ItemStatusID: int,
  ItemBatch: text,
  /** The last one, where a row stands for a range of numbers. */
  ItemBatchTo: text.null,
  ...quantity,
});
export type OwnerItemQty = Row<typeof bfrdOwnerItemQty>;

/** The stock of items in batches once more: a row for each item, status and batch. */
export const bfrdOwnerItemBatchQty = table('bfrdOwnerItemBatchQty', {
  ItemID: int,
  ItemStatusID: int,
  ItemBatch: text,
  BatchID: int,
  ...quantity,
});
export type OwnerItemBatchQty = Row<typeof bfrdOwnerItemBatchQty>;

/** What came into the van and left it on this device, so that device and company agree on the rest. */
export const bfruVanStockMove = table(
  'bfruVanStockMove',
  {
    MoveID: guid,
    ItemID: int,
    ItemStatusID: int,
    ItemBatch: text,
    /** 0 for items that are not in batches. */
    BatchID: int,
    MoveQty: int,
    MoveCWQty: int,
    /** The document that has moved it; nobody has noted it in earlier versions. */
    _VouTypeID: int.null,
    _VouNumber: text.null,
  },
  ['MoveID'],
  { isEntered: false },
);
export type VanStockMove = Row<typeof bfruVanStockMove>;

export const indexes = [
  index(bfrdOwnerItemQty, 'ItemID', 'ItemStatusID', 'ItemBatch'),
  index(bfrdOwnerItemBatchQty, 'ItemID', 'ItemStatusID', 'ItemBatch'),
  index(bfruVanStockMove, '_VouNumber'),
];
