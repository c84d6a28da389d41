/**
 * What a keypad writes into: a field of a record, or an entry of the list that its quantity is made up of. Which units are typed, and what
 * is there now, follows from it.
 */
import { namesOf } from '../../base/names.ts';
import { isTied } from '../../core/product/pricing.ts';
import { catchWeightUnits, normalUnits, type UnitItem } from '../../core/utils/units.ts';
import { ItemType } from '../../data/tables/items.ts';
import { searchBy } from '../../kit/search.ts';
import { type PadOptions, padTypes } from '../pad/pad.ts';
import type {
  EntryHandlers,
  EntryList,
  KeypadField,
  ListType,
  QuantityEntry,
  UnitQuantityConfig,
} from './UnitQuantityConfig.ts';

/** What is shown of a record, by `feature`: its own fields, its earlier prices, or the list of this name. */
export const HOME = 'home';
export const PRICE_HISTORY = 'PriceHistory';
/** A list that "ok" leads back from to the record; from others it closes the keypad. */
export const TRACKING = 'tracking';
/** What was found in a customer's shop. */
export const IN_SHOP = 'distribution';

type Fields = Record<string, unknown>;

export class KeypadTarget<Row extends object> {
  readonly config: UnitQuantityConfig<Row>;
  readonly itemRecord: Row;
  /** What can be typed for this record. */
  readonly fieldList: readonly KeypadField<Row>[];
  readonly fieldIndex: number;
  readonly feature: string;
  /** The entry that was asked for. There may be fewer now. */
  readonly #wantedIndex: number;

  constructor(
    config: UnitQuantityConfig<Row>,
    itemRecord: Row,
    /** The field that was asked for. Without one, or where the record does not have it, the first is typed. */
    field: KeypadField<Row> | undefined,
    feature: string,
    featureIndex: number,
  ) {
    this.config = config;
    this.itemRecord = itemRecord;
    this.fieldList = config.fieldList.filter(({ isOffered }) => isOffered?.(itemRecord) ?? true);
    this.fieldIndex = Math.max(0, field ? this.fieldList.indexOf(field) : 0);
    this.feature = feature;
    this.#wantedIndex = featureIndex;
  }

  get field(): KeypadField<Row> {
    return this.fieldList[this.fieldIndex]!;
  }
  get fieldName(): string {
    return this.field.fieldName as string;
  }
  /** The item: its units, and how it is tracked. */
  get itemData(): UnitItem & TrackedItem {
    return this.#part(this.field.itemData) as object as UnitItem;
  }
  get itemUnitList(): TypedUnit[] {
    return itemUnits(this.itemData, this.field.UseItemCWUnitList);
  }
  /** The entries of which the quantity is made up, when they are what is shown. */
  get list(): OpenList<Row> | undefined {
    const { list } = this.field;
    return list?.feature === this.feature ? openList(list, this.itemData, this.itemRecord) : undefined;
  }
  /** The entry that the keys write into. */
  get featureIndex(): number {
    const last = (this.list?.entries.length ?? 0) - 1;
    return Math.max(0, Math.min(this.#wantedIndex, last));
  }
  /** Whether there is a number to show. Serials are chosen and not counted, and some companies want plain items to be scanned. */
  get hasValue(): boolean {
    const { config, feature, itemData, list } = this;
    if (list) return !list.isChosen && list.entries.length > 0;
    return (
      feature !== PRICE_HISTORY && !(config.HideNumberLabel === 1 && itemData.ItemTypeID === ItemType.plain)
    );
  }
  /** Whether the keys write. Some quantities come from their entries alone. */
  get canType(): boolean {
    return this.hasValue && (!this.field.disableNumpad || this.list !== undefined);
  }

  #part(name: string | undefined): Fields {
    const record = this.itemRecord as Fields;
    return name ? (record[name] as Fields) : record;
  }
  /** The object that the value lies in. */
  get #holder(): Fields {
    return this.list?.entries[this.featureIndex] ?? this.#part(this.field.fieldData);
  }
  /** Its fields there: prices have one for each unit. */
  get #names(): string[] {
    const { field, fieldName, itemUnitList } = this;
    return field.fieldType === 'unitPrice'
      ? itemUnitList.map((_, unit) => `${fieldName}${unit + 1}`)
      : [fieldName];
  }

  /** What the record holds now. */
  get value(): unknown {
    const values = this.#names.map((name) => this.#holder[name] ?? null);
    return this.field.fieldType === 'unitPrice' ? values : values[0];
  }
  set value(value: unknown) {
    const values = [value].flat();
    for (const [index, name] of this.#names.entries()) this.#holder[name] = values[index];
  }

  /** Whether the opener hears of a value as well that was only looked at. Of the entries of a list he hears what has changed. */
  get asksAlways(): boolean {
    if (this.list) return false;
    return this.field.fieldType === 'unitPrice' || !!this.config.confirmsUnchanged?.(this.itemRecord);
  }

  /** How the pad begins: on the unit in the field of this name, else on that which the opener has chosen for all records. */
  padOptions(focusUnitFieldName?: string): PadOptions {
    const { itemData, itemRecord, itemUnitList } = this;
    const { fieldType } = this.field;
    if (!padTypes[fieldType].hasUnits) return {};
    const unitField = focusUnitFieldName ?? this.field.focusUnitFieldName ?? 'ItemUnitID1';
    const first = (itemData as object as Fields)[unitField];
    const focus = itemUnitList.findIndex(({ ItemUnitID }) => ItemUnitID === first);
    return {
      packs: itemUnitList.map(({ ItemPackSize }) => ItemPackSize),
      focus: Math.max(0, focus),
      isTied:
        fieldType === 'unitPrice' &&
        (this.field.isTied?.(itemRecord) ?? isTied(itemData as { PLModeID?: number })),
    };
  }
}

// The entries of a quantity --------------------------------------------------------------------------------------------

/** How an item is tracked: by its kind, and by its batches. */
interface TrackedItem {
  ItemTypeID?: number | null;
  BatchTrackingModeID?: number | null;
  DistItemIsBatch?: number | null;
}

/** The statuses, batches, serials or coupons that a quantity is made up of. */
export interface OpenList<Row> {
  type: ListType;
  handlers: EntryHandlers<Row>;
  entries: QuantityEntry[];
  /** Each entry is there or not: there is nothing to type. */
  isChosen: boolean;
}

/** The list behind a field of this item; none where the item is tracked in no way that the field knows. */
export function openList<Row>(
  list: EntryList<Row> | undefined,
  item: TrackedItem,
  /** Where the entries lie, if not with the item. */
  record: object = item,
): OpenList<Row> | undefined {
  if (!list) return undefined;
  const type = listType(list, item);
  const handlers = type && list[type];
  if (!handlers) return undefined;
  // Such as `invoiceItemSerial`.
  const name = `${list.feature}Item${type}`;
  const entries = (item as Fields)[name] ?? (record as Fields)[name] ?? [];
  return {
    type,
    handlers,
    entries: entries as QuantityEntry[],
    isChosen: type === 'Serial' || type === 'Coupone',
  };
}

/** The type of the entries: as the item is tracked, or the only one that the field knows. */
function listType<Row>({ feature, ...types }: EntryList<Row>, item: TrackedItem): ListType | undefined {
  const { ItemTypeID, BatchTrackingModeID, DistItemIsBatch } = item;
  const byItem: Record<number, ListType> = {
    [ItemType.plain]: BatchTrackingModeID === 1 ? 'Status' : 'Batch',
    [ItemType.serial]: 'Serial',
    [ItemType.coupon]: 'Coupone',
  };
  const tracked = byItem[ItemTypeID ?? 0];
  if (feature === IN_SHOP) {
    // The batches of a shop are the dates on its goods, where anybody wants to know them.
    const told = DistItemIsBatch === 1 ? 'Batch' : ItemTypeID === ItemType.plain ? undefined : tracked;
    return told && types[told] ? told : undefined;
  }
  const known = Object.keys(types) as ListType[];
  return tracked && types[tracked] ? tracked : known.length === 1 ? known[0] : undefined;
}

/** Fields that share the serials of an item: each is sold, given as a bonus or part of a promotion. */
const USES = [
  ['InvoiceItemQty', 'InvoiceBonusQty', 'InvoiceProQty'],
  ['ReturnItemQty', 'ReturnBonusQty', 'ReturnProQty'],
];

/** Whether the entry is taken by another field than this one. */
export function isUsedElsewhere(entry: QuantityEntry, fieldName: string): boolean {
  const uses = USES.find((names) => names.includes(fieldName)) ?? [];
  return uses.some((name) => name !== fieldName && Number(entry[name] ?? 0) > 0);
}

export const isEntryChosen = (entry: QuantityEntry, fieldName: string): boolean =>
  Number(entry[fieldName] ?? 0) > 0;

/** Whether everything is chosen that this field can have. */
export function isAllChosen(entries: readonly QuantityEntry[], fieldName: string): boolean {
  const free = entries.filter((entry) => !isUsedElsewhere(entry, fieldName));
  return free.length > 0 && free.every((entry) => isEntryChosen(entry, fieldName));
}

export const entrySearch = searchBy<QuantityEntry>((entry) => [
  entry.ItemBatch,
  entry.BatchNumber,
  ...namesOf(entry, 'ItemStatusDesc'),
]);

// The units that are typed ---------------------------------------------------------------------------------------------

interface TypedUnit {
  ItemUnitID: number | null | undefined;
  /** Smallest units in one of it. */
  ItemPackSize: number;
}

/** The units of an item, the smallest first. */
function itemUnits(item: UnitItem, isCatchWeight = false): TypedUnit[] {
  const { count, ids, packs } = isCatchWeight ? catchWeightUnits(item) : normalUnits(item);
  return (
    packs
      .slice(0, Math.max(1, count))
      .map((ItemPackSize, index) => ({ ItemUnitID: ids[index], ItemPackSize }))
      // What is typed into a unit without a pack size would count for nothing.
      .filter(({ ItemPackSize }) => ItemPackSize > 0)
  );
}
