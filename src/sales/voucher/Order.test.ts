import { expect, test } from 'vitest';
import { openVoucher } from './testScreen.ts';

/** The salesman at a customer's, where he opens the entry of his menu. */
async function open(featureCode: string) {
  const { t } = await openVoucher({ featureCode });
  return t;
}

test.each([
  ['O', { OrderType: 1, OrderNumber: 'ORD00031' }],
  ['CO', { OrderType: 93, OrderNumber: 'CSR00001' }],
  ['QUO', { OrderType: 105, OrderNumber: 'QUO00005' }],
])('what is ordered stays in the warehouse, and the company has it: %s', async (featureCode, number) => {
  const t = await open(featureCode);
  const held = () => t.rows('SELECT SUM(OwnerItemQty) FROM bfrdOwnerItemQty');
  const before = await held();
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['2', 'field1', '1', 'ok']) await t.tap(key);
  await t.type('searchtext', 'whole chicken');
  await t.tap('item', 'Whole chicken');
  for (const key of ['3', 'ok']) await t.tap(key);
  await t.tap('Next');
  expect(t.shown()).toMatch(/600 ml .* 2 bx 1 bx free Whole chicken .* 3 pc/);
  await t.tap('Next');
  await t.tap('yes');

  expect(await t.rows('SELECT * FROM bfruOrderHeader')).toMatchObject([{ ...number, OrderStatusID: 'A' }]);
  expect(await t.rows('SELECT * FROM bfruOrderDetail ORDER BY Id')).toMatchObject([
    { ...number, OrderItemQty: 24, OrderItemBonusCustomQty: 12 },
    { ...number, OrderItemQty: 3300, OrderItemCWQty: 3 },
  ]);
  expect(await held()).toEqual(before);
  expect(await t.rows('SELECT HHLogTransNumber FROM bfruHHUserLog WHERE HHActionID = 18')).toEqual([
    { HHLogTransNumber: number.OrderNumber },
  ]);
  await t.run(() => t.app.sync.fullUpload());
  expect(await t.company.uploaded('bfruOrderHeader')).toMatchObject([number]);
});
