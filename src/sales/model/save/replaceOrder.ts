/** An order that is changed: its rows make room for those that follow under the same number. */
import type { App } from '../../../app.ts';
import type { NumberedVoucher } from '../../../core/numbering/numbering.ts';
import type { DocumentSave } from '../../../core/product/saveDocument.ts';
import type { Transaction } from '../../../data/database/types.ts';
import { sql } from '../../../data/sql.ts';
import './messages.ts';

/** It waits for its upload, or the company has refused it: nobody works with it yet. */
const EDITABLE = '(0, 3)';

export const EDITABLE_ORDER = sql<{ Id: number }, [type: number, number: string]>`
  SELECT Id FROM bfruOrderHeader
  WHERE OrderType = ? AND OrderNumber = ? AND OrderStatusID = 'A' AND _IsUploaded IN ${EDITABLE}`;

export async function replaceOrder(
  tx: Transaction,
  save: DocumentSave,
  { promotion }: App,
  { VouNumber, VouTypeID }: NumberedVoucher,
): Promise<void> {
  if (!(await tx.getRecord(EDITABLE_ORDER, VouTypeID, VouNumber))) save.refuse('VoucherNotEditable');
  await promotion.withdrawPromotions(tx, VouTypeID, VouNumber);
  const order = { OrderType: VouTypeID, OrderNumber: VouNumber };
  const document = { DocumentTypeID: VouTypeID, DocumentNumber: VouNumber };
  await tx.deleteData({
    bfruOrderHeader: order,
    bfruOrderDetail: order,
    bfruProOutput: document,
    bfruProInput: document,
    bfruPromotionLoyaltyProgramPointOutput: document,
    bfruAccumulatedPeriodPromotion: document,
  });
}
