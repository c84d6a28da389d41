/** What small printers make of the bytes that they get: the picture on their paper, whatever language they speak. */
import { crc32, deflateSync } from 'node:zlib';

/** A picture in black and white: its rows in whole bytes, the leftmost dot in the highest bit, and 1 is black. */
export interface Printed {
  width: number;
  height: number;
  rows: Uint8Array;
}

/** By the bytes with which a print begins. */
const LANGUAGES: readonly [start: string, read: (bytes: Uint8Array) => Printed[]][] = [
  ['! 0 200 200 ', readLabel],
  ['0x1B 86 ', readHexadecimal],
  ['\x1bB', readRuns],
  ['\x1bv', readBlocks],
  ['\x1bA', readBands],
  ['\x1b3', readBands],
];

/** The pages of a print. A printer that gets anything else prints nothing. */
export function pagesOf(bytes: Uint8Array): Printed[] {
  const start = String.fromCharCode(...bytes.subarray(0, 16));
  return LANGUAGES.find(([known]) => start.startsWith(known))?.[1](bytes) ?? [];
}

const textOf = (bytes: Uint8Array): string => Buffer.from(bytes).toString('latin1');

const pageOf = (length: number, bytes: ArrayLike<number>): Printed => ({
  width: length * 8,
  height: length ? bytes.length / length : 0,
  rows: Uint8Array.from(bytes),
});

function readLabel(bytes: Uint8Array): Printed[] {
  const [start, length, height] = /^! .*\nCG (\d+) (\d+) 0 0 /.exec(textOf(bytes))!;
  const end = start.length + Number(length) * Number(height);
  if (textOf(bytes.subarray(end)) !== '\nPRINT\n') throw new Error('The label does not end');
  return [pageOf(Number(length), bytes.subarray(start.length, end))];
}

/** Nothing stands between the length of a row and the first row: only one length fits to the rest. */
function readHexadecimal(bytes: Uint8Array): Printed[] {
  const [, height, rest] = /^0x1B 86 (\d+) (.*)$/.exec(textOf(bytes))!;
  const digits = [1, 2, 3].find(
    (count) => Number(rest!.slice(0, count)) * Number(height) * 2 === rest!.length - count,
  )!;
  return [pageOf(Number(rest!.slice(0, digits)), Buffer.from(rest!.slice(digits), 'hex'))];
}

function readRuns(bytes: Uint8Array): Printed[] {
  const rows: number[] = [];
  for (let at = 2; bytes[at] === 71; ) {
    at++;
    for (const end = rows.length + 104; rows.length < end; at += 2)
      for (let count = bytes[at + 1]!; count > 0; count--) rows.push(bytes[at]!);
  }
  return [pageOf(104, rows)];
}

function readBlocks(bytes: Uint8Array): Printed[] {
  const rows: number[] = [];
  for (let at = 0; at < bytes.length; ) {
    const end = rows.length + bytes[at + 2]! * bytes[at + 3]!;
    at += 4;
    while (rows.length < end) {
      const count = bytes[at++]!;
      if (count < 128) for (const last = at + count; at <= last; ) rows.push(bytes[at++]!);
      else {
        for (let left = 257 - count; left > 0; left--) rows.push(bytes[at]!);
        at++;
      }
    }
  }
  return [pageOf(72, rows)];
}

function readBands(bytes: Uint8Array): Printed[] {
  const pages: Printed[] = [];
  /** Each column of a band as its dots from the top. */
  let bands: { dots: number; columns: Uint8Array }[] = [];
  for (let at = 3; at < bytes.length; ) {
    if (bytes[at] === 27 && bytes[at + 1] === 42) {
      const dots = bytes[at + 2]! > 6 ? 24 : 8;
      const length = (bytes[at + 3]! + bytes[at + 4]! * 256) * (dots / 8);
      bands.push({ dots, columns: bytes.subarray(at + 5, at + 5 + length) });
      at += 5 + length;
    } else if (bytes[at] === 10 || bytes[at] === 13) at++;
    else if (bytes[at] === 12) {
      pages.push(turned(bands));
      bands = [];
      at++;
    } else throw new Error(`No printer knows the command ${bytes[at]}`);
  }
  return pages;
}

function turned(bands: { dots: number; columns: Uint8Array }[]): Printed {
  const length = Math.ceil(Math.max(0, ...bands.map(({ columns, dots }) => columns.length / (dots / 8))) / 8);
  const rows: number[] = [];
  for (const { columns, dots } of bands) {
    const band = new Uint8Array(length * dots);
    const height = dots / 8;
    columns.forEach((byte, at) => {
      const column = Math.floor(at / height);
      for (let dot = 0; dot < 8; dot++)
        if (byte & (0x80 >> dot))
          band[((at % height) * 8 + dot) * length + (column >> 3)]! |= 0x80 >> (column & 7);
    });
    rows.push(...band);
  }
  return pageOf(length, rows);
}

/** The picture as a PNG file. */
export function pngOf({ width, height, rows }: Printed): Buffer<ArrayBuffer> {
  const length = Math.ceil(width / 8);
  // Each row begins with how it is written, and white is 1.
  const lines = Buffer.alloc((length + 1) * height);
  for (let row = 0; row < height; row++)
    for (let at = 0; at < length; at++) lines[row * (length + 1) + at + 1] = ~rows[row * length + at]!;
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  header[8] = 1;
  const chunk = (name: string, content: Buffer) => {
    const body = Buffer.concat([Buffer.from(name), content]);
    const [size, check] = [Buffer.alloc(4), Buffer.alloc(4)];
    size.writeUInt32BE(content.length);
    check.writeUInt32BE(crc32(body));
    return Buffer.concat([size, body, check]);
  };
  const start = Buffer.from([137, 80, 78, 71, 13, 10, 26, 10]);
  const end = chunk('IEND', Buffer.alloc(0));
  return Buffer.concat([start, chunk('IHDR', header), chunk('IDAT', deflateSync(lines)), end]);
}
