/** The browser's way to a new version: its service worker stores the new files beside those in use. */
import type { BrowserUpdates } from './updates.ts';

export function serviceWorkerUpdates(
  container: ServiceWorkerContainer,
  reload = () => location.reload(),
): BrowserUpdates {
  return {
    road: 'browser',

    async look() {
      const registration = await container.getRegistration();
      await registration?.update();
      if (registration?.waiting) return 'ready';
      // On the very first visit the version in use is being stored.
      return registration?.installing && registration.active ? 'fetching' : 'none';
    },

    async onReady(listener) {
      const registration = await container.ready;
      if (registration.waiting) listener();
      registration.addEventListener('updatefound', () => {
        const next = registration.installing;
        next?.addEventListener('statechange', () => {
          if (next.state === 'installed') listener();
        });
      });
    },

    async restart() {
      const registration = await container.getRegistration();
      if (registration?.waiting) {
        const isInUse = new Promise((resolve) => {
          container.addEventListener('controllerchange', resolve, { once: true });
        });
        registration.waiting.postMessage({ type: 'SKIP_WAITING' });
        await isInUse;
      }
      reload();
    },
  };
}
