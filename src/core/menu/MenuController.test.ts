/*
 * Tests the menu inside a running test app: what it shows at each journey level, what it
 * remembers, and which screens and messages its entries lead to. The helpers move the user between
 * levels through the same settings and `setMenu` call that the app uses, or tap in the drawn menu.
 * The tests then read the menu store, the open panels, the message on top or the stored settings.
 * Each test starts its own app, so no state passes from one to the next.
 */
import { expect, test, vi } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { OfferedSurvey } from '../product/surveyGroups.ts';
import { MenuState } from './menuEntries.ts';

const screens = (t: TestApp): string[] => t.app.core.panels.map(({ panelCode }) => panelCode);
/**
 * The level is compared as well, because states are set on the entry of the current level. The `!`
 * only quiets the type: the result can be undefined, and the test of the field check counts on
 * that.
 */
const entryOf = ({ app: { menu } }: TestApp, code: string) =>
  menu.menuStore.find(({ MenuCode, MenuLevel }) => MenuCode === code && MenuLevel === menu.menuLevel)!;
/**
 * `rows` holds what the filter lets through, `allRows` every entry of the user.
 */
const shownCodes = ({ app }: TestApp): string[] => app.menu.menuStore.rows.map(({ MenuCode }) => MenuCode);

/** As the visits do it; 0 leaves the customer. */
async function visit({ app }: TestApp, customerId: number): Promise<void> {
  // The customer must be stored first: `setMenu` reads this setting to load his record and to find
  // the states kept under his number.
  await app.data.transaction((tx) => tx.setSetting('VisitCustomerID', customerId));
  await app.menu.setMenu(customerId ? 3 : 2);
}

/** Opens the menu and taps in it; the menu itself takes taps only after more than 3 whole seconds. */
async function tapMenu(t: TestApp, key: string): Promise<void> {
  if (!t.app.menu.isShown) await t.tap('options');
  await t.wait(1000);
  await t.tap(key);
}

test('what is done at a customer is remembered for him alone, for the day, also after a restart', async () => {
  const t = await startTestApp({ user: 'sami' });
  await visit(t, 12);
  t.app.menu.setMenuOperationState('sales-order', MenuState.Finished);
  // A code without an entry at this level is ignored, so it leaves nothing in the stored states
  // checked below.
  t.app.menu.setMenuOperationState('no-such-code', MenuState.Finished);
  // States are stored under customer and code. For customer 15 the key is '15_sales-order', which
  // is not there, so the entry falls back to Enabled.
  await visit(t, 15);
  expect(entryOf(t, 'sales-order').MenuOperationState).toBe(MenuState.Enabled);
  await visit(t, 12);
  expect(entryOf(t, 'sales-order').MenuOperationState).toBe(MenuState.Finished);
  expect(Object.keys(t.app.core.getObjectSetting('MenuState', {}))).toEqual(['12_sales-order']);

  await visit(t, 0);
  // The date is checked once on the old day and once after the clock has moved by 24 hours. Only
  // the change between the two clears the state of customer 12.
  await t.app.tolka.checkChangeDate();
  t.setClock(new Date(Date.now() + 24 * 60 * 60_000));
  await t.app.tolka.checkChangeDate();
  await visit(t, 12);
  expect(entryOf(t, 'sales-order').MenuOperationState).toBe(MenuState.Enabled);
});

test('an entry that cannot be used says why and opens nothing', async () => {
  const t = await startTestApp({ user: 'sami' });
  await visit(t, 12);
  entryOf(t, 'merch-marketsurvey').MenuIsBlocked = 1;
  // The block was set on the entry by hand, so the states that depend on it have to be worked out
  // again before the menu is opened.
  t.app.menu.refreshMenuStatus();
  await tapMenu(t, 'shop');
  expect(t.shown()).toContain('Opens after “Price check”');
  await tapMenu(t, 'merch-sideimage');
  expect(t.message()).toBe('lockedOperation');
  await t.tap('ok');
  await tapMenu(t, 'merch-marketsurvey');
  expect(t.message()).toBe('disabledOperation');
  await t.tap('ok');

  // A customer whom the company has not confirmed yet.
  const synchronization = { ...entryOf(t, 'sales-invoice'), MenuCode: 'core-synchronization' };
  // Calling `SwitchMenu` directly passes by the time limit on taps. It is not awaited, as the
  // message is checked while it is still open.
  void t.app.menu.SwitchMenu(synchronization);
  await t.wait(0);
  expect(t.message()).toBe('OperationNotAllowedForNewCustomers');
  expect(screens(t)).toEqual(['tolka-home']);
});

test('a second tap counts only when more than 3 whole seconds have passed', async () => {
  const t = await startTestApp({ user: 'sami' });
  const { menu } = t.app;
  const taken: string[] = [];
  // Replaced so that no screen opens and only the taps that get through are noted.
  menu.SwitchMenu = async ({ MenuCode }) => void taken.push(MenuCode);
  // The taps come at 0, 3999, 4000 and 5000 ms. At 3999 only 3 whole seconds have passed, so the
  // tap is refused; at 4000 it is taken. This also shows that a refused tap does not start the
  // time anew, or the one 1 ms later would be refused too.
  for (const milliseconds of [0, 3999, 1, 1000]) {
    await t.wait(milliseconds);
    await menu.onMenuListItemTap({ ...entryOf(t, 'tolka-startjourney'), MenuCode: `after ${milliseconds}` });
  }
  expect(taken).toEqual(['after 0', 'after 1']);
});

test('folders open in their place, one way at a time; tabs show the rest', async () => {
  const t = await startTestApp({ user: 'sami' });
  const main = [
    'tolka-startjourney',
    'stock',
    'money',
    'notifications-notificationlist',
    'core-synchronization',
    'tolka-EODSynch',
  ];
  expect(shownCodes(t)).toEqual(main);
  await tapMenu(t, 'stock');
  expect(shownCodes(t)).toContain('store-mystock');
  // The folder's entries are among the shown rows now, so the second tap sets the open folder back
  // to its parent and the list is as before.
  await tapMenu(t, 'stock');
  expect(shownCodes(t)).toEqual(main);
  await tapMenu(t, 'setting');
  expect(shownCodes(t)).toEqual(['helpButton', 'aboutButton', 'settingButton']);
});

test('a field check that the company does not want is neither shown nor waited for', async () => {
  const t = await startTestApp({ user: 'sami', settings: { PreFieldCheckMode: 3 } });
  await t.app.data.transaction(async (tx) => {
    await tx.executeSql(
      "UPDATE bfrdHHUserMenu SET MenuCode = 'PreFieldCheck' WHERE MenuCode = 'store-stocktaking'",
    );
    // Reads through the same transaction, so the menu is built from the row changed just above.
    await t.app.menu.refreshMenu(tx);
  });
  expect(entryOf(t, 'PreFieldCheck')).toBeUndefined();
  // `refreshMenu` drops the check before it works out the states, so this entry finds nothing to
  // wait for.
  expect(entryOf(t, 'store-stockunloadrequest').MenuOperationState).toBe(MenuState.Enabled);
});

test('a user without a menu can synchronise at every level', async () => {
  const t = await startTestApp({ user: 'sami' });
  const { data, menu } = t.app;
  await data.transaction(async (tx) => {
    await tx.executeSql('DELETE FROM bfrdHHUserMenu');
    await menu.refreshMenu(tx);
  });
  // The entry that replaces an empty menu must exist at each level. Without it `setMenu` would
  // find no tab with entries and show the settings instead.
  for (const level of [1, 2, 3]) {
    await menu.setMenu(level);
    expect(shownCodes(t)).toEqual(['core-synchronization']);
  }
});

test('signing out asks before it closes screens, and waits for the end of a visit', async () => {
  const t = await startTestApp({ user: 'sami' });
  await visit(t, 12);
  await tapMenu(t, 'logoutButton');
  expect(t.message()).toBe('SignOutFromLevel3');
  await t.tap('ok');
  await tapMenu(t, 'BreakTime');
  expect(t.message()).toBe('CantStartBreakFromCustomerlevel');
  await t.tap('ok');
  t.app.menu.setMenuWidth(0);
  await visit(t, 0);

  // A second home screen under another code gives signing out something to close, which is why it
  // asks.
  await t.app.core.addPanel('tolka-home.{second: 1}');
  await tapMenu(t, 'logoutButton');
  expect(t.message()).toBe('closeAllOpenedScreens');
  await t.tap('no');
  expect(screens(t)).toHaveLength(2);
  await tapMenu(t, 'logoutButton');
  await t.tap('yes');
  // After the yes the added screen is gone, and the sign-in lies on top of the first home screen.
  expect(screens(t)).toEqual(['tolka-home', 'core-login']);
  expect(t.app.core.getSetting('login')).toBe('0');
});

test('the screens that come with a level open once the user is signed in', async () => {
  const company = createCompany();
  company.setSetting('ScreenAfterStartJourneyControl', 2);
  const t = await startTestApp({ company });
  const { core, customer, menu } = t.app;
  // Nothing really opens from here on; the test looks only at the calls. So the route list never
  // becomes the active panel either.
  const opened = vi.spyOn(core, 'addPanel').mockResolvedValue(undefined);
  await menu.setMenu(2);
  // The level has changed, but nobody is signed in yet, so the route list is held back.
  expect(opened).not.toHaveBeenCalled();
  core.setSetting('login', 1);
  await menu.setMenu(2, { ignorePosition: true });
  expect(opened).toHaveBeenLastCalledWith('tolka-customerlist', {
    ignorePosition: true,
    ScreenAfterStartJourney: true,
  });

  // One empty survey is enough, because the menu looks only at whether the list has entries.
  vi.spyOn(customer, 'getCustomerPreActivitySurveyGroupData').mockResolvedValue([{} as OfferedSurvey]);
  await visit(t, 12);
  const survey = ['merch-marketsurvey.{featureCode:"PA"}', { CustomerID: 12, featureCode: 'PA' }] as const;
  expect(opened).toHaveBeenLastCalledWith(...survey);
  core.setSetting('_LastPreActivitySurveyDate', core.getDate());
  await visit(t, 12);
  // The two calls are the route list and the first survey. With the date of the last survey
  // stored, this visit adds none.
  expect(opened).toHaveBeenCalledTimes(2);
});

test('an entry keeps its mark until all are taken off', async () => {
  const t = await startTestApp({ user: 'sami' });
  const marks = () => t.app.menu.menuStore.allRows.filter((entry) => entry.MenuChecked === 1).length;
  const { MenuCode } = t.app.menu.menuStore.allRows[0]!;
  t.app.menu.setMenuChecked(MenuCode, 1);
  // Without a code the marks are read back from the setting, so the one stored above must come out
  // again.
  t.app.menu.setMenuChecked();
  expect(marks()).toBe(1);
  t.app.menu.clearMenuChecked();
  // Clearing has to empty the setting too, otherwise this call would bring the mark back.
  t.app.menu.setMenuChecked();
  expect(marks()).toBe(0);
});
