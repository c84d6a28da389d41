/**
 * Goods can be given as damaged or expired that the van holds as sound ones, where the company allows it. The stock adjustment that says so comes
 * with the exchange; the goods themselves have moved with it.
 */
import type { App } from '../../app.ts';
import { grouped, sumOf } from '../../base/arrays.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { ItemExchange } from '../../data/tables/itemExchanges.ts';
import { SOUND } from '../../data/tables/stock.ts';
import { adjustmentRows } from '../../documents/adjustmentRows.ts';
import { quantityAt, readVanPlaces } from '../../documents/vanPlaces.ts';

export interface Recast {
  ItemID: number;
  ItemUnitListID: number;
  ItemStatusID: number;
  /** So much more went in this state than has left the van in it. */
  ItemQty: number;
}

type Exchanged = Pick<ItemExchange, 'ItemExchangeNumber' | 'ItemExchangeType' | 'StoreID'>;

/** What is left of a cancelled and a new move counts once. */
const RECAST = sql<Recast, [type: number, number: string]>`
  SELECT d.ItemID, d.ItemUnitListID, d.ItemStatusID, sum(d.ItemQty) + (SELECT total(MoveQty) FROM bfruVanStockMove m
    WHERE m._VouTypeID = ?1 AND m._VouNumber = ?2 AND m.ItemID = d.ItemID AND m.ItemStatusID = d.ItemStatusID) AS ItemQty
  FROM bfruItemExchangeDetail d WHERE d.ItemExchangeType = ?1 AND d.ItemExchangeNumber = ?2
  GROUP BY d.ItemID, d.ItemStatusID`;

export async function adjustExchange(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  exchange: ItemExchange,
): Promise<void> {
  const { ItemExchangeNumber, ItemExchangeType } = exchange;
  const recast = (await tx.getData(RECAST, ItemExchangeType, ItemExchangeNumber)).filter(
    ({ ItemQty, ItemStatusID }) => ItemStatusID !== SOUND && ItemQty > 0,
  );
  if (recast.length > 0) await writeRecast(app, tx, save, exchange, recast);
}

/** So much of the sound goods has become damaged, expired … ones. */
export async function writeRecast(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  { ItemExchangeNumber, ItemExchangeType, StoreID }: Exchanged,
  recast: readonly Recast[],
): Promise<void> {
  const vou = await save.takeNumberAlong('STOCKADJUSTMENT');
  const held = await readVanPlaces(tx);
  const fromSound = [...grouped(recast, ({ ItemID }) => ItemID).values()].map((states) => ({
    ...states[0]!,
    ItemStatusID: SOUND,
    ItemQty: -sumOf(states, ({ ItemQty }) => ItemQty),
  }));
  const lines = [...recast, ...fromSound].map((line) => ({
    ...line,
    ItemBatch: app.tolka.getSetting('ItemBatchStaticValue', ''),
    OriginalItemQty: quantityAt(
      (held.get(line.ItemID) ?? []).filter(({ ItemStatusID }) => ItemStatusID === line.ItemStatusID),
    ),
  }));
  const header = { StoreID, DocumentType: ItemExchangeType, DocumentNumber: ItemExchangeNumber };
  await save.insertData(adjustmentRows(vou, save, lines, header));
}
