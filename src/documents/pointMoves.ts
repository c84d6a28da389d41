/** Points that a document takes from its customer or gives back to him, each with the transaction in which they were earned. */
import type { App } from '../app.ts';
import { sumOf } from '../base/arrays.ts';
import { texts } from '../base/translations.ts';
import { pointText } from '../core/product/loyaltyPoints.ts';
import { movedPoints } from '../core/product/money.ts';
import type { DocumentName } from '../core/product/posting.ts';
import type { DocumentSave } from '../core/product/saveDocument.ts';
import { round } from '../core/utils/numbers.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import type { PointTransaction } from '../data/tables/loyaltyProgrammes.ts';
import { getSpendablePoints } from '../ui/payment/customerStanding.ts';

type Earned = Pick<
  PointTransaction,
  | 'PointTransactionID'
  | 'PointTransactionDate'
  | 'PointExpiryDate'
  | 'LoyaltyProgramID'
  | 'LoyaltyProgramTierID'
  | 'LoyaltyProgramTierPointValue'
>;

export type PointMove = Omit<PointTransaction, 'HHUserID'>;

/** The document that moves them. */
export interface PointDocument {
  document: DocumentName;
  CustomerID: number;
  date: string;
  fiscDate: string;
  toMoney(value: number): number;
}

/** Shares a value out among the transactions, in their order; below 0 it is taken from them. */
export function sharePoints<T extends Earned>(
  { CustomerID, date, document, fiscDate, toMoney }: PointDocument,
  value: number,
  earned: readonly T[],
  mostOf: (one: T) => number,
): { moves: PointMove[]; left: number } {
  const sign = Math.sign(value);
  let left = Math.abs(value);
  const moves: PointMove[] = [];
  for (const one of earned) {
    const taken = toMoney(Math.min(left, mostOf(one)));
    if (taken <= 0) continue;
    left = toMoney(left - taken);
    moves.push({
      PointTransactionID: crypto.randomUUID(),
      CustomerID,
      LoyaltyProgramID: one.LoyaltyProgramID,
      LoyaltyProgramTierID: one.LoyaltyProgramTierID,
      LoyaltyProgramTierPointValue: one.LoyaltyProgramTierPointValue,
      DocumentTypeID: document.VouTypeID,
      DocumentNumber: document.VouNumber,
      PointQty: sign * round(taken / one.LoyaltyProgramTierPointValue, 6),
      PointValue: sign * taken,
      PointExpiryDate: one.PointExpiryDate,
      PointTransactionDate: date,
      PointTransactionFiscDate: fiscDate,
      RefPointTransactionID: one.PointTransactionID,
      RefPointTransactionDate: one.PointTransactionDate,
    });
  }
  return { moves, left };
}

/** Points that are worth so much. `worth` is all that he has, where that is too little. */
export async function spendPoints(
  app: App,
  tx: Transaction,
  { value, ...document }: PointDocument & { value: number },
): Promise<{ moves: PointMove[]; worth?: number }> {
  const points = await getSpendablePoints(app, tx, document.CustomerID);
  const { left, moves } = sharePoints(document, -value, points, ({ ValueLeft }) => ValueLeft);
  return left > 0 ? { moves, worth: sumOf(points, ({ ValueLeft }) => ValueLeft) } : { moves };
}

export async function postPoints(save: DocumentSave, moves: readonly PointMove[]): Promise<void> {
  const { HHUserID } = save.madeBy;
  await save.insertData({ bfruLoyaltyProgramPointTransaction: moves.map((one) => ({ ...one, HHUserID })) });
  await save.post(moves.map(movedPoints));
}

// What he is told ----------------------------------------------------------------------------------------------------------

const names = texts({
  lost: ['Points taken back', 'النقاط المستردة', 'Points repris'],
  gained: ['Points earned', 'النقاط المكتسبة', 'Points gagnés'],
  redeemed: ['Points spent', 'النقاط المستخدمة', 'Points dépensés'],
  more: ['More points than before', 'صافي النقاط المضافة', 'Points en plus'],
  fewer: ['Fewer points than before', 'صافي النقاط المخصومة', 'Points en moins'],
});

/** What a document does to the customer's points, a line for each sum: he may ask before it is saved. Nothing where no points move. */
export function pointsTold(
  { core, utils }: App,
  quantities: readonly number[],
  /** Points for goods that come back. */
  lost = 0,
): string {
  const sum = (some: readonly number[]) =>
    round(
      sumOf(some, (quantity) => quantity),
      6,
    );
  const gained = sum(quantities.filter((quantity) => quantity > 0));
  const redeemed = -sum(quantities.filter((quantity) => quantity < 0));
  const net = round(gained - redeemed, 6);
  const lines = [
    [names.lost, lost, lost > 0],
    [names.gained, gained, gained > 0],
    [names.redeemed, redeemed, redeemed > 0],
    [net > 0 ? names.more : names.fewer, Math.abs(net), gained > 0 && redeemed > 0],
  ] as const;
  return lines
    .filter(([, , isTold]) => isTold)
    .map(([name, quantity]) => `${core.getText(name)}: ${pointText(utils, quantity)}<br>`)
    .join('');
}
