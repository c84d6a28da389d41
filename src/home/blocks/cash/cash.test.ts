/*
 * Both tests put settlement rows into the database of a running test app and wait for the cash
 * block to show them: first for a merchandiser in Arabic, then for a salesman who holds cheques
 * too.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';

test('the money of a merchandiser has the name that the company gives it, where she carries any', async () => {
  const t = await startTestApp({ user: 'maya' });
  t.app.core.changeLanguageTo('ar');
  await t.wait();
  expect(t.shown()).not.toContain('النقد معك');
  // One payment other than zero is enough for the block to appear. Before it there was nothing to
  // show.
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfrdCashSettlementVouchers: [
        { PaymentType: 1, TotalPaymentValue: 40, TotalCurrencyValue: 40, PaymentDate: '20260302100000000' },
      ],
    }),
  );
  await t.wait(60_000);
  expect(t.shown()).toContain('النقد معك');
  await t.tap('CashInHand');
  expect(t.app.core.getActiveModal()?.type).toBe('cashinhand');
});

// The voucher makes the block appear, and the settlement row gives the parts: 40.00 in cash and
// 15.00 in cheques make the 55.00 of the headline.
test('what a salesman holds tells how much of it is in cheques, as its details count them for themselves', async () => {
  const t = await startTestApp({ user: 'sami' });
  const held = { TotalPaymentValue: 40, TotalCurrencyValue: 40, PaymentDate: '20260302100000000' };
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfrdCashSettlementVouchers: [{ ...held, PaymentType: 1 }],
      bfrdRemainingCashSettlement: [{ CurrencyID: 1, TotalCashValue: 40, TotalChecksValue: 15 }],
    }),
  );
  await t.wait(60_000);
  expect(t.shown()).toMatch(/Cash in hand 55\.00( SAR)? 15\.00 of it in cheques/);
});
