/**
 * A load or unload that a warehouse has prepared, with what the salesman has found of it. It knows no screen.
 *
 * Most companies want him to count each item: what he finds must be what was prepared, or the order goes back as a whole. Others let him take
 * what is there, and reject the rest: state by state, and piece by piece of what has numbers.
 */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { ItemType } from '../../data/tables/items.ts';
import { PreparedKind, type PreparedLoad } from '../../data/tables/preparedLoads.ts';
import { isToldOneByOne, placeKey, type StockPlace, trackingOf } from '../../documents/places.ts';
import type { StockItem } from '../document/queries.ts';

/** What was prepared in one state or batch, or a piece with its number. */
export interface PreparedPlace extends StockPlace {
  ItemID: number;
  StockIOItemQty: number;
  PASItemQty: number;
  PASItemCWQty: number;
}

type StateEntry = PreparedPlace & { CountedQty: number | null; IsChecked: 0 | 1 };

/** As a text that tells whether it is still the same: the warehouse may have changed it. */
export const preparedText = (places: readonly PreparedPlace[]): string =>
  places
    .map((place) => [place.ItemID, placeKey(place), place.PASItemQty, place.PASItemCWQty].join())
    .sort()
    .join(' ');

/** What somebody has said of an item: how much there is, or how much of each place is taken. */
export interface Counted {
  quantity?: number | undefined;
  at?: Readonly<Record<string, number>>;
}

/** The values of `SalesOwnerConfirmationMode` with which he takes what is there. */
const TAKES_WHAT_IS_THERE = [6, 7];

export const takesWhatIsThere = ({ tolka }: App): boolean =>
  TAKES_WHAT_IS_THERE.includes(tolka.getSetting('SalesOwnerConfirmationMode', 0));

export const mayReject = (
  app: App,
  { StockIOStatusID, StockIOType }: Pick<PreparedLoad, 'StockIOStatusID' | 'StockIOType'>,
): boolean => takesWhatIsThere(app) && StockIOType === PreparedKind.load && StockIOStatusID === 'R';

/** 1 for a piece that he takes, 2 for one that he rejects. */
const SERIAL_STATUS: Readonly<Record<number, number>> = { 1: 1, 0: 2 };

/** A line has all that is known of its item. */
const ItemFields = class {
  constructor(item: StockItem) {
    Object.assign(this, item);
  }
} as new (
  item: StockItem,
) => StockItem;

export class PreparedLine extends ItemFields {
  readonly all: readonly PreparedPlace[];
  readonly #mayReject: boolean;
  counted: Counted = {};
  #start = this.counted;

  constructor(item: StockItem, places: readonly PreparedPlace[], mayReject: boolean) {
    super(item);
    this.all = places;
    this.#mayReject = mayReject;
  }

  /** What the warehouse has prepared. */
  get PASItemQty(): number {
    return sumOf(this.all, ({ PASItemQty }) => PASItemQty);
  }
  get isTouched(): boolean {
    return this.counted.quantity !== undefined || this.counted.at !== undefined;
  }
  /** Somebody has worked on it since the order was opened. */
  get isChanged(): boolean {
    return this.counted !== this.#start;
  }

  /** What he has found: typed, or told place by place. Of pieces with numbers those count that he has decided about. */
  get ItemQty(): number {
    const { at, quantity } = this.counted;
    if (quantity !== undefined) return quantity;
    if (!at) return 0;
    return this.isDecidedOneByOne ? Object.keys(at).length : sumOf(Object.values(at), (taken) => taken);
  }

  /** What a keypad begins with: as long as he has said nothing, not even that there is none. */
  get CountedQty(): number | null {
    return this.isTouched ? this.ItemQty : null;
  }

  /** He says of each piece whether he takes it. */
  get isDecidedOneByOne(): boolean {
    return this.#mayReject && isToldOneByOne(this);
  }
  /** What is in batches comes as it was prepared, or not at all. */
  get isDecidedByPlace(): boolean {
    return this.isDecidedOneByOne || (this.#mayReject && trackingOf(this) === 'Status');
  }

  takenAt(place: PreparedPlace): number | undefined {
    return this.counted.at?.[placeKey(place)];
  }
  get #areAllDecided(): boolean {
    return this.isDecidedByPlace && this.all.every((place) => this.takenAt(place) !== undefined);
  }

  get #isRejected(): boolean {
    return this.#mayReject && this.ItemTypeID === ItemType.plain && this.counted.quantity === 0;
  }

  /** Nothing about it is open. */
  get isDone(): boolean {
    if (this.#areAllDecided || this.#isRejected) return true;
    return !this.isDecidedOneByOne && this.isTouched && this.ItemQty === this.PASItemQty;
  }

  /** What comes into the van, or leaves it, with each place. What was counted as a whole is as it was prepared. */
  get taken(): readonly (PreparedPlace & { OwnerItemQty: number })[] {
    const takenOf = (place: PreparedPlace) => (this.#areAllDecided ? this.takenAt(place)! : place.PASItemQty);
    return this.all.map((place) => ({ ...place, OwnerItemQty: this.#isRejected ? 0 : takenOf(place) }));
  }
  /** What he answers for. */
  get takenQty(): number {
    return this.isDecidedByPlace && this.counted.at
      ? sumOf(Object.values(this.counted.at), (taken) => taken)
      : this.ItemQty;
  }

  /** He says of each of several states how much he takes. */
  get isDecidedByState(): boolean {
    return this.isDecidedByPlace && !this.isDecidedOneByOne && this.all.length > 1;
  }

  /** As keypads look for them: the same entries until he says something else. */
  get autoloadItemStatus(): readonly StateEntry[] {
    if (!this.isDecidedByState) return [];
    if (this.#states.of !== this.counted) {
      const entries = this.all.map((place): StateEntry => {
        const CountedQty = this.takenAt(place) ?? null;
        return { ...place, CountedQty, IsChecked: CountedQty === null ? 0 : 1 };
      });
      this.#states = { of: this.counted, entries };
    }
    return this.#states.entries;
  }
  #states: { of?: Counted; entries: readonly StateEntry[] } = { entries: [] };

  get pieces(): readonly (PreparedPlace & { SerialStatus: number })[] {
    return this.all.map((place) => ({
      ...place,
      SerialStatus: SERIAL_STATUS[this.takenAt(place) ?? -1] ?? 0,
    }));
  }

  // What he says ----------------------------------------------------------------------------------------------------

  /** The company takes it for granted that all of it is there. */
  expect(): void {
    this.counted = { quantity: this.PASItemQty };
    this.#start = this.counted;
  }
  /** Where all of it was prepared in one state, the rest of it is rejected. */
  count(quantity: number): void {
    const [only, ...others] = this.all;
    if (this.isDecidedByPlace && only && others.length === 0) this.decide(only, quantity);
    else this.counted = { quantity };
  }
  decide(place: PreparedPlace, taken: number): void {
    this.counted = { at: { ...this.counted.at, [placeKey(place)]: taken } };
  }
  startAgain(): void {
    this.counted = {};
  }
}
