/**
 * Goods may come back from several invoices of the customer at once. Each costs what it did when it was sold, beginning with the
 * newest sale that has any left.
 */
import { exact } from '../../core/utils/numbers.ts';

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
}

type Sales = readonly EarlierSale[];

export const quantityOf = (sales: Sales): number => sales.reduce((sum, { ItemQty }) => sum + ItemQty, 0);

/** The sales that a quantity comes back from, each with its part of it. */
export function salesFor(sales: Sales, quantity: number): EarlierSale[] {
  let left = quantity;
  return sales.flatMap((sale) => {
    const ItemQty = Math.min(left, sale.ItemQty);
    left -= ItemQty;
    return ItemQty > 0 ? { ...sale, ItemQty } : [];
  });
}

type Prices = Pick<EarlierSale, 'ItemPrice' | 'ItemDiscountPer' | 'CashDiscountPer' | 'ItemTaxPer'>;

/** What the quantity costs on average: together with its rates it comes to what its parts were sold for. */
export function averageOf(sales: Sales, quantity: number): Prices | undefined {
  const parts = quantity > 0 ? salesFor(sales, quantity) : sales.slice(0, 1);
  const [only, ...others] = parts;
  if (!only || others.length === 0) return only;
  const sum = (of: (sale: EarlierSale) => number) => parts.reduce((total, sale) => total + of(sale), 0);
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
