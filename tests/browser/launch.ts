/** A fresh browser, and the built app served by a practice company: for the walks and the benchmark. */
import { readFile } from 'node:fs/promises';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import type { ServerType } from '@hono/node-server';
import { type BrowserContext, chromium } from 'playwright-core';
import type { Company } from '../../sandbox/company.ts';
import { listen } from '../../sandbox/listen.ts';
import { site } from '../../sandbox/site.ts';
import { findChromium, missingChromium } from '../../scripts/browsers.mjs';
import { root } from '../../scripts/prepare.mjs';
import { launchFirefox } from './firefox.ts';

const SIZES = {
  phone: { viewport: { width: 360, height: 740 }, isMobile: true, hasTouch: true },
  tablet: { viewport: { width: 820, height: 1180 }, isMobile: true, hasTouch: true },
  desktop: { viewport: { width: 1280, height: 800 } },
};

export type Size = keyof typeof SIZES;

/** What a browser does on its own in the background would only fail here. */
const QUIET = [
  '--disable-gpu',
  '--disable-quic',
  '--disable-background-networking',
  '--disable-component-update',
];

/** A camera that may be used without a question. It shows a moving picture, or what is put before it. */
const CAMERA = ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'];

export type Engine = 'chromium' | 'firefox';

/** A browser with a profile of its own, which goes when it is closed. `seen` is a video that Chromium's camera shows. */
export function launch(size: Size, seen?: string, engine: Engine = 'chromium'): Promise<BrowserContext> {
  if (engine === 'firefox') return launchFirefox(SIZES[size]);
  const executablePath = findChromium();
  if (!executablePath) throw new Error(missingChromium);
  const args = [...QUIET, ...CAMERA, ...(seen ? [`--use-file-for-fake-video-capture=${seen}`] : [])];
  return chromium.launchPersistentContext('', { executablePath, args, ...SIZES[size] });
}

export async function serveApp(
  company: Company,
  { hasFiles = true, folder = 'dist' } = {},
): Promise<{ server: ServerType; address: string }> {
  const { app } = company;
  if (!hasFiles) {
    app.get('/assets/:file{worker.+}', async (c) => {
      const code = await readFile(join(root, folder, c.req.path), 'utf8');
      const without = 'delete FileSystemFileHandle.prototype.createSyncAccessHandle;';
      return c.body(without + code, 200, { 'Content-Type': 'text/javascript' });
    });
  }
  app.get('*', site(join(root, folder)));
  const server = listen(company);
  await new Promise((resolve) => server.once('listening', resolve));
  return { server, address: `http://localhost:${(server.address() as AddressInfo).port}/` };
}
