/** Takes one picture with the camera; without one, the user chooses it among his own. It is looked at before it counts. */
import { html, nothing, type TemplateResult } from 'lit';
import { screen } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { picture } from '../../kit/picture.ts';
import { CameraDialog, cameraView, torchButton } from './CameraDialog.ts';
import texts from './texts.ts';

interface ViewfinderConfig {
  /** Takes a picture while the camera stays open for the next one. */
  next?(picture: Blob): unknown;
}

export class ViewfinderController extends CameraDialog<Blob, ViewfinderConfig> {
  taken: Blob | undefined;

  async onViewfinderLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'torch') await this.switchTorch();
    else if (key === 'capture') this.taken = await this.camera?.takePicture();
    else if (key === 'again') this.taken = undefined;
    else if (key === 'next' && this.taken) this.#goOn(this.taken);
    else if (key === 'confirm') this.close(this.taken);
    else if (key === 'library') await this.#choose();
  }

  #goOn(taken: Blob): void {
    this.taken = undefined;
    this.run(() => this.config.next?.(taken));
  }

  async #choose(): Promise<void> {
    const chosen = await this.app.platform.device.chooseFile('camera');
    if (chosen) this.close(chosen);
  }

  /** From a picture that was not good enough the way back leads to the camera. */
  onBackButtonTap(): boolean {
    const wasTaken = this.taken !== undefined;
    this.taken = undefined;
    return wasTaken;
  }
}

/** The camera goes on behind the picture: taken off the page it would stand still. */
function viewfinderView(dialog: ViewfinderController): TemplateResult {
  const { camera, config, isStarting, taken } = dialog;
  const main = (key: string, text: string, isPossible = true) =>
    html`<button class="btn main" key=${key} ?disabled=${!isPossible}>${icon(key === 'confirm' ? 'check' : 'camera')}${text}</button>`;
  return html`<div class="body stage">
      ${cameraView(dialog, dialog.text(texts.choosePicture))}
      ${taken ? html`<img class="still" alt=${dialog.text(texts.taken)} decoding="sync" ${picture(taken)} />` : nothing}
    </div>
    <div class="foot"><div class="acts" ${label({ tap: dialog.onViewfinderLabelTap })}>
      ${
        taken
          ? html`<button class="btn" key="again">${dialog.text(texts.again)}</button>
              ${config.next ? html`<button class="btn" key="next">${dialog.text(texts.next)}</button>` : nothing}
              ${main('confirm', dialog.text(config.next ? 'done' : texts.use))}`
          : camera || isStarting
            ? html`${torchButton(dialog)}${main('capture', dialog.text(texts.take), !!camera)}`
            : main('library', dialog.text(texts.choose))
      }
    </div></div>`;
}

declare global {
  interface Screens {
    'core-viewfinder': ViewfinderController;
  }
}

export default screen({
  type: 'viewfinder',
  controller: ViewfinderController,
  view: viewfinderView,
  titlebar: { title: texts.title },
  coversApp: true,
});
