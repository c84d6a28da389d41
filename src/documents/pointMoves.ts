/** Points that a document takes from its customer or gives back to him, each with the transaction in which they were earned. */
import type { App } from '../app.ts';
import { sumOf } from '../base/arrays.ts';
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
