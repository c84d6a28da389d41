/** Which questionnaires a customer is asked on an occasion, and whether it is time again. */
import type { App } from '../../app.ts';
import { diffDays, toTolkaDate } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { SurveyGroup } from '../../data/tables/surveys.ts';
import { isDue, type VisitTime, visitTime } from './dueWork.ts';

/**
 * The occasions, as screens and the company name them: in a visit (MS), about a merchandiser's own work (SA), before anything else is done with a
 * customer (PA), from the menu (PS), for a task (EXS).
 */
export type SurveyOccasion = 'MS' | 'SA' | 'PA' | 'PS' | 'EXS';

export interface OfferedSurvey extends SurveyGroup {
  /** When the customer answered it last. */
  LastFrequencyDate: string | null;
}

const OFFERED = `SELECT g.*, f.LastFrequencyDate FROM bfrdMSGroup g
  LEFT JOIN bfrdMSCustomerLastFrequency f ON f.MSGroupID = g.MSGroupID AND f.CustomerID = ?`;
const OF_OCCASION = sql<OfferedSurvey, [customerId: number, occasion: string]>`
  ${OFFERED} WHERE coalesce(g.MSGroupFeatureCode, 'MS') = ? ORDER BY g.MSGroupID`;
const BY_ID = sql<OfferedSurvey, [customerId: number, id: number]>`${OFFERED} WHERE g.MSGroupID = ?`;

export const surveysFor = (
  tx: Transaction,
  occasion: SurveyOccasion,
  customerId: number,
): Promise<OfferedSurvey[]> => tx.getData(OF_OCCASION, customerId, occasion);

/** The one that a task or a saved report names. */
export const surveyById = (tx: Transaction, customerId: number, id: number): Promise<OfferedSurvey[]> =>
  tx.getData(BY_ID, customerId, id);

/** One that was never answered is due, however often the company wants it. */
export function isSurveyDue(
  { LastFrequencyDate, MSGroupFillFrequency, MSGroupMinRefillPeriod }: OfferedSurvey,
  time: VisitTime,
): boolean {
  const last = toTolkaDate(LastFrequencyDate);
  if (!last) return true;
  const isResting = diffDays(time.now, last) < (MSGroupMinRefillPeriod ?? 0);
  return !isResting && isDue('surveyGroup', MSGroupFillFrequency, LastFrequencyDate, time);
}

/** Those that a customer has to answer now, before anything else is done with him. Who may answer none is not held up. */
export async function preActivitySurveys(
  app: App,
  tx: Transaction,
  customerId: number,
): Promise<OfferedSurvey[]> {
  const customer = await app.customer.getCustomer(tx, customerId);
  if (!customer || !(await app.tolka.hasRight(tx, { makes: ['MARKETSURVEY'] }))) return [];
  const time = visitTime(app, customer);
  return (await surveysFor(tx, 'PA', customerId)).filter((one) => isSurveyDue(one, time));
}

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
