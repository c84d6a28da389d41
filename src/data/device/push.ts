/** Lets the company reach the device: it is told the device's id, and its messages go to the screen that is open. */
import type { App } from '../../app.ts';

/** At the start and after every download: the deployment may have another push service by then. */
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
