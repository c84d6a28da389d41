/**
 * What only the company knows of the goods on an order: what the customer bought last, and what the salesman who brings them has
 * left. Nobody waits for it; the lines tell it once it is there.
 */
import { diffDays, toToday, toTolkaDate, toTolkaString } from '../../../base/dates.ts';
import { sql } from '../../../data/sql.ts';
import { asRows } from '../../../data/sync/asRows.ts';
import { dateTime, decimal, int } from '../../../data/tables/table.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

const stock = { columns: { ItemID: int, ItemQty: decimal } };
const lastSales = {
  columns: {
    ItemID: int,
    CustomerID: int,
    SalesVouDate: dateTime.null,
    SalesItemQty: decimal,
    BeforeFillingVouDate: dateTime.null,
    BeforeFillingItemQty: decimal,
  },
};

const SHOWS_LAST_SALES = 1;
/** The value of `CustomerStockRequestScreenMode` with which requests show the stock of who brings them. */
const SHOWS_BRINGER = 2;

export async function readOrderFacts(screen: VoucherScreen): Promise<void> {
  try {
    await read(screen);
  } catch (error) {
    screen.core.messages.logDefect(error);
  }
}

async function read(screen: VoucherScreen): Promise<void> {
  const { core, tolka, voucher } = screen;
  const { kind } = voucher;
  const isBrought = tolka.getSetting('CustomerStockRequestScreenMode', 0) === SHOWS_BRINGER;
  if (kind.isCustomerStockRequest && isBrought) await readBringersStock(screen);
  const hasLastSales = tolka.getSetting('ShowCustomerLastSalesInfoOnSalesOrder', 0) === SHOWS_LAST_SALES;
  if (kind.isOrder && hasLastSales) await readLastSales(screen);
  if (Object.keys(voucher.told).length > 0) core.redraw();
}

const REQUESTED_TODAY = sql<
  { ItemID: number; OrderItemQty: number },
  [bringer: number, today: string, edited: string | null]
>`
  SELECT d.ItemID, SUM(d.OrderItemQty) AS OrderItemQty
  FROM bfruOrderHeader h JOIN bfruOrderDetail d ON d.OrderType = h.OrderType AND d.OrderNumber = h.OrderNumber
  JOIN bfrdCustomer c ON c.CustomerID = h.CustomerID AND c.AccompanyingOwnerID = ?1
  WHERE h.OrderType = 93 AND h.OrderStatusID IN ('1', 'A', 'P', 'Q') AND h.OrderDate >= ?2 AND h.OrderNumber IS NOT ?3
  GROUP BY d.ItemID`;

/** Less what was requested of him today. It may be more than he has. */
async function readBringersStock(screen: VoucherScreen): Promise<void> {
  const { app, customerData, data, voucher } = screen;
  const { AccompanyingOwnerID: bringer, CustomerID } = customerData;
  if (bringer === null) return;
  const asked = await app.sales.getOnlineAccompanyingOwnerStockQty(bringer, CustomerID);
  if (!asked.ok) return;
  const today = toTolkaString(toToday(screen.now()));
  const edited = voucher.header.edited?.VouNumber ?? null;
  const requested = await data.transaction((tx) => tx.getData(REQUESTED_TODAY, bringer, today, edited));
  const left = new Map<number, number>();
  const add = (ItemID: number, quantity: number) => left.set(ItemID, (left.get(ItemID) ?? 0) + quantity);
  for (const { ItemID, ItemQty } of asRows(stock, asked.reply.data, ['ItemID', 'ItemQty']))
    add(ItemID, ItemQty);
  for (const { ItemID, OrderItemQty } of requested) add(ItemID, -OrderItemQty);
  voucher.told.OrderItemVanQty = left;
}

async function readLastSales(screen: VoucherScreen): Promise<void> {
  const { app, voucher } = screen;
  const asked = await app.sales.getCustomerLastSalesInfoOnSalesOrder();
  if (!asked.ok) return;
  const daysSince = (date: Date) => diffDays(screen.now(), date);
  const told = { LastSoldQty: of(), InvoiceBeforeDays: of(), SIBNDQty: of(), SIBNDBeforeDays: of() };
  for (const sale of asRows(lastSales, asked.reply.data, ['ItemID', 'CustomerID'])) {
    if (sale.CustomerID !== voucher.terms.CustomerID) continue;
    const [sold, filled] = [toTolkaDate(sale.SalesVouDate), toTolkaDate(sale.BeforeFillingVouDate)];
    if (sold) {
      told.LastSoldQty.set(sale.ItemID, sale.SalesItemQty);
      told.InvoiceBeforeDays.set(sale.ItemID, daysSince(sold));
    }
    if (filled) {
      told.SIBNDQty.set(sale.ItemID, sale.BeforeFillingItemQty);
      told.SIBNDBeforeDays.set(sale.ItemID, daysSince(filled));
    }
  }
  Object.assign(voucher.told, told);
}

const of = () => new Map<number, number>();
