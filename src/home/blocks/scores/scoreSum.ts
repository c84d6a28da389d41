/** What a merchandiser's score comes to, of the elements that the company scores him by. */
import { sumOf } from '../../../base/arrays.ts';
import { round, toFloat } from '../../../core/utils/numbers.ts';

/** As the company tells it, in shares of 1. */
export interface ToldElement {
  ScoreAchieve?: unknown;
  ScoreWeight?: unknown;
  ScoreValue?: unknown;
}

/** In percent. */
export interface Element {
  ScoreAchieve: number;
  ScoreWeight: number;
  ElementScore: number;
}

export interface Score<One> {
  elements: readonly (One & Element)[];
  total: number;
}

const percent = (share: unknown): number => round(100 * toFloat(share as number | string), 6);

export function scoreOf<One extends ToldElement>(told: readonly One[]): Score<One> {
  const elements = told.map((one) => ({
    ...one,
    ScoreAchieve: percent(one.ScoreAchieve),
    ScoreWeight: percent(one.ScoreWeight),
    ElementScore: percent(one.ScoreValue),
  }));
  return {
    elements,
    total: round(
      sumOf(elements, ({ ElementScore }) => ElementScore),
      6,
    ),
  };
}
