/** A coupon of a booklet that goods were delivered for is used for everybody. */
import type { BookletCoupon, BookletCouponDetail } from '../../src/data/tables/booklets.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';

const USED = 2;

export default effect((data, { uploaded }) => {
  const used = new Set(
    uploaded<BookletCouponDetail>('bfruBookletCouponDetail')
      .filter(({ BookletCouponStatusID }) => BookletCouponStatusID === 'A')
      .map(({ GeneratedBookletCouponID }) => GeneratedBookletCouponID),
  );
  for (const coupon of tableOf<BookletCoupon>(data, 'bfrdGeneratedBookletCoupon')) {
    if (used.has(coupon.GeneratedBookletCouponID)) coupon.GeneratedBookletCouponStatusID = USED;
  }
});
