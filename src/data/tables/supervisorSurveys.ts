/** What survey supervisors have found: of salesmen, of their vans, and at customers. */
import { bit, dateTime, decimal, guid, index, int, type Row, table, text } from './table.ts';

export const bfruSupervisorSurveyResults = table(
  'bfruSupervisorSurveyResults',
  {
    HHUserID: int,
    /** The work of one kind on one day. */
    SurveyProcessID: guid,
    SurveyBatchID: guid,
    /** What was checked, and in which kind of work: see `surveys/checks/recordTypes.ts`. */
    SurveyRecordTypeID: int,
    SurveyTypeID: int,
    CompanionOwnerID: int,
    /** 0 outside a visit. */
    SurveyBatchCustomerID: int,
    /** Whom or what it is about: the kind, and the id of the item, the category or the salesman. */
    MainEntityID: int,
    MainEntityValue: int,
    HHLogJourneyNo: int,
    HHLogVisitNo: int,
    SurveyBatchRecordNote: text,
    CustomBit1: bit.null,
    CustomInt1: int.null,
    CustomText1: text.null,
    CustomDate1: dateTime.null,
    CustomNumeric1: decimal.null,
    PictureID: guid.null,
    /** When it was answered, and that day as the number yyyyMMdd. */
    SurveyBatchDate: dateTime,
    SurveyBatchDateInt: int,
    Longitude: decimal.null,
    Latitude: decimal.null,
    /** 1 where more of the same check was left to do: others have to be looked at before it is finished. */
    _IsPart: bit.null,
  },
  [
    'SurveyBatchID',
    'SurveyRecordTypeID',
    'SurveyBatchCustomerID',
    'MainEntityID',
    'MainEntityValue',
    'PictureID',
    'SurveyBatchDate',
  ],
  // What was answered in one moment goes out together, and counts as one piece of work.
  { document: ['HHUserID', 'SurveyBatchDate'], isEntered: true },
);
export type SurveyResult = Row<typeof bfruSupervisorSurveyResults>;

export const indexes = [index(bfruSupervisorSurveyResults, 'SurveyBatchDateInt')];
