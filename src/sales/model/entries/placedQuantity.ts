/** Where the quantities of a line come from, as far as somebody has to choose. It moves nothing but their places. */
import { sumOf } from '../../../base/arrays.ts';
import {
  isToldOneByOne,
  type Pieces,
  type PlacedQuantities,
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
import { isInBatch, isOfBatch, isOnce, overStock } from './quantityChecks.ts';
import { isPickApproved, type PickedEntry } from './serials.ts';

export interface PlacedEntry extends PickedEntry {
  part: PricedPart;
  use: Use;
  place: PlacedQuantities;
}

/** The first quantity of a line that has not found all its places. Services need none, and serials come back one by one. */
export const missingPlace = (line: Line, part: PricedPart): Use | undefined => {
  const values = line[part];
  if (line.ItemIsService || (part !== 'Return' && values.places.length === 0)) return undefined;
  return USES.find((use) => values[use] !== values[`Selected${use}`]);
};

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
  return line[part].places.filter(({ ExistQty, TotalQty }) => TotalQty < ExistQty);
}

/** What has no place yet is taken of this one, as far as it holds it. */
export function takeRestAt(voucher: Voucher, line: Line, part: PricedPart, place: PlacedQuantities): void {
  let room = place.ExistQty - place.TotalQty;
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
  const hasRoom = entry.part === 'Return' ? comesBack : [isThere];
  const checks = [...hasRoom, isWanted, isPromised, ...(isSerial ? isRead : [])];
  if (!(await agree(checks, entry, asker))) return false;
  const { voucher, line, part, place, use, value } = entry;
  voucher.take(line, part, place, { [use]: value });
  return true;
}
