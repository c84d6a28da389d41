/**
 * Writes what the salesman answers to an order that a warehouse has prepared. What he takes moves the van's stock; what he sends back moves
 * nothing. Either way it waits for him no more.
 */
import type { App } from '../../app.ts';
import { dayTransfer } from '../../core/product/dayCounters.ts';
import { sourceIn } from '../../core/product/posting.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import { refuseDoubled, shortItem } from '../../core/product/vanStock.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import {
  bfruStockIODetail,
  bfruStockIOHeader,
  PreparedKind,
  type PreparedLoad,
} from '../../data/tables/preparedLoads.ts';
import { broughtIn, takenFromVan } from '../../documents/vanMoves.ts';
import { readVanPlaces } from '../../documents/vanPlaces.ts';
import { keepBatch } from '../document/keepBatch.ts';
import { valueOfGoods } from '../document/queries.ts';
import type { PreparedLine } from './PreparedOrder.ts';
import { areAllOf, readWaitingOrder } from './queries.ts';

export const Answer = { taken: 'A', sentBack: 'S' } as const;

/**
 * From the waiting load that is passed in, only its number and type are used: the header is read
 * anew and the lines are compared with the stored details before anything is written. The answer
 * is recorded first for both outcomes; only goods that he takes go on to the van's stock and the
 * day's counters.
 */
export async function answerOrder(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  waiting: PreparedLoad,
  { lines, status }: { lines: readonly PreparedLine[]; status: (typeof Answer)[keyof typeof Answer] },
): Promise<void> {
  const { StockIONumber, StockIOType } = waiting;
  const order = await readWaitingOrder(tx, waiting);
  if (!order) return save.refuse('PreparedIsGone', StockIONumber);
  // The comparison uses everything that the lines hold, not only what he took, so taking 8 of 10
  // prepared pieces does not count as a change of the order.
  if (!(await areAllOf(tx, order, lines))) save.refuse('PreparedHasChanged', StockIONumber);
  const isTaken = status === Answer.taken;
  const isIn = StockIOType === PreparedKind.load;
  const name = { StockIOType, StockIONumber };
  const { HHUserID, VanID } = save.madeBy;
  // Header and details share these fields, so both carry the same key, status and date. The date
  // is that of the save, not the one that the warehouse gave the order.
  const answered = { ...name, HHUserID, VanID, StockIOStatusID: status, StockIODate: save.date };
  // What he has sent back the warehouse may have prepared once more.
  await tx.deleteData({ bfruStockIOHeader: name, bfruStockIODetail: name });
  await save.insert(bfruStockIOHeader, [
    {
      ...answered,
      StockIOSerial: order.StockIOSerial,
      StockIOBarcode: order.StockIOBarcode,
      StockIOPrepareDate: order.StockIOPrepareDate,
      StockIOApproveDate: order.StockIOApproveDate,
      TransferorStoreID: order.TransferorStoreID,
      TransferorOwnerID: order.TransferorOwnerID,
      RecipientStoreID: order.RecipientStoreID,
      RecipientOwnerID: order.RecipientOwnerID,
    },
  ]);
  // One entry for each place taken: an item taken from two batches yields two detail rows, and a
  // line with nothing taken yields none.
  const goods = lines.flatMap((line) => line.taken.map((place) => ({ line, place })));
  // With 10 prepared and 8 accepted, a taken order stores 10 as PASItemQty and 8 as OwnerItemQty.
  // Sent back, the same place stores 10 and 0, so the prepared quantity stays on record.
  await save.insert(
    bfruStockIODetail,
    goods.map(({ line, place }) => ({
      ...answered,
      ItemID: line.ItemID,
      ItemStatusID: place.ItemStatusID,
      ItemBatch: place.ItemBatch,
      StockIOItemQty: place.StockIOItemQty,
      StockIOBonusQty: 0,
      PASItemQty: place.PASItemQty,
      PASBonusQty: 0,
      OwnerBonusQty: 0,
      OwnerItemQty: isTaken ? place.OwnerItemQty : 0,
      OwnerItemCWQty: isTaken ? place.PASItemCWQty : 0,
    })),
  );
  // Whatever he has answered waits for him no more, also after a download (`waitingOrders.ts`).
  await tx.updateData({ bfrdStockIOHeader: [{ pk: name, dt: { StockIOStatusID: Answer.taken } }] });

  const { action, core, tolka } = app;
  // An order sent back ends here, before stock, batches or counters are touched. The status update
  // has to stand above this return, or the order would go on waiting.
  if (!isTaken)
    return void (await save.demand(action.SendBackAutoLoadUnLoad(tx, StockIONumber, kindOf(order), !isIn)));
  // A place accepted with quantity 0 keeps its detail row but moves no stock.
  const moving = goods
    .filter(({ place }) => place.OwnerItemQty > 0)
    .map(({ line, place }) => ({
      line,
      place: { ...place, ItemQty: place.OwnerItemQty, ItemCWQty: place.PASItemCWQty },
    }));
  for (const { line, place } of isIn ? moving : [])
    await keepBatch(tx, { ItemID: line.ItemID, BatchID: place.BatchID, BatchNumber: place.ItemBatch });
  // For an unload, the van's places are read before the move, while they still hold the goods that
  // are about to leave.
  const moves = isIn ? moving.map(broughtIn) : takenFromVan(await readVanPlaces(tx), moving);
  await tolka.moveVanStock(tx, { VouTypeID: StockIOType, VouNumber: StockIONumber }, moves);
  // Only goods that leave can make the van run short, so a load passes without this check.
  const short = isIn ? undefined : await shortItem(tx, moves);
  if (short) save.refuse('VanHoldsLess', core.lan(short, 'ItemName'));
  await refuseDoubled(tx, save, moves);
  // The other end may be the van of a colleague.
  if ((isIn ? order.TransferorOwnerID : order.RecipientOwnerID) !== null) {
    // The value counts the quantities accepted, not those prepared: with 8 of 10 pieces taken, 8
    // are valued.
    const value = await valueOfGoods(
      app,
      tx,
      moving.map(({ line, place }) => ({ ItemID: line.ItemID, ItemQty: place.ItemQty })),
    );
    const source = sourceIn('bfruStockIOHeader')({ VouTypeID: StockIOType, VouNumber: StockIONumber });
    await save.post([dayTransfer(save.date, source, isIn ? 'StockTransferIn' : 'StockTransferOut', value)]);
  }
  await save.demand(action.CreateAutoLoadUnloadOrder(tx, StockIONumber, kindOf(order), !isIn));
}

/**
 * Narrows the order's type to the two numbers that the actions are given; whatever is not a load
 * becomes 38.
 */
const kindOf = ({ StockIOType }: PreparedLoad): 32 | 38 => (StockIOType === PreparedKind.load ? 32 : 38);
