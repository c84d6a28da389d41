/** Albums of pictures that merchandisers take of shops and other places. Those of a day have one number, and are told apart by their group. */
import { dateTime, decimal, guid, inLanguages, int, type Row, table, text } from './table.ts';

const album = {
  SideImageTypeID: int,
  SideImageNumber: text,
  SideImageGroupID: int,
};
const madeBy = {
  SupervisorID: int.null,
  HHUserID: int,
  VanID: int,
  RouteID: int,
  TodayRouteID: int,
};
const document = ['SideImageTypeID', 'SideImageNumber', 'SideImageGroupID'] as const;

export const bfruSideImageHeader = table(
  'bfruSideImageHeader',
  {
    ...album,
    SideImageSerial: int,
    ...madeBy,
    /** Nothing for a place that is no customer's: that has a note, and a point on the map. */
    CustomerID: int.null,
    SideImageLocationNote: text.null,
    SideImageSelectedLongitude: decimal.null,
    SideImageSelectedLatitude: decimal.null,
    /** Where the first picture was taken. */
    SideImageCurrentLongitude: decimal.null,
    SideImageCurrentLatitude: decimal.null,
    SideImageDate: dateTime,
    /** What the device has to show again: it may not know the customer, and nobody tells it the street without a network. */
    ...inLanguages('_CustomerDesc'),
    _SideImageLocationAddress: text.null,
  },
  [...document],
);
export type SideImageHeader = Row<typeof bfruSideImageHeader>;

/** A picture of an album. Its rank is that of its row in `bfruPicturesData`. */
export const bfruSideImageDetail = table(
  'bfruSideImageDetail',
  {
    ...album,
    PictureID: guid,
    ...madeBy,
    /** From 1 to 5 stars; 0 without any. */
    PictureRate: int,
    PictureActionID: int,
    PictureTakeTime: dateTime,
    PictureNotes: text.null,
    SideImageDate: dateTime,
  },
  [...document, 'PictureID'],
  { document },
);
export type SideImageDetail = Row<typeof bfruSideImageDetail>;
