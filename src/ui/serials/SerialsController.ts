/**
 * The serials of one item: typed one by one, as a range, or scanned. The list that lies in the opener's store is worked on
 * directly; at the end their number goes into the item's record.
 *
 * Two dialogs do this. In one of them all serials of the list count, in the other those that are ticked.
 */
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { DialogConfig } from '../../core/screens/ScreenStack.ts';
import { serialRange } from '../../core/utils/serialRange.ts';
import type { RecordStore } from '../../data/RecordStore.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';

export interface ItemSerial {
  ItemID: number;
  ItemBatch: string;
  /** 1 where it belongs to that count. */
  ShelfQty?: 0 | 1;
  StoreQty?: 0 | 1;
  /** 1 for a ticked one. */
  Checked?: 0 | 1;
}

/** What the number of serials is written into. */
export interface SerialItem {
  ItemID: number;
  DistShelfQty?: number | null;
  DistStoreQty?: number | null;
  Checked?: number | null;
}

export interface SerialsConfig extends DialogConfig {
  /** Told that the item has changed. */
  itemStore: { refresh(): void };
  /** The serials, of other items as well. */
  itemBatchStore: RecordStore<ItemSerial>;
  itemRecord: SerialItem;
  /** What is counted; "Normal" writes no number back. */
  quantityField: 'Shelf' | 'Store' | 'Normal' | 'ItemBatch';
}

/** Which serials are counted, and where their number goes. */
const COUNTS = {
  Shelf: { flags: { ShelfQty: 1, StoreQty: 0 }, flag: 'ShelfQty', total: 'DistShelfQty' },
  Store: { flags: { ShelfQty: 0, StoreQty: 1 }, flag: 'StoreQty', total: 'DistStoreQty' },
} as const;

export abstract class SerialsController extends ScreenController<SerialsConfig, true> {
  from = '';
  to = '';
  /** Whether serials are ticked, and only those count. */
  abstract readonly isChoice: boolean;

  initPanel({ itemRecord }: SerialsConfig): void {
    this.titlebar = { ...this.definition.titlebar, subtitle: this.lan(itemRecord, 'ItemName') };
  }

  get #count() {
    const { quantityField } = this.config;
    return quantityField === 'Shelf' || quantityField === 'Store' ? COUNTS[quantityField] : undefined;
  }

  /** The serials of this item and this count. */
  get serials(): ItemSerial[] {
    const { itemBatchStore, itemRecord } = this.config;
    const flag = this.#count?.flag;
    return itemBatchStore.allRows.filter(
      (serial) => serial.ItemID === itemRecord.ItemID && (!flag || serial[flag] === 1),
    );
  }

  get ItemCount(): number {
    const { serials } = this;
    return this.isChoice ? serials.filter(({ Checked }) => Checked).length : serials.length;
  }

  // Adding ----------------------------------------------------------------------------------------------------------

  onSerialsLabelChange({ key, value }: LabelChange): void {
    if (key === 'fromTextField') this.from = value;
    if (key === 'toTextField') this.to = value;
  }

  /** Most ranges begin alike: what was typed first is there to be changed. */
  onToTextFieldFocus(): void {
    this.to ||= this.from;
  }

  addSerial(): void {
    const serials = serialRange(this.from.trim(), this.to.trim());
    this.from = '';
    this.to = '';
    if (serials) this.#add(serials);
    else void this.core.showMessage('InvalidEntryCount');
    // On a keyboard the next one follows at once; that of a phone would cover the list.
    if (this.core.deviceType === 'Desktop') this.focusField('fromTextField');
  }

  #add(serials: readonly string[]): void {
    const { itemBatchStore, itemRecord } = this.config;
    const known = new Map(this.serials.map((serial) => [serial.ItemBatch, serial]));
    const added: ItemSerial[] = [];
    for (const ItemBatch of serials) {
      const serial = known.get(ItemBatch) ?? { ItemID: itemRecord.ItemID, ItemBatch, ...this.#count?.flags };
      // Who names a serial has it before him.
      if (this.isChoice) serial.Checked = 1;
      if (!known.has(ItemBatch)) added.push(serial);
    }
    itemBatchStore.add(...added);
  }

  /** The screen below hears of it as well. */
  async readBarcode(scan: string): Promise<void> {
    this.#add([scan]);
    await this.parentPanel?.readBarcode?.(scan);
  }

  // The list --------------------------------------------------------------------------------------------------------

  #keys: Record<string, () => unknown> = {
    add: () => this.addSerial(),
    deleteAll: () => this.#deleteAll(),
    selectAll: () => {
      for (const serial of this.serials) serial.Checked = 1;
    },
    ok: () => this.#confirm(),
  };

  async onSerialsLabelTap({ key }: KeyTap): Promise<void> {
    await this.#keys[key]?.();
  }

  onItemBatchListTap({ key, record }: RecordTap<ItemSerial>): void {
    if (key === 'deleteItem') this.config.itemBatchStore.remove(record);
    if (key === 'SelectItem') record.Checked = record.Checked ? 0 : 1;
  }

  async #deleteAll(): Promise<void> {
    if (!(await this.core.showConfirmMessage('ConfrimDeleteAllRow', [this.ItemCount]))) return;
    const { itemBatchStore } = this.config;
    const deleted = new Set(this.serials);
    itemBatchStore.load(itemBatchStore.allRows.filter((serial) => !deleted.has(serial)));
  }

  // The end ---------------------------------------------------------------------------------------------------------

  #confirm(): void {
    const { itemRecord, itemStore } = this.config;
    if (this.#count) {
      itemRecord[this.#count.total] = this.ItemCount;
      itemRecord.Checked = 1;
    }
    itemStore.refresh();
    this.close(true);
  }

  onBackButtonTap(): true {
    this.#confirm();
    return true;
  }

  onMenuButtonTap(menuCode: string): unknown {
    return this.parentPanel?.onMenuButtonTap?.(menuCode);
  }
}
