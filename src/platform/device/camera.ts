/** The device's camera, while a picture is taken or a barcode is looked for. */

export interface Camera {
  /** What it sees, to be put into the page. */
  readonly preview: Element;
  takePicture(): Promise<Blob>;
  /** The text of the barcode that comes into view; nothing when the camera was closed before. */
  readCode(): Promise<string | undefined>;
  /** Absent where the camera has no light. */
  setTorch?(isOn: boolean): Promise<void>;
  close(): void;
}

/** Enough for small print, and no more than cheap phones show without a stutter. */
const SIZE = { width: { ideal: 1920 }, height: { ideal: 1080 } };
/** The camera's own picture; what is kept of it is decided later. */
const QUALITY = 0.95;
/** In milliseconds, between two looks for a barcode: the preview must stay smooth, and the phone cool. */
const PAUSE = 100;

/** Nothing where there is no camera, or where the app may not use it. */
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
  const { barcodeIn } = await import('./barcodes.ts');
  while (isOpen()) {
    // Before its first picture has come, and while the app is not in view, the video has nothing to read.
    const text = video.readyState >= video.HAVE_CURRENT_DATA && !document.hidden && (await barcodeIn(video));
    if (text) return text;
    await new Promise((resolve) => setTimeout(resolve, PAUSE));
  }
  return undefined;
}

/** Not among the standard types. */
type Torch = MediaTrackCapabilities & MediaTrackConstraintSet & { torch?: boolean };

const hasTorch = (track: MediaStreamTrack | undefined): track is MediaStreamTrack =>
  (track?.getCapabilities?.() as Torch | undefined)?.torch === true;

const setTorch = (track: MediaStreamTrack, torch: boolean): Promise<void> =>
  track.applyConstraints({ advanced: [{ torch } as Torch] });
