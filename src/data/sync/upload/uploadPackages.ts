/**
 * Packages on their way to the company: the work that waits, where the company takes it as a whole, and a copy of all that
 * was made on the device, where it wants one.
 */
import type { App } from '../../../app.ts';
import { BACKUP_PACKAGE, UPLOAD_PACKAGE } from '../../device/files.ts';
import { type Done, done, endedBy, failed, percentOf, type Reply, showStep } from '../../outcomes.ts';
import {
  type Fields,
  isPage,
  outcomeOf,
  parseReply,
  postRequest,
  SYNC_FIELDS,
  serviceAddress,
  serviceFields,
} from '../companyService.ts';
import { failedBy } from '../failures.ts';
import { type JobEnd, waitForJob } from '../jobs.ts';
import type { BatchContent } from './deviceRows.ts';

/** Sends these rows; answers by which procedures the company will take them over. It hears with them whose they are, and which belong together. */
export const sendPackage = (
  app: App,
  content: BatchContent,
  { parcels, ...maker }: { ownerId: number | null; deviceId: string | null; parcels: string },
): Promise<JobEnd<{ UploadedTables?: string[] }>> =>
  showStep(app, 'Uploading', async () => {
    const { data, device } = app;
    const syncGuid = crypto.randomUUID();
    try {
      await data.exportPackage(UPLOAD_PACKAGE, content);
    } catch (error) {
      return failedBy(app, 'syncUploadLocal', error);
    }
    const sent = await sendFile(app, UPLOAD_PACKAGE, { ...maker, syncGuid }, 'syncUpload');
    await device.deleteFile({ fileName: UPLOAD_PACKAGE });
    if (!sent.ok) return sent;
    const fields = { ...maker, parcels, syncGuid };
    return waitForJob(app, { operation: 'SyncUpload', fields, every: 5_000, mask: 'syncUploadPrepare' });
  });

/** Sends the company a copy of everything that was made here. */
export function backup(app: App): Promise<Done> {
  const { device, platform, sync } = app;
  // Without files there is nothing that a copy could be made of.
  if (!platform.storage.hasFiles) return Promise.resolve(done);
  return showStep(app, 'Backup', async () => {
    const connected = await sync.connect({ silent: true });
    if (!connected.ok) return endedBy(connected);
    const packed = await device.extractBackup();
    if (!packed.ok) return failedBy(app, 'syncBackupLocal', packed.message);
    const syncGuid = crypto.randomUUID();
    const sent = await sendFile(app, BACKUP_PACKAGE, { syncGuid }, 'syncBackup');
    await device.deleteFile({ fileName: BACKUP_PACKAGE });
    if (!sent.ok) return sent;
    const outcome = outcomeOf(await postRequest(app, 'SyncBackup', { syncGuid }, { standard: SYNC_FIELDS }));
    return outcome.ok ? done : endedBy(outcome);
  });
}

async function sendFile(
  app: App,
  fileName: string,
  fields: Fields,
  mask: string,
): Promise<{ ok: true } | { ok: false; message: string }> {
  const { core, device, sync } = app;
  const sent = await device.uploadFile({
    fileUrl: serviceAddress(sync.url, 'SetSyncStream'),
    fileName,
    params: Object.fromEntries(serviceFields(app, fields, SYNC_FIELDS)),
    onProgress: ({ loaded, total }) => core.setMask(mask, [percentOf(loaded, total)]),
  });
  if (!sent.ok) return failedBy(app, 'SetSyncStream', sent.message, 'InvalidConnection');
  if (isPage(sent.text)) return failed('InvalidServerReply');
  const reply = parseReply<Reply>(sent.text);
  return reply?.success === false ? failed(reply.messageCode || 'SyncExeption') : { ok: true };
}
