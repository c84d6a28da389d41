/**
 * A count of the van's goods. It knows no screen: it holds what was found at each place, how much of that is unloaded, and so that somebody has
 * looked there. All else is computed from this, for the state of goods that is looked at:
 *
 *   const count = new Count(items, { placesOf: (item) => statesOf(van.get(item.ItemID) ?? [], ''), unloads: () => false });
 *   const juice = count.line(1033)!;
 *   count.enterAt(juice, juice.places[0]!, { ItemQty: 118 });
 *   juice.MinusQty;    // -2
 *   count.look(2);     // at damaged goods
 *   juice.IsChecked;   // 0: nobody has counted them yet
 *
 * Quantities count the smallest unit; pieces (`…CWQty`) are counted beside the weight of what is sold by weight.
 */
import { sumOf } from '../../base/arrays.ts';
import { SOUND } from '../../data/tables/stock.ts';
import { isToldOneByOne, placeKey, type StockPlace } from '../../documents/places.ts';
import type { StockItem } from '../document/queries.ts';

/** What can be said of goods at a place. */
export interface Found {
  ItemQty: number;
  StockItemCWQty: number;
  UnloadQty: number;
  UnloadItemCWQty: number;
}
export type CountField = keyof Found;

/** A place of the van, with what was found there. Where nobody has looked nothing is missing. */
export interface CountedPlace extends StockPlace, Found {
  IsChecked: 0 | 1;
  /** How much there is too much, and how much is missing, which is below 0. */
  ExtraQty: number;
  ExtraCWQty: number;
  MinusQty: number;
  MinusCWQty: number;
  /** What has to be paid for: the weight that is missing; where only pieces are, what they usually weigh. */
  ShortQty: number;
}

const FIGURES = [
  'ItemQty',
  'StockItemCWQty',
  'UnloadQty',
  'UnloadItemCWQty',
  'ExistQty',
  'ExistCWQty',
  'ExtraQty',
  'ExtraCWQty',
  'MinusQty',
  'MinusCWQty',
  'ShortQty',
] satisfies (keyof CountedPlace)[];
type Figures = Readonly<Record<(typeof FIGURES)[number], number>>;

/** As keypads show a place. Where nobody has looked there is no quantity, so that nothing can be typed as well. */
type Entry = Omit<CountedPlace, 'ItemQty' | 'StockItemCWQty'> & {
  ItemQty: number | null;
  StockItemCWQty: number | null;
};

/** A line in one state of its goods, or in all. */
interface View {
  state: number | undefined;
  places: readonly CountedPlace[];
  entries: readonly Entry[];
  figures: Figures;
}

/** What was said, by the keys of the places. */
type FoundAt = Readonly<Record<string, Partial<Found>>>;

/** With what the van held then: when that has changed, the item has to be counted again. */
export type KeptCount = readonly (readonly [ItemID: number, held: string, found: FoundAt])[];

export interface CountConfig {
  placesOf: (item: StockItem) => readonly StockPlace[];
  /** What is found there is unloaded, unless somebody says otherwise. */
  unloads: (place: StockPlace) => boolean;
  onChange?: () => void;
}

const UNSEEN = { ItemQty: null, StockItemCWQty: null };

/** A line has all that is known of its item. */
const ItemFields = class {
  constructor(item: StockItem) {
    Object.assign(this, item);
  }
} as new (
  item: StockItem,
) => StockItem;

export class CountLine extends ItemFields {
  readonly #count: Count;
  readonly #there: readonly StockPlace[];
  #found: FoundAt = {};
  #held: string | undefined;
  /** Computed when they are read first, after a change of this line or another look. */
  #all: readonly CountedPlace[] | undefined;
  #seen: View | undefined;

  constructor(item: StockItem, count: Count, there: readonly StockPlace[]) {
    super(item);
    this.#count = count;
    this.#there = there;
  }

  get found(): FoundAt {
    return this.#found;
  }
  set found(found: FoundAt) {
    this.#found = found;
    this.#all = undefined;
    this.#seen = undefined;
  }

  /** Somebody has looked at it, in whatever state. */
  get isTouched(): boolean {
    return Object.keys(this.#found).length > 0;
  }

  /** What the van should hold of it, as a text that tells whether it is still the same. */
  get held(): string {
    this.#held ??= this.#there
      .filter(({ ExistCWQty, ExistQty }) => ExistQty !== 0 || ExistCWQty !== 0)
      .map((place) => [placeKey(place), place.ExistQty, place.ExistCWQty].join())
      .sort()
      .join(' ');
    return this.#held;
  }

  /** In all states. */
  get allPlaces(): readonly CountedPlace[] {
    if (this.#all) return this.#all;
    const told = this.#there.filter((place) => this.#found[placeKey(place)]);
    const states = new Set(told.map(({ ItemStatusID }) => ItemStatusID));
    this.#all = this.#there.map((place) => this.#counted(place, states));
    return this.#all;
  }

  /** Whoever has looked for one piece of an item has seen which others are missing in that state. */
  #counted(place: StockPlace, states: ReadonlySet<number>): CountedPlace {
    const told = this.#found[placeKey(place)];
    const isSeen = told !== undefined || (isToldOneByOne(this) && states.has(place.ItemStatusID));
    const { ItemQty = 0 } = told ?? {};
    const off = isSeen ? ItemQty - place.ExistQty : 0;
    // Whoever has said that there is no piece, and then finds a weight, has found some after all.
    const StockItemCWQty = this.IsCWItem ? told?.StockItemCWQty || this.#piecesFound(place, ItemQty) : 0;
    const piecesOff = isSeen && this.IsCWItem ? StockItemCWQty - place.ExistCWQty : 0;
    const UnloadQty = told?.UnloadQty ?? (this.#count.config.unloads(place) ? ItemQty : 0);
    const unloadedPieces =
      UnloadQty === ItemQty ? StockItemCWQty : Math.min(StockItemCWQty, piecesIn(this, UnloadQty));
    const lackingPieces = Math.max(0, -piecesOff) * (this.ItemCWNominalQty ?? 0);
    return {
      ...place,
      IsChecked: isSeen ? 1 : 0,
      ItemQty,
      StockItemCWQty,
      UnloadQty,
      UnloadItemCWQty: this.IsCWItem ? told?.UnloadItemCWQty || unloadedPieces : 0,
      ExtraQty: Math.max(0, off),
      MinusQty: Math.min(0, off),
      ExtraCWQty: Math.max(0, piecesOff),
      MinusCWQty: Math.min(0, piecesOff),
      ShortQty: off < 0 ? -off : Math.round(lackingPieces),
    };
  }

  /** Pieces that nobody has counted lack only where weight is missing. */
  #piecesFound({ ExistCWQty, ExistQty }: StockPlace, weight: number): number {
    if (weight === ExistQty) return ExistCWQty;
    const pieces = piecesIn(this, weight);
    return weight < ExistQty ? Math.min(ExistCWQty, pieces) : Math.max(ExistCWQty, pieces);
  }

  // In the state that is looked at ------------------------------------------------------------------------------------

  get #view(): View {
    const { state } = this.#count;
    if (this.#seen && this.#seen.state === state) return this.#seen;
    const places = this.allPlaces.filter((place) => state === undefined || place.ItemStatusID === state);
    // What the books lack in one state is in the van all the same in another.
    const held = places.map((place) => ({
      ...place,
      ExistQty: Math.max(0, place.ExistQty),
      ExistCWQty: Math.max(0, place.ExistCWQty),
    }));
    const sums = FIGURES.map((name) => [name, sumOf(held, (place) => place[name])]);
    const entries = places.map((place) => (place.IsChecked ? place : { ...place, ...UNSEEN }));
    this.#seen = { state, places, entries, figures: Object.fromEntries(sums) };
    return this.#seen;
  }
  get places(): readonly CountedPlace[] {
    return this.#view.places;
  }
  get figures(): Figures {
    return this.#view.figures;
  }
  get IsChecked(): 0 | 1 {
    return this.places.some((place) => place.IsChecked === 1) ? 1 : 0;
  }
  /** Nothing as long as nobody has looked. */
  get ItemQty(): number | null {
    return this.IsChecked ? this.figures.ItemQty : null;
  }
  get StockItemCWQty(): number | null {
    return this.IsChecked ? this.figures.StockItemCWQty : null;
  }
  get UnloadQty(): number {
    return this.figures.UnloadQty;
  }
  get UnloadItemCWQty(): number {
    return this.figures.UnloadItemCWQty;
  }
  get MinusQty(): number {
    return this.figures.MinusQty;
  }
  get ExtraQty(): number {
    return this.figures.ExtraQty;
  }
  get StatusVanQty(): number {
    return this.figures.ExistQty;
  }

  /** What the keys, the scans and the quantity of the whole item are about: the state that is looked at, else sound goods. */
  get mainPlace(): CountedPlace | undefined {
    return this.places.find(({ ItemStatusID }) => ItemStatusID === SOUND) ?? this.places[0];
  }
  /** Its goods lie in several states, so that a quantity alone says too little. */
  get isMixed(): boolean {
    return this.places.filter(({ ExistQty, IsChecked }) => ExistQty > 0 || IsChecked === 1).length > 1;
  }

  // As keypads look for them
  get countItemStatus(): readonly Entry[] {
    return isToldOneByOne(this) ? [] : this.#view.entries;
  }
  get countItemSerial(): readonly Entry[] {
    return isToldOneByOne(this) ? this.#view.entries : [];
  }
  get countItemCoupone(): readonly Entry[] {
    return this.countItemSerial;
  }
}

export class Count {
  readonly config: CountConfig;
  readonly lines: readonly CountLine[];
  readonly #byId: ReadonlyMap<number, CountLine>;
  #state: number | undefined;

  constructor(items: readonly StockItem[], config: CountConfig) {
    this.config = config;
    this.lines = items.map((item) => new CountLine(item, this, config.placesOf(item)));
    this.#byId = new Map(this.lines.map((line) => [line.ItemID, line]));
  }

  line(ItemID: number): CountLine | undefined {
    return this.#byId.get(ItemID);
  }

  /** The state of goods that is looked at; nothing for all of them. */
  get state(): number | undefined {
    return this.#state;
  }
  look(state?: number): void {
    this.#state = state;
  }

  #isQuiet = false;
  /** Of many changes that belong together the screen is told once. */
  together(change: () => void): void {
    this.#isQuiet = true;
    try {
      change();
    } finally {
      this.#isQuiet = false;
      this.config.onChange?.();
    }
  }
  #changed(): void {
    if (!this.#isQuiet) this.config.onChange?.();
  }

  // What was found --------------------------------------------------------------------------------------------------

  /** Who says anything of a place has looked there. How much is unloaded follows a new count, where it does that by itself. */
  enterAt(line: CountLine, place: StockPlace, found: Partial<Found>): void {
    const key = placeKey(place);
    const before = line.found[key] ?? {};
    const { UnloadItemCWQty, UnloadQty, ...counted } = before;
    const isFilled = ('ItemQty' in found || 'StockItemCWQty' in found) && this.config.unloads(place);
    line.found = { ...line.found, [key]: { ...(isFilled ? counted : before), ...found } };
    this.#changed();
  }

  /** Nobody has looked, after all: at this place, or anywhere in the state that is looked at. */
  forget(line: CountLine, place?: StockPlace): void {
    const gone = new Set((place ? [place] : line.places).map(placeKey));
    line.found = Object.fromEntries(Object.entries(line.found).filter(([key]) => !gone.has(key)));
    this.#changed();
  }

  clear(): void {
    for (const line of this.entered) line.found = {};
    this.#state = undefined;
    this.#changed();
  }

  /** Items at which somebody has looked, in whatever state. */
  get entered(): readonly CountLine[] {
    return this.lines.filter(({ isTouched }) => isTouched);
  }

  // What it comes to ------------------------------------------------------------------------------------------------

  /** How far it has come, in items: of those that the van should hold in this state, and of what was found beside them. */
  get progress(): { all: number; left: number; found: number; missing: number; over: number } {
    const progress = { all: 0, left: 0, found: 0, missing: 0, over: 0 };
    for (const line of this.lines) {
      if (line.figures.ItemQty > 0) progress.found++;
      if (line.StatusVanQty > 0) {
        progress.all++;
        if (line.IsChecked === 0) progress.left++;
      }
      if (line.figures.ShortQty > 0) progress.missing++;
      if (line.ExtraQty > 0) progress.over++;
    }
    return progress;
  }

  // Unsaved work ----------------------------------------------------------------------------------------------------

  get kept(): KeptCount {
    return this.entered.map((line) => [line.ItemID, line.held, line.found]);
  }
  /** Takes it up again. Answers how many items have to be counted anew, since the van holds something else by now. */
  restore(kept: KeptCount): number {
    let gone = 0;
    for (const [ItemID, held, found] of kept) {
      const line = this.line(ItemID);
      if (line && line.held === held) line.found = found;
      else gone++;
    }
    return gone;
  }
}

/** The pieces that a weight usually comes to. Whatever weighs something is one at least. */
export const piecesIn = (
  { ItemCWNominalQty }: Pick<StockItem, 'ItemCWNominalQty'>,
  weight: number,
): number => (weight === 0 ? 0 : Math.max(1, ItemCWNominalQty ? Math.round(weight / ItemCWNominalQty) : 0));
