/** Where the quantities of a line come from, as far as somebody has to choose. It moves nothing but their places. */
import { sumOf } from '../../../base/arrays.ts';
import {
  isChosen,
  isToldOneByOne,
  type Pieces,
  type PlacedQuantities,
  placeKey,
  type Taken,
  takenWith,
  trackingOf,
  USES,
  type Use,
} from '../../../documents/places.ts';
import { isSeen, mayPick } from '../../../documents/serials.ts';
import { type Asker, agree, type Check } from '../../../ui/asking/agree.ts';
import type { Line } from '../lines.ts';
import type { Voucher } from '../Voucher.ts';
import type { PricedPart } from '../voucherKinds.ts';
import { piecesOf } from './catchWeight.ts';
import { isInBatch, isOfBatch, isOnce, overStock } from './quantityChecks.ts';
import { isPickApproved, type PickedEntry } from './serials.ts';

export interface PlacedEntry extends PickedEntry {
  part: PricedPart;
  use: Use;
  place: PlacedQuantities;
}

/**
 * The first quantity of a line that has not found all its places, or whose pieces are not where it is taken. Services need none, and
 * serials come back one by one.
 */
export const missingPlace = (line: Line, part: PricedPart): Use | keyof Pieces | undefined => {
  const values = line[part];
  if (line.ItemIsService || (part !== 'Return' && values.places.length === 0)) return undefined;
  return (
    USES.find((use) => values[use] !== values[`Selected${use}`]) ??
    (isCounted(line, part) && values.places.some(({ ExistCWQty, TotalCWQty }) => TotalCWQty > ExistCWQty)
      ? USES.map((use) => piecesOf[use]).find((pieces) => values[pieces] > 0)
      : undefined)
  );
};

/**
 * Whether the places of goods by weight have to hold their pieces as well. They do not where nobody is asked for places, nor where the van
 * has fewer of them than weight: that is nobody's fault here.
 */
function isCounted(line: Line, part: PricedPart): boolean {
  const { places } = line[part];
  if (!line.IsCWItem || line.ItemIsService || part !== 'Invoice') return false;
  if (!isChosen(false, places, line) || places.some(({ isUsual }) => isUsual)) return false;
  return piecesIn(line, part) <= sumOf(places, ({ ExistCWQty }) => ExistCWQty);
}

const piecesIn = (line: Line, part: PricedPart): number => sumOf(USES, (use) => line[part][piecesOf[use]]);

/** How many pieces would have no place if all that is left of a line came from this one. */
function piecesLacking(line: Line, part: PricedPart, place: PlacedQuantities): number {
  if (!isCounted(line, part)) return 0;
  const used = line[part].places.filter((one) => one.TotalQty > 0 || placeKey(one) === placeKey(place));
  return Math.max(0, piecesIn(line, part) - sumOf(used, ({ ExistCWQty }) => ExistCWQty));
}

/** What each quantity of a line still has no place for. */
const leftOf = (line: Line, part: PricedPart): [Use, number][] =>
  USES.map((use): [Use, number] => [use, line[part][use] - line[part][`Selected${use}`]]).filter(
    ([, left]) => left > 0,
  );

/** The places that have room for all that is left of a line. Most often one of them is the answer. Serials are never guessed. */
export function placesForAll(line: Line, part: PricedPart): PlacedQuantities[] {
  if (isToldOneByOne(line)) return [];
  const left = leftOf(line, part);
  const total = sumOf(left, ([, quantity]) => quantity);
  const { places } = line[part];
  return places.filter((place) => {
    const sold = line.rfi?.isNetPrice ? place.sold : undefined;
    return (
      takenWith(part === 'Return', places, place, 'TotalQty') + total <= place.ExistQty &&
      piecesLacking(line, part, place) === 0 &&
      left.every(
        ([use, quantity]) =>
          !sold || takenWith(part === 'Return', places, place, use) + quantity <= sold[use],
      )
    );
  });
}

/**
 * The places to choose from where one of them has room for all that is left of a line. What is handed over may be taken in part from
 * another one: whoever chooses sees all that there is.
 */
export function placesToChoose(line: Line, part: PricedPart): PlacedQuantities[] {
  const all = placesForAll(line, part);
  if (all.length === 0 || part === 'Return') return all;
  return line[part].places.filter((place) => roomAt(line, part, place) > 0);
}

/** How much of what has no place yet can be taken of this one. Pieces that it does not hold leave their weight to others. */
function roomAt(line: Line, part: PricedPart, place: PlacedQuantities): number {
  const room = place.ExistQty - place.TotalQty;
  const lacking = piecesLacking(line, part, place);
  if (lacking === 0) return room;
  const left = sumOf(leftOf(line, part), ([, quantity]) => quantity);
  return Math.min(room, left - Math.round((lacking * line[part].TotalQty) / piecesIn(line, part)));
}

/** What has no place yet is taken of this one, as far as it holds it. */
export function takeRestAt(voucher: Voucher, line: Line, part: PricedPart, place: PlacedQuantities): void {
  let room = Math.max(0, roomAt(line, part, place));
  const taken = leftOf(line, part).map(([use, left]): [Use, number] => {
    const quantity = Math.min(left, room);
    room -= quantity;
    return [use, place[use] + quantity];
  });
  voucher.take(line, part, place, Object.fromEntries(taken));
}

/** What has no place yet is taken of one place after the other. */
export function takeInOrder(voucher: Voucher, line: Line, part: PricedPart): void {
  if (missingPlace(line, part) === undefined) return;
  for (const place of line[part].places) takeRestAt(voucher, line, part, place);
}

/** Places that hold less by now than was chosen there give it back: the line keeps its quantity, and is asked for its places anew. */
export function releaseShortPlaces(voucher: Voucher): void {
  for (const line of voucher.filled) {
    for (const place of line.Invoice.places) {
      if (!place.isChanged || place.TotalQty <= place.ExistQty) continue;
      voucher.take(line, 'Invoice', place, { ItemQty: 0, BonusQty: 0, ProQty: 0 });
    }
  }
}

const isWanted: Check<PlacedEntry> = ({ line, part, use, place, value }) => {
  const more = value - place[use];
  return more > 0 && line[part][`Selected${use}`] + more > line[part][use]
    ? { message: 'SelectedQtyExceedRequired' }
    : undefined;
};

/** On the van. */
const isThere: Check<PlacedEntry> = (entry) => {
  const { use, place, value, voucher } = entry;
  if (voucher.terms.counter?.sellsBelowZero) return undefined;
  return value + place.TotalQty - place[use] > place.ExistQty ? overStock(entry, place.ExistQty) : undefined;
};

/**
 * Where nobody is asked for places, what is typed for a line is about the place that its goods are taken of, or the usual one of several: what is
 * taken elsewhere stays. With less than that, all of it is of the usual place.
 */
export function atUsualPlace<Of extends { line: Line; place?: PlacedQuantities | undefined; value: number }>(
  entry: Of,
  part: PricedPart,
  use: keyof Counted,
): Of {
  const { places } = entry.line[part];
  const usual = places.find(({ isUsual }) => isUsual);
  if (entry.place || !usual) return entry;
  const [only, another] = places.filter((place) => place[use] > 0);
  const place = only && !another ? only : usual;
  const value = entry.value - sumOf(places, (one) => one[use]) + place[use];
  return value < 0 ? entry : { ...entry, place, value };
}

type Counted = Taken & Pieces;
type Of = Pick<PlacedEntry, 'voucher' | 'line' | 'part' | 'place'>;

/**
 * Enters quantities of one place, such as pieces with their weight. The line follows: it has what lies in its places. With `keepsRest`
 * what has no place yet is filled first.
 */
export function takeAt({ voucher, line, part, place }: Of, taken: Partial<Counted>, keepsRest = false): void {
  const following = Object.entries(taken).map(([name, value]) => {
    const use = name as keyof Counted;
    const before = line[part][use];
    const placed = sumOf(line[part].places, (one) => one[use]);
    const quantity = placed + value - place[use];
    return [use, keepsRest && before !== placed ? Math.max(before, quantity) : quantity];
  });
  voucher.take(line, part, place, taken, Object.fromEntries(following));
}

/** The last of the weight is not taken of places that hold too few pieces. */
const isCountedThere: Check<PlacedEntry> = (entry) => {
  const { line, part, place, use, value } = entry;
  const isLast =
    value > place[use] && line[part].SelectedTotalQty + value - place[use] >= line[part].TotalQty;
  return isLast && piecesLacking(line, part, place) > 0
    ? overStock(entry, place.ExistCWQty, true)
    : undefined;
};

const isPromised: Check<PlacedEntry> = ({ use, place, value }) =>
  use === 'ProQty' && place.promised !== undefined && value > place.promised
    ? { message: 'SelectedQtyExceedBatchQty' }
    : undefined;

/** Without an invoice there is no list of what comes back: whoever taps a serial there has read it before. */
const mayTap: Check<PlacedEntry> = (entry) =>
  entry.part === 'Invoice' || entry.voucher.rfi || entry.use === 'ProQty' ? mayPick(entry) : undefined;
const isRead = [mayTap, isSeen, isPickApproved] as const;

export async function enterPlacedQuantity(entry: PlacedEntry, asker: Asker<PlacedEntry>): Promise<boolean> {
  const isSerial = trackingOf(entry.line) === 'Serial';
  const comesBack = isToldOneByOne(entry.line) ? [isOnce] : [isOfBatch, isInBatch];
  const hasRoom = entry.part === 'Return' ? comesBack : [isThere, isCountedThere];
  const checks = [...hasRoom, isWanted, isPromised, ...(isSerial ? isRead : [])];
  if (!(await agree(checks, entry, asker))) return false;
  const { voucher, line, part, place, use, value } = entry;
  voucher.take(line, part, place, { [use]: value });
  return true;
}

/** The `value` counts pieces here. */
const piecesChecks: readonly Check<PlacedEntry>[] = [
  ({ place, use, value }) => (value > 0 && place[use] === 0 ? { message: 'EnterProQty' } : undefined),
  ({ place, use, value }) =>
    value === 0 && place[use] > 0 ? { message: 'CWQuantityCantBeZero' } : undefined,
  (entry) => {
    const { line, part, place, use, value } = entry;
    const isOver = value + place.TotalCWQty - place[piecesOf[use]] > place.ExistCWQty;
    return isOver && isCounted(line, part) ? overStock(entry, place.ExistCWQty, true) : undefined;
  },
  (entry) => {
    const { line, part, use } = entry;
    const all = sumOf(recount(entry), ({ count }) => count);
    return all > line[part][piecesOf[use]] ? { message: 'SelectedQtyExceedRequired' } : undefined;
  },
];

/** The pieces at each place once so many are counted at one of them: those below it have the rest, then those above. */
function recount({ line, part, place, use, value }: PlacedEntry): { one: PlacedQuantities; count: number }[] {
  const pieces = piecesOf[use];
  const used = line[part].places.filter((one) => one[use] > 0);
  const at = used.findIndex((one) => placeKey(one) === placeKey(place));
  const others = [...used.slice(at + 1), ...used.slice(0, at)];
  let more = value - place[pieces];
  const counts = others.map((one) => {
    // Whoever has weight of a place has a piece of it.
    const count = Math.max(1, Math.min(one[pieces] - more, one.ExistCWQty - one.TotalCWQty + one[pieces]));
    more -= one[pieces] - count;
    return { one, count };
  });
  // What no other place holds is seen there, and asked for again.
  if (more < 0 && counts[0]) counts[0].count -= more;
  return [{ one: place, count: value }, ...counts];
}

/** Counts the pieces that are taken of a place. The line keeps its weight and its pieces. */
export async function enterPlacedPieces(entry: PlacedEntry, asker: Asker<PlacedEntry>): Promise<boolean> {
  if (!(await agree(piecesChecks, entry, asker))) return false;
  const { voucher, line, part, use } = entry;
  for (const { one, count } of recount(entry)) voucher.take(line, part, one, { [piecesOf[use]]: count });
  return true;
}
