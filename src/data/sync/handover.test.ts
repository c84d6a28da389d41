import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';

test('what is sold on a device that was given away is his work whose data are on it, until others come', async () => {
  const t = await startTestApp({ user: 'sami' });
  const { app, company } = t;
  const sell = (InvoiceNumber: string) =>
    app.data.transaction((tx) => tx.insertData({ bfruInvoiceHeader: [{ InvoiceType: 4, InvoiceNumber }] }));
  const soldBy = async (role: 'salesman' | 'merchandiser') =>
    (await company.uploaded('bfruInvoiceHeader', role)).map(({ InvoiceNumber }) => InvoiceNumber);

  company.assign('test-device', 'merchandiser');
  await t.run(() => app.sync.connect());
  await sell('INV1');
  await t.run(() => app.sync.fullUpload());
  await sell('INV2');
  await t.run(() => app.sync.download({ syncDownloadGuid: 'g' }));
  await sell('INV3');
  await t.run(() => app.sync.fullUpload());
  expect({ sami: await soldBy('salesman'), maya: await soldBy('merchandiser') }).toEqual({
    sami: ['INV1', 'INV2'],
    maya: ['INV3'],
  });
});
