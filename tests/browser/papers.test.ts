import { readFile } from 'node:fs/promises';
import { expect, test } from 'vitest';
import { openBrowser } from './browser.ts';

test('a paper is seen, comes out of the printer, and goes out as a PDF file without a network', async () => {
  const t = await openBrowser({ hasPrinter: true });
  await t.firstDownload();
  await t.signIn();
  await t.installed();
  await t.run((app) => {
    app.core.setSetting('PrinterID', 2);
    const header = { InvoiceTypeLan1: 'Cash invoice', InvoiceNumber: 'INV00007', InvoiceNetValue: 12.5 };
    const printData = { InvoiceHeader: [header], InvoiceDetail: [{ ItemNameLan1: 'مياه 600 مل' }] };
    void app.core.addPanel('core-print', { LayoutDocID: 1, printData, VouNumber: 'INV00007' });
  });
  await t.isAccessible();
  await t.tap('print');
  await t.sees('Printed');
  const records = await t.company.records;
  expect(records.files()).toEqual([expect.stringMatching(/^paper-/)]);
  const picture = records.file(records.files()[0]!)!;
  // A blank one would be packed into almost nothing.
  expect(picture.length).toBeGreaterThan(3000);

  await t.offline();
  const download = t.page.waitForEvent('download');
  await t.tap('attachment');
  const file = await download;
  expect(file.suggestedFilename()).toBe('INV00007.pdf');
  expect((await readFile(await file.path())).subarray(0, 5).toString()).toBe('%PDF-');
});
