/** Draws the questionnaires of a customer, the reports of one, its questions, and all answers. */
import { html, nothing, type TemplateResult } from 'lit';
import { toTolkaDate } from '../../base/dates.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { scale } from '../../kit/parts.ts';
import { questionRow } from '../questionnaire/questionsView.ts';
import type { MarketSurveyController as Screen } from './MarketSurveyController.ts';
import texts from './texts.ts';

/**
 * Calls the page function that bears the name of the current page. The page must be set and its
 * name must be one of the four keys, because the cast hides any other name from the compiler and
 * the call would throw.
 */
export function marketSurveyView(screen: Screen): TemplateResult {
  // The table is built on each call because the page functions that are constants stand further
  // down. At the top level of the module, reading them here would fail before they are
  // initialised.
  const pages = { groups: groupsPage, reports: reportsPage, questions: questionsPage, summary: summaryPage };
  return pages[screen.page!.name as keyof typeof pages](screen);
}

// Which one ---------------------------------------------------------------------------------------------------------------

const groupsPage = (screen: Screen): TemplateResult =>
  html`<div class="body">${list({
    rows: screen.groups,
    key: ({ MSGroupID }) => MSGroupID,
    tap: screen.onMSGroupListLabelTap,
    row: (group) => {
      const last = toTolkaDate(group.LastFrequencyDate);
      return html`<button class="row ${screen.isDue(group) ? '' : 'past'}" key="group">
      <span class="name">${screen.lan(group, 'MSGroupDesc')}${last ? html`<small>${screen.utils.dayText(last)}</small>` : nothing}</span>
      ${screen.isDue(group) ? html`<span class="end"><span class="state">${screen.text(texts.due)}</span></span>` : icon('check', 'end')}
    </button>`;
    },
  })}</div>`;

/**
 * Needs a chosen group. A report without a note shows its number instead. The row and the chip
 * below it are separate buttons in one list entry, told apart by their keys `view` and `edit`,
 * while `new` in the foot has a handler of its own.
 */
const reportsPage = (screen: Screen): TemplateResult => html`
  <div class="body">
    <div class="head"><h2>${screen.lan(screen.group!, 'MSGroupDesc')}</h2></div>
    ${list({
      rows: screen.reports,
      key: ({ MSReportNumber }) => MSReportNumber,
      tap: screen.onSelectedMSGroupDetailsLabelTap,
      row: ({ MSReportDate, MSReportNote, MSReportNumber }) => html`<button class="row" key="view">
          <span class="name">${screen.utils.dayText(MSReportDate)}<small><bdi>${MSReportNote || MSReportNumber}</bdi></small></span>
          ${icon('next', 'end turn')}
        </button>
        <div class="chips under">
          <button class="chip" key="edit">${icon('edit')}${screen.text(screen.variant.isCorrected ? texts.edit : texts.again)}</button>
        </div>`,
    })}
  </div>
  <div class="foot" ${label({ tap: screen.onSelectedMSGroupBottomLabelTap })}>
    <button class="btn main" key="new">${icon('plus')}${screen.text(texts.newOne)}</button>
  </div>`;

// Its questions -----------------------------------------------------------------------------------------------------------

/** How far it has come stays in sight. */
function progress(screen: Screen): TemplateResult {
  // Both pages that call this need a group and loaded questions, as neither is checked here.
  const { survey } = screen.questions!;
  const name = screen.lan(screen.group!, 'MSGroupDesc');
  const { Progress, WeightProgress } = survey;
  // One question with a weight other than 0 is enough to show points. If all weights are 0 or
  // empty, only the percentage appears. A `WeightProgress` of 7.6 is told as 8 points.
  const hasScore = survey.questions.some(({ MSIssueWeight }) => MSIssueWeight);
  return html`<div class="pack"><div>
    <div class="sum"><span>${name}</span><span>${
      hasScore ? html`${screen.text(texts.points, Math.round(WeightProgress))} · ` : nothing
    }${num(Progress, '%')}</span></div>
    ${scale(name, Progress)}
  </div></div>`;
}

function questionsPage(screen: Screen): TemplateResult {
  const { more, questions } = screen;
  const { isSingle, next, open, previous, survey } = questions!;
  // Without an open question no picture can be missing, so the count is 0.
  const pictures = open ? survey.picturesMissing(open) : 0;
  // Save becomes the main key only when there is neither a next question nor a missing picture.
  // Until then it stays available, but plain.
  const isLast = !next && pictures === 0;
  const save = html`<button class="btn ${isLast ? 'main' : ''}" key="Confirm" ?submitButton=${isLast}>${screen.text(texts.save)}</button>`;
  // Missing pictures come before the next question. With 2 missing and a next question, the camera
  // key is shown, Next is not, and Save is plain. Whatever the case, exactly one of the three keys
  // carries `submitButton`.
  const step =
    pictures > 0
      ? html`<button class="btn main" key="capture" submitButton>${icon('camera')}${screen.text(texts.pictures, pictures)}</button>`
      : next && html`<button class="btn main" key="next" submitButton>${screen.text(texts.next)}</button>`;
  return html`${progress(screen)}
    <div class="body">${questions!.view()}</div>
    <div class="foot" ${label({ tap: screen.onMarketSurveyBottomLabelTap })}>
      ${more.tiles()}
      <div class="acts">
        ${more.moreKey()}
        ${
          isSingle && previous
            ? html`<button class="btn" key="previous" aria-label=${screen.text(texts.previous)}>${icon('previous')}</button>`
            : nothing
        }
        ${save}
        ${step ?? nothing}
      </div>
    </div>`;
}

/**
 * The foot shares its tap handler with the questions page, so `Confirm` has to keep the same key
 * on both. Taps on the answers go to `onSummaryTap` instead. Questions are drawn in the order of
 * `path`, and the note only if it has text.
 */
const summaryPage = (screen: Screen): TemplateResult => html`${progress(screen)}
  <div class="body" ${label({ tap: screen.onSummaryTap })}>
    ${screen.questions!.survey.path.map((question) => questionRow(screen.questions!, question))}
    ${screen.note ? html`<div class="pack"><p class="lines"><bdi>${screen.note}</bdi></p></div>` : nothing}
  </div>
  <div class="foot" ${label({ tap: screen.onMarketSurveyBottomLabelTap })}>
    ${screen.more.tiles()}
    <div class="acts">
      ${screen.more.moreKey()}
      <button class="btn" key="Edit">${screen.text(texts.edit)}</button>
      <button class="btn main" key="Confirm">${screen.text(texts.save)}</button>
    </div>
  </div>`;
