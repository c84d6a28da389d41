import { test } from 'vitest';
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
