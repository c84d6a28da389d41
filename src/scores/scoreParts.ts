/** What screens of scores are made of: the one that counts, with its state, and rows that tell what each adds to it. */
import { html, nothing, type TemplateResult } from 'lit';
import { type Text, texts } from '../base/translations.ts';
import type { ScreenController } from '../core/screens/ScreenController.ts';
import { num } from '../kit/number.ts';
import { blank, scale } from '../kit/parts.ts';
import { type ScoreColor, scoreColor, scoreState, scoreText } from '../ui/figures/scoreState.ts';

const words = texts({
  points: [
    '{0} of {1|1 point|# points}',
    '{0} من {1|نقطة واحدة|نقطتين|# نقاط|# نقطة}',
    '{0|# point|# points} sur {1}',
  ],
  /** Beside the ones that were reached. */
  ofPoints: ['of {1|1 point|# points}', 'من {1|نقطة واحدة|نقطتين|# نقاط|# نقطة}', '{0|point|points} sur {1}'],
  none: ['No scores yet', 'لا توجد تقييمات بعد', 'Aucun score pour le moment'],
  noneHint: [
    'They come with a synchronisation, once the company has scored the work.',
    'تصل مع المزامنة بعد أن تقيّم الشركة العمل.',
    "Ils arrivent avec une synchronisation, dès que l'entreprise a évalué le travail.",
  ],
});

export interface Result {
  percent: number;
  /** What it adds to the whole, and the most that it could. */
  points?: number;
  weight?: number;
  /** The points are the number that counts. */
  isInPoints?: true;
  /** Nothing was done for it yet: that is neither good nor bad. */
  isUnbegun?: boolean;
}

const stateOf = (
  screen: ScreenController,
  { isUnbegun, percent }: Result,
  color = scoreColor(percent),
): TemplateResult | undefined => (isUnbegun ? undefined : scoreState(screen, color));

export const resultFigure = (
  screen: ScreenController,
  { isInPoints, percent, points = 0, weight = 0 }: Result,
): TemplateResult =>
  isInPoints
    ? num(
        scoreText(screen, points),
        screen.text(words.ofPoints, scoreText(screen, points), scoreText(screen, weight)),
      )
    : num(scoreText(screen, percent), '%');

/** The score that all others below it come to. `when` tells how old it is. */
export const scoreFigure = (
  screen: ScreenController,
  name: string,
  result: Result,
  when?: unknown,
): TemplateResult =>
  html`<div>
    <div class="figure hero"><span>${name}</span>${resultFigure(screen, result)}</div>
    ${stateOf(screen, result)} ${when}
  </div>`;

export const noScores = (
  screen: ScreenController,
  hint: Text = words.noneHint,
  button?: TemplateResult,
): TemplateResult => blank('award', screen.text(words.none), screen.text(hint), button);

interface Shown {
  name: string;
  /** The name as it is drawn, such as with what was searched for. */
  content?: unknown;
  lead?: unknown;
  /** What else is to be said of it. */
  more?: unknown;
  color?: ScoreColor;
}

/** What stands in its `.row`. */
export function scoreRow(
  screen: ScreenController,
  result: Result,
  { color, content, lead, more, name }: Shown,
): TemplateResult {
  const { isInPoints, percent, points, weight = 0 } = result;
  return html`${lead ?? nothing}
    <span class="name">${content ?? name}</span><span class="end">${resultFigure(screen, result)}</span>
    ${scale(name, percent, { isSaid: true })}
    <span class="meta">
      ${more ?? nothing}
      ${points === undefined || isInPoints ? nothing : html`<span>${screen.text(words.points, scoreText(screen, points), scoreText(screen, weight))}</span>`}
      ${stateOf(screen, result, color)}
    </span>`;
}
