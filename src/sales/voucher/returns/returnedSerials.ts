/** The list of the serials that come back: any can be added, put into another state, and taken off again. */

import type { PlacedQuantities } from '../../../documents/places.ts';
import type { Answered, EntryHandlers } from '../../../ui/unit-quantity/UnitQuantityConfig.ts';
import { findReturnedSerial } from '../../model/entries/returnedQuantity.ts';
import type { Line } from '../../model/lines.ts';
import type { InvoiceController } from '../InvoiceController.ts';

const REMOVE = -1;

export function returnedSerials(
  screen: InvoiceController,
  ofPlace: EntryHandlers<Line>,
  take: (line: Line, place: PlacedQuantities) => Answered,
): EntryHandlers<Line> {
  return {
    add: async (line, { ItemBatch: serial, isTyped }) => {
      const { app, asker, voucher } = screen;
      const place = await findReturnedSerial({ app, voucher, line, serial, isTyped }, asker);
      return place ? take(line, place) : false;
    },
    canRemove: true,
    confirm: async (line, index, value, isBulk) => {
      if (value !== REMOVE) return ofPlace.confirm(line, index, value, isBulk);
      const { ItemBatch } = line.Return.places[index]!;
      if (!(await ofPlace.confirm(line, index, 0, isBulk))) return false;
      // It stays as long as anything else comes back with it.
      const left = line.Return.places.find((place) => place.ItemBatch === ItemBatch);
      if (left?.TotalQty === 0) screen.voucher.remove(line, left);
      return true;
    },
    states: {
      of: () => screen.voucher.states,
      change: (line, index, state) => screen.voucher.putInState(line, line.Return.places[index]!, state),
    },
  };
}
