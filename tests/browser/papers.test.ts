/*
 * Opens a made-up invoice as a printable panel and follows it out of the app: through a printer,
 * as a PDF download while offline, and through the browser's share function. Both tests sign in
 * first and then put up the same panel with showPaper, which runs in the page. The results are
 * read from the picture in the company's records, from the downloaded file and from the page
 * title.
 */
import { readFile } from 'node:fs/promises';
import { expect, test } from 'vitest';
import type { App } from '../../src/app.ts';
import { openBrowser } from './browser.ts';

/** Any paper. */
const showPaper = (app: App): void => {
  const header = { InvoiceTypeLan1: 'Cash invoice', InvoiceNumber: 'INV00007', InvoiceNetValue: 12.5 };
  const printData = { InvoiceHeader: [header], InvoiceDetail: [{ ItemNameLan1: 'مياه 600 مل' }] };
  void app.core.addPanel('core-print', { LayoutDocID: 1, printData, VouNumber: 'INV00007' });
};

test('a paper is seen, comes out of the printer, and goes out as a PDF file without a network', async () => {
  const t = await openBrowser({ hasPrinter: true });
  await t.firstDownload();
  await t.signIn();
  await t.installed();
  await t.run((app) => app.core.setSetting('PrinterID', 2));
  await t.run(showPaper);
  await t.isAccessible();
  await t.tap('print');
  await t.sees('Printed');
  const records = await t.company.records;
  expect(records.files()).toEqual([expect.stringMatching(/^paper-/)]);
  const picture = records.file(records.files()[0]!)!;
  // A blank one would be packed into almost nothing.
  expect(picture.length).toBeGreaterThan(3000);

  await t.offline();
  // Listening begins before the tap, because a download that starts earlier than the wait would be
  // missed.
  const download = t.page.waitForEvent('download');
  await t.tap('attachment');
  const file = await download;
  expect(file.suggestedFilename()).toBe('INV00007.pdf');
  expect((await readFile(await file.path())).subarray(0, 5).toString()).toBe('%PDF-');
});

test.each([
  ['shows no documents inside a page', false],
  ['never says that it has shown one', true],
])('where a browser %s, another app prints the paper', async (_, pdfViewerEnabled) => {
  const t = await openBrowser();
  await t.context.addInitScript((hasViewer) => {
    // Frames take no listeners here, so code that waits for a frame to report its load hears
    // nothing.
    HTMLIFrameElement.prototype.addEventListener = () => {};
    // As browsers count it. What a test runs in the page would pass for a tap as well.
    let tapped = Number.NEGATIVE_INFINITY;
    // The capture phase notes the tap before a handler on the clicked element runs, so sharing
    // straight from that handler counts as tapped.
    addEventListener('click', ({ timeStamp }) => (tapped = timeStamp), true);
    const userActivation = {
      get isActive() {
        return performance.now() - tapped < 5000;
      },
    };
    const share = async ({ files }: { files: File[] }) => {
      // The title is the only trace of a share. One that comes 5000 ms or more after the last tap
      // leaves it alone, and the final wait fails.
      if (userActivation.isActive) document.title = files[0]!.name;
    };
    const abilities = { pdfViewerEnabled: hasViewer, userActivation, canShare: () => true, share };
    // These are read-only on navigator, so plain assignment would not replace them.
    for (const [name, value] of Object.entries(abilities)) Object.defineProperty(navigator, name, { value });
  }, pdfViewerEnabled);
  // Init scripts run when a page loads, so the page that is already open needs a reload.
  await t.page.reload();
  await t.firstDownload();
  await t.signIn();
  await t.run(showPaper);
  await t.tap('print');
  // The tap was too long ago.
  if (pdfViewerEnabled) await t.tap('yes');
  await t.page.waitForFunction(() => document.title === 'print.pdf');
});
