/** What was entered on the lines of a voucher, and nothing that follows from it: this is what outlives a killed app. */
import {
  type Choice,
  type Chosen,
  isToldOneByOne,
  type Pieces,
  placeKey,
  type StockPlace,
  type Taken,
  withoutUses,
} from '../../documents/places.ts';
import type { DistributionEntries, Line, PartEntries } from './lines.ts';
import type { ChosenSales } from './returns/soldBefore.ts';
import { type Part, PRICED_PARTS, type PricedPart } from './voucherKinds.ts';

/** What can be entered in each part of a line. */
export interface EntriesOf extends Record<PricedPart, PartEntries> {
  Distribution: DistributionEntries;
}

/** What was entered in one of them. */
export type EnteredPart<P extends Part = PricedPart> = Partial<EntriesOf[P]> & {
  /** Where the goods come from, as far as somebody has chosen. */
  choice?: Choice | undefined;
  /** Places that nobody knew of: the serials of goods that come back. */
  found?: readonly StockPlace[];
  /** The earlier invoices that goods come back from, as far as somebody has chosen. */
  chosenSales?: ChosenSales;
};

/** What was entered on a line. */
export type Entered = { [P in Part]?: EnteredPart<P> } & {
  ItemNote?: string | undefined;
};

/** Whether anything of the item was entered in this part. */
export function hasQuantity(entered: Entered | undefined, part: Part): boolean {
  const { Distribution } = entered ?? {};
  if (part === 'Distribution') {
    return Boolean(Distribution?.ShelfQty || Distribution?.StoreQty || Distribution?.IsExist);
  }
  const { ItemQty, BonusQty } = entered?.[part] ?? {};
  return Boolean(ItemQty || BonusQty);
}

export const isFilled = (entered: Entered | undefined): boolean =>
  [...PRICED_PARTS, 'Distribution' as const].some((part) => hasQuantity(entered, part));

/** Takes what is sold of an item off a voucher. What comes back of it stays. */
export const NOTHING_SOLD = {
  ItemQty: 0,
  BonusQty: 0,
  ItemCWQty: 0,
  ItemBonusCWQty: 0,
  ItemOrderedQty: 0,
} satisfies Partial<PartEntries>;

/** The lines in the order in which they got their first quantity. */
export class EnteredLines {
  #entered = new Map<Line, Entered>();

  get all(): ReadonlyMap<Line, Entered> {
    return this.#entered;
  }
  of(line: Line): Entered | undefined {
    return this.#entered.get(line);
  }

  set(line: Line, entered: Entered): void {
    if (!isFilled(this.#entered.get(line))) this.#entered.delete(line);
    this.#entered.set(line, entered);
  }
  setPart<P extends Part>(line: Line, part: P, entered: Entered[P]): void {
    this.set(line, { ...this.of(line), [part]: entered });
  }

  /** A new quantity has to be found its places anew. */
  enter<P extends Part>(line: Line, part: P, entries: Partial<EntriesOf[P]>): void {
    const entered = this.of(line)?.[part];
    this.setPart(line, part, {
      ...entered,
      ...entries,
      choice: withoutUses(entered?.choice, entries),
    } as Entered[P]);
  }

  /** Takes so much of one place. */
  take(
    line: Line,
    part: PricedPart,
    place: StockPlace,
    taken: Partial<Chosen>,
    following: Partial<Taken & Pieces>,
  ): void {
    const entered = this.of(line)?.[part];
    const { choice, found = [] } = entered ?? {};
    const key = placeKey(place);
    // A serial that comes back may be one that nobody knew of.
    const isKnown = !isToldOneByOne(line) || line[part].places.some((known) => placeKey(known) === key);
    this.setPart(line, part, {
      ...entered,
      ...following,
      found: isKnown ? found : [...found, place],
      choice: { ...choice, [key]: { ...choice?.[key], ...taken } },
    });
  }

  /** All entries with these besides, such as a quantity that is still being typed. Those that are undefined are left out. */
  allWith(line: Line, part: PricedPart, entries: Partial<PartEntries>): ReadonlyMap<Line, Entered> {
    const entered = this.of(line);
    const all = Object.entries({ ...entered?.[part], ...entries }).filter(([, value]) => value !== undefined);
    return new Map(this.#entered).set(line, { ...entered, [part]: Object.fromEntries(all) });
  }

  /** What is sold comes from elsewhere: it is chosen anew. */
  forgetPlaces(): void {
    for (const [line, entered] of this.#entered) {
      if (entered.Invoice) {
        this.#entered.set(line, { ...entered, Invoice: { ...entered.Invoice, choice: undefined } });
      }
    }
  }

  /** Other free goods have to be found their places anew. */
  replaceFreeGoods(): void {
    for (const [line, entered] of this.#entered) {
      const parts = PRICED_PARTS.filter((part) => entered[part]?.choice).map((part) => {
        const { choice, ...entries } = entered[part]!;
        return [part, { ...entries, choice: withoutUses(choice, { ProQty: 0 }) }];
      });
      if (parts.length > 0) this.#entered.set(line, { ...entered, ...Object.fromEntries(parts) });
    }
  }

  /** Forgets what was entered on one line, or on all. */
  clear(line?: Line): void {
    if (line) this.#entered.delete(line);
    else this.#entered.clear();
  }

  get kept(): [ItemID: number, entered: Entered][] {
    return [...this.#entered].map(([{ ItemID }, entered]) => [ItemID, entered]);
  }
  /** Takes up again what is still offered. */
  restore(
    kept: readonly [ItemID: number, entered: Entered][],
    lineOf: (ItemID: number) => Line | undefined,
  ): void {
    this.#entered.clear();
    for (const [ItemID, entered] of kept) {
      const line = lineOf(ItemID);
      if (line) this.#entered.set(line, entered);
    }
  }
}
