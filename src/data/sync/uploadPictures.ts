/** Pictures that were taken on the device, on their way to the company: one by one, since each may be large. */
import type { App } from '../../app.ts';
import { endedBy, failed, percentOf, type Reply, showStep } from '../outcomes.ts';
import { isPage, parseReply, SYNC_FIELDS, serviceAddress, serviceFields } from './companyService.ts';
import type { UploadEnd } from './upload/uploadBatches.ts';

export interface PictureUpload {
  /** 1 sends all that wait. */
  uploadImage?: number;
  /** Sends this one alone, and answers whether the company has it. */
  imageId?: string;
}

/**
 * Sends pictures. Of many, one that is gone or that the company does not take holds up neither the others nor the download. It is
 * noted for the company's engineers, and its user finds it among what was refused.
 */
export const syncUploadImage = (app: App, options: PictureUpload): Promise<UploadEnd> =>
  showStep(app, 'syncUploadImage', () => sendAll(app, options), [0]);

async function sendAll(app: App, { imageId, uploadImage }: PictureUpload): Promise<UploadEnd> {
  const { core, device, sync } = app;
  const ids = imageId ? [imageId] : uploadImage === 1 ? await core.images.readyToSend() : [];
  if (ids.length > 0) {
    const connected = await sync.connect({ silent: true });
    if (!connected.ok) return endedBy(connected);
  }
  const listed = await device.getFiles('images');
  const present = new Set(listed.ok ? listed.names : ids);
  let refused = 0;
  for (const [index, id] of ids.entries()) {
    if (sync.isStopped) return { ok: false };
    const showShare = (share: number) =>
      core.setMask('syncUploadImage', [percentOf(index + share, ids.length)]);
    showShare(0);
    const fault = present.has(id) ? await send(app, id, showShare) : { track: 'The file is gone' };
    if (!fault) continue;
    // Servers cut off what is too large for them. Only where the company does not answer either, the connection is lost.
    if (fault.isCutOff && !(await sync.connect({ silent: true })).ok) return failed('InvalidConnection');
    note(app, id, fault.track);
    if (!present.has(id)) core.images.forget(id);
    else if (core.images.noteRefused(id, fault.reason ?? '')) refused++;
    if (imageId) return failed('uploadNotTaken');
  }
  await core.images.deleteImages();
  return { ok: true, refused };
}

/** Why the company does not have a picture. */
interface Fault {
  /** What engineers read of it. */
  track: string;
  /** The company's own reason, as the key of a message. */
  reason?: string;
  /** Nobody has answered. */
  isCutOff?: true;
}

/** Sends one picture. Answers nothing when all is well. */
async function send(app: App, id: string, onProgress: (share: number) => void): Promise<Fault | undefined> {
  const { core, device, sync } = app;
  const fields = { pictureId: id, pictureType: core.images.getImageType(id) };
  const sent = await device.uploadFile({
    fileUrl: serviceAddress(sync.url, 'SyncUploadPicture'),
    fileName: `images/${id}`,
    params: Object.fromEntries(serviceFields(app, fields, SYNC_FIELDS)),
    onProgress: ({ loaded, total }) => onProgress(total ? loaded / total : 0),
  });
  if (!sent.ok) return { track: sent.message, ...(!sent.isRefused && { isCutOff: true }) };
  if (isPage(sent.text)) return { track: 'Answered by a page', isCutOff: true };
  const reply = parseReply<Reply>(sent.text);
  if (reply?.success === false) {
    const reason = reply.messageCode || '';
    return { track: reason || 'Refused', reason };
  }
  core.images.noteUploaded(id);
  return undefined;
}

const note = ({ sync }: App, id: string, fault: string): void =>
  sync.insertSyncException({
    HHExceptionFunction: 'syncUploadImage',
    HHExceptionMessage: '/TolkaService.svc/SyncUploadPicture',
    HHExceptionTrack: `${id}: ${fault}`,
  });
