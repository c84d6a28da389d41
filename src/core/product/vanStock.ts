/**
 * The van's stock. Whatever takes goods out of the van or brings them in says so here, in the transaction of its
 * document, also when it is cancelled:
 *
 *   await tolka.moveVanStock(tx, invoice, lines.map(({ ItemID, ItemStatusID, InvoiceTotalQty }) => (
 *     { ItemID, ItemStatusID, Qty: -InvoiceTotalQty })));
 *
 * Each move is also kept as a row of its own, which the company receives. So a download, which replaces the stock, can be
 * followed by the moves that the company did not know of.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { ROW_REFUSED } from '../../data/sync/upload/deviceRows.ts';
import { isOwn, REFUSED_DOCUMENT } from '../../data/sync/upload/queries.ts';
import { HAS_NUMBERED_PIECES, type Item } from '../../data/tables/items.ts';
import type { OwnerItemQty, VanStockMove } from '../../data/tables/stock.ts';
import { serialRange } from '../utils/serialRange.ts';
import type { DocumentName } from './posting.ts';
import type { DocumentSave } from './saveDocument.ts';

export interface StockMove {
  ItemID: number;
  ItemStatusID: number;
  /** The serial number, or the batch by its text. */
  ItemBatch?: string;
  /** Of goods in batches. */
  BatchID?: number;
  /** In the smallest unit, below 0 for what leaves the van. */
  Qty: number;
  /** The count beside the weight of goods that are sold by weight. */
  CWQty?: number;
}

export async function moveVanStock(
  app: App,
  tx: Transaction,
  document: DocumentName,
  moves: readonly StockMove[],
): Promise<void> {
  await move(app, tx, document, moves);
  const weighed = moves.filter(({ CWQty }) => CWQty).map((one) => ({ ItemBatch: noBatch(app), ...one }));
  if (weighed.length > 0)
    await move(app, tx, document, await tx.getData(WEIGHTLESS, JSON.stringify(weighed)));
}

async function move(
  app: App,
  tx: Transaction,
  document: DocumentName,
  moves: readonly StockMove[],
): Promise<void> {
  const rows = moves.map(
    ({ ItemID, ItemStatusID, ItemBatch, BatchID, Qty, CWQty }): VanStockMove => ({
      MoveID: crypto.randomUUID(),
      ItemID,
      ItemStatusID,
      ItemBatch: ItemBatch ?? noBatch(app),
      BatchID: BatchID ?? 0,
      MoveQty: Qty,
      MoveCWQty: CWQty ?? 0,
      _VouTypeID: document.VouTypeID,
      _VouNumber: document.VouNumber,
    }),
  );
  if (rows.length === 0) return;
  await tx.insertData({ bfruVanStockMove: rows });
  await change(app, tx, rows);
}

const MOVED = sql<VanStockMove, [type: number, number: string]>`
  SELECT * FROM bfruVanStockMove WHERE _VouTypeID = ? AND _VouNumber = ? AND ${isOwn()} ORDER BY Id`;

/** What a cancelled document has moved goes back, under its own name unless another one is given. Answers these moves. */
export async function moveBack(
  app: App,
  tx: Transaction,
  document: DocumentName,
  by = document,
): Promise<StockMove[]> {
  const moved = await tx.getData(MOVED, document.VouTypeID, document.VouNumber);
  const back = moved.map(({ MoveCWQty, MoveQty, ...place }) => ({
    ...place,
    Qty: -MoveQty,
    CWQty: -MoveCWQty,
  }));
  await move(app, tx, by, back);
  return back;
}

const of = (column: keyof StockMove): string => `json_extract(moved.value, '$.${column}')`;

const weightlessIn = (table: string, BatchID: string, isMeant: string): string => `
  SELECT DISTINCT q.ItemID, q.ItemStatusID, q.ItemBatch, ${BatchID} AS BatchID, 0 AS Qty, -q.OwnerItemCWQty AS CWQty
  FROM json_each(?1) moved JOIN ${table} q ON q.ItemID = ${of('ItemID')} AND q.ItemStatusID = ${of('ItemStatusID')}
    AND q.ItemBatch = ${of('ItemBatch')} AND ${isMeant}
  WHERE q.OwnerItemQty = 0 AND q.OwnerItemCWQty <> 0`;

/**
 * Goods by weight are seldom as heavy as they usually are: where all of the weight has gone, no piece is left in the books, nor owed. The salesman
 * would pay for it with the next count.
 */
const WEIGHTLESS = sql<Required<StockMove>, [moves: string]>`
  ${weightlessIn('bfrdOwnerItemQty', '0', `coalesce(${of('BatchID')}, 0) = 0`)}
  UNION ALL ${weightlessIn('bfrdOwnerItemBatchQty', 'q.BatchID', `q.BatchID = ${of('BatchID')}`)}`;

/** How much of a moved item the van holds in its state. */
const inState = (table: string, condition = ''): string => `
  SELECT TOTAL(q.OwnerItemQty) FROM ${table} q
  WHERE q.ItemID = i.ItemID AND q.ItemStatusID = ${of('ItemStatusID')} ${condition}`;

/**
 * Of a state or a batch there may be too little although the van has enough of the item. What the company counts below nothing
 * elsewhere is no matter of these moves, which come as a JSON list. What was taken beside the batches of an item must not be theirs.
 */
const SHORT_ITEM = sql<Item, [moves: string]>`
  SELECT i.* FROM json_each(?) moved JOIN bfrdItem i ON i.ItemID = ${of('ItemID')} WHERE
    EXISTS (SELECT 1 FROM bfrdOwnerItemQty q WHERE q.OwnerItemQty < 0 AND q.ItemID = i.ItemID
      AND q.ItemStatusID = ${of('ItemStatusID')} AND (${of('BatchID')} > 0 OR q.ItemBatch = ${of('ItemBatch')}))
    OR EXISTS (SELECT 1 FROM bfrdOwnerItemBatchQty q WHERE q.OwnerItemQty < 0 AND q.ItemID = i.ItemID
      AND q.ItemStatusID = ${of('ItemStatusID')} AND q.BatchID = ${of('BatchID')})
    OR coalesce(${of('BatchID')}, 0) = 0 AND ${of('Qty')} < 0 AND (${inState('bfrdOwnerItemBatchQty', 'AND q.OwnerItemQty > 0')})
      > (${inState('bfrdOwnerItemQty')})
  LIMIT 1`;

/** An item of which the van holds less than nothing after these moves. */
export const shortItem = (tx: Transaction, moves: readonly StockMove[]) =>
  tx.getRecord(SHORT_ITEM, JSON.stringify(moves));

/** Wherever it lies there, in whatever state. */
const DOUBLED = sql<{ ItemBatch: string }, [moves: string]>`
  SELECT q.ItemBatch FROM (SELECT DISTINCT ${of('ItemID')} AS ItemID, ${of('ItemBatch')} AS ItemBatch
    FROM json_each(?) moved WHERE ${of('Qty')} > 0) came
  JOIN bfrdItem i ON i.ItemID = came.ItemID AND ${HAS_NUMBERED_PIECES}
  JOIN bfrdOwnerItemQty q ON q.ItemID = came.ItemID AND q.ItemBatch = came.ItemBatch
  GROUP BY q.ItemID, q.ItemBatch HAVING SUM(q.OwnerItemQty) > 1 LIMIT 1`;

/** A piece that has a number is in the van once. It may have come in another way since somebody has entered it. */
export async function refuseDoubled(
  tx: Transaction,
  save: DocumentSave,
  moves: readonly StockMove[],
): Promise<void> {
  const doubled = await tx.getRecord(DOUBLED, JSON.stringify(moves));
  if (doubled) save.refuse('ItemBatchExists', doubled.ItemBatch);
}

const RANGES = sql<OwnerItemQty & { Id: number }>`
  SELECT q.* FROM bfrdOwnerItemQty q JOIN bfrdItem i ON i.ItemID = q.ItemID AND ${HAS_NUMBERED_PIECES}
  WHERE q.OwnerItemQty > 1 AND coalesce(q.ItemBatchTo, '') NOT IN ('', q.ItemBatch)`;

/** The company may list pieces as a range of numbers. Each gets its own row, so that one from the middle can be sold, unloaded and counted. */
export async function tellPiecesApart(_: App, tx: Transaction): Promise<void> {
  for (const { Id, ...range } of await tx.getData(RANGES)) {
    const numbers = serialRange(range.ItemBatch, range.ItemBatchTo ?? '');
    // A booklet has numbers as well, those of its leaves.
    if (numbers?.length !== range.OwnerItemQty) continue;
    await tx.executeSql('DELETE FROM bfrdOwnerItemQty WHERE Id = ?', [Id]);
    await tx.insertData({
      bfrdOwnerItemQty: numbers.map((ItemBatch) => ({
        ItemID: range.ItemID,
        ItemStatusID: range.ItemStatusID,
        ItemBatch,
        ItemBatchTo: ItemBatch,
        OwnerItemQty: 1,
        OwnerItemCWQty: 0,
      })),
    });
  }
}

/** What a salesman before this one has left on the device concerns his own van. */
const WAITING = sql<VanStockMove>`
  SELECT * FROM bfruVanStockMove WHERE _IsUploaded IS NOT 1 AND ${isOwn()}`;

const STOCK_TABLES = ['bfrdOwnerItemQty', 'bfrdOwnerItemBatchQty'] as const;

/** After a download: new stock follows the moves that the company has not received. It may have brought one table alone. */
export async function updateVanStockAfterSync(
  app: App,
  tx: Transaction,
  tables: readonly string[],
): Promise<void> {
  await change(app, tx, await tx.getData(WAITING), tables);
}

/**
 * Prepared orders and load requests that another phone of the salesman has answered first: the company has refused the answer of this one, and what
 * has moved with it has not gone back yet.
 */
const ANSWERED_TWICE = sql<DocumentName>`
  SELECT VouTypeID, VouNumber FROM (
    SELECT StockIOType AS VouTypeID, StockIONumber AS VouNumber FROM bfruStockIOHeader WHERE ${isOwn()}
    UNION SELECT LoadRequestType, LoadRequestNumber FROM bfruLoadRequestHeader WHERE ${isOwn()}) answer
  WHERE EXISTS (SELECT 1 FROM sysSyncUpdate WHERE SyncUpdateStatusID = ${String(REFUSED_DOCUMENT)}
      AND RefusalCode = 'numberTaken' AND OwnerID = (SELECT OwnerID FROM bfrdOwner ORDER BY Id LIMIT 1)
      AND instr(SyncUpdateData, json_quote(answer.VouNumber)) > 0)
    AND NOT EXISTS (SELECT 1 FROM bfruVanStockMove
      WHERE _VouTypeID = answer.VouTypeID AND _VouNumber = '-' || answer.VouNumber AND ${isOwn()})`;

/** The company has not got what had moved with the refused answer. So what takes it back stays here with it. */
const STAY_WITH_ANSWER = `
  UPDATE bfruVanStockMove SET _IsUploaded = ${ROW_REFUSED}, _Saves = answer._Saves
  FROM (SELECT _Saves FROM bfruVanStockMove
    WHERE _VouTypeID = ?1 AND _VouNumber = ?2 AND _IsUploaded = ${ROW_REFUSED} AND ${isOwn()} LIMIT 1) answer
  WHERE _VouTypeID = ?1 AND _VouNumber = '-' || ?2 AND ${isOwn()}`;

/** The goods have come, or gone, once. */
export async function takeBackDoubledAnswers(app: App, tx: Transaction): Promise<void> {
  for (const order of await tx.getData(ANSWERED_TWICE)) {
    const { VouNumber, VouTypeID } = order;
    await moveBack(app, tx, order, { ...order, VouNumber: `-${VouNumber}` });
    await tx.executeSql(STAY_WITH_ANSWER, [VouTypeID, VouNumber]);
  }
}

/** What stands as the batch of goods that have none. */
const noBatch = ({ tolka }: App): string => tolka.getSetting('ItemBatchStaticValue', '');

/** Goods in batches count twice: in the stock of their item and in that of their batch. */
async function change(
  app: App,
  tx: Transaction,
  moves: readonly VanStockMove[],
  tables: readonly string[] = STOCK_TABLES,
): Promise<void> {
  const [items, batches] = STOCK_TABLES;
  const inBatches = moves.filter(({ BatchID }) => BatchID !== 0);
  const ofItems = moves.map((move) => (move.BatchID === 0 ? move : { ...move, ItemBatch: noBatch(app) }));
  if (tables.includes(items)) await add(tx, items, ['ItemID', 'ItemStatusID', 'ItemBatch'], ofItems);
  if (tables.includes(batches))
    await add(tx, batches, ['ItemID', 'ItemStatusID', 'ItemBatch', 'BatchID'], inBatches);
}

/** The columns tell the rows apart. Goods that the van has never held get their row first. */
async function add(
  tx: Transaction,
  table: string,
  columns: readonly (keyof VanStockMove)[],
  moves: readonly VanStockMove[],
): Promise<void> {
  const places = moves.map((move) => columns.map((column) => move[column]));
  const isPlace = columns.map((column) => `${column} = ?`).join(' AND ');
  await tx.executeEach(
    `INSERT INTO ${table} (${columns.join(', ')}, OwnerItemQty, OwnerItemCWQty)
     SELECT ${columns.map(() => '?').join(', ')}, 0, 0 WHERE NOT EXISTS (SELECT 1 FROM ${table} WHERE ${isPlace})`,
    places.map((place) => [...place, ...place]),
  );
  await tx.executeEach(
    `UPDATE ${table} SET OwnerItemQty = OwnerItemQty + ?, OwnerItemCWQty = COALESCE(OwnerItemCWQty, 0) + ?
     WHERE ${isPlace}`,
    moves.map(({ MoveQty, MoveCWQty }, index) => [MoveQty, MoveCWQty, ...places[index]!]),
  );
}
