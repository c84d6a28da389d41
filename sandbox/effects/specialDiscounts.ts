/** What salesmen have granted is gone from their budgets. */
import type { DiscountBudget, SpecialDiscount } from '../../src/data/tables/specialDiscounts.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';

/**
 * Adds the value of each granted discount to the budget with the same id. It adds to what the
 * budget already has, so the data must not contain these grants yet.
 */
export default effect((data, { uploaded }) => {
  const granted = uploaded<SpecialDiscount>('bfruSpecialDiscount');
  for (const budget of tableOf<DiscountBudget>(data, 'bfrdSpecialDiscountInvoiceBudgetDef')) {
    const { SpecialDiscountInvoiceBudgetID: id } = budget;
    for (const discount of granted)
      if (discount.SpecialDiscountInvoiceBudgetID === id)
        budget.IssuedDiscount += discount.SpecialDiscountInvoiceDiscountVal;
  }
});
