/** Looks for a barcode with the camera. Where that does not work, or the label is torn, the code is typed. */
import { html, nothing, type TemplateResult } from 'lit';
import { plainDigits } from '../../base/fold.ts';
import { screen } from '../../core/screens/screen.ts';
import { type KeyTap, type LabelChange, label } from '../../kit/label.ts';
import type { Camera } from '../../platform/device/DeviceInfo.ts';
import { CameraDialog, cameraView, torchButton } from '../camera/CameraDialog.ts';
import texts from './texts.ts';

export class BarcodeScannerController extends CameraDialog<string> {
  typed = '';

  async onCamera(camera: Camera): Promise<void> {
    const text = await camera.readCode().catch(() => void this.core.showMessage('ScanningFailed'));
    if (text) this.close(text);
  }

  /** Another scanner was quicker: its scan belongs to who has asked for one. */
  readBarcode(text: string): void {
    this.close();
    this.core.dispatch.deliver(text);
  }

  async onScannerLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'torch') await this.switchTorch();
    if (key === 'ok' && this.typed.trim()) this.close(this.typed.trim());
  }

  onScannerLabelChange({ value }: LabelChange): void {
    this.typed = plainDigits(value);
  }
}

function scannerView(dialog: BarcodeScannerController): TemplateResult {
  const { camera, isStarting, typed } = dialog;
  return html`<div class="body stage fills">
      ${cameraView(dialog, dialog.text(texts.typeInstead))}${camera ? html`<div class="aim"></div>` : nothing}
    </div>
    <form class="foot" ${label({ tap: dialog.onScannerLabelTap, input: dialog.onScannerLabelChange })}>
      <label class="field">${dialog.text(texts.code)}
        <span class="entry code"><input key="code" autocomplete="off" autocapitalize="off" spellcheck="false" enterkeyhint="done"
          .value=${typed} ?autofocus=${!camera && !isStarting} /></span>
      </label>
      <div class="acts">
        ${torchButton(dialog)}
        <button class="btn main" key="ok" submitButton ?disabled=${!typed.trim()}>${dialog.text(texts.use)}</button>
      </div>
    </form>`;
}

declare global {
  interface Screens {
    'core-barcodescanner': BarcodeScannerController;
  }
}

export default screen({
  type: 'barcodescanner',
  controller: BarcodeScannerController,
  view: scannerView,
  titlebar: { title: texts.title },
  coversApp: true,
});
