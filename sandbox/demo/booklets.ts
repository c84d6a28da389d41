/** Booklets of coupons for water: a small one, and one for offices that also want juice. Some of its coupons are used. */
import {
  bfrdBookletItem,
  bfrdDepartment,
  bfrdGeneratedBookletCoupon,
} from '../../src/data/tables/booklets.ts';
import { rows } from '../data.ts';
import { demo } from './demo.ts';

/**
 * Item numbers are those that catalogue.ts derives from list positions: 1013 is category 1, first
 * product, third size. Moving a product or size there makes these three point at something else.
 */
const SMALL_WATER = 1013;
const LARGE_WATER = 1014;
const ORANGE_JUICE = 1031;

const booklets = [
  { BookletID: 1, first: 5001, items: { [LARGE_WATER]: 6 } },
  { BookletID: 2, first: 6001, items: { [SMALL_WATER]: 12, [LARGE_WATER]: 6, [ORANGE_JUICE]: 6 } },
];
/**
 * At most 100, as coupon numbers are BookletID * 100 + index: booklet 1 takes 100 to 119, booklet
 * 2 takes 200 to 219.
 */
const COUPONS = 20;
const State = { open: 1, used: 2 };
/**
 * Counted from the start of booklet 2, so serials 6001 to 6003 are used and 6004 is the first open
 * one.
 */
const ALREADY_USED = 3;

export default demo(() => [
  rows(bfrdDepartment, [{ DepartmentID: 1 }]),
  rows(
    bfrdBookletItem,
    booklets.flatMap(({ BookletID, items }) =>
      Object.entries(items).map(([ItemID, ItemQty]) => ({
        BookletID,
        ItemID: Number(ItemID),
        ItemQty,
        ItemUnitListID: Number(ItemID),
      })),
    ),
  ),
  rows(
    bfrdGeneratedBookletCoupon,
    booklets.flatMap(({ BookletID, first }) =>
      Array.from({ length: COUPONS }, (_, index) => ({
        GeneratedBookletCouponID: BookletID * 100 + index,
        GeneratedBookletCouponSerial: first + index,
        GeneratedBookletCouponStatusID: BookletID === 2 && index < ALREADY_USED ? State.used : State.open,
        BookletID,
      })),
    ),
  ),
]);
