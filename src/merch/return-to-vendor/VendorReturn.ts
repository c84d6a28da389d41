/**
 * Goods of a shop that the vendor takes back: how much of an item is in which state, and why; for some reasons, of which dates. It knows no screen:
 *
 *   const goods = new VendorReturn({ items, reasons, priceOf, toMoney });
 *   const [broken, expired] = goods.reasonsOf(juice);
 *   goods.enter(broken, 4);
 *   const old = goods.addDate(expired, { ExpiryDate: '20260301000000000' })!;
 *   goods.enter(old, 12);
 *   goods.valueOf(juice); // 96
 *
 * Quantities count the smallest unit. What they come to is computed when it is read.
 */
import { sumOf } from '../../base/arrays.ts';
import type { Item } from '../../data/tables/items.ts';
import type { ItemStatus, ItemStatusReason } from '../../data/tables/stock.ts';

export type VendorItem = Item & { CustomerItemNumber?: string | null };

/** A state, and why goods are in it. The company may know no reasons for a state: then it is the state alone, with the id 0. */
export type VendorReason = Pick<
  ItemStatus & ItemStatusReason,
  | 'ItemStatusID'
  | `ItemStatusDescLan${1 | 2 | 3 | 4}`
  | 'ItemStatusReasonID'
  | `ItemStatusReasonNameLan${1 | 2 | 3 | 4}`
  | 'ItemStatusReasonDateModeID'
>;

/** What the values of `ItemStatusReasonDateModeID` want of the dates of goods. With others it is how much there is, and nothing else. */
const DATES: Readonly<Record<number, { isNeeded: boolean; hasProduction: boolean }>> = {
  1: { isNeeded: true, hasProduction: true },
  3: { isNeeded: false, hasProduction: true },
  4: { isNeeded: true, hasProduction: false },
  5: { isNeeded: false, hasProduction: false },
};

/** 17-digit texts. Of them the day counts. */
export interface GoodsDates {
  ProductionDate?: string | undefined;
  ExpiryDate: string;
}

/** What goes back of an item for one reason. Its dates make it up, until somebody types the whole anew. */
export class ReturnedGoods {
  readonly item: VendorItem;
  readonly reason: VendorReason;
  dated: readonly DatedGoods[] = [];
  typed: number | undefined;

  constructor(item: VendorItem, reason: VendorReason) {
    this.item = item;
    this.reason = reason;
  }

  get ItemQty(): number {
    return this.typed ?? this.datedQty;
  }
  get datedQty(): number {
    return sumOf(this.dated, ({ ItemQty }) => ItemQty);
  }
  /** What is asked of its dates, if anything. */
  get dates() {
    return DATES[this.reason.ItemStatusReasonDateModeID];
  }
  /** The message that tells what is wrong with them. */
  get unclear(): 'RequiredDateQty' | 'SelectedAndRequiredQtyNotMatch' | undefined {
    const { dated, datedQty, dates, ItemQty } = this;
    if (dates?.isNeeded && ItemQty > 0 && datedQty === 0) return 'RequiredDateQty';
    return dated.length > 0 && datedQty !== ItemQty ? 'SelectedAndRequiredQtyNotMatch' : undefined;
  }
}

export interface DatedGoods {
  readonly of: ReturnedGoods;
  readonly item: VendorItem;
  /** The last day where the vendor wants to know no other. */
  readonly ProductionDate: string;
  readonly ExpiryDate: string;
  ItemQty: number;
}

/** What outlives a killed app, and what is read of a saved return. */
export interface KeptGoods {
  ItemID: number;
  ItemStatusID: number;
  ItemStatusReasonID: number;
  /** What the company wanted of its dates, which a reason that it has given up does not tell any more. */
  dateMode?: number | undefined;
  typed?: number | undefined;
  dated: readonly Pick<DatedGoods, 'ExpiryDate' | 'ItemQty' | 'ProductionDate'>[];
}

interface VendorReturnConfig {
  items: readonly VendorItem[];
  reasons: readonly VendorReason[];
  /** What the customer gets for a piece. */
  priceOf: (itemId: number) => number;
  /** Rounds an amount. */
  toMoney: (value: number) => number;
}

const dayOf = (date: string): string => `${date.slice(0, 8)}000000000`;

export class VendorReturn {
  readonly items: readonly VendorItem[];
  readonly #config: VendorReturnConfig;
  /** Of the items that somebody has looked at, in that order. */
  readonly #goods = new Map<number, readonly ReturnedGoods[]>();

  constructor(config: VendorReturnConfig, kept: readonly KeptGoods[] = []) {
    this.items = config.items;
    this.#config = config;
    this.restore(kept);
  }

  /** The same with other quantities, such as those that were saved. */
  with(kept: readonly KeptGoods[]): VendorReturn {
    return new VendorReturn(this.#config, kept);
  }

  /** What can be said of an item: a row for each reason. */
  reasonsOf(item: VendorItem): readonly ReturnedGoods[] {
    const known = this.#goods.get(item.ItemID);
    if (known) return known;
    const goods = this.#config.reasons.map((reason) => new ReturnedGoods(item, reason));
    this.#goods.set(item.ItemID, goods);
    return goods;
  }

  // What is entered -------------------------------------------------------------------------------------------------

  enter(goods: ReturnedGoods | DatedGoods, quantity: number): void {
    if (goods instanceof ReturnedGoods) goods.typed = quantity;
    else {
      goods.ItemQty = quantity;
      goods.of.typed = undefined;
    }
  }

  /** What has no date yet gets this one. Nothing where there are goods with it already. */
  addDate(goods: ReturnedGoods, { ExpiryDate, ProductionDate }: GoodsDates): DatedGoods | undefined {
    const made = goods.dates?.hasProduction ? ProductionDate : undefined;
    const dates = { ProductionDate: dayOf(made ?? ExpiryDate), ExpiryDate: dayOf(ExpiryDate) };
    const isSame = (one: DatedGoods) =>
      one.ExpiryDate === dates.ExpiryDate && one.ProductionDate === dates.ProductionDate;
    if (goods.dated.some(isSame)) return undefined;
    const ItemQty = Math.max(0, goods.ItemQty - goods.datedQty);
    const added = { of: goods, item: goods.item, ...dates, ItemQty };
    goods.dated = [...goods.dated, added];
    return added;
  }

  removeDate(dated: DatedGoods): void {
    const { of } = dated;
    of.dated = of.dated.filter((one) => one !== dated);
    of.typed = undefined;
  }

  // What it comes to ------------------------------------------------------------------------------------------------

  quantityOf({ ItemID }: VendorItem): number {
    return sumOf(this.#goods.get(ItemID) ?? [], (goods) => goods.ItemQty);
  }

  /** Each line has a value of its own, on the screen as on paper. */
  valueOf({ ItemID }: VendorItem): number {
    return this.#sum(this.#goods.get(ItemID) ?? []);
  }
  valueOfGoods({ item, ItemQty }: ReturnedGoods): number {
    return this.#config.toMoney(ItemQty * this.priceOf(item));
  }
  priceOf({ ItemID }: VendorItem): number {
    return this.#config.priceOf(ItemID);
  }

  /** What goes back, a line for each reason. */
  get lines(): readonly ReturnedGoods[] {
    return [...this.#goods.values()].flat().filter(({ ItemQty }) => ItemQty > 0);
  }
  /** The items that go back. */
  get entered(): readonly VendorItem[] {
    return [...new Set(this.lines.map(({ item }) => item))];
  }
  get total(): number {
    return this.#sum(this.lines);
  }
  #sum(lines: readonly ReturnedGoods[]): number {
    return this.#config.toMoney(sumOf(lines, (goods) => this.valueOfGoods(goods)));
  }

  /** The first whose dates are not what the company wants. */
  get unclear(): ReturnedGoods | undefined {
    return [...this.#goods.values()].flat().find((goods) => goods.unclear);
  }

  // What is kept ----------------------------------------------------------------------------------------------------

  get kept(): readonly KeptGoods[] {
    return [...this.#goods.values()].flatMap(keptOf);
  }
  /** Goes on with these alone. */
  restore(kept: readonly KeptGoods[]): void {
    this.#goods.clear();
    const items = new Map(this.items.map((item) => [item.ItemID, item]));
    for (const ItemID of new Set(kept.map((one) => one.ItemID))) {
      const item = items.get(ItemID);
      if (item) this.restoreItem(item, kept);
    }
  }

  keptOf(item: VendorItem): readonly KeptGoods[] {
    return keptOf(this.reasonsOf(item));
  }
  restoreItem(item: VendorItem, kept: readonly KeptGoods[]): void {
    this.#goods.delete(item.ItemID);
    const all = [...this.reasonsOf(item)];
    for (const one of kept) {
      if (one.ItemID !== item.ItemID) continue;
      let goods = all.find(({ reason }) => isFor(one, reason));
      if (!goods) {
        // The company has given up that reason since.
        goods = new ReturnedGoods(item, this.#formerReason(one));
        all.push(goods);
      }
      const dated = one.dated.map((date) => ({ ...date, of: goods!, item }));
      goods.typed = one.typed;
      if (goods.dates) goods.dated = dated;
      else goods.typed ??= sumOf(dated, ({ ItemQty }) => ItemQty);
    }
    this.#goods.set(item.ItemID, all);
  }

  #formerReason({ dateMode = 0, ItemStatusID, ItemStatusReasonID }: KeptGoods): VendorReason {
    const state = this.#config.reasons.find((reason) => reason.ItemStatusID === ItemStatusID);
    return {
      ItemStatusDescLan1: null,
      ItemStatusDescLan2: null,
      ItemStatusDescLan3: null,
      ItemStatusDescLan4: null,
      ...state,
      ItemStatusID,
      ItemStatusReasonID,
      ItemStatusReasonNameLan1: null,
      ItemStatusReasonNameLan2: null,
      ItemStatusReasonNameLan3: null,
      ItemStatusReasonNameLan4: null,
      ItemStatusReasonDateModeID: dateMode,
    };
  }
}

const isFor = (kept: KeptGoods, reason: VendorReason): boolean =>
  kept.ItemStatusID === reason.ItemStatusID && kept.ItemStatusReasonID === reason.ItemStatusReasonID;

const keptOf = (all: readonly ReturnedGoods[]): KeptGoods[] =>
  all
    .filter(({ dated, typed }) => dated.length > 0 || typed)
    .map(({ dated, item: { ItemID }, reason, typed }) => ({
      ItemID,
      ItemStatusID: reason.ItemStatusID,
      ItemStatusReasonID: reason.ItemStatusReasonID,
      dateMode: reason.ItemStatusReasonDateModeID,
      typed,
      dated: dated.map(({ ExpiryDate, ItemQty, ProductionDate }) => ({
        ExpiryDate,
        ItemQty,
        ProductionDate,
      })),
    }));
