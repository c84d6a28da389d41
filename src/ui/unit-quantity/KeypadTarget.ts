/** Where a keypad stands: at a field of a record, or at an entry of its list. Everything else about it follows. */

import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { catchWeightUnits, normalUnits, type UnitItem } from '../../core/utils/units.ts';
import { searchBy } from '../../kit/search.ts';
import type { Keypad, PadOptions } from '../pad/pad.ts';
import { padTypes } from '../pad/pad.ts';
import type {
  Answered,
  EntryHandlers,
  EntryList,
  KeypadField,
  ListType,
  QuantityEntry,
  UnitQuantityConfig,
} from './UnitQuantityConfig.ts';

export const HOME = 'home';
export const PRICE_HISTORY = 'PriceHistory';
/** The entries of a list that the keypad comes back from. */
export const TRACKING = 'tracking';

type Fields = Record<string, unknown>;

export class KeypadTarget<Row extends object> {
  readonly config: UnitQuantityConfig<Row>;
  readonly itemRecord: Row;
  /** What can be typed for this record. */
  readonly fieldList: readonly KeypadField<Row>[];
  readonly fieldIndex: number;
  /** "home" for the record itself, else that of the list. */
  readonly feature: string;
  /** The entry that was asked for. There may be fewer now. */
  readonly #wantedIndex: number;

  constructor(
    config: UnitQuantityConfig<Row>,
    itemRecord: Row,
    /** The one that was asked for; else, or where the record has none, the first. */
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
  get itemData(): UnitItem & TrackedItem {
    return this.#part(this.field.itemData) as object as UnitItem;
  }
  get itemUnitList(): TypedUnit[] {
    return itemUnits(this.itemData, this.field.UseItemCWUnitList);
  }
  /** The entries of which the quantity is made up, when they are what is shown. */
  get list(): OpenList<Row> | undefined {
    const { list } = this.field;
    return list?.feature === this.feature ? openList(list, this.itemData) : undefined;
  }
  /** The entry that the keys write into. */
  get featureIndex(): number {
    const last = (this.list?.entries.length ?? 0) - 1;
    return Math.max(0, Math.min(this.#wantedIndex, last));
  }
  /** Serials are chosen and not counted. The quantities of plain items may have to be scanned. */
  get hasValue(): boolean {
    const { config, feature, itemData, list } = this;
    if (list) return !list.isChosen && list.entries.length > 0;
    return feature !== PRICE_HISTORY && !(config.HideNumberLabel === 1 && itemData.ItemTypeID === PLAIN);
  }
  /** Some quantities come from their entries alone. */
  get canType(): boolean {
    return this.hasValue && (!this.field.disableNumpad || this.list !== undefined);
  }

  #part(name: string | undefined): Fields {
    const record = this.itemRecord as Fields;
    return name ? (record[name] as Fields) : record;
  }
  get #holder(): Fields {
    return this.list?.entries[this.featureIndex] ?? this.#part(this.field.fieldData);
  }
  /** Unit prices lie in a field for each unit. */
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

  /** The opener wants to hear of a value that was only looked at. Of the entries of a list he hears what has changed. */
  get asksAlways(): boolean {
    if (this.list) return false;
    return this.field.fieldType === 'unitPrice' || !!this.config.confirmsUnchanged?.(this.itemRecord);
  }

  /** Hands a value to the opener. What he refuses does not stay in the record. */
  async offer(caller: ScreenController, value: unknown, writes: Keypad['writes']): Promise<boolean> {
    const before = this.value;
    const isInRecord = writes === 'confirmed';
    if (isInRecord) this.value = value;
    let isTaken = false;
    try {
      isTaken = (await this.#ask(caller, value)) === true;
    } finally {
      if (isInRecord && !isTaken) this.value = before;
    }
    if (isInRecord) this.config.itemStore?.refresh?.();
    return isTaken;
  }

  #ask(caller: ScreenController, value: unknown): Answered {
    const { field, featureIndex, itemRecord, list } = this;
    if (list) return list.handlers.confirm.call(caller, itemRecord, featureIndex, value as number, false);
    const confirm = field.confirm as (record: Row, value: unknown) => Answered;
    return confirm.call(caller, itemRecord, value);
  }

  /** The unit to begin with is in the field of this name; else in the one that the opener has chosen for all records. */
  padOptions(focusUnitFieldName?: string): PadOptions {
    const { itemData, itemRecord, itemUnitList } = this;
    const { fieldType, isTied } = this.field;
    if (!padTypes[fieldType].hasUnits) return {};
    const unitField = focusUnitFieldName ?? this.field.focusUnitFieldName ?? 'ItemUnitID1';
    const first = (itemData as object as Fields)[unitField];
    const focus = itemUnitList.findIndex(({ ItemUnitID }) => ItemUnitID === first);
    return {
      packs: itemUnitList.map(({ ItemPackSize }) => ItemPackSize),
      focus: Math.max(0, focus),
      isTied:
        fieldType === 'unitPrice' &&
        (isTied?.(itemRecord) ?? (itemData as { PLModeID?: number }).PLModeID === 1),
    };
  }
}

/** The entries of which a quantity may be made up: the statuses, batches, serials or coupons of an item. */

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
  entries: QuantityEntry[];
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
  return {
    type,
    handlers,
    entries: entries as QuantityEntry[],
    isChosen: type === 'Serial' || type === 'Coupone',
  };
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
export function isUsedElsewhere(entry: QuantityEntry, fieldName: string): boolean {
  const uses = USES.find((names) => names.includes(fieldName)) ?? [];
  return uses.some((name) => name !== fieldName && Number(entry[name] ?? 0) > 0);
}

export const isEntryChosen = (entry: QuantityEntry, fieldName: string): boolean =>
  Number(entry[fieldName] ?? 0) > 0;

/** Everything that this field can have is chosen. */
export function isAllChosen(entries: readonly QuantityEntry[], fieldName: string): boolean {
  const free = entries.filter((entry) => !isUsedElsewhere(entry, fieldName));
  return free.length > 0 && free.every((entry) => isEntryChosen(entry, fieldName));
}

export const entrySearch = searchBy<QuantityEntry>((entry) => [
  entry.ItemBatch,
  entry.BatchNumber,
  entry.ItemStatusDescLan1,
  entry.ItemStatusDescLan2,
  entry.ItemStatusDescLan3,
]);

/** The units in which a quantity or a price of an item is typed, the smallest first. */

export interface TypedUnit {
  ItemUnitID: number | null | undefined;
  /** Smallest units in one of it. */
  ItemPackSize: number;
}

export function itemUnits(item: UnitItem, isCatchWeight = false): TypedUnit[] {
  const { count, ids, packs } = isCatchWeight ? catchWeightUnits(item) : normalUnits(item);
  return (
    packs
      .slice(0, Math.max(1, count))
      .map((ItemPackSize, index) => ({ ItemUnitID: ids[index], ItemPackSize }))
      // What is typed into a unit without a pack size would count for nothing.
      .filter(({ ItemPackSize }) => ItemPackSize > 0)
  );
}
