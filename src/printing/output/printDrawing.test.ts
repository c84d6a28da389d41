import { expect, test } from 'vitest';
import { pagesOf } from '../../../sandbox/printer.ts';
import { startTestApp } from '../../../tests/app.ts';
import type { OwnerPrinter } from '../../data/tables/owner.ts';
import { TestInnerPrinter, TestPrinter } from '../../platform/device/standIns.ts';
import type { Drawing } from '../drawing/Drawing.ts';
import { printDrawing } from './printDrawing.ts';

const drawing: Drawing = {
  width: 384,
  height: 1000,
  pageStarts: [600],
  marks: [{ kind: 'bars', bars: [{ x: 8, y: 100, width: 8, height: 700 }] }],
};

async function printOn(PrinterClassName: string) {
  const bluetooth = new TestPrinter();
  const innerPrinter = new TestInnerPrinter();
  const documents: Blob[] = [];
  const print = async (document: Blob) => documents.push(document) > 0;
  const t = await startTestApp({ device: { bluetooth, innerPrinter, print } });
  const printer = { PrinterClassName, PrinterBTAddress: '001B350C4A77', PrinterDotPerInch: 203 };
  const printed = () => t.run(() => printDrawing(t.app, drawing, printer as OwnerPrinter));
  return { answer: (await printed()).answer, bluetooth, documents, innerPrinter, printed };
}

test('a printer on the belt puts out the pages of a paper', async () => {
  const { answer, bluetooth } = await printOn('EpsonEP2');
  expect(answer).toEqual({ ok: true });
  // Rows are 48 bytes long (384 / 8) and the bar fills byte 1, so it starts at 100 * 48 + 1. It
  // runs over the page start at 600 and ends before row 800, so its last row is 199 on the second
  // page.
  const inked = pagesOf(bluetooth.bytes).map(({ height, rows }) => [
    height,
    rows.indexOf(255),
    rows.lastIndexOf(255),
  ]);
  expect(inked).toEqual([
    [600, 100 * 48 + 1, 599 * 48 + 1],
    [400, 1, 199 * 48 + 1],
  ]);
});

test('a printer in the device gets pictures, and says what is wrong', async () => {
  const { answer, innerPrinter, printed } = await printOn('SunmiInnerPrinter');
  expect(answer).toEqual({ ok: true });
  // Pictures are not cut at page starts: 512 + 488 = 1000 rows, though a page begins at 600.
  expect(await Promise.all(innerPrinter.pictures.map((picture) => picture.text()))).toEqual([
    '384×512',
    '384×488',
  ]);
  innerPrinter.fault = 'Out of paper';
  expect((await printed()).answer).toEqual({ ok: false, message: 'Out of paper' });
});

test('any other printer gets a PDF file from the print dialog, and an unknown one nothing', async () => {
  const { answer, documents } = await printOn('NativePrinter');
  expect(answer).toEqual({ ok: true });
  expect(documents.map(({ type }) => type)).toEqual(['application/pdf']);
  expect((await printOn('DotMatrix9')).answer).toEqual({ ok: false, message: 'PrinterNotSupported' });
});
