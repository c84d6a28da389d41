/*
 * Runs the survey of a shop's places in a test app, from taps on keys to the rows in the device's
 * tables and what is uploaded. The tests cover separate reports for each questionnaire, recovery
 * after a restart, refusals, and the correction of a saved report. They rely on the demo data:
 * place 1 has two questionnaires, place 2 has one and place 3 has none.
 */
import { expect, test } from 'vitest';
import { dueWork } from '../../../sandbox/demo/visits.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { tapAll } from '../../sales/voucher/testScreen.ts';

const LOOKS = 'MSGroupData_7';
const LABELS = 'MSGroupData_8';
const [CLEAN, NOT_CLEAN] = ['Radio_701_7011', 'Radio_701_7012'];
const GAPS = 'Integer_702';
const [PRICES, POSTER] = ['check_801_8011', 'check_801_8012'];

/**
 * At place 1 no questionnaire is open at first, so a test has to tap one; at place 2 the only one
 * opens by itself.
 */
async function atShelf(LocationID = 1): Promise<TestApp> {
  const t = await startTestApp({ user: 'maya' });
  await t.visitCustomer(dueWork.locations);
  await t.open('merch-locationtrackingsurvey', { LocationID });
  return t;
}

/**
 * Gives a row for each ticked choice, so one question can have several. The fixed order matters,
 * because the expected lists are compared by position.
 */
const answers = (t: TestApp) =>
  t.rows(`SELECT MSReportNumber AS report, LocationID AS place, MSIssueID AS question, MSChoiceVal AS value FROM bfruMSReportDetail
    ORDER BY MSReportNumber, MSIssueID, MSChoiceID`);

test('each questionnaire of a shelf is a report of its own, which is corrected alone as long as the visit lasts', async () => {
  const t = await atShelf();
  await tapAll(t, LOOKS, CLEAN);
  await t.type(GAPS, '4');
  // Two of three questions are answered, and the 66.67 percent is cut off, not rounded.
  expect(t.shown()).toContain('How it looks Not saved yet 66 %');
  // Refused because the open questionnaire has unsaved changes; tapping its own heading closes it
  // and lets the other one open.
  await t.tap(LABELS);
  expect(t.message()).toBe('pleaseCloseOpenedSurvey');
  // What is closed keeps its answers, whatever is saved meanwhile.
  await tapAll(t, 'ok', LOOKS, LABELS, PRICES, POSTER, 'ConfirmSurvey_8', 'yes');
  expect(t.shown()).toContain('How it looks Not saved yet 66 %');
  await tapAll(t, LOOKS, 'ConfirmSurvey_7', 'yes');
  // With the second report saved, no questionnaire is left without a report or with changes, so
  // the panel closes itself.
  expect(t.app.core.activePanel?.panelCode).not.toContain('survey');

  await t.open('merch-locationtrackingsurvey', { LocationID: 1 });
  // The tap on the first choice takes its tick away. Question 801 keeps one row, and the report
  // keeps its number because the visit is still the same.
  await tapAll(t, LABELS, PRICES, 'ConfirmSurvey_8', 'yes');
  expect(await answers(t)).toMatchObject([
    { report: 'SUR00001', place: 1, question: 801 },
    { report: 'SUR00002', place: 1, question: 701 },
    { report: 'SUR00002', place: 1, question: 702, value: '4' },
  ]);
  await t.run(() => t.app.sync.fullSync());
  expect(await t.company.uploaded('bfruMSReportHeader')).toMatchObject([
    { MSReportNumber: 'SUR00001', LocationID: 1 },
    { MSReportNumber: 'SUR00002', LocationID: 1 },
  ]);
  expect(await t.company.uploaded('bfruMSReportDetail')).toHaveLength(3);

  // The upload leaves the answers on the device.
  expect(await answers(t)).toHaveLength(3);

  // Another visit says what it finds itself.
  await t.rows('UPDATE bfruMSReportHeader SET VisitNo = VisitNo - 1');
  // With the reports moved to an earlier visit, the same place starts empty.
  await t.open('merch-locationtrackingsurvey', { LocationID: 1 });
  expect(t.shown()).toContain('How it looks 3 questions 0 %');
});

test('answers outlive a killed app, and nobody gives them up by a slip', async () => {
  const t = await atShelf(2);
  await tapAll(t, NOT_CLEAN);
  await t.restart();
  await t.signIn('maya');
  expect(t.shown()).toContain('How it looks Not saved yet 33 %');
  await t.tap('backButton');
  expect(t.message()).toBe('cancelChanges');
  // The no keeps the answers, which can then still be saved.
  await tapAll(t, 'no', 'ConfirmSurvey_7', 'yes');
  expect(await answers(t)).toMatchObject([{ place: 2, question: 701 }]);
});

test('a question that must be answered is shown, and a place without questions says so', async () => {
  const t = await atShelf(3);
  expect(t.message()).toBe('noLocationSurvey');
  await t.tap('ok');
  await t.open('merch-locationtrackingsurvey', { LocationID: 2 });
  // Only the second question gets an answer, so confirming has to stop at the first, which is
  // required.
  await t.tap('question_702');
  await t.type(GAPS, '4');
  await t.tap('ConfirmSurvey_7');
  expect(t.message()).toBe('PleaseAnswerIssueNumber');
  await tapAll(t, 'ok', CLEAN);
  await t.open('merch-locationtrackingsurvey', { LocationID: 1 });
  // The panel is still open for place 2, and asking for another place must not switch it silently.
  expect(t.message()).toBe('closeOpenPanel');
});

test('a saved report is read with its pictures, and corrected where it was made until the company has it', async () => {
  const t = await atShelf(2);
  await t.tap('capture');
  await t.takePicture();
  await tapAll(t, CLEAN, 'question_703', 'Date_703', 'Ok', 'ConfirmSurvey_7', 'yes');
  await t.open('merch-viewmerch');
  expect(t.shown()).toMatch(/How it looks 2 answers SUR00001/);
  await t.tap('View');
  expect(t.shown()).toMatch(
    /^How it looks SUR00001 .*Place Fridge at the entrance Is it clean\? Yes .*When was it repaired\? 02\/03\/2026/,
  );
  // The rest of the key is not known beforehand, so the picture is found by its prefix.
  const picture = t.keyed.find((one) => one.getAttribute('key')?.startsWith('picture_'))!;
  await t.tap(picture.getAttribute('key')!);
  expect(t.app.core.modalPanels.at(-1)?.type).toBe('fullimage');
  await t.tap('Back');

  await tapAll(t, 'Edit', 'question_701', NOT_CLEAN, 'Confirm', 'yes');
  expect(t.shown()).toMatch(/^Saved checks/);
  // The correction stays under the same number and keeps the answer that was not touched. The date
  // is stored with day and month the other way round than it is shown.
  expect(await answers(t)).toMatchObject([
    { report: 'SUR00001', place: 2, question: 701, value: 'NO' },
    { report: 'SUR00001', place: 2, question: 703, value: '03/02/2026 12:00:00 AM' },
  ]);
  // The picture has to survive the correction of the question it belongs to.
  expect(await t.rows('SELECT MSIssueID FROM bfruMSReportPicturesData')).toEqual([{ MSIssueID: 701 }]);
  await t.run(() => t.app.sync.fullUpload());
  await t.tap('Edit');
  // Once uploaded, the report can no longer be edited here.
  expect(t.message()).toBe('VoucherIsUploaded');
});
