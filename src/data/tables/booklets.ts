/** Coupons in booklets, which customers have paid for. Each is good for the same goods, and is used once. */
import { dateTime, index, int, type Row, table, text } from './table.ts';

export const bfrdGeneratedBookletCoupon = table('bfrdGeneratedBookletCoupon', {
  GeneratedBookletCouponID: int,
  /** The number that is printed on the coupon. */
  GeneratedBookletCouponSerial: int,
  /** 1 open, 2 used. */
  GeneratedBookletCouponStatusID: int,
  BookletID: int,
});
export type BookletCoupon = Row<typeof bfrdGeneratedBookletCoupon>;

/** What a coupon of a booklet is good for. */
export const bfrdBookletItem = table('bfrdBookletItem', {
  BookletID: int,
  ItemID: int,
  ItemQty: int,
  ItemUnitListID: int,
});
export type BookletItem = Row<typeof bfrdBookletItem>;

export const bfrdDepartment = table('bfrdDepartment', { DepartmentID: int });
export type Department = Row<typeof bfrdDepartment>;

const delivery = {
  DepartmentID: int.null,
  YearID: int,
  BookletCouponType: int,
  BookletCouponNumber: text,
};
const document = ['BookletCouponType', 'BookletCouponNumber'] as const;

/** A delivery for coupons. */
export const bfruBookletCouponHeader = table(
  'bfruBookletCouponHeader',
  {
    ...delivery,
    BookletCouponSerial: int,
    HHUserID: int,
    VanID: int,
    RouteID: int,
    TodayRouteID: int,
    CustomerID: int,
    BookletCouponBarcode: text.null,
    HHLogJourneyNo: int,
    HHLogVisitNo: int,
    /** "A" is valid, "C" cancelled. */
    BookletCouponStatusID: text,
    BookletCouponNote: text.null,
    BookletCouponRefNumber: text.null,
    BookletCouponDate: dateTime,
    BookletCouponFiscDate: dateTime,
  },
  [...document],
);
export type BookletCouponHeader = Row<typeof bfruBookletCouponHeader>;

/** What was delivered for each coupon. */
export const bfruBookletCouponDetail = table(
  'bfruBookletCouponDetail',
  {
    ...delivery,
    HHUserID: int,
    ItemQty: int,
    VanID: int,
    RouteID: int,
    TodayRouteID: int,
    CustomerID: int,
    ItemID: int,
    GeneratedBookletCouponID: int,
    ItemUnitListID: int,
    HHLogJourneyNo: int,
    HHLogVisitNo: int,
    BookletCouponStatusID: text,
    BookletCouponItemNote: text.null,
    BookletCouponDate: dateTime,
    BookletCouponFiscDate: dateTime,
  },
  [...document, 'GeneratedBookletCouponID', 'ItemID'],
  { document },
);
export type BookletCouponDetail = Row<typeof bfruBookletCouponDetail>;

export const indexes = [
  index(bfrdGeneratedBookletCoupon, 'GeneratedBookletCouponSerial'),
  index(bfruBookletCouponDetail, 'GeneratedBookletCouponID'),
];
