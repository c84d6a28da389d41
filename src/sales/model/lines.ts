/**
 * The lines of a voucher: one for each item that is offered, whether or not anything was entered on it.
 *
 * A line is the row of its item as it was read, and stays so. What was entered on it and what follows from that can be read on it too:
 * `line.Invoice`, `line.Return` and `line.Order` have the same fields, and `line.Distribution` tells what was found in the shop. But these
 * lie with the voucher and are looked up when they are read. So a value is never out of date, and 5,000 items cost no more than their rows.
 *
 * Quantities count the item's smallest unit, rates are shares such as 0.15, values are money.
 */
import { tableEntries } from '../../base/arrays.ts';
import type { CustomerItemInfo } from '../../data/tables/customerItems.ts';
import type { Item, ItemUnit } from '../../data/tables/items.ts';
import type { PriceListEntry } from '../../data/tables/prices.ts';
import { asEntries, type PlacedQuantities } from '../../documents/places.ts';
import type { EarlierSale, SoldLine } from './returns/soldBefore.ts';
import type { OrderedLine } from './sources/orderDelivery.ts';
import type { Terms } from './terms.ts';
import { PRICED_PARTS, type PricedPart } from './voucherKinds.ts';

// The item ------------------------------------------------------------------------------------------------------------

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
  selling?: Readonly<PriceListEntry> | undefined;
  returning?: Readonly<PriceListEntry> | undefined;
  /** "Return from invoice": where goods come back from one invoice that was picked, what it says of the item. */
  rfi?: SoldLine | undefined;
  /** "Return from many invoices": where they may come back from any, all sales of the item to the customer, the newest first. */
  rfmi?: readonly EarlierSale[] | undefined;
  /** Of an order that is delivered, or a quotation, at its own prices: what it says of the item. */
  ordered?: OrderedLine | undefined;
}

// What a line has in each part ----------------------------------------------------------------------------------------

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

/** So much of an earlier sale comes back, for what it is worth. */
export interface ReturnedPart extends EarlierSale {
  worth: PartEntries & Promoted & PartValues;
}

type PartFields = PartEntries & Promoted & PartValues & Selected;

/** What a line has in one part of the voucher. `partLine` in `computeVoucher.ts` works it out. */
export interface PartLine extends Readonly<PartFields> {
  /** Where the goods come from or go to: every place of the item, with what is taken of it. */
  readonly places: readonly PlacedQuantities[];
  /** Of goods that come back from several invoices: those, each with its part of the quantity and of the value. */
  readonly sales: readonly ReturnedPart[];
}

/** A line on which nothing was entered, besides its prices and rates. */
export const untouched: Readonly<PartFields> = {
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

/**
 * The names of each field in the three parts, by which keypads, documents, papers and promotions know it.
 * `line.InvoiceItemQty` is `line.Invoice.ItemQty`.
 */
// biome-ignore format: to be read as a table
const partNames = {
  ItemQty:                     ['InvoiceItemQty',                     'ReturnItemQty',                     'OrderItemQty'],
  BonusQty:                    ['InvoiceBonusQty',                    'ReturnBonusQty',                    'OrderBonusQty'],
  ItemOrderedQty:              ['InvoiceItemOrderedQty',              'ReturnItemOrderedQty',              'OrderItemOrderedQty'],
  ItemCWQty:                   ['InvoiceItemCWQty',                   'ReturnItemCWQty',                   'OrderItemCWQty'],
  ItemBonusCWQty:              ['InvoiceItemBonusCWQty',              'ReturnItemBonusCWQty',              'OrderItemBonusCWQty'],
  ItemPriceUnit1:              ['InvoiceItemPriceUnit1',              'ReturnItemPriceUnit1',              'OrderItemPriceUnit1'],
  ItemPriceUnit2:              ['InvoiceItemPriceUnit2',              'ReturnItemPriceUnit2',              'OrderItemPriceUnit2'],
  ItemPriceUnit3:              ['InvoiceItemPriceUnit3',              'ReturnItemPriceUnit3',              'OrderItemPriceUnit3'],
  ItemPriceUnit4:              ['InvoiceItemPriceUnit4',              'ReturnItemPriceUnit4',              'OrderItemPriceUnit4'],
  CashDiscountPer:             ['InvoiceCashDiscountPer',             'ReturnCashDiscountPer',             'OrderCashDiscountPer'],
  ItemDiscountPer:             ['InvoiceItemDiscountPer',             'ReturnItemDiscountPer',             'OrderItemDiscountPer'],
  ExtrachargePer:              ['InvoiceExtrachargePer',              'ReturnExtrachargePer',              'OrderExtrachargePer'],
  ItemTaxPer:                  ['InvoiceItemTaxPer',                  'ReturnItemTaxPer',                  'OrderItemTaxPer'],
  ProQty:                      ['InvoiceProQty',                      'ReturnProQty',                      'OrderProQty'],
  ItemProCWQty:                ['InvoiceItemProCWQty',                'ReturnItemProCWQty',                'OrderItemProCWQty'],
  ProDiscount:                 ['InvoiceProDiscount',                 'ReturnProDiscount',                 'OrderProDiscount'],
  CNDiscount:                  ['InvoiceCNDiscount',                  'ReturnCNDiscount',                  'OrderCNDiscount'],
  CNDiscountTax:               ['InvoiceCNDiscountTax',               'ReturnCNDiscountTax',               'OrderCNDiscountTax'],
  TotalQty:                    ['InvoiceTotalQty',                    'ReturnTotalQty',                    'OrderTotalQty'],
  ItemBonusTotalCWQty:         ['InvoiceItemBonusTotalCWQty',         'ReturnItemBonusTotalCWQty',         'OrderItemBonusTotalCWQty'],
  ItemQtyPriceVal:             ['InvoiceItemQtyPriceVal',             'ReturnItemQtyPriceVal',             'OrderItemQtyPriceVal'],
  BonusQtyPriceVal:            ['InvoiceBonusQtyPriceVal',            'ReturnBonusQtyPriceVal',            'OrderBonusQtyPriceVal'],
  CashDiscountVal:             ['InvoiceCashDiscountVal',             'ReturnCashDiscountVal',             'OrderCashDiscountVal'],
  ItemDiscountVal:             ['InvoiceItemDiscountVal',             'ReturnItemDiscountVal',             'OrderItemDiscountVal'],
  HeaderDiscountPer:           ['InvoiceHeaderDiscountPer',           'ReturnHeaderDiscountPer',           'OrderHeaderDiscountPer'],
  HeaderDiscountVal:           ['InvoiceHeaderDiscountVal',           'ReturnHeaderDiscountVal',           'OrderHeaderDiscountVal'],
  ItemLoyaltyDiscountPer:      ['InvoiceItemLoyaltyDiscountPer',      'ReturnItemLoyaltyDiscountPer',      'OrderItemLoyaltyDiscountPer'],
  ItemLoyaltyDiscountVal:      ['InvoiceItemLoyaltyDiscountVal',      'ReturnItemLoyaltyDiscountVal',      'OrderItemLoyaltyDiscountVal'],
  ItemTotalDiscountVal:        ['InvoiceItemTotalDiscountVal',        'ReturnItemTotalDiscountVal',        'OrderItemTotalDiscountVal'],
  ExtrachargeVal:              ['InvoiceExtrachargeVal',              'ReturnExtrachargeVal',              'OrderExtrachargeVal'],
  ItemTaxExciseItemVal:        ['InvoiceItemTaxExciseItemVal',        'ReturnItemTaxExciseItemVal',        'OrderItemTaxExciseItemVal'],
  ItemTaxExciseBonusActualVal: ['InvoiceItemTaxExciseBonusActualVal', 'ReturnItemTaxExciseBonusActualVal', 'OrderItemTaxExciseBonusActualVal'],
  ItemTaxExciseBonusVal:       ['InvoiceItemTaxExciseBonusVal',       'ReturnItemTaxExciseBonusVal',       'OrderItemTaxExciseBonusVal'],
  ItemTaxExciseTotalVal:       ['InvoiceItemTaxExciseTotalVal',       'ReturnItemTaxExciseTotalVal',       'OrderItemTaxExciseTotalVal'],
  ItemTaxBonusVal:             ['InvoiceItemTaxBonusVal',             'ReturnItemTaxBonusVal',             'OrderItemTaxBonusVal'],
  ItemAfterDiscountTaxVal:     ['InvoiceItemAfterDiscountTaxVal',     'ReturnItemAfterDiscountTaxVal',     'OrderItemAfterDiscountTaxVal'],
  ItemTaxVal:                  ['InvoiceItemTaxVal',                  'ReturnItemTaxVal',                  'OrderItemTaxVal'],
  ItemStampVal:                ['InvoiceItemStampVal',                'ReturnItemStampVal',                'OrderItemStampVal'],
  ItemTotalVal:                ['InvoiceItemTotalVal',                'ReturnItemTotalVal',                'OrderItemTotalVal'],
  SelectedItemQty:             ['InvoiceSelectedItemQty',             'ReturnSelectedItemQty',             'OrderSelectedItemQty'],
  SelectedBonusQty:            ['InvoiceSelectedBonusQty',            'ReturnSelectedBonusQty',            'OrderSelectedBonusQty'],
  SelectedProQty:              ['InvoiceSelectedProQty',              'ReturnSelectedProQty',              'OrderSelectedProQty'],
  SelectedTotalQty:            ['InvoiceSelectedTotalQty',            'ReturnSelectedTotalQty',            'OrderSelectedTotalQty'],
} as const satisfies { [F in keyof PartFields]: readonly [`Invoice${F}`, `Return${F}`, `Order${F}`] };
type PartNames = typeof partNames;
type NamedFields = { readonly [F in keyof PartNames as PartNames[F][number]]: PartFields[F] };

// What is found in shops ----------------------------------------------------------------------------------------------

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

export const nothingFound: Readonly<FoundFields> = {
  ShelfQty: 0,
  StoreQty: 0,
  IsExist: 0,
  TotalQty: 0,
  SelectedShelfQty: 0,
  SelectedStoreQty: 0,
  SelectedTotalQty: 0,
};

/** The same of what was found: `line.DistributionShelfQty` is `line.Distribution.ShelfQty`. */
const foundNames = {
  ShelfQty: 'DistributionShelfQty',
  StoreQty: 'DistributionStoreQty',
  IsExist: 'DistributionIsExist',
  TotalQty: 'DistributionTotalQty',
  SelectedShelfQty: 'DistributionSelectedShelfQty',
  SelectedStoreQty: 'DistributionSelectedStoreQty',
  SelectedTotalQty: 'DistributionSelectedTotalQty',
} as const satisfies { [F in keyof FoundFields]: `Distribution${F}` };
type FoundNames = typeof foundNames;
type NamedFound = { readonly [F in keyof FoundNames as FoundNames[F]]: FoundFields[F] };

// What a line tells besides -------------------------------------------------------------------------------------------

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

const toldFields = [
  'OrderItemVanQty',
  'LastSoldQty',
  'InvoiceBeforeDays',
  'SIBNDQty',
  'SIBNDBeforeDays',
  'InvocieItemSuggestedQty',
] as const satisfies (keyof ToldOfItem)[];

/** What the units of an item are called, in the order of `unitColumns`. */
// biome-ignore format: to be read as a table
const unitNames = {
  ItemUnitID1:   ['ItemUnit1DescLan1', 'ItemUnit1DescLan2', 'ItemUnit1DescLan3', 'ItemUnit1DescLan4', 'ItemUnit1Prefix', 'ItemUnit1Short'],
  ItemUnitID2:   ['ItemUnit2DescLan1', 'ItemUnit2DescLan2', 'ItemUnit2DescLan3', 'ItemUnit2DescLan4', 'ItemUnit2Prefix', 'ItemUnit2Short'],
  ItemUnitID3:   ['ItemUnit3DescLan1', 'ItemUnit3DescLan2', 'ItemUnit3DescLan3', 'ItemUnit3DescLan4', 'ItemUnit3Prefix', 'ItemUnit3Short'],
  ItemUnitID4:   ['ItemUnit4DescLan1', 'ItemUnit4DescLan2', 'ItemUnit4DescLan3', 'ItemUnit4DescLan4', 'ItemUnit4Prefix', 'ItemUnit4Short'],
  ItemCWUnitID1: ['ItemCWUnit1DescLan1', 'ItemCWUnit1DescLan2', 'ItemCWUnit1DescLan3', 'ItemCWUnit1DescLan4', 'ItemCWUnit1Prefix', 'ItemCWUnit1Short'],
  ItemCWUnitID2: ['ItemCWUnit2DescLan1', 'ItemCWUnit2DescLan2', 'ItemCWUnit2DescLan3', 'ItemCWUnit2DescLan4', 'ItemCWUnit2Prefix', 'ItemCWUnit2Short'],
  ItemCWUnitID3: ['ItemCWUnit3DescLan1', 'ItemCWUnit3DescLan2', 'ItemCWUnit3DescLan3', 'ItemCWUnit3DescLan4', 'ItemCWUnit3Prefix', 'ItemCWUnit3Short'],
  ItemCWUnitID4: ['ItemCWUnit4DescLan1', 'ItemCWUnit4DescLan2', 'ItemCWUnit4DescLan3', 'ItemCWUnit4DescLan4', 'ItemCWUnit4Prefix', 'ItemCWUnit4Short'],
} as const;
const unitColumns = [
  'ItemUnitDescLan1',
  'ItemUnitDescLan2',
  'ItemUnitDescLan3',
  'ItemUnitDescLan4',
  'ItemUnitPrefix',
  'ItemUnitShort',
] as const satisfies (keyof ItemUnit)[];
type UnitNames = Readonly<
  Record<(typeof unitNames)[keyof typeof unitNames][number], string | null | undefined>
>;

/** The places of a part, as keypads show them: the item has one of these lists, by the way it is tracked. */
const placeLists = {
  Invoice: ['invoiceItemStatus', 'invoiceItemBatch', 'invoiceItemSerial', 'invoiceItemCoupone'],
  Return: ['returnItemStatus', 'returnItemBatch', 'returnItemSerial', 'returnItemCoupone'],
} as const;
type PlaceLists = Readonly<
  Record<(typeof placeLists)[keyof typeof placeLists][number], readonly PlacedQuantities[]>
>;

// The line ------------------------------------------------------------------------------------------------------------

export interface Line
  extends Readonly<OfferedItem>,
    Readonly<Record<PricedPart, PartLine>>,
    NamedFields,
    NamedFound,
    Readonly<ToldOfItem>,
    UnitNames,
    PlaceLists {
  readonly Distribution: DistributionLine;
  /** What was found, as keypads show it: by serial, or by date where `DistItemIsBatch` says so. */
  readonly distributionItemSerial: readonly object[];
  readonly distributionItemCoupone: readonly object[];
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

/** Makes a line of an item's row, which from then on also answers for all fields above. */
export function lineMaker({
  partOf,
  distributionOf,
  toldOf,
  findsDates,
  terms,
  unitOf,
}: Lookup): (item: OfferedItem) => Line {
  const fields: PropertyDescriptorMap = {};
  const field = (name: keyof Line, read: (line: Line) => unknown): void => {
    fields[name] = {
      get(this: Line) {
        return read(this);
      },
    };
  };

  PRICED_PARTS.forEach((part, index) => {
    field(part, (line) => partOf(line, part));
    for (const [name, names] of tableEntries(partNames)) {
      field(names[index]!, (line) => partOf(line, part)[name]);
    }
  });
  for (const [part, lists] of tableEntries(placeLists)) {
    for (const list of lists) {
      field(list, ({ [part]: { places } }) => {
        const isRead = list === 'invoiceItemSerial' && terms().listsReadSerials;
        return asEntries(part, places).filter(({ TotalQty }) => !isRead || TotalQty > 0);
      });
    }
  }

  field('Distribution', distributionOf);
  for (const [name, known] of tableEntries(foundNames)) field(known, (line) => distributionOf(line)[name]);
  field('DistItemIsBatch', findsDates);
  for (const list of foundLists) {
    field(list, (line) =>
      distributionOf(line).counts.map((count) => asFoundEntry(count, terms().findsMonths)),
    );
  }

  for (const name of toldFields) field(name, (line) => toldOf(line, name));
  for (const [unit, names] of tableEntries(unitNames)) {
    names.forEach((name, index) => {
      field(name, (line) => unitOf(line[unit] ?? 0)?.[unitColumns[index]!]);
    });
  }
  field('PLModeID', ({ selling }) => selling?.PLModeID);

  const line = Object.create(Object.prototype, fields);
  return (item) => Object.setPrototypeOf(item, line);
}

const foundLists = ['distributionItemSerial', 'distributionItemCoupone', 'distributionItemBatch'] as const;
const shown = new WeakMap<FoundCount, object>();

/** What was found of a serial or a date, for keypads, which tell rows apart by their objects. */
function asFoundEntry(count: FoundCount, isMonth: boolean): object {
  const { isDated, ItemBatch, ShelfQty, StoreQty } = count;
  const entry = shown.get(count) ?? {
    ItemBatch,
    BatchNumber: isDated ? shownDate(ItemBatch, isMonth) : null,
    DistributionShelfQty: ShelfQty,
    DistributionStoreQty: StoreQty,
    DistributionTotalQty: ShelfQty + StoreQty,
  };
  shown.set(count, entry);
  return entry;
}

/** "14/03/2026", or "03/2026" where months are told. */
const shownDate = (ItemBatch: string, isMonth: boolean): string =>
  ItemBatch.slice(isMonth ? 3 : 0, 10).replaceAll('-', '/');
