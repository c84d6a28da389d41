/** A video of a barcode, for the camera of a browser. */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { onTestFinished } from 'vitest';

const WIDTH = 640;
const HEIGHT = 480;
const BAR = 6;

/**
 * The bars of a digit in the left half, with the digit itself as index; "1" is dark.
 */
const LEFT = [
  '0001101',
  '0011001',
  '0010011',
  '0111101',
  '0100011',
  '0110001',
  '0101111',
  '0111011',
  '0110111',
  '0001011',
];
/**
 * Digits of the right half have dark and light exchanged: "0001101" becomes "1110010".
 */
const inverted = (bars: string): string => bars.replace(/./g, (bar) => (bar === '0' ? '1' : '0'));

/** Of eight digits; the last one checks the others. Answers the name of the file. */
export function barcodeVideo(code: string): string {
  const digits = [...code].map((digit) => LEFT[Number(digit)]!);
  const bars = ['101', ...digits.slice(0, 4), '01010', ...digits.slice(4).map(inverted), '101'].join('');
  const line = Buffer.alloc(WIDTH, 235);
  // Eight digits give 3 + 28 + 5 + 28 + 3 = 67 bars, 402 pixels wide, so 119 bright pixels stay
  // free on either side.
  const start = (WIDTH - bars.length * BAR) / 2;
  [...bars].forEach((bar, index) => {
    if (bar === '1') line.fill(16, start + index * BAR, start + (index + 1) * BAR);
  });
  const brightness = Buffer.concat(Array.from({ length: HEIGHT }, () => line));
  // Two colour planes with a quarter of the pixels each; 128 throughout leaves the picture grey.
  const colours = Buffer.alloc((WIDTH * HEIGHT) / 2, 128);
  const head = `YUV4MPEG2 W${WIDTH} H${HEIGHT} F10:1 Ip A1:1 C420jpeg\n`;
  const picture = [Buffer.from('FRAME\n'), brightness, colours];
  const folder = mkdtempSync(join(tmpdir(), 'barcode-'));
  // Works only inside a running test, and the file is gone when that ends.
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, `${code}.y4m`);
  writeFileSync(file, Buffer.concat([Buffer.from(head), ...picture, ...picture]));
  return file;
}
