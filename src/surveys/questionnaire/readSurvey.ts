import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { SurveyChoice, SurveyFlow, SurveyIssue } from '../../data/tables/surveys.ts';
import { type Question, questionsOf } from './questions.ts';

const ISSUES = sql<SurveyIssue, [groupId: number]>`
  SELECT * FROM bfrdMSIssue WHERE MSGroupID = ? ORDER BY MSIssueSequence, MSIssueID`;
const CHOICES = sql<SurveyChoice, [groupId: number]>`
  SELECT * FROM bfrdMSChoice WHERE MSGroupID = ? ORDER BY MSIssueID, MSChoiceSequence, MSChoiceID`;
const FLOW = sql<SurveyFlow, [groupId: number]>`
  SELECT * FROM bfrdMSGroupIssueFlow WHERE MSGroupID = ? ORDER BY FlowSequence`;

/** The questions of a group, and the way through them: what a `Questionnaire` is made of. */
export async function readSurvey(
  tx: Transaction,
  groupId: number,
): Promise<{ questions: readonly Question[]; flow: readonly SurveyFlow[] }> {
  return {
    questions: questionsOf(await tx.getData(ISSUES, groupId), await tx.getData(CHOICES, groupId)),
    flow: await tx.getData(FLOW, groupId),
  };
}
