/** Activities of promoters: in a shop they stop visitors, talk about a product, and note what came of each talk. */
import { madeInVisit } from './documents.ts';
import { bit, dateTime, decimal, guid, index, inLanguages, int, type Row, table, text } from './table.ts';

/** The product lists of an activity, by their `ItemStoreID`. */
export const ProductListId = { other: 1, own: 2, gift: 3 } as const;

export const bfrdPromoterActivity = table('bfrdPromoterActivity', {
  PromoterActivityID: int,
  ...inLanguages('PromoterActivityShortName'),
  /** So many pieces may be noted for one visitor. */
  MaximumItemCount: int,
  MaximumCompetitorItemCount: int,
  MaximumGiftItemCount: int,
  /** The level of the categories, from 1 to 8, by which the products are offered. */
  ItemCategoryGroupingBy: int.null,
  CompetitorItemCategoryGroupingBy: int.null,
  GiftItemCategoryGroupingBy: int.null,
  /** So often may somebody with the same mobile number take part. */
  ExecutionCountLimit: int,
  /** 1: whoever takes the product gets a gift. */
  GiveawayMandatoryModeID: int.null,
  /** 2: and a picture is taken. */
  PromoterActivityPictureModeID: int.null,
  /** 1: whoever stays with another brand may get one as well. */
  IsAllowGiftOnRefusal: bit,
  /** 1: numbers are believed. Otherwise a code is sent to them. */
  PromoterActivityMobileNumberVerificationModeID: int.null,
  /** 2: the own products are noted with their serials. */
  PromoterActivityItemSerialModeID: int.null,
});
export type PromoterActivity = Row<typeof bfrdPromoterActivity>;

export const bfrdPromoterActivityItem = table('bfrdPromoterActivityItem', {
  PromoterActivityID: int,
  /** In which of the lists it stands: see `ProductListId`. */
  ItemStoreID: int,
  ItemID: int,
  ...inLanguages('ItemName'),
  ItemCategory1ID: int.null,
  ItemCategory2ID: int.null,
  ItemCategory3ID: int.null,
  ItemCategory4ID: int.null,
  ItemCategory5ID: int.null,
  ItemCategory6ID: int.null,
  ItemCategory7ID: int.null,
  ItemCategory8ID: int.null,
});
export type PromotedItem = Row<typeof bfrdPromoterActivityItem>;

export const bfrdPromoterActivityItemCategory = table('bfrdPromoterActivityItemCategory', {
  ItemStoreID: int,
  CategoryID: int,
  ...inLanguages('CategoryDesc'),
});
export type PromotedCategory = Row<typeof bfrdPromoterActivityItemCategory>;

// What visitors are asked, and what they may answer ---------------------------------------------------------------------

/** What may come of a talk. */
export const bfrdPromoterActivityState = table('bfrdPromoterActivityState', {
  PromoterActivityStateID: int,
  ...inLanguages('PromoterActivityStateName'),
});

export const bfrdPromoterActivityVisitorType = table('bfrdPromoterActivityVisitorType', {
  PromoterActivityVisitorTypeID: int,
  ...inLanguages('PromoterActivityVisitorTypeName'),
});

/** Why somebody refuses: the reasons of each state are others. */
export const bfrdPromoterActivityReason = table('bfrdPromoterActivityReason', {
  ReasonUseACID: int,
  PromoterActivityStateID: int,
  ...inLanguages('ReasonUseACDesc'),
});

export const bfrdPromoterActivityNationality = table('bfrdPromoterActivityNationality', {
  NationalityID: int,
  ...inLanguages('Nationality'),
});

export const bfrdPromoterActivityAgeRange = table('bfrdPromoterActivityAgeRange', {
  AgeRangeID: int,
  ...inLanguages('AgeRangeName'),
});

// What was noted ----------------------------------------------------------------------------------------------------------

const survey = {
  PromoterActivitySurveyGuid: guid,
  PromoterActivityID: int,
  PromoterActivityStateID: int,
  PromoterActivitySurveyDate: dateTime,
};
const key = ['PromoterActivitySurveyGuid'] as const;

/** The surveys that were made, to be counted. Who the visitors were no device has to know. */
export const bfrdPromoterActivitySurvey = table('bfrdPromoterActivitySurvey', survey, [...key]);

/** One visitor. What he did not have to be asked is empty. */
export const bfruPromoterActivitySurvey = table(
  'bfruPromoterActivitySurvey',
  {
    ...survey,
    ...madeInVisit,
    PromoterActivityVisitorTypeID: int,
    ReasonUseACID: int.null,
    GenderID: int.null,
    NationalityID: int.null,
    AgeRangeID: int.null,
    IsSmoker: bit.null,
    SocialMediaAccount: bit.null,
    VisitorName: text.null,
    VisitorEmail: text.null,
    VisitorMobile: text.null,
    /** 1: with a code he has proved that the number is his. */
    VerificationStatus: int,
    /** The request that has sent him the code. */
    OtpRequestID: guid.null,
    IsWithSupervisor: bit,
    PromoterActivitySurveyNote: text.null,
    Latitude: decimal.null,
    Longitude: decimal.null,
  },
  [...key],
  { among: bfrdPromoterActivitySurvey },
);
export type VisitorSurveyRow = Row<typeof bfruPromoterActivitySurvey>;

/** The products that he uses, takes, or gets as a gift. */
export const bfruPromoterActivitySurveyItem = table(
  'bfruPromoterActivitySurveyItem',
  { PromoterActivitySurveyGuid: guid, ItemStoreID: int, ItemID: int, ItemQty: int },
  [...key, 'ItemStoreID', 'ItemID'],
  { document: [...key] },
);

export const bfruPromoterActivitySurveySerial = table(
  'bfruPromoterActivitySurveySerial',
  { PromoterActivitySurveyGuid: guid, ItemID: int, ItemBatch: text },
  [...key, 'ItemID', 'ItemBatch'],
  { document: [...key] },
);

export const bfruPromoterActivitySurveyPicture = table(
  'bfruPromoterActivitySurveyPicture',
  { PromoterActivitySurveyGuid: guid, PictureID: guid, PictureTakeTime: dateTime },
  [...key, 'PictureID'],
  { document: [...key] },
);

export const indexes = [index(bfruPromoterActivitySurvey, 'VisitorMobile')];
