import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';

test('the month is shown once the company has told it, grows with each sale, and no failure changes it', async () => {
  const t = await startTestApp({ user: 'sami' });
  expect(t.shown()).toContain('Net sales this month Refresh to see it');
  await t.tap('Expand', 'Net sales this month');
  t.isOnline = false;
  await t.tap('refreshSummary');
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  t.isOnline = true;
  await t.tap('refreshSummary');
  const net = () => Number(/this month ([\d,.]+) SAR/.exec(t.shown())![1]!.replace(',', ''));
  const told = net();
  expect(t.shown()).toMatch(/Just now \d+ invoices [\d,.]+ SAR \d+ returns? -[\d,.]+ SAR \d+ orders?/);

  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruInvoiceHeader: [
        {
          ...{
            InvoiceType: 5,
            InvoiceNumber: 'A1',
            InvoiceStatusID: 'A',
            InvoiceTotalVal: 300,
            InvoiceTaxVal: 0,
          },
          InvoiceFiscDate: '20260302000000000',
        },
      ],
    }),
  );
  await t.wait(60_000);
  expect(net()).toBeCloseTo(told + 300);
  await t.tap('TodaySales');
  expect(t.shown()).toMatch(/Net sales today 300.00 SAR .* 1 invoice 300.00 SAR/);
});
