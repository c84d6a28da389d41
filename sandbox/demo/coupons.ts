/** Technicians who fit water dispensers, and the coupons that they have collected. One is used already. */
import { bfrdCustomerUserCoupon } from '../../src/data/tables/coupons.ts';
import { bfrdCustomerUser } from '../../src/data/tables/loyalty.ts';
import { inLan, rows } from '../data.ts';
import { customerOnRoute } from './customers.ts';
import { demo } from './demo.ts';

/** On today's route. */
export const TECHNICIANS_PLACE = 9;

const DISPENSER = 12011;
const TEA = 6011;
const COFFEE = 6041;

const technicians = [
  { id: 1, name: ['Jamil Tannous', 'جميل طنوس', 'Jamil Tannous'] },
  { id: 2, name: ['Samir Fares', 'سمير فارس', 'Samir Fares'] },
] as const;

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
    bfrdCustomerUser,
    technicians.map(({ id, name }) => ({
      CustomerUserID: id,
      ...inLan('CustomerUserName', name),
      ReferenceUserID: 900 + id,
      CustomerID: customerOnRoute(days, TECHNICIANS_PLACE),
      NoOfRedeemedCoupons: coupons.filter(([code, technician]) => technician === id && code !== USED).length,
    })),
  ),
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
