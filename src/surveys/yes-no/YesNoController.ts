/**
 * The checks that a supervisor answers with a tap. All that belong together stand in one list, so that the next question follows each
 * answer: those before the team leaves, those of a shop, or those of a salesman in a visit.
 */
import { dayNumber } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import { PictureKind } from '../../core/images/album.ts';
import { dropUnusedPictures } from '../../documents/pictures.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { CheckController } from '../checks/CheckController.ts';
import { type RecordName, recordsInMenu, recordTypes } from '../checks/recordTypes.ts';
import type { FoundToday, NewResult } from '../checks/results.ts';
import { QuestionList } from '../questionnaire/QuestionList.ts';
import { type KeptAnswers, Questionnaire } from '../questionnaire/Questionnaire.ts';
import { type Answer, isChosen, type Question } from '../questionnaire/questions.ts';
import {
  askBalance,
  askLastInvoice,
  askLastReceipt,
  askLastVisits,
  askOpenInvoices,
  type LastReceipt,
  type LastVisit,
  type OpenInvoice,
  type SoldLine,
} from './askCompany.ts';
import { questionOf, recordOf, resultOf, savedAnswer } from './checkQuestions.ts';
import texts from './texts.ts';
import { toldFacts } from './YesNoView.ts';

/**
 * The draft of unsaved answers. The kept getter builds it, and offer takes it back only if its day
 * is still the present one.
 */
interface Kept {
  /** Each day is asked anew. */
  day: number;
  answers: KeptAnswers;
  balance: number | null;
  hasAskedBalance: boolean;
}

/**
 * The ids of the pictures in a draft, so that offer can drop them together with a draft of another
 * day. An answer without pictures adds nothing.
 */
const picturesIn = ({ answers }: Kept): string[] =>
  answers.answers.flatMap(([, { pictures = [] }]) => pictures.map(({ PictureID }) => PictureID));

/** What the company has told last. */
interface Told {
  /**
   * Each list is empty until #look fills it. The keys are also the names of the pages and of their
   * titles, so the three have to be renamed together.
   */
  invoice: readonly SoldLine[];
  receipt: readonly LastReceipt[];
  visits: readonly LastVisit[];
  outstanding: readonly OpenInvoice[];
}

/**
 * Keyed by the opening of a check. An opening that is not named here gets the title for the time
 * before the field.
 */
const GROUP_TITLES: Partial<Record<string, Text>> = { field: texts.shop, accompany: texts.salesman };

/**
 * offer collects the questions and #show sorts them into settled and open ones. While the list is
 * open, onToldTap fetches what the company knows, and onConfirmButtonTap saves only the answers
 * that differ from #saved.
 */
export class YesNoController extends CheckController<Kept> {
  readonly leaving = 'CancelYesNo';
  /**
   * Set by #show, so the getters that read the survey work only after offer has come that far.
   */
  questions!: QuestionList;
  /** What was answered today and stays as it is. */
  settled: readonly { question: Question; answer: Answer }[] = [];
  /**
   * The answers saved earlier today that may still be corrected, by MSIssueID. #changed compares
   * with them.
   */
  #saved: ReadonlyMap<number, Answer> = new Map();
  /** What the customer owes by the company's books; null while nobody knows. */
  balance: number | null = null;
  /** She wanted to know it, and saves it with the answer that she gave before. */
  #hasAskedBalance = false;
  told: Told = { invoice: [], receipt: [], visits: [], outstanding: [] };
  /** The open invoice that is looked at. */
  openInvoice: OpenInvoice | undefined;

  get kept(): Kept {
    return {
      day: dayNumber(this.now()),
      answers: this.questions.survey.kept,
      balance: this.balance,
      hasAskedBalance: this.#hasAskedBalance,
    };
  }

  /** Whether the company may be asked what it knows. */
  get canAsk(): boolean {
    // The setting counts as 1 when it is not given, so only an explicit 0 forbids asking.
    return this.tolka.getSetting('SurveyHHCanRetrieveInformationFromServer', 1) !== 0;
  }

  /** The checks that her menu gives her beside this one, in its order. */
  get #together(): readonly RecordName[] {
    // The Set drops repeated names and keeps the order of the menu. Adding the own record changes
    // nothing if the menu has it and puts it last otherwise: A and B with record C give A, B, C.
    const given = this.menu.menuStore.allRows.flatMap(({ MenuCode }) => recordsInMenu.get(MenuCode) ?? []);
    const own = new Set(given.filter((name) => this.#isBeside(name)));
    return [...own.add(this.record)];
  }
  #isBeside(name: RecordName): boolean {
    // Checks belong together only if both the screen and the opening are the same.
    const { opening, screen } = recordTypes[name];
    return screen === this.check.screen && opening === this.check.opening;
  }

  async offer(kept: Kept | undefined): Promise<unknown> {
    const open = this.core.panels.find(
      (other) => other instanceof YesNoController && other.#isBeside(this.record),
    );
    // The same questions are open already: nobody answers them twice.
    if (open) {
      // The option lets refreshPanel of the open list turn to the chosen question. It is started
      // on its own, so that this controller can refuse without waiting for it.
      this.core.run(() => this.core.addPanel(open.panelCode, { option: this.check.option }));
      return this.refuse();
    }
    // Without a draft the day is undefined, which equals no day number, so this is false.
    const isOfToday = kept?.day === dayNumber(this.now());
    if (kept && !isOfToday) await dropUnusedPictures(this.app, picturesIn(kept));
    const found = await this.foundToday(...this.#together);
    this.#show(found, isOfToday ? kept : undefined);
    // Comes after #show, which creates the survey. It is not awaited, so the list opens at once
    // and the balance follows when the company answers. A settled balance question is not in the
    // survey and asks nothing.
    if (this.questions.survey.questions.some((one) => recordOf(one) === 'FieldCreditBalance'))
      this.core.run(() => this.#askBalance(true));
    return undefined;
  }

  #show(found: readonly FoundToday[], kept: Kept | undefined): void {
    const all = this.#together.map(questionOf).map((question) => {
      const result = found.find(({ record }) => record === recordOf(question));
      return { question, answer: result && savedAnswer(question, result) };
    });
    // Only a question that was answered today can be settled, and only where corrections are not
    // allowed.
    const isSettled = ({ answer }: (typeof all)[number]): boolean => answer !== undefined && !this.canCorrect;
    this.settled = all.filter(isSettled) as typeof this.settled;
    const open = all.filter((one) => !isSettled(one));
    const answered = open.flatMap(({ answer, question }) =>
      answer ? [[question.MSIssueID, answer] as const] : [],
    );
    this.#saved = new Map(answered);
    // The draft goes before the saved result. Only null and undefined fall through, so a kept
    // balance of 0 wins over a saved 120.
    this.balance =
      kept?.balance ?? found.find(({ record }) => record === 'FieldCreditBalance')?.CustomNumeric1 ?? null;
    this.#hasAskedBalance = kept?.hasAskedBalance ?? false;
    // What the company has heard of a matter is corrected, not taken back.
    const questions = open.map(({ answer, question }) =>
      answer ? { ...question, MSIssueIsMust: 1 as const } : question,
    );
    // A draft of today replaces the saved answers as the starting point. Without one, the list
    // starts from what was saved.
    const survey = new Questionnaire({ questions }, kept?.answers ?? { answers: answered, opened: 1 });
    this.questions = new QuestionList(this, survey, {
      change: this.unsaved.keep,
      // Decides what can be added to an answer. Pictures are offered only where the record type
      // has a record for them, since #resultsOf would leave them out otherwise.
      extras: (question) => {
        if (!isChosen(question)) return []; // what is typed is a note itself
        return recordTypes[recordOf(question)].pictures ? ['note', 'pictures'] : ['note'];
      },
      facts: (question) => toldFacts(this, recordOf(question)),
      pictureKind: PictureKind.supervisor,
    });
    this.openPage({ name: 'questions', titlebar: { ...this.titlebar, title: this.#title } });
    this.#turnTo(this.record);
  }

  get #title(): Text {
    return GROUP_TITLES[this.check.opening ?? ''] ?? texts.beforeField;
  }

  #turnTo(record: RecordName): void {
    // A settled question is not found here, and the list then stays where it is.
    const question = this.questions.survey.questions.find((one) => recordOf(one) === record);
    if (question) this.questions.show(question);
  }

  /** Another one of these questions was chosen in the menu. */
  async refreshPanel({ option }: { option?: string }): Promise<void> {
    // Pages such as an invoice lie above the questions and would hide the one that was chosen.
    while (this.containerList.length > 0) await this.closePage();
    const chosen = option && this.#together.find((name) => recordTypes[name].option === option);
    if (chosen) this.#turnTo(chosen);
  }

  onRemovePanel(): Promise<void> {
    return this.questions.leave();
  }

  // What the company knows -----------------------------------------------------------------------------------------------

  async onToldTap({ key }: KeyTap): Promise<void> {
    if (key === 'outstandingButton') return this.#look('outstanding', await askOpenInvoices(this.app));
    if (key !== 'refreshButton') return;
    // All four checks share the key refreshButton, so the open question decides what is asked. It
    // is read before any waiting, so turning to another question meanwhile does not change the
    // request.
    const record = recordOf(this.questions.open!);
    if (record === 'FieldCreditBalance') await this.#askBalance(false);
    if (record === 'FieldLastInvoice') await this.#look('invoice', await askLastInvoice(this.app));
    if (record === 'FieldLastCollection') await this.#look('receipt', await askLastReceipt(this.app));
    if (record === 'FieldVisitedConsistently') await this.#look('visits', await askLastVisits(this.app));
  }

  async #askBalance(isSilent: boolean): Promise<void> {
    // Undefined means that the company gave no answer, and the balance known so far stays. A
    // silent request only shows its figure: it sets no flag and keeps no draft, so merely opening
    // the list leaves nothing to save.
    const balance = await askBalance(this.app, isSilent);
    if (balance === undefined) return;
    this.balance = balance;
    if (isSilent) return;
    this.#hasAskedBalance = true;
    this.unsaved.keep();
  }

  async #look<Name extends keyof Told>(name: Name, rows: Told[Name] | undefined): Promise<void> {
    // Without an answer nothing opens, and an empty one only shows a message. The rows are stored
    // before the page opens, because the invoice and receipt pages read the first row unguarded.
    if (!rows) return;
    if (rows.length === 0) return this.core.showMessage('NoResult');
    this.told = { ...this.told, [name]: rows };
    this.openPage({ name, titlebar: { ...this.titlebar, title: texts[name] } });
  }

  onOutstandingListItemTap({ record }: RecordTap<OpenInvoice>): void {
    this.openInvoice = record;
    this.openPage({ name: 'openInvoice', titlebar: { ...this.titlebar, title: texts.outstanding } });
  }

  // The end --------------------------------------------------------------------------------------------------------------

  /** What would be saved now: answers that say something, and something else than before. */
  get #answered(): readonly Question[] {
    // A question with choices counts as soon as it is answered. A typed one also needs some text,
    // so an emptied remark is not saved.
    return this.questions.survey.answered.filter((question) => {
      const result = resultOf(question, this.questions.survey.answerOf(question));
      return question.choices.length > 0 || result.CustomText1 !== '';
    });
  }
  get #changed(): readonly Question[] {
    // Makes two answers comparable as text. A missing note equals an empty one, so no answer at
    // all and an answer with an empty note both give [null,null,""].
    const textOf = (answer: Answer = {}) => JSON.stringify([answer.choices, answer.value, answer.note ?? '']);
    // Pictures are not part of that text, so having any makes the answer count as changed. So does
    // a balance that she asked for, even if her choice is the same as before.
    return this.#answered.filter((question) => {
      const answer = this.questions.survey.answerOf(question);
      const hasPictures = (answer.pictures ?? []).length > 0;
      const hasFigure = recordOf(question) === 'FieldCreditBalance' && this.#hasAskedBalance;
      return hasPictures || hasFigure || textOf(answer) !== textOf(this.#saved.get(question.MSIssueID));
    });
  }

  async onConfirmButtonTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    const { core, questions } = this;
    if (key !== 'confirmButton' || !(await questions.settle())) return;
    // A note or a picture without a choice is no answer yet. It passes the next test, so that
    // isComplete can deal with the question it belongs to.
    const hasSaidSomething = questions.survey.questions.some((question) => {
      const { note, pictures = [] } = questions.survey.answerOf(question);
      return Boolean(note) || pictures.length > 0;
    });
    if (this.#answered.length === 0 && !hasSaidSomething) return core.showMessage('MustSelectStatus');
    if (!(await questions.isComplete())) return;
    // Read once, so that the results, the finished checks and the count speak of the same
    // questions. With three answers of which one differs from the saved ones, the count is 1.
    const changed = this.#changed;
    await this.save({
      results: changed.flatMap((question) => this.#resultsOf(question)),
      finished: changed.map(recordOf),
      total: this.text('answerCount', changed.length),
    });
  }

  /**
   * One answer gives its own result and one more for each picture: two pictures make three
   * results. Those of pictures carry the record type for pictures and repeat the text of the
   * answer.
   */
  #resultsOf(question: Question): NewResult[] {
    const answer = this.questions.survey.answerOf(question);
    const result = resultOf(question, answer);
    const { pictures: record } = recordTypes[result.record];
    const CustomText1 = result.CustomText1 ?? '';
    const pictures = record
      ? (answer.pictures ?? []).map(({ PictureID }) => ({ record, PictureID, CustomText1 }))
      : [];
    const isBalance = result.record === 'FieldCreditBalance';
    // The balance is added only here, so it is the latest one known at the time of saving, or null
    // if nobody could tell it.
    return [isBalance ? { ...result, CustomNumeric1: this.balance } : result, ...pictures];
  }
}
