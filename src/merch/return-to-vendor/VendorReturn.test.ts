/*
 * Tries the model of a vendor return alone, with neither screen nor database: a made-up
 * configuration gives it one item, five reasons whose id equals their date mode, and one price.
 * Goods go in as kept ones through the constructor, or through `enter`, `addDate` and
 * `removeDate`, and are read back as quantities, values, lines and messages. Each case makes its
 * own return, so none depends on what another has entered.
 */
import { expect, test } from 'vitest';
import { round } from '../../core/utils/numbers.ts';
import { type KeptGoods, type VendorItem, type VendorReason, VendorReturn } from './VendorReturn.ts';

const [MARCH, APRIL] = ['20260301000000000', '20260401000000000'];
/**
 * The id is enough here: goods are looked up by it, and the price is asked with it.
 */
const item = { ItemID: 7 } as VendorItem;

/** A return with one reason for each way in which dates are asked. */
const newReturn = (kept: readonly KeptGoods[] = [], price = 1) =>
  new VendorReturn(
    {
      items: [item],
      reasons: [1, 2, 3, 4, 5].map(
        (mode) =>
          ({ ItemStatusID: 2, ItemStatusReasonID: mode, ItemStatusReasonDateModeID: mode }) as VendorReason,
      ),
      priceOf: () => price,
      toMoney: (value) => round(value, 2),
    },
    kept,
  );

const NEEDED = 'RequiredDateQty';
const DIFFERS = 'SelectedAndRequiredQtyNotMatch';

test.each([
  // [mode, typed, quantities of its dates, and what is wrong then]
  [1, 5, [], NEEDED],
  [2, 5, [], undefined],
  [3, 5, [], undefined],
  [4, 5, [], NEEDED],
  [5, 5, [], undefined],
  [1, 5, [2, 3], undefined],
  [3, 24, [12], DIFFERS],
  [4, 24, [12], DIFFERS],
  [5, 0, [12], DIFFERS],
  // The vendor does not want to know dates any more.
  [2, 24, [12], undefined],
] as const)(
  'with mode %i, %i typed and dates for %j, %s is wrong',
  (ItemStatusReasonID, typed, dated, wrong) => {
    // These go through `restoreItem`. Under mode 2 it drops the dates and keeps the typed 24, so
    // there is nothing left to differ from. A typed 0 counts as typed: it stands against the dated
    // 12 in mode 5.
    const goods = newReturn([
      {
        ItemID: 7,
        ItemStatusID: 2,
        ItemStatusReasonID,
        typed,
        dated: dated.map((ItemQty, at) => ({
          ItemQty,
          ProductionDate: MARCH,
          ExpiryDate: [MARCH, APRIL][at]!,
        })),
      },
    ]);
    expect(goods.unclear?.unclear).toBe(wrong);
    expect(goods.quantityOf(item)).toBe(typed);
  },
);

// 5 and 2 make 7 without anything typed. In mode 4 the last day also takes the place of the
// production date, so March/April and April/April both become April/April, and the second is
// refused.
test('dates make up the quantity, and none is there twice: by its last day alone where the vendor wants no other', () => {
  const goods = newReturn();
  const [both, , , lastDay] = goods.reasonsOf(item);
  const first = goods.addDate(both!, { ProductionDate: MARCH, ExpiryDate: '20260401093000000' })!;
  expect(goods.addDate(both!, { ProductionDate: '20260301180000000', ExpiryDate: APRIL })).toBeUndefined();
  const second = goods.addDate(both!, { ProductionDate: APRIL, ExpiryDate: APRIL })!;
  goods.enter(first, 5);
  goods.enter(second, 2);
  expect(goods.quantityOf(item)).toBe(7);
  goods.removeDate(first);
  goods.removeDate(second);
  expect(goods.quantityOf(item)).toBe(0);
  expect(goods.addDate(lastDay!, { ProductionDate: MARCH, ExpiryDate: APRIL })).toBeDefined();
  expect(goods.addDate(lastDay!, { ProductionDate: APRIL, ExpiryDate: APRIL })).toBeUndefined();
});

// Each line is rounded before they are added: 0.335 becomes 0.34, and two of them 0.68. Rounding
// only the sum would give 0.67.
test('a return is worth what its lines are worth on paper', () => {
  const goods = newReturn([], 0.335);
  const [, plain, optional] = goods.reasonsOf(item);
  goods.enter(plain!, 1);
  goods.enter(optional!, 1);
  expect([goods.valueOfGoods(plain!), goods.valueOf(item), goods.total]).toEqual([0.34, 0.68, 0.68]);
});

test('goods that were saved for a reason which the company has given up since are still there', () => {
  const former = { ItemID: 7, ItemStatusID: 2, ItemStatusReasonID: 99, typed: 3, dateMode: 0, dated: [] };
  const goods = newReturn([former]);
  expect(goods.lines.map(({ ItemQty, reason }) => [ItemQty, reason.ItemStatusReasonID])).toEqual([[3, 99]]);
  expect(goods.kept).toEqual([former]);
});
