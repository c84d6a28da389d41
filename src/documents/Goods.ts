/**
 * The goods of a stock document: how much there is of each item, and where that lies. It knows no screen. Loads, unloads, requests, counts
 * and checks in shops have this in common:
 *
 *   const goods = new Goods(items, { placesOf: (item) => van.get(item.ItemID) ?? [] });
 *   const juice = goods.line(1015)!;
 *   goods.enter(juice, { ItemQty: 121 });
 *   juice.SelectedItemQty;                               // 0: it lies in several states, and nobody has said in which
 *   goods.enterAt(juice, juice.places[0]!, { ItemQty: 120 });
 *
 * It holds what was entered, and nothing else. All that follows is computed when a line is read, so `goods.kept` is what outlives a killed
 * app. Quantities count the smallest unit; pieces are counted beside the weight of what is sold by weight.
 */
import { sumOf } from '../base/arrays.ts';
import type { Item } from '../data/tables/items.ts';
import { isToldOneByOne, placeKey, type StockPlace, type Tracking, trackingOf } from './places.ts';

export interface Amount {
  ItemQty: number;
  ItemCWQty: number;
}

/** What lies at a place, and what of the document's goods is there. */
export interface GoodsPlace extends StockPlace, Amount {}

export type GoodsItem = Pick<
  Item,
  'ItemID' | 'ItemTypeID' | 'BatchTrackingModeID' | 'IsCWItem' | 'ItemCWNominalQty'
>;

/** An item with what was entered of it. */
export type GoodsLine<Of extends GoodsItem = GoodsItem> = Readonly<Of & Amount> & {
  readonly places: readonly GoodsPlace[];
  /** As much of it as has a place. */
  readonly SelectedItemQty: number;
} & PlaceLists;

/** The places once more, by the names under which keypads look for them. */
type PlaceLists = { readonly [List in `goodsItem${Tracking}`]: readonly GoodsPlace[] };

interface Entered extends Partial<Amount> {
  /** How much lies where, as far as somebody has said, by the keys of the places. */
  at?: Readonly<Record<string, Partial<Amount>>>;
  /** Places that nobody knew of, such as serials that come into the van. */
  found?: readonly StockPlace[];
}
export type KeptGoods = readonly (readonly [ItemID: number, entered: Entered])[];

export interface GoodsConfig<Of> {
  /** Where an item may lie. Without any there is nothing to say of it, but for what is told piece by piece. */
  placesOf: (item: Of) => readonly StockPlace[];
  /** How many pieces a weight is taken for, where that is another number than `piecesOf` answers. */
  pieces?: (item: Of, quantity: number, place?: StockPlace) => number;
  onChange?: () => void;
}

const NOTHING: Entered = {};

export class Goods<Of extends GoodsItem> {
  /** All that can be entered, in the order of the document. */
  readonly lines: readonly GoodsLine<Of>[];
  readonly #byId: ReadonlyMap<number, GoodsLine<Of>>;
  readonly #config: GoodsConfig<Of>;
  readonly #pieces: NonNullable<GoodsConfig<Of>['pieces']>;
  #entered = new Map<GoodsLine<Of>, Entered>();
  /** What was computed since the last change. */
  #places = new Map<GoodsLine<Of>, readonly GoodsPlace[]>();

  /** The rows become its lines: they answer for all fields of a line from then on. */
  constructor(items: readonly Of[], config: GoodsConfig<Of>) {
    this.#config = config;
    this.#pieces = config.pieces ?? piecesOf;
    const prototype = this.#linePrototype();
    this.lines = items.map((item) => Object.setPrototypeOf(item, prototype));
    this.#byId = new Map(this.lines.map((line) => [line.ItemID, line]));
  }

  line(ItemID: number): GoodsLine<Of> | undefined {
    return this.#byId.get(ItemID);
  }

  // What was entered ------------------------------------------------------------------------------------------------

  /** In the order in which they were entered. */
  get entered(): readonly GoodsLine<Of>[] {
    return [...this.#entered.keys()].filter(({ ItemCWQty, ItemQty }) => ItemQty > 0 || ItemCWQty > 0);
  }

  /** Of the whole item. Where it lies has to be said anew, but for pieces that were read one by one. */
  enter(line: GoodsLine<Of>, amount: Partial<Amount>): void {
    const { at, found } = this.#of(line);
    this.#set(line, { ...amount, ...(isToldOneByOne(line) && { at, found }) });
  }

  /**
   * At one place. An item that has all its places follows them; else so much of it is found its place. With `keepsTotal` the quantity of the
   * item is settled, and only its places are asked for.
   */
  enterAt(
    line: GoodsLine<Of>,
    place: StockPlace,
    amount: Partial<Amount>,
    { keepsTotal = false } = {},
  ): void {
    const { found = [], ...before } = this.#of(line);
    const key = placeKey(place);
    const isKnown = line.places.some((one) => placeKey(one) === key);
    // Pieces that were counted stay when the weight is corrected.
    const at = { ...this.#amounts(line), [key]: { ...before.at?.[key], ...amount } };
    const isPlaced = line.SelectedItemQty === line.ItemQty;
    const after = sumOf(Object.values(at), ({ ItemQty = 0 }) => ItemQty);
    const ItemQty = keepsTotal ? line.ItemQty : isPlaced ? after : Math.max(line.ItemQty, after);
    const { ItemCWQty, ...rest } = before;
    this.#set(line, { ...rest, found: isKnown ? found : [...found, place], at, ItemQty });
  }

  /** Takes back a place that was not known before. */
  forgetPlace(line: GoodsLine<Of>, place: StockPlace): void {
    const key = placeKey(place);
    this.enterAt(line, place, { ItemQty: 0 });
    const { at, found = [], ...entered } = this.#of(line);
    const { [key]: _, ...others } = at ?? {};
    this.#set(line, { ...entered, at: others, found: found.filter((one) => placeKey(one) !== key) });
  }

  clear(lines: readonly GoodsLine<Of>[] = this.entered): void {
    for (const line of lines) this.#entered.delete(line);
    this.#changed();
  }

  #isQuiet = false;
  /** Of many changes that belong together the screen is told once. */
  together(change: () => void): void {
    this.#isQuiet = true;
    try {
      change();
    } finally {
      this.#isQuiet = false;
      this.#config.onChange?.();
    }
  }

  // Where it lies ---------------------------------------------------------------------------------------------------

  /** Whether nobody has to say any more where it lies. */
  isPlaced(line: GoodsLine<Of>): boolean {
    const needsPlaces = isToldOneByOne(line) || line.places.length > 0;
    return !needsPlaces || line.SelectedItemQty === line.ItemQty;
  }
  /** The first that still needs places. */
  get firstUnplaced(): GoodsLine<Of> | undefined {
    return this.entered.find((line) => !this.isPlaced(line));
  }

  // Unsaved work ----------------------------------------------------------------------------------------------------

  get kept(): KeptGoods {
    return [...this.#entered].map(([{ ItemID }, entered]) => [ItemID, entered]);
  }
  /** Takes up again what is still offered. */
  restore(kept: KeptGoods): void {
    this.#entered = new Map(
      kept.flatMap(([ItemID, entered]) => {
        const line = this.line(ItemID);
        return line ? [[line, entered] as const] : [];
      }),
    );
    this.#places.clear();
  }

  // Computed --------------------------------------------------------------------------------------------------------

  #of(line: GoodsLine<Of>): Entered {
    return this.#entered.get(line) ?? NOTHING;
  }
  #set(line: GoodsLine<Of>, entered: Entered): void {
    if (!this.#of(line).ItemQty) this.#entered.delete(line);
    this.#entered.set(line, entered);
    this.#changed(line);
  }
  #changed(line?: GoodsLine<Of>): void {
    if (line) this.#places.delete(line);
    else this.#places.clear();
    if (!this.#isQuiet) this.#config.onChange?.();
  }

  #amounts(line: GoodsLine<Of>): Record<string, Partial<Amount>> {
    const { at, ItemCWQty } = this.#of(line);
    if (at) return { ...at };
    return Object.fromEntries(
      line.places.map((place) => [
        placeKey(place),
        { ItemQty: place.ItemQty, ...(ItemCWQty !== undefined && { ItemCWQty: place.ItemCWQty }) },
      ]),
    );
  }

  /** All of it lies at the only place that there is. */
  #placesOf(line: GoodsLine<Of>): readonly GoodsPlace[] {
    const known = this.#places.get(line);
    if (known) return known;
    const entered = this.#of(line);
    const { at, found = [], ItemQty = 0 } = entered;
    const all = [...this.#config.placesOf(line), ...found];
    const places = all.map((place): GoodsPlace => {
      const amount = at?.[placeKey(place)] ?? (all.length === 1 && !at ? entered : NOTHING);
      const quantity = amount === entered ? ItemQty : (amount.ItemQty ?? 0);
      return {
        ...place,
        ItemQty: quantity,
        ItemCWQty: amount.ItemCWQty ?? this.#pieces(line, quantity, place),
      };
    });
    this.#places.set(line, places);
    return places;
  }

  #linePrototype(): object {
    const read = (value: (line: GoodsLine<Of>) => unknown) => ({
      get(this: GoodsLine<Of>) {
        return value(this);
      },
    });
    const lists = (['Status', 'Batch', 'Serial', 'Coupone'] as const).map((tracking) => [
      `goodsItem${tracking}`,
      read((line) => (trackingOf(line) === tracking ? line.places : [])),
    ]);
    return Object.create(Object.prototype, {
      ItemQty: read((line) => this.#of(line).ItemQty ?? 0),
      ItemCWQty: read((line) => {
        const { at, ItemCWQty } = this.#of(line);
        return (
          ItemCWQty ??
          (at && !isToldOneByOne(line)
            ? sumOf(line.places, (place) => place.ItemCWQty)
            : this.#pieces(line, line.ItemQty))
        );
      }),
      SelectedItemQty: read((line) => sumOf(line.places, ({ ItemQty }) => ItemQty)),
      places: read((line) => this.#placesOf(line)),
      ...Object.fromEntries(lists),
    });
  }
}

/** The pieces that a weight usually comes to. */
export const piecesOf = (
  { IsCWItem, ItemCWNominalQty }: Pick<Item, 'IsCWItem' | 'ItemCWNominalQty'>,
  quantity: number,
): number => (IsCWItem && ItemCWNominalQty ? Math.trunc(quantity / ItemCWNominalQty) : 0);

/** A state as one place, whatever batches lie there: for documents to which batches are no matter. */
export function statesOf(places: readonly StockPlace[], noBatch: string): readonly StockPlace[] {
  if (!places.some(({ BatchID }) => BatchID > 0)) return places;
  const states = new Map<number, StockPlace>();
  for (const { BatchNumber, ExpiryDate, ProductionDate, ...place } of places) {
    const { ExistCWQty = 0, ExistQty = 0 } = states.get(place.ItemStatusID) ?? {};
    states.set(place.ItemStatusID, {
      ...place,
      BatchID: 0,
      ItemBatch: noBatch,
      ExistQty: ExistQty + place.ExistQty,
      ExistCWQty: ExistCWQty + place.ExistCWQty,
    });
  }
  return [...states.values()];
}

/** Its keypad then asks for states as well. */
export const inStates = <Of extends GoodsItem>(item: Of): Of => ({ ...item, BatchTrackingModeID: 1 });
/** Nothing is told of it but how much: for documents by which no goods move yet. */
export const asWhole = <Of extends GoodsItem>(item: Of): Of => ({ ...inStates(item), ItemTypeID: 1 });
