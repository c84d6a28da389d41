/*
 * Turns a drawing of 2000 rows into dots and reads single columns back. It is painted in strips of
 * 512 rows, so the bar crosses three borders and the text lies right on one, at 1024.
 */
import '../../../tests/document.ts';
import { expect, test } from 'vitest';
import type { Drawing } from '../drawing/Drawing.ts';
import { rasterOf, widthOf } from './paint.ts';

test('a long paper becomes dots as a whole, wherever its marks stand', async () => {
  const font = { name: 'Arial', size: 20, isBold: true };
  const drawing: Drawing = {
    width: 30,
    height: 2000,
    pageStarts: [],
    marks: [
      { kind: 'bars', bars: [{ x: 3, y: 500, width: 2, height: 1100 }] },
      { kind: 'frame', x: 0, y: 1990, width: 30, height: 10, dashes: [] },
      { kind: 'text', text: 'x', x: 30, y: 1024, align: 'right', font, isRightToLeft: false },
    ],
  };
  const { rows } = await rasterOf(drawing);
  // 30 dots take 4 whole bytes a row, the leftmost in the highest bit: column 29 is bit 0x04 of
  // the fourth byte.
  const inked = (x: number) =>
    Array.from({ length: 2000 }, (_, y) => y).filter((y) => rows[y * 4 + (x >> 3)]! & (0x80 >> (x & 7)));
  const from = (start: number, end: number) => Array.from({ length: end - start }, (_, at) => start + at);
  expect(inked(3)).toEqual([...from(500, 1600), 1990, 1999]);
  expect(inked(5)).toEqual([1990, 1999]);
  // The frame has its right side on the last column, and the text ends there.
  expect(inked(29)).toEqual([...from(1019, 1029), ...from(1990, 2000)]);
  expect(inked(30 - widthOf('x', font))).toEqual([...from(1019, 1029), 1990, 1999]);
});
