/**
 * What was found, missing and filled at the locations of a shop. All that is noted in one visit is one document: a header for each location, and
 * below it its goods, its displays, its pictures and the company's share of it. Each screen writes its own columns (`src/merch/tracking/`).
 */
import { madeBy } from './documents.ts';
import { bit, dateTime, decimal, guid, index, int, type Row, table, text } from './table.ts';

const tracking = { LocationTrackTypeID: int, LocationTrackNumber: text };
const TRACKING = ['LocationTrackTypeID', 'LocationTrackNumber'] as const;
const at = { ...tracking, LocationID: int };
const AT = [...TRACKING, 'LocationID'] as const;

export const bfruLocationTrackHeader = table(
  'bfruLocationTrackHeader',
  {
    ...at,
    ...madeBy,
    LocationTrackSerial: int,
    SupervisorID: int.null,
    ACID: int.null,
    HasPhotos: bit,
    HasExpiryTracking: bit,
    HasRotation: bit,
    LocationTrackStartTime: dateTime,
    LocationTrackEndTime: dateTime,
    LocationTrackFillingStartTime: dateTime.null,
    LocationStatusID: int.null,
    LocationUsageID: int.null,
    PhysicalRankID: int.null,
    LocationTrackNotes: text.null,
    LocationTrackDate: dateTime,
    LocationTrackFiscDate: dateTime,
    /** "A" is valid. */
    LocationTrackStatusID: text,
    IsVisiblePlanogramBefore: bit.null,
    IsVisiblePlanogramAfter: bit.null,
    /** How many locations like this one there are. */
    NumberOfLocations: int.null,
    /** How far it has come: 2 was looked at before filling, 3 after it as well. */
    LocationTrackStageID: int.null,
    /** The company's share of it, in percent, and what that was measured by where faces are not counted. */
    LocationSharingPercent: decimal.null,
    LocationSharingActualWidth: int.null,
    LocationSharingActualShelves: int.null,
    LocationSharingTotalWidth: int.null,
    LocationSharingTotalShelves: int.null,
  },
  [...AT],
  { document: TRACKING, isEntered: true },
);
export type LocationTrackHeader = Row<typeof bfruLocationTrackHeader>;

/** An item at a location. Quantities count its smallest unit; what nobody has looked at is null. */
export const bfruLocationTrackFillingDetail = table(
  'bfruLocationTrackFillingDetail',
  {
    ...at,
    CustomerID: int,
    ItemID: int,
    ItemQtyBeforeFilling: int.null,
    /** What was found and what was filled. */
    ItemQtyAfterFilling: int.null,
    ItemQtyShortage: int.null,
    ItemFilledQty: int.null,
    /** In the storeroom of the shop. */
    ItemStoreQty: int.null,
    ItemExpiredQty: int.null,
    ItemNearExpiryQty: int.null,
    ItemNearExpiryPeriod2Qty: int.null,
    ItemNearExpiryPeriod3Qty: int.null,
    ItemDamagedQty: int.null,
    ItemReturnQty: int.null,
    /** 1 was there, 2 was not. */
    ItemIsAvailable: int.null,
    ItemQtyBeforeStatusID: int.null,
    IsItemQtyBeforeFillingOutOfStock: bit.null,
    IsItemStoreQtyOutOfStock: bit.null,
    /** The prices that were found, and whether the first is the expected one. */
    LocationTrackItemPrice: decimal.null,
    ItemPriceAfterPro: decimal.null,
    ItemPriceMatches: bit.null,
    ItemPriceTagging: bit.null,
    ItemPriceWithPro: bit.null,
    ItemNumberOfFaces: int.null,
    ItemUnitId: int.null,
    ItemFillingNotes: text.null,
  },
  [...AT, 'ItemID'],
  { document: TRACKING },
);
export type LocationTrackLine = Row<typeof bfruLocationTrackFillingDetail>;

/** Goods of a line by their dates: 1 on the shelf, 2 in the storeroom. */
export const bfruLocationTrackFillingDateDetail = table(
  'bfruLocationTrackFillingDateDetail',
  { ...at, ItemID: int, LocationTrackFillingTypeID: int, ItemQty: int, ItemQtyDate: dateTime },
  [...AT, 'ItemID', 'LocationTrackFillingTypeID', 'ItemQtyDate'],
  { document: TRACKING },
);
export type LocationTrackDate = Row<typeof bfruLocationTrackFillingDateDetail>;

/** Whether a display is as agreed, and the areas on it that the company pays for. */
export const bfruLocationTrackDisplayArea = table(
  'bfruLocationTrackDisplayArea',
  {
    ...at,
    LocationTrackDisplayID: guid,
    /** 0 for the display itself. */
    RentalAreaID: int,
    /** 1 correct, 2 wrong. */
    LocationDisplayStatusID: int.null,
    LocationDisplayNote: text.null,
    RentalLocationDisplayStatusID: int.null,
    RentalAreaNote: text.null,
  },
  [...AT, 'RentalAreaID'],
  { document: TRACKING },
);
export const bfruLocationTrackDisplayAreaReason = table(
  'bfruLocationTrackDisplayAreaReason',
  { ...at, LocationTrackDisplayID: guid, RentalAreaID: int, ReasonUseACID: int },
  [...AT, 'RentalAreaID'],
  { document: TRACKING },
);
export const bfruLocationTrackDisplayAreaPictures = table(
  'bfruLocationTrackDisplayAreaPictures',
  { ...at, RentalAreaID: int, PictureID: guid, PictureTakeTime: dateTime },
  [...AT, 'PictureID'],
  { document: TRACKING },
);

/** Pictures of a location, by why they were taken: 1 before filling, 2 after it; 3 to 5 goods turned round; 6 an emergency. */
export const bfruLocationTrackPictures = table(
  'bfruLocationTrackPictures',
  {
    ...at,
    PictureID: guid,
    /** -1 for a picture of the whole. */
    ItemID: int,
    PictureActionID: int,
    /** Those before and after belong together. */
    PictureGroupIndex: int.null,
    /** The plan that it is compared with. */
    LocationPlanogramID: int.null,
    PictureTakeTime: dateTime,
    PictureNotes: text.null,
    HHUserID: int,
    SupervisorID: int.null,
    VanID: int,
    RouteID: int,
    TodayRouteID: int,
    CustomerID: int,
    LocationTrackDate: dateTime,
    LocationTrackStatusID: text,
    LocationTrackFiscDate: dateTime,
  },
  [...AT, 'PictureID'],
  { document: TRACKING },
);
export type LocationTrackPicture = Row<typeof bfruLocationTrackPictures>;

/** How well a location follows each of its plans. */
export const bfruLocationTrackPlanogram = table(
  'bfruLocationTrackPlanogram',
  { ...at, LocationPlanogramID: int, ComplianceID: int.null, ComplianceNotes: text.null },
  [...AT, 'LocationPlanogramID'],
  { document: TRACKING },
);

/** The faces of each brand at a location. */
export const bfruLocationTrackSharing = table(
  'bfruLocationTrackSharing',
  {
    ...at,
    ItemBrandID: int,
    CategoryID: int,
    LocationSharingOptimalFaces: int.null,
    LocationSharingFaces: int.null,
    LocationSharingOptimalPercent: decimal.null,
    LocationSharingPercent: decimal.null,
  },
  [...AT, 'CategoryID', 'ItemBrandID'],
  { document: TRACKING },
);
/** The company's part and the whole, by widths and shelves or by other measures. */
export const bfruLocationTrackSharingUnitDetail = table(
  'bfruLocationTrackSharingUnitDetail',
  {
    ...at,
    LocationSharingUnitID: int,
    LocationSharingUnitQty: int.null,
    LocationSharingTotalUnitQty: int.null,
  },
  [...AT, 'LocationSharingUnitID'],
  { document: TRACKING },
);

export const indexes = [
  index(bfruLocationTrackHeader, 'LocationTrackNumber'),
  index(bfruLocationTrackFillingDetail, 'LocationTrackNumber', 'LocationID', 'ItemID'),
  index(bfruLocationTrackPictures, 'LocationTrackNumber'),
];
