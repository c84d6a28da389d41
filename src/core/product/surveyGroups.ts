/** Which questionnaires a customer is asked on an occasion, and whether it is time again. */
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { SurveyGroup } from '../../data/tables/surveys.ts';
import { isDue, type VisitTime } from './dueWork.ts';

/**
 * The occasions, as screens and the company name them: in a visit (MS), about a merchandiser's own work (SA), before anything else is done with a
 * customer (PA), from the menu (PS), for a task (EXS).
 */
export type SurveyOccasion = 'MS' | 'SA' | 'PA' | 'PS' | 'EXS';

export interface OfferedSurvey extends SurveyGroup {
  /** When the customer answered it last. */
  LastFrequencyDate: string | null;
}

const OFFERED = sql<OfferedSurvey, [customerId: number, occasion: string]>`
  SELECT g.*, f.LastFrequencyDate FROM bfrdMSGroup g
  LEFT JOIN bfrdMSCustomerLastFrequency f ON f.MSGroupID = g.MSGroupID AND f.CustomerID = ?
  WHERE coalesce(g.MSGroupFeatureCode, 'MS') = ? ORDER BY g.MSGroupID`;

export const surveysFor = (
  tx: Transaction,
  occasion: SurveyOccasion,
  customerId: number,
): Promise<OfferedSurvey[]> => tx.getData(OFFERED, customerId, occasion);

/** One that was never answered is due, however often the company wants it. */
export const isSurveyDue = (
  { LastFrequencyDate, MSGroupFillFrequency }: OfferedSurvey,
  time: VisitTime,
): boolean => !LastFrequencyDate || isDue('surveyGroup', MSGroupFillFrequency, LastFrequencyDate, time);

/** The customer has answered it: leaving him asks for it no more until it is time again. */
export async function noteAnswered(
  tx: Transaction,
  MSGroupID: number,
  CustomerID: number,
  date: string,
): Promise<void> {
  const pk = { MSGroupID, CustomerID };
  const changed = await tx.executeSql(
    `UPDATE bfrdMSCustomerLastFrequency SET LastFrequencyDate = max(coalesce(LastFrequencyDate, ''), ?)
     WHERE MSGroupID = ? AND CustomerID = ?`,
    [date, MSGroupID, CustomerID],
  );
  if (changed > 0) return;
  const first = { ...pk, LastFrequencyDate: date, LastFrequencyDateOrg: date };
  await tx.insertData({ bfrdMSCustomerLastFrequency: [first] });
}

const ANSWERED = sql<{ MSGroupID: number; CustomerID: number; date: string }>`
  SELECT MSGroupID, CustomerID, max(MSReportDate) AS date FROM bfruMSReportDetail
  WHERE LocationID IS NULL AND MSReportStatusID = 'A' GROUP BY MSGroupID, CustomerID`;

/** The company may not have heard yet of the reports on this device, whoever has made them. */
export async function noteAnsweredAfterSync(_: unknown, tx: Transaction): Promise<void> {
  for (const { CustomerID, date, MSGroupID } of await tx.getData(ANSWERED))
    await noteAnswered(tx, MSGroupID, CustomerID, date);
}
