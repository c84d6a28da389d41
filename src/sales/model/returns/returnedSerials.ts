/**
 * Serials that come back. Any may, also one that nobody knew of: it is one of the line's places from then on. One that the invoice
 * names may be found in another state.
 */
import type { EnteredPart } from '../entered.ts';
import { type Place, placeKey } from '../places.ts';
import type { State } from '../queries.ts';

const isOther = (serial: Place) => (place: Place) => place.ItemBatch !== serial.ItemBatch;

export const withFound = (known: readonly Place[], found: readonly Place[]): readonly Place[] =>
  found.length === 0 ? known : [...known.filter((place) => found.every(isOther(place))), ...found];

/** What was entered of it goes with it. */
export function inState(entered: EnteredPart = {}, serial: Place, state: State): EnteredPart {
  const { [placeKey(serial)]: taken, ...choice } = entered.choice ?? {};
  const place = { ...serial, ...state };
  return {
    ...entered,
    found: [...(entered.found ?? []).filter(isOther(serial)), place],
    choice: taken ? { ...choice, [placeKey(place)]: taken } : choice,
  };
}

export const without = (entered: EnteredPart = {}, serial: Place): EnteredPart => ({
  ...entered,
  found: (entered.found ?? []).filter(isOther(serial)),
});
