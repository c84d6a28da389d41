/*
 * Two pages in one browser context act as two devices that reach the same practice company. The
 * methods of `t` act on `t.page`, so the test changes sides by setting it to his page or to hers.
 * He asks for an approval, she grants it from her list, and his page learns of it.
 */
import { test } from 'vitest';
import { openBrowser } from './browser.ts';

test('a salesman and his supervisor, side by side in one browser', async () => {
  const t = await openBrowser();
  await t.firstDownload();
  await t.signIn('sami');
  const his = t.page;

  // By another name of this machine, the same browser is another device.
  t.page = await t.context.newPage();
  await t.page.goto(t.address.replace('localhost', 'huda.localhost'));
  await t.firstDownload();
  await t.signIn('huda');
  await t.tap('Salesman_106');
  await t.tap('Expand', 'Target');
  await t.tap('Expand', 'most sold');
  await t.isAccessible();
  await t.tap('supervisor-accesscardrequest');
  const hers = t.page;
  await t.isAccessible();
  await t.tap('request', 'Omar Khalil');
  await t.isAccessible();
  await t.tap('more');
  await t.isAccessible();
  await t.tap('ok');
  await t.tap('backButton');

  t.page = his;
  // The answer comes only after she has confirmed, so it is not awaited here; the page's title
  // carries it to the test.
  await t.run(({ core }) => {
    const details = { ACTransCode: 'EXDCUSTCREDIT', ACCustomField8: 1500 };
    void core.addPanelModal('tolka-accesscard', details).then((approval) => {
      document.title = approval ? 'He may' : 'He may not';
    });
  });
  await t.tap('request');

  t.page = hers;
  await t.tap('request', 'Sami Haddad');
  await t.tap('confirm');
  await t.tap('yes');
  await his.waitForFunction(() => document.title === 'He may');

  await t.tap('statisticsButton');
  await t.isAccessible();
  await t.tap('generatorButton');
  await t.isAccessible();
});
