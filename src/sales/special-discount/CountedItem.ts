/** An item with a quantity, of whose value a share counts: it covers the cost of a promotion, or is the discount on the item. */
import type { Item } from '../../data/tables/items.ts';
import type { Line } from '../model/lines.ts';

// The keypad finds the units of the item beside its quantity.
export interface CountedItem extends Item {}
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the constructor copies them
export class CountedItem {
  readonly ItemPriceUnit1: number;
  readonly rate: number;
  ItemQty = 0;
  readonly #toMoney: (value: number) => number;

  constructor(line: Line, rate: number, toMoney: (value: number) => number) {
    Object.assign(this, line);
    this.ItemPriceUnit1 = line.InvoiceItemPriceUnit1;
    this.rate = rate;
    this.#toMoney = toMoney;
  }

  get ItemTotalValue(): number {
    return this.#toMoney(this.ItemQty * this.ItemPriceUnit1);
  }
  get rateValue(): number {
    return this.#toMoney(this.ItemTotalValue * this.rate);
  }
}
