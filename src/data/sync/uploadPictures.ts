/** Pictures that were taken on the device, on their way to the company: one by one, since each may be large. */
import type { App } from '../../app.ts';
import { type Done, done, endedBy, failed, percentOf, type Reply, showStep } from '../outcomes.ts';
import { isPage, parseReply, SYNC_FIELDS, serviceAddress, serviceFields } from './companyService.ts';

export interface PictureUpload {
  /** 1 sends all that wait. */
  uploadImage?: number;
  /** Sends this one alone, and answers whether the company has it. */
  imageId?: string;
}

/**
 * Sends pictures. Of many, one that is gone or that the company does not take holds up neither the others nor the download. It is
 * noted for the company's engineers.
 */
export const syncUploadImage = (app: App, options: PictureUpload): Promise<Done> =>
  showStep(app, 'syncUploadImage', () => sendAll(app, options), [0]);

async function sendAll(app: App, { imageId, uploadImage }: PictureUpload): Promise<Done> {
  const { core, device, sync } = app;
  const ids = imageId ? [imageId] : uploadImage === 1 ? await core.images.readyToSend() : [];
  if (ids.length > 0) {
    const connected = await sync.connect({ silent: true });
    if (!connected.ok) return endedBy(connected);
  }
  const listed = await device.getFiles('images');
  const present = new Set(listed.ok ? listed.names : ids);
  for (const [index, id] of ids.entries()) {
    if (sync.isStopped) return { ok: false };
    const showShare = (share: number) =>
      core.setMask('syncUploadImage', [percentOf(index + share, ids.length)]);
    showShare(0);
    const fault = present.has(id) ? await send(app, id, showShare) : 'The file is gone';
    if (fault === UNREACHABLE) return failed('InvalidConnection');
    if (fault) note(app, id, fault);
    if (!present.has(id)) core.images.forget(id);
    if (fault && imageId) return failed('uploadNotTaken');
  }
  await core.images.deleteImages();
  return done;
}

const UNREACHABLE = 'unreachable';

/** Sends one picture. Answers why the company does not have it; nothing when all is well. */
async function send(app: App, id: string, onProgress: (share: number) => void): Promise<string | undefined> {
  const { core, device, sync } = app;
  const fields = { pictureId: id, pictureType: core.images.getImageType(id) };
  const sent = await device.uploadFile({
    fileUrl: serviceAddress(sync.url, 'SyncUploadPicture'),
    fileName: `images/${id}`,
    params: Object.fromEntries(serviceFields(app, fields, SYNC_FIELDS)),
    onProgress: ({ loaded, total }) => onProgress(total ? loaded / total : 0),
  });
  if (!sent.ok) return sent.isRefused ? sent.message : UNREACHABLE;
  if (isPage(sent.text)) return UNREACHABLE;
  const reply = parseReply<Reply>(sent.text);
  if (reply?.success === false) return reply.messageCode || 'Refused';
  core.images.noteUploaded(id);
  return undefined;
}

const note = ({ sync }: App, id: string, fault: string): void =>
  sync.insertSyncException({
    HHExceptionFunction: 'syncUploadImage',
    HHExceptionMessage: '/TolkaService.svc/SyncUploadPicture',
    HHExceptionTrack: `${id}: ${fault}`,
  });
