/*
 * Runs a voucher through the ways a sale can be paid and checks three results together: what is
 * paid at once, what stays owed, and whether `isSettled` objects. Goods are entered first and the
 * header is changed afterwards, as the payment is worked out from both whenever it is asked for.
 * The second test covers credit where the setting forbids a part payment.
 */
import { expect, test } from 'vitest';
import { ATM, CASH, CHEQUE } from '../../ui/payment/paymentKinds.ts';
import type { Header } from './header.ts';
import { isSettled } from './save/checks/moneyChecks.ts';
import { startVoucher } from './testVoucher.ts';
import { debtOf, voucherPayment } from './voucherPayment.ts';

/**
 * Without a `Value` the key is left out altogether, and the cash line takes what remains: beside a
 * cheque of 40 it becomes 29 of the 69.
 */
const line = (PaymentTypeID: number, Value?: number) => ({
  PaymentTypeID,
  CurrencyID: 1,
  Checked: 1 as const,
  ...(Value !== undefined && { Value }),
});
const credit = { invoiceType: 'creditInvoice' } as const;

/** Two cartons for 69. */
test.each<[string, Partial<Header>, paid: number, owed: number, refusal?: string]>([
  ['cash that nobody speaks of', {}, 69, 0],
  ['on credit', credit, 0, 69],
  ['for free', { invoiceType: 'freeInvoice' }, 0, 0],
  ['for cash, but later', { UnpaidInvoice: 1 }, 0, 69],
  ['by card', { payments: [line(ATM, 69)] }, 69, 0],
  ['with a cheque and the rest in cash', { payments: [line(CASH), line(CHEQUE, 40)] }, 69, 0],
  ['not in full', { payments: [line(CASH, 60)] }, 60, 9, 'PaymentIsMissing'],
  ['with an allowance', { payments: [line(CASH)], InvoiceCustomAllowance: 9 }, 60, 0],
  ['too much', { payments: [line(ATM, 70)] }, 70, 0, 'PaymentIsTooMuch'],
  ['on credit, and a part at once', { ...credit, payments: [line(CASH, 20)] }, 20, 49],
])('what is sold %s', async (_, header, paid, owed, refusal) => {
  const { app, voucher, lines } = await startVoucher([{ prices: { PListSellPrice1: 2.5 } }], {
    settings: { BaseCurrencyID: 1, CashDefaultPayment: 2 },
  });
  voucher.enter(lines[0]!, 'Invoice', { ItemQty: 24 });
  voucher.change(header);
  expect([voucherPayment(voucher).InvoicePaymentVal, debtOf(voucher)]).toEqual([paid, owed]);
  // Rows without a refusal leave `refusal` undefined, so they demand that `isSettled` returns
  // nothing, not merely that some other message is absent.
  expect(isSettled({ app, voucher })?.message).toBe(refusal);
});

test('a part may be refused on credit', async () => {
  const { app, voucher, lines } = await startVoucher([{}], {
    settings: { AllowPartialCollectionAndPaymentForCreditInvoice: 0 },
  });
  voucher.enter(lines[0]!, 'Invoice', { ItemQty: 12 });
  voucher.change({ ...credit, payments: [line(CASH, 5)] });
  expect(isSettled({ app, voucher })?.message).toBe('PartOfPaymentNotAllowed');
  voucher.change({ payments: [line(CASH, 17.25)] });
  expect(isSettled({ app, voucher })).toBeUndefined();
});
