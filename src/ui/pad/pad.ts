/**
 * A keypad without a screen: what is typed, what a key makes of it, and the value that comes out. Every keypad of the app
 * is this one; `keypads.ts` and `padTypes.ts` say in what they differ.
 *
 *   let pad = createPad(keypads['tolka-unitquantity'], 'unitQty', 145, { packs: [1, 12, 120] }); // 1, 2 and 1
 *   pad = press(pad, '5'); // 5 pieces, 2 boxes and 1 carton
 *   padValue(pad); // 149
 */
import { round, toFloat } from '../../core/utils/numbers.ts';
import type { Keypad } from './keypads.ts';
import { type PadType, type PadValues, padTypes } from './padTypes.ts';
import { asText, NONE, workOut } from './typed.ts';

export type Digit = '0' | '1' | '2' | '3' | '4' | '5' | '6' | '7' | '8' | '9';
export type PadKey = Digit | 'delete' | 'clear' | 'plus' | 'minus' | 'dot';

export interface PadOptions {
  /** How many smallest units are in one of each unit, the smallest unit first. A plain number has one. */
  packs?: readonly number[];
  /** The prices of the units follow from the one that is typed. */
  isTied?: boolean;
  /** Those of money. */
  decimals?: number;
  /** The unit that the keys write into. */
  focus?: number;
}

export interface Pad<Type extends PadType = PadType> extends Readonly<Required<PadOptions>> {
  readonly keypad: Keypad;
  readonly type: Type;
  /** What it was opened with, which is its value until something is typed. */
  readonly start: PadValues[Type] | null;
  readonly isTyped: boolean;
  /** What is shown for each unit. */
  readonly texts: readonly string[];
  /** The next digit takes the place of the text. */
  readonly firstSelect: boolean;
}

export function createPad<Type extends PadType>(
  keypad: Keypad,
  type: Type,
  start: PadValues[Type] | null,
  { packs = [1], isTied = false, decimals = 2, focus = 0 }: PadOptions = {},
): Pad<Type> {
  const texts = start === null ? packs.map(() => NONE) : padTypes[type].show(start, packs);
  const firstSelect = keypad.replaces;
  return { keypad, type, packs, isTied, decimals, focus, start, isTyped: false, texts, firstSelect };
}

/** A long touch holds the key. A key that this keypad does not have changes nothing. */
export function press<Type extends PadType>(pad: Pad<Type>, key: PadKey, isHeld = false): Pad<Type> {
  const act = pad.keypad[/\d/.test(key) ? 'digit' : (key as Exclude<PadKey, Digit>)];
  return (act?.(pad as Pad, key, isHeld) ?? pad) as Pad<Type>;
}

/** What the field is to hold; null as long as there is nothing in it. */
export function padValue<Type extends PadType>(pad: Pad<Type>): PadValues[Type] | null {
  return pad.isTyped ? padTypes[pad.type].read(settle(pad).texts, pad.packs) : pad.start;
}

/** A number that was there before and counts with what is typed for another unit: it is easily overlooked. */
export function isKept({ focus, isTyped, packs, start, texts, type }: Pad, unit: number): boolean {
  if (!isTyped || unit === focus || !Number(texts[unit])) return false;
  return start !== null && padTypes[type].show(start as never, packs)[unit] === texts[unit];
}

/** Works out typed sums. Tied prices follow the one that was typed. */
export function settle<Type extends PadType>(pad: Pad<Type>): Pad<Type> {
  if (!pad.isTyped) return pad;
  const texts = pad.texts.map((text) => workOut(text, formOf(pad)));
  const typed = texts[pad.focus]!;
  if (!pad.isTied || pad.firstSelect || typed === NONE) return { ...pad, texts };
  const price = toFloat(typed) / pad.packs[pad.focus]!;
  const follow = (unit: number): string => asText(round(price * pad.packs[unit]!, 6));
  return { ...pad, texts: texts.map((text, unit) => (unit === pad.focus ? text : follow(unit))) };
}

export const formOf = ({ type, decimals }: Pad): ((value: number) => number) | undefined => {
  const { inForm } = padTypes[type];
  return inForm && ((value) => inForm(value, decimals));
};

/** The keys write into this unit from now on. */
export function focusOn<Type extends PadType>(pad: Pad<Type>, focus: number): Pad<Type> {
  return focus === pad.focus ? pad : { ...settle(pad), focus, firstSelect: pad.keypad.replaces };
}

/** Shows another value, as if it had been typed. */
export function fill<Type extends PadType>(pad: Pad<Type>, value: PadValues[Type]): Pad<Type> {
  const texts = padTypes[pad.type].show(value, pad.packs);
  return { ...pad, texts, isTyped: true, firstSelect: pad.keypad.replaces };
}
