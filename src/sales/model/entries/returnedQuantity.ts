/**
 * How much of an item comes back, and how much of it as free goods: typed for the line, or for one state, batch or serial of it,
 * which the line follows. What promotions gave is calculated, and only finds its places here.
 */

import {
  isToldOneByOne,
  type Pieces,
  type Taken,
  type Tracking,
  trackingOf,
} from '../../../documents/places.ts';
import { type Asker, agree } from '../../../ui/asking/agree.ts';
import { allowedBefore } from './allowedBefore.ts';
import { isBonusApproved, mayGiveBonus } from './bonus.ts';
import { guessedPieces, piecesOf, weightWith } from './catchWeight.ts';
import { isNotTooMuch } from './lineChecks.ts';
import { takeAt } from './placedQuantity.ts';
import {
  isInBatch,
  isNotAgreed,
  isNotBlocked,
  isOfBatch,
  isOnce,
  isOnInvoice,
  isOpen,
  isReturnable,
  isWholePack,
  mayReturn,
  type ReturnCheck,
  type ReturnEntry,
  type ReturnedUse,
  wanted,
} from './returnChecks.ts';
import './returnMessages.ts';
import { isPickApproved, isSeen, mayPick } from './serials.ts';
import { isReplaced } from './soldChecks.ts';
import { enterSoldQuantity } from './soldQuantity.ts';

/** Without an invoice any serial may come back, and every bonus is somebody's decision. */
const againstInvoice =
  (check: ReturnCheck): ReturnCheck =>
  (entry) =>
    entry.voucher.rfi ? check(entry) : undefined;
const withoutInvoice =
  (check: ReturnCheck): ReturnCheck =>
  (entry) =>
    entry.voucher.rfi ? undefined : check(entry);

const size = [isWholePack, isNotTooMuch] as const;
const item = [mayReturn, isNotBlocked, isReturnable] as const;
const picked = [againstInvoice(mayPick), isSeen, isPickApproved] as const;
const isApproved = isBonusApproved('Return');
const before = allowedBefore('Return');

/** In the order in which the user hears of them, by what is entered and where. */
// biome-ignore format: to be read as a table
const checks: Record<ReturnedUse, Record<'line' | Tracking, readonly ReturnCheck[]>> = {
  ItemQty: {
    line:    [mayReturn, isNotBlocked, isOnInvoice, isReturnable, ...size, isNotAgreed, ...before],
    Status:  [...item, isOnInvoice, ...size, isNotAgreed, ...before],
    Batch:   [...item, isOfBatch, isOnInvoice, ...size, isInBatch, isNotAgreed, ...before],
    Serial:  [...item, isOnInvoice, ...size, isOnce, ...picked, isNotAgreed, ...before],
    Coupone: [...item, isOnInvoice, ...size, isOnce, isNotAgreed, ...before],
  },
  BonusQty: {
    line:    [mayGiveBonus, ...size, isOnInvoice, withoutInvoice(isApproved), isNotAgreed],
    Status:  [...item, ...size, isOnInvoice, mayGiveBonus, isApproved, isNotAgreed],
    Batch:   [mayReturn, isOfBatch, isNotBlocked, isReturnable, ...size, isOnInvoice, isInBatch, mayGiveBonus, isApproved, isNotAgreed],
    Serial:  [mayGiveBonus, isNotBlocked, isOnce, ...picked, isOnInvoice, withoutInvoice(isApproved), isNotAgreed],
    Coupone: [mayGiveBonus, isNotBlocked, isOnce, isOnInvoice, withoutInvoice(isApproved), isNotAgreed],
  },
};

export const enterReturnedQuantity = (entry: ReturnEntry, asker: Asker<ReturnEntry>): Promise<boolean> =>
  enter(entry, { [entry.use]: entry.value, ...piecesBeside(entry) }, asker);

/** Pieces of what is sold by weight, which bring their usual weight. The `value` counts them. */
export function enterReturnedPieces(entry: ReturnEntry, asker: Asker<ReturnEntry>): Promise<boolean> {
  const { line, place, use, value: pieces } = entry;
  const weight = pieces > 0 ? weightWith(entry, (place ?? line.Return)[use]) : 0;
  return enter({ ...entry, value: weight }, { [use]: weight, [piecesOf[use]]: pieces }, asker);
}

/** A weight that nobody has counted is taken for as many pieces as usually weigh so much. */
function piecesBeside({ line, place, use, value }: ReturnEntry): Partial<Taken & Pieces> {
  const pieces = (place ?? line.Return)[piecesOf[use]];
  if (!line.IsCWItem || (pieces > 0 && value > 0)) return {};
  return { [piecesOf[use]]: guessedPieces(line, value) };
}

async function enter(
  entry: ReturnEntry,
  taken: Partial<Taken & Pieces>,
  asker: Asker<ReturnEntry>,
): Promise<boolean> {
  const { line, place, use, voucher } = entry;
  const tracking = trackingOf(line);
  if (!(await agree([isOpen, ...checks[use][place ? tracking : 'line']], entry, asker))) return false;
  // As much of it is sold, or nothing comes back.
  if (use === 'ItemQty' && isReplaced(voucher.kind, line)) {
    const sale = { ...entry, place: undefined, value: wanted(entry), isRequested: true } as const;
    if (!(await enterSoldQuantity(sale, asker))) return false;
  }
  if (place) {
    // A line has what its states and batches hold. Serials first fill what has no place yet.
    takeAt({ ...entry, part: 'Return', place }, taken, isToldOneByOne(line));
    return true;
  }
  voucher.enter(line, 'Return', taken);
  const [usual] = line.Return.places;
  // Free goods are taken for such as usually come back.
  if (use === 'BonusQty' && tracking === 'Status' && usual && !voucher.rfi) {
    voucher.take(line, 'Return', usual, taken);
  }
  return true;
}
