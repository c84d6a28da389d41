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

/** The user asks for it. Not while he visits a customer whom the company has not confirmed yet. */
export async function askExceptions(app: App): Promise<boolean> {
  const { core, sync } = app;
  const isNewCustomer =
    core.getIntSetting('VisitCustomerID', 0) !== 0 && core.getIntSetting('VisitCustomerIsCompleted', 0) === 0;
  if (isNewCustomer) {
    await core.showMessage('OperationNotAllowedForNewCustomers');
    return false;
  }
  const taken = await refreshExceptions(app);
  if (!taken.ok) await sync.explain(taken);
  return taken.ok;
}
