import { expect, test } from 'vitest';
import { startTestApp, type TestApp, type TestAppOptions } from '../../../tests/app.ts';

async function start(settings: TestAppOptions['settings'] = {}) {
  const t = await startTestApp({ user: 'sami', settings });
  await t.visitCustomer();
  return t;
}
const tapAll = async (t: TestApp, ...keys: string[]) => {
  for (const key of keys) await t.tap(key);
};
/** For 69.00 in cash. Answers its number. */
async function sell(t: TestApp): Promise<string> {
  await t.open('sales-invoice');
  await t.enter('Dispenser cleaning', 1);
  await tapAll(t, 'Next', 'Next', 'yes');
  const rows = await t.rows<{ n: string }>(
    'SELECT InvoiceNumber AS n FROM bfruInvoiceHeader ORDER BY Id DESC',
  );
  return rows[0]!.n;
}
/** In the salesman's hand, on the customer's account, and what of his cash invoices is not paid. */
const books = async (t: TestApp) =>
  (
    await t.rows(
      `SELECT (SELECT TOTAL(TotalCashValue) FROM bfrdRemainingCashSettlement) AS held,
        (SELECT CustomerBalance FROM bfrdCustomer WHERE CustomerID = ?) AS owed,
        (SELECT TOTAL(OwnerUnpaidInvoicesValue) FROM bfrdOwner) AS unpaid`,
      t.app.core.getIntSetting('VisitCustomerID', 0),
    )
  )[0] as { held: number; owed: number; unpaid: number };

test('a payment is delayed with an approval, and the next one only when that is paid', async () => {
  const t = await start();
  const first = await sell(t);
  const second = await sell(t);
  const before = await books(t);
  await t.open('sales-cashpaymentmanagement');
  await t.tap('MarkasUnpaid', first);
  await t.tap('yes');
  await t.approve('ALLOWDELCSHINV');
  const delayed = { held: before.held - 69, owed: before.owed + 69, unpaid: 69 };
  expect(await books(t)).toEqual(delayed);
  await t.run(() => t.app.sync.fullSync());
  expect(await books(t)).toEqual(delayed);

  await t.tap('MarkasUnpaid', second);
  expect(t.message()).toBe('ExceedMaxUnpaidPaymentsValue');
  await tapAll(t, 'ok', 'UnPaid');
  await t.tap('MarkasPaid', first);
  await t.tap('PaymentType', 'Bank card');
  await tapAll(t, 'Value', '4', '0', 'ok', 'Number', '7', 'ok', 'BankAccountID');
  await t.pick('Desert Bank 0417');
  await t.tap('OK');
  expect(t.shown()).toMatch(/Cash\s*29.00/);
  await tapAll(t, 'Confirm', 'yes');
  const paid = { held: before.held - 40, owed: before.owed, unpaid: 0 };
  expect(await books(t)).toEqual(paid);
  await t.run(() => t.app.sync.fullSync());
  expect(await books(t)).toEqual(paid);
  await t.tap('Paid');
  await t.tap('MarkasUnpaid', second);
  expect(t.message()).toBe('MarkInvoiceAsUnpaid');
});
