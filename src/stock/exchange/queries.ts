/** What an exchange needs to know: the colleagues, the van, and what is still open between two salesmen. */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { ExchangePartner, ItemExchange, ItemExchangeLine } from '../../data/tables/itemExchanges.ts';
import type { Item } from '../../data/tables/items.ts';
import type { ItemStatus } from '../../data/tables/stock.ts';
import { readVanPlaces } from '../../documents/vanPlaces.ts';
import { readVanStanding } from '../document/limits.ts';
import { readStockItems } from '../document/queries.ts';

const COLLEAGUES = sql<ExchangePartner, [ownerId: number]>`
  SELECT * FROM bfrdOwnerExchange WHERE ToOwnerID <> ? AND coalesce(AllowItemExchange, 1) <> 0 ORDER BY Id`;
const OWN = sql<
  ExchangePartner,
  [ownerId: number]
>`SELECT * FROM bfrdOwnerExchange WHERE ToOwnerID = ? LIMIT 1`;
const STATES = sql<ItemStatus>`SELECT * FROM bfrdItemStatus ORDER BY ItemStatusSequence, ItemStatusID`;

export async function readExchange(app: App, tx: Transaction) {
  const ownerId = app.core.getIntSetting('ownerId', 0);
  const van = await readVanPlaces(tx);
  const numbered = await app.tolka.getOwnerVou(tx, 'ITEMEXCHANGE');
  const standing = await readVanStanding(app, tx);
  return {
    ownerId,
    van,
    numbered,
    standing,
    colleagues: await tx.getData(COLLEAGUES, ownerId),
    /** The only state of goods that he takes himself. */
    accepted: (await tx.getRecord(OWN, ownerId))?.ToOwnerItemStatusID ?? undefined,
    /** All that there are, whether the van has them or not. */
    items: await readStockItems(app, tx, van),
    states: await tx.getKept(STATES),
  };
}
export type ExchangeData = Awaited<ReturnType<typeof readExchange>>;

/** An exchange with the last state of its letter: see `ExchangeStatus`. */
const OPEN = sql<ItemExchange, [ownerId: number]>`
  SELECT * FROM bfruItemExchangeHeader
  WHERE iif(IsSender = 1, TransferorOwnerID, RecipientOwnerID) = ?
    AND (IsSender = 1 AND ItemExchangeStatusID IN ('N', 'C', 'D') OR IsSender = 0 AND _IsAnswered = 0)
  ORDER BY Id DESC`;

/** Exchanges of which the two salesmen do not know the same yet. */
export const openExchanges = ({ core }: App, tx: Transaction) =>
  tx.getData(OPEN, core.getIntSetting('ownerId', 0));

/** The company may have taken an item out of its list since, and a colleague may carry others. */
const LINES = sql<ItemExchangeLine & Pick<Item, 'ItemTypeID'>, [type: number, number: string]>`
  SELECT d.*, coalesce(i.ItemTypeID, 1) AS ItemTypeID
  FROM bfruItemExchangeDetail d LEFT JOIN bfrdItem i ON i.ItemID = d.ItemID
  WHERE d.ItemExchangeType = ? AND d.ItemExchangeNumber = ? ORDER BY d.Id`;

export const exchangedLines = (
  tx: Transaction,
  { ItemExchangeNumber, ItemExchangeType }: Pick<ItemExchange, 'ItemExchangeType' | 'ItemExchangeNumber'>,
) => tx.getData(LINES, ItemExchangeType, ItemExchangeNumber);
