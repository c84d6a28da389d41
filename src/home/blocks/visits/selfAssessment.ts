/** How a merchandiser rates her own work today: by the last survey at each customer, where that is the one of self-assessment. */
import type { App } from '../../../app.ts';
import { toDateTolkaString } from '../../../base/dates.ts';
import { cutDecimals } from '../../../core/utils/numbers.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import { isOwn } from '../../../data/sync/upload/queries.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';

const OF_DAY = sql<{ total: number; surveys: number }, [group: number, day: string]>`
  WITH Report AS (SELECT MSReportType, MSReportNumber,
    row_number() OVER (PARTITION BY CustomerID ORDER BY MSReportSerial DESC) AS Age FROM bfruMSReportHeader WHERE ${isOwn()})
  SELECT 100 * TOTAL(MSChoiceNumVal) AS total, COUNT(DISTINCT CustomerID) AS surveys
  FROM bfruMSReportDetail JOIN Report USING (MSReportType, MSReportNumber)
  WHERE Age = 1 AND MSGroupID = ? AND MSReportDate LIKE ? || '%'`;

/** In percent. Nothing before the first one, or where the company hides it. */
export async function readSelfAssessment({ core, tolka }: App, tx: Transaction): Promise<number | undefined> {
  if (tolka.getSmartKpiDetails(SmartKpiNumber.SelfAssessment)?.IsHidden) return undefined;
  const group = tolka.getSetting('SelfAssessmentSurveyGroupID', 0);
  const { surveys, total } = (await tx.getRecord(OF_DAY, group, toDateTolkaString(core.getDate())))!;
  return surveys === 0 ? undefined : cutDecimals(total / surveys, 0);
}
