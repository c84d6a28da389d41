/**
 * How a synchronisation that failed is told: to the user in one message, and to the company's engineers as a row that the
 * next upload brings them.
 */
import type { App } from '../../app.ts';
import type { Done } from './outcomes.ts';

const NO_CONNECTION = 'The connection is not available';
/** Failures that the user is told by their names, and what engineers read of them. */
const FAILURES: Readonly<Record<string, string>> = {
  InvalidConnection: NO_CONNECTION,
  missingSyncData: 'Missing Sync Data',
  OwnerNotAssigned: 'Owner Not Assigned',
};

export interface Explanation {
  /** Under this name engineers find it. Without one, nothing is noted. */
  name?: string;
  /** The message for all other failures. What it was stands below it. */
  otherwise?: string;
}

/** Says nothing to who has stopped it himself. */
export async function explain(
  { core, device, sync }: App,
  { message, params }: Done & { ok: false },
  { name, otherwise = 'SyncExeption' }: Explanation = {},
): Promise<void> {
  if (!message) return;
  if (name)
    sync.insertSyncException({
      HHExceptionFunction: name,
      HHExceptionMessage: name,
      HHExceptionTrack: FAILURES[message] ?? NO_CONNECTION,
    });
  if (message === 'OwnerNotAssigned') return core.showMessage(message, params ?? [device.getDeviceId()]);
  if (message in FAILURES) return core.showMessage(message, params);
  // Some failures say no more than that it did not work.
  const isReason = message !== otherwise && message !== 'SyncExeption';
  await core.showMessage(otherwise, [], isReason ? { because: message } : {});
}
