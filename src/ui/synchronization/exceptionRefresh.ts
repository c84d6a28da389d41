/** What the company has noticed is taken anew in the middle of the day. What was done about it goes out before. */
import type { App } from '../../app.ts';
import type { Done } from '../../data/outcomes.ts';
import { sql } from '../../data/sql.ts';

const EXCEPTIONS = { SynchBatchID: 2, IncludeMedia: 0, uploadImage: 1 };

/** When that was done last. A whole download brings them as well. */
export const EXCEPTIONS_TAKEN = 'exceptionLastUpdate';

export async function refreshExceptions(app: App): Promise<Done> {
  const { action, core, data, sync } = app;
  const taken = await sync.startPartialDownload(EXCEPTIONS);
  if (taken.ok)
    await data.transaction(async (tx) => {
      await action.onFinishSync(tx, 'DownloadExceptions', 0, 'PartialDownload');
      tx.setSetting(EXCEPTIONS_TAKEN, core.getDate());
    });
  return taken;
}

const UNSENT = sql<{ ExceptionResultID: number }>`
  SELECT ExceptionResultID FROM bfruExceptionTrackingResultReason WHERE _IsUploaded IS NOT 1 LIMIT 1`;

const isVisitingNewCustomer = ({ core }: App): boolean =>
  core.getIntSetting('VisitCustomerID', 0) !== 0 && core.getIntSetting('VisitCustomerIsCompleted', 0) === 0;

/**
 * Brings the company what was settled just now. Nobody has asked for that: where it cannot be, it goes out with the next synchronisation, as all
 * other work does.
 */
export async function sendSettled(app: App): Promise<void> {
  if (!app.device.isOnline || isVisitingNewCustomer(app)) return;
  if (await app.data.transaction((tx) => tx.getRecord(UNSENT))) await refreshExceptions(app);
}

/** The user asks for it. Not while he visits a customer whom the company has not confirmed yet. Answers whether they are new now. */
export async function askExceptions(app: App): Promise<boolean> {
  if (isVisitingNewCustomer(app)) {
    await app.core.showMessage('OperationNotAllowedForNewCustomers');
    return false;
  }
  const taken = await refreshExceptions(app);
  if (!taken.ok) await app.sync.explain(taken);
  return taken.ok;
}
