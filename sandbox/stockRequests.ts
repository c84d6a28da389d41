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

/** The requests that count: those that are dealt with at once, and those that still wait. */
export function dealtWith(requests: readonly StockRequest[], now: Date) {
  const last = toDateTolkaString(addDays(now, DAYS_AHEAD));
  const isSoon = ({ SRLoadDate }: StockRequest) => SRLoadDate.slice(0, 8) <= last;
  const pending = requests.filter(isPending);
  return { prepared: pending.filter(isSoon), waiting: pending.filter((request) => !isSoon(request)) };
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

/** By what the goods count against the limit of the van. */
export function worthOf(data: CompanyData, lines: readonly StockRequestLine[]): number {
  const settings = tableOf<Setting>(data, 'bfrdSetting');
  const classId = Number(settings.find(({ SettingCode }) => SettingCode === 'VanStockValClass')?.Value);
  const prices = tableOf<PriceListEntry>(data, 'bfrdPriceList').filter(({ ClassID }) => ClassID === classId);
  const priceOf = new Map(prices.map(({ ItemID, PListSellPrice1 }) => [ItemID, PListSellPrice1]));
  return lines.reduce((sum, { ItemID, SRQty }) => sum + SRQty * Math.max(0, priceOf.get(ItemID) ?? 0), 0);
}

/** The goods stand ready, under a number that tells of the request. */
export function prepare(
  data: CompanyData,
  request: StockRequest,
  lines: readonly StockRequestLine[],
): { header: PreparedLoad; goods: PreparedGoods[] } {
  const { SRDate, SRLoadDate, SRNumber, SRSerial, StoreID } = request;
  const isLoad = isForLoad(request);
  const document = {
    StockIOType: isLoad ? PreparedKind.load : PreparedKind.unload,
    StockIONumber: `P-${SRNumber}`,
  };
  return {
    header: {
      ...document,
      StockIOSerial: Number(SRSerial),
      StockIOBarcode: document.StockIONumber,
      StockIOStatusID: 'R',
      StockIODate: SRLoadDate,
      StockIOPrepareDate: SRDate,
      StockIOApproveDate: null,
      TransferorStoreID: isLoad ? StoreID : STORE.van,
      TransferorOwnerID: null,
      RecipientStoreID: isLoad ? STORE.van : StoreID,
      RecipientOwnerID: null,
    },
    goods: lines.flatMap((line) =>
      placesOf(data, line, isLoad).map(({ CWQty, Qty, ...place }) => ({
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
function placesOf(data: CompanyData, line: StockRequestLine, isLoad: boolean) {
  const { ItemID, SRCWQty: CWQty, SRNumber, SRQty: Qty } = line;
  const item = items.find((one) => one.ItemID === ItemID);
  if (isLoad && (item?.serials || item?.coupons))
    return Array.from({ length: Qty }, (_, index) => ({
      ItemBatch: `${SRNumber}-${ItemID}-${index + 1}`,
      BatchID: 0,
      Qty: 1,
      CWQty: 0,
    }));
  const batches = tableOf<ItemBatch>(data, 'bfrdItemBatch').filter((batch) => batch.ItemID === ItemID);
  const batch = isLoad ? batches.at(-1) : undefined;
  return [{ ItemBatch: batch?.BatchNumber ?? '0', BatchID: batch?.BatchID ?? 0, Qty, CWQty }];
}
