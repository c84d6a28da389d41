/** What supervisors decide about the vans of their salesmen: loads that they ask for, unloads, and orders that a warehouse has sent back. */
import { sumOf } from '../../src/base/arrays.ts';
import { toTolkaString } from '../../src/base/dates.ts';
import { type Item, ItemType } from '../../src/data/tables/items.ts';
import type { ItemLoadLimit } from '../../src/data/tables/loads.ts';
import type { Owner as OwnerRow } from '../../src/data/tables/owner.ts';
import { PreparedKind } from '../../src/data/tables/preparedLoads.ts';
import type { ItemStatus, OwnerItemQty } from '../../src/data/tables/stock.ts';
import type { Store, StoreItemQty } from '../../src/data/tables/stores.ts';
import {
  type ItemInState,
  itemInState,
  type OrderedLine,
  type OrderItem,
  orderItem,
  reportedLine,
} from '../../src/stock/orders/orderRows.ts';
import { type CompanyData, tableOf, withColumns } from '../data.ts';
import { roleOfOwner, salesmen } from '../demo/owners.ts';
import { STORE } from '../demo/stores.ts';
import {
  allOrders,
  type LoadOrder,
  loadsToApprove,
  nextNumber,
  OrderState,
  putOrder,
  underWay,
} from '../loadOrders.ts';
import { type Company, type Fields, operations, type Reply } from '../operation.ts';
import { pricesOf } from '../stockRequests.ts';

/**
 * The `ItemStatusID` of goods that do not last for long; 0 is used for the ordinary ones.
 */
const SHORT_DATED = 1;
/** Of all other goods the company tells how much there is, and no more. */
const isToldByState = ({ ItemTypeID }: Pick<Item, 'ItemTypeID'>): boolean => ItemTypeID === ItemType.plain;

/**
 * Meant for ids from the list of salesmen. Salesman 7 gets the number GV-7.
 */
const salesmanOf = (ownerId: number) => {
  const salesman = salesmen.find(({ OwnerID }) => OwnerID === ownerId)!;
  return { ...salesman, OwnerNumber: `GV-${ownerId}` };
};

/** The company as the device of this salesman would get it now. */
async function vanOf({ masterData }: Company, ownerId: number): Promise<CompanyData> {
  // Stock, limits and prices depend on whose data is read, so the salesman's id and role are used
  // here and not those of the supervisor.
  return masterData({ id: ownerId, role: roleOfOwner(ownerId) ?? 'salesman' });
}

/**
 * The lines arrive as JSON text. A missing or empty field means no lines, while text that is not
 * JSON throws.
 */
const linesIn = ({ datatoconfirm }: Fields): OrderedLine[] => JSON.parse(datatoconfirm || '[]');
/**
 * Keeps of each line just what an order stores; prices and other columns sent along are dropped.
 */
const goodsIn = (fields: Fields): LoadOrder['goods'] =>
  linesIn(fields).map(({ ItemID, ItemQty, ItemStatusID }) => ({ ItemID, ItemStatusID, ItemQty }));

/** How much of each item these orders are about. */
function orderedQty(orders: readonly LoadOrder[]): (ItemID: number) => number {
  // Adds up across orders and states: 5 pieces in state 0 and 2 in state 1 make 7. The sums are
  // made once, and the function returned looks them up, with 0 for an item that no order names.
  const all = new Map<number, number>();
  for (const { ItemID, ItemQty } of orders.flatMap(({ goods }) => goods))
    all.set(ItemID, (all.get(ItemID) ?? 0) + ItemQty);
  return (ItemID) => all.get(ItemID) ?? 0;
}

/**
 * An order that is no load is treated as an unload throughout.
 */
const isLoad = ({ StockIOType }: LoadOrder): boolean => StockIOType === PreparedKind.load;

/** Every item with what the van and the warehouse have of it, and what `asked` says is wanted. */
function loadLines(
  data: CompanyData,
  ownerId: number,
  orders: readonly LoadOrder[],
  asked: (ItemID: number) => number,
  SRDate: string | null,
): { data: OrderItem[]; data1: ItemInState[] } {
  const priceOf = pricesOf(data);
  const limits = new Map(tableOf<ItemLoadLimit>(data, 'bfrdItemLoadLimit').map((one) => [one.ItemID, one]));
  // The van may hold an item in several states, each with its own row, so they are added up.
  const onVan = new Map<number, number>();
  for (const { ItemID, OwnerItemQty } of tableOf<OwnerItemQty>(data, 'bfrdOwnerItemQty'))
    onVan.set(ItemID, (onVan.get(ItemID) ?? 0) + OwnerItemQty);
  // Loads are taken from the main warehouse, so what other stores have does not count.
  const stored = new Map(
    tableOf<StoreItemQty>(data, 'bfrdStoreItemQty')
      .filter(({ StoreID }) => StoreID === STORE.main)
      .map(({ ItemID, StoreItemQty }) => [ItemID, StoreItemQty]),
  );
  // `reserved` counts the loads of all salesmen, since they share one warehouse. `his` narrows
  // them to this salesman, for what his own van is going to hold.
  const loads = orders.filter(isLoad);
  const reserved = orderedQty(loads);
  const his = loads.filter(({ OwnerID }) => OwnerID === ownerId);
  const own = his.flatMap(({ goods }) => goods);
  // What has come back waits for her.
  const coming = orderedQty(his.filter(({ state }) => state !== OrderState.sentBack));
  const max = tableOf<OwnerRow>(data, 'bfrdOwner')[0]?.OwnerMaxStockVal ?? 0;
  // These sums concern the whole van and are repeated in each row. The reserved value is that of
  // all his loads in `orders`, also of those sent back.
  const worth = {
    OwnerMaxStockValue: max,
    OwnerUsedStockValue: sumOf([...onVan], ([ItemID, quantity]) => quantity * priceOf(ItemID)),
    OwnerReservedStockValue: sumOf(own, ({ ItemID, ItemQty }) => ItemQty * priceOf(ItemID)),
  };
  // With a maximum of 10000, 6000 on the van and 1500 reserved, 2500 are available. It falls below
  // 0 when the van is over its maximum.
  const OwnerAvailableStockVal = max - worth.OwnerUsedStockValue - worth.OwnerReservedStockValue;
  // Services have no stock, so they are neither loaded nor counted.
  const items = tableOf<Item>(data, 'bfrdItem').filter(({ ItemIsService }) => !ItemIsService);
  const states = tableOf<ItemStatus>(data, 'bfrdItemStatus');
  return {
    data: items.map((item) => {
      // Without a limit, `OwnerVanLimitQty` becomes -1 but `StandardStockQty` becomes 0, which
      // `refusalOf` reads as having no usual stock. The daily target is rounded up: 260 / 25 =
      // 10.4 gives 11.
      const { ItemID } = item;
      const limit = limits.get(ItemID);
      return withColumns<OrderItem>(
        { columns: orderItem },
        {
          ...item,
          ...worth,
          OwnerAvailableStockVal,
          SRDate,
          ItemPrice: priceOf(ItemID),
          OwnerVanQty: onVan.get(ItemID) ?? 0,
          OwnerVanMinQty: limit?.MinQty ?? 0,
          OwnerVanLimitQty: limit?.MaxQty ?? -1,
          OwnerSRQty: asked(ItemID),
          OwnerReservedQty: coming(ItemID),
          TodayTargetQty: limit ? Math.ceil(limit.TargetQty / 25) : 0,
          SRTemp: limit?.SugVanQty ?? 0,
          StandardStockQty: limit?.MaxQty ?? 0,
          SalesOutQty: limit?.AchievedQty ?? 0,
          WHAvailableQty: stored.get(ItemID) ?? 0,
          WHReservedQty: reserved(ItemID),
        },
      );
    }),
    // Of some goods the warehouse has a box that does not last for long.
    data1: items.filter(isToldByState).flatMap(({ ItemID, ItemPackSize12 }) => {
      const whole = stored.get(ItemID) ?? 0;
      // Items whose id ends in 4 have such a box, at most as large as the stock. Of 100 pieces of
      // item 14 in packs of 12, 12 are short-dated and 88 ordinary; of 5 pieces all are
      // short-dated.
      const short = ItemID % 10 === 4 ? Math.min(whole, ItemPackSize12 ?? 1) : 0;
      // The two rows add up to the whole stock. Reservations are charged to the ordinary row
      // alone, so that they are not counted twice.
      return [
        { ItemStatusID: 0, WHAvailableQty: whole - short, WHReservedQty: reserved(ItemID) },
        ...(short > 0 ? [{ ItemStatusID: SHORT_DATED, WHAvailableQty: short, WHReservedQty: 0 }] : []),
      ].map((row) => inState(states, { ItemID, ...row }));
    }),
  };
}

/**
 * The row is spread last, so its own figures win over the columns of the state. A state that is
 * not in the table adds nothing.
 */
const inState = (states: readonly ItemStatus[], row: Partial<ItemInState>): ItemInState =>
  withColumns(
    { columns: itemInState },
    { ...states.find(({ ItemStatusID }) => ItemStatusID === row.ItemStatusID), ...row },
  );

/**
 * A key for one item in one state. The space keeps item 1 in state 11 ("1 11") apart from item 11
 * in state 1 ("11 1").
 */
const placeOf = ({ ItemID, ItemStatusID }: { ItemID: number; ItemStatusID: number }): string =>
  `${ItemID} ${ItemStatusID}`;

/** What lies on the van, less what orders will take from it. Of `own` it tells how much that is. */
function unloadLines(data: CompanyData, orders: readonly LoadOrder[], own?: LoadOrder) {
  const priceOf = pricesOf(data);
  const states = tableOf<ItemStatus>(data, 'bfrdItemStatus');
  // Summed by item and state, because an order for ordinary pieces must not reduce the short-dated
  // ones.
  const leaving = new Map<string, number>();
  for (const line of orders.flatMap(({ goods }) => goods))
    leaving.set(placeOf(line), (leaving.get(placeOf(line)) ?? 0) + line.ItemQty);
  const held = new Map<string, ItemInState>();
  for (const { ItemID, ItemStatusID, OwnerItemQty } of tableOf<OwnerItemQty>(data, 'bfrdOwnerItemQty')) {
    const key = placeOf({ ItemID, ItemStatusID });
    // A place starts at minus what leaves it, once, and then each stock row is added: with 5
    // leaving and rows of 3 and 10 it goes from -5 to -2 to 8.
    const before = held.get(key) ?? {
      ...inState(states, { ItemID, ItemStatusID, OwnerVanQty: -(leaving.get(key) ?? 0) }),
      ActualLoadQty: sumOf(
        own?.goods.filter((line) => placeOf(line) === key) ?? [],
        ({ ItemQty }) => ItemQty,
      ),
    };
    held.set(key, { ...before, OwnerVanQty: before.OwnerVanQty + OwnerItemQty });
  }
  // A place that `own` empties has 0 left but must stay in the list, or the supervisor could not
  // see what the order takes. Adding `ActualLoadQty` keeps it.
  const places = [...held.values()].filter(
    ({ ActualLoadQty, OwnerVanQty }) => OwnerVanQty + ActualLoadQty > 0,
  );
  const items = new Map(tableOf<Item>(data, 'bfrdItem').map((item) => [item.ItemID, item]));
  // Each item once, although it may lie on the van in several states.
  const ids = [...new Set(places.map(({ ItemID }) => ItemID))];
  // `lines` has one row for each item with the sum of its states, `places` one for each state: 8
  // ordinary and 2 short-dated pieces give a line of 10 and two places.
  return {
    lines: ids.map((ItemID) =>
      withColumns<OrderItem>(
        { columns: orderItem },
        {
          ...items.get(ItemID),
          ItemPrice: priceOf(ItemID),
          OwnerVanQty: sumOf(
            places.filter((place) => place.ItemID === ItemID),
            ({ OwnerVanQty }) => OwnerVanQty,
          ),
        },
      ),
    ),
    places,
  };
}

/**
 * Also a refusal has `success: true`; the outcome is in `MessageCode`. There is a row for each
 * item concerned, or a single one with a null `ItemID` when the message is about the whole order.
 */
const result = (MessageCode: string, SRNumber?: string, items: readonly number[] = []): Reply => ({
  success: true,
  data: items.length
    ? items.map((ItemID) => ({ MessageCode, SRNumber, ItemID }))
    : [{ MessageCode, SRNumber, ItemID: null }],
});
/**
 * The answer when the request or order no longer waits for a decision, for example because it was
 * decided a moment before.
 */
const GONE = 'OrderIsDealtWith';

/** They name a salesman, and not who asks. */
export const ABOUT_SALESMEN = [
  'GetSupervisorLoadDetails',
  'GetSupervisorLoadBackDetail',
  'GetSupervisorUnloadDetails',
  'GetSupervisorUnloadBackDetail',
  'GetSupervisorTeamVanStockDetails',
];

/**
 * Requests of salesmen become orders here. Confirming a load or an unload puts an order in the
 * state `ordered`, rejecting one puts it in `rejected`. An order that the warehouse has sent back
 * can be confirmed with new goods or rejected, and keeps its number. The details and the
 * confirmations build on the same `loadLines` and `unloadLines`, so the supervisor is checked
 * against figures made the way she was shown them.
 */
export default operations((company) => {
  const { masterData, now, records } = company;

  // All writes of orders in this module go through here, so that none of them omits `changed`,
  // which is called after the order has been stored.
  const put: typeof putOrder = async (taken, order) => {
    await putOrder(taken, order);
    company.changed();
  };

  const isUnloading = (orders: readonly LoadOrder[], ownerId: number): boolean =>
    orders.some((order) => order.OwnerID === ownerId && !isLoad(order));

  /** Why the company does not want the load. What brings the van over its usual stock a supervisor may allow. */
  function refusalOf(
    lines: readonly OrderItem[],
    goods: LoadOrder['goods'],
    { useac }: Fields,
    number: string | undefined,
  ): Reply | undefined {
    const items = new Map(lines.map((line) => [line.ItemID, line]));
    // Tests each item once, with its quantity summed over all states. Each item in `goods` must
    // have a line, since `is` reads from it without a check.
    const of = (is: (line: OrderItem, quantity: number) => boolean): number[] => {
      const wanted = orderedQty([{ goods } as LoadOrder]);
      const ids = [...new Set(goods.map(({ ItemID }) => ItemID))];
      return ids.filter((ItemID) => is(items.get(ItemID)!, wanted(ItemID)));
    };
    // What others have reserved is not free: of 50 pieces with 30 reserved, 20 can be ordered and
    // 21 are refused. This comes first and cannot be overruled.
    const missing = of((line, quantity) => quantity > line.WHAvailableQty - line.WHReservedQty);
    if (missing.length > 0) return result('WarehouseHasLess', number, missing);
    // With a usual stock of 12 and 8 on the van, 5 more are unusual and 4 are not. A usual stock
    // of 0 means that there is none to exceed.
    const unusual = of(
      (line, quantity) => line.StandardStockQty > 0 && line.OwnerVanQty + quantity > line.StandardStockQty,
    );
    // `useac` set to '1' is the supervisor's consent, and it lifts this objection alone.
    return unusual.length > 0 && useac !== '1' ? result('NotEqualStandardStock', number, unusual) : undefined;
  }

  // Lists the orders of all salesmen, of one type, that are sent back and wait for a decision.
  const sentBack = async (StockIOType: number): Promise<Reply> => ({
    success: true,
    data: allOrders(await records, now())
      .filter((order) => order.StockIOType === StockIOType && order.state === OrderState.sentBack)
      .map(({ OwnerID, SRDate, SRLoadDate, StockIONumber, StoreID }) => ({
        ...salesmanOf(OwnerID),
        SRNumber: StockIONumber,
        WHID: StoreID,
        AutoSRDate: SRDate,
        AutoSRLoadDate: SRLoadDate,
      })),
  });

  // The state is part of the search, so an order that was confirmed or rejected in the meantime is
  // not found, and a second decision on it ends in `GONE`.
  const find = async ({ srnumber }: Fields) =>
    allOrders(await records, now()).find(
      ({ state, StockIONumber }) => StockIONumber === srnumber && state === OrderState.sentBack,
    );

  // Serves loads and unloads alike, since just the state changes; number, goods and dates are
  // copied from the order.
  const reject = async (fields: Fields): Promise<Reply> => {
    const taken = await records;
    const order = await find(fields);
    if (!order) return { success: false, messageCode: GONE };
    await put(taken, { ...order, state: OrderState.rejected });
    return { success: true };
  };

  return {
    GetSupervisorLoadOwner: async (_, owner) => {
      const data = await masterData(owner);
      const { OwnerMaxStockVal } = tableOf<OwnerRow>(data, 'bfrdOwner')[0]!;
      return {
        success: true,
        data: loadsToApprove(await records, data, now()).map(({ OwnerID }) => ({
          ...salesmanOf(OwnerID),
          OwnerMaxStockVal,
        })),
      };
    },

    GetSupervisorLoadDetails: async ({ supervisorid }) => {
      const ownerId = Number(supervisorid);
      const van = await vanOf(company, ownerId);
      const taken = await records;
      const asked = loadsToApprove(taken, van, now()).find(({ OwnerID }) => OwnerID === ownerId);
      // Nothing waits for approval, so both lists are empty and the stock need not be worked out.
      if (!asked) return { success: true, data: [], data1: [] };
      // What his requests add up to for an item, shown beside the stock as the proposed quantity.
      const wanted = (ItemID: number) => asked.wanted.get(ItemID) ?? 0;
      const orders = underWay(taken, now());
      return { success: true, ...loadLines(van, ownerId, orders, wanted, asked.requests[0]?.SRDate ?? null) };
    },

    ConfirmSupervisorLoad: async (fields) => {
      const ownerId = Number(fields.selectedownerid);
      const van = await vanOf(company, ownerId);
      const taken = await records;
      // Looked up again when she confirms, because the list on her screen may be out of date by
      // then.
      const asked = loadsToApprove(taken, van, now()).find(({ OwnerID }) => OwnerID === ownerId);
      if (!asked) return result(GONE);
      const goods = goodsIn(fields);
      // The order carries the numbers of the requests that it answers, which ties them to its
      // outcome.
      const requests = asked.requests.map(({ SRNumber }) => SRNumber);
      // `refusalOf` reads stock figures alone, so the wanted quantities and the date are left at 0
      // and null.
      const { data: lines } = loadLines(van, ownerId, underWay(taken, now()), () => 0, null);
      const refusal = refusalOf(lines, goods, fields, requests[0]);
      if (refusal) return refusal;
      // A number is drawn after all checks have passed, so a refusal stores nothing.
      const StockIONumber = nextNumber(taken, PreparedKind.load);
      await put(taken, {
        OwnerID: ownerId,
        StockIOType: PreparedKind.load,
        StockIONumber,
        StoreID: STORE.main,
        state: OrderState.ordered,
        SRDate: toTolkaString(now()),
        SRLoadDate: fields.loaddate || toTolkaString(now()),
        requests,
        goods,
      });
      return result('LoadOrderConfirmed', StockIONumber);
    },

    RejectSupervisorLoad: async ({ selectedownerid }, owner) => {
      const data = await masterData(owner);
      const taken = await records;
      const asked = loadsToApprove(taken, data, now()).find(
        ({ OwnerID }) => OwnerID === Number(selectedownerid),
      );
      if (!asked) return { success: false, messageCode: GONE };
      // Requests have no order of their own yet. One is written that is rejected from the start,
      // without goods, to record the decision for the requests named in it.
      await put(taken, {
        OwnerID: asked.OwnerID,
        StockIOType: PreparedKind.load,
        StockIONumber: nextNumber(taken, PreparedKind.load),
        StoreID: STORE.main,
        state: OrderState.rejected,
        SRDate: toTolkaString(now()),
        SRLoadDate: toTolkaString(now()),
        requests: asked.requests.map(({ SRNumber }) => SRNumber),
        goods: [],
      });
      return { success: true };
    },

    GetSupervisorLoadBack: () => sentBack(PreparedKind.load),
    GetSupervisorLoadBackDetail: async (fields) => {
      const ownerId = Number(fields.supervisorid);
      const van = await vanOf(company, ownerId);
      const order = await find(fields);
      if (!order) return { success: true, data: [] };
      // The quantities shown as wanted are those of the order that came back, not those of the
      // requests.
      const { data } = loadLines(
        van,
        ownerId,
        underWay(await records, now()),
        orderedQty([order]),
        order.SRDate,
      );
      return { success: true, data };
    },
    RejectSupervisorLoadBack: reject,
    ConfirmSupervisorLoadBack: async (fields) => {
      const ownerId = Number(fields.selectedownerid);
      const van = await vanOf(company, ownerId);
      const taken = await records;
      const order = await find(fields);
      if (!order) return result(GONE);
      const goods = goodsIn(fields);
      // The order must not compete with itself. With 20 pieces in the warehouse and 15 in this
      // order, counting it would leave 5 and refuse the same 15 again.
      const others = underWay(taken, now()).filter((one) => one.StockIONumber !== order.StockIONumber);
      const refusal = refusalOf(
        loadLines(van, ownerId, others, () => 0, null).data,
        goods,
        fields,
        order.StockIONumber,
      );
      if (refusal) return refusal;
      // The goods are replaced by what she has confirmed now, and the order goes out again under
      // its old number.
      await put(taken, { ...order, goods, state: OrderState.ordered });
      return result('SendbackConfirmed', order.StockIONumber);
    },

    GetSupervisorUnloadOwner: async (_, owner) => {
      const { OwnerMaxStockVal } = tableOf<OwnerRow>(await masterData(owner), 'bfrdOwner')[0]!;
      // Read once for all salesmen. `LockUnload` tells in advance whom `ConfirmSupervisorUnload`
      // would refuse.
      const orders = underWay(await records, now());
      return {
        success: true,
        data: salesmen.map(({ OwnerID }) => ({
          ...salesmanOf(OwnerID),
          OwnerMaxStockVal,
          LockUnload: isUnloading(orders, OwnerID),
        })),
      };
    },
    GetSupervisorUnloadDetails: async ({ supervisorid }) => {
      // No orders are passed, so the full content of the van is shown.
      const { lines, places } = unloadLines(await vanOf(company, Number(supervisorid)), []);
      // Rows by state are given for plain items; of other goods she sees just the total in `data`.
      const inStates = new Set(lines.filter(isToldByState).map(({ ItemID }) => ItemID));
      return {
        success: true,
        data: lines,
        data1: places.filter(({ ItemID }) => inStates.has(ItemID)),
      };
    },
    ConfirmSupervisorUnload: async (fields) => {
      const ownerId = Number(fields.selectedownerid);
      const { places } = unloadLines(await vanOf(company, ownerId), []);
      const taken = await records;
      // One unload at a time for each salesman: a second could claim the same goods, as the
      // figures above do not deduct the first.
      if (isUnloading(underWay(taken, now()), ownerId)) return result('OwnerUnloadIsLocked');
      const goods = goodsIn(fields);
      // Compared by state and not by item: with 8 ordinary and 2 short-dated pieces on the van, 9
      // ordinary ones are too many although it holds 10.
      const missing = goods.filter((line) => line.ItemQty > heldAt(places, line));
      if (missing.length > 0)
        return result(
          'ExceedOwnerVan',
          undefined,
          missing.map(({ ItemID }) => ItemID),
        );
      // Loads and unloads are numbered by their kind, and the number is drawn once nothing can
      // refuse the order any more.
      const StockIONumber = nextNumber(taken, PreparedKind.unload);
      await put(taken, {
        OwnerID: ownerId,
        StockIOType: PreparedKind.unload,
        StockIONumber,
        StoreID: STORE.main,
        state: OrderState.ordered,
        SRDate: toTolkaString(now()),
        SRLoadDate: toTolkaString(now()),
        requests: [],
        goods,
      });
      return result('UnloadConfirmed', StockIONumber);
    },

    GetSupervisorUnloadBack: () => sentBack(PreparedKind.unload),
    /** A row for each state of an item. */
    GetSupervisorUnloadBackDetail: async (fields) => {
      const van = await vanOf(company, Number(fields.supervisorid));
      const order = await find(fields);
      if (!order) return { success: true, data: [] };
      // The order is passed twice: to be deducted from the van, and to be told apart. Of 10 pieces
      // with 4 in the order, `OwnerVanQty` is 6 and `ActualLoadQty` 4.
      const { lines, places } = unloadLines(van, [order], order);
      const items = new Map(lines.map((line) => [line.ItemID, line]));
      // The place is spread last, so the quantity of this state replaces the total of the item.
      return { success: true, data: places.map((place) => ({ ...items.get(place.ItemID), ...place })) };
    },
    RejectSupervisorUnloadBack: reject,
    ConfirmSupervisorUnloadBack: async (fields) => {
      // Unlike in the details, the order is not deducted here. The new goods replace the old ones,
      // so they are measured against all that the van holds.
      const { places } = unloadLines(await vanOf(company, Number(fields.selectedownerid)), []);
      const taken = await records;
      const order = await find(fields);
      if (!order) return result(GONE);
      const goods = goodsIn(fields);
      const missing = goods.filter((line) => line.ItemQty > heldAt(places, line));
      if (missing.length > 0)
        return result(
          'ExceedOwnerVan',
          order.StockIONumber,
          missing.map(({ ItemID }) => ItemID),
        );
      await put(taken, { ...order, goods, state: OrderState.ordered });
      return result('SendbackConfirmed');
    },

    /** The orders of a salesman between two days, the newest first. */
    GetSupervisorReportLoad: async ({ fromdate = '', selectedownerid, todate = '' }, owner) => {
      const stores = tableOf<Store>(await masterData(owner), 'bfrdStore');
      const answers = (await records).rows('bfruStockIOHeader', Number(selectedownerid));
      // The salesman's own upload decides this: once his header for the order has the state 'A',
      // the report shows 'A' instead of the state kept in the order.
      const isTaken = (number: string) =>
        answers.some((answer) => answer.StockIONumber === number && answer.StockIOStatusID === 'A');
      // Days are compared as text by their first eight characters, and both end days count. An
      // empty `todate` matches nothing.
      const isAsked = ({ OwnerID, SRDate }: LoadOrder) =>
        OwnerID === Number(selectedownerid) &&
        SRDate.slice(0, 8) >= fromdate.slice(0, 8) &&
        SRDate.slice(0, 8) <= todate.slice(0, 8);
      // The order is turned round after filtering, which relies on `allOrders` giving the oldest
      // first. `ItemCount` counts different items, so one item in two states counts once.
      return {
        success: true,
        data: allOrders(await records, now())
          .filter(isAsked)
          .toReversed()
          .map(({ goods, SRDate, SRLoadDate, state, StockIONumber, StockIOType, StoreID }) => ({
            ...stores.find((store) => store.StoreID === StoreID),
            SRTypeID: StockIOType,
            SRNumber: StockIONumber,
            WHID: StoreID,
            SRStatusID: isTaken(StockIONumber) ? 'A' : state,
            SRDate,
            SRLoadDate,
            ItemCount: new Set(goods.map(({ ItemID }) => ItemID)).size,
          })),
      };
    },
    GetSupervisorReportLoadDetails: async ({ srnumber }, owner) => {
      const data = await masterData(owner);
      // Here an order is found in whatever state it is, unlike with `find`, since a report also
      // covers what is settled.
      const order = allOrders(await records, now()).find(({ StockIONumber }) => StockIONumber === srnumber);
      const items = new Map(tableOf<Item>(data, 'bfrdItem').map((item) => [item.ItemID, item]));
      const states = tableOf<ItemStatus>(data, 'bfrdItemStatus');
      // Item, state and line are merged in this order, so the values of the line win. An unknown
      // number gives an empty list.
      return {
        success: true,
        data: (order?.goods ?? []).map((line) =>
          withColumns(
            { columns: reportedLine },
            {
              ...items.get(line.ItemID),
              ...states.find(({ ItemStatusID }) => ItemStatusID === line.ItemStatusID),
              ...line,
            },
          ),
        ),
      };
    },

    GetSupervisorTeamVanStockDetails: async ({ selectedsalesman }) => {
      // Nothing is deducted for orders under way: the team's stock is what lies on the van now.
      const { lines, places } = unloadLines(await vanOf(company, Number(selectedsalesman)), []);
      // The quantities are renamed for this reply, to `StockQty` by item and `OwnerItemQty` by
      // state. 10 pieces at 2.5 are worth 25.
      return {
        success: true,
        data: lines.map(({ ItemPrice, OwnerVanQty, ...line }) => ({
          ...line,
          ItemPrice,
          StockQty: OwnerVanQty,
          TotalStockVal: OwnerVanQty * ItemPrice,
        })),
        data1: places.map(({ OwnerVanQty, ...place }) => ({ ...place, OwnerItemQty: OwnerVanQty })),
        data2: [{ LastDownloadTime: toTolkaString(now()) }],
      };
    },
  };
});

/**
 * There is one place for each item and state, so the first match is the right one. Goods that are
 * not on the van count as 0, which makes any quantity of them too much.
 */
const heldAt = (places: readonly ItemInState[], line: { ItemID: number; ItemStatusID: number }): number =>
  places.find((place) => placeOf(place) === placeOf(line))?.OwnerVanQty ?? 0;
