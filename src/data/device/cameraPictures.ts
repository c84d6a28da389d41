/** Pictures and files that users add: taken or chosen, kept on the device and noted for the company. */
import type { App } from '../../app.ts';
import { base64Of } from '../../base/encodings.ts';
import type { PictureSize } from '../../platform/device/DeviceInfo.ts';
import { type Attempt, attempt, messageOf } from '../outcomes.ts';

interface Source {
  /** 1 chooses a file of any kind in place of taking a picture. */
  _IsAttachment?: 0 | 1 | undefined;
}

export interface PictureOptions extends Source {
  /** The kind under which the company gets the picture. */
  imageType: number;
  /** Takes several in a row: each but the last is handed over while the camera stays open. */
  each?: ((picture: TakenPicture) => unknown) | undefined;
}

type Failure = { ok: false; message: string };
/** `fileName` is the user's own name of a file that is no photo, such as a scanned document. */
type KeptPicture = { ok: true; pictureId: string; fileName?: string };
export type TakenPicture = KeptPicture | Failure;
/** `data` is the picture as Base64. */
export type RawPicture = { ok: true; pictureId: string; data: string } | Failure;

export interface Resizing extends PictureSize {
  uri: string;
  /** May be the same file. */
  targetURI: string;
}

const QUALITY = 50;
/** The largest side of a thumbnail, in pixels. */
const THUMBNAIL = 100;

const isPhoto = ({ type }: Blob): boolean => /^image\/(png|jpe?g)$/.test(type);

/** Takes a picture and keeps it. Whoever gets its id finds it in the registry: a file that is not there would be cleaned up. */
export function getCameraPicture(app: App, { each, imageType, ...source }: PictureOptions) {
  const { core, platform } = app;
  const keepPicture = async (file: Blob): Promise<KeptPicture> => {
    const pictureId = crypto.randomUUID();
    const keep = async (name: string, content: Blob) =>
      platform.storage.files.write(`images/${name}`, await bytesOf(content));
    if (isPhoto(file)) {
      const size = wantedSize(app);
      const small = { width: THUMBNAIL, height: THUMBNAIL, quality: size.quality };
      await keep(`${pictureId}_`, await scaled(app, file, small));
      await keep(pictureId, await scaled(app, file, size));
    } else await keep(pictureId, file);
    core.images.addImage(pictureId, imageType);
    return isPhoto(file) ? { ok: true, pictureId } : { ok: true, pictureId, fileName: (file as File).name };
  };
  return capture(app, source, keepPicture, each);
}

/** Takes a picture, or lets him choose one, for who sends it at once and leaves no file, such as the technicians' screens. */
export const getCameraPictureFoil = (app: App, { _IsAttachment, ...size }: Source & Partial<PictureSize>) =>
  capture(app, { _IsAttachment }, async (file): Promise<RawPicture> => {
    const picture = await scaled(app, file, { quality: QUALITY, ...size });
    return { ok: true, pictureId: crypto.randomUUID(), data: base64Of(await bytesOf(picture)) };
  });

/** Lets the user take a picture or choose a file. Nothing when the company does not allow it here; the user has been told. */
async function capture<Result>(
  app: App,
  { _IsAttachment }: Source,
  keep: (file: Blob) => Promise<Result>,
  each?: (kept: Result | Failure) => unknown,
): Promise<Result | Failure | undefined> {
  const { core, device, platform } = app;
  if (!device.checkHardwareFeaturesControl('camera', 2)) return undefined;
  device.stopBarcode();
  /** Those before the last one, in their order. */
  let earlier: Promise<unknown> | undefined;
  const next = (file: Blob) => {
    earlier = Promise.resolve(earlier).then(async () =>
      each!(await keep(file).catch((error) => failureOf(app, error))),
    );
  };
  try {
    const file = _IsAttachment
      ? await platform.device.chooseFile('library')
      : await core.addPanelModal('core-viewfinder', each && { next });
    // They belong to what is in sight now: nobody goes on before they are there.
    if (earlier) await core.busy('openingCamera', async () => earlier);
    if (!file) return earlier ? undefined : { ok: false, message: 'cameraCancelled' };
    device.checkHardwareFeaturesControl('camera', 1);
    return await core.busy('openingCamera', () => keep(file));
  } catch (error) {
    return failureOf(app, error);
  } finally {
    device.startBarcode();
  }
}

const failureOf = ({ core }: App, error: unknown): Failure => ({
  ok: false,
  message: messageOf(error) ? core.messages.wordsFor(error) : 'PermissionNotGranted',
});

/** The company says how large pictures may be: "width,height,quality". */
function wantedSize({ tolka }: App): PictureSize {
  const [width, height, quality = QUALITY] = tolka
    .getSetting('ImageSizeResolution', '')
    .split(',')
    .map((part) => Number.parseInt(part, 10) || undefined);
  return width && height ? { width, height, quality } : { quality };
}

const scaled = ({ platform }: App, picture: Blob, size: PictureSize): Promise<Blob> =>
  platform.device.scalePicture(picture, size).catch(() => {
    throw new Error('damagedPicture');
  });

export const resizeImage = (app: App, { uri, targetURI, ...size }: Resizing): Promise<Attempt> =>
  attempt(async () => {
    const { files } = app.platform.storage;
    const content = await files.read(uri);
    if (!content) throw new Error(`No file ${uri}`);
    await files.write(targetURI, await bytesOf(await scaled(app, new Blob([content]), size)));
  });

const bytesOf = async (content: Blob) => new Uint8Array(await content.arrayBuffer());
