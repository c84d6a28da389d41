/** Failures of the synchronisation and defects of the app are rows like any others: the next upload brings them home. */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { messageOf } from '../attempt.ts';
import type { ExceptionLog } from '../tables/sync.ts';
import { failed } from './outcomes.ts';
import { lastLogSerial } from './queries.ts';

export type SyncException = Pick<
  ExceptionLog,
  'HHExceptionFunction' | 'HHExceptionMessage' | 'HHExceptionTrack'
>;

/** Nobody waits for it, and its own failure is nobody's concern: it may be called from wherever something goes wrong. */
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
 * Tells the user what it means for him, and the company's engineers what it was. An error that brings a message of its
 * own, such as "storageFull", goes before the given one.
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
