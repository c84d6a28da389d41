/** What is sold: items with their units, taxes and categories. */
import { bit, decimal, index, inLanguages, int, type Row, table, text } from './table.ts';

/** How goods are told apart: by status or batch, one by one, or as coupons. */
export const ItemType = { plain: 1, serial: 6, coupon: 8 } as const;
/** Of an item `i` in a query: each of its pieces has a number. */
export const HAS_NUMBERED_PIECES = `i.ItemTypeID IN (${ItemType.serial}, ${ItemType.coupon})`;

/** What quantities are written in. */
export const unitColumns = [
  'NumberOfUnits',
  'ItemUnitID1',
  'ItemUnitID2',
  'ItemUnitID3',
  'ItemUnitID4',
  'ItemPackSize12',
  'ItemPackSize23',
  'ItemPackSize34',
] as const;
/** The same of goods by weight. */
export const weightColumns = [
  'IsCWItem',
  'CWNumberOfUnits',
  'ItemCWUnitID1',
  'ItemCWUnitID2',
  'ItemCWUnitID3',
  'ItemCWUnitID4',
  'ItemCWPackSize12',
  'ItemCWPackSize23',
  'ItemCWPackSize34',
  'ItemCWNominalQty',
] as const;
/** What is known of an item wherever goods are moved: its names, its units, and how it is found and scanned. */
export const movedColumns = [
  'ItemID',
  'ItemNumber',
  'ItemNameLan1',
  'ItemNameLan2',
  'ItemNameLan3',
  'ItemNameLan4',
  'CategoryID',
  'ItemTypeID',
  'BatchTrackingModeID',
  'FavoriteItem',
  'FavoriteSequence',
  'SalesSequence',
  ...unitColumns,
  'ItemUnitBarcode1',
  'ItemUnitBarcode2',
  'ItemUnitBarcode3',
  'ItemUnitBarcode4',
  'EnableGroupBarcode',
  'GroupBarcodeSplitter',
  'GroupBarcodeStartIndex',
  'DefaultLoadUnitID',
  'DefaultUnloadUnitID',
  'DefaultSalesUnit',
  ...weightColumns,
] as const;

export const bfrdItem = table('bfrdItem', {
  ItemID: int,
  ItemNumber: text,
  ItemRefNo: text.null,
  ...inLanguages('ItemName'),
  ...inLanguages('ItemNameShort'),
  ItemCustomField1: text.null,
  ItemCustomField2: text.null,
  ItemCustomField3: text.null,
  CategoryID: int,
  LineOfBusinessID: int.null,
  /** Items of one such category go on one voucher. */
  VoucherSplitCategoryID: int.null,

  /** An `ItemType`. */
  ItemTypeID: int,
  /**
   * How items of type 1 are tracked: 1 by status only, 2 in batches that the salesman chooses, 3 in batches, the first to expire
   * first.
   */
  BatchTrackingModeID: int,
  /** 2 only given away with promotions, 8 a gift. */
  ItemKindID: int,
  ItemIsService: bit,

  ViewInSales: bit,
  ViewInReturn: bit,
  ViewInOrderTaking: bit,
  ViewIndistribution: bit,
  MustStockItem: bit,
  FavoriteItem: bit,
  FavoriteSequence: int,
  SalesSequence: int,
  DistributionSequence: int,

  // Quantities are counted in unit 1, the smallest. A pack size tells how many of a unit make the next one.
  ItemUnitListID: int,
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
  // Labels that carry several codes.
  EnableGroupBarcode: bit.null,
  GroupBarcodeSplitter: text.null,
  GroupBarcodeStartIndex: int.null,
  DefaultSalesUnit: int,
  MinSellingUnitID: int,
  DefaultReturnUnit: int,
  DefaultLoadUnitID: int,
  DefaultUnloadUnitID: int,
  ItemDefaultDistUnitID: int,
  ItemDefaultLocationTrackingUnitID: int,
  ItemEInvoicingUnitID: int,
  /** So long before it expires an item is told apart on the shelf: in days or months, as a setting says. */
  ItemNearExpiryPeriod: int.null,
  ItemNearExpiryPeriod2: int.null,
  ItemNearExpiryPeriod3: int.null,

  // Items sold by weight are counted beside it, in units of their own.
  IsCWItem: bit,
  ItemCWUnitListID: int.null,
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
  ItemCWDefaultReturnUnitID: int.null,
  ItemCWDefaultLocationTrackingUnitID: int.null,
  /** The usual weight of one piece, and by which share it may differ. */
  ItemCWNominalQty: decimal.null,
  ItemCWTolerance: decimal.null,
  ItemCWMinQty: decimal.null,
  ItemCWMaxQty: decimal.null,

  /** What the salesman may change without asking. */
  AllowChangePrice: bit,
  AllowChangeDiscount: bit,
  AllowChangeBonus: bit,
  AllowChangeExtraCharge: bit,
  AllowCreditSales: bit,
  DefaultReturnStatusID: int,
  IncludedInReturnLimitValidation: bit,
  /** 1: on a replacement only as much of it is sold as comes back. */
  DisableSoldQtyWhenReplacement: bit.null,

  /** Shares of the value, such as 0.15. Each counts for the customers whom it concerns. */
  ItemTax1: decimal,
  ItemTax2: decimal,
  ItemTax3: decimal,
  Tax1TaxCategoryID: int.null,
  Tax2TaxCategoryID: int.null,
  Tax3TaxCategoryID: int.null,
  Tax1TaxExemptReasonID: int.null,
  Tax2TaxExemptReasonID: int.null,
  Tax3TaxExemptReasonID: int.null,
  Tax1TaxExemptReason: text.null,
  Tax2TaxExemptReason: text.null,
  Tax3TaxExemptReason: text.null,
  Tax1TaxExemptReasonCode: text.null,
  Tax2TaxExemptReasonCode: text.null,
  Tax3TaxExemptReasonCode: text.null,
  /** Excise: a value for each of these units, and a share of the item's value. */
  ItemTaxExciseUnitID: int.null,
  ItemTaxExciseVal: decimal,
  ItemTaxExcisePer: decimal,

  /** What is in the warehouse and free for orders; `MinIntValue` without a limit. */
  WHQty: int,
  /** How many may be ordered; `MinIntValue` without a limit. */
  QuotaQty: int,
  /** The least that the van must hold when a journey starts. */
  EnforceMinQty: bit,
  MinQty: int,
  /** The room that one smallest unit takes in the van, and its weight. */
  ItemSize: decimal,
  ItemWeight: decimal,
});
export type Item = Row<typeof bfrdItem>;

export const bfrdItemUnit = table('bfrdItemUnit', {
  ItemUnitID: int,
  ...inLanguages('ItemUnitDesc'),
  ItemUnitPrefix: text,
  ItemUnitShort: text,
});
export type ItemUnit = Row<typeof bfrdItemUnit>;

/** Codes of an item besides those of its units. */
export const bfrdItemBarcode = table('bfrdItemBarcode', { ItemID: int, UnitID: int, ItemBarcode: text });
export type ItemBarcode = Row<typeof bfrdItemBarcode>;

export const bfrdTaxCategory = table('bfrdTaxCategory', {
  TaxCategoryID: int,
  TaxCategoryCode: text,
  ...inLanguages('TaxCategoryDesc'),
});
export type TaxCategory = Row<typeof bfrdTaxCategory>;

export const bfrdAllItemCategory = table('bfrdAllItemCategory', {
  CategoryID: int,
  CategoryParentID: int,
  CategoryLevelNo: int,
  CategoryItemTypeID: int,
  CategoryNumber: text.null,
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

export const indexes = [index(bfrdItem, 'ItemID'), index(bfrdItem, 'SalesSequence')];
