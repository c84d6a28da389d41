/*
 * Draws the screen on which dates and damage are entered shelf by shelf: the grouped rows above,
 * and a foot for searching, choosing categories and saving. The controller's list gets expiryHead
 * and expiryRow as its head and row, and their keys come back through its tap. This module and the
 * controller import each other, so what they share may be used only inside functions, not while
 * the modules load.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { wholePercent } from '../../core/utils/numbers.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { num } from '../../kit/number.ts';
import { cells, searchOrScan } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import { OPEN } from '../GroupedList.ts';
import { EXPIRY_FIELDS, isFresh } from '../tracking/entries.ts';
import { expiryTexts } from '../tracking/expiryTexts.ts';
import type { TrackedItem, TrackedLocation } from '../tracking/Tracking.ts';
import {
  isLookedAt,
  type LocationTrackingExpiryController as Screen,
} from './LocationTrackingExpiryController.ts';
import texts from './texts.ts';

/**
 * Comparing with 1 gives a real false before any choice was made, so the filter button then says
 * that it is not pressed.
 */
export const locationExpiryView = (screen: Screen): TemplateResult => html`
  <div class="body">${screen.shelves.rows()}</div>
  <footer class="foot" ${label({ tap: screen.onLocationTrackingExpiryLabelTap, input: screen.shelves.onSearch })}>
    ${searchOrScan('searchtext', screen.text(texts.search), screen.shelves.searchtext, screen.text(texts.scan))}
    <div class="acts">
      <button class="btn" key="Category" aria-label=${screen.text(texts.categories)}
        aria-pressed=${screen.categories?.catFilterIsChanged === 1}>${icon('filter')}</button>
      <button class="btn main" key="Complete">${screen.text(texts.save)}</button>
    </div>
  </footer>`;

export function expiryHead(screen: Screen, location: TrackedLocation, isOpen: boolean): TemplateResult {
  const { items } = location;
  // The share of items looked at, over the whole location and not just the rows that a search
  // leaves: 3 of 12 make 25%.
  const percent = wholePercent(items.filter(isLookedAt).length, items.length);
  return html`<button class="row" key=${OPEN} aria-expanded=${isOpen}>
    ${icon('shelf', 'lead')}
    <span class="name"><b>${marked(screen.lan(location, 'LocationDesc'), screen.shelves.searchtext)}</b></span>
    ${icon('next', 'end turn')}
    <span class="meta"><span>${screen.text('itemCount', items.length)}</span>${num(percent, '%')}</span>
  </button>`;
}

export function expiryRow(screen: Screen, item: TrackedItem): TemplateResult {
  const name = screen.lan(item.item, 'ItemName');
  // Unlike isLookedAt this drops 0 as well as null, so an item with only zeros raises the
  // percentage but shows no cells.
  const entered = EXPIRY_FIELDS.filter((field) => item[field]);
  // The row is marked by comparing objects, so it must be given the very item that the keypad
  // holds.
  return html`<div class="row ${item === screen.keypad.itemRecord ? 'on' : ''}" key="item">
    <button class="name" key="item">${marked(name, screen.shelves.searchtext)}</button>
    <button class="end chip" key="AllFresh" aria-pressed=${isFresh(item)} aria-label=${`${screen.text(texts.allFresh)}: ${name}`}>
      ${screen.text(texts.allFresh)}
    </button>
    ${
      entered.length > 0
        ? cells(
            entered.map((field) => [
              screen.text(expiryTexts[field]),
              screen.utils.unitCounts(item.item, item[field]!),
            ]),
          )
        : nothing
    }
  </div>`;
}
