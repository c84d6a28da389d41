/**
 * Goods may come back from several invoices of the customer at once. Each costs what it did when it was sold, beginning with the
 * newest sale that has any left.
 */
import { sumOf } from '../../../base/sumOf.ts';
import { exact } from '../../../core/utils/numbers.ts';

/** An item on one of the customer's invoices. */
export interface EarlierSale {
  ItemID: number;
  InvoiceID: number;
  InvoiceType: number;
  InvoiceNumber: string;
  InvoiceDate: string;
  /** How much of it may still come back, in the smallest unit. */
  ItemQty: number;
  /** Of the smallest unit, with the rates that held. */
  ItemPrice: number;
  ItemDiscountPer: number;
  CashDiscountPer: number;
  ItemTaxPer: number;
  /** What the customer's points took off each of the smallest unit, as far as that is known. */
  pointsVal?: number;
}

type Sales = readonly EarlierSale[];

export const quantityOf = (sales: Sales): number => sumOf(sales, ({ ItemQty }) => ItemQty);

/** How much the salesman takes back from each sale, by the ids of their invoices. */
export type ChosenSales = Readonly<Record<number, number>>;

/** The sales that a quantity comes back from, each with its part of it: those that were chosen, then the first. */
export function salesFor(sales: Sales, quantity: number, chosen: ChosenSales = {}): EarlierSale[] {
  let left = quantity;
  const take = (most: number): number => {
    const taken = Math.max(0, Math.min(left, most));
    left -= taken;
    return taken;
  };
  const wanted = sales.map(({ InvoiceID, ItemQty }) => take(Math.min(chosen[InvoiceID] ?? 0, ItemQty)));
  return sales.flatMap((sale, index) => {
    const ItemQty = wanted[index]! + take(sale.ItemQty - wanted[index]!);
    return ItemQty > 0 ? { ...sale, ItemQty } : [];
  });
}

/** What his points had taken off all of these parts. */
export const pointsOn = (parts: Sales): number =>
  sumOf(parts, ({ ItemQty, pointsVal = 0 }) => ItemQty * pointsVal);

type Prices = Pick<EarlierSale, 'ItemPrice' | 'ItemDiscountPer' | 'CashDiscountPer' | 'ItemTaxPer'>;

/** What goods cost on average: together with its rates it comes to what the parts were sold for. */
export function averageOf(parts: Sales): Prices | undefined {
  const [only, ...others] = parts;
  if (!only || others.length === 0) return only;
  const sum = (of: (sale: EarlierSale) => number) => sumOf(parts, of);
  const value = (sale: EarlierSale) => sale.ItemQty * sale.ItemPrice;
  const net = (sale: EarlierSale) => value(sale) * (1 - sale.ItemDiscountPer - sale.CashDiscountPer);
  const share = (part: number, whole: number) => (whole ? part / whole : 0);
  return {
    ItemPrice: exact(share(sum(value), quantityOf(parts))),
    ItemDiscountPer: exact(
      share(
        sum((sale) => value(sale) * sale.ItemDiscountPer),
        sum(value),
      ),
    ),
    CashDiscountPer: exact(
      share(
        sum((sale) => value(sale) * sale.CashDiscountPer),
        sum(value),
      ),
    ),
    ItemTaxPer: exact(
      share(
        sum((sale) => net(sale) * sale.ItemTaxPer),
        sum(net),
      ),
    ),
  };
}
