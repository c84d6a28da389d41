/** What is asked at a place in a shop, and what was answered there in this visit. */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { isOwn } from '../../data/sync/upload/queries.ts';
import type { SurveyGroup } from '../../data/tables/surveys.ts';
import type { KeptAnswers } from '../questionnaire/Questionnaire.ts';
import type { Question } from '../questionnaire/questions.ts';
import { readSurvey } from '../questionnaire/readSurvey.ts';
import { type ReportName, readAnswers, withFormerChoices } from '../questionnaire/savedReports.ts';

export interface AskedSurvey {
  group: SurveyGroup;
  questions: readonly Question[];
  /** The report in which it was answered. */
  report: ReportName | undefined;
  answers: KeptAnswers['answers'];
}

const GROUPS = sql<SurveyGroup, [locationId: number]>`
  SELECT g.* FROM bfrdMSGroup g JOIN bfrdMSGroupLocation l ON l.MSGroupID = g.MSGroupID WHERE l.LocationID = ? ORDER BY g.MSGroupID`;
const REPORT = sql<
  ReportName,
  [customerId: number, journey: number, visit: number, locationId: number, groupId: number]
>`SELECT h.MSReportType, h.MSReportNumber FROM bfruMSReportHeader h
    JOIN bfruMSReportDetail d ON d.MSReportType = h.MSReportType AND d.MSReportNumber = h.MSReportNumber
  WHERE h.CustomerID = ? AND h.JourneyNo = ? AND h.VisitNo = ? AND h.LocationID = ? AND d.MSGroupID = ?
    AND h.MSReportStatusID = 'A' AND ${isOwn('h.')} ORDER BY h.Id DESC LIMIT 1`;

export async function readAsked(
  { action, core }: App,
  tx: Transaction,
  LocationID: number,
): Promise<AskedSurvey[]> {
  const { LogJourneyID, LogVisitID } = action.getLogState(tx);
  const visit = [core.getIntSetting('VisitCustomerID', 0), LogJourneyID, LogVisitID] as const;
  const surveys: AskedSurvey[] = [];
  for (const group of await tx.getData(GROUPS, LocationID)) {
    const { MSGroupID } = group;
    const all = (await readSurvey(tx, MSGroupID)).questions;
    const report = await tx.getRecord(REPORT, ...visit, LocationID, MSGroupID);
    const saved = report && { ...report, MSGroupID, LocationID };
    const questions = saved ? await withFormerChoices(tx, saved, all) : all;
    const answers = saved ? await readAnswers(tx, saved) : [];
    surveys.push({ group, questions, report, answers });
  }
  return surveys;
}
