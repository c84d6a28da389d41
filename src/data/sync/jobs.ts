/**
 * Long jobs of the company service: it is asked for the same one again and again until that is done. One that the service
 * has ended, or that cannot be asked for, is noted for the company's engineers.
 */
import type { App } from '../../app.ts';
import { type Done, endedBy, failed, type Reply } from '../outcomes.ts';
import { type Fields, outcomeOf, postRequest, SYNC_FIELDS } from './companyService.ts';

export interface Job {
  operation: 'SyncDownload' | 'SyncUpload' | 'SyncUploadFinish';
  fields: Fields;
  /** How long to wait before asking again, in milliseconds. */
  every: number;
  /** What the user sees meanwhile, with the percentage that is done. */
  mask: string;
}

interface JobReply extends Reply {
  Status: string;
  StatusProgress?: number;
}

export type JobEnd<Result> = { ok: true; reply: JobReply & Result } | (Done & { ok: false });

export async function waitForJob<Result extends object = object>(
  app: App,
  { operation, fields, every, mask }: Job,
): Promise<JobEnd<Result>> {
  const { core, sync } = app;
  for (;;) {
    const answer = await postRequest(app, operation, fields, { standard: SYNC_FIELDS });
    const outcome = outcomeOf<JobReply & Result>(answer);
    if (!outcome.ok) {
      const { reason, message } = outcome;
      noteFailure(app, operation, reason === 'refused' ? JSON.stringify(outcome.reply) : 'InvalidConnection');
      if (reason === 'refused') return endedBy(outcome);
      return failed(answer.ok ? message : 'InvalidConnection');
    }
    const { Status, StatusProgress = 0 } = outcome.reply;
    if (Status === 'Finished') return { ok: true, reply: outcome.reply };
    if (Status !== 'None') {
      noteFailure(app, operation, JSON.stringify(outcome.reply));
      return failed(Status === 'Aborted' ? 'syncAborted' : 'SyncExeption');
    }
    core.setMask(mask, [Number(StatusProgress)]);
    await new Promise((resolve) => setTimeout(resolve, every));
    if (sync.isStopped) return { ok: false };
  }
}

/** Functions are noted by their old names, such as "syncDownloadServer". */
const noteFailure = ({ sync }: App, operation: string, HHExceptionTrack: string): void =>
  sync.insertSyncException({
    HHExceptionFunction: `${operation[0]!.toLowerCase()}${operation.slice(1)}Server`,
    HHExceptionMessage: `/TolkaService.svc/${operation}`,
    HHExceptionTrack,
  });
