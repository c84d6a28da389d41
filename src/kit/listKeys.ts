/**
 * Where keys lead on a list: arrows and their like by steps, letters to the entry whose name begins with them. The same
 * letter again leads on to the next one.
 */
import { fold } from '../base/fold.ts';

/** `page` is how many rows are in view. */
const STEPS: Record<string, (index: number, page: number) => number> = {
  ArrowDown: (index) => index + 1,
  ArrowUp: (index) => index - 1,
  PageDown: (index, page) => index + page,
  PageUp: (index, page) => index - page,
  Home: () => 0,
  End: () => Infinity,
};

const LETTER = /^[\p{L}\p{N}]$/u;
/** After so many milliseconds a letter begins another name. */
const PAUSE = 1000;

export interface ListPlace {
  /** Where the user is. */
  index: number;
  length: number;
  page: number;
  /** Without them letters lead nowhere. */
  names?: (() => readonly string[]) | undefined;
}

export class ListKeys {
  #typed = '';
  #time = 0;

  /** Nothing when the key leads nowhere. */
  lead(key: string, { index, length, page, names }: ListPlace): number | undefined {
    const step = STEPS[key];
    if (step) return Math.min(Math.max(step(index, page), 0), length - 1);
    return names && LETTER.test(key) ? this.#find(key, names(), index) : undefined;
  }

  #find(letter: string, names: readonly string[], from: number): number | undefined {
    const now = Date.now();
    this.#typed = now - this.#time < PAUSE ? this.#typed + fold(letter) : fold(letter);
    this.#time = now;
    const isRepeated = [...this.#typed].every((one) => one === this.#typed[0]);
    const wanted = isRepeated ? this.#typed[0]! : this.#typed;
    for (let step = isRepeated ? 1 : 0; step <= names.length; step++) {
      const at = (from + step) % names.length;
      if (fold(names[at]!).startsWith(wanted)) return at;
    }
    return undefined;
  }
}
