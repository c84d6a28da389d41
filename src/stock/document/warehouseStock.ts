/** What the warehouse has of each item, where the company wants salesmen to see it when they ask for goods. */
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { sql } from '../../data/sql.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { decimal, int } from '../../data/tables/table.ts';
import type { ItemOrder } from '../../documents/ItemList.ts';
import type { StockLine } from './stockKinds.ts';
import texts from './texts.ts';

/** The value of `ShowWHQtyInSR` with which it is shown, and stands on the request. */
const SHOWN = 2;

const DOWNLOADED = sql<{ ItemID: number; StoreItemQty: number }, [storeId: number]>`
  SELECT ItemID, StoreItemQty FROM bfrdStoreItemQty WHERE StoreID = ?`;

const told = { columns: { ItemID: int, warehouseQty: decimal } };

interface AsksWarehouse extends ScreenController {
  /** The warehouse is asked for goods, not to take some back. */
  readonly asksForGoods: boolean;
  readonly form: { values: { StoreID: number | null } };
}

export class WarehouseStock {
  readonly #screen: AsksWarehouse;
  /** By the items' ids. */
  #held: ReadonlyMap<number, number> = new Map();

  constructor(screen: AsksWarehouse) {
    this.#screen = screen;
  }

  get isShown(): boolean {
    const { asksForGoods, tolka } = this.#screen;
    return asksForGoods && tolka.getSetting('ShowWHQtyInSR', 1) === SHOWN;
  }

  /** As the last download tells, until the company has answered. */
  async read(): Promise<void> {
    const { data, form } = this.#screen;
    const { StoreID } = form.values;
    if (!this.isShown || !StoreID) return;
    const rows = await data.transaction((tx) => tx.getData(DOWNLOADED, StoreID));
    this.#held = new Map(rows.map(({ ItemID, StoreItemQty }) => [ItemID, StoreItemQty]));
  }

  /** As it is now. False when the company does not answer. */
  async ask(options: { silent?: boolean } = {}): Promise<boolean> {
    const { form, sync } = this.#screen;
    const { StoreID } = form.values;
    if (!this.isShown || !StoreID) return true;
    const standard = ['dbVersion', 'companyId', 'ownerId'] as const;
    const answer = await sync.request<{ data: unknown }>('GetSRWHQty', { StoreID }, { ...options, standard });
    if (!answer.ok) return false;
    const rows = asRows(told, answer.reply.data, ['ItemID', 'warehouseQty']);
    // Another one may have been chosen meanwhile.
    if (StoreID === form.values.StoreID)
      this.#held = new Map(rows.map(({ ItemID, warehouseQty }) => [ItemID, warehouseQty]));
    return true;
  }

  of({ ItemID }: { ItemID: number }): number {
    return this.#held.get(ItemID) ?? 0;
  }

  /** Beside what the van has of it. */
  about(line: StockLine): string {
    const { utils } = this.#screen;
    return ` · ${this.#screen.text(texts.warehouseHas, utils.unitText(line, this.of(line)) || '0')}`;
  }

  readonly order: ItemOrder<StockLine> = {
    OrderID: 4,
    name: texts.inWarehouse,
    compare: () => (a, b) => this.of(b) - this.of(a),
  };
}
