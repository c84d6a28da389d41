/** Devices that take payments and keep the cash, each with requests of its own. */
import type { App } from '../../app.ts';
import { networkWallet } from '../../platform/device/networkTerminals.ts';
import type { PaymentDevices } from '../../platform/device/terminals.ts';
import { messageOf } from '../attempt.ts';

export type PaymentRequest = keyof PaymentDevices;
export type PaymentAnswer = { ok: true; answer: unknown } | { ok: false; message: string };

export async function askPaymentDevice<Name extends PaymentRequest>(
  { core, platform }: App,
  name: Name,
  ...request: Parameters<PaymentDevices[Name]>
): Promise<PaymentAnswer> {
  const address = core.getSetting('PaymentTerminalUrl', '');
  const inNetwork = address ? networkWallet((...given) => platform.fetch(...given), address) : {};
  const devices: Partial<PaymentDevices> = platform.device.paymentDevices ?? inNetwork;
  if (!devices[name]) return { ok: false, message: 'NotSupported' };
  try {
    const ask = devices[name] as (...given: unknown[]) => Promise<unknown>;
    return { ok: true, answer: await ask.apply(devices, request) };
  } catch (refusal) {
    return { ok: false, message: messageOf(refusal) };
  }
}
