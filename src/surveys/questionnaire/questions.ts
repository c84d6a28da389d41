/** Questions, with the kinds of answers that they take, and what is accepted as one. */
import { grouped } from '../../base/arrays.ts';
import { toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { SurveyChoice, SurveyIssue } from '../../data/tables/surveys.ts';
import type { Operand } from './conditions.ts';

/** The values of `MSCustomFieldTypeID`. */
export const AnswerType = {
  text: 1,
  integer: 2,
  decimal: 3,
  currency: 4,
  email: 5,
  date: 6,
  choice: 7,
  choices: 8,
  /** Several can be chosen, and none of them decides what is asked next. */
  checklist: 9,
} as const;

export interface Question extends SurveyIssue {
  choices: readonly SurveyChoice[];
}

export interface AnswerPicture {
  PictureID: string;
  PictureTakeTime: string;
  PictureNotes: string | null;
}

/** What was entered for a question. */
export interface Answer {
  /** As it was typed; a day as Date-time string. An empty one was emptied on purpose. */
  value?: string | undefined;
  /** The ids of the chosen ones, in the order in which they are offered. */
  choices?: readonly number[] | undefined;
  note?: string | undefined;
  pictures?: readonly AnswerPicture[] | undefined;
}

/** No answer, even where the company supposes one. */
export const NO_ANSWER: Answer = { value: undefined, choices: [] };

/** Whether anything would have to be said again. */
export const isSaid = ({ choices = [], note, pictures = [], value }: Answer = {}): boolean =>
  value !== undefined || choices.length > 0 || Boolean(note) || pictures.length > 0;

export function questionsOf(issues: readonly SurveyIssue[], choices: readonly SurveyChoice[]): Question[] {
  const own = grouped(choices, ({ MSIssueID }) => MSIssueID);
  return issues.map((issue) => ({ ...issue, choices: own.get(issue.MSIssueID) ?? [] }));
}

const CHOICE_TYPES: readonly number[] = [AnswerType.choice, AnswerType.choices, AnswerType.checklist];

export const isChosen = ({ MSCustomFieldTypeID }: Pick<SurveyIssue, 'MSCustomFieldTypeID'>): boolean =>
  CHOICE_TYPES.includes(MSCustomFieldTypeID);

/** Where the company has forgotten the choices, nobody can make one, and nobody is held up. */
export const canBeAnswered = (question: Question): boolean =>
  !isChosen(question) || question.choices.length > 0;

/** A comment on a question that is typed into answers it; among choices one has to be made. */
export const isAnswered = (question: Question, { choices = [], note, value }: Answer): boolean =>
  isChosen(question) ? choices.length > 0 : value !== undefined || Boolean(note);

/** What the company supposes until somebody says otherwise. Where several can be chosen it supposes nothing. */
export function defaultAnswer(question: Question): Answer {
  const { choices, MSCustomFieldDefault: value, MSCustomFieldTypeID: type } = question;
  if (!value) return {};
  if (type === AnswerType.date) return toTolkaDate(readDate(value)) ? { value: readDate(value) } : {};
  if (!isChosen(question)) return { value };
  const usual =
    choices.find(({ MSChoiceVal }) => MSChoiceVal === value) ??
    choices.find(({ MSChoiceID }) => String(MSChoiceID) === value);
  return type === AnswerType.choice && usual ? { choices: [usual.MSChoiceID] } : {};
}

/** Days stand in the company's data as "07/30/2025 2:05:09 PM". This is one as Date-time string, the time of day left out. */
export function readDate(written: string): string {
  const [, month, day, year] = /^(\d{1,2})\/(\d{1,2})\/(\d{4})/.exec(written) ?? [];
  return year ? toTolkaString(new Date(Number(year), Number(month) - 1, Number(day))) : written;
}

export function operandOf(question: Question, { choices = [], value = '' }: Answer): Operand {
  if (isChosen(question)) return choices.at(-1) ?? 0;
  const number = value.trim() === '' ? Number.NaN : Number(value);
  if (question.MSCustomFieldTypeID === AnswerType.integer) return Math.trunc(number);
  if (question.MSCustomFieldTypeID === AnswerType.decimal) return number;
  return question.MSCustomFieldTypeID === AnswerType.date && value ? Number(value.slice(0, 8)) : value;
}

/** What is wrong with something typed, as the key of a message with what it names. */
export function refusalOf(
  question: Question,
  typed: string,
  isEmail: (text: string) => boolean,
): [key: string, limit?: number] | undefined {
  const { integer, currency, decimal, email, text } = AnswerType;
  const type = question.MSCustomFieldTypeID;
  if (typed === '') return question.MSIssueIsMust === 1 ? ['QuestionMustBeAnswered'] : undefined;
  if (type === text) {
    const { MSCustomFieldMaxLength: most, MSCustomFieldMinLength: least } = question;
    return outside([...typed].length, least, most, ['ExceedMinmumLen', 'ExceedMaximumLen']);
  }
  if (type === email) return isEmail(typed) ? undefined : ['InvalidEmail'];
  if (type === integer && !Number.isInteger(Number(typed))) return ['NotInteger'];
  if (type !== integer && type !== decimal && type !== currency) return undefined;
  if (Number.isNaN(Number(typed))) return ['Notstring'];
  const { MSCustomFieldMaxValue: most, MSCustomFieldMinValue: least } = question;
  return outside(Number(typed), least, most, ['ExceedMinmumVal', 'ExceedMaximumVal']);
}

function outside(
  size: number,
  least: number | null,
  most: number | null,
  [below, above]: readonly [string, string],
): [string, number] | undefined {
  if (least !== null && size < least) return [below, least];
  return most !== null && size > most ? [above, most] : undefined;
}
