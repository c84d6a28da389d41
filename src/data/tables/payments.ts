/** How customers pay: kinds of payments, banks and cards, and what they have paid in advance. */
import { bit, dateTime, decimal, index, inLanguages, int, type Row, table, text } from './table.ts';

export const bfrdPaymentType = table('bfrdPaymentType', {
  /** 1 cash, 2 cheque, 3 credit card, 4 ATM, 5 wire transfer; higher ones are gateways, terminals and balances. */
  PaymentType: int,
  ...inLanguages('PaymentType'),
  PaymentTypeInReceive: bit,
  PaymentTypeInIssue: bit,
  ApplyCashDiscount: bit,
  /** 0: the company has the money later, so it may leave the customer's credit as it is. */
  IsDirect: bit,
});
export type PaymentType = Row<typeof bfrdPaymentType>;

const parameters = { PaymentType: int, PaymentTypeParamJsonValue: text.null };

/** The parameters of gateways and terminals, as JSON. */
export const bfrdPaymentTypeConfig = table('bfrdPaymentTypeConfig', parameters);
export type PaymentTypeConfig = Row<typeof bfrdPaymentTypeConfig>;

/** The owner's own parameters, which go before the company's. */
export const bfrdOwnerPaymentTypeConfig = table('bfrdOwnerPaymentTypeConfig', parameters);
export type OwnerPaymentTypeConfig = Row<typeof bfrdOwnerPaymentTypeConfig>;

const shown = { PaymentType: int, VouTypeID: int, VouTypeCode: text, IsShow: bit };

/** Which kinds of payments the salesman sees on which vouchers; those that are not named are shown. */
export const bfrdOwnerPaymentVouMatrix = table('bfrdOwnerPaymentVouMatrix', shown);
/** What differs at one customer. It counts only where the salesman has a row as well. */
export const bfrdCustomerPaymentVouMatrix = table('bfrdCustomerPaymentVouMatrix', {
  CustomerID: int,
  ...shown,
});

export const bfrdBank = table('bfrdBank', { BankID: int, ...inLanguages('Bank') });
export type Bank = Row<typeof bfrdBank>;

export const bfrdBankBranch = table('bfrdBankBranch', {
  BankBranchID: int,
  BankID: int,
  ...inLanguages('BankBranch'),
});
export type BankBranch = Row<typeof bfrdBankBranch>;

/** The company's accounts, by what they take: 1 ATM, 2 credit cards, 3 wire transfers. */
export const bfrdTransBankAccount = table('bfrdTransBankAccount', {
  BankAccountID: int,
  BankAccountDescription: text,
  BankTransTypeID: int,
});
export type BankAccount = Row<typeof bfrdTransBankAccount>;

export const bfrdCreditCardType = table('bfrdCreditCardType', {
  CreditCardTypeID: int,
  ...inLanguages('CreditCardTypeName'),
  /** 0: the default number stands for the card's own. */
  MustFillCreditCardNumber: bit,
  DefaultCreditCardNumber: text.null,
  CreditCardDefBankAccountID: int,
  CreditCardCommissionRatio: decimal,
});
export type CreditCardType = Row<typeof bfrdCreditCardType>;

/** Those who may sign a customer's cheques. */
export const bfrdDrawer = table('bfrdDrawer', {
  DrawerID: int,
  CustomerID: int,
  ...inLanguages('DrawerName'),
});
export type Drawer = Row<typeof bfrdDrawer>;

/** What a customer has paid in advance, and what is left of it. */
export const bfrdAdvanceNote = table('bfrdAdvanceNote', {
  AdvanceNoteType: int,
  AdvanceNoteNumber: text,
  CustomerID: int,
  AdvanceNotePaymentVal: decimal,
  AdvanceNoteRemainingVal: decimal,
  AdvanceNoteDate: dateTime,
  /** 1 until the payment behind it has arrived. */
  WithPendingPayment: bit,
});
export type AdvanceNote = Row<typeof bfrdAdvanceNote>;

/** Discounts for paying an invoice within so many days. */
export const bfrdPaymentTermDiscount = table('bfrdPaymentTermDiscount', {
  PaymentTermID: int,
  PaymentTermFromDay: int,
  PaymentTermToDay: int,
  PaymentTermDiscount: decimal,
});
export type PaymentTermDiscount = Row<typeof bfrdPaymentTermDiscount>;

export const indexes = [index(bfrdAdvanceNote, 'CustomerID')];
