/**
 * What a supervisor finds of the company's items in a shop: whether each is there, how much of it, when it expires and how it looks. It
 * knows no screen:
 *
 *   const check = new ItemCheck(items, { now, isFinal: false });
 *   check.tick(milk); // it is there; the next time it is not
 *   check.enter(milk, { ItemQty: 24 }); // so it is there after all
 */
import type { ListedItem } from '../../documents/ItemList.ts';
import type { FoundToday } from '../checks/results.ts';

/** What is known of an item. */
export const Found = { nothing: 0, present: 1, absent: 2 } as const;

export interface AskedItem extends ListedItem {
  /** Nothing can be saved before she has looked for it. */
  isMust: boolean;
}

interface Details {
  /** In its smallest unit. */
  ItemQty: number;
  /** Today, until another day is found. */
  ExpiryDate: string;
  /** The number of the answer that says how it looks. */
  state: number;
}

export interface FoundItem extends AskedItem, Details {
  found: (typeof Found)[keyof typeof Found];
  /** It stays as it was saved today. */
  isLocked: boolean;
  /** When it was last changed here. */
  changedAt?: string | undefined;
}

/** What outlives a killed app. */
export type KeptItem = Details & Pick<FoundItem, 'found' | 'changedAt'> & { id: number };

interface CheckOptions {
  now: () => string;
  /** What was saved today cannot be changed. */
  isFinal: boolean;
}

export class ItemCheck {
  readonly items: readonly FoundItem[];
  readonly #now: () => string;

  constructor(
    items: readonly AskedItem[],
    { isFinal, now }: CheckOptions,
    saved: readonly FoundToday[] = [],
    kept: readonly KeptItem[] = [],
  ) {
    this.#now = now;
    const today = now();
    const savedOf = new Map(saved.map((result) => [result.MainEntityValue, result]));
    const keptOf = new Map(kept.map(({ id, ...entered }) => [id, entered]));
    this.items = items.map((item) => {
      const result = savedOf.get(item.ItemID);
      return {
        ...item,
        found: !result ? Found.nothing : result.CustomBit1 === 1 ? Found.present : Found.absent,
        ItemQty: result?.CustomInt1 ?? 0,
        ExpiryDate: result?.CustomDate1 ?? today,
        state: result?.CustomNumeric1 || 1,
        isLocked: result !== undefined && isFinal,
        ...keptOf.get(item.ItemID),
      };
    });
  }

  tick(item: FoundItem): void {
    this.#change(item, { found: item.found === Found.present ? Found.absent : Found.present });
  }

  /** These are not there. */
  miss(...items: readonly FoundItem[]): void {
    for (const item of items) this.#change(item, { found: Found.absent });
  }

  /** Whoever enters a detail of an item has seen it. */
  enter(item: FoundItem, details: Partial<Details>): void {
    this.#change(item, { ...details, found: Found.present });
  }

  #change(item: FoundItem, change: Partial<FoundItem>): void {
    if (!item.isLocked) Object.assign(item, change, { changedAt: this.#now() });
  }

  get looked(): readonly FoundItem[] {
    return this.items.filter(({ found }) => found !== Found.nothing);
  }
  get changed(): readonly FoundItem[] {
    return this.items.filter(({ changedAt }) => changedAt);
  }
  get open(): readonly FoundItem[] {
    return this.items.filter(({ found }) => found === Found.nothing);
  }
  get isComplete(): boolean {
    return this.open.length === 0;
  }

  get kept(): readonly KeptItem[] {
    return this.changed.map(({ changedAt, ExpiryDate, found, ItemID: id, ItemQty, state }) => ({
      id,
      changedAt,
      ExpiryDate,
      found,
      ItemQty,
      state,
    }));
  }
}
