/** A camera as tests need it: it sees what they put before it. */
import type { Camera } from './camera.ts';

export class TestCamera implements Camera {
  readonly preview = document.createElement('video');
  picture = 'a picture';
  isOpen = true;
  #see: (code: string | undefined) => void = () => {};

  takePicture = async () => new Blob([this.picture], { type: 'image/jpeg' });
  readCode = () =>
    new Promise<string | undefined>((resolve) => {
      this.#see = resolve;
    });

  close(): void {
    this.isOpen = false;
    this.#see(undefined);
  }

  /** Holds a barcode before it. */
  show(code: string): void {
    this.#see(code);
  }
}
