/** What a warehouse asks the company about an order, and answers. */
import type { App } from '../../app.ts';
import { grouped } from '../../base/arrays.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { int, text } from '../../data/tables/table.ts';
import { tellFailure } from '../orders/sendOrder.ts';
import type { Stage } from './stages.ts';
import {
  type ConfirmedLine,
  lineInState,
  type WarehouseLine,
  type WarehouseOrder,
  type WarehousePiece,
  warehouseLine,
  warehousePiece,
} from './warehouseRows.ts';

const UNLOAD = 38;
export const isUnload = ({ StockIOType }: Pick<WarehouseOrder, 'StockIOType'>): boolean =>
  StockIOType === UNLOAD;

const nameOf = ({ StockIONumber, StockIOType, TransferorStoreID }: WarehouseOrder) => ({
  StockIOType,
  StockIONumber,
  TransferorStoreID,
});

/** Who answers, and for which warehouse. */
export const answeredBy = ({ core }: App, order: WarehouseOrder) => ({
  HHOwnerID: core.getIntSetting('ownerId', 0),
  HHUserID: core.getIntSetting('HHUserID', 0),
  WHID: order.TransferorStoreID,
  StockIONumber: order.StockIONumber,
  StockIOType: order.StockIOType,
});

export interface OrderedGoods {
  lines: readonly WarehouseLine[];
  pieces: ReadonlyMap<number, readonly WarehousePiece[]>;
  /** Of an unload: how much is in which state. */
  states: readonly { ItemID: number; ItemStatusID: number; ItemQty: number }[];
}

/** Nothing when the company does not tell it, and the user knows why. */
export async function askGoods(
  app: App,
  { details }: Stage,
  order: WarehouseOrder,
): Promise<OrderedGoods | undefined> {
  const told = await app.sync.request<{ data?: unknown; data2?: unknown }>(details, nameOf(order));
  if (!told.ok) return tellFailure(app, told);
  const inStates = isUnload(order)
    ? await app.sync.request<{ data?: unknown }>('GetLoadlStatusDetailData', nameOf(order), {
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
    states: asRows({ columns: lineInState }, inStates?.reply.data, ['ItemID', 'ItemStatusID']),
  };
}

/** All of it as it was ordered. */
export const asOrdered = ({ lines, states }: OrderedGoods): ConfirmedLine[] =>
  (states.length > 0
    ? states
    : lines.map(({ ItemID, ItemQty }) => ({ ItemID, ItemQty, ItemStatusID: 0 }))
  ).map(({ ItemID, ItemQty, ItemStatusID }) => ({ ItemID, ItemSerial: '', ItemQty, ItemStatusID }));

const refusedLine = { columns: { ItemErrorCode: int } };
const refusedPiece = { columns: { ItemSerial: text } };
/** The codes with which the company refuses a line, and a whole order that was picked. */
const NOT_ASSIGNED = 100;
const PICKED = 1;

/** What has become of it: the company has taken it, it is open still, or it is not there any more. What the company objects to is told. */
export type Outcome = 'taken' | 'open' | 'gone';

const GONE = 'OrderIsDealtWith';

export async function confirmOrder(
  app: App,
  { confirm, isPicking }: Stage,
  order: WarehouseOrder,
  lines: readonly ConfirmedLine[],
): Promise<Outcome> {
  const { core, sync } = app;
  const told = await sync.request<{ data?: unknown; Result?: string; StatusId?: string }>(
    confirm[isUnload(order) ? 38 : 32],
    { ...answeredBy(app, order), XmlPath: '/DocumentElement/Item', DataToConfirm: JSON.stringify(lines) },
  );
  if (!told.ok) {
    await tellFailure(app, told);
    // An earlier answer may have arrived, and got no reply.
    return told.message === GONE ? 'gone' : 'open';
  }
  const { data, Result = '{}', StatusId } = told.reply;
  if (isPicking) {
    if (Number(StatusId) === PICKED) return 'taken';
    const refused = asRows(refusedPiece, JSON.parse(Result).data, ['ItemSerial']);
    await core.showMessage('PiecesRefused', [refused.map(({ ItemSerial }) => ItemSerial).join(', ')]);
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
