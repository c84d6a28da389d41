/** The checks that are answered with a tap, as questions of a list; and their answers, as results that are saved. */
import type { Translations } from '../../base/translations.ts';
import type { SurveyChoice } from '../../data/tables/surveys.ts';
import { type RecordName, recordNamed, recordTypes } from '../checks/recordTypes.ts';
import type { FoundToday, NewResult } from '../checks/results.ts';
import { type Answer, AnswerType, isChosen, type Question } from '../questionnaire/questions.ts';

/** The first answer of all checks. */
const YES = 1;
const NO = 2;

type InLanguages<Name extends string> = Record<`${Name}Lan${1 | 2 | 3 | 4}`, string>;
/**
 * Spreads one text over four language columns, numbered from 1: English in Lan1, Arabic in Lan2,
 * French in Lan3. Translations has no fourth text, so Lan4 repeats the English one.
 */
const named = <Name extends string>(name: Name, [english, arabic, french]: Translations): InLanguages<Name> =>
  Object.fromEntries(
    [english, arabic, french, english].map((text, index) => [`${name}Lan${index + 1}`, text]),
  ) as InLanguages<Name>;

/**
 * Turns a check into a question of a list, with `index` as its place there. A check that has no
 * answers to choose from becomes a text question with an empty list of choices.
 */
export function questionOf(record: RecordName, index: number): Question {
  const { answers = [], id, question = ['', '', ''] } = recordTypes[record];
  // Choice ids count from 1, so the first answer gets the id that YES has and the second that of
  // NO; 0 stays free for no answer.
  const choice = (text: Translations, place: number): SurveyChoice => ({
    MSGroupID: 0,
    MSIssueID: id,
    MSChoiceID: place + 1,
    MSChoiceSequence: place,
    ...named('MSChoiceDesc', text),
    MSChoiceVal: null,
    MSChoiceNumVal: null,
    MSChoiceBarcode: null,
    MSChoiceRefID: null,
    MSChoiceRefNumber: null,
  });
  return {
    MSGroupID: 0,
    MSIssueID: id,
    ...named('MSIssueDesc', question),
    MSIssueSequence: index,
    MSCustomFieldTypeID: answers.length > 0 ? AnswerType.choice : AnswerType.text,
    MSCustomFieldID: null,
    MSCustomFieldDefault: null,
    MSCustomFieldMinLength: null,
    MSCustomFieldMaxLength: null,
    MSCustomFieldMinValue: null,
    MSCustomFieldMaxValue: null,
    MSIssueIsMust: 0,
    MSIssuePictureModeID: null,
    MSIssuePictureMinVal: null,
    MSIssuePictureMaxVal: null,
    MSIssueWeight: null,
    choices: answers.map(choice),
  };
}

/**
 * The way back from questionOf, by the id that it put into the question. The `!` relies on the
 * question having been made there.
 */
export const recordOf = ({ MSIssueID }: Question): RecordName => recordNamed(MSIssueID)!;

/** More than yes and no: the number of the answer is saved. */
const hasOwnAnswers = ({ choices }: Question): boolean => choices.length > 2;

export function savedAnswer(question: Question, { CustomBit1, CustomInt1, CustomText1 }: FoundToday): Answer {
  const note = CustomText1 || undefined;
  if (!isChosen(question)) return { value: note };
  // Any bit but 1 reads as NO, a null too. It counts only where there are no more than two
  // answers.
  const yesOrNo = CustomBit1 === 1 ? YES : NO;
  return { choices: [hasOwnAnswers(question) ? (CustomInt1 ?? 0) : yesOrNo], note };
}

/**
 * The opposite of savedAnswer. The third of three answers is saved as CustomInt1 3; the first of
 * two as CustomInt1 0 and, unless the check is a state, CustomBit1 1.
 */
export function resultOf(question: Question, { choices = [], note = '', value }: Answer): NewResult {
  const record = recordOf(question);
  const [answer = 0] = choices;
  if (!isChosen(question)) return { record, CustomText1: (value || note).trim() };
  return {
    record,
    CustomBit1: recordTypes[record].isState ? null : answer === YES ? 1 : 0,
    CustomInt1: hasOwnAnswers(question) ? answer : 0,
    CustomText1: note.trim(),
  };
}
