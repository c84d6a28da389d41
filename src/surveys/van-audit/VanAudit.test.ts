/*
 * Follows one audit of two salesmen from the keypad through a restart and a lookup to the saved
 * results.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { recordTypes } from '../checks/recordTypes.ts';
import { figures } from './VanAudit.ts';

const [SAMI, OMAR] = [101, 106];

test('she types what she counts, the company tells the rest, and a figure that nobody knows stays empty', async () => {
  const t = await startTestApp({
    user: 'nadia',
    settings: { ClockInOutReadMode: 4, VanAuditMode: 1 },
  });
  await t.open('survey-vanauditsalesman');
  await t.tap('salesman', 'Sami Haddad');
  await t.tap('Damaged');
  // The digits make 45. The key `down` enters it and goes on to the next salesman with the same
  // figure.
  for (const key of ['4', '5']) await t.tap(key);
  // The same figure of the next salesman.
  await t.tap('down');
  expect(t.shown()).toContain('Omar Khalil');
  for (const key of ['7', 'ok']) await t.tap(key);
  await t.restart();
  await t.signIn('nadia');

  t.isOnline = false;
  // The lookup needs the company, so it is refused offline and works once the app is online again.
  await t.tap('salesman', 'Omar Khalil');
  await t.tap('Refresh');
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  t.isOnline = true;
  await t.tap('Refresh');
  expect(t.shown()).toMatch(/Goods in the van [\d,.]+ SAR/);
  await t.tap('done');
  await t.tap('confirmButton');

  const saved = await t.rows(
    'SELECT SurveyRecordTypeID, CustomNumeric1 FROM bfruSupervisorSurveyResults WHERE MainEntityValue = ? ORDER BY Id',
    SAMI,
  );
  // A salesman with one figure still gets a row for each of the seven, in the order of `figures`,
  // with null for the rest.
  expect(saved).toEqual(
    figures.map(({ name, record }) => ({
      SurveyRecordTypeID: recordTypes[record].id,
      CustomNumeric1: name === 'Damaged' ? 45 : null,
    })),
  );
  const [{ told }] = (await t.rows(
    'SELECT count(CustomNumeric1) AS told FROM bfruSupervisorSurveyResults WHERE MainEntityValue = ?',
    OMAR,
  )) as [{ told: number }];
  // The 7 for damaged goods and the three figures told by the company. Nulls are not counted.
  expect(told).toBe(4);
  // The task is finished only when all salesmen are audited, and here just two are.
  expect(t.app.survey.getFinishTask('VanAudit')).toBe(false);

  // An audit is final, but for what the company tells.
  await t.open('survey-vanauditsalesman');
  await t.tap('salesman', 'Sami Haddad');
  expect(t.shown()).toContain('Saved today');
});
