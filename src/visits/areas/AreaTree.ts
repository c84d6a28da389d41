/**
 * The areas in which customers lie, from a country down to its districts: a tree to choose one area from, or several.
 *
 *   const tree = new AreaTree(rows, tolka.getSetting('HHGeoLevels', 1));
 *   tree.choose(area);   // this one, with all that it lies in: for a customer
 *   tree.toggle(area);   // this one with all that lies in it: for a list of customers
 */
import { sumOf } from '../../base/arrays.ts';
import { fold } from '../../base/fold.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import type { Geo } from '../../data/tables/customers.ts';
import { words } from '../../kit/search.ts';

export interface Area extends Geo {
  parent: Area | undefined;
  /** The areas in it. */
  ChildsData: Area[];
  Checked: 0 | 1;
  /** The areas in it are shown below it. */
  isOpen: boolean;
}

/** How many levels are shown. Where a company has more, these are the finest. */
const LEVELS = 5;

export class AreaTree {
  /** Areas of the highest level shown. */
  readonly roots: Area[] = [];
  /** What is seen of the tree, line by line. */
  readonly store = new RecordStore<Area>();

  /** What a search has found, with all that this lies in; and the highest areas in the order of their findings. */
  #found: ReadonlySet<Area> | undefined;
  #order: readonly Area[] = this.roots;

  /** `highestLevel` is where the company lets its trees begin. */
  constructor(rows: readonly Geo[], highestLevel = 1) {
    const finest = rows.reduce((level, { GeoLevelNo }) => Math.max(level, GeoLevelNo), 0);
    const start = Math.max(finest - LEVELS + 1, highestLevel);
    const known = new Map<number, Area>();
    // An area may be listed before the one that it lies in.
    for (const row of rows.toSorted((a, b) => a.GeoLevelNo - b.GeoLevelNo)) {
      const parent = row.GeoLevelNo > start ? known.get(row.GeoParentID) : undefined;
      if (!parent && row.GeoLevelNo !== start) continue;
      const area: Area = { ...row, parent, ChildsData: [], Checked: 0, isOpen: false };
      (parent?.ChildsData ?? this.roots).push(area);
      if (!known.has(area.GeoID)) known.set(area.GeoID, area);
    }
    this.#openAnew();
  }

  find(GeoID: number): Area | undefined {
    return this.#all.find((area) => area.GeoID === GeoID);
  }

  // Choosing --------------------------------------------------------------------------------------------------------

  /** Marks one area with those that it lies in, and no other. Its own areas are shown, to choose more exactly. */
  choose(area: Area): void {
    for (const one of this.#all) one.Checked = 0;
    for (const one of pathOf(area)) {
      one.Checked = 1;
      one.isOpen = true;
    }
    this.#show();
  }

  /** Marks an area with all that lies in it, or takes their marks away. */
  toggle(area: Area): void {
    this.#mark(area, area.Checked ? 0 : 1);
  }

  /** Takes an area out of the selection, with all that lies in it. */
  remove(area: Area): void {
    this.#mark(area, 0);
  }

  #mark(area: Area, Checked: 0 | 1): void {
    for (const one of branchOf(area)) one.Checked = Checked;
    this.store.refresh();
  }

  /** All marked areas, each before those in it. */
  get checked(): Area[] {
    return this.#all.filter(({ Checked }) => Checked === 1);
  }

  /** The most exact of them: the one that was chosen. */
  get chosen(): Area | undefined {
    return this.checked.at(-1);
  }

  // What is seen ----------------------------------------------------------------------------------------------------

  /** Shows the areas in an area, or hides them. */
  unfold(area: Area): void {
    area.isOpen = !area.isOpen;
    this.#show();
  }

  /** Shows what contains one of the typed words. The highest areas with the most findings come first. */
  search(typed: string, nameOf: (area: Area) => string): void {
    const wanted = words(fold(typed));
    const countIn = (area: Area): number => countOf(wanted, fold(nameOf(area)));
    const counts = new Map(this.roots.map((root) => [root, sumOf(branchOf(root), countIn)]));
    this.#found = wanted.length === 0 ? undefined : new Set(this.#all.filter(countIn).flatMap(pathOf));
    this.#order = this.roots.toSorted((a, b) => counts.get(b)! - counts.get(a)!);
    this.#openAnew();
  }

  /** Opens what leads to the findings or to the marks, and where there is only one area, what is in it. */
  #openAnew(): void {
    const found = this.#found;
    const isOnly = ({ parent }: Area): boolean =>
      (parent?.ChildsData ?? this.roots).length === 1 && (!parent || isOnly(parent));
    for (const area of this.#all) {
      const leads = (one: Area): boolean => (found ? found.has(one) : one.Checked === 1);
      area.isOpen = area.ChildsData.some(leads) || (!found && isOnly(area));
    }
    this.#show();
  }

  #show(): void {
    const found = this.#found;
    const seen = (areas: readonly Area[]): Area[] => {
      const hits = found ? areas.filter((area) => found.has(area)) : [];
      // In a finding one may look further.
      return (hits.length > 0 ? hits : areas).flatMap((area) => [
        area,
        ...(area.isOpen ? seen(area.ChildsData) : []),
      ]);
    };
    this.store.load(found?.size === 0 ? [] : seen(this.#order));
  }

  get #all(): Area[] {
    return this.roots.flatMap(branchOf);
  }
}

/** The area and all that lies in it, each before those in it. */
const branchOf = (area: Area): Area[] => [area, ...area.ChildsData.flatMap(branchOf)];

/** The area behind all those that it lies in, the highest first. */
export const pathOf = (area: Area): Area[] => [...(area.parent ? pathOf(area.parent) : []), area];

/** How often one of the words stands in the text. */
function countOf(wanted: readonly string[], text: string): number {
  let count = 0;
  for (let at = 0; at < text.length; ) {
    const word = wanted.find((one) => text.startsWith(one, at));
    if (word) count++;
    at += word?.length ?? 1;
  }
  return count;
}
