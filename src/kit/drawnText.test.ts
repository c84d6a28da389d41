/*
 * Checks where drawText puts each line and how getWrapText breaks a text, using a context that
 * records calls instead of painting. Fixed character and line sizes turn the expected positions
 * into plain arithmetic. Every case gets a fresh context, so no recorded call carries over.
 */
import { expect, test } from 'vitest';
import { type DrawnText, drawText, getWrapText, type Surface } from './drawnText.ts';

/** Every character is 10 wide, every line 20 high. */
function fakeContext() {
  const drawn: [text: string, x: number, y: number][] = [];
  const context = {
    measureText: (text: string) => ({
      width: text.length * 10,
      fontBoundingBoxAscent: 15,
      fontBoundingBoxDescent: 5,
    }),
    fillText: (...call: [string, number, number]) => drawn.push(call),
    // Strokes go into the same list as fills, so an unexpected one fails the comparison too.
    strokeText: (text: string, x: number, y: number) => drawn.push([`stroked ${text}`, x, y]),
  };
  return { context: context as unknown as CanvasRenderingContext2D, drawn };
}

type Layout = Partial<DrawnText & Pick<Surface, 'isRtl' | 'flipsText'>>;

// The lines are 40 and 20 wide, so the second has 20 to spare. Flipped, x becomes 300 - 50 = 250;
// centred there, the first line stands at 250 - 20 + 40 = 270 and the second, by half its spare
// room, at 260.
test.each<[string, Layout, x: [number, number], top: number]>([
  ['start', {}, [50, 50], 100],
  ['end', { align: 'end' }, [10, 30], 100],
  ['center', { align: 'center' }, [30, 40], 100],
  ['start, right to left', { isRtl: true }, [90, 70], 100],
  ['start, flipped: from the right edge', { isRtl: true, flipsText: true }, [250, 250], 100],
  ['center, flipped', { align: 'center', isRtl: true, flipsText: true }, [270, 260], 100],
  ['above its y', { baseline: 'bottom' }, [50, 50], 60],
  ['on its y', { baseline: 'alphabetic' }, [50, 50], 68],
])('lays out two lines: %s', (_, { isRtl = false, flipsText = false, ...changes }, x, top) => {
  const { context, drawn } = fakeContext();
  const text: DrawnText = {
    text: 'abcd\nab',
    x: 50,
    y: 100,
    font: '16px Arial',
    baseline: 'top',
    ...changes,
  };
  drawText({ context, width: 300, isRtl, flipsText }, text);
  const baseline = top + 0.78 * 20;
  expect(drawn).toEqual([
    ['abcd', x[0], expect.closeTo(baseline, 6)],
    ['ab', x[1], expect.closeTo(baseline + 20, 6)],
  ]);
});

// Without a stroke by default, a fill of none leaves nothing to paint; an empty text returns
// before it is measured.
test.each([{ fill: 'none' }, { text: '' }])('draws nothing for %j', (changes) => {
  const { context, drawn } = fakeContext();
  const surface = { context, width: 300, isRtl: false, flipsText: false };
  drawText(surface, { text: 'abcd', x: 50, y: 100, font: '16px Arial', ...changes });
  expect(drawn).toEqual([]);
});

// A line exactly as wide as the limit still fits: seven characters at 70. At 50, "fgh ij" would
// need 60, so "ij" starts a new line.
test.each([
  ['one two three', 70, ['one two', 'three']],
  ['a  b', 70, ['a  b']],
  ['abcdefgh ij', 50, ['abcde', 'fgh', 'ij']],
  ['a\n\nb', undefined, ['a', '', 'b']],
])('breaks %j at %s', (text, width, lines) => {
  expect(getWrapText(fakeContext().context, text, width)).toEqual(lines);
});
