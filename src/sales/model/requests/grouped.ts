import type { Line } from '../lines.ts';
import type { Voucher } from '../Voucher.ts';

/** Requests are read line by line, each line with the header of its request: here they become one record each. */
export function grouped<Row extends object, Item extends object>(
  rows: readonly Row[],
  keyOf: (row: Row) => string | number,
  itemOf: (row: Row) => Item,
): (Row & { items: readonly Item[] })[] {
  const requests = new Map<string | number, Row & { items: Item[] }>();
  for (const row of rows) {
    const request = requests.get(keyOf(row)) ?? { ...row, items: [] };
    request.items.push(itemOf(row));
    requests.set(keyOf(row), request);
  }
  return [...requests.values()];
}

/** How much of each item all of them ask for together, in the order in which the items first appear. */
export function addedUp<Item extends { ItemID: number }>(
  requests: readonly { items: readonly Item[] }[],
  quantityOf: (item: Item) => number,
): Map<number, number> {
  const wanted = new Map<number, number>();
  for (const item of requests.flatMap(({ items }) => items)) {
    wanted.set(item.ItemID, (wanted.get(item.ItemID) ?? 0) + quantityOf(item));
  }
  return wanted;
}

/** The line of an item, unless the voucher is one of another line of business. */
export function lineFor(voucher: Voucher, ItemID: number): Line | undefined {
  const { LOBID } = voucher.header;
  const line = voucher.line(ItemID);
  return LOBID === null || line?.LineOfBusinessID === LOBID ? line : undefined;
}
