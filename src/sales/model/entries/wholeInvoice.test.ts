/*
 * Returns a whole invoice of one item for each case and compares the paid and free quantities with
 * what is expected. A case states only where it differs from the defaults of the sold line.
 * Objections are collected on the way: one that an approval can settle is granted and any other
 * refused, so a case also shows whether the goods still come back after it.
 */
import { expect, test } from 'vitest';
import type { StockPlace } from '../../../documents/places.ts';
import type { Objection } from '../../../ui/asking/agree.ts';
import type { SoldLine } from '../returns/soldBefore.ts';
import { startVoucher, type TestItem } from '../testVoucher.ts';
import { returnWholeInvoice } from './returnedQuantity.ts';

interface Case {
  item?: TestItem;
  /** Ten were sold, and two given free. */
  sold?: Partial<SoldLine>;
  settings?: Record<string, string | number>;
  /** Paid and free goods, in all and place by place. */
  returned: [paid: number, free: number];
  places?: [paid: number, free: number][];
  /**
   * The approval that is asked for, or else the message. Without it the return must meet no
   * objection at all.
   */
  told?: string;
}

/**
 * What is there of the batch is what was sold of it, paid and free: `batch(1, 6, 2)` has an
 * `ExistQty` of 8.
 */
const batch = (BatchID: number, ItemQty: number, BonusQty: number): Partial<StockPlace> => ({
  ...{ ItemStatusID: 0, BatchID, ItemBatch: `L${BatchID}`, ExistQty: ItemQty + BonusQty },
  sold: { ItemQty, BonusQty, ProQty: 0 },
});
const inBatches = { BatchTrackingModeID: 2, returnPlaces: [batch(1, 6, 2), batch(2, 4, 0)] };
const serials = {
  ItemTypeID: 6,
  returnPlaces: [1, 2, 3, 4, 5].map((n) => ({ ItemStatusID: 0, ItemBatch: `S${n}`, ExistQty: 1 })),
};
/**
 * Three paid and one free take four of the five serials, so the last one stays at nothing.
 */
const few = { InvoiceItemQty: 3, InvoiceItemBonusCustomQty: 1, InvoiceItemBonusTotalQty: 1 };

/**
 * Where `isNetPrice` is false, free goods come back as paid ones: 10 + 2 gives 12 and 0, and in
 * the first batch 6 + 2 gives 8 and 0.
 */
const cases: Record<string, Case> = {
  'free goods as such': { returned: [10, 2], places: [[10, 2]] },
  'free goods that had their part of the price': {
    sold: { isNetPrice: false },
    returned: [12, 0],
    places: [[12, 0]],
  },
  'batch by batch': {
    item: inBatches,
    returned: [10, 2],
    places: [
      [6, 2],
      [4, 0],
    ],
  },
  'batches with their free goods': {
    item: inBatches,
    sold: { isNetPrice: false },
    returned: [12, 0],
    places: [
      [8, 0],
      [4, 0],
    ],
  },
  'each serial once': {
    item: serials,
    sold: few,
    returned: [3, 1],
    places: [
      [1, 0],
      [1, 0],
      [1, 0],
      [0, 1],
      [0, 0],
    ],
  },
  'serials that must be scanned': {
    item: serials,
    sold: few,
    settings: { SerialNumberSelectionAndEntryMode: 6 },
    returned: [0, 0],
    told: 'AddSerialNotAllowed',
  },
  'serials that a supervisor allows': {
    item: serials,
    sold: few,
    settings: { SerialNumberSelectionAndEntryMode: 7 },
    returned: [3, 1],
    told: 'CHANGESERSTATUS',
  },
  blocked: { sold: { InvoiceItemPrice: -1 }, returned: [0, 0], told: 'ItemIsBlock' },
};

test.each(Object.entries(cases))('%s', async (_, { item, sold, settings = {}, returned, places, told }) => {
  const rfi: SoldLine = {
    ...{ InvoiceItemQty: 10, InvoiceItemBonusCustomQty: 2, InvoiceItemBonusTotalQty: 2, isNetPrice: true },
    ...{ InvoiceItemPrice: 1.25, ItemDiscountPer: 0, CashDiscountPer: 0, ItemTaxPer: 0.15 },
    ...sold,
  };
  const { app, voucher, lines } = await startVoucher([{ ...item, rfi }], { featureCode: 'F', settings });
  voucher.rfi = {} as never;
  const objections: Objection[] = [];
  // `push` answers the new length, which is above zero here, so the answer depends on `approval`
  // alone.
  const settle = async (objection: Objection) => objections.push(objection) > 0 && !!objection.approval;
  await returnWholeInvoice({ app, voucher }, { settle });
  const { Return } = lines[0]!;
  expect([Return.ItemQty, Return.BonusQty]).toEqual(returned);
  if (places) expect(Return.places.map(({ ItemQty, BonusQty }) => [ItemQty, BonusQty])).toEqual(places);
  expect(objections.map(({ approval, message }) => approval ?? message)).toEqual(told ? [told] : []);
});
