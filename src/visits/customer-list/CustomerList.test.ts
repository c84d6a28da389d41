/*
 * Drives the customer list in a test app through taps, typing and scans, and checks the rows, the
 * open panels, the messages and the logged actions. Most tests begin with `openList`, which starts
 * the journey before it opens the list, and then read the controller's store beside the visible
 * text. They cover visits, search, distances, barcodes, the unclosed day, the map, the list as a
 * picker, and printing. Time matters in some of them, because a quick second tap is ignored.
 */
import { describe, expect, test, vi } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { CustomerListController } from './CustomerListController.ts';

/**
 * Puts the list in the order of the route, on which the tests that speak of a first or next
 * customer rely.
 */
const BY_SEQUENCE = { DefaultSortingInJourneyPlanAndRouteScreens: 2 };

/** The salesman on the road, before his route list. */
async function openList(
  settings?: Record<string, string | number>,
  config: object = {},
): Promise<{ t: TestApp; list: CustomerListController }> {
  const t = await startTestApp({ user: 'sami', settings });
  await t.startJourney();
  await t.open('tolka-customerlist', config);
  return { t, list: t.app.core.getViewController('tolka-customerlist') as CustomerListController };
}

/**
 * Reads `rows`, what the list shows after filter and search; `allRows` holds the customers
 * regardless of that.
 */
const names = (list: CustomerListController) => list.customerStore.rows.map((row) => row.CustomerDescLan1);
const screens = ({ app }: TestApp) => app.core.panels.map(({ panelCode }) => panelCode);

test('the next customer of the route is visited with one tap, and the list makes room', async () => {
  const { t, list } = await openList(BY_SEQUENCE);
  const [first, second] = names(list);
  expect(t.shown()).toContain(`Start visit ${first}`);

  // The tap on a row only selects the customer and moves the start key to him; the visit begins
  // with the second tap.
  await t.tap('customer', second!);
  expect(t.shown()).toContain(`Start visit ${second}`);
  await t.tap('VisitCustomer');

  // The visit has begun, and the list is gone from the panels, so only the home screen is left.
  // The log keeps the customer's id as text, hence the `String` below.
  expect(t.app.menu.menuLevel).toBe(3);
  expect(screens(t)).toEqual(['tolka-home']);
  expect(await t.rows('SELECT HHLogCustomCharField1 AS id FROM bfruHHUserLog WHERE HHActionID = 13')).toEqual(
    [{ id: String(list.customerData!.CustomerID) }],
  );
});

test('what the van holds for a customer is told after his visit too, and before he is left', async () => {
  const t = await startTestApp({ user: 'sami', settings: BY_SEQUENCE });
  await t.visitCustomer('Saj Corner Bakery');
  await t.tap('exitCustomer');
  expect(t.shown()).toContain('3 deliveries still wait for this customer.');
  await t.tap('yes');
  await t.open('tolka-customerlist');
  // `[^·]*` cannot run past the next dot, so each notice has to stand in the row of the customer
  // named before it.
  expect(t.shown()).toMatch(
    /Saj Corner Bakery [^·]* · \S+ \S+ Delivery waiting .* Museum Café [^·]* · \S+ \S+ Gift waiting/,
  );
});

test('who brings no orders is not told to', async () => {
  const t = await startTestApp({ user: 'maya' });
  await t.visitCustomer('Saj Corner Bakery');
  await t.run(() => t.app.menu.confirmExitCustomer());
  // The whole text is compared, so any additional reminder about orders would fail the test.
  expect(t.shown()).toBe('Leave the customer? Stay Leave');
});

test('a second tap two seconds later is a slip, one after five is not', async () => {
  const { t, list } = await openList();
  // The record is marked as having a delivery, so that a tap on `Delivery` has something to open.
  const record = { ...list.current!, IsOrderDelivery: 1 as const };
  // A tap counts as answered when another panel has come to the front. That panel is removed
  // again, so each tap starts from the list.
  const tapAfter = async (seconds: number) => {
    await t.wait(seconds * 1000);
    list.run(() => list.onCustomerListItemTap({ key: 'Delivery', record }));
    await t.wait(0);
    const hasAnswered = t.app.core.activePanel !== list;
    if (hasAnswered) t.app.core.removePanel();
    return hasAnswered;
  };
  // The waits add up: the taps fall at 0, 2 and 7 seconds. The last one comes five seconds after
  // the slip and seven after the tap that was answered.
  expect([await tapAfter(0), await tapAfter(2), await tapAfter(5)]).toEqual([true, false, true]);
});

test('the title bar searches all customers and gives the filter back', async () => {
  const { t, list } = await openList();
  await t.tap('Delivery');
  const waiting = names(list);
  expect(waiting).toHaveLength(4);

  await t.tap('titlebarSearch');
  await t.type('searchField', 'MALAZ');
  expect(names(list)).toContain('Stadium Grocery'); // by its area
  expect(t.shown()).toContain(`${list.customerStore.count} of 60 customers`);
  // The search word ends in a different letter from the name that it must find, so both spellings
  // of the Arabic ending have to count as equal.
  t.app.core.changeLanguageTo('ar');
  await t.type('searchField', 'مقهي');
  expect(t.shown()).toContain('مقهى');
  t.app.core.changeLanguageTo('en');
  await t.type('searchField', 'nobody has this name');
  expect(t.shown()).toContain('No customer found');
  // Cancelling must bring back the four customers of the `Delivery` filter, not the whole list.
  await t.tap('searchCancelButton');
  expect(names(list)).toEqual(waiting);
});

test('beside the list a search ends with its own key', async () => {
  const { t, list } = await openList();
  await t.type('customerSearch', 'hilal');
  expect(names(list)).toEqual(['Al Hilal Grocery']);
  // The key is the element right after the search field, and has no name of its own to tap by.
  document.querySelector<HTMLElement>('[key=customerSearch] + .tool')!.click();
  expect(names(list).length).toBeGreaterThan(1);
});

test('distances follow the salesman; without a position nobody is nearby', async () => {
  const { t, list } = await openList();
  await t.tap('NearbyCustomers');
  expect(t.shown()).toContain('Your position is unknown');

  // The salesman is put exactly where the customer at index 20 is, who must then lead the list at
  // 0 m.
  const { Latitude, Longitude, CustomerDescLan1 } = list.customerStore.allRows[20]!;
  t.app.device.lastPosition = { latitude: Latitude!, longitude: Longitude!, LivePosition: true };
  await t.run(() => list.refreshCustomerList());
  expect(names(list)[0]).toBe(CustomerDescLan1);
  const distances = list.customerStore.rows.map(({ Distance }) => Distance!);
  // `toSorted` returns a copy; sorting in place would compare the array with itself and could not
  // fail.
  expect(distances).toEqual(distances.toSorted((a, b) => a - b));
  // The distance that follows has to end in 0, as with 40 m or 350 m.
  expect(t.shown()).toMatch(/ 0 m .* \d+0 m /);
});

describe('a scanned barcode', () => {
  test('starts the visit of its customer', async () => {
    const { t, list } = await openList();
    const { CustomerID, CustomerBarcode } = list.customerStore.allRows[30]!;
    await t.scan(`C${CustomerBarcode}`);
    expect(t.app.core.getIntSetting('VisitCustomerID')).toBe(CustomerID);
  });

  test('only shows him while another customer is visited', async () => {
    const { t, list } = await openList();
    // Sets the level of a running visit directly, without visiting anybody. The scan may then
    // select the customer, but the two panels, home and list, must stay as they are.
    t.app.core.setSetting('menuLevel', 3);
    const customer = list.customerStore.allRows[30]!;
    await t.scan(`C${customer.CustomerBarcode}`);
    expect([list.current, t.message(), screens(t).length]).toEqual([customer, undefined, 2]);
  });

  // The three cases are a number without the leading C, the C without a number, and a C with a
  // number that belongs to nobody.
  test.each(['880101', 'C', 'C1'])('"%s" is no customer', async (scan) => {
    const { t } = await openList();
    await t.scan(scan);
    expect(t.message()).toBe('CustomerNotFound');
  });

  test.each([
    [2, [['tolka-endjourney', { EndJourneyBarcode: 'C880101' }]]],
    [1, []],
  ])('may end the journey where the list follows its start (%i)', async (control, opened) => {
    const { t } = await openList({ ScreenAfterStartJourneyControl: control, EndJourneyBarcode: 'C880101' });
    // Dialogs are recorded and not opened. Other dialogs may be asked for as well, so the calls
    // are filtered by their code.
    const dialogs = vi.spyOn(t.app.core, 'addPanelModal').mockResolvedValue(undefined);
    await t.scan('C880101');
    expect(dialogs.mock.calls.filter(([code]) => code === 'tolka-endjourney')).toEqual(opened);
  });
});

test('a day that was not closed comes before a visit, but not before a look at the route', async () => {
  const { t, list } = await openList({ HHEndOfDayPolicy: 1 });
  t.app.core.setSetting('DateIsChanged', 1);
  await t.tap('VisitCustomer');
  // The refused visit leaves the level at 2 and notes that the journey must end.
  expect([t.message(), t.app.tolka.MustEndJourney, t.app.menu.menuLevel]).toEqual(['MustDoEODSynch', 1, 2]);
  await t.tap('ok');

  list.config = { option: 'myRoute' };
  // Five seconds have to pass, or the second tap on the same key could be taken for a slip.
  await t.wait(5000);
  await t.tap('VisitCustomer');
  expect(t.app.menu.menuLevel).toBe(3);
});

test('from the map a visit begins under the same conditions', async () => {
  const { t, list } = await openList({ HHEndOfDayPolicy: 1 });
  await t.tap('CustomerListButton');
  await t.tap('titlebarSearch');
  await t.type('searchField', 'Stadium Grocery');
  await t.tap('marker');
  expect(t.shown()).toMatch(/Stadium Grocery .* Al Malaz/);
  t.app.core.setSetting('DateIsChanged', 1);
  await t.tap('VisitCustomer');
  expect(t.message()).toBe('MustDoEODSynch');
  await t.tap('ok');

  // With the day in order again, the same tap on the map starts the visit, which shows that only
  // the date stood in its way.
  t.app.core.setSetting('DateIsChanged', 0);
  await t.tap('VisitCustomer');
  expect(t.app.core.getIntSetting('VisitCustomerID')).toBe(list.customerData!.CustomerID);
});

test('as a picker it answers whom the user chose or scanned, even where the list is the home of the journey', async () => {
  const t = await startTestApp({ user: 'sami', settings: { ScreenAfterStartJourneyControl: 2 } });
  await t.startJourney();
  const before = screens(t);
  // The picker is opened first, then `way` acts on it, and only then is the answer awaited;
  // awaiting it earlier would never end, since nobody would have chosen yet.
  const pick = async (way: () => unknown) => {
    const config = { isSideImage: 1, width: '100%', height: '100%' } as const;
    const asked = await t.run(() => t.app.core.addPanelModal('tolka-customerlist', config));
    await way();
    return (await asked.answer)?.CustomerDescLan1;
  };
  const { CustomerBarcode } = (
    await t.rows<{ CustomerBarcode: string }>(
      "SELECT CustomerBarcode FROM bfrdCustomer WHERE CustomerDescLan1 = 'Museum Café'",
    )
  )[0]!;
  expect(await pick(() => t.tap('customer', 'Stadium Grocery'))).toBe('Stadium Grocery');
  expect(await pick(() => t.scan(`C${CustomerBarcode}`))).toBe('Museum Café');
  expect(await pick(() => t.tap('backButton'))).toBeUndefined();
  // Neither choosing nor scanning may start a visit here: panels and level are the same as before
  // the three picks.
  expect([screens(t), t.app.menu.menuLevel]).toEqual([before, 2]);
});

test('the back key leaves the list, unless it is the home of the journey', async () => {
  const { t, list } = await openList();
  expect(list.onBackButtonTap()).toBe(false);
  // A second app is started with the list as its home, where the back key is hidden and a tap on
  // it is held back with `true`.
  const { list: home } = await openList({ ScreenAfterStartJourneyControl: 2 });
  expect([home.onBackButtonTap(), home.titlebar?.hideBack]).toEqual([true, true]);
  await t.stop();
});

test('prints the route of the day in its order and logs the print', async () => {
  const { t } = await openList();
  // The print screen is replaced by a spy, so the test can take the configuration that the list
  // hands over and play the printer itself.
  const opened = vi.spyOn(t.app.core, 'addPanel').mockResolvedValue(undefined);
  await t.tap('Print');
  const [code, config] = opened.mock.lastCall as unknown as [string, PrintConfig];
  const { TodayRouteHeader, TodayRouteDetail } = config.printData;
  expect([code, config.LayoutDocID]).toEqual(['core-print', 15]);
  expect(TodayRouteHeader).toMatchObject([{ OwnerName: 'Sami Haddad', TotalTodayCustomer: 14 }]);
  // The sequence must run from 1 to 14 without gaps, matching the total in the header.
  expect(TodayRouteDetail.map(({ CustomerSequence }) => CustomerSequence)).toEqual(
    Array.from({ length: 14 }, (_, index) => index + 1),
  );

  // Reports a successful print by calling the callback as the print screen would; the log entry is
  // expected from that call.
  await t.app.data.transaction((tx) => config.callback(tx, true));
  expect(await t.rows('SELECT HHActionID FROM bfruHHUserLog WHERE HHActionID = 7')).toHaveLength(1);
});

/**
 * Describes just the parts of the configuration that the test reads.
 */
interface PrintConfig {
  LayoutDocID: number;
  printData: { TodayRouteHeader: object[]; TodayRouteDetail: { CustomerSequence: number }[] };
  callback: (tx: unknown, isPrinted: boolean) => Promise<unknown>;
}
