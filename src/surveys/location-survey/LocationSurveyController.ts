/**
 * What is asked about one place in a shop: several questionnaires, of which one is open at a time. Each is saved by itself, as a report of
 * its own, and corrected there as long as the visit lasts.
 */
import { sumOf } from '../../base/arrays.ts';
import type { Right } from '../../core/product/privileges.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { sql } from '../../data/sql.ts';
import type { Location } from '../../data/tables/locations.ts';
import type { SurveyGroup } from '../../data/tables/surveys.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap } from '../../kit/label.ts';
import { QuestionList } from '../questionnaire/QuestionList.ts';
import { type KeptAnswers, Questionnaire } from '../questionnaire/Questionnaire.ts';
import { type ReportName, readReport, writeReport } from '../questionnaire/savedReports.ts';
import { type AskedSurvey, readAsked } from './readAsked.ts';
import texts from './texts.ts';

/** Which questions of the open one are listed. */
export const filters = {
  All: { text: texts.all, lists: () => true },
  Finished: { text: texts.answered, lists: (isAnswered: boolean) => isAnswered },
  NotFinished: { text: texts.notAnswered, lists: (isAnswered: boolean) => !isAnswered },
} as const;

/** One questionnaire, with what was changed there and under which number it was saved. */
class AskedGroup {
  readonly group: SurveyGroup;
  readonly questions: QuestionList;
  report: ReportName | undefined;
  isChanged: boolean;
  filter: keyof typeof filters = 'All';

  constructor(
    screen: LocationSurveyController,
    { answers, group, questions, report }: AskedSurvey,
    kept: KeptAnswers | undefined,
  ) {
    this.group = group;
    this.report = report;
    this.isChanged = kept !== undefined;
    const survey =
      report && !kept
        ? Questionnaire.reopened({ questions }, answers)
        : new Questionnaire({ questions }, kept);
    this.questions = new QuestionList(screen, survey, {
      change: () => {
        this.isChanged = true;
        screen.unsaved.keep();
      },
      isListed: (question) => filters[this.filter].lists(survey.isAnswered(question)),
    });
  }

  get id(): number {
    return this.group.MSGroupID;
  }
}

export type { AskedGroup };

const LOCATION = sql<Location, [id: number]>`SELECT * FROM bfrdLocation WHERE LocationID = ?`;

export class LocationSurveyController extends ScreenController<{ LocationID: number }> {
  groups: readonly AskedGroup[] = [];
  open: AskedGroup | undefined;
  #location: Location | undefined;

  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({
      open: this.open?.id,
      changed: this.groups
        .filter(({ isChanged }) => isChanged)
        .map(({ id, questions }) => ({ id, answers: questions.survey.kept })),
    }),
    isMissed: (): boolean => this.groups.some(({ isChanged }) => isChanged),
    question: () => 'cancelChanges',
  });

  right = (): Right => ({ makes: ['MARKETSURVEY'] });

  async initPanel({ LocationID }: { LocationID: number }): Promise<unknown> {
    const { app, core, data } = this;
    const kept = this.unsaved.takeUp();
    const asked = await core.busy('LoadingSurveys', () =>
      data.transaction(async (tx) => {
        this.#location = await tx.getRecord(LOCATION, LocationID);
        return readAsked(app, tx, LocationID);
      }),
    );
    if (asked.length === 0) return this.refuse('noLocationSurvey');
    this.changeLanguage();
    this.groups = asked.map((survey) => {
      const changed = kept?.changed.find(({ id }) => id === survey.group.MSGroupID);
      return new AskedGroup(this, survey, changed?.answers);
    });
    const only = this.groups.length === 1 ? this.groups[0] : undefined;
    this.open = this.groups.find(({ id }) => id === kept?.open) ?? only;
    return undefined;
  }

  /** Another place is asked about while this one is open: nobody may take that for it. */
  async refreshPanel({ LocationID }: { LocationID: number }): Promise<void> {
    if (LocationID !== this.config.LocationID) await this.core.showMessage('closeOpenPanel');
  }

  changeLanguage(): void {
    const subtitle = this.#location && this.lan(this.#location, 'LocationDesc');
    this.titlebar = { ...this.definition.titlebar, subtitle };
  }

  /** The mean of all questionnaires, in whole percent. */
  get SurveyProgress(): number {
    const all = this.groups.map(({ questions }) => questions.survey.Progress);
    return Math.trunc(sumOf(all, (one) => one) / all.length);
  }

  async onLocationSurveyLabelTap({ key }: KeyTap): Promise<void> {
    const { open } = this;
    const [what = '', id] = key.split('_');
    const group = this.groups.find((one) => one.id === Number(id));
    if (what === 'MSGroupData' && group) await this.#turnTo(group);
    else if (what === 'ok') await this.#leave();
    else if (what === 'ConfirmSurvey' && open) await this.#confirm(open);
    else if (what === 'next') await open?.questions.goOn();
    else if (open && what in filters) open.filter = what as keyof typeof filters;
  }

  /** Opens it, or closes it with all that was answered there. What has changed is saved before the next one. */
  async #turnTo(group: AskedGroup): Promise<void> {
    const { open } = this;
    if (open && !(await open.questions.settle())) return;
    if (open && open !== group && open.isChanged)
      return this.core.showMessage('pleaseCloseOpenedSurvey', [this.lan(open.group, 'MSGroupDesc')]);
    this.open = open === group ? undefined : group;
  }

  /** When all are answered, there is nothing left to do here. */
  async #confirm(group: AskedGroup): Promise<void> {
    const { questions, report } = group;
    if (!(await questions.isComplete())) return;
    const count = questions.survey.answered.length;
    // Answers that the company supposes count once somebody saves them.
    const isOfUse = report ? group.isChanged : count > 0;
    if (isOfUse && !(await this.#save(group, count))) return;
    group.isChanged = false;
    this.open = undefined;
    this.unsaved.keep();
    if (this.groups.every((one) => one.report && !one.isChanged)) await this.core.removePanel(this);
  }

  async #save(group: AskedGroup, count: number): Promise<boolean> {
    const { app, core, tolka } = this;
    const name = this.lan(group.group, 'MSGroupDesc');
    const answers = this.text('answerCount', count);
    if ((await core.showConfirmMessage('ConfirmLocationSurvey', [name, answers])) !== true) return false;
    const report = await core.busy('ConfirmLocationSurveyMask', () =>
      tolka.saveDocument(async (tx, save) => {
        await save.demandRight(this.right());
        // A synchronisation may have taken it from the device since: what was changed is a report of its own then.
        const isThere = group.report && (await readReport(tx, group.report));
        return writeReport(app, tx, save, {
          survey: group.questions.survey,
          MSGroupID: group.id,
          CustomerID: core.getIntSetting('VisitCustomerID', 0),
          LocationID: this.config.LocationID,
          corrects: isThere ? group.report : undefined,
        });
      }),
    );
    if (!report) return false;
    group.report = report;
    core.tell('documentSaved', [name, report.MSReportNumber, answers]);
    return true;
  }

  async #leave(): Promise<void> {
    if (await this.unsaved.mayGiveUp()) await this.core.removePanel(this);
  }

  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();

  onRemovePanel(): void {
    for (const { questions } of this.groups) this.run(() => questions.leave());
  }
}
