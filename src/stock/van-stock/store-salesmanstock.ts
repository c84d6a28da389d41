/*
 * Fetches from the company what lies in the van of one salesman and shows it with the view that
 * serves one's own van. `read` makes the request, turns the reply into the items, places and van
 * value that MyStockController works with, and keeps the rows in `#told`. A refresh goes through
 * the whole reading again, while printing hands on the rows last read.
 */
import { grouped, sumOf } from '../../base/arrays.ts';
import { screen } from '../../core/screens/screen.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { bfrdItem } from '../../data/tables/items.ts';
import { bfrdItemLoadLimit } from '../../data/tables/loads.ts';
import { dateTime, decimal, inLanguages, int, text } from '../../data/tables/table.ts';
import { type OrderOwner, ofSalesman } from '../orders/orderRows.ts';
import { tellFailure } from '../orders/sendOrder.ts';
import { type HeldGoods, MyStockController } from './MyStockController.ts';
import { myStockView } from './MyStockView.ts';
import texts from './texts.ts';

/**
 * A reply need not bring all three tables: items, their quantities by state, and the time of the
 * last download.
 */
type Told = Partial<Record<'data' | 'data1' | 'data2', Record<string, string | number | null>[]>>;

/**
 * The order of the spreads matters: where two tables name the same column, the later one wins, and
 * the columns written out here win over both.
 */
const heldItem = {
  columns: {
    ...bfrdItem.columns,
    ...bfrdItemLoadLimit.columns,
    StockQty: int,
    ItemPrice: decimal,
    TotalStockVal: decimal,
  },
};
const heldState = {
  columns: {
    ItemID: int,
    ItemStatusID: int,
    ...inLanguages('ItemStatusDesc'),
    ItemBatch: text,
    OwnerItemQty: int,
  },
};
const download = { columns: { LastDownloadTime: dateTime } };

/** The van of a salesman, as the company knows it since his last synchronisation. */
class SalesmanStockController extends MyStockController<{ owner: OrderOwner }> {
  /** What its paper says is what the list says. */
  #told: Told = {};

  protected override async read(): Promise<HeldGoods | undefined> {
    const { app, config, sync, utils } = this;
    const { OwnerID, OwnerMaxStockVal } = config.owner;
    const fields = { selectedSalesman: OwnerID };
    const told = await sync.request<Told>('GetSupervisorTeamVanStockDetails', fields, ofSalesman);
    // A failed request leaves before `#told` and the title bar are touched, so the paper keeps to
    // the last good reading.
    if (!told.ok) return tellFailure(app, told);
    const items = asRows(heldItem, told.reply.data, ['ItemID']);
    const states = asRows(heldState, told.reply.data1, ['ItemID', 'ItemStatusID']);
    this.#told = { ...told.reply, data: items, data1: states };
    // One row is enough here. Where none came, `known` is undefined and the subtitle is the name
    // alone.
    const [known] = asRows(download, told.reply.data2, ['LastDownloadTime']);
    this.titlebar = {
      ...this.definition.titlebar,
      subtitle: [this.lan(config.owner, 'OwnerDesc'), known && utils.getTimeStamp(known.LastDownloadTime)]
        .filter(Boolean)
        .join(' · '),
    };
    // Places are expected with a BatchID and an ExistCWQty, which the columns of this reply do not
    // have, so both are 0. The quantity moves from OwnerItemQty to ExistQty.
    const places = states.map(({ ItemID, OwnerItemQty, ...state }) => ({
      ItemID,
      ...state,
      BatchID: 0,
      ExistQty: OwnerItemQty,
      ExistCWQty: 0,
    }));
    return {
      items: items.map((item) => ({
        ...item,
        VanQty: item.StockQty,
        VanCWQty: 0,
        ItemPriceUnit1: item.ItemPrice,
      })),
      places: grouped(places, ({ ItemID }) => ItemID),
      van: {
        owner: { OwnerMaxStockVal },
        CurrentVanValue: utils.toMoney(sumOf(items, ({ TotalStockVal }) => TotalStockVal)),
      },
    };
  }

  refreshPanel(config: { owner: OrderOwner }): Promise<void> {
    return this.openAnew(config);
  }

  /** Nothing that is saved here changes what the company knows of another van. */
  override async onPanelChange(): Promise<void> {}

  override onTitlebarButtonTap(key: string): unknown {
    return key === 'refresh' ? this.#refresh() : super.onTitlebarButtonTap(key);
  }
  /**
   * The filter is applied after the reading has ended, so that it works on the new rows.
   */
  async #refresh(): Promise<void> {
    await this.initPanel();
    this.doItemListFilter();
  }

  override async printStock(): Promise<void> {
    if (this.tolka.isHoliday()) return this.core.showMessage('NoPrivilegeToAccess');
    await this.app.printing.print({
      VoucherCode: 'VANSTOCK',
      VoucherType: 0,
      VoucherNumber: '',
      salesman: this.config.owner,
      held: this.#told,
    });
  }
}

declare global {
  interface Screens {
    'store-salesmanstock': SalesmanStockController;
  }
}

export default screen({
  type: 'salesmanstock',
  controller: SalesmanStockController,
  view: myStockView,
  titlebar: { title: texts.title, option2: 'filter', option3: 'refresh' },
});
