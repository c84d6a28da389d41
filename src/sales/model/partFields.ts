/**
 * The fields of a voucher line, once for all its parts. They are a template: one function computes `line.Invoice`,
 * `line.Return` and `line.Order`. Each field also has a name of its own, such as `line.InvoiceItemQty`, by which keypads,
 * documents, papers and promotions know it.
 *
 * Quantities count the item's smallest unit, rates are shares such as 0.15, values are money.
 */
import type { PlacedQuantities } from '../../documents/places.ts';
import type { ReturnedPart } from './returns/earlierSales.ts';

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
