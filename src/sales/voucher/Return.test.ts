/*
 * Takes goods back and follows them to every place that must know of them. The salesman enters a
 * quantity, is asked for its state, and divides it. From there the same division has to appear in
 * the return's details and in the moves on the van, under one number that the log and the upload
 * share.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';

/** The salesman at a customer's, with a return before him. */
async function openReturn(settings: Record<string, string | number> = {}, featureCode = 'R') {
  // The visit comes first, as the return is made for the customer who is being visited.
  const t = await startTestApp({ user: 'sami', settings });
  await t.visitCustomer();
  await t.open('sales-invoice', { featureCode });
  return t;
}

const taps = async (t: TestApp, ...keys: string[]) => {
  for (const key of keys) await t.tap(key);
};

test('what comes back is asked for its state, numbered, on the van, in the log and at the company', async () => {
  const t = await openReturn();
  await t.tap('item', 'Still water 600 ml');
  // 12 pieces, which the question then calls one box.
  await taps(t, '1', '2', 'ok', 'Next', 'Next');
  expect(t.shown()).toContain('1 bx Still water 600 ml: in which state?');
  // `Several` lets him divide the quantity. After 2 damaged ones, choosing Good takes the rest, 12
  // − 2 = 10, without typing it.
  await t.tap('5', 'Several');
  await t.tap('entry', 'Damaged');
  await taps(t, '2', 'ok');
  await t.tap('1', 'Good');
  expect(t.message()).toBe('ConfirmVoucher');
  await t.tap('yes');

  const number = { ReturnType: 10, ReturnNumber: 'RET00004' };
  expect(await t.rows('SELECT * FROM bfruReturnHeader')).toMatchObject([{ ...number, ReturnStatusID: 'A' }]);
  // One line on the screen becomes two rows, as a row has one state.
  expect(await t.rows('SELECT * FROM bfruReturnDetail ORDER BY Id')).toMatchObject([
    { ...number, ItemStatusID: 0, ReturnItemQty: 10 },
    { ...number, ItemStatusID: 2, ReturnItemQty: 2 },
  ]);
  // The van gets the same two quantities, kept apart by state.
  expect(await t.rows('SELECT ItemStatusID, MoveQty FROM bfruVanStockMove ORDER BY Id')).toEqual([
    { ItemStatusID: 0, MoveQty: 10 },
    { ItemStatusID: 2, MoveQty: 2 },
  ]);
  expect(await t.rows('SELECT HHLogTransNumber FROM bfruHHUserLog WHERE HHActionID = 58')).toEqual([
    { HHLogTransNumber: 'RET00004' },
  ]);
  await t.run(() => t.app.sync.fullUpload());
  expect(await t.company.uploaded('bfruReturnHeader')).toMatchObject([number]);
  expect(await t.company.uploaded('bfruReturnDetail')).toHaveLength(2);
});
