/**
 * Where the goods of a line come from or go to: a state of the van's stock, a batch, a serial or a booklet of coupons. One list
 * of places serves them all. How much is taken of each is only kept where somebody has to choose. Otherwise it follows from the
 * quantity: all of it from the only place, or from the batches in the order in which they expire.
 */
import type { ItemBatch, ItemStatus } from '../../data/tables/stock.ts';
import type { PricedPart } from './kinds.ts';

export interface Place
  extends Pick<ItemStatus, 'ItemStatusID' | `ItemStatusDescLan${1 | 2 | 3 | 4}`>,
    Partial<Pick<ItemBatch, 'BatchNumber' | 'ExpiryDate' | 'ProductionDate'>> {
  /** The serial, or the batch by its text. */
  ItemBatch: string;
  /** 0 for what is not in batches. */
  BatchID: number;
  /** How much lies there. */
  ExistQty: number;
  ExistCWQty: number;
  /** Of a batch that comes back from an invoice: what was sold of it there, and given. */
  sold?: Taken;
}

export function byItem<Row extends { ItemID: number }>(rows: readonly Row[]): Map<number, Row[]> {
  const items = new Map<number, Row[]>();
  for (const row of rows) {
    const known = items.get(row.ItemID);
    if (known) known.push(row);
    else items.set(row.ItemID, [row]);
  }
  return items;
}

/** The quantities that are taken of places. */
export interface Taken {
  ItemQty: number;
  BonusQty: number;
  ProQty: number;
}

export type Use = keyof Taken;

/** A place with what is taken of it. */
export interface PlacedQuantities extends Place, Taken {
  TotalQty: number;
}

/** What was chosen, by the key of the place. */
export type Choice = Readonly<Record<string, Partial<Taken>>>;

export const placeKey = ({ ItemStatusID, BatchID, ItemBatch }: Place): string =>
  `${ItemStatusID}/${BatchID}/${ItemBatch}`;

/** Above this mode of batches the app chooses. */
const CHOSEN_BATCHES = 2;

const SERIAL = 6;

/** Whether somebody has to choose. What comes back is what it is: no rule knows its state, batch or serial. */
export const isChosen = (
  part: PricedPart,
  places: readonly Place[],
  { BatchTrackingModeID, ItemTypeID }: { BatchTrackingModeID: number; ItemTypeID: number },
): boolean =>
  part === 'Return'
    ? places.length > 1 || ItemTypeID === SERIAL
    : places.length > 1 && BatchTrackingModeID <= CHOSEN_BATCHES;

export const USES = ['ItemQty', 'BonusQty', 'ProQty'] as const satisfies Use[];
const NOTHING: Taken = { ItemQty: 0, BonusQty: 0, ProQty: 0 };

/** The choice without the quantities that are entered anew. */
export function withoutUses(choice: Choice | undefined, entries: Partial<Taken>): Choice | undefined {
  const isLeft = ([use]: [string, unknown]) => !(use in entries);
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
  places: readonly Place[],
  wanted: Readonly<Taken>,
  choice: Choice | undefined,
  promised: ReadonlyMap<number, number> = new Map(),
): PlacedQuantities[] {
  const ofBatches = takeBatches(places, promised);
  if (!choice) return takeInOrder(places, wanted, ofBatches);
  return places.map((place, index) =>
    placed(place, { ProQty: ofBatches[index]!, ...choice[placeKey(place)] }),
  );
}

/** How much each place gives of its batch. */
function takeBatches(places: readonly Place[], promised: ReadonlyMap<number, number>): number[] {
  const left = new Map(promised);
  return places.map(({ BatchID, ExistQty }) => {
    const wanted = left.get(BatchID) ?? 0;
    const quantity = Math.min(wanted, ExistQty);
    left.set(BatchID, wanted - quantity);
    return quantity;
  });
}

/** Empties one place after the other. What the stock does not cover is taken of the last one. */
function takeInOrder(
  places: readonly Place[],
  wanted: Readonly<Taken>,
  ofBatches: readonly number[],
): PlacedQuantities[] {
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
    return placed(place, { ...taken, ProQty: taken.ProQty + ofBatches[index]! });
  });
}

const shown = new WeakMap<readonly PlacedQuantities[], readonly object[]>();

/**
 * As keypads show them, with the names that their quantities have in a part: `InvoiceItemQty`, `InvoiceExistQty`. They stay
 * the same objects until something is entered, since keypads tell rows apart by them.
 */
export function asEntries(part: PricedPart, places: readonly PlacedQuantities[]): readonly object[] {
  const entries = shown.get(places) ?? places.map((place) => asEntry(part, place));
  shown.set(places, entries);
  return entries;
}

function asEntry(part: PricedPart, place: PlacedQuantities): object {
  const entry: Record<string, unknown> = { ...place };
  for (const name of [...USES, 'TotalQty', 'ExistQty'] as const) entry[`${part}${name}`] = place[name];
  return entry;
}

function placed(place: Place, taken: Partial<Taken> | undefined): PlacedQuantities {
  const quantities = { ...NOTHING, ...taken };
  return {
    ...place,
    ...quantities,
    TotalQty: quantities.ItemQty + quantities.BonusQty + quantities.ProQty,
  };
}
