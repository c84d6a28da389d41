/** What is looked at when a visit opens and closes, and what it leaves behind. */
import { bit, dateTime, decimal, guid, inLanguages, int, type Row, table, text } from './table.ts';

/** The last document of each kind at a customer. */
export const bfrdCustomerLastVoucher = table('bfrdCustomerLastVoucher', {
  CustomerID: int,
  /** 1 order, 16 distribution, 18 prices, 42 rotation, 43 expiry dates. */
  VouType: int,
  VouNumber: text,
  VouDate: dateTime,
  VouTotalVal: decimal.null,
});
export type CustomerLastVoucher = Row<typeof bfrdCustomerLastVoucher>;

/** What a merchandiser's work is scored by. */
export const bfrdScoreElement = table('bfrdScoreElement', {
  ScoreElementID: int,
  ...inLanguages('ScoreElementShortDesc'),
});

/** How far he has come with each today: so much of so much. */
export const bfrdScoreCardScoreElementKPI = table('bfrdScoreCardScoreElementKPI', {
  ScoreElementID: int,
  ScoreWeight: decimal,
  ScoreFactor: decimal,
  ScoreFactorCount: int.null,
  ScoreOrder: int.null,
});
export type ScoreElementKPI = Row<typeof bfrdScoreElement> & Row<typeof bfrdScoreCardScoreElementKPI>;

/** What belongs to a picture taken on the device, besides the file. */
export const bfruPicturesData = table(
  'bfruPicturesData',
  {
    HHUserID: int,
    PictureID: guid,
    PictureActionID: int,
    PictureTakeTime: dateTime,
    PictureNotes: text.null,
    PictureRankID: int.null,
    LocationID: int.null,
    /** An album says by itself whose shop it shows. */
    CustomerID: int.null,
  },
  ['PictureID'],
  { isEntered: false },
);
export type PictureData = Row<typeof bfruPicturesData>;

/** The pictures that belong to a voucher, and files that the user has attached to it. */
export const bfruVoucherPicturesData = table(
  'bfruVoucherPicturesData',
  {
    VoucherTypeID: int,
    VoucherNumber: text,
    PictureID: guid,
    HHUserID: int,
    PictureTakeTime: dateTime,
    PictureNotes: text.null,
    PictureRankID: int.null,
    CustomerID: int,
    IsAttachment: bit,
    /** The user's name of a file that is no picture. */
    FileName: text.null,
    FilePath: text.null,
  },
  // An order shows the pictures of the quotation that it comes from.
  ['VoucherTypeID', 'VoucherNumber', 'PictureID'],
  { document: ['VoucherTypeID', 'VoucherNumber'] },
);
export type VoucherPictureData = Row<typeof bfruVoucherPicturesData>;

/** Ends an online session that the company keeps for a visit. */
export const bfruCustomerCloseSession = table(
  'bfruCustomerCloseSession',
  {
    CloseSessionID: guid,
    CustomerID: int.null,
    SessionCloseModeID: int,
    SessionEndDate: dateTime,
    CloseSessionLongitude: decimal.null,
    CloseSessionLatitude: decimal.null,
  },
  ['CloseSessionID'],
  { isEntered: false },
);
export type CustomerCloseSession = Row<typeof bfruCustomerCloseSession>;
