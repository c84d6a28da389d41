/*
 * Plays a salesman's visits through the whole app, from the list of waiting requests to the saved
 * voucher. Each test starts its own app through `visit`, at a customer chosen by his place on
 * today's route. It then taps through the screens and compares the messages, the shown texts and
 * the rows in the database. Where a test needs other stock, goods or states, it changes the rows
 * before the voucher is opened, because the requests are read at that moment.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';
import { screenOf, tapAll } from '../testScreen.ts';

interface Route {
  CustomerDescLan1: string;
}
const ROUTE = 'SELECT CustomerDescLan1 FROM bfrdCustomer WHERE InTodayRoute = 1 ORDER BY CustomerSequence';

/**
 * `place` counts from 1 in the order of `CustomerSequence`, so `withStockRequests`, which is 3,
 * reads `route[2]`. The places below therefore depend on the order of the route in the test data.
 */
async function visit(place: number, settings: Record<string, string | number> = {}) {
  const t = await startTestApp({ user: 'sami', settings });
  const route = await t.rows<Route>(ROUTE);
  await t.visitCustomer(route[place - 1]!.CustomerDescLan1);
  return t;
}
const withStockRequests = 3;
const withVendorRequests = 8;
const withPickups = 11;

test('requests for stock are invoiced together and once, as far as the van has the goods', async () => {
  const t = await visit(withStockRequests);
  await t.open('sales-invoice');
  await tapAll(t, 'SelectAll', 'ok');
  expect(t.message()).toBe('StkRquestNotAvlble');
  expect(t.shown()).toContain('Still water 600 ml: 3 pk 2 pc');
  await t.tap('ok');
  // What was asked for stays as it is.
  await t.tap('item', 'Orange juice 200 ml');
  expect(t.message()).toBe('RequestedQtyFixed');
  await tapAll(t, 'ok', 'Next', 'Next', 'yes');

  const rows = await t.rows(
    'SELECT ItemID, SUM(InvoiceItemQty) AS Qty FROM bfruInvoiceDetail GROUP BY ItemID',
  );
  // Both requests are summed per item. The 38 pieces of item 1013 agree with the 3 packs and 2
  // pieces in the message above, at 12 to a pack: 3 × 12 + 2.
  expect(rows.map(Object.values)).toEqual([
    [1012, 12],
    [1013, 38],
    [1031, 6],
  ]);
  // Two status rows with the same invoice number show that both requests went onto one invoice.
  const invoice = { OrderStatusID: 'D', InvoiceNumber: 'CRD00012' };
  expect(await t.rows('SELECT * FROM bfruDeliveryStatus')).toMatchObject([invoice, invoice]);

  // The company does not want the invoice: its download brings the requests once more.
  t.company.refuse('CRD00012', 'NotWanted');
  await t.run(() => t.app.sync.fullSync({ syncDownloadGuid: 'g' }));
  // The two requests are in the database again, so it is the page that has to leave them out while
  // the invoice exists on the device.
  expect(await t.rows('SELECT 1 FROM bfrdDeliveryHeader WHERE OrderType = 93')).toHaveLength(2);
  await t.open('sales-invoice');
  expect(t.shown()).not.toContain('CSR');
  await t.tap('backButton');
  // Then it does, and they are gone there too.
  t.company.refuse('CRD00012');
  // Called without a reason, `refuse` lifts the refusal, and this sync can deliver the invoice.
  await t.run(() => t.app.sync.fullSync({ syncDownloadGuid: 'h' }));
  expect(await t.rows('SELECT 1 FROM bfrdDeliveryHeader WHERE OrderType = 93')).toEqual([]);
});

test('a request of which the van has nothing waits on when others are invoiced', async () => {
  const t = await visit(withStockRequests);
  // With these two items gone, the van can still bring something for CSR04101 but nothing for
  // CSR04102.
  await t.rows('UPDATE bfrdOwnerItemQty SET OwnerItemQty = 0 WHERE ItemID IN (1013, 1031)');
  await t.open('sales-invoice');
  // The first `ok` takes the ticked requests in, the second closes the message about what the van
  // lacks.
  await tapAll(t, 'SelectAll', 'ok', 'ok', 'Next', 'Next', 'yes');
  expect(await t.rows('SELECT OrderNumber FROM bfruDeliveryStatus')).toEqual([{ OrderNumber: 'CSR04101' }]);
  await t.open('sales-invoice');
  expect(t.shown()).toContain('CSR04102');
});

test('what was asked for is sold, also where the van lacks what it earns', async () => {
  const t = await visit(withStockRequests);
  // Item 1041 takes the place of 1012 because it earns item 13031 in a promotion. With a single
  // 13031 in the van, the earned goods cannot be handed over in full.
  await t.rows('UPDATE bfrdDeliveryDetail SET ItemID = 1041 WHERE ItemID = 1012');
  await t.rows('UPDATE bfrdOwnerItemQty SET OwnerItemQty = 1 WHERE ItemID = 13031');
  await t.open('sales-invoice');
  await t.tap('request', 'CSR04101');
  await tapAll(t, 'ok', 'Next', 'Next');
  expect(t.message()).toBe('PromisedNotInVan');
  // The promised quantity is lowered to the one piece that is there; only then does the voucher go
  // on to be saved.
  await tapAll(t, 'ok', 'less', '1', 'ok', 'Next', 'yes', 'Next', 'yes');
  expect(await t.rows('SELECT ItemID, TotalBonusQty FROM bfruProOutput')).toEqual([
    { ItemID: 13031, TotalBonusQty: 1 },
  ]);
});

test('a voucher of one line of business takes in nothing of another one', async () => {
  const t = await visit(withStockRequests, { ItemLineOfBusinessMode: 1 });
  const customer = t.app.core.getIntSetting('VisitCustomerID', 0);
  await t.rows(
    "INSERT INTO bfrdLineOfBusiness (LOBID, LOBDescLan1, isActive, LOBOrder) VALUES (2, 'Water', 1, 1)",
  );
  await t.rows('INSERT INTO bfrdCustomerLineOfBusiness (CustomerID, LOBID) VALUES (?, 2)', customer);
  await t.rows('UPDATE bfrdItem SET LineOfBusinessID = IIF(ItemID = 1031, 1, 2)');
  await t.open('sales-invoice');
  await tapAll(t, 'SelectAll', 'ok');
  expect(t.shown()).toContain('Orange juice 200 ml: 0');
  await t.tap('ok');
  const { voucher } = screenOf(t);
  expect(voucher.filled.map(({ ItemID }) => ItemID)).toEqual([1013, 1012]);
});

test('a request that was taken in meanwhile is not taken in again', async () => {
  const t = await visit(withStockRequests);
  await t.open('sales-invoice');
  await t.tap('request', 'CSR04101');
  await tapAll(t, 'ok', 'Next', 'Next');
  // The customer is read because he is part of the key by which the update below finds the header.
  const [order] = await t.rows<{ CustomerID: number }>(
    'SELECT CustomerID FROM bfrdDeliveryHeader WHERE OrderID = 41001',
  );
  // The request is closed after the voucher was filled and before the last `yes`, so only a check
  // made while saving can notice it.
  await t.app.data.transaction((tx) =>
    tx.updateData({
      bfrdDeliveryHeader: [{ pk: { OrderNumber: 'CSR04101', ...order }, dt: { OrderStatusID: 'D' } }],
    }),
  );
  await t.tap('yes');
  expect(t.message()).toBe('RequestIsClosed');
  // The refusal undoes the whole save: no invoice header may be left behind.
  expect(await t.rows('SELECT 1 FROM bfruInvoiceHeader')).toEqual([]);
});

test('a supervisor allows what the company does not: rejecting a request, and an invoice without one', async () => {
  const settings = { allowCancelStockRequest: 2, allowOpenInvoiceWithoutStockRequest: 2 };
  const t = await visit(withStockRequests, settings);
  await t.open('sales-invoice');
  await t.tap('deleteInvoiceCustomerStockRequestOrder');
  expect(t.message()).toBe('selectOrdersToCancel');
  // Closes the message that nothing was ticked. The request is ticked next, and the same button
  // then leads to the approval.
  await tapAll(t, 'ok');
  await t.tap('request', 'CSR04101');
  await t.tap('deleteInvoiceCustomerStockRequestOrder');
  await t.approve('CSREJECT');
  await t.tap('yes');
  expect(t.shown()).not.toContain('CSR04101');
  // A rejected request gets a status row as well, but no invoice number, since no invoice fulfils
  // it.
  const rejected = { OrderNumber: 'CSR04101', OrderStatusID: 'U', InvoiceNumber: null };
  expect(await t.rows('SELECT * FROM bfruDeliveryStatus')).toMatchObject([rejected]);
  expect(await t.rows('SELECT 1 FROM bfruHHUserLog WHERE HHActionID = 362')).toHaveLength(1);

  // The rejected request has left the list and nothing else is ticked, so `ok` now means going on
  // without a request, which needs an approval of its own.
  await t.tap('ok');
  await t.approve('CSTMREQINV');
  expect(t.shown()).toContain('Still water 200 ml');
});

test('goods for the vendor come back in the states in which they were listed, also after a restart', async () => {
  const t = await visit(withVendorRequests, { allowEditReturnWithRTV: 2 });
  await t.open('sales-invoice', { featureCode: 'R' });
  await tapAll(t, 'SelectAll', 'ok');
  // The voucher has not been saved as a return yet, so its lines, their states and the numbers of
  // its requests must all survive the restart.
  await t.restart();
  await t.signIn('sami');
  expect(t.shown()).toContain('Still water 600 ml 1 pk');
  expect(t.shown()).not.toContain('Still water 200 ml');
  await t.tap('MoreInfo');
  expect(t.shown()).toMatch(/Requests on it: RTV\w+, RTV\w+/);
  await tapAll(t, 'ok', 'Next', 'Next', 'yes');

  const rows = await t.rows('SELECT ItemID, ItemStatusID, ReturnItemQty FROM bfruReturnDetail ORDER BY Id');
  // Item 1013 was listed in two states and stays two rows of 6 pieces, though the screen showed
  // them together as 1 pack.
  expect(rows.map(Object.values)).toEqual([
    [1013, 1, 6],
    [1013, 2, 6],
    [1031, 2, 3],
  ]);
  const collected = { ReturnToVendorStatusID: 'V', ReturnNumber: 'RET00004' };
  expect(await t.rows('SELECT * FROM bfruReturnToVendorStatus')).toMatchObject([collected, collected]);
  expect(await t.rows('SELECT 1 FROM bfruHHUserLog WHERE HHActionID = 360')).toHaveLength(2);

  // Data that were made before the return has arrived bring the requests once more.
  await t.run(() => t.app.sync.download({ syncDownloadGuid: 'g' }));
  await t.run(() => t.app.sync.fullUpload());
  await t.open('sales-invoice', { featureCode: 'R' });
  expect(t.shown()).not.toContain('RTV');
});

test('a request of which nothing comes back waits on', async () => {
  const t = await visit(withVendorRequests);
  await t.open('sales-invoice', { featureCode: 'R' });
  await tapAll(t, 'SelectAll', 'ok');
  // Kept now, because the numbers are compared after the voucher has been saved.
  const numbers = screenOf(t).voucher.header.SelectedReturnRTVArray;
  const { voucher } = screenOf(t);
  // The first one is only about water.
  await t.run(() => voucher.clear(voucher.line(1031)));
  // A single piece is enough for the first request only. The second gets nothing, so it must not
  // be marked as collected.
  await t.run(() => voucher.enter(voucher.line(1013)!, 'Return', { ItemQty: 1 }));
  await tapAll(t, 'Next', 'Next');
  await t.pick('Damaged');
  await t.tap('yes');
  // The status rows hold only the id of a request; the join brings the number that the voucher
  // knows it by.
  const told = await t.rows(
    'SELECT h.ReturnToVendorNumber FROM bfruReturnToVendorStatus JOIN bfrdReturnToVendorHeader h USING (ReturnToVendorID)',
  );
  expect(told).toEqual([{ ReturnToVendorNumber: numbers[0] }]);
  await t.open('sales-invoice', { featureCode: 'R' });
  expect(t.shown()).toContain(numbers[1]);
});

test('goods that were listed in a state in which they do not come back keep their quantity', async () => {
  const t = await visit(withVendorRequests);
  // State 99 is not one in which goods come back. The 3 pieces must still be returned, in the
  // state picked on the way, which is saved as 2.
  await t.rows('UPDATE bfrdReturnToVendorDetail SET ItemStatusID = 99 WHERE ItemID = 1031');
  await t.open('sales-invoice', { featureCode: 'R' });
  await tapAll(t, 'SelectAll', 'ok', 'Next', 'Next');
  await t.pick('Damaged');
  await t.tap('yes');
  expect(
    await t.rows('SELECT ItemStatusID, ReturnItemQty FROM bfruReturnDetail WHERE ItemID = 1031'),
  ).toEqual([{ ItemStatusID: 2, ReturnItemQty: 3 }]);
});

test('what is fetched for a request is as much as it says, also when other goods of its invoice have come back', async () => {
  const t = await visit(withPickups);
  t.isOnline = false;
  // A function, because the second voucher opens on another screen than the first.
  const screen = () => screenOf(t);
  await t.open('sales-invoice', { featureCode: 'F' });
  await t.tap('invoice', 'INV04076');
  const [sold] = screen().itemStore.rows;
  // These 4 pieces come back without the request. The request must still be filled with its full 6
  // and 6 afterwards.
  await t.run(() => screen().voucher.enter(sold!, 'Return', { ItemQty: 4 }));
  await tapAll(t, 'Next', 'Next');
  await t.pick('Good');
  await t.tap('yes');
  t.isOnline = true;
  await t.open('sales-invoice', { featureCode: 'R' });
  await t.tap('request', 'RRQ01391');
  expect(screen().voucher.filled.map(({ ReturnItemQty }) => ReturnItemQty)).toEqual([6, 6]);
});

test('goods that the customer has asked to give back are fetched as he said, and another request is refused', async () => {
  const t = await visit(withPickups);
  // Read anew at each call: the rejection brings the count to 1, the saved return brings it to 0.
  const pending = () =>
    t.rows(`SELECT PendingReturnRequestCount AS Count FROM bfrdCustomer WHERE CustomerID = 139`);
  await t.open('sales-invoice', { featureCode: 'R' });
  await t.tap('itemsFilter');
  await t.pick('2071'); // the labneh
  await t.tap('ok');
  expect(t.shown()).toContain('RRQ01391');
  expect(t.shown()).not.toContain('RRQ01392');
  // Picking the same item again takes the filter off, and RRQ01392 is listed once more so that it
  // can be rejected.
  await t.tap('itemsFilter');
  await t.pick('2071');
  await t.tap('ok');
  await t.tap('RejectReturnRequest', 'RRQ01392');
  await t.tap('yes');
  expect(t.shown()).not.toContain('RRQ01392');
  expect(await pending()).toEqual([{ Count: 1 }]);
  await t.tap('request', 'RRQ01391');
  await t.tap('item', 'Labneh 200 g');
  expect(t.shown()).toContain('Damaged');
  await t.restart();
  await t.signIn('sami');
  await tapAll(t, 'Next', 'Next', 'yes');

  const named = { DocumentNumber: 'RRQ01391', ReturnInvoiceNumber: 'INV04076', ReturnTotalVal: 82.8 };
  expect(await t.rows('SELECT * FROM bfruReturnHeader')).toMatchObject([named]);
  expect(await pending()).toEqual([{ Count: 0 }]);
  await t.run(() => t.app.sync.fullSync({ syncDownloadGuid: 'g' }));
  // The data that come with the sync must not raise the count again.
  expect(await pending()).toEqual([{ Count: 0 }]);
});
