/** The shelves and displays in customers' shops, and what belongs on them. */
import { bit, dateTime, decimal, index, inLanguages, int, type Row, table, text } from './table.ts';

const described = {
  LocationBarcode: text.null,
  LocationCategoryID: int.null,
  LocationGroupID: int.null,
  /** 3: its status and its use are noted when it is filled, 4: also whether it looks as planned. */
  LocationTypeID: int.null,
  /** 1 must be checked, 2 may be, 3 is not. */
  LocationTrackModeID: int,
  /** A picture is needed: 1 after filling, 2 before, 3 both. */
  LocationPictureTrackMode: int.null,
  LocationIsOwnedByCustomer: bit.null,
  /** 0: a supervisor has to allow that goods are turned round there. */
  AllowItemRotation: bit.null,
  ItemDefaultCountingMode: int.null,
  ItemDefaultCheckStatus: int.null,
  /** 1: what belongs there has to be there, unless the item says otherwise. */
  ItemMustExist: bit.null,
  /** "A" is in use, "D" is not. */
  LocationRecordStatusID: text.null,
  /** The period in days; the company's setting where there is none. */
  LocationRotationPeriodInDays: int.null,
  LocationPlanogramId: int.null,
  LocationWidth: decimal.null,
  LocationHeight: decimal.null,
  LocationDepth: decimal.null,
  LocationNumberOfFacings: int.null,
  LocationNumberOfShelves: int.null,
  LocationNote: text.null,
  LocationPallet: text.null,
};

export const bfrdLocation = table('bfrdLocation', {
  LocationID: int,
  CustomerID: int,
  ...inLanguages('LocationDesc'),
  ...described,
  /** The way through the shop. */
  LocationSequence: int.null,
  ItemDefaultStatus: int.null,
  LocationPlanogram: text.null,
  LocationLastRotationDate: dateTime.null,
  /** The company's share is measured: 1 not, 2 always, 3 if there is time. */
  LocationSharingModeID: int.null,
  /** The company's share of the shelf, once it was measured. */
  LocationSharingPercent: decimal.null,
});
export type Location = Row<typeof bfrdLocation>;

/** One that was made on this device, with an id that the company had reserved for it. */
export const bfruLocation = table(
  'bfruLocation',
  {
    LocationID: int,
    CustomerID: int,
    ...inLanguages('LocationDesc'),
    ...described,
    IsNewLocation: bit,
    LocationCreationDate: dateTime,
    LocationLastUpdateTime: dateTime,
  },
  ['LocationID'],
);
export const bfrdAllocatedLocationID = table('bfrdAllocatedLocationID', { LocationID: int });

const placed = {
  LocationID: int,
  ItemID: int,
  ItemDefaultCountingMode: int.null,
  ItemDefaultCheckStatus: int.null,
  ItemDefaultStatus: int.null,
  ItemMustExist: bit.null,
  ShelfTypeID: int.null,
  ItemOccupancyValue: decimal.null,
  /** How much of it the location should hold, in its smallest unit. */
  ItemDefaultQty: int.null,
  ItemNumberOfFacings: int.null,
  /** What it should cost there. */
  ItemPrice: decimal.null,
};
export const bfrdLocationItem = table('bfrdLocationItem', placed);
export type LocationItem = Row<typeof bfrdLocationItem>;
export const bfruLocationItem = table('bfruLocationItem', placed, ['LocationID', 'ItemID'], {
  document: ['LocationID'],
});

/** The questionnaires that are asked at a location. */
const asked = { LocationID: int, MSGroupID: int };
export const bfrdMSGroupLocation = table('bfrdMSGroupLocation', asked);
export const bfruMSGroupLocation = table('bfruMSGroupLocation', asked, ['LocationID', 'MSGroupID'], {
  document: ['LocationID'],
});

/** Parts of a location that the company pays for. */
export const bfrdLocationRentalAreaDetail = table('bfrdLocationRentalAreaDetail', {
  LocationID: int,
  RentalAreaID: int,
  RentalDetails: text.null,
});
export type RentalArea = Row<typeof bfrdLocationRentalAreaDetail>;

/** How goods should stand there: each is a picture of the company. */
export const bfrdLocationPlanogram = table('bfrdLocationPlanogram', {
  LocationID: int,
  LocationPlanogramID: int,
  MediaID: text.null,
});
export type LocationPlanogram = Row<typeof bfrdLocationPlanogram>;
/** How well they do. */
export const bfrdPlanogramCompliance = table('bfrdPlanogramCompliance', {
  PlanogramComplianceID: int,
  ...inLanguages('PlanogramComplianceName'),
});
export type PlanogramCompliance = Row<typeof bfrdPlanogramCompliance>;

/** By what the company's share is measured at locations of a category, besides widths and shelves. */
export const bfrdLocationCategoryShelfSharingUnit = table('bfrdLocationCategoryShelfSharingUnit', {
  LocationCategoryID: int,
  ShelfSharingUnitID: int,
  ShelfSharingUnitNumber: int,
  ...inLanguages('ShelfSharingUnitDesc'),
  ShelfSharingUnitIsActive: bit,
});
export type SharingUnit = Row<typeof bfrdLocationCategoryShelfSharingUnit>;

/** The brands that share the shelves, ours and those of others, with the faces that each should have. */
export const bfrdItemBrand = table('bfrdItemBrand', {
  ItemBrandID: int,
  ...inLanguages('ItemBrandName'),
  ItemBrandIsCompetitor: bit,
});
export type ItemBrand = Row<typeof bfrdItemBrand>;
export const bfrdLocationItemBrand = table('bfrdLocationItemBrand', {
  LocationID: int,
  CategoryID: int,
  ItemBrandID: int,
  LocationSharingFacesOptimal: int.null,
  LocationSharingPercentOptimal: decimal.null,
});
export type LocationBrand = Row<typeof bfrdLocationItemBrand>;

// What is chosen from -------------------------------------------------------------------------------------------------

const choice = <Id extends string, Name extends string>(name: string, id: Id, text: Name) =>
  table(name, { ...({ [id]: int } as Record<Id, typeof int>), ...inLanguages(text) });

/** How good a picture is. */
export const bfrdPictureRank = choice('bfrdPictureRank', 'PictureRankID', 'PictureRankName');
export type PictureRank = Row<typeof bfrdPictureRank>;
/** How far a location has come. */
export const bfrdLocationTrackStatus = choice(
  'bfrdLocationTrackStatus',
  'LocationTrackStatusID',
  'LocationTrackStatus',
);
export const bfrdLocationStatus = choice('bfrdLocationStatus', 'LocationStatusID', 'LocationStatusDesc');
export const bfrdLocationUsage = choice('bfrdLocationUsage', 'LocationUsageID', 'LocationUsageDesc');
export const bfrdPhysicalRank = choice('bfrdPhysicalRank', 'PhysicalRankID', 'PhysicalRankDesc');
export const bfrdLocationCategory = choice(
  'bfrdLocationCategory',
  'LocationCategoryID',
  'LocationCategoryDesc',
);
export const bfrdLocationGroup = choice('bfrdLocationGroup', 'LocationGroupID', 'LocationGroupDesc');
export const bfrdLocationType = choice('bfrdLocationType', 'LocationTypeID', 'LocationTypeDesc');
export const bfrdShelfType = choice('bfrdShelfType', 'ShelfTypeID', 'ShelfTypeDesc');

/** What an item's goods are found like, each with how many there are then. */
export const bfrdLocationItemStatus = table('bfrdLocationItemStatus', {
  LocationItemStatusID: int,
  ...inLanguages('LocationItemStatusDesc'),
  LocationItemStatusDefaultQty: int.null,
  /** 3: no quantity goes with it. */
  MustEnterQty: int.null,
});
export type LocationItemStatus = Row<typeof bfrdLocationItemStatus>;

/** From which new locations are made. */
export const bfrdLocationTemplate = table('bfrdLocationTemplate', {
  LocationTemplateID: int,
  ...inLanguages('LocationTemplateDesc'),
  ...described,
  ItemDefaultStatus: int.null,
});
export type LocationTemplate = Row<typeof bfrdLocationTemplate>;

export const indexes = [
  index(bfrdLocation, 'CustomerID'),
  index(bfrdLocationItem, 'LocationID'),
  index(bfrdLocationItemBrand, 'LocationID'),
];
