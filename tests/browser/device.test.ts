import { expect, test } from 'vitest';
import { barcodeVideo } from './barcodeVideo.ts';
import { openBrowser } from './browser.ts';

test('the camera scans and takes pictures, without a network', async () => {
  const t = await openBrowser({ seen: barcodeVideo('96385074') });
  await t.firstDownload();
  await t.signIn();
  await t.installed();
  await t.offline();
  await t.run((app) => {
    app.core.activePanel!.readBarcode = (text) => app.core.showMessage(`Scanned ${text}`);
    void app.device.showBarcodeScanner();
  });
  await t.sees('Scanned 96385074');
  await t.tap('ok');

  await t.run((app) => void app.core.addPanelModal('core-camera', { imageType: 1 }));
  await t.isAccessible();
  await t.tap('capture');
  await t.sees('Take picture');
  await t.isAccessible();
  await t.tap('capture');
  await t.tap('confirm');
  const shown = () => t.page.locator('.photos img').evaluate((image: HTMLImageElement) => image.naturalWidth);
  await expect.poll(shown).toBe(640);
  await t.isAccessible();
  await t.tap('0_mark');
  await t.page.locator('.photos [aria-pressed=true]').waitFor();
  await t.tap('0_mark');
  await t.tap('0');
  await t.tap('Image');
  await t.isAccessible();
});

test('a screen is explained; a signature stays whole when the phone is turned', async () => {
  const t = await openBrowser();
  await t.firstDownload();
  await t.tap('help');
  await t.sees('Choose your name here');
  await t.isAccessible();
  await t.tap('helpClose');

  await t.run((app) => void app.core.addPanelModal('core-signature'));
  await t.isAccessible();
  const square = t.page.locator('.square canvas');
  const { x, y, width } = (await square.boundingBox())!;
  await t.page.mouse.move(x + 0.2 * width, y + 0.2 * width);
  await t.page.mouse.down();
  await t.page.mouse.move(x + 0.8 * width, y + 0.8 * width, { steps: 10 });
  await t.page.mouse.up();

  /** How dark the middle is, which the stroke has crossed, and how dark a corner that it has not. */
  const ink = () =>
    square.evaluate((canvas: HTMLCanvasElement) => {
      const { width: side } = canvas;
      const darkness = (at: number) =>
        canvas
          .getContext('2d')!
          .getImageData(at * side - 4, side / 2 - 4, 8, 8)
          .data.some((value) => value > 0);
      return [darkness(0.5), darkness(0.1)];
    });
  await expect.poll(ink).toEqual([true, false]);
  await t.tap('Notes');
  await t.isAccessible();
  await t.page.setViewportSize({ width: 740, height: 360 });
  await t.tap('Signature');
  await expect.poll(ink).toEqual([true, false]);
  await t.page.setViewportSize({ width: 360, height: 740 });
  await expect.poll(ink).toEqual([true, false]);
});
