/**
 * How much of each item the company's warehouses hold, all together or one of them. What the last download has brought is there at once; then
 * the company is asked what there is now.
 */
import { namesOf } from '../../base/names.ts';
import type { Text } from '../../base/translations.ts';
import type { LangTag } from '../../core/locale/Locale.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { type Compare, RecordStore } from '../../data/RecordStore.ts';
import { sql } from '../../data/sql.ts';
import { asRows } from '../../data/sync/asRows.ts';
import type { Store } from '../../data/tables/stores.ts';
import { int } from '../../data/tables/table.ts';
import { byName, byNumber } from '../../documents/ItemList.ts';
import { showItemPicture } from '../../documents/itemPicture.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { ListOrder } from '../../ui/pick-list/ListOrder.ts';
import { orderNames } from '../../ui/pick-list/orderNames.ts';
import { readStockItems, readWarehouses, type StockItem } from '../document/queries.ts';
import texts from './texts.ts';

export interface WarehouseLine extends StockItem {
  /** What the chosen warehouse holds, in the smallest unit. */
  StoreItemQty: number;
}

/** What a warehouse holds of an item, as the company answers it. */
const held = { columns: { ItemID: int, StoreID: int, warehouseQty: int } };
type Quantity = { ItemID: number; StoreID: number; warehouseQty: number };

const DOWNLOADED = sql<Quantity>`SELECT ItemID, StoreID, StoreItemQty AS warehouseQty FROM bfrdStoreItemQty`;

const ALL_WAREHOUSES = 0;
/** The value of `NumberOfItemsInMobileScreens` with which all items are there, and are searched while one types. */
const ALL_ITEMS = -1;

const itemSearch = searchBy<StockItem>((item) => [
  ...namesOf(item, 'ItemName'),
  item.ItemNumber,
  item.ItemUnitBarcode1,
  item.ItemUnitBarcode2,
  item.ItemUnitBarcode3,
  item.ItemUnitBarcode4,
]);

/** The orders of the list, by the numbers that the company knows them by. */
export const warehouseOrders: readonly {
  name: Text;
  compare: (tag: LangTag) => Compare<WarehouseLine>;
  isDown?: true;
}[] = [
  { name: texts.mostFirst, compare: () => (a, b) => a.StoreItemQty - b.StoreItemQty, isDown: true },
  { name: texts.leastFirst, compare: () => (a, b) => a.StoreItemQty - b.StoreItemQty },
  { name: orderNames.nameUp, compare: byName.compare },
  { name: orderNames.nameDown, compare: byName.compare, isDown: true },
  { name: orderNames.numberDown, compare: byNumber.compare, isDown: true },
  { name: orderNames.numberUp, compare: byNumber.compare },
];

export class WarehouseQuantityController extends ScreenController {
  readonly store = new RecordStore<WarehouseLine>();
  warehouseStore: readonly Pick<Store, 'StoreID' | `StoreDescLan${1 | 2 | 3 | 4}`>[] = [];
  StoreID = ALL_WAREHOUSES;
  /** 1: also what is sold out is listed. */
  isZeroQty: 0 | 1 = 0;
  readonly order = new ListOrder(
    this,
    warehouseOrders.map(({ name }) => name),
  );
  searchText = '';
  /** When the company has told these quantities; nothing while they are those of the last download. */
  askedAt: Date | undefined;
  isAsking = false;

  #items: readonly StockItem[] = [];
  #quantities: readonly Quantity[] = [];

  async initPanel(): Promise<void> {
    const { app, core, data } = this;
    await core.busy('LoadingItem', () =>
      data.transaction(async (tx) => {
        this.#items = await readStockItems(app, tx, new Map());
        this.#quantities = await tx.getData(DOWNLOADED);
        this.warehouseStore = await readWarehouses(tx, undefined);
      }),
    );
    this.#show();
    // Nobody waits for the company: what he sees now is what it had last told.
    this.run(() => this.refreshWHList({ silent: true }));
  }

  // The quantities --------------------------------------------------------------------------------------------------

  /** Asks the company. What it does not answer stays as it was, and the list says so. */
  async refreshWHList({ silent = false } = {}): Promise<void> {
    if (this.isAsking) return;
    this.isAsking = true;
    const standard = ['dbVersion', 'companyId', 'ownerId'] as const;
    const asked = await this.sync
      .request<{ data: unknown }>('GetWHQty', {}, { standard, silent })
      .finally(() => {
        this.isAsking = false;
      });
    if (asked.ok) {
      this.#quantities = asRows(held, asked.reply.data, ['ItemID', 'StoreID', 'warehouseQty']);
      this.askedAt = this.core.getDate();
      this.#show();
    } else if (asked.reason === 'notAssigned') await this.core.showMessage(asked.message, asked.params);
    else if (!silent && asked.reason !== 'diverted') await this.core.showMessage('OutdatedQtys');
  }

  // The list --------------------------------------------------------------------------------------------------------

  /** Where the company has too many items for this device to go through, the list holds what was looked for. */
  get mostItems(): number {
    return this.tolka.getSetting('NumberOfItemsInMobileScreens', ALL_ITEMS);
  }

  #show(): void {
    const { mostItems, order, searchText, StoreID, store } = this;
    const inStore = new Map<number, number>();
    for (const { ItemID, StoreID: where, warehouseQty } of this.#quantities)
      if (StoreID === ALL_WAREHOUSES || where === StoreID)
        inStore.set(ItemID, (inStore.get(ItemID) ?? 0) + warehouseQty);
    const found = itemSearch(searchText)(this.#items)
      .map((item): WarehouseLine => ({ ...item, StoreItemQty: inStore.get(item.ItemID) ?? 0 }))
      .filter(({ StoreItemQty }) => this.isZeroQty || StoreItemQty > 0);
    const { compare, isDown } = warehouseOrders[order.OrderID]!;
    store.load(found);
    store.sort(compare(this.core.LangTag), isDown ? 'DESC' : 'ASC');
    // The first of them in this order, not the first that were looked at.
    if (mostItems !== ALL_ITEMS) store.load(store.rows.slice(0, mostItems));
  }

  changeLanguage(): void {
    this.#show();
  }

  geTitlebarSearchData(text: string): void {
    this.searchText = text;
    this.#show();
  }

  get chosenWarehouse(): string {
    const chosen = this.warehouseStore.find(({ StoreID }) => StoreID === this.StoreID);
    return chosen ? this.lan(chosen, 'StoreDesc') : this.text(texts.allWareHouses);
  }

  // Keys ------------------------------------------------------------------------------------------------------------

  #keys: Record<string, (element?: Element) => unknown> = {
    RefreshWHStock: () => this.refreshWHList(),
    MainWH: () => this.#chooseWarehouse(),
    OrderBy: async (element) => {
      await this.order.ask(element);
      this.#show();
    },
    zeroQty: () => {
      this.isZeroQty = this.isZeroQty ? 0 : 1;
      this.#show();
    },
    Print: () => this.printWHQty(),
  };

  onWarehouseQuantityLabelTap({ key, element }: KeyTap): unknown {
    return this.#keys[key]?.(element);
  }

  async #chooseWarehouse(): Promise<void> {
    const all = { StoreID: ALL_WAREHOUSES, StoreDesc: this.text(texts.allWareHouses) };
    const stores = this.warehouseStore.map((store) => ({
      StoreID: store.StoreID,
      StoreDesc: this.lan(store, 'StoreDesc'),
    }));
    const chosen = await this.tolka.showSearchableMenuList({
      rows: [all, ...stores],
      value: this.StoreID,
      valueField: 'StoreID',
      displayField: 'StoreDesc',
      title: this.text(texts.warehouse),
    });
    if (!chosen) return;
    this.StoreID = (chosen as typeof all).StoreID;
    this.#show();
  }

  onItemListItemTap({ record }: RecordTap<WarehouseLine>): Promise<void> {
    return showItemPicture(this.app, record);
  }

  printWHQty(): Promise<unknown> {
    const list = { SourceName: this.chosenWarehouse, lines: this.store.rows };
    return this.app.printing.print({
      VoucherCode: 'WAREHOUSEQTY',
      VoucherType: 0,
      VoucherNumber: '',
      ...list,
    });
  }
}
