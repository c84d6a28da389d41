/** Draws the PNG icons of the installed app from public/icon.svg. Run once after the mark has changed. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { findChromium } from './browsers.mjs';
import { root } from './prepare.mjs';

const mark = readFileSync(join(root, 'public/icon.svg'), 'utf8');
// Some systems cut icons to a shape of their own: those get a full square with the mark drawn smaller.
const fullSquare = mark
  .replace(' rx="112"', '')
  .replace('<g ', '<g transform="translate(51 51) scale(0.8)" ');

const browser = await chromium.launch({ executablePath: findChromium() });
for (const { file, size, svg } of [
  { file: 'icon-192.png', size: 192, svg: mark },
  { file: 'icon-512.png', size: 512, svg: mark },
  { file: 'icon-maskable-512.png', size: 512, svg: fullSquare },
  { file: 'apple-touch-icon.png', size: 180, svg: fullSquare },
]) {
  const page = await browser.newPage({ viewport: { width: size, height: size } });
  await page.setContent(`<style>body{margin:0}svg{display:block;width:100vw}</style>${svg}`);
  await page.screenshot({ path: join(root, 'public', file), omitBackground: true });
  await page.close();
}
await browser.close();
