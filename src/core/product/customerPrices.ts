/** What a customer pays: by his price class, and before it by further classes that hold for him now. */
import type { App } from '../../app.ts';
import { toToday, toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { PriceListEntry } from '../../data/tables/prices.ts';
import type { UnitNumber } from '../utils/units.ts';

export interface CustomerPrices {
  selling: ReadonlyMap<number, Readonly<PriceListEntry>>;
  returning: ReadonlyMap<number, Readonly<PriceListEntry>>;
}

/** The customer's further price classes that hold today, the one that goes before the others first. Their last day is named by its midnight. */
const FURTHER_CLASSES = sql<{ ClassID: number }, [customerId: number, today: string]>`
  SELECT ClassID FROM bfrdCustomerClassDuration
  WHERE CustomerID = ?1 AND SalesFromDate <= ?2 AND SalesToDate >= ?2 ORDER BY Id`;

/** The prices of a class, read by the items, since their index leads to the prices of one class among many. */
export const CLASS_PRICES = sql<PriceListEntry, [classId: number]>`
  SELECT p.* FROM bfrdItem i JOIN bfrdPriceList p ON p.ItemID = i.ItemID AND p.ClassID = ?`;

const PRICES_OF_ITEMS = sql<PriceListEntry, [classId: number, itemIds: string]>`
  SELECT * FROM bfrdPriceList WHERE ItemID IN (SELECT value FROM json_each(?2)) AND ClassID = ?1`;

/** The value of `PriceListOverItem` with which further price classes of a customer go before his own. */
const HAS_FURTHER_CLASSES = 1;

/**
 * The customer's prices by the items' ids: of all items, or of those that are asked for. Of his further classes the first one has the last word,
 * unless a document goes by the last one.
 */
export async function readPrices(
  app: App,
  tx: Transaction,
  { ClassID, CustomerID }: Pick<Customer, 'ClassID' | 'CustomerID'>,
  itemIds?: readonly number[],
  winner: 'first' | 'last' = 'first',
): Promise<CustomerPrices> {
  const pricesOf = (classId: number) =>
    itemIds
      ? tx.getData(PRICES_OF_ITEMS, classId, JSON.stringify(itemIds))
      : tx.getKept(CLASS_PRICES, classId);
  const selling = new Map((await pricesOf(ClassID)).map((price) => [price.ItemID, price]));
  const returning = new Map(selling);
  if (app.tolka.getSetting('PriceListOverItem', 0) !== HAS_FURTHER_CLASSES) return { selling, returning };
  const today = toTolkaString(toToday(app.core.getDate()));
  const further = await tx.getData(FURTHER_CLASSES, CustomerID, today);
  for (const { ClassID: furtherClass } of winner === 'first' ? further.reverse() : further) {
    for (const price of await pricesOf(furtherClass)) {
      if (price.ClassID !== price.PriceClassID) continue;
      if (price.PListSellPrice1 >= 0) selling.set(price.ItemID, price);
      if (price.PListReturnPrice1 >= 0) returning.set(price.ItemID, price);
    }
  }
  return { selling, returning };
}

/** For one of each unit, the smallest first. */
export type UnitPrices = Readonly<Record<`ItemPriceUnit${UnitNumber}`, number>>;

/** What a customer gets for goods that go back to the vendor. What is in none of his lists is worth nothing. */
export async function readVendorPrices(
  app: App,
  tx: Transaction,
  customer: Pick<Customer, 'ClassID' | 'CustomerID'> | undefined,
  itemIds?: readonly number[],
): Promise<(itemId: number) => UnitPrices> {
  const prices = customer && (await readPrices(app, tx, customer, itemIds, 'last'));
  return (itemId) => {
    const price = prices?.returning.get(itemId);
    const of = (unit: UnitNumber) => Math.max(0, price?.[`PListReturnPrice${unit}`] ?? 0);
    return { ItemPriceUnit1: of(1), ItemPriceUnit2: of(2), ItemPriceUnit3: of(3), ItemPriceUnit4: of(4) };
  };
}
