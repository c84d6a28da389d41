/*
 * Plays the salesmen checks through the whole app as one supervisor, then compares the saved rows
 * and the finish tasks. Each test starts its own app through `atBranch`, whose settings it can
 * override, so nothing carries over between them.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { recordTypes } from '../checks/recordTypes.ts';

const [SAMI, OMAR] = [101, 106];
const ELECTRICAL = recordTypes.VanMaintenanceElectrical.id;

/** Where nobody has to clock in. */
const atBranch = (settings: Record<string, number> = {}): Promise<TestApp> =>
  startTestApp({
    user: 'nadia',
    settings: { ClockInOutReadMode: 4, ...settings },
  });
/**
 * The option decides which record the check is saved under, here the electrical one.
 */
const openVans = (t: TestApp) =>
  t.open("survey-vanmaintenance.{option:'Electrical'}", { option: 'Electrical' });
const answered = (t: TestApp) =>
  t.rows(
    `SELECT SurveyRecordTypeID AS type, MainEntityValue AS owner, CustomBit1 AS yes, CustomInt1 AS answer, CustomText1 AS note
    FROM bfruSupervisorSurveyResults ORDER BY Id`,
  );

test('what she says of the vans outlives a killed app, and is finished with the last one', async () => {
  const t = await atBranch();
  await openVans(t);
  await t.tap('Checked', 'Sami Haddad');
  // Elsewhere on the row each tap goes on to the next answer.
  await t.tap('salesman', 'Omar Khalil');
  // An untouched salesman already stands at answer 1, so the first tap gives 2 and this one 3.
  await t.tap('salesman', 'Omar Khalil');
  await t.restart();
  await t.signIn('nadia');
  // Opening the note keeps the answer chosen before the restart, which shows that it was restored.
  await t.tap('note', 'Omar Khalil');
  await t.type('vanNoteField', 'Headlight broken');
  await t.tap('done');
  await t.tap('confirmButton');
  expect(await answered(t)).toEqual([
    { type: ELECTRICAL, owner: SAMI, yes: 1, answer: 1, note: '' },
    { type: ELECTRICAL, owner: OMAR, yes: 1, answer: 3, note: 'Headlight broken' },
  ]);
  // Two of the four are still unanswered, so saving has not finished the record.
  expect(t.app.survey.getFinishTask('VanMaintenanceElectrical')).toBe(false);

  await openVans(t);
  for (const name of ['Youssef Amer', 'Tariq Salem']) await t.tap('Checked', name);
  // A second tick turns yes into no. A no is an answer too, so with it all four are checked.
  await t.tap('Checked', 'Tariq Salem');
  await t.tap('confirmButton');
  expect((await answered(t)).map(({ yes }) => yes)).toEqual([1, 1, 1, 0]);
  expect(t.app.survey.getFinishTask('VanMaintenanceElectrical')).toBe(true);
  expect(t.app.survey.getFinishTask('VanMaintenanceMechanical')).toBe(false);
});

test('where answers are final, she only reads them again', async () => {
  const t = await atBranch({ UserCanEditSurveyProcess: 0 });
  await t.open('survey-qusselectsalesman');
  for (const name of ['Sami Haddad', 'Youssef Amer', 'Tariq Salem']) await t.tap('Checked', name);
  // This check has no answers to choose from, so a note on an unticked salesman counts as a no:
  // hence `yes: 0` below.
  await t.tap('note', 'Omar Khalil');
  await t.type('vanNoteField', 'Ill today');
  await t.tap('done');
  await t.tap('confirmButton');
  expect((await answered(t)).find(({ owner }) => owner === OMAR)).toMatchObject({
    yes: 0,
    note: 'Ill today',
  });
  await t.open('survey-qusselectsalesman');
  // His row is locked by now: this tap changes nothing, and the note opens for reading.
  await t.tap('salesman', 'Sami Haddad');
  await t.tap('note', 'Sami Haddad');
  await t.tap('done');
  expect(t.shown()).toContain('Saved today');
  // Still the four rows of the first round.
  expect(await answered(t)).toHaveLength(4);
});

test('nobody checks vans before she has clocked in, nor from elsewhere unless a supervisor allows it', async () => {
  const t = await atBranch({ ClockInOutReadMode: 0, GPSValidationIsMustToStartSurveyProcess: 1 });
  await openVans(t);
  expect(t.message()).toBe('DoClockIn');
  await t.tap('ok');
  await t.run(() => t.app.survey.setFinishTask('ClockIn', 1));
  // Not awaited, because the opening waits for the approval that the next line gives.
  void openVans(t);
  await t.approve('BRKGPS');
  await t.tap('Checked', 'Sami Haddad');
  await t.tap('confirmButton');
  expect(await t.rows('SELECT ACTransID FROM bfruACReason')).toHaveLength(1);
});
