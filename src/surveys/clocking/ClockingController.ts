/** A supervisor comes to work, and goes again. Each needs the code that her company has chosen for it, typed or scanned. */
import { oneAtATime } from '../../base/async.ts';
import { dayNumber } from '../../base/dates.ts';
import { plainDigits } from '../../base/fold.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { getPosition } from '../../data/device/findPosition.ts';
import { followUp } from '../../documents/confirmDocument.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import { agree, type SlowCheck } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { type RecordName, SurveyKind } from '../checks/recordTypes.ts';
import { recordResults } from '../checks/results.ts';
import texts from './texts.ts';

/** The value of `ClockInOutReadMode` with which codes are not typed. */
const ONLY_SCANNED = 1;

/** What differs between the two. */
const COMING = {
  record: 'ClockIn',
  setting: 'ClockInBarcode',
  wrong: 'InvalidClockInBarcode',
  log: 'onClockIn',
  done: 'clockedIn',
  act: texts.clockIn,
} as const;
const GOING = {
  record: 'ClockOut',
  setting: 'ClockOutBarcode',
  wrong: 'InvalidClockOutBarcode',
  log: 'onClockOut',
  done: 'clockedOut',
  act: texts.clockOut,
} as const;

export abstract class ClockingController extends ScreenController {
  abstract readonly step: typeof COMING | typeof GOING;
  readonly asker = new UserAsker(this.app);
  /** As typed. */
  code = '';
  readonly #once = oneAtATime();

  /** What keeps her from it now, as the key of a message. */
  protected abstract get refusal(): string | undefined;
  /** What she needs an approval for. */
  protected readonly checks: readonly SlowCheck<object>[] = [];

  async initPanel(): Promise<unknown> {
    if (this.tolka.getSetting('ClockInOutReadMode', 0) === ONLY_SCANNED)
      return this.refuse('MustReadBarcode');
    if (this.refusal) return this.refuse(this.refusal);
    if (!(await agree(this.checks, {}, this.asker))) return this.refuse();
    this.focusField('code');
    return undefined;
  }

  onClockingChange({ value }: Pick<LabelChange, 'value'>): void {
    this.code = value;
  }
  async onConfirmButtonTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    if (key === 'confirmButton') await this.#confirm(false);
  }
  async readBarcode(code: string): Promise<void> {
    this.code = code;
    await this.#confirm(true);
  }

  /** A second tap, or a second scan, means the same. */
  async #confirm(isScanned: boolean): Promise<void> {
    if (this.core.panels.includes(this)) await this.#once(() => this.#clock(isScanned));
  }

  async #clock(isScanned: boolean): Promise<void> {
    const { app, asker, core, step, tolka } = this;
    const at = this.now();
    const code = plainDigits(this.code.trim());
    if (!code || code !== String(tolka.getSetting(step.setting) ?? '')) {
      this.code = '';
      return this.refuseField('code', step.wrong);
    }
    if (!(await agree(this.checks, {}, asker))) return;
    const position = await getPosition(app);
    const saved = await core.busy('notingTime', () =>
      tolka.saveDocument(async (tx, save) => {
        await recordResults(app, tx, save, [{ record: step.record }], position);
        await save.demand(this.action[step.log](tx, code, isScanned));
        await asker.approvals.save(tx);
        if (step === COMING) tx.setSetting('SurveyDateInt', dayNumber(at));
        return true;
      }, at),
    );
    if (!saved) return;
    await followUp(core, this.text(step.act), [
      () => app.survey.setFinishTask(step.record, 1),
      // Who comes back is at work again.
      () => step === COMING && app.survey.setFinishTask('ClockOut', 0),
      () => core.removePanel(this),
      () => core.tell(step.done, [this.utils.toLocalizationString(at, true)]),
    ]);
  }
}

export class ClockInController extends ClockingController {
  readonly step = COMING;

  get refusal(): string | undefined {
    const { survey } = this.app;
    return survey.isDone('ClockIn') && !survey.hasClockedOut ? 'AlreadyClockIn' : undefined;
  }
}

const BEFORE_THE_FIELD: readonly RecordName[] = [
  'PreFieldCashPayment',
  'PreFieldLoading',
  'PreFieldReadingReport',
  'PreFieldSalesmanLeft',
  'PreFieldSynchDone',
  'PreFieldTeamDiscuss',
  'PreFieldUniform',
];
/** What is planned for a day that leads to customers. */
const FIELD_WORK: readonly number[] = [SurveyKind.area, SurveyKind.accompanying, SurveyKind.training];
/** The value of `PreFieldCheckMode` with which these have to be done. */
const MUST_BE_DONE = 1;

export class ClockOutController extends ClockingController {
  readonly step = GOING;

  get refusal(): string | undefined {
    const { survey } = this.app;
    if (!survey.hasClockedIn) return 'DoClockIn';
    return survey.hasClockedOut ? 'AlreadyClockOut' : undefined;
  }

  /** A day that is planned has to be worked. Where something came up, a supervisor lets her go. */
  protected override readonly checks: readonly SlowCheck<object>[] = [
    async () => {
      const open = await this.#openWork();
      return (
        open && { message: 'BreakClockOut', params: [this.text(open)], approval: 'CLOCKOUT', covers: 'all' }
      );
    },
  ];

  async #openWork() {
    const { survey } = this.app;
    const isAsked = this.tolka.getSetting('PreFieldCheckMode', 1) === MUST_BE_DONE;
    if (isAsked && !survey.getFinishTask(...BEFORE_THE_FIELD)) return texts.checksAreOpen;
    const plan = await this.data.transaction((tx) => survey.getSurveyPlan(tx));
    return plan && FIELD_WORK.includes(plan.SurveyTypeID) && !survey.isDone('StartJourney')
      ? texts.notOnTheRoad
      : undefined;
  }
}
