/**
 * Questionnaires at a customer: which there are, the reports that were saved of one, its questions, and all answers before the save. What
 * differs from occasion to occasion stands in `surveyVariants.ts`.
 */
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import { type VisitTime, visitTime } from '../../core/product/dueWork.ts';
import type { Right } from '../../core/product/privileges.ts';
import {
  isSurveyDue,
  type OfferedSurvey,
  type SurveyOccasion,
  surveyById,
  surveysFor,
} from '../../core/product/surveyGroups.ts';
import { salesmanOfTask } from '../../core/product/userTasks.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { customerCodeOf } from '../../core/utils/typedTexts.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { confirmDocument } from '../../documents/confirmDocument.ts';
import { MoreKeys } from '../../documents/MoreKeys.ts';
import { whyClosed } from '../../documents/saved/whyClosed.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { QuestionList } from '../questionnaire/QuestionList.ts';
import { type KeptAnswers, Questionnaire } from '../questionnaire/Questionnaire.ts';
import { readSurvey } from '../questionnaire/readSurvey.ts';
import {
  readAnswers,
  readReport,
  readReports,
  type SavedReport,
  withFormerChoices,
  writeReport,
} from '../questionnaire/savedReports.ts';
import { surveyActions } from './surveyActions.ts';
import { surveyVariants } from './surveyVariants.ts';
import texts from './texts.ts';

interface MarketSurveyConfig {
  /** The visited one, unless said otherwise; 0 where it is about none. */
  CustomerID?: number;
  /** A saved report to be corrected. */
  MSReportType?: number;
  MSReportNumber?: string;
  /** Called after the save. */
  callback?: () => unknown;
  /** The task that is done by it, with the questionnaire that it asks for. */
  ExcUserTaskID?: number;
  ExcMSGroupID?: number;
}

/** What is entered. */
interface Begun {
  MSGroupID: number;
  corrects?: SavedReport | undefined;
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
  reports: readonly SavedReport[] = [];
  /** Its questions, while they are answered. */
  questions: QuestionList | undefined;
  corrects: SavedReport | undefined;
  note = '';
  #isChanged = false;

  readonly unsaved = new UnsavedWork<{ begun?: Begun | undefined }>(this, {
    entered: () => ({ begun: this.#begun }),
    isMissed: () => this.#isChanged,
    question: () => 'cancelChanges',
  });
  readonly more = new MoreKeys<MarketSurveyController>(this, () => surveyActions);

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

  async initPanel({ CustomerID, MSReportNumber, MSReportType }: MarketSurveyConfig) {
    const { core, data, unsaved, variant } = this;
    const name = MSReportNumber && { MSReportNumber, MSReportType: MSReportType! };
    const report = name ? await data.transaction((tx) => readReport(tx, name)) : undefined;
    if (name && !report) {
      await unsaved.forget();
      return this.refuse(
        ...(await whyClosed(this.app, { VouTypeID: name.MSReportType, VouNumber: name.MSReportNumber })),
      );
    }
    this.CustomerID = report?.CustomerID ?? CustomerID ?? core.getIntSetting('VisitCustomerID', 0);
    // What comes before all other work is left by saving it, or by leaving the customer.
    if (variant.isGate) this.titlebar = { ...this.titlebar, hideBack: true };
    await this.#read(report);
    const begun = unsaved.takeUp()?.begun;
    const group = this.groups.find(({ MSGroupID }) => MSGroupID === begun?.MSGroupID);
    if (this.groups.length > 1) this.openPage({ name: 'groups' });
    if (begun && group) return this.#begin(group, begun.corrects, begun);
    if (this.groups.length > 1) return undefined;
    const [only] = this.groups;
    if (!only) return this.refuse('NoSurveyToAnswer');
    return report ? this.#begin(only, report) : this.#choose(only);
  }

  /** Another report or task is to be answered while this one is open: nobody may take that for it. */
  async refreshPanel({ ExcUserTaskID, MSReportNumber }: MarketSurveyConfig): Promise<void> {
    const { config, core } = this;
    const asked = ExcUserTaskID ?? MSReportNumber;
    if (asked && asked !== (config.ExcUserTaskID ?? config.MSReportNumber))
      await core.showMessage('closeOpenPanel');
  }

  async #read(report?: SavedReport): Promise<void> {
    const { CustomerID, customer } = this;
    await this.data.transaction(async (tx) => {
      const surveyed = await customer.getCustomer(tx, CustomerID);
      this.#time = visitTime(this.app, surveyed ?? { _LastVisitDate: null });
      const salesman = surveyed ? undefined : await salesmanOfTask(tx, this.config.ExcUserTaskID ?? 0);
      // A task or a saved report may be about another customer than the visited one, about a salesman, or about nobody.
      if (salesman || CustomerID !== this.core.getIntSetting('VisitCustomerID', 0)) {
        const subtitle = this.lan(surveyed ?? {}, 'CustomerDesc') || this.lan(salesman ?? {}, 'ToOwnerDesc');
        this.titlebar = { ...this.titlebar, subtitle };
      }
      this.groups = await this.#readGroups(tx, report?.MSGroupID ?? this.config.ExcMSGroupID);
    });
  }

  #readGroups(tx: Transaction, named: number | undefined): Promise<OfferedSurvey[]> {
    const { CustomerID, customer, occasion, variant } = this;
    if (named) return surveyById(tx, CustomerID, named);
    return variant.isGate
      ? customer.getCustomerPreActivitySurveyGroupData(tx, CustomerID)
      : surveysFor(tx, occasion, CustomerID);
  }

  isDue(group: OfferedSurvey): boolean {
    return isSurveyDue(group, this.#time);
  }

  // Which one ------------------------------------------------------------------------------------------------------------

  onMSGroupListLabelTap({ record }: RecordTap<OfferedSurvey>): Promise<void> {
    return this.#choose(record);
  }

  /** Where it was answered before, that is shown first. For another task it was answered about somebody else. */
  async #choose(group: OfferedSurvey): Promise<void> {
    if (this.config.ExcUserTaskID) return this.#begin(group);
    this.group = group;
    this.reports = await this.data.transaction((tx) => readReports(tx, this.CustomerID, group.MSGroupID));
    if (this.reports.length === 0) return this.#begin(group);
    this.openPage({ name: 'reports' });
  }

  /** A saved report is looked at, and gone on with. */
  async onSelectedMSGroupDetailsLabelTap({ key, record }: RecordTap<SavedReport>): Promise<void> {
    const { MSReportNumber, MSReportType } = record;
    if (key === 'edit') await this.#begin(this.group!, record);
    else await this.core.addPanel('merch-viewmarketsurvey', { MSReportNumber, MSReportType, isMSScreen: 1 });
  }

  async onSelectedMSGroupBottomLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'new') await this.#begin(this.group!);
  }

  /** Opens the questions: none answered yet, as a saved report has answered them, or as a killed app has left them. */
  async #begin(group: OfferedSurvey, report?: SavedReport, begun?: Begun): Promise<void> {
    const { CustomerID, tolka, variant } = this;
    const { answers, survey } = await this.data.transaction(async (tx) => {
      const { flow, questions } = await readSurvey(tx, group.MSGroupID);
      const isCorrected = report && variant.isCorrected;
      return {
        survey: { flow, questions: isCorrected ? await withFormerChoices(tx, report, questions) : questions },
        answers: report && !begun ? await readAnswers(tx, report) : undefined,
      };
    });
    // A second tap in haste opens them no second time.
    if (this.questions) return;
    // What was answered at a shelf or for a task is corrected as it was asked there: all questions at once.
    const isOfVisit =
      !report?.LocationID && !report?.UserTaskID && (group.MSGroupFeatureCode ?? 'MS') === 'MS';
    const asked = variant.hasFlow && isOfVisit ? survey : { questions: survey.questions };
    const answered = answers
      ? Questionnaire.reopened(asked, answers)
      : new Questionnaire(asked, begun?.answers);
    this.group = group;
    this.corrects = variant.isCorrected ? report : undefined;
    this.note = begun?.note ?? this.corrects?.MSReportNote ?? '';
    this.#isChanged = begun !== undefined;
    this.questions = new QuestionList(this, answered, {
      change: () => this.#changed(),
      isSingle: answered.hasFlow && group.MSGroupIssueDisplayModeID === ONE_BY_ONE,
      shownChoices: tolka.getCustomerSetting('MSNumberofDisplayedAnswers', CustomerID, SHOWN_CHOICES),
    });
    this.openPage({ name: 'questions', confirmContainer: () => this.#mayLeave() });
    this.questions.show(this.questions.open);
  }

  #changed(): void {
    this.#isChanged = true;
    this.unsaved.keep();
  }

  /** Back to the page before, which gives up the answers. */
  async #mayLeave(): Promise<boolean> {
    if (!(await this.unsaved.mayGiveUp())) return false;
    await this.questions?.leave();
    this.questions = undefined;
    this.#isChanged = false;
    this.unsaved.keep();
    return true;
  }

  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();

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
    // Nothing was changed in it.
    if (corrects && !this.#isChanged) return core.removePanel(this);
    const numbered = await this.data.transaction((tx) => this.tolka.getOwnerVou(tx, 'MARKETSURVEY'));
    if (!numbered.ok) return core.showMessage(numbered.message);
    const { survey } = questions!;
    const { MSReportNumber: VouNumber, MSReportType: VouTypeID } = corrects ?? {};
    const answers = this.text('answerCount', survey.answered.length);
    await confirmDocument(this, {
      vou: corrects ? { ...numbered.vou, VouNumber: VouNumber!, VouTypeID: VouTypeID! } : numbered.vou,
      isEdit: corrects !== undefined,
      total: () => answers,
      question: { message: 'ConfirmMarketSurvey', params: [this.lan(group!, 'MSGroupDesc'), answers] },
      write: async (tx, save, { vou }) => {
        await writeReport(app, tx, save, {
          survey,
          MSGroupID: group!.MSGroupID,
          CustomerID,
          note,
          LocationID: corrects?.LocationID ?? null,
          corrects: corrects && {
            MSReportNumber: corrects.MSReportNumber,
            MSReportType: corrects.MSReportType,
          },
          vou,
          UserTaskID: corrects?.UserTaskID ?? config.ExcUserTaskID ?? null,
          SurveyForOwnerID: (await salesmanOfTask(tx, config.ExcUserTaskID ?? 0))?.ToOwnerID || null,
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
    const { core, CustomerID, featureCode, group, panelCode } = this;
    if (this.config.MSReportNumber || this.occasion === 'EXS') return;
    await this.#read();
    if (this.groups.some((other) => other.MSGroupID !== group!.MSGroupID && this.isDue(other)))
      await core.addPanel(panelCode, featureCode ? { CustomerID, featureCode } : { CustomerID });
  }
}
