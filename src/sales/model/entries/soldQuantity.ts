/**
 * How much of an item is sold, and how much is given with it: typed for the line, or for one state, batch or serial of it, which
 * the line follows. What is sold by weight is typed by its weight here; its pieces are in `soldPieces.ts`.
 */
import { type Asker, agree } from '../asking.ts';
import type { Line } from '../lines.ts';
import type { PartEntries } from '../partFields.ts';
import { type Tracking, trackingOf } from '../places.ts';
import { allowedBefore } from './allowedBefore.ts';
import { isBonusApproved, mayGiveBonus } from './bonus.ts';
import { guessedPieces, notByWeight } from './catchWeight.ts';
import { isNotTooMuch, isWholePack } from './lineChecks.ts';
import { takeAt } from './placedQuantity.ts';
import { isPickApproved, isSeen, mayPick } from './serials.ts';
import {
  isInStock,
  isOffered,
  isOnCredit,
  isOpen,
  isOrdered,
  isOrderedFirst,
  isPriced,
  isPromoted,
  isWithinGiftLimit,
  type SoldCheck,
  type SoldEntry,
  type SoldUse,
} from './soldChecks.ts';

/** The pieces that each weight has beside it. */
export const piecesOf = { ItemQty: 'ItemCWQty', BonusQty: 'ItemBonusCWQty' } as const;

const weighsItsPieces: SoldCheck = (entry) => {
  const { line, place, use } = entry;
  return line.IsCWItem ? notByWeight(entry, (place ?? line.Invoice)[piecesOf[use]]) : undefined;
};

const size = [isWholePack, isNotTooMuch, weighsItsPieces] as const;
const picked = [isSeen, isPickApproved] as const;
const isApproved = isBonusApproved('Invoice');
const before = allowedBefore('Invoice');

/** In the order in which the user hears of them, by what is entered and where. */
// biome-ignore format: to be read as a table
const checks: Record<SoldUse, Record<'line' | Tracking, readonly SoldCheck[]>> = {
  ItemQty: {
    line:    [isPromoted, isOffered, isOnCredit, isPriced, isInStock, ...size, isWithinGiftLimit, isOrdered, ...before],
    Status:  [isPromoted, isOffered, isOnCredit, isPriced, isWithinGiftLimit, isInStock, ...size, isOrdered, ...before],
    Coupone: [isPromoted, isOffered, isOnCredit, isPriced, isWithinGiftLimit, isInStock, ...size, isOrdered, ...before],
    Batch:   [isPromoted, isOffered, isOnCredit, isPriced, isInStock, ...size, ...before],
    Serial:  [isPromoted, isOffered, mayPick, isOnCredit, isPriced, isInStock, isWithinGiftLimit, isOrdered, ...size, ...picked, ...before],
  },
  BonusQty: {
    line:    [mayGiveBonus, isPromoted, isOffered, isOnCredit, isPriced, isInStock, ...size, isWithinGiftLimit, isApproved],
    Status:  [mayGiveBonus, isPromoted, isPriced, isOffered, isOnCredit, isInStock, ...size, isWithinGiftLimit, isApproved],
    Coupone: [mayGiveBonus, isPromoted, isPriced, isOffered, isOnCredit, isInStock, ...size, isWithinGiftLimit, isApproved],
    Batch:   [isPromoted, isPriced, isOffered, mayGiveBonus, isOnCredit, isInStock, ...size, isApproved],
    Serial:  [isPromoted, mayGiveBonus, mayPick, isWithinGiftLimit, isPriced, isOffered, isOnCredit, isInStock, ...size, ...picked, isApproved],
  },
};

export async function enterSoldQuantity(entry: SoldEntry, asker: Asker<SoldEntry>): Promise<boolean> {
  const { line, place, use, value, voucher } = entry;
  const tracking = trackingOf(line);
  if (!(await agree([isOpen, ...checks[use][place ? tracking : 'line']], entry, asker))) return false;
  // A line with a state is what its states hold. Batches and serials first fill what has no place yet.
  if (place) takeAt({ ...entry, part: 'Invoice', place }, tracking !== 'Status');
  else {
    const isWanted = use === 'ItemQty' && voucher.terms.AllowOnlineInvoice && !isOrderedFirst(entry);
    voucher.enter(line, 'Invoice', {
      [use]: value,
      ...weighed(line, use, value),
      ...(isWanted && { ItemOrderedQty: value }),
    });
  }
  return true;
}

const wanted: readonly SoldCheck[] = [
  isOpen,
  isPromoted,
  isOffered,
  isOnCredit,
  isPriced,
  isWholePack,
  isNotTooMuch,
];

/** What the customer wants of a warehouse that is asked online. He gets as much of it as there is. */
export async function enterWantedQuantity(entry: SoldEntry, asker: Asker<SoldEntry>): Promise<boolean> {
  if (!(await agree(wanted, entry, asker))) return false;
  const { line, value, voucher } = entry;
  const ItemQty = line.ItemIsService ? value : Math.min(value, Math.max(0, line.VanQty));
  voucher.enter(line, 'Invoice', { ItemOrderedQty: value, ItemQty, ...weighed(line, 'ItemQty', ItemQty) });
  return true;
}

/** A weight without pieces is taken for as many as usually weigh so much. */
function weighed(line: Line, use: SoldUse, weight: number): Partial<PartEntries> {
  const pieces = line.Invoice[piecesOf[use]];
  if (!line.IsCWItem || (pieces > 0 && weight > 0)) return {};
  return { [piecesOf[use]]: guessedPieces(line, weight) };
}
