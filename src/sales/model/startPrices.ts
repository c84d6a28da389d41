/** What a line costs before anybody changes it: by the customer's price list, with the taxes that he pays. */
import { exact } from '../../core/utils/numbers.ts';
import type { PricedPart } from './kinds.ts';
import type { OfferedItem } from './lines.ts';
import type { PartEntries } from './partFields.ts';
import type { Terms } from './terms.ts';

/**
 * Sales and returns read different price lists. An item without a list for this part still gets
 * its tax rate, but no price fields.
 */
export function startPrices(item: OfferedItem, part: PricedPart, terms: Terms): Partial<PartEntries> {
  // Each rate counts by its factor in the terms: factors 1, 0, 1 on rates 0.1, 0.05, 0.02 give
  // 0.12.
  const ItemTaxPer = exact(
    terms.taxes[0] * item.ItemTax1 + terms.taxes[1] * item.ItemTax2 + terms.taxes[2] * item.ItemTax3,
  );
  const isReturn = part === 'Return';
  const prices = isReturn ? item.returning : item.selling;
  if (!prices) return { ItemTaxPer };
  const list = isReturn ? 'PListReturnPrice' : 'PListSellPrice';
  // A missing price of units 2 to 4 becomes -1, so it differs from a price of 0. Returns keep the
  // list's discount but carry no extra charge.
  return {
    ItemTaxPer,
    ItemPriceUnit1: prices[`${list}1`],
    ItemPriceUnit2: prices[`${list}2`] ?? -1,
    ItemPriceUnit3: prices[`${list}3`] ?? -1,
    ItemPriceUnit4: prices[`${list}4`] ?? -1,
    CashDiscountPer: prices.PListCashDiscountPer,
    ItemDiscountPer: terms.isDiscountOnlyGranted && !isReturn ? 0 : prices.PListOtherDiscountPer,
    ExtrachargePer: isReturn ? 0 : prices.PListExtrachargePer,
  };
}
