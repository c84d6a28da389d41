/**
 * The printers that companies use, by the names of their classes. Each takes the picture of a paper as bytes of its own, and each function
 * here speaks the language of one.
 */

/** A picture in black and white. */
export interface Raster {
  width: number;
  height: number;
  /** Row by row, in whole bytes. The leftmost dot of a byte is its highest bit, and 1 is black. */
  rows: Uint8Array;
}

export interface PrinterOptions {
  /** Where the pages after the first begin. */
  pageStarts: readonly number[];
  /** As the company has set up the printer: `epson` reads more from it than its name says. */
  dotsPerInch: number;
}

export const printers: Readonly<Record<string, (raster: Raster, options: PrinterOptions) => Uint8Array>> = {
  BP42: runsOfRows,
  EpsonEP2: (raster, options) => bitImage(raster, options, epson(options.dotsPerInch)),
  EpsonEP2_HighResolution: (raster, options) => bitImage(raster, options, epson(240)),
  EpsonEP2_LowResolution: (raster, options) => bitImage(raster, options, epson(203)),
  Evelon_HighResolution: (raster, options) =>
    bitImage(raster, options, { dots: 24, mode: 33, start: [51, 24] }),
  Evelon_LowResolution: (raster, options) => bitImage(raster, options, { dots: 8, mode: 0, start: [51, 0] }),
  Honeywell6824: (raster, options) => bitImage(raster, options, { dots: 24, mode: 39, start: [51, 30] }),
  IntermecPB3A: packedBlocks,
  ZebraRW420: label,
  '3750THS': hexadecimal,
};

const ESC = 27;
const FORM_FEED = 12;

const bytesIn = ({ width }: Raster): number => Math.ceil(width / 8);

/** The bytes of a text that has none but those. */
const ascii = (text: string): Uint8Array => new TextEncoder().encode(text);

function joined(parts: readonly ArrayLike<number>[]): Uint8Array {
  const bytes = new Uint8Array(parts.reduce((length, part) => length + part.length, 0));
  let at = 0;
  for (const part of parts) {
    bytes.set(part, at);
    at += part.length;
  }
  return bytes;
}

// Bit images: bands of 8 or 24 rows, column by column -------------------------------------------------------------------

interface BitImage {
  /** How many rows are printed at once. */
  dots: 8 | 24;
  mode: number;
  /** The command for the distance between the bands. */
  start: readonly [command: number, distance: number];
}

/**
 * How an `EpsonEP2` prints. From 1,000 on its dots per inch are no such thing, but digits: the distance between the bands, two that say
 * nothing, and two for the mode.
 */
function epson(dotsPerInch: number): BitImage {
  const isSetUp = dotsPerInch >= 1000;
  const distance = isSetUp ? Math.floor(dotsPerInch / 10_000) : 0;
  const mode = isSetUp ? dotsPerInch % 100 : dotsPerInch === 240 ? 39 : 1;
  return mode > 6
    ? { dots: 24, mode, start: [51, distance || 24] }
    : { dots: 8, mode, start: [65, distance || 8] };
}

function bitImage(
  raster: Raster,
  { pageStarts }: PrinterOptions,
  { dots, mode, start }: BitImage,
): Uint8Array {
  const parts: ArrayLike<number>[] = [[ESC, ...start]];
  // The last rows are no band any more, and are not printed.
  const end = raster.height - dots;
  for (let top = 0; top <= end; ) {
    // A band ends where a page does, so that nothing of the next one stands on it.
    const page = pageStarts.find((at) => at > top && at <= end);
    const bottom = Math.min(top + dots, page ?? raster.height);
    const columns = columnsOf(raster, top, bottom, dots);
    const width = columns.length / (dots / 8);
    parts.push([ESC, 42, mode, width % 256, Math.floor(width / 256)], columns, [10, 13]);
    if (bottom === page) parts.push([FORM_FEED]);
    top = bottom;
  }
  return joined([...parts, [FORM_FEED]]);
}

/** A band, turned: the bytes of each column from top to bottom. */
function columnsOf(raster: Raster, top: number, bottom: number, dots: 8 | 24): Uint8Array {
  const length = bytesIn(raster);
  const height = dots / 8;
  const columns = new Uint8Array(length * 8 * height);
  let inked = 0;
  for (let row = top; row < bottom; row++) {
    const place = (row - top) >> 3;
    const bit = 0x80 >> ((row - top) & 7);
    for (let at = 0; at < length; at++) {
      const byte = raster.rows[row * length + at]!;
      if (byte === 0) continue;
      for (let dot = 0; dot < 8; dot++) {
        if ((byte & (0x80 >> dot)) === 0) continue;
        const column = at * 8 + dot;
        columns[column * height + place]! |= bit;
        if (column >= inked) inked = column + 1;
      }
    }
  }
  // Those that print 8 rows at once take whole bytes of a row. The others are done sooner without the white on the right.
  const width = dots === 8 ? raster.width - (raster.width % 8) : Math.max(inked, 1);
  return columns.subarray(0, width * height);
}

// Rows as they are --------------------------------------------------------------------------------------------------------

function label(raster: Raster): Uint8Array {
  const { height, rows } = raster;
  const start = `! 0 200 200 ${height} 1\nCG ${bytesIn(raster)} ${height} 0 0 `;
  return joined([ascii(start), rows, ascii('\nPRINT\n')]);
}

const DIGITS = ascii('0123456789ABCDEF');

function hexadecimal(raster: Raster): Uint8Array {
  const digits = new Uint8Array(raster.rows.length * 2);
  raster.rows.forEach((byte, at) => {
    digits[at * 2] = DIGITS[byte >> 4]!;
    digits[at * 2 + 1] = DIGITS[byte & 15]!;
  });
  return joined([ascii(`0x1B 86 ${raster.height} ${bytesIn(raster)}`), digits]);
}

// Packed rows ---------------------------------------------------------------------------------------------------------------

/** How many bytes a row has, whatever the paper is. */
const ROW = { BP42: 104, IntermecPB3A: 72 };

/** Each row as pairs: a byte, and how often it follows itself. */
function runsOfRows(raster: Raster): Uint8Array {
  const length = Math.min(Math.floor(raster.width / 8), ROW.BP42);
  const bytes = [ESC, 66];
  for (let row = 0; row < raster.height; row++) {
    bytes.push(71);
    const start = row * bytesIn(raster);
    const end = start + length;
    for (let at = start; at < end; ) {
      const next = endOfRun(raster.rows, at, end);
      bytes.push(raster.rows[at]!, next - at);
      at = next;
    }
    if (length < ROW.BP42) bytes.push(0, ROW.BP42 - length);
  }
  return Uint8Array.from([...bytes, ESC, 69]);
}

/** Where something else follows. */
function endOfRun(bytes: Uint8Array, start: number, end: number): number {
  let at = start + 1;
  while (at < end && bytes[at] === bytes[start]) at++;
  return at;
}

/** The most rows in a block. */
const BLOCK = 100;

function packedBlocks(raster: Raster): Uint8Array {
  const length = bytesIn(raster);
  const parts: ArrayLike<number>[] = [];
  for (let top = 0; top < raster.height; top += BLOCK) {
    const count = Math.min(BLOCK, raster.height - top);
    const block = new Uint8Array(count * ROW.IntermecPB3A);
    for (let row = 0; row < count; row++) {
      const start = (top + row) * length;
      const end = start + Math.min(length, ROW.IntermecPB3A);
      block.set(raster.rows.subarray(start, end), row * ROW.IntermecPB3A);
    }
    parts.push([ESC, 118, count, ROW.IntermecPB3A], packed(block));
  }
  return joined(parts);
}

/** The longest run, of whatever kind. */
const LONGEST = 127;

/** Runs of one byte, and runs of bytes that all differ from the next. */
function packed(block: Uint8Array): number[] {
  const bytes: number[] = [];
  for (let at = 0; at < block.length; ) {
    const end = Math.min(at + LONGEST, block.length);
    const same = endOfRun(block, at, end);
    if (same - at > 1) {
      bytes.push(257 - (same - at), block[at]!);
      at = same;
      continue;
    }
    let next = at + 1;
    while (next < end && block[next] !== block[next + 1]) next++;
    // A full run leaves its last byte to the next one.
    if (next === end && end < block.length) next--;
    bytes.push(next - at - 1, ...block.subarray(at, next));
    at = next;
  }
  return bytes;
}
