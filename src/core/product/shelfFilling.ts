/** How many of the places for the company's goods are filled in a shop. */
import { wholePercent } from '../utils/numbers.ts';

export interface Filling {
  filled: number;
  places: number;
  percent: number;
}

/** Nothing where no place was looked at. */
export const fillingOf = (filled = 0, places = 0): Filling | undefined =>
  places > 0 ? { filled, places, percent: wholePercent(filled, places) } : undefined;
