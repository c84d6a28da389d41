/*
 * Draws the two pages of the rotation screen from the controller's state: a searchable list of
 * shelves while the page is named locations, and the pictures of one step in every other case,
 * even with no page at all. The code here assigns no state itself. Taps and input go to the
 * controller's handlers, which are attached through labels on the surrounding elements.
 */
import { html, type TemplateResult } from 'lit';
import type { Location } from '../../data/tables/locations.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank, searchEntry, tabs } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import { type RotationController, steps } from './RotationController.ts';
import texts from './texts.ts';

export const rotationView = (screen: RotationController): TemplateResult =>
  screen.page?.name === 'locations' ? locations(screen) : pictures(screen);

const locations = (screen: RotationController): TemplateResult => html`
  <div class="body">${list({
    rows: screen.found,
    key: ({ LocationID }) => LocationID,
    row: (location) => locationRow(screen, location),
    tap: screen.onLocationListItemTap,
    blank: blank('search', screen.text('nothingFound')),
  })}</div>
  <footer class="foot" ${label({ input: screen.onLocationSearchFieldChange })}>
    ${searchEntry('locationSearch', screen.text(texts.search), screen.searchtext)}
  </footer>`;

function locationRow(screen: RotationController, location: Location): TemplateResult {
  // The number of steps done is the index of its wording: 0 gives notYet, 2 gives empty. There are
  // four wordings, so a number above 3 would find no text.
  const done = screen.stepsOf(location);
  const state = [texts.notYet, texts.open, texts.empty, texts.closed][done]!;
  return html`<button class="row" key="location">
    ${icon('shelf', 'lead')}
    <span class="name">${marked(screen.lan(location, 'LocationDesc'), screen.searchtext)}</span>
    <span class="end ${done === steps.length ? 'state' : 'quiet'}">${screen.text(state)}</span>
  </button>`;
}

function pictures(screen: RotationController): TemplateResult {
  // One index serves both grids and steps, so the two have to keep the same order.
  const grid = screen.grids[screen.step]!;
  const isLast = screen.step === steps.length - 1;
  // Without pictures there is no Confirm button. With them it reads next only on an unlocked step
  // before the last; a locked or last step reads done.
  const isEmpty = grid.pictures.length === 0;
  return html`
    <div class="body">
      <div class="pack" ${label({ tap: screen.onStepTap })}>
        ${tabs(
          screen.text(texts.title),
          steps[screen.step]!.key,
          steps.map(({ key, text }) => ({ key, text: screen.text(text) })),
        )}
      </div>
      ${
        screen.location?.LocationPlanogramId
          ? html`<div class="pack chips" ${label({ tap: screen.onFootTap })}>
              <button class="chip" key="planogramButton">${icon('list')}${screen.text(texts.plan)}</button>
            </div>`
          : ''
      }
      ${grid.tiles()}
    </div>
    <footer class="foot" ${label({ tap: screen.onFootTap })}><div class="acts">
      ${grid.keys()}
      ${
        isEmpty
          ? ''
          : html`<button class="btn main" key="Confirm">${screen.text(screen.isLocked(screen.step) || isLast ? 'done' : texts.next)}</button>`
      }
    </div></footer>`;
}
