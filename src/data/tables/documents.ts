/**
 * What the documents of the sale have in common. An invoice, a return and an order have the same columns, each with its own
 * name in front: `InvoiceItemQty`, `ReturnItemQty`, `OrderItemQty`. Quantities count the smallest unit, rates are shares.
 */
import { type Column, type Columns, dateTime, decimal, int, text } from './table.ts';

type Named<Prefix extends string, C extends Columns> = {
  [Name in keyof C & string as `${Prefix}${Name}`]: C[Name];
};

/** Puts the name of one kind of document before the names of columns. */
export const named = <Prefix extends string, C extends Columns>(prefix: Prefix, columns: C) =>
  Object.fromEntries(
    Object.entries(columns).map(([name, column]): [string, Column] => [`${prefix}${name}`, column]),
  ) as Named<Prefix, C>;

/** What the customer has signed with, and his note. */
export const signature = { DigitalSignature: text.null, DigitalSignatureCode: text.null };

/** The columns that say by whom, in which work and for whom a document was made. */
export const madeBy = {
  YearID: int,
  HHUserID: int,
  VanID: int,
  RouteID: int,
  TodayRouteID: int,
  HHLogJourneyNo: int,
  HHLogVisitNo: int,
  CustomerID: int,
  ...signature,
};

/** The same, as the headers of checks in shops name it. */
export const madeInVisit = {
  YearID: int,
  HHUserID: int,
  VanID: int,
  RouteID: int,
  TodayRouteID: int,
  ACID: int.null,
  JourneyNo: int,
  VisitNo: int,
  CustomerID: int,
};

/** The receipt that it was earned with: what a customer gets for paying his invoices. */
export const earnedWith = { _ReceiptType: int.null, _ReceiptNumber: text.null };

/** The moments at which the salesman wanted to save it: "C-20260302080139000,". More than one tell of what held him up. */
export const attempts = { ConfirmLogStr: text.null };

/** The totals of a document. */
export const totals = {
  QtyPriceVal: decimal,
  ItemDiscountVal: decimal,
  PromotionDiscountVal: decimal,
  /** Given on the whole document. */
  DiscountPer: decimal,
  DiscountVal: decimal,
  CashDiscountVal: decimal,
  TotalDiscountVal: decimal,
  ExtraChargeVal: decimal,
  TaxExciseItemVal: decimal,
  TaxExciseBonusVal: decimal,
  TaxExciseBonusActualVal: decimal,
  TaxExciseTotalVal: decimal,
  TaxPer: decimal,
  TaxVal: decimal,
  StampVal: decimal,
  TotalVal: decimal,
};

/** A line: one place that the goods of an item come from or go to, with its share of their values. */
export const line = {
  ItemQty: int,
  /** What is given free by the salesman, by promotions, and by both. */
  ItemBonusCustomQty: int,
  ItemBonusProQty: int,
  ItemBonusTotalQty: int,
  /** The pieces beside the weight of what is sold by weight. */
  ItemCWQty: int,
  ItemBonusTotalCWQty: int,

  /** The price of the smallest unit, now and before somebody changed it. */
  ItemPrice: decimal,
  ItemBasePrice: decimal,
  ItemQtyPriceVal: decimal,

  CashDiscountPer: decimal,
  CashDiscountVal: decimal,
  ItemDiscountPer: decimal,
  ItemBaseDiscountPer: decimal,
  ItemDiscountVal: decimal,
  ItemPromotionDiscountVal: decimal,
  ItemLoyaltyDiscountVal: decimal,
  /** The line's share of the discount on the whole document. */
  DiscountVal: decimal,
  ItemTotalDiscountVal: decimal,
  ItemExtraChargePer: decimal,
  ItemExtraChargeVal: decimal,

  ItemTaxExciseItemVal: decimal,
  ItemTaxExciseBonusVal: decimal,
  ItemTaxExciseBonusActualVal: decimal,
  ItemTaxExciseTotalVal: decimal,
  ItemTaxPer: decimal,
  ItemTaxBonusVal: decimal,
  ItemTaxVal: decimal,
  ItemStampVal: decimal,
  ItemTotalVal: decimal,

  Date: dateTime,
  FiscDate: dateTime,
};

/** What a line tells of its item, the same in all documents. */
export const lineItem = {
  YearID: int,
  ItemID: int,
  ItemUnitListID: int,
  ItemStatusID: int,
  /** The serial, or the setting `ItemBatchStaticValue` of what has none. */
  ItemBatch: text,
  ItemNote: text.null,
  /** The price class, and the excise that held. */
  ClassID: int.null,
  ItemTaxExciseUnitID: int.null,
  ItemTaxExciseVal: decimal,
  ItemTaxExcisePer: decimal,
};

/** Goods in batches have a row for each batch beside their line. */
export const batch = {
  BatchID: int,
  BatchNumber: text.null,
  ProductionDate: dateTime.null,
  ExpiryDate: dateTime.null,
};
