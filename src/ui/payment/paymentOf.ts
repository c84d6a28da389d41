/**
 * How a document is paid, computed from what was entered and from what holds for it:
 *
 *   const payment = paymentOf([{ PaymentTypeID: CASH, CurrencyID: 1, Checked: 1 }, cheque], terms);
 *   payment.totalOf(CASH);              // 29: the cheque has taken 40 of 69
 *   payment.InvoicePaymentVal;          // 69
 *
 * Nothing of it is kept. A kind of payment takes part when one of its lines counts, and cash that nobody typed is what the other
 * payments leave. So no order of taps can bring the totals apart. What is paid in the end is written down by `receiptLines`.
 */
import { sumOf } from '../../base/arrays.ts';
import { toToday, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { ReceiptDetail } from '../../data/tables/receipts.ts';
import { ADVANCE_NOTE, CASH, CHARGED_AT_SAVE, LOYALTY_POINTS, WALLET } from './paymentKinds.ts';

/** One payment: an amount in one currency, a cheque, a card, an advance note. Each becomes a line of the receipt. */
export interface PaymentLine {
  PaymentTypeID: number;
  CurrencyID: number;
  /** 0: it is on the page, and does not count. */
  Checked: 0 | 1;
  /** The amount in the company's own currency. Cash without one was not typed by the salesman: the app fills it in. */
  Value?: number;
  /** Cash that the customer has handed over, in the company's own currency and in place of a value: it pays what is left to pay, and the rest goes back. */
  Received?: number;
  /** What was typed in its own currency, as long as no other amount is. */
  ValueInSelected?: number | undefined;
  /** How much of its own currency one of the company's is worth. */
  ExchangeRate?: number;
  /** The number of the cheque, the card, the transfer or the advance note. */
  Number?: string;
  /** When a cheque falls due, or when a transfer was made. */
  CheckDate?: string;
  BankID?: number;
  BankBranchID?: number;
  DepositBankID?: number;
  DrawerID?: number;
  CheckOwner?: string;
  /** The company's account that receives the money. */
  BankAccountID?: number;
  CreditCardTypeID?: number;
  CommissionRatio?: number;
  /** When a card expires. */
  ExpiryDate?: string;
  Authorization?: string;
  PaymentNote?: string;
  /** Money that a terminal or a gateway has taken already: the attempt, and what it answered. */
  attempt?: string;
  MomknPaymentInfo?: string;
}

/**
 * A wallet was asked for this money, and nobody knows yet whether it was taken: until then it does not count. Other services take theirs
 * while the document is saved.
 */
export const isAsked = ({ attempt, PaymentTypeID }: PaymentLine): boolean =>
  PaymentTypeID === WALLET && !attempt;

/** All that is to be paid, in the company's own notes and coins, until other payments take a part of it. */
export const ownCash = ({ CurrencyID }: Pick<PaymentTerms, 'CurrencyID'>): PaymentLine => ({
  PaymentTypeID: CASH,
  CurrencyID,
  Checked: 1,
});

/** A payment of which it is known what it is worth. */
export type PaymentWithValue = PaymentLine & { Value: number };

/** What holds for the payments of a document. */
export interface PaymentTerms {
  /** Infinity where the customer pays as much as he likes. */
  InvoiceTotalVal: number;
  /** What the customer is let off. */
  InvoiceCustomAllowance: number;
  /** The company's own currency. */
  CurrencyID: number;
  cash: CashRule;
  /** What it costs in points besides: gifts, and rewards that were redeemed. */
  pointsSpent: number;
  toMoney(value: number): number;
}

/** What the app does with cash that nobody typed. */
export interface CashRule {
  /** False where the company takes no cash for this voucher: cash lines do not count then. */
  isTaken: boolean;
  /** Whether it begins with all that there is to pay. */
  isFilled: boolean;
  /** Whether it falls by what is paid otherwise. */
  givesWay: boolean;
}

export interface Payment {
  /** All lines with their values, the cash that the app has filled in among them. */
  readonly lines: readonly PaymentWithValue[];
  /** What is paid in this way. */
  totalOf(paymentType: number): number;
  /** What there is to pay, without what he is let off; Infinity where he pays as much as he likes. */
  readonly toPay: number;
  readonly InvoicePaymentVal: number;
  /** What is missing then, and what he was let off or has paid beyond it: one of them is 0. */
  readonly unpaid: number;
  readonly excess: number;
  /** What goes back to the customer of the cash that he has handed over. */
  readonly change: number;
  /** What is still to be paid; cash that only the app has filled in may still be paid otherwise. */
  readonly RemainingPayValue: number;
  /** Taken from what the customer has paid in advance, and from his points. */
  readonly customerAllowedRemainingBalance: number;
  readonly customerLoyaltyRemainingBalance: number;
}

export function paymentOf(entered: readonly PaymentLine[], terms: PaymentTerms): Payment {
  const { cash, toMoney } = terms;
  const sum = (lines: readonly PaymentWithValue[]) =>
    toMoney(sumOf(lines, ({ Checked, Value }) => Checked * Value));
  /** What was handed over pays up to `rest`; cash that nobody typed is `filledIn`. */
  const linesWith = (rest: number, filledIn: number) =>
    entered.map((line): PaymentWithValue => {
      const isCash = line.PaymentTypeID === CASH;
      const isOwn = isCash && line.CurrencyID === terms.CurrencyID;
      const untyped = line.Received === undefined ? filledIn : Math.min(line.Received, rest);
      const Value = toMoney(line.Value ?? (isOwn ? untyped : 0));
      return { ...line, Value, Checked: isAsked(line) || (isCash && !cash.isTaken) ? 0 : line.Checked };
    });

  const due = toMoney(terms.InvoiceTotalVal - terms.InvoiceCustomAllowance);
  const toPay = Math.max(0, due);
  const leftBy = (lines: readonly PaymentWithValue[]) => Math.max(0, toMoney(toPay - sum(lines)));
  const rest = leftBy(linesWith(0, 0));
  const lines = linesWith(rest, cash.isFilled ? (cash.givesWay ? rest : toPay) : 0);
  const totalOf = (type: number) => sum(lines.filter(({ PaymentTypeID }) => PaymentTypeID === type));
  const paid = sum(lines);
  return {
    lines,
    totalOf,
    toPay,
    InvoicePaymentVal: paid,
    unpaid: Math.max(0, toMoney(toPay - paid)),
    excess: Math.max(0, toMoney(paid - due)),
    change: toMoney(sumOf(lines, ({ Checked, Received, Value }) => Checked * ((Received ?? Value) - Value))),
    RemainingPayValue: leftBy(linesWith(rest, 0)),
    customerAllowedRemainingBalance: totalOf(ADVANCE_NOTE),
    customerLoyaltyRemainingBalance: toMoney(totalOf(LOYALTY_POINTS) + terms.pointsSpent),
  };
}

/** The payments that a terminal or a gateway takes while the document is saved. */
export const onlinePayments = ({ lines }: Pick<Payment, 'lines'>): PaymentWithValue[] =>
  lines.filter(
    ({ Checked, PaymentTypeID, Value }) =>
      Checked === 1 && Value > 0 && CHARGED_AT_SAVE.includes(PaymentTypeID),
  );

// Entering payments ----------------------------------------------------------------------------------------------------

/** One kind of payments that is entered anew. */
interface Change {
  type: number;
  lines: readonly PaymentLine[];
  /** Cash that the app fills in; none where cash is not taken. */
  cash: PaymentLine | undefined;
  /** Kinds that nothing else may be paid beside. */
  isAlone: (type: number) => boolean;
}

/** Whether it is the cash that the app fills in. */
export const isFilledIn = ({ PaymentTypeID, Received, Value }: PaymentLine): boolean =>
  PaymentTypeID === CASH && Value === undefined && Received === undefined;

/** The payments with those of one kind entered anew. Cash takes the rest, unless it may not be taken or the salesman has typed it. */
export function changePayments(
  payments: readonly PaymentLine[],
  { cash, isAlone, lines, type }: Change,
): PaymentLine[] {
  const others = payments.filter(({ PaymentTypeID }) => PaymentTypeID !== type);
  const entered = [...others, ...lines].filter((line) => !isFilledIn(line));
  const filled = [...lines, ...others].filter(isFilledIn);
  const counted = entered.filter(({ Checked }) => Checked === 1);
  if (counted.some(({ PaymentTypeID }) => PaymentTypeID !== CASH && isAlone(PaymentTypeID))) return entered;
  const hasCash = entered.some((line) => line.PaymentTypeID === CASH && line.CurrencyID === cash?.CurrencyID);
  if (filled.length === 0 && cash && !hasCash) filled.push(cash);
  return [...filled, ...entered];
}

// The receipt ----------------------------------------------------------------------------------------------------------

export type ReceiptLine = Omit<ReceiptDetail, 'YearID' | 'ReceiptType' | 'ReceiptNumber'>;

/** What was paid, as the lines of its receipt. */
export const receiptLines = ({ lines }: Payment, receiptNumber: string, currencyId: number): ReceiptLine[] =>
  lines
    .filter(({ Checked, Value }) => Checked === 1 && Value > 0)
    .map((line) => ({
      PaymentType: line.PaymentTypeID,
      PaymentNumber: line.Number || ownNumber(line, receiptNumber, currencyId),
      PaymentRefNo: null,
      PaymentVal: line.Value,
      CurrencyID: line.CurrencyID,
      CurrConvRate: line.ExchangeRate ?? 1,
      BankID: line.BankID ?? null,
      DepositBankID: line.DepositBankID ?? null,
      BankBranchID: line.BankBranchID ?? null,
      BankAccountID: line.BankAccountID ?? null,
      CheckOwner: line.CheckOwner ?? line.Authorization ?? null,
      CheckDueDate: line.CheckDate ?? line.ExpiryDate ?? null,
      CheckDueFiscDate: dayOf(line.CheckDate),
      CheckMICRCode: null,
      CreditCardTypeID: line.CreditCardTypeID ?? null,
      CommissionRatio: line.CommissionRatio ?? 0,
      CommissionValue: line.Value * (line.CommissionRatio ?? 0),
      PaymentNote: line.PaymentNote ?? null,
      DrawerId: line.DrawerID ?? null,
      MomknPaymentInfo: line.MomknPaymentInfo ?? null,
    }));

/** The number of cash, which has none: that of the receipt tells it from other receipts, its currency from other cash on this one. */
const ownNumber = ({ CurrencyID }: PaymentWithValue, receiptNumber: string, currencyId: number): string =>
  CurrencyID === currencyId ? receiptNumber : `${receiptNumber}_${CurrencyID}`;

function dayOf(moment: string | undefined): string | null {
  const date = moment && toTolkaDate(moment);
  return date ? toTolkaString(toToday(date)) : null;
}
