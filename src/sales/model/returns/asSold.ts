/**
 * What comes back from earlier invoices is worth what was paid for it there. A line that comes back from several of them is worked out
 * part by part: each has its own price, discounts and taxes.
 */
import { sumOf } from '../../../base/arrays.ts';
import { spread } from '../../../base/spread.ts';
import { worthOf } from '../../../core/product/returnedBefore.ts';
import { exact } from '../../../core/utils/numbers.ts';
import type { EnteredPart } from '../EnteredLines.ts';
import type { Line, PartLine, PartValues } from '../lines.ts';
import type { Terms } from '../terms.ts';
import { startPrices } from '../unitPrices.ts';
import type { OfPiece, SoldLine } from './soldBefore.ts';
import { type EarlierSale, quantityOf } from './soldBefore.ts';

/** The part of a line that comes back from one sale. */
export interface LinePart {
  line: PartLine;
  sale?: EarlierSale | undefined;
}

const PRICES = [
  'ItemPriceUnit1',
  'ItemPriceUnit2',
  'ItemPriceUnit3',
  'ItemPriceUnit4',
  'CashDiscountPer',
  'ItemDiscountPer',
  'ItemTaxPer',
] as const;

/** A price that the salesman has entered holds for all parts. Free goods stand in the first. */
export function partsOf(
  line: Line,
  fields: PartLine,
  sales: readonly EarlierSale[],
  entered: EnteredPart,
  terms: Terms,
): LinePart[] {
  const last = sales.at(-1);
  if (!last) return [{ line: fields }];
  // Before the company has told where more of it comes from, that costs the same.
  const unknown = fields.ItemQty - quantityOf(sales);
  const parts = unknown > 0 ? [...sales, { ...last, ItemQty: unknown }] : sales;
  const discounts = spread(
    fields.ProDiscount,
    parts.map(({ ItemPrice, ItemQty }) => ItemPrice * ItemQty),
    terms.toMoney,
  );
  const pricesOf = (sale: EarlierSale): Partial<PartLine> => ({
    ...startPrices(line, 'Return', terms, [sale]),
    ...Object.fromEntries(PRICES.flatMap((name) => (name in entered ? [[name, entered[name]]] : []))),
  });
  return parts.map((sale, index) => ({
    sale,
    line: {
      ...fields,
      ...pricesOf(sale),
      ...(index > 0 && { BonusQty: 0, ProQty: 0, ItemBonusCWQty: 0, ItemProCWQty: 0 }),
      ItemQty: sale.ItemQty,
      ProDiscount: discounts[index]!,
    },
  }));
}

/** The values of a line, from those of its parts. Its prices and rates are their average. */
export function joinParts(
  fields: PartLine,
  parts: readonly LinePart[],
  worth: readonly PartValues[],
): PartLine {
  const [first] = worth as [PartValues];
  if (!parts[0]!.sale) return { ...fields, ...first };
  const names = Object.keys(first) as (keyof PartValues)[];
  const sums = names.map((name) => [name, exact(sumOf(worth, (values) => values[name]))]);
  const values = Object.fromEntries(sums) as PartValues;
  return {
    ...fields,
    ...values,
    ItemDiscountPer: fields.ItemDiscountPer,
    ItemLoyaltyDiscountPer: values.ItemQtyPriceVal
      ? exact(values.ItemLoyaltyDiscountVal / values.ItemQtyPriceVal)
      : 0,
    sales: parts.flatMap(({ line, sale }, index) =>
      sale ? { ...sale, worth: { ...line, ...worth[index]! } } : [],
    ),
  };
}

// What a part depends on besides its price ---------------------------------------------------------------------------

type Sold = Pick<EarlierSale, 'ofPiece' | 'isGiven' | 'ItemTaxPer' | 'pointsVal' | 'taxRounding'>;

const ofInvoice = ({ InvoiceItemLoyaltyDiscountVal = 0, InvoiceItemQty, ...sold }: SoldLine): Sold => ({
  ...sold,
  pointsVal: InvoiceItemQty > 0 ? InvoiceItemLoyaltyDiscountVal / InvoiceItemQty : 0,
});

/** What the values of a line depend on besides, where its goods were sold before. */
export interface OfSale {
  /** Of goods that come back: what points had taken off them. */
  returnedLoyaltyVal: number;
  /** What these were when the goods were sold, where nobody has changed their price. */
  asSold?: AsSold | undefined;
  /** They had been given away. */
  isGiven?: boolean | undefined;
  /** Of goods that come back: what their tax makes up for. */
  taxRounding?: number | undefined;
}

type AsSold = Partial<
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

export function termsOfSale(line: Line, { line: prices, sale }: LinePart, terms: Terms): OfSale {
  const sold = line.rfi ? ofInvoice(line.rfi) : sale;
  if (!sold) return { returnedLoyaltyVal: 0 };
  const start = startPrices(line, 'Return', terms, sale && [sale]);
  const isAsSold = (['ItemPriceUnit1', 'ItemDiscountPer', 'CashDiscountPer'] as const).every(
    (name) => prices[name] === start[name],
  );
  return {
    asSold: isAsSold && sold.ofPiece ? asSold(sold.ofPiece, prices, terms) : undefined,
    isGiven: sold.isGiven,
    returnedLoyaltyVal: worthOf(sold.pointsVal ?? 0, prices.ItemQty, terms.toMoney),
    taxRounding: taxRoundingOf(sold, prices, terms),
  };
}

function asSold(
  { cashDiscount, discounts, excise, freeExcise, freeTax, givenTax, spreadTax }: OfPiece,
  { BonusQty, ItemPriceUnit1, ItemQty, ProQty }: PartLine,
  { toMoney }: Terms,
): AsSold {
  const paid = (value: number) => worthOf(value, ItemQty, toMoney);
  const free = (value: number) => worthOf(value, BonusQty + ProQty, toMoney);
  return {
    ItemQtyPriceVal: paid(ItemPriceUnit1),
    CashDiscountVal: paid(cashDiscount),
    ItemDiscountVal: toMoney(sumOf(discounts, paid)),
    ItemTaxExciseItemVal: paid(excise),
    ItemTaxExciseBonusVal: free(freeExcise),
    ItemTaxBonusVal: toMoney(free(freeTax) + paid(givenTax) + paid(spreadTax)),
  };
}

/** Goods that leave for as many of the same, at the same price, are taxed as those are: an exchange costs nobody a cent. */
export function taxRoundingOfExchange(
  { rfi }: Line,
  prices: PartLine,
  returnedQty: number | undefined,
  terms: Terms,
): number | undefined {
  const isEven = prices.ItemQty === returnedQty && prices.ItemPriceUnit1 === rfi?.InvoiceItemPrice;
  return rfi && isEven ? taxRoundingOf(ofInvoice(rfi), prices, terms) : undefined;
}

/**
 * Together, all returns from an invoice bring back the tax that was paid, to the cent: each makes up for what was rounded before.
 * The tax authority wants each document to be right by itself.
 */
function taxRoundingOf(
  { ItemTaxPer, ofPiece, taxRounding: before = 0 }: Sold,
  prices: PartLine,
  { isEInvoicing, toMoney }: Terms,
): number {
  if (isEInvoicing() || prices.ItemTaxPer !== ItemTaxPer) return 0;
  const givenTax = (ofPiece?.givenTax ?? 0) * prices.ItemQty;
  const taxRounding = exact(before + givenTax - toMoney(givenTax));
  // More than a cent is a tax of another kind.
  return toMoney(Math.max(0, taxRounding) / 2) === 0 ? taxRounding : 0;
}
