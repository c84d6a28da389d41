/*
 * Opens the small dialog of `showMoreInfo` in a test app and works it by its keys, as a user
 * would. The answer is looked at after the dialog has closed: undefined when it was cancelled,
 * otherwise the values of the form. The cases cover the choice of fields, the delivery date and
 * the stock of the warehouse.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';

test('asks for what has a value, and leaves the values of the opener as they are', async () => {
  const t = await startTestApp({ user: 'sami' });
  // Null still counts as given: the field is shown because the name is there.
  const line = { PaymentNote: 'Half in cash', LoadRefNumber: null };
  const ask = () => t.run(() => t.app.tolka.showMoreInfo({ labelTitle: 'optionsMessage', ...line }));
  const left = await ask();
  // Reference comes before note, in the order of the dialog's fields and not of `line`.
  expect(t.shown()).toBe('Options Reference number Note Cancel Done');
  await t.type('PaymentNote', 'Nothing paid');
  await t.tap('cancel');
  expect([left.answer, line.PaymentNote]).toEqual([undefined, 'Half in cash']);

  const taken = await ask();
  await t.type('LoadRefNumber', 'L-204');
  await t.tap('ok');
  expect(taken.answer).toEqual({ PaymentNote: 'Half in cash', LoadRefNumber: 'L-204' });
});

test('nothing is delivered before today', async () => {
  const t = await startTestApp({ user: 'sami' });
  const OrderDeliveryDate = '20260301080000000';
  const taken = await t.run(() => t.app.tolka.showMoreInfo({ OrderDeliveryDate, allowDelayedChecks: 0 }));
  await t.tap('allowDelayedChecks');
  await t.tap('ok');
  // The dialog stays open after the message, so the date can be mended and confirmed again. The
  // 1st is refused and the 2nd accepted: it is the 2nd in the test app.
  expect(t.message()).toBe('IncorrectDeliveryDate');
  await t.tap('ok');
  await t.tap('DeliveryDate');
  await t.tap('d_2');
  await t.tap('Ok');
  await t.tap('ok');
  // The new day keeps the time of the old text, 080000000.
  expect(taken.answer).toEqual({ OrderDeliveryDate: '20260302080000000', allowDelayedChecks: 1 });
});

test('the stock of the warehouse comes with the answer; without a network the old one holds', async () => {
  const t = await startTestApp({ user: 'sami' });
  const taken = await t.run(() => t.app.tolka.showMoreInfo({ PaymentNote: '', AllowOnlineInvoice: 1 }));
  t.isOnline = false;
  await t.tap('RefreshInvoiceVanQty');
  expect(t.message()).toBe('InvalidConnectionAndDataIsOffline');
  await t.tap('ok');
  t.isOnline = true;
  await t.tap('RefreshInvoiceVanQty');
  await t.tap('ok');
  expect(taken.answer?.InvoiceVanQtyData?.data[0]).toMatchObject({
    ItemStatusID: 1,
    StockQty: expect.any(Number),
  });
});
