/** How the warehouse deals with what salesmen ask for. */
import { addDays, toDateTolkaString } from '../src/base/dates.ts';
import { type PreparedGoods, PreparedKind, type PreparedLoad } from '../src/data/tables/preparedLoads.ts';
import type { PriceListEntry } from '../src/data/tables/prices.ts';
import type { Setting } from '../src/data/tables/settings.ts';
import type { ItemBatch } from '../src/data/tables/stock.ts';
import type { StockRequest, StockRequestLine } from '../src/data/tables/stockRequests.ts';
import { type CompanyData, tableOf } from './data.ts';
import { items } from './demo/catalogue.ts';
import { STORE } from './demo/stores.ts';

const LOAD_REQUEST = 77;
/** What is wanted later waits, so that nothing stands in the way for days. */
const DAYS_AHEAD = 3;

const isPending = ({ SRStatus }: { SRStatus: string }): boolean => SRStatus === 'N';
export const isForLoad = ({ SRType }: StockRequest): boolean => SRType === LOAD_REQUEST;

/** The requests that count: those that are dealt with at once, and those that still wait for their day or for a supervisor. */
export function dealtWith(
  requests: readonly StockRequest[],
  now: Date,
  isHeld: (request: StockRequest) => boolean = () => false,
) {
  const last = toDateTolkaString(addDays(now, DAYS_AHEAD));
  const isReady = (request: StockRequest) => request.SRLoadDate.slice(0, 8) <= last && !isHeld(request);
  const pending = requests.filter(isPending);
  return { prepared: pending.filter(isReady), waiting: pending.filter((request) => !isReady(request)) };
}

export const linesOf = (
  { SRNumber, SRType }: StockRequest,
  lines: readonly StockRequestLine[],
): StockRequestLine[] =>
  lines.filter(
    (line) =>
      line.SRType === SRType &&
      line.SRNumber === SRNumber &&
      isPending(line) &&
      line.SRQty + line.SRCWQty > 0,
  );

/** By what goods count against the limit of the van. */
export function pricesOf(data: CompanyData): (ItemID: number) => number {
  const settings = tableOf<Setting>(data, 'bfrdSetting');
  const classId = Number(settings.find(({ SettingCode }) => SettingCode === 'VanStockValClass')?.Value);
  const prices = tableOf<PriceListEntry>(data, 'bfrdPriceList').filter(({ ClassID }) => ClassID === classId);
  const priceOf = new Map(prices.map(({ ItemID, PListSellPrice1 }) => [ItemID, PListSellPrice1]));
  return (ItemID) => Math.max(0, priceOf.get(ItemID) ?? 0);
}

/** A request whose goods the warehouse prepares at once, under a number that tells of it. */
export const orderOf = (request: StockRequest, lines: readonly StockRequestLine[]): PreparedOrder => ({
  StockIOType: isForLoad(request) ? PreparedKind.load : PreparedKind.unload,
  StockIONumber: preparedNumber(request.SRNumber),
  serial: Number(request.SRSerial),
  StoreID: request.StoreID,
  SRDate: request.SRDate,
  SRLoadDate: request.SRLoadDate,
  goods: lines.map(({ ItemID, ItemStatusID, SRCWQty, SRQty }) => ({
    ItemID,
    ItemStatusID,
    ItemQty: SRQty,
    ItemCWQty: SRCWQty,
  })),
});
export const preparedNumber = (SRNumber: string): string => `P-${SRNumber}`;

interface PreparedOrder extends Pick<PreparedLoad, 'StockIOType' | 'StockIONumber'> {
  serial: number;
  StoreID: number | null;
  SRDate: string;
  SRLoadDate: string;
  goods: readonly Goods[];
}
interface Goods {
  ItemID: number;
  ItemStatusID: number;
  ItemQty: number;
  ItemCWQty?: number;
  /** The number of a piece that somebody has picked. */
  ItemBatch?: string;
}

/** The goods stand ready. */
export function prepare(
  data: CompanyData,
  order: PreparedOrder,
): { header: PreparedLoad; goods: PreparedGoods[] } {
  const { SRDate, SRLoadDate, StockIONumber, StockIOType, StoreID } = order;
  const isLoad = StockIOType === PreparedKind.load;
  const document = { StockIOType, StockIONumber };
  return {
    header: {
      ...document,
      StockIOSerial: order.serial,
      StockIOBarcode: StockIONumber,
      StockIOStatusID: 'R',
      StockIODate: SRLoadDate,
      StockIOPrepareDate: SRDate,
      StockIOApproveDate: null,
      TransferorStoreID: isLoad ? StoreID : STORE.van,
      TransferorOwnerID: null,
      RecipientStoreID: isLoad ? STORE.van : StoreID,
      RecipientOwnerID: null,
    },
    goods: order.goods.flatMap((line) =>
      placesOf(data, line, order).map(({ CWQty, Qty, ...place }) => ({
        ...document,
        ItemID: line.ItemID,
        ItemStatusID: line.ItemStatusID,
        ...place,
        StockIOItemQty: Qty,
        StockIOItemCWQty: CWQty,
        PASItemQty: Qty,
        PASItemCWQty: CWQty,
      })),
    ),
  };
}

/** Devices have their numbers, and fresh goods come from the latest batch. What goes back names neither. */
function placesOf(data: CompanyData, line: Goods, { StockIONumber, StockIOType }: PreparedOrder) {
  const { ItemBatch, ItemCWQty: CWQty = 0, ItemID, ItemQty: Qty } = line;
  if (ItemBatch) return [{ ItemBatch, BatchID: 0, Qty, CWQty }];
  const isLoad = StockIOType === PreparedKind.load;
  const item = items.find((one) => one.ItemID === ItemID);
  if (isLoad && (item?.serials || item?.coupons))
    return Array.from({ length: Qty }, (_, index) => ({
      ItemBatch: `${StockIONumber.replace('P-', '')}-${ItemID}-${index + 1}`,
      BatchID: 0,
      Qty: 1,
      CWQty: 0,
    }));
  const batches = tableOf<ItemBatch>(data, 'bfrdItemBatch').filter((batch) => batch.ItemID === ItemID);
  const batch = isLoad ? batches.at(-1) : undefined;
  return [{ ItemBatch: batch?.BatchNumber ?? '0', BatchID: batch?.BatchID ?? 0, Qty, CWQty }];
}
