/**
 * What promotions have given: to each customer, to his group, and by this salesman, in the periods that their limits hold for.
 * The company counts it up to the download. Every document made here since then is added when it is saved, and taken off when it
 * is cancelled, in the transaction that does so.
 */
import { addDays, diffDays, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { type SqlValue, sql } from '../../data/sql.ts';
import type { Given } from './engine/selectPromotions.ts';

type DocumentKey = [DocumentTypeID: number, DocumentNumber: string];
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

/** A promotion may have given goods, points or both. */
const EXECUTED = sql<{ ProID: number; CustomerID: number }, DocumentKey>`
  SELECT ProID, CustomerID FROM bfruProOutput WHERE ${VALID} AND IsIssued = 1
  UNION SELECT ProID, CustomerID FROM bfruPromotionLoyaltyProgramPointOutput WHERE ${VALID} AND IsIssued = 1`;

const ACCUMULATED = sql<
  { AccumulatedPeriodID: number; CustomerID: number; PromotionID: number; PromotionRatio: number },
  DocumentKey
>`SELECT * FROM bfruAccumulatedPeriodPromotion WHERE ${VALID}`;

/** Documents that the company has not counted yet. What another salesman has left here does not concern this one. */
const UNCOUNTED = sql<{ DocumentTypeID: number; DocumentNumber: string }, [ownerId: number]>`
  SELECT DocumentTypeID, DocumentNumber FROM bfruProOutput
  WHERE _IsUploaded IS NOT 1 AND (_OwnerID IS NULL OR _OwnerID = ?1)
  UNION SELECT DocumentTypeID, DocumentNumber FROM bfruPromotionLoyaltyProgramPointOutput
  WHERE _IsUploaded IS NOT 1 AND (_OwnerID IS NULL OR _OwnerID = ?1)`;

/** Counts what a document has given, when its rows are saved. */
export const countPromotions = (tx: Transaction, type: number, number: string, now: string): Promise<void> =>
  addDocument(tx, 1, type, number, now);

const TABLES = ['bfruProOutput', 'bfruPromotionLoyaltyProgramPointOutput', 'bfruAccumulatedPeriodPromotion'];

/** Takes it off again, and marks the rows, so that it happens once. */
export async function withdrawPromotions(
  tx: Transaction,
  type: number,
  number: string,
  DocumentStatusID: 'C' | 'L',
  now: string,
): Promise<void> {
  await addDocument(tx, -1, type, number, now);
  const change = { pk: { DocumentTypeID: type, DocumentNumber: number }, dt: { DocumentStatusID } };
  await tx.updateData(Object.fromEntries(TABLES.map((table) => [table, [change]])));
}

async function addDocument(
  tx: Transaction,
  sign: 1 | -1,
  type: number,
  number: string,
  now: string,
  /** Others are left as they are. */
  isCounted: (table: string) => boolean = () => true,
): Promise<void> {
  const addTo = async (
    table: string,
    key: Row,
    amounts: Record<string, number>,
    rest: Row,
  ): Promise<void> => {
    if (isCounted(table)) await addToRow(tx, table, key, amounts, rest);
  };
  const given = await tx.getData(GIVEN, type, number);
  for (const { CustomerID, CustomerGroupID, ProID, DocumentDate, ...promotion } of given) {
    const period = periodOf(promotion, DocumentDate);
    const totals = {
      TotalBonusQty: sign * promotion.TotalBonusQty,
      TotalValue: sign * promotion.TotalValue,
      TotalBonusAndValue: sign * promotion.TotalBonusAndValue,
    };
    const add = (table: string, key: Row) =>
      addTo(table, { ...key, FromDate: period.FromDate }, totals, period);
    await add('bfrdProOwnerIssuedBonus', { ProID });
    await add('bfrdProCustomerIssuedBonus', { CustomerID, ProID });
    if (CustomerGroupID) await add('bfrdProCustomerGroupIssuedBonus', { CustomerGroupID, ProID });
  }
  for (const key of await tx.getData(EXECUTED, type, number)) {
    const counted = { LastCalculationTime: now };
    await addTo('bfrdPromotionExecutionCount', { ...key }, { ProExecutionCount: sign }, counted);
  }
  for (const { AccumulatedPeriodID, CustomerID, PromotionID, PromotionRatio } of await tx.getData(
    ACCUMULATED,
    type,
    number,
  )) {
    const key = { AccumulatedPeriodID, CustomerID, PromotionID };
    const counted = { AccumulatedPeriodExecuationDate: now };
    await addTo('bfrdAccumulatedPeriodPromotion', key, { PromotionRatio: sign * PromotionRatio }, counted);
  }
}

/** After a download: the company's new count follows the documents that it has not received. */
export async function updatePromotionsAfterSync(
  tx: Transaction,
  ownerId: number,
  now: string,
  tables: readonly string[],
): Promise<void> {
  for (const { DocumentTypeID, DocumentNumber } of await tx.getData(UNCOUNTED, ownerId))
    await addDocument(tx, 1, DocumentTypeID, DocumentNumber, now, (table) => tables.includes(table));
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

type Row = Record<string, SqlValue>;

/** Adds to the row of this key, which is made when it is missing. */
async function addToRow(
  tx: Transaction,
  table: string,
  key: Row,
  amounts: Record<string, number>,
  rest: Row,
): Promise<void> {
  const sums = Object.keys(amounts).map((column) => `${column} = ${column} + ?`);
  const isKey = Object.keys(key).map((column) => `${column} = ?`);
  const changed = await tx.executeSql(`UPDATE ${table} SET ${sums.join(', ')} WHERE ${isKey.join(' AND ')}`, [
    ...Object.values(amounts),
    ...Object.values(key),
  ]);
  if (changed === 0) await tx.insertData({ [table]: [{ ...key, ...amounts, ...rest }] });
}
