/*
 * Checks the bytes of each printer language in two ways. Random pictures are printed and read back
 * with `pagesOf`, then compared with the source as lines of text, less the columns and rows that
 * the language drops. Small pictures are compared byte by byte, which also pins headers, run
 * lengths and padding that reading back would not show.
 */
import { expect, test } from 'vitest';
import { type Printed, pagesOf } from '../../../sandbox/printer.ts';
import { printers, type Raster } from './printers.ts';

/** A picture, black where `isBlack` says so. */
function picture(width: number, height: number, isBlack: (x: number, y: number) => boolean): Raster {
  // Rows are padded to whole bytes, as `Raster` wants them: 10 dots take 2 bytes.
  const length = Math.ceil(width / 8);
  const rows = new Uint8Array(length * height);
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) if (isBlack(x, y)) rows[y * length + (x >> 3)]! |= 0x80 >> (x & 7);
  return { width, height, rows };
}

const white = (width: number, height: number) => picture(width, height, () => false);

const print = (name: string, raster: Raster, dotsPerInch = 203, pageStarts: number[] = []) =>
  printers[name]!(raster, { dotsPerInch, pageStarts });

/** What can be seen of a picture, within these columns and rows. */
function seen({ width, height, rows }: Printed, columns = width, top = 0, bottom = height): string[] {
  const lines: string[] = [];
  for (let y = top; y < bottom; y++) {
    let line = '';
    for (let x = 0; x < Math.min(columns, width); x++)
      line += rows[y * Math.ceil(width / 8) + (x >> 3)]! & (0x80 >> (x & 7)) ? '#' : ' ';
    // The 24-row bands leave out the white on the right, so a printed page may be narrower than
    // its picture. Without the trim equal pictures would differ.
    lines.push(line.trimEnd());
  }
  return lines;
}

const whole = (size: number, part: number) => size - (size % part);

// `columns` tells how much of the width survives, and `band` the rows printed at once: a rest that
// fills no band is lost. With bands of 8, a picture of 17 by 9 comes out as 16 by 8. The two
// EpsonEP2 names with a resolution ignore the dots per inch, hence the 0.
test.each<[name: string, dotsPerInch: number, columns: (width: number) => number, band: number]>([
  ['ZebraRW420', 203, (width) => width, 1],
  ['3750THS', 203, (width) => width, 1],
  ['IntermecPB3A', 203, (width) => Math.min(width, 576), 1],
  ['BP42', 203, (width) => whole(width, 8), 1],
  ['EpsonEP2', 203, (width) => whole(width, 8), 8],
  ['EpsonEP2', 240, (width) => width, 24],
  ['EpsonEP2_LowResolution', 0, (width) => whole(width, 8), 8],
  ['EpsonEP2_HighResolution', 0, (width) => width, 24],
  ['Evelon_LowResolution', 203, (width) => whole(width, 8), 8],
  ['Evelon_HighResolution', 203, (width) => width, 24],
  ['Honeywell6824', 203, (width) => width, 24],
])('%s at %i prints any picture as it is', (name, dotsPerInch, columns, band) => {
  for (let seed = 1; seed <= 40; seed++) {
    // The numbers follow from the seed alone, so a failure can be repeated from the seed in its
    // message.
    let state = seed;
    const random = () => {
      state = (state * 48_271) % 2_147_483_647;
      return state / 2_147_483_647;
    };
    const ink = random() ** 3;
    // Runs of all lengths: most of a paper is white, and codes and pictures are not.
    let [isBlack, left] = [false, 0];
    const raster = picture(1 + Math.floor(random() * 800), 1 + Math.floor(random() * 260), () => {
      // Dots are asked for row by row, so a run goes on over the end of a row. The sixth power
      // keeps most runs short: 0.5 gives 31, and 0.9 gives 1062.
      if (left-- <= 0) [isBlack, left] = [random() < ink, Math.floor(random() ** 6 * 2000)];
      return isBlack;
    });
    const pages = pagesOf(print(name, raster, dotsPerInch));
    expect(pages, `seed ${seed}`).toHaveLength(1);
    expect(seen(pages[0]!), `seed ${seed}`).toEqual(
      seen(raster, columns(raster.width), 0, whole(raster.height, band)),
    );
  }
});

test.each([
  [203, 8],
  [240, 24],
])('at %i dots per inch each page has its own rows and no others', (dotsPerInch, band) => {
  const raster = picture(16, 10 * band, (x, y) => (x + y) % 3 === 0);
  // With bands of 8 the pages start at 29 and 48, both inside a band. The band from 24 must stop
  // after 5 rows, and the one from 45 after 3. What is blank below them is trimmed before
  // comparing.
  const starts = [3 * band + 5, 6 * band];
  const pages = pagesOf(print('EpsonEP2', raster, dotsPerInch, starts));
  const rows = pages.map((page) => seen(page).join('\n').trimEnd());
  const ends = [...starts, pages.length === 3 ? starts[1]! + whole(10 * band - starts[1]!, band) : 0];
  expect(rows).toEqual(
    [0, ...starts].map((top, page) => seen(raster, 16, top, ends[page]).join('\n').trimEnd()),
  );
});

test('each printer gets the bytes that it knows', () => {
  const label = print('ZebraRW420', white(576, 200));
  const start = '! 0 200 200 200 1\nCG 72 200 0 0 ';
  expect(new TextDecoder().decode(label)).toBe(`${start}${'\0'.repeat(14_400)}\nPRINT\n`);

  const nine = picture(10, 1, (x) => x < 9);
  expect(new TextDecoder().decode(print('3750THS', nine))).toBe('0x1B 86 1 2FF80');

  const column = picture(17, 9, (x) => x === 1);
  // Column 17 and row 9 fill no whole byte and no band, so 16 columns of one byte remain, and the
  // second is all black.
  const low = [27, 42, 1, 16, 0, 0, 255, ...Array(14).fill(0), 10, 13, 12];
  expect([...print('EpsonEP2', column)]).toEqual([27, 65, 8, ...low]);

  // The white on the right is left out, and so are the rows that fill no band.
  const line = print(
    'EpsonEP2',
    picture(384, 100, (x, y) => x === 99 && y === 23),
    240,
  );
  expect([...line.subarray(0, 8)]).toEqual([27, 51, 24, 27, 42, 39, 100, 0]);
  // The dot at column 99 makes the band 100 columns of 3 bytes. Row 23 is the lowest bit of the
  // last byte.
  expect([...line.subarray(8 + 297, 8 + 302)]).toEqual([0, 0, 1, 10, 13]);
  const blank = [27, 42, 39, 1, 0, 0, 0, 0, 10, 13];
  // A white band still has one column. Rows 96 to 99 are the ones left out.
  expect([...line.subarray(8 + 302)]).toEqual([...blank, ...blank, ...blank, 12]);

  // 7200 white bytes are 56 runs of 127 and one of 88. A run is written as 257 less its length:
  // 130 and 169.
  expect([...print('IntermecPB3A', white(576, 100))]).toEqual([
    27,
    118,
    100,
    72,
    ...Array(56).fill([130, 0]).flat(),
    169,
    0,
  ]);
  // The row is filled up to 72 bytes, so 66 zeros follow the 4 and give 257 - 66 = 191. Bytes that
  // differ are led by their count less one: 1 for the pair 1, 2.
  const six = { width: 48, height: 1, rows: Uint8Array.of(1, 2, 3, 3, 3, 4) };
  expect([...print('IntermecPB3A', six)]).toEqual([27, 118, 1, 72, 1, 1, 2, 254, 3, 0, 4, 191, 0]);
  expect([...print('BP42', white(384, 1))]).toEqual([27, 66, 71, 0, 48, 0, 56, 27, 69]);
  // What is wider than its paper would go on in the next row.
  expect([...print('BP42', white(1169, 1))]).toEqual([27, 66, 71, 0, 104, 27, 69]);
});

test('an EpsonEP2 is set up by digits in the place of its dots per inch', () => {
  const raster = picture(40, 48, (x, y) => x === y);
  // 240039 reads as distance 24 and mode 39, the same as plain 240. Below, 120005 gives distance
  // 12 and mode 5, which means 8 rows, and 1033 has no distance, so 24 is taken.
  expect(print('EpsonEP2', raster, 240_039)).toEqual(print('EpsonEP2', raster, 240));
  expect([...print('EpsonEP2', raster, 120_005)].slice(0, 6)).toEqual([27, 65, 12, 27, 42, 5]);
  expect([...print('EpsonEP2', raster, 1033)].slice(0, 6)).toEqual([27, 51, 24, 27, 42, 33]);
});
