/** The keypads of the app, side by side. What their dot does depends on what is typed: see `padTypes.ts`. */
import { type Action, addend, digit, dot, erase, restore, step } from './keys.ts';

export interface Keypad {
  /** The first digit takes the place of the number that is shown; else it does so only with a 0. */
  replaces: boolean;
  digit: Action;
  dot: Action;
  delete: Action;
  plus?: Action;
  minus?: Action;
  clear?: Action;
}

const keys = { digit, dot, delete: erase };

export const keypads = {
  /** Sums may be typed: what stands on the shelf and what lies in the store. */
  unitQuantity: { ...keys, replaces: true, plus: addend, minus: addend },
  /** Counts up and down, and reports each change at once. */
  numeric: { ...keys, replaces: false, plus: step, minus: step },
  /** Edits a record in place, and brings back what it held. */
  record: { ...keys, replaces: false, clear: restore },
} satisfies Record<string, Keypad>;
