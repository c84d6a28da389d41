/** The camera of a browser, and the pictures and files that its user chooses. */
import type { Camera, PictureSize } from './DeviceInfo.ts';

/** Enough for small print, and no more than cheap phones show without a stutter. */
const SIZE = { width: { ideal: 1920 }, height: { ideal: 1080 } };
/** The camera's own picture; what is kept of it is decided later. */
const QUALITY = 0.95;
/** The time between two looks for a barcode, in milliseconds: the preview must stay smooth, and the phone cool. */
const PAUSE = 100;

/** Opens the camera. Nothing where there is none, or where the app may not use it. */
export async function openCamera(): Promise<Camera | undefined> {
  const stream = await navigator.mediaDevices
    ?.getUserMedia({ video: { facingMode: 'environment', ...SIZE } })
    .catch(() => undefined);
  if (!stream) return undefined;
  const [track] = stream.getVideoTracks();
  const preview = document.createElement('video');
  preview.muted = true;
  preview.playsInline = true;
  preview.srcObject = stream;
  await preview.play().catch(() => {});
  return {
    preview,
    takePicture: () => pictureOf(preview),
    readCode: () => readCode(preview, () => track?.readyState === 'live'),
    ...(hasTorch(track) ? { setTorch: (isOn) => setTorch(track, isOn) } : {}),
    close: () => track?.stop(),
  };
}

function pictureOf(video: HTMLVideoElement): Promise<Blob> {
  const canvas = document.createElement('canvas');
  canvas.width = video.videoWidth;
  canvas.height = video.videoHeight;
  canvas.getContext('2d')!.drawImage(video, 0, 0);
  return new Promise((resolve, reject) => {
    const take = (picture: Blob | null): void =>
      picture ? resolve(picture) : reject(new Error('The camera gave no picture'));
    canvas.toBlob(take, 'image/jpeg', QUALITY);
  });
}

async function readCode(video: HTMLVideoElement, isOpen: () => boolean): Promise<string | undefined> {
  const { barcodeIn } = await import('./barcodeReader.ts');
  while (isOpen()) {
    // Before its first picture has come, and while the app is not in view, the video has nothing to read.
    const text = video.readyState >= video.HAVE_CURRENT_DATA && !document.hidden && (await barcodeIn(video));
    if (text) return text;
    await new Promise((resolve) => setTimeout(resolve, PAUSE));
  }
  return undefined;
}

/** What cameras tell of their light, which is not among the standard types. */
type Torch = MediaTrackCapabilities & MediaTrackConstraintSet & { torch?: boolean };

const hasTorch = (track: MediaStreamTrack | undefined): track is MediaStreamTrack =>
  (track?.getCapabilities?.() as Torch | undefined)?.torch === true;

const setTorch = (track: MediaStreamTrack, torch: boolean): Promise<void> =>
  track.applyConstraints({ advanced: [{ torch } as Torch] });

/** Lets the user choose a file; nothing when he chose none. `camera` lets phones take one, in place of a choice of files. */
export function chooseFile(from: 'camera' | 'library'): Promise<File | undefined> {
  const input = document.createElement('input');
  input.type = 'file';
  input.hidden = true;
  if (from === 'camera') {
    input.accept = 'image/*';
    input.setAttribute('capture', 'environment');
  }
  // Some phones forget an element that is not on the page while their camera is open.
  document.body.append(input);
  const chosen = new Promise<File | undefined>((resolve) => {
    input.addEventListener('change', () => resolve(input.files?.[0]));
    input.addEventListener('cancel', () => resolve(undefined));
    // Browsers open the choice only right after a tap, and keep silent otherwise.
    if (navigator.userActivation?.isActive === false) resolve(undefined);
    else input.click();
  });
  return chosen.finally(() => input.remove());
}

export async function scalePicture(picture: Blob, size: PictureSize): Promise<Blob> {
  const { width = Number.POSITIVE_INFINITY, height = Number.POSITIVE_INFINITY, quality } = size;
  const image = await createImageBitmap(picture);
  const scale = Math.min(1, width / image.width, height / image.height);
  const canvas = new OffscreenCanvas(Math.round(image.width * scale), Math.round(image.height * scale));
  const context = canvas.getContext('2d')!;
  context.imageSmoothingQuality = 'high';
  // What shines through in a drawing would turn black.
  context.fillStyle = '#fff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.drawImage(image, 0, 0, canvas.width, canvas.height);
  image.close();
  return canvas.convertToBlob({ type: 'image/jpeg', quality: quality / 100 });
}
