import { sql } from '../data/sql.ts';
import type { CustomerItemInfo } from '../data/tables/customerItems.ts';
import { HAS_NUMBERED_PIECES, type ItemBarcode } from '../data/tables/items.ts';
import type { StockPlace } from './places.ts';

/**
 * The states of the goods, in the order in which they are offered: those that may be sold to the customer, or without one all of them.
 */
const STATES = `
  JOIN bfrdItemStatus s ON s.ItemStatusID = q.ItemStatusID AND (?1 IS NULL OR s.CanBeSold = 1 AND (s.SellableForAllCustomers = 1
    OR EXISTS (SELECT 1 FROM bfrdItemStatusCustomer c WHERE c.ItemStatusID = s.ItemStatusID AND c.CustomerID = ?1)))`;
const PLACE = `
  q.ItemID, s.ItemStatusID, s.ItemStatusDescLan1, s.ItemStatusDescLan2, s.ItemStatusDescLan3, s.ItemStatusDescLan4,
  q.ItemBatch, q.OwnerItemQty AS ExistQty, q.OwnerItemCWQty AS ExistCWQty`;

type PlaceOfItem = StockPlace & { ItemID: number };

export const VAN_PLACES = sql<PlaceOfItem, [customerId: number | null]>`
  SELECT ${PLACE}, q.ItemBatchTo, 0 AS BatchID FROM bfrdOwnerItemQty q ${STATES}
  WHERE q.OwnerItemQty > 0 ORDER BY s.ItemStatusSequence, q.Id`;

/** The first to expire first. */
export const VAN_BATCHES = sql<PlaceOfItem, [customerId: number | null]>`
  SELECT ${PLACE}, q.BatchID, b.BatchNumber, b.ExpiryDate, b.ProductionDate
  FROM bfrdOwnerItemBatchQty q ${STATES}
  JOIN bfrdItemBatch b ON b.BatchID = q.BatchID AND b.ItemID = q.ItemID
  WHERE q.OwnerItemQty > 0 ORDER BY b.ExpiryDate, s.ItemStatusSequence, q.Id`;

/** All that are in the van, also in states that nobody may sell. Coupons have their number there as well. */
export const VAN_SERIALS = sql<{ ItemID: number; ItemBatch: string }, []>`
  SELECT q.ItemID, q.ItemBatch FROM bfrdOwnerItemQty q
  JOIN bfrdItem i ON i.ItemID = q.ItemID AND ${HAS_NUMBERED_PIECES} WHERE q.OwnerItemQty > 0`;

/** Codes that items have besides those of their units: all, or those that are the same. */
export const ITEM_CODES = sql<ItemBarcode>`SELECT * FROM bfrdItemBarcode`;
export const FURTHER_CODES = sql<
  ItemBarcode,
  [code: string]
>`SELECT * FROM bfrdItemBarcode WHERE ItemBarcode = ?`;

/** Of the customer ?1. */
export const GROUP_OF_CUSTOMER =
  '(SELECT CustomerGroupID FROM bfrdCustomerGroupDetail WHERE CustomerID = ?1 ORDER BY Id LIMIT 1)';

/** What a customer has settled of items, or his group for him. What is empty is up to the item. */
export const SETTLED_ITEMS = sql<
  Pick<
    CustomerItemInfo,
    'ItemID' | 'ViewInSales' | 'ViewInReturn' | 'ViewInOrderTaking' | 'CustomerItemNumber'
  >,
  [customerId: number]
>`
  SELECT i.ItemID, COALESCE(c.ViewInSales, g.ViewInSales) AS ViewInSales,
    COALESCE(c.ViewInReturn, g.ViewInReturn) AS ViewInReturn,
    COALESCE(c.ViewInOrderTaking, g.ViewInOrderTaking) AS ViewInOrderTaking,
    COALESCE(c.CustomerItemNumber, g.CustomerGroupItemNumber) AS CustomerItemNumber
  FROM (SELECT ItemID FROM bfrdCustomerItemInfo WHERE CustomerID = ?1
    UNION SELECT ItemID FROM bfrdCustomerGroupItemInfo WHERE CustomerGroupID = ${GROUP_OF_CUSTOMER}) i
  LEFT JOIN bfrdCustomerItemInfo c ON c.CustomerID = ?1 AND c.ItemID = i.ItemID
  LEFT JOIN bfrdCustomerGroupItemInfo g ON g.ItemID = i.ItemID AND g.CustomerGroupID = ${GROUP_OF_CUSTOMER}`;
