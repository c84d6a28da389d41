/**
 * The company's schedule is looked at every minute, and whenever the salesman is at home again: in the middle of his work it
 * would only be in his way. What failed stays due, and he decides with the rules of its violation what becomes of it.
 */
import './texts.ts';
import type { App } from '../../app.ts';
import type { NewMessageBoxController } from '../../core/messages/core-newmessagebox.ts';
import type { NoticeOptions } from '../../core/messages/Messages.ts';
import { question, templates } from '../../core/messages/question.ts';
import type { Done } from '../../data/outcomes.ts';
import { isFree } from '../../data/sync/schedule.ts';
import { Scope, type SynchSchedule } from '../../data/tables/sync.ts';
import { Approvals } from '../access-card/Approvals.ts';
import { finishStockRefresh } from './stockRefresh.ts';

const EVERY_MS = 60_000;

/** Begins at the start of the app. A device that slept looks at the schedule as soon as it is awake. */
export function watchSchedule(app: App): void {
  setInterval(() => app.core.run(() => checkScheduledSync(app)), EVERY_MS);
}

export async function checkScheduledSync(app: App): Promise<void> {
  const { sync } = app;
  if (!isFree(app)) return;
  await finishStockRefresh(app);
  const due = await sync.dueRun();
  // Something else may have begun in the meantime.
  if (!due || !isFree(app)) return;
  sync.isScheduledStarted = true;
  try {
    while (await runDue(app, due.entry));
  } finally {
    sync.isScheduledStarted = false;
  }
}

/** Answers whether it is to be tried again. */
async function runDue(app: App, { SynchScopeID, SyncViolationModeID }: SynchSchedule): Promise<boolean> {
  const { action, core, data, sync } = app;
  const began = core.getDate();
  const isUpload = SynchScopeID === Scope.Upload || SynchScopeID === Scope.UploadWithPictures;
  await data.transaction((tx) => action.onFinishSync(tx, isUpload ? 'fullUpload' : 'fullSync', 1));
  const ended = await sync.runScope(SynchScopeID);
  if (ended.ok) {
    core.setSetting('lastScheduleDate', began);
    await tellEnd(app, ended.refused, SynchScopeID);
    return false;
  }
  return checkSynchViolation(app, SyncViolationModeID ?? 0, ended);
}

// What becomes of one that failed -------------------------------------------------------------------------------------

/** The values of `SyncViolationModeID` that do not let the salesman skip it as he likes. */
const WITH_APPROVAL = 1;
const NEVER = 2;

interface Violation {
  /** Why it failed. */
  reason: string;
  /** 2: it cannot be skipped. */
  ACToViolate: number;
}

templates({
  InvalidConnectionRetryMessage: (box: NewMessageBoxController<Violation>) => {
    const { ACToViolate, reason } = box.LabelData;
    return question(box, ACToViolate === NEVER ? ['button2'] : ['button1', 'button2'], [reason]);
  },
});

/** Answers whether it is to be tried again. Once it has been skipped, the next one counts. */
async function checkSynchViolation(app: App, mode: number, failure: Done & { ok: false }): Promise<boolean> {
  const { core, data } = app;
  const LabelData = {
    reason:
      core.locale.getReason(failure.message ?? 'ManualInterruption', failure.params) ??
      core.getText('SyncExeption.more'),
    ACToViolate: mode,
  };
  for (;;) {
    const answer = await core.showNewMessageBox({ tplMessage: 'InvalidConnectionRetryMessage', LabelData });
    // Taken away by something else: it stays due.
    if (!answer) return false;
    if (answer.key === 'button2') return true;
    // The back key decides nothing.
    if (answer.key !== 'button1') continue;
    const approvals = new Approvals(app);
    const details = { messageCode: 'MustDoACToViolate' };
    if (mode === WITH_APPROVAL && !(await approvals.ask('SYNCVIOLATION', details))) continue;
    await data.transaction(async (tx) => {
      await approvals.save(tx);
      tx.setSetting('lastScheduleDate', core.getDate());
    });
    return false;
  }
}

// The end of a synchronisation -----------------------------------------------------------------------------------------

/** Tells that it went well, and with `because` what that means. What the company has refused leads to the list of it, with its reasons. */
export async function tellEnd(
  { core }: App,
  refused: number,
  scope: Scope,
  options: NoticeOptions = {},
): Promise<void> {
  if (refused > 0) {
    if (await core.showConfirmMessage('companyRefused', [refused]))
      await core.addPanel('core-refuseddocuments');
    return;
  }
  const isUpload = scope === Scope.Upload || scope === Scope.UploadWithPictures;
  const whole = core.deviceType === 'Desktop' ? 'syncsuccessfully' : 'finishSync';
  await core.showMessage(isUpload ? 'finishUpload' : whole, [], options);
}
