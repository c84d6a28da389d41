/**
 * How a synchronisation that failed is told: to the user in one message, and to the company's engineers as a row that the
 * next upload brings them.
 */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { type Done, failed, messageOf } from '../outcomes.ts';
import type { ExceptionLog } from '../tables/sync.ts';
import { lastLogSerial } from './queries.ts';

export type SyncException = Pick<
  ExceptionLog,
  'HHExceptionFunction' | 'HHExceptionMessage' | 'HHExceptionTrack'
>;

/**
 * Notes a failure of the synchronisation or a defect of the app. Nobody waits for it, and its own failure is nobody's concern:
 * it may be called from wherever something goes wrong.
 */
export function insertSyncException({ core, data }: App, exception: SyncException): void {
  const HHExceptionDate = toTolkaString(core.getDate());
  data
    .transaction(async (tx) => {
      const HHExceptionExtraInfo = String(await lastLogSerial(tx));
      await tx.insertData({ bfruhhExceptionLog: [{ ...exception, HHExceptionExtraInfo, HHExceptionDate }] });
    })
    .catch(() => {});
}

/**
 * Turns an exception into a failure. Its message tells the user what it means for him, and the company's engineers read what it
 * was. An error that brings a message of its own, such as "storageFull", goes before the given one.
 */
export function failedBy(
  app: App,
  step: string,
  error: unknown,
  message = 'UnexpectedError',
): { ok: false; message: string } {
  const track = messageOf(error);
  insertSyncException(app, {
    HHExceptionFunction: step,
    HHExceptionMessage: message,
    HHExceptionTrack: track,
  });
  return failed(app.core.locale.findText(track) ? track : message);
}

const NO_CONNECTION = 'The connection is not available';
/** Failures that the user is told by their names, and what engineers read of them. */
const FAILURES: Readonly<Record<string, string>> = {
  InvalidConnection: NO_CONNECTION,
  missingSyncData: 'Missing Sync Data',
  OwnerNotAssigned: 'Owner Not Assigned',
};

export interface Explanation {
  /** The name under which engineers find it. Without one, nothing is noted. */
  name?: string;
  /** The message for all other failures. What it was stands below it. */
  otherwise?: string;
}

/** Tells the user how a synchronisation has failed. Says nothing to who has stopped it himself. */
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
