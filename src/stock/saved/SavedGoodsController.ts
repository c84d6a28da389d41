/**
 * One saved document of the van's goods, as its paper says it: each item once, with the states and batches that it consists of. Nothing is
 * changed here; what the company does not have yet can be opened for a change.
 */
import { grouped, sumOf } from '../../base/arrays.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { UnitItem } from '../../core/utils/units.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import { sql } from '../../data/sql.ts';
import type { Item } from '../../data/tables/items.ts';
import type { ItemOrder } from '../../documents/ItemList.ts';
import { FURTHER_CODES } from '../../documents/queries.ts';
import {
  CANCELLED,
  type SavedDocument,
  type SavedKind,
  savedDocuments,
  UPLOADED,
} from '../../documents/saved/savedKind.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { ListSeek } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { ListOrder } from '../../ui/pick-list/ListOrder.ts';
import { STOCK_PRICES, type StockItem } from '../document/queries.ts';
import { stockOrders } from '../document/stockOrders.ts';

/** Goods of an item at one place, as the paper lists them. */
export interface SavedPlace extends UnitItem, Pick<Item, 'ItemID' | 'ItemNumber'> {
  ItemQtyInt: number;
  ItemCWQtyInt?: number;
  /** Of loads: the pieces of the whole line, which each of its rows repeats. */
  LoadItemCWQty?: number;
  ItemStatusID: number | null;
  ItemBatch?: string;
  /** Of what a warehouse has prepared: how much that was. */
  PASItemQty?: number;
  /** What the van should have held, of goods that were counted. */
  VanQty?: number;
  /** Nothing of goods that stand on the paper, but not in the document. */
  ItemQty?: unknown;
}

export interface SavedLine extends StockItem {
  ItemQty: number;
  ItemCWQty: number;
  places: readonly SavedPlace[];
}

export const ALL = 'All';

/** How it is named among those of its kind. */
type Name = Pick<SavedDocument, 'VoucherCode' | 'VoucherType' | 'VoucherNumber'>;

const VAN = sql<{ ItemID: number; VanQty: number }>`
  SELECT ItemID, sum(OwnerItemQty) AS VanQty FROM bfrdOwnerItemQty GROUP BY ItemID`;

const lineSearch = searchBy<SavedLine>((line) => [
  line.ItemNameLan1,
  line.ItemNameLan2,
  line.ItemNameLan3,
  line.ItemNameLan4,
  line.ItemNumber,
]);

export abstract class SavedGoodsController<Config extends object> extends ScreenController<Config> {
  abstract readonly kind: SavedKind;
  /** Which document it is opened with. */
  abstract named(config: Config): Name;

  /** In which its goods can be listed. */
  get orders(): readonly Pick<ItemOrder<SavedLine>, 'name' | 'compare'>[] {
    return stockOrders;
  }

  header!: SavedDocument;
  readonly itemStore = new RecordStore<SavedLine>();
  FilterID: number | typeof ALL = ALL;
  readonly order = new ListOrder(
    this,
    this.orders.map(({ name }) => name),
  );
  typed = '';
  seek: ListSeek<SavedLine> = {};
  /** By what its goods count against the limit of the van. */
  value: number | undefined;
  protected readonly hasValue: boolean = true;

  #places: readonly SavedPlace[] = [];
  #van = new Map<number, { VanQty: number }>();

  initPanel(): Promise<unknown> {
    return this.refreshPanel();
  }

  /** Read anew after a change of it. */
  async refreshPanel(): Promise<unknown> {
    const { app, data, kind, tolka, utils } = this;
    const name = this.named(this.config);
    const paper = await app.printing.read({ ...name });
    const [header, van, prices] = await data.transaction(async (tx) => {
      const all = await tx.getData(savedDocuments([kind]));
      const found = all.find(
        ({ VoucherNumber, VoucherType }) =>
          VoucherNumber === name.VoucherNumber && VoucherType === name.VoucherType,
      );
      const priced = await tx.getHash('ItemID', STOCK_PRICES, tolka.getSetting('VanStockValClass', 0));
      return [found, await tx.getHash('ItemID', VAN), priced] as const;
    });
    const lists = Object.values(paper ?? {});
    if (!header || !lists[1]?.length) return this.refuse('NoVouchers');
    this.header = header;
    this.#van = van;
    const noBatch = tolka.getSetting('ItemBatchStaticValue', '');
    this.#places = (lists[1] as unknown as SavedPlace[])
      .filter(({ ItemQty }) => ItemQty !== null)
      .map((place) => (place.ItemBatch === noBatch ? { ...place, ItemBatch: '' } : place));
    const priceOf = ({ ItemID }: SavedPlace) => Math.max(0, prices.get(ItemID)?.PListSellPrice1 ?? 0);
    if (this.hasValue)
      this.value = utils.toMoney(sumOf(this.#places, (place) => place.ItemQtyInt * priceOf(place)));
    this.changeLanguage();
    return undefined;
  }

  async onPanelChange(event: string): Promise<void> {
    if (event === 'voucherSaved') await this.refreshPanel();
  }

  // What is shown ---------------------------------------------------------------------------------------------------

  /** The states that its goods are in. */
  get states(): readonly SavedPlace[] {
    return [...grouped(this.#places, ({ ItemStatusID }) => ItemStatusID ?? 0).values()].map(
      ([first]) => first!,
    );
  }

  #show(): void {
    const { FilterID, itemStore: store, order, typed } = this;
    const shown = this.#places.filter(
      ({ ItemStatusID }) => FilterID === ALL || (ItemStatusID ?? 0) === FilterID,
    );
    const lines = [...grouped(shown, ({ ItemID }) => ItemID)].map(
      ([ItemID, places]): SavedLine => ({
        ...(places[0] as unknown as StockItem),
        ItemQty: sumOf(places, ({ ItemQtyInt }) => ItemQtyInt),
        ItemCWQty: places[0]!.LoadItemCWQty ?? sumOf(places, ({ ItemCWQtyInt = 0 }) => ItemCWQtyInt),
        VanQty: this.#van.get(ItemID)?.VanQty ?? 0,
        places,
      }),
    );
    store.clearFilter(true);
    store.load(lines);
    store.sort(this.orders[order.OrderID]!.compare(this.core.LangTag));
    if (typed) store.search(lineSearch(typed));
  }

  changeLanguage(): void {
    const { definition, header } = this;
    const title = this.lan(header, 'VouTypeName');
    this.titlebar = { ...definition.titlebar, title, subtitle: header.VoucherNumber };
    this.#show();
  }

  get TotalQty(): number {
    return this.utils.wholeUnits(
      this.itemStore.allRows,
      ({ ItemQty }) => ItemQty,
      ({ ItemCWQty }) => ItemCWQty,
    );
  }

  async onFilterLabelLabelTap({ key, element }: KeyTap): Promise<void> {
    if (key === 'OrderBy') await this.order.ask(element);
    else {
      const [, state] = key.split('_');
      this.FilterID = state === undefined ? ALL : Number(state);
    }
    this.#show();
  }

  /** Looks through all of it, whatever state was chosen. */
  geTitlebarSearchData(text: string): void {
    this.typed = text;
    this.FilterID = ALL;
    this.#show();
  }

  async readBarcode(code: string): Promise<void> {
    const further = await this.data.transaction((tx) => tx.getData(FURTHER_CODES, code));
    const record = this.itemStore.rows.find(
      (line) =>
        further.some(({ ItemID }) => ItemID === line.ItemID) ||
        [line.ItemUnitBarcode1, line.ItemUnitBarcode2, line.ItemUnitBarcode3, line.ItemUnitBarcode4].includes(
          code,
        ),
    );
    if (record) this.seek = { record };
  }

  // Keys ------------------------------------------------------------------------------------------------------------

  get canEdit(): boolean {
    const { header, kind } = this;
    return kind.edit !== undefined && header.StatusID !== CANCELLED;
  }

  async onBottomLabelTap({ key }: KeyTap): Promise<void> {
    const { app, core, header, kind, tolka } = this;
    const { StatusID, VoucherNumber, VoucherType } = header;
    const { VoucherCode } = this.named(this.config);
    if (key === 'Print') {
      if (StatusID === CANCELLED) return core.showMessage('printNotAllowed');
      if (!(await tolka.getVouPri(VoucherCode, tolka.VouPrivilegPrint)))
        return core.showMessage('NoPrivilegeToAccess');
      return app.printing.print({ VoucherCode, VoucherNumber, VoucherType });
    }
    if (key !== 'Edit') return;
    if (header._IsUploaded === UPLOADED) return core.showMessage('VoucherIsUploaded');
    if (!this.canEdit || !(await tolka.getVouPri(VoucherCode, tolka.VouPrivilegEdit)))
      return core.showMessage('NoPrivilegeToAccess');
    await kind.edit?.(this, header);
  }
}
