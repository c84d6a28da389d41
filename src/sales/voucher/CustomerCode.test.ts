/*
 * Checks when a customer has to confirm by a code sent to his phone, and what happens without one.
 * Most tests lead a sale or a gift up to that question through the real screens, then answer it
 * with a code, a supervisor's approval or a plain yes. Whether it worked is read from the saved
 * invoice headers, so a test fails when an invoice is saved too early as well as when it is not
 * saved at all.
 */
import { expect, test } from 'vitest';
import { POINTS_PLACE } from '../../../sandbox/demo/loyaltyProgrammes.ts';
import { startTestApp } from '../../../tests/app.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { GEIDEA, LOYALTY_POINTS } from '../../ui/payment/paymentKinds.ts';
import { openVoucherScreen, screenOf, tapAll } from './testScreen.ts';

/** A cash invoice that the customer has to confirm. */
async function sell(settings: Record<string, number> = {}, mobile: string | null = '+966 50 1') {
  // Settings passed by a test come last and so override the default.
  const t = await startTestApp({ user: 'sami', settings: { RequireOTPForMobileOperations: 2, ...settings } });
  await t.visitCustomer();
  await t.app.data.transaction((tx) =>
    tx.executeSql('UPDATE bfrdCustomer SET CustomerMobile1 = ?', [mobile]),
  );
  await t.open('sales-invoice');
  await t.tap('item', 'Still water 600 ml');
  await tapAll(t, '1', 'ok', 'Next', 'Next', 'yes');
  // A function, because tests count the invoices both before and after the code is entered.
  return { t, saved: async () => (await t.rows('SELECT 1 FROM bfruInvoiceHeader')).length };
}

test('an invoice is saved once the customer has told the code that he was sent', async () => {
  const { t, saved } = await sell();
  expect(t.shown()).toContain('confirm 13.52 SAR');
  await t.type('verificationField', '9999');
  // A wrong code saves nothing and leaves the question open, so the right one can follow at once.
  expect([t.shown().includes('Without a code'), await saved()]).toEqual([true, 0]);
  await t.type('verificationField', '1234');
  expect(await saved()).toBe(1);
});

test('a code holds for how the customer pays, too: more points than he has confirmed need another one', async () => {
  const { t, screen } = await openVoucherScreen({}, { RequireOTPForMobileOperations: 12 });
  await t.app.data.transaction((tx) =>
    tx.executeSql("UPDATE bfrdCustomer SET CustomerMobile1 = '+966 50 1'"),
  );
  const { voucher } = screen;
  const pay = (points: number) => {
    // The rest is the total less the points, so the two payments add up to the invoice whatever
    // the points are.
    const line = (PaymentTypeID: number, Value: number) =>
      ({ PaymentTypeID, CurrencyID: 1, Checked: 1, Value }) as const;
    const rest = line(GEIDEA, voucher.terms.toMoney(voucher.totals.TotaLValue - points));
    return t.run(() => voucher.change({ payments: [line(LOYALTY_POINTS, points), rest] }));
  };
  await t.run(() => voucher.enter([...voucher.lines][0]!, 'Invoice', { ItemQty: 12 }));
  await pay(1);
  // The code is accepted but the purchase fails, which leaves a confirmed invoice that is not
  // saved. The failure is set anew before the second attempt.
  t.company.fail('purchase', 'refuse:Declined');
  await tapAll(t, 'Next', 'Next', 'Confirm', 'yes');
  await t.type('verificationField', '1234');
  t.company.fail('purchase', 'refuse:Declined');
  await tapAll(t, 'ok', 'Confirm', 'yes');
  // Reaching the purchase again shows that the first code still holds for the same 1 point.
  expect(t.message()).toBe('Declined'); // without another code
  await t.tap('ok');
  // Now 2.5 points are to be spent where 1 was confirmed, so the code is asked for again before
  // anything is saved.
  await pay(2.5);
  await tapAll(t, 'Confirm', 'yes');
  expect([t.shown().includes('Without a code'), await t.rows('SELECT 1 FROM bfruInvoiceHeader')]).toEqual([
    true,
    [],
  ]);
  await t.type('verificationField', '1234');
  expect(await t.rows('SELECT 1 FROM bfruInvoiceHeader')).toHaveLength(1);
});

test('gifts for points: the customer confirms what they cost him, and who has too few points hears it at once', async () => {
  const t = await startTestApp({
    user: 'sami',
    settings: { RequireOTPForMobileOperations: 12, GiftIssueScreenMode: 2 },
  });
  const [customer] = await t.rows<Customer>(
    'SELECT * FROM bfrdCustomer WHERE CustomerSequence = ?',
    POINTS_PLACE,
  );
  await t.visitCustomer(customer!.CustomerDescLan1!);
  await t.open('sales-invoice', { featureCode: 'GT' });
  const { voucher } = screenOf(t);
  const gift = [...voucher.lines][0]!;
  const give = (price: number) =>
    t.run(() => voucher.enter(gift, 'Invoice', { ItemQty: 1, ItemPriceUnit1: price }));
  // More than his balance: refused on the first Next, before any code is asked for.
  await give(1_000);
  await t.tap('Next');
  expect(t.message()).toBe('PaymentExceedsCustomerPointBalance');
  await t.tap('ok');
  await give(2.5);
  await tapAll(t, 'Next', 'Next', 'yes');
  // The amount to confirm is the price of the one gift, 2.5.
  expect(t.shown()).toContain('confirm 2.50 SAR');
});

test('a supervisor allows it without a code', async () => {
  const { t, saved } = await sell();
  // Skipping alone is not enough; the approval has to follow before the invoice is saved.
  await t.tap('skip');
  await t.approve('SKIPOTPMOBILE');
  expect(await saved()).toBe(1);
});

test('customers without a phone: refused, asked or approved', async () => {
  // With mode 1 the sale stops at a message, with 2 a yes is enough, and with 3 a supervisor has
  // to approve.
  const refused = await sell({ SkipModeForOTPMobileOperations: 1 }, null);
  expect([refused.t.message(), await refused.saved()]).toEqual(['emptyCustomerMobileNumber', 0]);
  const asked = await sell({ SkipModeForOTPMobileOperations: 2 }, null);
  await asked.t.tap('yes');
  expect(await asked.saved()).toBe(1);
  const approved = await sell({ SkipModeForOTPMobileOperations: 3 }, null);
  await approved.t.approve('SKIPOTPMOBILE');
  expect(await approved.saved()).toBe(1);
});
