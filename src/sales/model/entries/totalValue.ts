/** How much a customer gets for his money: the quantity that comes closest to a value of the line. */
import { exact } from '../../../core/utils/numbers.ts';
import type { Line } from '../lines.ts';

/** Nothing where the goods cost nothing. */
export function quantityFor({ Invoice, ItemTaxExciseVal }: Line, total: number): number | undefined {
  const { CashDiscountPer, ItemDiscountPer, ItemPriceUnit1, ItemTaxPer } = Invoice;
  const ofOne =
    (ItemPriceUnit1 + ItemTaxExciseVal) * (1 - ItemDiscountPer - CashDiscountPer) * (1 + ItemTaxPer);
  return ofOne > 0 ? Math.round(exact(total / ofOne)) : undefined;
}
