/** What comes back: for the line as a whole, or state by state and batch by batch. */
import type { EntryHandlers } from '../../../ui/unit-quantity/fields.ts';
import { enterReturnedQuantity } from '../../model/entries/returnedQuantity.ts';
import type { Line } from '../../model/lines.ts';
import { field } from '../fields.ts';
import texts from '../texts.ts';

export default field('Return', (screen) => {
  const use = 'ItemQty';
  const ofPlace: EntryHandlers<Line> = {
    confirm: (line, index, value) => {
      const place = line.Return.places[index]!;
      return enterReturnedQuantity({ ...screen.entry(line, value), use, place }, screen.asker);
    },
  };
  return {
    fieldName: `Return${use}`,
    fieldType: 'unitQty',
    title: texts.returned,
    focusUnitFieldName: 'DefaultReturnUnit',
    confirm: (line, value) => enterReturnedQuantity({ ...screen.entry(line, value), use }, screen.asker),
    list: { feature: 'return', Status: ofPlace, Batch: ofPlace },
  };
});
