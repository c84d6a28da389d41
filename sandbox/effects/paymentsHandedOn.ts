/** What salesmen hand to each other, to the bank and to the company. The money is in one hand only, also after the next download. */
import { sumOf } from '../../src/base/arrays.ts';
import { round } from '../../src/core/utils/numbers.ts';
import type { CashHandIn, CashHandInLine, CashTransferLine } from '../../src/data/tables/cashTransfers.ts';
import {
  bfrdCashSettlementVouchers,
  type HeldPayment,
  type RemainingCash,
} from '../../src/data/tables/journey.ts';
import type { Currency } from '../../src/data/tables/settings.ts';
import { type CompanyData, tableOf, withColumns } from '../data.ts';
import { effect } from '../effect.ts';
import { CANCELLED } from '../records.ts';

const CASH = 1;
const CHEQUE = 2;

/** A payment that has come or, below 0, gone, in the base currency. */
interface Moved extends Pick<HeldPayment, 'PaymentType' | 'PaymentNumber' | 'CurrencyID' | 'PaymentDate'> {
  /** The document that tells of it. */
  of: Pick<HeldPayment, 'VoucherType' | 'VoucherNumber'>;
  /** The one that had collected it. */
  collected: Pick<HeldPayment, 'VoucherType' | 'VoucherNumber'>;
  value: number;
  ownValue?: number;
  details?: object;
}

export default effect((data, { owner, uploaded }) => {
  const transfers = uploaded<CashTransferLine>('bfruCashTransferDetail');
  for (const line of transfers.filter(({ CashTransferStatusID }) => CashTransferStatusID === 'A'))
    move(data, {
      ...line,
      of: { VoucherType: line.CashTransferType, VoucherNumber: line.CashTransferNumber },
      collected: { VoucherType: line.DocumentType, VoucherNumber: line.DocumentNumber },
      PaymentDate: line.CashTransferDate,
      value: line.TransferorOwnerID === owner.id ? -line.PaymentValue : line.PaymentValue,
      details: line,
    });
  const handedIn = new Map(
    uploaded<CashHandIn>('bfruCashHandInHeader').map((one) => [one.CashHandInID, one] as const),
  );
  for (const line of uploaded<CashHandInLine>('bfruCashHandInDetail')) {
    const header = handedIn.get(line.CashHandInID);
    if (!header || header.CashHandInStatusID === CANCELLED) continue;
    move(data, {
      ...line,
      // Cash comes from many: what is missing of it has a number of its own.
      PaymentNumber: line.PaymentNumber || `${line.CashHandInID}_${line.CurrencyID}`,
      of: { VoucherType: line.CashHandInKindID, VoucherNumber: line.CashHandInID },
      collected: line,
      PaymentDate: header.CashHandInEntryDate,
      value: -line.PaymentValue,
      ownValue: -line.PaymentCurrencyValue,
    });
  }
});

function move(data: CompanyData, { collected, details = {}, of, ownValue, value, ...payment }: Moved): void {
  const held = tableOf<HeldPayment>(data, 'bfrdCashSettlementVouchers');
  const own = ownValue ?? inOwnCurrency(data, payment.CurrencyID, value);
  const before = held.find(
    (one) =>
      one.VoucherType === collected.VoucherType &&
      one.VoucherNumber === collected.VoucherNumber &&
      one.PaymentType === payment.PaymentType &&
      one.PaymentNumber === payment.PaymentNumber,
  );
  if (value < 0 && payment.PaymentType !== CASH) {
    // What it came with is not here yet: then nothing is counted of it.
    if (!before) return;
    held.splice(held.indexOf(before), 1);
  } else
    held.push({
      ...withColumns<HeldPayment>(bfrdCashSettlementVouchers, { ...details, ...payment, ...of }),
      TotalPaymentValue: own,
      TotalCurrencyValue: value,
    });
  const column = { [CASH]: 'TotalCashValue', [CHEQUE]: 'TotalChecksValue' }[payment.PaymentType] as
    | 'TotalCashValue'
    | undefined;
  if (!column) return;
  const inHand = tableOf<RemainingCash>(data, 'bfrdRemainingCashSettlement');
  let sum = inHand.find(({ CurrencyID }) => CurrencyID === payment.CurrencyID);
  if (!sum) {
    sum = { CurrencyID: payment.CurrencyID, TotalCashValue: 0, TotalChecksValue: 0 };
    inHand.push(sum);
  }
  sum[column] = round(sum[column] + value, 6);
}

/** What leaves his hand has the rate at which it has come; what comes, that of today. */
function inOwnCurrency(data: CompanyData, currency: number, value: number): number {
  const held = tableOf<HeldPayment>(data, 'bfrdCashSettlementVouchers').filter(
    ({ CurrencyID, PaymentType }) => CurrencyID === currency && PaymentType === CASH,
  );
  const base = sumOf(held, ({ TotalCurrencyValue }) => TotalCurrencyValue);
  const own = sumOf(held, ({ TotalPaymentValue }) => TotalPaymentValue);
  const known = tableOf<Currency>(data, 'bfrdCurrency').find(({ CurrencyID }) => CurrencyID === currency);
  const rate = value < 0 && base > 0 ? own / base : (known?.CurrencyLastConvRate ?? 1);
  return round(value * rate, 6);
}
