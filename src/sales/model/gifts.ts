/** How much of each gift a customer may still get. The company sets limits for a period, which may begin again when it is over. */
import { addDays, toToday, toTolkaDate, toTolkaString } from '../../base/dates.ts';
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
