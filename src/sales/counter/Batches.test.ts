/*
 * Checks how the counter learns which batch or which serials are meant when goods are scanned. A
 * sale asks for the batch at once, a return only when it is paid, and serials follow the code of
 * their item.
 */
import { expect, test } from 'vitest';
import { codesOf, counterOf, openCounter } from './testCounter.ts';

const MILK = 'Fresh milk 1 L';

test('of which batch goods are is asked as soon as they are sold', async () => {
  const t = await openCounter();
  const [piece] = await codesOf(t, MILK);
  await t.scan(piece!);
  const { keypad, refusals, voucher } = counterOf(t);
  expect(keypad.itemRecord?.ItemNameLan1).toBe(MILK);
  // Until the batch is told, nothing is on the voucher; the scan is only noted as refused.
  expect([voucher.filled, refusals.all]).toMatchObject([[], [{ why: 'TellWhichGoods' }]]);
});

test('of which batch goods come back is asked once, before the customer gets his money; their state goes without saying', async () => {
  const t = await openCounter();
  await t.open('sales-posinvoice.{ featureCode: "R" }');
  const [piece] = await codesOf(t, MILK);
  // Two scans of one code make a quantity of 2, and a single question covers both.
  for (const code of [piece!, piece!]) await t.scan(code);
  await t.tap('ConfirmPayment');
  expect(t.shown()).toMatch(/^2 pc Fresh milk 1 L: which ones\?( L\d{8} Good · until [\d/]+){3} Several/);
  await t.tap('2');
  // Places without a quantity are left out, so this also proves that both pieces went to one
  // place.
  expect(counterOf(t).voucher.filled[0]!.Return.places.filter(({ ItemQty }) => ItemQty > 0)).toMatchObject([
    { ItemQty: 2, ItemStatusID: 0 },
  ]);
});

test.each([
  ['sold', 'sales-posinvoice', ['WD-4711', 'WD-4712']],
  ['taken back, whatever they are', 'sales-posinvoice.{ featureCode: "R" }', ['A-1', 'A-2']],
])('serials are scanned right after their item when it is %s', async (_, counter, serials) => {
  const t = await openCounter();
  await t.open(counter);
  const [piece] = await codesOf(t, 'Hot and cold dispenser');
  // The item's code must come first, for the serials belong to it. Three scans make a quantity of
  // 2: only the serials count.
  for (const code of [piece!, ...serials]) await t.scan(code);
  const { refusals, voucher } = counterOf(t);
  expect([voucher.filled[0]?.[voucher.kind.isInvoice ? 'Invoice' : 'Return'].ItemQty, refusals.all]).toEqual([
    2,
    [],
  ]);
});
