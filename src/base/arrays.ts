/** `sumOf(lines, ({ ItemQty }) => ItemQty)`. */
export const sumOf = <Row>(rows: readonly Row[], value: (row: Row, index: number) => number): number =>
  rows.reduce((sum, row, index) => sum + value(row, index), 0);

/** `grouped(lines, ({ ItemID }) => ItemID)`: the groups in the order in which they first appear, each in the order of its members. */
export function grouped<Item, Key>(items: Iterable<Item>, keyOf: (item: Item) => Key): Map<Key, Item[]> {
  const groups = new Map<Key, Item[]>();
  for (const item of items) {
    const key = keyOf(item);
    const group = groups.get(key);
    if (group) group.push(item);
    else groups.set(key, [item]);
  }
  return groups;
}

/** The entries of a table of which all names are known. */
export const tableEntries = <Table extends object>(table: Table) =>
  Object.entries(table) as [keyof Table, Table[keyof Table]][];
