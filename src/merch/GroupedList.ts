/**
 * Lines under heads that open and close, such as the items of each location of a shop: searched, scanned, and typed into.
 *
 *   readonly shelves = new GroupedList<TrackedLocation, TrackedItem>(this, {
 *     groups: () => this.tracking.locations,
 *     linesOf: ({ items }) => items,
 *     idOf: ({ LocationID }) => LocationID,
 *     isShown: (item) => this.wants(item),
 *     head: (location, isOpen) => html`<button class="row" key="open" aria-expanded=${isOpen}>…</button>`,
 *     row: (item) => html`<button class="row" key="BeforeQty">…</button>`,
 *     tap: ({ key, line }) => this.keypad.show(line, key),
 *     nameOf: (location) => this.lan(location, 'LocationDesc'),
 *     hasCode: ({ LocationBarcode }, code) => LocationBarcode === code,
 *     itemOf: ({ item }) => item,
 *     keypad: () => this.keypad,
 *   });
 *
 *   html`<div class="body">${this.shelves.rows()}</div>
 *     <footer class="foot" ${label({ tap: this.onFootTap, input: this.shelves.onSearch })}>${searchOrScan('searchtext', …)}</footer>`
 *   readBarcode = (code: string) => this.shelves.scan(code);
 *   new UnitQuantity(this, { showNextRecord: (line, step) => this.shelves.goOn(line, step), … })
 */
import type { TemplateResult } from 'lit';
import { namesOf } from '../base/names.ts';
import { messages, texts } from '../base/translations.ts';
import type { ScreenController } from '../core/screens/ScreenController.ts';
import type { Item } from '../data/tables/items.ts';
import { itemsWithCode } from '../documents/ItemList.ts';
import type { LabelChange } from '../kit/label.ts';
import { type ListSeek, type ListTap, list } from '../kit/list.ts';
import { blank } from '../kit/parts.ts';
import { searchBy } from '../kit/search.ts';
import { showMultiBarcode } from '../ui/pick-list/showMultiBarcode.ts';
import type { UnitQuantity } from '../ui/unit-quantity/UnitQuantity.ts';

messages({
  InvalidBarcodeLocationItem: [
    'This item does not belong to the location that you are at',
    'هذا الصنف لا يخص الموقع الحالي',
    "Cet article n'appartient pas à cet emplacement",
  ],
});

const words = texts({
  nothingFound: ['Nothing found', 'لا توجد نتائج', 'Aucun résultat'],
  searchHint: [
    'Try a part of the name or of the number.',
    'جرّب جزءًا من الاسم أو الرقم.',
    'Essayez une partie du nom ou du numéro.',
  ],
});

interface GroupTap<Group> {
  key: string;
  group: Group;
  element: HTMLElement;
}
interface LineTap<Line> {
  key: string;
  line: Line;
  element: HTMLElement;
}

interface GroupedListConfig<Group extends object, Line extends object> {
  groups: () => readonly Group[];
  linesOf: (group: Group) => readonly Line[];
  /** What tells a group from the others, over a restart too. */
  idOf: (group: Group) => string | number;
  /** Groups that are left out, and lines. */
  isGroupShown?: (group: Group) => boolean;
  isShown?: (line: Line) => boolean;
  /** Its name, by which it is found, and whether it is what was scanned. */
  nameOf: (group: Group) => string;
  hasCode?: (group: Group, code: string) => boolean;
  itemOf: (line: Line) => Item;
  /** What tells a line from the others of its group, where that is not its item. */
  lineIdOf?: (line: Line) => string | number;

  head: (group: Group, isOpen: boolean) => TemplateResult;
  row: (line: Line) => TemplateResult;
  /** A key on a head that does more than open it. */
  tapHead?: (tap: GroupTap<Group>) => unknown;
  tap?: (tap: LineTap<Line>) => unknown;
  hold?: (tap: LineTap<Line>) => unknown;
  holdHead?: (tap: GroupTap<Group>) => unknown;
  /** What is typed into the lines: it follows what is scanned. */
  keypad?: () => UnitQuantity<Line>;
  /** What a scanned line leads to, once it is in view. */
  scanned?: (line: Line) => unknown;
  blank?: () => TemplateResult;
}

/** The key of a head that opens and closes it. */
export const OPEN = 'open';

export class GroupedList<Group extends object, Line extends object> {
  readonly #screen: ScreenController;
  readonly #config: GroupedListConfig<Group, Line>;
  readonly #open = new Set<string | number>();
  #rows: readonly (Group | Line)[] = [];
  /** The group of each line, as they were listed last. */
  #groupOf = new Map<object, Group>();
  #seek: ListSeek<Group | Line> = {};
  #typed: object | undefined;
  searchtext = '';
  /** What is typed into the field with this key. */
  readonly onSearch = ({ key, value }: LabelChange): void => {
    if (key === 'searchtext') this.searchtext = value;
  };

  constructor(screen: ScreenController, config: GroupedListConfig<Group, Line>) {
    this.#screen = screen;
    this.#config = config;
  }

  readonly #search = searchBy<Line>((line) => {
    const item = this.#config.itemOf(line);
    return [...namesOf(item, 'ItemName'), item.ItemNumber];
  });
  readonly #searchGroups = searchBy<Group>((group) => [this.#config.nameOf(group)]);

  isOpen(group: Group): boolean {
    return this.#open.has(this.#config.idOf(group));
  }
  toggle(group: Group, isOpen = !this.isOpen(group)): void {
    const id = this.#config.idOf(group);
    if (isOpen) this.#open.add(id);
    else this.#open.delete(id);
  }

  #isGroup(row: Group | Line): row is Group {
    return !this.#groupOf.has(row);
  }

  /** What is in sight: heads, and the lines of those that are open or hold what was looked for. */
  #list(): readonly (Group | Line)[] {
    const { groups, isGroupShown = () => true, isShown = () => true, linesOf } = this.#config;
    const shown = groups().filter(isGroupShown);
    const found = this.searchtext ? new Set(this.#searchGroups(this.searchtext)(shown)) : undefined;
    const groupOf = new Map<object, Group>();
    const rows = shown.flatMap((group): (Group | Line)[] => {
      const all = linesOf(group).filter(isShown);
      const lines = found && !found.has(group) ? this.#search(this.searchtext)(all) : all;
      for (const line of lines) groupOf.set(line, group);
      if (found) return lines.length > 0 || found.has(group) ? [group, ...inOrder(all, lines)] : [];
      return this.isOpen(group) ? [group, ...lines] : [group];
    });
    this.#groupOf = groupOf;
    const isSame = rows.length === this.#rows.length && rows.every((row, index) => row === this.#rows[index]);
    if (!isSame) this.#rows = rows;
    return this.#rows;
  }

  rows(): unknown {
    const { blank: none, head, hold, holdHead, idOf, itemOf, row } = this.#config;
    const { lineIdOf = (line: Line) => itemOf(line).ItemID } = this.#config;
    return list<Group | Line>({
      rows: this.#list(),
      row: (one) => (this.#isGroup(one) ? head(one, this.isOpen(one) || this.searchtext !== '') : row(one)),
      key: (one) =>
        this.#isGroup(one) ? `g${idOf(one)}` : `${idOf(this.#groupOf.get(one)!)} ${lineIdOf(one)}`,
      tap: (tap) => this.#tap(tap),
      ...((hold ?? holdHead) && { taphold: (tap: ListTap<Group | Line>) => this.#hold(tap) }),
      seek: this.#sought,
      blank:
        none?.() ??
        blank('search', this.#screen.text(words.nothingFound), this.#screen.text(words.searchHint)),
    });
  }

  #tap({ element, key, record }: ListTap<Group | Line>): unknown {
    if (!this.#isGroup(record)) return this.#config.tap?.({ element, key, line: record });
    if (key && key !== OPEN) return this.#config.tapHead?.({ element, key, group: record });
    return this.toggle(record);
  }
  #hold({ element, key, record }: ListTap<Group | Line>): unknown {
    return this.#isGroup(record)
      ? this.#config.holdHead?.({ element, key, group: record })
      : this.#config.hold?.({ element, key, line: record });
  }

  /** What was shown or typed last. The keyboard finds back to it when the keypad has closed. */
  get #sought(): ListSeek<Group | Line> {
    const typed = this.#config.keypad?.().seek;
    if (typed && typed !== this.#typed) {
      this.#typed = typed;
      this.#seek = typed as ListSeek<Group | Line>;
    }
    return this.#seek;
  }

  /** Brings a group or a line into view. */
  show(record: Group | Line, group?: Group): void {
    if (group) this.toggle(group, true);
    this.#seek = { record };
  }

  /** For the keys up and down of a keypad: it stays within the group, so that nobody counts at another shelf unawares. */
  goOn(line: Line, step: 1 | -1): unknown {
    const rows = this.#list();
    const next = rows[rows.indexOf(line) + step];
    return next && !this.#isGroup(next) ? this.#config.keypad?.().show(next) : undefined;
  }

  // Scans -----------------------------------------------------------------------------------------------------------

  /** A group is opened, or the line of an item shown: that of an open group, or whichever the user means. */
  async scan(code: string): Promise<void> {
    const { groups, hasCode, isGroupShown = () => true, nameOf } = this.#config;
    const shown = groups().filter(isGroupShown);
    const current = this.#config.keypad?.().itemRecord;
    const here = current && this.#groupOf.get(current);
    if (here) return this.#scanIn(here, code);
    this.searchtext = '';
    const meant = shown.find((group) => hasCode?.(group, code));
    if (meant) return this.show(meant, meant);
    const found = await this.#withCode(code, shown);
    const inSight = found.filter(({ group }) => this.isOpen(group));
    const [only] = inSight.length === 1 ? inSight : found;
    if (!only) return this.#screen.core.showMessage('InvalidBarcode', [code]);
    if (found.length === 1 || inSight.length === 1) return this.#reveal(only);
    const chosen = await showMultiBarcode(this.#screen.app, {
      rows: found.map((one) => ({ ...one, name: nameOf(one.group) })),
      valueField: 'name',
      displayField: 'name',
    });
    if (chosen) await this.#reveal(chosen);
  }

  /** While something is being typed, a scan goes on at the same place. */
  async #scanIn(group: Group, code: string): Promise<void> {
    const [found] = await this.#withCode(code, [group]);
    if (found) await this.#config.keypad!().show(found.line);
    else await this.#screen.core.showMessage('InvalidBarcodeLocationItem', [code]);
  }

  async #withCode(code: string, groups: readonly Group[]): Promise<Found<Group, Line>[]> {
    const { isShown = () => true, itemOf, linesOf } = this.#config;
    const lines = groups.flatMap((group) =>
      linesOf(group)
        .filter(isShown)
        .map((line) => ({ ...itemOf(line), group, line })),
    );
    const found = await itemsWithCode(this.#screen.app, code, lines);
    return found.map(({ item: { group, line } }) => ({ group, line }));
  }

  async #reveal({ group, line }: Found<Group, Line>): Promise<void> {
    this.show(line, group);
    await this.#config.scanned?.(line);
  }
}

interface Found<Group, Line> {
  group: Group;
  line: Line;
}

/** What was found, in the order of the shelf. */
function inOrder<Line>(all: readonly Line[], found: readonly Line[]): readonly Line[] {
  const isFound = new Set(found);
  return all.filter((line) => isFound.has(line));
}
