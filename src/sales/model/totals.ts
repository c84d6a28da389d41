/** The totals of a voucher, by the names that its pages, papers and documents know: `totals.InvoiceItemTotalVal`. */
import { sumOf } from '../../base/arrays.ts';
import type { TaxGroup } from '../../core/product/pricing.ts';
import { PRICED_PARTS } from './entered.ts';
import { type Header, type PartHeader, partHeader } from './header.ts';
import type { PricedPart, VoucherKind } from './kinds.ts';
import type { Line } from './lines.ts';
import { paysTaxes } from './lineValues.ts';
import type { PartLine } from './partFields.ts';
import type { Terms } from './terms.ts';

/**
 * Summed as they are, without rounding to money; each total bears the name of its line field.
 */
const quantities = ['ItemQty', 'BonusQty', 'ProQty', 'TotalQty', 'ItemOrderedQty'] as const;

/** The totals in money, each with the value of the lines that it adds up. */
const values = {
  ItemQtyPriceVal: 'ItemQtyPriceVal',
  BonusQtyPriceVal: 'BonusQtyPriceVal',
  CashDiscountVal: 'CashDiscountVal',
  ItemDiscountVal: 'ItemDiscountVal',
  HeaderDiscountVal: 'HeaderDiscountVal',
  ProDiscount: 'ProDiscount',
  LoyaltyDiscountVal: 'ItemLoyaltyDiscountVal',
  TotalDiscountVal: 'ItemTotalDiscountVal',
  ExtrachargeVal: 'ExtrachargeVal',
  TaxExciseItemVal: 'ItemTaxExciseItemVal',
  TaxExciseBonusActualVal: 'ItemTaxExciseBonusActualVal',
  TaxExciseBonusVal: 'ItemTaxExciseBonusVal',
  TaxExciseTotalVal: 'ItemTaxExciseTotalVal',
  ItemAfterDiscountTaxVal: 'ItemAfterDiscountTaxVal',
  ItemTaxVal: 'ItemTaxVal',
  ItemStampTaxVal: 'ItemStampVal',
  ItemTotalVal: 'ItemTotalVal',
  CNDiscount: 'CNDiscount',
  CNDiscountTax: 'CNDiscountTax',
} as const satisfies Record<string, keyof PartLine>;

/**
 * The names come from the two tables above, so an entry added there reaches both the type and the
 * sums.
 */
export type PartTotals = Record<(typeof quantities)[number] | keyof typeof values | 'Count', number>;
type Named<P extends string> = { readonly [Name in keyof PartTotals as `${P}${Name}`]: number };

export interface Totals extends Named<'Invoice'>, Named<'Return'>, Named<'Order'> {
  /** Sold less returned. */
  readonly TotaLValue: number;
  /**
   * An item that is both sold and returned counts twice; ordered lines do not count.
   */
  readonly NumberOfItems: number;
}

/** What the customer pays: for what he orders, or for what he buys less what he gives back. Of a return alone, what he gets. */
export function amountOf(
  { isGiftDelivery, isReturnRequest, parts: [first] }: VoucherKind,
  totals: Totals,
): number {
  // The invoice that they were promised with has paid for them.
  if (isGiftDelivery) return 0;
  if (first === 'Return') return totals.ReturnItemTotalVal;
  // Goods of a request are still with the customer and take nothing off: with 100 bought and 30 to
  // give back he pays 100, otherwise 70.
  return totals.OrderItemTotalVal + (isReturnRequest ? totals.InvoiceItemTotalVal : totals.TotaLValue);
}

/**
 * Adds up each priced part by itself, with the header that `partHeader` gives for it, and puts the
 * part's name before each total: `ItemTotalVal` of `Return` becomes `ReturnItemTotalVal`.
 */
export function totalsOf(
  parts: Readonly<Record<PricedPart, ReadonlyMap<Line, PartLine>>>,
  header: Readonly<Header>,
  terms: Terms,
): Totals {
  const totals = Object.fromEntries(
    PRICED_PARTS.flatMap((part) =>
      Object.entries(partTotals(part, [...parts[part].values()], partHeader(part, header), terms)).map(
        ([name, total]) => [`${part}${name}`, total],
      ),
    ),
  ) as unknown as Totals;
  // Both totals are rounded, but their difference may not be: 0.3 − 0.1 gives 0.19999999999999998
  // until `toMoney` makes it 0.2.
  return {
    ...totals,
    TotaLValue: terms.toMoney(totals.InvoiceItemTotalVal - totals.ReturnItemTotalVal),
    NumberOfItems: totals.InvoiceCount + totals.ReturnCount,
  };
}

function partTotals(
  part: PricedPart,
  lines: readonly PartLine[],
  header: PartHeader,
  terms: Terms,
): PartTotals {
  // The table of values is checked for names of `PartLine`, not for numbers, hence the cast: a
  // field named there has to be numeric.
  const sum = (field: keyof PartLine): number => sumOf(lines, (line) => line[field] as number);
  // A line with nothing but `ProQty` is not counted, though its values are summed. Money is
  // rounded once, after adding: with three decimals, three lines of 0.3334 make 1.0002 and so 1.
  const totals = {
    Count: lines.filter(({ ItemQty, BonusQty }) => ItemQty > 0 || BonusQty > 0).length,
    ...Object.fromEntries(quantities.map((name) => [name, sum(name)])),
    ...Object.fromEntries(Object.entries(values).map(([name, field]) => [name, terms.toMoney(sum(field))])),
  } as PartTotals;
  // Returns and orders keep the sums of their lines, as does an invoice without e-invoicing.
  if (part !== 'Invoice' || !terms.isEInvoicing()) return totals;
  const { totalItemTaxVal, totalItemTotalVal } = terms.taxByRate(taxGroups(lines, terms));
  // The tax by rate is taken in either case, but the total by rate only where `paysTaxes` holds;
  // otherwise the sum of the lines stands.
  const ItemTotalVal = paysTaxes(header, terms) ? totalItemTotalVal : totals.ItemTotalVal;
  return { ...totals, ItemTaxVal: totalItemTaxVal, ItemTotalVal };
}

/**
 * One group for each rate: goods of 10 and 5 at 0.15 and of 4 at 0 give 15 and 4. Rates share a
 * group only if they are exactly equal.
 */
function taxGroups(lines: readonly PartLine[], { toMoney }: Terms): Map<number, TaxGroup> {
  const groups = new Map<number, TaxGroup>();
  for (const line of lines) {
    const group = groups.get(line.ItemTaxPer);
    // The first line of a rate starts from 0. Each step is rounded, unlike in `partTotals`: three
    // lines of 0.3334 give 0.333, 0.666 and 0.999, not 1.
    groups.set(line.ItemTaxPer, {
      totalItemQtyPriceVal: toMoney((group?.totalItemQtyPriceVal ?? 0) + line.ItemQtyPriceVal),
      totalExtrachargeVal: toMoney((group?.totalExtrachargeVal ?? 0) + line.ExtrachargeVal),
      totalItemTotalDiscountVal: toMoney((group?.totalItemTotalDiscountVal ?? 0) + line.ItemTotalDiscountVal),
      totalItemTaxExciseTotalVal: toMoney(
        (group?.totalItemTaxExciseTotalVal ?? 0) + line.ItemTaxExciseTotalVal,
      ),
      totalItemTaxBonusVal: toMoney((group?.totalItemTaxBonusVal ?? 0) + line.ItemTaxBonusVal),
      totalItemStampVal: toMoney((group?.totalItemStampVal ?? 0) + line.ItemStampVal),
    });
  }
  return groups;
}
