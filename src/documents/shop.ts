/** A customer's shop, as checks and surveys begin with it: its locations, and the items that the company wants to know of. */
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import type { Item } from '../data/tables/items.ts';
import type { Location } from '../data/tables/locations.ts';

export const SHOP_ITEMS = sql<Item>`
  SELECT * FROM bfrdItem WHERE ViewIndistribution = 1 AND ItemIsService = 0 ORDER BY SalesSequence, ItemID`;

const LOCATIONS = sql<Location, [customerId: number]>`
  SELECT * FROM bfrdLocation WHERE CustomerID = ? AND LocationRecordStatusID IS NOT 'D'
  ORDER BY LocationSequence IS NULL, LocationSequence, LocationID`;

/** Those in use, on the way through the shop. */
export const readLocations = (tx: Transaction, customerId: number): Promise<Location[]> =>
  tx.getData(LOCATIONS, customerId);
