/** The browser's way to a new version: its service worker stores the new files beside those in use. */
import { inTime } from '../../base/async.ts';
import type { BrowserUpdates } from './updates.ts';

/** How long a new version may take to begin its work, in milliseconds. */
const PATIENCE = 10_000;

/**
 * Whether the app is on the device, or on its way there. When one of its files cannot be had at the first start, the browser
 * forgets the whole.
 */
export async function isStored(container: ServiceWorkerContainer | undefined): Promise<boolean> {
  return (await container?.getRegistration().catch(() => undefined)) !== undefined;
}

export function serviceWorkerUpdates(
  container: ServiceWorkerContainer,
  reload = () => location.reload(),
): BrowserUpdates {
  return {
    road: 'browser',

    async look() {
      const registration = await container.getRegistration();
      if (!registration) {
        // Here the version in use is stored, which has failed at the start.
        await container.register('/sw.js');
        return 'none';
      }
      await registration.update();
      if (registration.waiting) return 'ready';
      // On the very first visit the version in use is being stored.
      return registration.installing && registration.active ? 'fetching' : 'none';
    },

    async onStored(listener) {
      const registration = await container.ready;
      if (registration.waiting) listener(true);
      registration.addEventListener('updatefound', () => {
        const next = registration.installing;
        const tell = (): void => listener(next?.state === 'installed');
        // What comes after the first change is of no interest.
        next?.addEventListener('statechange', tell, { once: true });
      });
    },

    async restart() {
      const registration = await container.getRegistration();
      if (registration?.waiting) {
        const isInUse = new Promise((resolve) => {
          container.addEventListener('controllerchange', resolve, { once: true });
        });
        registration.waiting.postMessage({ type: 'SKIP_WAITING' });
        // A worker that says nothing must not hold up the user: the app starts anew, at worst with the version in use.
        await inTime(isInUse, PATIENCE, 'No answer').catch(() => {});
      }
      reload();
    },
  };
}
