/**
 * What a merchandiser finds, misses and fills at the shelves of a shop. It knows no screen:
 *
 *   const tracking = new Tracking(await readShop(tx, CustomerID), { now, rules, keep });
 *   tracking.enter(item, 'BeforeQty', 10); // of 24: 14 are missing
 *   tracking.progress; // 4 percent of what must be looked at
 *
 * What is entered is state, and all else follows from it. `keep` hears of each change: a killed app must not ask for it again.
 */
import { sumOf } from '../../base/arrays.ts';
import { toTolkaString } from '../../base/dates.ts';
import { wholePercent } from '../../core/utils/numbers.ts';
import type { Item } from '../../data/tables/items.ts';
import type { Location, LocationItem, LocationItemStatus } from '../../data/tables/locations.ts';
import { type DisplayCheck, type Duty, dutyOf, nothingChecked } from './displays.ts';
import {
  availabilityOf,
  type DatedQty,
  EXPIRY_FIELDS,
  type ExpiryField,
  enteredIn,
  type ItemEntry,
  isExpected,
  isFresh,
  NOTHING_ENTERED,
} from './entries.ts';
import { type ShopLocation, TrackMode } from './shop.ts';

export interface TrackedItem extends ItemEntry {
  readonly location: TrackedLocation;
  readonly item: Item;
  readonly place: LocationItem;
}

/** 2: left out, also in later visits. 3: left out this time. */
export type SkipMode = 1 | 2 | 3;

/** What is entered of a location itself. */
export interface LocationEntry {
  LocationSkipMode: SkipMode;
  /** How many there are like it. */
  NumberOfLocations: number | null;
  LocationTrackStartTime: string | null;
  LocationTrackEndTime: string | null;
  LocationTrackFillingStartTime: string | null;
  display: DisplayCheck;
}

export interface TrackedLocation extends Omit<ShopLocation, 'items'>, LocationEntry {
  readonly items: readonly TrackedItem[];
}

export interface TrackingRules {
  /** `CheckAllLocationItems` for this customer: with 4, whatever is entered counts. */
  whatCounts: number;
  /** The same for all: 1 wants every item marked, 2 those that must be there. */
  whatIsMarked: number;
  /** Items get a state in place of a count. */
  hasStates: boolean;
}

interface TrackingConfig {
  rules: TrackingRules;
  now: () => Date;
  /** Under a key of its own, with nothing where it is as if nobody had looked. */
  keep?: (key: string, entered: object | undefined) => void;
}

/** What can be typed of an item. */
export type QuantityField = 'BeforeQty' | 'ShortageQty' | 'StoreQty' | ExpiryField;
export type PriceField = 'LocationTrackItemPrice' | 'ItemPriceAfterPro';
export type DateList = 'trackingItemBeforeQty' | 'trackingItemStoreQty';
const QUANTITY_OF = { trackingItemBeforeQty: 'BeforeQty', trackingItemStoreQty: 'StoreQty' } as const;

/** What can be said of a price without typing it. */
export const priceRemarks = {
  MatchPrice: { ItemPriceTagging: 1, ItemPriceWithPro: 0 },
  NotMatchPrice: { ItemPriceTagging: 1, ItemPriceWithPro: 0 },
  NotExistPrice: { ItemPriceTagging: 0, ItemPriceWithPro: 0 },
  PriceWithPro: { ItemPriceTagging: 1, ItemPriceWithPro: 1 },
} as const;
export type PriceRemark = keyof typeof priceRemarks;

const NO_QUANTITY = 3;

export class Tracking {
  readonly locations: readonly TrackedLocation[];
  readonly rules: TrackingRules;
  readonly #config: TrackingConfig;
  readonly #ofItem = new Map<number, TrackedItem[]>();
  /** What the document of the visit had already, and what was changed since. */
  readonly #noted = new Map<TrackedItem, ItemEntry>();
  readonly #changed = new Set<TrackedItem | TrackedLocation>();
  /** Whether quantities are entered date by date. */
  isDated = false;

  constructor(shop: readonly ShopLocation[], config: TrackingConfig) {
    this.#config = config;
    this.rules = config.rules;
    this.locations = shop.map((location) => {
      const items: TrackedItem[] = [];
      const tracked: TrackedLocation = {
        ...location,
        LocationSkipMode: 1,
        NumberOfLocations: null,
        LocationTrackStartTime: null,
        LocationTrackEndTime: null,
        LocationTrackFillingStartTime: null,
        display: nothingChecked(location.rentals),
        items,
      };
      for (const { item, place } of location.items)
        items.push({ ...NOTHING_ENTERED, location: tracked, item, place });
      return tracked;
    });
    for (const item of this.items) {
      const others = this.#ofItem.get(item.item.ItemID);
      if (others) others.push(item);
      else this.#ofItem.set(item.item.ItemID, [item]);
    }
  }

  get items(): TrackedItem[] {
    return this.locations.flatMap(({ items }) => items);
  }

  /** The places of one item all over the shop. */
  placesOf({ item }: Pick<TrackedItem, 'item'>): readonly TrackedItem[] {
    return this.#ofItem.get(item.ItemID) ?? [];
  }

  // What outlives a killed app --------------------------------------------------------------------------------------

  /** Takes up what was kept under these keys. What the company has taken away since is left out. */
  restore(kept: Readonly<Record<string, object>>): void {
    Object.assign(this, kept[DATED]);
    const take = (one: TrackedItem | TrackedLocation, entered: object | undefined) => {
      if (entered) this.#changed.add(Object.assign(one, entered));
    };
    for (const location of this.locations) {
      take(location, kept[String(location.LocationID)]);
      for (const item of location.items) take(item, kept[keyOf(item)]);
    }
  }

  /** Takes up what was confirmed earlier in this visit. */
  takeNoted(entries: ReadonlyMap<TrackedItem, ItemEntry>): void {
    for (const [item, entry] of entries) {
      this.#noted.set(Object.assign(item, entry), entry);
      // A typed quantity would contradict its dates.
      this.isDated ||= entry.trackingItemBeforeQty.length > 0 || entry.trackingItemStoreQty.length > 0;
    }
    // The storeroom was looked at for all places of an item.
    for (const [item, { IsItemStoreQtyOutOfStock, StoreQty, trackingItemStoreQty }] of entries) {
      if (StoreQty === null && !IsItemStoreQtyOutOfStock) continue;
      for (const place of this.placesOf(item))
        Object.assign(place, { IsItemStoreQtyOutOfStock, StoreQty, trackingItemStoreQty });
    }
  }

  notedOf(item: TrackedItem): ItemEntry {
    return this.#noted.get(item) ?? NOTHING_ENTERED;
  }

  /** What differs from the document. That can be something taken back, which has to leave it. */
  isChanged(one: TrackedItem | TrackedLocation): boolean {
    return this.#changed.has(one);
  }

  /** The time, as it is noted. */
  now(): string {
    return toTolkaString(this.#config.now());
  }

  /** Changes an item: whatever changes one comes here, and tells that somebody is at its location. */
  change(item: TrackedItem, entered: Partial<ItemEntry>): void {
    this.#set(item, entered);
    const now = this.now();
    this.changeLocation(item.location, {
      LocationTrackStartTime: item.location.LocationTrackStartTime ?? now,
      LocationTrackEndTime: now,
    });
  }

  /** The storeroom belongs to all places of an item, also where nobody has been yet. */
  #changeStore(item: TrackedItem, entered: Partial<ItemEntry>): void {
    for (const place of this.placesOf(item)) this.#set(place, entered);
    this.change(item, {});
  }

  #set(item: TrackedItem, entered: Partial<ItemEntry>): void {
    this.#changed.add(Object.assign(item, entered));
    const kept = enteredIn(item, this.notedOf(item));
    this.#config.keep?.(keyOf(item), Object.keys(kept).length > 0 ? kept : undefined);
  }

  changeLocation(location: TrackedLocation, entered: Partial<LocationEntry>): void {
    this.#changed.add(Object.assign(location, entered));
    const { LocationTrackEndTime, LocationTrackFillingStartTime, LocationTrackStartTime } = location;
    const { display, LocationSkipMode, NumberOfLocations } = location;
    this.#config.keep?.(String(location.LocationID), {
      LocationTrackEndTime,
      LocationTrackFillingStartTime,
      LocationTrackStartTime,
      display,
      LocationSkipMode,
      NumberOfLocations,
    });
  }

  // Entering --------------------------------------------------------------------------------------------------------

  /** Null where somebody has taken his count back. Of what was found and what is missing, one follows from the other. */
  enter(item: TrackedItem, field: QuantityField, value: number | null): void {
    if (field === 'StoreQty') {
      this.#changeStore(item, { StoreQty: value });
      return;
    }
    const optimal = item.place.ItemDefaultQty;
    const following = optimal ? this.#following(field) : undefined;
    const rest = value === null ? null : Math.max(0, optimal! - value);
    const next: Partial<ItemEntry> = { [field]: value, ...(following && { [following]: rest }) };
    if (next.BeforeQty !== undefined && next.BeforeQty !== 0) next.IsItemQtyBeforeFillingOutOfStock = 0;
    const { ShortageQty = item.ShortageQty } = next;
    // What was to be fetched for another shortage says nothing about this one.
    this.change(item, { ...next, ...(ShortageQty !== item.ShortageQty && NOTHING_PICKED) });
  }

  /** As if nobody had counted it. */
  uncount(item: TrackedItem): void {
    this.change(item, {
      BeforeQty: null,
      ShortageQty: null,
      trackingItemBeforeQty: [],
      ItemQtyBeforeStatusID: null,
      IsItemQtyBeforeFillingOutOfStock: 0,
      ...NOTHING_PICKED,
    });
  }

  #following(field: QuantityField): 'BeforeQty' | 'ShortageQty' | undefined {
    if (field === 'BeforeQty') return 'ShortageQty';
    // What was found is the sum of its dates then.
    return field === 'ShortageQty' && !this.isDated ? 'BeforeQty' : undefined;
  }

  enterPrice(item: TrackedItem, field: PriceField, value: number): void {
    const is =
      field === 'ItemPriceAfterPro' ? { ItemPriceWithPro: 1 as const } : { ItemPriceTagging: 1 as const };
    this.change(item, { [field]: value, ...is });
  }

  /** The same once more takes it back. */
  remarkOnPrice(item: TrackedItem, remark: PriceRemark): void {
    const expected = item.place.ItemPrice;
    if (remark === 'MatchPrice' && expected === null) return;
    const price = remark === 'MatchPrice' ? expected : 0;
    const isSet = this.priceRemarkOf(item) === remark;
    this.change(
      item,
      isSet
        ? { LocationTrackItemPrice: null, ItemPriceTagging: null, ItemPriceWithPro: null }
        : { ...priceRemarks[remark], LocationTrackItemPrice: price },
    );
  }

  /** What was said of its price, or follows from the one that was typed. */
  priceRemarkOf({ ItemPriceTagging, ItemPriceWithPro, LocationTrackItemPrice: price, place }: TrackedItem) {
    if (ItemPriceTagging === null) return undefined;
    if (ItemPriceTagging === 0) return 'NotExistPrice';
    if (ItemPriceWithPro === 1) return 'PriceWithPro';
    return isExpected(price, place.ItemPrice) ? 'MatchPrice' : 'NotMatchPrice';
  }

  /** Looked at, and nothing old or damaged was found. Once more takes it back. */
  toggleFresh(item: TrackedItem): void {
    const value = isFresh(item) ? null : 0;
    this.change(item, Object.fromEntries(EXPIRY_FIELDS.map((field) => [field, value])));
  }

  /** An empty place is a count of nothing: all that belongs there is missing. Once more takes it back. */
  toggleOutOfStock(item: TrackedItem): void {
    const isOut = item.IsItemQtyBeforeFillingOutOfStock === 0;
    if (isOut) this.change(item, { trackingItemBeforeQty: [] });
    if (isOut || item.BeforeQty === 0) this.enter(item, 'BeforeQty', isOut ? 0 : null);
    this.change(item, { IsItemQtyBeforeFillingOutOfStock: isOut ? 1 : 0 });
  }

  /** The storeroom has none of it either. */
  toggleStoreOutOfStock(item: TrackedItem): void {
    this.#changeStore(item, { IsItemStoreQtyOutOfStock: item.IsItemStoreQtyOutOfStock ? 0 : 1 });
  }

  /** The state in which it was found. True where the company wants a quantity with it. */
  setStatus(item: TrackedItem, status: LocationItemStatus): boolean {
    const { LocationItemStatusDefaultQty, LocationItemStatusID, MustEnterQty } = status;
    const before = item.ItemQtyBeforeStatusID === LocationItemStatusID ? item.BeforeQty : null;
    this.change(item, { ItemQtyBeforeStatusID: LocationItemStatusID, ItemIsAvailable: 0 });
    this.enter(item, 'BeforeQty', before ?? LocationItemStatusDefaultQty);
    return MustEnterQty !== NO_QUANTITY;
  }

  // Quantities by dates ---------------------------------------------------------------------------------------------

  /** False where the item has this day already. */
  addDate(item: TrackedItem, list: DateList, ItemQtyDate: string): boolean {
    if (item[list].some((one) => one.ItemQtyDate === ItemQtyDate)) return false;
    this.#setDates(item, list, [...item[list], { ItemQtyDate, [QUANTITY_OF[list]]: 0 }]);
    return true;
  }

  /** Without a quantity the day goes. */
  setDate(item: TrackedItem, list: DateList, index: number, quantity: number | undefined): void {
    const field = QUANTITY_OF[list];
    const dates = item[list].map((one, at) => (at === index ? { ...one, [field]: quantity ?? 0 } : one));
    this.#setDates(item, list, quantity === undefined ? dates.toSpliced(index, 1) : dates);
    this.enter(
      item,
      field,
      sumOf(item[list], (one) => one[field] ?? 0),
    );
  }

  #setDates(item: TrackedItem, list: DateList, dates: readonly DatedQty[]): void {
    if (list === 'trackingItemStoreQty') this.#changeStore(item, { [list]: dates });
    else this.change(item, { [list]: dates });
  }

  /** Begins to count by dates, or stops. What was typed goes with the one, what was dated with the other: they would contradict each other. */
  setDated(isDated: boolean): void {
    this.isDated = isDated;
    this.#config.keep?.(DATED, { isDated });
    for (const item of this.items) {
      if (isDated && item.BeforeQty !== null) this.enter(item, 'BeforeQty', null);
      if (isDated && item.StoreQty !== null) this.#set(item, { StoreQty: null });
      if (!isDated && (item.trackingItemBeforeQty.length > 0 || item.trackingItemStoreQty.length > 0))
        this.#set(item, { trackingItemBeforeQty: [], trackingItemStoreQty: [] });
    }
  }

  // What follows from it --------------------------------------------------------------------------------------------

  isDone(item: TrackedItem): boolean {
    if (this.rules.hasStates) return item.ItemQtyBeforeStatusID !== null;
    // Where the company expects no quantity, nothing can be said to be missing.
    if (isCounted(item)) return true;
    return (
      this.rules.whatCounts === WHATEVER &&
      isLookedAt(item, ['ItemExpiredQty', 'ItemNearExpiryQty', 'ItemDamagedQty'])
    );
  }

  /** In whole percent. */
  progressOf({ items }: TrackedLocation): number {
    return wholePercent(items.filter((item) => this.isDone(item)).length, items.length);
  }

  /** Of what must be looked at. Where somebody has begun with another location, that counts whole. */
  get progress(): number {
    const counted = this.locations.filter(
      ({ items, LocationTrackModeID }) =>
        LocationTrackModeID === TrackMode.must || items.some((item) => this.isDone(item)),
    );
    const items = counted.flatMap((location) => location.items);
    return wholePercent(items.filter((item) => this.isDone(item)).length, items.length);
  }

  /** What has to be there, until it was looked at; nothing for the others. */
  itemDuty(item: TrackedItem): Duty | undefined {
    if (!mustExist(item)) return undefined;
    const { whatCounts } = this.rules;
    const isChecked =
      whatCounts === WHATEVER
        ? isLookedAt(item, EXPIRY_FIELDS) || item.ShortageQty !== null || item.ItemPriceTagging !== null
        : whatCounts < WHATEVER && isCounted(item);
    return dutyOf(true, isChecked);
  }

  /** Nobody has counted them, nor said whether they are there, which the company wants to know. */
  get unmarked(): TrackedItem[] {
    const { whatIsMarked } = this.rules;
    return this.items.filter(
      (item) =>
        item.location.LocationSkipMode === 1 &&
        availabilityOf(item) === 0 &&
        (whatIsMarked === ALL || (whatIsMarked === NEEDED && mustExist(item))),
    );
  }
}

const NOTHING_PICKED = { PickedQty: null, PickedFilledQty: null, FilledChecked: 0 } as const;

/** The key under which is kept whether quantities are dated. */
const DATED = 'dated';
/** Values of `CheckAllLocationItems`. */
const ALL = 1;
const NEEDED = 2;
const WHATEVER = 4;

/** Who says that it is out of stock has looked as well. */
const isCounted = ({ BeforeQty, IsItemQtyBeforeFillingOutOfStock, ShortageQty }: ItemEntry): boolean =>
  BeforeQty !== null || ShortageQty !== null || IsItemQtyBeforeFillingOutOfStock === 1;

const isLookedAt = (item: TrackedItem, expiry: readonly ExpiryField[]): boolean =>
  item.BeforeQty !== null ||
  item.LocationTrackItemPrice !== null ||
  item.IsItemQtyBeforeFillingOutOfStock === 1 ||
  expiry.some((field) => item[field] !== null);

/** Unless it says so itself, an item has to be where everything has to be. */
export const mustExist = ({ location, place }: { location: Location; place: LocationItem }): boolean =>
  (place.ItemMustExist ?? location.ItemMustExist) === 1;

const keyOf = ({ item, location }: TrackedItem): string => `${location.LocationID}_${item.ItemID}`;
