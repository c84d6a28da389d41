/**
 * Reports: what a questionnaire was answered with, as the company gets it. A row for each answer, or for each choice where several were
 * made.
 *
 *   const report = await writeReport(this.app, tx, save, { survey, MSGroupID, CustomerID });
 *   const questions = await withFormerChoices(tx, { ...report, MSGroupID }, all);
 *   const survey = Questionnaire.reopened({ questions }, await readAnswers(tx, { ...report, MSGroupID }));
 */
import type { App } from '../../app.ts';
import { getDateFormat, toTolkaDate } from '../../base/dates.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import { type DocumentSave, madeInVisit } from '../../core/product/saveDocument.ts';
import { noteAnswered } from '../../core/product/surveyGroups.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { isOwn } from '../../data/sync/upload/queries.ts';
import {
  bfruMSReportDetail,
  bfruMSReportHeader,
  bfruMSReportPicturesData,
  type SurveyAnswer,
  type SurveyPicture,
  type SurveyReport,
} from '../../data/tables/surveyReports.ts';
import type { SurveyChoice } from '../../data/tables/surveys.ts';
import type { KeptAnswers, Questionnaire } from './Questionnaire.ts';
import { type Answer, AnswerType, isChosen, type Question, readDate } from './questions.ts';

export type ReportName = Pick<SurveyReport, 'MSReportType' | 'MSReportNumber'>;

interface Report {
  survey: Questionnaire;
  MSGroupID: number;
  CustomerID: number;
  /** Nothing for the shop as a whole. */
  LocationID?: number | null;
  note?: string;
  /** The saved report that this one corrects. It keeps its number, its date and its visit. */
  corrects?: ReportName | undefined;
  /** The number of a new one, where its user knows it already; else it gets the next one. */
  vou?: NumberedVoucher | undefined;
  /** The task that has asked for it, and the salesman whom it asks about. */
  UserTaskID?: number | null;
  SurveyForOwnerID?: number | null;
}

// Saving --------------------------------------------------------------------------------------------------------------

/** Writes a new report, or the answers of a saved one anew. */
export async function writeReport(
  { action }: App,
  tx: Transaction,
  save: DocumentSave,
  { survey, LocationID = null, ...report }: Report,
): Promise<ReportName> {
  const { CustomerID, corrects, MSGroupID, note } = report;
  const { HHUserID, JourneyNo, RouteID, TodayRouteID, VanID, VisitNo } = madeInVisit(save);
  const made = {
    MSReportDate: save.date,
    MSReportFiscDate: save.fiscDate,
    HHUserID,
    VanID,
    ACID: null,
    JourneyNo,
    VisitNo,
    CustomerID,
    MSReportStatusID: 'A',
    LocationID,
    RouteID,
    TodayRouteID,
  };
  const vou = corrects ? undefined : (report.vou ?? (await save.takeNumber('MARKETSURVEY')));
  const name = corrects ?? { MSReportType: vou!.VouTypeID, MSReportNumber: vou!.VouNumber };
  if (vou) {
    const { SurveyForOwnerID = null } = report;
    const numbered = { ...name, MSReportSerial: vou.CurrentSerial };
    await save.insert(bfruMSReportHeader, [
      { ...numbered, ...made, MSReportNote: note ?? '', SurveyForOwnerID },
    ]);
    await save.demand(
      action.onConfirmMarketSurvey(tx, MSGroupID, name.MSReportType, name.MSReportNumber, save.date),
    );
  } else {
    // A synchronisation may have taken it from the device since it was opened.
    if (!(await readReport(tx, name))) save.refuse('VoucherIsUploaded');
    const ofGroup = { ...name, CustomerID, MSGroupID };
    if (note !== undefined)
      await tx.updateData({ bfruMSReportHeader: [{ pk: name, dt: { MSReportNote: note } }] });
    // Answers to questions that the company has dropped since stay as they are.
    const { MSReportNumber, MSReportType } = name;
    const saved = await tx.getData(ANSWERS, MSReportType, MSReportNumber, MSGroupID, LocationID);
    const isAsked = (id: number) => survey.questions.some(({ MSIssueID }) => MSIssueID === id);
    for (const MSIssueID of new Set(saved.map((answer) => answer.MSIssueID).filter(isAsked)))
      await tx.deleteData({
        bfruMSReportDetail: { ...ofGroup, LocationID, MSIssueID },
        bfruMSReportPicturesData: { ...ofGroup, MSIssueID },
      });
  }
  const { UserTaskID = null } = report;
  await save.insert(
    bfruMSReportDetail,
    survey.path.flatMap((question, MSIssueReportSequence) =>
      answerRows(survey, question, LocationID !== null).map((answer) => ({
        ...name,
        ...made,
        MSGroupID,
        ...answer,
        UserTaskID,
        MSIssueReportSequence,
      })),
    ),
  );
  await save.insert(
    bfruMSReportPicturesData,
    survey.answered.flatMap((question) =>
      (survey.answerOf(question).pictures ?? []).map((picture) => ({
        ...name,
        ...picture,
        MSGroupID,
        MSIssueID: question.MSIssueID,
        HHUserID,
        CustomerID,
      })),
    ),
  );
  if (LocationID === null) await noteAnswered(tx, MSGroupID, CustomerID, save.date);
  return name;
}

/** What was chosen, as its rows say it. An answer that was typed has nothing of it. */
const chosen = (choice?: SurveyChoice) => ({
  MSChoiceID: choice?.MSChoiceID ?? 0,
  MSChoiceDescLan1: choice?.MSChoiceDescLan1 ?? '',
  MSChoiceDescLan2: choice?.MSChoiceDescLan2 ?? '',
  MSChoiceDescLan3: choice?.MSChoiceDescLan3 ?? '',
  MSChoiceDescLan4: choice?.MSChoiceDescLan4 ?? '',
  MSChoiceRefID: choice?.MSChoiceRefID ?? 0,
  MSChoiceRefNumber: choice?.MSChoiceRefNumber ?? '',
  MSChoiceBarcode: choice?.MSChoiceBarcode ?? '',
});

function answerRows(survey: Questionnaire, question: Question, isOfLocation: boolean) {
  if (!survey.isAnswered(question)) return [];
  const answer = survey.answerOf(question);
  const { MSCustomFieldID, MSCustomFieldTypeID, MSIssueID } = question;
  const same = { MSIssueID, MSCustomFieldTypeID, MSCustomFieldID, MSChoiceComment: answer.note ?? '' };
  if (!isChosen(question)) {
    const value = answer.value ?? '';
    const isDate = MSCustomFieldTypeID === AnswerType.date;
    return [{ ...same, ...chosen(), MSChoiceVal: isDate ? writtenDate(value) : value, MSChoiceNumVal: 0 }];
  }
  const made = question.choices.filter(({ MSChoiceID }) => answer.choices!.includes(MSChoiceID));
  const scoring = survey.scoringChoice(question);
  return made.map((choice) => ({
    ...same,
    ...chosen(choice),
    // The company knows by this word that there is none.
    MSChoiceVal: choice.MSChoiceVal ?? (isOfLocation ? '' : 'SelectionType'),
    // A question counts once, however many of its choices are right.
    MSChoiceNumVal: choice === scoring ? survey.scoreOf(question) : 0,
  }));
}

/** As `readDate` reads it. */
function writtenDate(value: string): string {
  const date = toTolkaDate(value);
  return date ? getDateFormat(date, 'MM/dd/yyyy h:mm:ss tt') : value;
}

// Reading -------------------------------------------------------------------------------------------------------------

/** A saved report, with the questionnaire that it answers, and the task that has asked for it. */
export type SavedReport = SurveyReport & Pick<SurveyAnswer, 'MSGroupID' | 'UserTaskID'>;

const REPORT = `SELECT h.*, d.MSGroupID, d.UserTaskID FROM bfruMSReportHeader h
  JOIN bfruMSReportDetail d ON d.MSReportType = h.MSReportType AND d.MSReportNumber = h.MSReportNumber
  WHERE h.MSReportStatusID = 'A' AND ${isOwn('h.')}`;
const BY_NAME = sql<SavedReport, [type: number, number: string]>`
  ${REPORT} AND h.MSReportType = ? AND h.MSReportNumber = ? LIMIT 1`;
const OF_CUSTOMER = sql<SavedReport, [customerId: number, groupId: number]>`
  ${REPORT} AND h.CustomerID = ? AND d.MSGroupID = ? AND h.LocationID IS NULL
  GROUP BY h.Id ORDER BY h.MSReportDate DESC, h.Id DESC`;

export const readReport = (tx: Transaction, { MSReportNumber, MSReportType }: ReportName) =>
  tx.getRecord(BY_NAME, MSReportType, MSReportNumber);

/** What a customer has answered to a questionnaire, the last one first, as far as this device has it. */
export const readReports = (tx: Transaction, customerId: number, groupId: number): Promise<SavedReport[]> =>
  tx.getData(OF_CUSTOMER, customerId, groupId);

type AnswersOf = Pick<SavedReport, keyof ReportName | 'MSGroupID'> & { LocationID?: number | null };

const ANSWERS = sql<
  SurveyAnswer,
  [type: number, number: string, groupId: number, locationId: number | null]
>`SELECT * FROM bfruMSReportDetail
  WHERE MSReportType = ? AND MSReportNumber = ? AND MSGroupID = ? AND LocationID IS ? ORDER BY MSIssueReportSequence, Id`;
const PICTURES = sql<SurveyPicture, [type: number, number: string, groupId: number]>`
  SELECT * FROM bfruMSReportPicturesData WHERE MSReportType = ? AND MSReportNumber = ? AND MSGroupID = ? ORDER BY Id`;

/** The questions as a saved report has answered them: what was chosen there can be chosen, though the company offers it no more. */
export async function withFormerChoices(
  tx: Transaction,
  { LocationID = null, MSGroupID, MSReportNumber, MSReportType }: AnswersOf,
  questions: readonly Question[],
): Promise<readonly Question[]> {
  const rows = await tx.getData(ANSWERS, MSReportType, MSReportNumber, MSGroupID, LocationID);
  return questions.map((question) => {
    const isOffered = (id: number | null) => question.choices.some(({ MSChoiceID }) => MSChoiceID === id);
    const former = rows.filter(
      (row) =>
        row.MSIssueID === question.MSIssueID &&
        row.MSCustomFieldTypeID === question.MSCustomFieldTypeID &&
        isChosen(row) &&
        !isOffered(row.MSChoiceID),
    );
    return former.length > 0
      ? { ...question, choices: [...question.choices, ...former.map(choiceOf)] }
      : question;
  });
}

const choiceOf = ({ MSChoiceID, ...row }: SurveyAnswer): SurveyChoice => ({
  ...row,
  MSChoiceID: MSChoiceID!,
  MSChoiceSequence: Number.MAX_SAFE_INTEGER,
});

/** What a saved report has answered, to go on with. */
export async function readAnswers(
  tx: Transaction,
  { LocationID = null, MSGroupID, MSReportNumber, MSReportType }: AnswersOf,
): Promise<KeptAnswers['answers']> {
  const answers = new Map<number, Answer>();
  for (const row of await tx.getData(ANSWERS, MSReportType, MSReportNumber, MSGroupID, LocationID)) {
    const { choices = [] } = answers.get(row.MSIssueID) ?? {};
    const note = row.MSChoiceComment ?? '';
    const value = row.MSCustomFieldTypeID === AnswerType.date ? readDate(row.MSChoiceVal) : row.MSChoiceVal;
    answers.set(
      row.MSIssueID,
      isChosen(row) ? { choices: [...choices, row.MSChoiceID!], note } : { value, note },
    );
  }
  for (const picture of await tx.getData(PICTURES, MSReportType, MSReportNumber, MSGroupID)) {
    const { PictureID, PictureNotes, PictureTakeTime } = picture;
    const answer = answers.get(picture.MSIssueID);
    const pictures = [...(answer?.pictures ?? []), { PictureID, PictureNotes, PictureTakeTime }];
    answers.set(picture.MSIssueID, { ...answer, pictures });
  }
  return [...answers];
}
