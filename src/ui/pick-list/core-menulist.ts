/** The pick list: one record at a tap, or several with a key that confirms them. Long lists are searched. */
import { html, nothing, type TemplateResult } from 'lit';
import type { MenuListConfig } from '../../core/messages/Messages.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, type LabelChange, type LabelKeyup, label } from '../../kit/label.ts';
import { type ListFields, type ListSeek, list, type RecordTap } from '../../kit/list.ts';
import { blank, searchEntry, tick } from '../../kit/parts.ts';
import { marked, searchBy } from '../../kit/search.ts';
import { shownName } from '../form/Form.ts';
import texts from './texts.ts';

/** A record as the list shows it. The record itself belongs to the opener and is left as it is. */
interface MenuListEntry extends ListFields {
  /** Its place, counted from 1. Also the key of its tap. */
  place: number;
  /**
   * The opener's own object, not a copy: a single choice closes the screen with this very object.
   */
  row: Record<string, unknown>;
  name: string;
  more: string;
}

/** So many records are searched. Shorter lists are seen at a glance. */
const SEARCHED_FROM = 12;

/**
 * Taps, typing and scans all end in changes to `chosen` and `shown`, which the view below reads.
 * `entries` is built once in `initPanel`, and the entries in `shown` are the same objects, so they
 * can be compared by identity.
 */
export class MenuListController extends ScreenController<MenuListConfig, unknown> {
  entries: readonly MenuListEntry[] = [];
  /** What the search leaves. */
  shown: readonly MenuListEntry[] = [];
  /**
   * The text as typed. The view also marks it in the names and words the key for selecting all by
   * it.
   */
  search = '';
  /** The values of the chosen records; where one is chosen, the value that holds now. */
  chosen: ReadonlySet<unknown> = new Set();
  seek: ListSeek<MenuListEntry> = {};
  /**
   * What a row shows comes first, then what it does not show. The function reads the config only
   * when it is given an entry, so it can be set up before there are any.
   */
  readonly #search = searchBy<MenuListEntry>(({ more, name, row }) => [name, more, ...this.#unseen(row)]);

  /**
   * The order matters: `#entry` reads the config, and `seek` needs both the entries and `chosen`,
   * or no record would be found as the chosen one.
   */
  initPanel({ barcodes, isMultiSelection, rows, title = this.text('choose'), value }: MenuListConfig): void {
    this.titlebar = { title };
    // With several to choose, `value` is a list and a missing one starts empty; otherwise it is
    // the one value itself, wrapped so that `isChosen` works alike for both.
    this.chosen = new Set(isMultiSelection ? ((value ?? []) as unknown[]) : [value]);
    this.entries = rows.map((row, index) => this.#entry(row as Record<string, unknown>, index + 1));
    this.shown = this.entries;
    // The first chosen entry in list order, or undefined where none is chosen.
    this.seek = { record: this.entries.find((entry) => this.isChosen(entry)) };
    // Where the opener names no barcodes, a scan is meant for the screen below.
    if (barcodes) this.readBarcode = this.#scan;
  }

  #entry(row: Record<string, unknown>, place: number): MenuListEntry {
    const { displayField, more } = this.config;
    return { place, row, name: shownName(this, row, displayField), more: more?.(row) ?? '' };
  }

  /** Its names in the other languages, and its codes: people type what they know it by. */
  #unseen(row: Record<string, unknown>): string[] {
    const { barcodes, displayField } = this.config;
    // A `displayField` of "Name" reads NameLan1 to NameLan4. A slot that the row lacks becomes an
    // empty string below.
    const names = [1, 2, 3, 4].map((slot) => row[`${displayField}Lan${slot}`]);
    return [...names, ...(barcodes?.(row) ?? [])].map((text) => String(text ?? ''));
  }

  get isSearchable(): boolean {
    // Counted on all entries, not on those shown, or the search field would vanish as soon as
    // typing left fewer than 12. Eleven records have no field, twelve have one.
    return this.entries.length >= SEARCHED_FROM;
  }

  isChosen({ row }: MenuListEntry): boolean {
    // A set compares without converting: a chosen 5 does not match a row that holds "5".
    return this.chosen.has(row[this.config.valueField]);
  }

  get areAllChosen(): boolean {
    // True for an empty list as well, but the view offers the key only when more than one entry is
    // shown.
    return this.shown.every((entry) => this.isChosen(entry));
  }

  /**
   * Counts entries, not the size of the set: chosen values 7 and 99 over rows 5 and 7 give 1, the
   * same as `#values` returns.
   */
  get chosenCount(): number {
    return this.entries.filter((entry) => this.isChosen(entry)).length;
  }

  // Searching -----------------------------------------------------------------------------------------------------

  onMenuListLabelInput({ value }: Pick<LabelChange, 'value'>): void {
    this.search = value;
    // Filters from the full list each time, so deleting a letter brings records back. What is
    // chosen stays chosen while it is hidden.
    this.shown = this.#search(value)(this.entries);
  }

  /** Whoever has typed until one is left need not tap it. */
  onMenuListLabelKeyup({ event }: Pick<LabelKeyup, 'event'>): void {
    const [only, ...others] = this.shown;
    // Nothing happens unless something was typed and exactly one entry is left.
    if (event.key !== 'Enter' || !this.search || !only || others.length > 0) return;
    this.#take(only);
    // Where several may be chosen the screen stays open, and the whole list returns for the next
    // search.
    this.onMenuListLabelInput({ value: '' });
  }

  /**
   * Looks through all entries, so a scan also finds a record that the search hides. An arrow
   * function, because it is handed over as `readBarcode` and must keep its `this`.
   */
  readonly #scan = (text: string): unknown => {
    const entry = this.entries.find(({ row }) => this.config.barcodes?.(row).includes(text));
    if (!entry) return this.core.showMessage('InvalidBarcode', [text]);
    this.seek = { record: entry };
    // Scanning a ticked record again must not untick it, as `#take` would. With a single choice
    // the scan closes the screen even on the record that holds now.
    if (!this.config.isMultiSelection || !this.isChosen(entry)) this.#take(entry);
    return undefined;
  };

  // Choosing ------------------------------------------------------------------------------------------------------

  onMenuListItemTap({ record }: Pick<RecordTap<MenuListEntry>, 'record'>): void {
    this.#take(record);
  }

  /**
   * A tap, Enter and a scan all end here. One choice closes with the row; several only switch the
   * tick, and the confirming key closes with a list of values.
   */
  #take(entry: MenuListEntry): void {
    if (this.config.isMultiSelection) this.#choose([entry], !this.isChosen(entry));
    else this.close(entry.row);
  }

  #choose(entries: readonly MenuListEntry[], isChosen: boolean): void {
    // Changes a copy and then replaces the set, so whoever read the former one keeps it as it was.
    const chosen = new Set(this.chosen);
    for (const { row } of entries) {
      const value = row[this.config.valueField];
      if (isChosen) chosen.add(value);
      else chosen.delete(value);
    }
    this.chosen = chosen;
  }

  onMenuListLabelTap({ key }: Pick<KeyTap, 'key'>): void {
    // Works on the shown entries only. If a search leaves three with two ticked, the tap ticks all
    // three; the next one unticks them, and ticks on hidden entries remain.
    if (key === 'selectAll') this.#choose(this.shown, !this.areAllChosen);
    // Closing without a value tells the opener that nothing was chosen, unlike an empty list from
    // the confirming key.
    if (key === 'cancel') this.close();
    if (key === 'ok') this.close(this.#values());
  }

  /** The chosen values, in the order of the list, and only those that it offers. */
  #values(): unknown[] {
    return this.entries.filter((entry) => this.isChosen(entry)).map(({ row }) => row[this.config.valueField]);
  }
}

// How it is seen -------------------------------------------------------------------------------------------------------

function menuListView(menu: MenuListController): TemplateResult {
  const { config, isSearchable, seek, shown } = menu;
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
  // After a scan `seek.record` is the scanned entry, before that the one chosen at the start;
  // without either, the first row takes the focus.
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

/**
 * Has no focus of its own to give, and shows its state by the tick alone, not by a class on the
 * row.
 */
const checkRow =
  (menu: MenuListController) =>
  (entry: MenuListEntry, index: number): TemplateResult => {
    const isChosen = menu.isChosen(entry);
    return html`<button class="row" role="option" key=${entry.place}
      aria-selected=${isChosen} aria-setsize=${menu.shown.length} aria-posinset=${index + 1}>
      ${tick(isChosen)}${name(menu, entry)}
    </button>`;
  };

const name = ({ search }: MenuListController, { name, more }: MenuListEntry): TemplateResult =>
  html`<span class="name">${marked(name, search)}${more ? html`<small>${marked(more, search)}</small>` : nothing}</span>`;

/**
 * Its key is a word where rows carry their place, which is how `onMenuListLabelTap` recognises it.
 * During a search the wording changes, since only the found entries are meant.
 */
const selectAll = (menu: MenuListController): TemplateResult =>
  html`<button class="row" role="option" key="selectAll" aria-selected=${menu.areAllChosen}>
    ${tick(menu.areAllChosen)}<b class="name">${menu.text(menu.search ? texts.allFound : 'all')}</b>
  </button>`;

const foot = (menu: MenuListController): TemplateResult =>
  html`<div class="acts" ${label({ tap: menu.onMenuListLabelTap })}>
    <button class="btn" key="cancel">${menu.text('cancel')}</button>
    <button class="btn main" key="ok">
      <span>${menu.text('choose')}<small>${menu.text(texts.chosen, menu.chosenCount, menu.entries.length)}</small></span>
    </button>
  </div>`;

/**
 * Types only: ties the screen's name to its controller for whatever reads the global `Screens`.
 */
declare global {
  interface Screens {
    'core-menulist': MenuListController;
  }
}

export default screen({ type: 'menulist', controller: MenuListController, view: menuListView });
