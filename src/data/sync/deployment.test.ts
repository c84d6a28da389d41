/*
 * Moves a test device between the addresses of several people and checks which app it becomes.
 * `deviceAt` redirects requests for the deployment file and counts restarts; the tests then switch
 * network, address or user and ask `appTypeHere` again.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { appTypeHere, followDeployment } from './deployment.ts';

/** A device at the address of one of the company's people, and the file there. */
async function deviceAt(host: string, isNew = false) {
  let restarts = 0;
  const t = await startTestApp({ isNew, device: { restart: () => void restarts++ } });
  const { fetch } = t.company;
  const place = { host };
  // `place.host` is read at each request, so a test moves the device by assigning to it.
  t.company.fetch = (input, init) => fetch(String(input).replace(/[^/]+(?=\/deployment)/, place.host), init);
  return Object.assign(t, { place, restarts: () => restarts });
}

test('a new device asks which app it is, and knows it without a network from then on', async () => {
  const t = await deviceAt('huda.localhost', true);
  expect(await appTypeHere(t.app.platform)).toBe('KySupervisor');
  t.isOnline = false;
  // Asking has stored nothing: with no `hhType`, no `url1` and no reply, the answer falls back to
  // `Tolka`.
  expect(await appTypeHere(t.app.platform)).toBe('Tolka');
  // Only now can the company be reached: the screen of the wrong app has no say.
  t.isOnline = true;
  // Not awaited, since `loadDeployment` never settles once it has asked for a restart.
  void t.run(() => t.app.sync.loadDeployment());
  await t.wait();
  expect(t.restarts()).toBe(1);
  t.isOnline = false;
  expect(await appTypeHere(t.app.platform)).toBe('KySupervisor');
});

test('a device that has become another app begins anew as that one, but never under the hands of its user', async () => {
  const t = await deviceAt('sami.localhost');
  const look = () => t.run(() => followDeployment(t.app));
  await look();
  t.place.host = 'maya.localhost';
  t.isOnline = false;
  await look();
  expect([await appTypeHere(t.app.platform), t.restarts()]).toEqual(['Tolka', 0]);
  t.isOnline = true;
  await t.signIn('sami');
  await look();
  // The new type is stored at once, but no restart follows while the open panel is not a login
  // panel.
  expect([await appTypeHere(t.app.platform), t.restarts()]).toEqual(['KyMerchandising', 0]);
  await t.restart();
  await look();
  expect(t.restarts()).toBe(1);
});
