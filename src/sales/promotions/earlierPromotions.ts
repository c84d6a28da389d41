/** What the promotions of an earlier invoice gave, less what was taken back with goods that were returned from it. */
import type { Transaction } from '../../data/database/types.ts';
import { sql } from '../../data/sql.ts';
import type { EarlierInvoice } from '../../data/tables/earlierInvoices.ts';
import type { EarlierOutput, EarlierPoints, EarlierPromotion } from '../../data/tables/promotions.ts';
import type { InvoicePromotions } from '../model/earlierInvoice.ts';

const DEFINITIONS = sql<EarlierPromotion, [invoiceId: number]>`
  SELECT * FROM bfrdInvoicePromotionDefinitionHistory WHERE ProGuid IN (
    SELECT ProGuid FROM bfrdInvoicePromotionOutputHistory WHERE InvoiceID = ?1
    UNION SELECT ProGuid FROM bfrdInvoicePromotionPointHistory WHERE InvoiceID = ?1)`;

/** Returns from the invoice that were made here since the download. */
const RETURNED = `JOIN bfruReturnHeader r ON r.ReturnType = b.DocumentTypeID AND r.ReturnNumber = b.DocumentNumber
  AND r.ReturnStatusID = 'A' AND r.ReturnInvoiceType = ?2 AND r.ReturnInvoiceNumber = ?3 AND r.ReturnDate > ?4`;

type Asked = [invoiceId: number, type: number, number: string, lastSync: string];

const OUTPUTS = sql<EarlierOutput, Asked>`
  SELECT o.ProID, o.ItemID, o.BatchID,
    MAX(0, o.TotalBonusQty - COALESCE(SUM(b.TotalBonusQty), 0)) AS TotalBonusQty,
    MAX(0, o.TotalDiscountVal - COALESCE(SUM(b.TotalDiscountVal), 0)) AS TotalDiscountVal
  FROM bfrdInvoicePromotionOutputHistory o
  LEFT JOIN (SELECT b.* FROM bfruProOutput b ${RETURNED}) b
    ON b.ProID = o.ProID AND b.ItemID = o.ItemID AND b.BatchID = o.BatchID
  WHERE o.InvoiceID = ?1 GROUP BY o.Id`;

const POINTS = sql<EarlierPoints, Asked>`
  SELECT o.ProID, o.LoyaltyProgramID, o.AccumulatedPeriodID,
    MAX(0, o.PointQty - COALESCE(SUM(b.PointQty), 0)) AS PointQty
  FROM bfrdInvoicePromotionPointHistory o
  LEFT JOIN (SELECT b.* FROM bfruPromotionLoyaltyProgramPointOutput b ${RETURNED}) b
    ON b.ProID = o.ProID AND b.LoyaltyProgramID = o.LoyaltyProgramID
  WHERE o.InvoiceID = ?1 GROUP BY o.Id`;

export async function readInvoicePromotions(
  tx: Transaction,
  {
    InvoiceID,
    InvoiceNumber,
    InvoiceType,
  }: Pick<EarlierInvoice, 'InvoiceID' | 'InvoiceType' | 'InvoiceNumber'>,
): Promise<InvoicePromotions> {
  const asked: Asked = [InvoiceID, InvoiceType, InvoiceNumber, tx.getSetting('lastSync') ?? ''];
  return {
    InvoicePromotionDefinition: await tx.getData(DEFINITIONS, InvoiceID),
    InvoicePromotionOutput: await tx.getData(OUTPUTS, ...asked),
    InvoicePromotionInput: [],
    InvoiceLoyaltyPointPromotionOutput: await tx.getData(POINTS, ...asked),
  };
}
