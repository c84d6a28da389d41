/** The company reaches a device by a token of the push service. It is told whenever that is another one. */
import type { App } from '../../app.ts';
import { post } from './companyService.ts';

export async function updatePushRegistrationId(app: App): Promise<void> {
  const { core, device, sync } = app;
  const token = core.getSetting('PushRegistrationId', '');
  if (core.getSetting('SyncPushRegistrationId', '') !== token) {
    // The next registration tries again.
    if (!(await sync.connect({ silent: true })).ok) return;
    const told = await post(app, 'UpdateDeviceInfo', {
      branchId: core.getIntSetting('branchId', 0),
      devicePlatform: device.getDevicePlatform(),
      deviceModel: device.getDeviceModel(),
      deviceVersion: device.getDeviceVersion(),
      devicePushToken: token,
      deviceSerial: device.getDeviceId(),
      deviceIrAddress: device.getDeviceIRAddress(),
      deviceBTAddress: device.getDeviceBTAddress(),
      deviceWiFiAddress: device.getDeviceWiFiAddress(),
      applicationName: core.appName.split('.')[2],
    });
    if (!told.ok) return;
    core.setSetting('SyncPushRegistrationId', token);
  }
  core.setSetting('UpdateDeviceInfo', 'false');
}
