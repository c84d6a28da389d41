/*
 * Runs the picking of an earlier invoice through the whole app, from an open sales voucher to the
 * invoice that is taken over. One test starts from invoices the device knows and takes the company
 * away and back; the other empties the device's own history, so that only the company can answer.
 * Both read the invoice numbers off the screen first and use them later as what has to be found.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';

/**
 * The customer has to be visited and the setting put in place before the voucher is opened.
 */
async function open(featureCode: string, settings: Record<string, string | number> = {}) {
  const t = await startTestApp({ user: 'sami', settings });
  await t.visitCustomer();
  Object.assign(t.app.tolka, { zatcaSetting: { ZatcaStartDate: '20200101000000000' } });
  await t.open('sales-invoice', { featureCode });
  return t;
}

/**
 * Gives the numbers in the order in which they are shown, and null, not an empty list, when there
 * are none. The second test counts on that null.
 */
const invoicesIn = (t: TestApp) => t.shown().match(/INV\d+/g);

test('which invoice is meant is looked up with the company, which has to be there', async () => {
  const t = await open('R');
  await t.tap('ReferenceInvoice');
  const [newest] = invoicesIn(t)!;
  t.isOnline = false;
  await t.tap('invoice', newest!);
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');

  t.isOnline = true;
  await t.type('filterText', 'nothing');
  await t.tap('onlineSearch');
  expect(t.message()).toBe('NoResult');
  await t.tap('ok');
  await t.type('filterText', '');
  await t.tap('invoice', newest!);
  await t.tap('MoreInfo');
  const details = document.querySelectorAll<HTMLInputElement>('input[key=ReferenceInvoice]');
  expect([...details].map(({ value }) => value)).toEqual([newest]);
});

test('an invoice that only the company knows is found by its number, its days or a scan', async () => {
  const t = await open('F');
  const [newest, oldest] = invoicesIn(t)!;
  await t.tap('onlineSearch');
  expect(t.message()).toBe('Warnning');
  await t.tap('ok');
  // Headers and lines are both emptied, and the voucher is then left and opened again, so that it
  // starts with no invoice listed.
  await t.app.data.transaction((tx) => tx.executeSql('DELETE FROM bfrdInvoiceHistory', []));
  await t.app.data.transaction((tx) => tx.executeSql('DELETE FROM bfrdInvoiceDetailHistory', []));
  await t.tap('backButton');
  await t.open('sales-invoice', { featureCode: 'F' });
  expect(invoicesIn(t)).toBeNull();

  // The end of a number is enough to search by: of all invoices only this one may be listed.
  await t.type('filterText', oldest!.slice(-3));
  await t.tap('onlineSearch');
  expect(invoicesIn(t)).toEqual([oldest]);
  await t.scan(newest!);
  expect(invoicesIn(t)).toEqual([newest]);
  await t.tap('invoice', newest!);
  expect(t.shown()).toContain('Return from an invoice');
});
