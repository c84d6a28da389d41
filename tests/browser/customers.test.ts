/*
 * Adds a customer, finds him in the list and on the map, and moves his position by dragging, all
 * after the network is cut. What the later steps need is therefore fetched beforehand: download,
 * sign-in and installation come before `offline`. The name typed for the new customer is what the
 * searches look for afterwards.
 */
import { expect, test } from 'vitest';
import type { CustomerListController } from '../../src/visits/customer-list/CustomerListController.ts';
import { openBrowser } from './browser.ts';

const SHOP = { latitude: 24.7454, longitude: 46.6417 };

test('a customer is added in his shop, found on the map and moved there, without a network', async () => {
  const t = await openBrowser();
  await t.context.grantPermissions(['geolocation']);
  // The browser reports this place as its own; the last check measures the move against it.
  await t.context.setGeolocation(SHOP);
  await t.firstDownload();
  await t.signIn();
  // Has to be complete before the network goes, or the app could not be served from the device.
  await t.installed();
  await t.offline();
  await t.run((app) => void app.core.addPanelModal('tolka-startjourney', { StartJourneyBarcode: 'test' }));
  await t.tap('ok');

  await t.tap('tolka-customernew');
  await t.sees('Missing: Name');
  await t.isAccessible();
  await t.tap('GeoID');
  await t.isAccessible();
  await t.tap('Confirm');
  await t.tap('Map');
  await t.isAccessible();
  await t.tap('General');
  for (const name of ['CustomerDescLan1', 'CustomerDescLan2']) await t.type(name, 'Lucky Corner');
  await t.type('CustomerMobile1', '0555123456');
  await t.tap('ok');
  await t.sees('Lucky Corner');

  await t.run((app) => void app.core.addPanel('tolka-customerlist'));
  await t.tap('CustomerListButton');
  await t.tap('titlebarSearch');
  await t.type('searchField', 'lucky');
  await t.touch(t.page.locator('.pin [key=marker]'));
  await t.sees('Close the open visit first');
  await t.isAccessible();
  await t.tap('searchCancelButton');
  await t.tap('CustomerListButton');
  await t.tap('AllCustomers');
  await t.tap('titlebarSearch');
  await t.type('searchField', 'lucky');
  await t.tap('gps');
  await t.isAccessible();
  await t.tap('edit');
  await t.sees('Move the map');
  await t.settled();
  // More than one map can be in the document; the last one is taken. Its box gives the page
  // coordinates that the mouse needs.
  const { x, y } = (await t.page.locator('.map').last().boundingBox())!;
  await t.page.mouse.move(x + 100, y + 200);
  await t.page.mouse.down();
  // The drag goes 60 pixels right and 60 down, so the middle of the map ends up further west and
  // north. The steps send moves in between, as a real drag does.
  await t.page.mouse.move(x + 160, y + 260, { steps: 5 });
  await t.page.mouse.up();
  await t.isAccessible();
  await t.tap('save');
  await t.tap('yes');

  /** How far he went north and west: the map was pulled the other way. */
  const moved = () =>
    t.page.evaluate((shop) => {
      const { app } = document.querySelector('#app') as Element & {
        app: { core: { activePanel: CustomerListController } };
      };
      const { Latitude, Longitude } = app.core.activePanel.position!.customer;
      // North of the shop means a latitude above 24.7454, west of it a longitude below 46.6417.
      return [Latitude! > shop.latitude, Longitude! < shop.longitude];
    }, SHOP);
  // Polled, because the new position need not be there as soon as `yes` is tapped.
  await expect.poll(moved).toEqual([true, true]);
});
