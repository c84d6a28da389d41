/*
 * Draws a pick list from the state of its controller and keeps none of its own: a search field for
 * long lists, the listbox with its rows, and a foot with two keys where several may be chosen.
 * Taps and typing go back to the controller's handlers, whose changed state the next drawing
 * reads. Each row builder takes the controller first and returns the function that the list gets
 * for its entries.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank, searchEntry, tick } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import type { MenuListController, MenuListEntry } from './MenuListController.ts';
import texts from './texts.ts';

export function menuListView(menu: MenuListController): TemplateResult {
  const { config, isSearchable, seek, shown } = menu;
  // Compared with true so that a missing flag becomes false: the attribute below then reads
  // "false" and not an empty string.
  const isCheckList = config.isMultiSelection === true;
  return html`${isSearchable ? searchField(menu) : nothing}
    <div class="picks ${isSearchable ? 'long' : ''}" role="listbox" aria-multiselectable=${isCheckList}
      aria-label=${menu.core.screens.titlebar.title(menu)} ${label({ tap: menu.onMenuListLabelTap })}>
      ${isCheckList && shown.length > 1 ? selectAll(menu) : nothing}
      ${list({
        rows: shown,
        row: isCheckList ? checkRow(menu) : pickRow(menu),
        key: ({ place }) => place,
        role: 'none',
        name: ({ name }) => name,
        seek,
        tap: menu.onMenuListItemTap,
        blank: blank('search', menu.text('nothingFound')),
      })}
    </div>
    ${isCheckList ? foot(menu) : nothing}`;
}

function searchField(menu: MenuListController): TemplateResult {
  // On a phone the keyboard would cover what may be seen at a glance.
  const isTypedAtOnce = menu.core.deviceType === 'Desktop';
  return html`<search ${label({ input: menu.onMenuListLabelInput, keyup: menu.onMenuListLabelKeyup })}>
    ${searchEntry('search', menu.text('search'), menu.search, isTypedAtOnce)}
  </search>`;
}

function pickRow(menu: MenuListController): (entry: MenuListEntry, index: number) => TemplateResult {
  // Worked out once per drawing, not per row. The comparison below is by identity, so this has to
  // be an entry out of `shown`. With a search field no row asks for the focus.
  const focused = menu.isSearchable ? undefined : (menu.seek.record ?? menu.shown[0]);
  return (entry, index) => {
    const isChosen = menu.isChosen(entry);
    return html`<button class="row ${isChosen ? 'on' : ''}" role="option" key=${entry.place}
      aria-selected=${isChosen} aria-setsize=${menu.shown.length} aria-posinset=${index + 1}
      ?autofocus=${entry === focused}>
      ${name(menu, entry)}${isChosen ? icon('check', 'end') : nothing}
    </button>`;
  };
}

const checkRow =
  (menu: MenuListController) =>
  (entry: MenuListEntry, index: number): TemplateResult => {
    const isChosen = menu.isChosen(entry);
    return html`<button class="row" role="option" key=${entry.place}
      aria-selected=${isChosen} aria-setsize=${menu.shown.length} aria-posinset=${index + 1}>
      ${tick(isChosen)}${name(menu, entry)}
    </button>`;
  };

/**
 * An empty `more` is falsy, so an entry without it gets no empty second line.
 */
const name = ({ search }: MenuListController, { name, more }: MenuListEntry): TemplateResult =>
  html`<span class="name">${marked(name, search)}${more ? html`<small>${marked(more, search)}</small>` : nothing}</span>`;

const selectAll = (menu: MenuListController): TemplateResult =>
  html`<button class="row" role="option" key="selectAll" aria-selected=${menu.areAllChosen}>
    ${tick(menu.areAllChosen)}<b class="name">${menu.text(menu.search ? texts.allFound : 'all')}</b>
  </button>`;

/**
 * Stands outside the listbox, so it needs a tap label of its own. The count is of all entries:
 * with 3 of 20 chosen it reads "3 of 20" even while a search shows only two.
 */
const foot = (menu: MenuListController): TemplateResult =>
  html`<div class="acts" ${label({ tap: menu.onMenuListLabelTap })}>
    <button class="btn" key="cancel">${menu.text('cancel')}</button>
    <button class="btn main" key="ok">
      <span>${menu.text('choose')}<small>${menu.text(texts.chosen, menu.chosenCount, menu.entries.length)}</small></span>
    </button>
  </div>`;
