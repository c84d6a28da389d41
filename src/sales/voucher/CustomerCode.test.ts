import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { tapAll } from './testScreen.ts';

/** A cash invoice that the customer has to confirm. */
async function sell(settings: Record<string, number> = {}, mobile: string | null = '+966 50 1') {
  const t = await startTestApp({ user: 'sami', settings: { RequireOTPForMobileOperations: 2, ...settings } });
  await t.visitCustomer();
  await t.app.data.transaction((tx) =>
    tx.executeSql('UPDATE bfrdCustomer SET CustomerMobile1 = ?', [mobile]),
  );
  await t.open('sales-invoice');
  await t.tap('item', 'Still water 600 ml');
  await tapAll(t, '1', 'ok', 'Next', 'Next', 'yes');
  return { t, saved: async () => (await t.rows('SELECT 1 FROM bfruInvoiceHeader')).length };
}

test('an invoice is saved once the customer has told the code that he was sent', async () => {
  const { t, saved } = await sell();
  expect(t.shown()).toContain('confirm 13.52 SAR');
  await t.type('verificationField', '9999');
  expect([t.shown().includes('Without a code'), await saved()]).toEqual([true, 0]);
  await t.type('verificationField', '1234');
  expect(await saved()).toBe(1);
});

test('a supervisor allows it without a code', async () => {
  const { t, saved } = await sell();
  await t.tap('skip');
  await t.approve('SKIPOTPMOBILE');
  expect(await saved()).toBe(1);
});

test('customers without a phone: refused, asked or approved', async () => {
  const refused = await sell({ SkipModeForOTPMobileOperations: 1 }, null);
  expect([refused.t.message(), await refused.saved()]).toEqual(['emptyCustomerMobileNumber', 0]);
  const asked = await sell({ SkipModeForOTPMobileOperations: 2 }, null);
  await asked.t.tap('yes');
  expect(await asked.saved()).toBe(1);
  const approved = await sell({ SkipModeForOTPMobileOperations: 3 }, null);
  await approved.t.approve('SKIPOTPMOBILE');
  expect(await approved.saved()).toBe(1);
});
