/** Writes what was delivered for coupons. Nothing else changes with it: the booklet was paid for before, and no stock is counted. */
import type { App } from '../../app.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { findUsedCoupon, type WaterCoupon } from './queries.ts';
import './texts.ts';

export async function writeWaterDelivery(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  vou: NumberedVoucher,
  coupons: readonly WaterCoupon[],
): Promise<void> {
  // A download may have brought news of a coupon since it was read.
  const used = await findUsedCoupon(tx, coupons);
  if (used) save.refuse('BookletCouponUsed', used.GeneratedBookletCouponSerial);

  const department = await app.sales.getDepartment(tx);
  const delivery = {
    ...save.madeBy,
    DepartmentID: department?.DepartmentID ?? null,
    CustomerID: app.core.getIntSetting('VisitCustomerID', 0),
    BookletCouponType: vou.VouTypeID,
    BookletCouponNumber: vou.VouNumber,
    BookletCouponStatusID: 'A',
    BookletCouponDate: save.date,
    BookletCouponFiscDate: save.fiscDate,
  };
  const header = {
    ...delivery,
    BookletCouponSerial: vou.CurrentSerial,
    BookletCouponBarcode: vou.VouBarcode,
    BookletCouponNote: null,
    BookletCouponRefNumber: null,
  };
  const lines = coupons.flatMap(({ GeneratedBookletCouponID, items }) =>
    items.map(({ ItemID, ItemQty, ItemUnitListID }) => ({
      ...delivery,
      GeneratedBookletCouponID,
      ItemID,
      ItemQty,
      ItemUnitListID,
      BookletCouponItemNote: null,
    })),
  );
  await save.insertData({ bfruBookletCouponDetail: lines, bfruBookletCouponHeader: [header] });
}
