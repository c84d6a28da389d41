import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { tapAll } from '../../sales/voucher/testScreen.ts';

const WATER = 'Still water 600 ml';

/** What was found of water in the shop that is visited. */
async function find(t: TestApp, quantity: string, featureCode = 'D'): Promise<void> {
  await t.open('sales-invoice', { featureCode });
  await t.type('searchtext', WATER);
  await t.tap('item', WATER);
  await tapAll(t, ...quantity, 'ok', 'Next', 'Next', 'yes');
}

/** Customers in whose shops something was found today. */
const stamped = (t: TestApp) =>
  t.rows("SELECT CustomerID FROM bfrdCustomer WHERE _LastDistributionDate >= '20260302'");

test('what was found in a shop is corrected and cancelled from outside, and stays with its visit', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await find(t, '6');
  const made = await t.rows('SELECT CustomerID FROM bfruDistributionHeader');
  await t.run(() => t.app.customer.exitCustomer());
  await t.open('merch-viewmerch');
  expect(t.shown()).toMatch(/Siteen Street Grocery 1 item Shop check DST00001 · 8:00 AM not sent yet/);
  await t.tap('Edit');
  await t.tap('item', WATER);
  await tapAll(t, '4', 'ok', 'Next', 'Next', 'yes');
  expect(await t.rows('SELECT DistShelfQty FROM bfruDistributionDetail')).toEqual([{ DistShelfQty: 4 }]);
  expect(await t.rows('SELECT CustomerID FROM bfruDistributionHeader')).toEqual(made);
  expect(await stamped(t)).toEqual(made);

  await tapAll(t, 'Delete', 'yes');
  expect(t.shown()).toMatch(/DST00001 · 8:00 AM cancelled/);
  expect(await stamped(t)).toEqual([]);
  expect(await t.rows('SELECT HHLogCustomCharField1 FROM bfruHHUserLog WHERE HHActionID = 345')).toEqual([
    { HHLogCustomCharField1: String(made[0]!.CustomerID) },
  ]);
});
