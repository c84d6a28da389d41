/*
 * Feeds written orders to the voucher screen as files and checks which lines they fill, which rows
 * are reported and which messages appear. Each screen test starts with `open`, whose `read` goes
 * through the same taps as a user and whose `ordered` reads the lines back from the voucher. The
 * first test calls `quantityIn` directly and needs no screen.
 */
import { expect, test } from 'vitest';
import { openVoucherScreen, screenOf } from '../testScreen.ts';
import { quantityIn } from './scanDocument.ts';

async function open(settings: Record<string, string | number> = {}, featureCode = 'O') {
  const { t } = await openVoucherScreen({ featureCode }, settings);
  await t.wait();
  const screen = screenOf(t);
  // The file has to be in place before the taps, since they lead to its being read.
  const read = async (text: string, type = 'text/plain') => {
    t.file = new File([text], 'order', { type });
    for (const key of ['OCR', 'file-upload', 'scan']) await t.tap(key);
  };
  const ordered = () => screen.voucher.filled.map((line) => `${line.OrderItemQty} ${line.ItemNameLan1}`);
  return { t, screen, read, ordered };
}

test.each([
  ['Carton', 36],
  ['CARTON', 36],
  ['', 3],
  ['pallet', 3],
])('three of a customer’s unit "%s" are %i of ours', (ItemUnit, expected) => {
  // A carton holds 12, so three are 3 × 12 = 36, whatever the case of the letters. An empty or
  // unknown unit leaves the 3 as it is.
  const units = {
    CustomerUnit1: 'EA',
    CustomerUnit1ToSmallest: 1,
    CustomerUnit2: 'carton',
    CustomerUnit2ToSmallest: 12,
  };
  const none = {
    CustomerUnit3: null,
    CustomerUnit4: null,
    CustomerUnit3ToSmallest: null,
    CustomerUnit4ToSmallest: null,
  };
  expect(quantityIn({ ...units, ...none }, { ItemNumber: '1', ItemQuantity: 3, ItemUnit })).toBe(expected);
});

test('an order is filled from what the customer has written, in place of what was there', async () => {
  const { t, screen, read, ordered } = await open();
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['1', 'ok']) await t.tap(key);
  await read('PO: 4711\nB-1032; 3; Box\nB-1033; 5;\nB-1033; 0.5; pcs\nX-1; 2; Box\nB-1032; 2; pcs');
  expect(t.shown()).toMatch(/B-1033 · 0.5 pcs: no whole number X-1 · 2 Box: not among the items/);
  await t.tap('ok');
  // Rows of one item add up: 3 boxes of 6 and 2 pieces are 20. The 5 of B-1033 stay although its
  // row of 0.5 is refused, and the water entered by hand is gone.
  expect(ordered()).toEqual(['20 Orange juice 330 ml', '5 Orange juice 1 L']);
  expect(screen.itemStore.count).toBe(2);
  expect(screen.voucher.header.PONumber).toBe('4711');
  await t.tap('AllItems');
  expect(screen.itemStore.count).toBeGreaterThan(50);
});

test('a PDF is read as well; pictures, empty documents and a silent service change nothing', async () => {
  const { t, read, ordered } = await open();
  await read('%PDF-1.7', 'application/pdf');
  expect(t.shown()).toContain('X-9');
  await t.tap('ok');
  const before = ordered();
  expect(before[0]).toBe('6 Orange juice 330 ml');

  await read('', 'image/png');
  expect(t.message()).toBe('InvalidType');
  for (const key of ['ok', 'cancel']) await t.tap(key);
  await read('nothing is ordered here');
  expect(t.message()).toBe('OCRWrong');
  await t.tap('ok');
  // The earlier lines must survive a failed reading, so they are compared with `before`, not with
  // an empty order.
  t.isOnline = false;
  await read('B-1032; 3; Box');
  expect([t.message(), ordered()]).toEqual(['ServerNotAvailable', before]);
});

test('what another van brings is ordered as far as it has it', async () => {
  const { t, read, ordered } = await open({ AllowExceedAccompanyingOwnerVanStock: 0 }, 'CO');
  // The second row asks for more than the van holds and is dropped whole, not cut down to the
  // stock; the box of the first gives 6.
  await read('B-1032; 1; Box\nB-1033; 900; Box');
  expect(t.shown()).toContain("B-1033 · 900 Box: the colleague's van has less");
  await t.tap('ok');
  expect(ordered()).toEqual(['6 Orange juice 330 ml']);
});
