/** A document that is changed: its rows make room for those that follow under the same number, and what it has changed is taken back. */
import type { App } from '../../../app.ts';
import type { NumberedVoucher } from '../../../core/numbering/numbering.ts';
import { unpost } from '../../../core/product/ledger.ts';
import type { DocumentSave } from '../../../core/product/saveDocument.ts';
import type { DeleteObject, Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import { IS_ONLY_HERE, isOwn } from '../../../data/sync/upload/queries.ts';
import './messages.ts';

export const EDITABLE_ORDER = sql<{ Id: number }, [type: number, number: string]>`
  SELECT Id FROM bfruOrderHeader
  WHERE OrderType = ? AND OrderNumber = ? AND OrderStatusID = 'A' AND ${IS_ONLY_HERE} AND ${isOwn()}`;

const EDITABLE_DISTRIBUTION = sql<{ Id: number }, [type: number, number: string]>`
  SELECT Id FROM bfruDistributionHeader
  WHERE DistType = ? AND DistNumber = ? AND DistStatusID = 'A' AND ${IS_ONLY_HERE} AND ${isOwn()}`;

/** What was found in a shop. All else that can be changed are orders. */
const isFound = ({ VouTypeCode }: NumberedVoucher): boolean =>
  ['DISTRIBUTION', 'SALESOUTCHK'].includes(VouTypeCode);

/** The company has not got it yet. */
export const isReplaceable = async (tx: Transaction, vou: NumberedVoucher): Promise<boolean> => {
  const header = isFound(vou) ? EDITABLE_DISTRIBUTION : EDITABLE_ORDER;
  return (await tx.getRecord(header, vou.VouTypeID, vou.VouNumber)) !== undefined;
};

export async function replaceEdited(
  tx: Transaction,
  save: DocumentSave,
  app: App,
  vou: NumberedVoucher,
): Promise<void> {
  if (!(await isReplaceable(tx, vou)) || !(await unpost(app, tx, [vou]))) save.refuse('VoucherNotEditable');
  await tx.deleteData(isFound(vou) ? rowsOfDistribution(vou) : rowsOfOrder(vou));
}

function rowsOfDistribution({ VouNumber: DistNumber, VouTypeID: DistType }: NumberedVoucher): DeleteObject {
  const found = { DistType, DistNumber };
  return { bfruDistributionHeader: found, bfruDistributionDetail: found };
}

function rowsOfOrder({ VouNumber, VouTypeID }: NumberedVoucher): DeleteObject {
  const order = { OrderType: VouTypeID, OrderNumber: VouNumber };
  const document = { DocumentTypeID: VouTypeID, DocumentNumber: VouNumber };
  return {
    bfruOrderHeader: order,
    bfruOrderDetail: order,
    bfruProOutput: document,
    bfruProInput: document,
    bfruPromotionLoyaltyProgramPointOutput: document,
    bfruAccumulatedPeriodPromotion: document,
    bfruVoucherPicturesData: { VoucherTypeID: VouTypeID, VoucherNumber: VouNumber },
  };
}
