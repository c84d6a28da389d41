/**
 * A check of a survey supervisor. Its row in `recordTypes.ts` says what is asked, and what must be in order first; the screen says what is
 * looked at and how it is entered:
 *
 *   export class VanMaintenanceController extends CheckController<KeptVans> {
 *     async offer(kept?: KeptVans) {
 *       const found = await this.foundToday(this.record); // today's answers, laid over what is asked
 *       …                                                 // `return this.refuse('NoResult')` where there is nothing to look at
 *     }
 *     get kept() { return this.vans.kept; }               // what is entered, as plain data: `this.unsaved.keep()` with each change
 *     readonly leaving = 'CancelVanMaintenance';          // what is asked before this is thrown away
 *     confirm = () =>
 *       this.save({
 *         results: this.changed.map((van) => ({ record: this.record, MainEntityValue: van.OwnerID, CustomBit1: van.isGood })),
 *         finished: this.isComplete ? [this.record] : [],
 *       });
 *   }
 *
 * It is opened with the `option` of its row, or names its `record` itself. With `enableRuntime: true` it outlives a killed app.
 */
import './texts.ts';
import { oneAtATime } from '../../base/async.ts';
import { dayNumber } from '../../base/dates.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { ScreenConfig } from '../../core/screens/screen.ts';
import { getPosition } from '../../data/device/findPosition.ts';
import { followUp } from '../../documents/confirmDocument.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import { agree } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { needsWorkingHours, type Opening, openings } from './openings.ts';
import { type RecordName, type RecordType, recordTypes, recordWith } from './recordTypes.ts';
import { type FoundToday, finishEarlier, foundToday, type NewResult, recordResults } from './results.ts';

interface CheckConfig {
  option?: string;
}

/** What a killed app has left, and the day on which it was begun. */
interface Begun<Kept> {
  day: number;
  found: Kept;
}

interface CheckSave {
  /** What was found since the last save. */
  results: readonly NewResult[];
  /** The checks that are complete now. */
  finished: readonly RecordName[];
  /** Told after the save, below the title of the check. */
  total?: string;
}

export abstract class CheckController<
  Kept extends object,
  Config extends CheckConfig = CheckConfig,
> extends ScreenController<Config> {
  /** What is entered, as plain data. */
  abstract get kept(): Kept;
  /** Opens the first page, with what a killed app has left; refuses where there is nothing to look at. */
  abstract offer(kept: Kept | undefined): unknown;

  /** The question before unsaved entries are given up: the key of a message. */
  abstract readonly leaving: string;

  /** What is asked here. */
  record!: RecordName;
  readonly asker = new UserAsker(this.app);
  /** The day that it was opened on. */
  #day = 0;
  readonly #once = oneAtATime();
  readonly unsaved = new UnsavedWork(this, {
    entered: (): Begun<Kept> => ({ day: this.#day, found: this.kept }),
    question: () => this.leaving,
  });

  get check(): RecordType {
    return recordTypes[this.record];
  }

  /** Whether what was saved today may be changed. */
  get canCorrect(): boolean {
    return this.tolka.getSetting('UserCanEditSurveyProcess', 0) !== 0;
  }

  async initPanel(config: Config & ScreenConfig): Promise<unknown> {
    const record = this.record ?? recordWith(config.option);
    // The menu of the company may know checks that this version does not.
    if (!record) return this.refuse('unknownCheck');
    this.record = record;
    const { opening, title } = this.check;
    if (title) this.titlebar = { ...this.titlebar, title };
    const begun = this.unsaved.takeUp();
    this.#day = this.#today;
    if (opening && !(await this.#mayOpen(opening, config, begun?.day))) return this.refuse();
    return this.offer(begun?.found);
  }

  get #today(): number {
    return dayNumber(this.core.getDate());
  }

  /** A screen that comes back after a killed app was allowed to open then. Its work waits on another day, or until she is at work. */
  async #mayOpen(opening: Opening, { silent }: ScreenConfig, begunOn?: number): Promise<boolean> {
    const { app, asker } = this;
    if (silent) return begunOn === this.#day && (!needsWorkingHours(opening) || app.survey.isAtWork);
    return agree(openings[opening], { app }, asker);
  }

  foundToday(...records: readonly RecordName[]): Promise<FoundToday[]> {
    return this.data.transaction((tx) => foundToday(this.app, tx, records));
  }

  /** Saves all of it or nothing, and closes. Whether it was saved: a second tap saves nothing more. */
  protected async save(found: CheckSave): Promise<boolean> {
    if (!this.core.panels.includes(this)) return false;
    return (await this.#once(() => this.#save(found))) === true;
  }

  async #save({ finished, results, total = '' }: CheckSave): Promise<boolean> {
    const { app, asker, core, tolka } = this;
    const title = [this.text(this.titlebar?.title ?? ''), total];
    const position = await getPosition(app);
    // Results of yesterday do not finish a check of today, nor does a screen that was opened yesterday.
    const today = String(this.#today);
    const isOfToday = results.every(({ SurveyBatchDate = today }) => SurveyBatchDate.startsWith(today));
    const done = isOfToday && this.#day === this.#today ? finished : [];
    const _IsPart = done.length > 0 ? 0 : 1;
    const found = results.map((result) => ({ ...result, _IsPart }) as const);
    const saved = await core.busy('savingCheck', () =>
      tolka.saveDocument(async (tx, save) => {
        if (found.length > 0) await recordResults(app, tx, save, found, position);
        else await finishEarlier(app, tx, done);
        await asker.approvals.save(tx);
        core.screens.runtime.saved(tx, this, title);
        return true;
      }),
    );
    if (!saved) return false;
    await followUp(core, title[0], [
      ...done.map((name) => () => app.survey.setFinishTask(name, 1)),
      () => core.removePanel(this),
      () => core.tell('checkSaved', title),
    ]);
    return true;
  }

  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();
}
