/*
 * Walks one browser through a day in order: the journey begins, customers and notes are opened, a
 * break is taken, and the journey ends. Accessibility is checked along the way. Panels that are
 * added from code are removed again before the next part, which goes on from what lay below.
 */
import { test } from 'vitest';
import { openBrowser } from './browser.ts';

test('the screens of the day from a break to the end of the journey can be used by everybody', async () => {
  const t = await openBrowser();
  // Set before the first download, so that the setting is there when the device asks for its data.
  t.company.setSetting('ChangeHHNote', 2);
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.tap('tolka-startjourney');
  await t.type('StartJourneyCode', '1234');
  await t.tap('ok');
  await t.sees('On the road');

  await t.run((app) => void app.core.addPanel('merch-standbycustomers'));
  await t.tap('SelectMerch');
  await t.pick();
  await t.tap('GetTodayRouteCustomers');
  await t.key('customer').waitFor();
  await t.isAccessible();
  await t.tap('Area');
  await t.tap('SelectArea');
  await t.tap('area');
  await t.isAccessible();
  await t.run((app) => void app.core.removePanel());

  await t.run((app) => void app.core.addPanel('tolka-customerinfo', { CustomerID: 101 }));
  await t.sees('Balance');
  await t.isAccessible();
  await t.run((app) => void app.core.removePanel());

  await t.run((app) => void app.core.addPanel('tolka-customernote'));
  await t.isAccessible();
  await t.tap('AddNote');
  await t.isAccessible();
  await t.run((app) => void app.core.removePanel());

  await t.tap('options');
  await t.tap('BreakTime');
  await t.type('BreakInOtPassword', '55');
  await t.tap('breakInOut');
  await t.tap('yes');
  await t.isAccessible();
  await t.tap('ok');
  await t.sees('Time left');
  await t.isAccessible();
  // The same field and button serve both ways: 55 began the break, 66 is typed while its time is
  // running.
  await t.type('BreakInOtPassword', '66');
  await t.tap('breakInOut');
  await t.tap('yes');
  await t.tap('ok');

  await t.tap('tolka-endjourney');
  await t.isAccessible();
  await t.type('EndJourneyCode', '4321');
  await t.tap('ok');
  await t.tap('Checked');
  await t.isAccessible();
  await t.tap('AddReason');
  await t.isAccessible();
});
