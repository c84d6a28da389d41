/*
 * Drives the whole app as the salesman, by taps, by going offline and by letting time pass, and
 * checks the text that the home page shows. The first test follows the month from unknown to told,
 * through a failed request, a new invoice and the next day. The second hides the month and watches
 * what is left of the block, first for the salesman and then at a customer.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';
import type { SmartKpi } from '../../../data/tables/dashboard.ts';

test('the month is shown once the company has told it, grows with each sale, and no failure changes it', async () => {
  const t = await startTestApp({ user: 'sami' });
  expect(t.shown()).toContain('Net sales this month Refresh to see it');
  await t.tap('Expand', 'Net sales this month');
  // The request fails before any month was told, so the message has to be dismissed before the
  // same key can be tried online.
  t.isOnline = false;
  await t.tap('refreshSummary');
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  t.isOnline = true;
  await t.tap('refreshSummary');
  // Reads the page anew at each call, so `told` keeps the old figure while later calls see the new
  // one. 1,234.50 becomes 1234.5.
  const net = () => Number(/this month ([\d,.]+) SAR/.exec(t.shown())![1]!.replace(',', ''));
  const told = net();
  expect(t.shown()).toMatch(/Just now \d+ invoices [\d,.]+ SAR \d+ returns? -[\d,.]+ SAR \d+ orders?/);

  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruInvoiceHeader: [
        {
          InvoiceType: 5,
          InvoiceNumber: 'A1',
          InvoiceStatusID: 'A',
          InvoiceTotalVal: 300,
          InvoiceTaxVal: 0,
          InvoiceFiscDate: '20260302000000000',
        },
      ],
    }),
  );
  // Nothing was tapped after the invoice was written, so the passing minute alone has to bring the
  // new sum to the page.
  await t.wait(60_000);
  expect(net()).toBeCloseTo(told + 300);
  await t.tap('TodaySales');
  expect(t.shown()).toMatch(/Net sales today 300.00 SAR .* 1 invoice 300.00 SAR/);

  // The block goes back to the month and is closed, because the age of the figure stands in the
  // closed line. On the day it was told there is no age between the sum and the next block.
  await t.tap('MTDSales');
  await t.tap('Expand', 'Net sales this month');
  expect(t.shown()).toMatch(/this month [\d,.]+ SAR Visited/);
  await t.wait(24 * 3_600_000);
  expect(t.shown()).toMatch(/this month [\d,.]+ SAR Yesterday 8:\d\d AM Visited/);
});

test('where the company hides the month, the day stays: his own always, and that of a customer who has bought', async () => {
  const t = await startTestApp({ user: 'sami' });
  // The mock ignores which indicator is asked for, so all of them are hidden and the monthly
  // target goes too.
  vi.spyOn(t.app.tolka, 'getSmartKpiDetails').mockReturnValue({ IsHidden: 1 } as SmartKpi);
  await t.wait(60_000);
  expect(t.shown()).toContain('Net sales today');
  expect(t.shown()).not.toContain('Monthly target');
  await t.tap('Expand', 'Net sales today');
  expect(t.shown()).toContain('0.00 SAR Nothing yet Goods');

  await t.visitCustomer();
  expect(t.shown()).not.toContain('Net sales');
  // The invoice must carry the visited customer's number, or it would not count among his
  // documents and the block would stay away.
  const CustomerID = t.app.core.getIntSetting('VisitCustomerID', 0);
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruInvoiceHeader: [
        {
          InvoiceType: 5,
          InvoiceNumber: 'A1',
          InvoiceStatusID: 'A',
          CustomerID,
          InvoiceTotalVal: 300,
          InvoiceTaxVal: 0,
          InvoiceFiscDate: '20260302000000000',
        },
      ],
    }),
  );
  await t.wait(60_000);
  expect(t.shown()).toContain('Net sales today 300.00 SAR');
});
