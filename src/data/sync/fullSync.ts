/** Sends what was made on the device, and then takes the company's data anew. */
import type { App } from '../../app.ts';
import type { DownloadOptions } from './download.ts';
import { type Done, endedBy } from './outcomes.ts';
import type { UploadOptions } from './upload/upload.ts';

export type FullSyncOptions = DownloadOptions & Pick<UploadOptions, 'syncUploadGuid'>;

export async function fullSync({ sync }: App, options: FullSyncOptions): Promise<Done> {
  const connected = await sync.connect();
  if (!connected.ok) return endedBy(connected);
  // The company may have mended meanwhile why it did not want them.
  const uploaded = await sync.retryRefused(options);
  return uploaded.ok || uploaded.message === 'missingSyncData' ? sync.download(options) : uploaded;
}
