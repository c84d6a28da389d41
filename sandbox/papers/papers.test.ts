/*
 * Tests the printed papers from their design to the values that land on them. A small sample of
 * parts goes through design, writeLayouts and readLayouts to check the round trip and the mirrored
 * placing. The tests of quantities and amounts evaluate expressions with getCalculatedFieldsValus
 * on rows made up here. The last test measures the boxes of the finished papers from papers.ts.
 */
import { expect, test } from 'vitest';
import { getCalculatedFieldsValus } from '../../src/printing/drawing/calculatedFields.ts';
import type { Box } from '../../src/printing/drawing/Drawing.ts';
import { readLayouts } from '../../src/printing/drawing/readLayouts.ts';
import type { PrintRow } from '../../src/printing/printData.ts';
import { design, field, money, type Part, page, receipt, row, say } from './design.ts';
import { layouts, pageLayouts } from './papers.ts';
import { byUnits, inUnits } from './parts.ts';
import { writeLayouts } from './writeLayouts.ts';

/**
 * The sample mixes a part without a table and one over Lines, so that the round trip meets a
 * picture, a code, a heading in three languages and an expression with quotes and an ampersand.
 */
const parts: Part[] = [
  { rows: [row({ picture: { png: 'AAEC' }, align: 'start' }, { qr: 'Code.QRCodeData', height: 3 })] },
  {
    over: 'Lines',
    heading: [row(say(['Goods', 'الأصناف', 'Articles'], { bold: true }))],
    rows: [
      row(
        { ...field('Lines.NameLan'), expression: "[ItemNameLan] & '!'" },
        money('Lines.Value', { width: 0.3 }),
      ),
    ],
  },
];

test.each([receipt, page])('what is written is read as it was designed: %o', (sheet) => {
  const designed = design(parts, sheet, 1);
  expect(readLayouts(writeLayouts(designed))).toEqual(designed);
});

test('Arabic papers are mirrored, and figures still end below each other', () => {
  // The receipt offers 560 from x = 8: the figure takes 0.3 × 560 = 168 and the name the other
  // 392. In Arabic they swap sides, so the name starts at 8 + 168 = 176.
  const [english, arabic] = [0, 1].map((language) => design(parts, receipt, language)[1]!.Bands[1]!.Controls);
  expect(english).toMatchObject([
    { x: 8, width: 392, binding: { DataMember: 'NameLan1' }, TextAligment: 'left' },
    { x: 400, width: 168, TextAligment: 'right' },
  ]);
  expect(arabic).toMatchObject([
    { x: 176, width: 392, binding: { DataMember: 'NameLan2' }, TextAligment: 'right' },
    { x: 8, width: 168, TextAligment: 'right' },
  ]);
});

test.each([
  [2, 1, '2 Piece', '2'],
  [30, 2, '2 Box 6 Piece', '2/6'],
  [24, 2, '2 Box', '2/0'],
  [101, 3, '2 Carton 5 Piece', '2/0/5'],
  [13, 3, '1 Box 1 Piece', '1/1'],
])(
  '%i pieces of an item with %i units are written as people count them',
  (Qty, NumberOfUnits, named, short) => {
    // A carton holds 12 × 4 = 48 pieces, so 101 are 2 cartons and 5 pieces. The words skip the
    // empty box, but the short form keeps its 0, or 2/5 would read as boxes.
    const packs = {
      ItemPackSize12: NumberOfUnits > 1 ? 12 : null,
      ItemPackSize23: NumberOfUnits > 2 ? 4 : null,
    };
    const row = {
      Qty,
      NumberOfUnits,
      ...packs,
      ItemUnit1Lan: 'Piece',
      ItemUnit2Lan: 'Box',
      ItemUnit3Lan: 'Carton',
    };
    expect(getCalculatedFieldsValus([row], inUnits('[Qty]'))).toEqual([named]);
    expect(getCalculatedFieldsValus([row], byUnits('[Qty]'))).toEqual([short]);
  },
);

/** A field that a paper computes, for each of these rows. */
function computed(paper: number, field: string, rows: PrintRow[]): unknown[] {
  const { LayoutDesignLan1 } = layouts.find(({ LayoutDocID }) => LayoutDocID === paper)!;
  const fields = readLayouts(LayoutDesignLan1!).flatMap(({ CalcFields }) => CalcFields);
  return getCalculatedFieldsValus(rows, fields.find(({ DataMember }) => DataMember === field)!.Expression);
}

test('what makes the total stands above it, also excise and charges', () => {
  const shown = (header: object) =>
    ['Taxable', 'OthersName', 'Others'].map((name) => computed(63, `Invoice${name}`, [{ ...header }])[0]);
  // Goods come to 50 - 5 = 45. With 103.5 - 13.5 = 90 before tax, 45 remain for charges; with
  // 51.75 - 6.75 = 45 nothing remains, and both name and amount are null.
  const sale = { InvoiceTotalValueWithoutBonus: 50, InvoiceTotalDiscount: 5 };
  expect(shown({ ...sale, InvoiceTotalTax: 13.5, InvoiceNetValue: 103.5 })).toEqual([
    90,
    'Excise, charges',
    45,
  ]);
  expect(shown({ ...sale, InvoiceTotalTax: 6.75, InvoiceNetValue: 51.75 })).toEqual([45, null, null]);
});

test('who pays in other money reads how much of it he has given', () => {
  // The rate turns 374.95 into 99.999, rounded to 100. Payment type 1 hides the check number, and
  // a rate of 1 hides amount and currency.
  const cash = { PaymentType: 1, PaymentTypeLan1: 'Cash', CurrencyNameLan1: 'US dollar', CheckNumber: 'R1' };
  const rows = [
    { ...cash, CheckValue: 374.95, CurrConvRate: 0.2667 },
    { ...cash, CheckValue: 50, CurrConvRate: 1 },
  ];
  expect(computed(3, 'PaidBy', rows)).toEqual(['Cash 100 US dollar', 'Cash']);
});

test.each([...layouts, ...pageLayouts])(
  'on paper $LayoutDocID everything has its place, in all languages',
  (layout) => {
    for (const stream of [layout.LayoutDesignLan1, layout.LayoutDesignLan2, layout.LayoutDesignLan3]) {
      for (const { Bands, width } of readLayouts(stream!)) {
        for (const { Controls, Height } of Bands) {
          const boxes = Controls.filter((control) => control.height > 0);
          expect(boxes.filter((box) => box.x < 0 || right(box) > width || bottom(box) > Height)).toEqual([]);
          // Slicing from the next index compares each pair once. Comparing lists instead of
          // booleans makes a failure show the boxes at fault.
          expect(
            boxes.filter((box, index) => boxes.slice(index + 1).some((other) => overlap(box, other))),
          ).toEqual([]);
        }
      }
    }
  },
);

const right = ({ width, x }: Box) => x + width;
const bottom = ({ height, y }: Box) => y + height;
/**
 * Strict comparisons let boxes touch: one that ends at 400 does not overlap one that starts there.
 */
const overlap = (one: Box, other: Box) =>
  one.x < right(other) && other.x < right(one) && one.y < bottom(other) && other.y < bottom(one);
