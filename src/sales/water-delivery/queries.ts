/** Coupons as they are read: what each is good for, and whether it has been used. */
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { BookletCoupon, BookletItem } from '../../data/tables/booklets.ts';
import type { Item } from '../../data/tables/items.ts';

/** An item that a coupon is good for, and how much of it. */
export type WaterItem = Item & Pick<BookletItem, 'ItemQty'>;
export interface WaterCoupon extends BookletCoupon {
  items: readonly WaterItem[];
}

const COUPON = sql<BookletCoupon, [serial: number]>`
  SELECT * FROM bfrdGeneratedBookletCoupon WHERE GeneratedBookletCouponSerial = ?`;
const ITEMS = sql<WaterItem, [bookletId: number]>`
  SELECT i.*, b.ItemQty, b.ItemUnitListID FROM bfrdBookletItem b JOIN bfrdItem i ON i.ItemID = b.ItemID
  WHERE b.BookletID = ? ORDER BY b.Id`;

export async function findCoupon(tx: Transaction, serial: number): Promise<WaterCoupon | undefined> {
  const coupon = await tx.getRecord(COUPON, serial);
  return coupon && { ...coupon, items: await tx.getData(ITEMS, coupon.BookletID) };
}

/** The ids come as a JSON list. */
const USED = sql<{ id: number }, [ids: string]>`
  SELECT value AS id FROM json_each(?)
  WHERE value IN (SELECT GeneratedBookletCouponID FROM bfruBookletCouponDetail WHERE BookletCouponStatusID = 'A')
    OR value IN (SELECT GeneratedBookletCouponID FROM bfrdGeneratedBookletCoupon WHERE GeneratedBookletCouponStatusID = 2)`;

/** The first of these coupons that goods were delivered for already, here or elsewhere. */
export async function findUsedCoupon(
  tx: Transaction,
  coupons: readonly WaterCoupon[],
): Promise<WaterCoupon | undefined> {
  const ids = coupons.map(({ GeneratedBookletCouponID }) => GeneratedBookletCouponID);
  const used = await tx.getRecord(USED, JSON.stringify(ids));
  return used && coupons[ids.indexOf(used.id)];
}
