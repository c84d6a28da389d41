/** Sends a print to a Bluetooth printer. Each one has a connection of its own, so that the printer is free in between. */
import type { App } from '../../app.ts';
import { inTime } from '../../base/async.ts';
import type { SerialLine } from '../../platform/device/DeviceInfo.ts';
import type { Attempt } from '../outcomes.ts';
import { failedBy } from '../sync/failures.ts';

export interface BluetoothPrint {
  /** In the form "AA:BB:CC:DD:EE:FF". */
  address: string;
  /** Bytes, or a text whose characters stand for bytes. */
  data: string | ArrayLike<number>;
  /** Called when the printer has all of it: what fails or is killed from then on takes no paper back. */
  onSent?: (() => void) | undefined;
}

/** Companies write addresses as 12 digits without anything between them. */
export const formatAddress = (digits: string | null): string =>
  digits?.match(/[\da-f]{2}/gi)?.join(':') ?? '';

/** How long a printer may take to answer, in milliseconds. Printers fall silent when they are out of reach, or out of paper. */
const PATIENCE = 60_000;
/** How much longer it may take for each byte: slower than any printer. */
const SLOWEST = 1;

/** Sends a print to a printer. Nothing when the company does not allow it here; the user has been told. */
export async function sendBluetooth(
  app: App,
  { address, data, onSent }: BluetoothPrint,
): Promise<Attempt | undefined> {
  const { core, device, tolka } = app;
  const { bluetooth } = device;
  if (!bluetooth) return { ok: false, message: 'NotSupported' };
  if (!device.checkHardwareFeaturesControl('bluetooth', 2)) return undefined;

  const bytes =
    typeof data === 'string' ? Uint8Array.from(data, (one) => one.charCodeAt(0)) : Uint8Array.from(data);
  const { disconnectDelay, chunkSize, chunkPause } = printerConfig(tolka.getSetting('PrinterConfig', ''));
  let line: SerialLine | undefined;
  try {
    await answered(bluetooth.checkIsOn());
    device.checkHardwareFeaturesControl('bluetooth', 1);
    const connecting = bluetooth.connect(address);
    line = await answered(connecting).catch((error) => {
      // One that answers too late would stay connected, and refuse the next print.
      connecting.then((late) => late.disconnect()).catch(() => {});
      throw error;
    });
    const size = chunkSize > 0 ? chunkSize : bytes.length;
    for (let at = 0; at < bytes.length; at += size) {
      if (at > 0) await pause(chunkPause);
      await answered(line.write(bytes.slice(at, at + size)), PATIENCE + size * SLOWEST);
    }
  } catch (error) {
    line?.disconnect().catch(() => {});
    return failedBy(app, 'sendBluetooth', error, 'printerNotReached');
  }
  onSent?.();

  if (disconnectDelay === ASK_FIRST) await core.showMessage('BTDisconnectMessage');
  else await pause(disconnectDelay);
  try {
    await answered(line.disconnect());
    return { ok: true };
  } catch {
    return { ok: false, message: 'DisconnectField' };
  }
}

/** The delay with which the user says when his printer has finished. */
const ASK_FIRST = -1;

/** The first two values are those of others. Without the setting a print goes out in one piece. */
function printerConfig(setting: string) {
  const [, , disconnectDelay = 0, chunkSize = 0, chunkPause = 0] = setting
    .split(',')
    .map((value) => Number.parseInt(value, 10) || 0);
  return { disconnectDelay, chunkSize, chunkPause };
}

const pause = async (milliseconds: number): Promise<void> => {
  if (milliseconds > 0) await new Promise((resolve) => setTimeout(resolve, milliseconds));
};

const answered = <Result>(work: Promise<Result>, patience = PATIENCE): Promise<Result> =>
  inTime(work, patience, 'The printer does not answer');
