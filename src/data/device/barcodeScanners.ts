/** How the scans of scanners reach the app: of those that are built into the device, and of those that act as a keyboard. */
import type { App } from '../../app.ts';
import { type BuiltInScanners, SCAN_FORMATS } from '../../platform/device/DeviceInfo.ts';

/** The way to the built-in scanner of these models. */
interface Hook {
  models: readonly string[];
  listen(scanners: BuiltInScanners, deliver: (text: string) => void): void;
}

const HOOKS: readonly Hook[] = [
  {
    models: ['ScanPal EDA50', 'EDA50', 'ScanPal EDA51', 'EDA51', 'CN51 NCU', 'CT60', 'EDA51K'],
    listen: ({ honeywell }, deliver) => honeywell?.onScan(deliver),
  },
  {
    models: ['TC75', 'TC56', 'TC57'],
    listen: ({ onIntent }, deliver) =>
      onIntent?.((extras) => {
        const text = extras['com.symbol.datawedge.data_string'];
        if (typeof text === 'string') deliver(text);
      }),
  },
  {
    models: ['PM80'],
    listen: ({ pm80 }, deliver) => pm80?.onScan(deliver),
  },
];

/** When the scanner is told its properties, in milliseconds after the start. Earlier, it forgets them. */
const PROPERTIES_AFTER = 60_000;

/** Joins the built-in scanner to the app at its start, once it knows what the company allows. */
export function listenToScanners({ core, device, platform }: App): void {
  const { scanners } = platform.device;
  if (!scanners) return;
  const hook = HOOKS.find(({ models }) => models.includes(device.getDeviceModel()));
  if (hook && device.checkHardwareFeaturesControl('barcode', 2))
    hook.listen(scanners, (text) => core.readBarcode(text));
  if (scanners.honeywell) setTimeout(() => device.honeywellPluginSetProperty(), PROPERTIES_AFTER);
}

export const setScannerProperties = ({ platform }: App): void =>
  platform.device.scanners?.honeywell?.setProperties?.({ SCAN_FORMATS });

export function switchScanners({ platform }: App, isOn: boolean): void {
  const { honeywell, pm80 } = platform.device.scanners ?? {};
  for (const scanner of [honeywell, pm80]) isOn ? scanner?.start() : scanner?.stop();
}

const ENTER = 13;

/** What keyboards scan joins all other scans, and their keys go to an open keypad. */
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
    opensKeypad: () => core.dispatch.nextKeypad !== undefined,
    key: (keyCode, typed) => core.accessNumpadByKeyboard(keyCode, typed),
  });
}
