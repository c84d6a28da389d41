/*
 * Checks the figures and the rows of the visits paper. The first test feeds counts straight into
 * `coverageFigures`. The second writes vouchers and visits into the database of a started app,
 * gets the paper through `paperOf`, and then runs the paper's callback to find what it logs.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../tests/app.ts';
import { coverageFigures } from './coverage.ts';
import { paperOf } from './testPaper.ts';

const none = { planned: 0, inRoute: 0, outRoute: 0, soldInRoute: 0, soldOutRoute: 0 };

// A day without visits gives shares of 0 instead of a division by zero. In the second case 2 of 3
// are cut to 0.66, and the visit outside the route raises Achieved to 3 but leaves Remaining at 3
// - 2 = 1.
test.each([
  {
    visits: none,
    says: { Coverage: 0, ProductivityPer: 0, InRouteProPer: 0, OutRouteProPer: 0, Remaining: 0 },
  },
  {
    visits: { planned: 3, inRoute: 2, outRoute: 1, soldInRoute: 1, soldOutRoute: 1 },
    says: {
      TargetVisit: 3,
      InRoute: 2,
      OutRoute: 1,
      Achieved: 3,
      Productive: 2,
      Remaining: 1,
      Coverage: 0.66,
      ProductivityPer: 0.66,
      InRouteProPer: 0.5,
      OutRouteProPer: 1,
    },
  },
])('the paper says of $visits: $says', ({ says, visits }) => {
  expect(coverageFigures(visits)).toMatchObject(says);
});

test('each customer of the day counts once, with the vouchers that were made', async () => {
  const t = await startTestApp({ user: 'sami' });
  const [shop, other] = await t.rows<{ CustomerID: number; name: string }>(
    'SELECT CustomerID, CustomerDescLan1 AS name FROM bfrdCustomer ORDER BY InTodayRoute DESC, CustomerSequence',
  );
  // Vouchers are picked by the start of their fiscal date, so this has to be the day that the
  // app's clock gives.
  const day = { InvoiceDate: '20260302080000000', InvoiceFiscDate: '20260302000000000' };
  const invoice = { ...day, InvoiceType: 4, CustomerID: shop!.CustomerID, InvoiceTotalVal: 80 };
  await t.app.data.transaction(async (tx) => {
    // A2 differs from A1 only in its number and its status: 'C' keeps it off the paper, which
    // leaves one row of 80.
    await tx.insertData({
      bfruInvoiceHeader: [
        { ...invoice, InvoiceNumber: 'A1', InvoiceStatusID: 'A' },
        { ...invoice, InvoiceNumber: 'A2', InvoiceStatusID: 'C' },
      ],
    });
    // Both customers were visited but only the first has a voucher, hence Achieved 2 and
    // Productive 1.
    for (const { CustomerID } of [shop!, other!])
      await tx.executeSql('UPDATE bfrdCustomer SET IsVisited = 1, _LastVisitDate = ? WHERE CustomerID = ?', [
        day.InvoiceDate,
        CustomerID,
      ]);
  });
  const paper = await paperOf(t, () => t.app.printing.printCoverage());
  expect(paper!.printData).toMatchObject({
    CoverageSummaryHeader: [
      {
        OwnerName: 'Sami Haddad',
        SupervisorName: 'Huda Nasser',
        TargetVisit: 14,
        Achieved: 2,
        Productive: 1,
      },
    ],
    CoverageSummaryDetail: [{ CustomerName: shop!.name, VoucherType: 'Cash invoice', VoucherValue: 80 }],
  });
  await t.app.data.transaction((tx) => paper!.callback!(tx, true) as Promise<unknown>);
  expect(await t.rows('SELECT HHActionID FROM bfruHHUserLog WHERE HHActionID = 37')).toHaveLength(1);
});
