/** Keyboards, and the scanners that act as one: their scans join all others, their keys go to an open keypad. */
import type { App } from '../../app.ts';

const ENTER = 13;

export function listenToKeyboard({ core, device, platform, tolka }: App): void {
  platform.device.onKeyboard?.({
    endKey: () =>
      tolka.getSetting('EnableKeyboardBarcode', 1) === 1
        ? tolka.getSetting('KeyboardBarcodeEndChar', ENTER)
        : undefined,
    takesScans: () => core.dispatch.takesScans,
    scan(text) {
      // Scanners on the desk of an office are not among those that make trouble.
      if (core.deviceType === 'Desktop' || device.checkHardwareFeaturesControl('barcode', 2))
        core.readBarcode(text);
    },
    key: (keyCode, typed) => core.accessNumpadByKeyboard(keyCode, typed),
  });
}
