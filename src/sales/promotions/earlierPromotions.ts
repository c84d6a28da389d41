/** What the promotions of an earlier invoice gave, less what was taken back with goods that were returned from it. */
import { type CountedBy, isUncounted } from '../../core/product/uncountedWork.ts';
import { exact } from '../../core/utils/numbers.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { EarlierInvoice } from '../../data/tables/earlierInvoices.ts';
import type { EarlierOutput, EarlierPoints, EarlierPromotion } from '../../data/tables/promotions.ts';
import type { InvoiceInput, Promotion, StoredOutput, StoredPoints } from './engine/promotion.ts';
import { isSame } from './promised.ts';

/** What its promotions gave, less what has been taken back since. */
export interface InvoicePromotions {
  InvoicePromotionDefinition: readonly Promotion[];
  InvoicePromotionOutput: readonly StoredOutput[];
  InvoicePromotionInput: readonly InvoiceInput[];
  InvoiceLoyaltyPointPromotionOutput: readonly StoredPoints[];
}

/** Of an invoice that was made here since the download, what it gave is in its own rows. */
const GIVEN = `SELECT Id, InvoiceID, ProGuid, ProID, ItemID, BatchID, TotalBonusQty, TotalDiscountVal
    FROM bfrdInvoicePromotionOutputHistory WHERE InvoiceID = ?1 AND ?1 > 0
  UNION ALL SELECT Id, 0, ProGuid, ProID, ItemID, BatchID, TotalBonusQty, TotalDiscountVal
    FROM bfruProOutput WHERE ?1 = 0 AND DocumentTypeID = ?2 AND DocumentNumber = ?3`;
const GIVEN_POINTS = `SELECT Id, ProGuid, ProID, LoyaltyProgramID, AccumulatedPeriodID, PointQty
    FROM bfrdInvoicePromotionPointHistory WHERE InvoiceID = ?1 AND ?1 > 0
  UNION ALL SELECT Id, ProGuid, ProID, LoyaltyProgramID, AccumulatedPeriodID, PointQty
    FROM bfruPromotionLoyaltyProgramPointOutput WHERE ?1 = 0 AND DocumentTypeID = ?2 AND DocumentNumber = ?3`;

const PROGRAM =
  'ProGuid, ProID, ProTemplateID, ProJsonData, ProDescLan1, ProDescLan2, ProDescLan3, ProDescLan4';
const DEFINITION = `${PROGRAM}, ProApplyDiscountAsCreditNote`;
/** A delivered order may have been promised what is on offer no more. */
const DEFINITIONS = sql<EarlierPromotion, [invoiceId: number, type: number, number: string]>`
  WITH given AS (SELECT ProGuid FROM (${GIVEN}) UNION SELECT ProGuid FROM (${GIVEN_POINTS}))
  SELECT ${DEFINITION} FROM bfrdInvoicePromotionDefinitionHistory WHERE ?1 > 0 AND ProGuid IN (SELECT ProGuid FROM given)
  UNION ALL SELECT ${DEFINITION} FROM bfrdPromotion WHERE ?1 = 0 AND ProGuid IN (SELECT ProGuid FROM given)
  UNION ALL SELECT ${PROGRAM}, 0 FROM bfrdDeliveryPromotionDefinition WHERE ?1 = 0
    AND ProGuid IN (SELECT ProGuid FROM given EXCEPT SELECT ProGuid FROM bfrdPromotion) GROUP BY ProGuid`;

const OUTPUTS = sql<EarlierOutput, [invoiceId: number, type: number, number: string]>`
  SELECT ProID, ItemID, BatchID, TotalBonusQty, TotalDiscountVal FROM (${GIVEN}) ORDER BY Id`;
const POINTS = sql<EarlierPoints, [invoiceId: number, type: number, number: string]>`
  SELECT ProID, LoyaltyProgramID, AccumulatedPeriodID, PointQty FROM (${GIVEN_POINTS}) ORDER BY Id`;

type Invoice = Pick<EarlierInvoice, 'InvoiceID' | 'InvoiceType' | 'InvoiceNumber'>;

export async function readInvoicePromotions(
  tx: Transaction,
  { InvoiceID, InvoiceNumber, InvoiceType }: Invoice,
): Promise<InvoicePromotions> {
  const asked = [InvoiceID, InvoiceType, InvoiceNumber] as const;
  const given = {
    InvoicePromotionDefinition: await tx.getData(DEFINITIONS, ...asked),
    InvoicePromotionOutput: await tx.getData(OUTPUTS, ...asked),
    InvoicePromotionInput: [],
    InvoiceLoyaltyPointPromotionOutput: await tx.getData(POINTS, ...asked),
  };
  const by = InvoiceID > 0 ? 'data' : 'nobody';
  return withoutTakenBack(given, await readTakenBack(tx, { InvoiceNumber, InvoiceType }, by));
}

// What was taken back ------------------------------------------------------------------------------------------------

type OfInvoice = [type: number, number: string, by: CountedBy];

/** Returns from the invoice that the company does not count yet. */
const RETURNED = `JOIN bfruReturnHeader h ON h.ReturnType = b.DocumentTypeID AND h.ReturnNumber = b.DocumentNumber
  AND h.ReturnInvoiceType = ?1 AND h.ReturnInvoiceNumber = ?2 AND ${isUncounted('?3')}`;
const OUTPUTS_BACK = sql<EarlierOutput, OfInvoice>`SELECT b.* FROM bfruProOutput b ${RETURNED}`;
const POINTS_BACK = sql<
  EarlierPoints,
  OfInvoice
>`SELECT b.* FROM bfruPromotionLoyaltyProgramPointOutput b ${RETURNED}`;

interface TakenBack {
  outputs: readonly EarlierOutput[];
  points: readonly EarlierPoints[];
}

/** What the company has not received, unless somebody else is asked. */
export async function readTakenBack(
  tx: Transaction,
  { InvoiceType, InvoiceNumber }: Pick<Invoice, 'InvoiceType' | 'InvoiceNumber'>,
  by: CountedBy = 'company',
): Promise<TakenBack> {
  const asked = [InvoiceType, InvoiceNumber, by] as const;
  return {
    outputs: await tx.getData(OUTPUTS_BACK, ...asked),
    points: await tx.getData(POINTS_BACK, ...asked),
  };
}

/** Nobody gives the same back twice. */
export function withoutTakenBack<Of extends Partial<InvoicePromotions>>(invoice: Of, back: TakenBack): Of {
  const { InvoiceLoyaltyPointPromotionOutput: points, InvoicePromotionOutput: outputs } = invoice;
  return {
    ...invoice,
    InvoicePromotionOutput: outputs?.map((given) => {
      const same = back.outputs.filter((one) => one.ProID === given.ProID && isSame(one, given));
      return {
        ...given,
        TotalBonusQty: less(given.TotalBonusQty, same, ({ TotalBonusQty }) => TotalBonusQty),
        TotalDiscountVal: less(given.TotalDiscountVal, same, ({ TotalDiscountVal }) => TotalDiscountVal),
      };
    }),
    InvoiceLoyaltyPointPromotionOutput: points?.map((given) => {
      const same = back.points.filter(
        ({ LoyaltyProgramID, ProID }) => ProID === given.ProID && LoyaltyProgramID === given.LoyaltyProgramID,
      );
      return { ...given, PointQty: less(given.PointQty, same, ({ PointQty }) => PointQty) };
    }),
  };
}

const less = <Row>(given: number, back: readonly Row[], amount: (row: Row) => number): number =>
  Math.max(0, exact(back.reduce((left, row) => left - amount(row), given)));
