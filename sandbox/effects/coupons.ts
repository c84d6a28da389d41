/** A coupon that was redeemed is used for everybody. */
import type {
  CouponRedeemDetail,
  CouponRedeemHeader,
  CustomerUserCoupon,
} from '../../src/data/tables/coupons.ts';
import type { CustomerUser } from '../../src/data/tables/loyalty.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';

export default effect((data, { uploaded }) => {
  // Keyed by number, because the lines carry the barcode while status and date stand in the
  // header.
  const valid = new Map(
    uploaded<CouponRedeemHeader>('bfruCouponRedeemHeader')
      .filter(({ CouponRedeemStatusID }) => CouponRedeemStatusID === 'A')
      .map((header) => [header.CouponRedeemNumber, header]),
  );
  const coupons = tableOf<CustomerUserCoupon>(data, 'bfrdCustomerUserCoupon');
  for (const { CouponBarcode, CouponRedeemNumber } of uploaded<CouponRedeemDetail>(
    'bfruCouponRedeemDetail',
  )) {
    const CouponRedeemDate = valid.get(CouponRedeemNumber)?.CouponRedeemDate;
    // Lines whose header was not accepted find no date and leave the coupon open.
    if (!CouponRedeemDate) continue;
    // Goes through all coupons without stopping, since several rows may share a barcode.
    for (const coupon of coupons)
      if (coupon.CouponBarcode === CouponBarcode) Object.assign(coupon, { CouponRedeemDate });
  }
  for (const technician of tableOf<CustomerUser>(data, 'bfrdCustomerUser')) {
    const open = coupons.filter(
      (one) => one.CustomerUserID === technician.CustomerUserID && !one.CouponRedeemDate,
    );
    // Has to follow the loop above, so that coupons just redeemed drop out. Open rows with
    // barcodes A, A and B count as 2.
    technician.NoOfRedeemedCoupons = new Set(open.map(({ CouponBarcode }) => CouponBarcode)).size;
  }
});
