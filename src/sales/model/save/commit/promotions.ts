/** What a customer has had by promotions counts for the next voucher at once, and the log tells of what was not given back. */
import { completionOf } from '../../../promotions/engine/earned.ts';
import type { CommitStep } from '../saveVoucher.ts';

const countPromotions: CommitStep = async (tx, save, { app, voucher, stamp }) => {
  for (const { VouTypeID, VouNumber } of Object.values(stamp.numbers)) {
    await app.promotion.updateIssuedBonus(tx, 1, VouTypeID, VouNumber);
  }
  const vou = stamp.numbers.return;
  if (!vou || completionOf(voucher.promotions?.Return ?? []).isComplete) return;
  await save.demand(app.action.OnDecreasePromotion(tx, vou.VouNumber, vou.VouTypeID));
};
export default countPromotions;
