/** What must be in order before a journey starts: the van's vouchers, the cash held, and a supervisor's plan of the day. */
import { dateTime, decimal, int, type Row, table, text } from './table.ts';

/** Cash and cheques that the salesman has not handed over yet. */
export const bfrdRemainingCashSettlement = table('bfrdRemainingCashSettlement', {
  CurrencyID: int,
  TotalCashValue: decimal,
  TotalChecksValue: decimal,
});
export type RemainingCash = Row<typeof bfrdRemainingCashSettlement>;

/**
 * The same payment by payment, and those of other kinds: each as it stands on its receipt or its advance note. Cash that was handed on stands
 * below 0, under the document that tells of it; of any other payment nothing is left then.
 */
export const bfrdCashSettlementVouchers = table('bfrdCashSettlementVouchers', {
  VoucherType: int,
  VoucherNumber: text,
  PaymentType: int,
  PaymentNumber: text,
  PaymentDate: dateTime,
  CurrencyID: int,
  /** In the payment's own currency, and in the company's. What was paid out stands below 0. */
  TotalPaymentValue: decimal,
  TotalCurrencyValue: decimal,
  /** What a terminal or a wallet has answered. */
  PaymentInfo: text.null,
  // Where a cheque or a transfer is to be cashed, and what that costs.
  BankID: int.null,
  BankBranchID: int.null,
  BankAccountID: int.null,
  CheckDueDate: dateTime.null,
  CreditCardTypeID: int.null,
  CommissionRatio: decimal.null,
  CommissionValue: decimal.null,
});
export type HeldPayment = Row<typeof bfrdCashSettlementVouchers>;

export const bfrdOwnerSurveyPlan = table('bfrdOwnerSurveyPlan', {
  /** The day as the number yyyyMMdd. */
  DayPlanDateInt: int,
  SurveyTypeID: int,
  /** "A" once it is approved. */
  DayPlanStatusID: text,
  GeoID: int.null,
  /** The salesman who is accompanied or trained. */
  CompanionOwnerID: int.null,
  DayPlanNotes: text.null,
});
export type OwnerSurveyPlan = Row<typeof bfrdOwnerSurveyPlan>;
