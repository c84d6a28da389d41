/*
 * Checks how `lineRows` splits a line into rows by state, serial, batch and invoice, and that
 * nothing is lost in the split. Each case enters quantities into a fresh test voucher, and the
 * rows are compared twice: their quantities with the table of cases, their amounts with the line
 * itself. A second test returns goods that were sold on two invoices at different terms.
 */
import { expect, test } from 'vitest';
import type { StockPlace } from '../../../../documents/places.ts';
import type { PartEntries } from '../../lines.ts';
import { startVoucher } from '../../testVoucher.ts';
import type { Stamp } from '../stamp.ts';
import { lineRows } from './documentRows.ts';

/**
 * Only what `lineRows` reads of a stamp, hence the cast.
 */
const stamp = {
  date: '',
  fiscDate: '',
  madeBy: { YearID: 2026 },
  noBatch: '-',
  numbers: {},
} as object as Stamp;

/**
 * Without `places` the voucher keeps those that `startVoucher` gives it, and without `batches` no
 * batch rows are expected.
 */
interface Case {
  places?: Partial<StockPlace>[];
  entered: Partial<PartEntries>;
  /** The quantities of each row, and of each row of a batch: sold and free. */
  rows: [ItemQty: number, free: number][];
  batches?: [ItemQty: number, free: number][];
}

/**
 * Only 7 are in this state, so 10 sold and 3 free take 7 from here, and the other 3 and the free
 * ones from the dented goods.
 */
const good = { ItemStatusID: 0, ExistQty: 7 };
const dented = { ItemStatusID: 2, ExistQty: 30 };
const batches = { BatchTrackingModeID: 3 };

const cases: Record<string, Case> = {
  'from one place': { entered: { ItemQty: 7, BonusQty: 1 }, rows: [[7, 1]] },
  'from two states': {
    places: [good, dented],
    entered: { ItemQty: 10, BonusQty: 3 },
    rows: [
      [7, 0],
      [3, 3],
    ],
  },
  'one by one': {
    places: ['A', 'B', 'C'].map((ItemBatch) => ({ ItemBatch, ItemStatusID: 0, ExistQty: 1 })),
    entered: { ItemQty: 3, ItemPriceUnit1: 0.333, ItemDiscountPer: 0.1 },
    rows: [
      [1, 0],
      [1, 0],
      [1, 0],
    ],
  },
  'two batches in one state': {
    places: [
      { ...good, BatchID: 5, ItemBatch: 'A' },
      { ...dented, ItemStatusID: 0, BatchID: 6, ItemBatch: 'B' },
    ],
    entered: { ItemQty: 10, BonusQty: 3 },
    rows: [[10, 3]],
    batches: [
      [7, 0],
      [3, 3],
    ],
  },
  'given away, and taxed all the same': {
    places: [good, dented],
    entered: { BonusQty: 10 },
    rows: [
      [0, 7],
      [0, 3],
    ],
  },
};

type Stored = Record<`Invoice${keyof typeof sums}`, number>;

/**
 * Columns of a row, less their `Invoice`, with the value of the line that they must add up to.
 */
const sums = {
  ItemQtyPriceVal: 'ItemQtyPriceVal',
  ItemTotalDiscountVal: 'ItemTotalDiscountVal',
  ItemTaxBonusVal: 'ItemTaxBonusVal',
  ItemTaxVal: 'ItemTaxVal',
  ItemTotalVal: 'ItemTotalVal',
} as const;

test.each(Object.entries(cases))('%s, to the cent', async (_, { places, entered, ...expected }) => {
  const { voucher, lines } = await startVoucher([{ ...batches, ...(places && { places }) }], {
    terms: { isTaxBonusApplicable: true },
  });
  const line = lines[0]!;
  // The cash discount gives each case an amount that has to be shared out among its rows.
  voucher.enter(line, 'Invoice', { CashDiscountPer: 0.07, ...entered });

  const stored = lineRows({ voucher, part: 'Invoice', line, stamp });
  for (const [kind, rows] of Object.entries(stored) as [keyof typeof stored, Record<string, number>[]][]) {
    const quantities = rows.map((row) => [row.InvoiceItemQty, row.InvoiceItemBonusTotalQty]);
    expect(quantities).toEqual(expected[kind] ?? []);
    // Without batches there are no rows to add up, and their sum of 0 would not match the line.
    if (rows.length === 0) continue;
    for (const row of rows) {
      const { InvoiceItemQtyPriceVal, InvoiceItemTaxVal, InvoiceItemTotalDiscountVal } = row as Stored;
      // Each row must add up by itself too, not only the columns.
      const made = InvoiceItemQtyPriceVal - InvoiceItemTotalDiscountVal + InvoiceItemTaxVal;
      expect(row.InvoiceItemTotalVal).toBeCloseTo(made, 6);
    }
    for (const [column, value] of Object.entries(sums)) {
      const sum = rows.reduce((total, row) => total + row[`Invoice${column}`]!, 0);
      expect(sum, column).toBeCloseTo(line.Invoice[value], 6);
    }
  }
});

test('goods from two invoices are worth in each row what was paid there', async () => {
  // Ten pieces were sold on each invoice at 10: on A at half price with 5% tax, which is 52.5, on
  // B in full with 15%, which is 115.
  const sale = { ItemID: 1, InvoiceType: 4, InvoiceDate: '', ItemQty: 10, ItemPrice: 10, CashDiscountPer: 0 };
  const half = { ...sale, InvoiceID: 1, InvoiceNumber: 'A', ItemDiscountPer: 0.5, ItemTaxPer: 0.05 };
  const full = { ...sale, InvoiceID: 2, InvoiceNumber: 'B', ItemDiscountPer: 0, ItemTaxPer: 0.15 };
  const returnPlaces = [{ ItemStatusID: 0, ExistQty: 15 }, dented];
  const { voucher, lines } = await startVoucher([{ rfmi: [half, full], returnPlaces }], {
    featureCode: 'MULR',
  });
  const line = lines[0]!;
  voucher.enter(line, 'Return', { ItemQty: 20 });
  const [good, damaged] = line.Return.places;
  voucher.take(line, 'Return', good!, { ItemQty: 15 });
  voucher.take(line, 'Return', damaged!, { ItemQty: 5 });
  expect(line.ReturnItemTotalVal).toBe(52.5 + 115);
  const { rows } = lineRows({ voucher, part: 'Return', line, stamp });
  // The invoices are used up in order: the 15 good pieces take all 10 of A and 5 of B, and the 5
  // damaged ones the rest of B, so 115 is halved into 57.5 twice.
  expect(rows).toMatchObject([
    { InvoiceNumber: 'A', ReturnItemQty: 10, ReturnItemTaxPer: 0.05, ReturnItemTotalVal: 52.5 },
    { InvoiceNumber: 'B', ReturnItemQty: 5, ReturnItemTaxPer: 0.15, ReturnItemTotalVal: 57.5 },
    { InvoiceNumber: 'B', ReturnItemQty: 5, ReturnItemTaxPer: 0.15, ReturnItemTotalVal: 57.5 },
  ]);
});
