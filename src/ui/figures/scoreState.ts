/** How good a score is: the colours by which the company knows it, and the words that say the same to everybody. */
import { html, type TemplateResult } from 'lit';
import { texts } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { round } from '../../core/utils/numbers.ts';
import { icon } from '../../kit/icon.ts';

const words = texts({
  low: ['Low', 'منخفض', 'Faible'],
  fair: ['Fair', 'متوسط', 'Moyen'],
});

export type ScoreColor = 'red' | 'orange' | '#3cb878';

export const scoreColor = (percent: number): ScoreColor =>
  percent <= 50 ? 'red' : percent <= 80 ? 'orange' : '#3cb878';

const STATES = {
  red: ['bad', 'stop', words.low],
  orange: ['warn', 'warn', words.fair],
  '#3cb878': undefined,
} as const;

/** Beside the number. A good score speaks for itself. */
export function scoreState(screen: ScreenController, color: ScoreColor): TemplateResult | undefined {
  const state = STATES[color];
  return state && html`<span class="state ${state[0]}">${icon(state[1])}${screen.text(state[2])}</span>`;
}

/** With a decimal only where it has one. */
export const scoreText = ({ utils }: ScreenController, score: number): string =>
  utils.numberText(score, Number.isInteger(round(score, 1)) ? 0 : 1);
