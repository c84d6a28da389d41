/** How the company scores a merchandiser's work in the shops: on average, and by each element. It comes with each download. */
import { html, nothing, type TemplateResult } from 'lit';
import { sumOf } from '../../base/arrays.ts';
import { texts } from '../../base/translations.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { sql } from '../../data/sql.ts';
import type { ElementScore } from '../../data/tables/scoreboard.ts';
import { list } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank, scale } from '../../kit/parts.ts';
import { toldTime } from '../../ui/figures/age.ts';
import { type ScoreColor, scoreColor, scoreState } from '../../ui/figures/scoreState.ts';

declare global {
  interface Screens {
    'merch-merchscoreboard': MerchScoreBoardController;
  }
}

const words = texts({
  title: ['Score details', 'تفاصيل التقييم', 'Détail du score'],
  average: ['Average score', 'متوسط التقييم', 'Score moyen'],
  weighted: ['Weighted: {0}', 'مرجّح: {0}', 'Pondéré : {0}'],
  none: ['No scores yet', 'لا توجد تقييمات بعد', 'Aucun score pour le moment'],
  noneHint: [
    'They come with a synchronisation, once the company has scored your work.',
    'تصل مع المزامنة بعد أن تقيّم الشركة عملك.',
    "Ils arrivent avec une synchronisation, dès que l'entreprise a évalué votre travail.",
  ],
});

/**
 * The list draws the rows in the order in which they are read, so this sorting is also the order
 * on screen.
 */
const SCORES = sql<ElementScore>`SELECT * FROM bfrdScoreboard ORDER BY MSIssueSequence`;

/** Elements are scored in whole percents. What lies between or outside the company's ranges counts as good. */
const elementColor = (score: number): ScoreColor => {
  // Both ends belong to a range: 50 is red, 51 and 80 are orange, 81 is green. A score of 50.5
  // lies between the ranges and is therefore green, so closing the gap would change the colour of
  // fractional scores.
  if (score >= 0 && score <= 50) return 'red';
  return score >= 51 && score <= 80 ? 'orange' : '#3cb878';
};

/**
 * Reads all scores at once and keeps them for the view, which derives everything else from them.
 * Opening the panel and a later change of it both run the same read.
 */
export class MerchScoreBoardController extends ScreenController {
  /**
   * Replaced as a whole after each read, never altered in place. Until a read has ended the former
   * rows remain.
   */
  scores: readonly ElementScore[] = [];

  async initPanel(): Promise<void> {
    this.scores = await this.core.busy('LoadingItem', () =>
      this.data.transaction((tx) => tx.getData(SCORES)),
    );
  }

  onPanelChange(): Promise<void> {
    return this.initPanel();
  }

  /** A whole number. */
  get average(): number {
    // The plain scores are averaged, not the weighted ones. Scores of 70, 85 and 90 add up to 245,
    // and a third of that, 81.67, is rounded to 82. An empty list gives 0, as dividing by its
    // length would give NaN.
    const total = sumOf(this.scores, ({ ElementScore }) => ElementScore);
    return this.scores.length === 0 ? 0 : Math.round(total / this.scores.length);
  }
}

function scoreBoardView(screen: MerchScoreBoardController): TemplateResult {
  const { average, core, scores } = screen;
  // Without scores the average is left out, since its 0 would read like a bad result. The list
  // then shows its blank text instead.
  const isEmpty = scores.length === 0;
  // The average takes its colour from `scoreColor`, the rows from `elementColor`, so the same
  // number need not look the same in both. The key of a row joins owner and issue, so one issue
  // scored under two owners still gives two distinct rows.
  return html`<div class="body">
    ${
      isEmpty
        ? nothing
        : html`<div class="pack">
            <div class="figure hero"><span>${screen.text(words.average)}</span>${num(average, '%')}</div>
            <div>${scoreState(screen, scoreColor(average))} ${toldTime(screen, core.getSetting('lastSync'))}</div>
          </div>`
    }
    ${list({
      rows: scores,
      key: ({ MSIssueID, ToOwnerID }) => `${ToOwnerID} ${MSIssueID}`,
      row: (score) => elementRow(screen, score),
      blank: blank('award', screen.text(words.none), screen.text(words.noneHint)),
    })}
  </div>`;
}

function elementRow(screen: MerchScoreBoardController, score: ElementScore): TemplateResult {
  const { ElementScore, WeightedElementScore } = score;
  const { utils } = screen;
  const name = screen.lan(score, 'MSIssueDesc');
  // Whole scores are written without decimals and others with one, so 72 stays 72 and 72.5 keeps
  // its half.
  const percent = (value: number) => utils.numberText(value, Number.isInteger(value) ? 0 : 1);
  // The weighted score is stored in percent while `percentText` is given a fraction, hence the
  // division: 18 is passed as 0.18.
  return html`<div class="row">
    <span class="name">${name}</span><span class="end">${num(percent(ElementScore), '%')}</span>
    ${scale(name, ElementScore, { isSaid: true })}
    <span class="meta">
      <span>${screen.text(words.weighted, utils.percentText(WeightedElementScore / 100))}</span>
      ${scoreState(screen, elementColor(ElementScore))}
    </span>
  </div>`;
}

export default screen({
  type: 'merchscoreboard',
  controller: MerchScoreBoardController,
  view: scoreBoardView,
  titlebar: { title: words.title },
});
