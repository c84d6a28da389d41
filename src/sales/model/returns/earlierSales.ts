/**
 * Goods may come back from several invoices of the customer at once. Each costs what it did when it was sold, beginning with the
 * newest sale that has any left.
 */
import { sumOf } from '../../../base/arrays.ts';
import { exact } from '../../../core/utils/numbers.ts';
import type { PartEntries, PartValues, Promoted } from '../partFields.ts';
import type { SoldLine } from './earlierInvoice.ts';

/** An item on one of the customer's invoices. */
export interface EarlierSale
  extends Pick<
    SoldLine,
    'CashDiscountPer' | 'ofPiece' | 'isGiven' | 'ItemDiscountPer' | 'ItemTaxPer' | 'taxRounding'
  > {
  ItemID: number;
  /** 0 where the company has not told it yet. */
  InvoiceID: number;
  InvoiceType: number;
  InvoiceNumber: string;
  InvoiceDate: string;
  /** How much of it may still come back, in the smallest unit. */
  ItemQty: number;
  /** Of the smallest unit, with the rates that held. */
  ItemPrice: number;
  /** What promotions and the customer's points took off each of it, as far as that is known. Promotions are part of the discount. */
  promotionVal?: number;
  pointsVal?: number;
}

/** So much of a sale comes back, for what it is worth. */
export interface ReturnedPart extends EarlierSale {
  worth: PartEntries & Promoted & PartValues;
}

type Sales = readonly EarlierSale[];

export const quantityOf = (sales: Sales): number => sumOf(sales, ({ ItemQty }) => ItemQty);

/** Tells the invoices apart, also those that have no id yet. */
export const nameOf = ({ InvoiceNumber, InvoiceType }: Pick<EarlierSale, 'InvoiceNumber' | 'InvoiceType'>) =>
  `${InvoiceType}/${InvoiceNumber}`;

/** How much the salesman takes back from each sale, by the names of their invoices. */
export type ChosenSales = Readonly<Record<string, number>>;

/** The sales that a quantity comes back from, each with its part of it: those that were chosen, then the first. */
export function salesFor(sales: Sales, quantity: number, chosen: ChosenSales = {}): EarlierSale[] {
  let left = quantity;
  const take = (most: number): number => {
    const taken = Math.max(0, Math.min(left, most));
    left -= taken;
    return taken;
  };
  // A voucher that was begun with an earlier version names them by their ids.
  const chosenOf = (sale: EarlierSale) => chosen[nameOf(sale)] ?? chosen[sale.InvoiceID] ?? 0;
  const wanted = sales.map((sale) => take(Math.min(chosenOf(sale), sale.ItemQty)));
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
