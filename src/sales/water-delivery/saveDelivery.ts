/** Records what was delivered for coupons. It looks once more whether one of them has been used meanwhile. */
import type { App } from '../../app.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import { type Coupon, getUsedCoupons } from './queries.ts';
import './texts.ts';

export interface Delivery {
  CustomerID: number;
  /**
   * The number as the user saw it; the one that is saved comes from takeNumber.
   */
  vou: NumberedVoucher;
  coupons: readonly Coupon[];
}

/** Answers the number that it has got; nothing when it was refused, and the user knows why. */
export const saveDelivery = (
  app: App,
  { CustomerID, coupons, vou: shown }: Delivery,
): Promise<NumberedVoucher | undefined> =>
  app.tolka.saveDocument(async (tx, save) => {
    // Checked in the transaction that also writes, and only the first coupon found is reported.
    const [used] = await getUsedCoupons(tx, coupons);
    // When none is used, `used` is undefined and no coupon matches, so nothing is refused.
    const coupon = coupons.find(({ GeneratedBookletCouponID }) => GeneratedBookletCouponID === used);
    if (coupon) save.refuse('BookletCouponUsed', coupon.GeneratedBookletCouponSerial);

    // Taken after the check. From here on only `vou` counts, for the lines, the header and the
    // answer alike.
    const vou = await save.takeNumber(shown);
    const department = await app.sales.getDepartment(tx);
    // Shared by the header and all lines, so that both carry the same number, date and customer.
    // Without a department the field is null.
    const delivery = {
      DepartmentID: department?.DepartmentID ?? null,
      ...save.madeBy,
      BookletCouponType: vou.VouTypeID,
      BookletCouponNumber: vou.VouNumber,
      CustomerID,
      BookletCouponStatusID: 'A',
      BookletCouponDate: save.date,
      BookletCouponFiscDate: save.fiscDate,
    };
    // One line for each item of each coupon, and one header: two coupons with one item and one
    // with three make five lines.
    await save.insertData({
      bfruBookletCouponDetail: coupons.flatMap(({ GeneratedBookletCouponID, items }) =>
        items.map(({ ItemID, ItemQty, ItemUnitListID }) => ({
          ...delivery,
          GeneratedBookletCouponID,
          ...{ ItemID, ItemQty, ItemUnitListID, BookletCouponItemNote: null },
        })),
      ),
      bfruBookletCouponHeader: [
        {
          ...delivery,
          BookletCouponSerial: vou.CurrentSerial,
          BookletCouponBarcode: vou.VouBarcode,
          BookletCouponNote: null,
          BookletCouponRefNumber: null,
        },
      ],
    });
    return vou;
  });
