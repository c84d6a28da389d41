import { expect, test } from 'vitest';
import { startTestApp, type TestAppOptions } from '../../../tests/app.ts';
import {
  TestBrowserUpdates,
  TestDesktopHost,
  TestLiveUpdates,
  TestUpdatePlugin,
} from '../../platform/device/standIns.ts';
import type { Shell, Updates } from '../../platform/device/updates.ts';

/** After a synchronisation, with which each new version begins. */
async function synchronised(updates: Updates, settings: TestAppOptions['settings'] = {}, shell?: Shell) {
  // The key shell is left out when no shell is given, so that no undefined is passed in its place.
  const t = await startTestApp({ settings, device: { updates, ...(shell && { shell }) } });
  const read = (name: string) => t.app.device.readFile({ fileName: name });
  return Object.assign(t, { read, sync: () => t.run(() => t.app.sync.finishDownload('download')) });
}

test('a shell gets the version that the company names, unless it has it', async () => {
  const plugin = new TestUpdatePlugin();
  const t = await synchronised(plugin, { KyUpdateVersion: 614 });
  await t.sync();
  expect([plugin.version, plugin.confirmed]).toEqual(['614', 1]);
  expect(await t.read('version614/version.json')).toMatchObject({
    text: '{"AppPackageVersionNumber":"2.6.614"}',
  });
  // The plugin now has 614, which equals the wanted number, so the road ends before it asks the
  // company. The fault is not met and no message appears.
  t.company.fail('GetApplicationVersion', 'drop');
  await t.sync();
  expect(t.message()).toBeUndefined();
});

test('where the company names no version, only who asks gets the latest one', async () => {
  const plugin = new TestUpdatePlugin();
  const t = await synchronised(plugin);
  // Without a name the service is still asked, but it gives no address for a package, and the
  // plugin keeps 613.
  await t.sync();
  expect(plugin.version).toBe('613');
  // Only look() passes on that the user asked, which makes the road fetch the number of the latest
  // version first.
  await t.run(() => t.app.core.update.look());
  expect(plugin.version).toBe('614');
});

test.each([
  ['GetApplicationVersion', 'drop', 'GetApplicationVersion: fetch failed'],
  ['GetPackage', 'garbage', 'downloadVersion: The package is not the one that was published'],
  ['GetPackage', 'cut', 'downloadVersion: The connection broke off'],
] as const)('%s with the fault %s: the app goes on as it is', async (operation, fault, words) => {
  const plugin = new TestUpdatePlugin();
  const t = await synchronised(plugin, { KyUpdateVersion: 614 });
  t.company.fail(operation, fault);
  const ended = await t.sync();
  // A failed update does not spoil the synchronisation: updateApp shows the message itself and
  // throws nothing.
  expect(ended.answer).toEqual({ ok: true });
  expect([t.message(), plugin.version]).toEqual(['updateFailed', '613']);
  // A package with the wrong hash is deleted after the check, so that none is left under this
  // name.
  expect(await t.app.platform.storage.files.read('version.zip')).toBeUndefined();
  // The log names the step that failed before the cause, as the plugin road puts it in front of
  // the error.
  expect(await t.rows('SELECT HHExceptionTrack FROM bfruhhExceptionLog ORDER BY Id DESC LIMIT 1')).toEqual([
    { HHExceptionTrack: words },
  ]);
});

test('a desktop host installs new content, which begins when the user restarts', async () => {
  const host = new TestDesktopHost();
  const t = await synchronised(host, { KyUpdateVersion: 614 });
  await t.sync();
  // Installing alone does not change what runs. The reload is kept as the beginning of the new
  // version until restart() calls it.
  expect([host.steps, t.app.core.update.isReady]).toEqual([['install Update.zip'], true]);
  await t.run(() => t.app.core.update.restart());
  expect(host.steps).toEqual(['install Update.zip', 'reload']);
  expect(t.app.core.getSetting('KyUpdateVersion')).toBe('614');
});

test.each([
  ['2.13.0431', '2.13.431', false],
  ['2.13.0432', '2.13.431', true],
])('a desktop host of version %s is wanted, %s is there', async (KyUpdateNativeVersion, installed, isNew) => {
  const host = new TestDesktopHost();
  const t = await synchronised(host, { KyUpdateNativeVersion }, { version: '2', packageVersion: installed });
  // Without an answer about the content, the road goes on to the version of the host. There
  // 2.13.0431 loses its zero and equals 2.13.431, whereas 2.13.0432 becomes 2.13.432 and differs.
  t.company.fail('GetApplicationVersion', 'drop');
  await t.sync();
  // Nobody says what the package must hold, so that it is not even fetched.
  expect(t.message()).toBe(isNew ? 'downloadVersionFailed' : undefined);
  expect(host.steps).toEqual([]);
});

test('a live-update service finds the labelled package, or nothing', async () => {
  const service = new TestLiveUpdates();
  const t = await synchronised(service, { HHVersion: 'v8' });
  // The look-up comes from the service and is answered by what the app registered at its start;
  // updateApp does nothing on this road.
  expect(await service.look()).toMatchObject({
    label: 'v8',
    deploymentKey: 'key',
    failedInstall: false,
    packageHash: expect.stringMatching(/^[\da-f]{64}$/),
    downloadUrl: expect.stringContaining('version=v8'),
  });
  t.company.fail('GetPackageInfo', 'drop');
  expect(await service.look()).toBeUndefined();
  // With the wanted label installed, the answer is undefined before any request is made.
  service.installed.label = 'v8';
  expect(await service.look()).toBeUndefined();
});

test('a browser stores a new version beside the work; it begins with the next user, or when he wants it', async () => {
  const browser = new TestBrowserUpdates();
  browser.found = 'fetching';
  const t = await synchronised(browser);
  await t.sync();
  // Finding a version only marks it as being fetched. It is ready once the browser reports it as
  // stored.
  expect([t.app.core.update.isFetching, t.app.core.update.isReady]).toEqual([true, false]);
  await t.signIn('sami');
  expect(t.shown()).not.toContain('New version');
  browser.finish();
  await t.wait();
  await t.tap('restart');
  // Declining keeps the version ready, so the same button can be tapped again.
  await t.tap('no');
  expect(browser.restarts).toBe(0);
  await t.tap('restart');
  await t.tap('yes');
  expect(browser.restarts).toBe(1);
  // Signing out begins the stored version without a question, which adds the second restart.
  await t.run(() => t.app.menu.onMenuLabelTap({ key: 'logoutButton' }));
  expect(browser.restarts).toBe(2);
});
