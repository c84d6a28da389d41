/*
 * Checks to whom uploaded work is counted once a device has changed hands. Each test assigns the
 * test device to another role, connects, and downloads between two pieces of work. Then it reads,
 * role by role, what the company has received: the download, and not the assignment, is the border
 * between the two owners.
 */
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
  // INV2 is still unsent here, and the new data must not turn it into the merchandiser's work.
  await t.run(() => app.sync.download({ syncDownloadGuid: 'g' }));
  await sell('INV3');
  await t.run(() => app.sync.fullUpload());
  expect({ sami: await soldBy('salesman'), maya: await soldBy('merchandiser') }).toEqual({
    sami: ['INV1', 'INV2'],
    maya: ['INV3'],
  });
});

const ORDER = { OrderType: 1, OrderNumber: 'W1' };
const LOAD = { StockIOType: 32, StockIONumber: 'PL1' };

test.each([false, true])(
  'what somebody answers again that a colleague has sent back is his own work, with all that belongs to it (the colleague was offline: %s)',
  async (isOffline) => {
    const t = await startTestApp({ user: 'omar' });
    const { app, company } = t;
    const answer = (state: string, invoice: object) =>
      app.data.transaction(async (tx) => {
        // ORDER and LOAD are both the condition of the deletion and the keys of the new rows, so a
        // second answer replaces the first.
        await tx.deleteData({ bfruDeliveryStatus: ORDER, bfruStockIOHeader: LOAD });
        await tx.insertData({
          bfruDeliveryStatus: [{ ...ORDER, OrderStatusID: state, ...invoice }],
          bfruStockIOHeader: [{ ...LOAD, StockIOStatusID: state }],
        });
      });
    await answer('W', {});
    // Offline, the colleague's answer W is still on the device when it changes hands, and must
    // reach the company as his all the same.
    if (!isOffline) await t.run(() => app.sync.fullUpload());
    company.assign('test-device', 'salesman');
    await t.run(() => app.sync.connect());
    await t.run(() => app.sync.download());
    const invoice = { InvoiceType: 4, InvoiceNumber: 'INV1' };
    await answer('D', invoice);
    await app.data.transaction((tx) => tx.insertData({ bfruInvoiceHeader: [invoice] }));
    await t.run(() => app.sync.fullUpload());

    for (const [role, state, invoices] of [
      ['colleague', 'W', 0],
      ['salesman', 'D', 1],
    ] as const) {
      expect(await company.uploaded('bfruDeliveryStatus', role)).toMatchObject([{ OrderStatusID: state }]);
      expect(await company.uploaded('bfruStockIOHeader', role)).toMatchObject([{ StockIOStatusID: state }]);
      expect(await company.uploaded('bfruInvoiceHeader', role)).toHaveLength(invoices);
    }
    // Replacing the answer must leave no deletion waiting behind it.
    expect(await t.rows('SELECT * FROM DeletedRow')).toEqual([]);
  },
);
