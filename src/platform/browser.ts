/** The browser as the device that the app runs on. */
import { browserDevice } from './device/browserDevice.ts';
import type { Platform } from './platform.ts';
import { sendForm } from './sendForm.ts';
import { openStorage } from './storage/openStorage.ts';

export async function browserPlatform(): Promise<Platform> {
  const storage = await openStorage();
  return {
    storage,
    device: await browserDevice(storage.hasFiles),
    fetch: (input, init) => fetch(input, init),
    sendForm,
  };
}
