/** Coupons as they are scanned, and whether somebody has had their goods already. */
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { CustomerUserCoupon } from '../../data/tables/coupons.ts';
import type { Item } from '../../data/tables/items.ts';

/** With the item that its holder gets for it. */
export type Coupon = Omit<CustomerUserCoupon, 'CouponRedeemDate'> & Item;

/** The codes come as a JSON list. */
const COUPONS = sql<Coupon, [codes: string]>`
  SELECT i.*, c.CouponBarcode, c.CustomerUserID, c.CouponQty
  FROM json_each(?) code JOIN bfrdCustomerUserCoupon c ON c.CouponBarcode = code.value
  JOIN bfrdItem i ON i.ItemID = c.ItemID ORDER BY code.key, c.Id`;
export const getCoupons = (tx: Transaction, codes: readonly string[]): Promise<Coupon[]> =>
  tx.getData(COUPONS, JSON.stringify(codes));

interface UsedCoupon {
  CouponBarcode: string;
  CouponRedeemDate: string;
}

const USED = sql<UsedCoupon, [codes: string]>`
  WITH code AS (SELECT value FROM json_each(?))
  SELECT d.CouponBarcode, h.CouponRedeemDate FROM code JOIN bfruCouponRedeemDetail d ON d.CouponBarcode = code.value
  JOIN bfruCouponRedeemHeader h ON h.CouponRedeemType = d.CouponRedeemType AND h.CouponRedeemNumber = d.CouponRedeemNumber
  WHERE h.CouponRedeemStatusID = 'A'
  UNION SELECT c.CouponBarcode, c.CouponRedeemDate FROM code JOIN bfrdCustomerUserCoupon c ON c.CouponBarcode = code.value
  WHERE c.CouponRedeemDate <> ''`;

/** Those that were redeemed, here or elsewhere: nobody gets anything for them again. */
export const getUsedCoupons = (tx: Transaction, codes: readonly string[]): Promise<UsedCoupon[]> =>
  tx.getData(USED, JSON.stringify(codes));

/** The codes of a scan. A label carries one coupon, or a list of several: `[{"coupons":[{"coupon_serial":"C1"}]}]`. */
export function couponCodes(scan: string): string[] {
  if (!scan.includes('[{')) return [scan];
  try {
    const sheets = JSON.parse(scan) as { coupons?: { coupon_serial?: string | number }[] }[];
    return sheets.flatMap(({ coupons = [] }) => coupons.map((one) => String(one.coupon_serial ?? '')));
  } catch {
    return [];
  }
}
