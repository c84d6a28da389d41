/*
 * Drives the list of open invoices through the screen, for a salesman and for a supervisor, and
 * compares what is shown with the rows of its controller. A salesman's list is read from the
 * device's own data and depends on his journey, his shop and the collection settings. A
 * supervisor's list comes from the plan the company told last, so her tests switch the network off
 * and on to tell stored figures from fresh ones. The totals rest on the test data, in which 45
 * invoices are open.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp, type TestAppOptions } from '../../../tests/app.ts';
import type { CollectionController } from '../collection/CollectionController.ts';
import type { OutstandingInvoiceController } from './OutstandingInvoiceController.ts';

const CODE = 'sales-outstandinginvoice';
const PLAN = 'AllowCreditCollectionThroughCollectionPlan';

/**
 * The journey starts before the list is opened, so taps are judged by the rules for being on the
 * way.
 */
async function onTheRoad(settings: TestAppOptions['settings'] = {}): Promise<TestApp> {
  const t = await startTestApp({ user: 'sami', settings });
  await t.startJourney();
  await t.open(CODE);
  return t;
}

const listOf = (t: TestApp) => t.app.core.getViewController(CODE) as OutstandingInvoiceController;
/**
 * Reads the store in view, so the chosen filter and search have already been applied.
 */
const numbers = (t: TestApp) => listOf(t).store.rows.map(({ InvoiceNumber }) => InvoiceNumber);

test('what is due, what soon will be, and whose shops lie on the way: each with its sum, in any order', async () => {
  const t = await onTheRoad();
  expect(t.shown()).toMatch(/All 45 Due 5 Due soon 20 In process 0 .* 45 invoices 67,717.50 SAR/);
  await t.tap('DueInvoices');
  expect([numbers(t).length, t.shown()]).toEqual([5, expect.stringContaining('5 invoices 4,202.50 SAR')]);

  // The due filter stays on, so both choices work together: the rows are the due invoices of the
  // route, while the count beside "All" covers the whole route.
  await t.tap('Planned');
  // SQLite gives 1 or 0 for a comparison, so the sum counts the due rows. The dates are texts of
  // equal length, which compare in order of time.
  const onRoute = `SELECT COUNT(*) AS n, SUM(InvoiceDueDate <= '20260302080000000') AS due FROM bfrdInvoiceAging
    JOIN bfrdCustomer USING (CustomerID) WHERE InTodayRoute = 1`;
  const [planned] = await t.rows<{ n: number; due: number }>(onRoute);
  // With nothing due on the route, the comparison below would hold for an empty list as well.
  expect(planned!.due).toBeGreaterThan(0);
  expect([numbers(t).length, t.shown()]).toEqual([
    planned!.due,
    expect.stringContaining(`All ${planned!.n} Due ${planned!.due}`),
  ]);

  await t.tap('All');
  await t.tap('TotalInvoices');
  // The customer is part of the text because invoices can share a due date; the reversed sort then
  // expects the higher customer first among them.
  const dates = () =>
    listOf(t).store.rows.map(({ CustomerID, InvoiceDueDate }) => `${InvoiceDueDate} ${CustomerID}`);
  await t.tap('orderBy');
  await t.pick('Last due');
  expect(dates()).toEqual(dates().toSorted().reverse());
  await t.tap('titlebarSearch');
  await t.type('searchField', 'hilal crd0331');
  // The exact number leads and a similar one follows, although the list was just ordered by date.
  expect(numbers(t).slice(0, 2)).toEqual(['CRD0331', 'CRD0332']);
});

test('a tapped invoice is collected, and gone from the list; meanwhile the menu does not lead back to it', async () => {
  const t = await onTheRoad({ CashDefaultPayment: 1 });
  await t.tap('collectionScreen', 'CRD001');
  const collection = t.app.core.activePanel as CollectionController;
  expect([collection.type, collection.collection.entered.ticked]).toEqual([
    'collection',
    [expect.stringContaining('CRD001')],
  ]);

  const entry = t.app.menu.menuStore.find(({ MenuCode, MenuLevel }) => MenuCode === CODE && MenuLevel === 2)!;
  // Going back by the menu would leave a collection half entered, so it is refused and the
  // collection stays on top.
  await t.run(() => t.app.menu.SwitchMenu(entry));
  expect([t.message(), t.app.core.activePanel]).toEqual(['NotAllowOpenOutstandingScreen', collection]);
  await t.tap('ok');

  for (const key of ['Next', 'Confirm', 'yes']) await t.tap(key);
  // The same controller comes back to the front and reads its list again, which is why the paid
  // invoice is gone: 45 less 1.
  expect(t.app.core.activePanel).toBe(listOf(t));
  expect([numbers(t).length, numbers(t)]).toEqual([44, expect.not.arrayContaining(['CRD001'])]);
});

const [OPENS, NOTHING, REFUSED] = ['collection', 'outstandinginvoice', `Not${PLAN}`];

// Without a rule for the customer the company's value holds for him. Value 5 opens on the road but
// not at the office. Company 1 with customer 0 gets past the first check through the company's
// value and is then refused by the customer's own, so a message appears. Company 0 with customer 4
// opens on the road by the customer's rule alone. Session mode 2 stops the tap before any message.
test.each([
  { company: 0, office: NOTHING, road: NOTHING },
  { company: 1, office: OPENS, road: OPENS },
  { company: 5, office: NOTHING, road: OPENS },
  { company: 1, customer: 0, office: REFUSED, road: REFUSED },
  { company: 0, customer: 4, office: NOTHING, road: OPENS },
  { company: 1, session: 2, office: NOTHING, road: NOTHING },
])(
  'who may be asked for money outside of his shop: %o',
  async ({ company, customer, office, road, session = 1 }) => {
    const t = await startTestApp({
      user: 'sami',
      settings: { [PLAN]: company, CustomerSessionMode: session },
    });
    if (customer !== undefined) {
      await t.rows(
        "INSERT INTO bfrdCustomerSetting (SettingCode, CustomerID, Value, ValueType) VALUES (?, 101, ?, 'int')",
        ...[PLAN, String(customer)],
      );
      // The app is already running, so the new rule counts once the master data has been read
      // again.
      await t.run(() => t.app.sync.readMasterData());
    }
    await t.open(CODE);
    const invoice = listOf(t).itemStore.find(({ CustomerID }) => CustomerID === 101)!;
    for (const [level, expected] of [
      [1, office],
      [2, road],
    ] as const) {
      await t.app.menu.setMenu(level);
      await t.run(() => listOf(t).onItemListItemTap({ key: 'collectionScreen', record: invoice }));
      // A message wins over the panel; without either, the list itself is still on top, which is
      // what `NOTHING` stands for.
      expect(t.message() ?? t.app.core.activePanel!.type).toBe(expected);
      if (t.message()) await t.tap('ok');
      // Closes the collection so that the next level starts from the list again.
      if (expected === OPENS) await t.run(() => t.app.core.removePanel());
    }
  },
);

test('in a shop the list is about its customer; what he paid by cheque is in process', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.startJourney();
  const [debtor] = await t.rows<{ CustomerID: number; name: string }>(
    'SELECT CustomerID, CustomerDescLan1 AS name FROM bfrdCustomer WHERE InTodayRoute = 1 AND CustomerBalance > 0',
  );
  await t.visitCustomer(debtor!.name);
  const { CustomerID } = debtor!;
  const receipt = { ReceiptType: 2, ReceiptNumber: 'REC1' };
  // The 300 paid on a receipt with status P is what shows as in process, not as open.
  const paid = { InvoiceType: 5, InvoiceNumber: 'CRD9', InvoiceTotalPaidVal: 300 };
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruReceiptHeader: [{ ...receipt, CustomerID, ReceiptStatusID: 'P', ReceiptDate: '20260302080000000' }],
      bfruReceiptInvoice: [{ ...receipt, ...paid }],
    }),
  );
  await t.open(CODE);
  expect(new Set(listOf(t).itemStore.rows.map((invoice) => invoice.CustomerID))).toEqual(
    new Set([CustomerID]),
  );
  expect(t.shown()).not.toContain("Today's route");
  await t.tap('InProcess');
  expect(t.shown()).toMatch(/CRD9 300.00 SAR .*1 invoice 300.00 SAR/);

  // The survey is checked when the list opens, so it has to be closed and opened again.
  await t.rows("UPDATE bfrdMSGroup SET MSGroupFeatureCode = 'PA'");
  await t.tap('backButton');
  await t.open(CODE);
  expect(t.message()).toBe('MustFillCustomerPreActivitySurvey');
});

test("a supervisor sees her team's invoices as they were told last, each once, and by salesman", async () => {
  const t = await startTestApp({ user: 'huda' });
  // Her home has asked already.
  await t.app.data.objects.delete('KpiStore', 'DCP');
  // A plan that was never told is fetched on opening, so the network must be off before that to
  // see the empty state.
  t.isOnline = false;
  await t.open(CODE);
  expect(t.shown()).toContain('No figures yet');
  t.isOnline = true;
  await t.tap('Refresh');
  expect(numbers(t)).toHaveLength(45);
  // The company may name an invoice more than once; the plan keeps the first.
  expect(new Set(numbers(t)).size).toBe(45);

  await t.restart();
  await t.signIn('huda');
  // Offline after a restart, the 45 can only come from what was stored. The failed refresh must
  // leave them standing.
  t.isOnline = false;
  await t.open(CODE);
  await t.tap('Refresh');
  expect(t.message()).toBe('InvalidConnection');
  await t.tap('ok');
  expect(numbers(t)).toHaveLength(45);

  await t.tap('filterCollectionPlan');
  await t.tap('row', 'Sami Haddad');
  await t.tap('row', 'Youssef Amer');
  await t.tap('ApplyFilter');
  const ofOmar = listOf(t).store.rows;
  // `every` holds for an empty list too, so there must be rows first.
  expect(ofOmar.length).toBeGreaterThan(0);
  expect(ofOmar.every(({ CustomerID }) => CustomerID % 7 === 0)).toBe(true);
  await t.tap('filterCollectionPlan');
  expect(t.shown()).toContain('2 of 4 chosen');
});

test('in a shop a supervisor sees what its customer owes, and all others where she wants to', async () => {
  const t = await startTestApp({ user: 'huda' });
  await t.visitCustomer('Old Palace Grocery');
  await t.tap('ShowOutstandingInvoices');
  expect(numbers(t)).toHaveLength(2);
  await t.tap('Refresh');
  // A refresh goes back to the usual filter, which in a shop is its customer and not the whole
  // team.
  expect(numbers(t)).toHaveLength(2);
  await t.tap('filterCollectionPlan');
  await t.tap('FilterList_1');
  await t.tap('SelectAll');
  await t.tap('ApplyFilter');
  expect(numbers(t)).toHaveLength(45);
});
