/*
 * Plays the list of colleagues' customers in a test app, with a sandbox company answering its
 * requests. The tests choose a colleague, fetch his customers of today or of an area, and then
 * visit one by a tap or a scan. A colleague has to be chosen before anything is fetched. Whether a
 * visit began shows in the menu level, which goes from 2 to 3, or in the settings and tables of
 * the device.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { StandByCustomersController } from './StandByCustomersController.ts';

async function openList(settings: Record<string, number> = {}) {
  const company = createCompany();
  // The settings go to the company before the app starts, so that the app has them from its first
  // data on.
  for (const [code, value] of Object.entries(settings)) company.setSetting(code, value);
  const t = await startTestApp({ user: 'sami', company });
  await t.startJourney();
  await t.open('tolka-customerlist');
  await t.tap('StandBy');
  // Looked up anew at each call, since the list may not be open yet, or no longer; it is then
  // undefined.
  const screen = () => t.app.core.getViewController('merch-standbycustomers') as StandByCustomersController;
  return { t, company, screen };
}

async function choose(t: TestApp, name: string): Promise<void> {
  await t.tap('SelectMerch');
  await t.pick(name);
}

const names = (screen: StandByCustomersController) =>
  screen.customerStore.rows.map(({ CustomerDescLan1 }) => CustomerDescLan1);

test("a colleague's customer is taken over, comes with a synchronisation, and is visited as one of his", async () => {
  const { t, screen } = await openList();
  await choose(t, 'Rami Khoury');
  await t.tap('GetTodayRouteCustomers');
  expect(names(screen())).toHaveLength(5);
  await t.tap('customer', 'Al Andalus Grocery');
  await t.tap('VisitCustomer');
  // The visit leaves the home panel as the only one: both lists that were open before are closed.
  expect([t.app.menu.menuLevel, t.app.core.panels.map(({ panelCode }) => panelCode)]).toEqual([
    3,
    ['tolka-home'],
  ]);
  expect(
    await t.rows(
      'SELECT HHLogCustomCharField1, HHLogCustomIntField1 FROM bfruHHUserLog WHERE HHActionID = 13',
    ),
  ).toEqual([{ HHLogCustomCharField1: '302', HHLogCustomIntField1: 3 }]);
});

test('a scan visits him too, and only whom the list shows', async () => {
  const { t } = await openList();
  await choose(t, 'Rami Khoury');
  await t.tap('GetTodayRouteCustomers');
  // This customer is not among the rows shown, so nothing is visited. The message has to be closed
  // before the next scan.
  await t.scan('C880306');
  expect(t.message()).toBe('CustomerNotFound');
  await t.tap('ok');
  await t.scan('C880302');
  expect(t.app.core.getIntSetting('VisitCustomerID')).toBe(302);
});

test('outside a journey a scan only shows him', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('merch-standbycustomers');
  await choose(t, 'Rami Khoury');
  await t.tap('GetTodayRouteCustomers');
  await t.scan('C880302');
  const { current } = t.app.core.activePanel as StandByCustomersController;
  expect(current?.CustomerID).toBe(302);
  // Without a journey the scan makes him the current one of the list, but his record is not
  // brought into the device's own table.
  expect(await t.rows('SELECT Id FROM bfrdCustomer WHERE CustomerID = 302')).toEqual([]);
});

test('what was fetched of one colleague goes when another is chosen; areas narrow the list', async () => {
  const { t, screen } = await openList();
  await choose(t, 'Rami Khoury');
  await t.tap('GetTodayRouteCustomers');
  await choose(t, 'Tariq Salem');
  // Choosing another colleague empties the list at once, before anything is fetched for him.
  expect(names(screen())).toEqual([]);

  await t.tap('Area');
  await t.tap('SelectArea');
  await t.tap('area');
  await t.tap('Confirm');
  await t.tap('GetAreaCustomers');
  expect(names(screen())).toHaveLength(5);
  const finest = screen().SelectedAreasData.at(-1)!;
  // Tapping the filter of the last selected area hides all five rows.
  await t.tap(`Filter_${finest.GeoID}_${finest.GeoLevelNo}`);
  expect(names(screen())).toEqual([]);
  await t.tap('backButton');
  expect(t.message()).toBe('cancelOrder');
  await t.tap('yes');
  expect(screen()).toBeUndefined();
});

test.each([
  ['the network is gone', 'InvalidConnection'],
  ['the company refuses', 'standbyRefused'],
])('nothing is visited when %s', async (_, message) => {
  const { t, company, screen } = await openList();
  await choose(t, 'Rami Khoury');
  await t.tap('GetTodayRouteCustomers');
  if (message === 'InvalidConnection') t.isOnline = false;
  // The original is kept before it is replaced, as the new function passes all other requests on
  // to it. Just the request that takes a customer over is refused.
  const { fetch } = company;
  company.fetch = async (input, init) =>
    String(input).endsWith('/AddSelectedOwnerStandbyCustomer')
      ? Response.json({ success: false, messageCode: 'CustomerNotFound' })
      : fetch(input, init);
  await t.tap('VisitCustomer');
  // The user sees standbyRefused, not the code in the company's answer. In both cases the menu
  // stays at 2 and the five rows remain, so he can try again.
  expect([t.message(), t.app.menu.menuLevel, screen().customerStore.count]).toEqual([message, 2, 5]);
});

test('where it needs an approval, the list opens with it, and the visit keeps it', async () => {
  const { t, screen } = await openList({ AllowVisitStandbyCustomers: 2 });
  expect(screen()).toBeUndefined();
  await t.approve('VSTSTANDBYCUS');
  await choose(t, 'Rami Khoury');
  await t.tap('GetTodayRouteCustomers');
  await t.tap('VisitCustomer');
  expect(t.app.menu.menuLevel).toBe(3);
  // The approval was given before there was a visit, yet its row carries a visit number: it is
  // written once the visit has one.
  expect(await t.rows('SELECT HHLogVisitNo > 0 AS IsOfVisit FROM bfruACReason')).toEqual([{ IsOfVisit: 1 }]);
});
