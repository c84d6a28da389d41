/*
 * Signs in through the running login screen by taps, typing and scans, and reads the outcome from
 * the open panels, the messages, the menu level and the local database. Each test starts an app of
 * its own, whose options set the role, the settings or the device. What a test presupposes, such
 * as a password changed on the device, is written to the database or to the company's data before
 * the step that reads it. A message is tapped away before the next scan, because the login ignores
 * scans while a modal is open.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { LoginController } from './LoginController.ts';

const screens = (t: TestApp): string[] => t.app.core.panels.map(({ panelCode }) => panelCode);
/**
 * The cast holds only while the login is the active panel, so it is read before a sign-in
 * succeeds.
 */
const loginOf = (t: TestApp): LoginController => t.app.core.activePanel as LoginController;

test('only the right user with his password gets in, and what he chose stays after a mistake', async () => {
  const t = await startTestApp();
  await t.tap('login');
  expect(t.message()).toBe('SelectUser');
  await t.tap('ok');
  await t.tap('userName');
  await t.pick('Sami Haddad');
  await t.tap('login');
  expect(t.message()).toBe('InsertPassword');
  await t.tap('ok');
  await t.type('password', '2222');
  await t.tap('login');
  expect(t.message()).toBe('InvalidUser');
  await t.tap('ok');
  expect(screens(t)).toEqual(['tolka-home', 'core-login']);
  // The refused password keeps its focus with all four characters selected, so that typing again
  // replaces it.
  const field = document.activeElement as HTMLInputElement;
  expect([field.getAttribute('key'), field.selectionStart, field.selectionEnd]).toEqual(['password', 0, 4]);

  // The same password as 1111, in Arabic-Indic digits.
  await t.type('password', '١١١١');
  await t.tap('login');
  expect(screens(t)).toEqual(['tolka-home']);
  expect(t.shown()).toContain('Sami Haddad');
  expect(t.app.menu.menuLevel).toBe(1);
  expect(['login', 'HHUserID'].map((name) => t.app.core.getSetting(name))).toEqual(['1', '1']);
});

test('Enter after the password arrives from the form and as a scan: one login, and the home screen stays', async () => {
  const t = await startTestApp();
  await t.scan('sami');
  await t.type('password', '1111');
  const before = (await t.rows('SELECT Id FROM bfruHHUserLog')).length;
  // Not awaited, so that Enter arrives while this sign-in still runs. `#isSigningIn` then drops
  // the second attempt, and the log grows by one row, not two.
  t.app.core.readBarcode('1111');
  await t.press('Enter', 'password');
  expect(screens(t)).toEqual(['tolka-home']);
  expect(await t.rows('SELECT Id FROM bfruHHUserLog')).toHaveLength(before + 1);
});

test('a scan that names nobody is refused', async () => {
  const t = await startTestApp();
  await t.scan('nobody');
  expect(t.message()).toBe('InvalidBarcode');
  expect(loginOf(t).userRecord).toBeUndefined();
});

test('a cashier goes straight to the one customer he serves', async () => {
  const t = await startTestApp({ role: 'cashier' });
  await t.scan('carla');
  // For the owner type POS, readBarcode returns before it looks for a user, so the cashier has to
  // be picked from the list.
  expect(loginOf(t).userRecord).toBeUndefined();
  await t.tap('userName');
  await t.pick('Carla');
  await t.type('password', '5555');
  await t.tap('login');
  expect(screens(t)).toEqual(['tolka-home']);
  expect(t.app.menu.menuLevel).toBe(3);
});

test('a cashier whose customer is missing is offered a synchronisation', async () => {
  // No customer has this number, so the login asks for a synchronisation. It removes its own panel
  // only once the customer is found, which is why it is still there after "no".
  const t = await startTestApp({ role: 'cashier', settings: { POSCustomerID: 999_999 } });
  await t.tap('userName');
  await t.pick('Carla');
  await t.type('password', '5555');
  await t.tap('login');
  expect(t.message()).toBe('posDefinitionError');
  await t.tap('no');
  expect(screens(t)).toEqual(['tolka-home', 'core-login']);
});

test('a merchandiser with a plan begins on the road, but goes on with a visit that is open', async () => {
  const t = await startTestApp({ role: 'merchandiser', settings: { MerchandiserJourneyPlanMode: 2 } });
  await t.signIn('maya');
  expect(t.app.menu.menuLevel).toBe(2);
  // The stored customer and menu level 3 stand for a visit that was open when the app closed.
  // Without them the plan would set level 2 again, as at the first sign-in.
  await t.app.data.transaction((tx) => tx.setSetting('VisitCustomerID', 101));
  await t.app.menu.setMenu(3);
  await t.restart();
  await t.signIn('maya');
  expect(t.app.menu.menuLevel).toBe(3);
});

test('a password that was changed here holds until the company has it', async () => {
  const t = await startTestApp();
  const own = await t.app.device.decodePassword('mine', 1);
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruConfig: [{ ConfigCode: 'ChangePassword', ConfigID: 1, ConfigFieldNText1: own }],
    }),
  );
  // The first scan chooses the user and the second is his password. The changed one replaces 1111
  // at once. After the refusal he stays chosen, so the next scan is again taken as a password.
  await t.scan('sami');
  await t.scan('1111');
  expect(t.message()).toBe('InvalidUser');
  await t.tap('ok');
  await t.scan('mine');
  expect(screens(t)).toEqual(['tolka-home']);
});

test('a password that was stored before each user had a form of his own still opens', async () => {
  const t = await startTestApp();
  const first = 'Vle0+KzkttI02a4Aj9VErt0d1CxgbNs9PsVs+0vFeBY=';
  // Without a WHERE all users get the same stored value, so it cannot depend on who signs in.
  await t.app.data.transaction((tx) => tx.executeSql('UPDATE bfrdHHUser SET HHUserPassword = ?', [first]));
  await t.signIn('sami');
  expect(screens(t)).toEqual(['tolka-home']);
});

test('the app of the approvals has no home: its login leaves nothing but the requests', async () => {
  const t = await startTestApp({ hhType: 'KyAC', user: 'sami' });
  // The login removes the home panel as well before it adds the list of requests. A panel left
  // behind would appear here by its code.
  expect(screens(t).filter((code) => code !== 'supervisor-accesscardrequest')).toEqual([]);
});

test('refreshing the users brings their new passwords, but not back the one that was changed here', async () => {
  // With a mode other than 1 the chosen user stays chosen after a refresh; with 1 he would have to
  // be picked again.
  const t = await startTestApp({ settings: { ChangePasswordMode: 2 } });
  await t.app.data.transaction(async (tx) => {
    await tx.executeSql("DELETE FROM bfrdHHUser WHERE HHUserName = 'walid'");
    await tx.executeSql("UPDATE bfrdHHUser SET HHUserPassword = 'old', IsFirstLogin = 1");
    await tx.executeSql(
      "INSERT INTO bfruConfig (ConfigCode, ConfigID, ConfigFieldNText1, _IsUploaded) VALUES ('ChangePassword', 2, 'own', 1)",
    );
  });
  await t.scan('sami');
  await t.type('password', 'typed');

  // The failure holds for one request: the second tap on Refresh gets its answer. Until then all
  // six users keep the password "old".
  t.company.fail('GetOwnerHHUsers', 'drop');
  await t.tap('Refresh');
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  expect(await t.rows("SELECT Id FROM bfrdHHUser WHERE HHUserPassword = 'old'")).toHaveLength(6);

  await t.tap('Refresh');
  expect(t.message()).toBeUndefined();
  const { userStore, userRecord, hhUserPassword } = loginOf(t);
  // Walid was deleted above, and the refresh does not bring him back.
  expect(userStore.rows.map(({ HHUserName }) => HHUserName)).toEqual([
    'sami',
    'maya',
    'huda',
    'carla',
    'omar',
    'nadia',
  ]);
  expect(userStore.find(({ HHUserID }) => HHUserID === 2)?.HHUserPassword).toBe('own');
  expect(userRecord).toMatchObject({ HHUserName: 'sami', IsFirstLogin: 1 });
  // The user is kept, but what he had typed is not: taking him anew empties the password.
  expect(hhUserPassword).toBe('');
  await t.scan('1111');
  expect(screens(t)).toEqual(['tolka-home']);
});

test('a password that the company gives anew holds, once it has had the one that was changed here', async () => {
  const t = await startTestApp();
  const choose = async (password: string) => {
    const HHUserPassword = await t.app.device.decodePassword(password, 1);
    t.company.change((data) => Object.assign(data.get('bfrdHHUser')![0]!, { HHUserPassword }));
    await t.tap('Refresh');
  };
  const own = await t.app.device.decodePassword('mine', 1);
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruConfig: [{ ConfigCode: 'ChangePassword', ConfigID: 1, ConfigFieldNText1: own, _IsUploaded: 1 }],
    }),
  );
  // The order matters. The company first sends back the very password that was chosen here, which
  // settles the local change; only then does a different one count. Sent straight away, it would
  // lose to the local one, as for user 2 in the refresh test above.
  await choose('mine');
  await choose('anew');
  await t.scan('sami');
  await t.scan('anew');
  expect(screens(t)).toEqual(['tolka-home']);
});

test('a refresh that would leave nobody to sign in changes nothing', async () => {
  const t = await startTestApp();
  // Neither an empty list nor one with only a user unknown to the device may replace the users, or
  // nobody could sign in any more.
  for (const sent of [[], [{ HHUserID: 99, HHUserName: 'nobody' }]]) {
    t.company.change((data) => data.set('bfrdHHUser', sent));
    await t.tap('Refresh');
    expect(t.message()).toBe('noUsersSent');
    await t.tap('ok');
  }
  await t.signIn('sami');
  expect(screens(t)).toEqual(['tolka-home']);
});

test('a refresh without a password leaves the user the one he has', async () => {
  const t = await startTestApp();
  t.company.change((data) =>
    data.set('bfrdHHUser', [{ HHUserID: 1, HHUserName: 'sami', HHUserPassword: null, CanExpired: false }]),
  );
  await t.tap('Refresh');
  expect(t.message()).toBeUndefined();
  await t.signIn('sami');
  expect(screens(t)).toEqual(['tolka-home']);
});

test('on a desktop the pictures go round, by themselves and by swipes', async () => {
  const t = await startTestApp({ device: { deviceType: 'Desktop' } });
  const login = loginOf(t);
  const shown = [login.defaultImg];
  for (const direction of ['right', 'left', 'up', 'left'] as const) {
    login.onLoginBackgroundLabelSwipe({ direction });
    shown.push(login.defaultImg);
  }
  // Each wait lasts as long as one picture stays, so it brings one turn.
  for (const milliseconds of [4000, 4000]) {
    await t.wait(milliseconds);
    shown.push(login.defaultImg);
  }
  // Starting at 1, a swipe to the right steps back to index -1, the last picture, 3. Left goes on
  // from 3 to 1, up does nothing, and left gives 2. The two turns by time give 3 and, past the
  // end, 1.
  expect(shown).toEqual([1, 3, 1, 1, 2, 3, 1]);
});
