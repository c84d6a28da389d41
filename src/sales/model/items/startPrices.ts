/**
 * What a line costs before anybody changes it: by the customer's price list, with the taxes that he pays. What was ordered costs
 * what was agreed then, and what comes back from an invoice what it did there.
 */
import { exact } from '../../../core/utils/numbers.ts';
import { normalUnits } from '../../../core/utils/units.ts';
import type { OrderedLine } from '../delivery/delivery.ts';
import type { PricedPart } from '../kinds.ts';
import type { OfferedItem } from '../lines.ts';
import type { PartEntries, PartLine } from '../partFields.ts';
import { averageOf, type EarlierSale } from '../returns/earlierSales.ts';
import type { Terms } from '../terms.ts';

export function startPrices(
  item: OfferedItem & { readonly Return?: Pick<PartLine, 'sales'> },
  part: PricedPart,
  terms: Terms,
  /** What comes back from several invoices costs what its parts did. */
  sales: readonly EarlierSale[] = (part === 'Return' && item.rfmi && item.Return?.sales) || [],
): Partial<PartEntries> {
  const ItemTaxPer = exact(
    terms.taxes[0] * item.ItemTax1 + terms.taxes[1] * item.ItemTax2 + terms.taxes[2] * item.ItemTax3,
  );
  // What is only exchanged costs what it did, whatever the price is today.
  const isExchanged = part === 'Invoice' && item.rfi && item.DisableSoldQtyWhenReplacement === 1;
  if (isExchanged) return soldPrices(item, item.rfi!.InvoiceItemPrice, item.rfi!);
  const isReturn = part === 'Return';
  if (!isReturn && item.ordered) return orderedPrices(item, item.ordered);
  if (isReturn && item.rfi) return soldPrices(item, item.rfi.InvoiceItemPrice, item.rfi);
  const average =
    isReturn && item.rfmi ? averageOf(sales.length > 0 ? sales : item.rfmi.slice(0, 1)) : undefined;
  if (average) return soldPrices(item, average.ItemPrice, average);
  const prices = isReturn ? item.returning : item.selling;
  if (!prices) return { ItemTaxPer };
  const list = isReturn ? 'PListReturnPrice' : 'PListSellPrice';
  const { [`${list}1` as const]: ofSmallest } = prices;
  const { count, packs } = normalUnits(item);
  // A list may leave out what follows from the smallest unit.
  const priceOf = (unit: 2 | 3 | 4): number =>
    prices[`${list}${unit}`] ??
    (unit <= count && ofSmallest >= 0 ? exact(ofSmallest * packs[unit - 1]!) : -1);
  return {
    ItemTaxPer,
    ItemPriceUnit1: ofSmallest,
    ItemPriceUnit2: priceOf(2),
    ItemPriceUnit3: priceOf(3),
    ItemPriceUnit4: priceOf(4),
    CashDiscountPer: prices.PListCashDiscountPer,
    ItemDiscountPer: terms.isDiscountOnlyGranted && !isReturn ? 0 : prices.PListOtherDiscountPer,
    ExtrachargePer: isReturn ? 0 : prices.PListExtrachargePer,
  };
}

/** The cash discount is earned by whoever pays now, unless it was offered. */
function orderedPrices(item: OfferedItem, ordered: OrderedLine): Partial<PartEntries> {
  const rates = {
    CashDiscountPer: ordered.OrderCashDiscountPer ?? item.selling?.PListCashDiscountPer ?? 0,
    ItemDiscountPer: ordered.OrderItemDiscountPer,
    ItemTaxPer: ordered.OrderItemTaxPer,
  };
  const prices = soldPrices(item, ordered.OrderItemPrice, rates);
  return { ...prices, ExtrachargePer: ordered.OrderItemExtraChargePer };
}

type Rates = Pick<PartEntries, 'CashDiscountPer' | 'ItemDiscountPer' | 'ItemTaxPer'>;

function soldPrices(item: OfferedItem, price: number, rates: Rates): Partial<PartEntries> {
  const { count, packs } = normalUnits(item);
  const priceOf = (unit: number): number =>
    unit <= count && price >= 0 ? exact(price * packs[unit - 1]!) : -1;
  const { CashDiscountPer, ItemDiscountPer, ItemTaxPer } = rates;
  return {
    ...{ ItemPriceUnit1: priceOf(1), ItemPriceUnit2: priceOf(2) },
    ...{ ItemPriceUnit3: priceOf(3), ItemPriceUnit4: priceOf(4) },
    ...{ CashDiscountPer, ItemDiscountPer, ItemTaxPer },
  };
}
