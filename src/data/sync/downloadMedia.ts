/**
 * Pictures and files that master data names, each at `media/<MediaID>`. What the device has is noted file by file, so an
 * interrupted refresh goes on where it stopped.
 */
import type { App } from '../../app.ts';
import { type Done, done, percentOf, showStep } from '../outcomes.ts';
import type { Media } from '../tables/media.ts';
import { serviceAddress } from './companyService.ts';
import { failedBy } from './failures.ts';
import { allMedia } from './queries.ts';

interface Registry {
  /** What the device has. */
  data?: Media[];
  /** The ids of those that could not be had, the latest last. */
  failed?: string[];
}

/** An id becomes a file name, so it may not lead out of its folder. */
const isFileName = (id: string): boolean => /^[^/\\:\0]+$/.test(id) && id !== '.' && id !== '..';

export const downloadMedia = (app: App): Promise<Done> =>
  showStep(app, 'downloadMedia', () => refreshMedia(app), [0]);

async function refreshMedia(app: App): Promise<Done> {
  const { core, data, device } = app;
  let wanted: Media[];
  try {
    wanted = (await data.transaction(allMedia)).filter(({ MediaID }) => isFileName(String(MediaID)));
  } catch (error) {
    return failedBy(app, 'downloadMedia', error);
  }
  const { data: entries = [], failed = [] } = core.getObjectSetting<Registry>('Media', {});
  const present = new Map(entries.map((entry) => [String(entry.MediaID), entry]));
  const note = (later = failed) => {
    const registry = (): Registry => ({ data: [...present.values()], failed: later });
    core.settings.setLater('Media', () => JSON.stringify(registry()));
  };

  // What is no longer needed goes first and makes room.
  const ids = new Set(wanted.map(({ MediaID }) => String(MediaID)));
  for (const id of present.keys()) {
    if (ids.has(id)) continue;
    const deleted = await device.deleteFile({ fileName: `media/${id}` });
    if (!deleted.ok) return failedBy(app, 'downloadMedia', deleted.message, 'downloadMediaFailed');
    present.delete(id);
    note();
  }

  // The first failure ends it. What has failed before comes last, or a file that the company lacks would keep back all others.
  const missing = wanted
    .filter(({ MediaID, LastUpdateDate }) => present.get(String(MediaID))?.LastUpdateDate !== LastUpdateDate)
    .sort((a, b) => failed.indexOf(String(a.MediaID)) - failed.indexOf(String(b.MediaID)));
  for (const [index, media] of missing.entries()) {
    core.setMask('downloadMedia', [percentOf(index, missing.length)]);
    const fetched = await fetchFile(app, media);
    const id = String(media.MediaID);
    if (!fetched.ok) {
      note([...failed.filter((other) => other !== id), id]);
      return failedBy(app, 'downloadMedia', fetched.message, 'downloadMediaFailed');
    }
    present.set(id, media);
    note();
  }
  return done;
}

const fetchFile = ({ core, device, sync }: App, { MediaID, MediaTypeID, Key1ID, Key2ID, Key3ID }: Media) =>
  device.downloadFile({
    fileUrl: serviceAddress(sync.url, 'GetMedia'),
    fileName: `media/${MediaID}`,
    params: {
      dbVersion: core.getSetting('dbVersion', 'Tolka'),
      companyId: core.getIntSetting('companyId', 0),
      typeId: MediaTypeID,
      key1: Key1ID,
      key2: Key2ID,
      key3: Key3ID,
    },
  });
