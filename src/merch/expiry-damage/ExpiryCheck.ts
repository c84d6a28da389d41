/**
 * What is found of goods in a shop, date by date. It knows no screen:
 *
 *   const check = new ExpiryCheck(items);
 *   const milk = check.addDate(item, new Date(2026, 2, 9))!;
 *   milk.ValidQty = 24;
 *   check.amountsOf(item); // { ValidQty: 24, DamageQty: 0, TotalQty: 24, RepackQty: 0 }
 *
 * Quantities count the smallest unit.
 */
import { sumOf } from '../../base/arrays.ts';
import { toTolkaString } from '../../base/dates.ts';
import { shelfUnit } from '../../core/utils/units.ts';
import type { Item } from '../../data/tables/items.ts';

/** What was found of an item with one date. */
export interface DatedGoods {
  readonly item: ExpiryItem;
  ExpiryDate: string;
  ValidQty: number;
  DamageQty: number;
  ExpiryItemNote: string;
}

export interface ExpiryItem extends Item {
  /** The one in which it is counted. */
  ShelfUnit: number;
  /** Of its damaged goods so many were packed anew. */
  RepackQty: number;
}

/** What outlives a killed app. */
export type KeptExpiry = readonly {
  ItemID: number;
  RepackQty: number;
  dates: readonly Omit<DatedGoods, 'item'>[];
}[];

const dayOf = (date: string): string => date.slice(0, 8);

export class ExpiryCheck {
  readonly items: readonly ExpiryItem[];
  /** The earliest date first. */
  readonly #dates = new Map<ExpiryItem, readonly DatedGoods[]>();

  constructor(items: readonly Item[], kept: KeptExpiry = []) {
    this.items = items.map((item) => ({ ...item, ShelfUnit: shelfUnit(item), RepackQty: 0 }));
    const known = new Map(this.items.map((item) => [item.ItemID, item]));
    for (const { dates, ItemID, RepackQty } of kept) {
      const item = known.get(ItemID);
      if (!item) continue;
      item.RepackQty = RepackQty;
      this.#dates.set(
        item,
        dates.map((one) => ({ ...one, item })),
      );
    }
  }

  datesOf(item: ExpiryItem): readonly DatedGoods[] {
    return this.#dates.get(item) ?? [];
  }

  /** Nothing where the item has this day already. */
  addDate(item: ExpiryItem, date: Date): DatedGoods | undefined {
    const ExpiryDate = toTolkaString(date);
    if (this.#has(item, ExpiryDate)) return undefined;
    const added = { item, ExpiryDate, ValidQty: 0, DamageQty: 0, ExpiryItemNote: '' };
    this.#put(item, [...this.datesOf(item), added]);
    return added;
  }

  /** False where the item has this day already. */
  changeDate(goods: DatedGoods, date: Date): boolean {
    const ExpiryDate = toTolkaString(date);
    if (this.#has(goods.item, ExpiryDate, goods)) return false;
    goods.ExpiryDate = ExpiryDate;
    this.#put(goods.item, this.datesOf(goods.item));
    return true;
  }

  removeDate(goods: DatedGoods): void {
    this.#put(
      goods.item,
      this.datesOf(goods.item).filter((one) => one !== goods),
    );
  }

  #has(item: ExpiryItem, date: string, but?: DatedGoods): boolean {
    return this.datesOf(item).some((one) => one !== but && dayOf(one.ExpiryDate) === dayOf(date));
  }

  #put(item: ExpiryItem, dates: readonly DatedGoods[]): void {
    this.#dates.set(
      item,
      dates.toSorted((a, b) => a.ExpiryDate.localeCompare(b.ExpiryDate)),
    );
  }

  // What it comes to ------------------------------------------------------------------------------------------------

  amountsOf(item: ExpiryItem) {
    const dates = this.datesOf(item);
    const ValidQty = sumOf(dates, (one) => one.ValidQty);
    const DamageQty = sumOf(dates, (one) => one.DamageQty);
    return {
      ValidQty,
      DamageQty,
      TotalQty: ValidQty + DamageQty,
      RepackQty: DamageQty > 0 ? item.RepackQty : 0,
    };
  }

  /** Items of which something was found, in the order in which they were begun. */
  get entered(): readonly ExpiryItem[] {
    return [...this.#dates.keys()].filter((item) => this.amountsOf(item).TotalQty > 0);
  }

  get damaged(): readonly ExpiryItem[] {
    return this.entered.filter((item) => this.amountsOf(item).DamageQty > 0);
  }

  /** The first of which more was packed anew than is damaged: somebody has corrected that since. */
  get overpacked(): ExpiryItem | undefined {
    return this.damaged.find((item) => item.RepackQty > this.amountsOf(item).DamageQty);
  }

  /** All that was found, with what was packed anew of it: the goods that expire first were first. */
  get found(): readonly (DatedGoods & { RepackQty: number })[] {
    return this.entered.flatMap((item) => {
      let left = item.RepackQty;
      return this.datesOf(item)
        .filter(({ DamageQty, ValidQty }) => ValidQty > 0 || DamageQty > 0)
        .map((goods) => {
          const RepackQty = Math.min(left, goods.DamageQty);
          left -= RepackQty;
          return { ...goods, RepackQty };
        });
    });
  }

  get kept(): KeptExpiry {
    return [...this.#dates].map(([{ ItemID, RepackQty }, dates]) => ({
      ItemID,
      RepackQty,
      dates: dates.map(({ item: _, ...goods }) => goods),
    }));
  }
}
