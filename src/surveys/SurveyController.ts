/**
 * The work of a survey supervisor, for the whole app (`app.survey`): which checks she has done today, whether she is at work, and her plan.
 */
import type { App } from '../app.ts';
import { dayNumber, toDateTolkaString } from '../base/dates.ts';
import type { Translations } from '../base/translations.ts';
import { MenuState } from '../core/menu/menuEntries.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { menuCodeOf, type RecordName, recordsInMenu, recordTypes, SurveyKind } from './checks/recordTypes.ts';
import { doneToday, type SurveyPlan, surveyPlanOf } from './queries.ts';

export type { SurveyPlan };

/** The value of `ClockInOutReadMode` with which nobody has to clock in. */
const NO_CLOCKING = 4;

export class SurveyController {
  #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  // What is done today ------------------------------------------------------------------------------------------------

  /** Whether nothing is left to do of these checks. She does not have to do those that her menu does not offer. */
  getFinishTask(...names: readonly RecordName[]): boolean {
    return names.every((name) => this.isDone(name) || !this.#isGiven(name));
  }

  /** Whether it is marked as done, even if her menu does not offer it. */
  isDone(name: RecordName): boolean {
    return this.#marks[recordTypes[name].place] === '1';
  }
  #isGiven(name: RecordName): boolean {
    const code = menuCodeOf(recordTypes[name]);
    return code === undefined || this.#app.menu.offers(code);
  }

  /** Marks it, in the menu as well. */
  setFinishTask(name: RecordName, value: 0 | 1): void {
    const { place } = recordTypes[name];
    const marks = this.#marks.padEnd(place, '0');
    this.#keepMarks(marks.slice(0, place) + value + marks.slice(place + 1));
    this.#app.menu.reloadMenuStatus();
  }

  /** How its entry in the menu looks; nothing for entries of others. */
  stateInMenu(menuCode: string): MenuState | undefined {
    const name = recordsInMenu.get(menuCode);
    return name && this.isDone(name) ? MenuState.Finished : undefined;
  }

  /** Marks what was done today, for the customer who is visited now: each customer has marks of his own. */
  async refreshFinishTask(tx: Transaction): Promise<void> {
    const { core, tolka } = this.#app;
    if (!tolka.isOwnerType(tolka.SV_SERVAY)) return;
    const done = await doneToday(tx, core.getDate(), core.getIntSetting('VisitCustomerID', 0));
    const places = new Set([...done].map((name) => recordTypes[name].place));
    const marks = Array.from({ length: Math.max(-1, ...places) + 1 }, (_, place) =>
      places.has(place) ? 1 : 0,
    );
    this.#keepMarks(marks.join(''));
  }

  /** The setting `FinishTask`: a "1" in its place for each check that is done. A new day begins with none. */
  get #marks(): string {
    const { core } = this.#app;
    return core.getSetting('FinishTaskDay') === this.#today ? core.getSetting('FinishTask', '') : '';
  }
  #keepMarks(marks: string): void {
    const { core } = this.#app;
    core.setSetting('FinishTask', marks);
    core.setSetting('FinishTaskDay', this.#today);
  }
  get #today(): string {
    return toDateTolkaString(this.#app.core.getDate());
  }

  // Clocking ----------------------------------------------------------------------------------------------------------

  /** Whether she has clocked in today, or does not have to. */
  get hasClockedIn(): boolean {
    return this.#isFree || this.getFinishTask('ClockIn');
  }

  /** The same, and she has not clocked out since. */
  get isAtWork(): boolean {
    return this.#isFree || (this.getFinishTask('ClockIn') && !this.hasClockedOut);
  }

  /** Whether her working day is over. */
  get hasClockedOut(): boolean {
    return this.isDone('ClockOut');
  }

  get #isFree(): boolean {
    return this.#app.tolka.getSetting('ClockInOutReadMode', 1) === NO_CLOCKING;
  }

  // The plan ----------------------------------------------------------------------------------------------------------

  /** The kinds of days that can be planned. */
  fillOperationTable(_table: 'surveyType'): readonly SurveyType[] {
    return surveyTypes;
  }

  /** What is planned for the supervisor today. */
  getSurveyPlan(tx: Transaction): Promise<SurveyPlan | undefined> {
    return surveyPlanOf(tx, dayNumber(this.#app.core.getDate()));
  }
}

/** A kind of day that a survey supervisor can have. */
export type SurveyType = { SurveyTypeID: number } & Record<`SurveyTypeDescLan${1 | 2 | 3 | 4}`, string>;

const surveyType = (SurveyTypeID: number, [english, arabic, french]: Translations): SurveyType => ({
  SurveyTypeID,
  SurveyTypeDescLan1: english,
  SurveyTypeDescLan2: arabic,
  SurveyTypeDescLan3: french,
  SurveyTypeDescLan4: english,
});

const surveyTypes: readonly SurveyType[] = [
  surveyType(SurveyKind.area, ['Visit an area', 'زيارة منطقة', 'Visiter un secteur']),
  surveyType(SurveyKind.accompanying, ['Accompany a salesman', 'مرافقة مندوب', 'Accompagner un vendeur']),
  surveyType(SurveyKind.training, ['Train a salesman', 'تدريب مندوب', 'Former un vendeur']),
  surveyType(SurveyKind.vans, ['Audit vans', 'تدقيق الشاحنات', 'Contrôler les véhicules']),
];
