/*
 * Checks what the steps of `ActionController` write to the activity log and what they change in
 * the device settings. Before each test a fresh app gets log numbers from 40 on; `log` then runs
 * steps in a transaction, and `rows` reads the table in another one, so it sees what was
 * committed. The table of cases covers single rows column by column. The later tests follow what
 * lasts beyond a row: serials, the open journey and visit, and the signed-in user, also when a
 * transaction fails or the log has no numbers.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import type { App } from '../../app.ts';
import { download, settings, startRules } from '../../core/product/testRules.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { DeviceController } from '../../data/device/DeviceController.ts';
import { sql } from '../../data/sql.ts';
import type { UserLog } from '../../data/tables/activityLog.ts';
import type { VisitedCustomer } from '../customer/queries.ts';
import { ActionController } from './ActionController.ts';
import type { Logged } from './ActivityLog.ts';

/**
 * The order by `Id` gives the tests that compare several rows a fixed sequence to expect.
 */
const ROWS = sql<UserLog>`SELECT * FROM bfruHHUserLog ORDER BY Id`;
/**
 * The voucher that `insertUserLog` asks for under 'LOGSERIAL'. `CurrentSerial` is the number that
 * the next row takes, not the last one used: after `numbering(40)` the first row is 40.
 */
const numbering = (CurrentSerial: number) => ({
  bfrdOwnerVou: [
    { VouTypeCode: 'LOGSERIAL', VouTypeID: 1001, CurrentSerial, VouPrefix: null, VouTypeBarcodeID: 1 },
  ],
});

let app: App;
const rows = () => app.data.transaction((tx) => tx.getData(ROWS));
/**
 * Settings that a step makes through `tx` reach `app.core` with the commit, so tests look for them
 * there after awaiting this. `app` is read at the call, which gives the app of the running test.
 */
const log = <Answer>(work: (tx: Transaction, action: ActionController) => Answer | Promise<Answer>) =>
  app.data.transaction((tx) => work(tx, app.action));

async function start(company: Parameters<typeof startRules>[0]): Promise<App> {
  const started = await startRules(company);
  // These values come back in the case of the app's start: 'D1' in the first text and
  // 'Web_Chrome_126' as the transaction number.
  Object.assign(started.platform.device, {
    platform: 'Web',
    model: 'Chrome',
    version: '126',
    identifier: 'D1',
  });
  // Both controllers work on the same object that they are put into. `insertUserLog` takes
  // `device` from the app at each call, so it finds the one assigned here.
  return Object.assign(started, {
    device: new DeviceController(started),
    action: new ActionController(started),
  });
}

// A new app also means a new `ActionController`, whose `lastLogVou` is still undefined. Otherwise
// serials would run on from the test before, and the cases could not all expect 40. The margin of
// 200 ends the position text of a visit, '35.9_31.95_200'.
beforeEach(async () => {
  app = await start({ ...numbering(40), bfrdSetting: settings({ GpsErrorMargin: 200 }) });
});

/**
 * `InTodayRoute` is logged as it stands unless the customer is stand-by (3) or new (2); stand-by
 * is asked first, so a customer who is both gives 3. `IsConfirmed` becomes the setting
 * `VisitCustomerIsCompleted`.
 */
const customer = {
  CustomerID: 7,
  InTodayRoute: 1,
  IsConfirmed: 1,
  IsStandby: 0,
  Longitude: 35.9,
  Latitude: 31.95,
} as VisitedCustomer;
/**
 * Months count from 0, so this is 14 March 2025, 17:05:09. Text columns show it as '14/3/2025
 * 5:05:09 PM'.
 */
const date = new Date(2025, 2, 14, 17, 5, 9);
/**
 * The columns that a document of type 4 with number 'INV7' fills. The date keeps its time, down to
 * milliseconds, while the fiscal date beside it is cut to the day: '20250314000000000'.
 */
const invoice = { HHLogTransNumber: 'INV7', HHLogTransType: 4, HHLogTransDate: '20250314170509000' };
/**
 * Device settings during a visit: `journeyState` gives 1, and `visitState` gives 2 because the
 * customer is not 0.
 */
const VISIT = { LogJourneyID: 11, LogVisitID: 12, VisitCustomerID: 7, VanID: 3 };
/**
 * Settings between visits. `LogVisitID` is absent and counts as 0, so `journeyState` gives 2 and
 * `visitState` gives 1. With no settings at all the two give 3 and 0.
 */
const JOURNEY = { LogJourneyID: 11, VisitCustomerID: 0 };

type Step = (tx: Transaction, action: ActionController) => Promise<Logged>;
/**
 * Each case names the settings beforehand, the step, and the columns that matter to it; other
 * columns go unchecked. The invoices show which customer wins: visited customer 7 goes before the
 * given 99, 99 stands in without a visit, and the override 100 goes before both. The two notes
 * between visits differ on purpose: with the same settings the credit note expects 1, from the
 * visited customer 0, and the debit note 2, from its own customer 8.
 */
const cases: [name: string, device: object, step: Step, row: Partial<UserLog>][] = [
  [
    'a start by code',
    {},
    (tx, action) => action.onStartJourney(tx, '1234', false, 5, 0),
    {
      HHActionID: 11,
      HHLogCustomCharField1: '1234',
      HHLogCustomCharField2: '2.6.0',
      HHLogCustomCharField3: '5',
      HHLogCustomIntField1: 0,
      HHLogCustomIntField2: 1,
      HHLogCustomNumField: 50,
    },
  ],
  [
    'an odometer reading',
    VISIT,
    (tx, action) => action.onEndSpeedMeter(tx, 12300, ''),
    {
      HHActionID: 34,
      HHLogCustomCharField1: '3',
      HHLogCustomCharField2: '12300',
      HHLogCustomCharField3: null,
    },
  ],
  [
    'a break, without its code',
    {},
    (tx, action) => action.onStartLaunchBreak(tx, 'secret', true, date, '20250315003000000'),
    {
      HHLogCustomCharField1: null,
      HHLogCustomCharField2: '14/3/2025 5:05:09 PM',
      HHLogCustomCharField3: '15/3/2025 12:30:00 AM',
    },
  ],
  [
    'a visit on the route',
    {},
    (tx, action) => action.onVisitCustomer(tx, { ...customer, acCode: 'AC9' }),
    {
      HHActionID: 13,
      HHLogCustomCharField1: '7',
      HHLogCustomIntField1: 1,
      HHLogCustomIntField2: 2,
      HHLogTransNumber: '35.9_31.95_200',
      IsUsingAC: 1,
      HHLogACCode: 'AC9',
    },
  ],
  [
    'a visit of a new customer by barcode',
    {},
    (tx, action) => action.onVisitCustomer(tx, { ...customer, isNew: true, isBarcode: true }),
    { HHLogCustomIntField1: 2, HHLogCustomIntField2: 1, IsUsingAC: 0, HHLogACCode: null },
  ],
  [
    'a visit of a stand-by customer who is also new',
    {},
    (tx, action) => action.onVisitCustomer(tx, { ...customer, isNew: true, IsStandby: 1 }),
    { HHLogCustomIntField1: 3 },
  ],
  [
    'an invoice in a visit',
    VISIT,
    (tx, action) => action.onConfirmInvoice(tx, 9.5, 4, 'INV7', date, true, 'a', 'b', 6, 99),
    {
      HHActionID: 55,
      HHLogJourneyID: 11,
      HHLogVisitID: 12,
      HHLogCustomCharField1: '7',
      HHLogCustomCharField2: 'a',
      HHLogCustomCharField3: 'b',
      HHLogCustomIntField1: 6,
      HHLogCustomIntField2: 0,
      HHLogCustomNumField: 9.5,
      ...invoice,
      HHLogTransFiscDate: '20250314000000000',
    },
  ],
  [
    'an invoice without a visit',
    JOURNEY,
    (tx, action) => action.onConfirmInvoice(tx, 9.5, 4, 'INV7', date, false, null, null, null, 99),
    { HHLogCustomCharField1: '99', HHLogCustomIntField2: 1 },
  ],
  [
    'an invoice for another customer than the visited one',
    VISIT,
    (tx, action) => action.onConfirmInvoice(tx, 9.5, 4, 'INV7', date, true, null, null, null, 99, 100),
    { HHLogCustomCharField1: '100' },
  ],
  [
    'a payment that an access card allowed',
    VISIT,
    (tx, action) => action.onConfirmPayment(tx, 20, 4, 'INV7', date, false, 'a', 'b', true, 'AC9'),
    {
      HHActionID: 21,
      HHLogCustomCharField1: '7',
      HHLogCustomIntField1: 1,
      HHLogCustomIntField2: 0,
      HHLogCustomNumField: 20,
      HHLogACCode: 'AC9',
      ...invoice,
    },
  ],
  [
    'a credit note for another customer during a visit',
    VISIT,
    (tx, action) => action.onConfirmCreditNote(tx, 8, 'a', 5, 'INV7', 4, 3, date),
    {
      HHActionID: 134,
      HHLogCustomCharField1: '8',
      HHLogCustomCharField3: '5',
      HHLogCustomIntField1: 2,
      ...invoice,
    },
  ],
  [
    'a credit note between visits',
    JOURNEY,
    (tx, action) => action.onConfirmCreditNote(tx, 8, 'a', 'b', 'INV7', 4, 3, date),
    { HHLogCustomIntField1: 1 },
  ],
  [
    'a debit note between visits counts its own customer',
    JOURNEY,
    (tx, action) => action.onConfirmDebitNote(tx, 8, 'a', 'b', 'INV7', 4, 3, date),
    { HHActionID: 244, HHLogCustomIntField1: 2 },
  ],
  [
    'an invoice marked unpaid without a journey',
    {},
    (tx, action) => action.onCashPaymentManagement(tx, 8, true, 3, 4, 'INV7', date),
    { HHActionID: 197, HHLogCustomIntField1: 0, HHLogCustomIntField2: 0, HHLogCustomNumField: 3, ...invoice },
  ],
  [
    'the rotation of a location',
    VISIT,
    (tx, action) => action.onLocationRotation(tx, 2, 4, 'INV7', date, date, date),
    { HHActionID: 92, HHLogCustomCharField3: '14/3/2025 5:05:09 PM', HHLogCustomIntField1: 2, ...invoice },
  ],
  [
    'a print in a visit',
    VISIT,
    (tx, action) => action.PrintAction(tx, 22, 1, true, 5, 4, 'INV7', date),
    {
      HHActionID: 22,
      HHLogCustomCharField1: '7',
      HHLogCustomCharField2: '1',
      HHLogCustomCharField3: '3',
      HHLogCustomIntField1: 1,
      HHLogCustomIntField2: 1,
      ...invoice,
    },
  ],
  [
    'a failed print between visits',
    JOURNEY,
    (tx, action) => action.PrintAction(tx, action.prints.receipt, 1, false, 5, 4, 'INV7', date),
    {
      HHLogCustomCharField1: '0',
      HHLogCustomCharField2: '0',
      HHLogCustomIntField1: 0,
      HHLogCustomIntField2: 2,
    },
  ],
  [
    'a print without a journey',
    {},
    (tx, action) => action.PrintAction(tx, 7, 1, true, 0, 0, '', null),
    { HHLogCustomIntField2: 3, HHLogTransDate: null, HHLogTransFiscDate: null },
  ],
  [
    'a partial download',
    { menuLevel: 2 },
    (tx, action) => action.onFinishSync(tx, 'DownloadExceptions', 0, 'PartialDownload'),
    {
      HHActionID: 71,
      HHLogCustomCharField1: 'DownloadExceptions',
      HHLogCustomCharField2: 'Tolka',
      HHLogCustomIntField1: 1,
      HHLogCustomIntField2: 0,
      HHLogTransNumber: 'PartialDownload',
      HHLogTransType: 2,
    },
  ],
  [
    'the start of the app, before any screen or position',
    {},
    (tx, action) => action.onStartApplication(tx),
    {
      HHActionID: 1,
      HHLogCustomCharField1: 'D1',
      HHLogTransNumber: 'Web_Chrome_126',
      HHComponentID: 'init',
      Longitude: 999,
      Latitude: 999,
    },
  ],
];

test.each(cases)('%s', async (_, device, step, row) => {
  // The settings must stand before the step runs, since the customer, the journey and the visit
  // are read from them while the row is built.
  for (const [key, value] of Object.entries(device)) app.core.setSetting(key, value);
  expect(await log(step)).toEqual({ ok: true, serial: 40 });
  // The array must match in length too, so a step that wrote a second row would fail here.
  expect(await rows()).toEqual([expect.objectContaining(row)]);
});

test('every kind of step has a number of its own', async () => {
  // Destructuring takes own properties: the kinds assigned by the constructor and
  // `onStartJourney`, which is a field. Methods of the class sit on the prototype and are missing
  // here, which is why three of them are called by name below.
  const { prints, ...members } = app.action;
  const steps = Object.values(members).filter((member) => typeof member === 'function') as ((
    tx: Transaction,
    ...args: unknown[]
  ) => Promise<Logged>)[];
  await log(async (tx, action) => {
    // The arguments are mere fillers, as `HHActionID` is the one column read afterwards.
    for (const step of steps) await step(tx, 1, 2, 3, 4, 5, 6, 7);
    await action.onLogin(tx, 1);
    await action.onVisitCustomer(tx, customer);
    await action.onEndJourney(tx, '', false, false);
  });
  const numbers = (await rows()).map(({ HHActionID }) => HHActionID);
  expect(numbers.length).toBeGreaterThan(steps.length);
  // The constructor refuses a repeated number only among kinds declared through its context; this
  // list adds the steps of the class itself, the prints, and the two numbers reserved for other
  // writers. Prints may share a number among themselves, as 209 does, so the set removes those
  // repeats first.
  const taken = [...numbers, ...new Set(Object.values(prints)), 24, 93];
  // Keeps every number that has already stood earlier in the list, so a failure shows the clash
  // itself: [11, 13, 11] would leave [11].
  expect(taken.filter((number, index) => taken.indexOf(number) !== index)).toEqual([]);
});

test('a row names the screen that was open, without its configuration', async () => {
  // The part of the panel code from the dot on must not reach `HHComponentID`. Without an active
  // panel the column says 'init'.
  vi.spyOn(app.core, 'activePanel', 'get').mockReturnValue({
    panelCode: 'tolka-customerlist.{a:1}',
  } as never);
  await log((tx, action) => action.onLogout(tx));
  expect(await rows()).toMatchObject([{ HHComponentID: 'tolka-customerlist' }]);
});

describe('serials', () => {
  test('of rows written side by side differ', async () => {
    // All three may read 40 before the stored number moves. The first keeps it; the others find
    // `lastLogVou` at 40 and then 41, and take 41 and 42.
    await log((tx, action) => Promise.all([action.onLogout(tx), action.onLogout(tx), action.onLogout(tx)]));
    await log((tx, action) => action.onLogout(tx));
    // Sorted, because rows written side by side need not be stored in the order of their serials.
    expect((await rows()).map(({ HHLogSerial }) => HHLogSerial).sort()).toEqual([40, 41, 42, 43]);
  });

  test('go on after a download that brings back an old one', async () => {
    await log((tx, action) => action.onLogout(tx));
    // The download sets the stored number back to 12, but `lastLogVou` still holds 40. As 40 is
    // not below 12, the next row takes 41 instead of repeating old serials.
    await download(app, numbering(12));
    app.core.setSetting('OwnerVou', null);
    expect(await log((tx, action) => action.onLogout(tx))).toEqual({ ok: true, serial: 41 });
  });
});

describe('the journey and the visit', () => {
  test('are named by the rows that began them, and by those that follow until they end', async () => {
    await log(async (tx, action) => {
      await action.onStartJourney(tx, '1234', false, 5, 0);
      await action.onStartSpeedMeter(tx, 12300);
      // Inside the transaction the journey is already 40, the serial of its first row, while
      // `app.core` knows nothing of it until the commit. Code that saves something along with the
      // start must therefore ask `getLogState`.
      expect(action.getLogState(tx)).toMatchObject({ hhLogSerial: 41, LogJourneyID: 40, LogVisitID: 0 });
      expect(app.core.getIntSetting('LogJourneyID')).toBeUndefined();
    });
    expect(app.core.getIntSetting('LogJourneyID')).toBe(40);
    await log((tx, action) => action.onVisitCustomer(tx, customer));
    expect(
      ['LogVisitID', 'VisitCustomerID', 'VisitCustomerIsCompleted'].map((key) => app.core.getSetting(key)),
    ).toEqual(['42', '7', '1']);
    await log((tx, action) => action.onExitCustomer(tx));
    // The row of the exit (28) still carries visit 42, so the visit is cleared after it. Likewise
    // `onEndJourney` clears the journey after writing its row: 33 still names 40, and the logout
    // that follows has 0.
    app.core.setSetting('LogVisitID', 0);
    await log((tx, action) => action.onEndJourney(tx, '1234', false, 0));
    await log((tx, action) => action.onLogout(tx));
    expect((await rows()).map((row) => [row.HHActionID, row.HHLogJourneyID, row.HHLogVisitID])).toEqual([
      [11, 40, 0],
      [12, 40, 0],
      [13, 40, 42],
      [28, 40, 42],
      [33, 40, 0],
      [311, 0, 0],
    ]);
  });

  test('have not begun when their transaction fails', async () => {
    // The two rows take 40 and 41 before the error. Rows and settings are undone with the
    // transaction, but `lastLogVou` lives in memory and stays at 41, so the next start gets 42.
    const failing = log(async (tx, action) => {
      await action.onStartJourney(tx, '1234', false, 5, 0);
      await action.onVisitCustomer(tx, customer);
      throw new Error('disk full');
    });
    await expect(failing).rejects.toThrow('disk full');
    expect(await rows()).toEqual([]);
    expect(await log((tx, action) => action.getLogState(tx))).toEqual({
      hhLogSerial: 0,
      LogJourneyID: 0,
      LogVisitID: 0,
      VisitCustomerID: 0,
    });
    // The serials of the lost rows may have been seen elsewhere, so they stay unused.
    expect(await log((tx, action) => action.onStartJourney(tx, '1234', false, 5, 0))).toEqual({
      ok: true,
      serial: 42,
    });
  });
});

test('without numbers for the log nothing is written and nobody is signed in or visited', async () => {
  // With no voucher, `insertUserLog` returns its failure before writing anything. Both steps
  // change their settings only after an `ok`, so a login or visit that is not logged does not take
  // place.
  await download(app, { bfrdOwnerVou: [] });
  const answers = await log((tx, action) =>
    Promise.all([action.onLogin(tx, 5), action.onVisitCustomer(tx, customer)]),
  );
  expect(answers).toEqual(Array(2).fill({ ok: false, message: 'VouNotFound' }));
  expect(await rows()).toEqual([]);
  expect(['HHUserID', 'VisitCustomerID', 'LogVisitID'].map((key) => app.core.getSetting(key))).toEqual(
    Array(3).fill(undefined),
  );
});

test('the row of a login belongs to the user who signs in', async () => {
  // Another user is still on the device when the login is logged. `onLogin` passes the new user in
  // the record, which goes before the setting; without that the row would name user 1.
  app.core.setSetting('HHUserID', 1);
  await log((tx, action) => action.onLogin(tx, 5));
  expect(await rows()).toMatchObject([{ HHUserID: 5 }]);
  expect(app.core.getIntSetting('HHUserID')).toBe(5);
});
