/** How much of each gift a customer may still get. The company sets limits for a period, which may begin again when it is over. */
import { addDays, toToday, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { GiftItemLimit } from '../../data/tables/customerItems.ts';
import { type DocumentName, type Posting, sourceIn } from './posting.ts';

const UNLIMITED = -1;

const invoiceSource = sourceIn('bfruInvoiceHeader');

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
  ItemID: number;
  Qty: number;
}

const LIMIT = sql<GiftItemLimit, [customerId: number, itemId: number]>`
  SELECT * FROM bfrdCustomerGiftItemLimits WHERE CustomerID = ? AND ItemID = ? LIMIT 1`;

/** Postings of what an invoice has given away, for the period of that day. Items without a limit are passed over. */
export async function gaveAway(
  tx: Transaction,
  invoice: DocumentName,
  { CustomerID, date }: { CustomerID: number; date: string },
  given: readonly GivenItem[],
): Promise<Posting[]> {
  const postings: Posting[] = [];
  for (const { ItemID, Qty } of given) {
    const known = await tx.getRecord(LIMIT, CustomerID, ItemID);
    const limit = known && limitOn(toTolkaDate(date)!, known);
    if (!limit) continue;
    const { ItemGiftLimitPeriodStartDate } = limit;
    postings.push({
      source: invoiceSource(invoice),
      table: 'bfrdCustomerGiftItemLimits',
      key: { CustomerID, ItemID },
      add: { ItemIssuedGiftQuantity: Qty },
      period: { ItemGiftLimitPeriodStartDate },
    });
  }
  return postings;
}
