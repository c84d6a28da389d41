/** What is found in the shop: on the shelf and in the store room, as far as the company wants to know. */
import { toTolkaDate } from '../../../base/dates.ts';
import type { EntryHandlers, KeypadField } from '../../../ui/unit-quantity/UnitQuantityConfig.ts';
import {
  enterFoundQuantity,
  type FoundUse,
  findDate,
  findShopSerial,
  removeFound,
} from '../../model/entries/foundQuantity.ts';
import type { Line } from '../../model/lines.ts';
import { countedPlaces } from '../distribution/distribution.ts';
import { answer, field, type VoucherField } from '../fields.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import texts from '../texts.ts';

/**
 * Comes from the list in place of a quantity when a place is to be removed.
 */
const REMOVED = -1;

/** With `isSettled` the quantity stays as it is, and only its serials are told. */
export function foundField(screen: InvoiceController, use: FoundUse, isSettled = false): KeypadField<Line> {
  const { asker } = screen;
  // The 0 only fills the place of the value. Where a quantity is entered, it is overwritten by the
  // real one; finding a serial or a date and removing go without.
  const of = (line: Line) => ({ ...screen.entry(line, 0), use, isSettled });
  const enter = (line: Line, index: number, value: number) =>
    enterFoundQuantity({ ...of(line), value, count: line.Distribution.counts[index]! }, asker);
  const handlers: EntryHandlers<Line> = {
    canRemove: true,
    confirm: async (line, index, value, isRun) => {
      // REMOVED has to be caught before enter, or -1 would be entered as a quantity. A refusal
      // during a run becomes 'endRun', so the remaining places are not tried.
      if (value !== REMOVED) return answer(await enter(line, index, value), isRun);
      // Removing asks nobody and always counts as taken.
      removeFound({ ...of(line), count: line.Distribution.counts[index]! });
      return true;
    },
  };
  return {
    fieldName: `Distribution${use}`,
    fieldType: 'unitQty',
    title: use === 'ShelfQty' ? texts.onShelf : texts.inStoreRoom,
    focusUnitFieldName: 'ItemDefaultDistUnitID',
    disableNumpad: isSettled,
    // A settled quantity is refused here as well, not only by the disabled number pad. The serials
    // in the list can still be entered.
    confirm: (line, value) => !isSettled && enterFoundQuantity({ ...of(line), value }, asker),
    list: {
      feature: 'distribution',
      Serial: {
        ...handlers,
        // The list hands over a serial under the name ItemBatch.
        add: (line, { ItemBatch }) => findShopSerial({ ...of(line), serial: ItemBatch }, asker),
      },
      Batch: {
        ...handlers,
        dates: { date1: texts.date },
        add: (line, { date1 }) => findDate({ ...of(line), date: toTolkaDate(date1)! }, asker),
      },
    },
  };
}

/**
 * Whether the field is offered is decided here and not in foundField, so others who use foundField
 * set their own condition.
 */
const found = (use: FoundUse): VoucherField =>
  field('Distribution', (screen) => ({
    ...foundField(screen, use),
    // Shelf and store room are asked for separately: a company that counts only one of them sees
    // only that field.
    isOffered: () => countedPlaces(screen.app).includes(use),
  }));

export default [found('ShelfQty'), found('StoreQty')];
