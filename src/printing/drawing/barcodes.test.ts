/*
 * Draws barcodes with `getBarcode` and reads them back, rather than comparing them with stored
 * pictures. The bars are painted into an image in memory, which ZXing decodes. Kinds that this
 * reader does not know become strings of modules and are decoded by hand. The other tests measure
 * sizes and positions, or expect no marks for texts that cannot be encoded. The reader has to be
 * prepared before `read` is first called.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader';
import { type ErrorLevel, getBarcode } from './barcodes.ts';
import type { Box, Mark } from './Drawing.ts';

/**
 * The path is relative, so the tests have to run from the folder that holds `node_modules`.
 */
const program = readFileSync('node_modules/zxing-wasm/dist/reader/zxing_reader.wasm');
prepareZXingModule({ overrides: { wasmBinary: program.buffer as ArrayBuffer } });

const paper = { width: 576, bottom: 400 };
const drawn = (Symbology: string, text: string, box: Box, ecLevel: ErrorLevel = 'H') =>
  getBarcode({ Symbology, text, ecLevel }, box, paper);
const barsOf = (marks: Mark[]) => marks.flatMap((mark) => (mark.kind === 'bars' ? mark.bars : []));

/** What a scanner reads on the printed paper. */
async function read(marks: Mark[]): Promise<string[]> {
  // Leaves 20 white dots on each side, since scanners need a quiet zone round a code.
  const [width, height] = [paper.width + 40, paper.bottom + 40];
  const data = new Uint8ClampedArray(width * height * 4).fill(255);
  const dots = new Uint32Array(data.buffer);
  for (const bar of barsOf(marks))
    for (let row = 0; row < bar.height; row++) {
      // A bar at (10, 10) starts at index 30 * 616 + 30 = 18510. Nothing is clipped: a bar past
      // the right edge would go on in the next row.
      const start = (bar.y + row + 20) * width + bar.x + 20;
      dots.fill(0xff000000, start, start + bar.width);
    }
  const codes = await readBarcodes({ data, width, height, colorSpace: 'srgb' } as ImageData);
  return codes.map(({ format, text }) => `${format} ${text}`);
}

const invoice = 'AQ9CdWpyYWggVHJhZGluZw'.padEnd(300, 'Qx7/');

// `EAN-13` with a hyphen is no known kind and falls back to CODE128, while an EAN13 of twelve
// digits gets its check digit 7. A UPC is read as an EAN13 with a 0 in front.
test.each<[string, string, Partial<Box>, string]>([
  ['QRCODE', invoice, {}, `QRCode ${invoice}`],
  ['qrcode', 'مياه معدنية', { width: 100 }, 'QRCode مياه معدنية'],
  ['QRCODE', invoice, { width: 60, height: 60 }, `QRCode ${invoice}`], // smaller than it can be
  ['PDF417', invoice, { width: 10 }, `PDF417 ${invoice}`],
  ['DATAMATRIX', 'INV-12', {}, 'DataMatrix INV-12'],
  ['CODE128', 'INV-2027/000123', {}, 'Code128 INV-2027/000123'],
  ['code39', 'inv 12', {}, 'Code39 INV 12'],
  ['EAN13', '628100700001', {}, 'EAN13 6281007000017'],
  ['EAN-13', '6281007000017', {}, 'Code128 6281007000017'],
  ['EAN8', '96385074', {}, 'EAN8 96385074'],
  ['UPC', '012345678905', {}, 'EAN13 0012345678905'],
  ['UPCE', '123456', {}, 'UPCE 0012345000065'],
  ['ITF14', '1234567890123', {}, 'ITF 12345678901231'],
  ['ITF', '12345678', {}, 'ITF 12345678'],
  ['codabar', '123-45', {}, 'Codabar A123-45A'],
  ['CODE128', 'A very long number of an invoice', {}, 'Code128 A very long number of an invoice'],
])('%s of %.20s can be read', async (symbology, text, box, code) => {
  const marks = drawn(symbology, text, { x: 10, y: 10, width: 250, height: 250, ...box });
  expect(await read(marks)).toEqual([code]);
});

/** Which modules are dark, in bars of two dots each. */
const modules = (marks: Mark[]): string => {
  // A bar of 4 dots and a gap of 2 give `110`. The last bar has no neighbour, so no zeros follow
  // it.
  const bars = barsOf(marks);
  return bars
    .map(
      ({ x, width }, index) =>
        '1'.repeat(width / 2) + '0'.repeat(((bars[index + 1]?.x ?? x + width) - x - width) / 2),
    )
    .join('');
};

test('codes that the reader of this test does not know are right as well', () => {
  const box = { x: 0, y: 0, width: 2, height: 60 };
  /** Each bit of a digit is 100 or 110, between a start and an end. */
  const msi = (text: string, symbology: string) =>
    modules(drawn(symbology, text, box))
      .replace(/^110(.*)1001$/, '$1')
      .replaceAll('100', '0')
      .replaceAll('110', '1')
      .replace(/.{4}/g, (bits) => String(Number.parseInt(bits, 2)));
  expect(['MSI', 'MSI10', 'MSI11', 'MSI1010', 'MSI1110'].map((kind) => msi('1234567', kind))).toEqual([
    '1234567',
    '12345674',
    '12345674',
    '123456741',
    '123456741',
  ]);
  // Narrow bars count 1 and wide ones 2, and the value doubles before each: 1, 3, 8, 18, 37, 76,
  // 153, 307, 616, 1234.
  const bars = modules(drawn('pharmacode', '1234', box)).split('00');
  expect(bars.reduce((value, bar) => value * 2 + (bar === '1' ? 1 : 2), 0)).toBe(1234);
});

test('square codes fill their box with whole dots', () => {
  const size = (ecLevel: 'H' | 'M') => {
    const bars = barsOf(drawn('QRCODE', invoice, { x: 100, y: 0, width: 250, height: 250 }, ecLevel));
    const left = Math.min(...bars.map(({ x }) => x));
    return [left - 100, Math.max(...bars.map(({ x, width }) => x + width)) - left];
  };
  // H takes 89 modules a side, so 2 dots each, and (250 - 178) / 2 = 36 stay free on the left. M
  // takes 69, so 3 dots each, and 21.5 is rounded down.
  expect([size('H'), size('M')]).toEqual([
    [36, 89 * 2],
    [21, 69 * 3],
  ]);
});

test.each([600, 2500])(
  'a code of %i letters is read all the same, by modules as large as can be',
  async (length) => {
    const text = invoice.padEnd(length, 'kL3+');
    const marks = drawn('QRCODE', text, { x: 0, y: 0, width: 250, height: 250 });
    expect(await read(marks)).toEqual([`QRCode ${text}`]);
    // Only level L has room for 2500 letters, and its modules then get a single dot.
    expect(barsOf(marks)[0]!.height).toBe(length < 1000 ? 2 : 1);
  },
);

test('the text stands under the bars, and in their band', () => {
  const lowBand = { ...paper, bottom: 60 };
  const under = (height: number) =>
    getBarcode(
      { Symbology: 'CODE128', text: '12', ecLevel: 'H' },
      { x: 0, y: 0, width: 2, height },
      lowBand,
    ).map((mark) =>
      mark.kind === 'text' ? [mark.text, mark.x, mark.y] : mark.kind === 'bars' && mark.bars[0]!.height,
    );
  // The band leaves 60 - 24 = 36 dots for bars: 30 stay as they are, 60 are cut to 36. The text's
  // middle lies 12 below them.
  expect(under(30)).toEqual([30, ['12', 46, 42]]);
  expect(under(60)).toEqual([36, ['12', 46, 48]]);
});

test.each([
  ['EAN13', 'letters'],
  ['EAN8', '1'],
  ['pharmacode', '999999999'],
  ['QRCODE', 'x'.repeat(5000)],
  ['PDF417', 'x'.repeat(5000)],
  ['CODE39', 'مياه'],
])('a %s draws nothing of %.20s', (symbology, text) => {
  expect(drawn(symbology, text, { x: 0, y: 0, width: 99, height: 99 })).toEqual([]);
});
