/**
 * What promotions have given: to each customer, to his group, and by this salesman, in the periods that their limits hold for. Every
 * document posts its share when it is saved.
 */
import { addDays, diffDays, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import { type DocumentName, type Posting, sourceIn } from '../../core/product/posting.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { StoredOutput, StoredPoints } from './engine/promotion.ts';
import type { Given } from './engine/selectPromotions.ts';

type DocumentKey = [DocumentTypeID: number, DocumentNumber: string];
/** Where the device keeps what a document has given. */
export const GIVING_TABLES = [
  'bfruProOutput',
  'bfruPromotionLoyaltyProgramPointOutput',
  'bfruAccumulatedPeriodPromotion',
] as const;
/** Rows of a document that counts. */
const VALID = "DocumentTypeID = ?1 AND DocumentNumber = ?2 AND DocumentStatusID = 'A'";

interface GivenByDocument extends Given {
  ProID: number;
  ProActiveFromDate: string;
  RestrictionPeriod: number;
  DocumentDate: string;
  CustomerID: number;
  CustomerGroupID: number | null;
}

const GIVEN = sql<GivenByDocument, DocumentKey>`
  SELECT o.ProID, p.ProActiveFromDate, p.RestrictionPeriod, o.DocumentDate, o.CustomerID,
    (SELECT CustomerGroupID FROM bfrdCustomerGroupDetail g WHERE g.CustomerID = o.CustomerID ORDER BY Id LIMIT 1)
      AS CustomerGroupID,
    SUM(o.TotalBonusQty) AS TotalBonusQty, SUM(o.TotalDiscountVal) AS TotalValue,
    SUM(o.ItemPrice * o.TotalBonusQty + o.TotalDiscountVal) AS TotalBonusAndValue
  FROM bfruProOutput o JOIN bfrdPromotion p ON p.ProID = o.ProID
  WHERE ${VALID} AND o.IsIssued = 1 GROUP BY o.ProID`;

/** A promotion may have given goods, points or both: the company learns of it from either. */
const EXECUTED = sql<{ ProID: number; CustomerID: number; SourceTable: string }, DocumentKey>`
  SELECT ProID, CustomerID, MIN(SourceTable) AS SourceTable FROM (
    SELECT ProID, CustomerID, 'bfruProOutput' AS SourceTable FROM bfruProOutput WHERE ${VALID} AND IsIssued = 1
    UNION SELECT ProID, CustomerID, 'bfruPromotionLoyaltyProgramPointOutput'
      FROM bfruPromotionLoyaltyProgramPointOutput WHERE ${VALID} AND IsIssued = 1)
  GROUP BY ProID, CustomerID`;

const ACCUMULATED = sql<
  { AccumulatedPeriodID: number; CustomerID: number; PromotionID: number; PromotionRatio: number },
  DocumentKey
>`SELECT * FROM bfruAccumulatedPeriodPromotion WHERE ${VALID}`;

const goodsSource = sourceIn('bfruProOutput');
const accumulatedSource = sourceIn('bfruAccumulatedPeriodPromotion');

/** Postings of what a document has given, by its saved rows. */
export async function givenByPromotions(
  tx: Transaction,
  document: DocumentName,
  now: string,
): Promise<Posting[]> {
  const key = [document.VouTypeID, document.VouNumber] as const;
  const given = await tx.getData(GIVEN, ...key);
  const executed = await tx.getData(EXECUTED, ...key);
  const accumulated = await tx.getData(ACCUMULATED, ...key);
  return [
    ...given.flatMap((promotion) => givenBy(document, promotion)),
    ...executed.map(
      ({ CustomerID, ProID, SourceTable }): Posting => ({
        source: sourceIn(SourceTable)(document),
        table: 'bfrdPromotionExecutionCount',
        key: { CustomerID, ProID },
        add: { ProExecutionCount: 1 },
        otherwise: { ProExecutionCount: 0, LastCalculationTime: now },
      }),
    ),
    ...accumulated.map(
      ({ AccumulatedPeriodID, CustomerID, PromotionID, PromotionRatio }): Posting => ({
        source: accumulatedSource(document),
        table: 'bfrdAccumulatedPeriodPromotion',
        key: { AccumulatedPeriodID, CustomerID, PromotionID },
        add: { PromotionRatio },
        otherwise: { PromotionRatio: 0, AccumulatedPeriodExecuationDate: now },
      }),
    ),
  ];
}

function givenBy(document: DocumentName, promotion: GivenByDocument): Posting[] {
  const { CustomerGroupID, CustomerID, DocumentDate, ProID } = promotion;
  const { TotalBonusAndValue, TotalBonusQty, TotalValue } = promotion;
  const { FromDate, ToDate } = periodOf(promotion, DocumentDate);
  const count = {
    source: goodsSource(document),
    add: { TotalBonusQty, TotalValue, TotalBonusAndValue },
    otherwise: { ToDate, TotalBonusQty: 0, TotalValue: 0, TotalBonusAndValue: 0 },
  };
  const counts: Posting[] = [
    { ...count, table: 'bfrdProOwnerIssuedBonus', key: { ProID, FromDate } },
    { ...count, table: 'bfrdProCustomerIssuedBonus', key: { CustomerID, ProID, FromDate } },
  ];
  if (CustomerGroupID)
    counts.push({
      ...count,
      table: 'bfrdProCustomerGroupIssuedBonus',
      key: { CustomerGroupID, ProID, FromDate },
    });
  return counts;
}

/** Periods follow each other from the first day of a promotion on; one of 0 days has no end. */
export function periodOf(
  promotion: { ProActiveFromDate: string; RestrictionPeriod: number },
  documentDate: string,
): { FromDate: string; ToDate: string | null } {
  const { ProActiveFromDate, RestrictionPeriod } = promotion;
  const start = toTolkaDate(ProActiveFromDate);
  const made = toTolkaDate(documentDate);
  if (!start || !made || RestrictionPeriod <= 0) return { FromDate: ProActiveFromDate, ToDate: null };
  const days = diffDays(made, start);
  const whole = addDays(start, days) > made ? days - 1 : days;
  const first = Math.floor(whole / RestrictionPeriod) * RestrictionPeriod;
  return {
    FromDate: toTolkaString(addDays(start, first)),
    ToDate: toTolkaString(addDays(start, first + RestrictionPeriod)),
  };
}

// What a document has given, as its rows say it -----------------------------------------------------------------------

const OUTPUTS = sql<StoredOutput, DocumentKey>`
  SELECT * FROM bfruProOutput WHERE DocumentTypeID = ? AND DocumentNumber = ? ORDER BY Id`;
const POINTS = sql<StoredPoints, DocumentKey>`
  SELECT * FROM bfruPromotionLoyaltyProgramPointOutput WHERE DocumentTypeID = ? AND DocumentNumber = ? ORDER BY Id`;

/** Of a document of this device. */
export const readGiven = async (tx: Transaction, ...document: DocumentKey) => ({
  outputs: await tx.getData(OUTPUTS, ...document),
  points: await tx.getData(POINTS, ...document),
});
