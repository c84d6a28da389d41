/**
 * Shares an amount of money out by weights, such as a discount by the values of the lines. The shares are money too, and the
 * last one takes what rounding leaves over: together they are the amount, to the cent. What weighs nothing gets nothing.
 */
export function spread(
  amount: number,
  weights: readonly number[],
  toMoney: (value: number) => number,
): number[] {
  const total = weights.reduce((sum, weight) => sum + Math.max(0, weight), 0);
  const shares = weights.map((weight) => (weight > 0 ? toMoney((weight / total) * amount) : 0));
  const last = weights.findLastIndex((weight) => weight > 0);
  if (last >= 0) {
    const others = shares.reduce((sum, share, index) => (index === last ? sum : sum + share), 0);
    shares[last] = toMoney(amount - others);
  }
  return shares;
}
