/*
 * Takes one sale through Firefox from first download to arrival at the company, with the network
 * gone in between. The app must be installed before the network goes, as the reload has nothing
 * else to start from. The invoice and its photo then have to outlive a closed page before they are
 * sent.
 */
import { expect, test } from 'vitest';
import { findFirefox } from '../../scripts/browsers.mjs';
import { openBrowser } from './browser.ts';

test.skipIf(!findFirefox())(
  'a new phone with Firefox sells without a network, and its work arrives with its picture',
  async () => {
    const t = await openBrowser({ engine: 'firefox' });
    await t.firstDownload();
    await t.installed();
    await t.offline();
    await t.page.reload();
    await t.signIn();
    await t.tap('tolka-startjourney');
    await t.type('StartJourneyCode', '1234');
    await t.tap('ok');
    await t.sees('On the road');

    await t.run((app) => void app.core.addPanel('sales-invoice', { CustomerID: 102 }));
    await t.tap('item', 'Still water 600 ml');
    for (const key of ['1', 'ok', 'more', 'MoreInfo', 'VoucherImages', 'TakePicture', 'capture', 'confirm'])
      await t.tap(key);
    const shown = () =>
      t.page.locator('.photos img').evaluate((image: HTMLImageElement) => image.naturalWidth);
    // An image has a natural width only once it is decoded, so a broken picture would stay at 0.
    await expect.poll(shown).toBeGreaterThan(0);
    for (const key of ['Back', 'ok', 'Next', 'Next', 'yes']) await t.tap(key);
    await t.sees('Documents to send: 1');

    // Whoever closes the app finds everything again.
    await t.page.close();
    await t.open();
    await t.signIn();
    await t.sees('Documents to send: 1');
    await t.context.setOffline(false);
    await t.tap('synchronise');
    await t.tap('sync');
    await t.sees('Everything is up to date');
    expect(await t.company.uploaded('bfruInvoiceHeader')).toHaveLength(1);
    const [picture] = await t.company.uploaded('bfruVoucherPicturesData');
    const files = async () => (await t.company.records).files();
    // The stored file is found by the ID in the uploaded row, which ties the two together.
    await expect.poll(files).toContainEqual(expect.stringContaining(`picture-${picture!.PictureID}-`));
  },
);
