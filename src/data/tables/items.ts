/** What is sold: items with their units, categories and prices, and how many of them the van holds. */
import { bit, decimal, index, inLanguages, int, type Row, table, text } from './table.ts';

export const bfrdItem = table('bfrdItem', {
  ItemID: int,
  ItemNumber: text,
  ItemRefNo: text.null,
  ...inLanguages('ItemName'),
  ...inLanguages('ItemNameShort'),
  CategoryID: int,
  ItemTypeID: int,
  BatchTrackingModeID: int,
  ItemKindID: int,
  ItemIsService: bit,
  SalesSequence: int,

  // Quantities are counted in unit 1, the smallest. A pack size tells how many of a unit make the next one.
  NumberOfUnits: int,
  ItemUnitID1: int,
  ItemUnitID2: int.null,
  ItemUnitID3: int.null,
  ItemUnitID4: int.null,
  ItemPackSize12: int.null,
  ItemPackSize23: int.null,
  ItemPackSize34: int.null,
  ItemUnitBarcode1: text.null,
  ItemUnitBarcode2: text.null,
  ItemUnitBarcode3: text.null,
  ItemUnitBarcode4: text.null,
  DefaultSalesUnit: int,
  DefaultReturnUnit: int,
  DefaultLoadUnitID: int,
  DefaultUnloadUnitID: int,
  ItemDefaultDistUnitID: int,
  ItemDefaultLocationTrackingUnitID: int,

  // Items sold by weight carry a second set of units.
  IsCWItem: bit,
  CWNumberOfUnits: int.null,
  ItemCWUnitID1: int.null,
  ItemCWUnitID2: int.null,
  ItemCWUnitID3: int.null,
  ItemCWUnitID4: int.null,
  ItemCWPackSize12: int.null,
  ItemCWPackSize23: int.null,
  ItemCWPackSize34: int.null,
  ItemCWDefaultLoadUnitID: int.null,
  ItemCWDefaultSellUnitID: int.null,
  ItemCWDefaultLocationTrackingUnitID: int.null,
  ItemCWNominalQty: decimal.null,

  VanQty: int,
  EnforceMinQty: bit,
  MinQty: int,
  /** The share of the value, such as 0.15. */
  ItemTaxPer: decimal,
});
export type Item = Row<typeof bfrdItem>;

export const bfrdItemUnit = table('bfrdItemUnit', {
  ItemUnitID: int,
  ...inLanguages('ItemUnitDesc'),
  ItemUnitPrefix: text,
  ItemUnitShort: text,
});
export type ItemUnit = Row<typeof bfrdItemUnit>;

export const bfrdItemStatus = table('bfrdItemStatus', {
  ItemStatusID: int,
  ...inLanguages('ItemStatusDesc'),
});
export type ItemStatus = Row<typeof bfrdItemStatus>;

export const bfrdAllItemCategory = table('bfrdAllItemCategory', {
  CategoryID: int,
  CategoryParentID: int,
  CategoryLevelNo: int,
  CategoryItemTypeID: int,
  ...inLanguages('CategoryDesc'),
});
export type ItemCategory = Row<typeof bfrdAllItemCategory>;

export const bfrdItemCategoryLevel = table('bfrdItemCategoryLevel', {
  CategoryLevelNo: int,
  ...inLanguages('CategoryLevelDesc'),
});
export type ItemCategoryLevel = Row<typeof bfrdItemCategoryLevel>;

export const bfrdItemCategoryItem = table('bfrdItemCategoryItem', {
  CategoryID: int,
  ItemID: int,
  CategoryTypeID: int,
});
export type ItemCategoryItem = Row<typeof bfrdItemCategoryItem>;

/** One price of each unit for each class of customers. */
export const bfrdPriceList = table('bfrdPriceList', {
  ClassID: int,
  ItemID: int,
  PListSellPrice1: decimal,
  PListSellPrice2: decimal.null,
  PListSellPrice3: decimal.null,
  PListSellPrice4: decimal.null,
  PListReturnPrice1: decimal,
  PListReturnPrice2: decimal.null,
  PListReturnPrice3: decimal.null,
  PListReturnPrice4: decimal.null,
});
export type PriceListEntry = Row<typeof bfrdPriceList>;

/** The van's stock, in the smallest unit. */
export const bfrdOwnerItemQty = table('bfrdOwnerItemQty', {
  ItemID: int,
  ItemStatusID: int,
  ItemBatch: text.null,
  OwnerItemQty: int,
});
export type OwnerItemQty = Row<typeof bfrdOwnerItemQty>;

export const indexes = [
  index(bfrdItem, 'ItemID'),
  index(bfrdPriceList, 'ItemID', 'ClassID'),
  index(bfrdOwnerItemQty, 'ItemID'),
];
