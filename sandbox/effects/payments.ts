/** What was paid on the road shows in the next download: the money that the salesman holds, and what is left of advance payments. */
import { round } from '../../src/core/utils/numbers.ts';
import type { Customer } from '../../src/data/tables/customers.ts';
import {
  bfrdCashSettlementVouchers,
  type HeldPayment,
  type RemainingCash,
} from '../../src/data/tables/journey.ts';
import {
  bfrdLoyaltyProgramCustomerPointBalance,
  type PointTransaction,
} from '../../src/data/tables/loyaltyProgrammes.ts';
import type { AdvanceNoteDetail, AdvanceNoteHeader } from '../../src/data/tables/onlinePayments.ts';
import { type AdvanceNote, bfrdAdvanceNote } from '../../src/data/tables/payments.ts';
import type { ReceiptDetail, ReceiptHeader } from '../../src/data/tables/receipts.ts';
import { type CompanyData, tableOf, withColumns } from '../data.ts';
import { cancelledDocuments, effect } from '../effect.ts';

/**
 * Drops the cancelled documents, brings receipt lines and advance note lines into one shape and
 * passes them to `hold`, which books them as held payments and money in hand. After that it adds
 * point transactions, lowers customer balances and works out what remains of the advance notes.
 * New notes have to be in the table before the spending is taken off, because a note can be made
 * and spent in the same upload.
 */
const CASH = 1;
const CHEQUE = 2;
const CUSTOMER_BALANCE = 31;
const ADVANCE_NOTE = 69;

export default effect((data, { uploaded }) => {
  // The keys are type and number with a space between, and each filter below has to build them in
  // the same form.
  const cancelled = cancelledDocuments(uploaded);
  const payments = uploaded<ReceiptDetail>('bfruReceiptDetail').filter(
    ({ ReceiptNumber, ReceiptType }) => !cancelled.has(`${ReceiptType} ${ReceiptNumber}`),
  );
  const inAdvance = uploaded<AdvanceNoteDetail>('bfruAdvanceNoteDetail').filter(
    ({ AdvanceNoteNumber, AdvanceNoteType }) => !cancelled.has(`${AdvanceNoteType} ${AdvanceNoteNumber}`),
  );
  const notesMade = uploaded<AdvanceNoteHeader>('bfruAdvanceNoteHeader');
  // The payment lines get their date from here, by document number; a number without a header ends
  // up with an empty date.
  const dates = new Map([
    ...uploaded<ReceiptHeader>('bfruReceiptHeader').map(
      (one) => [one.ReceiptNumber, one.ReceiptDate] as const,
    ),
    ...notesMade.map((one) => [one.AdvanceNoteNumber, one.AdvanceNoteDate] as const),
  ]);
  // Receipts and advance notes name their type and number differently, so both are copied to the
  // voucher columns that `hold` stores.
  const received = [
    ...payments.map((one) => ({ ...one, VoucherType: one.ReceiptType, VoucherNumber: one.ReceiptNumber })),
    ...inAdvance.map((one) => ({
      ...one,
      VoucherType: one.AdvanceNoteType,
      VoucherNumber: one.AdvanceNoteNumber,
    })),
  ];
  hold(
    data,
    received.map((one) => ({ ...one, PaymentDate: dates.get(one.VoucherNumber) ?? '' })),
  );
  tableOf<PointTransaction>(data, bfrdLoyaltyProgramCustomerPointBalance.name).push(
    ...uploaded('bfruLoyaltyProgramPointTransaction')
      .filter((points) => !cancelled.has(`${points.DocumentTypeID} ${points.DocumentNumber}`))
      .map((points) => withColumns<PointTransaction>(bfrdLoyaltyProgramCustomerPointBalance, points)),
  );
  const customers = tableOf<Customer>(data, 'bfrdCustomer');
  for (const { CustomerID, PaymentType, PaymentVal } of inAdvance) {
    const customer = customers.find((one) => one.CustomerID === CustomerID);
    // A balance of 50 and an advance of 20 paid from it leave 30. A missing balance counts as 0,
    // so the result can be negative.
    if (customer && PaymentType === CUSTOMER_BALANCE)
      customer.CustomerPLBalance = round((customer.CustomerPLBalance ?? 0) - PaymentVal, 6);
  }
  const notes = tableOf<AdvanceNote>(data, 'bfrdAdvanceNote');
  for (const note of notesMade) {
    if (note.AdvanceNoteStatusID === 'C') continue;
    // A new note starts with its whole value remaining; the loop below takes off what was already
    // spent.
    notes.push({
      ...withColumns<AdvanceNote>(bfrdAdvanceNote, note),
      AdvanceNoteRemainingVal: note.AdvanceNotePaymentVal,
      WithPendingPayment: note.AdvanceNoteStatusID === 'P' ? 1 : 0,
    });
  }
  for (const note of notes) {
    const spent = payments.filter(
      ({ PaymentNumber, PaymentType }) =>
        PaymentType === ADVANCE_NOTE && PaymentNumber === note.AdvanceNoteNumber,
    );
    // A note of 100 that paid 30 and 20 on receipts keeps 50. Cancelled receipts are already
    // filtered out of `payments`, so they use up nothing. Rounding at each step keeps binary
    // fractions from piling up.
    note.AdvanceNoteRemainingVal = spent.reduce(
      (left, { PaymentVal }) => round(left - PaymentVal, 6),
      note.AdvanceNoteRemainingVal,
    );
  }
});

type Received = Pick<HeldPayment, 'VoucherType' | 'VoucherNumber' | 'PaymentDate'> &
  Pick<
    ReceiptDetail,
    'PaymentType' | 'PaymentNumber' | 'PaymentVal' | 'CurrencyID' | 'CurrConvRate' | 'MomknPaymentInfo'
  >;

/** Nobody hands anything over for what the customer had with the company before. */
function hold(data: CompanyData, payments: readonly Received[]): void {
  const inHand = tableOf<RemainingCash>(data, 'bfrdRemainingCashSettlement');
  const held = tableOf<HeldPayment>(data, 'bfrdCashSettlementVouchers');
  for (const payment of payments) {
    const { CurrConvRate, CurrencyID, MomknPaymentInfo, PaymentType, PaymentVal } = payment;
    if (PaymentType === CUSTOMER_BALANCE || PaymentType === ADVANCE_NOTE) continue;
    // A payment of 10 at a rate of 3.5 is stored as TotalPaymentValue 35 and TotalCurrencyValue
    // 10.
    held.push({
      ...withColumns<HeldPayment>(bfrdCashSettlementVouchers, payment),
      TotalPaymentValue: round(PaymentVal * CurrConvRate, 6),
      TotalCurrencyValue: PaymentVal,
      PaymentInfo: MomknPaymentInfo,
    });
    // Other kinds of payment stay listed as held, but have no column in the sums by currency.
    if (PaymentType !== CASH && PaymentType !== CHEQUE) continue;
    let row = inHand.find((one) => one.CurrencyID === CurrencyID);
    if (!row) {
      // The first payment in a currency opens its row with both sums at 0, so the addition below
      // starts from a number.
      row = { CurrencyID, TotalCashValue: 0, TotalChecksValue: 0 };
      inHand.push(row);
    }
    const column = PaymentType === CASH ? 'TotalCashValue' : 'TotalChecksValue';
    row[column] = round(row[column] + PaymentVal, 6);
  }
}
