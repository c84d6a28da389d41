/*
 * Tests how suggested quantities fill an invoice, both from what the app has and from a fresh
 * answer of the company. The second test makes the first requests fail and records what is sent.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';
import { openVoucherScreen } from '../testScreen.ts';

test('an invoice begins with what the customer usually needs, and goes on with other goods', async () => {
  const { t } = await openVoucherScreen();
  await t.tap('SuggestedQty');
  expect(t.shown()).toMatch(/Fresh milk 2 L 2 ct .*6 items/);
  await t.type('searchtext', 'Still water 600');
  await t.tap('item', 'Still water 600 ml');
  await t.tap('1');
  await t.tap('ok');
  expect(t.shown()).toContain('7 items');
  // The voucher now has a line that was not suggested. Filling it again would drop that line,
  // hence the question; after yes, 7 items are 6 again.
  await t.tap('SuggestedQty');
  expect(t.shown()).toContain('The suggested quantities take its place.');
  await t.tap('yes');
  expect(t.shown()).toContain('6 items');
});

test('the company says anew what he needs; without an answer the salesman goes on', async () => {
  const t = await startTestApp({ user: 'sami', settings: { InvoiceSuggestedQty: 1 } });
  await t.visitCustomer();
  // Two answers are dropped, so the message comes at opening and once more after the first yes.
  t.company.fail('GetInvoiceItemSuggestedQty', 'drop', { times: 2 });
  const { fetch } = t.app.platform;
  let asked: string[] = [];
  // Passes the request on unchanged and only notes the names of its fields, which are compared
  // below in their order.
  t.app.platform.fetch = (input, init) => {
    if (String(input).endsWith('/GetInvoiceItemSuggestedQty'))
      asked = [...(init!.body as URLSearchParams).keys()];
    return fetch(input, init);
  };
  await t.open('sales-invoice');
  expect(t.message()).toBe('InvoiceItemSuggestedQtyMessage');
  expect(asked).toEqual([
    'dbVersion',
    'CompanyID',
    'CustomerID',
    'InvoiceSuggestedQty',
    'InvoiceSuggestedQtyPeriod',
  ]);
  await t.tap('yes');
  expect(t.message()).toBe('InvoiceItemSuggestedQtyMessage');
  await t.tap('yes');
  await t.tap('SuggestedQty');
  expect(t.shown()).toMatch(/Energy drink 250 ml 1 ct .*8 items/);
});
