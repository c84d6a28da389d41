/*
 * Plays the yes or no checks through a test app, the way a supervisor taps them, and then compares
 * the rows of bfruSupervisorSurveyResults. The helpers prepare a visit, open a check by its
 * option, answer the open question and read back what was saved. Answers open the next question by
 * themselves, so a test turns back explicitly when it needs an earlier one. Checks of a shop need
 * the visit that inShop starts.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { type RecordName, recordTypes } from '../checks/recordTypes.ts';

/**
 * The option travels inside the string, while the cast lets the compiler take the whole for the
 * bare panel name.
 */
const check = (option: string) => `survey-qusyesno.{option:'${option}'}` as 'survey-qusyesno';

/** Beside the shelves of a shop, on a day for such checks. */
async function inShop(settings = {}): Promise<TestApp> {
  const t = await startTestApp({ user: 'nadia', settings });
  t.app.survey.setFinishTask('ClockIn', 1);
  await t.visitCustomer();
  return t;
}

/** The question has to be the open one. */
const answer = (t: TestApp, record: RecordName, choice: number) =>
  t.tap(`Radio_${recordTypes[record].id}_${choice}`);
/**
 * Opens a question by tapping its row, which works only while the question is still in the open
 * list. Settled ones have no such key.
 */
const turnTo = (t: TestApp, record: RecordName) => t.tap(`question_${recordTypes[record].id}`);

/**
 * How a choice is stored depends on its question. In the rows below, a plain yes or no puts choice
 * 1 as bit 1 and choice 2 as bit 0, with int 0. The barcode status leaves bit null and stores
 * choice 2 as int 2.
 */
interface Saved {
  id: number;
  bit: number | null;
  int: number;
  text: string;
  number: number | null;
  picture: string | null;
}
/**
 * Sorted by Id, so that the lists expected below can rely on a fixed order.
 */
const saved = (t: TestApp) =>
  t.rows(
    `SELECT SurveyRecordTypeID AS id, CustomBit1 AS bit, CustomInt1 AS int, CustomText1 AS text, CustomNumeric1 AS number,
      PictureID AS picture FROM bfruSupervisorSurveyResults ORDER BY Id`,
  ) as unknown as Promise<Saved[]>;

test('one tap answers, the next question follows, and what is done is ticked', async () => {
  const t = await inShop();
  await t.open(check('InvVald'));
  await t.tap('confirmButton');
  expect(t.message()).toBe('MustSelectStatus');
  await t.tap('ok');
  // No turnTo is needed between these two answers, because the first one opens the question of the
  // second.
  await answer(t, 'FieldLastInvoice', 2);
  await answer(t, 'FieldLastCollection', 1);
  // Nothing is confirmed yet, so the two answers can only come from the kept draft after this
  // restart.
  await t.restart();
  await t.signIn('nadia');
  await t.tap('confirmButton');
  expect(await saved(t)).toMatchObject([
    { id: 2001, bit: 0, int: 0 },
    { id: 2002, bit: 1, int: 0 },
  ]);
  expect(t.app.survey.isDone('FieldLastInvoice')).toBe(true);
  expect(t.app.survey.isDone('FieldBarcodeStatus')).toBe(false);
});

test('another question of the same list is opened there, and nothing that was answered is lost', async () => {
  const t = await inShop();
  await t.open(check('InvVald'));
  await answer(t, 'FieldLastInvoice', 1);
  // The answer has moved the list on to the next question. The refresh button asks for the open
  // one, so the test has to go back first.
  await turnTo(t, 'FieldLastInvoice');
  await t.tap('refreshButton'); // leads to a page of its own
  // Opens a check of the same list while the invoice page lies on top. The panel that is already
  // open closes that page and turns to the barcode question.
  await t.run(() => void t.app.core.addPanel(check('BrcStatus')));
  await answer(t, 'FieldBarcodeStatus', 2);
  await t.tap('confirmButton');
  expect(await saved(t)).toMatchObject([{ id: 2001 }, { id: 2011, bit: null, int: 2 }]);
  expect(t.app.core.panels).toHaveLength(1);
});

test('each day asks anew', async () => {
  const t = await startTestApp({ user: 'nadia' });
  await t.open(check('PreFieldUniform'));
  await answer(t, 'PreFieldUniform', 1);
  // The draft carries the number of its day. On another day it is not taken over, so confirming
  // finds no answer at all.
  t.setClock(new Date(2026, 2, 3, 8));
  await t.restart();
  await t.signIn('nadia');
  await t.tap('confirmButton');
  expect(t.message()).toBe('MustSelectStatus');
});

test('a picture stays with its question, however quick the answer after it', async () => {
  const t = await inShop();
  await t.open(check('DispStatus'));
  // Both taps start together, and the picture is taken only after the answer has moved the list
  // on. It still has to be saved with the display location, as row 2009.
  await Promise.all([t.tap('capture'), answer(t, 'FieldDisplayLocation', 3)]);
  await t.takePicture();
  await t.tap('confirmButton');
  expect(await saved(t)).toMatchObject([{ id: 2008 }, { id: 2009, picture: expect.any(String) }]);
});

test('what cannot be told by yes or no is saved as it was said, with its pictures', async () => {
  const t = await inShop();
  await t.open(check('DispStatus'));
  // A picture without a choice is not an answer, but it shows that something was begun. That is
  // why the message names the unanswered question instead of MustSelectStatus.
  await t.tap('capture');
  await t.takePicture();
  await t.tap('confirmButton');
  expect(t.message()).toBe('PleaseAnswerIssueNumber');
  await t.tap('ok');
  await answer(t, 'FieldDisplayLocation', 3);
  await turnTo(t, 'FieldActivityImplement');
  await answer(t, 'FieldActivityImplement', 3);
  await turnTo(t, 'FieldVisitRemark');
  await t.type(`Text_${recordTypes.FieldVisitRemark.id}`, 'The door sticks');
  // Two quick taps on the button must not save the rows twice.
  await Promise.all([t.tap('confirmButton'), t.tap('confirmButton')]);
  // Row 2007 comes first although it was answered after 2008. The picture has a row of its own,
  // 2009, and the answer it belongs to keeps picture null.
  expect(await saved(t)).toMatchObject([
    { id: 2007, bit: 0, int: 3 },
    { id: 2008, bit: null, int: 3, picture: null },
    { id: 2009, bit: null, int: 0, picture: expect.any(String) },
    { id: 2012, bit: null, int: 0, text: 'The door sticks' },
  ]);

  // It can be corrected, but the company will have heard of it.
  await t.open(check('VisitRemark'));
  // A saved answer makes its question a must, so emptying the text is refused.
  await t.type(`Text_${recordTypes.FieldVisitRemark.id}`, '');
  expect(t.message()).toBe('QuestionMustBeAnswered');
});

test('a balance that nobody could ask for is none', async () => {
  const t = await inShop();
  t.isOnline = false;
  await t.open(check('Balance'));
  await t.tap('outstandingButton');
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  await answer(t, 'FieldCreditBalance', 1);
  await t.tap('confirmButton');
  expect(await saved(t)).toMatchObject([{ id: 2003, bit: 1, number: null }]);

  // Until the company has it, it is the same answer. Who asks for the balance wants it saved.
  t.isOnline = true;
  // Choice 1 stays as it was. Only the tap on refresh makes the answer count as changed, and the
  // result is still one row, now with a number.
  await t.open(check('Balance'));
  await t.tap('refreshButton');
  await t.tap('confirmButton');
  expect(await saved(t)).toMatchObject([{ id: 2003, bit: 1, number: expect.any(Number) }]);
});

test('what was answered today is only read where the company wants that', async () => {
  const t = await inShop({ UserCanEditSurveyProcess: 0 });
  await t.open(check('InvVald'));
  await answer(t, 'FieldLastInvoice', 2);
  await t.tap('confirmButton');
  await t.open(check('InvVald'));
  // With the setting at 0 the saved answer is drawn as a plain row, so there is nothing to tap,
  // while its text can still be read.
  await expect(turnTo(t, 'FieldLastInvoice')).rejects.toThrow('There is no');
  expect(t.shown()).toContain('last invoice correct? No');
});

test('what the company knows stands beside the question', async () => {
  const t = await inShop();
  for (const [option, told] of [
    ['InvVald', 'SAR'],
    ['VistConst', 'Sami Haddad'],
  ] as const) {
    await t.open(check(option));
    await t.tap('refreshButton');
    expect(t.shown()).toContain(told);
    await t.tap('backButton');
  }
});

// The last column is the approval that has to be given before the list opens; undefined means that
// it opens without one.
test.each([
  ['a field check away from the shop', 'InvVald', { GPSValidationIsMustToStartSurveyProcess: 1 }, 'BRKGPS'],
  [
    'an accompany check on a day for an area',
    'Greeting',
    { FieldAndAccompanyCheckCanBeDoneTogether: 2 },
    'BRKACCOMPANY',
  ],
  [
    'the same where all is done together',
    'Greeting',
    { FieldAndAccompanyCheckCanBeDoneTogether: 1 },
    undefined,
  ],
])('%s', async (_, option, settings, approval) => {
  const t = await inShop(settings);
  // The opening is not awaited, because the approval it may ask for is given only on the next
  // line.
  await t.run(() => void t.app.core.addPanel(check(option)));
  if (approval) await t.approve(approval);
  // Reaching a question proves that the list has opened.
  await turnTo(t, option === 'Greeting' ? 'AccompanyStore' : 'FieldLastCollection');
});
