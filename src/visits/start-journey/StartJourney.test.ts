/*
 * Plays the start of a journey in the whole app against a sandbox company, by tapping and typing
 * as a user would. What counts is what remains afterwards: the log rows, the menu level, the
 * message on screen and what survives a restart. `companyWith` prepares the data, `atWork` starts
 * the app on it, and `openDialog` brings up the dialog. The tests go from a salesman with his code
 * and odometer, over mornings with special conditions, to a survey supervisor, whose dialog also
 * shows a plan.
 */
import { describe, expect, test } from 'vitest';
import { type Company, createCompany } from '../../../sandbox/company.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { StartJourneyController } from './StartJourneyController.ts';

type Settings = Record<string, string | number>;
type Rows = Record<string, object[]>;

/** A company with the start code 1234, whose van stood at 12,000 km and drives no more than 300 a day. */
function companyWith(settings: Settings = {}, rows: Rows = {}): Company {
  const company = createCompany();
  const usual = { StartJourneyManual: '1234', MaxSpeedMeterReading: 300 };
  // The settings of a test come last and so replace the usual ones.
  for (const [code, value] of Object.entries({ ...usual, ...settings })) company.setSetting(code, value);
  company.change((data) => {
    for (const van of data.get('bfrdOwnerVan') ?? []) Object.assign(van, { VanSpeedMeter: 12_000 });
    // Replaces the whole table and adds nothing to it. It runs after the vans were set, so a test
    // that brings its own vans also brings their readings.
    for (const [table, list] of Object.entries(rows)) data.set(table, list);
  });
  return company;
}

/** In the company, at the menu entry. */
async function atWork(settings?: Settings, rows?: Rows): Promise<TestApp> {
  return startTestApp({ company: companyWith(settings, rows), user: 'sami' });
}

async function openDialog(t: TestApp): Promise<void> {
  await t.tap('options');
  await t.tap('tolka-startjourney');
}

/**
 * Reads the message before closing it. The message has to go, or the next tap on `ok` would not
 * reach the dialog.
 */
const shownMessage = async (t: TestApp): Promise<string | undefined> => {
  const message = t.message();
  await t.tap('ok');
  return message;
};

/**
 * `IsStart` is 1 where a row carries its own serial as the journey number, which marks the row
 * that opened the journey. Here row 11 holds the code and row 12 the reading.
 */
const logged = (t: TestApp) =>
  t.rows(
    `SELECT HHActionID, HHLogCustomCharField1, HHLogCustomCharField2, HHLogJourneyID = HHLogSerial AS IsStart
     FROM bfruHHUserLog WHERE HHActionID IN (11, 12) ORDER BY HHLogSerial`,
  );

describe('a salesman', () => {
  test('starts his journey with the right code and a possible reading, and is still on the road after a crash', async () => {
    const t = await atWork();
    await openDialog(t);
    await t.type('StartJourneyCode', '9999');
    await t.tap('ok');
    expect(await shownMessage(t)).toBe('InvalidStartJourneyCode');

    // The same 1234 in Arabic digits. It must be accepted, and the log below must hold it as
    // `1234`.
    await t.type('StartJourneyCode', '١٢٣٤');
    // One below the last reading, one above 12,000 + 300, and none at all. The 12300 further down
    // is the highest that passes.
    for (const reading of ['11999', '12301', '']) {
      await t.type('SpeedMeter', reading);
      await t.tap('ok');
      expect(await shownMessage(t)).toBe('InvalidOdometerValue');
    }
    // Refused attempts must leave no trace in the log.
    expect(await logged(t)).toEqual([]);

    await t.type('SpeedMeter', '12300');
    await t.tap('ok');
    expect(t.app.core.getActiveModal()).toBeUndefined();
    expect(await logged(t)).toMatchObject([
      { HHActionID: 11, HHLogCustomCharField1: '1234', IsStart: 1 },
      { HHActionID: 12, HHLogCustomCharField1: '7', HHLogCustomCharField2: '12300' },
    ]);
    expect(t.app.menu.menuLevel).toBe(2);

    // After the restart nothing is left in memory, so level, journey and reading must come from
    // what was stored.
    await t.restart();
    expect(t.app.menu.menuLevel).toBe(2);
    expect(t.app.core.getIntSetting('LogJourneyID', 0)).toBeGreaterThan(0);
    expect(t.app.core.getIntSetting('PreviousSpeedMeter')).toBe(12_300);
  });

  test('has started when the app dies before it can show the road', async () => {
    const t = await atWork();
    await openDialog(t);
    // A menu that never finishes stands for an app that dies at this moment. The journey must be
    // stored before the menu is changed, or the restart would find the salesman still in the
    // company.
    t.app.menu.setMenu = () => new Promise(() => {});
    // No reading is typed, so the one that the dialog opens with has to pass.
    await t.type('StartJourneyCode', '1234');
    await t.tap('ok');
    await t.restart();
    expect(t.app.menu.menuLevel).toBe(2);
    expect(t.app.core.getSetting('LastSJAction')).toMatch(/^20260302/);
  });

  test('starts one journey with two quick taps, and none without a number for it', async () => {
    const t = await atWork();
    await openDialog(t);
    const dialog = t.app.core.getActiveModal() as StartJourneyController;
    await Promise.all([dialog.confirmStartJourney(), dialog.confirmStartJourney()]);
    expect(await logged(t)).toHaveLength(2);

    const unnumbered = await atWork();
    // Without these rows no number can be given to the journey, so it is refused and the level
    // stays 1.
    await unnumbered.app.data.transaction((tx) => tx.deleteData({ bfrdOwnerVou: {} }));
    await openDialog(unnumbered);
    await unnumbered.type('StartJourneyCode', '1234');
    await unnumbered.tap('ok');
    expect(unnumbered.message()).toBe('VouNotFound');
    expect(unnumbered.app.menu.menuLevel).toBe(1);
  });
});

test('a morning without a network begins with the customers of that day', async () => {
  const t = await startTestApp({ user: 'sami' });
  const onRoute = () =>
    t.rows<{ CustomerID: number; IsVisited: number }>(
      'SELECT CustomerID, IsVisited FROM bfrdCustomer WHERE InTodayRoute = 1 ORDER BY CustomerSequence',
    );
  // The constant 0 is part of the expectation: the visit made the day before must no longer count.
  const planned =
    'SELECT CustomerID, 0 AS IsVisited FROM bfrdRoute WHERE RouteDate = ? ORDER BY CustomerSequence';
  // Stays so to the end of the test, so the route of the next day must come from what the device
  // already holds.
  t.isOnline = false;
  await t.visitCustomer();
  await t.run(() => t.app.customer.exitCustomer());
  expect((await onRoute()).filter(({ IsVisited }) => IsVisited)).toHaveLength(1);
  await t.run(() => t.app.menu.setMenu(1));
  // Months count from 0, so the 2 is March, and the day matches the 20260303 asked for below.
  t.setClock(new Date(2026, 2, 3, 8, 0));
  await t.startJourney();
  expect(await onRoute()).toEqual(await t.rows(planned, 20260303));
});

// The second value is the number of rows left on the device: none when the company can be reached,
// one when it cannot.
test.each([
  [true, 0],
  [false, 1],
])('sessions with customers end, with the company online: %s', async (isOnline, rowsLeft) => {
  const t = await atWork({ CustomerSessionMode: 2 });
  t.isOnline = isOnline;
  await openDialog(t);
  await t.type('StartJourneyCode', '1234');
  await t.tap('ok');
  const rows = await t.rows('SELECT CustomerID, SessionCloseModeID FROM bfruCustomerCloseSession');
  // `Array(0)` gives an empty list and `Array(1)` a single row, so one line serves both cases.
  expect(rows).toEqual(Array(rowsLeft).fill({ CustomerID: null, SessionCloseModeID: 3 }));
});

test('nobody starts with location switched off, where the company wants to know the way', async () => {
  const device = { readPosition: async () => undefined, isLocationOn: async () => false };
  const t = await startTestApp({ user: 'sami', settings: { GpsLocationMode: 1 }, device });
  await openDialog(t);
  expect(t.message()).toBe('TurnOnLocation');
  await t.tap('ok');
  // Closing the message must not uncover a dialog in which he could start after all.
  expect(t.app.core.getActiveModal()).toBeUndefined();
});

test('a journey that is asked for by its barcode needs no code', async () => {
  const t = await atWork({ SpeedMeterCheckMode: 1 });
  // Not awaited, because the dialog has to stay open for the tap that follows.
  void t.app.core.addPanelModal('tolka-startjourney', { StartJourneyBarcode: 'GO' });
  await t.wait(0);
  await t.tap('ok');
  expect(t.app.menu.menuLevel).toBe(2);
});

describe('a survey supervisor', () => {
  const surveyor = { OwnerID: 101, OwnerTypeID: 9, OwnerDescLan1: 'Sami' };
  const trainee = { OwnerID: 102, OwnerTypeID: 1, OwnerDescLan1: 'Maya' };
  /** Central Riyadh, with four districts of ten shops each. */
  const plan = {
    DayPlanDateInt: 20260302,
    SurveyTypeID: 1,
    DayPlanStatusID: 'A',
    GeoID: 3,
    CompanionOwnerID: null,
  };

  // Brings the supervisor past the code, to his plan or to the message that stops him. `null`
  // means no plan, and an object changes the usual one. A `company` that is handed in is used as
  // it is: `changes` and `settings` then have no effect.
  async function clockedIn(changes: object | null = {}, settings?: Settings, company?: Company) {
    const rows = {
      bfrdOwner: [surveyor, trainee],
      bfrdOwnerSurveyPlan: changes ? [{ ...plan, ...changes }] : [],
    };
    const t = await startTestApp({ company: company ?? companyWith(settings, rows), user: 'sami' });
    // Marks the clocking in as done; otherwise the dialog would stop with `DoClockIn`, as the next
    // test shows.
    t.app.survey.setFinishTask('ClockIn', 1);
    await openDialog(t);
    await t.type('StartJourneyCode', '1234');
    await t.tap('ok');
    return t;
  }

  test('must clock in first', async () => {
    const menu = ['survey-clockin', 'tolka-startjourney'].map((MenuCode, MenuId) => ({
      HHUserID: 1,
      MenuId,
      ParentMenuId: 0,
      MenuLevel: 1,
      MenuType: 0,
      MenuCode,
    }));
    const t = await atWork({}, { bfrdOwner: [surveyor], bfrdHHUserMenu: menu });
    await openDialog(t);
    expect(t.message()).toBe('DoClockIn');
  });

  test('sees where he goes today, and starts', async () => {
    const t = await clockedIn();
    expect(t.shown()).toMatch(/Day 02\/03\/2026 Area Central Riyadh Customers 40/);
    await t.tap('ok');
    expect(t.app.menu.menuLevel).toBe(2);
    // One row, where the start of a salesman leaves two.
    expect(await logged(t)).toHaveLength(1);
    expect(t.app.survey.getFinishTask('StartJourney')).toBe(true);
  });

  test.each([
    ['no plan', null, 'SJNotPlaned'],
    ['work that leads to no customer', { SurveyTypeID: 4 }, 'SJNotPlaned'],
    ['a plan that waits for approval', { DayPlanStatusID: 'N' }, 'PlanNotApproved'],
  ])('stays with %s, unless the company lets him start without one', async (_, changes, message) => {
    expect((await clockedIn(changes)).message()).toBe(message);
    // The same plan under mode 2: a single `ok` after the code leads straight to the road.
    const free = await clockedIn(changes, { SupervisorStartFieldActivityMode: 2 });
    expect(free.app.menu.menuLevel).toBe(2);
  });

  test('has his plan changed by the company, with an approval that is kept', async () => {
    const requests: URLSearchParams[] = [];
    let plans: object[] = [plan];
    const company = companyWith({}, { bfrdOwner: [surveyor, trainee] });
    // The callback reads `plans` when it runs, so it sees the plan that the answer below puts
    // there.
    company.change((data) => data.set('bfrdOwnerSurveyPlan', plans));
    const { fetch } = company;
    company.fetch = async (input, init) => {
      // Only the change of plan is answered here; other requests go on to the sandbox.
      if (!String(input).endsWith('/ChangeSurveyPlan')) return fetch(input, init);
      requests.push(init?.body as URLSearchParams);
      plans = [{ ...plan, SurveyTypeID: 3, GeoID: null, CompanionOwnerID: 102 }];
      company.change(() => {}); // a new package
      return Response.json({ success: true });
    };
    const t = await clockedIn({}, {}, company);
    await t.tap('edit');
    await t.approve('ChangePlan');
    await t.type('EditDayPlanNotes', 'Bring the samples');
    await t.tap('ok');
    // Changed notes alone are not sent to the company.
    expect(requests).toEqual([]);

    // No second approval is asked for: the first one still holds.
    await t.tap('edit');
    await t.tap('SurveyType');
    await t.tap('3');
    await t.tap('ok');
    // Kind 3 is training, which needs somebody to be trained.
    expect(await shownMessage(t)).toBe('chooseSurveyTrainee');
    await t.tap('Owner');
    await t.tap('1');
    await t.tap('ok');
    // The values are strings because they come from a form body. The area of the old plan is sent
    // along, though the new kind has none in the answer.
    expect(Object.fromEntries(requests[0]!)).toMatchObject({
      surveyTypeId: '3',
      accompanyOwnerId: '102',
      geoId: '3',
    });
    expect(t.shown()).toContain('Maya');

    await t.tap('ok');
    // The approval was given before the journey had a number, yet its row must carry one in the
    // end. There is one row, though the plan was opened twice.
    expect(await t.rows('SELECT HHLogJourneyNo > 0 AS IsOfJourney FROM bfruACReason')).toEqual([
      { IsOfJourney: 1 },
    ]);
  });
});
