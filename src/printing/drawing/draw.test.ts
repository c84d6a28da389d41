/*
 * Runs draw over small hand-built layouts and compares what comes out with short pictures in
 * words. The helpers build labels, bands and layouts with plain defaults, which a test overrides
 * only where it matters, and seen turns the marks of a drawing back into one line of text. Bands
 * are 10 high unless a test says otherwise, so page heights can be checked by counting bands. The
 * tables and tests share these constants, which works because draw leaves its input as it was;
 * some tests check exactly that.
 */
import { expect, test } from 'vitest';
import type { PrintData } from '../printData.ts';
import type { Drawing } from './Drawing.ts';
import { draw } from './draw.ts';
import type { DrawOptions } from './Paper.ts';
import { type Band, type Control, type Label, type PrintLayout, TLK001, TLK002 } from './PrintLayout.ts';

/**
 * A pageHeight of 0 means paper without pages, so tests that want page breaks spread their own
 * height over these options.
 */
const options: DrawOptions = {
  pageHeight: 0,
  // A letter is half as wide as its size: 'Still water' has 11 of them and takes 55 at size 10, so
  // it fits a width of 60, while the 18 of 'Still water 600 ml' take 90 and do not.
  widthOf: (text, { size }) => (text.length * size) / 2,
  decimals: 3,
  dashes: [0, 0],
  ecLevel: 'H',
};

const binding = (path: string) => {
  const [TableName = '', DataMember = ''] = path.split('.');
  return { TableName, DataMember };
};

/** A text with a point is a field. */
function label(text: string, more: Partial<Label> = {}): Label {
  // The overrides come last, so a Text given there replaces the one made from the first argument.
  return {
    kind: 'label',
    x: 0,
    y: 0,
    width: 300,
    height: 10,
    hasBorder: false,
    FontName: 'Arial',
    FontSize: 10,
    isBold: false,
    StringFormat: '',
    TextAligment: 'left',
    sumType: 'None',
    SumFunction: '',
    ...(text.includes('.') ? { binding: binding(text) } : { Text: text }),
    ...more,
  };
}

/**
 * The sumType decides when the sum starts again, the SumFunction how a row is added to it.
 */
const sum = (sumType: Label['sumType'], SumFunction = 'Sum', path = 'Lines.Total') =>
  label(path, { sumType, SumFunction, x: 100 });

const band = (BandCategory: number, Controls: (string | Control)[], more: Partial<Band> = {}): Band => ({
  BandCategory,
  Height: 10,
  PageBreak: 0,
  GroupFields: [],
  Controls: Controls.map((control) => (typeof control === 'string' ? label(control) : control)),
  ...more,
});

/**
 * A leading minus asks for descending order: '-Qty' becomes the field Qty with isDescending set.
 */
const by = (...fields: string[]) => ({
  GroupFields: fields.map((field) => ({
    FieldName: field.replace('-', ''),
    isDescending: field.startsWith('-'),
  })),
});

const layout = (LayoutVersion: PrintLayout['LayoutVersion'], Bands: Band[]): PrintLayout => ({
  LayoutVersion,
  width: 400,
  CalcFields: [],
  Bands,
});

/** The texts of each band, and `/` where a page begins. */
function seen({ marks, pageStarts }: Drawing): string {
  // Page starts go in first, so that the slash stands before the texts of its page and a page
  // without texts would still show. The first page has no entry, which is why no picture begins
  // with a slash.
  const lines = new Map<number, string>(pageStarts.map((start) => [start, '/ ']));
  for (const mark of marks) {
    if (mark.kind !== 'text') continue;
    // A single line stands in the middle of its label, 5 below the top of a band that is 10 high.
    // Taking 5 off gives the top of the band, the same key that a page start has.
    const top = mark.y - 5;
    lines.set(top, `${lines.get(top) ?? ''}${mark.text} `);
  }
  // A Map keeps the order of insertion, which here puts all page starts first, so the lines have
  // to be sorted by height.
  return [...lines]
    .sort(([one], [other]) => one - other)
    .map(([, line]) => line.trim())
    .join(', ');
}

/**
 * With a Total of 1 in each row, a sum shows how many rows went into it.
 */
const rows = (count: number) =>
  Array.from({ length: count }, (_, index) => ({ Name: `r${index + 1}`, Total: 1 }));

// TLK001

const list = [
  band(TLK001.pageHeader, ['PH']),
  band(TLK001.detail, ['Lines.Name']),
  band(TLK001.pageFooter, ['PF']),
];
const title = band(TLK001.reportHeader, ['RH']);
const end = band(TLK001.reportFooter, ['RF']);

// On pages of 60 the header and four rows use 50; a fifth row and the footer would make 70, so the
// page ends there. The page footer is left out of the count for the report footer: in the 'just
// full' case header and row use 20, and RF still counts as fitting into 30. At a height of 20 it
// would make 40 and gets its own page.
test.each<[string, Band[], number, PrintData, string]>([
  ['without an end', [title, ...list, end], 0, { Lines: rows(3) }, 'RH, PH, r1, r2, r3, PF, RF'],
  [
    'on pages',
    list,
    60,
    { Lines: rows(10) },
    'PH, r1, r2, r3, r4, PF, / PH, r5, r6, r7, r8, PF, / PH, r9, r10, PF',
  ],
  [
    'whose end has no room',
    [title, ...list, end],
    40,
    { Lines: rows(2) },
    'RH, PH, r1, PF, / PH, r2, PF, RF',
  ],
  ['just full', [...list, end], 30, { Lines: rows(2) }, 'PH, r1, PF, / PH, r2, PF, RF'],
  [
    'and its end is on a page of its own',
    [...list, band(TLK001.reportFooter, ['RF'], { Height: 20 })],
    30,
    { Lines: rows(1) },
    'PH, r1, PF, / RF',
  ],
  ['that is empty', list, 0, { Lines: [], Company: [{ Name: 'Al Hilal' }] }, 'PH, Al Hilal, PF'],
  [
    'after another',
    [...list, band(TLK001.detail, ['Gifts.Name'])],
    0,
    { Lines: rows(2), Gifts: rows(1) },
    'PH, r1, r2, PF, r1',
  ],
  ['of constants', [band(TLK001.detail, ['Thanks'])], 20, { Lines: rows(9) }, 'Thanks'],
])('a plain list %s', (_, bands, pageHeight, data, picture) => {
  expect(seen(draw([layout('TLK001', bands)], data, { ...options, pageHeight }))).toBe(picture);
});

// TLK002

const items = [
  { Group: 'A', Name: 'a', Qty: 2, Total: 10.1 },
  { Group: 'B', Name: 'b', Qty: 3, Total: 5 },
  { Group: 'A', Name: 'c', Qty: 10, Total: 20.2 },
];
const detail = band(TLK002.detail, ['Lines.Name']);
/**
 * The items come as A, B, A, so a group total of 30.3 appears only if the rows are sorted by this
 * field before they are drawn.
 */
const groupHeader = band(TLK002.groupHeader, ['Lines.Group'], by('Group'));
const groupFooter = band(TLK002.groupFooter, ['GF', sum('Group')]);
const frame = [
  band(TLK002.reportHeader, ['RH']),
  band(TLK002.reportFooter, ['RF', sum('Report')]),
  band(TLK002.pageHeader, ['PH']),
  band(TLK002.pageFooter, ['PF']),
];
const grouped = [...frame, groupHeader, detail, groupFooter];

// In the case on pages of 45, RH, PH and r1 use 30, and another row with the page footer would
// make 50, so the page ends after one row. The next page has no RH and takes two. At the end, a
// footer must leave some room over: what fills the page exactly does not count as fitting. Without
// rows only the report header appears, because the footers are drawn along with the rows.
test.each<[string, Band[], number, PrintData, string]>([
  ['in groups', grouped, 0, { Lines: items }, 'RH, PH, A, a, c, GF 30.3, B, b, GF 5, RF 35.3, PF'],
  ['without groups', [...frame, detail], 0, { Lines: items }, 'RH, PH, a, b, c, RF 35.3, PF'],
  ['without rows', grouped, 0, { Lines: [] }, 'RH'],
  ['sorted', [band(TLK002.detail, ['Lines.Name'], by('-Qty', 'Name'))], 0, { Lines: items }, 'c, b, a'],
  ['whose band is there twice', [band(TLK002.detail, ['old']), detail], 0, { Lines: items }, 'a, b, c'],
  ['of constants', [band(TLK002.detail, ['Thanks'])], 0, { Lines: items }, 'Thanks'],
  [
    'on pages',
    [...frame, detail],
    45,
    { Lines: rows(4) },
    'RH, PH, r1, PF, / PH, r2, r3, PF, / PH, r4, RF 4, PF',
  ],
  [
    'whose end has no room',
    [...frame, detail],
    45,
    { Lines: rows(3) },
    'RH, PH, r1, PF, / PH, r2, r3, PF, / PH, RF 3, PF',
  ],
  [
    'with a group on each page',
    [...frame, groupHeader, detail, { ...groupFooter, PageBreak: 1 }],
    100,
    { Lines: items },
    'RH, PH, A, a, c, GF 30.3, PF, / PH, B, b, GF 5, RF 35.3, PF',
  ],
  [
    'whose next group has no room',
    grouped,
    75,
    { Lines: items },
    'RH, PH, A, a, c, GF 30.3, PF, / PH, B, b, GF 5, RF 35.3, PF',
  ],
  [
    'whose group ends on the next page',
    grouped,
    65,
    { Lines: items },
    'RH, PH, A, a, c, PF, / PH, GF 30.3, B, b, GF 5, PF, / PH, RF 35.3, PF',
  ],
])('a list %s', (_, bands, pageHeight, data, picture) => {
  // Sorting replaces the list inside the paper's own data; the copy taken here shows that the
  // caller's rows keep their order.
  const before = structuredClone(data);
  expect(seen(draw([layout('TLK002', bands)], data, { ...options, pageHeight }))).toBe(picture);
  expect(data).toEqual(before);
});

test('sums are of a group, a page or the report', () => {
  const functions = ['Sum', 'Avg', 'Max', 'Min', 'Count', 'Other'];
  // The quantities 2, 3 and 10 give 15 for Sum and also for Avg, then 10, 2 and 3. 'Other' has no
  // function, so its label stays blank and adds nothing to the line.
  const footer = band(
    TLK002.reportFooter,
    functions.map((name) => sum('Report', name, 'Lines.Qty')),
  );
  const drawn = (bands: Band[], pageHeight = 0) =>
    seen(draw([layout('TLK002', bands)], { Lines: items }, { ...options, pageHeight }));
  expect(drawn([detail, footer])).toBe('a, b, c, 15 15 10 2 3');
  // The details show what the rows before them have come to; a header and a page's footer know no sums.
  const page = [band(TLK002.pageHeader, ['PH', sum('Page')]), band(TLK002.pageFooter, ['PF', sum('Page')])];
  // A detail is drawn before its own row is added: a shows no sum, b shows the 10.1 of a. The new
  // page resets the sum, so c shows none again.
  expect(drawn([...page, band(TLK002.detail, ['Lines.Name', sum('Page')])], 45)).toBe(
    'PH, a, b 10.1, PF, / PH, c, PF',
  );
});

test('layouts stand one below the other, and share the fields that they compute', () => {
  // The height of 30 pushes the next layout down, which puts its text at 35 instead of 5.
  const first = layout('TLK002', [band(TLK002.detail, ['Lines.Twice'], { Height: 30 })]);
  // Only Twice is computed, as 5 * 2. Total exists in the rows already and keeps its 5, and a data
  // set that is not there is passed over.
  first.CalcFields = [
    { TableName: 'Lines', DataMember: 'Twice', Expression: '[Total] * 2' },
    { TableName: 'Lines', DataMember: 'Total', Expression: '0' },
    { TableName: 'Missing', DataMember: 'Total', Expression: '0' },
  ];
  // This layout has no CalcFields of its own; it finds Twice because the computed rows stay with
  // the paper from one layout to the next.
  const second = { ...layout('TLK001', [band(TLK001.reportHeader, ['Lines.Twice'])]), width: 500 };
  const data = { Lines: [{ Total: 5 }] };
  const drawing = draw([first, second], data, options);
  expect(drawing).toMatchObject({
    width: 500,
    height: 40,
    marks: [
      { text: '10', y: 5 },
      { text: '10', y: 35 },
    ],
  });
  expect(data).toEqual({ Lines: [{ Total: 5 }] });
});

test('pages go on over several layouts', () => {
  const total = layout('TLK002', [band(TLK002.reportHeader, ['Total'], { Height: 20 })]);
  const drawn = (pageHeight: number) =>
    seen(
      draw(
        [layout('TLK002', [detail]), total, layout('TLK001', list)],
        { Lines: rows(3) },
        { ...options, pageHeight },
      ),
    );
  // The rows use 30 and Total 20, which fills the page of 50 exactly and is still allowed. The
  // list then needs 30 for its header, first row and footer, and moves on.
  expect(drawn(50)).toBe('r1, r2, r3, Total, / PH, r1, r2, r3, PF');
  // Here 30 and 20 exceed 40, so Total moves to a new page, and the list, needing 30 after it, to
  // yet another.
  expect(drawn(40)).toBe('r1, r2, r3, / Total, / PH, r1, r2, PF, / PH, r3, PF');
  // The list starts at 50 and needs 30, which just fits into 80. After r1 the page has used 70, so
  // another row and the footer have no room.
  expect(drawn(80)).toBe('r1, r2, r3, Total, PH, r1, PF, / PH, r2, r3, PF');
});

// Values

const saved = new Date(2025, 6, 30, 14, 5);
/**
 * Months count from 0, so 6 is July. The sum of 0.1 and 0.2 is slightly above 0.3 in binary
 * numbers and must not be printed that way.
 */
const record = { Total: 1234.5, Text: '7', Empty: '', Null: null, Saved: saved, Sum: 0.1 + 0.2, Is: true };
/**
 * Both null and the empty string count as a missing name, and the one in ItemLan2 fills them.
 */
const names = { Item: null, ItemLan1: '', ItemLan2: 'ماء' };
/**
 * A POSCustomerID stops the filling for CustAddress alone, so the null here stays empty while Item
 * is still filled.
 */
const atCounter = { POSCustomerID: 4, CustAddressLan1: '0551234567', CustAddressLan2: null };

test.each([
  ['Data.Total', '0.00', '1,234.50'],
  ['Data.Total', '', '1234.5'],
  ['Data.Sum', '', '0.3'],
  ['Data.Text', '#,##0', '7.000'],
  ['Data.Empty', '0.00', '0.00'],
  ['Data.Null', '0.00', undefined],
  ['Data.Saved', '', '30/07/2025 2:05 PM'],
  ['Data.Saved', 'Y-m-d', '2025-07-30'],
  ['Data.Phone', '0.00', '920001234'], // the company's, as it is
  ['Missing.Phone', '', '920001234'],
  ['Data.constructor', '', undefined],
  ['Data.Item', '', 'ماء'],
  ['Data.ItemLan1', '', 'ماء'],
  ['Data.ItemLan3', '', 'ماء'],
  ['Data.ItemCode', '', 'ماء!'],
  ['Data.CustAddressLan2', '', undefined], // his e-mail address, and no other name of his phone number
])('%s as %j is %s', (path, StringFormat, text) => {
  const bands = [band(TLK001.detail, [label(path, { StringFormat })])];
  // Phone exists only for the company and is taken from there. Null exists in both, and the row's
  // own null wins, so 'no' must not appear.
  const data = {
    Data: [{ ...record, ...names, ...atCounter }],
    Company: [{ Phone: 920001234, Null: 'no' }],
  };
  // The expression reads ItemLan1, which is empty in the record, so the result holds a name only
  // if names are filled before fields are computed.
  const CalcFields = [{ TableName: 'Data', DataMember: 'ItemCode', Expression: "[ItemLan1] & '!'" }];
  // An array matches only one of the same length, so the empty one demands that nothing was drawn.
  expect(draw([{ ...layout('TLK001', bands), CalcFields }], data, options).marks).toMatchObject(
    text === undefined ? [] : [{ text }],
  );
});

test('pictures and frames stand where they are drawn', () => {
  const box = { x: 5, y: 1, width: 20, height: 8 };
  const controls: Control[] = [
    { kind: 'picture', ...box, binding: binding('Data.Logo') },
    { kind: 'picture', ...box, binding: binding('Data.Missing') },
    { kind: 'picture', ...box, Picture: 'AAAA' },
    { kind: 'line', ...box },
    label('', { ...box, hasBorder: true }),
  ];
  const drawn = (version: PrintLayout['LayoutVersion'], kind: number, dashes: number[]) =>
    draw([layout(version, [band(kind, controls)])], { Data: [{ Logo: 'BBBB' }] }, { ...options, dashes })
      .marks;
  // The frame comes first although its label is the last control. The line, the picture without
  // data and the empty text leave no marks, and this kind of layout ignores the dashes.
  expect(drawn('TLK001', TLK001.reportHeader, [4, 2])).toEqual([
    { kind: 'frame', ...box, dashes: [] },
    { kind: 'picture', ...box, png: 'BBBB' },
    { kind: 'picture', ...box, png: 'AAAA' },
  ]);
  expect(drawn('TLK002', TLK002.reportHeader, [4, 2])[0]).toMatchObject({ dashes: [4, 2] });
  expect(drawn('TLK002', TLK002.reportHeader, [0, 0])[0]).toMatchObject({ dashes: [] });
});

test.each([
  ['Still water', 24, 'Still water', 10],
  ['Still water 600 ml', 24, 'Still water/600 ml', 10],
  ['Still water 600 ml', 20, 'Still water/600 ml', 8.5],
  ['Two\nlines', 24, 'Two/lines', 10],
  ['1,234,567,890.00', 24, '1,234,567,890.00', 7.5],
  ['+966 11 222 33 44 55 66 77 88 99', 24, '+966 11 222 33 44 55 66 77 88 99', 3.75],
  ['Call us: +966 11 222', 40, 'Call us:/+966 11 222', 10],
  ['INV-2027/000123-4567890123456789', 24, 'INV-2027/000123-4567890123456789', 3.75],
  ['word '.repeat(40).trim(), 8, 'word word word word…', 5],
])('%j fits into a box of this height: %i', (Text, height, lines, size) => {
  // The text is passed as an override because the first argument of label would be taken for a
  // field if it had a point, as '1,234,567,890.00' has.
  const bands = [band(TLK001.detail, [label('', { Text, width: 60, height })])];
  const marks = draw([layout('TLK001', bands)], {}, options).marks.filter((mark) => mark.kind === 'text');
  // The slash marks a line break, but the one in the INV number is its own. Its size shows that it
  // stays on one line: 32 letters at 3.75 are exactly 60 wide.
  expect(marks.map(({ text }) => text).join('/')).toBe(lines);
  expect(marks[0]!.font.size).toBe(size);
});

test('a text of a megabyte shows as much as has room, and letters without a size nothing', () => {
  // This makes a million characters, of which only the four words that fit may remain.
  const long = label('', { Text: 'word '.repeat(200_000), width: 60, height: 8 });
  const none = label('', { Text: 'none', FontSize: 0 });
  const { marks } = draw([layout('TLK001', [band(TLK001.detail, [long, none])])], {}, options);
  expect(marks).toMatchObject([{ text: 'word word word word…' }]);
});

test('lines stand in the middle of their box, on the side that the designer wants', () => {
  const box = { x: 100, width: 60, y: 10, height: 40 };
  const places = (TextAligment: Label['TextAligment']) => {
    const text = label('', { ...box, Text: 'Still water 600 ml', TextAligment });
    const { marks } = draw([layout('TLK001', [band(TLK001.detail, [text])])], {}, options);
    return marks.map((mark) => mark.kind === 'text' && [mark.align, mark.x, mark.y]);
  };
  expect(places('left')).toEqual([
    ['left', 100, 24.25],
    ['left', 100, 35.75],
  ]);
  expect(places('center')[0]).toEqual(['center', 130, 24.25]);
  expect(places('right')[0]).toEqual(['right', 160, 24.25]);
});

// The first letter that has a direction decides. Digits of either script and brackets are passed
// over, and a text with nothing else begins on the left.
test.each([
  ['Al Hilal', false],
  ['مياه 600 ml', true],
  ['600 ml مياه', false],
  ['١٢ Al Hilal', false],
  ['12 (شاي)', true],
  ['12.50', false],
])('%s begins on the right: %s', (text, isRightToLeft) => {
  const { marks } = draw([layout('TLK001', [band(TLK001.detail, [label('', { Text: text })])])], {}, options);
  expect(marks).toMatchObject([{ isRightToLeft }]);
});

test('ten thousand rows are sorted, grouped, added up and drawn', () => {
  // Neighbouring rows belong to different groups, so the 100 groups of 100 rows come together only
  // by sorting.
  const many = Array.from({ length: 10_000 }, (_, index) => ({
    Group: index % 100,
    Name: `Item ${index}`,
    Total: 0.1,
  }));
  const { marks, pageStarts } = draw(
    [layout('TLK002', grouped)],
    { Lines: many },
    { ...options, pageHeight: 1000 },
  );
  // The last mark is the page footer and the one before it the report's sum. Adding 0.1 ten
  // thousand times in plain binary numbers would drift away from 1000.
  expect(marks.at(-2)).toMatchObject({ text: '1000' });
  // The details alone are 100,000 high, and headers and footers take room on the pages of 1000 as
  // well, so more than 100 breaks are certain.
  expect(pageStarts.length).toBeGreaterThan(100);
});
