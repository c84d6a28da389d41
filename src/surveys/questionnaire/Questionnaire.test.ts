/*
 * Checks how answers steer a questionnaire: which questions open, what progress and score follow,
 * and what holds a save back. Small builders make partial questions, choices and flow rows, cast
 * to the real types, so a test names just the fields it depends on. The longer tests drive one
 * Questionnaire through a sequence of entries, where each expectation relies on the entries before
 * it. The tables at the end feed flow conditions and typed text straight to their functions.
 */
import { expect, test } from 'vitest';
import type { SurveyChoice, SurveyFlow } from '../../data/tables/surveys.ts';
import { evaluateFlowCondition } from './conditions.ts';
import { Questionnaire } from './Questionnaire.ts';
import { AnswerType, type Question, refusalOf } from './questions.ts';

const question = (MSIssueID: number, type: keyof typeof AnswerType, more: Partial<Question> = {}) =>
  ({
    MSIssueID,
    MSCustomFieldTypeID: AnswerType[type],
    MSIssueIsMust: 0,
    choices: [],
    ...more,
  }) as unknown as Question;
/**
 * Only choice 1 gets a truthy MSChoiceNumVal, so it alone scores.
 */
const choices = (...ids: number[]) =>
  ids.map(
    (MSChoiceID) =>
      ({
        MSChoiceID,
        MSChoiceVal: `v${MSChoiceID}`,
        MSChoiceNumVal: MSChoiceID === 1 ? 1 : 0,
      }) as SurveyChoice,
  );
/**
 * A row without a condition gets an empty Expression, which the flow takes as holding whatever the
 * answer.
 */
const flow = (...rows: [from: number, to: number, condition?: string][]) =>
  rows.map(
    ([from, to, Expression = '']) =>
      ({ IssueID: String(from), NextIssueID: String(to), Expression }) as SurveyFlow,
  );

const fridges = question(1, 'integer');
const why = question(2, 'text');
const whose = question(3, 'choice', { choices: choices(1, 2) });
const full = question(4, 'choice', { choices: choices(1, 2) });
/**
 * The first row that holds wins, so the conditional row from 1 has to stand before the
 * unconditional one; swapped, question 2 would never be reached. Questions 2 and 4 have no row of
 * their own and end the way.
 */
const aboutFridges = {
  questions: [fridges, why, whose, full],
  flow: flow([1, 2, '@p1 = 0'], [1, 3], [3, 4]),
};

test('an answer leads to the next question, and another one past those that were answered', () => {
  const survey = new Questionnaire(aboutFridges);
  expect([survey.path, survey.next]).toEqual([[fridges], whose]);
  survey.enter(fridges, { value: '3' });
  // The flow length counts the questions that start a row plus the target of the last row: 1, 3
  // and 4. One answer of three gives 33, truncated.
  expect(survey.Progress).toBe(33);
  survey.goOn();
  survey.enter(whose, { choices: [1] });
  // Entering a single choice opens the next question by itself, so full is on the path without
  // goOn.
  expect([survey.path, survey.Progress]).toEqual([[fridges, whose, full], 66]);
  survey.enter(full, { choices: [2] });
  expect([survey.Progress, survey.next]).toEqual([100, undefined]);

  expect(survey.wouldCut(fridges, { value: '4' })).toBe(false);
  // With 0 the way runs from 1 to 2, so whose and full would drop off it, and both have answers.
  expect(survey.wouldCut(fridges, { value: '0' })).toBe(true);
  survey.enter(fridges, { value: '0' });
  expect([survey.path, survey.next, survey.Progress]).toEqual([[fridges], why, 33]);
  survey.goOn();
  survey.enter(why, { value: 'No room' });
  expect([survey.answered, survey.Progress]).toEqual([[fridges, why], 100]);
});

test('a save waits for what has to be answered further on', () => {
  const last = question(3, 'text', { MSIssueIsMust: 1 });
  const survey = new Questionnaire({
    questions: [question(1, 'text'), question(2, 'text'), last],
    flow: flow([1, 2], [2, 3]),
  });
  survey.enter(survey.path[0]!, { value: 'a' });
  // The search covers the whole way, not just the one question opened so far. Question 2 is
  // optional and passed over, and 3 is the place of the last question on the way.
  expect(survey.missing).toMatchObject({ question: last, params: [3] });
  survey.reach(last);
  expect(survey.path).toHaveLength(3);
});

test('what was skipped ends neither the way nor a report that is opened again', () => {
  const questions = [1, 2, 3].map((id) => question(id, 'text'));
  const survey = { questions, flow: flow([1, 2], [2, 3]) };
  const again = Questionnaire.reopened(survey, [
    [1, { value: 'a' }],
    [3, { value: 'c' }],
  ]);
  expect(again.path).toEqual(questions);
  // Question 2 is kept with an empty answer, so it stays on the path but is not counted as
  // answered.
  expect(new Questionnaire(survey, again.kept).answered).toHaveLength(2);
});

test('a way that comes back to a question ends there', () => {
  const questions = [question(1, 'text'), question(2, 'text')];
  const survey = new Questionnaire({ questions, flow: flow([1, 2], [2, 1]) });
  // The first call opens question 2. The second finds question 1 already on the path and opens
  // nothing.
  for (const _ of questions) survey.goOn();
  expect([survey.path, survey.next]).toEqual([questions, undefined]);
});

test('what the company supposes is an answer until somebody says otherwise', () => {
  const shop = question(1, 'choice', {
    choices: choices(1, 2),
    MSCustomFieldDefault: 'v1',
    MSIssueWeight: 0.4,
  });
  const name = question(2, 'text', { MSCustomFieldDefault: 'OK' });
  const survey = new Questionnaire({
    questions: [shop, name, question(3, 'choices', { MSCustomFieldDefault: 'v1' })],
  });
  // The third question has the same default but offers no choices, so it stays unanswered. Choice
  // 1 scores the weight: 100 * 0.4 = 40.
  expect([survey.answered, survey.WeightProgress]).toEqual([[shop, name], 40]);
  survey.enter(shop, { choices: [2] });
  survey.enter(name, { note: 'New owner' });
  // A note alone leaves the value open, so the default still shows beneath it.
  expect([survey.WeightProgress, survey.answerOf(name)]).toEqual([0, { value: 'OK', note: 'New owner' }]);
});

test.each([
  ['choice', '2', { choices: [7] }],
  ['choice', '7', { choices: [7] }],
  ['date', '07/30/2025 2:05:09 PM', { value: '20250730000000000' }],
  ['date', 'soon', {}],
] as const)('as %s, the usual answer "%s" is %o', (type, MSCustomFieldDefault, answer) => {
  // The choice with ID 7 is given the text "2", which is also the other one's ID. Default "2"
  // yields 7, so text wins over ID; default "7" matches no text and falls to the ID.
  const [other, meant] = choices(2, 7) as [SurveyChoice, SurveyChoice];
  const asked = question(1, type, { MSCustomFieldDefault, choices: [other, { ...meant, MSChoiceVal: '2' }] });
  expect(new Questionnaire({ questions: [asked] }).answerOf(asked)).toEqual(answer);
});

test('a save waits for answers that are wanted, for choices with only a comment, and for pictures', () => {
  const picture = { PictureID: 'p', PictureTakeTime: '', PictureNotes: null };
  const must = question(1, 'text', { MSIssueIsMust: 1, MSIssuePictureModeID: 2, MSIssuePictureMinVal: 1 });
  const choice = question(2, 'choice', { choices: choices(1) });
  const withoutChoices = question(3, 'choice', { MSIssueIsMust: 1 });
  const survey = new Questionnaire({ questions: [must, choice, withoutChoices] });
  const missing = () => [survey.missing?.message, survey.missing?.params];
  expect(missing()).toEqual(['PleaseAnswerIssueNumber', [1]]);
  survey.enter(must, { value: 'yes' });
  // The second parameter is the required minimum, not the number still lacking.
  expect(missing()).toEqual(['PleaseTakePictureForIssueNumber', [1, 1]]);
  survey.enter(must, { pictures: [picture] });
  survey.enter(choice, { note: 'Ask him' });
  expect(missing()).toEqual(['PleaseAnswerIssueNumber', [2]]);
  survey.enter(choice, { choices: [1] });
  // The last question must be answered but has no choices to pick from, so it does not block the
  // save.
  expect(survey.missing).toBeUndefined();
});

// Quoted and bare numbers differ, and a doubled quote stands for one. AND binds tighter than OR:
// read from left to right, the fifth row would be false. NaN equals nothing, so only <> holds for
// it.
test.each([
  ['@p1 = 7', 7, true],
  ["@p1 = '7'", 7, false],
  ["@p1 <> '7'", 7, true],
  ["@p1 = 'O''Neill OR 1 = 1'", "O'Neill OR 1 = 1", true],
  ["@p1 = 'a' OR @p1 = 'b' AND 1 = 2", 'a', true],
  ['(@p1 > 3 AND @p1 <= 5)', 5, true],
  ['@p1 > 3', 'many', false],
  ['@p1 = 1', Number.NaN, false],
  ['@p1 <> 1', Number.NaN, true],
  ['alert(1)', 1, false],
])('%s with %s is %s', (condition, answer, isSo) => {
  expect(evaluateFlowCondition(condition, () => answer)).toBe(isSo);
});

test.each([
  ['text', 'ab', 'ExceedMinmumLen'],
  ['text', 'abcdef', 'ExceedMaximumLen'],
  ['text', '', 'QuestionMustBeAnswered'],
  ['integer', '3.5', 'NotInteger'],
  ['integer', '2', 'ExceedMinmumVal'],
  ['decimal', '9.5', 'ExceedMaximumVal'],
  ['currency', '4.5', undefined],
  ['email', 'a.b', 'InvalidEmail'],
] as const)('as %s, "%s" is answered with %s', (type, typed, message) => {
  // Each typed text breaks one limit at a time where it can: 3.5 lies within 3 to 9 and fails just
  // for not being whole, while 4.5 passes as currency. Empty text is reported as unanswered, not
  // as too short.
  const limits = {
    MSCustomFieldMinLength: 3,
    MSCustomFieldMaxLength: 5,
    MSCustomFieldMinValue: 3,
    MSCustomFieldMaxValue: 9,
  };
  const asked = question(1, type, { ...limits, MSIssueIsMust: 1 });
  expect(refusalOf(asked, typed, (text) => text.includes('@'))?.[0]).toBe(message);
});
