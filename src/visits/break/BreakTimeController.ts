/**
 * The salesman's break: it starts and ends with a code, a barcode or an approval, as the company wants, and counts down in
 * between. While it runs the screen is not left, and after a restart it is there again.
 */
import type { App } from '../../app.ts';
import { TimeBetween, toDateTolkaString } from '../../base/dates.ts';
import { plainDigits } from '../../base/fold.ts';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import { Approvals } from '../../ui/access-card/Approvals.ts';
import {
  checkCode,
  checkSpeedMeter,
  logSpeedMeter,
  newSpeedMeterEntry,
  type SpeedMeterEntry,
} from '../journey/journeyEntry.ts';

/** Values of the two settings that say how a break starts and how it ends. With others it does neither. */
const BY_CODE = 1;
const BY_BARCODE = 2;

/** What differs between the two steps. */
const START = {
  mode: 'StartBreakMode',
  manual: 'LunchBreakManual',
  barcode: 'LunchBreakBarcode',
  approval: 'BREAKSTARTBRK',
  approvalMessage: 'StartBreakManually',
  question: 'StartBreak',
  log: 'onStartLaunchBreak',
  logSpeedMeter: 'onStartSpeedMeter',
  mark: markStart,
} as const;
const END = {
  mode: 'EndBreakMode',
  manual: 'EndLunchBreakManual',
  barcode: 'EndLunchBreakBarcode',
  approval: 'BREAKENDBRK',
  approvalMessage: 'EndBreakManually',
  question: 'EndBreak',
  log: 'onEndLaunchBreak',
  logSpeedMeter: 'onEndSpeedMeter',
  mark: markEnd,
} as const;

export class BreakTimeController extends ScreenController {
  /** The break that is running. */
  running: Break | undefined;
  /** The code, as typed. */
  BreakInOtPassword = '';
  /** The time by which the screen counts down. */
  time = this.now();
  /** Approvals for the next step, saved with it. */
  approvals = new Approvals(this.app);

  initPanel() {
    this.running = runningBreak(this.app);
    return this.running || mayStartBreak(this.app) ? undefined : this.refuse('NotBreakTime');
  }

  /** The next step: 1 the start, 0 the end. */
  get breakInOut(): 0 | 1 {
    return this.running ? 0 : 1;
  }

  get #step() {
    return this.running ? END : START;
  }

  // The countdown ---------------------------------------------------------------------------------------------------

  refreshIntervalPerSecound(): void {
    if (this.menu.menuLevel !== JourneyLevel.Customer) this.time = this.now();
  }

  /** The whole seconds until the break should end, below 0 afterwards. */
  get #secondsLeft(): number {
    const end = this.running?.expectedEnd ?? this.time;
    return Math.round((end.getTime() - this.time.getTime()) / 1000);
  }

  get exceedBreakTime(): 0 | 1 {
    return this.#secondsLeft < 0 ? 1 : 0;
  }

  /** The time that is left, or by which the break is too long: hours, minutes and seconds. */
  get RemainingTime(): string {
    const seconds = Math.abs(this.#secondsLeft);
    return [Math.trunc(seconds / 3600), Math.trunc(seconds / 60) % 60, seconds % 60].join(':');
  }

  // Codes -----------------------------------------------------------------------------------------------------------

  async onBreakInOutTimeLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    if (key === 'breakInOut') await this.#checkTypedCode();
    if (key === 'barcode') await this.device.showBarcodeScanner();
    if (key === 'Exit') await this.onBackButtonTap();
  }

  onBreakInOutTimeLabelChange({ key, value }: Pick<LabelChange, 'key' | 'value'>): void {
    if (key === 'BreakInOtPassword') this.BreakInOtPassword = plainDigits(value);
  }

  async onBackButtonTap(): Promise<true> {
    if (this.running) await this.core.showMessage('EndBreakFist');
    else this.close();
    return true;
  }

  async readBarcode(code: string): Promise<void> {
    const step = this.#step;
    if (![BY_CODE, BY_BARCODE].includes(this.tolka.getSetting(step.mode, 0))) return;
    const wrong = checkCode(this.app, code, step.barcode, 'InvalidBarcode');
    if (wrong) return this.core.showMessage(wrong.message, [code]);
    await this.#takeStep(code, true);
  }

  async #checkTypedCode(): Promise<void> {
    const { app, approvals, BreakInOtPassword: code } = this;
    const step = this.#step;
    const mode = this.tolka.getSetting(step.mode, 0);
    const is = (setting: string): boolean => checkCode(app, code, setting, 'InvalidPassword') === undefined;
    // A company without barcodes leaves that setting empty: nothing typed is no code of its.
    const isBarcode = code.trim() !== '' && is(step.barcode);
    const isRight =
      (mode === BY_CODE && (is(step.manual) || isBarcode)) || (mode === BY_BARCODE && is(step.manual));
    if (!isRight) return this.refuseField('BreakInOtPassword', 'InvalidPassword');
    // Where barcodes are the rule, a supervisor allows the exception.
    const details = { messageCode: step.approvalMessage };
    if (mode === BY_BARCODE && !(await approvals.ask(step.approval, details))) return;
    await this.#takeStep(code, false);
  }

  // Start and end ---------------------------------------------------------------------------------------------------

  async #takeStep(code: string, isBarcode: boolean): Promise<void> {
    const { action, app, core, tolka } = this;
    const step = this.#step;
    if (!(await core.showConfirmMessage(step.question))) return;
    const speedMeter = await askSpeedMeter(app);
    if (!speedMeter) return;
    const times = this.running ?? newBreak(app);
    const isSaved = await tolka.saveDocument(async (tx, save) => {
      await save.demand(action[step.log](tx, code, isBarcode, times.start, times.expectedEnd));
      await logSpeedMeter(tx, speedMeter, (...reading) =>
        save.demand(action[step.logSpeedMeter](...reading)),
      );
      await this.approvals.save(tx);
      step.mark(app, tx, times);
      return true;
    });
    if (!isSaved) return;
    if (this.running) return this.close();
    this.approvals = new Approvals(app);
    this.BreakInOtPassword = '';
    this.running = times;
    this.time = this.now();
  }
}

// The break as the device remembers it --------------------------------------------------------------------------------

/** A break is kept as two moments, so that it goes on whatever becomes of the app, and over midnight. */
export interface Break {
  start: Date;
  expectedEnd: Date;
}

/** How long a break may last, in minutes. */
export const TotalAllowedBreakTime = ({ tolka }: App): number =>
  60 * tolka.getSetting('LunchBreakPeriodInHrs', 0);

export function newBreak(app: App): Break {
  const start = app.core.getDate();
  return { start, expectedEnd: new Date(start.getTime() + TotalAllowedBreakTime(app) * 60_000) };
}

function runningBreak({ core, menu }: App): Break | undefined {
  const start = core.getDateSetting('BreakStartTime');
  const expectedEnd = core.getDateSetting('BreakExpectedEnd');
  return menu.isOnBreak && start && expectedEnd ? { start, expectedEnd } : undefined;
}

/** Whether a break may start: one a day, in the hours that the company allows. */
function mayStartBreak({ core, tolka }: App): boolean {
  const now = core.getDate();
  const isOwn = core.getSetting('BreakHHUserID') === core.getSetting('HHUserID');
  const lastDay = core.getSetting('BreakStartTime', '').slice(0, 8);
  if (isOwn && lastDay === toDateTolkaString(now)) return false;
  const timeOf = (setting: string): Date | undefined => {
    const second = tolka.getSetting<number>(setting);
    return second === undefined ? undefined : new Date(2000, 0, 1, 0, 0, second);
  };
  return TimeBetween(now, timeOf('AllowedBreakStartTime'), timeOf('AllowedBreakEndTime'));
}

function markStart({ core }: App, tx: Transaction, { start, expectedEnd }: Break): void {
  tx.setSetting('BreakHHUserID', core.getIntSetting('HHUserID', 0));
  tx.setSetting('BreakStartTime', start);
  tx.setSetting('BreakExpectedEnd', expectedEnd);
  tx.setSetting('BreakStarted', 1);
  tx.setSetting('BreakEnded', 0);
}

function markEnd(_app: App, tx: Transaction): void {
  tx.setSetting('BreakEnded', 1);
}

/**
 * Asks the odometer reading where the company wants it, and answers what is to be logged. Nothing when the user turned away.
 */
async function askSpeedMeter(app: App): Promise<SpeedMeterEntry | undefined> {
  const entry = newSpeedMeterEntry(app);
  if (!entry.ShowSpeedMeter) return entry;
  const answer = await app.core.showNewMessageBox({
    tplMessage: 'StartBreakAdometer',
    LabelData: entry,
    refusal: (data) => checkSpeedMeter(app, data),
  });
  return answer?.key === 'ok' ? answer.data : undefined;
}
