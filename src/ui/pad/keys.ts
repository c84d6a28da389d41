/** What keys do to a pad. The table of keypads chooses among these. */
import { toFloat } from '../../core/utils/numbers.ts';
import { createPad, focusOn, formOf, type Pad, type PadKey } from './pad.ts';
import { padTypes } from './padTypes.ts';
import { asText, lastOperand, NONE, workOut } from './typed.ts';

export type Action = (pad: Pad, key: PadKey, isHeld: boolean) => Pad;

/** More digits than any number has. */
const LONGEST = 12;

/** In an empty field the keys begin with a 0. */
const typedIn = ({ texts, focus }: Pad): string => (texts[focus] === NONE ? '0' : texts[focus]!);

/** With the first key in an empty field the other units have a value too: none of them. */
function write(pad: Pad, text: string): Pad {
  const before = pad.texts[pad.focus]!;
  // What was there may be longer than what can be typed. It can always be made shorter.
  if (pad.type !== 'string' && text.length > LONGEST && text.length >= before.length) return pad;
  const texts = pad.texts.map((other) => (before === NONE && other === NONE ? '0' : other));
  texts[pad.focus] = text;
  return { ...pad, texts, isTyped: true, firstSelect: false };
}

export const digit: Action = (pad, key) => {
  const text = typedIn(pad);
  // The zeros at the head of a cheque number belong to it.
  const isNothing = text === '0' && (pad.type !== 'string' || !pad.isTyped);
  return write(pad, pad.firstSelect || isNothing ? key : text + key);
};

/** Takes the last digit away; held, all of them in every unit. */
export const erase: Action = (pad, _key, isHeld) => {
  if (isHeld) return { ...pad, texts: pad.texts.map(() => '0'), isTyped: true, firstSelect: true };
  const rest = pad.firstSelect ? '' : typedIn(pad).slice(0, -1);
  return rest === '' || rest === NONE ? { ...write(pad, '0'), firstSelect: true } : write(pad, rest);
};

/** Begins the second number of a sum. */
export const addend: Action = (pad, key) =>
  write(pad, workOut(typedIn(pad), formOf(pad)) + (key === 'plus' ? '+' : '-'));

/** Counts one up or down, though not below 0. */
export const step: Action = (pad, key) => {
  const next = toFloat(workOut(typedIn(pad), formOf(pad))) + (key === 'plus' ? 1 : -1);
  return next < 0 ? pad : write(pad, asText(next));
};

export const dot: Action = (pad, _key, isHeld) => {
  const meaning = padTypes[pad.type].dot;
  if (meaning === 'unit') return nextUnit(pad, isHeld);
  if (meaning !== 'decimals') return pad;
  if (pad.firstSelect) return write(pad, '0.');
  const text = typedIn(pad);
  return lastOperand(text).includes('.') ? pad : write(pad, `${text}.`);
};

/** From the largest unit down and around; held, the other way. */
function nextUnit(pad: Pad, isBack: boolean): Pad {
  const { length } = pad.packs;
  return focusOn(pad, (pad.focus + (isBack ? 1 : length - 1)) % length);
}

/** Brings back what the pad was opened with. */
export const restore: Action = (pad) => createPad(pad.keypad, pad.type, pad.start, pad);
