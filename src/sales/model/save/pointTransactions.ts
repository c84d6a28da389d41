/** The points that a voucher takes from its customer or gives back to him, each with the transaction in which they were earned. */
import { sumOf } from '../../../base/arrays.ts';
import { round } from '../../../core/utils/numbers.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import type { PointTransaction } from '../../../data/tables/loyaltyProgrammes.ts';
import { getSpendablePoints } from '../../../ui/payment/points.ts';
import { getCustomerloyaltyPointTransactionBalance } from '../../promotions/pointBalance.ts';
import { pointsOn } from '../returns/earlierSales.ts';
import type { Voucher } from '../Voucher.ts';
import { voucherPayment } from '../voucherPayment.ts';
import type { Draft } from './saveVoucher.ts';

type Document = { VouTypeID: number; VouNumber: string };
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
type Facts = Pick<Draft, 'app' | 'stamp' | 'voucher'>;

/** What is paid with points. `worth` is all that he has, where that is too little. */
export async function spentPoints(
  tx: Transaction,
  facts: Facts,
): Promise<{ moves: PointMove[]; worth?: number }> {
  const { app, stamp, voucher } = facts;
  const { invoice } = stamp.numbers;
  const value = voucherPayment(voucher).customerLoyaltyRemainingBalance;
  if (!invoice || value <= 0) return { moves: [] };
  const points = await getSpendablePoints(app, tx, voucher.terms.CustomerID);
  const { left, moves } = share(facts, invoice, -value, points, ({ ValueLeft }) => ValueLeft);
  return left > 0 ? { moves, worth: sumOf(points, ({ ValueLeft }) => ValueLeft) } : { moves };
}

/** Goods that points have paid for in part bring these points back. */
export async function returnedPoints(tx: Transaction, facts: Facts): Promise<PointMove[]> {
  const { app, stamp, voucher } = facts;
  const { return: document } = stamp.numbers;
  const { CustomerID } = voucher.terms;
  const moves: PointMove[] = [];
  for (const [invoice, value] of document ? paidWithPoints(voucher) : []) {
    const used = await getCustomerloyaltyPointTransactionBalance(app, tx, CustomerID, invoice);
    const earned = used.TransactionRefRecord;
    moves.push(...share(facts, document!, value, earned, ({ RemPointValue }) => -RemPointValue).moves);
  }
  return moves;
}

/** By the numbers of the invoices that the goods come back from. */
function paidWithPoints({ filled, kind, rfi, terms, totals }: Voucher): [invoice: string, value: number][] {
  // What he only asks to give back he still has.
  if (kind.isReturnRequest) return [];
  const sales = filled.flatMap((line) => line.Return.sales);
  const numbers = [...new Set(sales.map(({ InvoiceNumber }) => InvoiceNumber))];
  const paid = numbers.map((invoice): [string, number] => [
    invoice,
    terms.toMoney(pointsOn(sales.filter(({ InvoiceNumber }) => InvoiceNumber === invoice))),
  ]);
  const whole: [string, number][] = rfi
    ? [[rfi.InvoiceHeader.InvoiceNumber, totals.ReturnLoyaltyDiscountVal]]
    : paid;
  return whole.filter(([, value]) => value > 0);
}

export const movesPoints = (voucher: Voucher): boolean =>
  voucherPayment(voucher).customerLoyaltyRemainingBalance > 0 || paidWithPoints(voucher).length > 0;

/** Shares a value out among the transactions, in their order; below 0 it is taken from them. */
function share<T extends Earned>(
  { stamp, voucher: { terms } }: Facts,
  document: Document,
  value: number,
  earned: readonly T[],
  mostOf: (one: T) => number,
): { moves: PointMove[]; left: number } {
  const sign = Math.sign(value);
  let left = Math.abs(value);
  const moves: PointMove[] = [];
  for (const one of earned) {
    const taken = terms.toMoney(Math.min(left, mostOf(one)));
    if (taken <= 0) continue;
    left = terms.toMoney(left - taken);
    moves.push({
      PointTransactionID: crypto.randomUUID(),
      CustomerID: terms.CustomerID,
      LoyaltyProgramID: one.LoyaltyProgramID,
      LoyaltyProgramTierID: one.LoyaltyProgramTierID,
      LoyaltyProgramTierPointValue: one.LoyaltyProgramTierPointValue,
      DocumentTypeID: document.VouTypeID,
      DocumentNumber: document.VouNumber,
      PointQty: sign * round(taken / one.LoyaltyProgramTierPointValue, 6),
      PointValue: sign * taken,
      PointExpiryDate: one.PointExpiryDate,
      PointTransactionDate: stamp.date,
      PointTransactionFiscDate: stamp.fiscDate,
      RefPointTransactionID: one.PointTransactionID,
      RefPointTransactionDate: one.PointTransactionDate,
    });
  }
  return { moves, left };
}
