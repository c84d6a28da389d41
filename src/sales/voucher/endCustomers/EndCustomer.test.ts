/*
 * Plays a cashier's way through naming the buyer on an invoice, against a started test app. Each
 * test begins with open(), which signs in, opens the invoice and then the buyer's page, and hands
 * back the app, its screen and a reader for the chosen buyer. From there the tests tap and type,
 * and check the messages shown and, where a buyer is chosen, the voucher's header.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';
import { screenOf } from '../testScreen.ts';

/** The cashier at her counter. */
async function open() {
  const t = await startTestApp({ role: 'cashier' });
  await t.tap('userName');
  await t.pick('Carla');
  await t.type('password', '5555');
  await t.tap('login');
  await t.open('sales-invoice');
  const screen = screenOf(t);
  await t.tap('POSCustomer');
  // A function, because choosing a buyer puts a new object in the header: a value taken here would
  // stay what it was before the choice.
  const buyer = () => screen.voucher.header.selectedPOSCustomerDetail;
  return { t, screen, buyer };
}

test('the company finds who buys, and his name goes with the invoice', async () => {
  const { t, screen, buyer } = await open();
  await t.type('searchtext', 'nobody like this');
  await t.tap('Search');
  expect(t.message()).toBe('NoResult');
  await t.tap('ok');
  await t.type('searchtext', 'ali');
  await t.tap('Search');
  expect(t.shown()).toMatch(/AH Ali Hassan/);
  await t.tap('CustomerInfo');
  expect(t.shown()).toMatch(/0550001201 .* Male/);
  await t.tap('Select');
  expect([screen.page?.name, buyer()?.POSCustomerName]).toEqual(['items', 'Ali Hassan']);

  // Any line with stock in the van will do, so that a quantity of 1 can be sold.
  const line = screen.itemStore.rows.find(({ VanQty }) => VanQty > 0)!;
  await t.run(() => screen.voucher.enter(line, 'Invoice', { ItemQty: 1 }));
  for (const key of ['Next', 'Next', 'yes']) await t.tap(key);
  expect(await t.rows('SELECT CustomerID, POSCustomerID FROM bfruInvoiceHeader')).toEqual([
    { CustomerID: 160, POSCustomerID: 1 },
  ]);
  const kept = await t.app.data.objects.get<{ data: object[] }>('POSCustomers', 'POSCUS');
  expect(kept?.data).toMatchObject([{ POSCustomerID: 1, POSCustomerName: 'Ali Hassan' }]);
});

test('whoever is known by his name alone is asked for his number once he is corrected', async () => {
  const { t } = await open();
  await t.type('searchtext', 'corner');
  for (const key of ['Search', 'CustomerInfo', 'Edit', 'Save']) await t.tap(key);
  expect(t.message()).toBe('MissingData');
});

test('a new one is on the voucher at once, and gets his id when the company has taken him up', async () => {
  const { t, buyer } = await open();
  await t.type('searchtext', '0551112222');
  await t.tap('NewCustomer');
  await t.tap('Save');
  expect(t.message()).toBe('MissingData');
  await t.tap('ok');
  await t.type('NameField', 'Sara');
  // Fifteen digits are refused with CheckData, while the fourteen typed further down are taken.
  await t.type('MobileField', '055111222233344');
  await t.tap('Save');
  expect(t.message()).toBe('CheckData');
  await t.tap('ok');
  await t.type('MobileField', '05511122223334');
  await t.tap('Save');
  expect(buyer()).toMatchObject({ POSCustomerID: 4, POSCustomerName: 'Sara', POSCustomerCustom3: '0' });

  // Without a connection the message says so, and the voucher must not go on showing ID 4 of the
  // buyer before.
  t.isOnline = false;
  await t.tap('POSCustomer');
  await t.tap('NewCustomer');
  await t.type('NameField', 'Omar');
  await t.type('MobileField', '1');
  await t.tap('Save');
  expect([t.message(), buyer()]).toEqual([
    'ServerNotAvailable',
    expect.not.objectContaining({ POSCustomerID: 4 }),
  ]);
});
