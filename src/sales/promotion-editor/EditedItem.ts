import { sumOf } from '../../base/arrays.ts';
import { exact } from '../../core/utils/numbers.ts';
import { MinIntValue } from '../../core/utils/units.ts';
import { guessedPieces } from '../model/entries/catchWeight.ts';
import type { Line } from '../model/lines.ts';
import type { PricedPart } from '../model/voucherKinds.ts';
import type { OutputItem } from '../promotions/engine/EarnedPromotion.ts';

/** An item of an output while the salesman changes what it gives. */
export class EditedItem {
  readonly item: OutputItem;
  /** The line of the item; points have none. */
  readonly line: Line | undefined;
  EditItemQty: number;
  EditItemDiscount: number;
  /** Pieces of what is given by weight, once somebody has counted them. */
  #counted: number | undefined;

  constructor(item: OutputItem, line: Line | undefined) {
    this.item = item;
    this.line = line;
    this.EditItemQty = item.ItemQty;
    this.EditItemDiscount = item.ItemDiscount;
    this.#counted = item.ItemCWProQty;
  }

  get isByWeight(): boolean {
    return Boolean(this.line?.IsCWItem);
  }

  /** The pieces of what is given by weight. Until they are counted, they are as many as usually weigh that much. */
  get ItemCWProQty(): number {
    if (!this.line || !this.isByWeight) return 0;
    return this.#counted ?? guessedPieces(this.line, this.EditItemQty);
  }

  /** Changes the quantity. The pieces of another weight have to be counted anew. */
  give(quantity: number): void {
    if (quantity !== this.EditItemQty) this.#counted = undefined;
    this.EditItemQty = quantity;
  }
  count(pieces: number): void {
    this.#counted = pieces;
  }

  /** How much there is to give: in the van, of a certain batch perhaps, or in the warehouse. Nothing where there is no limit. */
  stockFor(part: PricedPart): number | undefined {
    const { item, line } = this;
    if (!line || line.ItemIsService || part === 'Return') return undefined;
    if (part === 'Order') return line.WHQty === MinIntValue ? undefined : line.WHQty;
    if (!item.BatchID) return line.VanQty;
    return sumOf(line.Invoice.places, ({ BatchID, ExistQty }) => (BatchID === item.BatchID ? ExistQty : 0));
  }

  /** How much of a discount it can have. One that is shared out takes off no more than the item costs. */
  discountFor(part: PricedPart): number {
    const { item, line } = this;
    if (item.ProDiscount !== undefined || !line) return item.ProDiscount ?? 0;
    const { CNDiscount, ItemQtyPriceVal, ItemTotalDiscountVal } = line[part];
    return Math.max(0, exact(ItemQtyPriceVal - ItemTotalDiscountVal - CNDiscount + item.ItemDiscount));
  }

  get result(): OutputItem {
    const { ItemCWProQty: _, ...item } = this.item;
    return {
      ...item,
      ItemQty: this.EditItemQty,
      ItemDiscount: this.EditItemDiscount,
      ...(this.#counted !== undefined && { ItemCWProQty: this.#counted }),
    };
  }
}
