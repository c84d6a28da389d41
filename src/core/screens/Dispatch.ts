/** Hands every scan, every key of a keyboard scanner and every push message to the dialog or screen that should get it. */
import type { App } from '../../app.ts';
import { readObject } from '../../base/encodings.ts';
import type { PushMessage, ScreenController } from './ScreenController.ts';
import { screenTypeOf } from './ScreenStack.ts';

const SAME_SCAN_MS = 500;

export class Dispatch {
  /** When the last scan was taken, and its code. */
  readBarcodeDate: Date | undefined;
  #lastScan = '';
  /** Takes the keys for a keypad that is opening: a quick hand does not wait until it is in sight. */
  nextKeypad: ((keyCode: number) => unknown) | undefined;

  #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  readBarcode(scan: string): void {
    const { core, device } = this.#app;
    const now = core.getDate();
    const since = this.readBarcodeDate && now.getTime() - this.readBarcodeDate.getTime();
    // Another code is another thing, however fast it follows. A clock that was set back must not drop scans until the old time comes round.
    if (scan === this.#lastScan && since !== undefined && since >= 0 && since <= SAME_SCAN_MS) return;
    this.readBarcodeDate = now;
    this.#lastScan = scan;
    device.checkHardwareFeaturesControl('barcode', 1);

    this.deliver(this.#mapped(scan).trim());
  }

  /** Hands a scan to the one to whom it belongs. A notice is none, and makes way. */
  deliver(text: string): void {
    const { core } = this.#app;
    while (core.getActiveModal()?.type === 'messagebox') core.removePanelModal();
    const { activePanel } = core;
    const receiver = activePanel?.sellsCode?.(text) ? activePanel : this.#receiver('readBarcode');
    if (receiver) core.run(() => receiver.readBarcode?.(text));
  }

  /**
   * Whether somebody waits for what a scanner types into a field. A dialog that covers the screen may ask for the very number
   * that is scanned: it stays in the field there, and does not reach the screen below.
   */
  get takesScans(): boolean {
    const dialog = this.#app.core.getActiveModal();
    const asked = dialog && !dialog.inFootOf ? dialog : this.#receiver('readBarcode');
    return asked?.readBarcode !== undefined;
  }

  /** Hands a key to the one who wants keys. Answers whether there is anybody. */
  accessNumpadByKeyboard(keyCode: number, typed: string): boolean {
    const receiver = this.#receiver('accessNumpadByKeyboard');
    // Enter alone may be the second end of the scan that opens it.
    const take = (typed && this.nextKeypad) || receiver?.accessNumpadByKeyboard?.bind(receiver);
    if (take) this.#app.core.run(() => take(keyCode, typed));
    return take !== undefined;
  }

  pushNotification(message: PushMessage): void {
    const { core, sync } = this.#app;
    const screen = core.activePanel;
    if (!screen) return;
    const isSalesApp = ['Tolka', 'KyMerchandising', 'TolkaPlus'].includes(core.hhType);
    if (isSalesApp && Number(message.NotificationType) === 3) {
      if (sync.isSyncStarted) return;
      const opensOver = ['tolka-home', 'tolka-homeDesktop', 'exceptionmanagement-merchandisingexception'];
      if (!opensOver.includes(screenTypeOf(screen.panelCode))) {
        void core.showMessage('closeOpenPanel');
        return;
      }
    }
    if (screen.pushNotification) core.run(() => screen.pushNotification?.(message));
  }

  /** The top dialog where it wants them, else the active screen. */
  #receiver(member: 'readBarcode' | 'accessNumpadByKeyboard'): ScreenController | undefined {
    const { core } = this.#app;
    return [core.getActiveModal(), core.activePanel].find((screen) => screen?.[member]);
  }

  /** Companies whose printed codes differ from their data replace parts of a scan; each part once. */
  #mapped(scan: string): string {
    const mapping = readObject(this.#app.tolka.getSetting('barcodeMapping', ''));
    return Object.entries(mapping).reduce((text, [from, to]) => text.replace(from, () => String(to)), scan);
  }
}
