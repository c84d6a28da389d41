import { test } from 'vitest';
import { hostOf, users } from '../../sandbox/demo/users.ts';
import { openBrowser } from './browser.ts';

/** Some blocks show nothing as long as there is nothing to tell. */
const blocks = (t: Awaited<ReturnType<typeof openBrowser>>) =>
  t.page.locator('.blocks > *').filter({ visible: true }).first().waitFor();

/** Who travels sees home at the company, on the road and in a shop. */
const TRAVELS = ['salesman', 'supervisor', 'merchandiser'];

test.each(users.filter(({ role }) => role !== 'colleague'))(
  'everybody can use the home of a $role',
  async (user) => {
    // At a desk all blocks are open.
    const t = await openBrowser({ size: 'desktop' });
    await t.page.goto(t.address.replace('localhost', hostOf(user)));
    await t.firstDownload();
    await t.signIn(user.name);
    await blocks(t);
    await t.isAccessible();
    if (!TRAVELS.includes(user.role)) return;

    await t.run((app) => app.menu.setMenu(2));
    await t.key('tolka-customerlist').waitFor();
    await blocks(t);
    await t.isAccessible();
    await t.run(async ({ action, customer, data, menu }) => {
      await data.transaction(async (tx) => {
        const visited = await customer.getCustomer(tx, 101);
        await action.onVisitCustomer(tx, visited!);
      });
      await menu.setMenu(3);
    });
    await t.key('exitCustomer').waitFor();
    await blocks(t);
    await t.isAccessible();
  },
);
