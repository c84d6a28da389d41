/*
 * Checks how many gifts of an item a customer may still get, first for single limits on a fixed
 * day, then through the ledger. The second part posts invoices, puts the company's row back as a
 * download would, posts again and takes one invoice back, reading what is left after each of these
 * steps.
 */
import { expect, test } from 'vitest';
import type { GiftItemLimit } from '../../data/tables/customerItems.ts';
import { gaveAway, giftsLeft } from './gifts.ts';
import { post, postAgain, unpost } from './ledger.ts';
import { download, startRules } from './testRules.ts';

// A period takes in the day that its length leads to: 23 February and 7 days still cover 2 March,
// while 22 February ends on the 1st. Then a repeating limit starts afresh with all 6, and any
// other has no entry, which is not the same as 0 left.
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
    // Months count from 0 here, so this is 2 March 2026.
    expect(giftsLeft([limit], new Date(2026, 2, 2, 8)).get(1)).toBe(left);
  },
);

test('what was given away counts in its own period alone', async () => {
  const limit = {
    CustomerID: 7,
    ItemID: 1,
    ItemGiftQuantityLimit: 6,
    ItemIssuedGiftQuantity: 2,
    ItemGiftLimitPeriod: 7,
    ItemGiftLimitPeriodStartDate: '20260301000000000',
    RepeateItemGiftPeriod: 1,
  };
  const app = await startRules({ bfrdCustomerGiftItemLimits: [limit] });
  const give = (VouNumber: string, date: string) =>
    app.data.transaction(async (tx) => {
      const invoice = { VouTypeID: 6, VouNumber };
      await tx.insertData({ bfruInvoiceHeader: [{ InvoiceType: 6, InvoiceNumber: VouNumber }] });
      await post(tx, await gaveAway(tx, invoice, { CustomerID: 7, date }, [{ ItemID: 1, Qty: 3 }]));
    });
  const left = (day: number) =>
    app.data.transaction(async (tx) => {
      const limits = await tx.getData<GiftItemLimit, []>({
        text: 'SELECT * FROM bfrdCustomerGiftItemLimits',
      });
      return giftsLeft(limits, new Date(2026, 2, day)).get(1);
    });

  await give('FREE1', '20260302100000000');
  // 6 allowed, less 2 issued by the company and 3 of this invoice.
  expect(await left(2)).toBe(1);
  await give('FREE2', '20260310100000000');
  // The 10th lies in the next period: neither the company's 2 nor the 3 of FREE1 count, only
  // FREE2, so 6 - 3.
  expect(await left(10)).toBe(3);
  // The company knows of neither.
  await download(app, { bfrdCustomerGiftItemLimits: [limit] });
  await app.data.transaction((tx) => postAgain(app, tx, ['bfrdCustomerGiftItemLimits']));
  expect(await left(10)).toBe(3);
  expect(await app.data.transaction((tx) => unpost(app, tx, [{ VouTypeID: 6, VouNumber: 'FREE2' }]))).toBe(
    true,
  );
  // Without FREE2 nothing is left in this period, and FREE1 must not slip into it.
  expect(await left(10)).toBe(6);
});
