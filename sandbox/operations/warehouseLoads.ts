/** What a warehouse does with the loads and unloads that supervisors have ordered: it accepts them, picks them, or sends them back. */
import { grouped, sumOf } from '../../src/base/arrays.ts';
import type { Item } from '../../src/data/tables/items.ts';
import { PreparedKind } from '../../src/data/tables/preparedLoads.ts';
import type { OwnerItemQty } from '../../src/data/tables/stock.ts';
import type { StoreItemQty } from '../../src/data/tables/stores.ts';
import {
  type ConfirmedLine,
  type WarehouseLine,
  type WarehousePiece,
  warehouseLine,
} from '../../src/stock/warehouse-orders/warehouseRows.ts';
import { type CompanyData, tableOf, withColumns } from '../data.ts';
import { owners, roleOfOwner, salesmen } from '../demo/owners.ts';
import { allOrders, type LoadOrder, OrderState, putOrder } from '../loadOrders.ts';
import { type Fields, type Owner, operations, type Reply } from '../operation.ts';

/** There are always more pieces than somebody wants. */
const SPARE_PIECES = 3;
/** Each van is a store of its own, whose number follows from that of its salesman. */
const VANS = 1_000;
/**
 * Candidate numbers count up from here, so the first three are WD-7001, WD-7002 and WD-7003.
 */
const FIRST_PIECE = 7_001;
/**
 * The `ItemTypeID` whose goods are listed piece by piece in `data2`. Items of other types appear
 * in `data` only, with their quantity.
 */
const NUMBERED = 6;
/**
 * Sent as `ItemErrorCode` for each line that asks for more than the warehouse holds.
 */
const TOO_MUCH = 7;
/** What has become of an order that was picked. */
const PICKED = 1;
/**
 * Also the answer when there is no accepted order to pick, not just when pieces are already taken.
 */
const REFUSED = 2;

/**
 * Answered when no order matches the number, the warehouse and the state that a step requires. A
 * step that is sent twice ends here too, since the first call has already changed the state.
 */
const GONE: Reply = { success: false, messageCode: 'OrderIsDealtWith' };
/**
 * Reads the confirmed lines from their JSON text. Lines with a quantity of 0 or less are dropped,
 * and a missing text gives an empty list. `ItemSerial` becomes `ItemBatch`, the name that orders
 * use; an empty serial leaves the field out altogether.
 */
const goodsIn = ({ datatoconfirm }: Fields): LoadOrder['goods'] =>
  (JSON.parse(datatoconfirm || '[]') as ConfirmedLine[])
    .filter(({ ItemQty }) => ItemQty > 0)
    .map(({ ItemSerial, ...line }) => ({ ...line, ...(ItemSerial && { ItemBatch: ItemSerial }) }));

/** Who asks these does not say who he is. */
export const OF_WAREHOUSES = [
  'GetStoreVoucherData',
  'GetLoadDetailData',
  'GetLoadOrderItemWithSerials',
  'GetLoadlStatusDetailData',
  'UnPickLoadOrder',
];
/**
 * Stands in as the asker where a request names no owner, so that `linesOf` can still read the
 * items.
 */
const KEEPER: Owner = { id: owners.storekeeper.OwnerID, role: 'storekeeper' };

export default operations(({ changed, masterData, now, records }) => {
  // Without a `state` an order is found whatever has become of it. Without a `whid` the number
  // alone decides; otherwise the order must also belong to that warehouse.
  const find = async ({ stockionumber, whid }: Fields, state?: LoadOrder['state']) =>
    allOrders(await records, now()).find(
      (order) =>
        order.StockIONumber === stockionumber &&
        (!state || order.state === state) &&
        (whid === undefined || Number(whid) === order.StoreID),
    );
  // Stores the order first and only then reports the change, so that whoever reacts to `changed`
  // finds the new state.
  const put = async (order: LoadOrder): Promise<Reply> => {
    await putOrder(await records, order);
    changed();
    return { success: true };
  };

  /** The pieces that can go: sound ones of the warehouse, and from his van those in the states that were ordered. */
  async function piecesOf(
    order: LoadOrder,
    van: CompanyData,
    ItemID: number,
    quantity: number,
  ): Promise<WarehousePiece[]> {
    // For a load the pieces are made up here, leaving out every number that stands in any order,
    // whatever its state.
    if (order.StockIOType === PreparedKind.load) {
      const gone = new Set(
        allOrders(await records, now()).flatMap(({ goods }) => goods.map(({ ItemBatch }) => ItemBatch)),
      );
      // At most `gone.size` of the candidates can be taken, so at least `quantity + SPARE_PIECES`
      // stay free. With 2 gone and 4 wanted there are 9 candidates, of which 7 or more are left.
      const all = Array.from(
        { length: gone.size + quantity + SPARE_PIECES },
        (_, n) => `WD-${FIRST_PIECE + n}`,
      );
      // Cuts the surplus that arises when some of the gone pieces are not among the candidates: in
      // the example above, 7 pieces are offered.
      const free = all.filter((piece) => !gone.has(piece)).slice(0, quantity + SPARE_PIECES);
      return free.map((ItemBatch) => ({ ItemID, ItemBatch, ItemStatusID: 0 }));
    }
    // The same item can be in the van in several states. Only those that a line of the order names
    // for this item count.
    const isOrdered = (held: OwnerItemQty) =>
      order.goods.some((line) => line.ItemID === ItemID && line.ItemStatusID === held.ItemStatusID);
    return tableOf<OwnerItemQty>(van, 'bfrdOwnerItemQty')
      .filter((held) => held.ItemID === ItemID && held.OwnerItemQty > 0 && isOrdered(held))
      .flatMap(({ ItemBatch, ItemBatchTo, ItemStatusID, OwnerItemQty }) => {
        // Without an end of range the row is one piece, and its batch is the number of that piece.
        if (!ItemBatchTo) return [{ ItemID, ItemBatch, ItemStatusID }];
        // Splits a number into its text and all the digits at its end: WD-7001 gives "WD-" and
        // "7001".
        const [, name = '', first = '0'] = /^(.*?)(\d+)$/.exec(ItemBatch) ?? [];
        // A range is counted out by its quantity, not by its end: 3 pieces from WD-7001 are
        // WD-7001, WD-7002 and WD-7003.
        return Array.from({ length: OwnerItemQty }, (_, n) => ({
          ItemID,
          ItemBatch: `${name}${Number(first) + n}`,
          ItemStatusID,
        }));
      });
  }

  // One line for each item, although an order may have several of the same item in different
  // batches or states. Quantities of 5 and 3 become a single line of 8.
  const linesOf = async (order: LoadOrder): Promise<WarehouseLine[]> => {
    const items = new Map(
      tableOf<Item>(await masterData(KEEPER), 'bfrdItem').map((item) => [item.ItemID, item]),
    );
    return [...grouped(order.goods, ({ ItemID }) => ItemID)].map(([ItemID, goods]) => {
      // Each ordered item has to be in the master data; there is no fallback here.
      const item = items.get(ItemID)!;
      return withColumns(
        { columns: warehouseLine },
        {
          ...item,
          itemDefaultUnloadUnitID: item.DefaultUnloadUnitID,
          ItemQty: sumOf(goods, ({ ItemQty }) => ItemQty),
        },
      );
    });
  };

  /** The warehouse has no more than so much of it. */
  async function isTooMuch(order: LoadOrder, goods: LoadOrder['goods'], owner: Owner) {
    // Goods of an unload come from the van, so the stock of the warehouse sets no limit.
    if (order.StockIOType === PreparedKind.unload) return [];
    const stored = tableOf<StoreItemQty>(await masterData(owner), 'bfrdStoreItemQty');
    // An item that this warehouse has no row for counts as 0, so any quantity of it is too much.
    const held = (ItemID: number) =>
      stored.find((one) => one.StoreID === order.StoreID && one.ItemID === ItemID)?.StoreItemQty ?? 0;
    // Exactly what is held may still go: of 10 in stock, 10 pass and 11 are refused.
    return goods.filter(({ ItemID, ItemQty }) => ItemQty > held(ItemID));
  }

  const accept = async (fields: Fields, owner: Owner): Promise<Reply> => {
    const goods = goodsIn(fields);
    // Found in any state, only to know its type and warehouse for the check of the stock.
    const known = await find(fields);
    const refused = known ? await isTooMuch(known, goods, owner) : [];
    // Looked up again after waiting for the stock, now by state, since the order may have been
    // dealt with meanwhile.
    const order = await find(fields, OrderState.ordered);
    if (!order) return GONE;
    // One line that is too much holds back the whole order: nothing is stored and it stays
    // ordered, so that it can be confirmed again with less.
    if (refused.length > 0)
      return { success: true, data: refused.map(({ ItemID }) => ({ ItemID, ItemErrorCode: TOO_MUCH })) };
    // The confirmed goods replace the ordered ones. The empty `data` says that no line was
    // refused.
    return { ...(await put({ ...order, goods, state: OrderState.accepted })), data: [] };
  };

  /** Two texts and nothing else, each JSON by itself. */
  const pickReply = (result: Reply, status: number): Response =>
    Response.json({ Result: JSON.stringify(result), StatusId: JSON.stringify(status) });
  const pick = async (fields: Fields): Promise<Response> => {
    const order = await find(fields, OrderState.accepted);
    if (!order) return pickReply(GONE, REFUSED);
    const goods = goodsIn(fields);
    // Only picked orders have taken their pieces for good; an accepted one does not block another
    // here.
    const taken = allOrders(await records, now()).filter(({ state }) => state === OrderState.picked);
    // Goods without a number have no `ItemBatch`, and `filter(Boolean)` keeps that gap out of the
    // set.
    const gone = new Set(taken.flatMap((one) => one.goods.map(({ ItemBatch }) => ItemBatch)).filter(Boolean));
    const isLoad = order.StockIOType === PreparedKind.load;
    // An unload is not checked, because it may bring back the very pieces that an earlier load
    // took.
    const refused = isLoad ? goods.filter(({ ItemBatch }) => ItemBatch && gone.has(ItemBatch)) : [];
    // Either all goods are picked or none. Picking also ends the reservation that
    // `CheckPickLoadOrder` made.
    if (refused.length === 0) await put({ ...order, goods, state: OrderState.picked, pickedBy: undefined });
    const data = refused.map(({ ItemBatch, ItemID }) => ({ ItemID, ItemSerial: ItemBatch }));
    return pickReply({ success: true, data }, refused.length === 0 ? PICKED : REFUSED);
  };

  return {
    // The state is compared as it arrives, while the warehouse and the type are turned into
    // numbers first. A `loadtype` of 0, or none, lists loads and unloads together.
    GetStoreVoucherData: async ({ loadstatusid, loadtype, whid }) => ({
      success: true,
      data: allOrders(await records, now())
        .filter(
          ({ state, StockIOType, StoreID }) =>
            state === loadstatusid &&
            StoreID === Number(whid) &&
            (!Number(loadtype) || StockIOType === Number(loadtype)),
        )
        .map(({ goods, OwnerID, SRLoadDate, StockIONumber, StockIOType, StoreID }) => ({
          ...salesmen.find((salesman) => salesman.OwnerID === OwnerID),
          StockIOType,
          StockIONumber,
          // Goods of an unload come from the van.
          TransferorStoreID: StockIOType === PreparedKind.load ? StoreID : VANS + OwnerID,
          SRLoadDate,
          ItemCount: new Set(goods.map(({ ItemID }) => ItemID)).size,
        })),
    }),

    GetLoadDetailData: async (fields) => {
      const order = await find(fields, OrderState.ordered);
      return order ? { success: true, data: await linesOf(order) } : GONE;
    },
    GetLoadOrderItemWithSerials: async (fields) => {
      const order = await find(fields, OrderState.accepted);
      if (!order) return GONE;
      const data = await linesOf(order);
      // The data of the order's owner, not of the asker, since the pieces of an unload are looked
      // up in his van.
      const van = await masterData({ id: order.OwnerID, role: roleOfOwner(order.OwnerID) ?? 'salesman' });
      const data2: WarehousePiece[] = [];
      for (const { ItemID, ItemQty } of data.filter(({ ItemTypeID }) => ItemTypeID === NUMBERED))
        data2.push(...(await piecesOf(order, van, ItemID, ItemQty)));
      return { success: true, data, data2 };
    },
    // Works in any state, and an unknown order gives an empty list rather than a failure.
    GetLoadlStatusDetailData: async (fields) => ({
      success: true,
      data: (await find(fields))?.goods ?? [],
    }),

    ConfirmLoadOrder: accept,
    ConfirmUnLoadOrder: accept,
    ConfirmSPLoadOrder: pick,
    ConfirmSPUnLoadOrder: pick,

    DeleteLoadOrder: async (fields) => {
      const order = await find(fields, OrderState.ordered);
      return order ? put({ ...order, state: OrderState.rejected }) : GONE;
    },
    SendBackLoadOrder: async (fields) => {
      // An order can go back before or after it was accepted, but no longer once it is picked.
      const order = (await find(fields, OrderState.ordered)) ?? (await find(fields, OrderState.accepted));
      return order ? put({ ...order, state: OrderState.sentBack, pickedBy: undefined }) : GONE;
    },

    /** 0 for whoever may pick it. */
    CheckPickLoadOrder: async (fields, { id }) => {
      const order = await find(fields, OrderState.accepted);
      if (!order) return GONE;
      // Whoever has reserved the order may ask again and still gets 0; anyone else gets 1.
      const isFree = order.pickedBy === undefined || order.pickedBy === id;
      if (isFree && order.pickedBy === undefined) await put({ ...order, pickedBy: id });
      return { success: true, data: [{ Status: isFree ? 0 : 1 }] };
    },
    UnPickLoadOrder: async (fields) => {
      const order = await find(fields, OrderState.accepted);
      // Giving up an order that nobody has reserved succeeds as well, so this can be repeated
      // without harm.
      return order?.pickedBy ? put({ ...order, pickedBy: undefined }) : { success: true };
    },
  };
});
