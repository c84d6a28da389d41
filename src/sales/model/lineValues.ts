/**
 * What the lines of one part are worth, from what was entered on them. They are computed together, since a discount or a
 * stamp tax on the whole voucher is spread over them.
 */
import { sumOf } from '../../base/arrays.ts';
import { spread } from '../../base/spread.ts';
import type { PricedItem } from '../../core/product/pricing.ts';
import { exact } from '../../core/utils/numbers.ts';
import { normalPack } from '../../core/utils/units.ts';
import type { PartHeader } from './header.ts';
import type { PricedPart } from './kinds.ts';
import type { PartEntries, PartLine, PartValues, Promoted } from './partFields.ts';
import type { Terms } from './terms.ts';

/** What the values of a line depend on besides what was entered: its units with their prices, and the excise. */
export interface TaxedItem extends PricedItem {
  ItemTaxExciseUnitID: number | null;
  ItemTaxExciseVal: number;
  ItemTaxExcisePer: number;
  /** 1: the salesman may lower what it costs, also by the customer's points. */
  AllowChangeDiscount: number | null;
  /** Of goods that come back: what points had taken off them. */
  returnedLoyaltyVal: number;
  /** What these were when the goods were sold, where nobody has changed their price. */
  asSold?: AsSold | undefined;
  /** They had been given away. */
  isGiven?: boolean | undefined;
  /** Of goods that come back: what their tax makes up for. */
  taxRounding?: number | undefined;
}

export type AsSold = Partial<
  Pick<
    PartValues,
    | 'ItemQtyPriceVal'
    | 'CashDiscountVal'
    | 'ItemDiscountVal'
    | 'ItemTaxExciseItemVal'
    | 'ItemTaxExciseBonusVal'
    | 'ItemTaxBonusVal'
  >
>;

/** What a line bears of the discounts and of the stamp tax on the whole voucher. */
interface Shares {
  discount?: number | undefined;
  loyalty?: number | undefined;
  stamp?: number | undefined;
}

/** A line with what it is worth before it bears its share of anything. */
export interface LoneLine {
  line: Readonly<PartLine>;
  item: TaxedItem;
  values: PartValues;
}

export const loneLine = (
  part: PricedPart,
  line: Readonly<PartLine>,
  item: TaxedItem,
  header: PartHeader,
  terms: Terms,
): LoneLine => ({ line, item, values: valuesOf(part, line, item, {}, header, terms) });

/** What a line comes to by itself, with its tax and before promotions. */
export const ownValue = ({ line, values }: LoneLine): number => {
  const { CashDiscountVal, ExtrachargeVal, ItemDiscountVal, ItemQtyPriceVal, ItemTaxExciseItemVal } = values;
  const net = ItemQtyPriceVal + ExtrachargeVal + ItemTaxExciseItemVal - CashDiscountVal - ItemDiscountVal;
  return net * (1 + line.ItemTaxPer);
};

export function lineValues(
  part: PricedPart,
  lines: readonly LoneLine[],
  header: PartHeader,
  terms: Terms,
): PartValues[] {
  const values = (shares: (index: number) => Shares) =>
    lines.map(({ item, line }, index) => valuesOf(part, line, item, shares(index), header, terms));
  const items = lines.map(({ item }) => item);
  const alone = lines.map((line) => line.values);
  const prices = alone.map(({ ItemQtyPriceVal }) => ItemQtyPriceVal);
  const stamps =
    part === 'Invoice' && terms.stampTaxValue
      ? spread(terms.stampTaxValue, prices, terms.toMoney)
      : undefined;
  const discounts = discountShares(part === 'Order' ? alone.map(leftOfOrderLine) : prices, header, terms);
  const shares = (index: number) => ({
    stamp: stamps?.[index],
    discount: discounts?.[index],
    loyalty: items[index]!.returnedLoyaltyVal,
  });
  const hasShares = stamps || discounts || items.some(({ returnedLoyaltyVal }) => returnedLoyaltyVal > 0);
  const discounted = hasShares ? values(shares) : alone;
  if (!header.LoyaltyDiscountVal) return discounted;
  const loyalty = loyaltyShares(discounted, items, header, terms);
  return values((index) => ({ ...shares(index), loyalty: loyalty[index] }));
}

/** Points take off what is left after all other discounts, and no more than that. */
function loyaltyShares(
  lines: readonly PartValues[],
  items: readonly TaxedItem[],
  { LoyaltyDiscountVal }: PartHeader,
  { toMoney }: Terms,
): number[] {
  const left = lines.map(({ ItemQtyPriceVal, ItemTotalDiscountVal }, index) =>
    items[index]!.AllowChangeDiscount ? Math.max(0, toMoney(ItemQtyPriceVal - ItemTotalDiscountVal)) : 0,
  );
  const most = toMoney(sumOf(left, (value) => value));
  return spread(Math.min(LoyaltyDiscountVal, most), left, toMoney);
}

function discountShares(
  bases: readonly number[],
  { DiscountPer, DiscountVal }: PartHeader,
  { toMoney }: Terms,
): number[] | undefined {
  if (DiscountVal) return spread(DiscountVal, bases, toMoney);
  return DiscountPer ? bases.map((base) => toMoney(base * DiscountPer)) : undefined;
}

/** On orders the discount is given on what the customer would pay without it. */
const leftOfOrderLine = (line: PartValues): number =>
  line.ItemQtyPriceVal - line.ItemDiscountVal + line.ItemTaxExciseTotalVal + line.ItemAfterDiscountTaxVal;

/** Of what is given away the company may pay the taxes too. */
export const paysTaxes = (
  { isFree }: Pick<PartHeader, 'isFree'>,
  { isTaxFreeInvoicePaidByCustomer }: Terms,
): boolean => !isFree || isTaxFreeInvoicePaidByCustomer;

function valuesOf(
  part: PricedPart,
  line: Readonly<PartEntries & Promoted>,
  item: TaxedItem,
  { discount, loyalty: ItemLoyaltyDiscountVal = 0, stamp = 0 }: Shares,
  header: PartHeader,
  terms: Terms,
): PartValues {
  const { allowsDelayedChecks } = header;
  // What was given away comes back as such, with the taxes that were paid for it.
  const isFree = header.isFree || Boolean(item.isGiven);
  const { toMoney } = terms;
  const { asSold = {} } = item;
  const { ItemQty, ItemTaxPer } = line;
  const freeQty = line.BonusQty + line.ProQty;
  const ItemQtyPriceVal = asSold.ItemQtyPriceVal ?? terms.priceOf(item, ItemQty);
  const BonusQtyPriceVal = freeQty ? terms.priceOf(item, freeQty) : 0;
  const hasExtraCharge = part !== 'Return' && !isFree && line.ExtrachargePer !== 0;
  const ExtrachargeVal = hasExtraCharge
    ? toMoney(line.ExtrachargePer * terms.chargedPriceOf(item, ItemQty))
    : 0;

  const ItemTaxExciseItemVal = asSold.ItemTaxExciseItemVal ?? exciseOn(item, ItemQty, ItemQtyPriceVal, terms);
  const ItemTaxExciseBonusActualVal = exciseOn(item, freeQty, BonusQtyPriceVal, terms);
  const ItemTaxExciseBonusVal =
    asSold.ItemTaxExciseBonusVal ?? (terms.isTaxExciseBonusPaidByCustomer ? ItemTaxExciseBonusActualVal : 0);
  const ItemTaxExciseTotalVal = toMoney(ItemTaxExciseItemVal + ItemTaxExciseBonusVal);

  // On invoices a discount on the whole stands in the place of the line's own; on orders it follows after the tax.
  const isOrder = part === 'Order';
  const CashDiscountVal =
    allowsDelayedChecks || isFree
      ? 0
      : (asSold.CashDiscountVal ?? toMoney(ItemQtyPriceVal * line.CashDiscountPer));
  const ownDiscountVal = isFree
    ? ItemQtyPriceVal
    : (asSold.ItemDiscountVal ?? toMoney(ItemQtyPriceVal * line.ItemDiscountPer));
  const isReplaced = isFree || (!isOrder && discount !== undefined);
  // Two discounts that are rounded up must not come to more than the goods.
  const ItemDiscountVal = Math.min(
    isOrder ? ownDiscountVal : (discount ?? ownDiscountVal),
    toMoney(ItemQtyPriceVal - CashDiscountVal),
  );
  const afterDiscount = toMoney(ItemQtyPriceVal - ItemDiscountVal + ItemTaxExciseTotalVal);
  const ItemAfterDiscountTaxVal = toMoney(afterDiscount * ItemTaxPer);
  const left =
    ItemQtyPriceVal +
    ExtrachargeVal +
    ItemTaxExciseTotalVal -
    (CashDiscountVal + ItemDiscountVal + line.ProDiscount);
  const HeaderDiscountVal =
    isOrder && discount ? Math.min(toMoney(discount / (1 + ItemTaxPer)), toMoney(Math.max(0, left))) : 0;
  const ItemTotalDiscountVal = toMoney(
    CashDiscountVal + ItemDiscountVal + line.ProDiscount + HeaderDiscountVal + ItemLoyaltyDiscountVal,
  );

  const net = toMoney(ItemQtyPriceVal + ExtrachargeVal - ItemTotalDiscountVal + ItemTaxExciseTotalVal);
  // What is given away may still be taxed by its price.
  const taxedFreeVal =
    (terms.isTaxBonusApplicable ? BonusQtyPriceVal : 0) +
    (isFree && terms.isTaxFreeInvoiceApplicable ? ItemQtyPriceVal : 0);
  const ItemTaxBonusVal = asSold.ItemTaxBonusVal ?? toMoney(taxedFreeVal * ItemTaxPer);
  const tax = net * ItemTaxPer + ItemTaxBonusVal;
  // It takes off no more than there is.
  const rounding = net > 0 && tax > 0 ? Math.max(-tax, item.taxRounding ?? 0) : 0;
  const ItemTaxVal = toMoney(tax + rounding);
  return {
    TotalQty: ItemQty + freeQty,
    ItemBonusTotalCWQty: line.ItemBonusCWQty + line.ItemProCWQty,
    ItemQtyPriceVal,
    BonusQtyPriceVal,
    CashDiscountVal,
    ItemDiscountPer: isReplaced ? shareOf(ItemDiscountVal, ItemQtyPriceVal) : line.ItemDiscountPer,
    ItemDiscountVal,
    HeaderDiscountPer: isOrder && discount ? shareOf(discount, afterDiscount + ItemAfterDiscountTaxVal) : 0,
    HeaderDiscountVal,
    ItemLoyaltyDiscountPer: shareOf(ItemLoyaltyDiscountVal, ItemQtyPriceVal),
    ItemLoyaltyDiscountVal,
    ItemTotalDiscountVal,
    ExtrachargeVal,
    ItemTaxExciseItemVal,
    ItemTaxExciseBonusActualVal,
    ItemTaxExciseBonusVal,
    ItemTaxExciseTotalVal,
    ItemTaxBonusVal,
    ItemAfterDiscountTaxVal,
    ItemTaxVal,
    ItemStampVal: stamp,
    ItemTotalVal: toMoney((paysTaxes({ isFree }, terms) ? net + ItemTaxVal : 0) + stamp),
  };
}

const shareOf = (part: number, whole: number): number => (whole ? exact(part / whole) : 0);

/** So much for each unit that the excise is counted in, and a share of the value. */
function exciseOn(item: TaxedItem, quantity: number, value: number, terms: Terms): number {
  if (!terms.isTaxExciseApplicable || quantity === 0) return 0;
  const units = quantity / normalPack(item, item.ItemTaxExciseUnitID);
  return terms.toMoney(units * item.ItemTaxExciseVal + value * item.ItemTaxExcisePer);
}
