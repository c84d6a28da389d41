/*
 * Takes one invoice through two uploads with a change in between, then compares what the company
 * side holds with what the test expects, and finally reads the upload flag from the device's own
 * table. The device is shared through a variable that is filled anew before each test, so the
 * helpers work only inside a test.
 */
import { beforeEach, expect, test } from 'vitest';
import { TestDevice } from './testDevice.ts';

let device: TestDevice;
/**
 * Reads device at the moment of the call, since nothing is assigned yet when this line runs.
 */
const upload = () => device.app.sync.fullUpload();

beforeEach(async () => {
  device = await TestDevice.start();
});

test('a changed document goes out again by itself; a note for the device alone does not', async () => {
  // These two fields serve both as part of the saved row and as the pk of later changes, so all
  // changes hit the same row.
  const invoice = { InvoiceType: 4, InvoiceNumber: 'INV00007' };
  const change = (dt: Record<string, string | number>) =>
    device.app.data.transaction((tx) => tx.updateData({ bfruInvoiceHeader: [{ pk: invoice, dt }] }));
  await device.save({ bfruInvoiceHeader: [{ ...invoice, InvoiceTotalVal: 10 }] });
  await upload();
  // No flag is passed here: the change itself has to make the uploaded row wait again, or the next
  // upload would leave the company with 10.
  await change({ InvoiceTotalVal: 12 });
  await upload();
  // The array must match in length too: one row with 12 shows that the second upload replaced the
  // first state instead of adding a row beside it.
  expect(await device.company.uploaded('bfruInvoiceHeader')).toMatchObject([{ InvoiceTotalVal: 12 }]);

  await change({ _InsertDate: 20260101 });
  await change({ InvoiceTotalVal: 13, _IsUploaded: 1 });
  expect(await device.rows('SELECT _IsUploaded FROM bfruInvoiceHeader')).toEqual([{ _IsUploaded: 1 }]);
});
