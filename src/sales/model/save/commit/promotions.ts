/** What a customer gets by promotions counts for his next voucher at once, and the log tells of what he has not given back. */
import type { OrderHeader } from '../../../../data/tables/orders.ts';
import { completionOf } from '../../../promotions/engine/EarnedPromotion.ts';
import type { CommitStep } from '../draft.ts';

const countPromotions: CommitStep = async (tx, save, { app, rows, voucher, stamp }) => {
  const { promotion, action } = app;
  for (const order of (rows.bfruOrderHeader ?? []) as OrderHeader[]) {
    // An order that comes from a quotation gives what was promised there.
    const { DocumentType, DocumentNumber, OrderNumber } = order;
    const isFromQuotation = DocumentType && DocumentNumber && DocumentNumber !== OrderNumber;
    if (isFromQuotation) await promotion.withdrawPromotions(tx, DocumentType, DocumentNumber);
  }
  for (const { VouTypeID, VouNumber } of Object.values(stamp.numbers)) {
    await promotion.countPromotions(tx, VouTypeID, VouNumber);
  }
  const vou = stamp.numbers.return;
  if (!vou || completionOf(voucher.promotions?.Return ?? []).isComplete) return;
  await save.demand(action.OnDecreasePromotion(tx, vou.VouNumber, vou.VouTypeID));
};
export default countPromotions;
