import { expect, test } from 'vitest';
import { type DrawnText, drawText, getWrapText } from './drawnText.ts';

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
    strokeText: (text: string, x: number, y: number) => drawn.push([`stroked ${text}`, x, y]),
  };
  return { context: context as unknown as CanvasRenderingContext2D, drawn };
}

const FIRST = 100 + 0.78 * 20;

test.each<
  [string, Partial<DrawnText>, isRtl: boolean, flipsText: boolean, lines: [string, number, number][]]
>([
  [
    'start',
    {},
    false,
    false,
    [
      ['abcd', 50, FIRST],
      ['ab', 50, FIRST + 20],
    ],
  ],
  [
    'end',
    { align: 'end' },
    false,
    false,
    [
      ['abcd', 10, FIRST],
      ['ab', 30, FIRST + 20],
    ],
  ],
  [
    'center',
    { align: 'center' },
    false,
    false,
    [
      ['abcd', 30, FIRST],
      ['ab', 40, FIRST + 20],
    ],
  ],
  [
    'start, right to left',
    {},
    true,
    false,
    [
      ['abcd', 90, FIRST],
      ['ab', 70, FIRST + 20],
    ],
  ],
  [
    'start, flipped: from the right edge',
    {},
    true,
    true,
    [
      ['abcd', 250, FIRST],
      ['ab', 250, FIRST + 20],
    ],
  ],
  [
    'center, flipped',
    { align: 'center' },
    true,
    true,
    [
      ['abcd', 270, FIRST],
      ['ab', 260, FIRST + 20],
    ],
  ],
  [
    'above its y',
    { baseline: 'bottom' },
    false,
    false,
    [
      ['abcd', 50, FIRST - 40],
      ['ab', 50, FIRST - 20],
    ],
  ],
  [
    'on its y',
    { baseline: 'alphabetic' },
    false,
    false,
    [
      ['abcd', 50, FIRST - 32],
      ['ab', 50, FIRST - 12],
    ],
  ],
  ['no colour', { fill: 'none' }, false, false, []],
  ['no text', { text: '' }, false, false, []],
])('lays out two lines: %s', (_, changes, isRtl, flipsText, lines) => {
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
  expect(drawn).toEqual(lines.map(([line, x, y]) => [line, x, expect.closeTo(y, 6)]));
});

test.each([
  ['one two three', 70, ['one two', 'three']],
  ['a  b', 70, ['a  b']],
  ['abcdefgh ij', 50, ['abcde', 'fgh', 'ij']],
  ['a\n\nb', undefined, ['a', '', 'b']],
])('breaks %j at %s', (text, width, lines) => {
  expect(getWrapText(fakeContext().context, text, width)).toEqual(lines);
});
