/*
 * Runs the screen `merch-viewmerch` in a test app and checks which shop papers it lists and what
 * may be done with them. `find` makes a voucher through the sales screen, whereas `listForVendor`
 * writes its rows straight into the tables. The tests then tap keys and read the shown text, the
 * message or the tables. Each test starts its own app, so steps depend on those before them in the
 * same test and not on other tests.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { PrintRequest } from '../../printing/printData.ts';
import { tapAll } from '../../sales/voucher/testScreen.ts';

const WATER = 'Still water 600 ml';
const OLAYA_STAR = 102;

/** What was found of water in the shop that is visited. */
async function find(t: TestApp, quantity: string, featureCode = 'D'): Promise<void> {
  await t.open('sales-invoice', { featureCode });
  await t.type('searchtext', WATER);
  await t.tap('item', WATER);
  // The quantity is a string so that it spreads into single key taps: '12' would tap '1' and then
  // '2'.
  await tapAll(t, ...quantity, 'ok', 'Next', 'Next', 'yes');
}

/** Prints what is marked, and tells the paper and how the log calls it. */
async function printed(t: TestApp): Promise<unknown[]> {
  await t.tap('Print');
  // The layout is read before the next taps, because backButton leaves the print screen and
  // another panel is active then.
  const { LayoutDocID } = t.app.core.activePanel!.config as PrintRequest;
  await tapAll(t, 'print', 'backButton');
  // The newest row of the log is the one that this printing has just written.
  const [log] = await t.rows('SELECT HHActionID FROM bfruHHUserLog ORDER BY Id DESC LIMIT 1');
  return [LayoutDocID, log!.HHActionID];
}

/** Customers with whom such work was done today. */
const stamped = (t: TestApp, stamp: string) =>
  t.rows(`SELECT CustomerID FROM bfrdCustomer WHERE ${stamp} >= '20260302'`);

// A row gives the feature code, the header table, its columns for customer and visit, the
// customer's date stamp and the text in the list. The columns differ because the visit number has
// another name in each table.
test.each([
  [
    'D',
    'bfruDistributionHeader',
    'CustomerID, VisitNo',
    '_LastDistributionDate',
    /1 item Shop check DST00001/,
  ],
  [
    'CO',
    'bfruOrderHeader',
    'CustomerID, HHLogVisitNo',
    '_LastOrderDate',
    /80\.06 SAR Customer stock request CSR00001/,
  ],
])(
  'what was done in a shop is corrected and cancelled from outside, and stays with its visit: %s',
  async (kind, table, columns, stamp, shown) => {
    const t = await startTestApp({ user: 'sami' });
    await t.visitCustomer();
    await find(t, '6', kind);
    // A function, since the same columns are read again after the correction.
    const madeIn = () => t.rows(`SELECT ${columns} FROM ${table}`);
    const [made] = await madeIn();
    const { CustomerID } = made!;
    // The visit ends here, so the correction below can't take customer and visit number from an
    // open one.
    await t.run(() => t.app.customer.exitCustomer());
    await t.open('merch-viewmerch');
    expect(t.shown()).toMatch(shown);
    await t.run(() => t.app.core.activePanel!.geTitlebarSearchData!('siteen'));
    expect(t.shown()).toMatch(shown);
    await t.tap('Edit');
    await t.tap('item', WATER);
    await tapAll(t, '4', 'ok', 'Next', 'Next', 'yes');
    // Comparing with the whole result also proves that the correction leaves one header row and
    // adds no second.
    expect(await madeIn()).toEqual([made]);
    expect(await stamped(t, stamp)).toEqual([{ CustomerID }]);

    await tapAll(t, 'Delete', 'yes');
    expect(t.shown()).toMatch(/8:00 AM cancelled/);
    // Cancelling takes back today's stamp, so the customer no longer counts as served with such
    // work today.
    expect(await stamped(t, stamp)).toEqual([]);
    expect(await t.rows('SELECT HHLogCustomCharField1 FROM bfruHHUserLog WHERE HHActionID = 345')).toEqual([
      { HHLogCustomCharField1: String(CustomerID) },
    ]);
  },
);

test('what the company has by now is neither corrected nor cancelled', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await find(t, '6');
  await t.open('merch-viewmerch');
  // Delete asks first, and the upload runs while the question is open. The refusal must therefore
  // come at 'yes', from the state at that moment.
  await t.tap('Delete');
  await t.run(() => t.app.sync.fullUpload());
  await t.tap('yes');
  expect(t.message()).toBe('VoucherNotCancable');
  await t.tap('ok');
  // The voucher is still listed, being of today, but Edit is refused at once and with another
  // message than Delete.
  await t.tap('Edit');
  expect(t.message()).toBe('VoucherIsUploaded');
});

test('it is listed until the company has it and the day is over; on a day off it is printed, and nothing else', async () => {
  // The tests play on Monday 2 March 2026, so moving the clock 24 hours on reaches the Tuesday
  // that is set as a day off here.
  const t = await startTestApp({ user: 'sami', settings: { WeekEnd1: 'Tuesday', CanWorkInWeekEnds: 0 } });
  await t.visitCustomer();
  await t.open('sales-invoice', { featureCode: 'CO' });
  await t.enter(WATER, 3);
  await tapAll(t, 'Next', 'Next', 'yes');
  t.setClock(new Date(Date.now() + 24 * 60 * 60_000));
  await t.open('merch-viewmerch');
  expect(t.shown()).toMatch(/Yesterday Customer stock request 3\.45 SAR CSR00001 · 8:00 AM not sent yet/);
  // These are the `workingDayKeys` of the controller. Print is not among them, which is why it
  // works below.
  for (const key of ['View', 'Edit', 'Delete']) {
    await t.tap(key);
    expect(t.message()).toBe('NoPrivilegeToAccess');
    await t.tap('ok');
  }
  expect(await printed(t)).toEqual([10, 19]);
  // After the upload neither reason to list the voucher is left: it is of yesterday, and the
  // company has it.
  await t.run(() => t.app.sync.fullUpload());
  await t.run(() => t.app.core.removePanel());
  await t.open('merch-viewmerch');
  expect(t.message()).toBe('NoVouchers');
});

/** Water that goes back to the vendor from two shops. */
async function listForVendor(t: TestApp, customers: readonly number[]): Promise<void> {
  const madeBy = { YearID: 2026, HHUserID: 1, VanID: 1, RouteID: 1, TodayRouteID: 1 };
  // The position gives the number, so the first customer gets RTV1 and the second RTV2. The test
  // below counts on that order.
  const rows = customers.map((CustomerID, index) => {
    // Header, line and reason row carry the same type and number, which ties them together as one
    // voucher.
    const name = { ReturnToVendorType: 94, ReturnToVendorNumber: `RTV${index + 1}` };
    return {
      header: {
        ...name,
        ...madeBy,
        ReturnToVendorSerial: index + 1,
        HHLogJourneyNo: 1,
        HHLogVisitNo: 1,
        CustomerID,
        ReturnToVendorStatusID: 'A',
        ReturnToVendorDate: '20260302075900000',
        ReturnToVendorFiscDate: '20260302000000000',
        ReturnToVendorRefNumber: 'B-77',
      },
      line: {
        ...name,
        YearID: 2026,
        ItemID: 1012,
        ItemStatusID: 2,
        ItemStatuReasonID: 0,
        ReturnToVendorItemQty: 12,
        ReturnToVendorItemPrice: 2,
        ReturnToVendorTotalValue: 24,
      },
    };
  });
  // The line has 12 pieces at 2, hence 24.00 SAR. The reason row repeats the keys of the line and
  // puts 5 pieces under 31 January, which the viewer shows as "31/01/2026: 5 pc".
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruReturnToVendorHeader: rows.map(({ header }) => header),
      bfruReturnToVendorDetail: rows.map(({ line }) => line),
      bfruReturnToVendorStatusReasonDetail: rows.map(({ line }) => ({
        ReturnToVendorType: line.ReturnToVendorType,
        ReturnToVendorNumber: line.ReturnToVendorNumber,
        YearID: line.YearID,
        ItemID: line.ItemID,
        ItemStatusID: line.ItemStatusID,
        ItemStatuReasonID: line.ItemStatuReasonID,
        ItemStatusReasonDateModeID: 1,
        ItemStatuReasonProductionDate: '20260131000000000',
        ItemStatuReasonExpireDate: '20260131000000000',
        ReturnToVendorItemQty: 5,
      })),
    }),
  );
}

test('what goes back to the vendor is found by its shop, opened, printed and sent at once', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  // The customer's number comes from the setting of the open visit, so this has to run before
  // `exitCustomer`.
  await listForVendor(t, [t.app.core.getIntSetting('VisitCustomerID', 0), OLAYA_STAR]);
  await t.open('merch-viewmerch');
  // In a visit a voucher is known by its kind; after the visit, below, by the name of its shop.
  expect(t.shown()).toMatch(
    /^Saved checks Siteen Street Grocery Today Return to vendor 24\.00 SAR RTV1 · 7:59 AM not sent yet Cancel/,
  );
  await t.run(() => t.app.core.removePanel());
  await t.run(() => t.app.customer.exitCustomer());

  await t.open('merch-viewmerch');
  expect(t.shown()).toMatch(/Siteen Street Grocery 24\.00 SAR .*Olaya Star Supermarket 24\.00 SAR/);
  await t.tap('Customer');
  await t.pick('Olaya Star Supermarket');
  await t.tap('ok');
  expect(t.shown()).not.toContain('Siteen Street Grocery');
  await t.run(() => t.app.core.removePanel());
  // A CustomerID in the config narrows the list to that shop without the filter.
  await t.open('merch-viewmerch', { CustomerID: OLAYA_STAR });
  expect(t.shown()).toContain('Olaya Star Supermarket 24.00 SAR');
  expect(t.shown()).not.toContain('Siteen Street Grocery');
  expect(await printed(t)).toEqual([51, 205]);
  await t.tap('View');
  expect(t.shown()).toMatch(
    /Return to vendor RTV2 Olaya Star Supermarket .*Reference B-77 .*1 pk Damaged 31\/01\/2026: 5 pc .*24\.00 SAR/,
  );
  await t.tap('Send');
  expect(t.app.core.messages.told?.text).toBe('Your work is sent');
  // Both headers are sent although only RTV2 is open. Afterwards the key is gone, so tapping it
  // throws.
  expect(await t.company.uploaded('bfruReturnToVendorHeader')).toHaveLength(2);
  await expect(t.tap('Send')).rejects.toThrow('no "Send"');
});
