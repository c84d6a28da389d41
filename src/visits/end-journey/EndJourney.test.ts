/*
 * Drives the end-of-journey dialog in a test app by taps and typing, then checks the message, the
 * menu level, the settings and the rows written. Many tests start from `atTheEnd`, which leaves
 * the dialog open, and go on with `end`, which fills it in and confirms. A refusal stays on the
 * screen as a message and has to be closed before the dialog can be used again, which is why
 * `closeMessage` or a tap on `ok` follows it.
 */
import { describe, expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';

type Settings = Record<string, string | number | undefined>;

/**
 * The two codes differ, so that a test can tell which of them was checked. From 12,000 km a limit
 * of 300 lets 12,300 pass and refuses 12,301.
 */
const CODES = {
  EndJourneyManual: '4321',
  StartReplenishmentManual: '4300',
  MaxSpeedMeterReading: 300,
  UnvisitedReasonMode: undefined,
};

/** On the road, with the van at 12,000 km and the dialog open. */
async function atTheEnd(settings: Settings = {}): Promise<TestApp> {
  // The settings of a test come last, so they win over `CODES`.
  const t = await startTestApp({ user: 'sami', settings: { ...CODES, ...settings } });
  await t.startJourney();
  await t.tap('options');
  await t.tap('tolka-endjourney');
  return t;
}

/**
 * Without entries only the end code is typed, and the reading stays as the dialog has it.
 */
async function end(t: TestApp, entries: Record<string, string> = { EndJourneyCode: '4321' }) {
  for (const [key, text] of Object.entries(entries)) await t.type(key, text);
  await t.tap('ok');
}

const closeMessage = async (t: TestApp) => {
  // The message is read before the tap, because `ok` closes it.
  const message = t.message();
  await t.tap('ok');
  return message;
};

/**
 * Action 34 is the odometer reading and 33 the end of the journey. The journey is only compared
 * with 0, so the tests do not depend on its actual number.
 */
const END_STEPS = `
  SELECT HHActionID, HHLogJourneyID > 0 AS IsOfJourney, HHLogCustomCharField2, HHLogCustomIntField1
  FROM bfruHHUserLog WHERE HHActionID IN (33, 34) ORDER BY HHLogSerial`;

test('a journey ends with the right code and a possible reading, without a network, and stays ended', async () => {
  const t = await atTheEnd();
  t.isOnline = false;
  // 4300 is the right code only for filling up the van. That choice is not ticked, so the code is
  // compared with 4321 and refused, before the reading is looked at.
  await end(t, { EndJourneyCode: '4300', SpeedMeter: '12300' });
  expect(await closeMessage(t)).toBe('InvalidEndJourneyCode');
  // Arabic digits are turned into plain ones, so the code now passes and the reading is what is
  // refused: 12,301 is 301 above the last one.
  await end(t, { EndJourneyCode: '٤٣٢١', SpeedMeter: '12301' });
  expect(await closeMessage(t)).toBe('InvalidOdometerValue');
  expect(await t.rows(END_STEPS)).toEqual([]);

  // Only the reading is typed again. The code from the attempt before is still in the dialog.
  await end(t, { SpeedMeter: '12300' });
  expect([t.app.core.modalPanels, t.app.menu.menuLevel]).toEqual([[], 1]);
  // The reading comes before the end, since the journey must still be running when its reading is
  // logged.
  expect(await t.rows(END_STEPS)).toEqual([
    { HHActionID: 34, IsOfJourney: 1, HHLogCustomCharField2: '12300', HHLogCustomIntField1: null },
    { HHActionID: 33, IsOfJourney: 1, HHLogCustomCharField2: null, HHLogCustomIntField1: 0 },
  ]);
  // The level is stored together with the rows, so a restart has to come back in the company and
  // without a journey.
  await t.restart();
  expect([t.app.menu.menuLevel, t.app.core.getIntSetting('LogJourneyID')]).toEqual([1, 0]);
});

test('nothing of the end is kept when the company has no numbers for its log', async () => {
  const t = await atTheEnd();
  await t.app.data.transaction((tx) => tx.deleteData({ bfrdOwnerVou: {} }));
  await end(t);
  expect(await closeMessage(t)).toBe('VouNotFound');
  // The rows and the stored level belong to one transaction, and the menu changes only after it
  // has succeeded. A failure therefore leaves the user on the road, at level 2, with the dialog
  // still open.
  expect([await t.rows(END_STEPS), t.app.menu.menuLevel, t.app.core.getActiveModal()?.type]).toEqual([
    [],
    2,
    'endjourney',
  ]);
});

describe('a journey that ends to fill up the van', () => {
  // Mode 1 allows the replenishment freely, mode 3 forbids it.
  test.each([
    [1, undefined],
    [3, 'ReplenishmentIsNotAllowed'],
  ])('with AllowStockReplenishment %i', async (AllowStockReplenishment, refusal) => {
    const t = await atTheEnd({ AllowStockReplenishment });
    await t.tap('IsReplenishment');
    expect(t.message()).toBe(refusal);
    if (refusal) await t.tap('ok');
    // The tick stays on after the refusal, so 4300 is the code that fits. The permission is
    // checked again on confirming, which brings the same message a second time.
    await end(t, { EndJourneyCode: '4300' });
    expect(t.message()).toBe(refusal);
    expect(t.app.core.getIntSetting('IsReplenishment', 0)).toBe(refusal ? 0 : 1);
    if (!refusal) return;
    await t.tap('ok');
    // This second tap takes the tick away, and the journey can end with the ordinary code.
    await t.tap('IsReplenishment');
    await end(t);
    expect(t.app.menu.menuLevel).toBe(1);
  });

  test('needs one approval, which is kept with the journey', async () => {
    const t = await atTheEnd({ AllowStockReplenishment: 2 });
    await t.tap('IsReplenishment');
    // Approval is asked for on ticking and again on confirming, yet given once here: the dialog
    // keeps it until the end is saved.
    await t.approve('ALOWREPLENSH');
    await end(t, { EndJourneyCode: '4300' });
    expect(t.app.menu.menuLevel).toBe(1);
    expect(await t.rows('SELECT HHLogJourneyNo > 0 AS IsOfJourney FROM bfruACReason')).toEqual([
      { IsOfJourney: 1 },
    ]);
  });

  test('asked for by its barcode needs no code', async () => {
    const t = await startTestApp({ user: 'sami', settings: { SpeedMeterCheckMode: 1 } });
    await t.startJourney();
    // The barcode is handed over on opening. It sets the replenishment from the start and hides
    // the code field, so `ok` alone is enough.
    await t.run(() => t.app.core.addPanelModal('tolka-endjourney', { ReplenishmentBarcode: 'REPLENISH' }));
    await t.tap('ok');
    expect([t.app.menu.menuLevel, t.app.core.getIntSetting('IsReplenishment')]).toEqual([1, 1]);
  });
});

test('nothing ends in the company, during a visit or with open work', async () => {
  const t = await startTestApp({ user: 'sami' });
  const refusal = async () => {
    await t.run(() => t.app.core.addPanelModal('tolka-endjourney'));
    return closeMessage(t);
  };
  expect(await refusal()).toBe('noJourneyToEnd');
  await t.visitCustomer();
  expect(await refusal()).toBe('visitStillOpen');
  await t.run(() => t.app.customer.exitCustomer());
  // Any open panel besides the route list counts as work, even though the user is back on the
  // road.
  await t.open('core-refuseddocuments');
  expect(await refusal()).toBe('closeOpenPanel');
});

describe('reasons for customers who were not visited', () => {
  const REASONS = `SELECT CustomerID, ReasonUseACID, ACReasonNumber, HHLogJourneyNo > 0 AS IsOfJourney
    FROM bfruACReason WHERE ACTransID = 19 ORDER BY ACReasonSerial`;

  test('are given before the end and saved with it, once a day', async () => {
    const t = await atTheEnd({ UnvisitedReasonMode: 2 });
    await end(t);
    // Going back gives no reasons, so nothing ends. The dialog keeps the code, and the next `ok`
    // needs no typing.
    await t.tap('backButton');
    expect([t.app.core.getActiveModal()?.type, t.app.menu.menuLevel]).toEqual(['endjourney', 2]);
    await t.tap('ok');
    await t.tap('SelectAll');
    await t.tap('AddReason');
    await t.tap('reason_1');
    await t.tap('ok');
    await t.tap('Confirm');
    expect(t.app.menu.menuLevel).toBe(1);
    const rows = await t.rows(REASONS);
    expect(rows).toHaveLength(14);
    // Each reason has a number of its own; a shared one would make this set smaller than 14.
    expect(new Set(rows.map(({ ACReasonNumber }) => ACReasonNumber)).size).toBe(14);
    expect(rows[0]).toMatchObject({ ReasonUseACID: 1, IsOfJourney: 1 });

    // A second journey on the same day ends without the question, because the first end marked the
    // customers as accounted for.
    await t.startJourney();
    await t.run(() => t.app.core.addPanelModal('tolka-endjourney'));
    await end(t);
    expect(t.app.menu.menuLevel).toBe(1);
  });

  test('are not asked when the journey goes on later, nor of a colleague', async () => {
    const t = await atTheEnd({ UnvisitedReasonMode: 2 });
    await t.tap('IsReplenishment');
    await end(t, { EndJourneyCode: '4300' });
    expect(t.app.menu.menuLevel).toBe(1);

    // No reasons have been given so far, so what spares Walid the question is that the journey is
    // not his own.
    await t.startJourney();
    await t.restart();
    await t.signIn('walid');
    await t.tap('yes');
    await end(t);
    expect(t.app.menu.menuLevel).toBe(1);
  });

  test('keep nobody on the road whose company offers none', async () => {
    const t = await atTheEnd({ UnvisitedReasonMode: 2 });
    await t.app.data.transaction((tx) => tx.deleteData({ bfrdReasonUseAC: {} }));
    // Whether reasons are needed is worked out when the dialog opens, so it has to be opened anew
    // after the table is emptied.
    await t.tap('cancel');
    await t.run(() => t.app.core.addPanelModal('tolka-endjourney'));
    await end(t);
    expect(t.app.menu.menuLevel).toBe(1);
  });
});

test('a colleague without work on the road can end the journey that was left open', async () => {
  const t = await startTestApp({ user: 'sami', settings: CODES });
  await t.startJourney();
  await t.restart();
  await t.signIn('walid');
  expect([t.message(), t.shown()]).toEqual(['colleagueJourney', expect.stringContaining('Sami Haddad')]);
  // Declining the message leaves the journey open; the key `endJourney` then leads to the same
  // dialog.
  await t.tap('no');
  await t.tap('endJourney');
  await end(t);
  expect(t.app.menu.menuLevel).toBe(1);
  expect(await t.rows('SELECT HHUserID FROM bfruHHUserLog WHERE HHActionID = 33')).toEqual([{ HHUserID: 4 }]);
});
