import { expect, test, vi } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { DeviceInfo } from '../../platform/device/DeviceInfo.ts';
import { TestCamera, TestScanner } from '../../platform/device/standIns.ts';

let t: TestApp;
let scans: string[];

async function start(device: Partial<DeviceInfo>, settings = {}): Promise<void> {
  t = await startTestApp({ user: 'sami', device, settings });
  await t.wait(1000); // his sign-in was a scan as well
  scans = [];
  t.app.core.activePanel!.readBarcode = (text) => scans.push(text);
}

test('what the camera reads goes to the screen, and the camera is closed', async () => {
  const camera = new TestCamera();
  await start({ openCamera: async () => camera });
  await t.run(() => t.app.device.showBarcodeScanner());
  camera.show('6281007000017');
  await t.wait();
  expect([scans, camera.isOpen, t.app.core.modalPanels.length]).toEqual([['6281007000017'], false, 0]);

  await t.run(() => t.app.device.showBarcodeScanner());
  await t.tap('backButton');
  expect([scans.length, camera.isOpen]).toEqual([1, false]);
});

test('without a camera the code is typed', async () => {
  await start({});
  await t.run(() => t.app.device.showBarcodeScanner());
  await t.type('code', ' 628-17 ');
  await t.press('Enter', 'code');
  expect(scans).toEqual(['628-17']);
});

test('a scanner in the hand may be quicker than the camera', async () => {
  await start({ openCamera: async () => new TestCamera() });
  await t.run(() => t.app.device.showBarcodeScanner());
  await t.keys('6281007\n', 5);
  expect([scans, t.app.core.modalPanels.length]).toEqual([['6281007'], 0]);
});

test('impatient taps open one scanner', async () => {
  const openCamera = vi.fn(async () => new TestCamera());
  await start({ openCamera });
  await t.run(() => Promise.all([t.app.device.showBarcodeScanner(), t.app.device.showBarcodeScanner()]));
  expect([openCamera.mock.calls.length, t.app.core.modalPanels.length]).toEqual([1, 1]);
});

test.each([
  ['EDA51', ['one']],
  ['TC57', ['two']],
  ['PM80', ['three']],
  ['Test phone', []],
])('the scanner built into a %s', async (model, expected) => {
  const [honeywell, pm80] = [new TestScanner(), new TestScanner()];
  let sendIntent = (_extras: Record<string, unknown>) => {};
  const onIntent = (listener: typeof sendIntent) => {
    sendIntent = listener;
  };
  await start({ model, scanners: { honeywell, pm80, onIntent } });
  honeywell.scan('one');
  sendIntent({ 'com.symbol.datawedge.data_string': 'two' });
  sendIntent({ other: 'two' });
  pm80.scan('three');
  expect(scans).toEqual(expected);
  await t.wait(60_000);
  expect(honeywell.formats).toContain('EAN_13');
});
