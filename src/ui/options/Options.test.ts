/*
 * Works the two dialogs for small inputs in a test app: the first three tests open `showMoreInfo`,
 * the last three `showOptions`. Each opens a dialog, taps and types by key, and then looks at the
 * answer or at the images that are marked for deletion. Those marks are kept by the app and not by
 * the dialog, which is why leaving has to be tested as well as confirming.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { Gallery } from '../../core/images/album.ts';
import { TO_DELETE } from '../../core/images/Images.ts';

test('asks for what has a value, and leaves the values of the opener as they are', async () => {
  const t = await startTestApp({ user: 'sami' });
  const line = { PaymentNote: 'Half in cash', LoadRefNumber: null };
  const ask = () => t.run(() => t.app.tolka.showMoreInfo({ labelTitle: 'optionsMessage', ...line }));
  const left = await ask();
  expect(t.shown()).toBe('Options Reference number Note Cancel Done');
  await t.type('PaymentNote', 'Nothing paid');
  await t.tap('cancel');
  // What was typed stayed in the form and did not reach `line`.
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
  expect(t.message()).toBe('IncorrectDeliveryDate');
  await t.tap('ok');
  // The field is called `OrderDeliveryDate`, but its key on the screen is this shorter one.
  await t.tap('DeliveryDate');
  await t.tap('d_2');
  await t.tap('Ok');
  await t.tap('ok');
  expect(taken.answer).toEqual({ OrderDeliveryDate: '20260302080000000', allowDelayedChecks: 1 });
});

test('the stock of the warehouse comes with the answer; without a network the old one holds', async () => {
  const t = await startTestApp({ user: 'sami' });
  const taken = await t.run(() => t.app.tolka.showMoreInfo({ PaymentNote: '', AllowOnlineInvoice: 1 }));
  t.isOnline = false;
  await t.tap('RefreshInvoiceVanQty');
  expect(t.message()).toBe('InvalidConnectionAndDataIsOffline');
  // Closes the message; the dialog below it is still open and can ask again.
  await t.tap('ok');
  t.isOnline = true;
  await t.tap('RefreshInvoiceVanQty');
  await t.tap('ok');
  expect(taken.answer?.InvoiceVanQtyData?.data[0]).toMatchObject({
    ItemStatusID: 0,
    StockQty: expect.any(Number),
  });
});

test('an address must be chosen and a delivery person need not; blank numbers have no value', async () => {
  const t = await startTestApp({ user: 'sami' });
  const addresses = [1, 2].map((id) => ({ ShippingAddressID: id, AddressLan1: `Branch ${id}` }));
  // Shared by both dialogs of this test. `value` is the record that is chosen at the start, here
  // the first address.
  const rest = { value: 1, displayField: 'Address', PONumber: 'PO-1', PODate: '20260301080000000' };
  const order = await t.run(() =>
    t.app.tolka.showOptions({ rows: addresses, valueField: 'ShippingAddressID', ...rest }),
  );
  // A list of addresses has no key to empty it, because `ShippingAddressID` is the one value field
  // that makes the choice compulsory.
  await expect(t.tap('valueClear')).rejects.toThrow('no "valueClear"');
  await t.tap('value');
  await t.pick('Branch 2');
  // A lone space counts as blank, and the answer has null for it and not the space.
  await t.type('PONumber', ' ');
  await t.tap('PODateClear');
  await t.tap('ok');
  expect(order.answer).toEqual({ value: 2, PONumber: null, PODate: null });

  const people = [{ DeliveryPersonID: 7, AddressLan1: 'Rami' }];
  const delivery = await t.run(() =>
    t.app.tolka.showOptions({ rows: people, valueField: 'DeliveryPersonID', ...rest, value: 7 }),
  );
  // The same list may be emptied now, since its value field is another one.
  await t.tap('valueClear');
  await t.tap('ok');
  expect(delivery.answer).toMatchObject({ value: null });
});

test('the camera takes pictures, and attachments are files that the user has', async () => {
  const t = await startTestApp({ user: 'sami' });
  // What the test app hands over when a file is asked for.
  t.file = new File(['%PDF'], 'delivery note.pdf', { type: 'application/pdf' });
  // Empty lists are enough to bring up both albums, as the names are given.
  const taken = await t.run(() => t.app.tolka.showOptions({ VoucherImages: [], AttachemntsImages: [] }));
  await t.tap('VoucherImages');
  await t.tap('TakePicture');
  // The same key leads to the camera in this album and to a file in the other.
  expect(t.app.core.getActiveModal()!.type).toBe('viewfinder');
  await t.tap('backButton');
  await t.tap('ok'); // no picture was taken
  await t.tap('backButton');
  await t.tap('AttachemntsImages');
  await t.tap('TakePicture');
  expect(t.shown()).toContain('delivery note.pdf');
  await t.tap('Back');
  await t.tap('ok');
  // The first entry of a gallery is not a picture, so it is skipped.
  const [, file] = taken.answer!.AttachemntsImages!;
  expect(file).toMatchObject({ fileName: 'delivery note.pdf', _IsAttachment: 1 });
});

test('whoever leaves keeps the pictures that were there, and none that were taken since', async () => {
  const t = await startTestApp({ user: 'sami' });
  const { images } = t.app.core;
  for (const id of ['old', 'dropped']) images.addImage(id, 7);
  // Builds a gallery as the album keeps it, with an entry in front that is no picture.
  const gallery = (...ids: string[]) =>
    [
      {},
      ...ids.map((PictureID) => ({ PictureID, PictureTakeTime: '20260302080000000' })),
    ] as unknown as Gallery;
  await t.run(() => t.app.tolka.showOptions({ VoucherImages: gallery('old', 'dropped') }));
  await t.tap('VoucherImages');
  // Marks are counted from 0, so "1_mark" is the second picture, "dropped".
  for (const key of ['1_mark', 'delete', 'yes']) await t.tap(key);
  await t.tap('Back');
  // Marked as soon as the album has deleted it, before the dialog is confirmed.
  expect(images.getImages(TO_DELETE)).toEqual(['dropped']);
  await t.tap('cancel');
  // Cancelling compares the opener's pictures with those of the form and takes the mark back, so
  // the picture is kept.
  expect(images.getImages(TO_DELETE)).toEqual([]);
});
