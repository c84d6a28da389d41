/**
 * What a salesman should sell in a month, and each of his customers buy; beside it what the company knows to be sold. `core/product/salesTargets.ts`
 * puts both together with what it has not received.
 */
import { decimal, index, int, type Row, table, text } from './table.ts';

const target = {
  /** yyyyMM. */
  TargetMonth: int,
  /** Whose target it is: a customer's, or without one the salesman's own. */
  CustomerID: int.null,
  /** Nothing where only the other one is wanted. The value is without tax, unless the company's indicator says otherwise. */
  TargetQty: decimal.null,
  TargetValue: decimal.null,
};

/** Quantities are in smallest units; of what is sold by weight, its pieces. */
export const bfrdItemTarget = table('bfrdItemTarget', { ...target, ItemID: int });
export type ItemTarget = Row<typeof bfrdItemTarget>;

/** Different goods together: quantities are in whole units, as in other totals. */
export const bfrdCategoryTarget = table('bfrdCategoryTarget', { ...target, CategoryID: int });
export type CategoryTarget = Row<typeof bfrdCategoryTarget>;

/** What customers have bought and given back, in smallest units or pieces, with tax and how much of it is tax. */
export const bfrdMonthSales = table('bfrdMonthSales', {
  SalesMonth: int,
  CustomerID: int,
  ItemID: int,
  SalesQty: decimal,
  SalesValue: decimal,
  SalesTaxValue: decimal,
  ReturnQty: decimal,
  ReturnValue: decimal,
  ReturnTaxValue: decimal,
});
export type MonthSales = Row<typeof bfrdMonthSales>;

/** The invoices and returns that these sums count. Whatever else was made here comes on top of them. */
export const bfrdMonthVoucher = table('bfrdMonthVoucher', {
  SalesMonth: int,
  VouTypeID: int,
  VouNumber: text,
});

export const indexes = [index(bfrdMonthVoucher, 'VouNumber')];
