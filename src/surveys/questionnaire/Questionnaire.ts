/**
 * A questionnaire that is being filled in. It knows no screen:
 *
 *   const survey = new Questionnaire({ questions, flow });
 *   survey.enter(fridges, { value: '3' });
 *   survey.goOn(); // "Whose are they?": the flow leads there from 3
 *   survey.wouldCut(fridges, { value: '0' }); // it leads elsewhere from 0: ask first
 *
 * Entered are answers, with their comments and pictures, and how far the user has been led. What is asked, its numbers, progress and score
 * follow. Without a flow all questions are asked at once.
 */
import { sumOf } from '../../base/arrays.ts';
import type { SurveyChoice, SurveyFlow } from '../../data/tables/surveys.ts';
import { evaluateFlowCondition } from './conditions.ts';
import {
  type Answer,
  AnswerType,
  canBeAnswered,
  defaultAnswer,
  isAnswered,
  isChosen,
  isSaid,
  NO_ANSWER,
  operandOf,
  type Question,
} from './questions.ts';

const NEEDS_PICTURES = 2;

/** What is entered, as plain data. */
export interface KeptAnswers {
  answers: readonly (readonly [issueId: number, Answer])[];
  /** How many questions of the way have been opened. */
  opened: number;
}

/** What keeps a question from being left behind, as the key of a message with what it names. */
export interface Missing {
  question: Question;
  message: 'PleaseAnswerIssueNumber' | 'PleaseTakePictureForIssueNumber';
  params: readonly number[];
}

export class Questionnaire {
  readonly questions: readonly Question[];
  readonly #flow: readonly SurveyFlow[];
  /** Where the flow begins. */
  readonly #first: Question | undefined;
  readonly #answers: Map<number, Answer>;
  #opened: number;

  constructor(
    { flow = [], questions }: { questions: readonly Question[]; flow?: readonly SurveyFlow[] },
    kept?: KeptAnswers,
  ) {
    this.questions = questions;
    this.#flow = flow;
    this.#first = flow[0] && this.#byId(flow[0].IssueID);
    this.#answers = new Map(kept?.answers.map(([id, answer]) => [id, this.#offered(id, answer)]));
    this.#opened = kept?.opened ?? 1;
  }

  /** What is not offered any more is asked again. */
  #offered(issueId: number, answer: Answer): Answer {
    const question = this.#byId(issueId);
    if (!question || !answer.choices) return answer;
    const isOffered = (id: number) => question.choices.some(({ MSChoiceID }) => MSChoiceID === id);
    return answer.choices.every(isOffered)
      ? answer
      : { ...answer, choices: answer.choices.filter(isOffered) };
  }

  /** A saved one, up to its last answer. Questions that were skipped there stay without an answer, whatever the company supposes. */
  static reopened(
    survey: { questions: readonly Question[]; flow?: readonly SurveyFlow[] },
    answers: KeptAnswers['answers'],
  ): Questionnaire {
    const saved = new Map(answers);
    const all = new Questionnaire(survey, {
      answers: survey.questions.map(({ MSIssueID }) => [MSIssueID, saved.get(MSIssueID) ?? NO_ANSWER]),
      opened: Number.POSITIVE_INFINITY,
    });
    if (!all.hasFlow) return all;
    const last = all.path.findLastIndex(({ MSIssueID }) => saved.has(MSIssueID));
    const asked = all.path.slice(0, Math.max(last, 0) + 1);
    return new Questionnaire(survey, {
      answers: asked.map(({ MSIssueID }) => [MSIssueID, saved.get(MSIssueID) ?? NO_ANSWER]),
      opened: asked.length,
    });
  }

  get kept(): KeptAnswers {
    return { answers: [...this.#answers], opened: this.#opened };
  }

  get hasFlow(): boolean {
    return this.#first !== undefined;
  }

  // The way ---------------------------------------------------------------------------------------------------------

  /** What was asked so far, each question once. Its place there is the number by which users know it. */
  get path(): readonly Question[] {
    return this.#wayUpTo(this.#opened);
  }

  /** The way as the answers lead now, with what has not been asked yet. */
  get #way(): readonly Question[] {
    return this.#wayUpTo(Number.POSITIVE_INFINITY);
  }

  #wayUpTo(opened: number): readonly Question[] {
    if (!this.#first) return this.questions;
    const path = [this.#first];
    while (path.length < opened) {
      const next = this.#after(path);
      if (!next) break;
      path.push(next);
    }
    return path;
  }

  numberOf(question: Question): number {
    return this.#way.indexOf(question) + 1;
  }

  /** What is asked after the last open question. */
  get next(): Question | undefined {
    return this.hasFlow ? this.#after(this.path) : undefined;
  }

  /** Opens the next question, unless a picture is missing before it. */
  goOn(): Missing | undefined {
    const missing = this.pictureMissing;
    if (!missing && this.next) this.#opened = this.path.length + 1;
    return missing;
  }

  /** Opens all questions up to this one. */
  reach(question: Question): void {
    this.#opened = Math.max(this.#opened, this.numberOf(question));
  }

  #byId(id: string | number): Question | undefined {
    return this.questions.find(({ MSIssueID }) => MSIssueID === Number(id));
  }

  /**
   * What follows the last of these. The first row of the flow that holds wins; its condition knows the answers to these questions alone.
   */
  #after(path: readonly Question[]): Question | undefined {
    const last = path.at(-1)!;
    const operand = (issueId: number) => {
      const asked = path.find(({ MSIssueID }) => MSIssueID === issueId);
      return asked ? operandOf(asked, this.answerOf(asked)) : '';
    };
    const isUnconditional = last.MSCustomFieldTypeID === AnswerType.checklist;
    const row = this.#flow.find(
      ({ Expression, IssueID }) =>
        Number(IssueID) === last.MSIssueID &&
        (isUnconditional || !Expression?.trim() || evaluateFlowCondition(Expression, operand)),
    );
    const next = row && this.#byId(row.NextIssueID);
    return next && !path.includes(next) ? next : undefined;
  }

  // Answers ---------------------------------------------------------------------------------------------------------

  /** What is entered, or what the company supposes until then. */
  answerOf(question: Question): Answer {
    const entered = this.#answers.get(question.MSIssueID);
    const isOpen = entered?.value === undefined && entered?.choices === undefined;
    return isOpen ? { ...defaultAnswer(question), ...entered } : entered;
  }

  isAnswered(question: Question): boolean {
    return isAnswered(question, this.answerOf(question));
  }

  /** What was asked, and would not be any more with this answer. */
  #leftBehind(question: Question, changed: Answer): readonly Question[] {
    if (!this.hasFlow) return [];
    const answers = [...this.#answers, [question.MSIssueID, this.#with(question, changed)] as const];
    const survey = { questions: this.questions, flow: this.#flow };
    const { path } = new Questionnaire(survey, { answers, opened: this.#opened });
    const end = this.path.findIndex((one, place) => one !== path[place]);
    return end < 0 ? [] : this.path.slice(end);
  }

  #with({ MSIssueID }: Question, changed: Answer): Answer {
    return { ...this.#answers.get(MSIssueID), ...changed };
  }

  /** Whether this answer leads past questions that were answered already: they would be lost. */
  wouldCut(question: Question, answer: Answer): boolean {
    return this.#leftBehind(question, answer).some(({ MSIssueID }) => isSaid(this.#answers.get(MSIssueID)));
  }

  /** Changes some of an answer. Where it leads elsewhere now, the answers behind it are gone; a single choice leads on at once. */
  enter(question: Question, changed: Answer): void {
    const left = this.#leftBehind(question, changed);
    if (left.length > 0) this.#opened = this.path.length - left.length;
    for (const { MSIssueID } of left) this.#answers.delete(MSIssueID);
    this.#answers.set(question.MSIssueID, this.#with(question, changed));
    const leadsOn = question.MSCustomFieldTypeID === AnswerType.choice && changed.choices !== undefined;
    if (leadsOn && this.next && this.path.at(-1) === question) this.goOn();
  }

  // Figures ---------------------------------------------------------------------------------------------------------

  get answered(): readonly Question[] {
    return this.path.filter((question) => this.isAnswered(question));
  }

  /** In whole percent. The end of the flow is the end, however many questions it has passed by. */
  get Progress(): number {
    const { answered, path } = this;
    const last = path.at(-1);
    if (this.hasFlow && last && this.isAnswered(last) && !this.next) return 100;
    const count = this.hasFlow ? this.#flowLength : this.questions.length;
    return count === 0 ? 0 : Math.trunc((100 * answered.length) / count);
  }

  get #flowLength(): number {
    const ids = [...this.#flow.map(({ IssueID }) => IssueID), this.#flow.at(-1)!.NextIssueID].map(Number);
    return this.questions.filter(({ MSIssueID }) => ids.includes(MSIssueID)).length;
  }

  /** The weights of the questions that were answered rightly, in percent. */
  get WeightProgress(): number {
    return sumOf(this.answered, (question) => 100 * this.scoreOf(question));
  }

  scoreOf(question: Question): number {
    return this.scoringChoice(question) ? (question.MSIssueWeight ?? 0) : 0;
  }

  /** The choice by which a question was answered rightly. */
  scoringChoice(question: Question): SurveyChoice | undefined {
    const { choices } = this.answerOf(question);
    return question.choices.find(
      ({ MSChoiceID, MSChoiceNumVal }) => MSChoiceNumVal && choices?.includes(MSChoiceID),
    );
  }

  // The end ---------------------------------------------------------------------------------------------------------

  /** The first question that holds the save back. It may lie ahead. */
  get missing(): Missing | undefined {
    const wanted = this.#way.find((question) => !this.isAnswered(question) && this.#isWanted(question));
    // A report without any answer would say nothing.
    const open = wanted ?? (this.answered.length === 0 ? this.path.find(canBeAnswered) : undefined);
    const picture = this.pictureMissing;
    if (!open || (picture && this.numberOf(picture.question) < this.numberOf(open))) return picture;
    return { question: open, message: 'PleaseAnswerIssueNumber', params: [this.numberOf(open)] };
  }

  /** It has to be answered; or somebody has said something about it, and forgotten to choose. */
  #isWanted(question: Question): boolean {
    if (!canBeAnswered(question)) return false;
    const { note, pictures = [] } = this.answerOf(question);
    return question.MSIssueIsMust === 1 || (isChosen(question) && Boolean(note)) || pictures.length > 0;
  }

  /** How many pictures an answer still needs. */
  picturesMissing(question: Question): number {
    const { MSIssuePictureMinVal: least, MSIssuePictureModeID } = question;
    if (MSIssuePictureModeID !== NEEDS_PICTURES || !this.isAnswered(question)) return 0;
    return Math.max(0, (least ?? 0) - (this.answerOf(question).pictures?.length ?? 0));
  }

  /** The first answer that lacks some. */
  get pictureMissing(): Missing | undefined {
    const question = this.path.find((one) => this.picturesMissing(one) > 0);
    return (
      question && {
        question,
        message: 'PleaseTakePictureForIssueNumber',
        params: [this.numberOf(question), question.MSIssuePictureMinVal!],
      }
    );
  }
}
