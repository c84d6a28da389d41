/** Pictures as the browser hands them over, and how they are made smaller. */

/** Nothing when the user chose none. `camera` lets phones take one, in place of a choice of files. */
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

export interface PictureSize {
  /** The picture fits into these and keeps its proportions. One that is smaller stays as it is. */
  width?: number | undefined;
  height?: number | undefined;
  /** 1 to 100. */
  quality: number;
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
