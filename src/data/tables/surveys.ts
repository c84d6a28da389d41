/** What shops are asked: questionnaires (groups) with their questions (issues), the answers to choose from, and the way through them. */
import { bit, dateTime, decimal, inLanguages, int, type Row, table, text } from './table.ts';

export const bfrdMSGroup = table('bfrdMSGroup', {
  MSGroupID: int,
  ...inLanguages('MSGroupDesc'),
  /** 2 daily, 3 weekly, 4 monthly, 5 once, 6 in each visit; others are free. */
  MSGroupFillFrequency: int,
  /** Who is asked on which occasion: "MS", "SA", "PA", "PS" or "EXS", as screens name it. Nothing is "MS". Others are asked at shelves. */
  MSGroupFeatureCode: text.null,
  /** 1 shows one question at a time, 2 all that were asked so far. Only for those with a flow. */
  MSGroupIssueDisplayModeID: int.null,
  /** So many days a customer is not asked again. */
  MSGroupMinRefillPeriod: int.null,
});
export type SurveyGroup = Row<typeof bfrdMSGroup>;

export const bfrdMSCustomerLastFrequency = table('bfrdMSCustomerLastFrequency', {
  MSGroupID: int,
  CustomerID: int,
  LastFrequencyDate: dateTime.null,
  LastFrequencyDateOrg: dateTime.null,
});

export const bfrdMSIssue = table('bfrdMSIssue', {
  MSGroupID: int,
  MSIssueID: int,
  ...inLanguages('MSIssueDesc'),
  MSIssueSequence: int,
  /** What kind of answer it wants: see `AnswerType`. */
  MSCustomFieldTypeID: int,
  MSCustomFieldID: int.null,
  MSCustomFieldDefault: text.null,
  MSCustomFieldMinLength: int.null,
  MSCustomFieldMaxLength: int.null,
  MSCustomFieldMinValue: decimal.null,
  MSCustomFieldMaxValue: decimal.null,
  MSIssueIsMust: bit,
  /** 2: an answer needs pictures, at least so many. */
  MSIssuePictureModeID: int.null,
  MSIssuePictureMinVal: int.null,
  /** So many at most. */
  MSIssuePictureMaxVal: int.null,
  /** What it counts in the score, as a share of 1. */
  MSIssueWeight: decimal.null,
});
export type SurveyIssue = Row<typeof bfrdMSIssue>;

export const bfrdMSChoice = table('bfrdMSChoice', {
  MSGroupID: int,
  MSIssueID: int,
  MSChoiceID: int,
  MSChoiceSequence: int,
  ...inLanguages('MSChoiceDesc'),
  MSChoiceVal: text.null,
  /** 0 is a wrong answer: it scores nothing. */
  MSChoiceNumVal: decimal.null,
  MSChoiceBarcode: text.null,
  MSChoiceRefID: int.null,
  MSChoiceRefNumber: text.null,
});
export type SurveyChoice = Row<typeof bfrdMSChoice>;

/** Which question follows which, if the condition holds. The first row that holds wins. */
export const bfrdMSGroupIssueFlow = table('bfrdMSGroupIssueFlow', {
  MSGroupID: int,
  FlowSequence: int,
  IssueID: text,
  NextIssueID: text,
  /** Such as `@p12 = 'yes'`; empty where it always holds. */
  Expression: text.null,
});
export type SurveyFlow = Row<typeof bfrdMSGroupIssueFlow>;
