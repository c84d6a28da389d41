/** The answers that were given to the surveys at a customer: a report for each, with a row for each answer. */
import { dateTime, decimal, guid, index, inLanguages, int, type Row, table, text } from './table.ts';

/** What each answer repeats of its report. */
const madeAt = {
  MSReportDate: dateTime,
  MSReportFiscDate: dateTime,
  HHUserID: int,
  VanID: int,
  ACID: int.null,
  JourneyNo: int,
  VisitNo: int,
  CustomerID: int,
  MSReportStatusID: text,
  LocationID: int.null,
  RouteID: int,
  TodayRouteID: int,
};

export const bfruMSReportHeader = table(
  'bfruMSReportHeader',
  {
    MSReportType: int,
    MSReportNumber: text,
    MSReportSerial: int,
    ...madeAt,
    MSReportNote: text.null,
    /** The salesman whom a survey asks about, if it does. */
    SurveyForOwnerID: int.null,
  },
  ['MSReportType', 'MSReportNumber'],
);
export type SurveyReport = Row<typeof bfruMSReportHeader>;

export const bfruMSReportDetail = table(
  'bfruMSReportDetail',
  {
    MSReportType: int,
    MSReportNumber: text,
    ...madeAt,
    MSGroupID: int,
    MSIssueID: int,
    MSCustomFieldTypeID: int,
    MSCustomFieldID: int.null,
    MSChoiceID: int.null,
    MSChoiceVal: text,
    /** What the answer is worth, as a share of 1. */
    MSChoiceNumVal: decimal,
    ...inLanguages('MSChoiceDesc'),
    MSChoiceComment: text.null,
    MSChoiceRefID: int.null,
    MSChoiceRefNumber: text.null,
    MSChoiceBarcode: text.null,
    /** The task that has asked for it. */
    UserTaskID: int.null,
    MSIssueReportSequence: int,
  },
  ['MSReportType', 'MSReportNumber', 'LocationID', 'MSGroupID', 'MSIssueID', 'MSChoiceID'],
  { document: ['MSReportType', 'MSReportNumber'] },
);
export type SurveyAnswer = Row<typeof bfruMSReportDetail>;

/** What was seen there, by the question that it answers. */
export const bfruMSReportPicturesData = table(
  'bfruMSReportPicturesData',
  {
    MSReportType: int,
    MSReportNumber: text,
    PictureID: guid,
    MSGroupID: int,
    MSIssueID: int,
    HHUserID: int,
    PictureTakeTime: dateTime,
    PictureNotes: text.null,
    CustomerID: int,
  },
  ['MSReportType', 'MSReportNumber', 'PictureID'],
  { document: ['MSReportType', 'MSReportNumber'] },
);
export type SurveyPicture = Row<typeof bfruMSReportPicturesData>;

export const indexes = [index(bfruMSReportHeader, 'CustomerID'), index(bfruMSReportDetail, 'MSReportNumber')];
