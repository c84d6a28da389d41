/** Draws a scoreboard: what all scores come to, then a row for each subject or person; and one of these with its own scores. */
import { html, nothing, type TemplateResult } from 'lit';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank, initials, tabs } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import { toldTime } from '../../ui/figures/age.ts';
import { noScores, scoreFigure, scoreRow } from '../scoreParts.ts';
import type { ScoreBoardController as Screen } from './ScoreBoardController.ts';
import { type Entry, idOf } from './scoreBoards.ts';
import texts from './texts.ts';

/**
 * An opened entry takes the whole body. Otherwise the list is drawn, and on a desktop the marked
 * entry stands beside it, drawn by the same `alone` as on its own page.
 */
export function scoreBoardView(screen: Screen): TemplateResult {
  const { entries, marked: beside, opened } = screen;
  // Asking one side is enough: subjects and people are grouped from the same scores, so both are
  // empty or neither is.
  if (entries.Subject.length === 0) return html`<div class="body">${noScores(screen)}</div>`;
  return html`<div class="body">
    ${
      opened
        ? alone(screen, opened)
        : html`<div class="blocks">
            <section>${whole(screen)}</section>
            ${beside ? html`<section class="stays" aria-label=${screen.nameOf(beside)}>${alone(screen, beside)}</section>` : nothing}
          </div>`
    }
  </div>`;
}

function whole(screen: Screen): TemplateResult {
  const { board, core, marked: beside, shown, side, total } = screen;
  const when = toldTime(screen, core.getSetting('lastSync'));
  // The keys come from the board, and `onScoreBoardFilterLabelTap` compares the tapped one with
  // `board.keys.Person` to choose the side.
  const choices = (['Subject', 'Person'] as const).map((one) => ({
    key: board.keys[one],
    text: screen.text(board.lists[one]),
  }));
  // The total counts all scores, so it gives way while a search narrows the list. The row key
  // names the side too, as a subject and a person may have the same number, and the rows would be
  // mixed up when the side changes.
  return html`
    ${core.searchIsActive ? nothing : html`<div class="pack">${scoreFigure(screen, screen.text(board.total.name), total, when)}</div>`}
    <div ${label({ tap: screen.onScoreBoardFilterLabelTap })}>${tabs(screen.text(texts.show), board.keys[side], choices)}</div>
    ${list({
      rows: shown,
      key: (entry) => `${entry.side} ${idOf(entry)}`,
      row: (
        entry,
      ) => html`<button class="row ${entry === beside ? 'on' : ''}" key="Details" aria-current=${entry === beside || nothing}>
        ${entryRow(screen, entry)}
      </button>`,
      tap: screen.onScoreBoardListTap,
      ...(beside && { lead: screen.onScoreBoardListTap }),
      blank: blank('search', screen.text('nothingFound')),
    })}`;
}

/**
 * On its own page the search is about these scores, so the figure makes room for them. Beside the
 * list the search is about the list, and the figure stays.
 */
function alone(screen: Screen, entry: Entry): TemplateResult {
  return html`
    ${screen.opened && screen.core.searchIsActive ? nothing : html`<div class="pack">${scoreFigure(screen, screen.nameOf(entry), entry)}</div>`}
    ${list({
      rows: screen.scoresOf(entry),
      key: idOf,
      row: (score) => html`<div class="row">${entryRow(screen, score)}</div>`,
      blank: blank('search', screen.text('nothingFound')),
    })}`;
}

function entryRow(screen: Screen, entry: Entry): TemplateResult {
  // The plain name goes along with the marked one. `typed` is marked here in rows of both levels,
  // whichever of them the search narrows.
  const name = screen.nameOf(entry);
  const isPerson = entry.side === 'Person';
  return scoreRow(screen, entry, {
    name,
    content: marked(name, screen.typed),
    lead: isPerson ? html`<span class="lead" aria-hidden="true">${initials(name)}</span>` : nothing,
  });
}
