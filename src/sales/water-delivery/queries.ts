/** Coupons as they are read: what each is good for, and whether it has been used. */
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { BookletCoupon, BookletItem } from '../../data/tables/booklets.ts';
import type { Item } from '../../data/tables/items.ts';

/** An item that a coupon is good for, as it is shown. */
export type CouponItem = Item & Pick<BookletItem, 'ItemQty'>;
export interface Coupon extends BookletCoupon {
  items: readonly CouponItem[];
}

const COUPON = sql<BookletCoupon, [serial: number]>`
  SELECT * FROM bfrdGeneratedBookletCoupon WHERE GeneratedBookletCouponSerial = ?`;
const ITEMS = sql<CouponItem, [bookletId: number]>`
  SELECT i.*, b.ItemQty, b.ItemUnitListID FROM bfrdBookletItem b JOIN bfrdItem i ON i.ItemID = b.ItemID
  WHERE b.BookletID = ? ORDER BY b.Id`;

export async function getCoupon(tx: Transaction, serial: number): Promise<Coupon | undefined> {
  const coupon = await tx.getRecord(COUPON, serial);
  return coupon && { ...coupon, items: await tx.getData(ITEMS, coupon.BookletID) };
}

/** The ids come as a JSON list. */
const USED = sql<{ GeneratedBookletCouponID: number }, [ids: string]>`
  SELECT value AS GeneratedBookletCouponID FROM json_each(?)
  WHERE value IN (SELECT GeneratedBookletCouponID FROM bfruBookletCouponDetail WHERE BookletCouponStatusID = 'A')
    OR value IN (SELECT GeneratedBookletCouponID FROM bfrdGeneratedBookletCoupon WHERE GeneratedBookletCouponStatusID = 2)`;

/** The ids of those that goods were delivered for, here or elsewhere. */
export async function getUsedCoupons(tx: Transaction, coupons: readonly BookletCoupon[]): Promise<number[]> {
  const ids = coupons.map(({ GeneratedBookletCouponID }) => GeneratedBookletCouponID);
  return (await tx.getData(USED, JSON.stringify(ids))).map((used) => used.GeneratedBookletCouponID);
}
