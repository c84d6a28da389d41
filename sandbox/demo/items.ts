/** The items as the app receives them, with their units, taxes and categories. */
import { MinIntValue } from '../../src/core/utils/units.ts';
import {
  bfrdAllItemCategory,
  bfrdItem,
  bfrdItemBarcode,
  bfrdItemCategoryItem,
  bfrdItemCategoryLevel,
  bfrdItemUnit,
  bfrdTaxCategory,
  type Item,
  ItemType,
} from '../../src/data/tables/items.ts';
import { type Filled, inLan, rows } from '../data.ts';
import { type CatalogueItem, categories, DEPARTMENTS, items, UNIT } from './catalogue.ts';
import { demo } from './demo.ts';

/**
 * Turns the catalogue into the item table and the tables that item rows refer to: units, barcodes,
 * tax categories and the two levels of categories. `toRow` does most of the work, deriving an
 * item's row from its catalogue entry and its position in the list. Because the position decides
 * sequences, favourites, stock and minimum loads, inserting an item in the middle changes these
 * for the items after it.
 */
const BATCH_MODES = { chosen: 2, earliest: 3 };
/**
 * Looked up by the `free` of a catalogue item; an item without it gets kind 1.
 */
const KINDS = { promotion: 2, gift: 8 };

const VAT = 0.15;
/**
 * Each item refers to this id for its first tax, so the tax category row below must keep it.
 */
const STANDARD_RATE = 1;
const EXCISE = 2;

const LONG_LIFE_MILK = 2032;

/**
 * Departments and categories share one table and one id column, so their ids must not overlap.
 * Departments have parent 0 and level 1; categories have their department as parent and level 2.
 */
export default demo(() => [
  rows(bfrdItem, items.map(toRow)),
  rows(bfrdItemUnit, [
    unit(UNIT.piece, ['Piece', 'حبة', 'Pièce'], 'P', 'pc'),
    unit(UNIT.box, ['Pack', 'علبة', 'Pack'], 'B', 'pk'),
    unit(UNIT.carton, ['Carton', 'كرتون', 'Carton'], 'C', 'ct'),
    unit(UNIT.pallet, ['Pallet', 'طبلية', 'Palette'], 'L', 'pl'),
    unit(UNIT.gram, ['Gram', 'غرام', 'Gramme'], 'G', 'g'),
    unit(UNIT.kilo, ['Kilo', 'كيلو', 'Kilo'], 'K', 'kg'),
  ]),
  // The code that the shops' own tills know.
  rows(
    bfrdItemBarcode,
    items.map(({ ItemID, units }) => ({ ItemID, UnitID: units[0]!, ItemBarcode: `2${ItemID}` })),
  ),
  rows(bfrdTaxCategory, [
    {
      TaxCategoryID: STANDARD_RATE,
      TaxCategoryCode: 'S',
      ...inLan('TaxCategoryDesc', ['Standard rate', 'النسبة الأساسية', 'Taux normal']),
    },
    {
      TaxCategoryID: EXCISE,
      TaxCategoryCode: 'E',
      ...inLan('TaxCategoryDesc', ['Excise', 'ضريبة انتقائية', 'Accise']),
    },
  ]),
  rows(bfrdAllItemCategory, [
    ...DEPARTMENTS.map(({ id, name }) => category(id, 0, 1, name)),
    ...categories.map(({ id, name }) => category(id, departmentOf(id), 2, name)),
  ]),
  rows(bfrdItemCategoryLevel, [
    { CategoryLevelNo: 1, ...inLan('CategoryLevelDesc', ['Department', 'القسم', 'Rayon']) },
    { CategoryLevelNo: 2, ...inLan('CategoryLevelDesc', ['Category', 'الفئة', 'Catégorie']) },
  ]),
  rows(
    bfrdItemCategoryItem,
    items.map(({ ItemID, CategoryID }) => ({ CategoryID, ItemID, CategoryTypeID: 0 })),
  ),
]);

/**
 * A category that no department lists makes this throw, since the exclamation mark only quiets the
 * type check. If two list it, the first wins.
 */
const departmentOf = (categoryId: number): number =>
  DEPARTMENTS.find(({ categories }) => categories.includes(categoryId))!.id;

function category(
  CategoryID: number,
  CategoryParentID: number,
  CategoryLevelNo: number,
  name: Parameters<typeof inLan>[1],
) {
  return {
    CategoryID,
    CategoryParentID,
    CategoryLevelNo,
    CategoryItemTypeID: 0,
    CategoryNumber: String(CategoryID),
    ...inLan('CategoryDesc', name),
  };
}

function unit(ItemUnitID: number, names: Parameters<typeof inLan>[1], prefix: string, short: string) {
  return { ItemUnitID, ...inLan('ItemUnitDesc', names), ItemUnitPrefix: prefix, ItemUnitShort: short };
}

/**
 * An item with `grams` needs at least two units, because its sales unit is taken from the second
 * place.
 */
function toRow(item: CatalogueItem, index: number): Filled<Item> {
  const { ItemID, CategoryID, names, units, packs, excise = 0, grams, free } = item;
  // Takes the place in the list of units, not the unit's id: place 1 of item 2032 gives
  // 6281000020321. A place without a unit gives null.
  const barcode = (unit: number) => (units[unit] ? `62810000${ItemID}${unit}` : null);
  // Shops buy boxes where there are any; the van is loaded in the largest pack that a man can carry.
  const sold = units[units.length > 2 || grams ? 1 : 0]!;
  // The last unit, but never beyond the third: one unit gives the first, two the second, and three
  // or four the third.
  const loaded = units[Math.min(units.length, 3) - 1]!;
  // True at the positions 0, 40, 80 and so on. Such items must be loaded with at least one first
  // pack, or one unit where there is no pack size.
  const isLoadedAlways = index % 40 === 0;
  // Several columns follow the position. Every twelfth item is a favourite, numbered from 1, so
  // position 24 becomes the third. In the warehouse, positions 12, 25, 38 and so on have nothing,
  // while others have 40 first packs: a pack of 6 gives 240. Items by weight have 40 instead, and
  // services are tested first, so they get MinIntValue even at an empty position.
  return {
    ItemID,
    ItemNumber: String(ItemID),
    ...inLan('ItemName', names),
    ...inLan('ItemNameShort', names),
    CategoryID,
    ItemTypeID: item.serials ? ItemType.serial : item.coupons ? ItemType.coupon : ItemType.plain,
    BatchTrackingModeID: item.batches ? BATCH_MODES[item.batches] : 1,
    ItemKindID: free ? KINDS[free] : 1,
    ItemIsService: item.service ? 1 : 0,

    ViewInSales: 1,
    ViewInReturn: item.service ? 0 : 1,
    ViewInOrderTaking: 1,
    ViewIndistribution: item.service ? 0 : 1,
    MustStockItem: index % 15 === 0 ? 1 : 0,
    FavoriteItem: index % 12 === 0 ? 1 : 0,
    FavoriteSequence: index % 12 === 0 ? index / 12 + 1 : 0,
    SalesSequence: index + 1,
    DistributionSequence: index + 1,

    ItemUnitListID: units.length,
    NumberOfUnits: units.length,
    ItemUnitID1: units[0]!,
    ItemUnitID2: units[1] ?? null,
    ItemUnitID3: units[2] ?? null,
    ItemUnitID4: units[3] ?? null,
    ItemPackSize12: packs[0] ?? null,
    ItemPackSize23: packs[1] ?? null,
    ItemPackSize34: packs[2] ?? null,
    ItemUnitBarcode1: barcode(0),
    ItemUnitBarcode2: barcode(1),
    ItemUnitBarcode3: barcode(2),
    ItemUnitBarcode4: barcode(3),
    DefaultSalesUnit: sold,
    MinSellingUnitID: units[0]!,
    DefaultReturnUnit: units[0]!,
    DefaultLoadUnitID: loaded,
    DefaultUnloadUnitID: loaded,
    ItemDefaultDistUnitID: units[0]!,
    ItemDefaultLocationTrackingUnitID: units[0]!,
    ItemNearExpiryPeriod: 7,
    ItemNearExpiryPeriod2: 14,
    ItemNearExpiryPeriod3: 30,
    ItemEInvoicingUnitID: units[0]!,

    ...(grams ? byWeight(grams) : { IsCWItem: 0 }),

    AllowChangePrice: 1,
    AllowChangeDiscount: 1,
    AllowChangeBonus: 1,
    AllowChangeExtraCharge: 0,
    AllowCreditSales: item.coupons ? 0 : 1,
    DefaultReturnStatusID: 0,
    // Milk that has gone off is exchanged for as much of it.
    DisableSoldQtyWhenReplacement: item.ItemID === LONG_LIFE_MILK ? 1 : 0,
    // Fresh goods.
    IncludedInReturnLimitValidation: item.batches ? 1 : 0,

    ItemTax1: VAT,
    ItemTax2: 0,
    ItemTax3: 0,
    Tax1TaxCategoryID: STANDARD_RATE,
    ItemTaxExciseUnitID: excise ? units[0]! : null,
    ItemTaxExciseVal: 0,
    ItemTaxExcisePer: excise,

    WHQty: item.service ? MinIntValue : index % 13 === 12 ? 0 : 40 * (grams ? 1 : (packs[0] ?? 1)),
    QuotaQty: MinIntValue,
    EnforceMinQty: isLoadedAlways ? 1 : 0,
    MinQty: isLoadedAlways ? (packs[0] ?? 1) : 0,
    ItemSize: item.service ? 0 : 1,
    ItemWeight: grams ? 1 : 250,
  };
}

/** Counted in pieces, and in cartons of ten. */
const byWeight = (grams: number): Partial<Item> & Pick<Item, 'IsCWItem'> => ({
  IsCWItem: 1,
  ItemCWUnitListID: 2,
  CWNumberOfUnits: 2,
  ItemCWUnitID1: UNIT.piece,
  ItemCWUnitID2: UNIT.carton,
  ItemCWPackSize12: 10,
  ItemCWDefaultLoadUnitID: UNIT.carton,
  ItemCWDefaultSellUnitID: UNIT.piece,
  ItemCWDefaultReturnUnitID: UNIT.piece,
  ItemCWDefaultLocationTrackingUnitID: UNIT.piece,
  ItemCWNominalQty: grams,
  ItemCWTolerance: 0.15,
  ItemCWMinQty: grams * 0.7,
  ItemCWMaxQty: grams * 1.3,
});
