/** Draws the fixtures of a shop, those that were taken back, and the pictures of one. */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code, num } from '../../kit/number.ts';
import { blank } from '../../kit/parts.ts';
import type { FixtureCheckController as Screen } from './FixtureCheckController.ts';
import { fixtureRow } from './fixtureRow.ts';
import texts from './texts.ts';

/**
 * The list is what remains for any other page and for none, so a new page needs its own line here
 * or the list shows in its place.
 */
export function fixtureCheckView(screen: Screen): TemplateResult {
  if (screen.page?.name === 'added') return screen.added.view();
  if (screen.page?.name === 'pictures') return pictures(screen);
  return fixtures(screen);
}

/**
 * The footer has two forms. With an empty list and leave to add, it offers only scanning and
 * adding; otherwise it has the tiles, the progress and the save key. All its taps arrive at one
 * handler, which tells them apart by `key`.
 */
function fixtures(screen: Screen): TemplateResult {
  const { added, check, more, seek } = screen;
  // While the keypad is open for a fixture, the list follows the seek of the keypad instead of
  // that of the screen.
  const { keypad } = screen.details;
  const { all, entered, takenBack } = check;
  // Judged by all fixtures and not by the rows that are listed. If there are fixtures but no rows,
  // the list gets an empty blank instead of the words that no equipment is listed here.
  const isEmpty = all.length === 0;
  return html`<div class="body">
      ${list({
        rows: check.fixtures,
        row: (fixture) => fixtureRow(screen, fixture),
        tap: screen.onFixturesListItemTap,
        seek: keypad.itemRecord ? keypad.seek : seek,
        blank: isEmpty
          ? blank(
              'fridge',
              screen.text(texts.none),
              added.areAllowed ? screen.text(texts.noneHint) : undefined,
            )
          : html``,
      })}
      ${takenBack.length > 0 ? goneBack(screen) : nothing}
    </div>
    <footer class="foot" ${label({ tap: screen.onFixturesLabelTap })}>
      ${
        isEmpty && added.areAllowed
          ? html`<div class="acts">
              ${scanKey(screen)} <button class="btn main" key="addFixtureButton">${screen.text(texts.add)}</button>
            </div>`
          : html`${more.tiles()}
            <div class="acts">
              ${more.moreKey()} ${scanKey(screen)}
              <div class="figure"><span>${screen.text(texts.checked)}</span>${num(`${entered.length} / ${all.length}`)}</div>
              <button class="btn main" key="Save">${screen.text(texts.save)}</button>
            </div>`
      }
    </footer>`;
}

/**
 * Both forms of the footer use it, so the key 'Barcode' reaches the same handler from either.
 */
const scanKey = (screen: Screen): TemplateResult =>
  html`<button class="btn" key="Barcode" aria-label=${screen.text(texts.scan)}>${icon('scan')}</button>`;

/** They are told of when the check is saved. Until then they can stay after all. */
function goneBack(screen: Screen): TemplateResult {
  // These rows have their own tap handler, apart from that of the main list. The batch is shown
  // only where there is one, to tell two of a kind apart.
  return html`<h2 class="head">${screen.text(texts.takenBack)}</h2>
    ${list({
      rows: screen.check.takenBack,
      row: (fixture) => html`<div class="row past">
        <span class="name">${screen.lan(fixture, 'ItemName')}</span>
        <button class="end chip" key="undo">${screen.text(texts.keepIt)}</button>
        ${fixture.ItemBatch ? html`<span class="meta">${code(fixture.ItemBatch)}</span>` : nothing}
      </div>`,
      tap: screen.onTakenBackTap,
    })}`;
}

/**
 * The key 'Done' appears with the first picture. Until then only the keys of the grid are offered.
 */
const pictures = (screen: Screen): TemplateResult =>
  html`<div class="body">${screen.details.pictures.tiles()}</div>
    <footer class="foot" ${label({ tap: screen.onPicturesLabelTap })}><div class="acts">
      ${screen.details.pictures.keys()}
      ${screen.details.pictures.pictures.length > 0 ? html`<button class="btn main" key="Done">${screen.text('done')}</button>` : nothing}
    </div></footer>`;
