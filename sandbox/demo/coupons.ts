/** Coupons that technicians have collected for fitting water dispensers. One is used already. */
import { bfrdCustomerUserCoupon } from '../../src/data/tables/coupons.ts';
import { rows } from '../data.ts';
import { demo } from './demo.ts';

const DISPENSER = 12011;
const TEA = 6011;
const COFFEE = 6041;

/** The code with its holder, and what he gets. */
const coupons: readonly [code: string, technician: number, item: number, quantity: number][] = [
  ['TC1001', 1, TEA, 2],
  ['TC1002', 1, TEA, 2],
  ['TC1003', 1, DISPENSER, 1],
  ['TC1004', 1, COFFEE, 1],
  ['TC2001', 2, COFFEE, 1],
  ['TC2002', 2, TEA, 1],
];
const USED = 'TC1004';

export default demo(({ days }) => [
  rows(
    bfrdCustomerUserCoupon,
    coupons.map(([CouponBarcode, CustomerUserID, ItemID, CouponQty]) => ({
      CouponBarcode,
      CustomerUserID,
      ItemID,
      CouponQty,
      CouponRedeemDate: CouponBarcode === USED ? days.at(-9, 11) : null,
    })),
  ),
]);
