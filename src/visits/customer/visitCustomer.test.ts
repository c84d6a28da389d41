/*
 * Opens visits in a test app and checks what was asked, in which order, and what was written. Most
 * tests seed settings and table rows through `startVisits`, put replies into `answers` under the
 * name of the event or message, call `visit`, and then read `steps` and the tables. The session
 * tests also replace the connection and the service's replies, and the last one goes through a
 * whole app, from one visit to the next. They share a fixed clock, on which the expected dates,
 * the month's count of visits and the due invoices depend.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { settings } from '../../core/product/testRules.ts';
import type { Outcome } from '../../data/outcomes.ts';
import { MemoryDisk } from '../../platform/storage/memoryStorage.ts';
import { testApproval } from '../../ui/access-card/testApproval.ts';
import { CUSTOMER, startVisits, testCustomer } from './testVisits.ts';

/**
 * Months count from 0, so this is 2 March 2026, 9:30 local time. The 2nd lies close enough to
 * February for the tests to cross the border of the month.
 */
const now = new Date(2026, 2, 2, 9, 30);
// Date alone is faked. Timers stay real, so code that waits for one still goes on without the test
// moving the clock.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now }));
afterEach(() => void vi.useRealTimers());

/**
 * The three settings that together mark an open visit: the customer, the number of the visit's log
 * row and the level of the menu. They come back as texts, or undefined where no visit was ever
 * opened.
 */
const openVisit = (app: Awaited<ReturnType<typeof startVisits>>['app']) =>
  ['VisitCustomerID', 'LogVisitID', 'menuLevel'].map((key) => app.core.getSetting(key));

describe('a visit', () => {
  test('opens with its row, its counter and its level, and survives a killed app', async () => {
    // The disk is made here and not by the app, so that a second app can start from what the first
    // one left behind.
    const disk = new MemoryDisk();
    const t = await startVisits({}, {}, disk);
    expect(await t.visit()).toBe(true);
    // The order matters: the three synchronisation events come before the checks and the
    // transaction, and the menu changes after the transaction has succeeded.
    expect(t.steps).toEqual(['CUSTOMERVISIT', 'FSCREAGONCUSTVIS', 'EXCHGRATCUSTVIS', 'level 3']);
    expect(openVisit(t.app)).toEqual(['7', '50', '3']);
    // The row carries the same number, 50, as the setting `LogVisitID`, which ties later work to
    // this visit.
    expect(await t.rows('bfruHHUserLog', 'HHActionID', 'HHLogCustomCharField1', 'HHLogVisitID')).toEqual([
      [13, '7', 50],
    ]);
    expect(await t.rows('bfrdDashboard', 'DashboardKey', 'DashboardValue')).toEqual([
      ['InRouteVisitedCustomersPerDay', '1'],
    ]);
    // The date is the fixed clock written as year to milliseconds: 2026 03 02, 09 30 00, 000.
    expect(await t.rows('bfrdCustomer', 'IsVisited', '_LastVisitDate')).toEqual([[1, '20260302093000000']]);

    // No rows or settings are handed over except the disk, so the open visit can come from nowhere
    // else.
    const restarted = await startVisits({}, {}, disk);
    expect(openVisit(restarted.app)).toEqual(['7', '50', '3']);
  });

  test('of a new customer needs nothing from the company', async () => {
    const t = await startVisits();
    // `IsConfirmed` 0 makes `syncBeforeVisit` return before it asks for any event, so the level is
    // the sole step. `InTodayRoute` 0 moves the count to the counter for visits outside the route.
    expect(await t.visit({ IsConfirmed: 0, InTodayRoute: 0 })).toBe(true);
    expect(t.steps).toEqual(['level 3']);
    expect(await t.rows('bfrdDashboard', 'DashboardKey')).toEqual([['OutRouteVisitedCustomersPerDay']]);
  });

  test('leaves no trace when its row cannot be numbered', async () => {
    // Without a row in `bfrdOwnerVou` the log row gets no number. It is written first in the
    // transaction of `openVisit`, and a refusal there returns before the customer is marked, the
    // visit counted or the menu level set.
    const t = await startVisits({}, { bfrdOwnerVou: [] });
    expect(await t.visit()).toBeUndefined();
    expect(openVisit(t.app)).toEqual([undefined, undefined, undefined]);
    expect(await t.rows('bfrdCustomer', 'IsVisited')).toEqual([[0]]);
    expect(t.app.core.messages.mask).toBeUndefined();
  });

  test('is opened once when a scan and a tap meet', async () => {
    const t = await startVisits();
    // Both calls can pass the first check before either has written anything. `openVisit`
    // therefore asks `noOpenVisit` again inside its transaction, and the later call gets nothing.
    expect(await Promise.all([t.visit(), t.visit({ isBarcode: true })])).toEqual([true, undefined]);
    expect(await t.rows('bfruHHUserLog', 'HHActionID')).toEqual([[13]]);
  });
});

describe('before a visit', () => {
  // The two points differ in latitude alone, by 0.0999 of a degree or about 11 kilometres, so one
  // margin of 50 admits `near` and turns `far` away.
  const far = { latitude: 24.8, longitude: 46.7, LivePosition: false };
  const near = { latitude: 24.7001, longitude: 46.7, LivePosition: false };
  // Customer 1 has been visited, so customer 2 is next. The customer under test stands fourth, two
  // places further on: a tolerance of 1 refuses him and one of 2 lets him through.
  const route = [
    testCustomer({ CustomerID: 1, CustomerSequence: 1, IsVisited: 1 }),
    testCustomer({ CustomerID: 2, CustomerSequence: 2 }),
    testCustomer({ CustomerID: 3, CustomerSequence: 3 }),
    testCustomer({ CustomerSequence: 4 }),
  ];
  // The log keeps the customer's number as text, hence '7' and not 7.
  const visited = (HHLogDate: string) => ({ HHActionID: 13, HHLogCustomCharField1: '7', HHLogDate });
  // One visit in February and one in March. A limit of 1 is reached by the March visit alone; a
  // limit of 2 leaves room, which it would not if February counted too.
  const logged = [visited('20260228120000000'), visited('20260301120000000')];

  // The columns are the settings, the seeded rows, the device's last position and the last step
  // expected. 'level 3' means that the visit opened; a code such as 'BRKVISITSEQ' means that it
  // stopped at a request for approval, a name such as 'tooFarFromCustomer' that it stopped at a
  // message. Beside the route the gap is -1, which passes even a tolerance of 0. GPS mode 2
  // refuses outright, while mode 3 lets a supervisor decide.
  test.each([
    ['out of order', { CustomerSequenceTolerance: 1 }, { bfrdCustomer: route }, undefined, 'BRKVISITSEQ'],
    ['within the tolerance', { CustomerSequenceTolerance: 2 }, { bfrdCustomer: route }, undefined, 'level 3'],
    [
      'beside the route',
      { CustomerSequenceTolerance: 0 },
      { bfrdCustomer: route.slice(0, 3) },
      undefined,
      'level 3',
    ],
    [
      'a visit too many',
      { MaxNumberOfVisitsPerMonth: 1 },
      { bfruHHUserLog: logged },
      undefined,
      'EXDMAXVISITS',
    ],
    [
      'last month’s do not count',
      { MaxNumberOfVisitsPerMonth: 2 },
      { bfruHHUserLog: logged },
      undefined,
      'level 3',
    ],
    ['elsewhere', { CustomerVisitGpsMode: 2, GpsErrorMargin: 50 }, {}, far, 'tooFarFromCustomer'],
    ['nobody knows where', { CustomerVisitGpsMode: 2, GpsErrorMargin: 50 }, {}, undefined, 'positionUnknown'],
    ['elsewhere, unless approved', { CustomerVisitGpsMode: 3, GpsErrorMargin: 50 }, {}, far, 'BRKGPS'],
    ['at the door', { CustomerVisitGpsMode: 2, GpsErrorMargin: 50 }, {}, near, 'level 3'],
  ])('%s', async (_, rules, rows, position, last) => {
    const t = await startVisits(rules, rows);
    if (position) t.app.device.lastPosition = position;
    // `visitCustomer` answers true or nothing, never false, so the expected value has to be
    // undefined for a refusal.
    expect(await t.visit()).toBe(last === 'level 3' || undefined);
    expect(t.steps.at(-1)).toBe(last);
  });

  test('a supervisor may allow it, and the log says so', async () => {
    const t = await startVisits({ CustomerVisitGpsMode: 3 });
    t.app.device.lastPosition = far;
    // With this reply the request that ended the 'elsewhere, unless approved' case above is
    // granted, and the checks go on.
    t.answers.BRKGPS = testApproval('BRKGPS');
    expect(await t.visit()).toBe(true);
    // The code of the approval reaches the row through `approvals.code`, which `openVisit` uses
    // when the customer brings no `acCode` of his own.
    expect(await t.rows('bfruHHUserLog', 'HHLogACCode')).toEqual([['4711']]);
  });

  test('a demanded synchronisation that fails ends it', async () => {
    const t = await startVisits();
    // Mode 3 ends the visit, while the failure with mode 1 below does not. CUSTOMERVISIT is asked
    // first and fails, yet the next event is still asked; after FSCREAGONCUSTVIS fails,
    // EXCHGRATCUSTVIS no longer is.
    t.answers.FSCREAGONCUSTVIS = { ok: false, message: 'x', mode: 3 };
    t.answers.CUSTOMERVISIT = { ok: false, message: 'x', mode: 1 };
    expect(await t.visit()).toBeUndefined();
    expect(t.steps).toEqual(['CUSTOMERVISIT', 'FSCREAGONCUSTVIS']);
  });
});

describe('at the counter', () => {
  // This owner type sends `visitCustomer` to `visitPosCustomer`, which skips synchronisation,
  // checks and session.
  const cashier = { bfrdOwner: [{ OwnerID: 0, OwnerTypeID: 8 }] };

  test('the customer of the setting is visited', async () => {
    const t = await startVisits({ POSCustomerID: CUSTOMER }, cashier);
    // The number passed in gives way: the customer found through `POSCustomerID` is spread over
    // the one given, so 99 becomes 7.
    expect(await t.visit({ CustomerID: 99 })).toBe(true);
    expect(openVisit(t.app)).toEqual(['7', '50', '3']);
  });

  test('he may be missing until the next synchronisation', async () => {
    // An entry in `bfrdCustomerInactive` keeps `getActiveCustomer` from finding him, although the
    // setting names him.
    const t = await startVisits(
      { POSCustomerID: CUSTOMER },
      { ...cashier, bfrdCustomerInactive: [{ CustomerID: CUSTOMER }] },
    );
    t.answers.posDefinitionError = true;
    // Agreeing to synchronise opens that panel but does not resume the visit, so the answer is
    // still nothing.
    expect(await t.visit()).toBeUndefined();
    expect(t.steps).toEqual(['posDefinitionError', 'core-synchronization']);
  });
});

describe('what the customer owes', () => {
  // Each invoice is partly paid: the total is `rest` + 10 and 10 has been paid, so exactly `rest`
  // is owed. A sum that forgot the payments would come out 10 too high per invoice.
  const invoice = (InvoiceDueDate: string, InvoiceNearDueDate: string | null, rest: number) => ({
    CustomerID: CUSTOMER,
    InvoiceDueDate,
    InvoiceNearDueDate,
    InvoiceTotalVal: rest + 10,
    InvoicePaidVal: 10,
    NewPaymentVal: 0,
  });
  // Due at midnight today, which already counts as overdue at 9:30.
  const due = invoice('20260302000000000', '20260225000000000', 100.5);
  // Its near-due date, 28 February, has passed but its due date, 5 March, has not, so it will soon
  // be due.
  const nearDue = invoice('20260305000000000', '20260228000000000', 40);
  const later = invoice('20260405000000000', '20260331000000000', 20);
  // Both dates are 5 March, so there is no span in which it is near due: it goes from not yet due
  // straight to due.
  const neverNear = invoice('20260305000000000', '20260305000000000', 30);

  // Each row gives the invoices, the credit due, the message and its parameters. Those at 0 and 2
  // are the count and sum of what is nearly due, those at 3 and 4 the same for what is overdue.
  // The credit due takes in overdue invoices alone and is null, not 0, where there are none.
  test.each([
    [[due, nearDue, later], 100.5, 'OutstandingInvoicesNotification', [1, 29, '40.00', 1, '100.50', 'SAR']],
    [[due, neverNear], 100.5, 'OverDueOutstandingInvoicesNotification', [0, 3, '0.00', 1, '100.50', 'SAR']],
    [[nearDue], null, 'NearDueOutstandingInvoicesNotification', [1, 2, '40.00', 0, '0.00', 'SAR']],
    [[later, neverNear], null, undefined, undefined],
  ])('%#', async (bfrdInvoiceAging, creditDue, message, params) => {
    const t = await startVisits(
      { BaseCurrencyID: 1, MoneyRound: 2 },
      { bfrdInvoiceAging, bfrdCurrency: [{ CurrencyID: 1, CurrencySymbol: 'SAR' }] },
    );
    const showMessage = vi.spyOn(t.app.core, 'showMessage');
    // Called directly, because `visitCustomer` starts its notices without waiting for them.
    await t.app.customer.dueAndNearDueDateNotification(testCustomer() as never);
    expect(showMessage.mock.calls).toEqual(message ? [[message, params]] : []);
    const { customer, data } = t.app;
    expect(await data.transaction((tx) => customer.getCustomerCreditDue(tx, CUSTOMER))).toBe(creditDue);
  });
});

// From 20 February to 2 March is about ten days: within the location's own 30, but beyond the
// usual 7 that apply when its period is null. Goods with no date of rotation are due whatever the
// period.
test.each([
  ['never', null, 30, true],
  ['within its own period', '20260220120000000', 30, false],
  ['longer ago than is usual', '20260220120000000', null, true],
])(
  'goods that were turned round %s',
  async (_, LocationLastRotationDate, LocationRotationPeriodInDays, isDue) => {
    const location = { CustomerID: CUSTOMER, LocationLastRotationDate, LocationRotationPeriodInDays };
    const t = await startVisits({ DefLocRotationPeriod: 7 }, { bfrdLocation: [location] });
    const { customer, data } = t.app;
    expect(await data.transaction((tx) => customer.getMustDoItemRotation(tx, CUSTOMER))).toBe(isDue);
  },
);

test('the settings of a customer’s own go before the company’s', async () => {
  // A row of the company's settings with a customer's number added becomes a setting of his own.
  const own = { ...settings({ CustomerVisitGpsMode: 0 })[0], CustomerID: CUSTOMER };
  // No position is set, so the company's mode 2 would stop the visit with 'positionUnknown'. It
  // opens because the customer's own 0 goes first.
  const t = await startVisits({ CustomerVisitGpsMode: 2 }, { bfrdCustomerSetting: [own] });
  expect(await t.visit()).toBe(true);
});

// The online session --------------------------------------------------------------------------------------------------

const TAKEN = 'There is an open session';
/**
 * `requestSession` treats every reason but 'diverted' as a failed try, which leads to
 * InvalidConnectionMessage.
 */
const noConnection = { ok: false, reason: 'noConnection', message: 'InvalidConnection' } as const;

/** What the service answers, try after try; a text, or nothing while it cannot be reached. */
async function visitWith(CustomerSessionMode: number, replies: (string | undefined)[], answers: object) {
  const t = await startVisits({ CustomerSessionMode });
  Object.assign(t.answers, answers);
  const requests: URLSearchParams[] = [];
  t.app.sync.url = 'http://company.example';
  // Looks at the next reply without taking it; `fetch` below takes it. One entry thus serves one
  // whole try, and an empty list means that the company cannot be reached.
  t.app.sync.connect = async () => (replies[0] === undefined ? noConnection : { ok: true }) as Outcome<never>;
  Object.assign(t.app.platform, {
    fetch: async (_: string, { body }: { body: URLSearchParams }) => {
      requests.push(body);
      return new Response(replies.shift());
    },
  });
  return { opened: await t.visit(), requests, steps: t.steps };
}

test('a company that keeps sessions knows of the visit before it opens', async () => {
  const { opened, requests } = await visitWith(2, ['{}'], {});
  expect(opened).toBe(true);
  // A form carries texts, so the numbers arrive as '7' and '2'. With no known position the
  // latitude is null, and it is sent as an empty text.
  expect(Object.fromEntries(requests[0]!)).toMatchObject({
    CustomerID: '7',
    SessionStatusID: 'O',
    CustomerSessionMode: '2',
    OpenSessionLatitude: '',
    dbVersion: 'Tolka',
  });
});

// 'button1' tries again, so the second reply is read; 'button2' goes on without a session. It is
// offered in these modes because `ONLINE_ONLY` names just 4 and 7. 'cancel' and a box closed
// without an answer both end the attempt.
test.each([
  ['taken, then free', 2, [TAKEN, '{}'], { ActiveSessionMessage: { key: 'button1' } }, true],
  ['taken, and left alone', 2, [TAKEN], { ActiveSessionMessage: { key: 'cancel' } }, undefined],
  ['offline, and going on', 3, [], { InvalidConnectionMessage: { key: 'button2' } }, true],
  ['offline, turned away', 3, [], { InvalidConnectionMessage: { key: 'cancel' } }, undefined],
  ['offline, without an answer', 3, [], {}, undefined],
])('%s', async (_, mode, replies, answers, expected) => {
  expect((await visitWith(mode, replies, answers)).opened).toBe(expected);
});

test('a visit that ended without a network does not keep the next one out', async () => {
  // This app is driven through its screens, and its `rows` takes SQL instead of a table and
  // columns.
  const t = await startTestApp({ user: 'sami', settings: { CustomerSessionMode: 2 } });
  await t.visitCustomer();
  t.isOnline = false;
  await t.run(() => t.app.customer.exitCustomer());
  // Leaving may ask several questions. The limit of three lets the test fail instead of running on
  // if a message does not go away.
  for (let taps = 0; taps < 3 && t.message(); taps++) await t.tap('yes');
  // Ended offline, the session leaves a row that waits to be sent.
  expect(await t.rows('SELECT SessionCloseModeID FROM bfruCustomerCloseSession')).toEqual([
    { SessionCloseModeID: 1 },
  ]);
  // Whatever tries to send it meanwhile puts it into a batch.
  await t.run(() => t.app.sync.fullUpload());
  t.isOnline = true;
  // That of a colleague goes out under his name, with his other work.
  await t.rows('UPDATE bfruCustomerCloseSession SET _OwnerID = 999');
  await t.run(() => t.app.sales.sendWaitingClosings());
  // The row has to outlast the call: the network is back, but it bears another owner's number.
  expect(await t.rows('SELECT * FROM bfruCustomerCloseSession')).toHaveLength(1);
  await t.rows('UPDATE bfruCustomerCloseSession SET _OwnerID = NULL');
  // Nothing sends the closing explicitly here. `requestSession` calls `sendWaitingClosings` before
  // it asks for a new session, so the old one is closed first and the table is empty afterwards.
  await t.visitCustomer();
  expect(t.app.core.getIntSetting('VisitCustomerID', 0)).toBeGreaterThan(0);
  expect(await t.rows('SELECT * FROM bfruCustomerCloseSession')).toEqual([]);
});
