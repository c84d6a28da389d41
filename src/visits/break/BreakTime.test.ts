/*
 * Takes breaks through the menu, the code field, the scanner and the question boxes of a started
 * app, then checks the screen, the message shown or the stored rows. Each test begins with
 * openBreak, which starts the app with its settings, sets the clock and opens the screen. Restarts
 * in between show what survives without the controller. In these tests 55 starts a break and 66
 * ends it.
 */
import { describe, expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { BreakTimeController } from './BreakTimeController.ts';

type Settings = Record<string, string | number | undefined>;

/**
 * Spread beneath the settings of each test, which can override both. Half an hour becomes 30
 * minutes in TotalAllowedBreakTime.
 */
const HALF_AN_HOUR = { LunchBreakPeriodInHrs: 0.5, SpeedMeterCheckMode: 1 };

async function openBreak(settings: Settings = {}, hours = 12): Promise<TestApp> {
  const t = await startTestApp({ user: 'sami', settings: { ...HALF_AN_HOUR, ...settings } });
  // The clock comes before the tap on the menu, because the screen decides on opening whether a
  // break may start. Month 2 is March.
  t.setClock(new Date(2026, 2, 2, hours, 45));
  await takeBreak(t);
  return t;
}

const takeBreak = (t: TestApp) => t.run(() => t.app.menu.onMenuLabelTap({ key: 'BreakTime' }));
const screen = (t: TestApp) =>
  t.app.core.modalPanels.find(({ type }) => type === 'breaktime') as BreakTimeController | undefined;

async function enter(t: TestApp, code: string): Promise<void> {
  await t.type('BreakInOtPassword', code);
  await t.tap('breakInOut');
}

/**
 * The text is read before the tap on "ok" takes the message away.
 */
const message = async (t: TestApp) => {
  const shown = t.message();
  await t.tap('ok');
  return shown;
};

/**
 * 320 is logged when a break starts, 321 when it ends, and 12 carries the odometer reading at the
 * start. Sorting by serial lets the tests check the order of logging too.
 */
const STEPS = `SELECT HHActionID, HHLogCustomCharField2, HHLogCustomCharField3, HHLogCustomIntField2
  FROM bfruHHUserLog WHERE HHActionID IN (320, 321, 12, 34) ORDER BY HHLogSerial`;

test('a break over midnight outlives the app, is not left before its end, and leaves the next day its own', async () => {
  const t = await openBreak({}, 23);
  await enter(t, '1');
  expect(await message(t)).toBe('InvalidPassword');
  // Arabic digits count as the same code, since plainDigits turns them into 55 as they are typed.
  await enter(t, '٥٥');
  await t.tap('yes');
  // 23:45 and 30 minutes make 0:15 on the 3rd.
  const end = screen(t)!.running!.expectedEnd;
  expect([end.getDate(), end.getHours(), end.getMinutes()]).toEqual([3, 0, 15]);

  await t.restart();
  t.setClock(new Date(end.getTime() - 65_000));
  await t.signIn('sami');
  await t.wait(1000);
  // A 0 in breakInOut means that the end is the next step, so the break was found again after the
  // restart.
  expect([screen(t)?.breakInOut, screen(t)?.exceedBreakTime]).toEqual([0, 0]);
  expect(t.shown()).toMatch(/Time left 0:0[01]:\d\d/);
  await t.run(() => screen(t)!.onBackButtonTap());
  expect(await message(t)).toBe('EndBreakFist');

  t.setClock(end);
  await t.wait(1000);
  // One second past the end #secondsLeft is -1. RemainingTime shows its absolute value without
  // padding, and only exceedBreakTime tells the two sides apart.
  expect([screen(t)!.RemainingTime, screen(t)!.exceedBreakTime]).toEqual(['0:0:1', 1]);
  await enter(t, '66');
  await t.tap('yes');
  expect(screen(t)).toBeUndefined();
  // Both rows carry the expected end, not the moment of the step. The 1 stands for a typed code; a
  // scanned one is logged as 2.
  const times = {
    HHLogCustomCharField3: expect.stringMatching(/^3.3.2026 12:15:\d\d AM/),
    HHLogCustomIntField2: 1,
  };
  expect(await t.rows(STEPS)).toMatchObject([
    { HHActionID: 320, ...times },
    { HHActionID: 321, ...times },
  ]);

  // The day of a break is that of its start, here the 2nd, so on the 3rd another may begin
  // although the last one ended that day.
  await takeBreak(t);
  expect(screen(t)?.breakInOut).toBe(1);
});

test('a break that nobody ended does not last into the next day', async () => {
  const t = await openBreak();
  await enter(t, '55');
  await t.tap('yes');
  await t.restart();
  t.setClock(new Date(2026, 2, 3, 12, 45));
  await t.signIn('sami');
  expect(screen(t)).toBeUndefined();
  await takeBreak(t);
  expect(screen(t)?.breakInOut).toBe(1);
});

test('nothing typed is no code, also where the company has no barcodes', async () => {
  const t = await openBreak({ LunchBreakBarcode: '' });
  await t.tap('breakInOut');
  expect(t.message()).toBe('InvalidPassword');
});

test('there is one break a day, in the hours that the company allows', async () => {
  const HOUR = 3600;
  // Seconds since midnight: 43200 to 50400, so 11:45 is refused and 12:45 is allowed.
  const hours = { AllowedBreakStartTime: 12 * HOUR, AllowedBreakEndTime: 14 * HOUR };
  const early = await openBreak(hours, 11);
  expect(early.message()).toBe('NotBreakTime');
  const t = await openBreak(hours);
  for (const code of ['55', '66']) {
    await enter(t, code);
    await t.tap('yes');
  }
  // The hour still fits; what refuses is that this user's last start was today.
  await takeBreak(t);
  expect(t.message()).toBe('NotBreakTime');
});

describe('where barcodes are the rule', () => {
  const BY_BARCODE = { StartBreakMode: 2, EndBreakMode: 2 };

  test('a typed code needs an approval, which is kept at once', async () => {
    const t = await openBreak(BY_BARCODE);
    await enter(t, '55');
    await t.approve('BREAKSTARTBRK');
    // Saying no saves nothing, but the approval stays with the controller, so the second attempt
    // goes straight to the question and stores one row.
    await t.tap('no');
    await t.tap('breakInOut'); // is not asked again
    await t.tap('yes');
    expect(await t.rows('SELECT ReasonUseACID FROM bfruACReason')).toHaveLength(1);
    await t.restart();
    await t.signIn('sami');
    await enter(t, '66');
    await t.approve('BREAKENDBRK');
    await t.tap('yes');
    expect(await t.rows('SELECT ReasonUseACID FROM bfruACReason')).toHaveLength(2);
  });

  test('the right one starts the break', async () => {
    const t = await openBreak(BY_BARCODE);
    // The barcode is compared with that of the next step only, so the one for the end is refused
    // before a start.
    await t.scan('BREAK-END');
    expect(await message(t)).toBe('InvalidBarcode');
    await t.scan('BREAK-START');
    await t.tap('yes');
    expect(await t.rows(STEPS)).toMatchObject([{ HHActionID: 320, HHLogCustomIntField2: 2 }]);
  });

  // With any mode but 1 and 2, a scan is dropped without a message, while a typed code is answered
  // as wrong.
  test.each([0, 3])('nothing is taken in mode %i', async (StartBreakMode) => {
    const t = await openBreak({ StartBreakMode });
    await t.scan('BREAK-START');
    expect(t.message()).toBeUndefined();
    await enter(t, '55');
    expect(t.message()).toBe('InvalidPassword');
  });
});

test('the odometer is read around a break, where the company wants it', async () => {
  const t = await openBreak({ SpeedMeterCheckMode: 2, MaxSpeedMeterReading: 300 });
  await enter(t, '55');
  await t.tap('yes');
  await t.type('SpeedMeter', '12301');
  await t.tap('ok');
  // The refusal leaves the box open, so a second reading can be typed. The start is logged before
  // its reading, both in one saveDocument.
  expect(await message(t)).toBe('InvalidOdometerValue');
  await t.type('SpeedMeter', '12010');
  await t.tap('ok');
  expect(await t.rows(STEPS)).toMatchObject([
    { HHActionID: 320 },
    { HHActionID: 12, HHLogCustomCharField2: '12010' },
  ]);
});
