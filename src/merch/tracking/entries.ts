/** What is entered of an item at a location, and how it is kept in the document of the visit. */
import type { LocationTrackDate, LocationTrackLine } from '../../data/tables/locationTrackings.ts';

/** Goods with one date: on the shelf, or in the storeroom. */
export interface DatedQty {
  ItemQtyDate: string;
  BeforeQty?: number;
  StoreQty?: number;
}

/** Quantities count the smallest unit. What nobody has looked at is null, which is not 0. */
export interface ItemEntry {
  /** Found on the shelf, missing there, and lying in the storeroom of the shop. */
  BeforeQty: number | null;
  ShortageQty: number | null;
  StoreQty: number | null;
  /** Put on the shelf so far. */
  FilledQty: number | null;
  /** To be fetched for it, without which all that is missing is; left out of that where the mark is 0. */
  PickedQty: number | null;
  PickedChecked: 0 | 1;
  /** Of that, put on the shelf with the next filling: all of it, unless it is said. */
  PickedFilledQty: number | null;
  FilledChecked: 0 | 1;

  ItemExpiredQty: number | null;
  ItemNearExpiryQty: number | null;
  ItemNearExpiryPeriod2Qty: number | null;
  ItemNearExpiryPeriod3Qty: number | null;
  ItemDamagedQty: number | null;

  /** The prices seen; null until somebody has looked. */
  LocationTrackItemPrice: number | null;
  ItemPriceAfterPro: number | null;
  ItemPriceTagging: 0 | 1 | null;
  ItemPriceWithPro: 0 | 1 | null;

  /** In which state it was found, where the company wants that in place of a count. */
  ItemQtyBeforeStatusID: number | null;
  IsItemQtyBeforeFillingOutOfStock: 0 | 1;
  IsItemStoreQtyOutOfStock: 0 | 1;
  /** Marked as there (1) or not (2) without being counted. */
  ItemIsAvailable: 0 | 1 | 2;

  /** The quantities by their dates, where the company wants these. */
  trackingItemBeforeQty: readonly DatedQty[];
  trackingItemStoreQty: readonly DatedQty[];
}

export const NOTHING_ENTERED: ItemEntry = {
  BeforeQty: null,
  ShortageQty: null,
  StoreQty: null,
  FilledQty: null,
  PickedQty: null,
  PickedChecked: 1,
  PickedFilledQty: null,
  FilledChecked: 0,
  ItemExpiredQty: null,
  ItemNearExpiryQty: null,
  ItemNearExpiryPeriod2Qty: null,
  ItemNearExpiryPeriod3Qty: null,
  ItemDamagedQty: null,
  LocationTrackItemPrice: null,
  ItemPriceAfterPro: null,
  ItemPriceTagging: null,
  ItemPriceWithPro: null,
  ItemQtyBeforeStatusID: null,
  IsItemQtyBeforeFillingOutOfStock: 0,
  IsItemStoreQtyOutOfStock: 0,
  ItemIsAvailable: 0,
  trackingItemBeforeQty: [],
  trackingItemStoreQty: [],
};
const FIELDS = Object.keys(NOTHING_ENTERED) as (keyof ItemEntry)[];

/** The five that tell how old and how good the goods are, in the order in which they are asked. */
export const EXPIRY_FIELDS = [
  'ItemExpiredQty',
  'ItemNearExpiryQty',
  'ItemNearExpiryPeriod2Qty',
  'ItemNearExpiryPeriod3Qty',
  'ItemDamagedQty',
] as const;
export type ExpiryField = (typeof EXPIRY_FIELDS)[number];
/** Whether somebody has looked at the dates. Damaged goods have nothing to do with them. */
export const hasDates = (item: Pick<ItemEntry, ExpiryField>): boolean =>
  EXPIRY_FIELDS.some((field) => field !== 'ItemDamagedQty' && item[field] !== null);
/** Somebody has looked, and found nothing old or damaged. */
export const isFresh = (item: Pick<ItemEntry, ExpiryField>): boolean =>
  EXPIRY_FIELDS.every((field) => item[field] === 0);

/** Only what differs from what was known before, or from nothing: that is what outlives a killed app. */
export const enteredIn = (entry: ItemEntry, known: ItemEntry = NOTHING_ENTERED): Partial<ItemEntry> =>
  Object.fromEntries(
    FIELDS.filter((field) => {
      const [value, before] = [entry[field], known[field]];
      return Array.isArray(value) ? JSON.stringify(value) !== JSON.stringify(before) : value !== before;
    }).map((field) => [field, entry[field]]),
  );

/** 1 was there, 2 was not, 0 is not known. What was counted says it, or else what was marked. */
export const availabilityOf = ({
  BeforeQty,
  IsItemQtyBeforeFillingOutOfStock: isOut,
  ItemIsAvailable,
}: ItemEntry): 0 | 1 | 2 => {
  if (BeforeQty !== null) return BeforeQty > 0 ? 1 : 2;
  return isOut ? 2 : ItemIsAvailable;
};

/** Columns that have the same names in both. */
const ALIKE = [
  ...EXPIRY_FIELDS,
  'ItemQtyBeforeStatusID',
  'IsItemQtyBeforeFillingOutOfStock',
  'IsItemStoreQtyOutOfStock',
  'LocationTrackItemPrice',
  'ItemPriceAfterPro',
  'ItemPriceTagging',
  'ItemPriceWithPro',
] as const;

/** Its columns in the document. `expected` is the price that it should have there. */
export function toLine(entry: ItemEntry, expected: number | null) {
  const { BeforeQty, FilledQty, LocationTrackItemPrice: price } = entry;
  const isCounted = BeforeQty !== null || FilledQty !== null;
  return {
    ...(Object.fromEntries(ALIKE.map((name) => [name, entry[name]])) as Pick<
      ItemEntry,
      (typeof ALIKE)[number]
    >),
    ItemQtyBeforeFilling: BeforeQty,
    ItemQtyAfterFilling: isCounted ? (BeforeQty ?? 0) + (FilledQty ?? 0) : null,
    ItemQtyShortage: entry.ShortageQty,
    ItemFilledQty: FilledQty,
    ItemStoreQty: entry.StoreQty,
    ItemIsAvailable: availabilityOf(entry),
    ItemPriceMatches: price === null ? null : isExpected(price, expected),
  } satisfies Partial<LocationTrackLine>;
}

/** No price at all is kept as 0. */
export const isExpected = (price: number | null, expected: number | null): 0 | 1 =>
  price !== null && price > 0 && price === expected ? 1 : 0;

/** The values of `LocationTrackFillingTypeID`. */
const DATE_KINDS = { BeforeQty: 1, StoreQty: 2 } as const;

export function fromLine(line: LocationTrackLine, dates: readonly LocationTrackDate[]): ItemEntry {
  const { IsItemQtyBeforeFillingOutOfStock: isOut, ItemIsAvailable, ItemQtyBeforeFilling: BeforeQty } = line;
  const dated = (field: 'BeforeQty' | 'StoreQty') =>
    dates
      .filter(({ LocationTrackFillingTypeID }) => LocationTrackFillingTypeID === DATE_KINDS[field])
      .map(({ ItemQty, ItemQtyDate }) => ({ ItemQtyDate, [field]: ItemQty }));
  return {
    ...NOTHING_ENTERED,
    ...(Object.fromEntries(
      ALIKE.map((name) => [name, line[name] ?? NOTHING_ENTERED[name]]),
    ) as Partial<ItemEntry>),
    BeforeQty,
    ShortageQty: line.ItemQtyShortage,
    FilledQty: line.ItemFilledQty,
    StoreQty: line.ItemStoreQty,
    ItemIsAvailable: BeforeQty === null && !isOut ? ((ItemIsAvailable ?? 0) as 0 | 1 | 2) : 0,
    trackingItemBeforeQty: dated('BeforeQty'),
    trackingItemStoreQty: dated('StoreQty'),
  };
}

export const toDates = ({ trackingItemBeforeQty, trackingItemStoreQty }: ItemEntry) =>
  [...trackingItemBeforeQty, ...trackingItemStoreQty].map(({ BeforeQty, ItemQtyDate, StoreQty }) => ({
    LocationTrackFillingTypeID: BeforeQty === undefined ? DATE_KINDS.StoreQty : DATE_KINDS.BeforeQty,
    ItemQtyDate,
    ItemQty: BeforeQty ?? StoreQty ?? 0,
  }));
