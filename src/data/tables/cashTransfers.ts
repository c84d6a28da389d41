/** Money that a salesman hands on: to a colleague, to the bank or to the company. */
import { bit, dateTime, decimal, guid, index, int, type Row, table, text, withDefault } from './table.ts';

const parties = {
  TransferorOwnerID: int,
  TransferorUserID: int,
  TransferorRouteID: int,
  RecipientOwnerID: int,
  RecipientUserID: int,
  RecipientRouteID: int,
};

/** A transfer between two salesmen. Each of them has a voucher of his own about it, and `CashTransferUniqueID` is the same on both. */
export const bfruCashTransferHeader = table(
  'bfruCashTransferHeader',
  {
    ...parties,
    /** 1: the money has left this device; else it has come. */
    _IsSender: bit,
    /** "A" took place, "R" was rejected, "C" was cancelled. */
    CashTransferStatusID: text,
    CashTransferType: int,
    CashTransferNumber: text,
    CashTransferSerial: int,
    CashTransferRefNumber: text.null,
    CashTransferUniqueID: text,
    CashTransferNote: text.null,
    CashTransferDate: dateTime,
    CashTransferFiscDate: dateTime,
    CashTransferTotalValue: decimal,
  },
  ['CashTransferType', 'CashTransferNumber'],
);
export type CashTransfer = Row<typeof bfruCashTransferHeader>;

export const bfruCashTransferDetail = table(
  'bfruCashTransferDetail',
  {
    CashTransferType: int,
    CashTransferNumber: text,
    ...parties,
    CashTransferUniqueID: text,
    PaymentType: int,
    PaymentNumber: text,
    /** Valued in the base currency, as on receipts. */
    PaymentValue: decimal,
    CurrencyID: int,
    CurrConvRate: decimal,
    InterCurrConvRate: decimal,
    CustomerID: int.null,
    BankID: int.null,
    BankBranchID: int.null,
    CheckDueDate: dateTime.null,
    CheckReturnDate: dateTime.null,
    CheckStatusID: int.null,
    CheckReturnReason: text.null,
    BankAccountID: int.null,
    CreditCardTypeID: int.null,
    CommissionRatio: decimal,
    CommissionValue: decimal,
    CashTransferStatusID: text,
    CashTransferDate: dateTime,
    CashTransferFiscDate: dateTime,
    /** The voucher that has collected the payment; 0 and empty for cash, which comes from many. */
    DocumentType: int,
    DocumentNumber: text,
  },
  [
    'CashTransferType',
    'CashTransferNumber',
    'PaymentType',
    'PaymentNumber',
    'DocumentType',
    'DocumentNumber',
    'CurrencyID',
  ],
  { document: ['CashTransferType', 'CashTransferNumber'] },
);
export type CashTransferLine = Row<typeof bfruCashTransferDetail>;

/**
 * What is between him and a colleague, by the ids of their offers: money that he has handed over, and his answers. It never leaves the device. An
 * offer is no document, since it may come to nothing, but its money is set aside by postings of its own.
 */
export const sysCashOffer = table(
  'sysCashOffer',
  {
    /** The `CashTransferUniqueID` that its transfer will have. */
    OfferID: text,
    OwnerID: int,
    PartnerID: int,
    /** How it stands between the two, in the words of `Handshake`. */
    Standing: text,
    /** 0: he has taken it, and his partner may not know yet. */
    IsAnswered: bit,
    /** Of his own: the payments, his note and who his partner is, as JSON. */
    Content: text.null,
    OfferDate: dateTime,
    _IsUploaded: withDefault(bit, '0'),
    _OwnerID: int.null,
  },
  ['OfferID', 'OwnerID'],
  { document: ['OfferID'] },
);
export type CashOffer = Row<typeof sysCashOffer>;

/** To whom money is handed in. They stand where other documents have the type of their voucher, so none may be that of one. */
export const HandInKind = { bank: -1, company: -2 } as const;

/** Its type and its number. */
const handIn = {
  /** A value of `HandInKind`. */
  CashHandInKindID: int,
  CashHandInID: guid,
};

/** Money that was paid into a bank, or handed in at the company. */
export const bfruCashHandInHeader = table(
  'bfruCashHandInHeader',
  {
    ...handIn,
    /** "A", or "C" when it was cancelled. */
    CashHandInStatusID: text,
    OwnerID: int,
    HHUserID: int,
    RouteID: int,
    VanID: int,
    BankID: int.null,
    BankBranchID: int.null,
    /** The day that he has chosen for it, and when it was saved. */
    CashHandInDate: dateTime,
    CashHandInEntryDate: dateTime,
    CashHandInFiscDate: dateTime,
    CashHandInNote: text.null,
    CashHandInTotalValue: decimal,
  },
  ['CashHandInKindID', 'CashHandInID'],
);
export type CashHandIn = Row<typeof bfruCashHandInHeader>;

export const bfruCashHandInDetail = table(
  'bfruCashHandInDetail',
  {
    ...handIn,
    PaymentType: int,
    PaymentNumber: text,
    /** The voucher that has collected the payment; 0 and empty for cash, which comes from many. */
    VoucherType: int,
    VoucherNumber: text,
    CurrencyID: int,
    /** In the base currency, and in the payment's own. */
    PaymentValue: decimal,
    PaymentCurrencyValue: decimal,
  },
  [
    'CashHandInKindID',
    'CashHandInID',
    'PaymentType',
    'PaymentNumber',
    'VoucherType',
    'VoucherNumber',
    'CurrencyID',
  ],
  { document: ['CashHandInKindID', 'CashHandInID'] },
);
export type CashHandInLine = Row<typeof bfruCashHandInDetail>;

export const indexes = [index(bfruCashTransferHeader, 'CashTransferUniqueID')];
