/**
 * Shares an amount of money out by weights, such as a discount by the values of the lines. The shares are money too, and the
 * last one takes what rounding leaves over: together they are the amount, to the cent. What weighs nothing gets nothing.
 */
import { sumOf } from './arrays.ts';
export function spread(
  amount: number,
  weights: readonly number[],
  toMoney: (value: number) => number,
): number[] {
  const total = sumOf(weights, (weight) => Math.max(0, weight));
  const shares = weights.map((weight) => (weight > 0 ? toMoney((weight / total) * amount) : 0));
  let left = toMoney(shares.reduce((rest, share) => rest - share, amount));
  // Over many lines the rest may be more than the last one can bear: a small line must not end below nothing.
  for (let index = shares.length - 1; index >= 0 && left !== 0; index--) {
    const weight = weights[index]!;
    if (weight <= 0) continue;
    const most = amount <= total ? Math.max(weight, shares[index]!) : Number.POSITIVE_INFINITY;
    const share = Math.min(Math.max(toMoney(shares[index]! + left), 0), most);
    left = toMoney(left - (share - shares[index]!));
    shares[index] = share;
  }
  return shares;
}
