/** How the company scores a merchandiser's work in the shops: on average, and by each element. It comes with each download. */
import { html, type TemplateResult } from 'lit';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { list } from '../../kit/list.ts';
import { toldTime } from '../../ui/figures/age.ts';
import type { ScoreColor } from '../../ui/figures/scoreState.ts';
import { noScores, scoreFigure, scoreRow } from '../scoreParts.ts';
import { meanOf, readFieldChecks, type Score } from './scoreBoards.ts';
import texts from './texts.ts';

/**
 * Concerns types alone: it ties the code of the screen to its controller.
 */
declare global {
  interface Screens {
    'merch-merchscoreboard': MerchScoreBoardController;
  }
}

/** Elements are scored in whole percents. What lies between or outside the company's ranges counts as good. */
const elementColor = (score: number): ScoreColor => {
  // Both ranges include their ends, which leaves gaps: 50 is red and 51 orange, but 50.5 fits
  // neither and falls through to green, as do -1 and 81.
  if (score >= 0 && score <= 50) return 'red';
  return score >= 51 && score <= 80 ? 'orange' : '#3cb878';
};

export class MerchScoreBoardController extends ScreenController {
  /**
   * In the order of `MSIssueSequence`, which the query sets; the view lists them as they come.
   */
  scores: readonly Score[] = [];

  async initPanel(): Promise<void> {
    // The list is replaced as a whole, so a second call leaves nothing of the first behind.
    this.scores = await this.core.busy('LoadingItem', () => this.data.transaction(readFieldChecks));
  }

  onPanelChange(): Promise<void> {
    return this.initPanel();
  }

  /** A whole number. */
  get average(): number {
    // The mean is rounded once, at the end: 33, 34 and 34 give 33.67, so 34. Without scores it is
    // 0.
    return meanOf(this.scores, ({ percent }) => percent);
  }
}

function merchScoreBoardView(screen: MerchScoreBoardController): TemplateResult {
  const { average, core, scores } = screen;
  // Leaves before the average is drawn, since its 0 for an empty list would look like a score that
  // was really given.
  if (scores.length === 0) return html`<div class="body">${noScores(screen)}</div>`;
  const when = toldTime(screen, core.getSetting('lastSync'));
  return html`<div class="body blocks">
    <section class="pack">${scoreFigure(screen, screen.text(texts.average), { percent: average }, when)}</section>
    <section>${list({
      rows: scores,
      key: ({ SubjectID }) => SubjectID,
      row: (score) =>
        html`<div class="row">${scoreRow(screen, score, { name: screen.lan(score, 'Subject'), color: elementColor(score.percent) })}</div>`,
    })}</section>
  </div>`;
}

export default screen({
  type: 'merchscoreboard',
  controller: MerchScoreBoardController,
  view: merchScoreBoardView,
  titlebar: { title: texts.ownTitle },
});
