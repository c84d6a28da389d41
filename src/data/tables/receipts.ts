/** Money received: for an invoice as it is made, or collected later. */
import { madeBy, signature } from './documents.ts';
import { bit, dateTime, decimal, index, int, type Row, table, text } from './table.ts';

export const bfruReceiptHeader = table(
  'bfruReceiptHeader',
  {
    ReceiptType: int,
    ReceiptNumber: text,
    ReceiptSerial: int,
    ReceiptBarcode: text.null,
    ...madeBy,
    LineOfBusinessID: int.null,
    ReceiptStatusID: text,
    ReceiptDate: dateTime,
    ReceiptFiscDate: dateTime,
    ReceiptTotalVal: decimal,
    ReceiptTotalAllowance: decimal,
    ReceiptRefNumber: text.null,
    ReceiptNote: text.null,
    /** The invoice that was paid as it was made. */
    DocumentType: int.null,
    DocumentNumber: text.null,
    isFromCollectionPlan: bit,
    // How the customer stood then, for the printed receipt.
    _OutstandingInvoices: decimal.null,
    _CustomerCreditLimit: decimal.null,
  },
  ['ReceiptType', 'ReceiptNumber'],
);
export type ReceiptHeader = Row<typeof bfruReceiptHeader>;

const receipt = { YearID: int, ReceiptType: int, ReceiptNumber: text };

/** The payments of a receipt, valued in the base currency. */
export const bfruReceiptDetail = table(
  'bfruReceiptDetail',
  {
    ...receipt,
    /** 1 cash, 2 cheque, 3 credit card, 4 ATM, 5 wire transfer … */
    PaymentType: int,
    PaymentNumber: text,
    PaymentRefNo: text.null,
    PaymentVal: decimal,
    CurrencyID: int,
    /** How much of its own currency makes one of the base currency. */
    CurrConvRate: decimal,
    BankID: int.null,
    DepositBankID: int.null,
    BankBranchID: int.null,
    BankAccountID: int.null,
    CheckOwner: text.null,
    CheckDueDate: dateTime.null,
    CheckDueFiscDate: dateTime.null,
    CheckMICRCode: text.null,
    CreditCardTypeID: int.null,
    CommissionRatio: decimal,
    CommissionValue: decimal,
    PaymentNote: text.null,
    DrawerId: int.null,
    /** What the terminal answered. */
    MomknPaymentInfo: text.null,
  },
  ['ReceiptType', 'ReceiptNumber', 'PaymentType', 'PaymentNumber'],
  { document: ['ReceiptType', 'ReceiptNumber'] },
);
export type ReceiptDetail = Row<typeof bfruReceiptDetail>;

/** The invoices that a receipt settles. */
export const bfruReceiptInvoice = table(
  'bfruReceiptInvoice',
  {
    ...receipt,
    InvoiceType: int,
    InvoiceNumber: text,
    InvoiceTotalVal: decimal,
    // Of 100 that were owed, 95 were paid in money and 5 forgiven:
    /** 95: what is paid with this receipt; on that of a voucher also by goods that came back with it. */
    InvoicePaidVal: decimal,
    /** 95: what of it is money. */
    ReceiptPaymentVal: decimal,
    /** 5, where his way to pay earns it; else 0. */
    InvoicePaymentAllowance: decimal,
    /** 5, where the salesman lets him off; else 0. */
    InvoiceCustomAllowance: decimal,
    /** 100: what he owes no longer. */
    InvoiceTotalPaidVal: decimal,
    _InvoiceDate: dateTime.null,
    _InvoiceDueDate: dateTime.null,
    _InvoiceRemainingVal: decimal.null,
  },
  ['ReceiptType', 'ReceiptNumber', 'InvoiceType', 'InvoiceNumber'],
  { document: ['ReceiptType', 'ReceiptNumber'] },
);
export type ReceiptInvoice = Row<typeof bfruReceiptInvoice>;

/** What promotions of an invoice a customer has taken as he paid it, each with the money that it takes off. He cannot have them again. */
export const bfruInvoiceDiscountHeader = table(
  'bfruInvoiceDiscountHeader',
  {
    ...receipt,
    InvoiceType: int,
    InvoiceNumber: text,
    ProID: int,
    /** 0 where it has given goods alone. */
    InvoiceTotalDiscountVal: decimal,
    ...signature,
  },
  ['ReceiptType', 'ReceiptNumber', 'InvoiceType', 'InvoiceNumber', 'ProID'],
  { document: ['ReceiptType', 'ReceiptNumber'] },
);
export type InvoiceDiscount = Row<typeof bfruInvoiceDiscountHeader>;

export const indexes = [index(bfruReceiptInvoice, 'InvoiceNumber')];
