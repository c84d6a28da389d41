/**
 * What an opener tells the keypad: the fields that can be typed, each with the handler that takes its value. A handler
 * for another kind of value does not compile.
 */
import type { TemplateResult } from 'lit';
import type { Text } from '../../base/translations.ts';
import type { REFUSED } from '../../core/screens/ScreenController.ts';
import type { UnitItem } from '../../core/utils/units.ts';
import type { NamedState } from '../../data/tables/stock.ts';
import type { TabChoice } from '../../kit/parts.ts';
import type { PadType, PadValues } from '../pad/pad.ts';

/**
 * What a handler says to a value: true when it has taken it, else `this.refuse('QtyOverVan')`, or false where the user
 * knows already. In a run over all entries of a list, "endRun" refuses the rest as well.
 */
export type Answer = boolean | typeof REFUSED | 'endRun';
/** An answer that may take its time: the handler may ask the database, the company or a supervisor first. */
export type Answered = Answer | Promise<Answer>;

/** The answer of a handler that is asked for all entries of a list in a run: what refuses one refuses the rest as well, and is said once. */
export const answerInRun = (isTaken: boolean, isRun: boolean): Answer =>
  isTaken || !isRun ? isTaken : 'endRun';

/** The fields of a record that hold such a value. Unit prices lie in four, by the name before the number. */
type FieldName<Row, Type extends PadType> = Type extends 'unitPrice'
  ? { [Name in keyof Row]: Name extends `${infer Prices}1` ? Prices : never }[keyof Row]
  : {
      [Name in keyof Row & string]-?: PadValues[Type] extends NonNullable<Row[Name]> ? Name : never;
    }[keyof Row & string];

/** Names of the parts of a record, where it is made of several. */
type PartName<Row> = {
  [Name in keyof Row & string]-?: NonNullable<Row[Name]> extends readonly unknown[]
    ? never
    : NonNullable<Row[Name]> extends object
      ? Name
      : never;
}[keyof Row & string];

/** Where the value lies: in the record itself, or in the part of it that `fieldData` names. */
type ValuePlace<Row, Type extends PadType> =
  | { fieldData?: undefined; fieldName: FieldName<Row, Type> }
  | {
      [Part in PartName<Row>]: { fieldData: Part; fieldName: FieldName<NonNullable<Row[Part]>, Type> };
    }[PartName<Row>];

export interface FieldOf<Row, Type extends PadType> {
  fieldType: Type;
  title: Text | string;
  /** Left out for records that have no such value. At least one field is offered for each. */
  isOffered?: (record: Row) => boolean;
  /**
   * Takes the value. It is called on the opener, with a value that differs from the record's, and answers before the keypad
   * goes on: it leads it nowhere itself.
   */
  confirm: (record: Row, value: PadValues[Type]) => Answered;
  /** The statuses, batches or serials that the quantity may be made up of. */
  list?: EntryList<Row>;

  /** How much there is to take from, such as the stock of the van: the keypad tells what is left. */
  available?: (record: Row) => number | null | undefined;
  /** Names the field with the unit that the keys write into at first; else that is the smallest. */
  focusUnitFieldName?: (keyof Row | keyof UnitItem) & string;
  /** Whether the prices of all units follow from the one that is typed. Else the record's `PLModeID` tells. */
  isTied?: (record: Row) => boolean;
  /** Whether it counts in the units of catch-weight items. */
  UseItemCWUnitList?: boolean;
  /** Names the part of the record that holds the item's units. */
  itemData?: PartName<Row>;
  /** Whether the value comes from the list alone. */
  disableNumpad?: boolean;
}

export type KeypadField<Row> = { [Type in PadType]: FieldOf<Row, Type> & ValuePlace<Row, Type> }[PadType];

export type ListType = 'Status' | 'Batch' | 'Serial' | 'Coupone' | 'BeforeQty' | 'StoreQty';

/** The entries lie in the item's data or in the record, in a list named after the feature and the type: `invoiceItemSerial`. */
export type EntryList<Row> = { feature: string } & { [Type in ListType]?: EntryHandlers<Row> };

/** Called on the opener like `confirm`, with the position of the entry. */
export interface EntryHandlers<Row> {
  /** The quantity of an entry: of a serial 1 or 0. Where entries can be removed, -1 does it. */
  confirm: (record: Row, index: number, value: number, isBulk: boolean) => Answered;
  canRemove?: boolean;
  /** Loads the entries before they are shown. */
  get?: (record: Row) => unknown;
  /** Takes a new entry: a serial that was typed, or the days that tell it from the others. */
  add?: (record: Row, entry: NewEntry) => Answered;
  /** Names the days that are asked for in place of a serial. */
  dates?: { readonly date1?: Text; readonly date2?: Text };
  /** The states that an entry may be in: the user can change the one that was proposed. */
  states?: {
    of: (record: Row) => readonly NamedState[];
    change: (record: Row, index: number, state: NamedState) => unknown;
  };
  /** Takes the tap on an entry's check mark. */
  check?: (record: Row, index: number) => Answered;
}

export interface NewEntry {
  ItemBatch: string;
  /** Whether it was typed, not scanned. */
  isTyped?: boolean;
  /** Today, unless the user has chosen others; as 17-digit texts. */
  date1: string;
  date2: string;
}

/** An entry, as far as the keypad shows it. */
export interface QuantityEntry {
  [quantity: string]: unknown;
  ItemBatch?: string | null;
  BatchNumber?: string | null;
  ItemStatusDescLan1?: string | null;
  ItemStatusDescLan2?: string | null;
  ItemStatusDescLan3?: string | null;
  ItemStatusID?: number | null;
  /** How much of it there is, where that is known. */
  ExistQty?: number | null;
  /** The same in pieces, of goods by weight. */
  ExistCWQty?: number | null;
  /** The day of a dated quantity. */
  ItemQtyDate?: string | null;
  ProductionDate?: string | null;
  ExpiryDate?: string | null;
  IsChecked?: number | null;
}

export interface UnitQuantityConfig<Row extends object> {
  fieldList: readonly KeypadField<Row>[];
  /** Up and down lead through the records that it shows. */
  itemStore?: { readonly rows: readonly Row[]; refresh?(): void };
  /** Shows the next record, or the one before. It takes the place of the store. */
  showNextRecord?: (record: Row, step: 1 | -1, fieldName: string) => unknown;
  /** What stands over the keys; else the name of the item. */
  title?: (record: Row) => string;
  /** A few words about the record, such as what was sold last time. */
  about?: (record: Row) => string | TemplateResult;
  /** What is shown first of a record, such as the feature of the list of its entries. Unless said, it is what was shown of the record before. */
  shownFirst?: (record: Row) => string;
  /** What the number in the box leaves or lacks, where it is no quantity. */
  difference?: (record: Row, typed: number) => string | TemplateResult;
  /**
   * Further keys for the record. One with a value types it, such as what was ordered; the taps on others are taken by the
   * opener, and the keypad shows what he changes. What was typed counts by then, so he also hears whether the key was pressed before. A key
   * that `replaces` stands for another quantity: what was typed is forgotten.
   */
  keys?: (record: Row) => readonly (TabChoice & { value?: number; isPressed?: boolean; replaces?: true })[];
  onUnitQuantityTap?: (key: string, record: Row, wasPressed: boolean) => unknown;
  /** The earlier prices of the item. */
  priceHistory?: (record: Row) => Promise<readonly PriceHistoryRow[] | undefined>;
  /** An unchanged value is handed over as well: it has been checked. */
  confirmsUnchanged?: (record: Row) => boolean;
  /** Up and down hand over nothing of records that they only pass: without a digit, only "ok" says that a value was checked. */
  passesUnchanged?: boolean;
  /** 1 where the quantities of plain items are only scanned, not typed. */
  HideNumberLabel?: 0 | 1;
}

export interface PriceHistoryRow {
  OrderDate?: string | null;
  OrderItemQty: number;
  itemPriceWthDisc?: number | null;
  itemPriceWthDiscAndTax?: number | null;
}

export interface ShowOptions {
  /** The feature of a list, to show the entries of the quantity. */
  feature?: string;
  /** The entry to begin with. */
  featureIndex?: number;
  /** Names the field with the unit to begin with, such as the one that was scanned. */
  focusUnitFieldName?: string;
}
