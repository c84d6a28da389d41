import type { InLanguages } from '../../base/names.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { ACTransaction } from '../../data/tables/accessCards.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { type Item, unitColumns } from '../../data/tables/items.ts';

export type Place = InLanguages<'CustomerDesc'>;
type KnownPlace = Pick<
  Customer,
  'CustomerID' | 'CustomerNumber' | 'CustomerBalance' | 'CustomerCreditLimit'
> &
  Place &
  InLanguages<'GeoDesc'>;

const PLACES = sql<KnownPlace, [customers: string]>`
  SELECT CustomerID, CustomerNumber, CustomerBalance, CustomerCreditLimit, CustomerDescLan1, CustomerDescLan2, CustomerDescLan3, CustomerDescLan4,
    GeoDescLan1, GeoDescLan2, GeoDescLan3, GeoDescLan4
  FROM bfrdCustomer LEFT JOIN bfrdGeo ON bfrdGeo.GeoID = bfrdCustomer.GeoID
  WHERE CustomerID IN (SELECT value FROM json_each(?))`;
/** The names of an item, and the units that quantities are written in. */
const ITEM_COLUMNS = [
  'ItemID',
  'ItemNumber',
  'ItemNameLan1',
  'ItemNameLan2',
  'ItemNameLan3',
  'ItemNameLan4',
  ...unitColumns,
] as const satisfies (keyof Item)[];
const ITEMS = sql<Pick<Item, (typeof ITEM_COLUMNS)[number]>, [ids: string, numbers: string]>`
  SELECT ${ITEM_COLUMNS.join(', ')} FROM bfrdItem
  WHERE ItemID IN (SELECT value FROM json_each(?)) OR ItemNumber IN (SELECT value FROM json_each(?))`;
const OPERATIONS = sql<
  Pick<ACTransaction, 'ACTransID' | 'ACTransCode'>
>`SELECT ACTransID, ACTransCode FROM bfrdACTransaction`;

/** Those of the customers whom the supervisor's device knows. */
export const getPlaces = (tx: Transaction, customers: readonly number[]) =>
  tx.getData(PLACES, JSON.stringify(customers));
export const getItems = (tx: Transaction, ids: readonly number[], numbers: readonly string[]) =>
  tx.getData(ITEMS, JSON.stringify(ids), JSON.stringify(numbers));
export const getOperations = (tx: Transaction) => tx.getData(OPERATIONS);
