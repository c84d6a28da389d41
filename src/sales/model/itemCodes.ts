/** Finds the items of a voucher by their codes at once, however many there are: where people queue, each scan has to count within a moment. */
import { normalUnits, UNITS, type UnitNumber } from '../../core/utils/units.ts';
import type { Item, ItemBarcode } from '../../data/tables/items.ts';
import { byItem } from '../../documents/places.ts';

interface CodedItem {
  ItemID: number;
  unit: UnitNumber;
}
/** By the code. Several items may bear the same one. */
export type ItemCodes = ReadonlyMap<string, readonly CodedItem[]>;

type Coded = Pick<
  Item,
  'ItemID' | 'NumberOfUnits' | `ItemUnitID${UnitNumber}` | `ItemUnitBarcode${UnitNumber}`
>;

/** The codes of the units of each item, and those that the company has listed besides, which go before them. */
export function itemCodes(items: Iterable<Coded>, further: readonly Readonly<ItemBarcode>[]): ItemCodes {
  const codes = new Map<string, CodedItem[]>();
  const add = (code: string | null, ItemID: number, unit: UnitNumber): void => {
    if (!code) return;
    const known = codes.get(code);
    if (!known) codes.set(code, [{ ItemID, unit }]);
    else if (known.at(-1)!.ItemID !== ItemID) known.push({ ItemID, unit });
  };
  const listed = byItem(further);
  for (const item of items) {
    const { count, ids } = normalUnits(item);
    for (const { ItemBarcode: code, UnitID } of listed.get(item.ItemID) ?? [])
      add(code, item.ItemID, UNITS.find((unit) => unit <= count && ids[unit - 1] === UnitID) ?? 1);
    for (const unit of UNITS)
      if (unit === 1 || unit <= count) add(item[`ItemUnitBarcode${unit}`], item.ItemID, unit);
  }
  return codes;
}
