/** The browser as the device that the app runs on. */
import { browserDevice } from './device/browserDevice.ts';
import type { Platform, SendForm } from './platform.ts';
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

const sendForm: SendForm = (address, body, { headers = {}, signal, onProgress }) =>
  new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open('POST', address);
    request.responseType = 'blob';
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    // For a listener browsers first ask a foreign server whether it takes such requests, which not every one answers.
    if (onProgress && new URL(address, location.href).origin === location.origin)
      request.upload.addEventListener('progress', onProgress);
    request.addEventListener('load', () => {
      const { response, status } = request;
      resolve(new Response(status === 204 ? null : response, { status }));
    });
    for (const end of ['error', 'abort'])
      request.addEventListener(end, () => reject(new TypeError('The form could not be sent')));
    signal.addEventListener('abort', () => request.abort());
    request.send(body);
  });
