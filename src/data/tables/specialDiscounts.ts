/**
 * Special discounts that a salesman grants a customer: a better variant of a promotion, a discount on an invoice out of a budget,
 * or discounts on items. Rates are shares.
 */
import { dateTime, decimal, guid, index, inLanguages, int, type Row, table, text } from './table.ts';

/** How far the salesman may go with a customer. */
export const bfrdCustomerSpecialDiscount = table('bfrdCustomerSpecialDiscount', {
  CustomerID: int,
  SpecialDiscountInvoiceDiscountPer: decimal,
  SpecialDiscountInvoiceDiscountVal: decimal,
  /** The share of an invoice that item discounts may reach. */
  SpecialDiscountItemDiscountPer: decimal,
});
export type CustomerSpecialDiscount = Row<typeof bfrdCustomerSpecialDiscount>;

export const bfrdSpecialDiscountInvoiceBudgetDef = table('bfrdSpecialDiscountInvoiceBudgetDef', {
  SpecialDiscountInvoiceBudgetID: int,
  ...inLanguages('SpecialDiscountInvoiceBudgetDesc'),
  FromDate: dateTime,
  ToDate: dateTime,
  DiscountBudget: decimal,
  /** Granted out of it so far, with what was added on the device since the download. */
  IssuedDiscount: decimal,
});
export type DiscountBudget = Row<typeof bfrdSpecialDiscountInvoiceBudgetDef>;

/** The better variants of a promotion. */
export const bfrdSpecialDiscountPromotion = table('bfrdSpecialDiscountPromotion', {
  SpecialDiscountPromotionID: int,
  /** The promotion that it is a variant of. */
  PromotionID: int,
  ProGuid: guid,
  ProTemplateID: int,
  ...inLanguages('ProDesc'),
  ProJsonData: text,
});
export type PromotionVariant = Row<typeof bfrdSpecialDiscountPromotion>;

/** What the customer buys besides covers the cost of the variant, by a share of its value. */
export const bfrdSpecialDiscountPromotionItem = table('bfrdSpecialDiscountPromotionItem', {
  PromotionID: int,
  ItemID: int,
  PromotionCostCoveredPer: decimal,
});
export type CoveringItemRow = Row<typeof bfrdSpecialDiscountPromotionItem>;

/** The items on which there are discounts. */
export const bfrdSpecialDiscountItem = table('bfrdSpecialDiscountItem', {
  ItemID: int,
  ItemDiscounPer: decimal,
});
export type DiscountedItemRow = Row<typeof bfrdSpecialDiscountItem>;

const document = { SpecialDiscountGuid: guid };

export const bfruSpecialDiscount = table(
  'bfruSpecialDiscount',
  {
    ...document,
    SpecialDiscountBarcode: text,
    CustomerID: int,
    /** 1 a promotion, 2 an invoice, 3 items. */
    SpecialDiscountTypeID: int,
    ...inLanguages('SpecialDiscountDesc'),
    SpecialDiscountInvoiceBudgetID: int.null,
    // What he was allowed.
    SpecialDiscountInvoiceOrginalDiscountPer: decimal,
    SpecialDiscountInvoiceOrginalDiscountVal: decimal,
    // What he has granted.
    SpecialDiscountInvoiceDiscountPer: decimal,
    SpecialDiscountInvoiceDiscountVal: decimal,
    SpecialDiscountItemDiscountPer: decimal,
    InvoiceType: int.null,
    InvoiceNumber: text.null,
    FromDate: dateTime.null,
    ToDate: dateTime.null,
    _GrantedDate: dateTime.null,
  },
  ['SpecialDiscountGuid'],
);
export type SpecialDiscount = Row<typeof bfruSpecialDiscount>;

export const bfruSpecialDiscountPromotion = table(
  'bfruSpecialDiscountPromotion',
  {
    ...document,
    StandardPromotionID: int,
    SpecialPromotionID: int,
    PromotionQty: int,
    PromotionCost: decimal,
  },
  ['SpecialDiscountGuid', 'StandardPromotionID'],
  { document: ['SpecialDiscountGuid'] },
);

export const bfruSpecialDiscountPromotionItem = table(
  'bfruSpecialDiscountPromotionItem',
  {
    ...document,
    ItemID: int,
    ItemPrice: decimal,
    ItemQty: int,
    PromotionCostCoveredPer: decimal,
    PromotionCostCoveredVal: decimal,
  },
  ['SpecialDiscountGuid', 'ItemID'],
  { document: ['SpecialDiscountGuid'] },
);

export const bfruSpecialDiscountItem = table(
  'bfruSpecialDiscountItem',
  {
    ...document,
    ItemID: int,
    ItemQty: int,
    ItemPrice: decimal,
    ItemDiscounPer: decimal,
    ItemDiscountVal: decimal,
    /** The value of an invoice on which the discount stays within the allowed share. */
    InvoiceCoveredVal: decimal,
  },
  ['SpecialDiscountGuid', 'ItemID'],
  { document: ['SpecialDiscountGuid'] },
);

export const indexes = [index(bfrdCustomerSpecialDiscount, 'CustomerID')];
