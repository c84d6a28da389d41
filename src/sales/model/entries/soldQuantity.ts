/**
 * How much of an item is sold, and how much is given with it: typed for the line, or for one state, batch or serial of it, which
 * the line follows. What is sold by weight is typed by its weight here; its pieces are in `soldPieces.ts`.
 */

import { type Pieces, type Taken, type Tracking, trackingOf } from '../../../documents/places.ts';
import { type Asker, agree } from '../../../ui/asking/agree.ts';
import type { Line } from '../lines.ts';
import { sellsOnline } from '../onlineStock.ts';
import { allowedBefore } from './allowedBefore.ts';
import { isBonusApproved, mayGiveBonus } from './bonus.ts';
import { guessedPieces, notByWeight, piecesOf } from './catchWeight.ts';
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
  piecesLeft,
  type SoldCheck,
  type SoldEntry,
  type SoldUse,
} from './soldChecks.ts';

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
  const taken = { [use]: value, ...weighed(entry) };
  if (place) takeAt({ ...entry, part: 'Invoice', place }, taken, tracking !== 'Status');
  else {
    const isWanted =
      use === 'ItemQty' && sellsOnline(voucher) && (entry.isRequested || !isOrderedFirst(entry));
    voucher.enter(line, 'Invoice', { ...taken, ...(isWanted && { ItemOrderedQty: value }) });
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
  ...before.map(
    (check): SoldCheck =>
      (entry) =>
        check({ ...entry, value: soldOf(entry.line, entry.value) }),
  ),
];

/** As much of what the customer wants as the warehouse has beside what he is given. */
export const soldOf = ({ InvoiceBonusQty, ItemIsService, VanQty }: Line, wanted: number): number =>
  ItemIsService ? wanted : Math.min(wanted, Math.max(0, VanQty - InvoiceBonusQty));

/** What the customer wants of a warehouse that is asked online. He gets as much of it as there is. */
export async function enterWantedQuantity(entry: SoldEntry, asker: Asker<SoldEntry>): Promise<boolean> {
  if (!(await agree(wanted, entry, asker))) return false;
  const { line, value, voucher } = entry;
  const ItemQty = soldOf(line, value);
  // Nobody has counted them yet.
  const pieces = line.IsCWItem && { ItemCWQty: guessedPieces(line, ItemQty) };
  voucher.enter(line, 'Invoice', { ItemOrderedQty: value, ItemQty, ...pieces });
  return true;
}

/** A weight without pieces is taken for as many as usually weigh so much, as far as there are so many. */
function weighed({ line, place, use, value }: SoldEntry): Partial<Taken & Pieces> {
  const pieces = (place ?? line.Invoice)[piecesOf[use]];
  if (!line.IsCWItem || (pieces > 0 && value > 0)) return {};
  const most = Math.max(1, piecesLeft({ line, place, use }));
  return { [piecesOf[use]]: Math.min(guessedPieces(line, value), most) };
}
