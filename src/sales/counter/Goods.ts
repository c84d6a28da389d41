/** What there is to tap at the counter: the goods of one category, or those among them that are searched for. */
import { grouped } from '../../base/arrays.ts';
import { idle } from '../../base/async.ts';
import { fold } from '../../base/fold.ts';
import { namesOf } from '../../base/names.ts';
import { normalPack } from '../../core/utils/units.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { allCategories, type Category } from '../../ui/item-category/itemCategories.ts';
import type { Line } from '../model/lines.ts';
import type { POSInvoiceController } from './POSInvoiceController.ts';

const NONE: readonly Line[] = [];

export class Goods {
  /** The category that is shown. */
  CategoryFilterID: number | undefined;
  searchText = '';
  /** The line that was tapped, scanned or opened last. */
  latest: Line | undefined;
  #screen: POSInvoiceController;
  #all = new Map<number, Category>();
  /** The goods by their categories, until others are offered. */
  #sorted: { version: number; goods: ReadonlyMap<number, readonly Line[]> } | undefined;
  #rows: { tiles: readonly Line[]; across: number; rows: readonly (readonly Line[])[] } | undefined;
  /** What one more costs, until the customer or his prices change. */
  #prices = new WeakMap<object, Map<Line, number | undefined>>();

  constructor(screen: POSInvoiceController) {
    this.#screen = screen;
  }

  async read(tx: Transaction): Promise<void> {
    this.#all = new Map((await allCategories(tx)).map((category) => [category.CategoryID, category]));
  }

  /** Under which category an item is shown: its own, or the one above that of the level which the company has chosen. */
  categoryOf({ CategoryID }: Pick<Line, 'CategoryID'>): number {
    const { tolka } = this.#screen;
    const level =
      tolka.getSetting('UseItemCategory', 0) === 0 ? 0 : tolka.getSetting('POSItemCategoryLevel', 1);
    let category = this.#all.get(CategoryID);
    while (level > 0 && category && category.CategoryLevelNo > level)
      category = this.#all.get(category.CategoryParentID);
    return category?.CategoryID ?? CategoryID;
  }

  get #byCategory(): ReadonlyMap<number, readonly Line[]> {
    const { itemStore } = this.#screen;
    if (this.#sorted?.version !== itemStore.version) {
      const rows = [...itemStore.rows].sort((a, b) => a.ItemID - b.ItemID);
      const goods = grouped(rows, (line) => this.categoryOf(line));
      this.#sorted = { version: itemStore.version, goods };
    }
    return this.#sorted!.goods;
  }

  /** Those with goods, in the company's order. */
  get categories(): { CategoryID: number; name: string; isEntered: boolean }[] {
    const goods = this.#byCategory;
    const entered = new Set(this.#screen.voucher.filled.map((line) => this.categoryOf(line)));
    const known = [...this.#all.keys()].filter((id) => goods.has(id));
    const others = [...goods.keys()].filter((id) => !this.#all.has(id));
    return [...known, ...others].map((CategoryID) => ({
      CategoryID,
      name: this.#screen.lan(this.#all.get(CategoryID) ?? {}, 'CategoryDesc'),
      isEntered: entered.has(CategoryID),
    }));
  }

  get shown(): number | undefined {
    const { CategoryFilterID } = this;
    const isThere = CategoryFilterID !== undefined && this.#byCategory.has(CategoryFilterID);
    return isThere ? CategoryFilterID : this.categories[0]?.CategoryID;
  }

  /** Of the category that is shown, as far as they fit what is searched for. */
  get tiles(): readonly Line[] {
    const tiles = this.#byCategory.get(this.shown ?? 0) ?? NONE;
    const wanted = fold(this.searchText.trim());
    if (!wanted) return tiles;
    const names = (line: Line) => [line.ItemNumber, ...namesOf(line, 'ItemName')];
    return tiles.filter((line) => names(line).some((name) => name && fold(name).includes(wanted)));
  }

  /** So many side by side. They are the same rows until there are other goods: a list measures new ones. */
  rowsOf(across: number): readonly (readonly Line[])[] {
    const { tiles } = this;
    if (this.#rows?.tiles !== tiles || this.#rows.across !== across) {
      const rows = Array.from({ length: Math.ceil(tiles.length / across) }, (_, row) =>
        tiles.slice(row * across, (row + 1) * across),
      );
      this.#rows = { tiles, across, rows };
    }
    return this.#rows.rows;
  }

  show(CategoryID: number): void {
    this.CategoryFilterID = CategoryID;
    this.searchText = '';
  }

  /** Brings an item into sight. The goods beside it follow when nothing else is to be drawn: who scans looks at the total. */
  async seek(line: Line): Promise<void> {
    this.latest = line;
    const { CategoryFilterID } = this;
    const category = this.categoryOf(line);
    if (category === this.shown) return this.show(category);
    await idle();
    // Another one was scanned, or the cashier looks at other goods by now.
    const isWanted = this.latest === line && this.CategoryFilterID === CategoryFilterID;
    if (isWanted) await this.#screen.core.run(() => this.show(category));
  }

  /** How many of the smallest unit a tap adds. */
  packOf(line: Line): number {
    const comesBack = this.#screen.kind.parts[0] === 'Return';
    return normalPack(line, comesBack ? line.DefaultReturnUnit : line.DefaultSalesUnit);
  }

  /** What that costs, with its tax; nothing where it has no price. */
  priceOf(line: Line): number | undefined {
    const { voucher } = this.#screen;
    const part = voucher.kind.parts[0] === 'Return' ? 'Return' : 'Invoice';
    const known = this.#prices.get(voucher.terms) ?? new Map<Line, number | undefined>();
    this.#prices.set(voucher.terms, known);
    if (!known.has(line)) known.set(line, voucher.costOf(line, part, this.packOf(line)));
    return known.get(line);
  }
}
