import { toDateTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { isOwn } from '../../data/sync/upload/queries.ts';
import type { UserLog } from '../../data/tables/activityLog.ts';
import type { Geo } from '../../data/tables/customers.ts';
import type { Owner } from '../../data/tables/owner.ts';

type Count = { Count: number };
const countOf = async (row: Promise<Count | undefined>): Promise<number> => (await row)?.Count ?? 0;

// The van and its vouchers --------------------------------------------------------------------------------------------

const OPEN_STOCK_VOUCHERS = sql<{ StockIONumber: string }>`
  SELECT StockIONumber FROM bfrdStockIOHeader WHERE StockIOStatusID <> 'A'`;
const LOAD_REQUESTS = sql<{ LoadRequestNumber: string }>`
  SELECT LoadRequestNumber FROM bfrdLoadRequestHeader WHERE LoadRequestType = 70 AND LoadRequestStatusID = 'N'`;
const UNLOAD_REQUESTS = sql<{ SRNumber: string }>`
  SELECT SRNumber FROM bfruSRHeader WHERE SRType = 78 AND SRStatus = 'N' AND _IsUploaded IS NOT 1 AND ${isOwn()}`;
const SCARCE_ITEMS = sql<{ ItemID: number }>`
  SELECT ItemID FROM bfrdItem i WHERE EnforceMinQty = 1 AND MinQty > (
    SELECT COALESCE(SUM(OwnerItemQty), 0) FROM bfrdOwnerItemQty q WHERE q.ItemID = i.ItemID)`;

/** Loads and unloads that were not agreed on yet. */
export const haveStockIOType = (tx: Transaction) => tx.getData(OPEN_STOCK_VOUCHERS);
/** What a warehouse asked to load, unanswered. */
export const getPendingLoadRequests = (tx: Transaction) => tx.getData(LOAD_REQUESTS);
/** Requests to unload that the company has not received. */
export const getPendingUnloadRequest = (tx: Transaction) => tx.getData(UNLOAD_REQUESTS);
/** Items of which the van must hold more. */
export const getItemsMinQty = (tx: Transaction) => tx.getData(SCARCE_ITEMS);

// The salesman's day --------------------------------------------------------------------------------------------------

type LoggedStep = Pick<UserLog, 'HHUserID' | 'HHActionID' | 'HHLogDate'>;
const STEPS_SINCE = sql<LoggedStep, [userId: number, from: string]>`
  SELECT HHUserID, HHActionID, HHLogDate FROM bfruHHUserLog
  WHERE HHUserID = ? AND HHLogDate >= ? ORDER BY HHLogDate DESC`;

/** What the user has done since the beginning of a day, the newest first. */
export const getHHUserLog = (tx: Transaction, userId: number, day: Date) =>
  tx.getData(STEPS_SINCE, userId, toDateTolkaString(day));

// A survey supervisor's plan ------------------------------------------------------------------------------------------

type Lan = 1 | 2 | 3 | 4;
export type PlannedArea = Pick<Geo, 'GeoID' | `GeoDescLan${Lan}`>;
export type Companion = Pick<Owner, 'OwnerID' | `OwnerDescLan${Lan}`>;

const AREAS = sql<PlannedArea>`
  SELECT GeoID, GeoDescLan1, GeoDescLan2, GeoDescLan3, GeoDescLan4 FROM bfrdGeo WHERE GeoLevelNo = 4 ORDER BY Id`;
const COMPANIONS = sql<Companion, [self: number]>`
  SELECT OwnerID, OwnerDescLan1, OwnerDescLan2, OwnerDescLan3, OwnerDescLan4 FROM bfrdOwner
  WHERE OwnerID <> ? ORDER BY Id`;
const ROUTE_CUSTOMERS = sql<Count>`SELECT COUNT(*) AS Count FROM bfrdCustomer WHERE InTodayRoute = 1`;
const AREA_CUSTOMERS = sql<Count, [geoId: number]>`
  WITH RECURSIVE Area (GeoID) AS (
    SELECT ? UNION SELECT g.GeoID FROM bfrdGeo g JOIN Area a ON g.GeoParentID = a.GeoID
  )
  SELECT COUNT(*) AS Count FROM bfrdCustomer WHERE GeoID IN (SELECT GeoID FROM Area)`;

export const getGeo = (tx: Transaction) => tx.getData(AREAS);
/** Everyone whom the supervisor may accompany or train. */
export const getOwner = (tx: Transaction, self: number) => tx.getData(COMPANIONS, self);
export const getCustomerInRoute = (tx: Transaction) => countOf(tx.getRecord(ROUTE_CUSTOMERS));
/** The customers of an area and of all areas within it. */
export const getCustomerInGoe = (tx: Transaction, geoId: number) =>
  countOf(tx.getRecord(AREA_CUSTOMERS, geoId));
