/** The loads that warehouses ask the salesman to take, and what they consist of. */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { LOAD_REQUEST, type LoadRequest, type RequestedGoods } from '../../data/tables/loadRequests.ts';
import type { ItemStatus } from '../../data/tables/stock.ts';
import { readVanPlaces } from '../../documents/vanPlaces.ts';
import { readStockItems, type StockItem } from '../document/queries.ts';

/** The values of `IsSelected`. */
export const Decision = { open: 0, accepted: 1, rejected: 2 } as const;

type Requested = RequestedGoods & Pick<ItemStatus, `ItemStatusDescLan${1 | 2 | 3 | 4}`> & { Id: number };

export interface RequestLine extends StockItem, Omit<Requested, 'ItemID'> {
  IsSelected: (typeof Decision)[keyof typeof Decision];
}

const WAITING = sql<LoadRequest, [type: number]>`
  SELECT * FROM bfrdLoadRequestHeader WHERE LoadRequestType = ? AND LoadRequestStatusID = 'N'
  ORDER BY LoadRequestDate, LoadRequestNumber`;

/** The oldest first. What he has answered waits no more, although a download may bring it once more. */
export const readWaitingRequests = (tx: Transaction) => tx.getData(WAITING, LOAD_REQUEST);

const GOODS = sql<Requested, [year: number, type: number, number: string]>`
  SELECT d.*, s.ItemStatusDescLan1, s.ItemStatusDescLan2, s.ItemStatusDescLan3, s.ItemStatusDescLan4
  FROM bfrdLoadRequestDetail d LEFT JOIN bfrdItemStatus s ON s.ItemStatusID = d.ItemStatusID
  WHERE d.YearID = ? AND d.LoadRequestType = ? AND d.LoadRequestNumber = ? ORDER BY d.Id`;

/** Goods of a request, as a text that tells whether they are still the same. A download may number its lines anew. */
export const requestedText = (line: RequestedGoods): string => {
  const { BatchID, ItemBatch, ItemID, ItemQty, ItemStatusID, RecipientStoreID, TransferorStoreID } = line;
  return [ItemID, ItemStatusID, BatchID, ItemBatch, ItemQty, TransferorStoreID, RecipientStoreID].join();
};

/** Whether these lines are all that the request has. The warehouse may have changed it; or the device does not know an item of it yet. */
export async function areAllOf(
  tx: Transaction,
  { LoadRequestNumber, LoadRequestType, YearID }: LoadRequest,
  lines: readonly RequestedGoods[],
): Promise<boolean> {
  const goods = await tx.getData(GOODS, YearID, LoadRequestType, LoadRequestNumber);
  const textOf = (all: readonly RequestedGoods[]) => all.map(requestedText).sort().join(' ');
  return textOf(goods) === textOf(lines);
}

/** In the order of the request. */
export async function readRequestLines(
  app: App,
  tx: Transaction,
  { LoadRequestNumber, LoadRequestType, YearID }: LoadRequest,
): Promise<RequestLine[]> {
  const items = await readStockItems(app, tx, await readVanPlaces(tx));
  const byId = new Map(items.map((item) => [item.ItemID, item]));
  const goods = await tx.getData(GOODS, YearID, LoadRequestType, LoadRequestNumber);
  return goods.flatMap((requested) => {
    const item = byId.get(requested.ItemID);
    return item ? [{ ...item, ...requested, IsSelected: Decision.open }] : [];
  });
}
