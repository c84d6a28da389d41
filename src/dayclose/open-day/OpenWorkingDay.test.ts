/*
 * Runs the dialog that opens a working day in a test app, and checks what it writes, refuses and
 * leaves to be sent. Earlier days are put straight into the table by `past`, at a distance in
 * hours from the app's clock, and the dialog is then opened and tapped like a user would. The
 * later tests look at what an open day does elsewhere: to the date of sales after midnight, and to
 * the exchange of goods at a counter.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { WorkingDay } from '../../data/tables/workingDay.ts';

/**
 * Oldest first, so a day made by `past` comes before the one that the dialog opens.
 */
const DAYS = `SELECT * FROM bfrdOwnerWorkingDay ORDER BY WorkingDayOpenDate`;
const openDay = (t: TestApp) => t.run(() => t.app.core.addPanelModal('sales-openworkingday'));

/** A day that began so many hours ago. */
async function past(t: TestApp, hours: number, day: Partial<WorkingDay>): Promise<void> {
  // Counted back from the app's clock in milliseconds: 2 hours stay within today, 24 give the same
  // time yesterday.
  const opened = new Date(t.app.core.getDate().getTime() - hours * 3_600_000);
  const date = toTolkaString(opened);
  const row = {
    WorkingDayID: `${hours} hours ago`,
    WorkingDayType: 1013,
    WorkingDayNumber: `DAY${hours}`,
    WorkingDaySerial: '1',
    WorkingDayStatusID: 'C',
    WorkingDayNote: 'A note',
    WorkingDayDate: date,
    WorkingDayOpenDate: date,
    WorkingDayCloseDate: date,
    WorkingDayOpenBalanceAmount: 0,
    WorkingDayOpenBySystemHHUserID: 1,
    ...day,
  };
  // Only the bfrd table gets the row. The bfru table stays empty, so whatever is found there later
  // was written by the dialog.
  await t.app.data.transaction((tx) => tx.insertData({ bfrdOwnerWorkingDay: [row] }));
}

test('a day begins with the money that he holds, and the company hears of it', async () => {
  const t = await startTestApp({ user: 'sami' });
  const [held] = await t.rows<{ sum: number }>(
    'SELECT total(TotalCurrencyValue) AS sum FROM bfrdCashSettlementVouchers',
  );
  await openDay(t);
  expect(t.shown()).toContain(t.app.utils.moneyText(held!.sum));
  await t.tap('Start');
  await t.tap('no');
  // A no saves nothing and leaves the dialog open, which is why Start can be tapped again right
  // away.
  expect(await t.rows(DAYS)).toEqual([]);
  await t.tap('Start');
  await t.tap('yes');

  const [day] = await t.rows<WorkingDay>(DAYS);
  expect(day).toMatchObject({ WorkingDayStatusID: 'O', WorkingDayOpenBalanceAmount: held!.sum });
  await openDay(t);
  expect(t.message()).toBe('workingDayAlreadyOpened');
  await t.tap('ok');
  await t.run(() => t.app.sync.fullSync());
  // Id is left out. The other fields must be the same after the exchange with the company as they
  // were when the day was opened.
  const { Id: _, ...known } = (await t.rows<WorkingDay & { Id: number }>(DAYS))[0]!;
  expect(day).toMatchObject(known);
});

// Each row gives the setting, how many hours ago the earlier day began, and the message or
// approval expected. Value 5 has no condition of its own, so nothing is asked.
test.each([
  ['once a day', 1, 2, 'closedWorkingDay'],
  ['by approval', 2, 2, 'OPENORCLOSED'],
  ['within the working time', 3, 2, undefined],
  ['whenever he wants', 4, 2, 'workingdateTime'],
  ['again without a question', 5, 2, undefined],
  ['on the next day', 1, 24, undefined],
])('a day is opened %s', async (_, mode, hours, expected) => {
  const t = await startTestApp({ user: 'sami', settings: { AllowOpenCloseWorkingDay: mode } });
  await past(t, hours, {});
  await openDay(t);
  if (expected === 'OPENORCLOSED') await t.approve(expected);
  else if (expected) expect(t.message()).toBe(expected);
  if (expected === 'workingdateTime') await t.tap('yes');
  // A refused dialog has no Start button to go on with.
  if (expected === 'closedWorkingDay') return;
  await t.tap('Start');
  await t.tap('yes');
  const days = await t.rows<WorkingDay>(DAYS);
  // With one day a day the earlier one stays C. Otherwise the new day turns it into R, and its
  // note must survive that.
  const last = mode === 1 ? 'C' : 'R';
  expect(days.map(({ WorkingDayNote, WorkingDayStatusID }) => [WorkingDayStatusID, WorkingDayNote])).toEqual([
    [last, 'A note'],
    ['O', null],
  ]);
  const sent = await t.rows(
    'SELECT WorkingDayStatusID AS status FROM bfruOwnerWorkingDay ORDER BY WorkingDayOpenDate',
  );
  // The ended day has to be sent again because its status changed. With mode 1 it was not touched,
  // so only the new day is there.
  expect(sent).toEqual(mode === 1 ? [{ status: 'O' }] : [{ status: 'R' }, { status: 'O' }]);
});

test('working time ends with its last second', async () => {
  const t = await startTestApp({ user: 'sami', settings: { AllowOpenCloseWorkingDay: 3 } });
  const at = async (...time: [number, number, number]) => {
    // Month 2 is March, as months count from 0. Only the time of day differs between the two
    // attempts.
    t.app.core.getDate = () => new Date(2026, 2, 2, ...time);
    await openDay(t);
    return t.message();
  };
  expect(await at(22, 0, 1)).toBe('closedOpenDay');
  // In a pattern \s takes a no-break space before AM and PM as well as a plain one.
  expect(t.shown()).toMatch(/6:00\sAM and 10:00\sPM/);
  await t.tap('ok');
  // The end itself is still inside: 22:00:00 passes, one second later does not.
  expect(await at(22, 0, 0)).toBeUndefined();
});

test('what is sold after midnight belongs to the open day', async () => {
  const t = await startTestApp({ user: 'sami' });
  await openDay(t);
  await t.tap('Start');
  await t.tap('yes');
  // One in the morning of 3 March, while the day was opened on 2 March.
  const night = new Date(2026, 2, 3, 1);
  t.app.core.getDate = () => night;
  expect(t.app.utils.toFiscDate(night)).toEqual(new Date(2026, 2, 2));
  // Also with new data of a company that does not know the day.
  await t.run(() => t.app.sync.download({ syncDownloadGuid: 'g' }));
  expect(t.app.utils.toFiscDate(night)).toEqual(new Date(2026, 2, 2));
  // Also after a restart.
  await t.restart();
  // The clock is set once more, because the first replacement was made before the restart.
  t.app.core.getDate = () => night;
  expect(t.app.utils.toFiscDate(night)).toEqual(new Date(2026, 2, 2));
});

// Without a day the table stays empty. The last value is the message expected, and undefined means
// that the screen opens.
test.each([
  ['none is open', undefined, 'openWorkingDay'],
  ["today's is closed", { hours: 2, status: 'C' }, 'closedWorkingDay'],
  ["yesterday's is open", { hours: 24, status: 'O' }, 'closeOpenDays'],
  ["today's is open", { hours: 2, status: 'O' }, undefined],
])('at a counter goods are exchanged in an open day: %s', async (_, day, message) => {
  const t = await startTestApp({ user: 'sami', device: { deviceType: 'Desktop' } });
  if (day) await past(t, day.hours, { WorkingDayStatusID: day.status });
  await t.open('store-itemexchange');
  expect(t.message()).toBe(message);
  if (message) await t.tap('ok');
  const isLed = message === 'closeOpenDays';
  // After an open day of yesterday he is led to closing it. The other refusals leave him at home.
  expect(t.app.core.activePanel?.type).toBe(isLed ? 'closeworkingday' : message ? 'home' : 'itemexchange');
});
