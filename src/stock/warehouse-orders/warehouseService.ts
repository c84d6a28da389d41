/** What a warehouse asks the company about an order, and answers. */
import type { App } from '../../app.ts';
import { grouped, sumOf } from '../../base/arrays.ts';
import type { Failure } from '../../data/outcomes.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { noConnection, type RequestOptions } from '../../data/sync/companyService.ts';
import { PreparedKind } from '../../data/tables/preparedLoads.ts';
import { SOUND } from '../../data/tables/stock.ts';
import { int, text } from '../../data/tables/table.ts';
import { tellFailure } from '../orders/sendOrder.ts';
import type { Stage } from './stages.ts';
import {
  type ConfirmedLine,
  type LineInState,
  lineInState,
  type WarehouseLine,
  type WarehouseOrder,
  type WarehousePiece,
  warehouseLine,
  warehousePiece,
} from './warehouseRows.ts';

export const isUnload = ({ StockIOType }: Pick<WarehouseOrder, 'StockIOType'>): boolean =>
  StockIOType === PreparedKind.unload;

/** The standard fields of a warehouse's requests: who asks stands among their own, where the company wants to know. */
export const ofWarehouse = { standard: ['dbVersion', 'companyId'] } as const satisfies RequestOptions;

const nameOf = ({ StockIONumber, StockIOType }: WarehouseOrder) => ({ StockIOType, StockIONumber });
const answeredBy = ({ core }: App) => ({
  HHOwnerID: core.getIntSetting('ownerId', 0),
  HHUserID: core.getIntSetting('HHUserID', 0),
});
/** Where they work who answer. An unload begins at another store, the van's. */
const warehouseOf = async ({ data, tolka }: App) => ({
  WHID: (await data.transaction((tx) => tolka.getOwner(tx)))?.OwnerDefaultLoadWHID,
});

export interface OrderedGoods {
  lines: readonly WarehouseLine[];
  pieces: ReadonlyMap<number, readonly WarehousePiece[]>;
  /** Of an unload: how much of an item is in which state. */
  states: ReadonlyMap<number, readonly LineInState[]>;
}

/** Nothing when the company does not tell it, and the user knows why. */
export async function askGoods(
  app: App,
  { details }: Stage,
  order: WarehouseOrder,
): Promise<OrderedGoods | undefined> {
  const { TransferorStoreID } = order;
  const told = await app.sync.request<{ data?: unknown; data2?: unknown }>(
    details,
    { ...nameOf(order), TransferorStoreID },
    ofWarehouse,
  );
  if (!told.ok) return tellFailure(app, told);
  const inStates = isUnload(order)
    ? await app.sync.request<{ data?: unknown }>('GetLoadlStatusDetailData', nameOf(order), {
        ...ofWarehouse,
        followsUp: true,
      })
    : undefined;
  if (inStates && !inStates.ok) return tellFailure(app, inStates);
  return {
    lines: asRows({ columns: warehouseLine }, told.reply.data, ['ItemID']),
    pieces: grouped(
      asRows({ columns: warehousePiece }, told.reply.data2, ['ItemID', 'ItemBatch']),
      ({ ItemID }) => ItemID,
    ),
    states: grouped(
      asRows({ columns: lineInState }, inStates?.reply.data, ['ItemID', 'ItemStatusID']),
      ({ ItemID }) => ItemID,
    ),
  };
}

/** An item by its states. That none of it is sound, or none goes at all, has to be said as well: the company keeps what it hears nothing of. */
export function confirmedLines(
  ItemID: number,
  states: readonly Pick<LineInState, 'ItemQty' | 'ItemStatusID'>[],
): ConfirmedLine[] {
  const sound = sumOf(states, ({ ItemQty, ItemStatusID }) => (ItemStatusID === SOUND ? ItemQty : 0));
  const others = states.filter(({ ItemQty, ItemStatusID }) => ItemStatusID !== SOUND && ItemQty > 0);
  return [{ ItemQty: sound, ItemStatusID: SOUND }, ...others].map(({ ItemQty, ItemStatusID }) => ({
    ItemID,
    ItemSerial: '',
    ItemQty,
    ItemStatusID,
  }));
}

/** All of it as it was ordered. */
export const asOrdered = ({ lines, states }: OrderedGoods): ConfirmedLine[] =>
  lines.flatMap(({ ItemID, ItemQty }) =>
    confirmedLines(ItemID, states.get(ItemID) ?? [{ ItemQty, ItemStatusID: SOUND }]),
  );

// Who picks it ------------------------------------------------------------------------------------------------------

/** Orders that he has left, and which the company may still hold for him. */
const LEFT = 'LeftOrders';
export const isSameOrder = (one: WarehouseOrder, { StockIONumber, StockIOType }: WarehouseOrder): boolean =>
  one.StockIONumber === StockIONumber && one.StockIOType === StockIOType;

function noteLeft({ data }: App, order: WarehouseOrder, isLeft: boolean): void {
  const others = data.settings
    .getObjectSetting<WarehouseOrder[]>(LEFT, [])
    .filter((one) => !isSameOrder(one, order));
  data.settings.setSetting(LEFT, JSON.stringify(isLeft ? [...others, order] : others));
}

/** Whoever holds it already may go on. */
const askHold = (app: App, order: WarehouseOrder) =>
  app.sync.request<{ data?: unknown }>(
    'CheckPickLoadOrder',
    { ...nameOf(order), HHOwnerID: answeredBy(app).HHOwnerID, Status: 1 },
    ofWarehouse,
  );
const isHeld = ({ data }: { data?: unknown }): boolean => asRows(free, data, ['Status'])[0]?.Status === 0;

/** Whether nobody else picks it meanwhile. Else he knows why. */
export async function holdOrder(app: App, order: WarehouseOrder): Promise<boolean> {
  const told = await askHold(app, order);
  // Without an answer it may be held for him all the same.
  noteLeft(app, order, !told.ok && told.reason !== 'refused');
  if (!told.ok) await tellFailure(app, told);
  else if (isHeld(told.reply)) return true;
  else await app.core.showMessage('LoadOrderIsPicked', [order.StockIONumber]);
  return false;
}

/** Others can pick it again. */
export async function leaveOrder(app: App, order: WarehouseOrder): Promise<void> {
  noteLeft(app, order, true);
  const told = await app.sync.request('UnPickLoadOrder', nameOf(order), ofWarehouse);
  if (told.ok || told.reason === 'refused') noteLeft(app, order, false);
}

/** What was left without a network. Somebody else may pick it by now: that is not ended. */
export async function freeLeftOrders(app: App): Promise<void> {
  for (const order of app.data.settings.getObjectSetting<WarehouseOrder[]>(LEFT, [])) {
    const told = await askHold(app, order);
    if (!told.ok && told.reason !== 'refused') return;
    if (told.ok && isHeld(told.reply)) await leaveOrder(app, order);
    else noteLeft(app, order, false);
  }
}

const free = { columns: { Status: int } };
const refusedLine = { columns: { ItemErrorCode: int } };
const refusedPiece = { columns: { ItemID: int, ItemSerial: text } };
/** The codes with which the company refuses a line, and a whole order that was picked. */
const NOT_ASSIGNED = 100;
const PICKED = 1;

/** What has become of it: the company has taken it, it is open still, or it is not there any more. What the company objects to is told. */
export type Outcome = 'taken' | 'open' | 'gone';

const GONE = 'OrderIsDealtWith';

/** An earlier answer may have arrived, and got no reply. */
export async function notTaken(app: App, failure: Failure): Promise<Outcome> {
  await tellFailure(app, failure);
  return failure.message === GONE ? 'gone' : 'open';
}

/** The supervisor looks at it once more; or nothing comes of it. */
export async function giveUpOrder(
  app: App,
  name: 'SendBackLoadOrder' | 'DeleteLoadOrder',
  { StockIONumber, StockIOType }: WarehouseOrder,
): Promise<Outcome> {
  const fields = {
    ...answeredBy(app),
    ...(await warehouseOf(app)),
    StockIONumber,
    StockIOType,
    ...(name === 'SendBackLoadOrder' && { ISWHSOwner: app.tolka.isOwnerType(7) ? 1 : 0 }),
    Status: 1,
  };
  const told = await app.sync.request(name, fields, ofWarehouse);
  return told.ok ? 'taken' : notTaken(app, told);
}

export async function confirmOrder(
  app: App,
  { confirm, isPicking }: Stage,
  order: WarehouseOrder,
  lines: readonly ConfirmedLine[],
  nameOfItem: (ItemID: number) => string = String,
): Promise<Outcome> {
  const { core, sync } = app;
  const told = await sync.request<{ data?: unknown; StatusId?: string }>(
    confirm[isUnload(order) ? 38 : 32],
    {
      ...answeredBy(app),
      ...(isPicking && (await warehouseOf(app))),
      XmlPath: '/DocumentElement/Item',
      StockIONumber: order.StockIONumber,
      StockIOType: order.StockIOType,
      DataToConfirm: JSON.stringify(lines),
    },
    { ...ofWarehouse, ...(isPicking && { replyIn: 'Result' }) },
  );
  if (!told.ok) return notTaken(app, told);
  const { data, StatusId } = told.reply;
  if (isPicking) {
    if (Number(StatusId) === PICKED) return 'taken';
    const refused = asRows(refusedPiece, data, ['ItemID']);
    if (refused.length === 0) return notTaken(app, noConnection('InvalidServerReply'));
    const items = [...grouped(refused, ({ ItemID }) => ItemID)].map(([ItemID, pieces]) =>
      [nameOfItem(ItemID), ...pieces.map(({ ItemSerial }) => ItemSerial).filter(Boolean)].join(' '),
    );
    await core.showMessage('PiecesRefused', [items.join(', ')]);
    return 'open';
  }
  const codes = asRows(refusedLine, data, ['ItemErrorCode']).map(({ ItemErrorCode }) => ItemErrorCode);
  if (codes.length === 0) return 'taken';
  const isUnknown = codes.includes(NOT_ASSIGNED);
  const isExceeded = codes.some((code) => code !== NOT_ASSIGNED);
  await core.showMessage(
    isUnknown && isExceeded
      ? 'LoadOerderConfirmNotCompleteExceedQtyAndNotAssignItem'
      : isUnknown
        ? 'LoadOerderConfirmNotCompleteNotAssignItem'
        : 'LoadOerderConfirmNotCompleteExceedQty',
  );
  return 'open';
}
