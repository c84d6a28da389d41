/**
 * The money that a salesman holds: one list of payments, and the sum of its cash and cheques by currency. He gets it from customers and colleagues,
 * and hands it on to others, to the bank or to the company. Here stands what documents post of that, and what he has to count.
 */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { HeldPayment } from '../../data/tables/journey.ts';
import type { Bank, PaymentType } from '../../data/tables/payments.ts';
import type { ReceiptDetail } from '../../data/tables/receipts.ts';
import type { OwnerVou } from '../../data/tables/vouchers.ts';
import { round } from '../utils/numbers.ts';
import { type DocumentName, type Posting, type Source, sourceIn } from './posting.ts';

export const CASH = 1;
export const CHEQUE = 2;

/** With these the customer spends what he has given before, or never has: nobody receives anything. */
const SPENT: readonly number[] = [31, 69];

type Details = 'BankID' | 'BankBranchID' | 'BankAccountID' | 'CheckDueDate' | 'CreditCardTypeID';
export type ReceivedPayment = Pick<
  ReceiptDetail,
  'CurrencyID' | 'PaymentNumber' | 'PaymentType' | 'PaymentVal'
> &
  Partial<
    Pick<ReceiptDetail, 'CurrConvRate' | 'MomknPaymentInfo' | 'CommissionRatio' | 'CommissionValue' | Details>
  >;

// What comes and goes ---------------------------------------------------------------------------------------------------

/** Of cash and cheques there are sums. */
function summed(
  source: Source,
  { CurrencyID, PaymentType }: Pick<HeldPayment, 'CurrencyID' | 'PaymentType'>,
  value: number,
): Posting[] {
  if (PaymentType !== CASH && PaymentType !== CHEQUE) return [];
  const add = { [PaymentType === CASH ? 'TotalCashValue' : 'TotalChecksValue']: value };
  const otherwise = { TotalCashValue: 0, TotalChecksValue: 0 };
  return [{ source, table: 'bfrdRemainingCashSettlement', key: { CurrencyID }, add, otherwise }];
}

/** He has received these payments, each with a number of its own on this document. What he has paid out stands below 0. */
export const moneyInHand = (
  PaymentDate: string,
  document: DocumentName,
  payments: readonly ReceivedPayment[],
  sourceOf = sourceIn('bfruReceiptHeader'),
): Posting[] =>
  payments
    .filter(({ PaymentType }) => !SPENT.includes(PaymentType))
    .flatMap((payment): Posting[] => {
      const { CurrConvRate = 1, CurrencyID, PaymentNumber, PaymentType, PaymentVal } = payment;
      const source = sourceOf(document);
      const { VouNumber: VoucherNumber, VouTypeID: VoucherType } = document;
      const record = {
        PaymentDate,
        CurrencyID,
        PaymentInfo: payment.MomknPaymentInfo ?? null,
        TotalPaymentValue: round(PaymentVal * CurrConvRate, 6),
        TotalCurrencyValue: PaymentVal,
        BankID: payment.BankID ?? null,
        BankBranchID: payment.BankBranchID ?? null,
        BankAccountID: payment.BankAccountID ?? null,
        CheckDueDate: payment.CheckDueDate ?? null,
        CreditCardTypeID: payment.CreditCardTypeID ?? null,
        CommissionRatio: payment.CommissionRatio ?? null,
        CommissionValue: payment.CommissionValue ?? null,
      };
      const key = { VoucherType, VoucherNumber, PaymentType, PaymentNumber };
      return [
        { source, table: 'bfrdCashSettlementVouchers', key, record },
        ...summed(source, payment, PaymentVal),
      ];
    });

/** A part of what he has to count, in the base currency. */
export interface HandedOn {
  line: HeldLine;
  value: number;
}

/**
 * He has handed this on. Cash comes from many payments, so what is missing of it stands in the list as well, under the document that tells of it. Any
 * other payment is gone, and with it the way to cancel the receipt that it came with.
 */
export const moneyHandedOn = (date: string, source: Source, handed: readonly HandedOn[]): Posting[] =>
  handed
    .filter(({ value }) => value !== 0)
    .flatMap(({ line, value }): Posting[] => {
      const { CurrencyID, PaymentNumber, PaymentType, VoucherNumber, VoucherType } = line;
      if (PaymentType === CASH) {
        const document = { VouTypeID: source.type, VouNumber: source.number };
        const cash = {
          PaymentType,
          CurrencyID,
          PaymentVal: -value,
          CurrConvRate: rateOf(line),
          PaymentNumber: `${source.number}_${CurrencyID}`,
        };
        return moneyInHand(date, document, [cash], () => source);
      }
      const payment = {
        table: 'bfrdCashSettlementVouchers' as const,
        key: { VoucherType, VoucherNumber, PaymentType, PaymentNumber },
      };
      const add = { TotalPaymentValue: -ownValue({ line, value }), TotalCurrencyValue: -value };
      return [{ source, ...payment, add }, ...summed(source, line, -value)].map((posting) => ({
        ...posting,
        buildsOn: payment,
      }));
    });

const HANDED_ON = sql<{ number: string }, [documents: string]>`
  SELECT RecordKey ->> '$.PaymentNumber' AS number FROM sysPosting p JOIN json_each(?) d
    ON RecordKey ->> '$.VoucherType' = d.value ->> '$.VouTypeID' AND RecordKey ->> '$.VoucherNumber' = d.value ->> '$.VouNumber'
  WHERE TableName = 'bfrdCashSettlementVouchers' AND BuildsOn IS NOT NULL AND TakesBack IS NULL
    AND NOT EXISTS (SELECT 1 FROM sysPosting back WHERE back.TakesBack = p.Id)`;

/** The number of a payment that these documents have brought, and that he does not hold any more. Cash is never missed there. */
export async function handedOnOf(
  tx: Transaction,
  documents: readonly DocumentName[],
): Promise<string | undefined> {
  const names = documents.map(({ VouNumber, VouTypeID }) => ({ VouTypeID, VouNumber }));
  const payment = await tx.getRecord(HANDED_ON, JSON.stringify(names));
  return payment && paymentNumber(payment.number);
}

/** Cash of this currency was handed on since. Who has paid some out himself gives back what he gets. */
const CASH_HANDED_ON = sql<{ Id: number }, [currencyId: number, since: string]>`
  SELECT h.Id FROM bfrdCashSettlementVouchers h
  WHERE h.PaymentType = ${String(CASH)} AND h.CurrencyID = ? AND h.PaymentDate >= ? AND h.TotalCurrencyValue < 0
    AND NOT EXISTS (SELECT 1 FROM bfruReceiptHeader r WHERE r.ReceiptType = h.VoucherType AND r.ReceiptNumber = h.VoucherNumber) LIMIT 1`;

/** Whether he lacks cash now that he has handed on since that day. `before` is what he held of each currency. */
export async function lacksCash(
  app: App,
  tx: Transaction,
  before: ReadonlyMap<number, number>,
  since: string,
): Promise<boolean> {
  for (const [currency, left] of await heldCash(app, tx))
    if (
      left < 0 &&
      left < (before.get(currency) ?? 0) &&
      (await tx.getRecord(CASH_HANDED_ON, currency, since))
    )
      return true;
  return false;
}

const rateOf = ({ TotalCurrencyValue, TotalPaymentValue }: HeldLine): number =>
  TotalCurrencyValue === 0 ? 1 : TotalPaymentValue / TotalCurrencyValue;

/** The same in the payment's own currency. */
export const ownValue = ({ line, value }: HandedOn): number =>
  value === line.TotalCurrencyValue ? line.TotalPaymentValue : round(value * rateOf(line), 6);

// What he holds ---------------------------------------------------------------------------------------------------------

type Lan = 1 | 2 | 3 | 4;

/** With the names of its kind, its document, its currency and its bank. */
export interface SettlementVoucher
  extends HeldPayment,
    Pick<PaymentType, `PaymentTypeLan${Lan}`>,
    Pick<OwnerVou, `VouTypeNameLan${Lan}`>,
    Pick<Bank, `BankLan${Lan}`> {
  CurrencySymbol: string | null;
}

const HELD = sql<SettlementVoucher>`
  SELECT h.*, t.PaymentTypeLan1, t.PaymentTypeLan2, t.PaymentTypeLan3, t.PaymentTypeLan4,
    v.VouTypeNameLan1, v.VouTypeNameLan2, v.VouTypeNameLan3, v.VouTypeNameLan4,
    b.BankLan1, b.BankLan2, b.BankLan3, b.BankLan4, c.CurrencySymbol
  FROM bfrdCashSettlementVouchers h
  LEFT JOIN bfrdPaymentType t ON t.PaymentType = h.PaymentType
  LEFT JOIN bfrdOwnerVou v ON v.VouTypeID = h.VoucherType
  LEFT JOIN bfrdBank b ON b.BankID = h.BankID
  LEFT JOIN bfrdCurrency c ON c.CurrencyID = h.CurrencyID
  ORDER BY h.PaymentType, h.PaymentDate, h.Id`;

/** All payments that the salesman has not handed over yet. */
export async function getSettlementVouchersData(
  { utils }: App,
  tx: Transaction,
): Promise<SettlementVoucher[]> {
  return (await tx.getData(HELD)).map((payment) => ({
    ...payment,
    TotalPaymentValue: utils.toMoney(payment.TotalPaymentValue),
    TotalCurrencyValue: utils.toMoney(payment.TotalCurrencyValue),
  }));
}

/** What he has to count: the cash of a currency, which belongs to no single document, or one other payment. */
export type HeldLine = SettlementVoucher;

export function heldLines(payments: readonly SettlementVoucher[]): HeldLine[] {
  const cash = new Map<number, HeldLine>();
  return payments.flatMap((payment) => {
    if (payment.PaymentType !== CASH) return [{ ...payment }];
    const line = cash.get(payment.CurrencyID);
    if (line) {
      line.TotalPaymentValue = round(line.TotalPaymentValue + payment.TotalPaymentValue, 6);
      line.TotalCurrencyValue = round(line.TotalCurrencyValue + payment.TotalCurrencyValue, 6);
      return [];
    }
    const first = { ...payment, VoucherType: 0, VoucherNumber: '', PaymentNumber: '' };
    cash.set(payment.CurrencyID, first);
    return [first];
  });
}

/** The payments that the cash of a currency still comes from, in the base currency: what he has paid out or handed on is taken from the oldest. */
export function cashPayments(payments: readonly SettlementVoucher[], currencyId: number): number[] {
  const values = payments
    .filter(({ CurrencyID, PaymentType }) => PaymentType === CASH && CurrencyID === currencyId)
    .map(({ TotalCurrencyValue }) => TotalCurrencyValue);
  let gone = -sumOf(values, (value) => Math.min(0, value));
  const left = values.flatMap((value) => {
    const taken = Math.min(gone, Math.max(0, value));
    gone = round(gone - taken, 6);
    return value > taken ? [round(value - taken, 6)] : [];
  });
  // He may have paid out all of it, or more than he held.
  return left.length > 0 ? left : [0 - gone];
}

/** The cash that he holds of each currency, in the base currency. */
export async function heldCash(app: App, tx: Transaction): Promise<Map<number, number>> {
  const lines = heldLines(await getSettlementVouchersData(app, tx));
  const cash = lines.filter(({ PaymentType }) => PaymentType === CASH);
  return new Map(cash.map(({ CurrencyID, TotalCurrencyValue }) => [CurrencyID, TotalCurrencyValue]));
}

/** Tells a line from the others. */
export const heldLineKey = (line: HeldLine): string =>
  [line.PaymentType, line.CurrencyID, line.VoucherType, line.VoucherNumber, line.PaymentNumber].join(' ');

/** The number as it stands on the payment. Behind "_" stands what tells it from others with the same one. */
export const paymentNumber = (number: string): string => number.split('_', 1)[0]!;

const PAID_BY = { Cash: CASH, Check: CHEQUE, CreditCard: 3, SpanMachine: 35 } as const;

/** What he holds by the ways in which it was paid, as the figures of a day name them. */
export function cashOnHand(lines: readonly Pick<HeldPayment, 'PaymentType' | 'TotalCurrencyValue'>[]) {
  const of = (is: (type: number) => boolean): [count: number, value: number] => {
    const paid = lines.filter(({ PaymentType }) => is(PaymentType));
    return [
      paid.length,
      round(
        sumOf(paid, ({ TotalCurrencyValue }) => TotalCurrencyValue),
        6,
      ),
    ];
  };
  const [CashCount, TotalCashValue] = of((type) => type === PAID_BY.Cash);
  const [CheckCount, TotalCheckValue] = of((type) => type === PAID_BY.Check);
  const [CreditCardCount, TotalCreditCardValue] = of((type) => type === PAID_BY.CreditCard);
  const [SpanMachineCount, TotalSpanMachineValue] = of((type) => type === PAID_BY.SpanMachine);
  const [TotalOthersCount, TotalOthersValue] = of((type) => !Object.values<number>(PAID_BY).includes(type));
  return {
    CashCount,
    TotalCashValue,
    CheckCount,
    TotalCheckValue,
    CreditCardCount,
    TotalCreditCardValue,
    SpanMachineCount,
    TotalSpanMachineValue,
    TotalOthersCount,
    TotalOthersValue,
    // Whatever else was paid counts by its value only.
    cashOnHandCount: CashCount + CheckCount + CreditCardCount + SpanMachineCount,
    TotalCashOnHand: of(() => true)[1],
    cashBoxCount: 0,
    TotalCashBoxValue: 0,
  };
}
