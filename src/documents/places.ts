/**
 * Where the goods of a line come from or go to: a state of the van's stock, a batch, a serial or a booklet of coupons. One list
 * of places serves them all. How much is taken of each is only kept where somebody has to choose. Otherwise it follows from the
 * quantity: all of it from the only place, or from the batches in the order in which they expire.
 */
import { grouped, sumOf } from '../base/arrays.ts';
import { type InLanguages, namesFrom } from '../base/names.ts';
import { spread } from '../base/spread.ts';
import type { ItemBatch, ItemStatus, NamedState } from '../data/tables/stock.ts';

export interface StockPlace
  extends NamedState,
    Partial<Pick<ItemBatch, 'BatchNumber' | 'ExpiryDate' | 'ProductionDate'>> {
  /** 1: nothing comes back in this state without a supervisor. */
  ItemStatusMustUseAC?: 0 | 1;
  /** 3: what comes back in this state tells when it was made. */
  ReturnDateEntryModeID?: number | null;
  /** The serial, or the batch by its text. */
  ItemBatch: string;
  /** The last leaf of a booklet. */
  ItemBatchTo?: string | null;
  /** 0 for what is not in batches. */
  BatchID: number;
  /** How much lies there. */
  ExistQty: number;
  ExistCWQty: number;
  /** Of a batch that comes back from an invoice: what was sold of it there, and given. */
  sold?: Taken;
  /** Nobody is asked: what is not taken of another place is taken of this one, whether it is there or not. */
  isUsual?: true;
}

/** Goods of a state that are in no batch. Of the state its number is enough: sound goods need no name. */
export const placeIn = (
  state: Pick<ItemStatus, 'ItemStatusID'> & Partial<InLanguages<'ItemStatusDesc'>>,
  there: Partial<Pick<StockPlace, 'ItemBatch' | 'ExistQty' | 'ExistCWQty'>> = {},
): StockPlace => ({
  ItemStatusID: state.ItemStatusID,
  ...namesFrom(state, 'ItemStatusDesc'),
  ItemBatch: '',
  BatchID: 0,
  ExistQty: 0,
  ExistCWQty: 0,
  ...there,
});

export const byItem = <Row extends { ItemID: number }>(rows: readonly Row[]): Map<number, Row[]> =>
  grouped(rows, ({ ItemID }) => ItemID);

/** The quantities that are taken of places. */
export interface Taken {
  ItemQty: number;
  BonusQty: number;
  ProQty: number;
}

export type Use = keyof Taken;

/** What is sold by weight is counted as well. */
export interface Pieces {
  ItemCWQty: number;
  ItemBonusCWQty: number;
  ItemProCWQty: number;
}

/** A place with what is taken of it. */
export interface PlacedQuantities extends StockPlace, Taken, Pieces {
  TotalQty: number;
  TotalCWQty: number;
  /** Of a batch that promotions have promised: so much comes from it, and no more. */
  promised?: number | undefined;
  /** Somebody has chosen it, or left it out. */
  isChanged: boolean;
}

/** What somebody has said of a place: how much is taken of it, and when the goods there were made. */
export type Chosen = Taken & Pieces & { ProductionDate: string };
/** By the key of the place. */
export type Choice = Readonly<Record<string, Partial<Chosen>>>;

/** How items are told apart, by the names that keypads have for it. */
export type Tracking = 'Status' | 'Batch' | 'Serial' | 'Coupone';

const TRACKING: Readonly<Record<number, Tracking>> = { 6: 'Serial', 8: 'Coupone' };
/** Told apart by their states alone. */
const NO_BATCHES = 1;

export const trackingOf = (item: { ItemTypeID: number; BatchTrackingModeID: number }): Tracking =>
  TRACKING[item.ItemTypeID] ?? (item.BatchTrackingModeID === NO_BATCHES ? 'Status' : 'Batch');

export const placeKey = ({ ItemStatusID, BatchID, ItemBatch }: StockPlace): string =>
  `${ItemStatusID}/${BatchID}/${ItemBatch}`;

/**
 * How much of a quantity is taken with this place. A batch that comes back has a place for each state, but comes back only once: all of
 * them count together.
 */
export function takenWith(
  comesBack: boolean,
  places: readonly PlacedQuantities[],
  place: PlacedQuantities,
  use: Use | 'TotalQty',
): number {
  if (!comesBack || place.BatchID === 0) return place[use];
  return sumOf(
    places.filter(({ BatchID }) => BatchID === place.BatchID),
    (one) => one[use],
  );
}

/** Each piece has its number. */
export const isToldOneByOne = (item: { ItemTypeID: number }): boolean => item.ItemTypeID in TRACKING;

/** Above this mode of batches the app chooses. */
const CHOSEN_BATCHES = 2;

/**
 * Whether somebody has to choose. Serials are always told one by one. What comes back is what it is: no rule knows its state or
 * batch.
 */
export const isChosen = (
  comesBack: boolean,
  places: readonly StockPlace[],
  item: { BatchTrackingModeID: number; ItemTypeID: number },
): boolean =>
  trackingOf(item) === 'Serial' ||
  (comesBack && isToldOneByOne(item)) ||
  (places.length > 1 && (comesBack || item.BatchTrackingModeID <= CHOSEN_BATCHES));

export const USES = ['ItemQty', 'BonusQty', 'ProQty'] as const satisfies Use[];
const NOTHING: Taken = { ItemQty: 0, BonusQty: 0, ProQty: 0 };

/** The weight with which pieces are taken. */
const weights: Readonly<Record<string, Use>> = {
  ItemCWQty: 'ItemQty',
  ItemBonusCWQty: 'BonusQty',
  ItemProCWQty: 'ProQty',
} satisfies Record<keyof Pieces, Use>;

/** The choice without the quantities that are entered anew. Pieces go with their weight. */
export function withoutUses(choice: Choice | undefined, entries: object): Choice | undefined {
  const isLeft = ([name]: [string, unknown]) => !(name in entries) && !((weights[name] ?? '') in entries);
  return (
    choice &&
    Object.fromEntries(
      Object.entries(choice).map(([key, taken]) => [
        key,
        Object.fromEntries(Object.entries(taken).filter(isLeft)),
      ]),
    )
  );
}

/**
 * What is taken of each place of an item: as somebody has chosen, else in order. Promotions may have promised goods of certain
 * batches, which come from there.
 */
export function placesOf(
  places: readonly StockPlace[],
  wanted: Readonly<Taken & Pieces>,
  choice: Choice | undefined,
  promised: ReadonlyMap<number, number> = new Map(),
): PlacedQuantities[] {
  const ofBatches = takeBatches(places, promised);
  const taken = choice
    ? takeRest(
        places,
        wanted,
        places.map((place, index) => ({ ...NOTHING, ProQty: ofBatches[index]!, ...choice[placeKey(place)] })),
      )
    : takeInOrder(places, wanted, ofBatches);
  const pieces = countPieces(places, taken, wanted);
  return places.map((place, index) => ({
    ...placed(place, taken[index]!, pieces[index]!),
    promised: promised.get(place.BatchID),
    isChanged: choice !== undefined && placeKey(place) in choice,
  }));
}

/**
 * Pieces are where their weight is, unless somebody has counted them there. Where a place holds fewer, the others give the rest. Some
 * weight may have no place yet.
 */
function countPieces(
  places: readonly StockPlace[],
  taken: readonly (Taken & Partial<Pieces>)[],
  wanted: Readonly<Taken & Pieces>,
): readonly Partial<Pieces>[] {
  const names = (Object.keys(weights) as (keyof Pieces)[]).filter((name) => wanted[name] > 0);
  if (names.length === 0) return taken;
  const counted = names.map((name) => countedAt(taken, wanted, name));
  const room = places.map(
    ({ ExistCWQty }, index) => ExistCWQty - sumOf(counted, (counts) => counts[index] ?? 0),
  );
  const counts = names.map((name, at) => {
    const weight = weights[name]!;
    const left = counted[at]!.reduce<number>((rest, count) => rest - (count ?? 0), wanted[name]);
    const others = taken.map((place, index) => (counted[at]![index] === undefined ? place[weight] : 0));
    const unplaced = taken.reduce((rest, place) => rest - place[weight], wanted[weight]);
    const shared = [...others, unplaced];
    return fitIn(spread(left, shared, Math.round), shared, room);
  });
  return taken.map((_, index) =>
    Object.fromEntries(names.map((name, at) => [name, counted[at]![index] ?? counts[at]![index]!])),
  );
}

/** What somebody has counted at each place. Counts that do not add up any more were those of other weights. */
function countedAt(
  taken: readonly (Taken & Partial<Pieces>)[],
  wanted: Readonly<Taken & Pieces>,
  name: keyof Pieces,
): readonly (number | undefined)[] {
  const weight = weights[name]!;
  const counted = taken.map((place) => (place[weight] > 0 ? place[name] : undefined));
  const all = sumOf(counted, (count) => count ?? 0);
  const isAll =
    sumOf(taken, (place, index) => (counted[index] === undefined ? 0 : place[weight])) === wanted[weight];
  return all > wanted[name] || (isAll && all < wanted[name]) ? taken.map(() => undefined) : counted;
}

/**
 * Moves pieces that a place does not hold to others with some weight, and takes them off their `room`. Where no other holds them either,
 * they stay. What has no place yet comes last, and is not limited.
 */
function fitIn(shares: readonly number[], weight: readonly number[], room: number[]): number[] {
  const fitted = [...shares];
  const left = (index: number) => (room[index] ?? Number.POSITIVE_INFINITY) - fitted[index]!;
  for (const from of room.keys()) {
    for (const to of fitted.keys()) {
      if (to === from || weight[to]! <= 0) continue;
      const moved = Math.max(0, Math.min(fitted[from]!, -left(from), left(to)));
      fitted[from]! -= moved;
      fitted[to]! += moved;
    }
  }
  for (const index of room.keys()) room[index]! -= fitted[index]!;
  return fitted;
}

/** How much each place gives of its batch. */
function takeBatches(places: readonly StockPlace[], promised: ReadonlyMap<number, number>): number[] {
  const left = new Map(promised);
  return places.map(({ BatchID, ExistQty }) => {
    const wanted = left.get(BatchID) ?? 0;
    const quantity = Math.min(wanted, ExistQty);
    left.set(BatchID, wanted - quantity);
    return quantity;
  });
}

/** Where nobody is asked, the usual place gives what is taken of no other. */
function takeRest<Of extends Taken>(
  places: readonly StockPlace[],
  wanted: Readonly<Taken>,
  taken: Of[],
): Of[] {
  const usual = places.findIndex(({ isUsual }) => isUsual);
  if (usual === -1) return taken;
  const elsewhere = taken.toSpliced(usual, 1);
  const rest = { ...taken[usual]! };
  for (const use of USES) rest[use] = Math.max(0, wanted[use] - sumOf(elsewhere, (place) => place[use]));
  return taken.with(usual, rest);
}

/** Empties one place after the other. What the stock does not cover is taken of the last one. */
function takeInOrder(
  places: readonly StockPlace[],
  wanted: Readonly<Taken>,
  ofBatches: readonly number[],
): Taken[] {
  const left = { ...wanted, ProQty: ofBatches.reduce((rest, quantity) => rest - quantity, wanted.ProQty) };
  return places.map((place, index) => {
    const isLast = index === places.length - 1;
    let there = isLast ? Number.POSITIVE_INFINITY : place.ExistQty - ofBatches[index]!;
    const taken = { ...NOTHING };
    for (const use of USES) {
      taken[use] = Math.min(left[use], there);
      left[use] -= taken[use];
      there -= taken[use];
    }
    return { ...taken, ProQty: taken.ProQty + ofBatches[index]! };
  });
}

const shown = new WeakMap<readonly PlacedQuantities[], readonly PlacedQuantities[]>();

/**
 * As keypads show them, with the names that their quantities have in a part: `InvoiceItemQty`, `InvoiceExistQty`. They stay
 * the same objects until something is entered, since keypads tell rows apart by them.
 */
export function asEntries(part: string, places: readonly PlacedQuantities[]): readonly PlacedQuantities[] {
  const entries = shown.get(places) ?? places.map((place) => asEntry(part, place));
  shown.set(places, entries);
  return entries;
}

function asEntry(part: string, place: PlacedQuantities): PlacedQuantities {
  const entry: PlacedQuantities & Record<string, unknown> = { ...place };
  const names = [...USES, 'TotalQty', 'ExistQty', 'ItemCWQty', 'ItemBonusCWQty', 'ItemProCWQty'] as const;
  for (const name of names) entry[`${part}${name}`] = place[name];
  return entry;
}

/** A place of which nothing is taken. */
export const untaken = (place: StockPlace): PlacedQuantities => ({
  ...placed(place, NOTHING, {}),
  isChanged: false,
});

function placed(
  place: StockPlace,
  taken: Taken,
  { ItemCWQty = 0, ItemBonusCWQty = 0, ItemProCWQty = 0 }: Partial<Pieces>,
) {
  return {
    ...place,
    ...taken,
    ItemCWQty,
    ItemBonusCWQty,
    ItemProCWQty,
    TotalQty: taken.ItemQty + taken.BonusQty + taken.ProQty,
    TotalCWQty: ItemCWQty + ItemBonusCWQty + ItemProCWQty,
  };
}
