/**
 * The lines of a voucher: one for each item that is offered, whether or not anything was entered on it.
 *
 * A line is the row of its item as it was read, and stays so. What was entered on it and what follows from that are fields of
 * the line too (`line.InvoiceItemQty`, `line.InvoiceItemTotalVal`), but they lie with the voucher and are looked up when they
 * are read. So a value is never out of date, and 5,000 items cost no more than their rows.
 */

import type { CustomerItemInfo } from '../../data/tables/customerItems.ts';
import type { Item, ItemUnit } from '../../data/tables/items.ts';
import type { PriceListEntry } from '../../data/tables/prices.ts';
import { asEntries, type PlacedQuantities } from '../../documents/places.ts';
import type { EarlierSale, ReturnedPart, SoldLine } from './returns/soldBefore.ts';
import { asFoundEntry } from './sources/foundBefore.ts';
import type { OrderedLine } from './sources/orderDelivery.ts';
import type { Terms } from './terms.ts';
import { PRICED_PARTS, type PricedPart } from './voucherKinds.ts';

/** The columns that are read of thousands of items. */
// biome-ignore format: they stand by their subjects
export const itemColumns = [
  'ItemID', 'ItemNumber', 'ItemNameLan1', 'ItemNameLan2', 'ItemNameLan3', 'ItemNameLan4',
  'CategoryID', 'LineOfBusinessID', 'VoucherSplitCategoryID', 'ItemTypeID', 'BatchTrackingModeID', 'ItemKindID', 'ItemIsService',
  'MustStockItem', 'FavoriteItem', 'FavoriteSequence', 'SalesSequence', 'DistributionSequence',
  'ItemUnitListID', 'NumberOfUnits', 'ItemUnitID1', 'ItemUnitID2', 'ItemUnitID3', 'ItemUnitID4',
  'ItemPackSize12', 'ItemPackSize23', 'ItemPackSize34',
  'ItemUnitBarcode1', 'ItemUnitBarcode2', 'ItemUnitBarcode3', 'ItemUnitBarcode4',
  'EnableGroupBarcode', 'GroupBarcodeSplitter', 'GroupBarcodeStartIndex',
  'DefaultSalesUnit', 'MinSellingUnitID', 'DefaultReturnUnit', 'ItemDefaultDistUnitID', 'ItemEInvoicingUnitID',
  'IsCWItem', 'ItemCWUnitListID', 'CWNumberOfUnits', 'ItemCWUnitID1', 'ItemCWUnitID2', 'ItemCWUnitID3', 'ItemCWUnitID4',
  'ItemCWPackSize12', 'ItemCWPackSize23', 'ItemCWPackSize34', 'ItemCWDefaultSellUnitID', 'ItemCWDefaultReturnUnitID',
  'ItemCWNominalQty', 'ItemCWTolerance', 'ItemCWMinQty', 'ItemCWMaxQty', 'ItemWeight',
  'AllowChangePrice', 'AllowChangeDiscount', 'AllowChangeBonus', 'AllowChangeExtraCharge', 'AllowCreditSales',
  'DefaultReturnStatusID', 'IncludedInReturnLimitValidation', 'DisableSoldQtyWhenReplacement',
  'ItemTax1', 'ItemTax2', 'ItemTax3', 'ItemTaxExciseUnitID', 'ItemTaxExciseVal', 'ItemTaxExcisePer', 'WHQty', 'QuotaQty',
] as const satisfies (keyof Item)[];

/** An item with what belongs to it in this voucher. */
export interface OfferedItem
  extends Pick<Item, (typeof itemColumns)[number] | 'ViewInSales' | 'ViewInReturn' | 'ViewInOrderTaking'>,
    Pick<CustomerItemInfo, 'CustomerItemNumber'> {
  /** In the van, in smallest units; -1 of services. */
  VanQty: number;
  VanCWQty: number;
  /** The rows of the price lists for the sale and for the return. Without one the item is blocked. */
  selling?: PriceListEntry | undefined;
  returning?: PriceListEntry | undefined;
  /** What the invoice that goods come back from says of the item. */
  rfi?: SoldLine | undefined;
  /** Of an order that is delivered, or a quotation, at its own prices: what it says of the item. */
  ordered?: OrderedLine | undefined;
  /** Where goods come back from any of the customer's invoices: what they had of the item, the newest first. */
  rfmi?: readonly EarlierSale[] | undefined;
}

type Numbered<Prefix extends string, Field extends string> = `${Prefix}${1 | 2 | 3 | 4}${Field}`;
type UnitNames = Readonly<
  Record<
    Numbered<'ItemUnit' | 'ItemCWUnit', `DescLan${1 | 2 | 3 | 4}` | 'Prefix' | 'Short'>,
    string | null | undefined
  >
>;
type PlaceList = `${'invoice' | 'return'}Item${'Status' | 'Batch' | 'Serial' | 'Coupone'}`;

export interface Line
  extends Readonly<OfferedItem>,
    Readonly<Record<PricedPart, PartLine>>,
    NamedFields,
    Readonly<ToldOfItem>,
    UnitNames,
    /** The places of a part, as keypads show them: the item has one of these lists, by the way it is tracked. */
    Readonly<Record<PlaceList, readonly PlacedQuantities[]>> {
  readonly Distribution: DistributionLine;
  /** What was found, as keypads show it: by serial, or by date where `DistItemIsBatch` says so. */
  readonly distributionItemSerial: readonly object[];
  readonly distributionItemBatch: readonly object[];
  readonly DistItemIsBatch: 0 | 1;
  /** How the units of the selling prices hang together, as keypads ask it. */
  readonly PLModeID: number;
}

/** What lines are asked for and do not hold themselves. */
export interface Lookup {
  partOf(line: Line, part: PricedPart): PartLine;
  distributionOf(line: Line): DistributionLine;
  toldOf(line: Line, field: keyof ToldOfItem): number;
  /** What is found in shops is told by its date. */
  findsDates(): 0 | 1;
  terms(): Pick<Terms, 'findsMonths' | 'listsReadSerials'>;
  unitOf(id: number): ItemUnit | undefined;
}

const NUMBERS = [1, 2, 3, 4] as const;
const UNIT_FIELDS = ['DescLan1', 'DescLan2', 'DescLan3', 'DescLan4', 'Prefix', 'Short'] as const;

/** Makes a line of an item's row, which from then on also answers for the fields below. */
export function lineMaker({
  partOf,
  distributionOf,
  toldOf,
  findsDates,
  terms,
  unitOf,
}: Lookup): (item: OfferedItem) => Line {
  const fields: PropertyDescriptorMap = {};
  const field = (name: string, read: (line: Line) => unknown): void => {
    fields[name] = {
      get(this: Line) {
        return read(this);
      },
    };
  };

  for (const part of PRICED_PARTS) {
    field(part, (line) => partOf(line, part));
    for (const name of Object.keys(untouched) as (keyof typeof untouched)[]) {
      field(`${part}${name}`, (line) => partOf(line, part)[name]);
    }
    for (const type of ['Status', 'Batch', 'Serial', 'Coupone']) {
      const isSold = part === 'Invoice' && type === 'Serial';
      field(`${part.toLowerCase()}Item${type}`, ({ [part]: { places } }) => {
        const isRead = isSold && terms().listsReadSerials;
        return asEntries(part, places).filter(({ TotalQty }) => !isRead || TotalQty > 0);
      });
    }
  }
  for (const name of toldFields) field(name, (line) => toldOf(line, name));
  field('Distribution', distributionOf);
  field('DistItemIsBatch', findsDates);
  for (const type of ['Serial', 'Batch']) {
    field(`distributionItem${type}`, (line) =>
      distributionOf(line).counts.map((count) => asFoundEntry(count, terms().findsMonths)),
    );
  }
  for (const name of Object.keys(nothingFound) as (keyof typeof nothingFound)[]) {
    field(`Distribution${name}`, (line) => distributionOf(line)[name]);
  }
  for (const kind of ['ItemUnit', 'ItemCWUnit'] as const) {
    for (const number of NUMBERS) {
      for (const name of UNIT_FIELDS) {
        const of = (line: Line) => unitOf(line[`${kind}ID${number}`] ?? 0);
        field(`${kind}${number}${name}`, (line) => of(line)?.[`ItemUnit${name}`]);
      }
    }
  }
  field('PLModeID', ({ selling }) => selling?.PLModeID);

  const line = Object.create(Object.prototype, fields);
  return (item) => Object.setPrototypeOf(item, line);
}

/**
 * The fields of a voucher line, once for all its parts. They are a template: one function computes `line.Invoice`,
 * `line.Return` and `line.Order`. Each field also has a name of its own, such as `line.InvoiceItemQty`, by which keypads,
 * documents, papers and promotions know it.
 *
 * Quantities count the item's smallest unit, rates are shares such as 0.15, values are money.
 */

/** What is entered. Prices and rates are those of the item and of the customer's price list until then. */
export interface PartEntries {
  ItemQty: number;
  /** Given free of charge by the salesman. */
  BonusQty: number;
  /** On invoices made against the warehouse: what the customer wants. */
  ItemOrderedQty: number;

  // The count of pieces beside the weight of what is sold by weight.
  ItemCWQty: number;
  ItemBonusCWQty: number;

  /** -1 where there is none. */
  ItemPriceUnit1: number;
  ItemPriceUnit2: number;
  ItemPriceUnit3: number;
  ItemPriceUnit4: number;
  CashDiscountPer: number;
  ItemDiscountPer: number;
  ExtrachargePer: number;
  ItemTaxPer: number;
}

/** What the voucher has earned on the item by promotions. */
export interface Promoted {
  /** Free of charge, and its count of pieces beside the weight. */
  ProQty: number;
  ItemProCWQty: number;
  /** Off the price, or as a credit note with its tax. */
  ProDiscount: number;
  CNDiscount: number;
  CNDiscountTax: number;
}

/** What follows from it. */
export interface PartValues {
  /** Sold, bonus and promotion. */
  TotalQty: number;
  ItemBonusTotalCWQty: number;

  ItemQtyPriceVal: number;
  BonusQtyPriceVal: number;

  CashDiscountVal: number;
  /** That of the line, unless one on the whole invoice takes its place. */
  ItemDiscountPer: number;
  ItemDiscountVal: number;
  /** The line's share of the discount on a whole order, of what the customer pays and before its tax. */
  HeaderDiscountPer: number;
  HeaderDiscountVal: number;
  /** What his points take off the line, and the share of its price that this is. */
  ItemLoyaltyDiscountPer: number;
  ItemLoyaltyDiscountVal: number;
  ItemTotalDiscountVal: number;
  ExtrachargeVal: number;

  ItemTaxExciseItemVal: number;
  /** On free goods: what is due, and what of it the customer pays. */
  ItemTaxExciseBonusActualVal: number;
  ItemTaxExciseBonusVal: number;
  ItemTaxExciseTotalVal: number;
  ItemTaxBonusVal: number;
  /** After the line's own discounts, before that of the whole order. */
  ItemAfterDiscountTaxVal: number;
  ItemTaxVal: number;
  ItemStampVal: number;
  ItemTotalVal: number;
}

/** As much of the quantities as has its place. */
export interface Selected {
  SelectedItemQty: number;
  SelectedBonusQty: number;
  SelectedProQty: number;
  SelectedTotalQty: number;
}

type Fields = PartEntries & Promoted & PartValues & Selected;

export interface PartLine extends Readonly<Fields> {
  /** Where the goods come from or go to: every place of the item, with what is taken of it. */
  readonly places: readonly PlacedQuantities[];
  /** Of goods that come back from several invoices: those, each with its part of the quantity and of the value. */
  readonly sales: readonly ReturnedPart[];
}

/** What was found in the customer's shop, or placed there. */
export interface DistributionEntries {
  ShelfQty: number;
  StoreQty: number;
  /** It is there, counted or not. */
  IsExist: 0 | 1;
  counts: readonly FoundCount[];
  /** The ids of the pictures taken of it there. The last one counts. */
  pictures: readonly string[];
}

/** What was found of one serial, or of one date. */
export interface FoundCount {
  ItemBatch: string;
  isDated: boolean;
  ShelfQty: number;
  StoreQty: number;
}

interface FoundFields extends Omit<DistributionEntries, 'counts' | 'pictures'> {
  TotalQty: number;
  /** As much of it as was told by serial or date. */
  SelectedShelfQty: number;
  SelectedStoreQty: number;
  SelectedTotalQty: number;
}

export interface DistributionLine extends Readonly<FoundFields> {
  /** By serial or by date, whichever the voucher tells. */
  readonly counts: readonly FoundCount[];
  readonly PictureID: string | null;
}

type Named<Prefix extends string, Of = Fields> = {
  readonly [Name in keyof Of & string as `${Prefix}${Name}`]: Of[Name];
};
/** `InvoiceItemQty`, `ReturnItemTotalVal`, `OrderItemPriceUnit1` … */
export type NamedFields = Named<'Invoice'> &
  Named<'Return'> &
  Named<'Order'> &
  Named<'Distribution', FoundFields>;

/** What only the company knows of an item, and tells while a voucher is open. */
export interface ToldOfItem {
  /** What the salesman who brings it has left on his van. */
  OrderItemVanQty: number;
  /** The customer's last purchase, and how many days ago it was. */
  LastSoldQty: number;
  InvoiceBeforeDays: number;
  /** What was left of it in his shop before the shelves were filled. */
  SIBNDQty: number;
  SIBNDBeforeDays: number;
  /** How much of it he should need by now. */
  InvocieItemSuggestedQty: number;
}

export const toldFields = [
  'OrderItemVanQty',
  'LastSoldQty',
  'InvoiceBeforeDays',
  'SIBNDQty',
  'SIBNDBeforeDays',
  'InvocieItemSuggestedQty',
] as const satisfies (keyof ToldOfItem)[];

/** A line on which nothing was entered, besides its prices and rates. */
export const untouched: Readonly<Fields> = {
  ItemQty: 0,
  BonusQty: 0,
  ItemOrderedQty: 0,
  ItemCWQty: 0,
  ItemBonusCWQty: 0,
  ItemPriceUnit1: -1,
  ItemPriceUnit2: -1,
  ItemPriceUnit3: -1,
  ItemPriceUnit4: -1,
  CashDiscountPer: 0,
  ItemDiscountPer: 0,
  ExtrachargePer: 0,
  ItemTaxPer: 0,

  ProQty: 0,
  ItemProCWQty: 0,
  ProDiscount: 0,
  CNDiscount: 0,
  CNDiscountTax: 0,

  TotalQty: 0,
  ItemBonusTotalCWQty: 0,
  ItemQtyPriceVal: 0,
  BonusQtyPriceVal: 0,
  CashDiscountVal: 0,
  ItemDiscountVal: 0,
  HeaderDiscountPer: 0,
  HeaderDiscountVal: 0,
  ItemLoyaltyDiscountPer: 0,
  ItemLoyaltyDiscountVal: 0,
  ItemTotalDiscountVal: 0,
  ExtrachargeVal: 0,
  ItemTaxExciseItemVal: 0,
  ItemTaxExciseBonusActualVal: 0,
  ItemTaxExciseBonusVal: 0,
  ItemTaxExciseTotalVal: 0,
  ItemTaxBonusVal: 0,
  ItemAfterDiscountTaxVal: 0,
  ItemTaxVal: 0,
  ItemStampVal: 0,
  ItemTotalVal: 0,

  SelectedItemQty: 0,
  SelectedBonusQty: 0,
  SelectedProQty: 0,
  SelectedTotalQty: 0,
};

export const nothingFound: Readonly<FoundFields> = {
  ShelfQty: 0,
  StoreQty: 0,
  IsExist: 0,
  TotalQty: 0,
  SelectedShelfQty: 0,
  SelectedStoreQty: 0,
  SelectedTotalQty: 0,
};
