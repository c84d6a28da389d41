/*
 * Puts the question for the place of an album to a running app and answers it by taps: the shop at
 * hand, another customer, a colleague's customer, or a spot on the map with a note. Each question
 * is started first and answered afterwards, and the object it returned then holds the place, or
 * undefined if the user left without one. The later tests vary what the device knows of its
 * position and how the address service behaves.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp, type TestApp } from '../../../../tests/app.ts';
import { type AlbumPlace, askAlbumPlace } from './askAlbumPlace.ts';

/**
 * Returns while the question is still open; isDone and answer are filled in once the taps that
 * follow have settled it.
 */
const ask = (t: TestApp, current?: AlbumPlace) =>
  t.run(() => askAlbumPlace(t.app.core.activePanel!, current));

const HERE = { latitude: 24.6948, longitude: 46.6853 };

test('pictures belong to the shop where they were taken, to any other customer, or stay where they were', async () => {
  const t = await startTestApp({ user: 'maya' });
  await t.visitCustomer();
  const here = await ask(t);
  await t.pick('You are here');
  expect(here.answer).toMatchObject({
    CustomerID: t.app.core.getIntSetting('VisitCustomerID'),
    SideImageLocationNote: null,
  });

  const listed = await ask(t, here.answer);
  await t.pick('Another customer');
  await t.tap('customer', 'Museum Café');
  expect(listed.answer).toMatchObject({ CustomerID: expect.any(Number), CustomerDescLan2: 'مقهى المتحف' });

  const ofOthers = await ask(t);
  await t.pick('A customer of a colleague');
  await t.tap('customer', 'Al Andalus Grocery');
  expect(ofOthers.answer).toMatchObject({ CustomerDescLan1: 'Al Andalus Grocery' });

  const left = await ask(t, here.answer);
  await t.pick('Another customer');
  await t.tap('backButton');
  t.isOnline = false;
  const failed = await ask(t, here.answer);
  await t.pick('A customer of a colleague');
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  // Going back and an unreachable server end alike: the question is over and gives no place,
  // although a current one was passed in.
  expect([left, failed]).toEqual([left, failed].map(() => ({ isDone: true, answer: undefined })));
  expect(t.app.menu.menuLevel).toBe(3);
});

test('on the road the nearest shop is offered, as long as the device knows where it is', async () => {
  const t = await startTestApp({ user: 'maya' });
  await t.startJourney();
  const [shop] = await t.rows<{ Latitude: number; Longitude: number }>(
    "SELECT Latitude, Longitude FROM bfrdCustomer WHERE CustomerDescLan1 = 'Museum Café'",
  );
  // 0.0002 degrees of latitude are about 22 metres, near enough for the shop to be offered.
  t.app.device.lastPosition = {
    latitude: shop!.Latitude + 0.0002,
    longitude: shop!.Longitude,
    LivePosition: true,
  };
  t.app.device.lastPositionDate = t.app.core.getDate();
  await ask(t);
  expect(t.shown()).toContain('Museum Café You are here');
  await t.tap('close');
  // The position is now five minutes old and no longer counts as where the user is.
  await t.wait(5 * 60_000);
  await ask(t);
  expect(t.shown()).not.toContain('You are here');
});

// The answer replaces fetch, or leaves it alone when undefined. A failed call, one that never
// settles and a reply of an unexpected form must all leave the address null without holding up the
// choice.
test.each([
  ['tells the street', undefined, 'Station Street 54'],
  ['has no network', () => Promise.reject(new TypeError('Failed to fetch')), null],
  ['is silent', () => new Promise<never>(() => {}), null],
  [
    'tells something else',
    () => Promise.resolve(new Response('{"status":"OK","results":[null,{"types":"street_address"}]}')),
    null,
  ],
])('another place is marked and named while the address service %s', async (_, answer, address) => {
  const t = await startTestApp({ user: 'maya' });
  if (answer) vi.spyOn(t.app.platform, 'fetch').mockImplementation(answer);
  t.app.device.lastPosition = { ...HERE, LivePosition: true };
  const asked = await ask(t);
  await t.pick('Another place');
  await t.tap('choose');
  expect(t.message()).toBe('EnterImageLocation');
  await t.tap('ok');
  await t.type('note', ' Poster at the station ');
  await t.tap('choose');
  const place = {
    CustomerID: null,
    SideImageLocationNote: 'Poster at the station',
    SideImageSelectedLatitude: HERE.latitude,
    SideImageSelectedLongitude: HERE.longitude,
    SideImageLocationAddress: address,
  };
  expect(asked.answer).toMatchObject(place);

  // Without a network the street cannot be looked up again, so the address shown has to come from
  // the place passed in.
  t.isOnline = false;
  const again = await ask(t, asked.answer);
  await t.pick('Another place');
  expect(t.shown()).toContain(address ?? 'Move the map');
  await t.type('note', 'Another poster');
  await t.tap('backButton');
  expect(t.message()).toBe('cancelChanges');
  await t.tap('yes');
  expect(again).toEqual({ isDone: true, answer: undefined });
});
