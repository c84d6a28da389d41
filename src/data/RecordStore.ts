/**
 * An ordered list of records, the form in which screens hold what lists show.
 *
 * A store holds the very row objects that it was given: two stores may share rows, and a change made through one is
 * seen in the other. Filters add up until they are cleared. `rows` and `count` tell what is shown, `allRows` and
 * `totalCount` what there is: each total and each check says which of the two it means.
 */
export type Compare<Row> = (a: Row, b: Row) => number;

const texts = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });

/** Empty values first, numbers by size, texts as people order them. */
export function compareValues(a: unknown, b: unknown): number {
  if (a === b) return 0;
  if (a === null || a === undefined) return -1;
  if (b === null || b === undefined) return 1;
  if (typeof a === 'number' && typeof b === 'number') return a - b;
  return texts.compare(String(a), String(b));
}

export class RecordStore<Row extends object> {
  /** Counts changes that lists must notice although they hold the same rows. */
  version = 0;

  #all: Row[];
  #shown: readonly Row[];
  #filters: ((rows: readonly Row[]) => readonly Row[])[] = [];

  constructor(rows: Iterable<Row> = []) {
    this.#all = [...rows];
    this.#shown = this.#all;
  }

  get rows(): readonly Row[] {
    return this.#shown;
  }

  get count(): number {
    return this.#shown.length;
  }

  get allRows(): readonly Row[] {
    return this.#all;
  }

  get totalCount(): number {
    return this.#all.length;
  }

  /** The shown record at this position. */
  getAt(index: number): Row | undefined {
    return this.#shown[index];
  }

  load(rows: Iterable<Row>): void {
    this.#all = [...rows];
    this.refresh();
  }

  add(...rows: Row[]): void {
    this.#all = [...this.#all, ...rows];
    this.refresh();
  }

  remove(row: Row): void {
    this.#all = this.#all.filter((other) => other !== row);
    this.refresh();
  }

  /** Narrows what is shown further. */
  filter(test: (row: Row) => boolean): void {
    this.search((rows) => rows.filter(test));
  }

  /** Narrows it to what a search finds, in the order of its findings: see `searchBy` in the kit. */
  search(find: (rows: readonly Row[]) => readonly Row[]): void {
    this.#filters.push(find);
    this.#shown = find(this.#shown);
    this.version++;
  }

  /** Shows all records again. Silently: the next filter follows at once, and lists need not look in between. */
  clearFilter(silently = false): void {
    this.#filters = [];
    this.#shown = this.#all;
    if (!silently) this.version++;
  }

  /** Orders all records by the named fields or by a comparison; equal records keep their order. */
  sort(by: Compare<Row> | (keyof Row & string)[], direction: 'ASC' | 'DESC' = 'ASC'): void {
    const compare =
      typeof by === 'function'
        ? by
        : (a: Row, b: Row) => {
            for (const field of by) {
              const order = compareValues(a[field], b[field]);
              if (order !== 0) return order;
            }
            return 0;
          };
    this.#all = this.#all.toSorted(direction === 'DESC' ? (a, b) => compare(b, a) : compare);
    this.refresh();
  }

  sortData(field: keyof Row & string, direction: string): void {
    this.sort([field], direction.toUpperCase() === 'DESC' ? 'DESC' : 'ASC');
  }

  /** The first of all records for which the test holds, shown or not. */
  find(test: (row: Row) => boolean): Row | undefined {
    return this.#all.find(test);
  }

  /** Tells lists that a record has changed in place. Filters are applied anew. */
  refresh(): void {
    this.#shown = this.#filters.reduce((rows, find) => find(rows), this.#all as readonly Row[]);
    this.version++;
  }
}
