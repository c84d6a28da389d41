/** What the app needs of the machine it runs on. The browser's side is `browserPlatform.ts`; tests bring their own. */
import type { DeviceInfo } from './device/DeviceInfo.ts';
import type { Storage } from './storage/Storage.ts';

export interface Platform {
  storage: Storage;
  device: DeviceInfo;
  /** Sends requests, as the browser's own; tests answer without a network. */
  fetch: typeof fetch;
  /** Sends a form with files. Absent where only `fetch` can send. */
  sendForm?: SendForm;
}

/** Sends a form and tells how much of it has gone. `fetch` says nothing before the answer, which can take minutes. */
export type SendForm = (address: string, body: FormData, options: SendOptions) => Promise<Response>;

export interface SendOptions {
  headers?: Record<string, string>;
  signal: AbortSignal;
  onProgress?: ((progress: { loaded: number; total: number }) => void) | undefined;
}
