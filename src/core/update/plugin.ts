/** The road of phones and tablets whose shell runs whatever content it was given last. */
import type { App } from '../../app.ts';
import { messageOf } from '../../data/outcomes.ts';
import type { UpdatePlugin } from '../../platform/device/updates.ts';
import { fetchPackage, unpack } from './packages.ts';
import { getApplicationDeployment, getApplicationVersion } from './updateService.ts';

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
