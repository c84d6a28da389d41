/**
 * How much of each gift a customer may still get. The company sets limits for a period, which may begin again when it is over.
 * Whatever leaves with an invoice counts at once, and outlasts a download that does not know of it yet.
 */
import type { App } from '../../app.ts';
import { addDays, toToday, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { GiftItemLimit } from '../../data/tables/customerItems.ts';

const UNLIMITED = -1;

/** The limit in the period of today; nothing outside of it. A period of no days has no end. */
export function limitOn(now: Date, limit: GiftItemLimit): GiftItemLimit | undefined {
  const today = toToday(now);
  const days = limit.ItemGiftLimitPeriod;
  let start = toToday(toTolkaDate(limit.ItemGiftLimitPeriodStartDate)!);
  if (start > today) return undefined;
  if (days <= 0 || addDays(start, days) >= today) return limit;
  if (!limit.RepeateItemGiftPeriod) return undefined;
  while (addDays(start, days) < today) start = addDays(start, days);
  return { ...limit, ItemGiftLimitPeriodStartDate: toTolkaString(start), ItemIssuedGiftQuantity: 0 };
}

export const giftsLeft = (limits: readonly GiftItemLimit[], now: Date): Map<number, number> =>
  new Map(
    limits
      .flatMap((limit) => limitOn(now, limit) ?? [])
      .map(({ ItemID, ItemGiftQuantityLimit, ItemIssuedGiftQuantity }) => [
        ItemID,
        ItemGiftQuantityLimit === UNLIMITED
          ? Number.POSITIVE_INFINITY
          : ItemGiftQuantityLimit - ItemIssuedGiftQuantity,
      ]),
  );

/** In smallest units. */
export interface GivenItem {
  CustomerID: number;
  ItemID: number;
  Qty: number;
}

const LIMIT = sql<GiftItemLimit, [customerId: number, itemId: number]>`
  SELECT * FROM bfrdCustomerGiftItemLimits WHERE CustomerID = ? AND ItemID = ? LIMIT 1`;

/** Items without a limit are passed over. A period that is over begins anew with them. */
export async function countGifts(app: App, tx: Transaction, given: readonly GivenItem[]): Promise<void> {
  for (const { CustomerID, ItemID, Qty } of given) {
    const known = await tx.getRecord(LIMIT, CustomerID, ItemID);
    const limit = known && limitOn(app.core.getDate(), known);
    if (!limit) continue;
    const { ItemGiftLimitPeriodStartDate, ItemIssuedGiftQuantity } = limit;
    const dt = { ItemGiftLimitPeriodStartDate, ItemIssuedGiftQuantity: ItemIssuedGiftQuantity + Qty };
    await tx.updateData({ bfrdCustomerGiftItemLimits: [{ pk: { CustomerID, ItemID }, dt }] });
  }
}

const UNKNOWN = sql<GivenItem, []>`
  SELECT h.CustomerID, d.ItemID, SUM(d.InvoiceItemQty + d.InvoiceItemBonusCustomQty) AS Qty
  FROM bfruInvoiceHeader h
  JOIN bfruInvoiceDetail d ON d.InvoiceType = h.InvoiceType AND d.InvoiceNumber = h.InvoiceNumber
  JOIN bfrdCustomerGiftItemLimits l ON l.CustomerID = h.CustomerID AND l.ItemID = d.ItemID
    AND l.ItemGiftLimitPeriodStartDate <= h.InvoiceDate
  WHERE h._IsUploaded IS NOT 1 AND h.InvoiceStatusID = 'A' GROUP BY h.CustomerID, d.ItemID`;

/** After a download: what the company has not received yet. */
export const countGiftsAfterSync = async (app: App, tx: Transaction): Promise<void> =>
  countGifts(app, tx, await tx.getData(UNKNOWN));
