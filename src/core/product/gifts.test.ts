import { expect, test } from 'vitest';
import type { GiftItemLimit } from '../../data/tables/customerItems.ts';
import { giftsLeft } from './gifts.ts';

test.each([
  ['what is left of it', { start: '20260301' }, 4],
  ['its last day', { start: '20260223' }, 4],
  ['the day after', { start: '20260222' }, undefined],
  ['a period to come', { start: '20260303' }, undefined],
  ['a new period', { start: '20260222', repeats: 1 }, 6],
  ['a period without end', { start: '20250101', days: 0, repeats: 1 }, 4],
  ['no limit', { start: '20260301', limit: -1 }, Number.POSITIVE_INFINITY],
] as const)(
  'gifts in %s',
  (_, of: { start: string; days?: number; repeats?: 0 | 1; limit?: number }, left) => {
    const limit: GiftItemLimit = {
      CustomerID: 7,
      ItemID: 1,
      ItemGiftQuantityLimit: of.limit ?? 6,
      ItemIssuedGiftQuantity: 2,
      ItemGiftLimitPeriodStartDate: `${of.start}000000000`,
      ItemGiftLimitPeriod: of.days ?? 7,
      RepeateItemGiftPeriod: of.repeats ?? 0,
    };
    expect(giftsLeft([limit], new Date(2026, 2, 2, 8)).get(1)).toBe(left);
  },
);
