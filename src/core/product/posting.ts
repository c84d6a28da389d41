/** What a document changes in a record of the company, as `ledger.ts` takes it. */
import type { SqlValue } from '../../data/sql.ts';

/** The tables that postings change. */
export const POSTED = [
  'bfrdCustomer',
  'bfrdInvoiceAging',
  'bfrdOutstandingInvPromotions',
  'bfrdAdvanceNote',
  'bfrdLoyaltyProgramCustomerPointBalance',
  'bfrdRemainingCashSettlement',
  'bfrdCashSettlementVouchers',
  'bfrdDashboard',
  'bfrdProOwnerIssuedBonus',
  'bfrdProCustomerIssuedBonus',
  'bfrdProCustomerGroupIssuedBonus',
  'bfrdPromotionExecutionCount',
  'bfrdAccumulatedPeriodPromotion',
  'bfrdSpecialDiscountInvoiceBudgetDef',
  'bfrdCustomerGiftItemLimits',
  'bfrdCustomerSuggestedOrder',
  'bfrdCustomerUser',
  'bfrdInvoiceCreditNoteRequestHistory',
  'bfrdOwner',
  'bfrdOwnerFoilCashBox',
  'bfrdOwnerFoilItemStockQty',
] as const;

export type Values = Readonly<Record<string, SqlValue>>;

/** A record by the columns that tell it from others. */
export interface RecordName {
  table: (typeof POSTED)[number];
  key: Values;
}

/** A document, and the table of its rows that tells the company of a change. */
export interface Source {
  table: string;
  /** 0 where a number alone names it. */
  type: number;
  number: string;
}

export interface Posting extends RecordName {
  source: Source;
  /** The record is new: its other columns. */
  record?: Values;
  /** Amounts for columns of a record. */
  add?: Readonly<Record<string, number>>;
  /** With what a record begins that is not there yet; without it, nothing is added then. */
  otherwise?: Values;
  /**
   * The amount counts only where there is this record, for the company as well. So a payment that it has received counts again here while it
   * lacks the invoice.
   */
  buildsOn?: RecordName;
  /** A counter of the day begins anew with the next one. */
  day?: string;
  /** A count begins anew with each period: the column that tells the first day of it, and that day. */
  period?: Readonly<Record<string, string>>;
}

/** Every document by its type and number. */
export interface DocumentName {
  VouTypeID: number;
  VouNumber: string;
}

/** For postings of which the company learns by the rows of this table. */
export const sourceIn =
  (table: string) =>
  ({ VouNumber, VouTypeID }: DocumentName): Source => ({ table, type: VouTypeID, number: VouNumber });
