/*
 * Starts a test app whose wallet device lists a single payment, and settles two attempts of the
 * same sum by different customers. The payment already belongs to one of them, so the other must
 * not be credited with it.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { PaymentAttempt } from '../../data/tables/onlinePayments.ts';
import { WALLET } from '../../ui/payment/paymentKinds.ts';

const attempt = (id: string, more: Partial<PaymentAttempt>): PaymentAttempt => ({
  VoucherPaymentTransactionID: id,
  ...{ VoucherType: 3, VoucherNumber: 'REC1', CustomerID: 101, PaymentType: WALLET, PaymentVal: 50 },
  ...{ PaymentTransactionStatusID: 1, PaymentUniqueID: id, PaymentRequestDate: '20260302080000000' },
  ...{ PaymentResponseBody: null, PaymentResponseDate: null, _IsSettled: 0, _Confirmation: null },
  ...more,
});

test('what one customer has paid by wallet is not taken for the payment of another one', async () => {
  const paid = { id: 'W1', amount: 50 };
  const momkinGetTransactions = async () => [paid];
  const t = await startTestApp({
    user: 'sami',
    device: { paymentDevices: { momkinGetTransactions } as never },
  });
  // The reply holds the same id, W1, that the device lists, which ties that payment to customer
  // 102.
  const known = {
    PaymentTransactionStatusID: 2,
    PaymentResponseBody: JSON.stringify(paid),
    _IsSettled: 1,
  } as const;
  // Both attempts are for 50, as is W1, so the sum alone cannot tell them apart.
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruVoucherPaymentTransaction: [attempt('silent', {}), attempt('paid', { CustomerID: 102, ...known })],
    }),
  );
  await t.run(() => t.app.sales.settlePayments(0));
  expect(await t.rows('SELECT 1 FROM bfruAdvanceNoteHeader')).toEqual([]);
  // The attempts start with 1 and 2, so a row with 4 shows that settling has changed one.
  expect(
    await t.rows('SELECT 1 FROM bfruVoucherPaymentTransaction WHERE PaymentTransactionStatusID = 4'),
  ).toHaveLength(1);
});
