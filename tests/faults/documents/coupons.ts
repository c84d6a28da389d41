/*
 * Redeems 1 to 5 pieces on a coupon whose barcode comes from a small pool, and checks over the
 * saved rows that no barcode occurs twice. The number is fetched before the redemption is put
 * together, and without one the run ends.
 */
import type { App } from '../../../src/app.ts';
import type { Coupon } from '../../../src/sales/coupons/queries.ts';
import { RedeemedItem } from '../../../src/sales/coupons/RedeemedItem.ts';
import { confirmRedemption } from '../../../src/sales/coupons/saveRedemption.ts';
import { documentKind } from '../documentKind.ts';
import type { Random } from '../random.ts';
import { COUPON_ITEM, START } from '../smallCompany.ts';

/** There are few coupons, so that many are handed in again: for those nothing may be saved. */
async function save(app: App, random: Random): Promise<void> {
  const numbered = await app.data.transaction((tx) => app.tolka.getOwnerVou(tx, 'COUPONREDEEM'));
  if (!numbered.ok) return;
  const coupon = {
    ItemID: COUPON_ITEM,
    ItemIsService: 0,
    CouponBarcode: `C${random.below(START.coupons)}`,
    CouponQty: 1 + random.below(5),
  } as Coupon;
  const item = new RedeemedItem(coupon, []);
  item.couponItemBarcodes.push(coupon);
  const redemption = {
    CustomerID: 1,
    CustomerUserID: 1,
    items: [item],
    vou: numbered.vou,
    position: undefined,
  };
  // A coupon that is used up or a van that holds too little is an expected refusal and ends the
  // run quietly; other errors are thrown on.
  await confirmRedemption(app, redemption).catch((error) => {
    if (!/CouponUsed|VanHoldsLess/.test(String(error))) throw error;
  });
}

export default documentKind(save, (rowsOf) => {
  const codes = rowsOf('bfruCouponRedeemDetail').map(({ CouponBarcode }) => CouponBarcode);
  // indexOf finds the first place of a code, so a repeated one differs from its own index: in C3,
  // C5, C3 the last has index 2 but is found at 0.
  const twice = codes.find((code, index) => codes.indexOf(code) !== index);
  if (twice) throw new Error(`Coupon ${twice} was redeemed twice`);
});
