/** How texts fit into the boxes that the company's designers have drawn for them. */
import type { Box, Font, TextMark } from './Drawing.ts';

export type WidthOf = (text: string, font: Font) => number;

/** From one line to the next, in sizes of the letters. */
const LINE = 1.15;
/** Half the size can still be read on the paper of a small printer. */
const SIZES = Array.from({ length: 11 }, (_, step) => (20 - step) / 20);

/** More letters than any page has room for. */
const LONGEST = 10_000;

interface Word {
  text: string;
  width: number;
}

/**
 * A text stands on one line in the middle of its box. One that is too long is broken between words, then its letters become smaller, and
 * only what is still too long ends with "…". Numbers, dates and codes are never broken or cut: they become as small as they have to.
 */
export function fitText(
  whole: string,
  { x, y, width, height }: Box,
  { align, font, widthOf }: { align: TextMark['align']; font: Font; widthOf: WidthOf },
): TextMark[] {
  const text = whole.slice(0, LONGEST);
  const { lines, scale } = linesOf(text, { width, height }, font, widthOf);
  const size = font.size * scale;
  const anchor = { left: x, center: x + width / 2, right: x + width }[align];
  const isRightToLeft = beginsRightToLeft(text);
  return lines.map((line, index) => ({
    kind: 'text',
    text: line,
    x: anchor,
    y: y + height / 2 + (index - (lines.length - 1) / 2) * size * LINE,
    align,
    font: scale === 1 ? font : { ...font, size },
    isRightToLeft,
  }));
}

function linesOf(
  text: string,
  { width, height }: Pick<Box, 'width' | 'height'>,
  font: Font,
  widthOf: WidthOf,
): { lines: string[]; scale: number } {
  const isLine = !text.includes('\n') && (width <= 0 || widthOf(text, font) <= width);
  if (isLine) return { lines: [text], scale: 1 };

  const measured = (word: string): Word => ({ text: word, width: widthOf(word, font) });
  const paragraphs = text.split(/\r?\n/).map((paragraph) => wordsOf(paragraph).map(measured));
  const space = widthOf(' ', font);
  const widest = Math.max(...paragraphs.flat().map((word) => word.width));
  const broken = (scale: number): string[] =>
    paragraphs.flatMap((words) => breakLines(words, width / scale, space));
  const room = (scale: number): number => Math.max(1, Math.floor(height / (font.size * scale * LINE)));

  const fitting = SIZES.find((scale) => widest * scale <= width && broken(scale).length <= room(scale));
  if (fitting) return { lines: broken(fitting), scale: fitting };
  const scale = Math.min(SIZES.at(-1)!, width / widest);
  const lines = broken(scale);
  const seen = lines.slice(0, room(scale));
  if (seen.length < lines.length) seen.push(`${seen.pop()!.replace(/ [^ ]*$/, '')}…`);
  return { lines: seen, scale };
}

/** Digits stay together across a space, as in a phone number. */
const wordsOf = (text: string): string[] => text.match(/(?:\d (?=\d)|[^ ])+/g) ?? [''];

function breakLines(words: readonly Word[], width: number, space: number): string[] {
  const lines: string[] = [];
  let left = -1;
  for (const word of words) {
    left -= space + word.width;
    if (left >= 0) {
      lines.push(`${lines.pop()} ${word.text}`);
    } else {
      lines.push(word.text);
      left = width - word.width;
    }
  }
  return lines;
}

/** The first letter decides, as everywhere on the screen; digits and signs have no direction. */
const beginsRightToLeft = (text: string): boolean =>
  /^[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufeff]/.test(/\p{L}/u.exec(text)?.[0] ?? '');
