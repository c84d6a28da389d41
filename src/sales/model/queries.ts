/** What is read when a voucher opens: the items, their prices for the customer, and where they lie in the van. */
import { sql } from '../../data/sql.ts';
import type { CustomerItemInfo, GiftItemLimit } from '../../data/tables/customerItems.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { ItemSerialFormat } from '../../data/tables/distributions.ts';
import type { Item } from '../../data/tables/items.ts';
import type { ItemBatch, ItemStatus, NamedState } from '../../data/tables/stock.ts';
import { GROUP_OF_CUSTOMER } from '../../documents/queries.ts';
import { itemColumns, type OfferedItem } from './lines.ts';
import type { Offer } from './voucherKinds.ts';

export type ItemToOffer = Pick<Item, (typeof itemColumns)[number] | Exclude<Offer, 'ViewIndistribution'>> &
  Pick<CustomerItemInfo, 'CustomerItemNumber'>;

/** What `offerItems` fills in. A row that has room for it takes it in half the time, which counts where there are thousands. */
const FILLED_IN = [
  'VanQty',
  'VanCWQty',
  'selling',
  'returning',
  'rfi',
  'rfmi',
] as const satisfies (keyof OfferedItem)[];

const COLUMNS = itemColumns.map((column) => `i.${column}`).join(', ');
const ROOM = FILLED_IN.map((field) => `NULL AS "${field}"`).join(', ');
const OF_CUSTOMER = `
  SELECT ${COLUMNS},
    COALESCE(c.ViewInSales, g.ViewInSales, i.ViewInSales) AS ViewInSales,
    COALESCE(c.ViewInReturn, g.ViewInReturn, i.ViewInReturn) AS ViewInReturn,
    COALESCE(c.ViewInOrderTaking, g.ViewInOrderTaking, i.ViewInOrderTaking) AS ViewInOrderTaking,
    COALESCE(c.CustomerItemNumber, g.CustomerGroupItemNumber) AS CustomerItemNumber,
    ${ROOM}
  FROM bfrdItem i
  LEFT JOIN bfrdCustomerItemInfo c ON c.CustomerID = ?1 AND c.ItemID = i.ItemID
  LEFT JOIN bfrdCustomerGroupItemInfo g ON g.ItemID = i.ItemID AND g.CustomerGroupID = ${GROUP_OF_CUSTOMER}`;
const IN_ORDER = 'ORDER BY i.SalesSequence, i.ItemID';

/** What a customer is offered he may have settled himself, or his group has; else it is up to the item. */
const isOffered = (mark: Offer): string =>
  mark === 'ViewIndistribution' ? `i.${mark} = 1` : `COALESCE(c.${mark}, g.${mark}, i.${mark}) = 1`;

/** Whether they are still offered or not. The ids come as a JSON list. */
export const NAMED_ITEMS = sql<ItemToOffer, [customerId: number, itemIds: string]>`
  ${OF_CUSTOMER} WHERE i.ItemID IN (SELECT value FROM json_each(?2)) ${IN_ORDER}`;

/** What is offered to all customers, or to some. */
const offeredToSome = (mark: Offer, settled = '') => sql<ItemToOffer>`
  SELECT ${COLUMNS}, i.ViewInSales, i.ViewInReturn, i.ViewInOrderTaking, NULL AS CustomerItemNumber, ${ROOM}
  FROM bfrdItem i WHERE i.${mark} = 1 ${settled} ${IN_ORDER}`;
const orSettled = (mark: Offer): string => `
  OR i.ItemID IN (SELECT ItemID FROM bfrdCustomerItemInfo WHERE ${mark} = 1)
  OR i.ItemID IN (SELECT ItemID FROM bfrdCustomerGroupItemInfo WHERE ${mark} = 1)`;

/** The items that all customers have in common. What differs for one of them is read from `SETTLED_ITEMS`. */
export const ITEMS = {
  ViewInSales: offeredToSome('ViewInSales', orSettled('ViewInSales')),
  ViewInReturn: offeredToSome('ViewInReturn', orSettled('ViewInReturn')),
  ViewInOrderTaking: offeredToSome('ViewInOrderTaking', orSettled('ViewInOrderTaking')),
  ViewIndistribution: offeredToSome('ViewIndistribution'),
} as const satisfies Record<Offer, unknown>;

/** All that people know an item by, as one text. */
const TYPED = `fold(concat_ws(' ', i.ItemNameLan1, i.ItemNameLan2, i.ItemNameLan3, i.ItemNameLan4, i.ItemNumber,
  i.ItemUnitBarcode1, i.ItemUnitBarcode2, i.ItemUnitBarcode3, i.ItemUnitBarcode4,
  c.CustomerItemNumber, g.CustomerGroupItemNumber))`;
const hasUnit = (column: string): string =>
  `EXISTS (SELECT 1 FROM bfrdItemUnit u WHERE u.ItemUnitID = i.${column})`;

/**
 * The first items that a typed text finds, in the company's order of sale. The patterns of its words come as a JSON list, the
 * language by its tag. Gifts and the like have vouchers of their own.
 */
const foundBy = (mark: Offer) => sql<
  ItemToOffer,
  [customerId: number, patterns: string, tag: string, lineOfBusiness: number | null, limit: number]
>`
  ${OF_CUSTOMER} WHERE ${isOffered(mark)} AND i.ItemKindID NOT IN (3, 4, 8)
    AND ${hasUnit('ItemUnitID1')} AND ${hasUnit('ItemDefaultDistUnitID')}
    AND (?4 IS NULL OR i.LineOfBusinessID = ?4)
    AND NOT EXISTS (SELECT 1 FROM json_each(?2) WHERE ${TYPED} NOT LIKE value)
  ORDER BY i.SalesSequence,
    CASE ?3 WHEN 'Lan2' THEN i.ItemNameLan2 WHEN 'Lan3' THEN i.ItemNameLan3 ELSE i.ItemNameLan1 END
  LIMIT ?5`;

export const FOUND_ITEMS = {
  ViewInOrderTaking: foundBy('ViewInOrderTaking'),
  ViewInReturn: foundBy('ViewInReturn'),
} as const;

export const SCANNED_ITEMS = sql<{ ItemID: number }, [code: string]>`
  SELECT ItemID FROM bfrdItem WHERE ?1 IN (ItemUnitBarcode1, ItemUnitBarcode2, ItemUnitBarcode3, ItemUnitBarcode4)
  UNION SELECT ItemID FROM bfrdItemBarcode WHERE ItemBarcode = ?1`;

export const VOUCHER_CUSTOMER = sql<Customer, [customerId: number]>`
  SELECT * FROM bfrdCustomer WHERE CustomerID = ?`;

export type State = NamedState & Partial<Pick<ItemStatus, 'ItemStatusMustUseAC' | 'ReturnDateEntryModeID'>>;

/** The states that goods may be in, and all of their batches: what comes back may be in any. */
export const ITEM_STATUSES = sql<State, []>`
  SELECT s.ItemStatusID, s.ItemStatusDescLan1, s.ItemStatusDescLan2, s.ItemStatusDescLan3, s.ItemStatusDescLan4,
    s.ItemStatusMustUseAC, s.ReturnDateEntryModeID FROM bfrdItemStatus s ORDER BY s.ItemStatusSequence, s.Id`;

export const GIFT_LIMITS = sql<GiftItemLimit, [customerId: number]>`
  SELECT DISTINCT CustomerID, ItemID, ItemGiftQuantityLimit, ItemIssuedGiftQuantity, ItemGiftLimitPeriodStartDate,
    ItemGiftLimitPeriod, RepeateItemGiftPeriod FROM bfrdCustomerGiftItemLimits WHERE CustomerID = ?`;

export const SERIAL_FORMATS = sql<ItemSerialFormat>`SELECT * FROM bfrdItemSerialFormat`;

export type KnownBatch = Pick<
  ItemBatch,
  'ItemID' | 'BatchID' | 'BatchNumber' | 'ExpiryDate' | 'ProductionDate'
>;

/** The van's stock may know a batch by another text. */
export const ITEM_BATCHES = sql<KnownBatch & { ItemBatch: string }, []>`
  SELECT b.ItemID, b.BatchID, b.BatchNumber, b.ExpiryDate, b.ProductionDate, COALESCE((SELECT q.ItemBatch
    FROM bfrdOwnerItemBatchQty q WHERE q.ItemID = b.ItemID AND q.BatchID = b.BatchID LIMIT 1), b.BatchNumber) AS ItemBatch
  FROM bfrdItemBatch b ORDER BY b.ExpiryDate, b.Id`;
