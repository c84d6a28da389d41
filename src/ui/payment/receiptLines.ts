/** A payment as the lines of its receipt. */
import { toToday, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { ReceiptDetail } from '../../data/tables/receipts.ts';
import type { PaidLine, Payment } from './payment.ts';

/**
 * The three fields left out say which receipt a line belongs to; they must be added before it is a
 * whole `ReceiptDetail`.
 */
export type ReceiptLine = Omit<ReceiptDetail, 'YearID' | 'ReceiptType' | 'ReceiptNumber'>;

/**
 * Lines that are unchecked or not above 0 are dropped. A missing or empty number falls back to
 * `ownNumber`: on receipt 'R1' in currency 1, a line in currency 2 becomes 'R1_2'. `CheckDueDate`
 * may come from `ExpiryDate`, but `CheckDueFiscDate` looks at `CheckDate` alone and so stays null
 * for a line that just has an expiry. The commission ratio is a fraction: 200 at 0.02 gives 4.
 */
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

/** Cash has no number. That of the receipt tells it from other receipts, and its currency from other cash on this one. */
const ownNumber = ({ CurrencyID }: PaidLine, receiptNumber: string, currencyId: number): string =>
  CurrencyID === currencyId ? receiptNumber : `${receiptNumber}_${CurrencyID}`;

function dayOf(moment: string | undefined): string | null {
  // An undefined or empty moment passes through unparsed and, like a date that comes out empty,
  // ends as null.
  const date = moment && toTolkaDate(moment);
  return date ? toTolkaString(toToday(date)) : null;
}
