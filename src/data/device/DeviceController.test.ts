/*
 * Runs the device controller inside a whole `App`, with its storage in memory and a made-up phone,
 * so that settings, database and screens take part. Each test begins with an empty disk, and apps
 * started within one test share it, which is how a restart is played. The phone hands over its
 * battery level at once, but holds the back key until a test presses it. Where time, positions or
 * downloads matter, the test replaces just those.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { App, type AppType } from '../../app.ts';
import type { DeviceInfo } from '../../platform/device/DeviceInfo.ts';
import { testPhone } from '../../platform/device/standIns.ts';
import { MemoryDisk, memoryStorage } from '../../platform/storage/memoryStorage.ts';

let disk: MemoryDisk;
let backKey: () => void;

const device: DeviceInfo = {
  ...testPhone,
  model: 'EDA51',
  onBattery: (listener) => listener(80),
  onBackKey: (listener) => {
    backKey = listener;
  },
};

/**
 * Each app gets its own copy of `device`, because the position test overwrites members of it.
 */
const startDevice = async (hhType: AppType = 'Tolka', fetch = globalThis.fetch) =>
  new App({ storage: await memoryStorage(disk), device: { ...device }, fetch }, hhType);

beforeEach(() => {
  disk = new MemoryDisk();
});
afterEach(() => void vi.useRealTimers());

test('a browser gets an id that stays, with the prefix of the app', async () => {
  const app = await startDevice('KyMerchandising');
  const id = app.device.getDeviceId();
  expect(id).toMatch(/^02[\da-f]{8}-/);
  // The second app shares only the disk with the first, so the id has to be written before it
  // starts.
  await app.data.saveSettings();
  expect((await startDevice('KyMerchandising')).device.getDeviceId()).toBe(id);
});

test('a typed password takes the form in which companies store it, which no other user shares', async () => {
  const app = await startDevice();
  app.core.setSetting('dbVersion', 'Field');
  await app.data.checkDatabaseStructure();
  await app.data.transaction((tx) => tx.executeSql('INSERT INTO bfrdCompany (CompanyID) VALUES (7)'));
  const stored = await app.device.decodePassword('كلمة 1', 5);
  // A fixed text instead of a computed one: a change in the derivation would shut out passwords
  // that are stored already.
  expect(stored).toBe('2:YlnLjbNCXjhxGuaMkSTNHooLVT2n+Fa15fyxoUj0wOk=');
  expect(await app.device.isPassword('كلمة 1', stored, 5)).toBe(true);
  expect(await app.device.isPassword('كلمة 1', stored, 6)).toBe(false);
  // Only the company changes here, as only the user did above. The same app must notice it, so the
  // company cannot be remembered from the first call.
  await app.data.transaction((tx) => tx.executeSql('UPDATE bfrdCompany SET CompanyID = 8'));
  expect(await app.device.isPassword('كلمة 1', stored, 5)).toBe(false);
});

test('the back key leaves dialogs and running work alone', async () => {
  const app = await startDevice();
  app.device.initDevice();
  expect(app.device.batteryStatus.level).toBe(80);
  const back = vi.spyOn(app.core.screens.titlebar, 'onBackButtonTap').mockResolvedValue();
  // The key is pressed from within the work, while `busy` still waits for it. The same press
  // afterwards gets through.
  const work = app.core.busy('Connecting', async () => backKey());
  await work;
  expect(back).not.toHaveBeenCalled();
  backKey();
  expect(back).toHaveBeenCalledOnce();
});

describe('hardware features', () => {
  const rule = {
    feature: 'camera',
    devices: ['EDA51'],
    action: 2,
    random: 0,
    errorMsgLan1: 'No pictures – ممنوع',
  };

  // Each row gives the rules, the action asked about, the answer and the message. The rule with
  // action 2 refuses when asked with 2 and stays silent when asked with 1; with action 1 it shows
  // its text and still allows. In the row with two rules the first names no device, and the
  // second, which would refuse, is not consulted.
  test.each([
    ['the default allows everything', [], 2, true, undefined],
    ['refused before the use', [rule], 2, false, rule.errorMsgLan1],
    ['a refusal says nothing after the use', [rule], 1, true, undefined],
    ['a warning never refuses', [{ ...rule, action: 1 }], 1, true, rule.errorMsgLan1],
    ['another model', [{ ...rule, devices: ['TC57'] }], 2, true, undefined],
    ['only the first rule of a feature counts', [{ ...rule, devices: [] }, rule], 2, true, undefined],
    ['what is no list allows everything', 'camera', 2, true, undefined],
  ] as const)('%s', async (_, rules, action, allowed, message) => {
    const app = await startDevice();
    // `btoa` takes no characters above 255, so the Arabic text has to become UTF-8 bytes first.
    const Value = btoa(String.fromCharCode(...new TextEncoder().encode(JSON.stringify(rules))));
    app.tolka.setting = new Map([['HardwareFeaturesControl', { SettingCode: '', Value, ValueType: 'text' }]]);
    const shown = vi.spyOn(app.core, 'showMessage').mockResolvedValue();
    expect(app.device.checkHardwareFeaturesControl('camera', action)).toBe(allowed);
    expect(shown.mock.calls).toEqual(message ? [[message]] : []);
  });
});

test('a position serves for a while; without a new one the last known is answered', async () => {
  // Only the date is held; real timers go on, so storage and promises still finish.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 2, 8, 0) });
  const app = await startDevice();
  let isOn = true;
  // Taken from the front, one for each reading; `undefined` is a reading that failed.
  const readings = [{ latitude: 24.7, longitude: 46.7 }, undefined, { latitude: 24.8, longitude: 46.8 }];
  Object.assign(app.platform.device, {
    isLocationOn: async () => isOn,
    readPosition: async () => readings.shift(),
  });
  const latitude = async () => {
    const found = await app.device.getPosition();
    return found?.ok && [found.position.latitude, found.position.LivePosition];
  };
  const later = (seconds: number) => vi.setSystemTime(Date.now() + seconds * 1000);

  expect(await latitude()).toEqual([24.7, true]);
  later(29);
  expect(await latitude()).toEqual([24.7, true]);
  // After 30 seconds the position is too old and a new reading is tried. It fails, so 24.7 comes
  // back, no longer live. The next call reads again at once and gets 24.8.
  later(1);
  expect(await latitude()).toEqual([24.7, false]);
  expect(await latitude()).toEqual([24.8, true]);

  // No time has passed since 24.8 was read, yet it is not live any more: the switch counts before
  // the age.
  isOn = false;
  expect(await latitude()).toEqual([24.8, false]);
  app.tolka.setting = new Map([['GpsLocationMode', { SettingCode: '', Value: '1', ValueType: 'int' }]]);
  const shown = vi.spyOn(app.core, 'showMessage').mockResolvedValue();
  expect(await app.device.getPosition()).toBeUndefined();
  expect(shown).toHaveBeenCalledWith('TurnOnLocation');
});

describe('files', () => {
  test('a download that breaks off leaves the earlier file', async () => {
    let answer = new Response('complete');
    const addresses: string[] = [];
    const app = await startDevice('Tolka', async (input) => {
      addresses.push(String(input));
      return answer;
    });
    const fetchFile = () =>
      app.device.downloadFile({
        fileUrl: 'http://company/file',
        fileName: 'media/1',
        params: { key: 'a b&c', none: null },
      });
    expect(await fetchFile()).toEqual({ ok: true });
    // A space becomes `+`, `&` is escaped so that it does not begin another parameter, and null is
    // sent as an empty value.
    expect(addresses).toEqual(['http://company/file?key=a+b%26c&none=']);

    const parts = [new TextEncoder().encode('half')];
    answer = new Response(
      new ReadableStream({
        // The first pull delivers `half` and the second fails, so the download breaks off after
        // data has arrived.
        pull(controller) {
          const part = parts.pop();
          if (part) controller.enqueue(part);
          else controller.error(new Error('broke off'));
        },
      }),
    );
    expect(await fetchFile()).toEqual({ ok: false, message: 'broke off' });
    answer = new Response('Not found', { status: 404 });
    expect((await fetchFile()).ok).toBe(false);
    // Neither the broken stream nor the 404 page has replaced the first download.
    expect(await app.device.readFile({ fileName: 'media/1' })).toEqual({ ok: true, text: 'complete' });
  });

  test('the import keeps what was made in the last days, also on a phone whose date is behind', async () => {
    vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2026, 2, 2, 12) });
    const app = await startDevice();
    await app.data.checkDatabaseStructure();
    app.core.clock.setServerTime('20260312120000000');
    app.tolka.setting = new Map([
      ['KeepVoucherOnMobileForDays', { SettingCode: '', Value: '3', ValueType: 'int' }],
    ]);
    const imported = vi.spyOn(app.data, 'importPackage').mockResolvedValue();
    await app.device.extractDownload();
    // Three days before the phone's 2 March is 27 February, although the server says 12 March.
    expect(imported).toHaveBeenCalledWith(
      'sync/download.zip',
      expect.objectContaining({ useUploadData: false, keepFrom: 20260227 }),
    );
    // By the same clock that dates the rows.
    const today = await app.data.transaction(async (tx) => {
      await tx.insertData({ bfruHHUserLog: [{ HHLogDate: '20260312120000000' }] });
      return tx.getRecord<{ _InsertDate: number }, []>({ text: 'SELECT _InsertDate FROM bfruHHUserLog' });
    });
    // The row was given the server's time as its log date, but its insert date follows the phone.
    expect(today).toEqual({ _InsertDate: 20260302 });

    // An hour later the phone's date is put right.
    vi.setSystemTime(Date.UTC(2026, 2, 12, 13));
    app.core.clock.setServerTime('20260312130000000');
    await app.device.extractDownload();
    // Three days before 12 March would be the 9th, which would lose the row made an hour ago and
    // dated 2 March. So the limit reaches back to that date.
    expect(imported.mock.lastCall?.[1]).toMatchObject({ keepFrom: 20260302 });
  });
});
