/** What a list draws: its records, or the heads of their groups with the records of those that are open. */
import type { ListGroup, ListOptions } from './listOptions.ts';

export type EntryKey = string | number;
export type ListEntry<Row> = { group: ListGroup<Row> } | { record: Row; index: number };

type Source<Row extends object> = Pick<ListOptions<Row>, 'store' | 'rows' | 'groups' | 'key'>;

const ids = new WeakMap<object, number>();
let lastId = 0;

function idOf(record: object): number {
  const id = ids.get(record) ?? ++lastId;
  ids.set(record, id);
  return id;
}

export class ListEntries<Row extends object> {
  rows: readonly Row[] = [];
  /** How many they were when they were last looked at: their array may have changed since. */
  count = 0;
  #source: Source<Row> = {};
  #version: number | undefined;
  /** Of a flat list, nothing. */
  #grouped: ListEntry<Row>[] | undefined;
  /** Groups that the user has opened or closed. */
  #isOpen = new Map<EntryKey, boolean>();

  /** Answers whether there may be others than before. The group of a record that is sought opens. */
  load(source: Source<Row>, sought: Row | undefined): boolean {
    const { store, rows = store?.rows ?? [], groups } = source;
    const isSame = rows === this.rows && rows.length === this.count && store?.version === this.#version;
    this.#source = source;
    if (isSame && !groups && !this.#grouped) return false;
    this.rows = rows;
    this.count = rows.length;
    this.#version = store?.version;
    this.#grouped = groups && this.#group(groups, sought);
    return true;
  }

  #group(
    { by, areOpen = false }: NonNullable<ListOptions<Row>['groups']>,
    sought: Row | undefined,
  ): ListEntry<Row>[] {
    const found = new Map<EntryKey, { group: ListGroup<Row>; entries: ListEntry<Row>[] }>();
    this.rows.forEach((record, index) => {
      const key = by(record);
      if (record === sought) this.#isOpen.set(key, true);
      const { group, entries } = found.get(key) ?? { group: { key, rows: [], isOpen: false }, entries: [] };
      group.rows.push(record);
      entries.push({ record, index });
      found.set(key, { group, entries });
    });
    return [...found.values()].flatMap(({ group, entries }) => {
      group.isOpen = this.#isOpen.get(group.key) ?? areOpen;
      return group.isOpen ? [{ group }, ...entries] : [{ group }];
    });
  }

  /** Holds from the next `load` on. */
  toggle({ key, isOpen }: ListGroup<Row>): void {
    this.#isOpen.set(key, !isOpen);
  }

  get isGrouped(): boolean {
    return this.#grouped !== undefined;
  }

  get length(): number {
    return this.#grouped?.length ?? this.count;
  }

  at(index: number): ListEntry<Row> | undefined {
    if (this.#grouped) return this.#grouped[index];
    const record = this.rows[index];
    return record && { record, index };
  }

  kindAt(index: number): 'group' | 'record' {
    return this.#grouped && 'group' in this.#grouped[index]! ? 'group' : 'record';
  }

  /** Tells an entry from the others, also after others have come or gone. */
  keyAt(index: number): EntryKey | undefined {
    const entry = this.at(index);
    if (!entry) return undefined;
    if ('group' in entry) return `group ${entry.group.key}`;
    return this.#source.key?.(entry.record) ?? idOf(entry.record);
  }

  indexOfKey(key: EntryKey): number {
    for (let index = 0; index < this.length; index++) if (this.keyAt(index) === key) return index;
    return -1;
  }

  indexOf(record: Row): number {
    if (!this.#grouped) return this.rows.indexOf(record);
    return this.#grouped.findIndex((entry) => 'record' in entry && entry.record === record);
  }
}
