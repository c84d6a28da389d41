/** The road of desktops: the host around the app installs new content, and replaces itself when it is out of date. */
import type { App } from '../../app.ts';
import { failedBy } from '../../data/sync/failures.ts';
import type { DesktopHost } from '../../platform/device/updates.ts';
import type { RoadEnd } from './AppUpdate.ts';
import { fetchPackage } from './packages.ts';
import { getApplicationVersion } from './updateService.ts';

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

/** Answers whether new content was installed. */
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

/** Answers whether a new host was fetched. */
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
