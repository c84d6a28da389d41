import { expect, test } from 'vitest';
import { pagesOf } from '../../../sandbox/printer.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { TestBrowserUpdates, TestPrinter } from '../../platform/device/standIns.ts';

/**
 * The password changes kept for the company. `storePassword` deletes the user's earlier row before
 * it inserts, so one row at most is expected.
 */
const CHANGES =
  "SELECT ConfigID, IsFirstLogin, _IsUploaded FROM bfruConfig WHERE ConfigCode = 'ChangePassword'";

/**
 * Expects the password dialog to be open already. The first `ok` sends the form, the second closes
 * the message, so that the next tap reaches the screen again.
 */
async function chooses(t: TestApp, from: string, to: string): Promise<void> {
  await t.type('CurrentPass', from);
  await t.type('NewPass', to);
  await t.type('RepeatedPass', to);
  await t.tap('ok');
  expect(t.message()).toBe('passwordChanged');
  await t.tap('ok');
}

test('a new password holds from the next sign-in on, and at the company', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('core-setting');
  await t.tap('ChangePass');
  await chooses(t, '1111', 'abcd');
  await t.run(() => t.app.sync.fullUpload());
  await t.tap('ChangePass');
  await chooses(t, 'abcd', 'efgh');
  // The first change was uploaded, yet its row is replaced and not added to: one row is left,
  // again waiting for upload. The user log keeps both changes.
  expect(await t.rows(CHANGES)).toEqual([{ ConfigID: 1, IsFirstLogin: 0, _IsUploaded: 0 }]);
  expect(await t.rows('SELECT Id FROM bfruHHUserLog WHERE HHActionID = 312')).toHaveLength(2);

  await t.run(() => t.app.sync.fullSync());
  await t.restart();
  await t.scan('sami');
  await t.scan('abcd');
  expect(t.message()).toBe('InvalidUser');
  await t.tap('ok');
  await t.scan('efgh');
  expect(t.app.core.activePanel?.panelCode).toBe('tolka-home');
});

// Changes twice without asking for an upload between, so the company still has 1111 and not abcd.
// Sending 1111 again must not undo the change, while a password that is really new replaces efgh.
test('a refresh brings what the company gives anew, but not back what it had before the change', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('core-setting');
  for (const [from, to] of [
    ['1111', 'abcd'],
    ['abcd', 'efgh'],
  ] as const) {
    await t.tap('ChangePass');
    await chooses(t, from, to);
  }
  await t.restart();
  const refresh = async (sent: string) => {
    const HHUserPassword = await t.app.device.decodePassword(sent, 1);
    t.company.change((data) => Object.assign(data.get('bfrdHHUser')![0]!, { HHUserPassword }));
    await t.tap('Refresh');
    await t.scan('sami');
  };
  await refresh('1111');
  await t.scan('1111');
  expect(t.message()).toBe('InvalidUser');
  await t.tap('ok');
  await refresh('anew');
  await t.scan('efgh');
  expect(t.message()).toBe('InvalidUser');
  await t.tap('ok');
  await t.scan('anew');
  expect(t.app.core.activePanel?.panelCode).toBe('tolka-home');
});

test('who signs in for the first time is asked for a password of his own until he has one', async () => {
  const t = await startTestApp({ settings: { ChangePasswordMode: 2 } });
  await t.app.data.transaction((tx) => tx.executeSql('UPDATE bfrdHHUser SET IsFirstLogin = 1'));
  await t.signIn('sami');
  await t.wait(60_000);
  // Asked only for a password, `SettingController` refuses to open as a screen, so home stays the
  // one panel below the dialog.
  expect(t.app.core.panels).toHaveLength(1);
  await t.tap('cancel');
  // Nobody is asked again while he stays at home, but every other time that he comes back.
  await t.wait(180_000);
  expect(t.app.core.getActiveModal()).toBeUndefined();
  const comeBack = async () => {
    await t.open('sales-outstandinginvoice');
    await t.tap('backButton');
  };
  // The second return brings the dialog that `chooses` fills in. After the change two more returns
  // are needed, since a single one might be the turn without a question.
  await comeBack();
  await comeBack();
  await chooses(t, '1111', 'abcd');
  await comeBack();
  await comeBack();
  expect(t.app.core.getActiveModal()).toBeUndefined();
});

test('the printer that the user chooses gets the test page, and stays his after a download', async () => {
  const printer = new TestPrinter();
  const print = () => Promise.reject(new Error('NotSupported'));
  const t = await startTestApp({ user: 'sami', device: { bluetooth: printer, print } });
  await t.open('core-setting');
  expect(t.shown()).toContain('Van printer');
  await t.tap('testPrint');
  expect(t.message()).toBe('printerNeedsOtherDevice');
  await t.tap('ok');
  await t.tap('printer');
  await t.pick('Belt printer');
  await t.tap('testPrint');
  expect(printer.address).toBe('00:1B:35:0C:4A:77');
  expect(pagesOf(printer.bytes)).toMatchObject([{ width: 384, height: 192 }]);
  // The choice is also stored as `ChosenPrinterID`, and has to outlast the download. Once the
  // company forbids choosing, its own printer is back and the row loses its key, so the tap finds
  // nothing.
  await t.run(() => t.app.sync.fullSync());
  expect(t.shown()).toContain('Belt printer');

  t.company.setSetting('AllowChangePrinter', 0);
  await t.run(() => t.app.sync.fullSync());
  expect(t.shown()).toContain('Van printer');
  await expect(t.tap('printer')).rejects.toThrow('There is no "printer"');
});

test('the user can look for a new version, and is told what came of it', async () => {
  const updates = new TestBrowserUpdates();
  const t = await startTestApp({ user: 'sami', device: { updates } });
  await t.open('core-setting');
  await t.tap('version');
  expect(t.message()).toBe('versionIsCurrent');
  await t.tap('ok');
  updates.found = 'no network';
  await t.tap('version');
  expect(t.message()).toBe('updateNotLooked');
  await t.tap('ok');
  updates.found = 'fetching';
  await t.tap('version');
  expect(t.shown()).toContain('A new version is on its way');
  // A download that fails takes the notice away and leaves the row open for another look; `found`
  // still says `fetching`, so the next tap starts one again.
  updates.finish(false);
  await t.wait();
  expect(t.shown()).not.toContain('A new');
  await t.tap('version');
  updates.finish();
  await t.wait();
  expect(t.shown()).toContain('New version ready');
});
