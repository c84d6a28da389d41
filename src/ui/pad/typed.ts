/** Typed numbers as texts: "145", "12.", or a sum that is not worked out yet, such as "12+5". */
import { exact, toFloat } from '../../core/utils/numbers.ts';

/** Stands where nothing was entered. That is not 0: an item that nobody has counted, a unit without a price. */
export const NONE = '-';

/** What is typed after the sign of a sum. */
export const lastOperand = (text: string): string => /[^+-]*$/.exec(text)![0];

/** A plain text, never one like 1e-7 that nobody has typed. */
export function asText(value: number): string {
  const text = String(value);
  return text.includes('e') ? value.toFixed(12).replace(/\.?0+$/, '') : text;
}

/** The sum worked out, in the form that its type takes. Only texts of digits may fall below 0 by it. */
export function workOut(text: string, inForm?: (value: number) => number): string {
  if (text === NONE) return text;
  const [, first = text, sign, second] = /^(-?[^+-]+)([+-])(.*)$/.exec(text) ?? [];
  if (!second) return inForm ? asText(inForm(toFloat(first))) : first;
  const sum = exact(toFloat(first) + toFloat(second) * (sign === '+' ? 1 : -1));
  return asText(inForm ? inForm(Math.max(0, sum)) : Math.trunc(sum));
}

/** As people read it: 12500.5 is 12,500.5, and 12 500,5 in French. */
export const readable = (text: string, [thousands, point]: readonly [string, string]): string =>
  text
    .replace(/\d+(\.\d*)?/g, (number) => {
      const [whole = '', decimals] = number.split('.');
      const grouped = whole.replace(/\B(?=(?:\d{3})+$)/g, () => thousands);
      return decimals === undefined ? grouped : grouped + point + decimals;
    })
    .replaceAll('-', '−');
