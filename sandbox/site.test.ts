/*
 * Serves the project folder through site on a real port, and checks the address that the server
 * binds to and the headers of a page and an icon.
 */
import type { AddressInfo } from 'node:net';
import { resolve } from 'node:path';
import { expect, test } from 'vitest';
import { root } from '../scripts/prepare.mjs';
import { createCompany } from './company.ts';
import { listen } from './listen.ts';
import { site } from './site.ts';

test('the app is served to this machine alone, and to no page that would frame it', async () => {
  const company = createCompany();
  // A slash at the end is dropped by resolve, since site compares paths with the folder plus one
  // separator.
  company.app.get('*', site(resolve(root)));
  const server = listen(company);
  await new Promise((resolve) => server.once('listening', resolve));
  const { address, port } = server.address() as AddressInfo;
  expect(address).toBe('127.0.0.1');
  const headers = async (path: string) => (await fetch(`http://${address}:${port}${path}`)).headers;

  const page = await headers('/');
  // The page's own meta tag gives the first part, and site adds frame-ancestors.
  expect(page.get('Content-Security-Policy')).toMatch(
    /^default-src 'self'; script-src 'self' .*; frame-ancestors 'none'$/,
  );
  expect(page.get('X-Content-Type-Options')).toBe('nosniff');
  expect((await headers('/public/icon.svg')).get('X-Content-Type-Options')).toBe('nosniff');
  server.close();
});
