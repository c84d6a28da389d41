/** What warehouses have prepared for the salesman: loads, and goods that they want back. He opens one to count it. */
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import { PreparedKind } from '../../data/tables/preparedLoads.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { readVanStanding, type VanStanding } from '../document/limits.ts';
import { readWaitingOrders, type WaitingOrder } from './queries.ts';

export type OrderFilter = 'All' | 'AutoLoad' | 'AutoUnload';

/**
 * The keys double as the label keys that `isFilter` recognises. `All` maps to undefined, which
 * `#narrow` reads as no filter by kind.
 */
export const ORDER_FILTERS = { All: undefined, AutoLoad: PreparedKind.load, AutoUnload: PreparedKind.unload };
const isFilter = (key: string): key is OrderFilter => key in ORDER_FILTERS;

/** The group of tables that brings new orders. */
const ORDERS = 4;

const orderSearch = searchBy<WaitingOrder>(({ StockIOBarcode, StockIONumber }) => [
  StockIONumber,
  StockIOBarcode,
]);

export class ConfirmAutoLoadController extends ScreenController {
  readonly autoLoadStore = new RecordStore<WaitingOrder>();
  FilterValue: OrderFilter = 'All';
  van!: VanStanding;
  /**
   * Kept beside `FilterValue` so that `#narrow` can apply both again after the store has been
   * loaded anew.
   */
  typed = '';

  initPanel(): Promise<void> {
    return this.refreshConfirmAutoLoad();
  }

  async refreshConfirmAutoLoad(): Promise<void> {
    const { app, core, data } = this;
    await core.busy('LoadingItem', () =>
      data.transaction(async (tx) => {
        // Standing and orders are read in one transaction, so both show the same state of the
        // data.
        this.van = await readVanStanding(app, tx);
        this.autoLoadStore.load(await readWaitingOrders(app, tx));
      }),
    );
    this.#narrow();
  }

  /** One was answered, or new ones have come. */
  async onPanelChange(): Promise<void> {
    await this.refreshConfirmAutoLoad();
  }

  #narrow(): void {
    const { autoLoadStore: store, FilterValue, typed } = this;
    const kind = ORDER_FILTERS[FilterValue];
    // The filter by kind is cleared first: with `All` no new one is set, and the former would stay
    // in force.
    store.clearFilter(true);
    if (kind !== undefined) store.filter(({ StockIOType }) => StockIOType === kind);
    store.search(orderSearch(typed));
  }

  /**
   * Counts the kinds among all rows, not the narrowed ones, so choosing a filter does not change
   * the answer. Three loads and one unload give two kinds and true; loads alone, or an empty list,
   * give false.
   */
  get hasBoth(): boolean {
    const { allRows } = this.autoLoadStore;
    return new Set(allRows.map(({ StockIOType }) => StockIOType)).size > 1;
  }

  onConfirmAutoLoadListLabelTap({ key }: KeyTap): unknown {
    if (isFilter(key)) {
      this.FilterValue = key;
      this.#narrow();
    }
    return key === 'Sync' ? this.#fetch() : undefined;
  }

  geTitlebarSearchData(text: string): void {
    this.typed = text;
    this.#narrow();
  }

  /** Opens the order whose paper he holds. */
  async readBarcode(code: string): Promise<void> {
    // Looks through all rows, so a paper is found even if the filter or the search hides its
    // order.
    const order = this.autoLoadStore.allRows.find(({ StockIOBarcode }) => StockIOBarcode === code);
    if (order) await this.onConfirmAutoLoadListItemTap({ key: 'order', record: order });
    else await this.core.showMessage('InvalidBarcode', [code]);
  }

  onConfirmAutoLoadListItemTap({ record }: RecordTap<WaitingOrder>): unknown {
    return this.core.addPanel('store-preparedorder', { order: record });
  }

  async #fetch(): Promise<void> {
    const { action, core, data, sync } = this;
    core.setSetting('isEODSynch', 0);
    const fetched = await sync.startPartialDownload({
      SynchBatchID: ORDERS,
      IncludeMedia: 0,
      uploadImage: 1,
    });
    // A failed download is explained and ends here, with the list as it was.
    if (!fetched.ok) return sync.explain(fetched);
    // What follows a download is finished in its own transaction before the refresh, so that the
    // list is read from the completed data.
    await data.transaction((tx) => action.onFinishSync(tx, 'ConfirmAutoLoad', 0, 'PartialDownload'));
    await this.refreshConfirmAutoLoad();
    core.tell(core.deviceType === 'Desktop' ? 'syncsuccessfully' : 'finishSync');
  }
}
