/**
 * A scan of one of an item's units while its quantity may be typed: the keypad goes to the item and that unit. Where the company
 * counts by scanning, each further scan of the item is one more.
 */
import type { UnitQuantity } from '../unit-quantity/UnitQuantity.ts';

export async function showItemRecord<Row extends object>(
  keypad: UnitQuantity<Row>,
  record: Row,
  unit: 1 | 2 | 3 | 4,
): Promise<void> {
  if (keypad.itemRecord !== record) {
    await keypad.show(record, undefined, { focusUnitFieldName: `ItemUnitID${unit}` });
  } else if (keypad.caller.tolka.getSetting('BarcodeCounting', 0) === 1) {
    await keypad.add(keypad.place!.itemUnitList[unit - 1]?.ItemPackSize ?? 0);
  }
}
