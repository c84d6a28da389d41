/*
 * Plays the questionnaires at a customer through the running app: a user signs in, visits a
 * customer, opens the screen, then taps and types by the `key` of an element. What counts is what
 * a user sees (texts, progress, messages) and what stands in the tables after the save. The keys
 * carry ids, first of the question and then of the choice, so the tests depend on the demo data.
 * The customer has to be visited before the screen is opened, as the screen takes the visited one
 * unless told otherwise.
 */
import { expect, test } from 'vitest';
import { dueWork } from '../../../sandbox/demo/visits.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { OfferedSurvey } from '../../core/product/surveyGroups.ts';
import type { RecordTap } from '../../kit/list.ts';
import type { MarketSurveyController } from './MarketSurveyController.ts';

const FRIDGES = 'Integer_101';

async function atShop(place: number = dueWork.survey): Promise<TestApp> {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer(place);
  return t;
}

/**
 * Reads the field as it is drawn now; it throws where no element has this key.
 */
const valueIn = (t: TestApp, key: string) =>
  (t.keyed.find((one) => one.getAttribute('key') === key) as HTMLInputElement).value;

test('an answer leads to other questions, and the customer can be left when all are answered', async () => {
  const t = await atShop();
  await t.open('merch-marketsurvey');
  // The first percentage on the screen. Two answers of three give 66, not 67: the share is cut,
  // not rounded.
  const progress = () => /\d+ ?%/.exec(t.shown())?.[0];
  await t.type(FRIDGES, '3');
  expect(progress()).toBe('33 %');
  await t.tap('next');
  expect(document.activeElement?.getAttribute('key')).toBe('Radio_103_1031');
  await t.tap('Radio_103_1031', 'Ours');
  expect(progress()).toBe('66 %');
  await t.tap('Radio_104_1041', 'Yes');
  expect(progress()).toBe('100 %');

  await t.tap('question_101');
  // Zero instead of 3 leads to other questions, so it has to be agreed to first. "No" brings back
  // the 3 together with the answers that hang on it, hence still 100 %.
  await t.type(FRIDGES, '0');
  expect(t.message()).toBe('changeChoice');
  await t.tap('no');
  expect([valueIn(t, FRIDGES), progress()]).toEqual(['3', '100 %']);
  await t.type(FRIDGES, '0');
  await t.tap('yes');
  expect(progress()).toBe('33 %');
  await t.tap('Confirm');
  expect(t.message()).toBe('PleaseAnswerIssueNumber');
  await t.tap('ok');
  await t.type('Text_102', 'No room');
  expect(progress()).toBe('100 %');
  await t.tap('Confirm');
  expect(t.message()).toBe('ConfirmMarketSurvey');
  await t.tap('yes');
  // Only the new way is written, 101 and then 102, with places counted from 0. The answers to 103
  // and 104 went when the change was agreed to.
  expect(
    await t.rows('SELECT MSIssueID, MSChoiceVal, MSIssueReportSequence AS place FROM bfruMSReportDetail'),
  ).toEqual([
    { MSIssueID: 101, MSChoiceVal: '0', place: 0 },
    { MSIssueID: 102, MSChoiceVal: 'No room', place: 1 },
  ]);
  await t.run(() => t.app.sync.fullSync({ syncDownloadGuid: 'after it' }));
  await t.run(() => t.app.customer.exitCustomer());
  expect([t.message(), t.app.menu.menuLevel]).toEqual([undefined, 2]);
});

test('a questionnaire that is tapped in haste opens once, and its back key leads to the others', async () => {
  const t = await startTestApp({ user: 'maya' });
  await t.visitCustomer();
  await t.open('merch-marketsurvey');
  const screen = t.app.core.getViewController('merch-marketsurvey') as MarketSurveyController;
  const tap = { key: 'group', record: screen.groups[0]! } as RecordTap<OfferedSurvey>;
  // Both taps start before either has read its questions. The second finds them open and ends, so
  // a single step back reaches the list; had the page been opened twice, its double would still be
  // there.
  await t.run(() => Promise.all([screen.onMSGroupListLabelTap(tap), screen.onMSGroupListLabelTap(tap)]));
  await t.tap('backButton');
  expect(screen.page?.name).toBe('groups');
});

test('a number that is refused leaves the answer as it was, though its first digits would do', async () => {
  const t = await atShop();
  await t.open('merch-marketsurvey');
  await t.type(FRIDGES, '2');
  // Neither the refused number nor a beginning of it may take the place of the 2 that was entered
  // before.
  await t.keys('50');
  await t.tap('question_101');
  expect(t.message()).toBe('ExceedMaximumVal');
  await t.tap('ok');
  await t.tap('question_101');
  await t.tap('question_101');
  expect(valueIn(t, FRIDGES)).toBe('2');
});

test('one question after the other fills the screen, and who only reads a saved report leaves it unasked', async () => {
  const t = await atShop();
  // 1 is the mode that shows one question at a time. It has to be set before the screen opens,
  // which is when the groups are read.
  await t.rows('UPDATE bfrdMSGroup SET MSGroupIssueDisplayModeID = 1');
  await t.open('merch-marketsurvey');
  await t.type(FRIDGES, '3');
  await t.tap('next');
  // The first choice leads on by itself to "Are they full?". Once that is changed on the way back,
  // the screen stays at "Whose are they?", and `next` is needed.
  await t.tap('Radio_103_1031');
  expect(t.shown()).toContain('Are they full?');
  await t.tap('previous');
  await t.tap('Radio_103_1032');
  expect(t.shown()).toContain('Whose are they?');
  await t.tap('next');
  await t.tap('Radio_104_1041');
  await t.tap('Confirm');
  await t.tap('yes');

  await t.open('merch-marketsurvey');
  // Going through a saved report changes nothing in it, so the way back asks no question and ends
  // at the list of reports.
  await t.tap('edit');
  await t.tap('next');
  expect(t.shown()).toContain('Whose are they?');
  await t.tap('backButton');
  expect(t.shown()).toContain('New survey');
});

const atMayas = async (place?: number): Promise<TestApp> => {
  const t = await startTestApp({ user: 'maya' });
  await t.visitCustomer(place);
  return t;
};

/**
 * Several choices of one question share its place, so `Id` settles their order.
 */
const answers = (t: TestApp) =>
  t.rows(`SELECT MSReportNumber AS number, MSIssueID AS id, MSChoiceVal AS value, MSChoiceNumVal AS score,
    MSChoiceComment AS note FROM bfruMSReportDetail ORDER BY MSIssueReportSequence, Id`);

test('a report with pictures, a score and a note is saved, and goes on later under its number', async () => {
  const t = await atMayas();
  await t.open('merch-marketsurvey');
  await t.tap('group', 'Water on the shelf');
  await t.tap('Radio_201_2011');
  await t.tap('Radio_202_2022');
  // The choice 2022 calls for a picture, so the save is refused until one is taken.
  await t.tap('Confirm');
  expect(t.message()).toBe('PleaseTakePictureForIssueNumber');
  await t.tap('ok');
  await t.tap('capture');
  await t.takePicture();
  await t.tap('next');
  await t.type('Integer_203', '3.5');
  expect(t.message()).toBe('NotInteger');
  await t.tap('ok');

  // What was answered outlives the app; what was no answer does not.
  await t.restart();
  await t.signIn('maya');
  expect(t.shown()).toContain('Within reach 1 picture');
  await t.tap('question_205');
  await t.tap('check_205_2053');
  await t.tap('check_205_2051');
  await t.tap('NoteImg_205');
  await t.type('Note_205', 'Cheaper than ours');
  await t.tap('Confirm');
  await t.tap('yes');
  const [number, rest] = ['SUR', { score: 0, note: '' }];
  // 203 is missing, as its 3.5 was refused and nothing else was entered. 205 has a row for each of
  // its two choices, both with the same note. 207 is there without any tap in this test.
  const saved = [
    { ...rest, id: 201, value: 'YES', score: 0.3 },
    { ...rest, id: 202, value: 'WITHIN REACH' },
    { ...rest, id: 205, value: 'NADA SPRINGS', note: 'Cheaper than ours' },
    { ...rest, id: 205, value: 'OASIS PURE', note: 'Cheaper than ours' },
    { ...rest, id: 207, value: 'YES', score: 0.4 },
  ];
  expect(await answers(t)).toMatchObject(saved);
  expect(await t.rows('SELECT MSIssueID FROM bfruMSReportPicturesData')).toEqual([{ MSIssueID: 202 }]);

  await t.open('merch-marketsurvey');
  await t.tap('group', 'Water on the shelf');
  await t.tap('edit');
  await t.tap('question_201');
  await t.tap('Radio_201_2012');
  await t.tap('Confirm');
  await t.tap('yes');
  // Only 201 was corrected: its score falls from 0.3 to 0, and the rows after it stay as they
  // were.
  expect((await answers(t)).slice(0, 3)).toMatchObject([
    { id: 201, value: 'NO', score: 0 },
    saved[1],
    saved[2],
  ]);
  const headers = await t.rows<{ MSReportType: number; MSReportNumber: string }>(
    'SELECT MSReportType, MSReportNumber FROM bfruMSReportHeader',
  );
  // A correction is written under the same number, so there is still one header, and the picture
  // is not doubled.
  expect(headers).toHaveLength(1);
  expect(headers[0]!.MSReportNumber).toContain(number);
  expect(await t.rows('SELECT MSIssueID FROM bfruMSReportPicturesData')).toHaveLength(1);

  // Whoever has the device next does not go on with it.
  await t.rows('UPDATE bfruMSReportHeader SET _OwnerID = 999');
  // Opened by its number, a report of another owner is not found for correction, and the screen
  // says why instead of showing questions.
  await t.open('merch-marketsurvey', headers[0]!);
  expect(t.message()).toBe('VoucherOfColleague');
});

test('what the company asks no more stays in a corrected report, and so does what can be chosen no more', async () => {
  const t = await atMayas();
  await t.open('merch-marketsurvey');
  await t.tap('group', 'Water on the shelf');
  for (const key of ['Radio_201_2011', 'Radio_202_2022', 'capture']) await t.tap(key);
  await t.takePicture();
  for (const key of ['question_205', 'check_205_2051', 'Confirm', 'yes']) await t.tap(key);
  const saved = await answers(t);

  // Takes away a whole question that was answered, and of another question the very choice that
  // was made.
  await t.rows('DELETE FROM bfrdMSIssue WHERE MSIssueID = 205');
  await t.rows('DELETE FROM bfrdMSChoice WHERE MSChoiceID = 2022');
  await t.open('merch-marketsurvey');
  await t.tap('group', 'Water on the shelf');
  for (const key of ['edit', 'question_201', 'Radio_201_2012', 'Confirm', 'yes']) await t.tap(key);
  // Keeps one value for each question, which is enough here because 205 has a single choice this
  // time.
  const byId = (rows: typeof saved) => new Map(rows.map((row) => [row.id, row.value]));
  expect(byId(await answers(t))).toEqual(byId(saved).set(201, 'NO'));
});

test('back from the questions asks before answers are lost, and back from all answers loses none', async () => {
  const t = await atMayas();
  await t.open('merch-marketsurvey');
  await t.tap('group', 'Water on the shelf');
  await t.tap('Radio_201_2011');
  await t.tap('more');
  await t.tap('Summary');
  // The first step back only closes the page of all answers. The second would give the answers up,
  // and therefore asks.
  await t.tap('backButton');
  expect(t.shown()).toContain('Is our water there? Yes');
  await t.tap('backButton');
  expect(t.message()).toBe('cancelChanges');
  await t.tap('yes');
  // Giving up has to clear the kept copy as well, or the answers would come back with the next
  // start.
  await t.restart();
  await t.signIn('maya');
  expect(t.shown()).not.toContain('Is our water there?');
});

test('a survey that comes before all other work opens by itself, and is left by saving it or with the customer', async () => {
  const t = await atMayas(dueWork.preActivity);
  const isAsked = () => t.shown().includes('Is the shop open as usual?');
  // This screen hides its back key, so there is nothing to tap. Other ways out are the save and
  // the code of the visited customer, which C1 is not.
  await expect(t.tap('backButton')).rejects.toThrow('There is no');
  expect(isAsked()).toBe(true);
  expect(await t.app.customer.isPreActivitySurveyDue()).toBe(true);
  await t.scan('C1');
  expect(t.message()).toBe('InvalidBarcode');
  await t.tap('ok');
  await t.tap('Radio_301_3011');
  await t.tap('Radio_302_3022');
  await t.tap('Confirm');
  await t.tap('yes');
  expect(t.message()).toBe('SurveyNonIdenticalAnswersWithPeriod');
  await t.tap('ok');
  expect(await t.app.customer.isPreActivitySurveyDue()).toBe(false);
  // Setting the menu anew must not open it again once it is saved.
  await t.run(() => t.app.menu.setMenu());
  expect(isAsked()).toBe(false);
});

// The number is the state that both the task and the exception must reach: 2 when answered, 3 when
// dropped.
test.each([
  ['answered', 2],
  ['dropped', 3],
] as const)('a task is %s, and with it the exception behind it', async (what, state) => {
  const t = await atMayas();
  const [task] = await t.rows<{ id: number; MSGroupID: number; behind: number }>(
    'SELECT UserTaskID AS id, MSGroupID, RefExceptionResultID AS behind FROM bfrdUserTask LIMIT 1',
  );
  await t.open('merch-marketsurvey.{featureCode:"EXS"}', {
    featureCode: 'EXS',
    ExcUserTaskID: task!.id,
    ExcMSGroupID: task!.MSGroupID,
  });
  // The screen is still open for the first task, so this call reaches it with another id and is
  // only answered by a message.
  await t.open('merch-marketsurvey.{featureCode:"EXS"}', { featureCode: 'EXS', ExcUserTaskID: task!.id + 1 });
  expect(t.message(), 'nobody answers it for another task').toBe('closeOpenPanel');
  await t.tap('ok');
  if (what === 'dropped') {
    await t.tap('more');
    await t.tap('Ignore');
  } else {
    await t.tap('Radio_601_6013');
    await t.type('Text_602', 'Nothing');
    await t.tap('Confirm');
  }
  await t.tap('yes');
  const states = () =>
    t.rows(`SELECT TaskStatusID AS task, ExceptionStatusID AS behind FROM bfrdUserTask
      JOIN bfrdExceptionTrackingResult ON ExceptionResultID = RefExceptionResultID WHERE UserTaskID = ${task!.id}`);
  expect(await states()).toEqual([{ task: state, behind: state }]);
  // The state has to hold after a download that comes ahead of the upload, and again after a full
  // sync.
  await t.run(() => t.app.sync.download({ syncDownloadGuid: 'before the upload' }));
  expect(await states()).toEqual([{ task: state, behind: state }]);
  await t.run(() => t.app.sync.fullSync({ syncDownloadGuid: 'after it' }));
  expect(await states()).toEqual([{ task: state, behind: state }]);
  // All answers carry the id of the one task, which gives one distinct row; a dropped task leaves
  // no answers at all.
  expect(await t.rows('SELECT DISTINCT UserTaskID FROM bfruMSReportDetail')).toHaveLength(
    state === 2 ? 1 : 0,
  );
});

test('the title names who is asked about, whoever is visited', async () => {
  const t = await atMayas();
  const [other] = await t.rows<{ CustomerID: number; name: string }>(
    'SELECT CustomerID, CustomerDescLan1 AS name FROM bfrdCustomer ORDER BY CustomerID DESC LIMIT 1',
  );
  // The customer is named in the call, so the title has to follow it and not the visit.
  const task = { ExcUserTaskID: 8003, ExcMSGroupID: 6, CustomerID: other!.CustomerID };
  await t.open('merch-marketsurvey.{featureCode:"EXS"}', { featureCode: 'EXS', ...task });
  expect(t.shown()).toContain(other!.name);
});

test('what was answered for a task is corrected whole, and stays with it', async () => {
  const t = await atMayas();
  const task = { ExcUserTaskID: 8003, ExcMSGroupID: 6 };
  // A flow in which 601 leads only to itself and 602 does not occur. A report made for a task is
  // corrected without its flow, so 602 must still be asked and kept.
  await t.rows(`INSERT INTO bfrdMSGroupIssueFlow (MSGroupID, FlowSequence, IssueID, NextIssueID, Expression)
    VALUES (6, 1, '601', '601', '')`);
  await t.open('merch-marketsurvey.{featureCode:"EXS"}', { featureCode: 'EXS', ...task });
  await t.tap('Radio_601_6013');
  await t.type('Text_602', 'Nothing');
  await t.tap('Confirm');
  await t.tap('yes');
  if (t.message()) await t.tap('ok');
  const [report] = await t.rows<{ MSReportType: number; MSReportNumber: string }>(
    'SELECT MSReportType, MSReportNumber FROM bfruMSReportHeader',
  );
  // Opened by the report alone, without the task; the 8003 in the rows below can therefore come
  // only from the saved report.
  await t.open('merch-marketsurvey', report!);
  await t.tap('Radio_601_6011');
  await t.tap('Confirm');
  await t.tap('yes');
  expect(
    await t.rows('SELECT MSIssueID, MSChoiceVal, UserTaskID FROM bfruMSReportDetail ORDER BY MSIssueID'),
  ).toEqual([
    { MSIssueID: 601, MSChoiceVal: 'TOO MUCH WAS ORDERED', UserTaskID: 8003 },
    { MSIssueID: 602, MSChoiceVal: 'Nothing', UserTaskID: 8003 },
  ]);
});
