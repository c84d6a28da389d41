/*
 * These tests drive the account card through the running test app: they open the customer Old
 * Palace Grocery as a salesman, change rows in the database, wait and compare the text on the
 * screen. The first follows the card's figures through each case of its headline. The second taps
 * the keys around it and then rejects a fresh e-invoice.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';

test('the card leads with the credit that is left, and says what is overdue and since when', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer('Old Palace Grocery');
  // The wait belongs to the change: the expectations read the screen, which shows the new figures
  // only after home has read them again.
  const change = async (statement: string) => {
    await t.app.data.transaction((tx) => tx.executeSql(statement));
    await t.wait(60_000);
  };
  expect(t.shown()).toContain('Credit left 1,824.25 SAR Owes 3,175.75 of 5,000.00 SAR Open invoices 2');

  // Open orders use up credit without being owed yet: 5,000.00 - 3,175.75 - 500.00 leaves
  // 1,324.25, while "Owes" stays the same.
  await change('UPDATE bfrdCustomer SET OutstandingOrdersValue = 500');
  expect(t.shown()).toContain(
    'Credit left 1,324.25 SAR Owes 3,175.75 of 5,000.00 SAR Open orders 500.00 SAR',
  );

  // Due earlier on the same day counts as overdue, yet zero whole days have passed, hence "since
  // today" instead of a number.
  await change("UPDATE bfrdInvoiceAging SET InvoiceDueDate = '20260302000000000'");
  expect(t.shown()).toContain('Overdue 3,175.75 SAR since today');
  await change("UPDATE bfrdInvoiceAging SET InvoiceDueDate = '20260218120000000'");
  expect(t.shown()).toContain('Overdue 3,175.75 SAR for 12 days');

  // The limit falls below debt and orders together: 3,175.75 + 500.00 - 3,000.00 is 675.75, shown
  // as a positive amount.
  await change('UPDATE bfrdCustomer SET CustomerCreditLimit = 3000');
  expect(t.shown()).toContain('Over the credit limit 675.75 SAR');
  // A limit of zero means no credit at all, so the headline is the debt itself and the scale goes.
  await change('UPDATE bfrdCustomer SET CustomerCreditLimit = 0, OutstandingOrdersValue = 0');
  expect(t.shown()).toContain('Owes 3,175.75 SAR Overdue');
  await change('DELETE FROM bfrdInvoiceAging');
  expect(t.shown()).toContain('Owes nothing Last visit');
});

test('the figures of his card lead to what is behind them; a rejected e-invoice waits to be corrected', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer('Old Palace Grocery');
  // Closing the panel brings home back, without which the next key could not be tapped.
  const leadsTo = async (key: string, code: string) => {
    await t.tap(key);
    expect(t.app.core.activePanel!.panelCode).toContain(code);
    await t.run(() => t.app.core.removePanel());
  };
  await leadsTo('ShowOutstandingInvoices', 'sales-outstandinginvoice');
  await t.tap('Expand', 'Debts by age');
  await leadsTo('showcreditAgingDetails', 'sales-creditagingdetails');
  await t.tap('Expand', 'Monthly target');
  await leadsTo('ShowSalesTargetScreen', 'tolka-customersalestarget');

  await t.tap('Expand', 'Net sales this month');
  await t.tap('getData');
  expect(t.shown()).toMatch(/Net sales this month [\d,.]+ SAR Today Month Just now/);

  await t.open('sales-invoice');
  await t.tap('ok', 'Without a request');
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['2', 'ok', 'Next', 'Next', 'yes']) await t.tap(key);
  expect(t.shown()).toMatch(/Last invoice Today/);
  expect(t.shown()).not.toContain('Rejected');
  const [invoice] = await t.rows<{ type: number; number: string }>(
    'SELECT InvoiceType AS type, InvoiceNumber AS number FROM bfruInvoiceHeader',
  );
  // The voucher takes its type and number from the invoice saved just now, so that the rejection
  // concerns a document that exists.
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruZatcaVoucher: [
        {
          VoucherType: invoice!.type,
          VoucherNumber: invoice!.number,
          VoucherGuid: invoice!.number,
          ZatcaStatusID: 3,
          IsCompleted: 0,
        },
      ],
    }),
  );
  await t.wait(60_000);
  expect(t.shown()).toContain('Rejected e-invoices 1 To be corrected');
});
