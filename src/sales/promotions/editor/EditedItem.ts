import { MinIntValue } from '../../../core/utils/units.ts';
import type { PricedPart } from '../../model/kinds.ts';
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

  /** How much there is to give: in the van, of a certain batch perhaps, or in the warehouse. Nothing where there is no limit. */
  stockFor(part: PricedPart): number | undefined {
    const { item, line } = this;
    if (!line || line.ItemIsService || part === 'Return') return undefined;
    if (part === 'Order') return line.WHQty === MinIntValue ? undefined : line.WHQty;
    if (!item.BatchID) return line.VanQty;
    return line.Invoice.places.reduce(
      (sum, { BatchID, ExistQty }) => sum + (BatchID === item.BatchID ? ExistQty : 0),
      0,
    );
  }

  get result(): OutputItem {
    return { ...this.item, ItemQty: this.EditItemQty, ItemDiscount: this.EditItemDiscount };
  }
}
