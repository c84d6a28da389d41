/** Coupons of the customers' technicians. Each stands for goods, which the salesman hands over for it, once. */
import { madeBy } from './documents.ts';
import { dateTime, decimal, index, int, type Row, table, text } from './table.ts';

/** A code may stand for several items: a row for each. */
export const bfrdCustomerUserCoupon = table('bfrdCustomerUserCoupon', {
  CouponBarcode: text,
  CustomerUserID: int,
  ItemID: int,
  CouponQty: int,
  /** When it was redeemed, wherever that was. */
  CouponRedeemDate: dateTime.null,
});
export type CustomerUserCoupon = Row<typeof bfrdCustomerUserCoupon>;

export const bfruCouponRedeemHeader = table(
  'bfruCouponRedeemHeader',
  {
    CouponRedeemType: int,
    CouponRedeemNumber: text,
    CouponRedeemSerial: int,
    CouponRedeemBarcode: text.null,
    ...madeBy,
    CustomerUserID: int,
    /** "A" is valid, "C" cancelled. */
    CouponRedeemStatusID: text,
    CouponRedeemDate: dateTime,
    CouponRedeemFiscDate: dateTime,
    NoOfCoupons: int,
    Latitude: decimal.null,
    Longitude: decimal.null,
  },
  ['CouponRedeemType', 'CouponRedeemNumber'],
);
export type CouponRedeemHeader = Row<typeof bfruCouponRedeemHeader>;

const redemption = { CouponRedeemType: int, CouponRedeemNumber: text };
const document = ['CouponRedeemType', 'CouponRedeemNumber'] as const;

/** The coupons that were taken. */
export const bfruCouponRedeemDetail = table(
  'bfruCouponRedeemDetail',
  { ...redemption, CouponBarcode: text, ItemID: int, CouponQty: int },
  [...document, 'CouponBarcode', 'ItemID'],
  { document },
);
export type CouponRedeemDetail = Row<typeof bfruCouponRedeemDetail>;

/** The goods that were handed over for them, and where in the van they lay. */
export const bfruCouponRedeemItem = table(
  'bfruCouponRedeemItem',
  { ...redemption, ItemID: int, ItemStatusID: int, BatchID: int, ItemBatch: text, ItemQty: int },
  [...document, 'ItemID', 'ItemStatusID', 'BatchID', 'ItemBatch'],
  { document },
);

export const indexes = [
  index(bfrdCustomerUserCoupon, 'CouponBarcode'),
  index(bfruCouponRedeemDetail, 'CouponBarcode'),
];
