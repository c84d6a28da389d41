/** The roads by which new versions reach devices whose browser does not fetch them by itself. A device has one of them. */
import { unzipSync } from 'fflate';
import type { App, AppType } from '../../app.ts';
import { hash256 } from '../../base/encodings.ts';
import { messageOf, percentOf } from '../../data/outcomes.ts';
import { failedBy } from '../../data/sync/failures.ts';
import type { DesktopHost, LiveUpdates, UpdatePlugin } from '../../platform/device/updates.ts';
import type { RoadEnd } from './AppUpdate.ts';

/** How long those who publish versions may take to answer, in milliseconds. */
const TIMEOUT = 30_000;

// Desktops: the host around the app installs new content, and replaces itself when it is out of date ----------------

export async function updateByHost(app: App, host: DesktopHost): Promise<RoadEnd> {
  try {
    if (await updateVersion(app, host)) return { ok: true, begin: () => host.reload() };
  } catch (error) {
    return failedBy(app, 'updateVersion', error, 'updateFailed');
  }
  try {
    return (await updateNativeVersion(app)) ? { ok: true, begin: () => host.runUpdater() } : { ok: true };
  } catch (error) {
    return failedBy(app, 'updateNativeVersion', error, 'downloadVersionFailed');
  }
}

/** Installs new content where there is some. Answers whether there was. */
async function updateVersion(app: App, host: DesktopHost): Promise<boolean> {
  const { core, tolka } = app;
  const wanted = tolka.getSetting('KyUpdateVersion', '');
  core.setMask('CurrentVersion');
  // Without an answer the host itself may still be out of date.
  const published = await getApplicationVersion(app, wanted).catch(() => undefined);
  if (!published?.VersionGuid || published.VersionGuid === core.getSetting('KyUpdateVersionGuid'))
    return false;
  const fileName = 'Update.zip';
  await fetchPackage(app, { fileUrl: published.VersionUrl, fileName, hash: published.VersionHash });
  core.setMask('updateVersion');
  const { version } = await host.installUpdate({ updatePackageFilePath: fileName });
  core.setSetting('appCenterVersion', version);
  core.setSetting('KyUpdateVersion', wanted);
  core.setSetting('KyUpdateVersionGuid', published.VersionGuid);
  return true;
}

/** Fetches a new host where there is one. Answers whether there was. */
async function updateNativeVersion(app: App): Promise<boolean> {
  const { platform, tolka } = app;
  const wanted = tolka.getSetting('KyUpdateNativeVersion', '');
  const installed = platform.device.shell?.packageVersion ?? '';
  if (!wanted || withoutZeros(wanted) === withoutZeros(installed)) return false;
  await fetchPackage(app, {
    fileUrl: `${tolka.getSetting('KyUpdateNativeVersionUrl', '')}/webview_${wanted}.zip`,
    fileName: 'update.zip',
    hash: tolka.getSetting('KyUpdateNativeVersionHash', ''),
  });
  return true;
}

/** Versions are written with and without them: 2.13.0431 is 2.13.431. */
const withoutZeros = (version: string): string => version.replaceAll('.0', '.');

// Phones and tablets whose shell runs whatever content it was given last --------------------------------------------

const PACKAGE = 'version.zip';

/**
 * Brings the version that the company names. Where it names none, who asks for a new version gets the one that is current
 * for the company's deployment.
 */
export async function updateByPlugin(app: App, plugin: UpdatePlugin, isAsked: boolean): Promise<void> {
  // A shell that cannot be told that this version works gets the next one all the same.
  await plugin.confirmVersion().catch(() => {});
  const named = app.tolka.getSetting('KyUpdateVersion', '');
  await downloadVersion(app, plugin, named || !isAsked ? named : await getLatestVersion(app));
}

async function getLatestVersion(app: App): Promise<string> {
  const deployment = app.tolka.getSetting('UpdateAppConfig', 'Production');
  return String((await getApplicationDeployment(app, deployment)).ApplicationVersionID);
}

/** Fails with the name of the step at which it ended. */
async function downloadVersion(app: App, plugin: UpdatePlugin, versionId: string): Promise<void> {
  const { core } = app;
  core.setMask('CurrentVersion');
  const installed = await step('getVersion', plugin.getVersion());
  if (Number.parseInt(installed, 10) === Number.parseInt(versionId, 10)) return;
  core.setMask('DownloadVersion');
  const { VersionHash: hash, VersionUrl: fileUrl } = await step(
    'GetApplicationVersion',
    getApplicationVersion(app, versionId),
  );
  // Without a name the service decides, and may want nothing.
  if (!fileUrl && !versionId) return;
  await step('downloadVersion', fetchPackage(app, { fileUrl, fileName: PACKAGE, hash }));
  core.setMask('ExtractVersion');
  await step('UnZip', unpack(app, PACKAGE, `version${versionId}`));
  core.setMask('ConfirmVersion');
  await step('newVersion', plugin.newVersion(versionId));
}

const step = <Result>(name: string, work: Promise<Result>): Promise<Result> =>
  work.catch((error) => {
    throw new Error(`${name}: ${messageOf(error)}`);
  });

// Devices with a live-update service --------------------------------------------------------------------------------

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

/** Lets a live-update service find the version that the company's settings name, and no other. */
export function answerLookUps(app: App, service: LiveUpdates): void {
  const { core, tolka } = app;
  service.onLookUp(async (deploymentKey) => {
    const wanted = tolka.getSetting('HHVersion', '');
    if ((await service.current())?.label === wanted) return undefined;
    const found = await core.busy('UpdateApplication', () => getPackageInfo(app, wanted));
    if (!found.ok) return undefined;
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
    if (!response.ok) return { ok: false, message: 'RequestFailed' };
    const text = await response.text();
    const info: PackageInfo | null = text ? JSON.parse(text) : null;
    return info ? { ok: true, info } : { ok: false, message: 'InvalidPackage' };
  } catch {
    return { ok: false, message: 'RequestFailed' };
  }
}

// Packages with new versions ----------------------------------------------------------------------------------------

interface PublishedPackage {
  fileUrl: string | undefined;
  fileName: string;
  /** Its SHA-256 in hexadecimal digits. */
  hash: string | undefined;
}

/** Fetches a package. What is in it will run, so none is used that is not exactly what was published. */
async function fetchPackage(app: App, { fileName, fileUrl, hash }: PublishedPackage): Promise<void> {
  const { core, device } = app;
  // It may lie here since an update that was not completed.
  if (await isPublished(app, fileName, hash)) return;
  if (!fileUrl) throw new Error('There is no such package');
  const fetched = await device.downloadFile({
    fileUrl,
    fileName,
    onProgress: ({ loaded, total }) => {
      if (total) core.setMask('DownloadingVersion', [percentOf(loaded, total)]);
    },
  });
  if (!fetched.ok) throw new Error(fetched.message);
  if (await isPublished(app, fileName, hash)) return;
  await device.deleteFile({ fileName });
  throw new Error('The package is not the one that was published');
}

async function isPublished({ platform }: App, fileName: string, hash = ''): Promise<boolean> {
  const content = await platform.storage.files.read(fileName);
  return content !== undefined && (await hash256(content, 2)) === hash.toLowerCase();
}

async function unpack({ platform }: App, fileName: string, folder: string): Promise<void> {
  const { files } = platform.storage;
  const entries = Object.entries(unzipSync((await files.read(fileName))!)).map(
    ([name, content]) => [`${folder}/${name}`, content] as const,
  );
  if (entries.some(([name]) => name.split(/[/\\]/).includes('..')))
    throw new Error('The package reaches out of its folder');
  for (const [name, content] of entries) if (!name.endsWith('/')) await files.write(name, content);
}

// Who publishes new versions ----------------------------------------------------------------------------------------

/** The numbers of the operating systems; others have none. */
const OPERATING_SYSTEMS: Readonly<Record<string, number>> = { Android: 1, iOS: 2 };

const APPLICATIONS: Readonly<Record<AppType, number>> = {
  Tolka: 1,
  KyAC: 2,
  KyMerchandising: 3,
  KySupervisor: 4,
  TolkaPlus: 10,
  KyStore: 11,
};

interface PublishedVersion {
  /** None where nothing is published under the id. */
  VersionUrl?: string;
  VersionGuid?: string;
  /** The SHA-256 of the package, in hexadecimal digits. */
  VersionHash?: string;
}

const getApplicationVersion = (app: App, ApplicationVersionID: string) =>
  ask<PublishedVersion>(app, 'GetApplicationVersion', { ApplicationVersionID });

/** The version that is current for a deployment. */
const getApplicationDeployment = (app: App, ApplicationDeploymentID: string) =>
  ask<{ ApplicationVersionID: string | number }>(app, 'GetApplicationDeployment', {
    ApplicationDeploymentID,
  });

/**
 * Asks who publishes new versions: the deployment file says where, and has the key that is asked for. Fails with the status and
 * the text of the reply.
 */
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
