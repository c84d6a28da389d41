import type { Line } from '../../model/lines.ts';
import type { OutputItem } from '../engine/earned.ts';

/** An item of an output while the salesman changes what it gives. */
export class EditedItem {
  readonly item: OutputItem;
  /** None of points. */
  readonly line: Line | undefined;
  EditItemQty: number;
  EditItemDiscount: number;

  constructor(item: OutputItem, line: Line | undefined) {
    this.item = item;
    this.line = line;
    this.EditItemQty = item.ItemQty;
    this.EditItemDiscount = item.ItemDiscount;
  }

  get result(): OutputItem {
    return { ...this.item, ItemQty: this.EditItemQty, ItemDiscount: this.EditItemDiscount };
  }
}
