/** What can be picked, what the search leaves of it, and what is chosen. */
import type { MenuListConfig } from '../../core/messages/Messages.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { KeyTap, LabelChange, LabelKeyup } from '../../kit/label.ts';
import type { ListFields, ListSeek, RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { shownName } from '../form/Form.ts';

/** A record as the list shows it. The record itself belongs to the opener and is left as it is. */
export interface MenuListEntry extends ListFields {
  /** From 1, and the key of its tap. */
  place: number;
  row: Record<string, unknown>;
  name: string;
  more: string;
}

const entrySearch = searchBy<MenuListEntry>(({ name, more }) => [name, more]);

/** Shorter lists are seen at a glance. */
const SEARCHED_FROM = 12;

export class MenuListController extends ScreenController<MenuListConfig, unknown> {
  entries: readonly MenuListEntry[] = [];
  /** What the search leaves. */
  shown: readonly MenuListEntry[] = [];
  search = '';
  /** By their values; of one choice the value that holds now. */
  chosen: ReadonlySet<unknown> = new Set();
  seek: ListSeek<MenuListEntry> = {};

  initPanel({ barcodes, isMultiSelection, rows, title = this.text('choose'), value }: MenuListConfig): void {
    this.titlebar = { title };
    this.chosen = new Set(isMultiSelection ? ((value ?? []) as unknown[]) : [value]);
    this.entries = rows.map((row, index) => this.#entry(row as Record<string, unknown>, index + 1));
    this.shown = this.entries;
    this.seek = { record: this.entries.find((entry) => this.isChosen(entry)) };
    // Where the opener names no barcodes, a scan is meant for the screen below.
    if (barcodes) this.readBarcode = this.#scan;
  }

  #entry(row: Record<string, unknown>, place: number): MenuListEntry {
    const { displayField, more } = this.config;
    return { place, row, name: shownName(this, row, displayField), more: more?.(row) ?? '' };
  }

  get isSearchable(): boolean {
    return this.entries.length >= SEARCHED_FROM;
  }

  isChosen({ row }: MenuListEntry): boolean {
    return this.chosen.has(row[this.config.valueField]);
  }

  get areAllChosen(): boolean {
    return this.shown.every((entry) => this.isChosen(entry));
  }

  get chosenCount(): number {
    return this.entries.filter((entry) => this.isChosen(entry)).length;
  }

  // Searching -----------------------------------------------------------------------------------------------------

  onMenuListLabelInput({ value }: Pick<LabelChange, 'value'>): void {
    this.search = value;
    this.shown = entrySearch(value)(this.entries);
  }

  /** Whoever has typed until one is left need not tap it. */
  onMenuListLabelKeyup({ event }: Pick<LabelKeyup, 'event'>): void {
    const [only, ...others] = this.shown;
    if (event.key !== 'Enter' || !this.search || !only || others.length > 0) return;
    this.#take(only);
    this.onMenuListLabelInput({ value: '' });
  }

  readonly #scan = (text: string): unknown => {
    const entry = this.entries.find(({ row }) => this.config.barcodes?.(row).includes(text));
    if (!entry) return this.core.showMessage('InvalidBarcode');
    this.seek = { record: entry };
    if (!this.config.isMultiSelection || !this.isChosen(entry)) this.#take(entry);
    return undefined;
  };

  // Choosing ------------------------------------------------------------------------------------------------------

  onMenuListItemTap({ record }: Pick<RecordTap<MenuListEntry>, 'record'>): void {
    this.#take(record);
  }

  #take(entry: MenuListEntry): void {
    if (this.config.isMultiSelection) this.#choose([entry], !this.isChosen(entry));
    else this.close(entry.row);
  }

  #choose(entries: readonly MenuListEntry[], isChosen: boolean): void {
    const chosen = new Set(this.chosen);
    for (const { row } of entries) {
      const value = row[this.config.valueField];
      if (isChosen) chosen.add(value);
      else chosen.delete(value);
    }
    this.chosen = chosen;
  }

  onMenuListLabelTap({ key }: Pick<KeyTap, 'key'>): void {
    if (key === 'selectAll') this.#choose(this.shown, !this.areAllChosen);
    if (key === 'cancel') this.close();
    if (key === 'ok') this.close(this.#values());
  }

  /** In the order of the list, and only what it offers. */
  #values(): unknown[] {
    return this.entries.filter((entry) => this.isChosen(entry)).map(({ row }) => row[this.config.valueField]);
  }
}
