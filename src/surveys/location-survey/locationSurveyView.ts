/** Draws the questionnaires of a place: their names with how far they have come, and the questions of the open one. */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { num } from '../../kit/number.ts';
import { choiceChips } from '../../kit/parts.ts';
import {
  type AskedGroup,
  filters,
  type LocationSurveyController as Screen,
} from './LocationSurveyController.ts';
import texts from './texts.ts';

/**
 * Each group gives its heading row, and the one that is `screen.open` its questions right below.
 * They are compared by identity, so `open` has to be one of the very objects in `groups`; a copy
 * would leave the questions undrawn.
 */
export const locationSurveyView = (screen: Screen): TemplateResult => html`
  <div class="body">${screen.groups.map((group) => [head(screen, group), group === screen.open ? questions(screen, group) : nothing])}</div>
  <footer class="foot" ${label({ tap: screen.onLocationSurveyLabelTap })}><div class="acts">${keys(screen)}</div></footer>`;

function head(screen: Screen, group: AskedGroup): TemplateResult {
  const { isChanged, questions, report } = group;
  const { Progress, questions: asked } = questions.survey;
  // Changes go before a report: a saved questionnaire that is being corrected counts as not saved
  // until it is saved again. With neither, the number of its questions stands there.
  const state = isChanged
    ? html`<span class="state warn">${screen.text(texts.notSaved)}</span>`
    : report
      ? html`<span class="state">${icon('check')}${screen.text(texts.saved)}</span>`
      : html`<span>${screen.text(texts.questions, asked.length)}</span>`;
  return html`<div ${label({ tap: screen.onLocationSurveyLabelTap })}>
    <button class="row" key=${`MSGroupData_${group.id}`} aria-expanded=${group === screen.open}>
      <span class="name"><b>${screen.lan(group.group, 'MSGroupDesc')}</b></span>
      ${icon('next', 'end turn')}
      <span class="meta">${state}${num(Progress, '%')}</span>
    </button>
  </div>`;
}

/** So many are seen at a glance. */
const FEW = 5;

/**
 * The chips that narrow the list appear from six questions on; with five or fewer only the
 * questions are drawn.
 */
function questions(screen: Screen, { filter, questions }: AskedGroup): TemplateResult {
  const choices = Object.entries(filters).map(([key, { text }]) => ({ key, text: screen.text(text) }));
  return html`${
    questions.survey.questions.length > FEW
      ? html`<div class="chips" role="group" aria-label=${screen.text(texts.narrow)} ${label({ tap: screen.onLocationSurveyLabelTap })}>
          ${choiceChips(filter, choices)}
        </div>`
      : nothing
  }
  ${questions.view()}`;
}

/** The next step is the next question, then the save. */
function keys(screen: Screen): TemplateResult {
  const { groups, open, SurveyProgress } = screen;
  // With nothing open, the progress of all is shown only where there are at least two groups, as a
  // single one has its own in its heading.
  if (!open)
    return html`${
      groups.length > 1
        ? html`<div class="figure"><span>${screen.text(texts.progress)}</span>${num(SurveyProgress, '%')}</div>`
        : nothing
    }
    <button class="btn main" key="ok">${screen.text('done')}</button>`;
  // `next` decides which key is the main one and carries `submitButton`, so that exactly one has
  // it: "next" while a question follows, the save after the last. Saving stays possible before
  // that.
  const { next } = open.questions;
  return html`<button class="btn ${next ? '' : 'main'}" key=${`ConfirmSurvey_${open.id}`} ?submitButton=${!next}>${screen.text(texts.save)}</button>
    ${next ? html`<button class="btn main" key="next" submitButton>${screen.text(texts.next)}</button>` : nothing}`;
}
