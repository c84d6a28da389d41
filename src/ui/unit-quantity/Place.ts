/** Where a keypad stands: at a field of a record, or at an entry of its list. Everything else about it follows. */
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { UnitItem } from '../../core/utils/units.ts';
import type { Keypad } from '../pad/keypads.ts';
import type { PadOptions } from '../pad/pad.ts';
import { padTypes } from '../pad/padTypes.ts';
import { type OpenList, openList, PLAIN, type TrackedItem } from './entries.ts';
import type { Answered, Field, UnitQuantityConfig } from './fields.ts';
import { type ItemUnit, itemUnits } from './itemUnits.ts';

export const HOME = 'home';
export const PRICE_HISTORY = 'PriceHistory';
/** The entries of a list that the keypad comes back from. */
export const TRACKING = 'tracking';

type Fields = Record<string, unknown>;

export class Place<Row extends object> {
  readonly config: UnitQuantityConfig<Row>;
  readonly itemRecord: Row;
  /** What can be typed for this record. */
  readonly fieldList: readonly Field<Row>[];
  readonly fieldIndex: number;
  /** "home" for the record itself, else that of the list. */
  readonly feature: string;
  /** The entry that was asked for. There may be fewer now. */
  readonly #wantedIndex: number;

  constructor(
    config: UnitQuantityConfig<Row>,
    itemRecord: Row,
    /** The one that was asked for; else, or where the record has none, the first. */
    field: Field<Row> | undefined,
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

  get field(): Field<Row> {
    return this.fieldList[this.fieldIndex]!;
  }
  get fieldName(): string {
    return this.field.fieldName as string;
  }
  get itemData(): UnitItem & TrackedItem {
    return this.#part(this.field.itemData) as object as UnitItem;
  }
  get itemUnitList(): ItemUnit[] {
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
