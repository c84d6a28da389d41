/*
 * Runs the app against a test company and a device whose place the test moves, then checks which
 * positions become rows and which of them arrive. The log's default period is 60 seconds, so a
 * minute of waiting brings one tick. The cases cover distance, refusals, lost network, impossible
 * places and settings that allow no log.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestAppOptions } from '../../../tests/app.ts';

/** In degrees, some 111 metres to the north. */
const STEP = 0.001;

async function onTheWay(options: Omit<TestAppOptions, 'device'> = {}) {
  // The device hands out a copy at each reading, so a change here shows in the next reading and
  // not in one already taken.
  const place = { latitude: 24.7, longitude: 46.7, accuracy: 8, speed: null };
  const t = await startTestApp({
    user: 'sami',
    ...options,
    settings: { GpsTrackingMode: 2, ...options.settings },
    device: { isLocationOn: async () => true, readPosition: async () => ({ ...place }) },
  });
  return Object.assign(t, {
    place,
    async minutes(count: number, step = 0) {
      for (let minute = 0; minute < count; minute++) {
        place.latitude += step;
        await t.wait(60_000);
      }
    },
    received: async () => (await t.company.uploaded('bfruGpsLog')).map(({ Latitude }) => Latitude),
  });
}

test('the company hears at once where a salesman is who moves', async () => {
  const t = await onTheWay();
  await t.minutes(3);
  await t.minutes(2, STEP);
  const [first, ...others] = await t.company.uploaded('bfruGpsLog');
  // The first minute makes a row because there is no earlier one, and the next two stand still and
  // make none. Each step after that is some 111 metres, over the default distance of 100.
  expect(others.map(({ Latitude }) => Latitude)).toEqual([24.701, 24.702]);
  expect(first).toMatchObject({
    GpsLogDate: expect.stringMatching(/^20260302\d{9}$/),
    HHUserID: '1',
    Accuracy: 8,
  });
  expect(JSON.parse(String(first!.GpsFullInfo))).toMatchObject({
    HHUserID: '1',
    Latitude: 24.7,
    Heading: null,
  });

  // It goes on after a restart, from where the last row was; nobody is followed who has signed out.
  await t.restart();
  await t.minutes(1, STEP);
  expect(await t.received()).toHaveLength(3);
  await t.signIn('sami');
  // No step is needed: the one made before signing in already lies some 111 metres from the last
  // row.
  await t.minutes(1);
  expect(await t.received()).toHaveLength(4);
});

test('what is refused or finds no network waits, and holds up nothing else', async () => {
  const t = await onTheWay();
  t.company.fail('UploadGpsRecord', 'refuse:InvalidData');
  await t.minutes(1);
  t.isOnline = false;
  await t.minutes(2, STEP);
  expect(await t.received()).toEqual([]);
  t.isOnline = true;
  t.company.fail('UploadGpsRecord', 'refuse:InvalidData');
  await t.minutes(1, STEP);
  // Four rows wait by now. The first is refused again, and the other three go out in the same run.
  expect(await t.received()).toHaveLength(3);
  await t.run(() => t.app.sync.fullUpload());
  expect(await t.received()).toHaveLength(4);
  expect(await t.rows('SELECT Id FROM bfruGpsLog WHERE _IsUploaded <> 1')).toEqual([]);
});

test('a reading that can be no place is taken again, and after the third time as it is', async () => {
  const t = await onTheWay({ settings: { GpsTrackingMode: 1 } });
  Object.assign(t.place, { latitude: 0, longitude: 0 });
  let readings = 0;
  const { readPosition } = t.app.platform.device;
  t.app.platform.device.readPosition = (timeout) => {
    readings++;
    return readPosition!(timeout);
  };
  await t.minutes(1);
  // Three readings at 0, 0 are rejected and the fourth is kept, all within one tick.
  expect(readings).toBe(4);
  expect(await t.rows('SELECT Latitude, _IsUploaded FROM bfruGpsLog')).toEqual([
    { Latitude: 0, _IsUploaded: 0 },
  ]);
});

test.each([
  ['the company does not want it', { GpsTrackingMode: 0 }, undefined],
  ['without a period', { GpsLogPeriod: 0 }, undefined],
  ['location is switched off', {}, 'TurnOnLocation'],
])('there is no log: %s', async (_, settings, message) => {
  const t = await startTestApp({
    settings: { GpsTrackingMode: 1, ...settings },
    device: {
      isLocationOn: async () => !message,
      readPosition: async () => ({ latitude: 24.7, longitude: 46.7 }),
    },
  });
  expect(t.message()).toBe(message);
  if (message) await t.tap('ok');
  // With somebody signed in, the login screen cannot be the reason for an empty log.
  await t.signIn('sami');
  await t.wait(120_000);
  expect(await t.rows('SELECT Id FROM bfruGpsLog')).toEqual([]);
});
