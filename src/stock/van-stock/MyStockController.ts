/**
 * What the van holds as the device knows it: each item once, or only the goods in one state. A tap tells in which batches it lies, or which
 * pieces they are. Nothing is changed here.
 */
import { grouped, sumOf } from '../../base/arrays.ts';
import { namesOf } from '../../base/names.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import { ItemType } from '../../data/tables/items.ts';
import type { Owner } from '../../data/tables/owner.ts';
import { type NamedState, SOUND } from '../../data/tables/stock.ts';
import { PICTURE, showItemPicture } from '../../documents/itemPicture.ts';
import type { StockPlace } from '../../documents/places.ts';
import { type PlacesOfItems, quantityAt, readVanPlaces } from '../../documents/vanPlaces.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { showItemQtyDetails } from '../../ui/item-qty-details/showItemQtyDetails.ts';
import type { ListFilter } from '../../ui/list-filter/listFilter.ts';
import { ListOrder } from '../../ui/pick-list/ListOrder.ts';
import { readVanStanding, type VanStanding } from '../document/limits.ts';
import { readStockItems, type StockItem } from '../document/queries.ts';
import { stockOrders } from '../document/stockOrders.ts';

export interface VanLine extends StockItem {
  /** Of goods in one state; nothing where the line is all there is of its item. */
  ItemStatusID?: number;
  places: readonly StockPlace[];
  /** The places that are looked at, and what they are searched for. */
  itemQtyDetails: RecordStore<StockPlace>;
  filterValue?: string;
  offset?: number;
  ItemBatchCount?: number;
}

export const ALL = 'All';

/** The values of `NumberOfItemSerialsInMobileScreens` with which all are read at once, or none that nobody has searched for. */
const Details = { all: -1, searched: 0 };

const lineSearch = searchBy<VanLine>((line) => [...namesOf(line, 'ItemName'), line.ItemNumber]);
const placeSearch = searchBy<StockPlace>((place) => [
  place.ItemBatch,
  place.BatchNumber,
  ...namesOf(place, 'ItemStatusDesc'),
]);

/** What lies in a van, and what that is worth beside what he may answer for. */
export interface HeldGoods {
  items: readonly StockItem[];
  places: PlacesOfItems;
  van: Pick<VanStanding, 'CurrentVanValue'> & { owner: Pick<Owner, 'OwnerMaxStockVal'> | undefined };
}

export class MyStockController<Config extends object = object> extends ScreenController<Config> {
  readonly store = new RecordStore<VanLine>();
  FilterID: number | typeof ALL = ALL;
  readonly order = new ListOrder(
    this,
    stockOrders.map(({ name }) => name),
  );
  /** The states that the van has goods in. */
  FilterList: NamedState[] = [];
  van!: HeldGoods['van'];
  readonly itemListContainer: ListFilter = { isShown: false, filterText: '' };

  #items: VanLine[] = [];
  #inStates: VanLine[] = [];

  protected read(): Promise<HeldGoods | undefined> {
    const { app, core, data } = this;
    return core.busy('LoadingItem', () =>
      data.transaction(async (tx) => {
        const places = await readVanPlaces(tx);
        return { places, items: await readStockItems(app, tx, places), van: await readVanStanding(app, tx) };
      }),
    );
  }

  async initPanel(): Promise<unknown> {
    const held = await this.read();
    if (!held) return this.refuse();
    this.#take(held);
    this.reorderItemList();
    return true;
  }

  /** What he has chosen to see, and what he looks for, stays. */
  async onPanelChange(): Promise<void> {
    const { FilterID, itemListContainer } = this;
    const held = await this.read();
    if (!held) return;
    this.#take(held);
    this.reorderItemList();
    if (FilterID !== ALL && this.linesOf(FilterID).length > 0) {
      this.FilterID = FilterID;
      this.#show();
    }
    if (itemListContainer.filterText) this.doItemListFilter();
  }

  #take(held: HeldGoods): void {
    this.van = held.van;
    this.#items = held.items
      .filter(({ VanQty }) => VanQty > 0)
      .map((item) => lineOf(item, held.places.get(item.ItemID) ?? []));
    this.#inStates = this.#items.flatMap(byState);
    const states = new Map(
      this.#inStates.map(({ places: [place] }) => [place!.ItemStatusID, place!] as const),
    );
    this.FilterList = [...states.values()].sort((a, b) => a.ItemStatusID - b.ItemStatusID);
  }

  // What is shown ---------------------------------------------------------------------------------------------------

  linesOf(filter: number | typeof ALL): readonly VanLine[] {
    return filter === ALL
      ? this.#items
      : this.#inStates.filter(({ ItemStatusID }) => ItemStatusID === filter);
  }

  /** All goods of the state together, each item in whole units of its own. */
  get TotalQty(): number {
    return this.utils.wholeUnits(
      this.linesOf(this.FilterID),
      ({ VanQty }) => VanQty,
      ({ VanCWQty }) => VanCWQty,
    );
  }

  /** The chips above the list: a state, or the order. */
  async onMyStockFilterLabelTap({ key, element }: KeyTap): Promise<void> {
    if (key === 'OrderBy') {
      if (await this.order.ask(element)) this.reorderItemList();
      return;
    }
    const [, state] = key.split('_');
    this.FilterID = state === undefined ? ALL : Number(state);
    return this.#show();
  }

  #show(): void {
    const { compare } = stockOrders[this.order.OrderID]!;
    this.store.clearFilter(true);
    this.store.load(this.linesOf(this.FilterID));
    this.store.sort(compare(this.core.LangTag));
  }

  /** Of all goods. Some orders leave out what has no place in them. */
  reorderItemList(): void {
    this.FilterID = ALL;
    this.#show();
    const { shows } = stockOrders[this.order.OrderID]!;
    if (shows) this.store.filter(shows);
  }

  changeLanguage(): void {
    this.#show();
  }

  /** How much of an item is in a state of its own, such as damaged. */
  setApart({ places, ...item }: VanLine): string[] {
    return [...grouped(places, ({ ItemStatusID }) => ItemStatusID)]
      .filter(([state]) => state !== SOUND)
      .map(
        ([, apart]) =>
          `${this.utils.unitText(item, quantityAt(apart))} ${this.lan(apart[0]!, 'ItemStatusDesc')}`,
      );
  }

  // The search ------------------------------------------------------------------------------------------------------

  onTitlebarButtonTap(key: string): unknown {
    return key === 'filter' ? this.#switchSearch() : undefined;
  }
  #switchSearch(): void {
    const { itemListContainer: filter } = this;
    filter.isShown = !filter.isShown;
    // Nothing is narrowed by what nobody sees.
    if (filter.isShown || !filter.filterText) return;
    filter.filterText = '';
    this.doItemListFilter();
  }

  onItemListFilterInput({ value }: LabelChange): void {
    this.itemListContainer.filterText = value;
    this.doItemListFilter();
  }

  onItemListFilterTap({ key }: KeyTap): void {
    if (key === 'Clear') this.itemListContainer.filterText = '';
    this.doItemListFilter();
  }

  doItemListFilter(): void {
    this.store.clearFilter(true);
    this.store.search(lineSearch(this.itemListContainer.filterText));
  }

  // One item --------------------------------------------------------------------------------------------------------

  async onItemListItemTap({ key, record }: RecordTap<VanLine>): Promise<void> {
    if (key === PICTURE) return showItemPicture(this.app, record);
    Object.assign(record, { filterValue: '', offset: 0 });
    this.readDetails(record);
    await showItemQtyDetails(this, {
      itemRecord: record,
      itemStore: this.store,
      readDetails: this.readDetails,
      quantity: ({ ExistQty }: StockPlace) => ExistQty,
    });
  }

  /** As many of its places as the company wants to see at once. */
  readDetails(line: VanLine): void {
    const page = this.tolka.getSetting('NumberOfItemSerialsInMobileScreens', 1);
    const { filterValue = '', offset = 0 } = line;
    const isHidden = page === Details.searched && !filterValue && line.ItemTypeID === ItemType.serial;
    const found = isHidden ? [] : placeSearch(page === Details.all ? '' : filterValue)(line.places);
    line.ItemBatchCount = found.length;
    line.itemQtyDetails.load(page > 0 ? found.slice(offset, offset + page) : found);
  }

  // The paper -------------------------------------------------------------------------------------------------------

  async onMyStockDetailsLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'Print') await this.printStock();
  }

  async printStock(): Promise<void> {
    if (this.tolka.isHoliday()) return this.core.showMessage('NoPrivilegeToAccess');
    await this.app.printing.print({ VoucherCode: 'VANSTOCK', VoucherType: 0, VoucherNumber: '' });
  }
}

const lineOf = (item: StockItem, places: readonly StockPlace[]): VanLine => ({
  ...item,
  places,
  itemQtyDetails: new RecordStore(),
});

const byState = (line: VanLine): VanLine[] =>
  [...grouped(line.places, ({ ItemStatusID }) => ItemStatusID)].map(([ItemStatusID, places]) => ({
    ...lineOf(line, places),
    ItemStatusID,
    VanQty: quantityAt(places),
    VanCWQty: sumOf(places, ({ ExistCWQty }) => ExistCWQty),
  }));
