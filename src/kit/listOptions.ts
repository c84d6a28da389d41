/** What a list can be asked for, and what it tells. */
import type { TemplateResult } from 'lit';
import type { Direction } from './gestures.ts';
import type { KeyTap, LabelTap } from './label.ts';

/** A tap on a record as handlers take it, from its row or from a key that is about it. */
export interface RecordTap<Row> extends KeyTap {
  record: Row;
}

export interface ListTap<Row> extends RecordTap<Row>, LabelTap {
  element: HTMLElement;
  /** Its position among the records shown. */
  index: number;
}

/** What the list writes into records, where rows show it. */
export interface ListFields {
  /** 1 for the selected record. */
  isSelected?: number;
  /** The page that the row shows: a tap on the key "tab2" turns to page 2. */
  tab?: number;
}

/** What the screen wants to be in view. Each new object is a new wish: it holds although the user scrolls on. */
export interface ListSeek<Row> {
  /** Selected by this; without a record it is the top of the list. */
  record?: Row | undefined;
}

/** Records that belong together, under a head that shows and hides them. */
export interface ListGroup<Row> {
  key: string | number;
  rows: Row[];
  isOpen: boolean;
}

export interface ListOptions<Row extends object> {
  store?: { readonly rows: readonly Row[]; readonly version?: number };
  /** In place of a store. */
  rows?: readonly Row[];
  row: (record: Row, index: number) => TemplateResult;
  /**
   * What tells a record from others over a reload. Without it the record object itself does: where a reload brings new
   * objects, the heights of rows are forgotten, and with them the exact place.
   */
  key?: (record: Row) => string | number;
  tap?: (event: ListTap<Row>) => unknown;
  taphold?: (event: ListTap<Row>) => unknown;
  swipe?: (event: ListTap<Row> & { direction: Direction }) => unknown;
  /** With this, a tap selects its record. */
  select?: (record: Row) => unknown;
  deselect?: (record: Row) => unknown;
  seek?: ListSeek<Row>;
  /** Puts the records into groups, in the order in which these first appear. */
  groups?: {
    by: (record: Row) => string | number;
    /** A `button` with `aria-expanded=${group.isOpen}`. */
    head: (group: ListGroup<Row>) => TemplateResult;
    /** Whether groups are open until the user closes them. */
    areOpen?: boolean;
  };
  /** Lets letters typed on a row lead to the record whose name begins with them. */
  name?: (record: Row) => string;
  /** Stands in the place of the rows when there are none. */
  blank?: TemplateResult;
  /** The rows say themselves what they are, such as the options of a listbox around them. */
  role?: 'none';
}
