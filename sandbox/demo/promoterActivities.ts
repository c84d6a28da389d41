/** What the merchandiser promotes among the visitors of shops. */
import {
  bfrdPromoterActivity,
  bfrdPromoterActivityAgeRange,
  bfrdPromoterActivityItem,
  bfrdPromoterActivityItemCategory,
  bfrdPromoterActivityNationality,
  bfrdPromoterActivityReason,
  bfrdPromoterActivityState,
  bfrdPromoterActivityVisitorType,
  ProductListId,
} from '../../src/data/tables/promoterActivity.ts';
import { inLan, type Names, rows } from '../data.ts';
import { demo } from './demo.ts';

/**
 * Items name their activity by this number, so it has to be the id of one of the activities below.
 */
const GUM = 1;
const KITS = 2;
/**
 * These ids end up as ItemStoreID, in the items as well as in the categories. They say whether a
 * product is our own, another one's or a gift.
 */
const { gift, other, own } = ProductListId;

/**
 * An item finds its category by list and id together, so the numbers here must match the third
 * column of the items. Only our own products in the gum activity have a category, and only that
 * activity sets a grouping by category. The names come last in the tuple, so that a rest pattern
 * can collect them for translation.
 */
const CATEGORIES: readonly (readonly [list: number, id: number, ...Names])[] = [
  [own, 1, 'Gum', 'علكة', 'Gommes'],
  [own, 2, 'Lozenges', 'أقراص', 'Pastilles'],
];

// biome-ignore format: a line for each product
const ITEMS: readonly (readonly [activity: number, list: number, category: number | null, ...Names])[] = [
  [GUM, own, 1, 'Mint gum, mild', 'علكة نعناع خفيفة', 'Gomme menthe douce'],
  [GUM, own, 1, 'Mint gum, strong', 'علكة نعناع قوية', 'Gomme menthe forte'],
  [GUM, own, 2, 'Herbal lozenges', 'أقراص أعشاب', 'Pastilles aux herbes'],
  [GUM, other, null, 'Cigarettes', 'سجائر', 'Cigarettes'],
  [GUM, other, null, 'Water pipe', 'شيشة', 'Narguilé'],
  [GUM, other, null, 'Vaporiser', 'سيجارة إلكترونية', 'Cigarette électronique'],
  [GUM, gift, null, 'Water bottle', 'قارورة ماء', 'Gourde'],
  [GUM, gift, null, 'Key ring', 'سلسلة مفاتيح', 'Porte-clés'],
  [KITS, own, null, 'Trial kit for a month', 'طقم تجربة لشهر', "Kit d'essai d'un mois"],
  [KITS, own, null, 'Trial kit for a week', 'طقم تجربة لأسبوع', "Kit d'essai d'une semaine"],
  [KITS, other, null, 'Cigarettes', 'سجائر', 'Cigarettes'],
  [KITS, other, null, 'Water pipe', 'شيشة', 'Narguilé'],
];

/** Uses our product already, changes to it, stays with another one, or does not want to talk. */
const STATES: readonly Names[] = [
  ['Loyal', 'وفيّ', 'Fidèle'],
  ['Changes', 'ينتقل', 'Change'],
  ['Stays', 'لا ينتقل', 'Reste'],
  ['Refuses', 'يرفض', 'Refuse'],
];

/**
 * The place in the list becomes the id: 'Under 18' is 4. A new type belongs at the end, or those
 * after it change their ids.
 */
const TYPES: readonly Names[] = [
  ['Shopper', 'متسوق', 'Client'],
  ['Driver', 'سائق', 'Chauffeur'],
  ['Delivery', 'توصيل', 'Livreur'],
  ['Under 18', 'أقل من 18', 'Moins de 18 ans'],
];

/** Of those who stay with another product, and of those who do not want to talk. */
const REASONS: Readonly<Record<number, readonly Names[]>> = {
  3: [
    ['The taste', 'الطعم', 'Le goût'],
    ['The price', 'السعر', 'Le prix'],
    ['Habit', 'العادة', "L'habitude"],
    ['Not known well enough', 'لا يعرفه جيدًا', 'Pas assez connu'],
  ],
  4: [
    ['No time', 'لا وقت لديه', 'Pas le temps'],
    ['Not interested', 'غير مهتم', 'Pas intéressé'],
    ['Does not smoke', 'لا يدخن', 'Ne fume pas'],
    ['Asked before', 'سُئل من قبل', 'Déjà interrogé'],
  ],
};

const NATIONALITIES: readonly Names[] = [
  ['Saudi', 'سعودي', 'Saoudien'],
  ['Egyptian', 'مصري', 'Égyptien'],
  ['Indian', 'هندي', 'Indien'],
  ['Pakistani', 'باكستاني', 'Pakistanais'],
  ['Yemeni', 'يمني', 'Yéménite'],
  ['Bangladeshi', 'بنغلاديشي', 'Bangladais'],
  ['Filipino', 'فلبيني', 'Philippin'],
  ['Jordanian', 'أردني', 'Jordanien'],
  ['Sudanese', 'سوداني', 'Soudanais'],
  ['Syrian', 'سوري', 'Syrien'],
];

/**
 * The ranges are mere text, and the id is their place. They meet without overlapping: 24 belongs
 * to the first, 25 to the second. Nobody under 18 has a range.
 */
const AGES: readonly Names[] = [
  ['18–24', '18-24', '18–24'],
  ['25–34', '25-34', '25–34'],
  ['35–49', '35-49', '35–49'],
  ['50+', '50 فأكثر', '50+'],
];

/**
 * Numbers the names from 1 by their place and adds the columns for each language. The callers take
 * the id out again and give it the name that their own table uses. Since the place is the id, the
 * order of a list matters wherever something else refers to it: the reasons are kept under 3 and
 * 4, the places of 'Stays' and 'Refuses' among the states. Whoever moves a state has to move its
 * reasons too.
 */
const named = <Prefix extends string>(prefix: Prefix, all: readonly Names[]) =>
  all.map((names, index) => ({ id: index + 1, ...inLan(prefix, names) }));

export default demo(({ role }) => {
  // The other roles get no rows from here at all, not even empty tables.
  if (role !== 'merchandiser') return [];
  // What both activities have in common. They spread it first, so either may still set a value of
  // its own after it.
  const activity = {
    MaximumItemCount: 5,
    MaximumCompetitorItemCount: 3,
    MaximumGiftItemCount: 1,
    ExecutionCountLimit: 2,
    IsAllowGiftOnRefusal: 0,
  } as const;
  // Items are numbered across both activities, not within each: gum has 1 to 8, the kits 9 to 12.
  // So cigarettes appear twice, as 4 and as 11. Reasons get their state times ten plus their
  // place, which makes 31 to 34 and 41 to 44. An eleventh reason for state 3 would therefore
  // collide with 41. Object keys arrive as strings, which is why the state is turned back into a
  // number first.
  return [
    rows(bfrdPromoterActivity, [
      {
        ...activity,
        PromoterActivityID: GUM,
        ...inLan('PromoterActivityShortName', ['Mint, not smoke', 'نعناع بدل الدخان', 'Menthe sans fumée']),
        ItemCategoryGroupingBy: 1,
        GiveawayMandatoryModeID: 1,
        PromoterActivityMobileNumberVerificationModeID: 2,
      },
      {
        ...activity,
        PromoterActivityID: KITS,
        ...inLan('PromoterActivityShortName', ['Trial kits', 'أطقم التجربة', "Kits d'essai"]),
        PromoterActivityPictureModeID: 2,
        PromoterActivityMobileNumberVerificationModeID: 1,
        PromoterActivityItemSerialModeID: 2,
      },
    ]),
    rows(
      bfrdPromoterActivityItem,
      ITEMS.map(([PromoterActivityID, ItemStoreID, ItemCategory1ID, ...names], index) => ({
        PromoterActivityID,
        ItemStoreID,
        ItemID: index + 1,
        ...inLan('ItemName', names),
        ItemCategory1ID,
      })),
    ),
    rows(
      bfrdPromoterActivityItemCategory,
      CATEGORIES.map(([ItemStoreID, CategoryID, ...names]) => ({
        ItemStoreID,
        CategoryID,
        ...inLan('CategoryDesc', names),
      })),
    ),
    rows(
      bfrdPromoterActivityState,
      named('PromoterActivityStateName', STATES).map(({ id, ...names }) => ({
        PromoterActivityStateID: id,
        ...names,
      })),
    ),
    rows(
      bfrdPromoterActivityVisitorType,
      named('PromoterActivityVisitorTypeName', TYPES).map(({ id, ...names }) => ({
        PromoterActivityVisitorTypeID: id,
        ...names,
      })),
    ),
    rows(
      bfrdPromoterActivityReason,
      Object.entries(REASONS).flatMap(([state, reasons]) =>
        named('ReasonUseACDesc', reasons).map(({ id, ...names }) => ({
          ReasonUseACID: Number(state) * 10 + id,
          PromoterActivityStateID: Number(state),
          ...names,
        })),
      ),
    ),
    rows(
      bfrdPromoterActivityNationality,
      named('Nationality', NATIONALITIES).map(({ id, ...names }) => ({ NationalityID: id, ...names })),
    ),
    rows(
      bfrdPromoterActivityAgeRange,
      named('AgeRangeName', AGES).map(({ id, ...names }) => ({ AgeRangeID: id, ...names })),
    ),
  ];
});
