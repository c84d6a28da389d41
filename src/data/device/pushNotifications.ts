/** How the company reaches the device: it is told the device's id, and its messages go to the screen that is open. */
import type { App } from '../../app.ts';
import { postRequest } from '../sync/companyService.ts';

/** Called at the start and after every download: the deployment may have another push service by then. */
export function registerPushNotification({ core, platform, sync }: App): void {
  platform.device.push?.register(
    { senderID: core.getSetting('PushSenderId', '') },
    {
      registered: (id) =>
        core.run(() => {
          core.setSetting('PushRegistrationId', id);
          core.setSetting('UpdateDeviceInfo', 'true');
          return sync.updatePushRegistrationId();
        }),
      notified({ additionalData, message, NotificationType = '' }) {
        const { body } = additionalData;
        const fields = typeof body === 'object' ? body : additionalData;
        core.pushNotification({ NotificationType, ...fields, message, notificationType: NotificationType });
      },
      failed: (words) => core.messages.logDefect(new Error(`Push: ${words}`)),
    },
  );
}

/** Tells the company the id that the push service has given to the device, whenever that is another one. */
export async function updatePushRegistrationId(app: App): Promise<void> {
  const { core, device, sync } = app;
  const token = core.getSetting('PushRegistrationId', '');
  if (core.getSetting('SyncPushRegistrationId', '') !== token) {
    // The next registration tries again.
    if (!(await sync.connect({ silent: true })).ok) return;
    const told = await postRequest(app, 'UpdateDeviceInfo', {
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
