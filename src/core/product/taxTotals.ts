/**
 * The tax of a document as the authority adds it up: once for all lines of a rate, not line by line. The difference may be
 * a cent.
 */

/** What the lines of one tax rate add up to, each value rounded as money before. */
export interface TaxGroup {
  totalItemQtyPriceVal: number;
  totalExtrachargeVal: number;
  totalItemTotalDiscountVal: number;
  totalItemTaxExciseTotalVal: number;
  totalItemTaxBonusVal: number;
  totalItemStampVal: number;
}

export interface TaxTotals {
  totalItemTaxVal: number;
  totalItemTotalVal: number;
}

/** Rates are shares, such as 0.15. */
export function calculateTaxValue(
  groups: ReadonlyMap<number, TaxGroup>,
  toMoney: (value: number) => number,
): TaxTotals {
  const totals = { totalItemTaxVal: 0, totalItemTotalVal: 0 };
  for (const [rate, group] of groups) {
    // Sums of money are money: what lies behind its decimals is a trace of adding, and could tip the tax over.
    const base = toMoney(
      group.totalItemQtyPriceVal +
        group.totalExtrachargeVal -
        group.totalItemTotalDiscountVal +
        group.totalItemTaxExciseTotalVal,
    );
    const tax = toMoney(base * rate + group.totalItemTaxBonusVal);
    totals.totalItemTaxVal = toMoney(totals.totalItemTaxVal + tax);
    totals.totalItemTotalVal = toMoney(
      totals.totalItemTotalVal + toMoney(base + tax + group.totalItemStampVal),
    );
  }
  return totals;
}
