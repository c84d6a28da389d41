/** The road of devices with a live-update service: it finds the version that the company's settings name, and no other. */
import type { App } from '../../app.ts';
import type { LiveUpdates } from '../../platform/device/updates.ts';

interface PackageInfo {
  appVersion: string;
  description: string;
  blobUrl: string;
  isMandatory: boolean;
  label: string;
  packageHash: string;
  size: number;
}

export type PackageAnswer = { ok: true; info: PackageInfo } | { ok: false; message: string };

/** In milliseconds. */
const TIMEOUT = 30_000;

/**
 * Registers the answer to the service's look-ups. Undefined means that there is nothing to
 * install, be it that the label is already there or that the request failed.
 */
export function answerLookUps(app: App, service: LiveUpdates): void {
  const { core, tolka } = app;
  service.onLookUp(async (deploymentKey) => {
    // Read at each look-up, so that a label changed by a later synchronisation counts without
    // registering again.
    const wanted = tolka.getSetting('HHVersion', '');
    if ((await service.current())?.label === wanted) return undefined;
    const found = await core.busy('UpdateApplication', () => getPackageInfo(app, wanted));
    if (!found.ok) return undefined;
    // The service expects other names for the address and the size; the remaining fields pass
    // through as they came.
    const { blobUrl: downloadUrl, size: packageSize, ...described } = found.info;
    return { ...described, downloadUrl, packageSize, deploymentKey, failedInstall: false };
  });
}

/** Asks the provisioning service for the package that belongs to a label. */
export async function getPackageInfo(app: App, LabelVersion: string): Promise<PackageAnswer> {
  const { core, device, platform, tolka } = app;
  try {
    const response = await platform.fetch(`${core.getSetting('KyGeneralUrl', '')}GetPackageInfo`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({
        CustomerDeviceId: core.getSetting('CustomerDeviceId', ''),
        DeviceId: device.getDeviceId(),
        LabelVersion,
        DeploymentName: tolka.getSetting('UpdateAppConfig', 'Release'),
      }),
      signal: AbortSignal.timeout(TIMEOUT),
    });
    // fetch does not throw on an HTTP error status, so it is turned into a failure here.
    if (!response.ok) return { ok: false, message: 'RequestFailed' };
    // Read as text first, because parsing an empty body would throw. Empty or null becomes
    // InvalidPackage, while broken JSON ends in the catch as RequestFailed.
    const text = await response.text();
    const info: PackageInfo | null = text ? JSON.parse(text) : null;
    return info ? { ok: true, info } : { ok: false, message: 'InvalidPackage' };
  } catch {
    return { ok: false, message: 'RequestFailed' };
  }
}
