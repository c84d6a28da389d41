/*
 * Hands in one to three coupons in one document and accepts the refusal of used ones. The check
 * then looks for a coupon and item that stand twice among the rows with status A.
 */
import type { App } from '../../../src/app.ts';
import type { WaterCoupon } from '../../../src/sales/water-delivery/queries.ts';
import { writeWaterDelivery } from '../../../src/sales/water-delivery/writeWaterDelivery.ts';
import { documentKind } from '../documentKind.ts';
import type { Random } from '../random.ts';

/** There are few coupons, so that many are handed in again: for those nothing may be saved. */
async function save(app: App, random: Random): Promise<void> {
  // Numbers start at 0 to 19 and run on: 19 with three coupons gives 19, 20 and 21.
  const first = random.below(20);
  const coupons = Array.from({ length: 1 + random.below(3) }, (_, index) => {
    const items = [1, 2].map((ItemID) => ({ ItemID, ItemQty: 6, ItemUnitListID: 1 }));
    return { GeneratedBookletCouponID: first + index, GeneratedBookletCouponSerial: first + index, items };
  }) as unknown as WaterCoupon[];
  const saved = app.tolka.saveDocument(async (tx, save) => {
    const vou = await save.takeNumber('WATERDELIVERY');
    await writeWaterDelivery(app, tx, save, vou, coupons);
    return vou;
  });
  // Only the refusal of a used coupon is expected; another error goes on to the caller.
  await saved.catch((error) => {
    if (!String(error).includes('BookletCouponUsed')) throw error;
  });
}

export default documentKind(save, (rowsOf) => {
  const used = rowsOf('bfruBookletCouponDetail')
    .filter(({ BookletCouponStatusID }) => BookletCouponStatusID === 'A')
    .map(({ GeneratedBookletCouponID, ItemID }) => `${GeneratedBookletCouponID}/${ItemID}`);
  // indexOf finds the first place, so in 7/1, 7/2, 7/1 the third entry has index 2 but is found at
  // 0.
  const twice = used.find((coupon, index) => used.indexOf(coupon) !== index);
  if (twice) throw new Error(`Coupon ${twice} was used twice`);
});
