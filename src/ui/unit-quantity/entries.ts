/** The entries of which a quantity may be made up: the statuses, batches, serials or coupons of an item. */
import { searchBy } from '../../kit/search.ts';
import type { Entry, EntryHandlers, EntryList, ListType } from './fields.ts';

/** How an item is tracked, which decides over the list. */
export interface TrackedItem {
  ItemTypeID?: number | null;
  BatchTrackingModeID?: number | null;
  DistItemIsBatch?: number | null;
}

/** Neither numbered one by one nor a coupon. */
export const PLAIN = 1;
const SERIAL = 6;
const COUPON = 8;

export interface OpenList<Row> {
  type: ListType;
  handlers: EntryHandlers<Row>;
  entries: Entry[];
  /** Each entry is there or not: there is nothing to type. */
  isChosen: boolean;
}

/** The list of the item behind this field; none where the item is tracked in no way that the field knows. */
export function openList<Row>(
  list: EntryList<Row> | undefined,
  item: TrackedItem,
): OpenList<Row> | undefined {
  if (!list) return undefined;
  const type = listType(list, item);
  const handlers = type && list[type];
  if (!handlers) return undefined;
  const entries = (item as Record<string, unknown>)[`${list.feature}Item${type}`] ?? [];
  return { type, handlers, entries: entries as Entry[], isChosen: type === 'Serial' || type === 'Coupone' };
}

/** As the item is tracked; where the field knows but one type of entries, that one. */
function listType<Row>({ feature, ...types }: EntryList<Row>, item: TrackedItem): ListType | undefined {
  const { ItemTypeID, BatchTrackingModeID, DistItemIsBatch } = item;
  const byItem: Record<number, ListType> = {
    [PLAIN]: BatchTrackingModeID === 1 ? 'Status' : 'Batch',
    [SERIAL]: 'Serial',
    [COUPON]: 'Coupone',
  };
  const isBatch = feature === 'distribution' && DistItemIsBatch === 1;
  const tracked = isBatch ? 'Batch' : byItem[ItemTypeID ?? 0];
  const known = Object.keys(types) as ListType[];
  return tracked && types[tracked] ? tracked : known.length === 1 ? known[0] : undefined;
}

/** A serial is sold, given as a bonus or part of a promotion: one of them. */
const USES = [
  ['InvoiceItemQty', 'InvoiceBonusQty', 'InvoiceProQty'],
  ['ReturnItemQty', 'ReturnBonusQty', 'ReturnProQty'],
];

/** Whether the entry is taken by another field than this one. */
export function isUsedElsewhere(entry: Entry, fieldName: string): boolean {
  const uses = USES.find((names) => names.includes(fieldName)) ?? [];
  return uses.some((name) => name !== fieldName && Number(entry[name] ?? 0) > 0);
}

export const isChosen = (entry: Entry, fieldName: string): boolean => Number(entry[fieldName] ?? 0) > 0;

/** Everything that this field can have is chosen. */
export function isAllChosen(entries: readonly Entry[], fieldName: string): boolean {
  const free = entries.filter((entry) => !isUsedElsewhere(entry, fieldName));
  return free.length > 0 && free.every((entry) => isChosen(entry, fieldName));
}

export const entrySearch = searchBy<Entry>((entry) => [
  entry.ItemBatch,
  entry.BatchNumber,
  entry.ItemStatusDescLan1,
  entry.ItemStatusDescLan2,
  entry.ItemStatusDescLan3,
]);
