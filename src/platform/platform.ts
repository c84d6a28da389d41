/** What the app needs of the machine it runs on. The browser's side is `browser.ts`; tests bring their own. */
import type { DeviceInfo } from './device/DeviceInfo.ts';
import type { SendForm } from './sendForm.ts';
import type { Storage } from './storage/Storage.ts';

export interface Platform {
  storage: Storage;
  device: DeviceInfo;
  /** As the browser's own; tests answer without a network. */
  fetch: typeof fetch;
  /** The same for a form with files. Absent where only `fetch` can send. */
  sendForm?: SendForm;
}
