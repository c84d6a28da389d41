/** A document that is changed: its rows make room for those that follow under the same number. */
import type { App } from '../../../app.ts';
import type { NumberedVoucher } from '../../../core/numbering/numbering.ts';
import type { DocumentSave } from '../../../core/product/saveDocument.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import { IS_ONLY_HERE } from '../../../data/sync/upload/queries.ts';
import { changeSuggestions, type FoundGoods } from './commit/suggestedOrder.ts';
import './messages.ts';

export const EDITABLE_ORDER = sql<{ Id: number }, [type: number, number: string]>`
  SELECT Id FROM bfruOrderHeader
  WHERE OrderType = ? AND OrderNumber = ? AND OrderStatusID = 'A' AND ${IS_ONLY_HERE}`;

const EDITABLE_DISTRIBUTION = sql<{ CustomerID: number }, [type: number, number: string]>`
  SELECT CustomerID FROM bfruDistributionHeader
  WHERE DistType = ? AND DistNumber = ? AND DistStatusID = 'A' AND ${IS_ONLY_HERE}`;

const LINES = sql<FoundGoods, [type: number, number: string]>`
  SELECT * FROM bfruDistributionDetail WHERE DistType = ? AND DistNumber = ?`;

/** What was found in a shop. All else that can be changed are orders. */
const FOUND = ['DISTRIBUTION', 'SALESOUTCHK'];

/** The company has not got it yet. */
export const isReplaceable = async (
  tx: Transaction,
  { VouNumber, VouTypeCode, VouTypeID }: NumberedVoucher,
): Promise<boolean> => {
  const header = FOUND.includes(VouTypeCode) ? EDITABLE_DISTRIBUTION : EDITABLE_ORDER;
  return (await tx.getRecord<object, [number, string]>(header, VouTypeID, VouNumber)) !== undefined;
};

export const replaceEdited = (
  tx: Transaction,
  save: DocumentSave,
  app: App,
  vou: NumberedVoucher,
): Promise<void> =>
  FOUND.includes(vou.VouTypeCode) ? replaceDistribution(tx, save, vou) : replaceOrder(tx, save, app, vou);

async function replaceDistribution(
  tx: Transaction,
  save: DocumentSave,
  { VouNumber: DistNumber, VouTypeCode, VouTypeID: DistType }: NumberedVoucher,
): Promise<void> {
  const header = await tx.getRecord(EDITABLE_DISTRIBUTION, DistType, DistNumber);
  if (!header) return save.refuse('VoucherNotEditable');
  // What is found now lowers the suggested order in its place.
  const before = VouTypeCode === 'DISTRIBUTION' ? await tx.getData(LINES, DistType, DistNumber) : [];
  await changeSuggestions(tx, header.CustomerID, before, 1);
  const found = { DistType, DistNumber };
  await tx.deleteData({ bfruDistributionHeader: found, bfruDistributionDetail: found });
}

async function replaceOrder(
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
    bfruVoucherPicturesData: { VoucherTypeID: VouTypeID, VoucherNumber: VouNumber },
  });
}
