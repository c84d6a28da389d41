/** What the warehouse has of each item, where the company wants salesmen to see it when they ask for goods. */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { decimal, int } from '../../data/tables/table.ts';

/** The value of `ShowWHQtyInSR` with which it is shown, and stands on the request. */
const SHOWN = 2;
export const showsWarehouse = ({ tolka }: App): boolean => tolka.getSetting('ShowWHQtyInSR', 1) === SHOWN;

/** By the items' ids. */
export type WarehouseStock = ReadonlyMap<number, number>;

const DOWNLOADED = sql<{ ItemID: number; StoreItemQty: number }, [storeId: number]>`
  SELECT ItemID, StoreItemQty FROM bfrdStoreItemQty WHERE StoreID = ?`;

/** As the last download tells. */
export const readDownloaded = async (tx: Transaction, storeId: number): Promise<WarehouseStock> =>
  new Map((await tx.getData(DOWNLOADED, storeId)).map(({ ItemID, StoreItemQty }) => [ItemID, StoreItemQty]));

const stock = { columns: { ItemID: int, warehouseQty: decimal } };

/** As it is now; nothing when the company does not answer. */
export async function askWarehouse(
  { sync }: App,
  StoreID: number,
  options: { silent?: boolean } = {},
): Promise<WarehouseStock | undefined> {
  const standard = ['dbVersion', 'companyId', 'ownerId'] as const;
  const answer = await sync.request<{ data: unknown }>('GetSRWHQty', { StoreID }, { ...options, standard });
  if (!answer.ok) return undefined;
  const rows = asRows(stock, answer.reply.data, ['ItemID', 'warehouseQty']);
  return new Map(rows.map(({ ItemID, warehouseQty }) => [ItemID, warehouseQty]));
}
