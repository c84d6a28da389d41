/*
 * Checks that saving a document is all or nothing, with receipts as the example. A number is only
 * reserved when a save succeeds, and a refused save must leave both the rows and the number
 * counter as they were.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { VoucherCode } from '../../data/tables/vouchers.ts';
import type { DocumentSave } from './saveDocument.ts';
import { saveReceipt } from './testRules.ts';

const HEADERS =
  'SELECT ReceiptNumber, ReceiptSerial, ReceiptDate, HHUserID FROM bfruReceiptHeader ORDER BY Id';
const NEXT = "SELECT CurrentSerial FROM bfrdOwnerVou WHERE VouTypeCode = 'RECEIPT'";

/**
 * Only reads the next number without moving the counter, as a screen does on opening, so two saves
 * can be given the same one.
 */
const shownNumber = (t: TestApp) =>
  t.app.data.transaction(async (tx) => {
    const numbered = await t.app.tolka.getOwnerVou(tx, 'RECEIPT');
    if (!numbered.ok) throw new Error(numbered.message);
    return numbered.vou;
  });

test('a number shown by two screens is given to the first that saves', async () => {
  const t = await startTestApp({ user: 'sami' });
  const { tolka } = t.app;
  const shown = await shownNumber(t);
  expect(await tolka.saveDocument((_, save) => saveReceipt(save, 5, shown))).toBe(shown.VouNumber);
  expect(await tolka.saveDocument((_, save) => saveReceipt(save, 6, shown))).toBe('REC00019');
  const made = { ReceiptDate: expect.stringMatching(/^20260302080\d{6}$/), HHUserID: 1 };
  expect(await t.rows(HEADERS)).toEqual([
    { ReceiptNumber: 'REC00018', ReceiptSerial: 18, ...made },
    { ReceiptNumber: 'REC00019', ReceiptSerial: 19, ...made },
  ]);
});

/**
 * Typed as either answer, so that demand still has a successful type to return.
 */
const broken = { ok: false, message: 'InvalidOwnerVan' } as { ok: true } | { ok: false; message: string };
const refusals: [string, string, (save: DocumentSave) => Promise<object | string>][] = [
  ['a value that does not fit', 'CheckData', (save) => saveReceipt(save, Number.NaN)],
  ['a kind that has no numbers', 'VouNotFound', (save) => save.takeNumber('NOTHING' as VoucherCode)],
  [
    'a step that fails after the rows',
    'InvalidOwnerVan',
    async (save) => {
      // The receipt is already written inside the transaction when the next step fails, so only a
      // rollback can remove it.
      await saveReceipt(save);
      return save.demand(broken);
    },
  ],
];

test.each(refusals)('%s leaves nothing behind, and the user is told', async (_, message, write) => {
  const t = await startTestApp({ user: 'sami' });
  const before = await t.rows(NEXT);
  // A value that saveDocument never returns here: undefined at the end proves that it has
  // finished.
  let answer: unknown = 'open';
  // Not awaited, because the save ends only after its message is answered, which happens below.
  t.app.core.run(async () => {
    answer = await t.app.tolka.saveDocument((_, save) => write(save));
  });
  await t.wait();
  expect(t.message()).toBe(message);
  await t.tap('ok');
  expect(answer).toBeUndefined();
  expect([await t.rows(HEADERS), await t.rows(NEXT)]).toEqual([[], before]);
});
