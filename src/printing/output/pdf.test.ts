/*
 * Checks how a line is split into parts for writing, and which page sizes a finished PDF has. The
 * sizes are read from the bytes of the file itself, so they cover the whole way through `makePdf`.
 */
import '../../../tests/document.ts';
import { expect, test } from 'vitest';
import type { Mark } from '../drawing/Drawing.ts';
import { makePdf, partsOf } from './pdf.ts';

// Parts run from left to right as seen: read from the right, "12 – 34" has 34 first.
test.each([
  ['رقم INV-7 (نقدي)', true, ['(يدقن) ', 'INV-7', ' مقر']],
  ['Total المجموع 12.5', false, ['Total ', '12.5', ' عومجملا']],
  ['12 – 34', true, ['34', ' – ', '12']],
  ['5% (١٢٣٫٥)', true, ['(', '١٢٣٫٥', ') ', '5%']],
])('"%s" stands in the order in which it is read', (text, isRightToLeft, parts) => {
  // The font turns Arabic letters round by itself: here they stand as they are seen.
  const seen = partsOf(text, isRightToLeft).map((part) =>
    /[\u0600-\u06ff]/.test(part) ? [...part].reverse().join('') : part,
  );
  expect(seen).toEqual(parts);
});

const font = { name: 'Arial', size: 20, isBold: false };
const line = (text: string, y: number): Mark => ({
  kind: 'text',
  text,
  x: 10,
  y,
  align: 'left',
  font,
  isRightToLeft: false,
});

// At 1169 high, a single page narrower than 584.5 counts as a receipt and keeps its 700. A wider
// one, or one of several, grows to 1169.
test.each([
  [400, [], 0, '400×700'],
  [400, [], 1169, '400×700'],
  [827, [], 1169, '827×1169'],
  [400, [500], 0, '400×500 400×200'],
  [400, [500], 1169, '400×1169 400×1169'],
])('a paper %i wide with pages from %j on, %i high, has %s', async (width, pageStarts, pageHeight, sizes) => {
  // This picture cannot be decoded, and the marks after it must still be written.
  const damaged: Mark = { kind: 'picture', png: 'AAAA', x: 0, y: 0, width: 50, height: 50 };
  const marks = [damaged, line('Invoice', 20), line('', 60), line('فاتورة', 600)];
  const file = await makePdf({ width, height: 700, pageStarts, marks }, pageHeight);
  const pages = [...(await file.text()).matchAll(/\/MediaBox \[0 0 ([\d.]+) ([\d.]+)\]/g)];
  const size = ([, ...points]: string[]) => points.map((one) => Math.round(Number(one) / 0.72)).join('×');
  expect(pages.map(size).join(' ')).toBe(sizes);
  // Only the letters that are used travel with it.
  expect(file.size).toBeLessThan(20_000);
});
