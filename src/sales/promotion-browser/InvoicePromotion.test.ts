/*
 * Walks through the promotion browser as a salesman does, outside a visit and at a customer, and
 * checks the initials that stand for a name.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { initials } from '../../kit/parts.ts';

test('all promotions are read one by one, found by any of their texts, and opened from the list', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('sales-invoicepromotion');
  expect(t.shown()).toContain('Orange juice: 12 + 2');
  await t.tap('next');
  expect(t.shown()).toMatch(/chooses 10 tins free.* 2 \/ 19/);

  await t.tap('ListVeiw');
  await t.tap('titlebarSearch');
  await t.type('searchField', 'بإشعار');
  expect(t.shown()).toContain('Tuna');
  expect(t.shown()).not.toContain('Orange');
  await t.tap('PromotionDetails', 'Tuna');
  // Leaving the list clears the search, so the place is counted among all 19.
  expect(t.shown()).toMatch(/gets a credit note.* 8 \/ 19/);
  await t.tap('ListVeiw');
  await t.tap('ListVeiw');
  // Each switch between list and single view starts again at the first promotion.
  expect(t.shown()).toContain('1 / 19');
});

test('a customer for whom there is none is told so, whatever others get', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  const others = `UPDATE bfrdPromotion SET ProIsForAllCustomers = 0`;
  const his = ['DELETE FROM bfrdPromotionCustomer', 'DELETE FROM bfrdPromotionCustomerGroup'];
  // The promotions themselves stay; only their links to customers and groups go.
  for (const text of [others, ...his]) await t.app.data.transaction((tx) => tx.executeSql(text, []));
  await t.open('sales-invoicepromotion');
  expect(t.message()).toBe('Customerhavenopromotions');
});

// Words without a letter are passed over unless no word has one, as in "10 + 2". The zero-width
// non-joiner keeps the two Arabic letters apart.
test.each([
  ['spring offer', 'SO'],
  ['bonus', 'BO'],
  ['Café : 5 % de remise', 'CD'],
  ['10 + 2', '1+'],
  ['x', 'X'],
  ['عمر خليل', 'ع\u200cخ'],
  ['', ''],
])('the initials of "%s" are "%s"', (name, expected) => {
  expect(initials(name)).toBe(expected);
});
