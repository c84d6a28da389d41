/** The orders that wait in a warehouse: to be accepted, or to be picked. */
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { PreparedKind } from '../../data/tables/preparedLoads.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { tellFailure } from '../orders/sendOrder.ts';
import { type Stage, type StageName, stages } from './stages.ts';
import { type WarehouseOrder, warehouseOrder } from './warehouseRows.ts';
import { askGoods, asOrdered, confirmOrder, freeLeftOrders, ofWarehouse } from './warehouseService.ts';

/**
 * 0 stands for no choice: it is sent to the company to get both kinds, and it skips the filter in
 * `#narrow`.
 */
const KINDS = { All: 0, AutoLoad: PreparedKind.load, AutoUnload: PreparedKind.unload } as const;
type OrderFilter = keyof typeof KINDS;

export abstract class PendingOrdersController extends ScreenController {
  abstract readonly stageName: StageName;
  /** A tap accepts the order as it is. */
  readonly isAtOnce: boolean = false;
  readonly orders = this.data.createStore<WarehouseOrder>();
  FilterValue: OrderFilter = 'All';
  /**
   * Kept apart from the store, so that the search can be applied again after each loading.
   */
  typed = '';
  /**
   * Set by `initPanel`; `reload` asks for the orders of this warehouse and must not run before.
   */
  #warehouse = 0;

  get stage(): Stage {
    return stages[this.stageName];
  }

  /**
   * The checks go from the warehouse to the rights, and orders still held are freed only after
   * both. This comes before the loading, so that the list shows the state after it. A list that
   * cannot be loaded refuses the screen.
   */
  async initPanel(): Promise<unknown> {
    const { data, stage, tolka } = this;
    const { owner, mayAccept } = await data.transaction(async (tx) => ({
      owner: await tolka.getOwner(tx),
      mayAccept: await tolka.hasRight(tx, { makes: ['STOCKIOLOAD'] }),
    }));
    if (!owner?.OwnerDefaultLoadWHID) return this.refuse('NoWHDefined');
    // For picking the type of owner is enough. Accepting also needs the right to make loads, and a
    // day that is no holiday.
    const isAllowed =
      stage.ownerTypes.some((type) => tolka.isOwnerType(type)) &&
      (stage.isPicking || (mayAccept && !tolka.isHoliday()));
    if (!isAllowed) return this.refuse('NoPrivilegeToAccess');
    this.#warehouse = owner.OwnerDefaultLoadWHID;
    await freeLeftOrders(this.app);
    return (await this.reload()) ? true : this.refuse();
  }

  /**
   * After a failure the store keeps its old rows and the answer is false. Otherwise the new rows
   * go through `#narrow`, so the chosen kind and the typed text last through a reload.
   */
  async reload(): Promise<boolean> {
    const { app, orders, stage, sync } = this;
    const fields = { WHID: this.#warehouse, loadType: KINDS.All, loadStatusID: stage.status };
    const told = await sync.request<{ data?: unknown }>('GetStoreVoucherData', fields, ofWarehouse);
    if (!told.ok) {
      await tellFailure(app, told);
      return false;
    }
    orders.load(asRows({ columns: warehouseOrder }, told.reply.data, ['StockIONumber', 'StockIOType']));
    this.#narrow();
    return true;
  }

  onDialogClose(): Promise<boolean> {
    return this.reload();
  }

  /**
   * Both filters are built anew from nothing each time. Adding to those already there would only
   * narrow further, and going from AutoLoad to AutoUnload would show no order at all.
   */
  #narrow(): void {
    const { core, FilterValue, orders, typed } = this;
    const kind = KINDS[FilterValue];
    orders.clearFilter(true);
    if (kind) orders.filter(({ StockIOType }) => StockIOType === kind);
    const search = searchBy<WarehouseOrder>((order) => [
      order[`OwnerDesc${core.LangTag}`],
      order.StockIONumber,
    ]);
    if (typed) orders.search(search(typed));
  }

  /**
   * A key other than 'Refresh' is taken for the name of a filter, so the keys of the labels must
   * be those of KINDS.
   */
  onListLabelTap = async ({ key }: KeyTap): Promise<unknown> => {
    if (key === 'Refresh') {
      await freeLeftOrders(this.app);
      return this.reload();
    }
    this.FilterValue = key as OrderFilter;
    return this.#narrow();
  };
  geTitlebarSearchData(text: string): void {
    this.typed = text;
    this.#narrow();
  }

  onOrderTap = ({ record }: RecordTap<WarehouseOrder>): unknown =>
    this.isAtOnce
      ? this.#accept(record)
      : this.core.addPanel('store-warehouseorder', { stage: this.stageName, order: record });

  /**
   * If the question is not answered with yes, or the goods do not come, nothing has changed and
   * the list stays. After an attempt to confirm it is loaded again whatever came of it, as the
   * order may no longer wait here.
   */
  async #accept(order: WarehouseOrder): Promise<void> {
    const { app, core, stage } = this;
    if ((await core.showConfirmMessage(stage.question, [order.StockIONumber])) !== true) return;
    const goods = await askGoods(app, stage, order);
    if (!goods) return;
    if ((await confirmOrder(app, stage, order, asOrdered(goods))) === 'taken')
      core.tell(stage.told, [order.StockIONumber]);
    await this.reload();
  }
}
