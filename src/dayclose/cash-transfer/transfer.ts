/** Money that goes from one salesman to another: what travels from phone to phone, and the rows that each of them keeps of it. */
import { sumOf } from '../../base/arrays.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import { type HandedOn, paymentNumber } from '../../core/product/heldMoney.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import { round } from '../../core/utils/numbers.ts';
import {
  bfruCashTransferDetail,
  bfruCashTransferHeader,
  type CashTransfer,
  type CashTransferLine,
} from '../../data/tables/cashTransfers.ts';
import type { MailboxKind, Writer } from '../../documents/handshake/companyMailbox.ts';

/** A payment as it travels. It carries no names: each phone has its own. */
export interface HandedPayment {
  CurrencyID: number;
  PaymentType: number;
  /**
   * sentPayments passes this through paymentNumber before it leaves the phone, and toldApart may
   * add a suffix to it for a document.
   */
  PaymentNumber: string;
  /** In the base currency. */
  TransferredPaymentValue: number;
  /**
   * For this and the other ids 0 means none, and an empty CheckDueDate means the same.
   * transferRows turns both into null.
   */
  BankID: number;
  BankBranchID: number;
  BankAccountID: number;
  CheckDueDate: string;
  CreditCardTypeID: number;
  /** The voucher that has collected it; 0 and empty for cash. */
  VoucherType: number;
  VoucherNumber: string;
  CommissionRatio: number;
  CommissionValue: number;
}

/**
 * Fields that stay text when a payment is read; all others become numbers. A new text field has to
 * be listed here, or a value such as 'AB1' becomes NaN and read refuses the whole payment.
 */
const TEXTS: readonly (keyof HandedPayment)[] = ['PaymentNumber', 'CheckDueDate', 'VoucherNumber'];

/**
 * The columns name the same fields as HandedPayment, so a field added there belongs in this list
 * as well.
 */
export const moneyMailbox: MailboxKind<HandedPayment> = {
  exchangeType: 'cashTransfer',
  send: 'SendExchangeData',
  receive: 'ReceiveExchangeData',
  cancel: 'CancelExchangeData',
  columns: [
    'CurrencyID',
    'PaymentType',
    'PaymentNumber',
    'TransferredPaymentValue',
    'BankID',
    'BankBranchID',
    'BankAccountID',
    'CheckDueDate',
    'CreditCardTypeID',
    'VoucherType',
    'VoucherNumber',
    'CommissionRatio',
    'CommissionValue',
  ],
  // Rebuilds a payment from what has arrived, whatever types the values have: '240' becomes 240, a
  // null text becomes '' and a null number 0. The answer is undefined if the payment can't be
  // used.
  read(sent) {
    const payment = Object.fromEntries(
      Object.entries(sent).map(([name, value]) => [
        name,
        TEXTS.includes(name as keyof HandedPayment) ? String(value ?? '') : Number(value),
      ]),
    ) as unknown as HandedPayment;
    const { CurrencyID, PaymentType, TransferredPaymentValue: value } = payment;
    // Currency and kind must be whole numbers, so a missing one is refused too. NaN or an infinite
    // number in any other field also rules the payment out.
    const isSound =
      [CurrencyID, PaymentType].every(Number.isSafeInteger) &&
      Object.values(payment).every((one) => typeof one === 'string' || Number.isFinite(one));
    // An amount of 0 or less is refused, and so is a missing one, since undefined > 0 is false.
    return isSound && value > 0 ? payment : undefined;
  },
};

/**
 * The amount is the `value` being handed on and not a total from the line. Nulls become 0 or '' so
 * that the payment has the shape that read produces at the other end.
 */
export const handedPayment = ({ line, value }: HandedOn): HandedPayment => ({
  CurrencyID: line.CurrencyID,
  PaymentType: line.PaymentType,
  PaymentNumber: line.PaymentNumber,
  TransferredPaymentValue: value,
  BankID: line.BankID ?? 0,
  BankBranchID: line.BankBranchID ?? 0,
  BankAccountID: line.BankAccountID ?? 0,
  CheckDueDate: line.CheckDueDate ?? '',
  CreditCardTypeID: line.CreditCardTypeID ?? 0,
  VoucherType: line.VoucherType,
  VoucherNumber: line.VoucherNumber,
  CommissionRatio: line.CommissionRatio ?? 0,
  CommissionValue: line.CommissionValue ?? 0,
});

/** What tells payments apart on this phone stays here. */
export const sentPayments = (handed: readonly HandedOn[]): HandedPayment[] =>
  handed.map(handedPayment).map((one) => ({ ...one, PaymentNumber: paymentNumber(one.PaymentNumber) }));

/** Two banks may have cheques with the same number: on one document each has a number of its own. */
export function toldApart(payments: readonly HandedPayment[]): HandedPayment[] {
  // Holds each kind and number given out so far. The kind is part of the key, so a cash payment
  // and a cheque may both be 1001.
  const known = new Set<string>();
  return payments.map((payment, index) => {
    const name = (number: string) => `${payment.PaymentType} ${number}`;
    const isKnown = known.has(name(payment.PaymentNumber));
    // The first payment keeps its number and a later one gets its position in the list: two
    // cheques 1001 at the start become 1001 and 1001_2. The result thus depends on the order of
    // the payments.
    const PaymentNumber = isKnown ? `${payment.PaymentNumber}_${index + 1}` : payment.PaymentNumber;
    // The new number is remembered too, so a later payment that already bears the number 1001_2 is
    // renamed in its turn.
    known.add(name(PaymentNumber));
    return { ...payment, PaymentNumber };
  });
}

/**
 * Rounding to 6 places removes the noise of adding fractions, such as 0.1 + 0.2 giving
 * 0.30000000000000004.
 */
export const totalOf = (payments: readonly HandedPayment[]): number =>
  round(
    sumOf(payments, ({ TransferredPaymentValue }) => TransferredPaymentValue),
    6,
  );

// Saved ---------------------------------------------------------------------------------------------------------------

export const TransferStatus = { accepted: 'A', rejected: 'R' } as const;

/** What he has written to it himself. The other one does not see it. */
export interface Remarks {
  Note: string | null;
  RefNo: string | null;
}

export interface Person extends Writer {
  OwnerID: number;
}

/**
 * One transfer as seen from this phone: ownerId is the phone's own side, partner the other, and
 * isSender says which of them gives.
 */
export interface Transfer extends Remarks {
  id: string;
  status: (typeof TransferStatus)[keyof typeof TransferStatus];
  isSender: boolean;
  ownerId: number;
  partner: Person;
  payments: readonly HandedPayment[];
}

/** Numbers that are 0 and texts that are empty say that there is none. */
const orNull = <Value extends string | number>(value: Value): Value | null => value || null;

/** The rows that the company gets. */
export function transferRows(
  { date, fiscDate, madeBy }: Pick<DocumentSave, 'date' | 'fiscDate'> & { madeBy: Writer },
  vou: Pick<NumberedVoucher, 'VouTypeID' | 'VouNumber' | 'CurrentSerial'>,
  transfer: Transfer,
) {
  const { id, isSender, ownerId, partner, payments, status } = transfer;
  // The writer of this document with his owner id added, so that he has the same shape as the
  // partner and the two can swap places below.
  const own = { ...madeBy, OwnerID: ownerId };
  // Both phones name the same giver and the same taker, although each calls itself `own`. Owner
  // 105 giving to 106 is written as 105 to 106 on either side.
  const [giver, taker] = isSender ? [own, partner] : [partner, own];
  const common = {
    TransferorOwnerID: giver.OwnerID,
    TransferorUserID: giver.HHUserID,
    TransferorRouteID: giver.RouteID,
    RecipientOwnerID: taker.OwnerID,
    RecipientUserID: taker.HHUserID,
    RecipientRouteID: taker.RouteID,
    CashTransferStatusID: status,
    CashTransferType: vou.VouTypeID,
    CashTransferNumber: vou.VouNumber,
    CashTransferUniqueID: id,
    CashTransferDate: date,
    CashTransferFiscDate: fiscDate,
  };
  // Only the header tells which side wrote it, and only the header carries the note and the
  // reference.
  const header: CashTransfer = {
    ...common,
    _IsSender: isSender ? 1 : 0,
    CashTransferSerial: vou.CurrentSerial,
    CashTransferRefNumber: transfer.RefNo,
    CashTransferNote: transfer.Note,
    CashTransferTotalValue: totalOf(payments),
  };
  // Conversion rates are 1 because the value is in the base currency already. Payment numbers are
  // written as they come, so the caller has to have told equal ones apart. Commission and
  // collecting voucher keep their 0 or '' where banks and dates turn to null.
  const lines = payments.map(
    (payment): CashTransferLine => ({
      ...common,
      PaymentType: payment.PaymentType,
      PaymentNumber: payment.PaymentNumber,
      PaymentValue: payment.TransferredPaymentValue,
      CurrencyID: payment.CurrencyID,
      CurrConvRate: 1,
      InterCurrConvRate: 1,
      CustomerID: null,
      BankID: orNull(payment.BankID),
      BankBranchID: orNull(payment.BankBranchID),
      CheckDueDate: orNull(payment.CheckDueDate),
      CheckReturnDate: null,
      CheckStatusID: null,
      CheckReturnReason: null,
      BankAccountID: orNull(payment.BankAccountID),
      CreditCardTypeID: orNull(payment.CreditCardTypeID),
      CommissionRatio: payment.CommissionRatio,
      CommissionValue: payment.CommissionValue,
      DocumentType: payment.VoucherType,
      DocumentNumber: payment.VoucherNumber,
    }),
  );
  return { header, lines };
}

export async function insertTransfer(
  save: DocumentSave,
  vou: NumberedVoucher,
  transfer: Transfer,
): Promise<void> {
  // Header and lines are built together, so both carry the same id, status and dates, and both go
  // through the same save.
  const { header, lines } = transferRows(save, vou, transfer);
  await save.insert(bfruCashTransferHeader, [header]);
  await save.insert(bfruCashTransferDetail, lines);
}
