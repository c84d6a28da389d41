/**
 * What the warehouse can still deliver of each item, for orders that the company checks against it: asked online, less what this
 * device has ordered since and the company has not heard of.
 */
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import { asRows } from '../../../data/sync/asRows.ts';
import { decimal, int } from '../../../data/tables/table.ts';
import type { Line } from '../../model/lines.ts';
import type { Voucher } from '../../model/Voucher.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

/** The values of `SalesOrderWHStockValidationMode` that check online; the odd ones allow no more than there is. */
const ONLINE = [5, 6, 7, 8];
const STRICT = [5, 7];

const modeOf = ({ tolka }: VoucherScreen): number => tolka.getSetting('SalesOrderWHStockValidationMode', 0);
export const isChecked = (screen: VoucherScreen): boolean =>
  screen.voucher.kind.asksWarehouseStock &&
  !screen.voucher.header.isPreSalesOrder &&
  ONLINE.includes(modeOf(screen));
export const isStrict = (screen: VoucherScreen): boolean => STRICT.includes(modeOf(screen));

/** The warehouse that the salesman loads from, else the first. */
const WAREHOUSE = sql<{ StoreID: number }>`
  SELECT s.StoreID FROM bfrdStore s LEFT JOIN bfrdOwner o ON o.OwnerDefaultLoadWHID = s.StoreID
  ORDER BY o.OwnerID IS NULL, s.Id LIMIT 1`;

/** But for an order that is being changed: it wants its goods only once. */
const RESERVED = sql<{ ItemID: number; ReservedQty: number }, [edited: string | null]>`
  SELECT d.ItemID, SUM(d.OrderItemQty + d.OrderItemBonusTotalQty) AS ReservedQty
  FROM bfruOrderDetail d JOIN bfruOrderHeader h ON h.OrderType = d.OrderType AND h.OrderNumber = d.OrderNumber
  WHERE h.OrderType = 1 AND h._IsUploaded IS NOT 1 AND h.OrderStatusID IN ('1', 'A', 'P', 'Q')
    AND h.OrderNumber IS NOT ?1
  GROUP BY d.ItemID`;

const stock = { columns: { StoreID: int, ItemID: int, warehouseQty: decimal } };

export type Stocked = { ok: true } | { ok: false; message: string; params?: readonly unknown[] };

/** What is read here holds for this voucher from now on. */
export async function updateOrderWhItemQty({ data, sync, voucher }: VoucherScreen): Promise<Stocked> {
  const edited = voucher.header.edited?.VouNumber ?? null;
  const { StoreID, reserved } = await data.transaction(async (tx: Transaction) => ({
    StoreID: (await tx.getRecord(WAREHOUSE))?.StoreID ?? 0,
    reserved: await tx.getHash('ItemID', RESERVED, edited),
  }));
  const standard = ['dbVersion', 'companyId', 'ownerId'] as const;
  const asked = await sync.request<{ data: unknown }>('GetOrderWHQty', { StoreID }, { standard });
  if (!asked.ok) {
    const { message, params = [], reason } = asked;
    return reason === 'notAssigned' ? { ok: false, message, params } : { ok: false, message: 'OutdatedQtys' };
  }
  const held = new Map(
    asRows(stock, asked.reply.data, ['StoreID', 'ItemID', 'warehouseQty'])
      .filter((row) => row.StoreID === StoreID)
      .map((row) => [row.ItemID, row.warehouseQty]),
  );
  free.set(voucher, (ItemID) => {
    const quantity = held.get(ItemID);
    return quantity === undefined ? 0 : quantity - (reserved.get(ItemID)?.ReservedQty ?? 0);
  });
  showStock(voucher, voucher.lines);
  return { ok: true };
}

/** What the warehouse has told last, for each voucher. */
const free = new WeakMap<Voucher, (ItemID: number) => number>();

/** Of lines that have come to the voucher since as well. */
export function showStock(voucher: Voucher, lines: Iterable<Line>): void {
  const freeOf = free.get(voucher);
  if (freeOf) for (const line of lines) Object.assign(line, { WHQty: freeOf(line.ItemID) });
}

export const overStock = ({ filled }: Voucher): Line[] =>
  filled.filter(({ ItemIsService, OrderTotalQty, WHQty }) => !ItemIsService && OrderTotalQty > WHQty);
