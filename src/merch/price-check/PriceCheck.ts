/**
 * The prices that are found in a shop. It knows no screen:
 *
 *   const check = new PriceCheck(items.map(itemRow));
 *   check.tick(milk); // it is there, with the price that was found the last time
 *   check.enter(milk, [5.25, 63]); // now a piece costs 5.25, and a carton 63
 *   check.tick(milk); // it is there, but nothing says what it costs
 */
import { UNITS } from '../../core/utils/units.ts';
import { Found, type Price, type PriceRow } from './priceRows.ts';

/** What was found of an item or a category: a price for each of its four units. */
export interface FoundPrices {
  id: number;
  found: PriceRow['checkBehave'];
  prices: readonly Price[];
}

export class PriceCheck {
  readonly rows: readonly PriceRow[];

  constructor(rows: readonly PriceRow[], known: readonly FoundPrices[] = []) {
    this.rows = rows;
    const byId = new Map(rows.map((row) => [row.ItemID, row]));
    for (const { found, id, prices } of known) {
      const row = byId.get(id);
      if (!row) continue;
      row.checkBehave = found;
      for (const [at, place] of row.places.entries())
        row[`ItemPriceUnit${UNITS[at]!}`] = prices[place - 1] ?? null;
    }
  }

  /** Items of a category may have no unit in common: then it has no price. */
  isAsked({ places }: PriceRow): boolean {
    return places.length > 0;
  }

  /** Looked at, then without a price, then with one again. */
  tick(row: PriceRow): void {
    if (!this.isAsked(row)) return;
    row.checkBehave = row.checkBehave === Found.price ? Found.noPrice : Found.price;
    if (row.checkBehave === Found.noPrice) setPrices(row, () => 0);
  }

  /** It was ticked by a slip. */
  forget(row: PriceRow): void {
    row.checkBehave = Found.nothing;
    setPrices(row, () => null);
  }

  /** The prices of its units, the smallest first. Whatever has one was looked at. */
  enter(row: PriceRow, prices: readonly Price[]): void {
    setPrices(row, (at) => prices[at] ?? null);
    if (this.hasPrice(row)) row.checkBehave = Found.price;
  }

  hasPrice(row: PriceRow): boolean {
    return UNITS.some((unit) => (row[`ItemPriceUnit${unit}`] ?? 0) > 0);
  }

  get checked(): readonly PriceRow[] {
    return this.rows.filter(({ checkBehave }) => checkBehave !== Found.nothing);
  }
  /** It is ticked, and its price is still to come. */
  isUnpriced(row: PriceRow): boolean {
    return row.checkBehave === Found.price && !this.hasPrice(row);
  }
  /** Nobody has looked at it. */
  isMissing(row: PriceRow): boolean {
    return row.checkBehave === Found.nothing && this.isAsked(row);
  }

  /** What outlives a killed app. */
  get kept(): readonly FoundPrices[] {
    return this.checked.map((row) => ({ id: row.ItemID, found: row.checkBehave, prices: pricesOf(row) }));
  }
}

function setPrices(row: PriceRow, priceAt: (at: number) => Price): void {
  for (const at of row.places.keys()) row[`ItemPriceUnit${UNITS[at]!}`] = priceAt(at);
}

/** The prices by the units of its items. Where a category has no common unit, there is none. */
export function pricesOf(row: PriceRow): readonly Price[] {
  return UNITS.map((unit) => {
    const own = UNITS[row.places.indexOf(unit)];
    return own ? row[`ItemPriceUnit${own}`] : null;
  });
}
