/**
 * Questionnaires at a customer: which there are, the reports that were saved of one, its questions, and all answers before the save. What differs
 * from occasion to occasion stands in `surveyVariants.ts`.
 */
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import { type VisitTime, visitTime } from '../../core/product/dueWork.ts';
import type { Right } from '../../core/product/privileges.ts';
import {
  isSurveyDue,
  type OfferedSurvey,
  type SurveyOccasion,
  surveysFor,
} from '../../core/product/surveyGroups.ts';
import { ignoreUserTask, readUserTask } from '../../core/product/userTasks.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { customerCodeOf } from '../../core/utils/typedTexts.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { SurveyReport } from '../../data/tables/surveyReports.ts';
import { confirmDocument } from '../../documents/confirmDocument.ts';
import { MoreKeys, type ScreenAction } from '../../documents/MoreKeys.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { QuestionList } from '../questionnaire/QuestionList.ts';
import { type KeptAnswers, Questionnaire } from '../questionnaire/Questionnaire.ts';
import { readSurvey } from '../questionnaire/readSurvey.ts';
import { type ReportName, readAnswers, writeReport } from '../questionnaire/savedReports.ts';
import { ownerOfUser, readReports } from './queries.ts';
import { showTasks, surveyVariants } from './surveyVariants.ts';
import texts from './texts.ts';

interface MarketSurveyConfig {
  /** The visited one, unless said otherwise; 0 where it is about none. */
  CustomerID?: number;
  /** A saved report to be corrected, with its questionnaire. */
  MSReportType?: number;
  MSReportNumber?: string;
  MSGroupID?: number;
  /** Called after the save. */
  callback?: () => unknown;
  /** The task that is done by it, with the questionnaire that it asks for. */
  ExcUserTaskID?: number;
  ExcMSGroupID?: number;
}

/** What is entered. */
interface Begun {
  MSGroupID: number;
  corrects?: ReportName | undefined;
  answers: KeptAnswers;
  note: string;
}

/** The value of `MSGroupIssueDisplayModeID` that shows one question at a time. */
const ONE_BY_ONE = 1;
/** Longer lists of choices are searched. */
const SHOWN_CHOICES = 7;

export class MarketSurveyController extends ScreenController<MarketSurveyConfig> {
  CustomerID = 0;
  groups: readonly OfferedSurvey[] = [];
  #time!: VisitTime;
  /** The one that was chosen, and what was saved of it. */
  group: OfferedSurvey | undefined;
  reports: readonly SurveyReport[] = [];
  /** Its questions, while they are answered. */
  questions: QuestionList | undefined;
  corrects: ReportName | undefined;
  note = '';
  #isChanged = false;

  readonly unsaved = new UnsavedWork<{ begun?: Begun | undefined }>(this, {
    entered: () => ({ begun: this.#begun }),
    isMissed: () => this.#isChanged,
    question: () => 'cancelChanges',
  });
  readonly more = new MoreKeys<MarketSurveyController>(this, () => actions);

  right = (): Right => ({ makes: ['MARKETSURVEY'] });

  get occasion(): SurveyOccasion {
    return (this.featureCode as SurveyOccasion | undefined) ?? 'MS';
  }
  get variant() {
    return surveyVariants[this.occasion];
  }

  get #begun(): Begun | undefined {
    const { corrects, group, note, questions } = this;
    return questions && { MSGroupID: group!.MSGroupID, corrects, answers: questions.survey.kept, note };
  }

  async initPanel({ CustomerID, MSGroupID }: MarketSurveyConfig) {
    this.CustomerID = CustomerID ?? this.core.getIntSetting('VisitCustomerID', 0);
    if (this.variant.isGate) this.titlebar = { ...this.titlebar, hideBack: true };
    await this.#read();
    const begun = this.unsaved.takeUp()?.begun;
    const chosen = begun?.MSGroupID ?? MSGroupID;
    const only = this.groups.length === 1 ? this.groups[0] : undefined;
    const group = this.groups.find((one) => one.MSGroupID === chosen) ?? only;
    if (this.groups.length === 0) return this.refuse('NoSurveyToAnswer');
    return this.#openFirst(only, group, begun);
  }

  async #openFirst(only?: OfferedSurvey, group?: OfferedSurvey, begun?: Begun): Promise<void> {
    const { MSReportNumber, MSReportType } = this.config;
    if (begun && group?.MSGroupID === begun.MSGroupID) {
      this.#openGroups(only);
      await this.#begin(group, begun.corrects, begun);
      this.#isChanged = true;
    } else if (group && MSReportNumber) {
      await this.#begin(group, { MSReportType: MSReportType!, MSReportNumber });
    } else {
      this.#openGroups(only);
      if (group) await this.#choose(group);
    }
  }

  #openGroups(only: OfferedSurvey | undefined): void {
    if (!only) this.openPage({ name: 'groups' });
  }

  async #read(): Promise<void> {
    const { CustomerID, customer } = this;
    await this.data.transaction(async (tx) => {
      const surveyed = await customer.getCustomer(tx, CustomerID);
      this.#time = visitTime(this.app, surveyed ?? { _LastVisitDate: null });
      this.groups = await this.#readGroups(tx);
    });
  }

  #readGroups(tx: Transaction): Promise<OfferedSurvey[]> {
    const { config, CustomerID, customer, occasion } = this;
    return this.variant.isGate
      ? customer.getCustomerPreActivitySurveyGroupData(tx, CustomerID)
      : surveysFor(tx, occasion, CustomerID, config.ExcMSGroupID);
  }

  isDue(group: OfferedSurvey): boolean {
    return isSurveyDue(group, this.#time);
  }

  // Which one ------------------------------------------------------------------------------------------------------------

  onMSGroupListLabelTap({ record }: RecordTap<OfferedSurvey>): Promise<void> {
    return this.#choose(record);
  }

  /** Where it was answered before, that is shown first. */
  async #choose(group: OfferedSurvey): Promise<void> {
    this.group = group;
    this.reports = await this.data.transaction((tx) => readReports(tx, this.CustomerID, group.MSGroupID));
    if (this.reports.length === 0) return this.#begin(group);
    this.openPage({ name: 'reports' });
  }

  onSelectedMSGroupDetailsLabelTap({ record }: RecordTap<SurveyReport>): Promise<void> {
    return this.#begin(this.group!, record);
  }

  async onSelectedMSGroupBottomLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'new') await this.#begin(this.group!);
  }

  /** Opens the questions: none answered yet, as a saved report has answered them, or as a killed app has left them. */
  async #begin(group: OfferedSurvey, report?: ReportName, begun?: Begun): Promise<void> {
    const { CustomerID, isCorrectedHere, tolka, variant } = this;
    const { answers, read } = await this.data.transaction(async (tx) => ({
      read: await readSurvey(tx, group.MSGroupID),
      answers: report && !begun ? await readAnswers(tx, { ...report, MSGroupID: group.MSGroupID }) : [],
    }));
    const survey = variant.hasFlow ? read : { questions: read.questions };
    this.group = group;
    this.corrects = report && isCorrectedHere ? pickName(report) : undefined;
    this.note = begun?.note ?? this.reports.find(isNamed(report))?.MSReportNote ?? '';
    this.#isChanged = false;
    const answered =
      report && !begun ? Questionnaire.reopened(survey, answers) : new Questionnaire(survey, begun?.answers);
    this.questions = new QuestionList(this, answered, {
      change: () => this.#changed(),
      isSingle: answered.hasFlow && group.MSGroupIssueDisplayModeID === ONE_BY_ONE,
      shownChoices: tolka.getCustomerSetting('MSNumberofDisplayedAnswers', CustomerID, SHOWN_CHOICES),
    });
    this.openPage({ name: 'questions', confirmContainer: () => this.#mayLeave() });
  }

  get isCorrectedHere(): boolean {
    return this.variant.isCorrected === true;
  }

  #changed(): void {
    this.#isChanged = true;
    this.unsaved.keep();
  }

  /** To the page before: what was answered is gone. */
  async #mayLeave(): Promise<boolean> {
    if (!(await this.unsaved.mayGiveUp())) return false;
    await this.questions?.leave();
    this.questions = undefined;
    this.#isChanged = false;
    this.unsaved.keep();
    return true;
  }

  /** What comes before all other work is left by saving it, or by leaving the customer. */
  async onBackButtonTap(): Promise<boolean> {
    return (this.variant.isGate && this.containerList.length === 0) || this.unsaved.stays();
  }

  onRemovePanel(): Promise<void> | undefined {
    return this.questions?.leave();
  }

  // Its questions --------------------------------------------------------------------------------------------------------

  async onMarketSurveyBottomLabelTap(tap: KeyTap): Promise<void> {
    const { questions } = this;
    if (await this.more.tap(tap)) return;
    if (tap.key === 'capture') await questions!.onTap(tap);
    if (tap.key === 'next') await questions!.goOn();
    if (tap.key === 'previous') questions!.show(questions!.previous);
    if (tap.key === 'Confirm') await this.confirmMarketSurvey();
    if (tap.key === 'Edit') await this.closePage();
  }

  /** On the page of all answers: back to one of them. */
  async onSummaryTap({ key }: KeyTap): Promise<void> {
    const id = Number(key.split('_')[1]);
    const question = this.questions!.survey.path.find(({ MSIssueID }) => MSIssueID === id);
    if (!question) return;
    await this.closePage();
    this.questions!.show(question);
  }

  async showSummaryScreen(): Promise<void> {
    if (await this.questions!.settle())
      this.openPage({ name: 'summary', titlebar: { ...this.titlebar, title: texts.summary } });
  }

  async askNote(): Promise<void> {
    const answer = await this.tolka.showMoreInfo({ labelTitle: texts.note, Notes: this.note });
    if (!answer) return;
    this.note = answer.Notes ?? '';
    this.#changed();
  }

  async exitCustomer(isByBarcode = false): Promise<void> {
    await this.menu.confirmExitCustomer(isByBarcode);
    if (this.core.getIntSetting('VisitCustomerID', 0) === 0) this.core.removePanel(this);
  }

  /** Who cannot answer now leaves the customer by his code, as he does at home. */
  async readBarcode(scan: string): Promise<void> {
    if (!this.variant.isGate) return;
    const codes = ['CustomerBarcodePrefix', 'CustomerNewBarcodePrefix'].map((mark) =>
      customerCodeOf(this.app, scan, mark),
    );
    const visited = this.menu.CustomerRecord?.CustomerBarcode;
    if (visited && codes.includes(visited)) await this.exitCustomer(true);
    else await this.core.showMessage('InvalidBarcode', [scan]);
  }

  // The end --------------------------------------------------------------------------------------------------------------

  async confirmMarketSurvey(): Promise<void> {
    const { app, config, core, corrects, CustomerID, group, menu, note, questions, variant } = this;
    if (!(await questions!.isComplete())) {
      if (this.page?.name === 'summary') await this.closePage();
      return;
    }
    // It stays as it was saved.
    if (corrects && !this.#isChanged) return void ((await this.closePage()) || core.removePanel(this));
    const numbered = await this.data.transaction((tx) => this.tolka.getOwnerVou(tx, 'MARKETSURVEY'));
    if (!numbered.ok) return core.showMessage(numbered.message);
    const { survey } = questions!;
    const { MSReportNumber: VouNumber, MSReportType: VouTypeID } = corrects ?? {};
    const answers = this.text(texts.answers, survey.answered.length);
    await confirmDocument(this, {
      vou: corrects ? { ...numbered.vou, VouNumber: VouNumber!, VouTypeID: VouTypeID! } : numbered.vou,
      isEdit: corrects !== undefined,
      total: () => answers,
      question: { message: 'ConfirmMarketSurvey', params: [this.lan(group!, 'MSGroupDesc'), answers] },
      write: async (tx, save, { vou }) => {
        const task = config.ExcUserTaskID ? await readUserTask(tx, config.ExcUserTaskID) : undefined;
        await writeReport(app, tx, save, {
          survey,
          MSGroupID: group!.MSGroupID,
          CustomerID,
          note,
          corrects,
          vou,
          UserTaskID: task?.UserTaskID ?? null,
          SurveyForOwnerID: await ownerOfUser(tx, task?.TargetUserID ?? null),
        });
        await variant.write?.(this, tx, save);
      },
      menuCode: variant.menuCode,
      events: menu.menuLevel === JourneyLevel.Travelling ? (variant.events ?? []) : [],
      follow: [() => config.callback?.(), () => this.#goOn(), () => variant.follow?.(this)],
    });
  }

  /** The customer may have others to answer. */
  async #goOn(): Promise<void> {
    const { core, CustomerID, featureCode, panelCode } = this;
    if (this.config.MSReportNumber || this.occasion === 'EXS') return;
    await this.#read();
    if (this.groups.some((group) => this.isDue(group)))
      await core.addPanel(panelCode, featureCode ? { CustomerID, featureCode } : { CustomerID });
  }

  /** The task is dropped without an answer. */
  async ignoreTask(): Promise<void> {
    const { config, core, menu, tolka, variant } = this;
    if ((await core.showConfirmMessage('IgnoreMarketSurvey')) !== true) return;
    const isIgnored = await core.busy('IgnoreTask', () =>
      tolka.saveDocument(async (tx, save) => {
        await ignoreUserTask(tx, save, config.ExcUserTaskID ?? 0);
        return true;
      }),
    );
    if (!isIgnored) return;
    menu.setMenuOperationState(variant.menuCode, menu.MenuState.Finished);
    core.removePanel(this);
    await showTasks(this);
  }
}

const pickName = ({ MSReportNumber, MSReportType }: ReportName): ReportName => ({
  MSReportType,
  MSReportNumber,
});
const isNamed = (name?: ReportName) => (one: ReportName) =>
  one.MSReportNumber === name?.MSReportNumber && one.MSReportType === name.MSReportType;

/** What is needed now and then. */
const actions: readonly ScreenAction<MarketSurveyController>[] = [
  {
    key: 'Summary',
    icon: 'list',
    text: texts.summary,
    isOffered: ({ page }) => page?.name !== 'summary',
    tap: (screen) => screen.showSummaryScreen(),
  },
  { key: 'Notes', icon: 'edit', text: texts.note, tap: (screen) => screen.askNote() },
  {
    key: 'Ignore',
    icon: 'ban',
    text: texts.ignore,
    isOffered: ({ occasion }) => occasion === 'EXS',
    tap: (screen) => screen.ignoreTask(),
  },
  {
    key: 'ExitCustomer',
    icon: 'signOut',
    text: texts.exit,
    isOffered: ({ variant }) => variant.isGate === true,
    tap: (screen) => screen.exitCustomer(),
  },
];
