/*
 * Runs the opening of vouchers through the whole app with a signed-in salesman at a customer. Each
 * test goes through `visit`, which takes company settings and SQL that alters the customer's data,
 * then opens a voucher by its feature code and looks at the message shown and at the voucher
 * behind the screen. Where the opening waits for an approval or a choice, the test holds the
 * promise of `open`, answers, and awaits it afterwards.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { InvoiceController } from './InvoiceController.ts';

type Settings = Record<string, string | number>;

/**
 * The statements run after the visit, because they need the id of the visited customer, and before
 * `initTolka` in the same transaction, so that it starts from the changed rows.
 */
async function visit(settings: Settings, ...statements: string[]) {
  const t = await startTestApp({ user: 'sami', settings });
  await t.visitCustomer();
  const customer = t.app.core.getIntSetting('VisitCustomerID', 0);
  await t.app.data.transaction(async (tx) => {
    // The customer's id is bound to each statement, so each has to use `?1`, even one that is not
    // about a customer.
    for (const statement of statements) await tx.executeSql(statement, [customer]);
    await t.app.tolka.initTolka(tx);
  });
  const open = (featureCode = 'I') => t.open('sales-invoice', { featureCode });
  // Looked up anew at each call, since a restart or a refused opening changes the answer:
  // undefined means that no such screen is there.
  const voucher = () =>
    (t.app.core.getViewController('sales-invoice') as InvoiceController | undefined)?.voucher;
  return { t, open, voucher };
}

/**
 * 100 is billed and nothing paid, with a due date long past.
 */
const overdue = `INSERT INTO bfrdInvoiceAging (CustomerID, InvoiceType, InvoiceNumber, InvoiceDate, InvoiceDueDate,
  InvoiceTotalVal, InvoicePaidVal, NewPaymentVal, PaymentStatusID)
  VALUES (?1, 5, 'OLD1', '20200101000000000', '20200201000000000', 100, 0, 0, 'N')`;
const noAddress = 'DELETE FROM bfrdCustomerShippingAddress WHERE CustomerID = ?1';
/**
 * Mode 3 is the one that the check for Jordan compares with. `WHERE ?1` holds for an id other than
 * 0, so the row goes in once a customer is visited.
 */
const jordan = `INSERT INTO bfrdZatcaSetting (ZatcaStartDate, ZatcaIntegrationModeID)
  SELECT '20200101000000000', 3 WHERE ?1`;

const elsewhere = 'UPDATE bfrdCustomer SET InTodayRoute = 0 WHERE CustomerID = ?1';

// Each row gives a title, feature code, settings, statements and the expected message, where
// undefined means that the voucher opens. Several rows keep the data and change just the setting
// or the code: without an address, an invoice is refused under 3 but opens under 4 and 5, and an
// order opens under 3.
test.each<[string, string, Settings, string[], string | undefined]>([
  ['nothing is asked for', 'I', {}, [overdue, noAddress], undefined],
  ['he owes', 'I', { CustomerOverDueInvoicesMode: 2 }, [overdue], 'OwnerExceedOverDueInvoiceDateMessage'],
  [
    'no address for a van invoice',
    'I',
    { mustFillShippingAddressInInvoice: 3 },
    [noAddress],
    'NoDefinedShippingAddress',
  ],
  ['only chosen where there is one', 'I', { mustFillShippingAddressInInvoice: 4 }, [noAddress], undefined],
  ['for invoices from the warehouse', 'I', { mustFillShippingAddressInInvoice: 5 }, [noAddress], undefined],
  ['orders need none', 'O', { mustFillShippingAddressInInvoice: 3 }, [noAddress], undefined],
  ['Jordan wants the invoice of a return', 'R', {}, [jordan], 'NotAllowForJordanFotara'],
  [
    'there is nothing to give away',
    'GT',
    {},
    ['DELETE FROM bfrdItem WHERE ItemKindID = 8 AND ?1 > 0'],
    'NoLoadedItems',
  ],
  ['and takes invoices', 'I', {}, [jordan], undefined],
  [
    'the customer is out of use',
    'I',
    {},
    ['DELETE FROM bfrdCustomer WHERE CustomerID = ?1'],
    'CustomerIsInactive',
  ],
  ['nobody was sent to his shop', 'D', {}, [elsewhere], 'NoPrivilegeOutOfRoute'],
  ['who may be looked at', 'D', { OnlyCollectionForOutRoute: 0 }, [elsewhere], undefined],
  ['nobody works on that day', 'D', { CanWorkInWeekEnds: 0, WeekEnd1: 'Monday' }, [], 'NoPrivilegeToAccess'],
])('a voucher does not open when the company says so: %s', async (_, code, settings, statements, message) => {
  const { t, open, voucher } = await visit(settings, ...statements);
  await open(code);
  // Message and screen are compared together: a refusal must leave no voucher, and an opened
  // voucher must come without a message. For 'he owes' the pair is the overdue message and true.
  expect([t.message(), voucher() === undefined]).toEqual([message, message !== undefined]);
});

test('who owes may buy with an approval, which is asked once, also when the app was killed', async () => {
  const { t, open, voucher } = await visit({ CustomerOverDueInvoicesMode: 3 }, overdue);
  // Not awaited yet: the opening waits for the approval that the next line gives, so awaiting it
  // here would block the test.
  const opened = open();
  await t.approve('LISTCUSTOVERDUE');
  await opened;
  // One filled line gives the voucher something to bring back after the restart.
  await t.run(() => voucher()!.enter([...voucher()!.lines][0]!, 'Invoice', { ItemQty: 1 }));
  await t.restart();
  await t.signIn('sami');
  // No second approval is given after the restart, so a repeated question would show up here as a
  // message or a missing voucher.
  expect([t.message(), voucher()!.filled.length]).toEqual([undefined, 1]);
});

test.each([
  ['I', 'RestrictionsSales', 'ALLOWSALES'],
  ['R', 'RestrictionsReturns', 'ALLOWRETURN'],
  ['O', 'RestrictionOrderTaking', 'ALLOWORDER'],
  ['D', 'RestrictionDistribution', 'ALLOWDIST'],
])(
  'whom the company has blocked is served with an approval only: %s by %s',
  async (code, column, operation) => {
    // The column is written into the text of the statement, as SQL parameters can stand for values
    // but not for column names.
    const { t, open, voucher } = await visit(
      {},
      `UPDATE bfrdCustomer SET ${column} = 1 WHERE CustomerID = ?1`,
    );
    const opened = open(code);
    await t.approve(operation);
    await opened;
    expect(voucher()).toBeDefined();
  },
);

test('some companies have shops looked at with an approval only', async () => {
  // No statement blocks this customer, so the approval comes from the setting alone.
  const { t, open, voucher } = await visit({ ActivateDistribution: 0 });
  const opened = open('D');
  await t.approve('ALLOWDIST');
  await opened;
  expect(voucher()).toBeDefined();
});

test('a voucher begins as the customer buys, and comes back to that when all is cleared', async () => {
  const onCredit = 'UPDATE bfrdCustomer SET PaymentMethodID = 3 WHERE CustomerID = ?1';
  // Addresses whose id ends in 0 stay: 20 is kept, as 20 % 10 is 0, while 21 is deleted.
  const one = 'DELETE FROM bfrdCustomerShippingAddress WHERE CustomerID = ?1 AND ShippingAddressID % 10 > 0';
  const { open, voucher } = await visit({ mustFillShippingAddressInInvoice: 4 }, onCredit, one);
  await open();
  const { header } = voucher()!;
  expect(header).toMatchObject({ invoiceType: 'creditInvoice', ShippingAddressID: expect.any(Number) });
  // The matcher above accepts any number, 0 included, so a real address is checked separately.
  expect(header.ShippingAddressID).toBeGreaterThan(0);
  voucher()!.change({ ShippingAddressID: 5, invoiceType: 'cashInvoice', Notes: 'x' });
  voucher()!.clear();
  // Clearing brings back the address and the notes from the start, but the sale type stays as the
  // salesman last set it: cash, not the credit it began with.
  expect(voucher()!.header).toEqual({ ...header, invoiceType: 'cashInvoice' });
});

// Two gifts leave 125 points when given for nothing and 105 when paid with points, so the second
// choice costs 20 points, 10 for each piece.
test.each([
  ['1', 'Nothing: it is a gift', 'Palm points 125 points'],
  ['2', 'Loyalty points', 'Palm points 105 points'],
])('the salesman may choose what a customer gives for gifts: %s %s', async (key, choice, left) => {
  const { t, open, voucher } = await visit({ GiftIssueScreenMode: 3 });
  const opened = open('GT');
  await t.tap(key, choice);
  await opened;
  const [gift] = voucher()!.lines;
  await t.run(() => voucher()!.enter(gift!, 'Invoice', { ItemQty: 2 }));
  for (const next of ['Next', 'Next', 'yes']) await t.tap(next);
  // The total in money is 0 for both choices; the difference shows in the points alone.
  expect(await t.rows('SELECT InvoiceTotalVal FROM bfruInvoiceHeader')).toEqual([{ InvoiceTotalVal: 0 }]);
  expect(t.shown()).toContain(left);
});
