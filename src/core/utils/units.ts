/**
 * Quantities in up to four units.
 *
 * Stock, voucher lines and totals hold a quantity as one number in the item's smallest unit, unit 1. What is sold in
 * pieces, boxes of 12 and cartons of 10 boxes counts a carton as 120. Catch-weight items carry a second set of units.
 */
import type { Item, unitColumns } from '../../data/tables/items.ts';
import { exact, round } from './numbers.ts';

/** The number that stands in a quantity field for "not limited"; never a real count. */
export const MinIntValue = -2_147_483_648;

/** The units that an item may have, the smallest first, as its columns are numbered: `ItemUnitID1`. */
export const UNITS = [1, 2, 3, 4] as const;
export type UnitNumber = (typeof UNITS)[number];

type UnitId = number | null;

/** The units that an item is counted in, and how many of each make the next one. */
export const packingOf = <Of extends Record<(typeof unitColumns)[number], unknown>>(
  item: Of,
): Pick<Of, (typeof unitColumns)[number]> => ({
  NumberOfUnits: item.NumberOfUnits,
  ItemUnitID1: item.ItemUnitID1,
  ItemUnitID2: item.ItemUnitID2,
  ItemUnitID3: item.ItemUnitID3,
  ItemUnitID4: item.ItemUnitID4,
  ItemPackSize12: item.ItemPackSize12,
  ItemPackSize23: item.ItemPackSize23,
  ItemPackSize34: item.ItemPackSize34,
});

/** The columns of an item or voucher line that its units lie in. */
export interface UnitItem {
  NumberOfUnits: number;
  ItemUnitID1?: UnitId;
  ItemUnitID2?: UnitId;
  ItemUnitID3?: UnitId;
  ItemUnitID4?: UnitId;
  ItemPackSize12?: number | null;
  ItemPackSize23?: number | null;
  ItemPackSize34?: number | null;
  DefaultSalesUnit?: UnitId;
  DefaultReturnUnit?: UnitId;
  DefaultLoadUnitID?: UnitId;
  DefaultUnloadUnitID?: UnitId;
  ItemDefaultDistUnitID?: UnitId;
  ItemDefaultLocationTrackingUnitID?: UnitId;

  IsCWItem?: number | null;
  CWNumberOfUnits?: number | null;
  ItemCWUnitID1?: UnitId;
  ItemCWUnitID2?: UnitId;
  ItemCWUnitID3?: UnitId;
  ItemCWUnitID4?: UnitId;
  ItemCWPackSize12?: number | null;
  ItemCWPackSize23?: number | null;
  ItemCWPackSize34?: number | null;
  ItemCWDefaultLoadUnitID?: UnitId;
  ItemCWDefaultSellUnitID?: UnitId;
  ItemCWDefaultLocationTrackingUnitID?: UnitId;
  /** Smallest normal units in one smallest catch-weight unit. */
  ItemCWNominalQty?: number | null;

  ItemUnit1Prefix?: string | null;
  ItemUnit2Prefix?: string | null;
  ItemUnit3Prefix?: string | null;
  ItemUnit4Prefix?: string | null;
  ItemCWUnit1Prefix?: string | null;
  ItemCWUnit2Prefix?: string | null;
  ItemCWUnit3Prefix?: string | null;
  ItemCWUnit4Prefix?: string | null;
}

/** One set of units, the smallest first: how many the item has, their ids, and the smallest units in one of each. */
interface UnitSet {
  count: number;
  ids: readonly (UnitId | undefined)[];
  packs: readonly [1, number, number, number];
}

const packs = (size12 = 0, size23 = 0, size34 = 0): UnitSet['packs'] => [
  1,
  size12,
  size12 * size23,
  size12 * size23 * size34,
];

export const normalUnits = (item: UnitItem): UnitSet => ({
  count: item.NumberOfUnits,
  ids: [item.ItemUnitID1, item.ItemUnitID2, item.ItemUnitID3, item.ItemUnitID4],
  packs: packs(item.ItemPackSize12 ?? 0, item.ItemPackSize23 ?? 0, item.ItemPackSize34 ?? 0),
});

export const catchWeightUnits = (item: UnitItem): UnitSet => ({
  count: item.CWNumberOfUnits ?? 0,
  ids: [item.ItemCWUnitID1, item.ItemCWUnitID2, item.ItemCWUnitID3, item.ItemCWUnitID4],
  packs: packs(item.ItemCWPackSize12 ?? 0, item.ItemCWPackSize23 ?? 0, item.ItemCWPackSize34 ?? 0),
});

const unitsOf = (item: UnitItem): UnitSet => (item.IsCWItem ? catchWeightUnits(item) : normalUnits(item));

/** Smallest units in one of the given unit; 1 for a unit that the item does not have. */
function packOf({ count, ids, packs }: UnitSet, unit: UnitId | undefined): number {
  if (count <= 1 || !unit || unit === ids[0]) return 1;
  const position = ids.lastIndexOf(unit);
  return position === -1 ? 1 : packs[position]!;
}

/** The place of a unit among those that the item has, from 0; that of unit 1 for any other. */
export function placeOfUnit(item: UnitItem, unit: UnitId | undefined): number {
  const { count, ids } = normalUnits(item);
  return Math.max(0, ids.slice(0, count).indexOf(unit));
}

/** The unit in which goods are counted and priced on a shelf: pieces, or kilos where they are weighed. */
export const shelfUnit = ({
  DefaultSalesUnit,
  IsCWItem,
  ItemUnitID1,
}: Pick<Item, 'DefaultSalesUnit' | 'IsCWItem' | 'ItemUnitID1'>): number =>
  IsCWItem ? DefaultSalesUnit : ItemUnitID1;

/** Smallest units in one of the given unit, by the normal units. */
export const normalPack = (item: UnitItem, unit: UnitId | undefined): number =>
  normalUnits(item).packs[placeOfUnit(item, unit)] || 1;

/** The same by the units in which goods by weight are counted. */
export const catchWeightPack = (item: UnitItem, unit: UnitId | undefined): number =>
  packOf(catchWeightUnits(item), unit);

// Between units ----------------------------------------------------------------------------------------------------

/** Whole units of the given kind; half a unit counts as one more. */
function toWholeUnits(item: UnitItem, quantity: number, unit: UnitId | undefined): number {
  const pack = packOf(unitsOf(item), unit);
  if (pack === 1) return quantity;
  if (pack === 0) return 0;
  return Math.trunc(quantity / pack) + ((quantity % pack) / pack >= 0.5 ? 1 : 0) + 0;
}

export const totalLoadQtyCalculation = (item: UnitItem, quantity: number): number =>
  toWholeUnits(item, quantity, item.IsCWItem ? item.ItemCWDefaultLoadUnitID : item.DefaultLoadUnitID);

export const totalSellQtyCalculation = (item: UnitItem, quantity: number): number =>
  toWholeUnits(item, quantity, item.IsCWItem ? item.ItemCWDefaultSellUnitID : item.DefaultSalesUnit);

export const totalTrackingUnit = (item: UnitItem, quantity: number): number =>
  toWholeUnits(
    item,
    quantity,
    item.IsCWItem ? item.ItemCWDefaultLocationTrackingUnitID : item.ItemDefaultLocationTrackingUnitID,
  );

/** The quantity as it is. It stands beside the others where a screen lets its user choose the unit of its totals. */
export const totalSmallestUnit = (_item: UnitItem, quantity: number): number => quantity;

/** Sales units with two decimals; always in the normal units. */
export function totalSellQtyCalculationWithFractions(item: UnitItem, quantity: number): number {
  const pack = packOf(normalUnits(item), item.DefaultSalesUnit);
  if (pack === 1) return quantity;
  return pack === 0 ? 0 : round(quantity / pack, 2);
}

export function convertToSmallestUnit(item: UnitItem, quantity: number, unit: UnitId): number {
  const pack = packOf(unitsOf(item), unit);
  return pack === 1 ? quantity : Math.trunc(exact(quantity * pack));
}

/** The nominal quantity of one largest catch-weight unit, in smallest normal units; 0 for other items. */
export function NominalQtyCalculation(item: UnitItem): number {
  if (!item.IsCWItem) return 0;
  const { count, packs } = catchWeightUnits(item);
  return Math.trunc(exact((item.ItemCWNominalQty ?? 0) * (packs[count - 1] ?? 1)));
}

// The minimum-unit policy ------------------------------------------------------------------------------------------

export type QuantityKind = 'Sell' | 'Return' | 'Load' | 'Unload' | 'Distribution';

const POLICY_UNIT = {
  Sell: 'DefaultSalesUnit',
  Return: 'DefaultReturnUnit',
  Load: 'DefaultLoadUnitID',
  Unload: 'DefaultUnloadUnitID',
  Distribution: 'ItemDefaultDistUnitID',
} as const satisfies Record<QuantityKind, keyof UnitItem>;

/** The pack of which only whole ones may be entered for this kind of operation. */
export function policyPack(item: UnitItem, kind: QuantityKind | undefined): number {
  return kind ? normalPack(item, item[POLICY_UNIT[kind]]) : 1;
}

// Unit by unit -----------------------------------------------------------------------------------------------------

/** Counts for the units 1 to 4 of a document's total, which is filled line by line. */
export type UnitTotals = [number, number, number, number];

/** Whole packs from the largest unit down; what remains stays in unit 1, with its fraction. */
export function splitUnits({ count, packs }: UnitSet, quantity: number): UnitTotals {
  const counts: UnitTotals = [0, 0, 0, 0];
  let rest = exact(quantity);
  for (const unit of [3, 2, 1] as const) {
    if (count <= unit || packs[unit] === 0) continue;
    counts[unit] = Math.trunc(rest / packs[unit]);
    rest %= packs[unit];
  }
  counts[0] = round(rest, 6);
  return counts;
}

/** A quantity with every unit of the item, zeros included: 53 in boxes of 6 and cartons of 4 boxes is 2/0/5. */
export function unitQtyText(units: UnitSet, quantity: number, separator: string): string {
  const counts = splitUnits(units, Math.abs(quantity)).slice(0, Math.max(1, units.count));
  return (quantity < 0 ? '-' : '') + counts.reverse().join(separator);
}

/** The other way round. A text that does not count these units is no quantity. */
export function readUnitQty({ count, packs }: UnitSet, text: string, separator: string): number | undefined {
  const counts = text.split(separator).reverse().map(Number);
  if (counts.length !== count || counts.some(Number.isNaN)) return undefined;
  return exact(counts.reduce((sum, one, unit) => sum + one * packs[unit]!, 0));
}

function addToTotals(units: UnitSet, totals: UnitTotals, quantity: number): void {
  for (const [unit, count] of splitUnits(units, quantity).entries()) totals[unit]! += Math.trunc(count);
}

export type QuantityField<Item> = {
  [Field in keyof Item]-?: Item[Field] extends number | null | undefined ? Field : never;
}[keyof Item];

/** Adds a quantity of the line to the totals. Units are never carried over: lines may have packs of different sizes. */
export const addItemUnitQty = <Item extends UnitItem>(
  item: Item,
  totals: UnitTotals,
  field: QuantityField<Item>,
): void => addToTotals(normalUnits(item), totals, Number(item[field] ?? 0));

export const addCWItemUnitQty = <Item extends UnitItem>(
  item: Item,
  totals: UnitTotals,
  field: QuantityField<Item>,
): void => addToTotals(catchWeightUnits(item), totals, Number(item[field] ?? 0));

/**
 * The totals from the largest unit that counts something down, or with all `unitCount` units of a line. The sign stands
 * in front and holds for all of it; a count that goes the other way, as lines with returns may leave it, says so.
 */
export function unitTotalsText(totals: UnitTotals, separator: string, unitCount = 1): string {
  const largest = totals.findLastIndex((count) => count !== 0);
  const counts = totals.slice(0, Math.max(largest + 1, unitCount, 1)).reverse();
  const negative = (totals[largest] ?? 0) < 0;
  const texts = counts.map((count) => {
    const opposite = negative ? count > 0 : count < 0;
    return (opposite ? (negative ? '+' : '-') : '') + Math.abs(count);
  });
  return (negative ? '-' : '') + texts.join(separator);
}

/** Names the item's largest unit, for the templates of lists. */
export const itemMaxUnitPrefix = (item: UnitItem): string =>
  [item.ItemUnit1Prefix, item.ItemUnit2Prefix, item.ItemUnit3Prefix, item.ItemUnit4Prefix][
    item.NumberOfUnits - 1
  ] ?? '';

export const itemCWMaxUnitPrefix = (item: UnitItem): string =>
  [item.ItemCWUnit1Prefix, item.ItemCWUnit2Prefix, item.ItemCWUnit3Prefix, item.ItemCWUnit4Prefix][
    (item.CWNumberOfUnits ?? 0) - 1
  ] ?? '';
