/**
 * Numbers as they are rounded, read and written everywhere. Rounding is half up on the decimal value that people see:
 * 1.005 has two decimals as 1.01, although the computer holds it as a little less; -1.005 as -1.01. Where
 * "+ 0" is added, it turns a negative zero into a plain one.
 */
import { plainDigits } from '../../base/fold.ts';

/** The number without the traces that binary arithmetic leaves behind its 15th digit: 0.1 + 0.2 is 0.3 again. */
export const exact = (value: number): number =>
  Number.isInteger(value) ? value : Number(value.toPrecision(15));

export function round(value: number, decimals: number): number {
  if (Number.isInteger(value) || !Number.isFinite(value)) return value;
  const factor = 10 ** decimals;
  const rounded = Math.round(exact(Math.abs(value) * factor)) / factor;
  return value < 0 && rounded !== 0 ? -rounded : rounded;
}

/** A company that asks for more decimals than numbers have must not lose the whole screen. */
const placesOf = (decimals: number): number => Math.min(Math.abs(decimals), 15);

/** Limits the decimals without rounding up: 99.999 of 100 percent is not yet 100. */
export function cutDecimals(value: number | string, digits: number): number {
  const factor = 10 ** placesOf(digits);
  return Math.trunc(exact(toFloat(value) * factor)) / factor + 0;
}

/** How much of a whole it is, in percent without decimals and never rounded up: 100 % is all of it. Of nothing it is 0. */
export const wholePercent = (part: number, whole: number): number =>
  whole === 0 ? 0 : cutDecimals((100 * part) / whole, 0);

/** The whole part of a number, or the digits that a text begins with; 0 where there are none. */
export function toInt(value: number | string | null | undefined): number {
  return Math.trunc(toFloat(typeof value === 'string' ? Number.parseInt(plainDigits(value), 10) : value)) + 0;
}

/** The number that a text begins with; 0 where there is none. */
export function toFloat(value: number | string | null | undefined): number {
  const number = typeof value === 'string' ? Number.parseFloat(plainDigits(value).replace('٫', '.')) : value;
  return number && Number.isFinite(number) ? number : 0;
}

/** An amount that the company's service has written for people: "1,250.5". */
export const readAmount = (text: number | string | null | undefined): number =>
  toFloat(typeof text === 'string' ? text.replaceAll(',', '') : text);

/** The pieces of a written number, for those who lay them out themselves. */
interface NumberParts {
  sign: '' | '-';
  /** The whole part, grouped by thousands. */
  digits: string;
  /** What follows the decimal point; empty without decimals. */
  decimals: string;
}

export function numberParts(value: number, decimals: number, thousandSeparator = ','): NumberParts {
  const places = placesOf(decimals);
  const rounded = round(value, places);
  const [digits = '', fraction = ''] = Math.abs(rounded).toFixed(places).split('.');
  return {
    sign: rounded < 0 ? '-' : '',
    digits: digits.replace(/\B(?=(?:\d{3})+$)/g, () => thousandSeparator),
    decimals: fraction,
  };
}

export function formatNumber(
  value: number,
  decimals: number,
  thousandSeparator = ',',
  decimalSeparator = '.',
): string {
  const parts = numberParts(value, decimals, thousandSeparator);
  return parts.sign + parts.digits + (parts.decimals && decimalSeparator + parts.decimals);
}

// What the tax authority takes: amounts in cents, and unit prices fine enough that a price times its quantity still gives the amount of
// the line. Rates keep their decimals.

export const toFloatZatca = (value: number): number => round(value, 2);
export const toZatcaPricing = (value: number): number => round(value, 6);
