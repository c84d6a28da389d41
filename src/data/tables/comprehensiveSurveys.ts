/** Whose goods stand beside ours in customers' shops: competitors, what the company asks about them, and what was answered. */
import { madeInVisit } from './documents.ts';
import { bit, dateTime, decimal, guid, index, inLanguages, int, type Row, table, text } from './table.ts';

export const bfrdCompetitor = table('bfrdCompetitor', {
  CompetitorID: int,
  CompetitorNumber: text.null,
  ...inLanguages('CompetitorName'),
  CompetitorContactPerson: text.null,
  CompetitorTel1: text.null,
  CompetitorTel2: text.null,
  CompetitorFax: text.null,
  CompetitorPOBox: text.null,
  CompetitorWebSite: text.null,
  CompetitorEmail: text.null,
  CompetitorCustomField1: text.null,
  CompetitorCustomField2: text.null,
  CompetitorCustomField3: text.null,
  CompetitorNote: text.null,
  /** 1: looked for beside each item; else beside those of `bfrdCompetitorItem`. */
  AssignToAllItems: bit,
  CompetitorOrder: int,
});
export type Competitor = Row<typeof bfrdCompetitor>;

export const bfrdCompetitorItem = table('bfrdCompetitorItem', { CompetitorID: int, ItemID: int });
export type CompetitorItem = Row<typeof bfrdCompetitorItem>;

/** What is asked about goods that were found, or missed. */
export const bfrdCompetitorCheck = table('bfrdCompetitorCheck', {
  CheckID: int,
  ...inLanguages('CheckName'),
  CheckSequence: int,
  /** About whose goods: 0 are ours, nothing is everybody's. */
  CompetitorID: int.null,
  /** What kind of answer it wants: see `CheckType`. */
  CheckValueTypeID: int,
  /** 2: it must be answered. */
  CheckModeID: int,
  /** 1 asks about what is there, 2 about what is not, 3 about both. */
  CheckShowModeID: int,
});
export type CompetitorCheck = Row<typeof bfrdCompetitorCheck>;

export const bfrdCompetitorCheckChoice = table('bfrdCompetitorCheckChoice', {
  CheckID: int,
  ChoiceID: int,
  ChoiceSequence: int,
  ...inLanguages('ChoiceDesc'),
  /** What it is in the company's reports. */
  ChoiceVal: text.null,
});
export type CheckChoice = Row<typeof bfrdCompetitorCheckChoice>;

const { ACID: _, YearID: __, ...madeBy } = madeInVisit;
const document = ['MSComprehensiveType', 'MSComprehensiveNumber'] as const;
const name = { MSComprehensiveType: int, MSComprehensiveNumber: text };
const made = {
  ...madeBy,
  /** "A" is valid. */
  MSComprehensiveStatusID: text,
  MSComprehensiveDate: dateTime,
  MSComprehensiveFiscDate: dateTime,
};

export const bfruMSComprehensiveHeader = table(
  'bfruMSComprehensiveHeader',
  {
    ...name,
    MSComprehensiveSerial: int,
    ...made,
    MSComprehensiveNote: text.null,
    PictureID: guid.null,
  },
  [...document],
);

/** A row for each check that was answered about a competitor beside an item; one without a check where there is none. */
export const bfruMSComprehensiveDetail = table(
  'bfruMSComprehensiveDetail',
  {
    ...name,
    ...made,
    /** 0 in a survey of the whole shop. */
    LocationID: int,
    ItemID: int,
    /** 0 are our own goods. */
    CompetitorID: int,
    /** 1 is there, 2 is not. */
    CompetitorIsExist: int,
    CheckID: int,
    CheckValueTypeID: int,
    ChoiceID: int,
    ChoiceVal: text,
    ChoiceNumVal: decimal,
    /** The name of the check. */
    ...inLanguages('ChoiceDesc'),
  },
  [...document, 'LocationID', 'ItemID', 'CompetitorID', 'CheckID'],
  { document },
);

export const bfruMSComprehensivePicturesData = table(
  'bfruMSComprehensivePicturesData',
  {
    ...name,
    PictureID: guid,
    LocationID: int,
    ItemID: int,
    CompetitorID: int,
    HHUserID: int,
    CustomerID: int,
    PictureTakeTime: dateTime,
    PictureNotes: text.null,
    PictureRankID: int.null,
  },
  [...document, 'PictureID'],
  { document },
);

/** A survey has a line for each answer about thousands of items. */
export const indexes = [index(bfruMSComprehensiveDetail, 'MSComprehensiveNumber')];
