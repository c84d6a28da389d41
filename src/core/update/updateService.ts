/** Who publishes new versions of the app. The deployment file says where, and has the key that is asked for. */
import type { App, AppType } from '../../app.ts';

/** In milliseconds. */
const TIMEOUT = 30_000;

/** Other systems have no number. */
const OPERATING_SYSTEMS: Readonly<Record<string, number>> = { Android: 1, iOS: 2 };

const APPLICATIONS: Readonly<Record<AppType, number>> = {
  Tolka: 1,
  KyAC: 2,
  KyMerchandising: 3,
  KySupervisor: 4,
  TolkaPlus: 10,
  KyStore: 11,
};

export interface PublishedVersion {
  /** None where nothing is published under the id. */
  VersionUrl?: string;
  VersionGuid?: string;
  /** The SHA-256 of the package, in hexadecimal digits. */
  VersionHash?: string;
}

export const getApplicationVersion = (app: App, ApplicationVersionID: string) =>
  ask<PublishedVersion>(app, 'GetApplicationVersion', { ApplicationVersionID });

/** The version that is current for a deployment. */
export const getApplicationDeployment = (app: App, ApplicationDeploymentID: string) =>
  ask<{ ApplicationVersionID: string | number }>(app, 'GetApplicationDeployment', {
    ApplicationDeploymentID,
  });

/** Fails with the status and the text of the reply. */
async function ask<Reply>(app: App, operation: string, fields: object): Promise<Reply> {
  const { core, device, platform } = app;
  const about = {
    OperatingSystemID: OPERATING_SYSTEMS[device.getDevicePlatform()],
    SystemApplicationID: APPLICATIONS[core.hhType],
  };
  const response = await platform.fetch(`${core.getSetting('KyUpdateUrl', '')}Update/${operation}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Key: core.getSetting('KyUpdateKey', '') },
    body: JSON.stringify({ ...fields, ...about }),
    signal: AbortSignal.timeout(TIMEOUT),
  });
  if (!response.ok) throw new Error(`${response.status} ${await response.text()}`);
  return response.json();
}
