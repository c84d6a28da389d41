/*
 * Enters returned goods on small test vouchers and compares what the line and its places then
 * hold, and which objections were raised. Two tables drive the larger part: one enters a single
 * quantity, the other brings back a whole invoice. The tests between them make several entries in
 * a row, where each result depends on what the earlier ones left. In place of a user, a `settle`
 * function answers each objection, and in many tests records it too. Tests against an invoice set
 * `voucher.rfi` by hand, since the checks look at the voucher as well as at the line.
 */
import { expect, test } from 'vitest';
import type { StockPlace } from '../../../documents/places.ts';
import type { Objection } from '../../../ui/asking/agree.ts';
import type { Header } from '../header.ts';
import type { PartEntries } from '../lines.ts';
import type { SoldLine } from '../returns/soldBefore.ts';
import type { Terms } from '../terms.ts';
import { startVoucher, type TestItem } from '../testVoucher.ts';
import { enterPlacedQuantity, placesForAll } from './placedQuantity.ts';
import { enterReturnedQuantity, type ReturnedUse, returnWholeInvoice } from './returnedQuantity.ts';

/**
 * With `message` the entry has to be refused, with `approval` it raises an objection and is still
 * taken, and with neither it passes without a word.
 */
interface Case {
  item?: TestItem;
  settings?: Record<string, string | number>;
  terms?: Partial<Terms>;
  header?: Partial<Header>;
  /**
   * Put on the return before the entry under test, without going through the checks.
   */
  before?: Partial<PartEntries>;
  /** Ten were sold for 1.25 each, and two given free. */
  invoice?: Partial<SoldLine> | null;
  use?: ReturnedUse;
  value: number;
  message?: string;
  /** A supervisor has allowed it. */
  approval?: string;
}

/**
 * Free goods now count among the paid ones: 10 sold and 2 free make 12 that may come back as paid,
 * and 13 is too many.
 */
const spread = { isNetPrice: false };
/**
 * One agreed request in the header is enough for `isNotAgreed` to look at the setting
 * `allowEditReturnWithRTV`: 2 refuses the change, 3 asks for an approval.
 */
const request = { SelectedReturnRTVArray: ['RTV00001'] };

const cases: Record<string, Case> = {
  'any quantity may come back': { value: 5_000 },
  'nobody may return for this salesman': {
    terms: { createReturnPriv: false },
    value: 1,
    message: 'NoPrivilegeToCreate',
  },
  'not taken back': { item: { ViewInReturn: 0 }, value: 1, message: 'CantReturnItem' },
  'without a price it is blocked': {
    item: { prices: { PListReturnPrice1: -1 } },
    value: 1,
    message: 'ItemIsBlock',
  },
  'against an invoice its price counts': {
    item: { prices: { PListReturnPrice1: -1 } },
    invoice: {},
    value: 10,
  },
  'no whole carton': {
    item: { DefaultReturnUnit: 2 },
    settings: { EnforceMinUnitPolicy: 1 },
    value: 13,
    message: 'EnforceMinUnit',
  },
  'what an invoice sold': { invoice: {}, value: 10 },
  'more than it sold': { invoice: {}, value: 11, message: 'QtyOverInvoice' },
  'its free goods, where they had their part of the price': { invoice: spread, value: 12 },
  'more than sold and free': { invoice: spread, value: 13, message: 'QtyOverInvoice' },
  'free goods that come back as a bonus already': {
    invoice: spread,
    before: { BonusQty: 2 },
    value: 11,
    message: 'QtyOverInvoice',
  },
  'not on the invoice': { invoice: null, value: 0, message: 'QtyOverInvoice' },
  'agreed in a request': {
    header: request,
    settings: { allowEditReturnWithRTV: 2 },
    value: 1,
    message: 'NotAllowedEditRTV',
  },
  'changed with an approval': {
    header: request,
    settings: { allowEditReturnWithRTV: 3 },
    value: 1,
    approval: 'RETURNEDITRTV',
  },
};

test.each(Object.entries(cases))('%s', async (_, { value, message, approval, use = 'ItemQty', ...given }) => {
  const sold = { InvoiceItemQty: 10, InvoiceItemBonusCustomQty: 2, InvoiceItemBonusTotalQty: 2 };
  const rates = { ItemDiscountPer: 0, CashDiscountPer: 0, ItemTaxPer: 0.15 };
  // An empty object still gives the full invoice line with its defaults, while null and undefined
  // pass through and leave the line without one.
  const rfi = given.invoice && {
    ...sold,
    ...rates,
    InvoiceItemPrice: 1.25,
    isNetPrice: true,
    ...given.invoice,
  };
  const { app, voucher, lines } = await startVoucher([{ ...given.item, ...(rfi && { rfi }) }], {
    featureCode: 'R',
    ...given,
  });
  // The checks shown ask just whether it is there, so an empty object will do. With `invoice:
  // null` the voucher has an invoice that lacks this item, which is why even a quantity of 0 is
  // refused.
  if (given.invoice !== undefined) voucher.rfi = {} as never;
  const line = lines[0]!;
  voucher.change(given.header ?? {});
  // With 2 already back as a bonus, 11 paid ones make 13, over the 12 of the spread invoice,
  // though 11 alone would pass.
  voucher.enter(line, 'Return', given.before ?? {});
  const told: Objection[] = [];
  // `push` returns the new length, so the first half is true each time and serves to record. The
  // answer is yes just for objections that an approval can settle.
  const settle = async (objection: Objection) => told.push(objection) > 0 && objection.approval !== undefined;
  const isTaken = await enterReturnedQuantity({ app, voucher, line, use, value }, { settle });
  expect(told.map((objection) => objection.approval ?? objection.message)).toEqual(
    [approval ?? message].flatMap((one) => one ?? []),
  );
  // A refused entry must leave the quantity untouched at 0.
  expect([isTaken, line.Return[use]]).toEqual(message ? [false, 0] : [true, value]);
});

/**
 * Two states without an upper limit, so that stock does not stop any entry.
 */
const states: Partial<StockPlace>[] = [
  { ExistQty: Number.POSITIVE_INFINITY },
  { ExistQty: Number.POSITIVE_INFINITY },
];
const settle = async () => false;

test('a line has what lies in its states', async () => {
  const { app, voucher, lines } = await startVoucher([{ returnPlaces: states }], { featureCode: 'R' });
  const line = lines[0]!;
  const put = (index: number, value: number) =>
    enterReturnedQuantity(
      { app, voucher, line, use: 'ItemQty', place: line.Return.places[index]!, value },
      { settle },
    );
  await put(0, 5);
  expect([line.ReturnItemQty, line.ReturnSelectedItemQty]).toEqual([5, 5]);
  await put(1, 3);
  expect(line.ReturnItemQty).toBe(8);
  // Typed for the line without a place, the same 8 empties both states. The next entry in a state
  // therefore starts from nothing and gives 7, not 7 on top of the 3 in the other state.
  await enterReturnedQuantity({ app, voucher, line, use: 'ItemQty', value: 8 }, { settle });
  expect(line.ReturnSelectedItemQty).toBe(0);
  await put(0, 7);
  expect([line.ReturnItemQty, line.ReturnSelectedItemQty]).toEqual([7, 7]);
});

test('of a batch comes back what there was of it, in whatever states', async () => {
  // The same five pieces are listed under both states, so the limit has to hold across the two
  // places together.
  const batch = { BatchID: 4, BatchNumber: 'L4', ExistQty: 5 };
  const returnPlaces = [0, 1].map((ItemStatusID) => ({ ...batch, ItemStatusID }));
  const { app, voucher, lines } = await startVoucher([{ BatchTrackingModeID: 2, returnPlaces }]);
  const line = lines[0]!;
  const told: Objection[] = [];
  const put = (index: number, value: number) =>
    enterReturnedQuantity(
      { app, voucher, line, use: 'ItemQty', place: line.Return.places[index]!, value },
      { settle: async (objection) => told.push(objection) < 0 },
    );
  // The entries run one after the other. 3 and 2 use up the batch; raising the second to 3 would
  // make 6 of 5, so it is refused and the line stays at 5.
  expect([await put(0, 3), await put(1, 2), await put(1, 3)]).toEqual([true, true, false]);
  expect(told).toMatchObject([{ message: 'QtyOverBatchQty' }]);
  expect(line.ReturnItemQty).toBe(5);
});

test('a batch that has come back is not chosen again in another state', async () => {
  const batches = [
    { BatchID: 4, BatchNumber: 'L4', ExistQty: 6 },
    { BatchID: 5, BatchNumber: 'L5', ExistQty: 4 },
  ];
  // The places come out as L4 and L5 in the first state, then L4 and L5 in the second, so index 2
  // is L4 again.
  const returnPlaces = [0, 1].flatMap((ItemStatusID) => batches.map((batch) => ({ ...batch, ItemStatusID })));
  const { app, voucher, lines } = await startVoucher([{ BatchTrackingModeID: 2, returnPlaces }]);
  const line = lines[0]!;
  voucher.enter(line, 'Return', { ItemQty: 10 });
  const told: string[] = [];
  const put = (index: number, value: number) =>
    enterPlacedQuantity(
      { app, voucher, line, part: 'Return', use: 'ItemQty', place: line.Return.places[index]!, value },
      { settle: async ({ message }) => told.push(message) < 0 },
    );
  // All 6 of L4 are placed first. Another 4 of it in the second state would make 10 of 6, and for
  // the rest just L5 is offered, once in each state.
  expect([await put(0, 6), await put(2, 4)]).toEqual([true, false]);
  expect(told).toEqual(['QtyOverBatchQty']);
  expect(placesForAll(line, 'Return').map(({ BatchNumber }) => BatchNumber)).toEqual(['L5', 'L5']);
});

test('a replacement is sold as far as it comes back, and comes back only where the van has as much', async () => {
  const rates = { ItemDiscountPer: 0, CashDiscountPer: 0, ItemTaxPer: 0.15, InvoiceItemPrice: 1.25 };
  const sold = { InvoiceItemQty: 40, InvoiceItemBonusCustomQty: 0, InvoiceItemBonusTotalQty: 0 };
  const rfi = { ...sold, ...rates, isNetPrice: true };
  // The invoice sold 40, more than either entry below asks for, so it is not the invoice that
  // refuses the 31.
  const item = { DisableSoldQtyWhenReplacement: 1 as const, rfi };
  const { app, voucher, lines } = await startVoucher([item], { featureCode: 'IF' });
  voucher.rfi = {} as never;
  const line = lines[0]!;
  const back = (value: number) =>
    enterReturnedQuantity({ app, voucher, line, use: 'ItemQty', value }, { settle });
  expect([await back(12), line.InvoiceItemQty, line.ReturnItemQty]).toEqual([true, 12, 12]);
  // The matching sale is entered before the return, so when it is refused both sides keep their
  // 12.
  expect([await back(31), line.InvoiceItemQty, line.ReturnItemQty]).toEqual([false, 12, 12]);
});

interface WholeCase {
  item?: TestItem;
  /** Ten were sold, and two given free. */
  sold?: Partial<SoldLine>;
  settings?: Record<string, string | number>;
  /** Paid and free goods, in all and place by place. */
  returned: [paid: number, free: number];
  /**
   * Compared in the order of the line's places; left out where nothing comes back.
   */
  places?: [paid: number, free: number][];
  told?: string;
}

/**
 * What exists of a batch is its paid and free goods together. `sold` keeps the two apart, which
 * limits each of them when the invoice has net prices.
 */
const batch = (BatchID: number, ItemQty: number, BonusQty: number): Partial<StockPlace> => ({
  ItemStatusID: 0,
  BatchID,
  ItemBatch: `L${BatchID}`,
  ExistQty: ItemQty + BonusQty,
  sold: { ItemQty, BonusQty, ProQty: 0 },
});
/**
 * Together the batches hold the 10 paid and 2 free of the default invoice. With spread prices the
 * first takes 8 as paid, its 6 and 2 together.
 */
const inBatches = { BatchTrackingModeID: 2, returnPlaces: [batch(1, 6, 2), batch(2, 4, 0)] };
/**
 * Five serials of one piece each, without `sold`, so a place has room for one paid or one free
 * piece. With 3 paid and 1 free to place, the first three take the paid ones, the fourth the free
 * one, and the fifth stays empty.
 */
const serials = {
  ItemTypeID: 6,
  returnPlaces: [1, 2, 3, 4, 5].map((n) => ({ ItemStatusID: 0, ItemBatch: `S${n}`, ExistQty: 1 })),
};
const few = { InvoiceItemQty: 3, InvoiceItemBonusCustomQty: 1, InvoiceItemBonusTotalQty: 1 };

/**
 * At most one objection is expected per case. A refused paid quantity ends the work on that line,
 * so its free goods raise no second one.
 */
const wholeCases: Record<string, WholeCase> = {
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

test.each(Object.entries(wholeCases))(
  '%s',
  async (_, { item, sold, settings = {}, returned, places, told }) => {
    const rfi: SoldLine = {
      InvoiceItemQty: 10,
      InvoiceItemBonusCustomQty: 2,
      InvoiceItemBonusTotalQty: 2,
      isNetPrice: true,
      InvoiceItemPrice: 1.25,
      ItemDiscountPer: 0,
      CashDiscountPer: 0,
      ItemTaxPer: 0.15,
      ...sold,
    };
    const { app, voucher, lines } = await startVoucher([{ ...item, rfi }], { featureCode: 'F', settings });
    // Set as well as the line's own `rfi`: `returnWholeInvoice` picks its lines by the latter,
    // while checks such as `isOnInvoice` apply when the voucher has one.
    voucher.rfi = {} as never;
    const objections: Objection[] = [];
    const settle = async (objection: Objection) => objections.push(objection) > 0 && !!objection.approval;
    await returnWholeInvoice({ app, voucher }, { settle });
    const { Return } = lines[0]!;
    expect([Return.ItemQty, Return.BonusQty]).toEqual(returned);
    if (places) expect(Return.places.map(({ ItemQty, BonusQty }) => [ItemQty, BonusQty])).toEqual(places);
    expect(objections.map(({ approval, message }) => approval ?? message)).toEqual(told ? [told] : []);
  },
);
