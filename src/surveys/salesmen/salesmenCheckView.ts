/** Draws the question with a row for each salesman, and the note on one of them. */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { tickKey } from '../../kit/parts.ts';
import { type CheckedSalesman, Said } from './SalesmenCheck.ts';
import type { SalesmenCheckController as Screen } from './SalesmenCheckController.ts';
import texts from './texts.ts';

/**
 * Any page other than the note, or none at all, shows the list.
 */
export const salesmenCheckView = (screen: Screen): TemplateResult =>
  screen.page?.name === 'note' ? notePage(screen) : salesmenPage(screen);

/**
 * The save button works once something has changed, or when all are checked already, so that a
 * record can be finished without a new answer. When the check is closed, a line saying so takes
 * its place.
 */
function salesmenPage(screen: Screen): TemplateResult {
  const { check, team } = screen;
  return html`<div class="body">
      <div class="pack"><div class="figure">
        <span>${screen.text('checkedOf', team.checked.length, team.salesmen.length)}</span>
        <h2 class="asked">${screen.text(check.question!)}</h2>
      </div></div>
      ${list({
        rows: team.salesmen,
        key: ({ SupervisorOwnerID }) => SupervisorOwnerID,
        row: (salesman) => salesmanRow(screen, salesman),
        tap: screen.onItemListItemTap,
        taphold: screen.onItemListItemTapHold,
      })}
    </div>
    <footer class="foot" ${label({ tap: screen.onFootTap })}>${
      screen.isClosed
        ? html`<p class="rest">${icon('lock')}${screen.text(texts.savedToday)}</p>`
        : html`<button class="btn main" key="confirmButton" ?disabled=${team.changed.length === 0 && !team.isComplete}>${screen.text(texts.save)}</button>`
    }</footer>`;
}

/**
 * The `key` attributes are what `onItemListItemTap` tells taps apart by, so both must change
 * together. Answers count from 1 while the array counts from 0: the second chip is `answer2`.
 */
function salesmanRow(screen: Screen, salesman: CheckedSalesman): TemplateResult {
  const { checked, isLocked, note } = salesman;
  const { answers } = screen.check;
  const name = screen.lan(salesman, 'SupervisorOwnerDesc');
  // A yes shows in the tick alone; a no is also spelled out, followed by the note. The filter
  // drops the `false` and an empty note.
  const said = [checked === Said.no && screen.text(texts.no), note].filter(Boolean);
  // The tick has three states: mixed for no, on for yes, off while nothing is said. A chip looks
  // pressed only with a yes, because an untouched salesman already carries answer 1 and would
  // otherwise seem answered.
  return html`<div>
    <div class="branch">
      <div class="row" key="salesman">
        ${tickKey('Checked', checked === Said.no ? 'mixed' : checked === Said.yes, name, isLocked)}
        <span class="name"><bdi>${name}</bdi>${said.map((text) => html`<small class="lines"><bdi>${text}</bdi></small>`)}</span>
      </div>
      <button class="tool" key="note" aria-label=${screen.text(texts.noteOn, name)}>${icon('edit')}</button>
    </div>
    ${
      answers
        ? html`<div class="chips" role="group" aria-label=${name}>${answers.map(
            (answer, at) => html`<button class="chip" key=${`answer${at + 1}`} ?disabled=${isLocked}
              aria-pressed=${checked === Said.yes && salesman.answer === at + 1}>${screen.text(answer)}</button>`,
          )}</div>`
        : nothing
    }
  </div>`;
}

/**
 * Needs `screen.salesman`, which the controller sets before it opens this page. A locked note can
 * be read but not typed in. The text is bound as the property `.value`, since a textarea has no
 * such attribute.
 */
function notePage(screen: Screen): TemplateResult {
  const { isLocked, note } = screen.salesman;
  return html`<div class="body" ${label({ change: screen.onNoteChange })}>
      <div class="pack"><label class="field">${screen.text(texts.vanNote)}
        <span class="entry"><textarea key="vanNoteField" rows="4" ?readonly=${isLocked} .value=${note}></textarea></span>
      </label></div>
    </div>
    <footer class="foot" ${label({ tap: screen.onFootTap })}><button class="btn main" key="done">${screen.text('done')}</button></footer>`;
}
