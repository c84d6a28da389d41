/**
 * A keypad without a screen: what is typed, what a key makes of it, and the value that comes out.
 *
 *   let pad = createPad(keypads['tolka-unitquantity'], 'unitQty', 145, { packs: [1, 12, 120] }); // 1, 2 and 1
 *   pad = press(pad, '5'); // 5 pieces, 2 boxes and 1 carton
 *   padValue(pad); // 149
 *
 * Every keypad of the app is this one. They differ in what two tables say of them: `keypads` which keys there are, `padTypes` what can be
 * typed with them.
 */
import { sumOf } from '../../base/arrays.ts';
import { exact, round, toFloat } from '../../core/utils/numbers.ts';

type Digit = '0' | '1' | '2' | '3' | '4' | '5' | '6' | '7' | '8' | '9';
export type PadKey = Digit | 'delete' | 'clear' | 'C' | 'plus' | 'minus' | 'dot';

// The keypads of the app -----------------------------------------------------------------------------------------------

/** What a key does to the pad. One that is held may do more. */
type KeyAction = (pad: Pad, key: PadKey, isHeld: boolean) => Pad;

/** How a keypad differs from others. What its dot does depends on what is typed, see `padTypes`. */
export interface Keypad {
  digit: KeyAction;
  dot: KeyAction;
  delete: KeyAction;
  plus?: KeyAction;
  minus?: KeyAction;
  /** Brings back what was there; `C` leaves nothing. */
  clear?: KeyAction;
  C?: KeyAction;

  /** The first digit takes the place of the number that is shown; else it does so only with a 0. */
  replaces: boolean;
  /**
   * When the value reaches the record. "taken": the opener stores it when he takes it. "confirmed": it stands there before he
   * checks the record. "typed": he is told of every change.
   */
  writes: 'taken' | 'confirmed' | 'typed';
  /** Whether the first record comes after the last one. */
  goesRound: boolean;
  /** Whether the back key confirms; else it leaves everything as it was. */
  backConfirms: boolean;
}

const keys = { digit, dot, delete: erase };
/** What those have in common that write into the record before it is checked. */
const inPlace = { ...keys, replaces: false, clear: restore, writes: 'confirmed', goesRound: true } as const;

/** The keypads of the app, by the codes of their dialogs. */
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

/** That of the till, which belongs to its page and is no dialog. */
export const tillKeypad: Keypad = {
  ...keys,
  C: (pad) => erase(pad, 'delete', true),
  replaces: true,
  writes: 'typed',
  goesRound: false,
  backConfirms: false,
};

// What is typed --------------------------------------------------------------------------------------------------------

export interface PadOptions {
  /** How many smallest units are in one of each unit, the smallest unit first. A plain number has one. */
  packs?: readonly number[];
  /** The prices of the units follow from the one that is typed. */
  isTied?: boolean;
  /** How many decimals an amount of money has. */
  decimals?: number;
  /** The unit that the keys write into. */
  focus?: number;
}

/** What is typed into a keypad. It never changes: each key makes a new one of it. */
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
  return pad.isTyped ? padTypes[pad.type].read(settlePad(pad).texts, pad.packs) : pad.start;
}

/** A number that was there before and counts with what is typed for another unit: it is easily overlooked. */
export function isKept({ focus, isTyped, packs, start, texts, type }: Pad, unit: number): boolean {
  if (!isTyped || unit === focus || !Number(texts[unit])) return false;
  return start !== null && padTypes[type].show(start as never, packs)[unit] === texts[unit];
}

/** Works out typed sums. Tied prices follow the one that was typed. */
export function settlePad<Type extends PadType>(pad: Pad<Type>): Pad<Type> {
  if (!pad.isTyped) return pad;
  const texts = pad.texts.map((text) => workOut(text, formOf(pad)));
  const typed = texts[pad.focus]!;
  if (!pad.isTied || pad.firstSelect || typed === NONE) return { ...pad, texts };
  const price = toFloat(typed) / pad.packs[pad.focus]!;
  const follow = (unit: number): string => asText(round(price * pad.packs[unit]!, 6));
  return { ...pad, texts: texts.map((text, unit) => (unit === pad.focus ? text : follow(unit))) };
}

/** How a typed number is kept: whole, or with the decimals of money. */
const formOf = ({ type, decimals }: Pad): ((value: number) => number) | undefined => {
  const { inForm } = padTypes[type];
  return inForm && ((value) => inForm(value, decimals));
};

/** The keys write into this unit from now on. */
export function focusOn<Type extends PadType>(pad: Pad<Type>, focus: number): Pad<Type> {
  return focus === pad.focus ? pad : { ...settlePad(pad), focus, firstSelect: pad.keypad.replaces };
}

/** Shows another value, as if it had been typed. */
export function fill<Type extends PadType>(pad: Pad<Type>, value: PadValues[Type]): Pad<Type> {
  const texts = padTypes[pad.type].show(value, pad.packs);
  return { ...pad, texts, isTyped: true, firstSelect: pad.keypad.replaces };
}

// Keys -----------------------------------------------------------------------------------------------------------------

/** So many signs at most are typed for a number: none has more digits. */
const LONGEST = 12;

/** In an empty field the keys begin with a 0. */
const typedIn = ({ texts, focus }: Pad): string => (texts[focus] === NONE ? '0' : texts[focus]!);

/** Puts the text into the box. With the first key in an empty field the other units have a value too: none of them. */
function write(pad: Pad, text: string): Pad {
  const before = pad.texts[pad.focus]!;
  // What was there may be longer than what can be typed. It can always be made shorter.
  if (pad.type !== 'string' && text.length > LONGEST && text.length >= before.length) return pad;
  const texts = pad.texts.map((other) => (before === NONE && other === NONE ? '0' : other));
  texts[pad.focus] = text;
  const written = { ...pad, texts, isTyped: true, firstSelect: false };
  if (!pad.isTied) return written;
  // Tied prices follow each digit, so that nobody takes them for none. What is typed itself stays as it is: "5." would lose its dot.
  const followed = settlePad(written).texts.with(pad.focus, text);
  return { ...written, texts: followed };
}

function digit(pad: Pad, key: PadKey): Pad {
  const text = typedIn(pad);
  // The zeros at the head of a cheque number belong to it.
  const isNothing = text === '0' && (pad.type !== 'string' || !pad.isTyped);
  return write(pad, pad.firstSelect || isNothing ? key : text + key);
}

/** Takes the last digit away; held, all of them in every unit. */
function erase(pad: Pad, _key: PadKey, isHeld: boolean): Pad {
  if (isHeld) return { ...pad, texts: pad.texts.map(() => '0'), isTyped: true, firstSelect: true };
  const rest = pad.firstSelect ? '' : typedIn(pad).slice(0, -1);
  return rest === '' || rest === NONE ? { ...write(pad, '0'), firstSelect: true } : write(pad, rest);
}

/** Begins the second number of a sum. */
function addend(pad: Pad, key: PadKey): Pad {
  return write(pad, workOut(typedIn(pad), formOf(pad)) + (key === 'plus' ? '+' : '-'));
}

/** Counts one up or down, though not below 0. */
function step(pad: Pad, key: PadKey): Pad {
  const next = toFloat(workOut(typedIn(pad), formOf(pad))) + (key === 'plus' ? 1 : -1);
  return next < 0 ? pad : write(pad, asText(next));
}

/** Begins the decimals, or goes on to the next unit. */
function dot(pad: Pad, _key: PadKey, isHeld: boolean): Pad {
  const meaning = padTypes[pad.type].dot;
  if (meaning === 'unit') return nextUnit(pad, isHeld);
  if (meaning !== 'decimals') return pad;
  if (pad.firstSelect) return write(pad, '0.');
  const text = typedIn(pad);
  return lastOperand(text).includes('.') ? pad : write(pad, `${text}.`);
}

/** Goes on to the next unit, from the largest down and around; held, the other way. */
function nextUnit(pad: Pad, isBack: boolean): Pad {
  const { length } = pad.packs;
  return focusOn(pad, (pad.focus + (isBack ? 1 : length - 1)) % length);
}

/** Brings back what the pad was opened with. */
function restore(pad: Pad): Pad {
  return createPad(pad.keypad, pad.type, pad.start, pad);
}

// What can be typed ----------------------------------------------------------------------------------------------------

/** The values that can be typed. */
export interface PadValues {
  /** A quantity in smallest units, typed unit by unit. */
  unitQty: number;
  /** A price for each unit, the smallest unit first; null for a unit without one. */
  unitPrice: (number | null)[];
  int: number;
  money: number;
  float: number;
  /** 15 percent are typed as 15 and kept as 0.15. */
  percent: number;
  /** Digits that are no number, such as those of a cheque. */
  string: string;
}
export type PadType = keyof PadValues;

/** How such a value is shown, and what the typed texts are worth. */
interface TypeOf<Value> {
  /** There is a number for each unit of the item. */
  hasUnits?: true;
  /** The dot key begins the decimals, or goes on to the next unit. */
  dot?: 'decimals' | 'unit';
  /** Typed numbers are kept in this form. */
  inForm?: (value: number, decimals: number) => number;
  show(value: Value, packs: readonly number[]): string[];
  read(texts: readonly string[], packs: readonly number[]): Value;
}

const oneNumber = {
  show: (value: number) => [asText(value)],
  read: ([text = '']: readonly string[]) => toFloat(text),
};

export const padTypes: { readonly [Type in PadType]: TypeOf<PadValues[Type]> } = {
  unitQty: {
    hasUnits: true,
    dot: 'unit',
    inForm: Math.trunc,
    show: spread,
    read: (texts, packs) => sumOf(texts, (text, unit) => toFloat(text) * packs[unit]!),
  },
  unitPrice: {
    hasUnits: true,
    dot: 'decimals',
    inForm: exact,
    // Of a price that follows from another one there may be no end.
    show: (prices) => prices.map((price) => (price === null ? NONE : asText(round(price, 6)))),
    read: (texts) => texts.map((text) => (text === NONE ? null : toFloat(text))),
  },
  int: { ...oneNumber, inForm: Math.trunc },
  money: { ...oneNumber, dot: 'decimals', inForm: round },
  float: { ...oneNumber, dot: 'decimals', inForm: exact },
  percent: {
    dot: 'decimals',
    inForm: exact,
    // Of one that follows from an amount there may be no end.
    show: (share) => [asText(round(share * 100, 4))],
    read: ([text = '']) => exact(toFloat(text) / 100),
  },
  string: { show: (text) => [text], read: ([text = '']) => text },
};

/** Whole units from the largest down: 145 in boxes of 12 and cartons of 120 is 1, 2 and 1. */
function spread(quantity: number, packs: readonly number[]): string[] {
  const texts = packs.map(() => '0');
  let rest = quantity;
  for (let unit = packs.length - 1; unit >= 0; unit--) {
    const pack = packs[unit]!;
    if (pack === 0) continue;
    texts[unit] = asText(Math.trunc(rest / pack) + 0);
    rest %= pack;
  }
  return texts;
}

// Numbers as texts: "145", "12.", or a sum that is not worked out yet, such as "12+5" ----------------------------------

/** Stands where nothing was entered. That is not 0: an item that nobody has counted, a unit without a price. */
export const NONE = '-';

/** What is typed after the sign of a sum. */
const lastOperand = (text: string): string => /[^+-]*$/.exec(text)![0];

/** A plain text, never one like 1e-7 that nobody has typed. */
function asText(value: number): string {
  const text = String(value);
  return text.includes('e') ? value.toFixed(12).replace(/\.?0+$/, '') : text;
}

/** The sum worked out, in the form that its type takes. Only texts of digits may fall below 0 by it. */
function workOut(text: string, inForm?: (value: number) => number): string {
  if (text === NONE) return text;
  const [, first = text, sign, second] = /^(-?[^+-]+)([+-])(.*)$/.exec(text) ?? [];
  if (!second) return inForm ? asText(inForm(toFloat(first))) : first;
  const sum = exact(toFloat(first) + toFloat(second) * (sign === '+' ? 1 : -1));
  return asText(inForm ? inForm(Math.max(0, sum)) : Math.trunc(sum));
}

/** The text as people read it: 12500.5 is 12,500.5, and 12 500,5 in French. */
export const readable = (text: string, [thousands, point]: readonly [string, string]): string =>
  text
    .replace(/\d+(\.\d*)?/g, (number) => {
      const [whole = '', decimals] = number.split('.');
      const grouped = whole.replace(/\B(?=(?:\d{3})+$)/g, () => thousands);
      return decimals === undefined ? grouped : grouped + point + decimals;
    })
    .replaceAll('-', '−');

// On a keyboard --------------------------------------------------------------------------------------------------------

export type MoveKey = 'ok' | 'up' | 'down' | 'left' | 'right';

const KEYS: Record<number, PadKey | MoveKey> = {
  8: 'delete',
  13: 'ok',
  37: 'left',
  38: 'up',
  39: 'right',
  40: 'down',
  107: 'plus',
  109: 'minus',
  190: 'dot',
};
/** Empties the field at once, as a finger does that rests on the key. */
const DELETE = 46;

/** The key of the keypad that a key code stands for, and whether it is held. */
export function typedKey(keyCode: number, direction: string): [PadKey | MoveKey, boolean] | undefined {
  if (keyCode === DELETE) return ['delete', true];
  if (keyCode >= 48 && keyCode <= 57) return [String(keyCode - 48) as PadKey, false];
  const key = KEYS[keyCode];
  if (!key) return undefined;
  // "right" goes on, and reading goes on to the left in Arabic.
  const turned = { left: 'right', right: 'left' } as const;
  return [direction === 'RTL' && key in turned ? turned[key as 'left'] : key, false];
}
