/*
 * Builds streams byte by byte with small writers that mirror what `BinaryReader` reads, and checks
 * what `readLayouts` makes of them. `detail` is one whole layout that three tests share: it is
 * read as it is, packed into a container, and copied to be damaged before it also goes through
 * `draw`. Position alone gives a byte its meaning, so a field added to the reader needs its bytes
 * here at the same place.
 */
import { expect, test } from 'vitest';
import { base64Of } from '../../base/encodings.ts';
import { BinaryReader } from './BinaryReader.ts';
import { draw } from './draw.ts';
import type { DrawOptions } from './Paper.ts';
import { readLayouts } from './readLayouts.ts';

/**
 * Lowest byte first. `>>` keeps the sign, so negative numbers come out in two's complement: -5 in
 * two bytes is 0xfb, 0xff.
 */
const int = (value: number, bytes = 4) =>
  Array.from({ length: bytes }, (_, index) => (value >> (8 * index)) & 0xff);
/**
 * The length counts bytes, not letters, and stands in front in groups of seven bits, the lowest
 * first; 128 is added where another group follows. 200 bytes give 200 (72 + 128) and 1. Two groups
 * are enough up to 16,383 bytes.
 */
const text = (value: string) => {
  const bytes = [...new TextEncoder().encode(value)];
  const length = bytes.length < 128 ? [bytes.length] : [(bytes.length % 128) + 128, bytes.length >> 7];
  return [...length, ...bytes];
};
const box = [...int(10, 2), ...int(-5, 2), ...int(400, 2), ...int(50, 2)];
/**
 * Flattens one level only, so arrays inside a field have to be spread.
 */
const ofBytes = (...fields: (number | number[])[]) => base64Of(new Uint8Array(fields.flat()));

/**
 * One band of kind 6 with one label. Behind the border and the empty font name, the bytes 0, 0, 0,
 * 0x41 are the font size 8 as a float. The last number says that there are no calculated fields.
 */
const detail = [
  ...text('TLK002'),
  ...int(1),
  ...int(400),
  ...int(0),
  ...int(0),
  ...int(0),
  ...int(0),
  6,
  0,
  ...int(50),
  0,
  ...int(1),
  1,
  ...int(0, 2),
  ...int(0, 2),
  ...int(400, 2),
  ...int(50, 2),
  0,
  0,
  0,
  0,
  0,
  0x41,
  0,
  1,
  ...text('InvoiceHeader.InvoiceNumber'),
  0,
  0,
  0,
  ...int(0),
];

test('a stream tells its bands, what stands on them, and calculated fields', () => {
  // A byte too many or too few would shift all fields behind it, so the length is checked first.
  expect(detail).toHaveLength(94);
  expect(readLayouts(ofBytes(detail))).toEqual([
    {
      LayoutVersion: 'TLK002',
      width: 400,
      Bands: [
        {
          BandCategory: 6,
          GroupFields: [],
          Height: 50,
          PageBreak: 0,
          Controls: [
            {
              kind: 'label',
              x: 0,
              y: 0,
              width: 400,
              height: 50,
              hasBorder: false,
              FontName: '',
              FontSize: 8,
              isBold: false,
              StringFormat: '',
              TextAligment: 'left',
              binding: { TableName: 'InvoiceHeader', DataMember: 'InvoiceNumber' },
              Text: undefined,
              sumType: 'None',
              SumFunction: '',
            },
          ],
        },
      ],
      CalcFields: [],
    },
  ]);
});

test('each kind of band and control has fields of its own', () => {
  const font = [...text('Arial'), 0, 0, 0x80, 0x41, 1]; // 16, bold
  // Behind kind 4 stand its level, which is skipped, and the number of its group fields; kind 5
  // has the level alone.
  const [layout] = readLayouts(
    ofBytes(
      [...text('TLK002'), ...int(3), ...int(576), ...int(0), ...int(0), ...int(0), ...int(0)],
      [4, 1, 2, ...text('Category'), 0, ...text('Item'), 1, ...int(20), 0, ...int(0)],
      [5, 1, ...int(30), 1, ...int(5)],
      [1, ...box, 1, ...font, 2, ...text('المجموع'), 2, 0],
      [
        1,
        ...box,
        0,
        ...font,
        1,
        ...text('Lines.Total.Net'),
        ...text('n0'),
        1,
        1,
        ...text('Sum'),
        ...text('{0:N2}'),
      ],
      [3, ...box, 1, 2, 0],
      [9, ...box], // of a kind that is still to come
      [4, ...box, 0, ...text('NoPoint'), ...text('QRCODE')],
      [3, ...int(10), 0, ...int(2)],
      [2, ...box, 0, 1, ...int(3), 1, 2, 3],
      [2, ...box, 0, 2, ...text('Company.Logo')],
      [...int(1), ...text('Half'), ...text('Lines'), ...text('Decimal'), ...text('[Total] / 2')],
    ),
  );
  // `Decimal` is read only to reach the expression behind it.
  expect(layout!.CalcFields).toEqual([{ TableName: 'Lines', DataMember: 'Half', Expression: '[Total] / 2' }]);
  const [header, footer, pageFooter] = layout!.Bands;
  expect(header!.GroupFields).toEqual([
    { FieldName: 'Category', isDescending: false },
    { FieldName: 'Item', isDescending: true },
  ]);
  expect(footer).toMatchObject({ Height: 30, PageBreak: 1 });
  // Five controls are promised and four remain: the one of kind 9 is read as a box and dropped, so
  // the barcode behind it still starts at the right byte. In the second label the format behind
  // `Sum` replaces `n0`, and `Net` is lost because a binding takes the first two parts.
  expect(footer!.Controls).toMatchObject([
    {
      kind: 'label',
      x: 10,
      y: -5,
      hasBorder: true,
      FontName: 'Arial',
      FontSize: 16,
      isBold: true,
      Text: 'المجموع',
      TextAligment: 'right',
      sumType: 'None',
    },
    {
      binding: { TableName: 'Lines', DataMember: 'Total' },
      StringFormat: '#,##0.00',
      TextAligment: 'center',
      sumType: 'Group',
      SumFunction: 'Sum',
    },
    { kind: 'line' },
    { kind: 'barcode', binding: undefined, Symbology: 'QRCODE' },
  ]);
  // `AQID` is the Base64 of the bytes 1, 2, 3.
  expect(pageFooter!.Controls).toMatchObject([
    { kind: 'picture', Picture: 'AQID' },
    { kind: 'picture', binding: { TableName: 'Company', DataMember: 'Logo' } },
  ]);
});

test('a container has several layouts, up to one that nobody knows', () => {
  const small = [...text('TLK001'), ...int(0), ...int(300), ...int(0)];
  const parts = [
    ...int(0),
    ...detail,
    ...int(0),
    ...small,
    ...int(0),
    ...text('TLK009'),
    ...int(0),
    ...small,
  ];
  // The fourth layout could be read here, since nothing follows the name `TLK009`, but it is
  // dropped all the same: the list ends at the first unknown version.
  const read = readLayouts(ofBytes(text('TLK003'), int(4), parts));
  expect(read.map(({ LayoutVersion, width }) => [LayoutVersion, width])).toEqual([
    ['TLK002', 400],
    ['TLK001', 300],
  ]);
  expect(() => readLayouts(ofBytes(text('TLK009'), int(0)))).toThrow();
  expect(() => readLayouts('no Base64!')).toThrow();
});

const options: DrawOptions = {
  pageHeight: 100,
  decimals: 2,
  dashes: [],
  ecLevel: 'H',
  // Each character is as wide as the font size, so `INV-1` at size 8 measures 40 without a real
  // font.
  widthOf: (text, { size }) => text.length * size,
};

test('damaged streams end with their data', () => {
  // Over two billion bands are promised, but the data end with the height of the first. Its page
  // break and its number of controls are read as zeros, and no second band is begun.
  const [cut] = readLayouts(ofBytes(text('TLK001'), int(0x7fffffff), int(400), [3, ...int(50)]));
  expect(cut!.Bands).toMatchObject([{ BandCategory: 3, Height: 50, Controls: [] }]);

  // A fixed seed damages the same bytes on each run. The products stay below 2^53 and are
  // therefore exact.
  let seed = 1;
  const random = (below: number) => {
    seed = (seed * 48271) % 0x7fffffff;
    return seed % below;
  };
  for (let round = 0; round < 5000; round++) {
    const damaged = random(2) ? detail.slice(0, random(detail.length)) : [...detail];
    // Overwrites up to three bytes. A cut may leave nothing, and a remainder by 0 would be NaN,
    // hence the 1.
    for (let change = random(4); change > 0; change--) damaged[random(damaged.length || 1)] = random(256);
    try {
      const layouts = readLayouts(ofBytes(damaged));
      draw(layouts, { InvoiceHeader: [{ InvoiceNumber: 'INV-1' }] }, options);
      const bands = layouts.flatMap(({ Bands }) => Bands);
      expect(bands.length + bands.flatMap(({ Controls }) => Controls).length).toBeLessThan(damaged.length);
    } catch (error) {
      expect(error).toBeInstanceOf(Error);
    }
  }
});

test.each([
  ['no width', text('TLK001'), int(0), int(0), int(0)],
  ['a width of miles', text('TLK001'), int(0), int(0x7fffffff), int(0)],
  ['a band of miles', text('TLK001'), int(1), int(400), [3, ...int(0x7fffffff)]],
])('a paper with %s is refused before it takes all memory', (_, ...parts) => {
  // In the last row the bytes missing behind the height count as zeros, so it is the size that is
  // refused, not the early end.
  expect(() => readLayouts(ofBytes(...parts))).toThrow('No paper has such a size');
});

test('behind the end there are zeros, but no texts', () => {
  const long = 'é'.repeat(100);
  const reader = new BinaryReader(ofBytes(0xff, 0xff, text(long), int(-2), 7));
  expect([reader.ReadByte(), reader.ReadUInt8(), reader.ReadString()]).toEqual([-1, 255, long]);
  // Only the byte 7 is left for the second number; the three missing ones count as zeros above it.
  expect([reader.ReadInt32(), reader.ReadInt32(), reader.ReadInt16()]).toEqual([-2, 7, 0]);
  expect(() => reader.ReadSingle()).toThrow('Index out of bound');
  expect(() => reader.seek(reader.getSize() + 1)).toThrow('Index out of bound');
  // The last byte, 7, is now taken as the length of a text that has nothing behind it.
  reader.seek(reader.getSize() - 1);
  expect(() => reader.ReadString()).toThrow('Index out of bound');
});
