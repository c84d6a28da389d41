/**
 * A code that is typed: with the keys of `codeKeys`, on a keyboard, or into a field. People write codes in groups, whose
 * blanks do not count, and in the digits of their language.
 */
import { plainDigits } from '../../base/fold.ts';
import type { KeyTap } from '../../kit/label.ts';
import { typedKey } from './pad.ts';

export class CodeEntry {
  #text = '';
  /** The next digit begins a new code. */
  #isRefused = false;

  get text(): string {
    return this.#text;
  }

  take(text: string): void {
    const plain = plainDigits(text);
    // A card's own code may have blanks as well.
    this.#text = /^[\d\s]*$/.test(plain) ? plain.replace(/\s/g, '') : plain;
    this.#isRefused = false;
  }

  refuse(): void {
    this.#isRefused = true;
  }

  readonly touch = ({ key }: KeyTap): void => {
    if (/^\d$/.test(key)) this.take((this.#isRefused ? '' : this.#text) + key);
    if (key === 'delete') this.take(this.#text.slice(0, -1));
  };

  /** A finger that rests on the key deletes all of it. */
  readonly hold = ({ key }: KeyTap): void => {
    if (key === 'delete') this.take('');
    else this.touch({ key });
  };

  /** A key of the keyboard, while no field has the focus. */
  press(keyCode: number, direction: string): void {
    const [key] = typedKey(keyCode, direction) ?? [];
    if (key) this.touch({ key });
  }
}
