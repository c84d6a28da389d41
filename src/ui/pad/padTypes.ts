/** What can be typed: how a value of each type is shown, and what the typed texts are worth. */
import { sumOf } from '../../base/arrays.ts';
import { exact, round, toFloat } from '../../core/utils/numbers.ts';
import { asText, NONE } from './typed.ts';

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
