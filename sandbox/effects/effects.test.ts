/*
 * Runs the whole app against the sandbox and checks what a download brings back after work was
 * uploaded. Each test starts an app of its own, so no rows pass from one to another. The work is
 * written to the bfru tables, or done through the app's own services, then a full sync sends it
 * and fetches the bfrd tables, which are read with SQL. The second test also uploads alone first,
 * to ask for an invoice before any download has brought it.
 */
import { expect, test } from 'vitest';
import type { ToOwner } from '../../src/data/tables/owner.ts';
import { addSelectedOwnerStandbyCustomer } from '../../src/visits/standby-customers/standbyService.ts';
import { startTestApp } from '../../tests/app.ts';

/**
 * The digits run from the year down to the milliseconds at a fixed width, so comparing two such
 * texts compares their times.
 */
const NOW = '20260302091500000';

test('what salesmen tell of customers comes back with the next download', async () => {
  const t = await startTestApp({ user: 'sami' });
  const terms = { ClassID: 1, PaymentMethodID: 1, PaymentTermID: 1, CustomerCreditLimit: 0 };
  const position = { Speed: 0, LocationStatus: 'N', LocationDate: NOW };
  const made = { CustomerUsageDate: NOW, RouteID: 2, ...terms };
  // Customer 501 is new, while 101 is one that the company already has, so both ways of taking in
  // a customer are tested at once.
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruCustomerNew: [
        { CustomerID: 501, CustomerDescLan1: 'Corner Deli', CustomerMobile1: null, GeoID: 12, ...made },
        { CustomerID: 101, CustomerDescLan1: 'Al Noor Stores', CustomerMobile1: null, GeoID: 10, ...made },
      ],
      bfruCustomerlocation: [{ CustomerID: 101, Latitude: 24.7, Longitude: 46.7, ...position }],
      bfruNote: [{ NoteGuid: 'n1', HHNoteID: null, HHUserID: 1, CustomerID: 101, HHNoteDesc: 'Ring twice' }],
    }),
  );
  const colleague = { ToOwnerID: 111 } as ToOwner;
  const taken = await t.run(() => addSelectedOwnerStandbyCustomer(t.app, colleague, 302));
  // Checked before the sync, so that a refused request is not mistaken for a customer who got lost
  // in the download.
  expect(taken.answer).toMatchObject({ ok: true });
  await t.run(() => t.app.sync.fullSync({ syncDownloadGuid: 'g' }));

  const customers = `SELECT CustomerID, CustomerNumber, CustomerDescLan1, CustomerMobile1, Latitude, IsStandby,
    EXISTS (SELECT 1 FROM bfrdRoute r WHERE r.CustomerID = c.CustomerID) AS IsPlanned
    FROM bfrdCustomer c WHERE CustomerID IN (101, 302, 501) ORDER BY CustomerID`;
  // The null sent as mobile number of 101 must not wipe out the known one, while 501 has none to
  // fall back on. The latitude of 101 is the one sent above. Customer 302 was taken over from a
  // colleague, so he is standby and not on the route.
  expect((await t.rows(customers)).map(Object.values)).toEqual([
    [101, '2000', 'Al Noor Stores', '+966 50 000 1000', 24.7, 0, 1],
    [302, '3407', 'Al Andalus Grocery', '+966 50 000 1201', expect.any(Number), 1, 0],
    [501, '9001', 'Corner Deli', null, null, 0, 1],
  ]);
  expect(await t.rows('SELECT 1 FROM bfrdCustomerNew WHERE CustomerID = 501')).toEqual([]);
  // The note was sent without an HHNoteID and has to come back with one.
  expect(await t.rows('SELECT HHNoteDesc FROM bfrdNote WHERE HHNoteID = 1001 AND CustomerID = 101')).toEqual([
    { HHNoteDesc: 'Ring twice' },
  ]);
});

test('an invoice of the day can be looked up for a return, is owed, and is the last one on the card of its customer', async () => {
  const t = await startTestApp({ user: 'sami' });
  const number = { InvoiceType: 4, InvoiceNumber: 'INV00007' };
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruInvoiceHeader: [
        { ...number, CustomerID: 101, InvoiceDate: NOW, InvoiceTotalVal: 11.5, LineOfBusinessID: 2 },
      ],
      bfruInvoiceAging: [{ ...number, CustomerID: 101, InvoiceTotalVal: 11.5, InvoicePaidVal: 0 }],
      bfruInvoiceDetail: [{ ...number, ItemID: 1011, InvoiceItemQty: 20 }],
    }),
  );
  // Only an upload, so the answers below can't come from a download that already holds the
  // invoice.
  await t.run(() => t.app.sync.fullUpload());
  const ask = async <Row>(operation: string, fields: Record<string, string | number>) => {
    const { answer } = await t.run(() => t.app.sync.request<{ data: Row[] }>(operation, fields));
    return answer?.ok ? answer.reply.data : undefined;
  };
  // The end is midnight of the same day and so lies before the start by the clock. The invoice
  // must be found all the same, so the times may not narrow the search.
  const today = { customerId: 101, fromDate: NOW, toDate: '20260302000000000' };
  const found = await ask<{ InvoiceID: number; InvoiceNumber: string }>('GetInvoiceHistory', today);
  expect(found).toMatchObject([{ InvoiceNumber: 'INV00007' }]);
  expect(await ask('GetInvoice', { invoiceId: found![0]!.InvoiceID })).toMatchObject([
    { ItemID: 1011, InvoiceItemQty: 20 },
  ]);

  await t.run(() => t.app.sync.fullSync({ syncDownloadGuid: 'g' }));
  const card =
    "SELECT DashboardValue FROM bfrdDashboard WHERE CustomerID = 101 AND DashboardKey = 'LastInvoiceNumber'";
  expect(await t.rows(card)).toEqual([{ DashboardValue: 'INV00007' }]);
  // The column is renamed to the field that the request expects, so the row can be passed on as it
  // is. This proves that the number on the card leads to the same invoice.
  const [last] = await t.rows<{ invoiceId: string }>(
    "SELECT DashboardValue AS invoiceId FROM bfrdDashboard WHERE CustomerID = 101 AND DashboardKey = 'LastInvoiceID'",
  );
  expect(await ask('GetInvoiceDetails', last!)).toMatchObject([
    { InvoiceNumber: 'INV00007', ItemID: 1011, InvoiceItemQty: 20, VouTypeNameLan1: 'Cash invoice' },
  ]);
  const owed =
    "SELECT InvoiceTotalVal, LineOfBusinessID FROM bfrdInvoiceAging WHERE InvoiceNumber = 'INV00007'";
  // The uploaded debt had no line of business. The 2 can only come from the header of its invoice.
  expect(await t.rows(owed)).toEqual([{ InvoiceTotalVal: 11.5, LineOfBusinessID: 2 }]);
});

test('goods in batches are on the van once, however often they move', async () => {
  const t = await startTestApp({ user: 'sami' });
  const place = { ItemID: 1043, ItemStatusID: 0, ItemBatch: 'NEW1', BatchID: 9001 };
  // Two moves in transactions of their own leave 12 - 5 = 7 of the batch.
  for (const Qty of [12, -5])
    await t.app.data.transaction((tx) =>
      t.app.tolka.moveVanStock(tx, { VouTypeID: 4, VouNumber: 'INV1' }, [{ ...place, Qty }]),
    );
  // Read after the moves but before the sync, which must not change the total of the item. It
  // would if the batch were added to it again.
  const before = await t.rows('SELECT SUM(OwnerItemQty) AS Qty FROM bfrdOwnerItemQty WHERE ItemID = 1043');
  await t.run(() => t.app.sync.fullSync({ syncDownloadGuid: 'g' }));
  expect(await t.rows('SELECT OwnerItemQty FROM bfrdOwnerItemBatchQty WHERE BatchID = 9001')).toEqual([
    { OwnerItemQty: 7 },
  ]);
  expect(await t.rows('SELECT SUM(OwnerItemQty) AS Qty FROM bfrdOwnerItemQty WHERE ItemID = 1043')).toEqual(
    before,
  );
});

test('a customer who was visited twice and has bought counts once among the visits, and among those with a sale', async () => {
  const t = await startTestApp({ user: 'sami' });
  // The values are cast to integers so that the + 1 at the end adds, and does not append a digit
  // to a text.
  const counters = () =>
    t.rows<{ DashboardKey: string; DashboardValue: number }>(
      `SELECT DashboardKey, CAST(DashboardValue AS INTEGER) AS DashboardValue FROM bfrdDashboard
      WHERE DashboardKey LIKE 'OutRouteVisited%PerMonth' ORDER BY DashboardKey`,
    );
  const before = await counters();
  // Without this, two empty lists would be equal and the test would pass with nothing counted.
  expect(before).toHaveLength(2);
  // The log names its customer as text in a general field, which is where the effect on the cards
  // reads it.
  const visit = { HHActionID: 13, HHLogCustomCharField1: '101' };
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruHHUserLog: [
        { ...visit, HHLogSerial: 901, HHLogDate: NOW },
        { ...visit, HHLogSerial: 902, HHLogDate: '20260302101500000' },
      ],
      bfruInvoiceHeader: [
        {
          InvoiceType: 4,
          InvoiceNumber: 'INV00007',
          CustomerID: 101,
          InvoiceDate: NOW,
          InvoiceTotalVal: 11.5,
        },
      ],
    }),
  );
  await t.run(() => t.app.sync.fullSync({ syncDownloadGuid: 'g' }));
  // Two visits and a sale to one customer raise each counter by one: a 7 becomes 8, not 9.
  expect(await counters()).toEqual(before.map((one) => ({ ...one, DashboardValue: one.DashboardValue + 1 })));
});
