/**
 * The questions of a questionnaire on any screen. One is open, with its answers as large as a thumb needs them; the others are rows that
 * tell what was said. An answer that says it all opens the next question by itself.
 *
 *   questions = new QuestionList(this, survey, { change: this.unsaved.keep });
 *
 *   html`<div class="body">${this.questions.view()}</div>
 *     <div class="foot">… <button class="btn main" key="next" submitButton>…</button></div>`
 *
 *   if (key === 'next') await this.questions.goOn();
 *   if (key === 'save' && (await this.questions.isComplete())) await this.save();
 *
 * A text that is no answer yet stays in its field until it is one: `goOn` and `isComplete` see to it. Who closes the screen calls `leave`.
 */
import { nothing, type TemplateResult } from 'lit';
import { toToday, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import { PictureKind } from '../../core/images/album.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { validateEmail } from '../../core/utils/typedTexts.ts';
import { dropUnusedPictures } from '../../documents/pictures.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import { bringIntoView } from '../../kit/scroll.ts';
import { PictureGrid } from '../../ui/pictures/PictureGrid.ts';
import { readInput } from '../../ui/text-input/core-textinput.ts';
import type { Missing, Questionnaire } from './Questionnaire.ts';
import {
  type Answer,
  type AnswerPicture,
  AnswerType,
  isChosen,
  NO_ANSWER,
  type Question,
  refusalOf,
} from './questions.ts';
import { questionsView } from './questionsView.ts';

/**
 * The answers that are typed: what the keys of their fields begin with (the id of the question follows), and which keyboard a phone offers.
 */
const FIELDS: Readonly<Record<number, { name: string; keyboard: string }>> = {
  [AnswerType.text]: { name: 'Text', keyboard: 'text' },
  [AnswerType.integer]: { name: 'Integer', keyboard: 'numeric' },
  [AnswerType.decimal]: { name: 'Decimal', keyboard: 'decimal' },
  [AnswerType.currency]: { name: 'Currency', keyboard: 'decimal' },
  [AnswerType.email]: { name: 'Email', keyboard: 'email' },
};

interface QuestionListConfig {
  /** Called with each change of an answer. */
  change: () => unknown;
  /** One question fills the screen; the others are behind it. */
  isSingle?: boolean;
  /** Longer lists of choices are searched in a dialog. */
  shownChoices?: number;
  /** Which of the questions are listed. The open one always is. */
  isListed?: (question: Question) => boolean;
  /** What is shown below the open question, such as what the company knows of the matter. */
  facts?: (question: Question) => TemplateResult | typeof nothing;
  /** What can be said besides an answer: a note, and with pictures. */
  extras?: (question: Question) => readonly Extra[];
  /** The kind under which the company gets the pictures. */
  pictureKind?: number;
}
export type Extra = 'note' | 'pictures';

export class QuestionList {
  readonly screen: ScreenController;
  readonly survey: Questionnaire;
  readonly isSingle: boolean;
  readonly shownChoices: number;
  readonly isListed: NonNullable<QuestionListConfig['isListed']>;
  readonly facts: NonNullable<QuestionListConfig['facts']>;
  readonly extras: NonNullable<QuestionListConfig['extras']>;
  /** The question that is open; none when all were looked at. */
  open: Question | undefined;
  /** What stands in a field that was not left yet. `isTold` when its user knows why it is no answer. */
  typed: { question: Question; text: string; before: string | undefined; isTold?: boolean } | undefined;
  /** The question whose note is being written. */
  noted: Question | undefined;
  /** Those of the open question. A camera that opens late still takes them for the question at which it was asked for. */
  pictures: PictureGrid<AnswerPicture>;
  readonly #picturesOf: (question: Question | undefined) => PictureGrid<AnswerPicture>;
  /** Brings the open question into view: once, wherever the user scrolls then. */
  bring: (element?: Element) => void = () => {};
  readonly #change: () => unknown;
  #settling: Promise<boolean> | undefined;
  /** All that were ever shown here. */
  readonly #pictures: Set<string>;

  constructor(
    screen: ScreenController,
    survey: Questionnaire,
    {
      change,
      extras = () => ['note', 'pictures'],
      facts = () => nothing,
      isListed = () => true,
      isSingle = false,
      pictureKind = PictureKind.survey,
      shownChoices = 7,
    }: QuestionListConfig,
  ) {
    this.screen = screen;
    this.survey = survey;
    this.isSingle = isSingle;
    this.shownChoices = shownChoices;
    this.facts = facts;
    this.isListed = isListed;
    this.extras = extras;
    this.#change = change;
    this.open = survey.path.find((question) => !survey.isAnswered(question)) ?? survey.path[0];
    const saved = new Set(
      survey.kept.answers.flatMap(([, { pictures = [] }]) => pictures.map(({ PictureID }) => PictureID)),
    );
    this.#pictures = new Set(saved);
    this.#picturesOf = (question) =>
      new PictureGrid<AnswerPicture>(screen, {
        pictures: () => (question && survey.answerOf(question).pictures) ?? [],
        change: (pictures) => question && this.#put(question, { pictures }),
        make: (PictureID) => {
          this.#pictures.add(PictureID);
          return { PictureID, PictureTakeTime: toTolkaString(screen.core.getDate()), PictureNotes: '' };
        },
        imageType: () => pictureKind,
        most: () => question?.MSIssuePictureMaxVal || undefined,
        tooMany: () => 'ExceedPictureMaxVal',
        isSaved: ({ PictureID }) => saved.has(PictureID),
      });
    this.pictures = this.#picturesOf(this.open);
  }

  view(): TemplateResult {
    return questionsView(this);
  }

  /** The screen closes, with its answers saved or not. */
  leave(): Promise<void> {
    return dropUnusedPictures(this.screen.app, [...this.#pictures]);
  }

  // From question to question -------------------------------------------------------------------------------------------

  /** What "next" leads to. */
  get next(): Question | undefined {
    const { open, survey } = this;
    const behind = survey.path.slice(open ? survey.path.indexOf(open) + 1 : 0);
    return behind.find((one) => this.isSingle || !survey.isAnswered(one)) ?? survey.next;
  }

  get previous(): Question | undefined {
    const { path } = this.survey;
    return this.open && path[path.indexOf(this.open) - 1];
  }

  /** Leads to the next question; after the last one all are closed. */
  async goOn(): Promise<void> {
    if (!(await this.settle())) return;
    const { open, survey } = this;
    const missing = survey.pictureMissing;
    // On a way each answer is whole before the next question. Elsewhere what is left out waits for the save.
    const isHeld = survey.hasFlow || (open !== undefined && survey.picturesMissing(open) > 0);
    if (missing && isHeld) return this.#leadTo(missing);
    this.#openNext();
  }

  #openNext(): void {
    const { next, survey } = this;
    const isNew = next !== undefined && next === survey.next;
    if (isNew) survey.goOn();
    if (next || !this.isSingle) this.show(next);
    if (isNew) this.#change();
  }

  /** Whether it can be saved. What holds it back is told, and stands before the user. */
  async isComplete(): Promise<boolean> {
    if (!(await this.settle())) return false;
    const { missing } = this.survey;
    if (missing) await this.#leadTo(missing);
    return !missing;
  }

  async #leadTo({ message, params, question }: Missing): Promise<void> {
    this.survey.reach(question);
    this.show(question);
    await this.screen.core.showMessage(message, params);
    this.#focus();
  }

  show(question: Question | undefined): void {
    this.open = question;
    this.pictures = this.#picturesOf(question);
    this.typed = undefined;
    this.noted = undefined;
    this.bring = (element) => bringIntoView(element);
    this.#focus();
  }

  /** The keyboard goes along, to the field or to the first answer. */
  #focus(): void {
    const { open, shownChoices, survey } = this;
    if (!open) return;
    const { choices, MSCustomFieldTypeID: type, MSIssueID: id } = open;
    const first = survey.answerOf(open).choices?.[0] ?? choices[0]?.MSChoiceID;
    const answer = `${type === AnswerType.choice ? 'Radio' : 'check'}_${id}_${first}`;
    const chooses = !isChosen(open) ? `Date_${id}` : choices.length > shownChoices ? `Choices_${id}` : answer;
    this.screen.focusField(this.fieldOf(open) ?? chooses);
  }

  // Typed answers -------------------------------------------------------------------------------------------------------

  /** The key of the field into which it is typed. */
  fieldOf({ MSCustomFieldTypeID, MSIssueID }: Question): string | undefined {
    const field = FIELDS[MSCustomFieldTypeID];
    return field && `${field.name}_${MSIssueID}`;
  }
  keyboardOf({ MSCustomFieldTypeID }: Question): string | undefined {
    return FIELDS[MSCustomFieldTypeID]?.keyboard;
  }

  #byKey(key: string): [what: string, question: Question | undefined, choiceId: number] {
    const [what = '', issueId, choiceId] = key.split('_');
    const question = this.survey.path.find(({ MSIssueID }) => MSIssueID === Number(issueId));
    return [what, question, Number(choiceId)];
  }

  /** What is typed counts at once, unless it is no answer yet, or would cost others that were given. */
  readonly onInput = ({ key, value }: Pick<LabelChange, 'key' | 'value'>): void => {
    const [what, question] = this.#byKey(key);
    if (!question) return;
    if (what === 'Note') {
      this.#put(question, { note: value });
      return;
    }
    const { typed } = this;
    const before = typed?.question === question ? typed.before : this.survey.answerOf(question).value;
    this.typed = { question, text: value, before };
    const answer = { value: this.#read(question, value) };
    const isAnswer = !this.#refusalOf(question, answer.value) && !this.survey.wouldCut(question, answer);
    if (isAnswer) this.#put(question, answer);
    else this.#takeBack(this.typed);
  };

  /** While a number was typed that is too high, its first digits were taken for the answer. */
  #takeBack({ before, question }: NonNullable<QuestionList['typed']>): void {
    if (this.survey.answerOf(question).value !== before) this.#put(question, { value: before });
  }

  /** The field was left. */
  readonly onChange = async (change: Pick<LabelChange, 'key' | 'value'>): Promise<void> => {
    this.onInput(change);
    await this.settle();
  };

  /** Makes an answer of what was typed. False when it is none, which the user knows. */
  settle(): Promise<boolean> {
    this.#settling ??= this.#settle().finally(() => {
      this.#settling = undefined;
    });
    return this.#settling;
  }

  async #settle(): Promise<boolean> {
    const { typed } = this;
    if (!typed) return true;
    const { question, text } = typed;
    const value = this.#read(question, text);
    const refusal = this.#refusalOf(question, value);
    if (!refusal) return this.#enter(question, { value });
    const [message, ...params] = refusal;
    typed.isTold = true;
    await this.screen.refuseField(this.fieldOf(question)!, message, params);
    return false;
  }

  #read({ MSCustomFieldTypeID: type }: Question, text: string): string {
    if (type === AnswerType.text || type === AnswerType.email) return text.trim();
    const number = readInput(text, { inputType: type === AnswerType.integer ? 'Integer' : 'Decimal' });
    return number.replace(/\.$/, '');
  }

  #refusalOf = (question: Question, value: string) => refusalOf(question, value, validateEmail);

  // All answers ---------------------------------------------------------------------------------------------------------

  /** Asks before it costs answers that were given behind it. */
  async #enter(question: Question, answer: Answer): Promise<boolean> {
    const mayCut =
      !this.survey.wouldCut(question, answer) ||
      (await this.screen.core.showConfirmMessage('changeChoice')) === true;
    if (mayCut) this.#put(question, answer);
    this.typed = undefined;
    return mayCut;
  }

  #put(question: Question, answer: Answer): void {
    this.survey.enter(question, answer);
    this.#change();
  }

  readonly onTap = async (tap: KeyTap): Promise<void> => {
    const [what, question, choiceId] = this.#byKey(tap.key);
    if (!question) return void (await this.pictures.tap(tap));
    if (what === 'question') return this.#turnTo(question);
    if (what === 'Radio') return this.#choose(question, [choiceId]);
    if (what === 'check') return this.#choose(question, [choiceId], true);
    if (what === 'Choices') return this.#askChoices(question, tap.element);
    if (what === 'Date') return this.#askDate(question, tap.element);
    if (what === 'Clear') return void (await this.#enter(question, NO_ANSWER));
    if (what === 'NoteImg') {
      this.noted = question;
      this.screen.focusField(`Note_${question.MSIssueID}`);
    }
  };

  /** Opens another question, or closes this one. What was typed there and refused is given up, once its user has read why. */
  async #turnTo(question: Question): Promise<void> {
    const isTold = this.typed?.isTold && !this.#settling;
    if (!isTold && !(await this.settle())) return;
    this.show(question === this.open ? undefined : question);
  }

  async #choose(question: Question, ids: readonly number[], isToggled = false): Promise<void> {
    const before = this.survey.answerOf(question).choices ?? [];
    const isOn = (id: number): boolean => ids.includes(id) !== (isToggled && before.includes(id));
    const choices = question.choices.map(({ MSChoiceID }) => MSChoiceID).filter(isOn);
    const { path } = this.survey;
    if (!(await this.#enter(question, { choices }))) return;
    const isOne = question.MSCustomFieldTypeID === AnswerType.choice;
    // Who has gone back to correct one question sees what he has changed.
    const staysHere = this.isSingle && this.next && path.includes(this.next);
    if (isOne && !staysHere && this.survey.picturesMissing(question) === 0) this.#openNext();
  }

  async #askChoices(question: Question, anchor: Element | undefined): Promise<void> {
    const { tolka } = this.screen;
    const { choices = [] } = this.survey.answerOf(question);
    const list = {
      anchor,
      rows: question.choices,
      valueField: 'MSChoiceID',
      displayField: 'MSChoiceDesc',
      title: this.screen.lan(question, 'MSIssueDesc'),
    } as const;
    if (question.MSCustomFieldTypeID !== AnswerType.choice) {
      const chosen = await tolka.showSearchableMenuList({ ...list, value: choices, isMultiSelection: true });
      return chosen && this.#choose(question, chosen);
    }
    const chosen = await tolka.showSearchableMenuList({ ...list, value: choices[0] });
    return chosen && this.#choose(question, [chosen.MSChoiceID]);
  }

  async #askDate(question: Question, dom: Element | undefined): Promise<void> {
    const dateValue = toTolkaDate(this.survey.answerOf(question).value);
    const title = this.screen.lan(question, 'MSIssueDesc');
    const date = await this.screen.tolka.showDatePicker({ dateValue, title, dom });
    if (date) await this.#enter(question, { value: toTolkaString(toToday(date)) });
  }

  /** How an answer reads; nothing where there is none. */
  textOf(question: Question): string {
    const { screen, survey } = this;
    const { choices, value = '' } = survey.answerOf(question);
    if (isChosen(question))
      return question.choices
        .filter(({ MSChoiceID }) => choices?.includes(MSChoiceID))
        .map((choice) => screen.lan(choice, 'MSChoiceDesc'))
        .join('; ');
    const date = question.MSCustomFieldTypeID === AnswerType.date && toTolkaDate(value);
    return date ? screen.utils.dateText(date, { day: 'numeric', month: 'long', year: 'numeric' }) : value;
  }
}
