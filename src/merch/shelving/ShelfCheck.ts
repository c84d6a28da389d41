/**
 * Where a shop has the company's goods, item by item. It knows no screen:
 *
 *   const check = new ShelfCheck(items, { before });
 *   check.read(milk, 12); // it was looked at
 *   check.place(milk, AT_EYE_LEVEL);
 *   check.tick(water); // stands where it has stood the last time
 *   check.tick(milk); // was a slip, and the next tick takes it back
 */
import type { Item } from '../../data/tables/items.ts';

/** How an item stands. */
export interface Standing {
  ShelfReading: number | null;
  ShelfTypeID: number | null;
}

export interface ShelfRow extends Item, Standing {
  /** It belongs to the check. */
  Checked: boolean;
  /** What a tick says: as it stood before. */
  before: Standing | undefined;
  /** Its file is `images/<PictureID>`. */
  PictureID: string | null;
}

/** What is known of an item. */
export type FoundOnShelf = Pick<ShelfRow, 'ItemID' | 'PictureID'> & Standing;

const NOTHING: Standing = { ShelfReading: null, ShelfTypeID: null };

interface Known {
  /** How things stood in this shop the last time. */
  before?: readonly FoundOnShelf[];
  /** What belongs to this check already. */
  found?: readonly FoundOnShelf[];
}

export class ShelfCheck {
  readonly rows: readonly ShelfRow[];

  constructor(items: readonly Item[], { before = [], found = [] }: Known = {}) {
    const foundOf = new Map(found.map((one) => [one.ItemID, one]));
    const beforeOf = new Map(before.map((one) => [one.ItemID, standingOf(one)]));
    this.rows = items.map((item) => {
      const known = foundOf.get(item.ItemID);
      return {
        ...item,
        ...(known ? standingOf(known) : NOTHING),
        Checked: known !== undefined,
        PictureID: known?.PictureID ?? null,
        before: beforeOf.get(item.ItemID),
      };
    });
  }

  get checked(): readonly ShelfRow[] {
    return this.rows.filter(({ Checked }) => Checked);
  }

  /** What was found, without what is known of the items. */
  get found(): readonly FoundOnShelf[] {
    return this.checked.map(({ ItemID, PictureID, ShelfReading, ShelfTypeID }) => ({
      ItemID,
      PictureID,
      ShelfReading,
      ShelfTypeID,
    }));
  }

  /** It is there, as it was before; or it was not looked at after all. */
  tick(row: ShelfRow): void {
    if (row.Checked) Object.assign(row, { ...NOTHING, Checked: false, before: standingOf(row) });
    else Object.assign(row, { ...(row.before ?? NOTHING), Checked: true });
  }

  /** Goods seldom move: it stands where it has stood, unless he says otherwise. */
  placeOf({ before, Checked, ShelfTypeID }: ShelfRow): number | null {
    return Checked ? ShelfTypeID : (before?.ShelfTypeID ?? null);
  }

  read(row: ShelfRow, ShelfReading: number): void {
    this.#note(row, { ShelfReading });
  }
  place(row: ShelfRow, ShelfTypeID: number): void {
    this.#note(row, { ShelfTypeID });
  }
  show(row: ShelfRow, PictureID: string | null): void {
    this.#note(row, { PictureID });
  }
  #note(row: ShelfRow, seen: Partial<FoundOnShelf>): void {
    Object.assign(row, { ShelfTypeID: this.placeOf(row), ...seen, Checked: true });
  }
}

const standingOf = ({ ShelfReading, ShelfTypeID }: Standing): Standing => ({ ShelfReading, ShelfTypeID });
