/** The units in which a quantity or a price of an item is typed, the smallest first. */
import { catchWeightUnits, normalUnits, type UnitItem } from '../../core/utils/units.ts';

export interface ItemUnit {
  ItemUnitID: number | null | undefined;
  /** Smallest units in one of it. */
  ItemPackSize: number;
}

export function itemUnits(item: UnitItem, isCatchWeight = false): ItemUnit[] {
  const { count, ids, packs } = isCatchWeight ? catchWeightUnits(item) : normalUnits(item);
  return (
    packs
      .slice(0, Math.max(1, count))
      .map((ItemPackSize, index) => ({ ItemUnitID: ids[index], ItemPackSize }))
      // What is typed into a unit without a pack size would count for nothing.
      .filter(({ ItemPackSize }) => ItemPackSize > 0)
  );
}
