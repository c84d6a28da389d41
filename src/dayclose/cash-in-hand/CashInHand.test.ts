/*
 * Puts held payments straight into the settlement vouchers and reads from the screen what the
 * salesman is shown. Each test starts an app of its own, so they share no data. The expected
 * "Today" and "Yesterday" hold only while the app's day is 2 March 2026.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { HandInKind } from '../../data/tables/cashTransfers.ts';
import type { HeldPayment } from '../../data/tables/journey.ts';

const held = (
  PaymentType: number,
  PaymentNumber: string,
  value: number,
  more: Partial<HeldPayment> = {},
) => ({
  VoucherType: 3,
  VoucherNumber: `R${PaymentNumber}`,
  PaymentType,
  PaymentNumber,
  CurrencyID: 1,
  PaymentInfo: null,
  CheckDueDate: null,
  PaymentDate: '20260302070000000',
  TotalPaymentValue: value,
  TotalCurrencyValue: value,
  ...more,
});
const yesterday = { PaymentDate: '20260301120000000' };

test('the money that the salesman holds is shown kind by kind, what cards have paid day by day', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.run(() => t.app.tolka.showCashInHandDetails());
  // Nothing is held yet, so `initPanel` refuses and no window may stay behind.
  expect(t.app.core.getActiveModal()).toBeUndefined();

  // Cash makes 100 + 375 - 50 = 425.00 in 3 payments. The cheque of 0 is filtered out, which
  // leaves kind 2 with one payment.
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfrdCashSettlementVouchers: [
        held(13, '11', 20, { PaymentInfo: '{"rrn":"7001","terminal_id":"T4"}' }),
        held(13, '12', 30.5),
        held(13, '13', 5, yesterday),
        held(2, '10382_1', 240, { CheckDueDate: '20260320000000000' }),
        held(2, '10383_1', 0),
        held(1, '1', 100, yesterday),
        held(1, '2', 375, { CurrencyID: 2, TotalPaymentValue: 100 }),
        held(1, 'd0_1', -50, { VoucherType: HandInKind.bank, PaymentDate: '20260302080000000' }),
      ],
    }),
  );
  await t.run(() => t.app.tolka.showCashInHandDetails());
  expect(t.shown()).toMatch(
    /Cash Cheque Card terminal 3 payments 425.00 SAR Bank deposit -50.00 SAR .* Receipt 375.00 SAR .* Receipt 100.00 SAR/,
  );
  await t.tap('payment', '375.00');
  expect(t.shown()).toContain('Paid in 100.00');

  await t.tap('2');
  expect(t.shown()).toMatch(/1 payment 240.00 SAR 10382 240.00 SAR .* due 20\/03\/2026 Close/);

  await t.tap('13');
  expect(t.shown()).toMatch(
    /3 payments 55.50 SAR Today 50.50 SAR 2 payments Yesterday 5.00 SAR 1 payment Close/,
  );
  await t.tap('day', 'Today');
  expect(t.shown()).toMatch(/20.00 SAR Receipt R11 Reference 7001 Terminal T4 .* 30.50 SAR Receipt R12 Yest/);
  // Choosing the kind again removes its days from `open`, so the vouchers of today are folded
  // away.
  await t.tap('13');
  expect(t.shown()).not.toContain('R11');
  // Only days are folded by such a choice: the cash payment opened earlier is still open.
  await t.tap('1');
  expect(t.shown()).toContain('Paid in 100.00');
  await t.tap('ok');
  expect(t.app.core.getActiveModal()).toBeUndefined();
});

test('who holds nothing but payments of cards sees them one by one until he chooses their kind', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.app.data.transaction((tx) =>
    tx.insertData({ bfrdCashSettlementVouchers: [held(13, '11', 20), held(13, '12', 30)] }),
  );
  // The only kind is selected from the start, but `days` stays undefined until its chip is tapped.
  await t.run(() => t.app.tolka.showCashInHandDetails());
  expect(t.shown()).toMatch(/2 payments 50.00 SAR 11 20.00 SAR/);
  await t.tap('13');
  expect(t.shown()).toMatch(/Today 50.00 SAR/);
});
