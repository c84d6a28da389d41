/** Money that is taken by terminals and gateways, and what customers pay in advance. */
import { madeBy } from './documents.ts';
import { bit, dateTime, decimal, int, type Row, secret, table, text } from './table.ts';

/** The attempts to take money with a terminal or gateway: written down before it hears of it. */
export const bfruVoucherPaymentTransaction = table(
  'bfruVoucherPaymentTransaction',
  {
    VoucherPaymentTransactionID: text,
    /** The receipt, or what has become of the money. */
    VoucherType: int,
    VoucherNumber: text,
    CustomerID: int,
    PaymentType: int,
    PaymentVal: decimal,
    /** 1 asked for, 2 approved, 3 refused, 4 never heard of. */
    PaymentTransactionStatusID: int,
    /** The id by which the terminal knows it. */
    PaymentUniqueID: text,
    PaymentRequestDate: dateTime,
    PaymentResponseBody: text.null,
    PaymentResponseDate: dateTime.null,
    /** 1 once a document tells of the money, or once it is sure that there is none. */
    _IsSettled: bit,
    /** The unsaved document that the money is for. */
    _DocumentID: text.null,
    /** What a gateway can be asked again with: until the money is taken it holds the code that the customer was sent. */
    _Confirmation: secret,
    /** Since when the gateway is to give the money back. */
    _RefundDate: dateTime.null,
    /** The payments of this sum that a wallet had listed before it was asked. */
    _ListedBefore: text.null,
    /** When somebody was last asked for the money, or about it; and for how many days he has known of nothing. */
    _AskedDate: dateTime.null,
    _AskedDays: decimal.null,
  },
  ['VoucherPaymentTransactionID'],
  { isEntered: false },
);
export type PaymentAttempt = Row<typeof bfruVoucherPaymentTransaction>;

const { DigitalSignature: _, DigitalSignatureCode: __, ...madeByWhom } = madeBy;
const note = { AdvanceNoteType: int, AdvanceNoteNumber: text, DepartmentID: int.null, ...madeByWhom };

export const bfruAdvanceNoteHeader = table(
  'bfruAdvanceNoteHeader',
  {
    ...note,
    AdvanceNoteSerial: int,
    AdvanceNoteRefNo: text.null,
    Note: text.null,
    AdvanceNotePaymentVal: decimal,
    AdvanceNoteRoundDiff: decimal,
    ACID: int.null,
    /** "A", or "P" until the money has arrived. */
    AdvanceNoteStatusID: text,
    AdvanceNoteDate: dateTime,
    AdvanceNoteFiscDate: dateTime,
    DocumentNumber: text.null,
    DocumentType: int.null,
  },
  ['AdvanceNoteType', 'AdvanceNoteNumber'],
);
export type AdvanceNoteHeader = Row<typeof bfruAdvanceNoteHeader>;

export const bfruAdvanceNoteDetail = table(
  'bfruAdvanceNoteDetail',
  {
    ...note,
    PaymentType: int,
    PaymentNumber: text,
    PaymentRefNo: text.null,
    CurrencyID: int,
    CurrConvRate: decimal,
    PaymentVal: decimal,
    BankID: int.null,
    DepositBankID: int.null,
    BankBranchID: int.null,
    CheckOwner: text.null,
    CheckDueDate: dateTime.null,
    CheckMICRCode: text.null,
    BankAccountID: int.null,
    CreditCardTypeID: int.null,
    CommissionRatio: decimal,
    CommissionValue: decimal,
    PaymentNote: text.null,
    CheckDueFiscDate: dateTime.null,
    /** What the terminal answered. */
    MomknPaymentInfo: text.null,
  },
  ['AdvanceNoteType', 'AdvanceNoteNumber', 'PaymentType', 'PaymentNumber'],
  { document: ['AdvanceNoteType', 'AdvanceNoteNumber'] },
);
export type AdvanceNoteDetail = Row<typeof bfruAdvanceNoteDetail>;
