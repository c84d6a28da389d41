/** What the dialogs have in common that look through the camera: it is opened for them, lit, and closed in any case. */
import { html, nothing, type TemplateResult } from 'lit';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { icon } from '../../kit/icon.ts';
import { blank } from '../../kit/parts.ts';
import type { Camera } from '../../platform/device/DeviceInfo.ts';
import texts from './texts.ts';

export abstract class CameraDialog<Answer, Config extends object = object> extends ScreenController<
  Config,
  Answer
> {
  camera: Camera | undefined;
  /** The camera is on its way. It takes its time, and may first have to be allowed by the user. */
  isStarting = true;
  isTorchOn = false;
  #isClosed = false;

  /** The camera sees something from now on. */
  onCamera?(camera: Camera): unknown;

  /** The dialog is seen at once, and the camera when it is ready. */
  initPanel(): void {
    this.run(() => this.#openCamera());
  }

  async #openCamera(): Promise<void> {
    const camera = await this.app.platform.device.openCamera();
    this.isStarting = false;
    if (this.#isClosed) return camera?.close();
    this.camera = camera;
    if (camera) this.run(() => this.onCamera?.(camera));
  }

  async switchTorch(): Promise<void> {
    await this.camera?.setTorch?.(!this.isTorchOn);
    this.isTorchOn = !this.isTorchOn;
  }

  onRemovePanel(): void {
    this.#isClosed = true;
    this.camera?.close();
  }
}

/** What the camera sees, or why there is nothing to see. `hint` says what can be done without it. */
export function cameraView(dialog: CameraDialog<unknown>, hint: string): TemplateResult {
  if (dialog.camera) return html`${dialog.camera.preview}`;
  return dialog.isStarting
    ? html`<p role="status">${dialog.text('openingCamera')}</p>`
    : blank('camera', dialog.text(texts.noCamera), hint);
}

export const torchButton = (dialog: CameraDialog<unknown>): TemplateResult | typeof nothing =>
  dialog.camera?.setTorch
    ? html`<button class="btn" type="button" key="torch" aria-pressed=${dialog.isTorchOn} aria-label=${dialog.text(texts.torch)}>
        ${icon('torch')}
      </button>`
    : nothing;
