/*
 * Checks prices, extra charges, e-invoice units and document tax through the `tolka` object that
 * `startRules` builds on given table rows. The cases share the `juice` item and overwrite a few of
 * its columns, so that an expected number can be worked out by hand from its packs and prices.
 * Rules that hang on settings get them as rows of `bfrdSetting` or by assignment to
 * `tolka.zatcaSetting`, before the call that reads them.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { PricedItem, TaxGroup } from './pricing.ts';
import { settings, startRules } from './testRules.ts';

// The start date of e-invoicing is compared with the clock, so the day must stand still. With
// `Date` alone faked, real timers still run for whatever awaits them.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 5, 10, 30) }));
afterEach(() => void vi.useRealTimers());

/**
 * `juice` has no unit `PALLET`: it stands for a unit id that the item does not know.
 */
const [PIECE, BOX, CARTON, PALLET] = [11, 12, 13, 14];
/** Pieces, boxes of 12, cartons of 10 boxes. */
const juice = {
  NumberOfUnits: 3,
  ItemUnitID1: PIECE,
  ItemUnitID2: BOX,
  ItemUnitID3: CARTON,
  ItemPackSize12: 12,
  ItemPackSize23: 10,
  PLModeID: 2,
  ItemPriceUnit1: 1,
  ItemPriceUnit2: 10,
  ItemPriceUnit3: 95,
  ItemPriceUnit4: null,
  OrderItemPriceUnit1: 2,
  OrderItemPriceUnit2: 20,
  OrderItemPriceUnit3: 190,
  OrderItemPriceUnit4: 0,
  ItemPriceSmallUnit: BOX,
  ItemEInvoicingUnitID: CARTON,
  ItemUnit1Short: 'PCE',
  ItemUnit2Short: 'BX',
  ItemUnit3Short: 'CT',
};

// In mode 2 a quantity is split into the largest packs first: 145 pieces are a carton, two boxes
// and a piece, 95 + 20 + 1. Fewer `NumberOfUnits` take the larger packs away, so 150 become 12
// boxes and 6 pieces. Halves round up at the third decimal: 3 × 1.1115 = 3.3345 gives 3.335.
describe('the price of a quantity', () => {
  test.each([
    [30, {}, 26],
    [30, { PLModeID: 1 }, 30],
    [145, {}, 95 + 20 + 1],
    [12, { NumberOfUnits: 1 }, 12],
    [150, { NumberOfUnits: 2 }, 120 + 6],
    [0, {}, 0],
    [2.5, {}, 2.5],
    [3, { ItemPriceUnit1: 1.1115 }, 3.335],
    [1, { ItemPriceUnit1: 1.0005 }, 1.001],
    [7, { PLModeID: 1, ItemPriceUnit1: 0.0715 }, 0.501],
    [3, { ItemPriceUnit1: null }, 0],
  ])('%d pieces with %o: %d', async (quantity, changes, price) => {
    const { tolka } = await startRules();
    expect(tolka.getItemPriceQty({ ...juice, ...changes }, quantity)).toBe(price);
  });

  test('by the prices of a screen and in another mode; what is stored is not rounded', async () => {
    const { tolka } = await startRules();
    expect(tolka.getItemPriceQty(juice, 30, 'OrderItemPriceUnit')).toBe(52);
    expect(tolka.getItemPriceQty(juice, 30, 'OrderItemPriceUnit', 1)).toBe(60);
    // Mode 0 counts as no mode given, so the item's own mode 2 holds: two boxes and six pieces,
    // 26.
    expect(tolka.getItemPriceQty(juice, 30, undefined, 0)).toBe(26);
    expect(tolka.getItemPriceQtyForSave({ ...juice, ItemPriceUnit1: 0.33333 }, 3)).toBe(0.99999);
  });

  // The unit price is rounded before it is multiplied: 0.333333 × 1000 = 333.333, against 333.3333
  // unrounded. This takes both a start date that has passed and round mode 2.
  test.each([
    ['after the start', { ZatcaStartDate: '20260301000000000', ZatcaPriceRoundModeID: 2 }, 333.333],
    ['before it', { ZatcaStartDate: '20260401000000000', ZatcaPriceRoundModeID: 2 }, 333.3333],
    ['in another mode', { ZatcaStartDate: '20260301000000000', ZatcaPriceRoundModeID: 1 }, 333.3333],
    ['without e-invoices', undefined, 333.3333],
  ])('rounded for e-invoices: %s', async (_, zatcaSetting, price) => {
    const { tolka } = await startRules();
    tolka.zatcaSetting = zatcaSetting as typeof tolka.zatcaSetting;
    const item = { ...juice, PLModeID: 1, ItemPriceUnit1: 0.3333333 };
    expect(tolka.getItemPriceQtyForSave(item, 1000)).toBe(price);
  });
});

// The pack free of charge is a box of 12. Less than a box is charged whole under either policy;
// beyond it, policy 2 charges the remainder, 130 % 12 = 10, and policy 1 nothing.
test.each([
  [7, 1, 7],
  [12, 2, 0],
  [30, 2, 6],
  [30, 1, 0],
  [130, 2, 10],
])(
  'an extra charge for %i pieces under policy %i is taken of %d',
  async (quantity, ExtraChargePolicy, price) => {
    const { tolka } = await startRules({ bfrdSetting: settings({ ExtraChargePolicy }) });
    expect(tolka.getChargePrice(juice, quantity)).toBe(price);
    // An unknown unit counts as a pack of one piece, which leaves no remainder of a whole
    // quantity.
    expect(tolka.getChargePrice({ ...juice, ItemPriceSmallUnit: PALLET }, quantity)).toBe(0);
  },
);

// Quantity, code and price must fall back together to the smallest unit when the named one is not
// among the item's units, be it unknown or cut off by `NumberOfUnits`. Otherwise an invoice would
// pair one unit's code with another's price.
test.each<[Partial<PricedItem>, number, string, number, number]>([
  [{}, 120, 'CT', 190, 12],
  [{ ItemEInvoicingUnitID: BOX }, 12, 'BX', 20, 1.2],
  [{ ItemEInvoicingUnitID: PALLET }, 1, 'PCE', 2, 0.1],
  [{ NumberOfUnits: 2 }, 1, 'PCE', 2, 0.1],
])('the unit on e-invoices, %#', async (changes, quantity, code, price, byPiece) => {
  const { tolka } = await startRules();
  const item = { ...juice, ...changes };
  expect([
    tolka.getItemEInvoicingUnitQty(item),
    tolka.getItemEInvoicingUnitCode(item),
    tolka.getItemEInvoicingUnitPrice(item, 'OrderItemPriceUnit'),
    tolka.calculateItemEInvoicingUnitPrice(item, 0.1),
  ]).toEqual([quantity, code, price, byPiece]);
});

const group = (changes: Partial<TaxGroup>): TaxGroup => ({
  totalItemQtyPriceVal: 0,
  totalExtrachargeVal: 0,
  totalItemTotalDiscountVal: 0,
  totalItemTaxExciseTotalVal: 0,
  totalItemTaxBonusVal: 0,
  totalItemStampVal: 0,
  ...changes,
});

// For two rates, the first base is 100 + 5 − 10 + 2 = 97 with a tax of 14.55, and the second adds
// 20 and a stamp of 1: 132.55 in total. The tax on bonus goods joins the tax but not the base, and
// a stamp joins the total untaxed: 10 + 1.8 + 0.5 = 12.3.
test.each<[string, [number, Partial<TaxGroup>][], number, number]>([
  ['nothing', [], 0, 0],
  [
    'two rates',
    [
      [
        0.15,
        {
          totalItemQtyPriceVal: 100,
          totalExtrachargeVal: 5,
          totalItemTotalDiscountVal: 10,
          totalItemTaxExciseTotalVal: 2,
        },
      ],
      [0, { totalItemQtyPriceVal: 20, totalItemStampVal: 1 }],
    ],
    14.55,
    132.55,
  ],
  [
    'bonus and stamp',
    [[0.15, { totalItemQtyPriceVal: 10, totalItemTaxBonusVal: 0.3, totalItemStampVal: 0.5 }]],
    1.8,
    12.3,
  ],
  // 0.1 times 0.05 is half a cent, which the trace left by the subtraction would hide.
  [
    'half a cent',
    [[0.05, { totalItemQtyPriceVal: 1_000_000.1, totalItemTotalDiscountVal: 1_000_000 }]],
    0.01,
    0.11,
  ],
])('the tax of a document: %s', async (_, groups, tax, total) => {
  const { tolka } = await startRules({ bfrdSetting: settings({ MoneyRound: 2 }) });
  const totals = tolka.calculateTaxValue(new Map(groups.map(([rate, changes]) => [rate, group(changes)])));
  expect(totals).toEqual({ totalItemTaxVal: tax, totalItemTotalVal: total });
});
