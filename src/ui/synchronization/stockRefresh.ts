/**
 * Some work moves the van's stock at the company, such as an exchange of goods that a colleague accepts. Then the device takes its stock anew. A
 * mark says that it still has to, until that or a whole download has succeeded.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { Done } from '../../data/outcomes.ts';
import { STOCK_IS_OLD } from '../../data/sync/partialDownload.ts';

const STOCK = { SynchBatchID: 4, IncludeMedia: 0, uploadImage: 0 };

/** Said before the company is asked to move it: its answer may be lost. Or together with what is saved because of it. */
export const expectStock = ({ core }: App, to: Pick<Transaction, 'setSetting'> = core): void =>
  to.setSetting(STOCK_IS_OLD, JSON.stringify(STOCK));

const running = new WeakMap<App, Promise<Done>>();

/** Whoever asks for it while it is under way gets the same. */
export function refreshStock(app: App): Promise<Done> {
  const refresh = running.get(app) ?? takeAnew(app).finally(() => running.delete(app));
  running.set(app, refresh);
  return refresh;
}

async function takeAnew(app: App): Promise<Done> {
  const { action, data, sync } = app;
  expectStock(app);
  const fetched = await sync.startPartialDownload(STOCK);
  if (fetched.ok)
    await data.transaction(async (tx) => {
      await action.onFinishSync(tx, 'DownloadExceptions', 0, 'PartialDownload');
      tx.setSetting(STOCK_IS_OLD, null);
    });
  return fetched;
}

export const isStockOld = ({ core }: App): boolean => core.getSetting(STOCK_IS_OLD) !== undefined;

const tried = new WeakSet<App>();

/** The app was closed before it had succeeded: once in its next life it tries by itself. */
export async function finishStockRefresh(app: App): Promise<void> {
  if (!isStockOld(app) || tried.has(app)) return;
  tried.add(app);
  await refreshStock(app);
}
