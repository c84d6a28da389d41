/*
 * Opens the dashboards of a supervisor with the pages behind their rows, and then checks that a
 * long list of salesmen is drawn only in part. Both tests go to the address of another user before
 * the download and the sign-in. The second replaces the answer of the server with a larger one
 * made from it.
 */
import { expect, test } from 'vitest';
import { openBrowser } from './browser.ts';

test('everybody can read the dashboards of a team, and the pages behind their rows', async () => {
  const t = await openBrowser();
  await t.page.goto(t.address.replace('localhost', 'huda.localhost'));
  await t.firstDownload();
  await t.signIn('huda');
  const dashboards = [
    ['teamytdsales'],
    ['worksummarydetails', 'Expand_106'],
    ['salestargetachievement', 'Expand_1'],
    ['promotionactivitydetails', 'promotionDetails_1'],
    ['salesbycategorydetails', 'Items_1'],
    ['salesmenstatusdetails', 'Visits_106'],
  ] as const;
  // A dashboard without a row, such as `teamytdsales`, is checked once; the others are checked
  // again after the tap on their row.
  for (const [code, row] of dashboards) {
    await t.page.evaluate((screen) => {
      const { app } = document.querySelector('#app') as Element & { app: import('../../src/app.ts').App };
      void app.core.addPanel(`supervisor-${screen}`);
    }, code);
    await t.isAccessible();
    if (!row) continue;
    await t.tap(row);
    await t.isAccessible();
  }
});

test('home draws those of hundreds of salesmen that are in view', async () => {
  const t = await openBrowser();
  // Registered before the page is opened, so that the download already gets the enlarged answer.
  await t.page.route('**/GetSupervisorDashboadData', async (route) => {
    // Other names of this machine only its browsers know.
    const url = route.request().url().replace('huda.localhost', '127.0.0.1');
    const response = await route.fetch({ url });
    const answer = await response.json();
    const [first] = answer.data;
    // The first salesman is copied 300 times. The index starts at 0, so the owners run from 1 to
    // 300, and each gets a key of his own.
    const data = Array.from({ length: 300 }, (_, OwnerID) => ({
      ...first,
      OwnerID: OwnerID + 1,
      NoOfAppearedSalesman: 300,
    }));
    await route.fulfill({ response, json: { ...answer, data } });
  });
  await t.page.goto(t.address.replace('localhost', 'huda.localhost'));
  await t.firstDownload();
  await t.signIn('huda');
  await t.key('Salesman_1').waitFor();
  await t.settled();
  // `count` does not wait, so the list has to be drawn and settled before. Fewer than 40 of the
  // 300 may be in the document.
  expect(await t.page.locator('[key^=Salesman_]').count()).toBeLessThan(40);
  // Scrolling on has to bring in the last salesman, who was not necessarily drawn before.
  await t.key('MyScoreboard').scrollIntoViewIfNeeded();
  await t.key('Salesman_300').waitFor();
});
