/** The shelves of one shop on today's route, with what belongs there, and all that is chosen from when they are looked at. */
import { bfrdReasonUseAC } from '../../src/data/tables/accessCards.ts';
import {
  bfrdAllocatedLocationID,
  bfrdItemBrand,
  bfrdLocation,
  bfrdLocationCategory,
  bfrdLocationCategoryShelfSharingUnit,
  bfrdLocationGroup,
  bfrdLocationItem,
  bfrdLocationItemBrand,
  bfrdLocationItemStatus,
  bfrdLocationPlanogram,
  bfrdLocationRentalAreaDetail,
  bfrdLocationStatus,
  bfrdLocationTemplate,
  bfrdLocationTrackStatus,
  bfrdLocationType,
  bfrdLocationUsage,
  bfrdPhysicalRank,
  bfrdPictureRank,
  bfrdPlanogramCompliance,
  bfrdShelfType,
} from '../../src/data/tables/locations.ts';
import { bfrdSetting } from '../../src/data/tables/settings.ts';
import { inLan, type Names, rows, setting } from '../data.ts';
import { items } from './catalogue.ts';
import { customerOnRoute } from './customers.ts';
import { demo } from './demo.ts';
import { dueWork } from './visits.ts';

/**
 * These two must match the order of the names given to `bfrdLocationCategory` below, where the
 * first name gets number 1 and the second number 2. Swapping the names there would turn the
 * shelves into fridges.
 */
const SHELF = 1;
/**
 * The units for sharing a shelf are listed for this category alone. The template of the small
 * fridge reaches the same number by its place in its list, not through this constant.
 */
const FRIDGE = 2;

/** By their `LocationID`. Every shelf is looked at; the stand only where there is time. */
const shelves = {
  1: {
    name: ['Main shelf', 'الرف الرئيسي', 'Rayon principal'],
    category: SHELF,
    track: 1,
    sharing: 2,
    rotation: 1,
    code: '8800000000011',
    rentals: ['Top shelf, 120 cm', 'Shelf end, 60 cm'],
  },
  2: {
    name: ['Fridge at the entrance', 'ثلاجة المدخل', "Réfrigérateur de l'entrée"],
    category: FRIDGE,
    track: 1,
    sharing: 2,
    rotation: 0,
    code: '8800000000028',
    rentals: [],
  },
  3: {
    name: ['Stand at the till', 'حامل عند الصندوق', 'Présentoir de caisse'],
    category: SHELF,
    track: 2,
    sharing: 3,
    rotation: 1,
    code: '8800000000035',
    rentals: [],
  },
} as const satisfies Record<number, object>;
/**
 * Keys of an object come back as text, so they are made numbers again, and the cast lets them
 * index `shelves`. Keys like these come in ascending order, whatever order they are written in,
 * and that order also gives `LocationSequence`.
 */
const shelfIds = Object.keys(shelves).map(Number) as (keyof typeof shelves)[];

/** The main shelf has two plans. */
const plansOf = (shelf: number): number[] => (shelf === 1 ? [1, 11] : [shelf]);
/**
 * Gives 1, 11, 2 and 3. The first plan of a shelf has to bear the shelf's own number, because the
 * shelf's row names its plan by `LocationID`. A further plan needs a number that no shelf has, as
 * 11 does now. The same number, as text, is the plan's `MediaID`.
 */
export const planIds = shelfIds.flatMap(plansOf);

/** Which items a shelf holds, and how many of the first of them there should be. Further ones have less room. */
const goods: readonly [shelf: number, itemIds: readonly number[], most: number][] = [
  [1, [1013, 1012, 1014, 1021, 1031, 1032, 1033, 1041, 1051, 2021, 2031, 2041, 2061, 2071], 24],
  [2, [1013, 1031, 1041, 2011, 2012, 2042, 2051, 2061], 18],
  [3, [1013, 1011, 7011, 7012], 12],
];

/**
 * Numbers the names by their place, from 1: of the picture ranks, Good gets 1, Fair 2 and Poor 3.
 * Other rows refer to such numbers directly, as the shelves do with `LocationTypeID` 1 and the
 * templates with 2, so new names belong at the end of a list; one put in front would shift the
 * meaning of those after it. The cast is there because TypeScript does not keep the exact name of
 * a computed key.
 */
const named = <Id extends string, Name extends string>(id: Id, text: Name, names: readonly Names[]) =>
  names.map((name, index) => ({ ...({ [id]: index + 1 } as Record<Id, number>), ...inLan(text, name) }));

/**
 * The reasons are numbered from ten times this: 2570, 2571 and 2572. That leaves room for ten of
 * them before the numbers would run into those of 258.
 */
const WRONG_RENTAL = 257;
/**
 * The brand rows of the shelves work with these numbers rather than the names: below 3 means an
 * own brand, which gets an optimum of 6 faces and 60 percent, and an odd number means category 1,
 * an even one category 2. A fifth brand would need those tests changed.
 */
const OURS = { water: 1, dairy: 2 };
/**
 * These brands get null for both optimal values. The dairy ones, own and other, are left out at
 * the stand, so shelves 1 and 2 have four brands each and shelf 3 has two.
 */
const OTHERS = { water: 3, dairy: 4 };

/**
 * Depends on the days alone and not on the role, so everybody gets the same shelves. The tables
 * hold together by plain numbers: items, rentals, plans and brands point to a shelf by
 * `LocationID`, and shelves point to their category, type and group. A number changed in one table
 * has to be followed up in the others.
 */
export default demo(({ days }) => {
  // Worked out in here because the route depends on the day. Just the rows of `bfrdLocation` name
  // the customer; the other tables reach the shop through the shelf, so this one value moves
  // everything to another shop.
  const CustomerID = customerOnRoute(days, dueWork.locations);
  // Among the items of a shelf, place decides. The quantity falls by 2 with each place but not
  // below 6: the main shelf starts 24, 22, 20, reaches 6 at the tenth item and stays there. The
  // first three items must exist, the others have null. The shelf price is the catalogue price
  // plus a quarter, rounded up to the next 0.25: 3.30 becomes 4.125 and then 4.25. Rentals are
  // numbered from ten times the shelf, so those of the main shelf are 10 and 11.
  return [
    rows(
      bfrdLocation,
      shelfIds.map((LocationID, index) => {
        // What differs between the shelves comes from `shelves`; sizes, type, group and dates
        // below are the same for the three of them.
        const { category, code, name, rotation, sharing, track } = shelves[LocationID];
        // `ItemMustExist` is 0 for the shelf as a whole, while its first items set it for
        // themselves. The last rotation lies twenty days back, within the period of thirty. The
        // fridge carries both values too, although its `AllowItemRotation` is 0.
        return {
          LocationID,
          CustomerID,
          ...inLan('LocationDesc', name),
          LocationBarcode: code,
          LocationCategoryID: category,
          LocationSequence: index + 1,
          LocationTrackModeID: track,
          LocationSharingModeID: sharing,
          AllowItemRotation: rotation as 0 | 1,
          LocationTypeID: 1,
          LocationGroupID: 1,
          ItemMustExist: 0,
          LocationRecordStatusID: 'A',
          LocationPlanogramId: LocationID,
          LocationRotationPeriodInDays: 30,
          LocationWidth: 120,
          LocationHeight: 180,
          LocationDepth: 45,
          LocationNumberOfShelves: 5,
          LocationLastRotationDate: days.at(-20, 10),
        };
      }),
    ),
    rows(
      bfrdLocationItem,
      goods.flatMap(([LocationID, itemIds, most]) =>
        itemIds.map((ItemID, index) => ({
          LocationID,
          ItemID,
          ItemDefaultQty: Math.max(6, most - 2 * index),
          ItemMustExist: index < 3 ? (1 as const) : null,
          ShelfTypeID: 1,
          ItemNumberOfFacings: 2,
          ItemPrice: Math.ceil(items.find((item) => item.ItemID === ItemID)!.price * 5) / 4,
        })),
      ),
    ),
    rows(
      bfrdLocationRentalAreaDetail,
      shelfIds.flatMap((LocationID) =>
        shelves[LocationID].rentals.map((RentalDetails, index) => ({
          LocationID,
          RentalAreaID: LocationID * 10 + index,
          RentalDetails,
        })),
      ),
    ),
    rows(
      bfrdReasonUseAC,
      (
        [
          ['Somebody else stands there', 'يشغلها منافس', 'Occupé par un autre'],
          ['Smaller than agreed', 'أصغر من المتفق عليه', 'Plus petit que convenu'],
          ['Not there any more', 'لم تعد موجودة', "N'existe plus"],
        ] as const
      ).map((name, index) => ({
        ReasonUseACID: WRONG_RENTAL * 10 + index,
        ACTransID: WRONG_RENTAL,
        ...inLan('ReasonUseACDesc', name),
      })),
    ),
    rows(
      bfrdLocationPlanogram,
      shelfIds.flatMap((LocationID) =>
        plansOf(LocationID).map((LocationPlanogramID) => ({
          LocationID,
          LocationPlanogramID,
          MediaID: String(LocationPlanogramID),
        })),
      ),
    ),
    rows(
      bfrdPlanogramCompliance,
      named('PlanogramComplianceID', 'PlanogramComplianceName', [
        ['As planned', 'مطابق', 'Conforme'],
        ['Partly', 'مطابق جزئيًا', 'Partiellement'],
        ['Not at all', 'غير مطابق', 'Pas du tout'],
      ]),
    ),
    rows(bfrdItemBrand, [
      {
        ItemBrandID: 1,
        ...inLan('ItemBrandName', ['Wadi Spring', 'نبع الوادي', 'Source du Wadi']),
        ItemBrandIsCompetitor: 0,
      },
      {
        ItemBrandID: 2,
        ...inLan('ItemBrandName', ['Green Farm', 'المزرعة الخضراء', 'Ferme Verte']),
        ItemBrandIsCompetitor: 0,
      },
      {
        ItemBrandID: 3,
        ...inLan('ItemBrandName', ['Other waters and juices', 'مياه وعصائر أخرى', 'Autres eaux et jus']),
        ItemBrandIsCompetitor: 1,
      },
      {
        ItemBrandID: 4,
        ...inLan('ItemBrandName', ['Other dairy', 'ألبان أخرى', 'Autres produits laitiers']),
        ItemBrandIsCompetitor: 1,
      },
    ]),
    rows(
      bfrdLocationItemBrand,
      shelfIds.flatMap((LocationID) =>
        [OURS.water, OTHERS.water, ...(LocationID < 3 ? [OURS.dairy, OTHERS.dairy] : [])].map(
          (ItemBrandID) => ({
            LocationID,
            ItemBrandID,
            CategoryID: ItemBrandID % 2 === 1 ? 1 : 2,
            LocationSharingFacesOptimal: ItemBrandID < 3 ? 6 : null,
            LocationSharingPercentOptimal: ItemBrandID < 3 ? 60 : null,
          }),
        ),
      ),
    ),
    rows(
      bfrdLocationCategoryShelfSharingUnit,
      (
        [
          ['Shelves', 'رفوف', 'Étagères'],
          ['Bottles in the front row', 'زجاجات الصف الأمامي', 'Bouteilles devant'],
        ] as const
      ).map((name, index) => ({
        LocationCategoryID: FRIDGE,
        ShelfSharingUnitID: index + 1,
        ShelfSharingUnitNumber: index + 1,
        ...inLan('ShelfSharingUnitDesc', name),
        ShelfSharingUnitIsActive: 1 as const,
      })),
    ),
    rows(
      bfrdPictureRank,
      named('PictureRankID', 'PictureRankName', [
        ['Good', 'جيد', 'Bon'],
        ['Fair', 'متوسط', 'Moyen'],
        ['Poor', 'ضعيف', 'Mauvais'],
      ]),
    ),
    rows(
      bfrdLocationTrackStatus,
      named('LocationTrackStatusID', 'LocationTrackStatus', [
        ['Not looked at', 'لم يُفحص', 'Pas encore vu'],
        ['Before filling', 'قبل التعبئة', 'Avant remplissage'],
        ['Done', 'تم', 'Terminé'],
      ]),
    ),
    rows(
      bfrdLocationStatus,
      named('LocationStatusID', 'LocationStatusDesc', [
        ['Works', 'يعمل', 'Fonctionne'],
        ['Out of order', 'معطل', 'En panne'],
      ]),
    ),
    rows(
      bfrdLocationUsage,
      named('LocationUsageID', 'LocationUsageDesc', [
        ['Our goods only', 'بضاعتنا فقط', 'Nos produits seulement'],
        ['Shared with others', 'مشترك مع آخرين', "Partagé avec d'autres"],
      ]),
    ),
    rows(
      bfrdPhysicalRank,
      named('PhysicalRankID', 'PhysicalRankDesc', [
        ['Clean', 'نظيف', 'Propre'],
        ['Needs cleaning', 'يحتاج إلى تنظيف', 'À nettoyer'],
      ]),
    ),
    rows(
      bfrdLocationCategory,
      named('LocationCategoryID', 'LocationCategoryDesc', [
        ['Shelf', 'رف', 'Rayon'],
        ['Fridge', 'ثلاجة', 'Réfrigérateur'],
      ]),
    ),
    rows(
      bfrdLocationGroup,
      named('LocationGroupID', 'LocationGroupDesc', [
        ['Inside the shop', 'داخل المتجر', 'Dans le magasin'],
        ['At the entrance', 'عند المدخل', "À l'entrée"],
      ]),
    ),
    rows(
      bfrdLocationType,
      named('LocationTypeID', 'LocationTypeDesc', [
        ['Shelf', 'رف', 'Rayon'],
        ['Stand', 'حامل', 'Présentoir'],
        ['Our fridge', 'ثلاجتنا', 'Notre réfrigérateur'],
        ['Display with a plan', 'عرض حسب مخطط', 'Présentoir avec plan'],
      ]),
    ),
    rows(
      bfrdShelfType,
      named('ShelfTypeID', 'ShelfTypeDesc', [
        ['At eye level', 'بمستوى النظر', 'À hauteur des yeux'],
        ['Below', 'في الأسفل', 'En bas'],
      ]),
    ),
    rows(
      bfrdLocationItemStatus,
      (
        [
          [['Full', 'ممتلئ', 'Plein'], 12, null],
          [['Half full', 'نصف ممتلئ', 'À moitié plein'], 6, null],
          [['Empty', 'فارغ', 'Vide'], 0, 3],
        ] as const
      ).map(([name, LocationItemStatusDefaultQty, MustEnterQty], index) => ({
        LocationItemStatusID: index + 1,
        ...inLan('LocationItemStatusDesc', name),
        LocationItemStatusDefaultQty,
        MustEnterQty,
      })),
    ),
    rows(
      bfrdLocationTemplate,
      (
        [
          ['Shelf end', 'نهاية الرف', 'Tête de gondole'],
          ['Small fridge', 'ثلاجة صغيرة', 'Petit réfrigérateur'],
        ] as const
      ).map((name, index) => ({
        LocationTemplateID: index + 1,
        ...inLan('LocationTemplateDesc', name),
        LocationTrackModeID: 1,
        LocationCategoryID: index + 1,
        LocationTypeID: 2,
        LocationGroupID: 1,
        AllowItemRotation: 1 as const,
        LocationRecordStatusID: 'A',
        LocationRotationPeriodInDays: 30,
        LocationWidth: 60,
        LocationHeight: 150,
        LocationDepth: 45,
        LocationNumberOfShelves: 4,
      })),
    ),
    rows(
      bfrdAllocatedLocationID,
      [901, 902, 903, 904, 905].map((LocationID) => ({ LocationID })),
    ),
    rows(bfrdSetting, [
      setting('DefaultRankingScheme', 1),
      // Shelves are opened with a tap.
      setting('LocationEntryMode', 1),
      setting('MaximumNumberOfMerchandisingPictures', 4),
    ]),
  ];
});
