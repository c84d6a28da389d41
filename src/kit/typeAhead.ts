/** Letters typed on a list lead to the entry whose name begins with them. The same letter again leads on to the next one. */
import { fold } from '../base/fold.ts';

/** After so many milliseconds a letter begins another name. */
const PAUSE = 1000;

export class TypeAhead {
  #typed = '';
  #time = 0;

  /** The place to go to from where the user is; nothing when no name begins like that. */
  find(letter: string, names: readonly string[], from: number): number | undefined {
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
