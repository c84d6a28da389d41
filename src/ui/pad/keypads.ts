/**
 * The keypads of the app, side by side, by the codes of their dialogs. What the dot does depends on what is typed: see
 * `padTypes.ts`.
 */
import { type Action, addend, digit, dot, erase, restore, step } from './keys.ts';

export interface Keypad {
  digit: Action;
  dot: Action;
  delete: Action;
  plus?: Action;
  minus?: Action;
  clear?: Action;

  /** The first digit takes the place of the number that is shown; else it does so only with a 0. */
  replaces: boolean;
  /**
   * When the value reaches the record. "taken": the opener stores it when he takes it. "confirmed": it stands there before he
   * checks the record. "typed": he is told of every change.
   */
  writes: 'taken' | 'confirmed' | 'typed';
  /** After the last record comes the first. */
  goesRound: boolean;
  /** Back confirms; else it leaves everything as it was. */
  backConfirms: boolean;
}

const keys = { digit, dot, delete: erase };
const inPlace = { ...keys, replaces: false, clear: restore, writes: 'confirmed', goesRound: true } as const;

export const keypads = {
  /** Sums may be typed: what stands on the shelf and what lies in the store. */
  'tolka-unitquantity': {
    ...keys,
    plus: addend,
    minus: addend,
    replaces: true,
    writes: 'taken',
    goesRound: false,
    backConfirms: false,
  },
  'tolka-numberentry': { ...inPlace, backConfirms: true },
  'tolka-itemquantity': { ...inPlace, backConfirms: false },
  'tolka-itemprice': { ...inPlace, backConfirms: false },
  'tolka-numpad': {
    ...keys,
    plus: step,
    minus: step,
    replaces: false,
    writes: 'typed',
    goesRound: false,
    backConfirms: false,
  },
} satisfies Record<string, Keypad>;

export type KeypadCode = keyof typeof keypads;
