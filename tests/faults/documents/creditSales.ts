/*
 * Sells two items on credit and pays part of the sum in up to three ways. Each payment is worked
 * out from what the ones before it have left open, so together they do not go beyond what is due.
 * The voucher gets its payments and its type in one change and is then saved.
 */
import { testVoucher } from '../../../src/sales/model/testVoucher.ts';
import { dueOf } from '../../../src/sales/model/voucherPayment.ts';
import { getCustomerBalanceData } from '../../../src/ui/payment/customerStanding.ts';
import { ADVANCE_NOTE, CASH, CHEQUE } from '../../../src/ui/payment/paymentKinds.ts';
import type { PaymentLine } from '../../../src/ui/payment/paymentOf.ts';
import { documentKind } from '../documentKind.ts';
import { saveAgreed } from '../saveAgreed.ts';

/** Of which the customer pays a part at once: in cash, by cheque, or with what he has paid in advance. */
export default documentKind(async (app, random) => {
  const { voucher, lines } = testVoucher(app, [{}, {}]);
  for (const line of lines) voucher.enter(line, 'Invoice', { ItemQty: 1 + random.below(20) });
  const { CurrencyID, CustomerID, toMoney } = voucher.terms;
  const notes = await app.data.transaction((tx) => getCustomerBalanceData(tx, CustomerID));
  const note = random.pick(notes.filter(({ AdvanceNoteRemainingVal: left }) => left > 0));
  let left = dueOf(voucher);
  const pay = (PaymentTypeID: number, most: number, more: Partial<PaymentLine> = {}): PaymentLine => {
    const Value = toMoney(Math.min(most, left) * random.pick([0, 0.3, 1]));
    left = toMoney(left - Value);
    return { PaymentTypeID, CurrencyID, Checked: 1, Value, ...more };
  };
  // The entries are evaluated from top to bottom and each lowers left, so their order matters.
  // With 100 due and a note of 50 used in full, 50 stay open; a cheque at 0.3 takes 15, and cash
  // at 1 the last 35.
  const payments = [
    ...(note ? [pay(ADVANCE_NOTE, note.AdvanceNoteRemainingVal, { Number: note.AdvanceNoteNumber })] : []),
    pay(CHEQUE, left, { Number: String(random.below(1e6)), BankID: 1 }),
    pay(CASH, left),
  ];
  voucher.change({ invoiceType: 'creditInvoice', payments });
  return saveAgreed(app, voucher);
});
