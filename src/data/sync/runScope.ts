/**
 * One synchronisation, whoever asks for it: the user on its screen, the company's schedule, an event of the working day or
 * the end of the day. The scope says what is done, and the options what differs from that.
 *
 * Work goes out first and the company's data come last: so a download never lacks what was just done.
 */
import type { App } from '../../app.ts';
import type { WorkStep } from '../../core/messages/Messages.ts';
import { type Done, endedBy } from '../outcomes.ts';
import { Scope } from '../tables/sync.ts';
import type { DownloadOptions } from './download.ts';
import { uploadByProcedures } from './upload/procedures.ts';
import { releaseRefused } from './upload/refusedDocuments.ts';
import { type UploadEnd, uploadBatches } from './upload/uploadBatches.ts';
import { backup } from './upload/uploadPackages.ts';
import type { PictureUpload } from './uploadPictures.ts';

export interface RunOptions extends DownloadOptions, PictureUpload {
  /** The day is closed with it. */
  isEODSynch?: boolean;
}

interface Run extends RunOptions {
  isDownload: boolean;
}

const SCOPES: Record<Scope, Run> = {
  [Scope.Sync]: { isDownload: true },
  [Scope.Upload]: { isDownload: false },
  [Scope.SyncWithMedia]: { isDownload: true, IncludeMedia: 1, uploadImage: 1 },
  [Scope.UploadWithPictures]: { isDownload: false, uploadImage: 1 },
};

interface Step extends WorkStep {
  isWanted(run: Run): boolean;
  work(app: App, run: Run): Promise<Done | UploadEnd>;
}

const STEPS: readonly Step[] = [
  { name: 'stepWork', icon: 'up', isWanted: () => true, work: sendWork },
  {
    name: 'stepPictures',
    icon: 'camera',
    isWanted: ({ imageId, uploadImage }) => imageId !== undefined || uploadImage === 1,
    work: ({ sync }, run) => sync.syncUploadImage(run),
  },
  {
    name: 'stepData',
    icon: 'down',
    isWanted: ({ isDownload }) => isDownload,
    work: ({ sync }, run) => sync.download(run),
  },
];

export async function runScope(app: App, scope: Scope, options: RunOptions = {}): Promise<UploadEnd> {
  const { core, platform, sync } = app;
  const run = { ...SCOPES[scope], ...options };
  const steps = STEPS.filter(({ isWanted }) => isWanted(run));
  const abort = () => {
    sync.isSync = false;
  };
  sync.isSync = true;
  sync.isSyncStarted = true;
  const letSleep = await platform.device.keepAwake?.();
  let isSent = false;
  try {
    return await core.busy(
      'synchronization',
      async (mask) => {
        let refused = 0;
        for (const [index, { work }] of steps.entries()) {
          if (sync.isStopped) return { ok: false };
          mask.stepAtHand = index;
          const ended = await work(app, run);
          if (!ended.ok) return ended;
          if ('refused' in ended) {
            isSent = true;
            refused += ended.refused;
          }
        }
        noteSuccess(app, run);
        return { ok: true, refused };
      },
      { abort, steps },
    );
  } finally {
    sync.isSync = false;
    sync.isSyncStarted = false;
    letSleep?.();
    core.onPanelChange('synchronization', {});
    if (isSent) for (const follow of sync.afterUploads) core.run(follow);
  }
}

async function sendWork(app: App, run: Run): Promise<UploadEnd> {
  const { core, sync } = app;
  const sent = await upload(app, run);
  if (sent.ok) core.setSetting('lastUpload', core.getDate());
  // What has to stay on the device gets its second copy.
  else await sync.getUploadData();
  return sent;
}

async function upload(app: App, { isDownload }: Run): Promise<UploadEnd> {
  const { core, data, sync, tolka } = app;
  if (isDownload) {
    const connected = await sync.connect();
    if (!connected.ok) return endedBy(connected);
    // The company may have mended meanwhile why it did not want them.
    await data.transaction(releaseRefused);
  }
  // Without its copy the company still needs the work, and this device the setting that ends such copies.
  if (tolka.getSetting('ApplyBackupBeforeUpload', 1) === 2 && core.deviceType !== 'Desktop')
    await backup(app);
  const isInBatches = tolka.getSetting('MobileSynchMechanism', 2) === 2;
  return isInBatches ? uploadBatches(app) : uploadByProcedures(app);
}

function noteSuccess({ core }: App, { isDownload, isEODSynch }: Run): void {
  if (isEODSynch) core.setSetting('LastEODSync', core.getDate());
  // A part that was left to be fetched has come with the whole.
  if (isDownload) core.setSetting('IsStockTransfareSyncFinished', null);
}
