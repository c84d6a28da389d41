/**
 * Promotions: what the company promises its customers for what they buy, what they have had of it, and what a document has
 * given. How a promotion is calculated is a program of the company's own, its template.
 */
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

/** The programs, one for each way to calculate. */
export const bfrdProTemplate = table('bfrdProTemplate', {
  ProTemplateID: int,
  ProTemplateDesc: text,
  ProJSTemplate: text,
});
export type ProTemplate = Row<typeof bfrdProTemplate>;

/** How much may be given; -1 without a limit. The last one counts goods by their price, together with discounts. */
const limits = { MaxBonusQty: decimal, MaxValue: decimal, MaxBonusAndValue: decimal };

export const bfrdPromotion = table('bfrdPromotion', {
  ProID: int,
  ProGuid: guid,
  ProTemplateID: int,
  /** The parameters of its template. */
  ProJsonData: text,
  ...inLanguages('ProDesc'),
  /** The full description, in Base64. */
  ...inLanguages('ProFullDesc'),
  ProIsActive: bit,
  ProActiveFromDate: dateTime,
  ProActiveToDate: dateTime,

  /** How many times each customer may have it. */
  ProApplyExecutionLimit: bit,
  ProExecutionLimitPerCustomer: int,

  ProApplyInOrder: bit,
  /** Orders are judged by their delivery date, with some days of grace after the last one. */
  ProApplyDeliveryDateInOrder: bit,
  OrderDeliveryDateDaysTolerance: int,
  ProApplyInInvoice: bit,
  ProApplyInCashInvoice: bit,
  ProApplyInCreditInvoice: bit,
  ProApplyInReturn: bit,

  // What the salesman may do about it.
  ProIsApplicableByDefault: bit,
  ProAllowDecreaseOutput: bit,
  ProAllowDisablePromotion: bit,
  /** The customer pays the full price, and gets the discount back by a credit note. */
  ProApplyDiscountAsCreditNote: bit,

  /**
   * How much may be given on one voucher, and by one salesman in a period of so many days from the first one on; 0 for a period
   * without end.
   */
  ...limits,
  RestrictionPeriod: int,

  /** The period of the company's in which it looks back on how often the customer has earned it. */
  AccumulatedPeriodID: int.null,
  AccumulatedPeriodModeID: int.null,

  /** 0: for the customers and groups below. */
  ProIsForAllCustomers: bit,
});
export type PromotionRow = Row<typeof bfrdPromotion>;

/** Who gets a promotion, and how much of it in a period. */
export const bfrdPromotionCustomer = table('bfrdPromotionCustomer', {
  ProID: int,
  CustomerID: int,
  ...limits,
});
export const bfrdPromotionCustomerGroup = table('bfrdPromotionCustomerGroup', {
  ProID: int,
  CustomerGroupID: int,
  ...limits,
});

/** Promotions of which a voucher gets one: 1 the first that it has earned, 2 the one that the salesman picks. */
export const bfrdPromotionGroup = table('bfrdPromotionGroup', {
  GroupID: int,
  ...inLanguages('GroupDesc'),
  PromotionGroupModeID: int,
  ProID: int,
});
export type PromotionGroupRow = Row<typeof bfrdPromotionGroup>;

// What has been given. The device adds its own documents until the next download brings the company's count.

export const bfrdPromotionExecutionCount = table('bfrdPromotionExecutionCount', {
  CustomerID: int,
  ProID: int,
  ProExecutionCount: withDefault(int, '0'),
  LastCalculationTime: dateTime,
});
export type PromotionExecutionCount = Row<typeof bfrdPromotionExecutionCount>;

/** What was given in one period; without a last day when the period has no end. */
const issued = {
  ProID: int,
  FromDate: dateTime,
  ToDate: dateTime.null,
  TotalBonusQty: decimal,
  TotalValue: decimal,
  TotalBonusAndValue: decimal,
};

/** What the salesman of this device has given. */
export const bfrdProOwnerIssuedBonus = table('bfrdProOwnerIssuedBonus', issued);
export const bfrdProCustomerIssuedBonus = table('bfrdProCustomerIssuedBonus', { CustomerID: int, ...issued });
export const bfrdProCustomerGroupIssuedBonus = table('bfrdProCustomerGroupIssuedBonus', {
  CustomerGroupID: int,
  ...issued,
});
export type IssuedBonus = Row<typeof bfrdProOwnerIssuedBonus>;

/** How often a customer has earned a promotion in a period of the company's. */
const accumulated = {
  AccumulatedPeriodID: int,
  CustomerID: int,
  PromotionID: int,
  AccumulatedPeriodExecuationDate: dateTime,
  PromotionRatio: decimal,
};
export const bfrdAccumulatedPeriodPromotion = table('bfrdAccumulatedPeriodPromotion', accumulated);
export type AccumulatedPromotion = Row<typeof bfrdAccumulatedPeriodPromotion>;

// What a document has given, and for what.

const document = {
  DocumentTypeID: int,
  DocumentNumber: text,
  /** "A" is valid, "C" cancelled, "L" a quotation that was rejected. */
  DocumentStatusID: text,
};

/** 0 for what counts towards no limit: it comes back, or was counted with the order that is delivered. */
const counts = { IsIssued: bit };

export const bfruProOutput = table(
  'bfruProOutput',
  {
    ...document,
    DocumentDate: dateTime,
    CustomerID: int,
    RouteID: int,
    TodayRouteID: int,
    ProID: int,
    ProGuid: guid,
    ItemID: int,
    /** 0 when it is not about a batch. */
    BatchID: int,
    TotalBonusQty: int,
    TotalDiscountVal: decimal,
    /** The price of the smallest unit, by the customer's price list. */
    ItemPrice: decimal,
    ...counts,
  },
  ['DocumentTypeID', 'DocumentNumber', 'ProID', 'ItemID', 'BatchID'],
  { document: ['DocumentTypeID', 'DocumentNumber'] },
);
export type ProOutput = Row<typeof bfruProOutput>;

export const bfruProInput = table(
  'bfruProInput',
  {
    ...document,
    ProID: int,
    ItemID: int,
    ConditionIndex: int,
    InputQty: decimal,
    InputValue: decimal,
    CustomField1: text.null,
    CustomField2: text.null,
  },
  ['DocumentTypeID', 'DocumentNumber', 'ProID', 'ItemID', 'ConditionIndex'],
  { document: ['DocumentTypeID', 'DocumentNumber'] },
);
export type ProInput = Row<typeof bfruProInput>;

/** What a document adds to the count of a period. */
export const bfruAccumulatedPeriodPromotion = table(
  'bfruAccumulatedPeriodPromotion',
  { ...document, ...accumulated },
  ['DocumentTypeID', 'DocumentNumber', 'PromotionID'],
  { document: ['DocumentTypeID', 'DocumentNumber'] },
);

/** Points that a sale earns, or a return takes back. */
export const bfruPromotionLoyaltyProgramPointOutput = table(
  'bfruPromotionLoyaltyProgramPointOutput',
  {
    ...document,
    CustomerID: int,
    ProID: int,
    ProGuid: guid,
    LoyaltyProgramID: int,
    PointQty: decimal,
    AccumulatedPeriodID: int.null,
    ...counts,
  },
  ['DocumentTypeID', 'DocumentNumber', 'ProID', 'LoyaltyProgramID'],
  { document: ['DocumentTypeID', 'DocumentNumber'] },
);
export type PointOutput = Row<typeof bfruPromotionLoyaltyProgramPointOutput>;

// What earlier invoices gave, less what has been taken back since.

export const bfrdInvoicePromotionDefinitionHistory = table('bfrdInvoicePromotionDefinitionHistory', {
  ProGuid: guid,
  ProID: int,
  ProTemplateID: int,
  ProJsonData: text,
  ...inLanguages('ProDesc'),
  ProApplyDiscountAsCreditNote: bit,
});
export type EarlierPromotion = Row<typeof bfrdInvoicePromotionDefinitionHistory>;

export const bfrdInvoicePromotionOutputHistory = table('bfrdInvoicePromotionOutputHistory', {
  InvoiceID: int,
  ProGuid: guid,
  ProID: int,
  ItemID: int,
  BatchID: int,
  TotalBonusQty: int,
  TotalDiscountVal: decimal,
});
export type EarlierOutput = Row<typeof bfrdInvoicePromotionOutputHistory>;

export const bfrdInvoicePromotionPointHistory = table('bfrdInvoicePromotionPointHistory', {
  InvoiceID: int,
  ProGuid: guid,
  ProID: int,
  LoyaltyProgramID: int,
  PointQty: decimal,
  AccumulatedPeriodID: int.null,
});
export type EarlierPoints = Row<typeof bfrdInvoicePromotionPointHistory>;

export const indexes = [
  index(bfrdInvoicePromotionOutputHistory, 'InvoiceID'),
  index(bfrdPromotionCustomer, 'CustomerID'),
  index(bfrdPromotionCustomerGroup, 'CustomerGroupID'),
  index(bfrdPromotionExecutionCount, 'CustomerID', 'ProID'),
  index(bfrdProCustomerIssuedBonus, 'CustomerID', 'ProID'),
  index(bfrdProCustomerGroupIssuedBonus, 'CustomerGroupID', 'ProID'),
  index(bfruProOutput, 'DocumentNumber'),
];
