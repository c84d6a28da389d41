/**
 * Serials that come back. Any may, also one that nobody knew of: it is one of the line's places from then on. One that the invoice
 * names may be found in another state.
 */

import { placeKey, type StockPlace } from '../../../documents/places.ts';
import type { EnteredPart } from '../entered.ts';
import type { State } from '../queries.ts';

const isOther = (serial: StockPlace) => (place: StockPlace) => place.ItemBatch !== serial.ItemBatch;

export const withFound = (
  known: readonly StockPlace[],
  found: readonly StockPlace[],
): readonly StockPlace[] =>
  found.length === 0 ? known : [...known.filter((place) => found.every(isOther(place))), ...found];

/** What was entered of it goes with it. */
export function inState(entered: EnteredPart = {}, serial: StockPlace, state: State): EnteredPart {
  const { [placeKey(serial)]: taken, ...choice } = entered.choice ?? {};
  const place = { ...serial, ...state };
  return {
    ...entered,
    found: [...(entered.found ?? []).filter(isOther(serial)), place],
    choice: taken ? { ...choice, [placeKey(place)]: taken } : choice,
  };
}

export const without = (entered: EnteredPart = {}, serial: StockPlace): EnteredPart => ({
  ...entered,
  found: (entered.found ?? []).filter(isOther(serial)),
});
