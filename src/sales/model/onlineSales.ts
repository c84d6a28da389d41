/** Some salesmen sell and deliver what the warehouse holds at that moment, and nothing that is in their van. */
import { sumOf } from '../../base/arrays.ts';
import { namesFrom } from '../../base/names.ts';
import type { ItemBatch, ItemStatus } from '../../data/tables/stock.ts';
import { byItem, placeKey, type StockPlace, trackingOf } from '../../documents/places.ts';
import type { Line } from './lines.ts';
import type { Voucher } from './Voucher.ts';

interface StockRow extends Partial<Pick<ItemStatus, `ItemStatusDescLan${1 | 2 | 3 | 4}`>> {
  ItemID: number;
  ItemStatusID: number;
  /** The serial of an item that has any. */
  ItemBatch?: string;
  StockQty: number;
}

interface BatchRow
  extends StockRow,
    Partial<Pick<ItemBatch, 'BatchNumber' | 'ExpiryDate' | 'ProductionDate'>> {
  BatchID: number;
}

/** The warehouse's stock, as the company tells it: everything by its state, and goods in batches also batch by batch. */
export interface WarehouseStock {
  data: readonly StockRow[];
  data1: readonly BatchRow[];
}

export const sellsOnline = ({ kind, terms }: Voucher): boolean =>
  terms.AllowOnlineInvoice && (kind.isInvoice || kind.isGiftIssue || kind.isDelivery);

/** What is offered from now on. What was chosen of the former stock is chosen anew. */
export function takeStock(voucher: Voucher, stock: WarehouseStock, noBatch: string): void {
  const places = placesIn(voucher, stock, noBatch);
  const quantities = new Map([...byItem(stock.data)].map(([ItemID, rows]) => [ItemID, stockIn(rows)]));
  voucher.restock(places, (ItemID) => quantities.get(ItemID) ?? 0);
}

/** The lines of which the warehouse holds less than is sold, as a whole or in one of its places. */
export function shortLines(voucher: Voucher, stock: WarehouseStock, noBatch: string): Line[] {
  const places = placesIn(voucher, stock, noBatch);
  const held = byItem(stock.data);
  return voucher.filled.filter((line) => {
    const { TotalQty, places: taken } = line.Invoice;
    if (TotalQty === 0 || line.ItemIsService) return false;
    const there = new Map((places.get(line.ItemID) ?? []).map((place) => [placeKey(place), place.ExistQty]));
    return (
      TotalQty > stockIn(held.get(line.ItemID) ?? []) ||
      taken.some((place) => place.TotalQty > (there.get(placeKey(place)) ?? 0))
    );
  });
}

const stockIn = (rows: readonly StockRow[]): number => sumOf(rows, ({ StockQty }) => StockQty);

function placesIn(
  voucher: Voucher,
  { data, data1 }: WarehouseStock,
  noBatch: string,
): Map<number, StockPlace[]> {
  const asPlace = (row: StockRow & Partial<BatchRow>): StockPlace => ({
    ItemStatusID: row.ItemStatusID,
    ...namesFrom(row, 'ItemStatusDesc'),
    ItemBatch: row.ItemBatch ?? noBatch,
    BatchID: row.BatchID ?? 0,
    ...(row.BatchNumber && { BatchNumber: row.BatchNumber }),
    ...(row.ExpiryDate && { ExpiryDate: row.ExpiryDate }),
    ...(row.ProductionDate && { ProductionDate: row.ProductionDate }),
    ExistQty: row.StockQty,
    // It tells the weight alone.
    ExistCWQty: Number.POSITIVE_INFINITY,
  });
  const [whole, inBatches] = [byItem(data), byItem(data1)];
  const places = [...voucher.lines].map((line): [number, StockPlace[]] => {
    const rows = trackingOf(line) === 'Batch' ? inBatches : whole;
    return [line.ItemID, (rows.get(line.ItemID) ?? []).filter(({ StockQty }) => StockQty > 0).map(asPlace)];
  });
  return new Map(places);
}
