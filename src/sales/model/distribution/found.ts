/** What was found of an item in a shop, told by its serials or by its dates. */
import { toDMYString } from '../../../base/dates.ts';
import type { ItemSerialFormat } from '../../../data/tables/distributions.ts';
import type { FoundCount } from '../partFields.ts';

/** As documents write a date: "14-03-2026 00:00:00". */
export const dateBatch = (date: Date): string => `${toDMYString(date).replaceAll('/', '-')} 00:00:00`;

/** "14/03/2026", or "03/2026" where months are told. */
const shownDate = (ItemBatch: string, isMonth: boolean): string =>
  ItemBatch.slice(isMonth ? 3 : 0, 10).replaceAll('-', '/');

const shown = new WeakMap<FoundCount, object>();

/** For keypads, which tell rows apart by their objects. */
export function asFoundEntry(count: FoundCount, isMonth: boolean): object {
  const { isDated, ItemBatch, ShelfQty, StoreQty } = count;
  const entry = shown.get(count) ?? {
    ItemBatch,
    BatchNumber: isDated ? shownDate(ItemBatch, isMonth) : null,
    DistributionShelfQty: ShelfQty,
    DistributionStoreQty: StoreQty,
    DistributionTotalQty: ShelfQty + StoreQty,
  };
  shown.set(count, entry);
  return entry;
}

/** By item. A format that cannot be read says nothing. */
export function serialFormats(rows: readonly ItemSerialFormat[]): Map<number, RegExp[]> {
  const formats = new Map<number, RegExp[]>();
  for (const { ItemID, ItemSerialExpressionText } of rows) {
    const format = readFormat(ItemSerialExpressionText);
    if (format) formats.set(ItemID, [...(formats.get(ItemID) ?? []), format]);
  }
  return formats;
}

function readFormat(text: string): RegExp | undefined {
  try {
    return new RegExp(text, 'i');
  } catch {
    return undefined;
  }
}
