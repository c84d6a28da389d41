/** What the promotions of an earlier invoice gave, less what was taken back with goods that were returned from it. */
import { countedReturns, isUncounted, NONE_COUNTED } from '../../core/product/countedReturns.ts';
import type { Transaction } from '../../data/database/types.ts';
import { sql } from '../../data/sql.ts';
import type { EarlierInvoice } from '../../data/tables/earlierInvoices.ts';
import type { EarlierOutput, EarlierPoints, EarlierPromotion } from '../../data/tables/promotions.ts';
import type { InvoicePromotions } from '../model/earlierInvoice.ts';

type Asked = [invoiceId: number, type: number, number: string, counted: string];

/** Of an invoice that was made here since the download, what it gave is in its own rows. */
const GIVEN = `SELECT Id, InvoiceID, ProGuid, ProID, ItemID, BatchID, TotalBonusQty, TotalDiscountVal
    FROM bfrdInvoicePromotionOutputHistory WHERE InvoiceID = ?1 AND ?1 > 0
  UNION ALL SELECT Id, 0, ProGuid, ProID, ItemID, BatchID, TotalBonusQty, TotalDiscountVal
    FROM bfruProOutput WHERE ?1 = 0 AND DocumentTypeID = ?2 AND DocumentNumber = ?3`;
const GIVEN_POINTS = `SELECT Id, ProGuid, ProID, LoyaltyProgramID, AccumulatedPeriodID, PointQty
    FROM bfrdInvoicePromotionPointHistory WHERE InvoiceID = ?1 AND ?1 > 0
  UNION ALL SELECT Id, ProGuid, ProID, LoyaltyProgramID, AccumulatedPeriodID, PointQty
    FROM bfruPromotionLoyaltyProgramPointOutput WHERE ?1 = 0 AND DocumentTypeID = ?2 AND DocumentNumber = ?3`;

const DEFINITION = `ProGuid, ProID, ProTemplateID, ProJsonData, ProDescLan1, ProDescLan2, ProDescLan3, ProDescLan4,
  ProApplyDiscountAsCreditNote`;
const DEFINITIONS = sql<EarlierPromotion, [invoiceId: number, type: number, number: string]>`
  WITH given AS (SELECT ProGuid FROM (${GIVEN}) UNION SELECT ProGuid FROM (${GIVEN_POINTS}))
  SELECT ${DEFINITION} FROM bfrdInvoicePromotionDefinitionHistory WHERE ?1 > 0 AND ProGuid IN (SELECT ProGuid FROM given)
  UNION ALL SELECT ${DEFINITION} FROM bfrdPromotion WHERE ?1 = 0 AND ProGuid IN (SELECT ProGuid FROM given)`;

/** Returns from the invoice that the company does not count yet. */
const RETURNED = `JOIN bfruReturnHeader h ON h.ReturnType = b.DocumentTypeID AND h.ReturnNumber = b.DocumentNumber
  AND h.ReturnInvoiceType = ?2 AND h.ReturnInvoiceNumber = ?3
  AND ${isUncounted('?4')}`;

const OUTPUTS = sql<EarlierOutput, Asked>`
  SELECT o.ProID, o.ItemID, o.BatchID,
    MAX(0, o.TotalBonusQty - COALESCE(SUM(b.TotalBonusQty), 0)) AS TotalBonusQty,
    MAX(0, o.TotalDiscountVal - COALESCE(SUM(b.TotalDiscountVal), 0)) AS TotalDiscountVal
  FROM (${GIVEN}) o LEFT JOIN (SELECT b.* FROM bfruProOutput b ${RETURNED}) b
    ON b.ProID = o.ProID AND b.ItemID = o.ItemID AND b.BatchID = o.BatchID
  GROUP BY o.Id`;

const POINTS = sql<EarlierPoints, Asked>`
  SELECT o.ProID, o.LoyaltyProgramID, o.AccumulatedPeriodID,
    MAX(0, o.PointQty - COALESCE(SUM(b.PointQty), 0)) AS PointQty
  FROM (${GIVEN_POINTS}) o LEFT JOIN (SELECT b.* FROM bfruPromotionLoyaltyProgramPointOutput b ${RETURNED}) b
    ON b.ProID = o.ProID AND b.LoyaltyProgramID = o.LoyaltyProgramID
  GROUP BY o.Id`;

export async function readInvoicePromotions(
  tx: Transaction,
  {
    InvoiceID,
    InvoiceNumber,
    InvoiceType,
  }: Pick<EarlierInvoice, 'InvoiceID' | 'InvoiceType' | 'InvoiceNumber'>,
): Promise<InvoicePromotions> {
  const counted = InvoiceID > 0 ? countedReturns(tx) : NONE_COUNTED;
  const asked: Asked = [InvoiceID, InvoiceType, InvoiceNumber, counted];
  return {
    InvoicePromotionDefinition: await tx.getData(DEFINITIONS, InvoiceID, InvoiceType, InvoiceNumber),
    InvoicePromotionOutput: await tx.getData(OUTPUTS, ...asked),
    InvoicePromotionInput: [],
    InvoiceLoyaltyPointPromotionOutput: await tx.getData(POINTS, ...asked),
  };
}
