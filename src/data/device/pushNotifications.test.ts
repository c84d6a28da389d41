/*
 * Checks both directions of push: a device id from the push service goes up to the company until
 * it is accepted, and an incoming message reaches the active panel in one shape.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { PushMessage } from '../../core/screens/ScreenController.ts';
import { TestPush } from '../../platform/device/standIns.ts';

test('the company learns how to reach the device, and its messages come to the open screen', async () => {
  const push = new TestPush();
  const t = await startTestApp({ user: 'sami', device: { push } });
  const devices = async () =>
    (await t.company.uploaded('DeviceInfo')).map(({ devicepushtoken }) => devicepushtoken);
  t.company.fail('UpdateDeviceInfo', 'drop');
  await t.run(() => push.listener!.registered('token-1'));
  expect([await devices(), t.app.core.getSetting('UpdateDeviceInfo')]).toEqual([[], 'true']);
  // The dropped report left no synced id, so token-1 goes out again. Its repeat equals the synced
  // id and sends nothing; token-2 differs, which makes two rows.
  for (const token of ['token-1', 'token-1', 'token-2']) await t.run(() => push.listener!.registered(token));
  expect([await devices(), t.app.core.getSetting('UpdateDeviceInfo')]).toEqual([
    ['token-1', 'token-2'],
    'false',
  ]);

  const received: PushMessage[] = [];
  t.app.core.activePanel!.pushNotification = (message) => received.push(message);
  const told = { NotificationType: 5, ACRequestID: 7 };
  push.listener!.notified({ message: 'Approved', additionalData: told });
  push.listener!.notified({ message: 'Approved', additionalData: { body: told } });
  // The type 5 comes from the fields, while notificationType is read beside them, where it is
  // missing.
  expect(received).toEqual(Array(2).fill({ ...told, message: 'Approved', notificationType: '' }));
});
