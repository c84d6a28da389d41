/**
 * The first minutes with the app: the language, then the company's data. The screen covers everything until they are
 * there, and closes by itself.
 */
import type { LabelTap } from '../../kit/label.ts';
import { deviceLanguage } from '../locale/Locale.ts';
import { languageOfKey } from '../login/face.ts';
import { ScreenController } from '../screens/ScreenController.ts';
import { screen } from '../screens/screen.ts';
import { setupView } from './SetupView.ts';

type Step =
  | { name: 'welcome' | 'working' }
  /** The browser would soon delete what is fetched now. */
  | { name: 'inTab' }
  | { name: 'failed'; message: string }
  /** The company must first assign the device to a salesman. */
  | { name: 'notAssigned'; deviceId: string; isCopied: boolean };

export class SetupController extends ScreenController<object, true> {
  step: Step = { name: 'welcome' };

  /** The first words are in the language of the device, until the user has chosen one. */
  initPanel(): void {
    const language = deviceLanguage();
    if (language && !this.core.getSetting('lang')) this.core.changeLanguageTo(language);
  }

  async onSetupLabelTap({ key }: Pick<LabelTap, 'key'>): Promise<void> {
    const language = languageOfKey(key);
    if (language) return this.core.changeLanguageTo(language);
    if (key === 'start') return this.start();
    if (key === 'copy' && this.step.name === 'notAssigned') {
      this.step.isCopied = await this.app.platform.device.copyText(this.step.deviceId);
    }
  }

  /** Lets every tap through. Nothing was there before, so there is nothing to guard against a wrong clock. */
  override async guardTap(): Promise<boolean> {
    return true;
  }

  async start(): Promise<void> {
    const { device } = this.app.platform;
    if (this.step.name === 'working') return;
    if (this.step.name === 'welcome' && device.forgetsSoon) {
      this.step = { name: 'inTab' };
      // Home need not tell again.
      this.core.setSetting('KnowsDataRisk', 1);
      return;
    }
    this.step = { name: 'working' };
    device.protectData?.();
    const result = await this.#fetch();
    if (result.ok) return this.close(true);
    this.step =
      result.message === 'OwnerNotAssigned'
        ? { name: 'notAssigned', deviceId: this.device.getDeviceId(), isCopied: false }
        : { name: 'failed', message: result.message ?? 'SyncExeption' };
  }

  async #fetch() {
    const configured = await this.sync.loadDeployment();
    return configured.ok ? this.sync.firstDownload() : configured;
  }

  /** Takes the back key: there is nothing to go back to. */
  onBackButtonTap(): boolean {
    return true;
  }
}

declare global {
  interface Screens {
    'core-setup': SetupController;
  }
}

export default screen({
  type: 'setup',
  controller: SetupController,
  view: setupView,
  titlebar: { hideTitlebar: true },
  showsProgress: true,
});
