/** Draws all papers of the practice company as pictures, in all languages, as a browser shows and prints them. */
import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { createServer } from 'vite';
import { findChromium, missingChromium } from '../../scripts/browsers.mjs';
import { root } from '../../scripts/prepare.mjs';
import { examples } from './examples.ts';
import { layouts, pageLayouts } from './papers.ts';

const folder = join(root, '.practice/papers');
/** Draws papers with these numbers only. */
const wanted = process.argv.slice(2).map(Number);

const executablePath = findChromium();
if (!executablePath) throw new Error(missingChromium);
/**
 * Port 0 lets the system choose a free port, so the address is known only after listening.
 */
const vite = await createServer({ root, logLevel: 'error', server: { port: 0, host: '127.0.0.1' } });
await vite.listen();
const browser = await chromium.launch({ executablePath, args: ['--no-sandbox'] });
const page = await browser.newPage();
page.on('pageerror', (error) => console.error(error));
const address = `${vite.resolvedUrls?.local[0]}papers`;
// Answers with an empty document at the server's own origin, from where the page can import
// modules by their path. The route has to be set before the page goes there.
await page.route(address, (route) => route.fulfill({ contentType: 'text/html', body: '<!doctype html>' }));
await page.goto(address);

// Earlier pictures go even when only some numbers are wanted.
rmSync(folder, { recursive: true, force: true });
mkdirSync(folder, { recursive: true });
for (const { LayoutDocID, LayoutPageHeight, ...designs } of [...layouts, ...pageLayouts]) {
  if (wanted.length > 0 && !wanted.includes(LayoutDocID)) continue;
  const languages = {
    en: designs.LayoutDesignLan1,
    ar: designs.LayoutDesignLan2,
    fr: designs.LayoutDesignLan3,
  };
  for (const [language, stream] of Object.entries(languages)) {
    // The function runs inside the browser and sees no variables from here, so the module's path
    // travels with the data. The picture comes back as base64 text.
    const picture = await page.evaluate(
      async ({ module, ...paper }) => (await import(module)).drawPicture(paper),
      {
        module: '/sandbox/papers/drawPicture.ts',
        stream,
        data: examples,
        pageHeight: LayoutPageHeight * 100,
      },
    );
    // The prefix keeps a receipt and a page with the same number from overwriting each other.
    writeFileSync(
      join(folder, `${LayoutPageHeight ? 'page' : 'receipt'}-${LayoutDocID}-${language}.png`),
      Buffer.from(picture, 'base64'),
    );
  }
}
// An open browser or server would keep the process running.
await browser.close();
await vite.close();
console.log(`The papers lie in ${folder}`);
