/** How many pieces are sold or given of what is sold by weight. They bring their usual weight, until somebody weighs them. */
import { type Asker, agree } from '../../../ui/asking/agree.ts';
import { isDeliveredWith } from '../delivery/delivery.ts';
import { allowedBefore } from './allowedBefore.ts';
import { isBonusApproved, mayGiveBonus } from './bonus.ts';
import { followsPieces, notByPieces, piecesOf, weightWith } from './catchWeight.ts';
import { isNotTooMuch } from './lineChecks.ts';
import { takeAt } from './placedQuantity.ts';
import {
  isInStock,
  isOffered,
  isOnCredit,
  isOpen,
  isPriced,
  isPromoted,
  overStock,
  piecesLeft,
  type SoldCheck,
  type SoldEntry,
  type SoldUse,
} from './soldChecks.ts';

/** Its `value` counts pieces; `use` says whether they are sold or given. */
type PiecesCheck = SoldCheck;

const weightOf = ({ line, place, use }: SoldEntry): number => (place ?? line.Invoice)[use];

const isTakenOffByWeight: PiecesCheck = (entry) =>
  entry.value === 0 && weightOf(entry) > 0 && !followsPieces(entry)
    ? { message: 'CWQuantityCantBeZero' }
    : undefined;

const isCountedInStock: PiecesCheck = (entry) => {
  const isThere = entry.line.ItemIsService || entry.value <= piecesLeft(entry);
  return isThere ? undefined : { message: overStock(entry) };
};

/** Some orders are delivered to the piece. */
const isOrdered: PiecesCheck = ({ app, line, use, value, voucher }) => {
  const order = voucher.delivered.get(line.ItemID);
  if (!order || use !== 'BonusQty' || !isDeliveredWith(app, voucher, 'toThePiece')) return undefined;
  return value > order.OrderItemBonusCustomCWQty ? { message: 'QtyExceedDeliveryOrderQty' } : undefined;
};

const isApproved: PiecesCheck = (entry) => notByPieces(entry, weightOf(entry));

/** The weight that comes with them has to be there as well. */
const isWeightInStock: PiecesCheck = (entry) =>
  isInStock({ ...entry, value: weightWith(entry, weightOf(entry)) });

/** A price that was allowed holds for a weight. */
const before = allowedBefore('Invoice').map(
  (check): PiecesCheck =>
    (entry) =>
      check({ ...entry, value: weightWith(entry, weightOf(entry)) }),
);

const sale = [isPromoted, isOffered, isOnCredit, isPriced] as const;
const counted = [isTakenOffByWeight, isCountedInStock, isOrdered, isApproved, isWeightInStock, isNotTooMuch];
const checks: Record<SoldUse, readonly PiecesCheck[]> = {
  ItemQty: [...sale, ...counted, ...before],
  BonusQty: [mayGiveBonus, ...sale, ...counted, isBonusApproved('Invoice', 'ItemBonusCWQty')],
};

export async function enterSoldPieces(entry: SoldEntry, asker: Asker<SoldEntry>): Promise<boolean> {
  const { line, place, use, value, voucher } = entry;
  if (!(await agree([isOpen, ...checks[use]], entry, asker))) return false;
  const taken = { [piecesOf[use]]: value, [use]: weightWith(entry, weightOf(entry)) };
  if (place) takeAt({ ...entry, part: 'Invoice', place }, taken);
  else voucher.enter(line, 'Invoice', taken);
  return true;
}
