/** The field checks of survey supervisors, for the whole app (`app.survey`): their tasks of the day and their plan. */
import type { App } from '../app.ts';
import { dayNumber, toDateTolkaString } from '../base/dates.ts';
import type { Translations } from '../base/translations.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { type SurveyPlan, surveyPlanOf } from './queries.ts';

export type { SurveyPlan };

/** The places of the tasks in the setting `FinishTask`, a text with a "1" for each one that is done. */
const PLACES: Record<number, number> = { 5000: 0, 6000: 1 };

/** The value of `ClockInOutReadMode` with which nobody clocks in. */
const NO_CLOCKING = 4;

export class SurveyController {
  // Tasks of the day.
  readonly ClockIn = 5000;
  readonly StartJourney = 6000;

  #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  /** True when the task is done today. Who does not have to clock in counts as clocked in. */
  getFinishTask(task: number): boolean {
    const isExempt = this.#app.tolka.getSetting('ClockInOutReadMode', 1) === NO_CLOCKING;
    return (task === this.ClockIn && isExempt) || this.#doneToday[PLACES[task]!] === '1';
  }

  setFinishTask(task: number, value: 0 | 1): void {
    const { core } = this.#app;
    const place = PLACES[task]!;
    const flags = this.#doneToday.padEnd(place, '0');
    core.setSetting('FinishTask', flags.slice(0, place) + value + flags.slice(place + 1));
    core.setSetting('FinishTaskDay', this.#today);
  }

  get #doneToday(): string {
    const { core } = this.#app;
    return core.getSetting('FinishTaskDay') === this.#today ? core.getSetting('FinishTask', '') : '';
  }

  get #today(): string {
    return toDateTolkaString(this.#app.core.getDate());
  }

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

/** The company service knows the kinds by these numbers. */
const surveyTypes: readonly SurveyType[] = [
  surveyType(1, ['Visit an area', 'زيارة منطقة', 'Visiter un secteur']),
  surveyType(2, ['Accompany a salesman', 'مرافقة مندوب', 'Accompagner un vendeur']),
  surveyType(3, ['Train a salesman', 'تدريب مندوب', 'Former un vendeur']),
  surveyType(4, ['Audit vans', 'تدقيق الشاحنات', 'Contrôler les véhicules']),
];
